/*
 * Renders `Hand` inside a small `Table` and calls its gesture callbacks directly, to check which
 * touches become taps, drags or scrolls. Before each test a fresh table is mounted with two
 * playable cards on the player's turn, and the tests update it to change the hand or the turn.
 * They read results from `calls`, the log of what the hand reported, and from `drag`, the state of
 * the current drag. A drag has to start with `onBegin`, because that records where the finger
 * holds the card.
 */
import { BackHandler, DeviceEventEmitter, type GestureResponderEvent, ScrollView } from 'react-native';
import type { Gesture } from 'react-native-gesture-handler';
import { getByGestureTestId } from 'react-native-gesture-handler/jest-utils';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { appTouchHandlers } from '../../ui/fingers';
import { type RenkDrag, returnGhost, useRenkDrag } from './drag';
import { Hand } from './Hand';
import { renkLayout } from './layout';
import { buildDeck } from './rules/cards';
import type { RenkViewLegal } from './rules/view';

const calls: string[] = [];
/**
 * Defined once outside `Table`, because the hand rebuilds the gestures of its cards whenever the
 * reports change.
 */
const reports = {
  onTap: ({ id }: { id: string }) => void calls.push(`tap ${id}`),
  onTouch: (id: string) => void calls.push(`face ${id}`),
  onDrop: (id: string) => void calls.push(`drop ${id}`),
  onBadDrop: () => {},
};
const legal = { myTurn: true, playable: ['R1a', 'R2a'] } as unknown as RenkViewLegal;
const cards = buildDeck(true);
const playableCards = cards.filter(({ id }) => legal.playable.includes(id));

let drag!: RenkDrag;
interface TableProps {
  hand: typeof cards;
  myTurn?: boolean;
  hiddenId?: string;
}

function Table({ hand, myTurn = true, hiddenId }: TableProps) {
  // Lets the tests read the drag state of the latest render.
  drag = useRenkDrag();
  const L = renkLayout(390, 760, 4);
  return (
    <Hand
      {...{ L, hand, drag, reports }}
      legal={{ ...legal, myTurn }}
      drawnId={null}
      hiddenId={hiddenId ?? null}
      animateIn={false}
      lite
    />
  );
}

type Pan = ReturnType<typeof Gesture.Pan>['handlers'];
type Kind = 'onBegin' | 'onStart' | 'onUpdate' | 'onEnd';
/**
 * Skips the gesture recogniser, so distances such as the pan's `minDistance` play no part and the
 * test alone decides which callbacks run. With a velocity of 0, no drag ends as a throw.
 */
const fireGesture = (id: string, kind: Kind, absoluteY = 650) =>
  act(async () => {
    const finger = { absoluteX: 200, absoluteY, velocityX: 0, velocityY: 0 };
    (getByGestureTestId(`renk-kart-${id}`).handlers as Pan)[kind]?.(finger as never, true);
  });
const touch = async (id: string, ...kinds: Kind[]) => {
  for (const kind of kinds) await fireGesture(id, kind);
};

let table: ReactTestRenderer;
beforeEach(async () => {
  calls.length = 0;
  // Forgets the calls that mocks such as `scrollTo` have recorded, because some tests expect none.
  jest.clearAllMocks();
  await act(async () => {
    table = create(<Table hand={playableCards} />);
  });
});
afterEach(() => act(async () => table.unmount()));

test('while a card is dragged, a second finger on another card changes nothing', async () => {
  await touch('R1a', 'onBegin', 'onStart');
  // `onBegin` and `onStart` both report the touch, so the set merges the two equal lines.
  // `splice(0)` also empties the log, which leaves only the second finger's reports for the next
  // check.
  expect([drag.id.value, new Set(calls.splice(0))]).toEqual(['R1a', new Set(['face R1a'])]);
  await touch('R2a', 'onBegin', 'onStart');
  expect([drag.id.value, calls]).toEqual(['R1a', []]);
});

