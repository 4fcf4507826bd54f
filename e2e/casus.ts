import assert from 'node:assert/strict';
import type { ServiceSettings } from '../service/settings';
import type { CasusMatch } from '../src/games/casus/rules/match';
import type { Journeys, JourneyWorld } from './journey';
import type { Player } from './player';

/** Without residents, the four players decide everything themselves. */
export const settings: Partial<ServiceSettings> = { residents: 0 };

const TIMEOUT_MS = 20_000;

async function touch(player: Player, label: string | RegExp) {
  await player.read(label, TIMEOUT_MS);
  await player.find(label).tap({ timeout: TIMEOUT_MS });
}

/** Taps `label` while the other thumb rests on `thumb`. */
const touchBesideThumb = (player: Player, thumb: string, label: string) =>
  player.drag(thumb, thumb, { steps: 0, hold: (tapBeside) => tapBeside(label) });

/** Starts the match with the third player as the spy and the first one asking. */
async function begin({ state }: JourneyWorld, players: Player[]) {
  for (const player of players) if (!(await player.find('Hazırsın').isVisible())) await player.tap('Hazırım');
  for (const player of players) await player.see('Kartına iyi bak', TIMEOUT_MS);
  const table = [...state.tables.values()].find(({ match }) => match)!;
  const match = table.match!.state as unknown as CasusMatch;
  const spy = table.seats[2].seat;
  const dealtPlayers = match.players.map((player, seat) => ({ ...player, role: seat === spy ? 'spy' : 'agent' }));
  Object.assign(match, { players: dealtPlayers, place: 'vapur', asker: 0 });
  return table;
}

export const journeysToRepeatWithoutExtras = [
  'four players ask, vote and catch the spy, who guesses wrong, and then play again',
];

