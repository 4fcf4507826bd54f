/*
 * Turns the rendered page into tiles that a test can reason about. One half runs inside the
 * browser, where it recognises tiles by their background pictures and measures them. The other
 * half runs in the test, where it splits them into rack and table and works out the okey.
 */
import type { Page } from 'playwright-core';
import type { ColorAndValue, Tile, TileColor } from '../src/games/tilekit/rules/tiles';

export interface Point {
  x: number;
  y: number;
}

/**
 * Here `x` and `y` are the upper left corner, unlike a tile's `at`. Both are viewport pixels, so
 * scrolling outdates them.
 */
export interface Box extends Point {
  w: number;
  h: number;
}

export interface TileOnScreen extends Tile {
  /** The middle of the tile. */
  at: Point;
}

/** What a tile table shows: the tiles, the elements whose label starts with a given text, and all texts. */
export interface TilesOnScreen {
  rack: TileOnScreen[];
  tableTiles: TileOnScreen[];
  okey: ColorAndValue | null;
  places: Box[];
  hasText: (words: string) => boolean;
}

export async function readTilesOnScreen(page: Page, label: string): Promise<TilesOnScreen> {
  // This callback runs in the browser: it sees nothing of this module but its argument, and can
  // return only plain data.
  const seen = await page.evaluate((labelStart) => {
    const boxOf = (element: Element) => {
      const { x, y, width: w, height: h } = element.getBoundingClientRect();
      return { x, y, w, h };
    };
    const pictures = [...document.querySelectorAll('div')].flatMap((element) => {
      const image = getComputedStyle(element).backgroundImage;
      // The slash may be URL-encoded. A joker leaves both groups undefined, so it becomes red with
      // value 0, which later marks it as a false okey.
      const face = /tiles(?:\/|%2F)(?:s_)?(?:(red|black|blue|yellow)_(\d+)|joker)\b/.exec(image);
      if (!face) return [];
      const rackId = element.closest('[data-testid^=rack-tile-]')?.getAttribute('data-testid') ?? '';
      const isIndicator = Boolean(element.closest('[aria-label^="Gösterge taşı"]'));
      return [{ color: face[1] ?? 'red', value: Number(face[2] ?? 0), rackId, isIndicator, at: boxOf(element) }];
    });
    const places = [...document.querySelectorAll(`[aria-label^="${labelStart}"]`)].map(boxOf);
    // Leave out live regions, because they may still contain outdated announcements.
    const visibleParts = [...document.body.children].filter((part) => !part.hasAttribute('aria-live'));
    return { pictures, places, text: visibleParts.map((part) => part.textContent).join(' ') };
  }, label);

  // Tiles outside the rack are numbered by their place in the page, so their ids can change
  // between two readings.
  const tiles = seen.pictures.map(
    ({ color, value, rackId, at }, index): TileOnScreen => ({
      id: rackId || `lying-${index}`,
      color: color as TileColor,
      value,
      isFalseOkey: value === 0,
      at: { x: at.x + at.w / 2, y: at.y + at.h / 2 },
    }),
  );
  // The okey is one above the indicator, and 13 wraps to 1: 5 gives 5 % 13 + 1 = 6, and 13 gives 0
  // + 1 = 1.
  const indicator = seen.pictures.find(({ isIndicator }) => isIndicator);
  return {
    rack: tiles.filter((_, index) => seen.pictures[index].rackId),
    tableTiles: tiles.filter((_, index) => !seen.pictures[index].rackId),
    okey: indicator ? { color: indicator.color as TileColor, value: (indicator.value % 13) + 1 } : null,
    places: seen.places,
    hasText: (words) => seen.text.includes(words),
  };
}
