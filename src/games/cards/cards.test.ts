/*
 * Checks the pure geometry and text helpers of the card tables with hand-computed numbers, without
 * rendering anything.
 */
import { cardSpeech } from './CardFace';
import { cardHeight } from './cardDesigns';
import { cardShadows, shadowPad } from './cardShadow';
import { edgesFromCenters, stripIndex } from './handStrip';
import { makeStage, poseAroundOrigin } from './layers';

test('divides a hand into strips halfway between its cards', () => {
  const edges = edgesFromCenters([100, 140, 180], 38);
  expect(edges).toEqual([62, 120, 160, 218]);
  // A strip includes its left edge but not its right one, so 120 belongs to strip 1 and 218 is
  // already outside.
  expect([61, 119.9, 120, 217, 218].map((x) => stripIndex(edges, x))).toEqual([-1, 0, 1, 2, -1]);
  expect([edgesFromCenters([50], 10), edgesFromCenters([], 10), stripIndex([], 5)]).toEqual([[40, 60], [], -1]);
});

test('finds the position of a card that is rotated about a point below it, as in a fan', () => {
  const near = (value: number) => expect.closeTo(value, 1);
  // The pivot lies 0.8 * 106 = 84.8 below the card's centre, so 10 degrees shift it by 84.8 * sin
  // = 14.73 and 84.8 * (1 - cos) = 1.29.
  expect(poseAroundOrigin(100, 500, 76, 106, 10)).toEqual({ x: near(114.73), y: near(501.29), rotate: 10 });
  expect(poseAroundOrigin(100, 500, 76, 106, -10)).toEqual({ x: near(85.27), y: near(501.29), rotate: -10 });
});

test('scales a table design, centres its middle band and aligns its last band with the bottom edge', () => {
  const bands = { top: 0, midTop: 150, midBottom: 500, bottom: 700 };
  const tall = makeStage(390, 800, bands);
  expect([tall.s, tall.yTop(100), tall.yMid(325), tall.yBot(700)]).toEqual([1, 100, 375, 800]);
  const tiny = makeStage(200, 400, bands);
  // The width would give 200 / 390 = 0.51, but the scale stops at 0.6. The design is then 234 wide
  // and overflows by 17 on both sides.
  expect([tiny.s, tiny.x(0)]).toEqual([0.6, expect.closeTo(-17, 5)]);
});

test('shadows shrink with the card, its ring shrinks less, and the layer has space for the shadows', () => {
  const cast = '0px 10px 16px rgba(0, 0, 0, 0.42)';
  expect(cardShadows(0.5, cast, 'take', false)).toEqual([
    '0px 0px 0px 1.8px #6EE7B7',
    '0px 0px 15.6px rgba(52, 211, 153, 0.75)',
    '0px 5px 8px rgba(0, 0, 0, 0.42)',
  ]);
  expect(cardShadows(1, null, 'gold', true)).toHaveLength(1);
  // The blur reaches 1.5 * 16 = 24, the offset of 10 moves that down, and each side gets 1 extra.
  expect(shadowPad([cast])).toEqual({ l: 25, t: 15, r: 25, b: 35 });
  expect(shadowPad([])).toEqual({ l: 1, t: 1, r: 1, b: 1 });
  expect([cardHeight('pisti', 38), cardHeight('batak', 50)]).toEqual([53, 72]);
});

test('names cards as players do', () => {
  expect(cardSpeech({ suit: 'D', rank: '10' })).toBe('Karo 10');
  expect(cardSpeech({ suit: 'C', rank: 'K' })).toBe('Sinek Papaz');
});
