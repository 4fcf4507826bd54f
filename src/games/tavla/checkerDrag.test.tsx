/*
 * Drives useCheckerDrag by calling its gesture handlers directly. Board mounts the hook and
 * publishes the gesture of its latest render, touch sends it events, and `dropped` collects the
 * targets reached, or "dice" for a throw. Time is faked for the animations and for Date.now, from
 * which the hook computes speed, so the waits between touches are part of each test's input.
 */
import type { Gesture } from 'react-native-gesture-handler';
import Animated, { getAnimatedStyle } from 'react-native-reanimated';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { useCheckerDrag } from './checkerDrag';
import { type BoardGeom, checkerXY, makeGeom, type Point } from './geometry';

jest.useFakeTimers();

const portrait = makeGeom('v', 340, 500);
const landscape = makeGeom('h', 700, 340);
const FROM = 6;
const TO = 3;

const dropped: unknown[] = [];
let gesture!: ReturnType<typeof useCheckerDrag>['gesture'];
interface BoardProps {
  g: BoardGeom;
  rollable?: boolean;
  isOver?: boolean;
}

/**
 * `rollable` stands for the moment before the throw and `isOver` for the time after the turn. Both
 * leave no checker to move, but only the first allows a flick.
 */
function Board({ g, rollable = false, isOver = false }: BoardProps) {
  // Uses the geometry of the current render, so after a rotation `plan` and `home` answer with the
  // new coordinates.
  const place = (point: number) => checkerXY(g, point, 0, 1);
  const drag = useCheckerDrag({
    g,
    me: 0,
    sources: rollable || isOver ? [] : [FROM],
    rollable,
    handlers: {
      plan: () => [{ to: TO, at: place(TO) }],
      home: () => place(FROM),
      onDragState: () => {},
      onDrop: (_from, to) => dropped.push(to),
      onMiss: () => {},
      onFling: () => dropped.push('dice'),
    },
  });
  gesture = drag.gesture;
  return <Animated.View testID="checker" style={drag.ghostStyle} />;
}

type Handlers = ReturnType<typeof Gesture.Manual>['handlers'];
const manager = { handlerTag: 0, begin: () => {}, activate: () => {}, end: () => {}, fail: () => {} };
const down = new Set<number>();
function touch(kind: 'onTouchesDown' | 'onTouchesMove' | 'onTouchesUp', { x, y }: Point, id = 0) {
  // The event must report all fingers on the glass and not just the one that changed. A lifting
  // finger is removed first: if 1 and 2 are down and 2 lifts, the count is 1.
  if (kind === 'onTouchesDown') down.add(id);
  if (kind === 'onTouchesUp') down.delete(id);
  const event = { changedTouches: [{ id, x, y }], numberOfTouches: down.size };
  (gesture.handlers as Handlers)[kind]?.(event as never, manager);
}
/**
 * Far enough to start a drag: 17 points lift a checker, while the 15 of the trembling finger below
 * don't.
 */
const beside = ({ x, y }: Point) => ({ x: x + 17, y });

let board!: ReactTestRenderer;
beforeEach(async () => {
  // Emptied in place, because Board's handlers push to this same array.
  dropped.length = 0;
  await act(async () => {
    board = create(<Board g={portrait} />);
  });
});
afterEach(() => act(async () => board.unmount()));

// `over` is the point under the finger when it lifts, and `moves` tells whether a move event
// follows the rotation. Point 20 is no target, so the checker must end on 6. In the second case,
// only the release itself says where the finger is.
test.each([
  ['returns home', 20, true, FROM, []],
  ['returns home even if the finger has not moved since', 20, false, FROM, []],
  ['lands on a legal target', TO, true, TO, [TO]],
])('a checker released after the phone was rotated during the drag %s', async (_what, over, moves, end, drops) => {
  await act(async () => {
    touch('onTouchesDown', checkerXY(portrait, FROM, 0, 1));
    touch('onTouchesMove', beside(checkerXY(portrait, FROM, 0, 1)));
    // The finger goes to where the target will lie after the rotation. The new geometry thus puts
    // the target under a finger that hasn't moved.
    touch('onTouchesMove', checkerXY(landscape, TO, 0, 1));
    await jest.advanceTimersByTimeAsync(100);
  });
  await act(async () => board.update(<Board g={landscape} />));
  await act(async () => {
    if (moves) touch('onTouchesMove', checkerXY(landscape, over, 0, 1));
    await jest.advanceTimersByTimeAsync(1000);
  });
  await act(async () => {
    touch('onTouchesUp', checkerXY(landscape, over, 0, 1));
    await jest.advanceTimersByTimeAsync(3000);
  });
  // Nested elements share the testID, and the last one found is the innermost.
  const drawn = board.root.findAll(({ props }) => props.testID === 'checker').at(-1);
  // Matches `ghostStyle`, which positions the checker by its corner. A checker at rest has no lift
  // left, so its scale is exactly 1 and it has no offset above its place.
  const half = (landscape.d + 6) / 2;
  const { x, y } = checkerXY(landscape, end, 0, 1);
  expect([getAnimatedStyle(drawn as never).transform, dropped]).toEqual([
    [{ translateX: expect.closeTo(x - half, 0) }, { translateY: expect.closeTo(y - half, 0) }, { scale: 1 }],
    drops,
  ]);
});

