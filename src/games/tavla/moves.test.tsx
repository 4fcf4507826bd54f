/*
 * Runs the move hook in a test renderer against the real rules, with the network call replaced by
 * a recorded promise. `match` plays the service's state: `accept` applies the last sent action to
 * it and answers, and `show` publishes the view for seat 0 to the session store, from which
 * `Table` feeds the hook. Keeping these two apart lets a test look at the moment between response
 * and new view. Each test starts with `sitDown`, which sets `match` and mounts the table.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
import type { ActionResult } from '../../core/store/storeTypes';
import { useTavlaMoves } from './moves';
import type { TavlaState } from './rules/match';
import { applyTavlaAction, type TavlaAction } from './rules/steps';
import { type TavlaView, tavlaViewFor } from './rules/view';
import { createStateWithDice } from './testTable';

/** Actions sent to the service. The test responds through `answer`. */
const sent: { action: TavlaAction; answer: (result: ActionResult) => void }[] = [];
// Only the sending function is replaced. The session store stays real, so a view that a test
// writes is the one the hook renders.
jest.mock('../../core/service/gameSession', () => ({
  ...jest.requireActual('../../core/service/gameSession'),
  // The promise stays pending until the test calls `answer`, so the hook is busy for exactly as
  // long as the test wants.
  sendGameAction: (action: TavlaAction) => new Promise((answer) => sent.push({ action, answer })),
}));

const said: string[] = [];
const suppressed: string[] = [];
const table = {
  say: ({ text }: { text: string }) => void said.push(text),
  closeOpening: () => {},
  suppress: (path: readonly { from: unknown; to: unknown }[]) =>
    void suppressed.push(...path.map(({ from, to }) => `${from}>${to}`)),
};
/**
 * Reassigned on every render. Read it again after each `act`, because handlers of an earlier
 * render still see the old selection.
 */
let moves!: ReturnType<typeof useTavlaMoves>;
function Table() {
  moves = useTavlaMoves(useGameSession((session) => session.view) as TavlaView, table);
  return null;
}

let match: TavlaState;
const show = () => act(async () => useGameSession.setState({ view: tavlaViewFor(match, 0) }));
/** Accepts the last action. The new view follows only after the response, as can happen with the real service. */
async function accept() {
  const { action, answer } = sent.at(-1)!;
  const step = applyTavlaAction(match, 0, action);
  // An illegal action from the hook fails the test here with the rules' own reason.
  if (!step.ok) throw new Error(step.reason);
  match = step.state;
  await act(async () => answer({ ok: true }));
}
/**
 * `match` isn't advanced, so the board from before the refused step remains the real one.
 */
const refuse = () => act(async () => sent.at(-1)!.answer({ ok: false, reason: 'Bağlantı koptu' }));

/** Waits until taps on a new board or on new dice are no longer ignored. */
const waitUntilTapsCount = () => act(async () => jest.advanceTimersByTimeAsync(500));

let screen: ReactTestRenderer;
/**
 * The view has to be in the store before mounting, because `Table` passes it to the hook without a
 * null check.
 */
async function sitDown(state: TavlaState) {
  match = state;
  useGameSession.setState({ ...initialGameSession(), view: tavlaViewFor(match, 0) });
  await act(async () => {
    screen = create(<Table />);
  });
  await waitUntilTapsCount();
}
beforeEach(() => {
  jest.useFakeTimers();
  // Emptied in place, since the mock and the `table` callbacks keep pushing to these same arrays.
  for (const list of [sent, said, suppressed]) list.length = 0;
});
afterEach(() => act(async () => screen.unmount()));

/**
 * A double 3 gives four steps of 3, so the checker on 24 can reach 21, 18, 15 and 12.
 */
const runner = () => createStateWithDice('24:1 6:2', '3:2', [3, 3]);

test('a long drag is sent step by step, and the checker stays where it was dropped until the view shows all steps', async () => {
  await sitDown(runner());
  await act(async () => moves.drag.onDrop(24, 15));
  // The whole path is suppressed at the drop, before any step has been answered.
  expect(suppressed).toEqual(['24>21', '21>18', '18>15']);
  for (const [i, to] of [21, 18, 15].entries()) {
    expect(sent).toHaveLength(i + 1);
    expect(sent[i].action).toMatchObject({ type: 'move', to, die: 3 });
    await accept();
    // The response alone doesn't start the next step.
    expect([sent.length, moves.busy, moves.preview?.points[14]]).toEqual([i + 1, true, 1]);
    await show();
  }
  expect([moves.busy, moves.preview]).toEqual([false, null]);
});

