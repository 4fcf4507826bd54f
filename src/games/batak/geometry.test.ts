/*
 * Checks the table layout that `batakGeo` computes, partly against exact numbers and partly
 * against rules that must hold on many screen sizes. The exact cases pin down the portrait design
 * at scale 1 and the mix of fixed and scaled lengths in landscape. The others make sure that the
 * hand can be reached, that the trick stays visible, that flights start in the right place and
 * that touches find the right card. Changing a design constant will usually break the exact cases
 * first.
 */
import { cardHeight } from '../cards/cardDesigns';
import { cardIndexAt } from '../cards/handStrip';
import { poseAroundOrigin } from '../cards/layers';
import { batakGeo, relSeat, SELECT_LIFT } from './geometry';

/**
 * Matches within 0.05 and can stand inside `toEqual` and `toMatchObject`, where a plain number
 * would need exact equality.
 */
const near = (value: number) => expect.closeTo(value, 1);

test("a portrait screen of the design size uses the design's own scale", () => {
  // 708 is the design's height from its top band to its bottom, 784 - 76. At scale 1 a design
  // position just loses those 76 units, so the score table at 80 lands at 4.
  const geo = batakGeo(390, 708);
  expect([geo.score, geo.trump, geo.bidBadge]).toEqual([
    { x: 8, y: 4, w: 110 },
    { x: 258, y: 4, w: 126 },
    { x: 258, y: 60 },
  ]);
  expect([0, 1, 2, 3].map(geo.trick)).toEqual([
    { x: 164, y: 310, rotate: 4 },
    { x: 212, y: 262, rotate: 12 },
    { x: 164, y: 212, rotate: -5 },
    { x: 116, y: 262, rotate: -14 },
  ]);
  // The seat's height is the avatar (44), the ring (10), the name (19) and the block below (51),
  // which makes 124.
  expect([geo.seats[1].x, geo.seats[1].h, geo.touch.y, geo.zone]).toEqual([
    310,
    124,
    524,
    { x: 94, y: 190, w: 202, h: 226 },
  ]);
});

test('in portrait, thirteen cards overlap in an arc and a selected one is raised', () => {
  const geo = batakGeo(390, 708);
  const [first, middle] = [geo.handSlot(0, 13), geo.handSlot(6, 13)];
  // Thirteen cards have a step of 276 / 12 = 23 and turn by 30 / 12 = 2.5 degrees each. The fan is
  // 12 * 23 + 64 = 340 wide and so starts at (390 - 340) / 2 = 25. The first card is six places
  // from the middle, hence -15 degrees.
  expect([first.x, first.rotate, middle.rotate, geo.handSlot(1, 13).x - first.x]).toEqual([25, -15, 0, 23]);
  // The outermost card lies lower on the arc by (1 - cos 15°) * 420.
  expect(first.y - middle.y).toBeCloseTo(14.3, 1);
  expect(middle.y - geo.handSlot(6, 13, SELECT_LIFT).y).toBe(30);
  expect(geo.handSlot(0, 1)).toMatchObject({ x: 163, rotate: 0 });
  expect(geo.handEdges(0)).toEqual([]);
});

test('in landscape, combines fixed and scaled distances', () => {
  const geo = batakGeo(844, 344, { left: 47, right: 0 });
  // The height limits the scale here: 344 less 37 points of fixed distances, divided by the height
  // of the landscape design. The width would allow 781 / 600, which is larger.
  const k = 307 / 366.68;
  expect(geo.p(1)).toBeCloseTo(k, 6);
  expect(geo.score).toEqual({ x: 55, y: 4, w: near(110 * k) });
  // The avatar's column is at its minimum of 70, since 44 * k + 10 is only about 47. Half of it is
  // taken from the centre of the usable width, 445.5, which the notch shifts to the right.
  expect(geo.seats[2]).toMatchObject({ x: near(410.5), y: 4, w: near(70 + 72 * k), h: near(44 * k + 29), av: 70 });
  expect(geo.statusTop).toBeCloseTo(4 + 44 * k + 29 + 4 * k, 6);
  expect(geo.trickW).toBeCloseTo(54 * k, 6);
  expect(geo.me).toEqual({ x: near(55 + 24), y: near(344 - 23 - 20 * k - 5) });
  expect(geo.turn).toMatchObject({ x: near(geo.me.x + 20 * k + 5 + 8 * k), column: true });
  expect(geo.panel.bid?.width).toBeCloseTo(600 * k + 4, 3);
  // The insets reach the end-of-deal view as padding, so the notch at 47 appears only on its left
  // side.
  expect([geo.myTricks.right, geo.dealEnd.padL, geo.dealEnd.padR]).toEqual([8, 47, 0]);
});

test('on a small phone in landscape, the score table and the trump badge keep a minimum width', () => {
  // The scale is about 0.69, which would give widths of only 76 and 87, so the minimums of 84 and
  // 100 apply.
  const { score, trump } = batakGeo(640, 290);
  expect([score, trump]).toEqual([
    { x: 8, y: 4, w: 84 },
    { x: 532, y: 4, w: 100 },
  ]);
});

