/*
 * Checks the computed table layout for a range of window sizes in portrait and landscape, with and
 * without insets. Each size is computed once, with the voice option on, and the tests then only
 * compare frames, so nothing is rendered.
 */
import type { LayoutFrame } from '../tilekit/layout';
import { RACK_PAD } from '../tilekit/rackGeometry';
import { computeOkeyLayout } from './layout';

const INSETS = { top: 0, bottom: 0, left: 0, right: 0 };

/**
 * Frames that merely touch don't overlap, and a frame without width or height never does, so a
 * hidden score plate can't fail the test.
 */
const overlap = (a: LayoutFrame, b: LayoutFrame) =>
  a.w > 0 && b.w > 0 && a.x < b.x + b.w && b.x < a.x + a.w && a.y < b.y + b.h && b.y < a.y + a.h;

describe.each([
  [360, 640],
  [390, 844],
  [412, 915],
  [568, 320],
  [640, 360],
  [800, 360],
  [844, 390],
  [1280, 800],
  // Here, the phone's system bars and the bar of a voice call take up space above and below the table.
  [360, 640, { ...INSETS, top: 68, bottom: 48 }],
])('at %i × %i', (width, height, insets = INSETS) => {
  const layout = computeOkeyLayout(width, height, insets, { voice: true });
  const { rack, discards, scores, seats, stock, indicator, finish, turnSeconds, turnStatus, actions, sort } = layout;

  test("controls and texts don't overlap", () => {
    const pieces = { rack, stock, indicator, finish, turnSeconds, turnStatus, actions, sort };
    // Works for the seats, an object with the keys 1 to 3, as well as for the piles and scores,
    // which are arrays from 0 to 3.
    const nameBoxes = (name: string, boxes: object) =>
      Object.entries(boxes).map(([seat, box]): [string, LayoutFrame] => [`${name} ${seat}`, box]);
    const namedBoxes = [
      ...Object.entries(pieces),
      ...nameBoxes('seat', seats),
      ...nameBoxes('pile', discards),
      ...nameBoxes('score', scores),
    ];
    // Compares each box only with those after it, so a pair is reported once, by name, in the
    // failure message.
    const overlaps = namedBoxes.flatMap(([name, box], i) =>
      namedBoxes.slice(i + 1).flatMap(([other, otherBox]) => (overlap(box, otherBox) ? [`${name} on ${other}`] : [])),
    );
    expect(overlaps).toEqual([]);
  });

  test('the status has enough space for its text', () => expect(turnStatus.w).toBeGreaterThanOrEqual(100));

  test('two chat messages fit between the top bar and the seat', () => {
    const { x, y, w, h } = layout.chatLines;
    // The messages are aligned to the bottom of their area.
    const messages = { x, y: y + h - 60, w, h: 60 };
    // Leaves out the lowest 4 units of the bar, so the messages may reach that far into its frame.
    const bar = { ...layout.topLeft, h: layout.topLeft.h - 4 };
    expect([overlap(messages, bar), overlap(messages, seats[3])]).toEqual([false, false]);
  });

  test('rack, piles, buttons and scores are inside the window, and the rack holds ten tiles side by side', () => {
    for (const { x, y, w, h } of [rack, finish, actions, sort, ...discards, ...scores]) {
      expect(Math.min(x, y)).toBeGreaterThanOrEqual(0);
      expect(x + w).toBeLessThanOrEqual(width);
      expect(y + h).toBeLessThanOrEqual(height);
    }
    const { drawW } = layout.sizes;
    expect(drawW).toBeLessThanOrEqual(66);
    // Takes the padding off first, because only the inner width of the rack is available for
    // tiles.
    expect(rack.w - RACK_PAD.left - RACK_PAD.right).toBeGreaterThanOrEqual(10 * drawW);
  });
});
