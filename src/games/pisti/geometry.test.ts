/*
 * Checks the layout of pişti tables in both orientations. A few screen sizes are compared with
 * exact positions, while a wider range of sizes is checked only for relations, such as the hand
 * staying on the screen.
 */
import { handCenters, handDragPose, handSlot, pistiGeo, scoreCenter } from './geometry';

/**
 * With 1 digit, `closeTo` accepts a difference below 0.05.
 */
const near = (value: number) => expect.closeTo(value, 1);

test('in portrait, one mapping serves the whole design', () => {
  const design = pistiGeo(390, 708);
  // The scale is 1 here because 784 - 76 = 708, so each y is just 76 less than in the design.
  expect([design.mid.x(195), design.mid.yTop(100), design.mid.yMid(357), design.mid.yBot(700)]).toEqual([
    195, 24, 281, 624,
  ]);
  expect(design.area).toEqual({ x: 0, y: 532, w: 390, h: 176 });
  const phone = pistiGeo(412, 800);
  expect([phone.mid.x(195), phone.area.y]).toEqual([near(206), near(614.07)]);
});

test('in landscape, the table leaves space for the notch and scales with the height', () => {
  const small = pistiGeo(800, 360);
  // The height sets the scale, (348 - 8) / 300 = 1.133, but the side regions stop at 1.1. The zone
  // would begin above the screen, so its y is clamped to 0.
  expect([small.mid.s, small.score.s, small.mid.yMid(290), small.hand.yBot(662), small.zone.y]).toEqual([
    near(1.133),
    near(1.1),
    near(6),
    near(225.93),
    0,
  ]);
  const notched = pistiGeo(915, 412, { left: 48, right: 0 });
  expect([notched.eventRow?.x, notched.mid.s, notched.mid.yMid(290), notched.mid.yMid(420)]).toEqual([
    56,
    1.2,
    near(22),
    near(178),
  ]);
});

test.each([
  [360, 584, 0],
  [320, 430, 0],
  [390, 760, 0],
  [640, 308, 0],
  [667, 323, 0],
  [844, 338, 47],
  [915, 360, 48],
])('at %d × %d, the hand is on the screen, and its touch area is below the drop zone', (W, H, notch) => {
  const g = pistiGeo(W, H, { left: notch, right: notch });
  const cards = [0, 1, 2, 3].map((i) => handDragPose(g.hand, i, 4, true));
  for (const card of cards) {
    expect(card.x).toBeGreaterThan(notch);
    expect(card.x + card.w).toBeLessThan(W - notch);
    // The hand may extend slightly below the edge, because players read the corners of the cards.
    expect(card.y + card.h * 0.8).toBeLessThan(H);
    expect(card.y + card.h / 2).toBeGreaterThan(g.area.y);
  }
  expect(g.zone.y + g.zone.h).toBeLessThanOrEqual(g.area.y);
  expect(scoreCenter(g, true).x).toBeLessThan(scoreCenter(g, false).x);
});

test('four cards are spread evenly about the middle, and a single card is upright', () => {
  const { hand } = pistiGeo(390, 708);
  expect([0, 1, 2, 3].map((i) => handSlot(hand, i, 4).x)).toEqual([52, 122, 192, 262]);
  expect([0, 1, 2, 3].map((i) => handSlot(hand, i, 4).rotate)).toEqual([-9, -3, 3, 9]);
  // This 76 is the top of `PISTI_BANDS`, not the equal `HAND_W`. A lone card sits at 658 instead
  // of 662.
  expect(handSlot(hand, 0, 1)).toMatchObject({ x: 157, y: 658 - 76, rotate: 0 });
  expect(handCenters(hand, 2)).toEqual([160, 230]);
});
