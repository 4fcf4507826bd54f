import type { Settings } from '../service/settings';
import type { Journeys } from './journey';
import { bringKeyboard, KEYBOARD } from './keyboard';
import type { Player } from './player';
import { open101Table, playGame } from './stage';

/** Time to look at a countdown, and to change one's mind. */
export const settings: Partial<Settings> = { countdownMs: 5000 };

/** One poll of the lobby takes less than a second; a busy machine may make more of it. */
export const SOON_MS = 15_000;

/** Both find each other at a table of Pişti, which has two seats. */
export async function meet(first: Player, second: Player) {
  await playGame(first, 'Pişti');
  await first.see('2 kişi olunca başlar · 1/2');
  await playGame(second, 'Pişti');
  for (const player of [second, first]) await player.see('Herkes hazır olunca başlar · 0/2 hazır');
}

/** When the countdown of this phone ends, read off as soon as it shows one: the other phone may hear of it much later. */
async function startOn(player: Player) {
  const shown = await player.find(/^Başlıyor \d/).innerText({ timeout: SOON_MS });
  return Date.now() / 1000 + Number(shown.slice(-1));
}

/** Ready flags and the countdown reach both at once. */
export async function getReady(first: Player, second: Player) {
  await first.tap('Hazırım');
  await second.see('Herkes hazır olunca başlar · 1/2 hazır', SOON_MS);
  await second.tap('Hazırım');
  const [one, other] = await Promise.all([first, second].map(startOn));
  // Each shows whole seconds.
  if (Math.abs(one - other) > 2) throw new Error(`One phone begins ${Math.abs(one - other)} s before the other`);
}

export const journeys: Journeys = {
  'who stays when the owner leaves during the countdown becomes the owner and plays against a bot': async (world) => {
    const [ayse, can] = [await world.newPlayer(), await world.newPlayer()];
    await playGame(ayse, 'Pişti');
    await can.tap('Masalar');
    await can.choose(/masasına katıl \(Pişti\)/);
    for (const player of [ayse, can]) await player.tap('Hazırım');
    await can.see(/^Başlıyor \d/, SOON_MS);
    await ayse.tap('Lobiden çık');
    await can.see('Son kişi kaldın', SOON_MS);
    await can.tap('Tamam');
    await can.see('2 kişi olunca başlar · 1/2');
    await can.tap('Botlarla başla');
    await can.see('Masadan ayrıl');
    await ayse.see('Hemen Oyna');
    await ayse.seeNo('Lobiye dön');
  },

  'from the first tab to the first tile of a match against bots': async ({ newPlayer }) => {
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

  'the lobby goes on while its player looks at something else': async ({ newPlayer }) => {
    const [ayse, can] = [await newPlayer(), await newPlayer()];
    await meet(ayse, can);
    await ayse.page.goBack();
    await ayse.see('Lobiye dön');
    await ayse.see(/^Hazır değilsin · /);
    await ayse.tap('Lobiye dön');
    await ayse.tap('Hazırım');
    await ayse.tap('Lobiyi küçült');
    await ayse.tap('Profil');
    // Signing out costs nothing yet. The match takes the question away.
    await ayse.tap('Çıkış yap');
    await ayse.see('Yine de çık');
    await can.tap('Hazırım');
    await ayse.see('Oyun başlıyor!', SOON_MS);
    await ayse.see('Masadan ayrıl');
    await ayse.seeNo('Yine de çık');
  },

  'a phone that slept through the start wakes up at the table': async ({ newPlayer }) => {
    const [ayse, can] = [await newPlayer(), await newPlayer()];
    await meet(ayse, can);
    await can.tap('Hazırım');
    await ayse.see('Herkes hazır olunca başlar · 1/2 hazır', SOON_MS);
    // A halted script is a phone that sleeps: no timer runs, and answers wait unread.
    const phone = await can.page.context().newCDPSession(can.page);
    await phone.send('Debugger.enable');
    await phone.send('Debugger.pause');
    await ayse.tap('Hazırım');
    await ayse.see('Masadan ayrıl');
    await phone.send('Debugger.resume');
    await phone.detach();
    await can.see('Masadan ayrıl', SOON_MS);
  },

  'whoever has written in a waiting room also sees it once the keyboard is gone': async ({ newPlayer }) => {
    const player = await newPlayer();
    await player.page.addInitScript(bringKeyboard, KEYBOARD);
    await player.reload();
    await playGame(player, 'Casus Kim?');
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