test('a trembling finger moves no checker, even if a lifted one would float over the next point', async () => {
  const from = checkerXY(portrait, FROM, 0, 1);
  const to = checkerXY(portrait, TO, 0, 1);
  const distance = Math.hypot(to.x - from.x, to.y - from.y);
  // Lies 15 points from the start on the straight line to the target. If the target were 30 across
  // and 40 down, the distance would be 50 and the finger would stray by 9 and 12.
  const strayed = { x: from.x + ((to.x - from.x) * 15) / distance, y: from.y + ((to.y - from.y) * 15) / distance };
  await act(async () => {
    touch('onTouchesDown', from);
    touch('onTouchesMove', strayed);
    await jest.advanceTimersByTimeAsync(300);
  });
  const drawn = board.root.findAll(({ props }) => props.testID === 'checker').at(-1);
  // The copy is transparent only in the idle phase, so this shows that no drag began.
  expect(getAnimatedStyle(drawn as never).opacity).toBe(0);
  await act(async () => {
    touch('onTouchesUp', strayed);
    await jest.advanceTimersByTimeAsync(1000);
  });
  expect(dropped).toEqual([]);
});

test('a checker can be dragged while a thumb rests on the board', async () => {
  const from = checkerXY(portrait, FROM, 0, 1);
  const to = checkerXY(portrait, TO, 0, 1);
  await act(async () => {
    // The thumb lands first, on a point without a movable checker, so the drag has to come from
    // the second finger.
    touch('onTouchesDown', checkerXY(portrait, 20, 0, 1), 1);
    touch('onTouchesDown', from, 2);
    touch('onTouchesMove', beside(from), 2);
    // Gives jsStart time to run. Until then, the lifted checker has no targets.
    await jest.advanceTimersByTimeAsync(100);
    touch('onTouchesMove', to, 2);
    await jest.advanceTimersByTimeAsync(1000);
    touch('onTouchesUp', to, 2);
    touch('onTouchesUp', checkerXY(portrait, 20, 0, 1), 1);
    await jest.advanceTimersByTimeAsync(1000);
  });
  expect(dropped).toEqual([TO]);
});

test('a checker that is still held when the turn ends returns home, and the next drag needs a new touch', async () => {
  const [from, to] = [FROM, TO].map((point) => checkerXY(portrait, point, 0, 1));
  const carry = async (id: number) => {
    await act(async () => {
      touch('onTouchesDown', from, id);
      touch('onTouchesMove', beside(from), id);
      await jest.advanceTimersByTimeAsync(100);
      touch('onTouchesMove', to, id);
      await jest.advanceTimersByTimeAsync(100);
    });
  };
  const release = (id: number) =>
    act(async () => {
      touch('onTouchesUp', to, id);
      await jest.advanceTimersByTimeAsync(3000);
    });
  await carry(1);
  await act(async () => board.update(<Board g={portrait} isOver />));
  // Long enough for both springs to end. While the checker is still settling, the hook refuses
  // every new drag.
  await act(async () => jest.advanceTimersByTimeAsync(3000));
  await act(async () => board.update(<Board g={portrait} />));
  // The second finger doesn't have to wait until the first one lifts.
  await carry(2);
  // The first finger lifts over the target while the second one carries the checker. It lost its
  // own checker when the turn ended, so this must drop nothing.
  await release(1);
  expect(dropped).toEqual([]);
  await release(2);
  expect(dropped).toEqual([TO]);
});

test('the dice can be thrown while a thumb shifts on the board before and during the turn', async () => {
  const rest = checkerXY(portrait, 20, 0, 1);
  await act(async () => {
    touch('onTouchesDown', rest, 1);
    touch('onTouchesMove', beside(rest), 1);
  });
  // The thumb already moved when no throw was possible, so it stays refused. Its next move must
  // neither throw the dice nor keep the second finger from doing so.
  await act(async () => board.update(<Board g={portrait} rollable />));
  await act(async () => {
    touch('onTouchesMove', beside(beside(rest)), 1);
    touch('onTouchesDown', { x: 170, y: 450 }, 2);
    for (const y of [430, 400, 370, 340]) {
      touch('onTouchesMove', { x: 170, y }, 2);
      await jest.advanceTimersByTimeAsync(16);
    }
    touch('onTouchesUp', { x: 170, y: 340 }, 2);
    touch('onTouchesUp', rest, 1);
    await jest.advanceTimersByTimeAsync(1);
  });
  expect(dropped).toEqual(['dice']);
});

// A step of 30 points in 16 ms is about 1.9 points per ms, well above the minimum of 0.45, but in
// 100 ms it is only 0.3. `after` is the rest before the release: 60 ms is below the limit of 150,
// and 300 is above it. A long `before` does no harm, because every 16 ms step pulls the average 16
// / 40 = 0.4 of the way to the latest speed.
test.each([
  ['a flick throws the dice', { before: 0, step: 16, after: 60 }, ['dice']],
  ['a flick after a rest throws the dice', { before: 800, step: 16, after: 16 }, ['dice']],
  ['a slow finger does not throw the dice', { before: 0, step: 100, after: 16 }, []],
  ['a finger that rests before it lifts does not throw the dice', { before: 0, step: 16, after: 300 }, []],
])('%s', async (_who, { before, step, after }, thrown) => {
  await act(async () => board.update(<Board g={portrait} rollable />));
  await act(async () => {
    touch('onTouchesDown', { x: 170, y: 450 });
    await jest.advanceTimersByTimeAsync(before);
    for (const y of [430, 400, 370, 340]) {
      touch('onTouchesMove', { x: 170, y });
      await jest.advanceTimersByTimeAsync(y === 340 ? after : step);
    }
    touch('onTouchesUp', { x: 170, y: 340 });
    await jest.advanceTimersByTimeAsync(1);
  });
  expect(dropped).toEqual(thrown);
});
