import type { Journeys } from './journey';
import type { Player } from './player';

/** Counts the frames from now on in which no tab can be seen. Every tab has a bell in its head. */
async function watchForBlanks(player: Player): Promise<() => Promise<number>> {
  const watch = await player.page.evaluateHandle(() => {
    const blanks = {
      frames: 0,
      look() {
        const bells = [...document.querySelectorAll('[aria-label^="Bildirimler"]')];
        if (!bells.some((bell) => bell.checkVisibility({ opacityProperty: true }))) blanks.frames += 1;
        requestAnimationFrame(() => blanks.look());
      },
    };
    blanks.look();
    return blanks;
  });
  return () => watch.evaluate(({ frames }) => frames);
}

/** The bar comes after the screens, which have choices of their own. */
const chosen = (player: Player) =>
  player.page.locator('[role=tab][aria-selected=true]').last().getAttribute('aria-label');

/** Each frame counts between two hasty taps. */
export const decorated = true;

export const journeys: Journeys = {
  'hasty taps on the tabs never show a blank and end where the last one points': async ({ newMember }) => {
    // Guests have no bell on one of the tabs.
    const player = await newMember('Elif Yıldız');
    await player.see('Hemen Oyna');
    const blanks = await watchForBlanks(player);
    const tabs = new Map<string, { x: number; y: number }>();
    for (const label of ['Oyna', 'Masalar', 'Keşfet', 'Mesajlar', 'Profil']) {
      const box = (await player.page.getByRole('tab', { name: label, exact: true }).boundingBox())!;
      tabs.set(label, { x: box.x + box.width / 2, y: box.y + box.height / 2 });
    }
    for (const [way, pause] of [
      [['Keşfet', 'Oyna', 'Keşfet'], 90],
      [['Profil', 'Oyna', 'Masalar'], 130],
      [[...tabs.keys(), ...tabs.keys()], 30],
    ] as const) {
      for (const label of way) {
        await player.tap(tabs.get(label)!);
        await player.page.waitForTimeout(pause);
      }
      await player.page.waitForTimeout(900);
      if ((await chosen(player)) !== way.at(-1)) throw new Error(`${way.join(', ')} ended at ${await chosen(player)}`);
    }
    await player.see('Çıkış yap');
    const { page } = player;
    await player.drag(tabs.get('Keşfet')!, tabs.get('Keşfet')!, { steps: 1, hold: () => page.waitForTimeout(700) });
    await page.waitForTimeout(900);
    if ((await chosen(player)) !== 'Keşfet') throw new Error(`A slow tap ended at ${await chosen(player)}`);
    if ((await blanks()) > 0) throw new Error(`The screen was blank for ${await blanks()} frames`);
  },

  'the second of two hasty taps on a way back presses nothing that comes to light': async ({ newMember }) => {
    const player = await newMember('Elif Yıldız');
    const tapTwice = async (label: string) => {
      const { x, y, width, height } = await player.boxOf(label);
      // On a busy machine, a second tap that waits for the first one to be answered comes too late to be a hasty one.
      const tap = () => player.page.touchscreen.tap(x + width / 2, y + height / 2);
      await Promise.all([tap(), tap()]);
      // Whatever it has opened would be there by then.
      await player.page.waitForTimeout(600);
    };
    await player.tap(player.find(/çip, çip al$/));
    await player.see('SINIRLI SÜRE');
    // Whoever reads the offer first is not hasty yet.
    await player.page.waitForTimeout(600);
    await tapTwice('Şimdilik geç');
    await player.tap(player.find(/^Premium satın al/));
    await player.see('Ödenecek tutar');
    await player.page.waitForTimeout(600);
    await tapTwice('Satın almaktan vazgeç');
    await tapTwice('Mağazayı kapat');
    if (player.page.context().pages().length > 1) throw new Error('A page of the web has been opened');
    if ((await chosen(player)) !== 'Oyna') throw new Error(`The tab is ${await chosen(player)}`);
    await player.tap('Masalar');
    await player.see('Bildirimler');
  },

  'the way back leads over the screens and keeps the bar in step': async ({ newPlayer }) => {
    const player = await newPlayer();
    await player.tap('Mesajlar');
    await player.see('Henüz sohbet yok');
    await player.page.waitForTimeout(400);
    await player.tap('Bildirimler');
    await player.see('Henüz bildirim yok');
    await player.page.goBack();
    await player.see('Henüz sohbet yok');
    await player.page.goBack();
    await player.see('Hemen Oyna');
    if ((await chosen(player)) !== 'Oyna') throw new Error(`The bar shows ${await chosen(player)}`);
  },
};
