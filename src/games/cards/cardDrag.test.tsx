/*
 * Drives the card-dragging hook of a hand with simulated finger events and checks the order of its
 * callbacks, the glow of the drop zone and the position of the dragged card. Each test mounts a
 * small table that passes a simple layout to the hook, then sends touches straight to the
 * gesture's handlers. The callbacks append to one shared log, so an expectation covers both what
 * happened and in which order. Rendering the table again with other props stands for a change in
 * the game, such as a played card or a new turn.
 */
import type { Gesture } from 'react-native-gesture-handler';
import { getByGestureTestId } from 'react-native-gesture-handler/jest-utils';
import { getAnimatedStyle } from 'react-native-reanimated';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { useCardDrag } from './cardDrag';

// Timers move on only when a test advances the clock, so a test decides exactly how much time
// passes between two touches.
jest.useFakeTimers();

/**
 * The hand, the zone and the target share this size. The zone lies 100 points higher, from -100 to
 * 0, so with `top` at 0 a touch with a `y` of -50 is on the pile.
 */
const BOX = { x: 0, y: 0, w: 200, h: 100 };
const events: string[] = [];
/**
 * Replaced on each render of `Table`, so read `drag.ghost` again after an update instead of
 * keeping an old result.
 */
let drag!: ReturnType<typeof useCardDrag>;
beforeEach(() => {
  // Emptied in place because the callbacks push to this same array.
  events.length = 0;
  // Some tests end with a finger still down, which would otherwise count as a touch in the next
  // test.
  touchingIds.clear();
});

interface TableProps {
  cards: number;
  top?: number;
  carries?: boolean;
  /** Number of cards that have been played, from the left. */
  gone?: number;
  canDrag?: boolean;
}

/**
 * Renders the touch area of a hand and its drop zone. Each card is 50 points wide. An empty hand has neither, as on the
 * real tables.
 */
function Table({ cards, top = 0, carries = true, gone = 0, canDrag = true }: TableProps) {
  // Three cards give the edges 0, 50, 100 and 150, so a touch at 75 is on card 1 and one at 190 is
  // beside the cards. The ids start at `gone`: two cards with `gone` at 1 are `card 1` and `card
  // 2`, which lets the hook recognise a card whose index has changed.
  const slots = Array.from({ length: cards }, (_, i) => ({ x: 50 * i, y: top, w: 50, h: 100, rotate: 0 }));
  drag = useCardDrag({
    testID: 'hand',
    area: { ...BOX, y: top },
    edges: [0, ...slots.map(({ x }) => x + 50)],
    slots,
    ids: slots.map((_, i) => `card ${gone + i}`),
    zone: { ...BOX, y: -100 },
    target: { ...BOX, rotate: 0 },
    canDrag,
    isCardInHand: carries,
    renderGhost: () => ({ card: 'as' }),
    onTap: (index) => events.push(`tapped ${index}`),
    onDragStart: (index) => events.push(`taken ${index}`),
    // `push` returns the new length, which is at least 1, so each drop is accepted.
    onDrop: () => events.push('thrown') > 0,
    onDragEnd: () => events.push('let go'),
  });
  // The hook runs even for an empty hand, so `drag.ghost` can still be checked after the touch
  // area has gone.
  return cards > 0 ? drag.table : null;
}

const zoneOpacity = (page: ReactTestRenderer) =>
  getAnimatedStyle(page.root.findAll(({ props }) => props.testID === 'hand-zone').at(-1) as never).opacity;

type Hand = ReturnType<typeof Gesture.Manual>['handlers'];
type Kind = 'onTouchesDown' | 'onTouchesMove' | 'onTouchesUp';
/**
 * The handlers are called directly, so requests to change the gesture's state have no effect here.
 */
