/*
 * Computes whole table layouts for fixed screen sizes and checks the resulting rectangles against
 * each other, not against stored coordinates. The first test needs its frames inside the insets
 * and clear of one another. It leaves out `chatLines`, which may cover open melds on small
 * screens; the second test checks those where they must not.
 */
import { computeTableLayout, type LayoutFrame, type TableLayoutOptions } from './layout';

const PORTRAIT = { top: 24, bottom: 0, left: 0, right: 0 };
const LANDSCAPE = { top: 0, bottom: 0, left: 0, right: 0 };

const text = ({ x, y, w, h }: LayoutFrame) => [x, y, w, h].map((value) => Math.round(value * 10) / 10).join(' ');

/**
 * Frames must share more than half a unit on both axes to count, so touching edges and rounding
 * pass.
 */
const overlaps = (a: LayoutFrame, b: LayoutFrame) =>
  Math.min(a.x + a.w, b.x + b.w) - Math.max(a.x, b.x) > 0.5 &&
  Math.min(a.y + a.h, b.y + b.h) - Math.max(a.y, b.y) > 0.5;

const CALL = { callBar: true };
const VOICE = { voice: true };

test.each([
  [360, 640, PORTRAIT],
  [390, 844, { top: 47, bottom: 34, left: 0, right: 0 }],
  [844, 390, { top: 0, bottom: 21, left: 47, right: 47 }],
  [640, 360, LANDSCAPE],
  [768, 1024, PORTRAIT],
  [1280, 800, LANDSCAPE],
  [844, 390, { top: 0, bottom: 21, left: 47, right: 47 }, CALL],
  [640, 360, LANDSCAPE, CALL],
  [667, 375, LANDSCAPE, VOICE],
  [640, 360, LANDSCAPE, VOICE],
  [600, 340, LANDSCAPE],
  [520, 300, LANDSCAPE],
  [320, 568, PORTRAIT],
])('no two parts of the table overlap at %s by %s', (width, height, insets, extras: TableLayoutOptions = {}) => {
  const layout = computeTableLayout(width, height, insets, extras);
  const { topLeft, topRight, stock, indicator, meter, board, turnStatus, turnSeconds, actions, sort, rack } = layout;
  const frames = [topLeft, topRight, stock, indicator, meter, board, turnStatus, turnSeconds, actions, sort, rack];
  const otherFrames = [layout.timerBar, layout.myVip, ...(layout.chatBar ? [layout.chatBar] : [])];
  // Cells have a minimum width of 8, which could push the columns past a narrow board.
  expect(layout.meld.contentW).toBeLessThanOrEqual(board.w);
  if (extras.callBar) frames.push({ x: width / 2 - 65, y: 2, w: 130, h: 40 });
  const all = [...frames, ...otherFrames, ...layout.discards, ...Object.values(layout.seats)];
  const window = {
    x: insets.left,
    y: insets.top,
    w: width - insets.left - insets.right,
    h: height - insets.top - insets.bottom,
  };
  // Negating the right and bottom edges lets one `>=` test all four sides, here without tolerance.
  for (const [i, frame] of all.entries()) {
    expect(
      [frame.x, frame.y, -frame.x - frame.w, -frame.y - frame.h].every(
        (edge, side) => edge >= [window.x, window.y, -window.x - window.w, -window.y - window.h][side],
      ),
    ).toBe(true);
    // The texts are never `false`, so only the last item can pass; they name both frames on
    // failure.
    for (const other of all.slice(i + 1)) expect([text(frame), text(other), overlaps(frame, other)]).toContain(false);
  }
});

test.each([
  [844, 390, { top: 0, bottom: 21, left: 47, right: 47 }],
  [800, 360, LANDSCAPE],
])('on a landscape phone of %s by %s, chat lines cover neither open melds nor piles', (width, height, insets) => {
  // At 844 wide, 146 remains between meter and discard, above the 130 that lines beside the piles
  // need.
  const { chatLines, board, meter, discards, rack, timerBar } = computeTableLayout(width, height, insets);
  expect([board, meter, ...discards, rack, timerBar].filter((frame) => overlaps(chatLines, frame))).toEqual([]);
});
