/*
 * Drives `useRenkMoves` through a bare component, with the service and the floating card replaced
 * by recorders. A test puts a view in the session store, calls the handlers in `moves`, settles
 * the request with `answer`, and then checks what was sent and where the card went. The recorders,
 * `drag` and the store are shared by the tests, so `beforeEach` resets them.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
import type { ActionResult } from '../../core/store/storeTypes';
import { seededRng } from '../random';
import type { RenkDrag } from './drag';
import { buildDeck, type RenkCardData } from './rules/cards';
import { newRenkMatch, type RenkState } from './rules/match';
import type { RenkAction } from './rules/steps';
import { type RenkView, renkViewFor } from './rules/view';
import { type RenkMovesState, useRenkMoves } from './useRenkMoves';

/** Moves sent to the service. It responds when a test calls `answer`. */
const sent: { action: RenkAction; answer: (result: ActionResult) => void }[] = [];
// Apart from `sendGameAction` the module stays real, because the tests feed views to the hook
// through the real session store.
jest.mock('../../core/service/gameSession', () => ({
  ...jest.requireActual('../../core/service/gameSession'),
  // The promise stays pending at first, so a test can check the hook between sending a move and
  // the response.
  sendGameAction: (action: RenkAction) => new Promise((answer) => sent.push({ action, answer })),
}));

/** What happened to the floating card: it went "home" to the hand, or is "gone" because it was played. */
const ghostEvents: string[] = [];
jest.mock('./drag', () => ({
  clearGhost: () => ghostEvents.push('gone'),
  returnGhost: () => ghostEvents.push('home'),
}));

/**
 * Holds the two values that the hook reads itself. `on` is 1 while a card is being dragged, and
 * `id` names that card.
 */
const drag = { on: { value: 0 }, id: { value: '' } } as RenkDrag;
const noGhost = { current: null };
const refuseDrop = jest.fn();
/**
 * Set again on each render, so reading it after `act` gives the latest state.
 */
let moves!: RenkMovesState;
function Table() {
  const view = useGameSession((session) => session.view) as RenkView;
  moves = useRenkMoves(view, drag, noGhost, refuseDrop);
  return null;
}

/**
 * Takes ids separated by spaces. Each must exist in the deck, since the cast hides a failed
 * `find`.
 */
const cards = (ids: string) =>
  ids.split(' ').map((id) => buildDeck(true).find((card) => card.id === id) as RenkCardData);
const seat = (id: string) => ({ id, name: id, avatarUrl: null, isBot: false, level: 1, isVip: false });
const newMatch = newRenkMatch(
  { seats: ['me', 'other'].map(seat), options: {}, starter: 0, tableId: 't', tableName: '', stake: 0 },
  seededRng(1),
);
/**
 * Returns the view of a player with this hand, who is on turn unless `changes` says otherwise. The card to match is a
 * red five.
 */
function viewOf(hand: string, changes: Partial<RenkState> = {}): RenkView {
  // Only seat 0 gets the given hand, and the view is made for that seat. `changes` is spread last,
  // so it can also override the card to match.
  const players = newMatch.players.map((player, index) => (index === 0 ? { ...player, hand: cards(hand) } : player));
  return renkViewFor({ ...newMatch, players, color: 'R', matchKind: 'num', matchValue: 5, ...changes }, 0);
}
const show = (view: RenkView) => act(async () => useGameSession.setState({ view }));
const answer = (result: ActionResult) => act(async () => sent.at(-1)!.answer(result));
/**
 * The other seat is on turn. The raised `turnSeq` is what gives the hook a new turn key; a higher
 * `seq` alone doesn't.
 */
const LATER = { seq: 2, turn: 1, turnSeq: 1 };
/**
 * On a red five, the red cards fit, `B1a` doesn't, and `Wa` can be played but needs a colour.
 */
const HAND = 'Wa R1a R2a B1a';

let table: ReactTestRenderer;
// The view must be in the store before `create`, because `Table` hands it to the hook without a
// check for null.
beforeEach(async () => {
  jest.useFakeTimers();
  sent.length = 0;
  ghostEvents.length = 0;
  drag.on.value = 0;
  useGameSession.setState({ ...initialGameSession(), view: viewOf(HAND) });
  await act(async () => {
    table = create(<Table />);
  });
});
// Without this, the next test's changes to the store would also render the old table.
afterEach(() => act(async () => table.unmount()));

test('a tapped card leaves the hand at once and returns if refused, and no other move is sent until then', async () => {
  // Both taps come before React renders again, so the hidden card can't be what stops the second
  // one. The hook's `isSending` ref does, as it is set as soon as the first move goes out.
  await act(async () => {
    moves.reports.onTap(cards('R1a')[0], 100);
    moves.reports.onTap(cards('R2a')[0], 140);
  });
  expect([moves.hiddenId, sent.map(({ action }) => action)]).toEqual(['R1a', [{ type: 'play', cardId: 'R1a' }]]);
  await answer({ ok: false, reason: 'Sıra sende değil.' });
  expect(moves.hiddenId).toBeNull();
});