const manager = { handlerTag: 0, begin: () => {}, activate: () => {}, end: () => {}, fail: () => {} };
const touchingIds = new Set<number>();
/** Sends a touch event of one finger. `x` and `y` are relative to the hand. */
function sendTouch(kind: Kind, x: number, y: number, id = 0) {
  if (kind === 'onTouchesDown') touchingIds.add(id);
  // Done before the event is built, so `numberOfTouches` counts only the remaining fingers: if one
  // of two lifts, it is 1.
  if (kind === 'onTouchesUp') touchingIds.delete(id);
  const event = { changedTouches: [{ id, x, y }], numberOfTouches: touchingIds.size };
  (getByGestureTestId('hand').handlers as Hand)[kind]?.(event as never, manager);
}
const touch = (...args: Parameters<typeof sendTouch>) =>
  act(async () => {
    sendTouch(...args);
    // Gives work that the handlers have queued for the JS thread time to run, so its results are
    // visible to the next expectation.
    await jest.advanceTimersByTimeAsync(1);
  });

async function renderTable(table: React.JSX.Element) {
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(table);
  });
  return page;
}

test('a drag ends when time runs out and the dragged card is played, even if it was the last one', async () => {
  const page = await renderTable(<Table cards={1} />);
  await touch('onTouchesDown', 25, 50);
  await touch('onTouchesMove', 25, 30);
  // `splice(0)` returns the log and empties it, so the next expectation sees only later events.
  expect([events.splice(0), drag.ghost === null]).toEqual([['taken 0'], false]);
  await act(async () => page.update(<Table cards={0} />));
  expect([events, drag.ghost === null]).toEqual([['let go'], true]);
  await act(async () => page.unmount());
});

test('the pile glows only while the finger holds a card, and the next touch can pick up another one', async () => {
  const page = await renderTable(<Table cards={2} />);
  const pickUp = async () => {
    await touch('onTouchesDown', 25, 50);
    await touch('onTouchesMove', 25, 30);
  };
  await pickUp();
  expect([events.splice(0), zoneOpacity(page)]).toEqual([['taken 0'], 0.45]);
  // `card 0` is still among the ids, but `carries` now says that the held card has left the hand.
  // The finger stays down, and its next move must not light the zone again.
  await act(async () => page.update(<Table cards={1} carries={false} />));
  await touch('onTouchesMove', 25, 20);
  expect([events.splice(0), zoneOpacity(page), drag.ghost === null]).toEqual([['let go'], 0, true]);
  await touch('onTouchesUp', 25, -20);
  await pickUp();
  expect([events.splice(0), zoneOpacity(page)]).toEqual([['taken 0'], 0.45]);
  await act(async () => page.unmount());
});

test.each([
  [
    'another player is next',
    [
      { cards: 3, canDrag: false },
      { cards: 2, gone: 1 },
    ],
  ],
  ['the player has the next turn too', [{ cards: 2, gone: 1 }]],
])('if %s, a card that is still held when the turn ends returns to the hand unplayed', async (_, turns) => {
  const page = await renderTable(<Table cards={3} />);
  await touch('onTouchesDown', 75, 50);
  await touch('onTouchesMove', 75, -50);
  for (const turn of turns) await act(async () => page.update(<Table {...turn} />));
  // Keep the shared value now, because the ghost is gone once the card is back. Its `value` can
  // still be read then.
  const { x } = drag.ghost!.props as { x: { value: number } };
  // This point is over the pile, yet the card must not be thrown, because its turn is over.
  await touch('onTouchesMove', 80, -60);
  await act(async () => jest.advanceTimersByTimeAsync(1000));
  // The first card has been played, so the held card returns to the slot on the left of its old one.
  expect([events.splice(0), zoneOpacity(page), x.value]).toEqual([['taken 1', 'let go'], 0, -50]);
  // While the first thumb is still down, the other one can pick up a card.
  await touch('onTouchesDown', 75, 50, 1);
  await touch('onTouchesMove', 75, 20, 1);
  // The first thumb lifts over the pile, but it no longer holds a card, so nothing is thrown.
  await touch('onTouchesUp', 80, -60);
  expect(events).toEqual(['taken 1']);
  await act(async () => page.unmount());
});

