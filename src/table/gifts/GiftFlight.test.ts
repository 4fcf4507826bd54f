/*
 * Checks the two pure functions behind a thrown gift: the duration and control point of its path,
 * and the subtitle on its card. No component is rendered.
 */
import { giftCardSubtitle, giftFlightPath } from './GiftFlight';

const from = { x: 100, y: 400 };
const to = (dx: number, dy: number) => ({ x: from.x + dx, y: from.y + dy });

test.each([
  [300, false, 720],
  [500, false, 850],
  [1000, false, 1150],
  [1000, true, 1322.5],
  [0, false, 720],
])('a flight of %i points (luxury: %s) takes %f ms', (distance, luxury, duration) => {
  expect(giftFlightPath(from, to(distance, 0), luxury).duration).toBeCloseTo(duration, 6);
});

// Offsets are relative to `from`, and negative y is up. For (84, -288) the distance is 300 and the
// bow 102, so the control point is (42 + 0.96 × 102, -144 + 0.28 × 102) = (139.92, -115.44).
test.each([
  ['to the right', 300, 0, 150, -102],
  ['to the left', -300, 0, -150, -102],
  ['straight up', 0, -300, 102, -150],
  ['straight down', 0, 300, 102, 150],
  ['steeply up', 84, -288, 139.92, -115.44],
  ['steeply down', -84, 288, 55.92, 172.56],
  ['a long way', 1000, 0, 500, -150],
  ['a short way', 20, 0, 10, -46],
])('a gift thrown %s curves upwards or to the right', (_way, dx, dy, controlX, controlY) => {
  const { control } = giftFlightPath(from, to(dx, dy), false);
  expect([control.x - from.x, control.y - from.y]).toEqual([expect.closeTo(controlX, 6), expect.closeTo(controlY, 6)]);
});

test.each([
  ['Yat → Ali', 'Ali için'],
  ['Yatağan → Ali', 'Yatağan → Ali'],
  ['Ayşe → Ali', 'Ayşe → Ali'],
  ['Yat', 'Yat'],
])('the caption %j becomes %j on the card of a yacht', (caption, subtitle) => {
  expect(giftCardSubtitle(caption, 'Yat')).toBe(subtitle);
});
