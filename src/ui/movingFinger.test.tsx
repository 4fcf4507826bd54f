import type { Gesture } from 'react-native-gesture-handler';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { type FingerCalls, useMovingFinger } from './movingFinger';

const drops: (number | null)[] = [];
const calls: FingerCalls = {
  take: () => true,
  move: () => {},
  letGo: (at) => drops.push(at?.y ?? null),
};
let gesture!: ReturnType<typeof useMovingFinger>;
function Table() {
  gesture = useMovingFinger('thing', 5, calls);
  return null;
}

const manager = { handlerTag: 0, begin: () => {}, activate: () => {}, end: () => {}, fail: () => {} };

/** The finger's height in the window, and that of the view's upper edge. */
type Step = [finger: number, view: number];

test.each<[string, Step[], number | null]>([
  ['where it is let go', [[200, 100]], 100],
  ['home when the view has moved since the last move', [[200, 56]], null],
  [
    'home when the phone tells of that as of a move, and the finger has only trembled',
    [
      [200, 56],
      [202, 56],
      [201, 56],
    ],
    null,
  ],
  [
    'where the finger has gone on to',
    [
      [200, 56],
      [230, 56],
      [230, 56],
    ],
    174,
  ],
])('what a finger carries comes to lie %s', async (_where, steps, lies) => {
  drops.length = 0;
  let table!: ReactTestRenderer;
  await act(async () => {
    table = create(<Table />);
  });
  const tell = (kind: 'onTouchesDown' | 'onTouchesMove' | 'onTouchesUp', [finger, view]: Step) => {
    const touch = { id: 0, x: 0, y: finger - view, absoluteX: 0, absoluteY: finger };
    const event = { changedTouches: [touch], numberOfTouches: kind === 'onTouchesUp' ? 0 : 1 };
    (gesture.handlers as ReturnType<typeof Gesture.Manual>['handlers'])[kind]?.(event as never, manager);
  };
  tell('onTouchesDown', [120, 100]);
  tell('onTouchesMove', [200, 100]);
  for (const step of steps.slice(0, -1)) tell('onTouchesMove', step);
  tell('onTouchesUp', steps.at(-1)!);
  expect(drops).toEqual([lies]);
  await act(async () => table.unmount());
});