test('when the phone is rotated, a dragged card stays under the finger and then returns to the moved hand', async () => {
  const page = await renderTable(<Table cards={1} top={500} />);
  await touch('onTouchesDown', 25, 50);
  await touch('onTouchesMove', 25, 30);
  await touch('onTouchesMove', 25, -150);
  const { y } = drag.ghost!.props as { y: { value: number } };
  const before = y.value;
  await act(async () => page.update(<Table cards={1} top={200} />));
  // The finger hasn't moved on the screen: 500 - 150 and 200 + 150 are both 350. Only its position
  // relative to the hand has changed.
  await touch('onTouchesMove', 25, 150);
  expect(y.value).toBe(before);
  await touch('onTouchesUp', 25, 150);
  // A returning card covers its neighbours, so it has to be back in the hand within 600 milliseconds.
  await act(async () => jest.advanceTimersByTimeAsync(600));
  // The offset counts from the slot where the card was picked up, so the moved hand is at 200 -
  // 500 = -300.
  expect([y.value, events.at(-1)]).toEqual([-300, 'let go']);
  await act(async () => page.unmount());
});

test.each([
  ['beside the cards', 190],
  ['on another card', 75],
])("a thumb resting %s neither blocks nor moves a drag, and doesn't tap when it lifts", async (_, thumb) => {
  const page = await renderTable(<Table cards={3} />);
  await touch('onTouchesDown', thumb, 50, 1);
  await touch('onTouchesDown', 25, 50, 2);
  await touch('onTouchesMove', 25, 30, 2);
  // The thumb moves 40 points, enough for a drag on its own, but another finger already holds a
  // card.
  await touch('onTouchesMove', thumb, 90, 1);
  // A palm touches the screen too.
  await touch('onTouchesDown', 125, 50, 3);
  await touch('onTouchesUp', 125, 50, 3);
  expect([events.splice(0), zoneOpacity(page)]).toEqual([['taken 0'], 0.45]);
  await touch('onTouchesUp', 25, -50, 2);
  expect(events.splice(0)).toEqual(['thrown', 'let go']);
  // The thumb is still down when the next card is played.
  await touch('onTouchesDown', 125, 50, 2);
  await touch('onTouchesMove', 125, 30, 2);
  await touch('onTouchesUp', 125, -50, 2);
  await touch('onTouchesUp', thumb, 90, 1);
  expect(events).toEqual(['taken 2', 'thrown', 'let go']);
  await act(async () => page.unmount());
});

test('a card dragged before the turn starts is picked up when the finger moves again during the turn', async () => {
  const page = await renderTable(<Table cards={3} canDrag={false} />);
  await touch('onTouchesDown', 75, 50);
  await touch('onTouchesMove', 75, 20);
  // The first card was played automatically, and the others have moved up.
  await act(async () => page.update(<Table cards={2} gone={1} />));
  // Only 3 points from the last position. The 30 points moved before the turn don't count towards
  // picking up the card.
  await touch('onTouchesMove', 75, 17);
  expect(events).toEqual([]);
  await touch('onTouchesMove', 75, -50);
  await touch('onTouchesUp', 75, -50);
  // The finger came down on `card 1`, which is now at index 0. The hook follows the card, not the
  // place that was touched, where `card 2` is now.
  expect(events).toEqual(['taken 0', 'thrown', 'let go']);
  await act(async () => page.unmount());
});

