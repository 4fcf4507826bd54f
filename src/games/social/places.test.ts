/*
 * Checks where things go at a table, using plain numbers and without rendering anything. The
 * landscape layout and the text scale are compared with exact boxes and factors. The ring is
 * tested partly with fixed values and partly with geometry: the tests rebuild the edges of
 * pictures and name plates from what `ringLayout` returns and check that they keep clear of each
 * other and of the middle. Seats are counted from the player's own one at the bottom, which is
 * seat 0 unless a test says otherwise.
 */
import { formatSpokenTimeLeft } from '../../ui/format';
import { TABLE_CHAT_PREVIEW_DIMENSIONS } from './ChatPanel';
import { clockText } from './PhaseHeader';
import { computeRingContentCentreY, maxRingContentWidth, ringLayout } from './ringLayout';
import { portraitTableScale, socialLandscapeLayout } from './socialLayout';

const insets = (left = 0, right = 0, bottom = 0) => ({ left, right, bottom });
const box = (x: number, y: number, w: number, h: number) => ({ x, y, w, h });

// The columns and the gaps of 8 between them fill the window: 8 + 240 + 8 + 315 + 8 + 257 + 8 =
// 844. Cut-outs move the right edge inwards, so the chat ends at 561 + 228 = 789, which is 844 −
// 47 − 8. A visible height of 150 out of 344 counts as a keyboard, but 310 doesn't.
test.each([
  [
    'a typical phone',
    { width: 844, height: 344, insets: insets() },
    {
      s: 1,
      left: box(8, 6, 240, 332),
      ring: box(256, 6, 315, 332),
      right: box(579, 6, 257, 332),
      bar: box(579, 6, 257, 56),
      chat: box(579, 70, 257, 166),
      controls: box(579, 244, 257, 94),
      mic: 56,
      micLabelW: 175,
      toolsW: 70,
      typing: false,
    },
  ],
  [
    'a phone with cut-outs',
    { width: 844, height: 344, insets: insets(47, 47, 21) },
    { chat: box(561, 70, 228, 154), mic: 54, toolsW: 68, micLabelW: 148 },
  ],
  [
    'a small phone, where both columns shrink',
    { width: 560, height: 300, insets: insets() },
    { s: 0.8, left: box(8, 6, 163, 288), ring: box(179, 6, 185, 288), mic: 45, toolsW: 56, micLabelW: 112 },
  ],
  [
    'a tablet',
    { width: 1280, height: 700, insets: insets() },
    { left: box(8, 6, 290, 688), ring: box(306, 6, 648, 688) },
  ],
  [
    'a table without an action bar',
    { width: 844, height: 344, insets: insets(), bar: false },
    { bar: null, chat: box(579, 6, 257, 230) },
  ],
  [
    'an open keyboard',
    { width: 844, height: 344, insets: insets(), visibleH: 150 },
    { typing: true, bar: null, controls: null, chat: box(579, 6, 257, 138) },
  ],
  ['a bar too small to be a keyboard', { width: 844, height: 344, insets: insets(), visibleH: 310 }, { typing: false }],
])('landscape layout for %s', (_phone, space, boxes) => {
  // Compares only the boxes that a row lists, so most rows name just what differs in their case.
  expect(socialLandscapeLayout(space)).toMatchObject(boxes);
});

test.each([
  ['a phone', 390, 794, 1],
  ['a small phone', 300, 500, 0.8],
  ['a tablet', 800, 1230, 1.2],
  ['a wide window without the height for larger text', 700, 650, 1],
])('text scale in portrait on %s', (_window, w, h, scale) => {
  expect(portraitTableScale({ w, h })).toBe(scale);
});

// In the first row, the pictures shrink from 58 in steps of 4 to 46. The highest centre is then at
// 23 + 6 = 29 and the lowest at 354 − 23 − 39 − 2 = 290, so `ry` is 261 / 2 = 130.5. In the last
// row, the space is smaller than a seat, and the radii stop at 0 instead of becoming negative.
test.each([
  [10, 390, 354, { avatar: 58, maxRx: 140, maxRy: 165 }, { avatar: 46, rx: 140, ry: 130.5 }],
  [8, 360, 260, { avatar: 50, maxRx: 148, maxRy: 120 }, { avatar: 38 }],
  [10, 300, 200, { avatar: 52 }, { avatar: 36 }],
  [1, 300, 300, { avatar: 52 }, { avatar: 52 }],
  [10, 20, 20, { avatar: 52 }, { rx: 0, ry: 0 }],
])('places %d players in %d × %d', (count, w, h, options, ring) => {
  expect(ringLayout(count, 0, w, h, options)).toMatchObject(ring);
});

