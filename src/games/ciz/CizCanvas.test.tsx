/*
 * Feeds touch events straight into the gesture handlers of a mounted canvas and checks which lines
 * it reports. `finger` sends one event of one finger, `pass` moves the fake clock, and `draw`
 * makes a whole horizontal line. The reported pieces collect in `lines`, which the tests compare
 * with the expected strokes. The waits are part of each scenario that has them: they let a finger
 * rest, or slow a stroke down.
 */
import { BackHandler, DeviceEventEmitter } from 'react-native';
import type { GestureStateManager, GestureTouchEvent } from 'react-native-gesture-handler';
import { getByGestureTestId } from 'react-native-gesture-handler/jest-utils';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { CizCanvas } from './CizCanvas';
import { CizCanvasStore } from './canvasStore';
import type { CizStroke } from './rules/match';
import type { CizView } from './rules/view';

const canvasGesture = () => getByGestureTestId('ciz-canvas').handlers;
/**
 * Stands in for the native side: when the canvas ends or fails the gesture through the manager,
 * its own `onFinalize` runs at once.
 */
const end = () => canvasGesture().onFinalize?.({} as never, true);
const manager = { activate: () => {}, end, fail: end } as unknown as GestureStateManager;
/**
 * One entry for each line, as "x,y,x,y". A further piece of the same line is appended to the last
 * entry after a space.
 */
const lines: string[] = [];
let canvas: ReactTestRenderer;
/**
 * Ids of the fingers that are on the canvas now, from which `finger` takes `numberOfTouches`.
 */
let down: number[];

beforeEach(async () => {
  jest.useFakeTimers();
  lines.length = 0;
  down = [];
  await act(async () => {
    // With a size of 1000, the reported points have the same numbers as the touches, so the
    // expected strings can be read directly.
    canvas = create(
      <CizCanvas
        store={new CizCanvasStore({ strokes: [] as readonly CizStroke[] } as CizView)}
        size={1000}
        canDraw
        timeOk={() => true}
        tool={{ c: 0, w: 0, e: false }}
        onPiece={({ p }, begins) => void (begins ? lines.push(p.join()) : lines.push(`${lines.pop()} ${p.join()}`))}
        showPen={false}
        penLabel=""
      />,
    );
  });
});
afterEach(async () => {
  await act(async () => canvas.unmount());
  jest.useRealTimers();
});

type Kind = 'onTouchesDown' | 'onTouchesMove' | 'onTouchesUp';
/**
 * `top` is the distance of the canvas from the top of the screen. `y` counts from the canvas, so a
 * finger at y 200 with a top of 100 is at 300 on the screen.
 */
const finger = (id: number, kind: Kind, x: number, y: number, top = 0) =>
  act(async () => {
    // The list changes before the event is sent, so the count includes a finger that lands and
    // leaves out one that lifts.
    if (kind === 'onTouchesDown') down.push(id);
    if (kind === 'onTouchesUp') down = down.filter((other) => other !== id);
    const changedTouches = [{ id, x, y, absoluteX: x, absoluteY: top + y }];
    const touch = { changedTouches, numberOfTouches: down.length };
    canvasGesture()[kind]?.(touch as unknown as GestureTouchEvent, manager);
    // Runs the timers that are due immediately, without letting time pass.
    jest.advanceTimersByTime(0);
  });
const pass = (ms: number) => act(async () => jest.advanceTimersByTime(ms));

async function draw(id: number, y: number) {
  await finger(id, 'onTouchesDown', 100, y);
  await finger(id, 'onTouchesMove', 300, y);
  await finger(id, 'onTouchesUp', 300, y);
}

test("a thumb that rests on the canvas draws nothing and doesn't stop another finger from drawing", async () => {
  await finger(0, 'onTouchesDown', 2, 500);
  // Even a resting thumb moves a little.
  await finger(0, 'onTouchesMove', 8, 500);
  await pass(1000);
  await draw(1, 200);
  await draw(2, 400);
  await finger(0, 'onTouchesUp', 2, 500);
  // The thumb rests a second time, after other fingers have drawn, and must still leave nothing.
  await finger(0, 'onTouchesDown', 2, 500);
  await finger(0, 'onTouchesMove', 8, 500);
  await pass(2000);
  await finger(0, 'onTouchesUp', 2, 500);
  expect(lines).toEqual(['100,200,300,200', '100,400,300,400']);
});

test('keeps a circle as small as an eye, even if it is drawn slowly', async () => {
  // The circle is only 8 units wide and high, hardly more than the 6 units that the resting thumb
  // moves in the first test. All nine points must arrive, in one line.
  const circle = ['100,200', '101,203', '104,204', '107,203', '108,200', '107,197', '104,196', '101,197', '100,200'];
  for (const [i, at] of circle.entries()) {
    const [x, y] = at.split(',').map(Number);
    await finger(0, i === 0 ? 'onTouchesDown' : 'onTouchesMove', x, y);
    await pass(160);
  }
  await finger(0, 'onTouchesUp', 100, 200);
  expect(lines).toEqual([circle.join()]);
});

