import type { Journeys } from './journey';
import type { Player } from './player';

/**
 * Counts the frames in which the topmost tab is empty, and returns a function that returns the count so far. A tab is
 * empty if it shows neither the bell in its header nor the spinner that appears while its code loads.
 */
async function countBlankFrames(player: Player): Promise<() => Promise<number>> {
  const blanksHandle = await player.page.evaluateHandle(() => {
    const tabs = [...document.querySelectorAll('[role=tablist]')].at(-1)!.parentElement!.previousElementSibling!;
    const blanks = { frames: 0 };
    const checkFrame = () => {
      const [top] = [...tabs.children]
        .filter((tab) => tab.checkVisibility({ opacityProperty: true }))
        .sort((one, other) => Number(getComputedStyle(other).zIndex) - Number(getComputedStyle(one).zIndex));
      if (!top?.querySelector('[aria-label^="Bildirimler"], [role=progressbar]')) blanks.frames += 1;
    };
    // Check each frame right before the browser paints it. That is when a `ResizeObserver` is called, but only if a
    // size has changed. So change a size in every frame.
    const ruler = document.body.appendChild(document.createElement('div'));
    ruler.style.cssText = 'position: fixed; height: 0; width: 0';
    new ResizeObserver(checkFrame).observe(ruler);
    const nextFrame = () => {
      ruler.style.width = ruler.style.width === '0px' ? '1px' : '0px';
      requestAnimationFrame(nextFrame);
    };
    nextFrame();
    return blanks;
  });
  return () => blanksHandle.evaluate(({ frames }) => frames);
}

/**
 * Returns the label of the tab that is selected in the tab bar. The bar comes last in the page, after the screens,
 * which may have tabs of their own.
 */
const selectedTab = (player: Player) =>
  player.page.locator('[role=tab][aria-selected=true]').last().getAttribute('aria-label');

/** All animations run, because every frame between two quick taps is checked. */
export const journeysNeedAnimations = true;

export const journeys: Journeys = {
  'quick taps on the tabs never show a blank screen, and the last tap decides which tab opens': async ({
    newMember,
  }) => {
    // Sign in with Google. One of the tabs shows no bell to guests, so `countBlankFrames` would take it for empty.
    const player = await newMember('Elif Yıldız');
    await player.seeFirstTab();
    const blankFrames = await countBlankFrames(player);
    const { page } = player;
    // The timer runs in the page, so it starts only after a busy page has handled the taps.
    const settle = () => page.evaluate(() => new Promise((settled) => setTimeout(settled, 900)));
    const tabs = new Map<string, { x: number; y: number }>();
    for (const label of ['Oyna', 'Masalar', 'Keşfet', 'Mesajlar', 'Profil']) {
      const box = (await page.getByRole('tab', { name: label, exact: true }).boundingBox())!;
      tabs.set(label, { x: box.x + box.width / 2, y: box.y + box.height / 2 });
    }
    for (const [labels, pause] of [
      [['Keşfet', 'Oyna', 'Keşfet'], 90],
      [['Profil', 'Oyna', 'Masalar'], 130],
      [[...tabs.keys(), ...tabs.keys()], 30],
    ] as const) {
      for (const label of labels) {
        await player.tap(tabs.get(label)!);
        await page.waitForTimeout(pause);
      }
      await settle();
      if ((await selectedTab(player)) !== labels.at(-1))
        throw new Error(`${labels.join(', ')} ended at ${await selectedTab(player)}`);
    }
    await player.see('Çıkış yap');
    await player.drag(tabs.get('Keşfet')!, tabs.get('Keşfet')!, { steps: 1, hold: () => page.waitForTimeout(700) });
    await settle();
    if ((await selectedTab(player)) !== 'Keşfet') throw new Error(`A slow tap ended at ${await selectedTab(player)}`);
    if ((await blankFrames()) > 0) throw new Error(`The screen was blank for ${await blankFrames()} frames`);
  },

  'the second half of a double tap on a close button presses nothing underneath': async ({ newMember }) => {
    const player = await newMember('Elif Yıldız');
    const tapTwice = async (label: string) => {
      const { x, y, width, height } = await player.boxOf(label);
      // Send both taps at once. On a busy machine, waiting for the first one to be handled would make the second one
      // too late for a double tap.
      const tap = () => player.page.touchscreen.tap(x + width / 2, y + height / 2);
      await Promise.all([tap(), tap()]);
      // Wait until anything that the second tap opened would be visible.
      await player.page.waitForTimeout(600);
    };
    await player.tap(player.find(/çip, çip al$/));
    await player.see('SINIRLI SÜRE');
    // Give the shop time to open.
    await player.page.waitForTimeout(600);
    await tapTwice('Şimdilik geç');
    await player.tap(player.find(/^Premium satın al/));
    await player.see('Ödenecek tutar');
    await player.page.waitForTimeout(600);
    await tapTwice('Satın almaktan vazgeç');
    await tapTwice('Mağazayı kapat');
    if (player.page.context().pages().length > 1) throw new Error('A web page was opened');
    if ((await selectedTab(player)) !== 'Oyna') throw new Error(`The tab is ${await selectedTab(player)}`);
    await player.tap('Masalar');
    await player.see('Bildirimler');
  },

  'the back button returns through the screens and keeps the tab bar in sync': async ({ newPlayer }) => {
    const player = await newPlayer();
    await player.tap('Mesajlar');
    await player.see('Henüz sohbet yok');
    await player.page.waitForTimeout(400);
    await player.tap('Bildirimler');
    await player.see('Henüz bildirim yok');
    await player.page.goBack();
    await player.see('Henüz sohbet yok');
    await player.page.goBack();
    await player.seeFirstTab();
    if ((await selectedTab(player)) !== 'Oyna') throw new Error(`The bar shows ${await selectedTab(player)}`);
  },
};