// The panel takes the widest box that stays clear of the side players' bubbles. At 640 × 290 there
// is room for about 432 points and one row needs 418. At 568 × 300 the room is 356, too little for
// 434 but enough for 305. At 480 × 320 even the smaller box is too wide.
test.each([
  ['in one row', 640, 290, 600],
  ['in two rows', 568, 300, 420],
  ["at the panel's default width", 480, 320, null],
])('in landscape, lays out the bids %s', (_how, W, H, units) => {
  const geo = batakGeo(W, H);
  // The 4 points are fixed, so they are added after scaling. Without a fitting box, `bid` is
  // undefined and the panel uses its own width.
  expect(geo.panel.bid?.width).toEqual(units === null ? undefined : expect.closeTo(geo.p(units) + 4, 3));
});

// Width, height, notch on both sides, and rows in the score table. The rows only affect landscape,
// where they push the side seats down.
test.each([
  [360, 568, 0, 4],
  [320, 470, 0, 4],
  [390, 760, 0, 2],
  [640, 290, 0, 4],
  [640, 314, 0, 2],
  [667, 329, 0, 4],
  [844, 344, 47, 4],
  [915, 366, 48, 2],
])('at %d × %d, the whole hand is in reach and the trick is visible', (W, H, notch, rows) => {
  const geo = batakGeo(W, H, { left: notch, right: notch }, rows);
  const trickH = cardHeight('batak', geo.trickW);
  // A single card has no step, two are the smallest real fan, and thirteen are squeezed together
  // the most.
  for (const n of [1, 2, 7, 13]) {
    const edges = geo.handEdges(n);
    expect(edges).toHaveLength(n + 1);
    expect(edges[0]).toBeGreaterThanOrEqual(Math.max(notch, geo.touch.x));
    expect(edges[n]).toBeLessThanOrEqual(Math.min(W - notch, geo.touch.x + geo.touch.w));
    // The edges are the left edges of all cards, followed by the right edge of the last one.
    const slots = Array.from({ length: n }, (_, i) => geo.handSlot(i, n));
    expect([...slots.map(({ x }) => x), slots[n - 1].x + slots[n - 1].w]).toEqual(edges.map((x) => expect.closeTo(x)));
    for (const { y } of slots) expect(y).toBeGreaterThan(geo.touch.y);
  }
  for (const rel of [0, 1, 2, 3]) {
    const { x, y } = geo.trick(rel);
    expect(x).toBeGreaterThan(notch);
    expect(y).toBeGreaterThan(0);
    // The trick may cover no more than the upper edge of the hand.
    expect(y + trickH).toBeLessThan(geo.handSlot(0, 1).y + 0.15 * geo.handSlot(0, 1).h);
  }
  // The drop zone may reach at most 10 units into the touch area, so that a card still resting in
  // the hand isn't taken as dropped on the table.
  expect(geo.zone.y + geo.zone.h).toBeLessThanOrEqual(geo.touch.y + geo.p(10));
});

test("a played card starts its flight at its place in the hand, or small at another player's seat", () => {
  for (const geo of [batakGeo(390, 708), batakGeo(844, 344)]) {
    // Card 3 of 7 is the middle one.
    const slot = geo.handSlot(3, 7);
    const flight = geo.handFlight(3, 7);
    // The flying card has the trick's width, so its scale has to bring it to the width of the hand
    // card. Scaling keeps the centre in place, which is why the centres are compared below.
    expect(flight.scale! * geo.trickW).toBeCloseTo(slot.w, 6);
    // The middle card of a fan isn't rotated, so its box equals the slot.
    expect(flight.x + geo.trickW / 2).toBeCloseTo(slot.x + slot.w / 2, 6);
    const seatFlight = geo.seatFlight(1);
    expect(seatFlight).toMatchObject({ rotate: 30, scale: 0.4, opacity: 0.6 });
    expect(seatFlight.x + geo.trickW / 2).toBeCloseTo(geo.seatCenter(1).x, 6);
  }
});

test('a touch on the corner of a card finds that card, even if it is rotated', () => {
  for (const geo of [batakGeo(390, 708), batakGeo(844, 344)]) {
    // `handSlot` describes a rotation about the middle of the lower edge. The conversion gives
    // boxes that rotate about their own centre, which the corner calculation below relies on.
    const frames = Array.from({ length: 13 }, (_, i) => {
      const { x, y, w, h, rotate } = geo.handSlot(i, 13);
      return { ...poseAroundOrigin(x, y, w, h, rotate, 0.5, 1), w, h };
    });
    // Takes a point 7 to the right of and 12 below the upper left corner, and rotates it with the
    // card about the centre. The point must lie in the strip that the next card leaves free, which
    // is 23 wide in portrait.
    const corners = frames.map(({ x, y, w, h, rotate }) => {
      const angle = (rotate * Math.PI) / 180;
      const [dx, dy] = [7 - w / 2, 12 - h / 2];
      return [
        x + w / 2 + dx * Math.cos(angle) - dy * Math.sin(angle),
        y + h / 2 + dx * Math.sin(angle) + dy * Math.cos(angle),
      ];
    });
    expect(corners.map(([x, y]) => cardIndexAt(frames, x, y))).toEqual(frames.map((_, i) => i));
  }
});

// Covers the wrap from seat 3 to seat 0: seen from seat 3, seat 0 is (0 - 3 + 4) % 4 = 1, the next
// in turn. Adding 4 keeps the remainder from going negative.
test('seats are numbered from the player, in turn order', () => {
  for (const mySeat of [0, 1, 2, 3]) {
    expect([0, 1, 2, 3].map((after) => relSeat((mySeat + after) % 4, mySeat))).toEqual([0, 1, 2, 3]);
  }
});
