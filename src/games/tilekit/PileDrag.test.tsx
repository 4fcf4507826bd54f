/*
 * Tests the pile by calling its touch and gesture handlers directly and comparing the log of
 * callbacks they cause. The pile hears of one finger through two channels, the responder props and
 * the gesture, and several tests check that both together draw at most one tile. The log is
 * shared, so it is emptied before each test and, with `splice(0)`, between steps.
 */
import { BackHandler, DeviceEventEmitter, type GestureResponderEvent, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { appTouchHandlers } from '../../ui/fingers';
import { DraggableSource } from './PileDrag';

// Time stands still until a test advances it, while microtasks keep running.
jest.useFakeTimers({ doNotFake: ['queueMicrotask'] });

const events: string[] = [];
/** Where the rack below the pile begins. */
const RACK_Y = 60;
const record = (name: string) => () => void events.push(name);
/**
 * A drop at 60 or below on the screen is logged and returns true, because `push` returns the new
 * length. A drop above that logs nothing and returns false, which counts as a miss.
 */
const Pile = ({ enabled }: { enabled: boolean }) => (
  <DraggableSource
    label="İstifte 21 taş"
    enabled={enabled}
    onTap={record('tap')}
    onStart={record('start')}
    onMove={(_x, y) => void events.push(`move ${y}`)}
    onDrop={(_x, y) => y >= RACK_Y && events.push('drop') > 0}
    onCancel={record('cancel')}
  >
    {null}
  </DraggableSource>
);

let pile!: ReactTestRenderer;
/**
 * Finger 0 is the one that `Grant` makes the owner of the touch. Another number stands for a
 * second finger or a palm.
 */
const touch = (what: 'Grant' | 'Move' | 'Release' | 'Terminate', pageY: number, identifier = 0) => {
  const finger = { identifier, pageX: 0, pageY };
  const nativeEvent = { ...finger, changedTouches: [finger] };
  return act(async () => pile.root.findAllByType(View)[0].props[`onResponder${what}`]({ nativeEvent }));
};
beforeEach(async () => {
  events.length = 0;
  await act(async () => {
    pile = create(<Pile enabled />);
  });
});

test('ignores a palm that moves elsewhere on the table', async () => {
  // The pile remembers finger 0 here, so the moves of finger 1 are skipped, before the drag starts
  // as well as during it.
  await touch('Grant', 0);
  await touch('Move', 300, 1);
  await touch('Move', 80);
  await touch('Move', 310, 1);
  expect(events).toEqual(['start', 'move 80']);
});

test('ends a drag when time runs out and a tile is drawn for the player, and ignores the release', async () => {
  await touch('Grant', 0);
  await touch('Move', 80);
  expect(events.splice(0)).toEqual(['start', 'move 80']);
  // Disabling the pile cancels the drag and marks the touch as over, so the move and the release
  // that follow do nothing.
  await act(async () => pile.update(<Pile enabled={false} />));
  expect(events.splice(0)).toEqual(['cancel']);
  await touch('Move', 120);
  await touch('Release', 120);
  expect(events).toEqual([]);

  // The pile is also disabled after the player has drawn. The drop has ended that drag, so it isn't cancelled.
  await act(async () => pile.update(<Pile enabled />));
  await touch('Grant', 0);
  await touch('Move', 80);
  await touch('Release', 80);
  await act(async () => pile.update(<Pile enabled={false} />));
  expect(events).toEqual(['start', 'move 80', 'drop']);
});

test('ignores "back" if the system mistook a draw for a back gesture, but not if nothing could be drawn', async () => {
  const { remove } = BackHandler.addEventListener('hardwareBackPress', () => events.push('back') > 0);
  // While enabled, the terminated touch makes the next "back" be ignored, and only 'cancel' is
  // logged. While disabled, "back" gets through after the second 'cancel'.
  for (const enabled of [true, false]) {
    await act(async () => pile.update(<Pile enabled={enabled} />));
    await touch('Grant', 0);
    await touch('Terminate', 0);
    DeviceEventEmitter.emit('hardwareBackPress');
  }
  expect(events).toEqual(['cancel', 'cancel', 'back']);
  // Otherwise the listener would stay registered during the later tests.
  remove();
});

// Columns are the name, the starting height, the moves and the expected draws. In the last case
// the finger moves 15 points, from 48 to 63, and crosses the rack's edge at 60. Whether that is a
// tap or a drop depends on which report comes first, but there must be just one.
test.each([
  ['a tile that is dragged away and put back is not drawn', 0, [80, 5], []],
  ['a trembling finger draws a tile', 0, [15], ['tap']],
  ['a trembling finger at the edge of the rack draws only one tile', 48, [63], [expect.stringMatching(/tap|drop/)]],
])('%s, whether the gesture or the touch ends first', async (_, start, moves, draws) => {
  const { handlers } = pile.root.findByType(GestureDetector).props.gesture;
  const at = (y: number) => ({ changedTouches: [{ x: 0, y, absoluteX: 0, absoluteY: y }] });
  const end = moves.at(-1)!;
  const endGesture = () => act(async () => handlers.onTouchesUp(at(end), { end() {} }));
  const endTouch = () => touch('Release', end);
  for (const ends of [
    [endGesture, endTouch],
    [endTouch, endGesture],
  ]) {
    // Two taps in quick succession would count as one.
    jest.advanceTimersByTime(1000);
    // Announces a newly landed finger, so that a mark left by the drag of the previous round
    // doesn't apply to it.
    appTouchHandlers.onTouchStart({ nativeEvent: { touches: [0] } } as unknown as GestureResponderEvent);
    await act(async () => handlers.onTouchesDown(at(start)));
    await touch('Grant', start);
    for (const y of moves) await touch('Move', y);
    for (const report of ends) await report();
    // Starts, moves and cancels don't matter here, as they differ with the order of the reports.
    expect(events.splice(0).filter((name) => /tap|drop/.test(name))).toEqual(draws);
  }
});

test('after a drag, another finger can draw a tile by a tap, even while a thumb rests on the screen', async () => {
  const { handlers } = pile.root.findByType(GestureDetector).props.gesture;
  const at = { changedTouches: [{ x: 0, y: 0, absoluteX: 0, absoluteY: 0 }] };
  const land = async (touches: number[]) => {
    jest.advanceTimersByTime(1000);
    appTouchHandlers.onTouchStart({ nativeEvent: { touches } } as unknown as GestureResponderEvent);
  };
  await land([0]);
  await land([0, 1]);
  await act(async () => handlers.onTouchesDown(at));
  await touch('Grant', 0);
  // The move to 80 is too far for a tap and marks the finger. Its return to 5 would otherwise look
  // like one.
  for (const y of [80, 5]) await touch('Move', y);
  await touch('Release', 5);
  await act(async () => handlers.onTouchesUp(at, { end() {} }));
  expect(events.splice(0)).not.toContain('tap');

  // The thumb is still down, so only the landing time tells this finger from the one that dragged.
  await land([0, 1]);
  await act(async () => handlers.onTouchesDown(at));
  await act(async () => handlers.onTouchesUp(at, { end() {} }));
  expect(events).toEqual(['tap']);
});