export const journeys: Journeys = {
  'four players ask, vote and catch the spy, who guesses wrong, and then play again': async (world) => {
    const players = await Promise.all([
      world.newMember('Elif Yıldız'),
      world.newMember('Mert Kaya'),
      world.newMember('Zeynep Arslan'),
      world.newPlayer(),
    ]);
    const [elif, mert, zeynep, can] = players;
    await elif.tap('Masalar');
    await elif.tap('Yeni Masa Aç');
    await elif.tap('Casus Kim?');
    await elif.tap('4 kişi');
    await elif.type('Masa adı', 'Liman');
    await elif.tap('Masa Aç');
    await elif.read('Hazırım');
    await touchBesideThumb(elif, 'Liman', 'Mikrofonu aç');
    await elif.see('Mikrofonu kapat');
    for (const guest of [mert, zeynep, can]) {
      await guest.tap('Masalar');
      await guest.choose(/^Liman masasına katıl/);
      await guest.see('Hazırım');
    }

    await touchBesideThumb(elif, 'Liman', 'Hazırım');
    await elif.see('Hazırsın');
    const { seats, stake } = await begin(world, players);
    const accounts = seats.map(({ playerId }) => world.state.accounts.get(playerId)!);
    const before = accounts.map(({ chips }) => chips);
    // Mert's open chat closes when he is asked. Otherwise it would cover the button that he needs.
    await touch(mert, 'Masa sohbeti');
    await touch(elif, 'Mert Kaya: soru sor');
    await mert.see('Sana soru soruldu');
    // The chat also closes after Mert has sent a typed answer.
    await touch(mert, 'Masa sohbeti');
    await mert.tap('Masaya yaz');
    // Some browsers shrink the window for the keyboard.
    const phoneSize = mert.page.viewportSize()!;
    await mert.page.setViewportSize({ ...phoneSize, height: 330 });
    await mert.page.waitForTimeout(300);
    await mert.page.keyboard.type('Deniz havası güzel');
    await touch(mert, 'Gönder');
    await mert.page.setViewportSize(phoneSize);
    // Elif asked aloud, so there is no text of the question. The table shows the typed answer between the players.
    await elif.see('Mert: “Deniz havası güzel”', TIMEOUT_MS);
    await touch(mert, 'Cevapladım');
    // The player who was asked asks next, but can't ask back.
    await mert.see('geri soramazsın', TIMEOUT_MS);
    // The chat closes after a typed question, so Mert can tap the player he means.
    await touch(mert, 'Masa sohbeti');
    await mert.type('Masaya yaz', 'Zeynep, kaçta gelirsin?');
    await touch(mert, 'Gönder');
    await mert.seeNo('Masaya yaz');
    // On the outer screen of a folded phone, nothing covers Zeynep at the side of the table.
    await mert.page.setViewportSize({ width: 411, height: 420 });
    await touch(mert, 'Zeynep Arslan: soru sor');
    await mert.page.setViewportSize(phoneSize);
    // On a laptop, the chat covers nothing, so its field keeps the focus for the next message.
    const { keyboard } = zeynep.page;
    await zeynep.page.setViewportSize({ width: 1366, height: 650 });
    await zeynep.see('Sana soru soruldu');
    await zeynep.type('Masaya yaz', 'Beşte');
    await keyboard.press('Enter');
    await zeynep.see(/: Beşte$/);
    await keyboard.type('Ya sen?');
    await keyboard.press('Enter');
    await zeynep.see(/: Ya sen\?$/);
    await zeynep.page.setViewportSize(phoneSize);

    // A hidden card reveals neither the place nor who is a spy.
    await elif.see('Vapur, gizli yer');
    await elif.find('Kartı gizle').dblclick();
    await elif.seeNo('Vapur, gizli yer');
    await zeynep.see('Sen CASUSSUN');
    await touch(zeynep, 'Kapalıçarşı, üstünü çiz');
    await zeynep.see('27 kaldı');
    await touchBesideThumb(zeynep, 'Sen CASUSSUN', 'Vapur, üstünü çiz');
    await zeynep.see('26 kaldı');
    await touch(zeynep, 'Kartı gizle');
    await zeynep.seeNo('26 kaldı');

    for (const player of [elif, can]) await touch(player, 'Casusu oyla');
    await touch(zeynep, /^Elif Yıldız için oy ver/);
    for (const player of [mert, can]) await touch(player, /^Zeynep Arslan için oy ver/);
    // One thumb holds the microphone button while the other one votes.
    await touch(elif, 'Bas-konuş');
    const microphone = elif.find('Bas-konuş: konuşmak için basılı tut');
    await elif.drag(microphone, microphone, {
      hold: async (tapBeside) => {
        await elif.see('Konuşuyorsun');
        await tapBeside(elif.find(/^Zeynep Arslan için oy ver/));
        await elif.see('Zeynep casus çıktı!', TIMEOUT_MS);
      },
    });
    await touch(elif, 'Bas-konuş');
    await can.see('Zeynep casus çıktı!', TIMEOUT_MS);
    const title = 'Son şansın: yeri tahmin et';
    await zeynep.see(title);
    // A new sheet ignores taps at first, because they may have been meant for the table below it.
    await zeynep.page.waitForTimeout(700);
    await touchBesideThumb(zeynep, title, 'Kız Kulesi');
    await touchBesideThumb(zeynep, title, 'Tahmin et: Kız Kulesi');
    for (const player of [elif, mert, can]) await player.see('Kazandın!', TIMEOUT_MS);
    await zeynep.see('Kaybettin', TIMEOUT_MS);
    await can.see('Oyuncular kazandı: bütün casuslar yakalandı. Yer: Vapur.');

    // The three who caught the spy share all four stakes.
    const winnings = accounts.map(({ chips }, seat) => chips - before[seat]);
    assert.equal(
      winnings.reduce((sum, chips) => sum + chips),
      4 * stake,
    );
    assert.equal(winnings[2], 0);

    await elif.page.waitForTimeout(700);
    await touchBesideThumb(elif, 'Kazandın!', 'Tekrar oyna');
    for (const player of [mert, zeynep, can]) await touch(player, 'Tekrar oyna');
    await begin(world, players);
    await touch(elif, 'Mert Kaya: soru sor');
    await mert.see('Sana soru soruldu', TIMEOUT_MS);
    // The voice chat continues in the next match.
    for (const player of [elif, mert, zeynep]) await player.see('Mikrofonu kapat');
    await touchBesideThumb(zeynep, 'Sen CASUSSUN', 'Mikrofonu kapat');
    await zeynep.see('Mikrofonu aç');
  },
};
