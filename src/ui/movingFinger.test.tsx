/*
 * Drives `useOneFingerDrag` without a device: a small component mounts the hook, and `sendTouch`
 * calls the handlers of the gesture it returns with made-up touch events. The callbacks in `calls`
 * write what they are told into shared lists, which the tests compare with what they expect and
 * which are emptied before each test. Jest's fake clock decides how much time lies between
 * touches, since taps, flat hands and cancelled touches are told apart by time. The last group of
 * tests sends back presses after a cancelled touch and counts how many get through to a listener.
 */
import { BackHandler, DeviceEventEmitter } from 'react-native';
import type { Gesture } from 'react-native-gesture-handler';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { type FingerCallbacks, useOneFingerDrag } from './movingFinger';
import { simulateTap } from './simulateTap';

/**
 * The height at which each drag was let go, relative to the view, or null if the thing had to go
 * back to its place.
 */
const drops: (number | null)[] = [];
const taps: unknown[] = [];
/** For each tap that picked nothing up, whether its finger counted as the first of its hand. */
const leads: boolean[] = [];
/**
 * Made once outside the component, because the hook rebuilds its gesture whenever `calls` changes.
 * A touch at x = 30 finds nothing and any other x finds a tile. `take` agrees every time, so a
 * finger starts a drag as soon as it has moved 5 points.
 */
const calls: FingerCallbacks = {
  press: ({ x }) => (x === 30 ? undefined : 'tile'),
  take: () => true,
  move: () => {},
  release: (at, tapped) => {
    drops.push(at?.y ?? null);
    if (tapped) taps.push(tapped.on);
  },
  tap: (press) => leads.push(press.leads),
};
let gesture!: ReturnType<typeof useOneFingerDrag>;
function Table() {
  gesture = useOneFingerDrag('thing', 5, calls);
  return null;
}

let table!: ReactTestRenderer;
// The fake clock has to be in place before the first touch, because the hook reads `Date.now()`
// when a finger comes down and again when it lifts.
beforeEach(async () => {
  jest.useFakeTimers();
  drops.length = 0;
  taps.length = 0;
  leads.length = 0;
  await act(async () => {
    table = create(<Table />);
  });
});
// Unmounting runs the hook's cleanup, which sets `isFingerCarrying` to false. That value lives
// outside the component, so it would otherwise carry over into the next test.
afterEach(async () => {
  await act(async () => table.unmount());
  jest.useRealTimers();
});

/**
 * The handlers call `activate` when a drag starts and `end` when the last finger lifts. Neither
 * needs to do anything here.
 */
const manager = { handlerTag: 0, begin: () => {}, activate: () => {}, end: () => {}, fail: () => {} };

type Kind = 'onTouchesDown' | 'onTouchesMove' | 'onTouchesUp' | 'onTouchesCancelled';
const sendTouch = (kind: Kind, touch: object, numberOfTouches = 1) =>
  (gesture.handlers as ReturnType<typeof Gesture.Manual>['handlers'])[kind]?.(
    { changedTouches: [touch], numberOfTouches } as never,
    manager,
  );

/** How far the finger and the view's top edge are below the top of the window. */
type Step = [finger: number, view: number];

test.each<[string, Step[], number | null]>([
  ['where the finger lifts', [[200, 100]], 100],
  ['back in its place if the view has moved since the last move', [[200, 56]], null],
  [
    'back in its place if the view has moved under a finger that only trembled',
    [
      [200, 56],
      [202, 56],
      [201, 56],
    ],
    null,
  ],
  [
    'where the finger lifts if it has moved on since the view moved',
    [
      [200, 56],
      [230, 56],
      [230, 56],
    ],
    174,
  ],
])('a dragged thing is dropped %s', async (_where, steps, expected) => {
  // Both heights are given in the window, and `y` is their difference, as for a real touch. When
  // the view slides from 100 to 56 under a finger at 200, `y` jumps from 100 to 144 though the
  // finger is still.
  const send = (kind: Kind, [finger, view]: Step) =>
    sendTouch(kind, { id: 0, x: 0, y: finger - view, absoluteX: 0, absoluteY: finger }, kind === 'onTouchesUp' ? 0 : 1);
  send('onTouchesDown', [120, 100]);
  // This move of 80 points starts the drag and records the view's top at 100. Each later step is
  // judged against that.
  send('onTouchesMove', [200, 100]);
  // The last step is the lift itself, the others are moves before it. In the last row, the view
  // slips while the finger is at 200. The finger then reaches 230, which is at least 5 points
  // away, so it drops at 230 - 56 = 174.
  for (const step of steps.slice(0, -1)) send('onTouchesMove', step);
  send('onTouchesUp', steps.at(-1)!);
  expect(drops).toEqual([expected]);
});

