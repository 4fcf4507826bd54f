import type { Player } from './player';

interface Named {
  label: string;
  /** Its middle, and how wide it is. */
  x: number;
  y: number;
  width: number;
}

/** What a table says and names, in one quick look: a whole match has too many steps for slower ones. */
export async function lookAtTable({ page }: Player) {
  const { text, named } = await page.evaluate(() => ({
    text: document.body.textContent,
    named: [...document.querySelectorAll('[aria-label]')]
      .filter((element) => element.checkVisibility())
      .map((element): Named => {
        const { x, y, width, height } = element.getBoundingClientRect();
        return { label: element.getAttribute('aria-label') ?? '', x: x + width / 2, y: y + height / 2, width };
      }),
  }));
  return {
    says: (words: string) => text.includes(words),
    find: (wanted: RegExp) => named.find(({ label }) => wanted.test(label)),
  };
}
