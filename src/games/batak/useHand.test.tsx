/*
 * Runs `useHand` inside a component that draws nothing, and checks what it returns, which warnings
 * it gives and which moves it sends. Views go in through the real session store, always as seat 0
 * sees them, while the sending of moves is replaced by promises that the tests settle. The clock
 * is fake, so the mark on a refused card ends when a test moves the time on.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
import type { ActionResult } from '../../core/store/storeTypes';
import type { BatakState } from './rules/match';
import { type BatakView, batakViewFor } from './rules/view';
import { matchWithHands, parseCards } from './testTable';
import { type HandInteraction, useHand } from './useHand';

/** Moves sent to the service. The test responds through `answer`. */
const sent: { cardId: string; answer: (result: ActionResult) => void }[] = [];
jest.mock('../../core/service/gameSession', () => ({
  ...jest.requireActual('../../core/service/gameSession'),
  // The promise stays open until a test calls `answer`, so the time between sending and acceptance
  // can be checked.
  sendGameAction: ({ cardId }: { cardId: string }) => new Promise((answer) => sent.push({ cardId, answer })),
}));

/**
 * Replaced on each render, so read it again after each step instead of keeping an old copy.
 */
let hand!: HandInteraction;
const warnings: string[] = [];
const warn = (text: string) => warnings.push(text);
function Table() {
  hand = useHand(useGameSession((session) => session.view) as BatakView, warn, 7);
  return null;
}

const show = (state: BatakState) => act(async () => useGameSession.setState({ view: batakViewFor(state, 0) }));
/**
 * `hand` is looked up when the callback runs, so a tap uses the functions of the latest render.
 */
const tap = (card: typeof ace | undefined) => act(async () => hand.tap(card));
const [ace, five, heart] = parseCards('SA S5 H2');
/** The king of spades has been led, so only the ace may follow. */
const myTurn = matchWithHands(['SA S5 H2'], 'SK', { turn: 0 });
const theirTurn = { ...myTurn, turn: 3 };

let table: ReactTestRenderer;
async function openTable(state: BatakState) {
  // Set before the first render, because `useHand` needs a view at once.
  useGameSession.setState({ ...initialGameSession(), view: batakViewFor(state, 0) });
  await act(async () => {
    table = create(<Table />);
  });
}
beforeEach(() => {
  jest.useFakeTimers();
  // Emptied in place, since the mock and `warn` hold on to these same arrays.
  sent.length = 0;
  warnings.length = 0;
});
afterEach(() => act(async () => table.unmount()));

test('the first tap selects a card, the second plays it, and it stays raised until the table shows the play', async () => {
  await openTable(myTurn);
  await tap(ace);
  expect([hand.selectedId, sent.length]).toEqual(['SA', 0]);
  await tap(ace);
  expect([hand.selectedId, hand.pressedId, sent.map(({ cardId }) => cardId)]).toEqual([null, 'SA', ['SA']]);
  // The service hasn't accepted the ace yet, so the view still says that the player has to play it. Even so, a tap on
  // the five must not cause a warning.
  await tap(five);
  expect(warnings).toEqual([]);
  await act(async () => sent[0].answer({ ok: true }));
  expect(hand.pressedId).toBe('SA');
  // The ace has left the hand and lies in the trick. This view, not the accepted answer, ends the
  // pressed state.
  await show(matchWithHands(['S5 H2'], 'SK SA', { turn: 2, seq: 9 }));
  expect(hand.pressedId).toBeNull();
});

test('a card that may not be played is marked for a moment, with a warning that says why', async () => {
  await openTable(myTurn);
  await tap(five);
  expect([hand.selectedId, hand.wrongId]).toEqual([null, 'S5']);
  await act(async () => hand.take(heart));
  await act(async () => expect(hand.drop()).toBe(false));
  // The five follows suit but is lower than the king, although the ace is in the hand. The heart
  // doesn't follow suit, and it is refused on dropping, not on taking.
  expect(warnings).toEqual([
    'Büyüğünü atmalısın: ortadakinden büyük Maça kartın var.',
    'Renge uymalısın: elinde Maça var.',
  ]);
  await act(async () => jest.advanceTimersByTimeAsync(900));
  expect([hand.wrongId, sent.length]).toEqual([null, 0]);
});

test("a card selected before the player's turn is deselected for good if it can't be played on that turn", async () => {
  await openTable(theirTurn);
  await tap(five);
  expect(hand.selectedId).toBe('S5');
  await tap(five);
  expect(warnings).toEqual(['Sıra sende değil.']);
  await show(myTurn);
  expect(hand.selectedId).toBeNull();
  // Off turn, a card may be selected freely, so the five would show up again here if it had been
  // merely hidden.
  await show(theirTurn);
  expect(hand.selectedId).toBeNull();
  await tap(ace);
  await show(myTurn);
  expect(hand.selectedId).toBe('SA');
  await tap(undefined);
  expect(hand.selectedId).toBeNull();
});
