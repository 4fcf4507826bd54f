/*
 * Scrolls the list of tables down to its tenth entry, switches to another tab and returns through
 * a different button, then checks where the list stands.
 */
import type { Journeys } from './journey';

export const settings = { residents: 200 };

export const journeys: Journeys = {
  'opening the tables of a game shows the top of the list, even if it was scrolled down': async ({ newPlayer }) => {
    const player = await newPlayer();
    const list = player.page.getByLabel(/masasına katıl/);
    await player.tap('Masalar');
    await list.nth(9).waitFor();
    await list.nth(9).scrollIntoViewIfNeeded();
    await player.page.getByRole('tab', { name: 'Oyna', exact: true }).click();
    await player.tap('101 Okey masaları');
    await player.read('Yeni 101 Okey masası aç');
    const box = await player.find('Yeni 101 Okey masası aç').boundingBox();
    // A negative y means that the button lies above the visible page.
    if (!box || box.y < 0) throw new Error(`The top of the list is at ${box?.y}`);
  },
};
