import { finisherSeat, handWinnerSeat, isMatchOver, type PlayedGame, resultOutcome } from './results';

const ended = (change: Partial<PlayedGame>, scores = [0, 0, 0, 0]): PlayedGame => ({
  phase: 'finished',
  winnerId: null,
  round: 1,
  maxRounds: 1,
  players: scores.map((score, seat) => ({ user: { id: `u${seat}` }, score, opened: seat === 2 })),
  ...change,
});

test.each([
  ['the player finished', ended({ winnerId: 'me' }), 0, 'win'],
  ['the player finished under the own id', ended({ winnerId: 'u0' }), 0, 'win'],
  ['another seat finished', ended({ winnerId: 'u3' }), 3, 'lose'],
  ['nobody known finished', ended({ winnerId: 'gone' }), -1, 'draw'],
  ['the stock ran out, one hand is cheapest', ended({ roundDeltas: [10, 4, 6, 20] }), 1, 'lose'],
  ['the stock ran out, two hands are cheapest', ended({ roundDeltas: [4, 10, 4, 20] }), -1, 'draw'],
  ['the stock ran out, two others are cheapest', ended({ roundDeltas: [10, 4, 4, 20] }), -1, 'draw'],
  ['changes are missing, so scores decide', ended({ roundDeltas: [1, 2, 3] }, [9, 8, 7, 9]), 2, 'lose'],
  ['a hand inside a match was won', ended({ winnerId: 'me', maxRounds: 5 }, [90, 0, 0, 0]), 0, 'win'],
  ['the match ends in a tie', ended({ winnerId: 'me', round: 3, maxRounds: 3 }, [12, 12, 30, 40]), 0, 'draw'],
  ['others tie for the match', ended({ winnerId: 'me', round: 3, maxRounds: 3 }, [30, 12, 12, 40]), 0, 'lose'],
  [
    'the last hand is won and the match lost',
    ended({ winnerId: 'me', round: 3, maxRounds: 3 }, [14, 12, 30, 40]),
    0,
    'lose',
  ],
] as const)('%s', (_what, game, seat, outcome) => {
  expect(handWinnerSeat(game)).toBe(seat);
  expect(resultOutcome(game)).toBe(outcome);
});

test('nobody wins a hand in which nobody opened, or that still runs', () => {
  const closed = ended({ roundDeltas: [202, 202, 202, 202] });
  expect(handWinnerSeat({ ...closed, players: closed.players.map((player) => ({ ...player, opened: false })) })).toBe(
    -1,
  );
  expect(handWinnerSeat(ended({ phase: 'playing', roundDeltas: [1, 2, 3, 4] }))).toBe(-1);
  expect(finisherSeat(closed)).toBe(-1);
});

test.each([
  [{ round: 3, maxRounds: 3 }, true],
  [{ round: 3, maxRounds: 3, matchOver: false }, false],
  [{ round: 2, maxRounds: 3 }, false],
  [{ round: undefined, maxRounds: undefined }, true],
  [{ phase: 'playing', matchOver: true }, false],
])('whether %j is over: %s', (change, over) => {
  expect(isMatchOver(ended(change))).toBe(over);
});