test.each([
  ['counts as a tap if the finger only trembles', [12, -8, 15], 1000, ['tile']],
  ["isn't a tap if the finger drags the thing", [12, 16], 300, []],
  ["isn't a tap if the finger comes back to where it started", [30, 2], 300, []],
  ["isn't a tap if the finger holds the thing for long", [12], 1300, []],
])('picking something up %s', async (_who, distances, ms, expected) => {
  const send = (kind: Kind, y: number) =>
    sendTouch(kind, { id: 0, x: 0, y, absoluteX: 0, absoluteY: y }, kind === 'onTouchesUp' ? 0 : 1);
  send('onTouchesDown', 100);
  // The first distance in each row is over 5, so every row picks the tile up. Only the largest
  // distance counts for a tap: 15 is still below `TAP_SLOP`, 16 isn't, and 30 followed by 2 still
  // counts as 30.
  for (const distance of distances) send('onTouchesMove', 100 + distance);
  // Time has to pass before the lift, because that is when the age of the touch is compared with
  // `MAX_TAP_MS`.
  jest.advanceTimersByTime(ms);
  send('onTouchesUp', 100 + distances.at(-1)!);
  expect([taps, drops]).toEqual([expected, [100 + distances.at(-1)!]]);
});

test.each([
  // Finger 0 comes down at "+0" and lifts at "-0".
  ['a hand that comes down flat', '+0 +1 +2 -1 -0 -2', [false, true, false]],
  ['two quick taps', '+0 -0 +1 -1', [true, true]],
  ['two quick taps beside a resting thumb', '+0 wait +1 -1 +2 -2', [true, true]],
  ['a tap after the first finger of a flat hand has lifted', '+0 +1 -0 +2 -2 -1', [true, true, false]],
])('tells intentional taps from accidental ones for %s', (_what, steps, expected) => {
  let down = 0;
  for (const step of steps.split(' ')) {
    // Steps are 20 ms apart, well within the 100 ms in which fingers count as one hand. A wait of
    // 500 ms makes the next finger a first one again.
    jest.advanceTimersByTime(step === 'wait' ? 500 : 20);
    if (step === 'wait') continue;
    const isDown = step[0] === '+';
    down += isDown ? 1 : -1;
    // The running count matters: a finger that comes down with a count of 1 makes the hook forget
    // all others.
    sendTouch(isDown ? 'onTouchesDown' : 'onTouchesUp', { id: Number(step[1]), x: 0, y: 0 }, down);
  }
  // The order is that of the lifts. In the first row finger 1 lifts first and didn't lead, then
  // finger 0, which did, then finger 2.
  expect(leads).toEqual(expected);
});

test.each([
  ['is ignored once after Android cancels the touch of a finger that held a tile', 10, () => {}, 1],
  ['works after Android cancels the touch of a finger that held nothing', 30, () => {}, 2],
  ['works after Android cancels a touch that began far from the sides', 300, () => {}, 2],
  ['works if another finger has come down since the cancelled touch', 10, () => simulateTap(() => {}), 2],
  ['works if the cancelled touch was long ago', 10, () => jest.advanceTimersByTime(10_000), 2],
])('the back button %s', async (_when, x, meanwhile, expectedCalls) => {
  const leave = jest.fn(() => true);
  const { remove } = BackHandler.addEventListener('hardwareBackPress', leave);
  simulateTap(() => {}, undefined, undefined, x);
  sendTouch('onTouchesDown', { id: 0, x, y: 0 });
  // The hook asks for back to be ignored only if the finger had come down on something, so x = 30
  // makes no such request.
  sendTouch('onTouchesCancelled', { id: 0, x, y: 0 });
  await act(async () => jest.advanceTimersByTime(500));
  meanwhile();
  // Two presses show that at most one is swallowed: a count of 1 means that the second one got
  // through.
  for (let press = 0; press < 2; press++) DeviceEventEmitter.emit('hardwareBackPress');
  expect(leave).toHaveBeenCalledTimes(expectedCalls);
  // Otherwise this listener would also answer the presses of the next row.
  remove();
});