// The first step succeeds and the second is refused, so the third is never sent and two actions
// are recorded.
test('a refusal halfway ends the move and shows the real board', async () => {
  await sitDown(runner());
  await act(async () => moves.drag.onDrop(24, 15));
  await accept();
  await show();
  await refuse();
  expect([sent.length, moves.busy, moves.preview]).toEqual([2, false, null]);
});

test('sends nothing else while a move is being sent', async () => {
  await sitDown(runner());
  await act(async () => moves.tapPoint(24));
  expect([moves.active, moves.targets.map(({ to }) => to)]).toEqual([24, [21, 18, 15, 12]]);
  // All four calls share one `act`, so no render happens between them and `busy` is still false in
  // these handlers. Only the lock stops the later ones. The second tap and the roll end silently,
  // while the drop counts as a miss and gives the single message.
  await act(async () => {
    moves.tapPoint(21);
    moves.tapPoint(18);
    moves.drag.onDrop(6, 3);
    moves.roll();
  });
  expect(sent.map(({ action }) => action)).toEqual([{ type: 'move', from: 24, to: 21, die: 3 }]);
  expect(said).toEqual(['Taş oraya gidemez']);
});

test('a tap selects a checker, and a second one deselects it', async () => {
  await sitDown(runner());
  const chosen: unknown[] = [];
  // Each tap needs its own `act`, or the second would not see the selection made by the first.
  for (const _tap of [1, 2]) {
    await act(async () => moves.tapPoint(24));
    chosen.push(moves.active);
  }
  expect(chosen).toEqual([24, null]);
});

test('a checker released after a timeout has played the turn returns without a warning', async () => {
  await sitDown(runner());
  // The turn passes to the other seat with no dice left, so there are no legal steps and a miss
  // stays silent.
  match = { ...match, turn: 1, rolled: false, dice: [], remaining: [] };
  await show();
  await act(async () => {
    moves.drag.onDrop(24, 21);
    moves.drag.onMiss();
  });
  expect([said, sent.length, moves.preview]).toEqual([[], 0, null]);
});

test('a second tap on dice that have just been thrown moves no checker', async () => {
  await sitDown({ ...createStateWithDice('bar:1 6:2', '3:2', [5, 1]), rolled: false, dice: [], remaining: [] });
  match = createStateWithDice('bar:1 6:2', '3:2', [5, 1]);
  // `rolled` changes from false to true here, which restarts the period in which taps are ignored.
  // The hit checker is selected automatically, so the same tap on 20 sends a move once that period
  // is over.
  await show();
  await act(async () => moves.tapPoint(20));
  expect(sent).toEqual([]);
  await waitUntilTapsCount();
  await act(async () => moves.tapPoint(20));
  expect(sent.map(({ action }) => action)).toEqual([{ type: 'move', from: 'bar', to: 20, die: 5 }]);
});

const beforeThrow = { ...runner(), rolled: false, dice: [], remaining: [] };
const HIT_WAITING = 'Önce kırık taşını içeri sokmalısın';
const NOT_ALL_HOME = 'Toplamak için bütün taşların evde olmalı';

// The taps are functions because `moves` has no value yet when this table is built.
test.each<[string, TavlaState, (() => void)[], string]>([
  ['on a checker before the throw', beforeThrow, [() => moves.tapPoint(24)], 'Önce zarını at'],
  [
    'on a checker while a hit one is waiting',
    createStateWithDice('bar:1 6:2', '3:2', [5, 1]),
    [() => moves.tapPoint(6)],
    HIT_WAITING,
  ],
  [
    'on a blocked checker',
    createStateWithDice('24:1 6:2', '3:2', [2, 2]),
    [() => moves.tapPoint(24)],
    'Bu taş şu an oynayamaz',
  ],
  ['on the tray too early', runner(), [() => moves.tapPoint(24), () => moves.tapOff()], NOT_ALL_HOME],
])('a tap %s shows why it has no effect', async (_where, state, taps, reason) => {
  await sitDown(state);
  // Tapping the tray does nothing without a selected checker, so the last case needs the render
  // after its first tap.
  for (const tap of taps) await act(async () => tap());
  expect(said).toEqual([reason]);
});