test.each([
  ['the pictures of four players shrink to make space for the card between them', 4, 195, 57],
  ['nothing shrinks if there is enough space', 4, 300, 46],
])('on a flat ring, %s', (_case, count, h, min) => {
  const ring = ringLayout(count, 0, 360, h, { avatar: 46, scale: 0.92, maxRx: 137, maxRy: 111, middleH: 57 });
  // The tall ring is judged by its pictures, the flat one by its middle. At height 195, the
  // pictures shrink to the minimum of 36 × 0.92 = 33.12, which leaves about 45 for the middle.
  // Only when the top caption moves onto its picture does the middle grow to about 65.
  expect(h > 250 ? ring.avatar : ring.middle.to - ring.middle.from).toBeGreaterThanOrEqual(min);
});

// Eight players have one seat at the very top, while five have two at the same height, so both of
// those captions have to move.
test.each([
  [8, [4]],
  [5, [2, 3]],
])('on the flattest ring of %d players, the captions of the upper seats make space for the card', (count, raised) => {
  const ring = ringLayout(count, 0, 360, 190, { avatar: 46, scale: 0.92, maxRx: 137, maxRy: 111, middleH: 57 });
  expect(ring.covered.flatMap((isCovered, seat) => (isCovered ? [seat] : []))).toEqual(raised);
  expect(ring.middle.to - ring.middle.from).toBeGreaterThan(47);
});

test('on a narrow ring, the middle is as wide as the pictures at the sides allow', () => {
  // Returns the width that `maxRingContentWidth` allows, and the free width between the outermost
  // pictures for comparison.
  const widthsFor = (count: number, height: number) => {
    const ring = ringLayout(count, 0, 212, 300, { avatar: 38, scale: 0.8 });
    return [
      maxRingContentWidth(ring, 0.8, height),
      2 * (Math.max(...ring.points.map(({ x }) => x)) - ring.cx) - ring.avatar,
    ];
  };
  // This gap belongs to four players, whose side seats sit at the full radius. With six, the side
  // seats reach only 0.87 of it, so the width has to be smaller.
  const [width, gap] = widthsFor(4, 67);
  expect(width).toBe(gap);
  // At the sides, six players sit in two rows, and content with little height fits between them.
  expect([widthsFor(6, 67)[0] < gap, widthsFor(6, 50)[0]]).toEqual([true, Infinity]);
});

test('on a narrow ring, the names beside the middle extend away from it', () => {
  const middle = { middleH: 50, middleW: 138 };
  const ring = ringLayout(8, 0, 212, 300, { avatar: 38, scale: 0.8, ...middle });
  const gap = 2 * (ring.points[6].x - ring.cx) - ring.avatar;
  // Finds how far the inner edge of each side name is from the centre line. `nameOver` shifts the
  // middle of a plate by half its value, and half of `nameW` leads from there to the edge.
  const inner = [2, 6].map((seat) => {
    const side = Math.sign(ring.points[seat].x - ring.cx);
    return Math.abs(ring.points[seat].x + (ring.nameOver[seat] - side * ring.nameW[seat]) / 2 - ring.cx);
  });
  // Makes sure that the content wants more width than there is. Otherwise the names wouldn't be
  // under pressure.
  expect(gap).toBeLessThan(middle.middleW);
  // A plate may overlap the content by 2.5 × 0.8 = 2 points, so a tolerance of 3 is enough.
  for (const edge of inner) expect(edge).toBeGreaterThan(gap / 2 - 3);
});

test.each([
  ['a small phone with system bars', 360, 236, { avatar: 54, scale: 0.92, maxRx: 129, maxRy: 152 }, [3, 7]],
  ['a small phone without system bars', 360, 316, { avatar: 54, scale: 0.92, maxRx: 129, maxRy: 152 }, [3, 7]],
  ['a phone in landscape', 315, 332, { avatar: 52, scale: 1 }, []],
])('with ten players on %s, no seat covers the caption of another one', (_phone, w, h, options, covered) => {
  // Without `middleH`, the middle always counts as high enough, so captions move only because of a
  // crowded neighbour. Seats 3 and 7 sit straight above seats 2 and 8.
  const ring = ringLayout(10, 0, w, h, options);
  expect(ring.covered.flatMap((isCovered, seat) => (isCovered ? [seat] : []))).toEqual(covered);
});

