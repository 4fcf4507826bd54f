import type { Journeys, JourneyWorld } from './journey';
import type { Player } from './player';
import { open101Table, startQuickPlay } from './stage';

/** Pixels that the status bar and the navigation bar cover on a real phone. */
const SYSTEM_BARS = { top: 24, bottom: 48, left: 0, right: 0 };

/**
 * Returns the texts on the screen that are rendered too small to read. Leaves out those that are hidden from screen
 * readers, such as the texts in pictures.
 */
const tinyTexts = (player: Player) =>
  player.page.evaluate(() => {
    const found: string[] = [];
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    while (texts.nextNode()) {
      const element = texts.currentNode.parentElement;
      if (!(element instanceof HTMLElement) || !element.offsetWidth || element.closest('[aria-hidden=true], [inert]'))
        continue;
      const scale = element.getBoundingClientRect().width / element.offsetWidth;
      const size = Number.parseFloat(getComputedStyle(element).fontSize) * scale;
      // `offsetWidth` is rounded to whole pixels, so the result may be slightly too small.
      if (size < 7.6) found.push(`${texts.currentNode.textContent} (${size.toFixed(1)})`);
    }
    return found;
  });

async function expectReadable(player: Player, screen: string) {
  const texts = await tinyTexts(player);
  if (texts.length > 0) throw new Error(`${screen}: ${texts.join(', ')}`);
}

async function closeTable(player: Player) {
  await player.tap('Lobiden çık');
  await player.tap('Çık');
  await player.seeFirstTab();
}

const newPlayerWithBars = async ({ newPlayer }: JourneyWorld) => showSystemBars(await newPlayer());

/** Shows the app between the system bars of a phone. */
async function showSystemBars(player: Player) {
  const devTools = await player.page.context().newCDPSession(player.page);
  await devTools.send('Emulation.setSafeAreaInsetsOverride', { insets: SYSTEM_BARS });
  return player;
}

export const journeys: Journeys = {
  'the button of the first form is visible without scrolling': async ({ firstStart }) => {
    const player = await showSystemBars(await firstStart());
    await player.tap('Tanıtımı atla');
    await player.tap('Misafir olarak devam et');
    const buttonBox = await player.page.getByRole('button', { name: 'Devam', exact: true }).boundingBox();
    const maxY = player.page.viewportSize()!.height - SYSTEM_BARS.bottom;
    if (!buttonBox || buttonBox.y + buttonBox.height > maxY)
      throw new Error(`"Devam" ends below ${maxY}: ${JSON.stringify(buttonBox)}`);
  },

  'the pill that leads back to a table covers neither the play button nor the end of a tab': async (world) => {
    const player = await newPlayerWithBars(world);
    await startQuickPlay(player, 'Pişti');
    await player.tap('Lobiyi küçült');
    const expectUncovered = async (name: string) => {
      // Wait until the pill has slid up to its place.
      await player.page.waitForTimeout(1000);
      const [box, pill] = await Promise.all([name, 'Lobiye dön'].map((label) => player.find(label).boundingBox()));
      if (!box || !pill || box.y + box.height > pill.y) throw new Error(`The pill covers "${name}"`);
    };
    await expectUncovered('Pişti: hemen oyna');
    await player.tap('Profil');
    // Wait a moment, because a new tab can't be scrolled at first.
    await player.page.waitForTimeout(600);
    await player.page.mouse.move(180, 300);
    await player.page.mouse.wheel(0, 5000);
    await expectUncovered('Çıkış yap');
  },

  'a match can be started on the outer screen of a folded phone': async (world) => {
    const player = await newPlayerWithBars(world);
    await player.page.setViewportSize({ width: 411, height: 390 });
    await open101Table(player);
    await player.tap('Hazırım');
    await player.tap('Botlarla başla');
    await player.see(/^Gösterge taşı/, 15_000);
  },

  'no text in five lobbies and at a table of Pişti is too small to read on a small phone': async (world) => {
    const player = await newPlayerWithBars(world);
    await open101Table(player);
    await player.see('4 kişi olunca başlar · 1/4');
    await expectReadable(player, 'The lobby of 101');
    await closeTable(player);
    for (const game of ['Renk Atak', 'Batak', 'Gece Köyü', 'Pişti']) {
      await startQuickPlay(player, game);
      await player.see('Hazırım');
      await expectReadable(player, `The lobby of ${game}`);
      if (game === 'Pişti') break;
      await closeTable(player);
      // Leaving the lobby leads back to the game's introduction. Close that too.
      await player.tap('Daha sonra');
    }
    await player.tap('Hazırım');
    await player.tap('Botlarla başla');
    await player.see('Masadan ayrıl');
    await player.see('SIRA SENDE');
    await expectReadable(player, 'The table of Pişti');
  },
};