test('a tapped card stays out of the hand when somebody leaves the table', async () => {
  await act(async () => moves.reports.onTap(cards('R1a')[0], 100));
  // The turn key stored with the hidden card still matches, so the card stays hidden although the
  // hand in the view contains it.
  await show(viewOf(HAND, { seq: 2 }));
  expect(moves.hiddenId).toBe('R1a');
});

test.each<[string, RenkView]>([
  ['loses the connection', { ...viewOf(HAND), connected: [true, false] }],
  ['leaves the table', viewOf(HAND, { seq: 2 })],
])(
  'a dropped wild card waits for its colour while somebody %s, and disappears once played',
  async (_what, nextView) => {
    await act(async () => moves.reports.onDrop('Wa'));
    // `play` has stored the choice and returned before sending anything.
    expect([moves.pickId, sent.length]).toEqual(['Wa', 0]);
    await show(nextView);
    expect([moves.pickId, ghostEvents]).toEqual(['Wa', []]);
    await act(async () => moves.pickColor('B'));
    expect(sent[0].action).toEqual({ type: 'play', cardId: 'Wa', color: 'B' });
    await answer({ ok: true });
    // This hand no longer holds `Wa`. The hook therefore clears the ghost instead of returning it,
    // even though a new turn has begun as well.
    await show(viewOf('R1a R2a B1a', LATER));
    expect([moves.pickId, ghostEvents]).toEqual([null, ['gone']]);
  },
);

// Exactly one "home" is expected. When the time runs out, both effects of the hook ask for the
// return, and the second finds the `droppedId` ref already empty.
test.each<[string, () => Promise<void> | void]>([
  ['the choice is cancelled', () => moves.cancelPick()],
  ['the time runs out', () => show(viewOf('Wa R1a R2a B1a Y1a', LATER))],
  [
    'the play is refused',
    async () => {
      moves.pickColor('B');
      await answer({ ok: false, reason: 'Bir renk seçmelisin.' });
    },
  ],
])('a dropped wild card returns to the hand when %s', async (_why, trigger) => {
  await act(async () => moves.reports.onDrop('Wa'));
  await act(async () => trigger());
  expect([moves.pickId, ghostEvents]).toEqual([null, ['home']]);
});

// The hook first looks for the dragged card in the hand and only then compares turns. That is why
// the first two cases end differently although both have a `turnSeq` of 1.
test.each<[string, RenkView, string[]]>([
  [
    'disappears if it is played because the time is up, even if the same player is on turn again',
    viewOf('Wa R2a', { seq: 2, turnSeq: 1 }),
    ['gone'],
  ],
  [
    'returns to the hand if another card is played because the time is up',
    viewOf('Wa R1a', { seq: 2, turnSeq: 1 }),
    ['home'],
  ],
  ['returns to the hand when the turn ends', viewOf(HAND, LATER), ['home']],
  ['stays when somebody leaves the table', viewOf(HAND, { seq: 2 }), []],
])('a card under the finger %s', async (_what, nextView, expected) => {
  // The finger still holds the card and nothing was dropped, so the hook has to take the id from
  // `drag`.
  Object.assign(drag, { on: { value: 1 }, id: { value: 'R1a' } });
  await show(nextView);
  expect(ghostEvents).toEqual(expected);
});

test('a call is sent with the next card, even after a refusal and a choice of colour, and ends with the turn', async () => {
  await show(viewOf('Wa R1a'));
  expect(moves.sonState).toBe('ready');
  await act(async () => moves.callLastCard());
  expect(moves.sonState).toBe('said');
  await act(async () => moves.reports.onTap(cards('R1a')[0], 100));
  await answer({ ok: false, reason: 'Sunucu cevap vermedi' });
  await act(async () => jest.advanceTimersByTimeAsync(400));
  await act(async () => moves.reports.onTap(cards('Wa')[0], 100));
  await act(async () => moves.pickColor('G'));
  // The call is stored with the turn and not with a move, so the refused play doesn't use it up.
  expect(sent.map(({ action }) => action)).toEqual([
    { type: 'play', cardId: 'R1a', sonKart: true },
    { type: 'play', cardId: 'Wa', color: 'G', sonKart: true },
  ]);
  // There are two cards in the hand again, but the turn key is new, so the earlier call no longer
  // counts.
  await show(viewOf('R1a R2a', { seq: 4, turnSeq: 2 }));
  expect(moves.sonState).toBe('ready');
});

test("a dropped card that doesn't fit returns to the hand, and a last wild needs no colour", async () => {
  await act(async () => moves.reports.onDrop('B1a'));
  expect([ghostEvents, sent.length]).toEqual([['home'], 0]);
  // As the only card left, `Wa` goes out at once, without a stored choice and without a colour in
  // the action.
  await show(viewOf('Wa'));
  await act(async () => moves.reports.onTap(cards('Wa')[0], 100));
  expect([moves.pickId, sent[0].action]).toEqual([null, { type: 'play', cardId: 'Wa' }]);
});
