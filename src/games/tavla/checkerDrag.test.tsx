import Animated, { getAnimatedStyle } from 'react-native-reanimated';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { useCheckerDrag } from './checkerDrag';
import { type BoardGeom, checkerXY, makeGeom } from './geometry';

const upright = makeGeom('v', 340, 500);
const lying = makeGeom('h', 700, 340);
const FROM = 6;
const TO = 3;

const dropped: unknown[] = [];
let gesture!: ReturnType<typeof useCheckerDrag>['gesture'];
function Board({ g }: { g: BoardGeom }) {
  const place = (point: number) => checkerXY(g, point, 0, 1);
  const drag = useCheckerDrag({
    g,
    me: 0,
    sources: [FROM],
    rollable: false,
    handlers: {
      plan: () => [{ to: TO, at: place(TO) }],
      home: () => place(FROM),
      onDragState: () => {},
      onDrop: (_from, to) => dropped.push(to),
      onMiss: () => {},
      onFling: () => {},
    },
  });
  gesture = drag.gesture;
  return <Animated.View testID="checker" style={drag.ghostStyle} />;
}

test.each([
  ['goes home', 20, FROM, []],
  ['is laid where it may go', TO, TO, [TO]],
])('a checker that is let go after the phone was turned under it %s', async (_what, over, end, drops) => {
  jest.useFakeTimers();
  dropped.length = 0;
  let board!: ReactTestRenderer;
  await act(async () => {
    board = create(<Board g={upright} />);
  });
  const finger = (g: BoardGeom, point: number) => ({ ...checkerXY(g, point, 0, 1), velocityY: 0 }) as never;
  const { handlers } = gesture;
  await act(async () => {
    handlers.onBegin?.(finger(upright, FROM));
    handlers.onStart?.(finger(upright, FROM));
    await jest.advanceTimersByTimeAsync(100);
  });
  await act(async () => board.update(<Board g={lying} />));
  await act(async () => {
    handlers.onUpdate?.(finger(lying, over));
    await jest.advanceTimersByTimeAsync(1000);
  });
  await act(async () => {
    handlers.onEnd?.(finger(lying, over), true);
    await jest.advanceTimersByTimeAsync(3000);
  });
  const drawn = board.root.findAll(({ props }) => props.testID === 'checker').at(-1);
  const half = (lying.d + 6) / 2;
  const { x, y } = checkerXY(lying, end, 0, 1);
  expect([getAnimatedStyle(drawn as never).transform, dropped]).toEqual([
    [{ translateX: expect.closeTo(x - half, 0) }, { translateY: expect.closeTo(y - half, 0) }, { scale: 1 }],
    drops,
  ]);
  await act(async () => board.unmount());
});
