import type { Journeys } from './journey';
import type { Player } from './player';

/** Swipes are tested while all animations of the stage run. */
export const journeysNeedAnimations = true;

const TIMEOUT_MS = 10_000;

/** Selects a game on the stage and starts quick play. For the two tile games, this only opens the list of modes. */
export async function startQuickPlay(player: Player, name: string) {
  await player.page.getByRole('button', { name, exact: true }).filter({ visible: true }).first().click();
  await player.tap(`${name}: hemen oyna`);
  if (!name.endsWith('Okey')) await player.tap(`${name} hemen oyna`);
}

/** Goes from the first tab to the lobby of a 101 table. */
export async function open101Table(player: Player) {
  await startQuickPlay(player, '101 Okey');
  await player.tap('Bu modla oyna');
}

export const journeys: Journeys = {
  'the stage can be turned by swipes, scrolls with the page, and leads to the tables of its game': async ({
    newPlayer,
  }) => {
    const player = await newPlayer();
    const title = player.page.getByRole('heading').first();
    const seeGame = (name: string) => title.filter({ hasText: name }).waitFor({ timeout: TIMEOUT_MS });
    await seeGame('101 Okey');
    await player.drag({ x: 250, y: 230 }, { x: 130, y: 235 });
    await seeGame('Okey');
    // A swipe can also begin at the very edge, or on the card with the game's name.
    await player.drag({ x: 356, y: 230 }, { x: 236, y: 235 });
    await seeGame('Renk Atak');
    await player.drag(title, { x: 300, y: 425 });
    await seeGame('Okey');
    await player.tap('Sonraki oyun');
    await seeGame('Renk Atak');
    // A mouse turns the stage too, and presses nothing when its button is released.
    await player.dragMouse({ x: 130, y: 230 }, { x: 250, y: 235 });
    await seeGame('Okey');
    await player.tap('Sonraki oyun');
    await seeGame('Renk Atak');
    // A short, slow drag leaves the stage where it is.
    await player.drag({ x: 200, y: 230 }, { x: 175, y: 232 }, { steps: 30 });
    // A busy phone may report a swipe as a single move.
    await player.drag({ x: 130, y: 230 }, { x: 250, y: 230 }, { steps: 1 });
    await seeGame('Okey');
    await player.see('Okey: hemen oyna');

    const button = player.page.getByLabel('Masa kur: 101 Okey');
    await player.tap('Önceki oyun');
    await seeGame('101 Okey');
    await player.drag({ x: 200, y: 300 }, { x: 205, y: 60 });
    await player.page.waitForTimeout(500);
    const box = await button.boundingBox();
    if (!box || box.y > 560) throw new Error("A swipe on the slides doesn't scroll the page");
    await player.drag({ x: 200, y: 60 }, { x: 205, y: 320 });
    await player.tap('101 Okey masaları');
    await player.see('Yeni 101 Okey masası aç');
  },
};