test('a card that is remounted while dragged returns to the hand, and another one can be dragged', async () => {
  await touch('R1a', 'onBegin', 'onStart');
  // A hand of this size is shown as a strip instead of a fan.
  await act(async () => table.update(<Table hand={[...playableCards, ...cards.slice(20, 40)]} />));
  // This works only if unmounting R1a has ended its drag, because a card refuses to be picked up
  // while another one is dragged.
  await touch('R2a', 'onBegin', 'onStart');
  expect([drag.id.value, calls.at(-1)]).toEqual(['R2a', 'face R2a']);
});

test("a finger that moved before the player's turn picks up its card if it moves on once the turn has begun", async () => {
  await act(async () => table.update(<Table hand={playableCards} myTurn={false} />));
  // The card is refused here and 650 is remembered. The move to 645 is only 5 away, less than
  // `RETRY_DISTANCE`, but the move to 600 is 50 away and tries again.
  await touch('R1a', 'onBegin', 'onStart');
  await act(async () => table.update(<Table hand={playableCards} />));
  // This small movement may be a thumb that only rests there.
  await fireGesture('R1a', 'onUpdate', 645);
  expect(drag.id.value).toBe('');
  await fireGesture('R1a', 'onUpdate', 600);
  // The card rose by 10 when the turn began, because it is playable.
  expect([drag.id.value, drag.y.value - drag.oy.value]).toEqual(['R1a', -40]);
});

test('a card still held when the turn ends needs a new touch to be dragged in the next one', async () => {
  await touch('R1a', 'onBegin', 'onStart');
  await act(async () => table.update(<Table hand={playableCards} myTurn={false} />));
  // `Hand` doesn't end a drag when the turn ends, so the test returns the ghost itself.
  await act(async () => returnGhost(drag));
  await act(async () => table.update(<Table hand={playableCards} />));
  // This is far beyond `RETRY_DISTANCE`, but the touch has already picked up its card once and may
  // not do so again.
  await fireGesture('R1a', 'onUpdate', 400);
  expect(drag.kind.value).toBe(0);
  // The new touch has to come clearly later than the first. As one of several fingers that came
  // down together, it would be refused until it had moved further.
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 500);
  await touch('R1a', 'onBegin', 'onStart');
  clock.mockRestore();
  expect(drag.kind.value).toBe(1);
});

test('a card that moved while the finger waited for its turn is held at the spot that was touched', async () => {
  const three = [...cards.filter(({ id }) => id === 'B1a'), ...playableCards];
  await act(async () => table.update(<Table hand={three} />));
  await touch('R1a', 'onBegin', 'onStart');
  // The x of R1a's centre in a fan of three cards, for comparison with the second half of the
  // test.
  const touched = drag.x.value;
  await act(async () => table.unmount());

  await act(async () => {
    table = create(<Table hand={three} myTurn={false} />);
  });
  await touch('R1a', 'onBegin', 'onStart');
  // With two cards, R1a has a new place. The grip still dates from the fan of three, so the card's
  // centre has to stay at `touched` while the drag's origin, `ox`, is the new place.
  await act(async () => table.update(<Table hand={playableCards} />));
  await fireGesture('R1a', 'onUpdate', 600);
  expect(drag.ox.value).not.toBeCloseTo(touched);
  expect(drag.x.value).toBeCloseTo(touched);
});

test('a finger that only trembles taps the card it has picked up', async () => {
  await touch('R1a', 'onBegin', 'onStart');
  // A move of 12 from 650 still counts as a tap, so `onEnd` reports one and returns the card
  // instead of dropping it.
  await fireGesture('R1a', 'onUpdate', 638);
  await fireGesture('R1a', 'onEnd', 638);
  expect([calls.at(-1), drag.kind.value]).toEqual(['tap R1a', 0]);
});

