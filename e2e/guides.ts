/*
 * Walks through a game's guide with swipes and buttons, visits the rules and scores, and returns
 * to the step it left. It then switches to a wide, low window, checks that the guide and the
 * game's sheet fit into it without overlaps, and opens a table from there.
 */
import type { Locator } from 'playwright-core';
import type { Journeys } from './journey';

export const journeys: Journeys = {
  'the guide to a game can be swiped through step by step, and leads to a table': async ({ newMember }) => {
    const player = await newMember('Elif Yıldız');
    await player.tap('Tüm Oyunlar');
    await player.tap(player.find(/^Renk Atak,/));
    await player.see('Rengi ya da sayıyı eşle, ilk bitiren kazanır.');
    await player.tap('Nasıl oynanır?');
    // Give the guide time to open.
    await player.page.waitForTimeout(500);
    // The colon after the number keeps step 1 from matching a label such as `Adım 10: `.
    const step = (number: number) => player.find(new RegExp(`^Adım ${number}: `));
    // Drags from the middle of a step by pixels. A negative distance goes left to the next step:
    // -90 leads from step 1 to 2, and 90 from step 3 back to 2.
    const swipe = async (number: number, distance: number, down = 0) => {
      const { x, y, width, height } = await player.boxOf(step(number));
      const middle = { x: x + width / 2, y: y + height / 2 };
      await player.drag(middle, { x: middle.x + distance, y: middle.y + down });
    };
    await swipe(1, -90);
    await step(2).waitFor();
    // Neither swipe changes the step: the first one is too short, and the second one is mostly vertical.
    await swipe(2, -35);
    await swipe(2, 50, 90);
    await player.tap('Devam, sonraki adım');
    await step(3).waitFor();
    await swipe(3, 90);
    await step(2).waitFor();

    await player.tap('Kurallar');
    await player.tap('Bütün kurallar');
    await player.see('ÇEKMEK');
    await player.tap('Puanlar');
    await player.tap('Adım adım');
    await step(2).waitFor();

    const laptop = { width: 1366, height: 650 };
    await player.page.setViewportSize(laptop);
    // Expects the elements from top to bottom.
    const expectStacked = async (...elements: Locator[]) => {
      // Wait until the window has its new size and a sheet has stopped moving.
      await player.page.waitForTimeout(500);
      // The lowest edge so far. After an element at 100 with a height of 200, the next one must
      // begin at 300 or below, and end by 650.
      let minY = 0;
      for (const element of elements) {
        const { y, height } = (await element.boundingBox())!;
        if (y < minY || y + height > laptop.height) throw new Error(`${element} begins at ${y} and is ${height} high`);
        minY = y + height;
      }
    };
    await expectStacked(step(2), player.find(/ceza büyür\.$/), player.find('Devam, sonraki adım'));
    await player.tap('Geri');
    await expectStacked(player.find(/^Rengi ya da/), player.find('Renk Atak hemen oyna'));
    await player.tap('Renk Atak hemen oyna');
    await player.see('Hazırım');
  },
};
