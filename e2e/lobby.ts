import type { ServiceSettings } from '../service/settings';
import type { Journeys } from './journey';
import { KEYBOARD_HEIGHT, simulateKeyboard } from './keyboard';
import type { Player } from './player';
import { open101Table, startQuickPlay } from './stage';

/** The countdown is long enough to see it, and to leave the lobby before it ends. */
export const settings: Partial<ServiceSettings> = { countdownMs: 5000 };

/**
 * Milliseconds to wait for a change in the lobby. The app polls the lobby every 0.8 s, but a busy machine may take
 * longer.
 */
export const LOBBY_TIMEOUT_MS = 15_000;

/** Seats both players at one Pişti table, which has two seats. */
export async function sitDownAtPisti(first: Player, second: Player) {
  await startQuickPlay(first, 'Pişti');
  await first.see('2 kişi olunca başlar · 1/2');
  await startQuickPlay(second, 'Pişti');
  for (const player of [second, first]) await player.see('Herkes hazır olunca başlar · 0/2 hazır');
}

/**
 * Returns the time at which this phone's countdown ends, in seconds. These times can be compared, even if one phone
 * shows its countdown much later than the other.
 */
async function countdownEnd(player: Player) {
  const countdownText = await player.find(/^Başlıyor \d/).innerText({ timeout: LOBBY_TIMEOUT_MS });
  return Date.now() / 1000 + Number(countdownText.slice(-1));
}

/**
 * Makes both players ready. Checks that the second one sees when the first one is ready, and that both phones count
 * down to the same moment.
 */
export async function makeBothReady(first: Player, second: Player) {
  await first.tap('Hazırım');
  await second.see('Herkes hazır olunca başlar · 1/2 hazır', LOBBY_TIMEOUT_MS);
  await second.tap('Hazırım');
  const [one, other] = await Promise.all([first, second].map(countdownEnd));
  // The countdowns show whole seconds, so the results may differ a little.
  if (Math.abs(one - other) > 2) throw new Error(`The countdowns end ${Math.abs(one - other)} s apart`);
}

/**
 * Waits until “Davet et” disappears, and returns the names of the buttons that taps at these points would press just
 * then. The name is empty where a tap would press nothing.
 */
const buttonsWhenTableFills = (player: Player, points: { x: number; y: number }[]) =>
  player.page.evaluate(async (points) => {
    while (document.querySelector('[aria-label="Takipçilerini masaya davet et"]'))
      await new Promise(requestAnimationFrame);
    return points.map(({ x, y }) => document.elementFromPoint(x, y)?.closest('[role=button]')?.ariaLabel ?? '');
  }, points);

