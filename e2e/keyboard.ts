/*
 * Checks that text fields and lists stay usable while an on-screen keyboard takes up part of the
 * page. `simulateKeyboard` runs inside the page and replaces `visualViewport`, while
 * `expectAboveKeyboard` measures elements from outside. Both have to work with the same height.
 * The simulation has to be installed before the app's scripts run, so a page that is already open
 * must be reloaded.
 */
import type { Locator } from 'playwright-core';
import type { Journeys } from './journey';
import type { Player } from './player';
import { passAgeGate } from './signIn';

export const KEYBOARD_HEIGHT = 290;

/**
 * Simulates an on-screen keyboard, because a headless browser has none. The keyboard covers the bottom of the page
 * while a text field is focused.
 */
export function simulateKeyboard(height: number) {
  // Has to be an `EventTarget`, so that the app can listen for `resize` as on the real object.
  const viewport = Object.assign(new EventTarget(), { offsetTop: 0, scale: 1, height: 0 });
  const measure = () => {
    const isTyping = document.activeElement?.matches('input, textarea');
    // In a window 640 px high, a keyboard of 290 px leaves 350 px while a field has the focus, and
    // all 640 px otherwise.
    viewport.height = window.innerHeight - (isTyping ? height : 0);
    viewport.dispatchEvent(new Event('resize'));
  };
  measure();
  Object.defineProperty(window, 'visualViewport', { value: viewport, configurable: true });
  // While focus moves from one field to the next, `focusout` fires before the new field is active.
  // Measuring 50 ms later avoids reporting a closed keyboard in between.
  for (const event of ['focusin', 'focusout', 'resize']) window.addEventListener(event, () => setTimeout(measure, 50));
}

/**
 * Waits until the whole element lies between the top of the page and the keyboard. An element
 * without a box counts as not there yet. After 20 pauses of 100 ms, about 2 s, it gives up and
 * reports the last box.
 */
export async function expectAboveKeyboard(player: Player, what: Locator, name: string) {
  const keyboardTop = player.page.viewportSize()!.height - KEYBOARD_HEIGHT;
  for (let attempt = 0; ; attempt += 1) {
    const box = await what.boundingBox();
    if (box && box.y >= 0 && box.y + box.height <= keyboardTop) return;
    if (attempt === 20)
      throw new Error(`The keyboard begins at ${keyboardTop} and covers "${name}": ${JSON.stringify(box)}`);
    await player.page.waitForTimeout(100);
  }
}

export const journeys: Journeys = {
  'the fields of the first form stay visible above the keyboard, and a list can be scrolled to its end': async ({
    firstStart,
  }) => {
    const player = await firstStart();
    await player.page.addInitScript(simulateKeyboard, KEYBOARD_HEIGHT);
    await player.reload();
    await player.tap('Tanıtımı atla');
    await player.tap('Misafir olarak devam et');
    for (const field of ['Doğum günü', 'Doğum ayı', 'Doğum yılı']) {
      await player.tap(field);
      await expectAboveKeyboard(player, player.find(field), field);
    }
    await passAgeGate(player);
    await player.tap('İl seç');
    await player.tap('Ara…');
    // The wheel scrolls whatever is under the mouse pointer, so the pointer has to be over the
    // list first.
    await player.page.mouse.move(180, 250);
    const scrollDown = async () => {
      await player.page.mouse.wheel(0, 2000);
      await player.page.waitForTimeout(100);
    };
    while (!(await player.find('Zonguldak').isVisible())) await scrollDown();
    // The keyboard may still be opening, which leaves less space for the list. So keep scrolling.
    for (let time = 0; time < 10; time += 1) await scrollDown();
    await expectAboveKeyboard(player, player.find('Zonguldak'), 'Zonguldak');
  },

  'the page reports a smaller window even after a focused text field was removed': async ({ newPlayer }) => {
    const { page } = await newPlayer();
    await page.evaluate(() => {
      // Simulate Firefox and Safari, which fire no `focusout` when a focused field is removed.
      addEventListener('focusout', (event) => event.stopImmediatePropagation(), { capture: true, once: true });
      const field = document.body.appendChild(document.createElement('input'));
      field.focus();
      field.remove();
      // Added only after the field is gone, so the class shows that a `resize` event still gets
      // through to listeners afterwards.
      addEventListener('resize', () => document.body.classList.add('lower'));
    });
    await page.setViewportSize({ width: 360, height: 500 });
    await page.locator('.lower').waitFor();
  },
};
