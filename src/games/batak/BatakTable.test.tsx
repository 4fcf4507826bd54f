/*
 * Renders the table and the player's own side with a test renderer and checks what can be tapped,
 * what a screen reader can reach and which numbers are shown. The views are built from test
 * matches for seat 0, and the session store is filled with the same view where the whole table is
 * rendered. Actions sent to the service land in a shared list instead, and time moves only when a
 * test advances it.
 */
import type { GestureResponderEvent } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
import { findTouchReachableLabels } from '../../ui/exploringFinger';
import { appTouchHandlers } from '../../ui/fingers';
import { BatakTableView } from './BatakTable';
import { batakGeo } from './geometry';
import { MySide } from './MySide';
import type { BatakState } from './rules/match';
import { scoreDeal } from './rules/steps';
import { batakViewFor } from './rules/view';
import { type CardPlayAnimation, createTableDisplayState } from './scene';
import { matchWithHands, newTestMatch } from './testTable';

/**
 * The name has to begin with `mock`: Jest lifts `jest.mock` calls above the other code and rejects
 * factories that use other outside variables.
 */
const mockSent: object[] = [];
jest.mock('../../core/service/gameSession', () => ({
  ...jest.requireActual('../../core/service/gameSession'),
  // The action is recorded at once, but the promise never settles, so code waiting for the answer
  // does not continue during a test.
  sendGameAction: (action: object) => new Promise(() => mockSent.push(action)),
}));
// Nothing is laid out in the test renderer, so the stage gets a fixed size here.
jest.mock('../../table/match/useStageSize', () => ({ useStageSize: () => ({ w: 390, h: 708, onLayout: () => {} }) }));

jest.useFakeTimers();

test('a bid can be tapped while another finger rests on the table', async () => {
  const view = batakViewFor(newTestMatch(), 0);
  useGameSession.setState({ ...initialGameSession(), view });
  let table!: ReactTestRenderer;
  await act(async () => {
    table = create(<BatakTableView view={view} roster={{}} />);
  });
  // A panel that has just appeared ignores taps.
  jest.advanceTimersByTime(1000);
  // The label sits somewhere inside the button, so search for the gesture detector that contains
  // it.
  const bid = table.root
    .findAllByType(GestureDetector)
    .find((button) => button.findAll(({ props }) => props.accessibilityLabel === 'İhale 5').length > 0)!;
  const touch = { changedTouches: [{ x: 9, y: 9 }] };
  await act(async () => {
    bid.props.gesture.handlers.onTouchesDown(touch);
    // Between the bid's touch down and touch up, the app-wide handler hears of two fingers on the
    // screen. The list has a length but no touches in it.
    appTouchHandlers.onTouchStart({ nativeEvent: { touches: Array(2) } } as GestureResponderEvent);
    bid.props.gesture.handlers.onTouchesUp(touch, { end: () => {} });
    jest.advanceTimersByTime(0);
  });
  await act(async () => table.unmount());
  expect(mockSent).toEqual([{ type: 'bid', value: 5 }]);
});

test('exploring by touch finds each player with their bid and tricks', async () => {
  const find = async (state: BatakState) => {
    let table!: ReactTestRenderer;
    const view = batakViewFor(state, 0);
    useGameSession.setState({ ...initialGameSession(), view });
    await act(async () => {
      table = create(<BatakTableView view={view} roster={{}} />);
    });
    const names = findTouchReachableLabels(table.root);
    await act(async () => table.unmount());
    return names;
  };
  // Seat 1 has bid 6 and seat 2 has passed, which is stored as null. Their labels must tell the
  // two apart.
  const bids = [
    { seat: 1, value: 6 },
    { seat: 2, value: null },
  ];
  expect(await find({ ...newTestMatch(), bids, bid: 6, bidder: 1, turn: 3 })).toEqual(
    expect.arrayContaining(['Burak, 6 dedi, 0 el aldı, 13 kart', 'Cem, Pas, 0 el aldı, 13 kart']),
  );
  expect(await find(matchWithHands(['SA', 'H2', 'H3', 'H4']))).toEqual(
    expect.arrayContaining(['Aldığın el: 0, ihalen 5', 'Burak, 0 el aldı, 1 kart']),
  );
});

test('a new trick counts for the player and for both partners only after it has been swept up', async () => {
  const table = newTestMatch({ pairs: 1 });
  // Seats 0 and 2 are partners. The view already counts the new trick of seat 0, giving 1 + 2 = 3
  // for the pair.
  const players = table.players.map((player, seat) => ({ ...player, tricks: [1, 0, 2, 0][seat] }));
  const view = batakViewFor({ ...table, stage: 'play', players }, 0);
  // Only the stage and the counts from before the trick are filled in, hence the casts.
  const counts = async (scene: Partial<CardPlayAnimation> | null) => {
    const shown = { ...createTableDisplayState(0, view), scene: scene as CardPlayAnimation | null };
    let side!: ReactTestRenderer;
    await act(async () => {
      side = create(<MySide view={view} roster={{}} geo={batakGeo(390, 708)} shown={shown} />);
    });
    const texts = JSON.stringify(side.toJSON()).match(/\d+ el|takım \d+/g);
    await act(async () => side.unmount());
    return texts;
  };
  // During the sweep the scene's older counts apply: 0 for the player and 0 + 2 = 2 for the pair.
  // Without a scene the view's counts appear.
  expect(await counts({ stage: 'sweep', tricks: [0, 0, 2, 0] })).toEqual(['0 el', 'takım 2']);
  expect(await counts(null)).toEqual(['1 el', 'takım 3']);
});

test('the result of a deal names both players of a pair that missed its bid', async () => {
  const match = newTestMatch({ pairs: 1 });
  // Seats 1 and 3 take 3 + 2 = 5 tricks, short of their bid of 8.
  const tricks = [4, 3, 4, 2];
  const dealResult = { round: 1, bidder: 1, bid: 8, trump: 'H' as const, tricks, ...scoreDeal(tricks, 1, 8, true) };
  const view = batakViewFor({ ...match, phase: 'finished', dealResult }, 0);
  useGameSession.setState({ ...initialGameSession(), view });
  // Together the full names exceed the 16 characters that fit beside the stamp, so first names are
  // expected.
  const roster = { p1: { name: 'Murat Yılmaz' }, p3: { name: 'Ayşe Karaosmanoğlu' } };
  let table!: ReactTestRenderer;
  await act(async () => {
    table = create(<BatakTableView view={view} roster={roster} />);
  });
  expect(table.root.findAll(({ props }) => props.children === 'Murat & Ayşe')).not.toEqual([]);
  await act(async () => table.unmount());
});
