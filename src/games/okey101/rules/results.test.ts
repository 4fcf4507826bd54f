/*
 * Checks who won a hand and what that means for the local player at seat 0. Each case states both
 * answers, because they can differ: in the last hand of a longer match the totals decide the
 * result, whoever finished that hand.
 */
import { finisherSeat, type GameStateForResults, handWinnerSeat, isMatchOver, resultOutcome } from './results';

/**
 * Only seat 2 has opened. That is enough for a hand without a finisher to have a winner, and the
 * winner may be another seat. With the default single round, the result of the hand decides.
 */
const ended = (change: Partial<GameStateForResults>, scores = [0, 0, 0, 0]): GameStateForResults => ({
  phase: 'finished',
  winnerId: null,
  round: 1,
  maxRounds: 1,
  players: scores.map((score, seat) => ({ user: { id: `u${seat}` }, score, opened: seat === 2 })),
  ...change,
});

test.each([
  ['the player finished the hand', ended({ winnerId: 'me' }), 0, 'win'],
  ['the player finished the hand, named by user id', ended({ winnerId: 'u0' }), 0, 'win'],
  ['another seat finished the hand', ended({ winnerId: 'u3' }), 3, 'lose'],
  ['the finisher is unknown', ended({ winnerId: 'gone' }), -1, 'draw'],
  ['the stock ran out and another hand is cheapest', ended({ roundDeltas: [10, 4, 6, 20] }), 1, 'lose'],
  ['the stock ran out and the player ties for the cheapest hand', ended({ roundDeltas: [4, 10, 4, 20] }), -1, 'draw'],
  ['the stock ran out and two others tie for the cheapest hand', ended({ roundDeltas: [10, 4, 4, 20] }), -1, 'draw'],
  ['score changes are missing, so total scores decide', ended({ roundDeltas: [1, 2, 3] }, [9, 8, 7, 9]), 2, 'lose'],
  [
    'the player won a hand, but not the last one of the match',
    ended({ winnerId: 'me', maxRounds: 5 }, [90, 0, 0, 0]),
    0,
    'win',
  ],
  [
    'the player ties for first place in the match',
    ended({ winnerId: 'me', round: 3, maxRounds: 3 }, [12, 12, 30, 40]),
    0,
    'draw',
  ],
  [
    'two others tie for first place in the match',
    ended({ winnerId: 'me', round: 3, maxRounds: 3 }, [30, 12, 12, 40]),
    0,
    'lose',
  ],
  [
    'the player won the last hand but lost the match',
    ended({ winnerId: 'me', round: 3, maxRounds: 3 }, [14, 12, 30, 40]),
    0,
    'lose',
  ],
] as const)('%s: the hand goes to seat %i, and the result is "%s"', (_what, game, seat, outcome) => {
  // Score changes that don't cover all four seats are ignored. With three of them, the totals 9,
  // 8, 7 and 9 are compared instead, and seat 2 wins.
  expect(handWinnerSeat(game)).toBe(seat);
  expect(resultOutcome(game)).toBe(outcome);
});

test('nobody wins a hand that nobody opened or that is still running', () => {
  const closed = ended({ roundDeltas: [202, 202, 202, 202] });
  expect(handWinnerSeat({ ...closed, players: closed.players.map((player) => ({ ...player, opened: false })) })).toBe(
    -1,
  );
  // Seat 0 would be the cheapest here, but without a finisher the changes count only once the
  // phase is "finished".
  expect(handWinnerSeat(ended({ phase: 'playing', roundDeltas: [1, 2, 3, 4] }))).toBe(-1);
  expect(finisherSeat(closed)).toBe(-1);
});

// An explicit `matchOver` outweighs the round numbers, but not the phase. Missing round numbers
// count as 1 of 1.
test.each([
  [{ round: 3, maxRounds: 3 }, true],
  [{ round: 3, maxRounds: 3, matchOver: false }, false],
  [{ round: 2, maxRounds: 3 }, false],
  [{ round: undefined, maxRounds: undefined }, true],
  [{ phase: 'playing', matchOver: true }, false],
])('whether a game with %j is over: %s', (change, isOver) => {
  expect(isMatchOver(ended(change))).toBe(isOver);
});
