import { computeTableLayout, type LayoutFrame, type TableLayout } from './layout';

const UPRIGHT = { top: 24, bottom: 0, left: 0, right: 0 };
const LYING = { top: 0, bottom: 0, left: 0, right: 0 };

const text = ({ x, y, w, h }: LayoutFrame) => [x, y, w, h].map((part) => Math.round(part * 10) / 10).join(' ');

function frames(layout: TableLayout) {
  const { seats, discards, ...rest } = layout;
  const single = Object.entries(rest).filter(([, value]) => value && typeof value === 'object' && 'x' in value);
  return Object.fromEntries([
    ...Object.entries(seats).map(([seat, frame]) => [`seat${seat}`, text(frame)]),
    ...discards.map((frame, seat) => [`discard${seat}`, text(frame)]),
    ...single.map(([name, frame]) => [name, text(frame as LayoutFrame)]),
  ]);
}

test('lays a table onto an upright phone', () => {
  const layout = computeTableLayout(360, 780, UPRIGHT);
  expect(frames(layout)).toEqual({
    topLeft: '8 28 144 40',
    topRight: '204 28 148 40',
    seat1: '304 265 48 82',
    seat2: '75 72 210 52',
    seat3: '8 265 48 82',
    discard0: '310 487 42 69',
    discard1: '310 72 42 55',
    discard2: '8 72 42 55',
    discard3: '8 487 42 69',
    stock: '98 487 44 69',
    indicator: '152 487 42 69',
    meter: '204 487 58 69',
    board: '58 131 244 350',
    turnStatus: '8 562 124 28',
    turnSeconds: '260 562 34 28',
    timerBar: '140 573 112 6',
    myVip: '300 562 52 28',
    actions: '8 596 224 38',
    sort: '240 596 112 38',
    rack: '6 640 348 84',
    chatBar: '8 730 344 44',
    chatPopover: '8 680 344 44',
    chatLines: '64 419 232 58',
  });
  expect(layout.meld).toEqual({ cellW: 11.75, cellH: 16, split: false, blocks: 2, contentW: 242.25 });
});

test('lays a table onto a lying phone', () => {
  const layout = computeTableLayout(780, 360, LYING);
  expect(frames(layout)).toEqual({
    topLeft: '8 4 140 40',
    topRight: '550 4 222 40',
    seat1: '702 101 70 62',
    seat2: '302 1 176 40',
    seat3: '8 101 70 62',
    discard0: '717 167 40 65',
    discard1: '732 48 40 51',
    discard2: '8 48 40 51',
    discard3: '23 167 40 65',
    stock: '344 167 42 65',
    indicator: '396 167 40 65',
    meter: '452 177 88 32',
    board: '84 48 612 113',
    turnStatus: '112 180 170 26',
    turnSeconds: '288 178 40 30',
    timerBar: '151 239 478 3',
    myVip: '154 4 52 40',
    actions: '43 248 86 104',
    sort: '651 248 86 104',
    rack: '137 244 506 112',
    chatPopover: '180 50 420 44',
    chatLines: '90 115 244.8 42',
  });
  expect(layout.meld).toEqual({ cellW: 11.25, cellH: 15, split: true, blocks: 3, contentW: 610.75 });
});

test('makes do with less room', () => {
  expect(computeTableLayout(640, 360, LYING).meld).toMatchObject({ blocks: 2, cellW: 11.25 });

  const tight = computeTableLayout(600, 340, LYING);
  expect([tight.coinW, tight.topRight.w, tight.seats[2].w]).toEqual([84, 198, 168]);

  const tightest = computeTableLayout(520, 300, LYING);
  expect([tightest.seats[2].y, tightest.board.y, tightest.rack.w]).toEqual([48, 92, 159]);

  const square = computeTableLayout(360, 360, LYING);
  expect([square.landscape, square.board.h]).toEqual([false, 40]);
});

test('the voice button moves the player’s own mark along, on a lying phone only', () => {
  const at = (width: number, height: number, voice: boolean) => computeTableLayout(width, height, LYING, { voice });
  expect([at(780, 360, true).topLeft.w, at(780, 360, true).myVip.x]).toEqual([178, 192]);
  expect(at(360, 780, true)).toEqual(at(360, 780, false));
});

const touch = (a: LayoutFrame, b: LayoutFrame) =>
  Math.min(a.x + a.w, b.x + b.w) - Math.max(a.x, b.x) > 0.5 &&
  Math.min(a.y + a.h, b.y + b.h) - Math.max(a.y, b.y) > 0.5;

test.each([
  [360, 640, UPRIGHT],
  [390, 844, { top: 47, bottom: 34, left: 0, right: 0 }],
  [844, 390, { top: 0, bottom: 21, left: 47, right: 47 }],
  [640, 360, LYING],
  [768, 1024, UPRIGHT],
  [1280, 800, LYING],
])('nothing covers anything else at %s by %s', (width, height, insets) => {
  const layout = computeTableLayout(width, height, insets);
  const { topLeft, topRight, stock, indicator, meter, board, turnStatus, turnSeconds, actions, sort, rack } = layout;
  const places = [topLeft, topRight, stock, indicator, meter, board, turnStatus, turnSeconds, actions, sort, rack];
  const all = [...places, ...layout.discards, ...Object.values(layout.seats)];
  const window = {
    x: insets.left,
    y: insets.top,
    w: width - insets.left - insets.right,
    h: height - insets.top - insets.bottom,
  };
  for (const [i, place] of all.entries()) {
    expect(
      [place.x, place.y, -place.x - place.w, -place.y - place.h].every(
        (edge, side) => edge >= [window.x, window.y, -window.x - window.w, -window.y - window.h][side],
      ),
    ).toBe(true);
    for (const other of all.slice(i + 1)) expect([text(place), text(other), touch(place, other)]).toContain(false);
  }
});