test('of two fingers that touch down together, only the first one taps, even if the other one moves first', async () => {
  await fireGesture('R1a', 'onBegin');
  // R2a comes down right after R1a and so doesn't lead. Its `onStart` is refused, and its `onEnd`
  // does nothing because the card was never picked up.
  await touch('R2a', 'onBegin', 'onStart', 'onEnd');
  for (const id of ['R2a', 'R1a']) {
    const { onTouchesUp, onEnd } = getByGestureTestId(`renk-tap-${id}`).handlers;
    const fail = jest.fn();
    onTouchesUp?.({} as never, { fail } as never);
    if (fail.mock.calls.length > 0) continue;
    await act(async () => onEnd?.({} as never, true));
    // Where cards overlap, a browser cancels all other taps once one of them succeeds.
    break;
  }
  // The same finger now ends as a short drag, which also counts as a tap. The two expected lines
  // are therefore one from the tap gesture and one from the pan, with none from R2a.
  await touch('R1a', 'onStart', 'onEnd');
  expect(calls.filter((line) => line.startsWith('tap'))).toEqual(['tap R1a', 'tap R1a']);
});

test("with two players, a double tap doesn't play the card that has moved under the finger", async () => {
  const tap = (id: string, afterMs: number) =>
    act(async () => {
      const timestamp = performance.now() + afterMs;
      appTouchHandlers.onTouchStart({ nativeEvent: { touches: [{}], timestamp } } as unknown as GestureResponderEvent);
      getByGestureTestId(`renk-tap-${id}`).handlers.onEnd?.({ absoluteX: 300, absoluteY: 650 } as never, true);
    });
  await tap('R1a', 0);
  // This comes 400 ms after the first tap and is ignored although it hits another card. The next
  // one is accepted at 600 ms, so an ignored tap doesn't restart the wait.
  await tap('R2a', 400);
  expect(calls).toEqual(['tap R1a']);
  await tap('R2a', 600);
  expect(calls).toEqual(['tap R1a', 'tap R2a']);
});

test("a drag that the phone takes for a back gesture doesn't leave the table", async () => {
  const leave = jest.fn(() => true);
  // React Native asks the newest back handler first. `leave` is therefore added before the touch
  // is cancelled, so that it would be asked after any handler added then.
  const { remove } = BackHandler.addEventListener('hardwareBackPress', leave);
  await act(async () => {
    getByGestureTestId('renk-kart-R1a').handlers.onTouchesCancelled?.({} as never, {} as never);
    await Promise.resolve();
  });
  DeviceEventEmitter.emit('hardwareBackPress');
  expect(leave).not.toHaveBeenCalled();
  remove();
});

test.each([
  ['scrolls into view when the turn begins', [...cards.slice(20, 45), ...playableCards], 1],
  ['stays in place if it is already visible', [...playableCards, ...cards.slice(20, 45)], 0],
])('in a long hand, a playable card %s', async (_where, hand, times) => {
  // Nothing is playable before the turn, so the scroll can only come from the next update.
  await act(async () => table.update(<Table hand={hand} myTurn={false} />));
  const { scrollTo } = table.root.findByType(ScrollView).instance;
  expect(scrollTo).not.toHaveBeenCalled();
  await act(async () => table.update(<Table hand={hand} />));
  expect(scrollTo).toHaveBeenCalledTimes(times);
});

test("a long hand doesn't scroll while a play is in flight", async () => {
  const hand = [playableCards[0], ...cards.slice(20, 45), playableCards[1]];
  await act(async () => table.update(<Table hand={hand} />));
  // Without the hidden card, the only playable card left is at the far end. It would be scrolled
  // to if `hiddenId` didn't prevent that.
  await act(async () => table.update(<Table hand={hand} hiddenId={playableCards[0].id} />));
  expect(table.root.findByType(ScrollView).instance.scrollTo).not.toHaveBeenCalled();
});

test("a tap right after the strip has scrolled doesn't play the card that is there now", async () => {
  const hand = [...cards.slice(20, 45), ...playableCards];
  await act(async () => table.update(<Table hand={hand} myTurn={false} />));
  await act(async () => table.update(<Table hand={hand} />));
  const tap = () => act(async () => getByGestureTestId('renk-tap-R1a').handlers.onEnd?.({} as never, true));
  await tap();
  expect(calls).toEqual([]);
  // 700 ms is past `SCROLL_GRACE_MS`, which is 600, so the same tap now counts.
  const clock = jest.spyOn(performance, 'now').mockReturnValue(performance.now() + 700);
  await tap();
  clock.mockRestore();
  expect(calls).toEqual(['tap R1a']);
});
