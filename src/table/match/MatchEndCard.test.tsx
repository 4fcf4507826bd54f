/*
 * Mounts the match-end card in a test renderer and drives it through the two global stores it
 * reads, the game session and the call state. The tests cover when the card may cover the table,
 * whose avatars the heading shows, and how a prize is counted and announced. Both stores outlive a
 * test, so each test starts from `initialGameSession()` and unmounts its card at the end.
 */
import { AccessibilityInfo } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
import type { SeatView } from '../../games/engine';
import { AnimatedBalance } from '../../ui/AnimatedBalance';
import { AppModal } from '../../ui/AppModal';
import { Avatar } from '../../ui/Avatar';
import { CALL_IDLE, type CallState, useCallStore } from '../../voice/callStore';
import { EndHeading } from './EndHeading';
import { MatchEndCard } from './MatchEndCard';

test('waits until a full-screen call has ended or is minimized', () => {
  useGameSession.setState({ ...initialGameSession(), end: { outcome: 'win' } });
  let card: ReactTestRenderer;
  act(() => {
    card = create(<MatchEndCard onLobby={() => {}} onClose={() => {}} />);
  });
  // Spreading `CALL_IDLE` first keeps fields of the previous call, such as `minimized`, from
  // carrying over. The last call passes `{}`, which also leaves the store idle for the tests that
  // follow.
  const isShownIn = (call: Partial<CallState>) => {
    act(() => useCallStore.setState({ ...CALL_IDLE, ...call }));
    return card.toJSON() !== null;
  };
  expect(isShownIn({ phase: 'incoming' })).toBe(false);
  expect(isShownIn({ phase: 'active' })).toBe(false);
  expect(isShownIn({ phase: 'active', minimized: true })).toBe(true);
  expect(isShownIn({})).toBe(true);
  act(() => card.unmount());
});

test('waits until the player has closed the open sheet and the one that follows it', async () => {
  jest.useFakeTimers();
  useGameSession.setState(initialGameSession());
  // The sheet's name serves only as its `key`, so "report" mounts as a new sheet.
  const table = (sheet: string | null) => (
    <>
      <MatchEndCard onLobby={() => {}} onClose={() => {}} />
      {sheet ? (
        <AppModal key={sheet} onBack={() => {}}>
          {null}
        </AppModal>
      ) : null}
    </>
  );
  let page!: ReactTestRenderer;
  act(() => {
    page = create(table('gifts'));
  });
  // Looks for the button's text, because an open sheet is part of the same page and `toJSON()`
  // couldn't tell the two apart.
  const show = async (sheet: string | null, wait: number) => {
    await act(async () => page.update(table(sheet)));
    await act(async () => jest.advanceTimersByTimeAsync(wait));
    return page.root.findAllByProps({ children: 'Tekrar oyna' }).length > 0;
  };
  act(() => useGameSession.setState({ end: { outcome: 'win' } }));
  expect(await show('gifts', 5000)).toBe(false);
  // 250 ms after the first sheet closes is too early for the card, so "report" can still open
  // ahead of it.
  expect(await show(null, 250)).toBe(false);
  expect(await show('report', 5000)).toBe(false);
  expect(await show(null, 1000)).toBe(true);
  // Once the card is open, a dialog doesn't hide it.
  expect(await show('question', 1000)).toBe(true);
  act(() => page.unmount());
  jest.useRealTimers();
});

/**
 * The index in this list is the seat number.
 */
const players = ['me', 'ayse', 'can'].map((id) => ({ id, name: id, avatarUrl: `${id}.png` }));
const rowOf = (seat: number, win = false) => ({
  name: players[seat].id,
  value: '',
  me: seat === 0,
  seats: [seat],
  win,
});

// The outcomes are listed by seat, not by row. In the draw no row has `win`, so seats 0 and 2
// qualify by their own outcome and seat 1, with "lose", is dropped.
test.each([
  [
    'shows the winners of a lost match',
    'lose',
    [rowOf(1, true), rowOf(0), rowOf(2)],
    ['lose', 'win', 'lose'],
    ['ayse'],
  ],
  ['shows the player before other winners', 'win', [rowOf(1, true), rowOf(0, true)], ['win', 'win'], ['me', 'ayse']],
  [
    'shows a draw without a player who left the match',
    'draw',
    [rowOf(0), rowOf(1), rowOf(2)],
    ['draw', 'lose', 'draw'],
    ['me', 'can'],
  ],
] as const)('%s', (_what, outcome, rows, outcomes, faces) => {
  const end = { outcome, summary: { players: outcomes.map((seatOutcome, seat) => ({ seat, outcome: seatOutcome })) } };
  useGameSession.setState({ ...initialGameSession(), view: { players } as unknown as SeatView, end });
  let card!: ReactTestRenderer;
  act(() => {
    card = create(<MatchEndCard rows={rows} onLobby={() => {}} onClose={() => {}} />);
  });
  // Searches only the heading, because the ranking rows render avatars too.
  const shown = card.root.findByType(EndHeading).findAllByType(Avatar);
  expect(shown.map(({ props }) => props.uri)).toEqual(faces.map((id) => `${id}.png`));
  act(() => card.unmount());
});

test('animates a prize, but announces the whole amount at once', () => {
  jest.useFakeTimers();
  useGameSession.setState({ ...initialGameSession(), end: { outcome: 'win' } });
  let card!: ReactTestRenderer;
  act(() => {
    card = create(<MatchEndCard onLobby={() => {}} onClose={() => {}} />);
  });
  const table = { payout: 1500, extra: 200 };
  act(() => useGameSession.setState({ result: { ok: true, progress: null, table, chips: null } }));
  const count = card.root.findByType(AnimatedBalance);
  // The count stays at 0 until the 350 ms timer in `Prize` fires, then gets 1500 + 200 = 1700.
  expect(count.props).toMatchObject({ 'aria-hidden': true, value: 0 });
  act(() => jest.advanceTimersByTime(1000));
  expect(count.props.value).toBe(1700);
  expect(AccessibilityInfo.announceForAccessibility).toHaveBeenLastCalledWith('+1.7K çip');
  act(() => card.unmount());
  jest.useRealTimers();
});
