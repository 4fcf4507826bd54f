import type { Player } from './player';

interface LabelledElement {
  label: string;
  /** The middle of the element. */
  x: number;
  y: number;
  width: number;
}

/**
 * Reads all texts and labels of a table in one query. A match has so many steps that separate queries would take too
 * long.
 */
export async function readTableOnScreen({ page }: Player) {
  const { text, named } = await page.evaluate(() => ({
    text: document.body.textContent,
    named: [...document.querySelectorAll('[aria-label]')]
      .filter((element) => element.checkVisibility())
      .map((element): LabelledElement => {
        const { x, y, width, height } = element.getBoundingClientRect();
        return { label: element.getAttribute('aria-label') ?? '', x: x + width / 2, y: y + height / 2, width };
      }),
  }));
  return {
    says: (words: string) => text.includes(words),
    find: (pattern: RegExp) => named.find(({ label }) => pattern.test(label)),
  };
}
