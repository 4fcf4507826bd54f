import type { CizMatch } from '../src/games/ciz/rules/match';
import type { JourneyWorld } from './journey';
import type { Player } from './player';

export const CIZ_TIMEOUT_MS = 20_000;
const PASSWORD = 'fırça';
const WORDS = ['ev', 'kardan adam', 'sıcak hava balonu'];

export async function sitDownAtCiz(owner: Player, guest: Player) {
  await owner.tap('Masalar');
  await owner.tap('Yeni Masa Aç');
  await owner.tap('Çiz Bil');
  await owner.type('Masa adı', 'Atölye');
  await owner.tap('Özel oda');
  await owner.type('Oda şifresi', PASSWORD);
  await owner.tap('Masa Aç');
  await owner.see('Hazırım');
  await guest.tap('Masalar');
  await guest.tap(guest.page.getByLabel(/^Çiz Bil, \d+ masa$/));
  await guest.choose('Atölye masasına katıl (Çiz Bil, şifreli)');
  await guest.type(guest.page.getByPlaceholder('Şifre'), PASSWORD);
  await guest.tap('Katıl');
  await guest.see('Hazırım');
}

/** Adds a resident to the table and starts the match, with the first player about to choose a word. */
export async function startCizMatch({ state }: JourneyWorld, players: Player[]) {
  const table = [...state.tables.values()].find(({ name }) => name === 'Atölye')!;
  const seatedIds = new Set([...state.tables.values()].flatMap(({ seats }) => seats.map(({ playerId }) => playerId)));
  const newcomer = [...state.accounts.values()].find(({ id, resident }) => resident && !seatedIds.has(id))!;
  newcomer.chips += table.stake;
  table.seats.push({ seat: 2, playerId: newcomer.id, ready: true });
  for (const player of players) await player.tap('Hazırım');
  await players[0].see('3 hazır', CIZ_TIMEOUT_MS);
  await players[0].tap('Şimdi başlat');
  for (const player of players) await player.see('Tahminler', CIZ_TIMEOUT_MS);
  const match = () => table.match!.state as unknown as CizMatch;
  const firstDrawing = {
    phase: 'choose',
    drawer: 0,
    queue: [1, 2],
    choices: WORDS,
    used: WORDS,
    word: null,
    strokes: [],
  };
  Object.assign(match(), firstDrawing, { guessed: [], gains: [0, 0, 0] });
  // Simulate that the players return to the app, because each phone then gets a new view of the match.
  for (const { page } of players) await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  return match;
}

/** Returns the paths of the lines on a player's canvas. */
export const readCanvasPathData = ({ page }: Player) =>
  page
    .locator('svg[viewBox="0 0 1000 1000"] path')
    .evaluateAll((lines) => lines.map((line) => line.getAttribute('d')).join('\n'));
