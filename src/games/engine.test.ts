import { GAMES } from '../core/catalog';
import { accept, type MatchOutcome, seatAfter, winnersPayout } from './engine';
import { HOSTED_GAMES, potShares, roundStartEvents } from './hosts';
import { seededRng, shuffleWith } from './random';

test('a seed always gives the same numbers', () => {
  const rng = seededRng(1);
  expect([rng(), rng()]).toEqual([0.6270739405881613, 0.002735721180215478]);
  expect(seededRng(2 ** 32 + 1)()).toBe(0.6270739405881613);
  const list = [1, 2, 3, 4, 5];
  expect(shuffleWith(list, seededRng(9))).toEqual(shuffleWith(list, seededRng(9)));
  expect(list).toEqual([1, 2, 3, 4, 5]);
});

test('seats follow each other in both directions', () => {
  expect([seatAfter(3, 4), seatAfter(0, 4, -1), seatAfter(1, 3)]).toEqual([0, 3, 2]);
});

test('an accepted step leaves the old record alone', () => {
  const state = { seq: 4, turn: 1 };
  expect(accept(state, { turn: 2 }, [])).toEqual({ ok: true, state: { seq: 5, turn: 2 }, events: [] });
  expect(state).toEqual({ seq: 4, turn: 1 });
});

const shared = (...shares: number[]): MatchOutcome => shares.map((share) => ({ outcome: 'draw', share, extra: 0 }));

test.each([
  ['one winner takes it all', winnersPayout(4, [2]), 1000, [0, 0, 4000, 0]],
  ['a pair shares', winnersPayout(4, [1, 3]), 1000, [0, 2000, 0, 2000]],
  ['nobody won, so everyone has the stake back', winnersPayout(3, []), 1000, [1000, 1000, 1000]],
  ['what is left of three parts goes to the first', shared(0, 1 / 3, 1 / 3, 1 / 3), 1000, [0, 1334, 1333, 1333]],
  ['all are draws but one that left', [...winnersPayout(2, []), ...winnersPayout(1, [9])], 1000, [1000, 1000, 0]],
  ['everybody lost', winnersPayout(3, [9]), 1000, [0, 0, 0]],
  ['a table without a stake', winnersPayout(2, [0]), 0, [0, 0]],
])('the pot: %s', (_how, outcome, stake, chips) => {
  expect(potShares(outcome, stake)).toEqual(chips);
});

test.each(Object.values(HOSTED_GAMES).map((game) => [game.engine.gameType, game] as const))(
  'a match of %s can be hosted from the deal to the payout',
  (gameType, { engine, matchOptions }) => {
    if (engine.kind !== 'turn') return;
    const rng = seededRng(7);
    const seats = Array.from({ length: GAMES[gameType].seats }, (_, seat) => ({
      id: `bot${seat}`,
      name: `Bot ${seat}`,
      avatarUrl: null,
      isBot: true,
      level: 1,
      isVip: false,
      skill: 'hard' as const,
    }));
    const options = matchOptions({ options: {}, rounds: 2, mode: 'TEK' });
    let state = engine.newMatch({ seats, options, tableId: 't1', tableName: 'Masa', stake: 100 }, rng);
    expect(roundStartEvents(engine, state)[0]).toEqual({ kind: 'round_start', round: 1, starter: state.starter });

    while (!state.matchOver) {
      if (state.phase === 'finished') state = engine.nextRound(state, rng);
      const action = engine.botStep(state, state.turn, rng);
      expect(engine.isAction(action)).toBe(true);
      const step = engine.applyAction(state, state.turn, action);
      if (!step.ok) throw new Error(step.reason);
      state = step.state;
    }
    // A match of Renk Atak is one hand; the others deal again.
    expect(state.round > 1).toBe(gameType !== 'renk');
    expect(engine.viewFor(state, 0, { serverNow: 5 })).toMatchObject({ gameType, mySeat: 0, serverNow: 5 });
    const chips = potShares(engine.matchOutcome(state)!, 100);
    expect(chips.reduce((sum, part) => sum + part, 0)).toBe(100 * seats.length);
  },
);
