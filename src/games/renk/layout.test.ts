/*
 * Checks the table layout and the fan of cards against known positions, and then tests rules that
 * must hold for every hand size in a range. Each test feeds a `renkLayout` result into `handSlots`
 * or `dropZone`.
 */
import { dropZone, handSlots, renkLayout } from './layout';

/**
 * With one digit of precision, values may differ by less than 0.05.
 */
const near = (value: number) => expect.closeTo(value, 1);

test("a portrait table 390 wide uses the design's own scale", () => {
  // The width gives 390 / 390 = 1 and the height 756 / 706, about 1.07. The smaller one becomes
  // `k`, so the expected numbers are plain design units.
  const L = renkLayout(390, 760, 4);
  expect(L).toMatchObject({
    k: 1,
    handTop: 606,
    row: { y: 550 },
    toastTop: 516,
    deck: { x: 88, y: 295 },
    pile: { x: 172, y: 281 },
    canak: { x: 131, y: 121 },
    deckC: { x: 119, y: 339 },
    pileCardC: { x: 236, y: 344.6 },
    anchors: { top: { x: 163, y: 32 }, left: { x: 38, y: 271 }, me: { x: 195, y: 656 } },
  });
});

test('a landscape table is scaled to fit its window', () => {
  const L = renkLayout(800, 360, 4, { left: 0, right: 0 });
  expect(L).toMatchObject({
    k: near(0.93),
    pile: { x: near(321.9), y: near(75.8) },
    colorPill: { x: near(452.1), y: near(110.2) },
    handX: near(112.7),
    handW: near(531.8),
    handTop: near(227),
    sideY: near(87.3),
    toastMaxW: 620,
    pickerK: 1.1,
  });
  expect(dropZone(L).y1).toBeLessThanOrEqual(L.handTop);
});

// Seven cards keep the full step of 36 and span 282, so the fan starts at 195 - 141 = 54. Fifteen
// would need a step of 300 / 14, about 21.4, which is below the minimum of 22, so they become a
// strip.
test.each([
  [1, [162, 32, 0], [162, 32, 0], false],
  [7, [54, 41.9, -12], [270, 41.9, 12], false],
  [15, [12, 34, 0], [432, 34, 0], true],
])('a hand of %i cards reaches from %j to %j', (count, first, last, scroll) => {
  const hand = handSlots(count, renkLayout(390, 760, 4));
  const ends = [hand.slots[0], hand.slots[count - 1]].map(({ x, y, rot }) => [near(x), near(y), near(rot)]);
  expect([first, last]).toEqual(ends);
  expect(hand.scroll).toBe(scroll);
});

test.each([
  [320, 568],
  [360, 518],
  [390, 760],
])("at %i × %i, the outermost card's number is readable in a hand of up to 29 cards", (W, H) => {
  const L = renkLayout(W, H, 4);
  for (let count = 1; count < 30; count++) {
    const { slots, cardW } = handSlots(count, L);
    const [{ x, rot }] = slots;
    // x of the corner mark. The card rotates around the middle of its lower edge.
    const angle = (rot * Math.PI) / 180;
    // A negative rotation makes the sine negative and moves the mark to the left. That makes the
    // leftmost card the critical one.
    const markX = x + cardW * (0.5 - 0.28 * Math.cos(angle) + 1.23 * Math.sin(angle));
    expect(markX).toBeGreaterThan(5);
  }
});

test.each([
  ['in portrait', renkLayout(390, 760, 4)],
  ['on a small phone', renkLayout(360, 518, 4)],
  ['in landscape', renkLayout(844, 390, 4, { left: 40, right: 40 })],
])('%s, adding a card never flattens the fan', (_phone, L) => {
  // Strips are left out because their cards aren't rotated, which would look like a flattened fan.
  const fans = Array.from({ length: 30 }, (_, i) => handSlots(i + 1, L)).filter(({ scroll }) => !scroll);
  const angles = fans.map(({ slots }) => Math.round(Math.abs(slots[0].rot)));
  // The comparator is needed because the default sort compares strings and would put 12 before 2.
  expect(angles).toEqual([...angles].sort((a, b) => a - b));
});

test('in landscape, the fan rotates its cards by at most 12 degrees and fits into its area', () => {
  const L = renkLayout(844, 390, 4, { left: 40, right: 40 });
  for (let count = 2; count < 30; count++) {
    const { slots, scroll, cardW } = handSlots(count, L);
    const last = slots[count - 1];
    expect(Math.abs(last.rot)).toBeLessThanOrEqual(12.01);
    // A strip may be wider than the area, since it scrolls.
    if (!scroll) expect(last.x + cardW).toBeLessThanOrEqual(L.handW);
  }
});