export const journeys: Journeys = {
  'a player who is inviting others just when the table fills up does not get ready by mistake': async ({
    newPlayer,
  }) => {
    const [ayse, can] = [await newPlayer(), await newPlayer()];
    await startQuickPlay(ayse, 'Pişti');
    const centreOf = async (label: string) => {
      const { x, y, width, height } = await ayse.boxOf(label);
      return { x: x + width / 2, y: y + height / 2 };
    };
    const places = [await centreOf('Hazırım'), await centreOf('Takipçilerini masaya davet et')];
    await can.tap('Masalar');
    for (const isSheetOpen of [false, true]) {
      if (isSheetOpen) await ayse.tap('Takipçilerini masaya davet et');
      const [[atReady, atInvite]] = await Promise.all([
        buttonsWhenTableFills(ayse, places),
        can.choose(/masasına katıl \(Pişti\)/),
      ]);
      // The sheet covers the lobby. While it is open, nobody can mean to tap “Hazırım”.
      if (atReady !== (isSheetOpen ? '' : 'Hazırım') || atInvite !== '')
        throw new Error(`Taps would press “${atReady}” and “${atInvite}”`);
      await can.tap('Lobiden çık');
      await ayse.see('Son kişi kaldın', LOBBY_TIMEOUT_MS);
      await ayse.tap('Tamam');
    }
  },

  'when the owner leaves during the countdown, the other player becomes the owner and can play against a bot': async (
    world,
  ) => {
    const [ayse, can] = [await world.newPlayer(), await world.newPlayer()];
    await startQuickPlay(ayse, 'Pişti');
    await can.tap('Masalar');
    await can.choose(/masasına katıl \(Pişti\)/);
    for (const player of [ayse, can]) await player.tap('Hazırım');
    await can.see(/^Başlıyor \d/, LOBBY_TIMEOUT_MS);
    await ayse.tap('Lobiden çık');
    await can.see('Son kişi kaldın', LOBBY_TIMEOUT_MS);
    await can.tap('Tamam');
    await can.see('2 kişi olunca başlar · 1/2');
    await can.tap('Botlarla başla');
    await can.see('Masadan ayrıl');
    await ayse.seeFirstTab();
    await ayse.seeNo('Lobiye dön');
  },

  'a player gets from the first tab to the first tiles of a match against bots': async ({ newPlayer }) => {
    const player = await newPlayer();
    await open101Table(player);
    await player.see('4 kişi olunca başlar · 1/4');
    await player.tap('Botlarla başla');
    await player.see('Herkes hazır değil');
    await player.tap('Tamam');
    await player.tap('Hazırım');
    await player.tap('Botlarla başla');
    await player.page.locator('[data-testid^=rack-tile-]').nth(20).waitFor({ timeout: 10_000 });
  },

  'the lobby stays active behind other screens, and the match starts on top of them': async ({ newPlayer }) => {
    const [ayse, can] = [await newPlayer(), await newPlayer()];
    await sitDownAtPisti(ayse, can);
    await ayse.page.goBack();
    await ayse.see('Lobiye dön');
    await ayse.see(/^Hazır değilsin · /);
    await ayse.tap('Lobiye dön');
    await ayse.tap('Hazırım');
    await ayse.tap('Lobiyi küçült');
    await ayse.tap('Profil');
    // So far, signing out costs no stake, and the dialog mentions none. The start of the match must close the dialog.
    await ayse.tap('Çıkış yap');
    await ayse.see('Yine de çık');
    await can.tap('Hazırım');
    await ayse.see('Oyun başlıyor!', LOBBY_TIMEOUT_MS);
    await ayse.see('Masadan ayrıl');
    await ayse.seeNo('Yine de çık');
  },

  'a phone that was asleep when the match began wakes up at the table': async ({ newPlayer }) => {
    const [ayse, can] = [await newPlayer(), await newPlayer()];
    await sitDownAtPisti(ayse, can);
    await can.tap('Hazırım');
    await ayse.see('Herkes hazır olunca başlar · 1/2 hazır', LOBBY_TIMEOUT_MS);
    // Pausing the scripts simulates a sleeping phone: no timer runs, and responses wait.
    const devTools = await can.page.context().newCDPSession(can.page);
    await devTools.send('Debugger.enable');
    await devTools.send('Debugger.pause');
    await ayse.tap('Hazırım');
    await ayse.see('Masadan ayrıl');
    await devTools.send('Debugger.resume');
    await devTools.detach();
    await can.see('Masadan ayrıl', LOBBY_TIMEOUT_MS);
  },

  'the latest message in a waiting room stays visible after the keyboard has closed': async ({ newPlayer }) => {
    const player = await newPlayer();
    await player.page.addInitScript(simulateKeyboard, KEYBOARD_HEIGHT);
    await player.reload();
    await startQuickPlay(player, 'Casus Kim?');
    for (const word of 'bir iki üç dört beş altı yedi sekiz'.split(' ')) {
      await player.type('Odaya yaz', word);
      await player.page.keyboard.press('Enter');
    }
    await player.seeNo('Hazırım');
    await player.find('Odaya yaz').blur();
    await player.see('Hazırım');
    const newest = await player.find(/: sekiz$/).elementHandle();
    await player.page.waitForFunction((newest) => {
      const { x, y, height } = newest!.getBoundingClientRect();
      return newest!.contains(document.elementFromPoint(x + 1, y + height / 2));
    }, newest);
  },
};
