/*
 * Checks the pure layout functions with fixed sizes, chosen so that each case is decided by a
 * different limit. Spreading one change over a common base shows which input tips the result.
 */
import { cizLandscapeLayout, maskLayout, tableLayout } from './layout';

const portrait = {
  width: 390,
  avail: 700,
  infoH: 64,
  toolsH: 100,
  lockedH: 46,
  stripH: 80,
  inputH: 102,
  feedMin: 96,
  drawer: false,
  choosing: false,
  compact: false,
};

// The canvas may be at most 390 - 28 = 362 wide, and optional parts must leave it 72% of that,
// about 260.6. With 600 available, dropping only the placeholder leaves 258, so the strip goes too
// and the side becomes 338.
test.each([
  ['everything fits', {}, { side: 312, showStrip: true, toolsKind: 'locked' }],
  [
    'a large canvas takes priority over everything else',
    { avail: 600 },
    { side: 338, showStrip: false, toolsKind: null },
  ],
  ['the drawer has tools', { avail: 600, drawer: true }, { side: 238, showStrip: false, toolsKind: 'draw' }],
  [
    'the word cards take priority over the tools',
    { avail: 500, drawer: true, choosing: true },
    { side: 238, showStrip: false, toolsKind: null },
  ],
  ['the keyboard is open', { avail: 300, compact: true }, { side: 120, showStrip: false, toolsKind: null }],
])('portrait layout: %s', (_when, change, layout) => {
  expect(tableLayout({ ...portrait, ...change })).toEqual(layout);
});

const landscape = {
  width: 800,
  height: 344,
  insets: { left: 44, right: 44, bottom: 21 },
  infoH: 64,
  guessH: 52,
  drawH: 92,
  lockedH: 38,
  stripH: 72,
  feedMin: 72,
  typing: false,
};

test('the landscape layout puts everything but the canvas into one column', () => {
  const drawer = cizLandscapeLayout(landscape);
  expect(drawer).toMatchObject({ side: 309, canvas: { x: 52, y: 6, w: 317 }, col: { x: 377, w: 371 }, strip: null });
  // Boxes are stacked 8 apart: 6 + 64 + 8 = 78. After the tools, 13 of the spare height is left,
  // too little for the strip.
  expect([drawer.info, drawer.tools, drawer.feed, drawer.guess].map((box) => [box?.y, box?.h])).toEqual([
    [6, 64],
    [78, 92],
    [178, 85],
    [271, 52],
  ]);
  const guesser = cizLandscapeLayout({ ...landscape, drawH: 0 });
  expect(guesser).toMatchObject({ strip: { y: 78, h: 72 }, feed: { y: 158, h: 105 }, toolsKind: null });
  const typing = cizLandscapeLayout({ ...landscape, height: 200, typing: true });
  expect(typing).toMatchObject({ tools: null, strip: null, col: { w: 440 } });
});

const hidden = (...words: number[]) => [...words.map((count) => '_'.repeat(count)).join(' ')];

// On one line, 5, 3 and 4 letters get tiles of 11, below the 15 required. Splitting after the
// first word allows 22, after the second only 19.
test.each([
  [hidden(5, 3, 4), 200, 22, [[5], [3, 4]]],
  [hidden(12), 200, 13, [[12]]],
  [hidden(5), 258, 22, [[5]]],
  [[], 200, 22, []],
  [hidden(5), 0, 22, []],
])('fits the word %j into a width of %d', (mask, width, tile, lines) => {
  const layout = maskLayout(mask, width);
  expect([layout.tile, layout.lines.map((line) => line.map((word) => word.length))]).toEqual([tile, lines]);
});