test('a touch cancelled by the system before it moves leaves no dot, and the "back" after it does not leave the table', async () => {
  const leave = jest.fn(() => true);
  // `BackHandler` asks the newest listener first and stops at one that returns true. This listener
  // is added before the touch, so it stays uncalled only if the canvas adds its own later and
  // handles the event.
  const { remove } = BackHandler.addEventListener('hardwareBackPress', leave);
  await finger(0, 'onTouchesDown', 100, 200);
  await act(async () => {
    canvasGesture().onTouchesCancelled?.({} as GestureTouchEvent, manager);
    jest.advanceTimersByTime(0);
  });
  expect(lines).toEqual([]);
  DeviceEventEmitter.emit('hardwareBackPress');
  expect(leave).not.toHaveBeenCalled();
  remove();
});

test('continues a line where the finger is when the canvas moves under it', async () => {
  await finger(0, 'onTouchesDown', 100, 200, 100);
  await finger(0, 'onTouchesMove', 300, 200, 100);
  // The canvas moves up by 44 while the finger stays: 100 + 200 and 56 + 244 are both 300 on the
  // screen. The line goes on in a new piece from 300,244, without a stroke for the jump.
  await finger(0, 'onTouchesMove', 300, 244, 56);
  await finger(0, 'onTouchesMove', 500, 244, 56);
  await finger(0, 'onTouchesUp', 500, 244, 56);
  expect(lines).toEqual(['100,200,300,200 300,244,500,244']);
});

test.each([
  ['that has only rested', 300, []],
  ['at the end of its line', 100, ['100,200,305,200']],
])('a finger %s draws nothing when the canvas moves under it', async (_which, startX, expected) => {
  await finger(0, 'onTouchesDown', startX, 200, 100);
  // From 300, this is only the trembling of a resting finger. From 100, it is a line.
  await finger(0, 'onTouchesMove', 305, 200, 100);
  await pass(1300);
  await finger(0, 'onTouchesMove', 305, 244, 56);
  await finger(0, 'onTouchesUp', 305, 244, 56);
  expect(lines).toEqual(expected);
});

test('a palm next to the drawing finger neither ends nor distorts the line', async () => {
  await finger(0, 'onTouchesDown', 100, 200);
  await finger(1, 'onTouchesDown', 900, 900);
  await finger(0, 'onTouchesMove', 300, 200);
  await pass(1000);
  await finger(1, 'onTouchesMove', 950, 900);
  // The palm lifts while the drawing finger is still down, which must not finish the line.
  await finger(1, 'onTouchesUp', 950, 900);
  await finger(0, 'onTouchesUp', 300, 200);
  expect(lines).toEqual(['100,200,300,200']);
});

test("lifting a palm that landed just before the finger doesn't cost the finger its line", async () => {
  await finger(0, 'onTouchesDown', 900, 900);
  await pass(100);
  await finger(1, 'onTouchesDown', 100, 200);
  await finger(0, 'onTouchesUp', 900, 900);
  await finger(1, 'onTouchesMove', 300, 200);
  await finger(1, 'onTouchesUp', 300, 200);
  // The palm lifts soon after landing and without moving, so it counts as a dot of its own. The
  // finger's line follows as a separate entry.
  expect(lines).toEqual(['900,900', '100,200,300,200']);
});

test('a resting thumb that moves after another finger has made a dot draws nothing', async () => {
  await finger(0, 'onTouchesDown', 2, 500);
  await pass(1000);
  await finger(1, 'onTouchesDown', 100, 200);
  await finger(1, 'onTouchesUp', 100, 200);
  // The thumb moves 28 units here, far more than trembling, but another finger has drawn since it
  // landed.
  await finger(0, 'onTouchesMove', 30, 500);
  await finger(0, 'onTouchesUp', 30, 500);
  expect(lines).toEqual(['100,200']);
});

test.each([
  ['a finger that rests before it draws', 600],
  ['a finger that touches down right after the palm', 100],
])('the first of several resting fingers to move gets the pen: %s', async (_whose, ms) => {
  const [early, late] = [
    { id: 0, y: 200 },
    { id: 1, y: 800 },
  ];
  // After 600 ms the early finger is the pen and the line is at y 200. After 100 ms the early one
  // is the palm, and the line is at y 800.
  const [pen, palm] = ms > 400 ? [early, late] : [late, early];
  await finger(early.id, 'onTouchesDown', 100, early.y);
  await pass(ms);
  await finger(late.id, 'onTouchesDown', 100, late.y);
  // A movement of 3 units is too small to win the pen, although it comes first. The palm's longer
  // movements come after the other finger has won it, and the last ones even after that finger has
  // lifted.
  await finger(palm.id, 'onTouchesMove', 103, palm.y);
  await finger(pen.id, 'onTouchesMove', 300, pen.y);
  await finger(palm.id, 'onTouchesMove', 150, palm.y);
  await finger(pen.id, 'onTouchesUp', 300, pen.y);
  await finger(palm.id, 'onTouchesMove', 200, palm.y);
  await finger(palm.id, 'onTouchesUp', 200, palm.y);
  expect(lines).toEqual([`100,${pen.y},300,${pen.y}`]);
});
