/*
 * Tests the card play handlers with pişti rules, from the viewpoint of seat 0. `Table` runs the
 * hook on the view in the session store and exposes its latest handlers in `plays`. Moves wait in
 * `sent`, so each test decides whether the service's answer or the new view comes first.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
import type { ActionResult } from '../../core/store/storeTypes';
import { type CardPlayHandlers, useCardPlayHandlers } from '../cards/cardPlays';
import type { PistiState } from './rules/match';
import { legalFromView, type PistiView, pistiViewFor } from './rules/view';
import { matchWithHands, parseCards } from './testTable';

/** Moves sent to the service, which responds when the test calls `answer`. */
const sent: { cardId: string; answer: (result: ActionResult) => void }[] = [];
// Only the sending of moves is replaced. The session store stays real, so `setState` in the tests
// rerenders `Table`.
jest.mock('../../core/service/gameSession', () => ({
  ...jest.requireActual('../../core/service/gameSession'),
  sendGameAction: ({ cardId }: { cardId: string }) => new Promise((answer) => sent.push({ cardId, answer })),
}));

/**
 * Replaced at each render, so tests must read `plays` again after every `act` instead of keeping a
 * handler from before.
 */
let plays!: CardPlayHandlers;
function Table() {
  plays = useCardPlayHandlers(useGameSession((session) => session.view) as PistiView, legalFromView);
  return null;
}

const show = (state: PistiState) => act(async () => useGameSession.setState({ view: pistiViewFor(state, 0) }));
const answer = (result: ActionResult) => act(async () => sent.at(-1)!.answer(result));
/** Drops the card, and returns the result, which may still be pending. */
async function drop() {
  // The result is wrapped in an object because an async function that returned the promise itself
  // would wait for it, and the test could never get to the call of `answer` that settles it.
  const dropped: { answer?: boolean | Promise<boolean> } = {};
  await act(async () => {
    dropped.answer = plays.drop();
  });
  return dropped;
}
const [seven, nine, queen] = parseCards('S7 H9 CQ');
const start = matchWithHands('D4', ['S7 H9 CQ', 'H2 H3 H4']);
/** Returns a later state of the table, with these cards left in seat 0's hand. */
const after = (hand: string, changes: Partial<PistiState> = {}) =>
  matchWithHands('D4', [hand, 'H2 H3 H4'], { seq: 1, turn: 1, ...changes });

let table: ReactTestRenderer;
beforeEach(async () => {
  jest.useFakeTimers();
  sent.length = 0;
  // The store outlives each test, so it is reset, and before `Table` is created, because the first
  // render already reads the view.
  useGameSession.setState({ ...initialGameSession(), view: pistiViewFor(start, 0) });
  await act(async () => {
    table = create(<Table />);
  });
});
afterEach(() => act(async () => table.unmount()));

test('two quick taps play one card, which stays pressed until the table shows its play', async () => {
  // Both taps happen in one `act`, before a rerender, so the second must be ignored without the
  // help of new props or state.
  await act(async () => {
    plays.tap(seven);
    plays.tap(nine);
  });
  expect(sent.map(({ cardId }) => cardId)).toEqual(['S7']);
  await answer({ ok: true });
  expect(plays.pressedId).toBe('S7');
  // A new view with the same match state, as after a change of a player's connection, doesn't confirm the play.
  await show(start);
  expect(plays.pressedId).toBe('S7');
  await show(after('H9 CQ'));
  expect(plays.pressedId).toBeNull();
});

test('without a new view, an accepted card is released after a second, and a refused one at once', async () => {
  await act(async () => plays.tap(seven));
  await answer({ ok: true });
  // The two steps end at 990 and 1010 ms, just before and just after the release.
  await act(async () => jest.advanceTimersByTimeAsync(990));
  expect(plays.pressedId).toBe('S7');
  await act(async () => jest.advanceTimersByTimeAsync(20));
  expect(plays.pressedId).toBeNull();

  await act(async () => plays.tap(nine));
  await answer({ ok: false, reason: 'Sıra sende değil.' });
  expect(plays.pressedId).toBeNull();
});

test('a drop plays the card that was picked up, even if a timeout has played another one by then', async () => {
  await act(async () => plays.take(nine));
  // It is seat 0's turn again and the nine is still in the hand, so the drop remains legal
  // although the table has changed since the pick-up.
  await show(after('H9 CQ', { turn: 0, seq: 2 }));
  const dropped = await drop();
  expect(sent[0].cardId).toBe('H9');
  await answer({ ok: true });
  await show(after('CQ', { seq: 3 }));
  expect(await dropped.answer).toBe(true);
});

// The view arrives before the refusal in both cases. The queen is still in the first hand, so the
// drop gives false, but is gone from the second, so it gives true despite the refusal.
test.each([
  ['returns to the hand if it is refused', after('H9 CQ'), false],
  ['stays on the pile if a timeout has just played it', after('S7 H9'), true],
])('a dropped card %s', async (_course, state, stays) => {
  await act(async () => plays.take(queen));
  const dropped = await drop();
  await show(state);
  await answer({ ok: false, reason: 'Sıra sende değil.' });
  expect(await dropped.answer).toBe(stays);
  expect(plays.droppedId.current).toBeNull();
});

test('a card played by a timeout leaves the finger', async () => {
  await act(async () => plays.take(seven));
  expect(plays.dragId).toBe('S7');
  await show(after('H9 CQ'));
  expect([plays.dragId, plays.drop()]).toEqual([null, false]);
});

test('plays nothing out of turn', async () => {
  // The hand is complete, but `after` sets `turn` to 1, so only the turn can block these moves.
  await show(after('S7 H9 CQ'));
  await act(async () => {
    plays.tap(seven);
    plays.take(seven);
  });
  expect([plays.drop(), sent.length]).toEqual([false, 0]);
});