test.each([
  ['a typical phone', 390, 500, 1],
  ['a small phone', 360, 316, 0.92],
  ['a small phone with system bars', 360, 236, 0.92],
])('on %s, the last messages fit between the players without making them smaller', (_phone, w, h, scale) => {
  for (const count of [6, 8, 10]) {
    const options = { avatar: 58 * scale, scale, maxRx: 140 * scale, maxRy: 165 * scale };
    const height = TABLE_CHAT_PREVIEW_DIMENSIONS.height * scale;
    const ring = ringLayout(count, 0, w, h, {
      ...options,
      middleH: height,
      middleW: TABLE_CHAT_PREVIEW_DIMENSIONS.width * scale,
    });
    // The same ring without content in the middle is the reference, since crowding alone may
    // already shrink the pictures.
    expect(ring.avatar).toBe(ringLayout(count, 0, w, h, options).avatar);
    expect(maxRingContentWidth(ring, scale, height)).toBeGreaterThan(155 * scale);
    const top = computeRingContentCentreY(ring, scale, height) - height / 2;
    expect(top).toBeGreaterThanOrEqual(ring.middle.from - 1);
  }
});

test('the player sits at the bottom, and the other seats follow clockwise', () => {
  const positions = (mySeat: number, count: number) => {
    const { points, cx, cy } = ringLayout(count, mySeat, 390, 354, { avatar: 40 });
    // Rounding is needed because the cosine at the bottom is not exactly 0, and a tiny remainder
    // would count as left or right.
    return points.map(({ x, y }) => `${['left', '', 'right'][Math.sign(Math.round(x - cx)) + 1]}${y > cy ? '↓' : '↑'}`);
  };
  expect(positions(2, 6)).toEqual(['right↑', 'right↓', '↓', 'left↓', 'left↑', '↑']);
  // Seat 7 doesn't exist at a table of five, so `ringLayout` puts seat 0 at the bottom.
  expect(positions(7, 5)[0]).toBe('↓');
});

// Started seconds count in full: 61 001 ms show as 62 seconds. The spoken text is coarser and
// turns these 62 seconds into 70.
test.each([
  [61_001, '01:02', '1 dakika 10 saniye kaldı'],
  [9001, '00:10', '10 saniye kaldı'],
  [600_000, '10:00', '10 dakika kaldı'],
  [-5, '00:00', '0 saniye kaldı'],
])('shows %d ms as %s', (ms, text, spoken) => {
  expect([clockText(ms), formatSpokenTimeLeft(ms)]).toEqual([text, spoken]);
});

test.each([
  [8, 330],
  [10, 470],
])('with %d players, some name plates are wider than their seats, and none covers anything', (count, h) => {
  const ring = ringLayout(count, 0, 390, h, { avatar: 50, maxRx: 150, maxRy: 165 });
  const { points, avatar, seatW, nameW, nameOver } = ring;
  // A plate is at least slightly wider than its seat, so a factor of 1.4 proves that some names
  // use free space beside them.
  expect(Math.max(...nameW)).toBeGreaterThan(1.4 * seatW);
  const around = (x: number, y: number, w: number, height: number) => [x - w / 2, y, x + w / 2, y + height];
  const plates = points.map(({ x, y }, seat) => around(x + nameOver[seat] / 2, y + avatar / 2 + 6, nameW[seat], 16));
  const faces = points.map(({ x, y }) => around(x, y - avatar / 2, avatar, avatar));
  const covers = (a: number[], b: number[]) => a[0] < b[2] && b[0] < a[2] && a[1] < b[3] && b[1] < a[3];
  const covered = plates.flatMap((plate, seat) => {
    // Plates come first and faces second, both in seat order, so the remainder gives the seat:
    // with 8 players, entry 11 is the face of seat 3. A seat's own parts are left out.
    const others = [...plates, ...faces].filter((_, other) => other % count !== seat);
    return others.some((other) => covers(plate, other)) || plate[0] < 0 || plate[2] > 390 ? [seat] : [];
  });
  expect(covered).toEqual([]);
});