test.each([
  ['played if it ends on the pile', -50, ['taken 0', 'thrown', 'let go']],
  ['returned to the hand if it ends elsewhere', 300, ['taken 0', 'let go']],
])("a flick that a busy browser reports only at its end isn't a tap: the card is %s", async (_what, end, expected) => {
  const page = await renderTable(<Table cards={3} />);
  await touch('onTouchesDown', 25, 50);
  // No move event comes before this one, so the hook has to compare the end with the start. The
  // card is still taken before it is thrown or let go.
  await touch('onTouchesUp', 25, end);
  await act(async () => jest.advanceTimersByTimeAsync(1000));
  expect(events).toEqual(expected);
  await act(async () => page.unmount());
});

test('a trembling finger taps a card without picking it up', async () => {
  const page = await renderTable(<Table cards={3} />);
  await touch('onTouchesDown', 75, 50);
  // 15 points are still a tap, while the 20 points in other tests start a drag.
  await touch('onTouchesMove', 75, 35);
  await touch('onTouchesUp', 75, 38);
  expect(events).toEqual(['tapped 1']);
  await act(async () => page.unmount());
});

test.each([
  ['tap once if they come down together', 25, 0, ['tapped 0']],
  ['tap once if they come down together and tremble', 25, 12, ['tapped 0']],
  ['tap twice if they come down one after the other', 200, 0, ['tapped 2', 'tapped 0']],
])('two fingers of a hand %s', async (_how, delay, distance, expected) => {
  const page = await renderTable(<Table cards={3} />);
  await touch('onTouchesDown', 25, 50, 1);
  // A gap of 25 milliseconds makes the two fingers one tap, on the card touched first. After 200
  // milliseconds each finger taps when it lifts, so card 2 comes before card 0.
  await act(async () => jest.advanceTimersByTimeAsync(delay));
  await touch('onTouchesDown', 125, 50, 2);
  await touch('onTouchesMove', 125, 50 + distance, 2);
  await touch('onTouchesUp', 125, 50, 2);
  await touch('onTouchesUp', 25, 50, 1);
  expect(events).toEqual(expected);
  await act(async () => page.unmount());
});

test('no other card can be picked up between a drop and the response to it, even while the JS thread is busy', async () => {
  const page = await renderTable(<Table cards={3} />);
  await act(async () => {
    // `sendTouch` without a pause delivers all five events before the JS thread can answer the
    // drop. The second drag moves 30 points and would otherwise take card 1.
    sendTouch('onTouchesDown', 25, 50);
    sendTouch('onTouchesMove', 25, -50);
    sendTouch('onTouchesUp', 25, -50);
    sendTouch('onTouchesDown', 75, 50);
    sendTouch('onTouchesMove', 75, 20);
    await jest.advanceTimersByTimeAsync(1);
  });
  expect(events).toEqual(['taken 0', 'thrown', 'let go']);
  await act(async () => page.unmount());
});

test('a card picked up just as another one returns to the hand stays under the finger', async () => {
  const page = await renderTable(<Table cards={3} />);
  await touch('onTouchesDown', 25, 50);
  await touch('onTouchesMove', 25, 20);
  await act(async () => jest.advanceTimersByTimeAsync(200));
  await touch('onTouchesUp', 25, 20);
  await act(async () => {
    // The JS thread is busy. It learns only afterwards that one card has returned and another one was picked up.
    const delayedCalls: (() => void)[] = [];
    // Holds back the calls queued for the JS thread, while the animation and the touches go on.
    const microtaskSpy = jest.spyOn(globalThis, 'queueMicrotask').mockImplementation((call) => delayedCalls.push(call));
    jest.advanceTimersByTime(1000);
    sendTouch('onTouchesDown', 75, 50);
    sendTouch('onTouchesMove', 75, 20);
    microtaskSpy.mockRestore();
    // Run in their original order, so `let go` for the first card comes before `taken 1` and must
    // not remove the second card.
    for (const call of delayedCalls) call();
    await jest.advanceTimersByTimeAsync(1);
  });
  await touch('onTouchesUp', 75, -50);
  expect(events).toEqual(['taken 0', 'let go', 'taken 1', 'thrown', 'let go']);
  await act(async () => page.unmount());
});
