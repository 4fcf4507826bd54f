import type { Journeys } from './journey';
import type { Player } from './player';

/** Counts the frames from now on in which no tab can be seen. Every tab has a bell in its head. */
async function watchForBlanks(player: Player): Promise<() => Promise<number>> {
  const watch = await player.page.evaluateHandle(() => {
    const blanks = {
      frames: 0,
      look() {
        const bells = [...document.querySelectorAll('[aria-label="Bildirimler"]')];
        if (!bells.some((bell) => bell.checkVisibility({ opacityProperty: true }))) blanks.frames += 1;
        requestAnimationFrame(() => blanks.look());
      },
    };
    blanks.look();
    return blanks;
  });
  return () => watch.evaluate(({ frames }) => frames);
}

const chosen = (player: Player) => player.page.locator('[aria-selected=true]').getAttribute('aria-label');

export const journeys: Journeys = {
  'hasty taps on the tabs never show a blank and end where the last one points': async ({ newPlayer }) => {
    const player = await newPlayer();
    const blanks = await watchForBlanks(player);
    const tabs = new Map<string, { x: number; y: number }>();
    for (const label of ['Oyna', 'Masalar', 'Keşfet', 'Mesajlar', 'Profil']) {
      const box = (await player.page.getByRole('button', { name: label, exact: true }).boundingBox())!;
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
    if ((await blanks()) > 0) throw new Error(`The screen was blank for ${await blanks()} frames`);
  },

  'the way back leads over the screens and keeps the bar in step': async ({ newPlayer }) => {
    const player = await newPlayer();
    await player.tap('Mesajlar');
    await player.see('Henüz mesajın yok.');
    await player.page.waitForTimeout(400);
    await player.tap('Bildirimler');
    await player.see('Geri dön');
    await player.page.goBack();
    await player.see('Henüz mesajın yok.');
    await player.page.goBack();
    await player.see('Botlarla oyna');
    if ((await chosen(player)) !== 'Oyna') throw new Error(`The bar shows ${await chosen(player)}`);
  },
};
