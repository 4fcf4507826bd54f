/*
 * Checks the helpers that the games share, then hosts a match of each game from the deal to the
 * payout. `deal` builds a match with a fixed seed and time 0, so the chosen options are the only
 * thing that can make two deals of a game differ. Turn-based games are played by their bots and
 * phase games run from deadline to deadline. Both loops unwrap their steps with `stateAfter`, so a
 * refused step fails the test. Stakes of 100 appear both in `deal` and in the payout checks, and
 * the two must stay equal.
 */
import { GAME_KEYS, GAMES, type GameKey, normalizeOptions, seatCount, type TableOptions } from '../core/catalog';
import {
  accept,
  type MatchOutcome,
  type MatchState,
  type PhaseEngine,
  type StepResult,
  seatAfter,
  type TurnBasedMatchState,
  type TurnEngine,
  winnersPayout,
} from './engine';
import { HOSTED_GAME_DEFINITIONS, roundStartEvents, splitPot } from './hosts';
import { type Rng, seededRng, shuffleWith } from './random';

// The exact numbers are pinned, so a change to the generator's algorithm fails here even if it
// stays repeatable.
test('returns the same numbers for the same seed', () => {
  const rng = seededRng(1);
  expect([rng(), rng()]).toEqual([0.6270739405881613, 0.002735721180215478]);
  // Only the low 32 bits of the seed count: 2 ** 32 + 1 leaves 1, which gives the first number of
  // seed 1 again.
  expect(seededRng(2 ** 32 + 1)()).toBe(0.6270739405881613);
  const list = [1, 2, 3, 4, 5];
  // Each shuffle needs its own generator, because a generator moves on with every number drawn
  // from it.
  expect(shuffleWith(list, seededRng(9))).toEqual(shuffleWith(list, seededRng(9)));
  expect(list).toEqual([1, 2, 3, 4, 5]);
});

test('finds the next seat in both directions', () => {
  // Traced: (3 + 1 + 4) % 4 = 0, (0 - 1 + 4) % 4 = 3 and (1 + 1 + 3) % 3 = 2. Without the added
  // seat count, the second would be -1.
  expect([seatAfter(3, 4), seatAfter(0, 4, -1), seatAfter(1, 3)]).toEqual([0, 3, 2]);
});

test('accepts a step without modifying the old record', () => {
  const state = { seq: 4, turn: 1 };
  expect(accept(state, { turn: 2 }, [])).toEqual({ ok: true, state: { seq: 5, turn: 2 }, events: [] });
  expect(state).toEqual({ seq: 4, turn: 1 });
});

/**
 * Builds outcomes with any shares, which `winnersPayout` can't do because it splits the pot
 * equally among the winners.
 */
const shared = (...shares: number[]): MatchOutcome => shares.map((share) => ({ outcome: 'draw', share, extra: 0 }));

// Each row holds a title, the outcome, the stake per seat and the expected chips per seat. The pot
// is the stake times the seats: a third of 4000 is 1333 chips, and the one left over goes to seat
// 1. In the row with the player who left, `winnersPayout(1, [9])` names a winner that doesn't
// exist, so its single seat loses and is appended as seat 2.
test.each([
  ['a single winner takes it all', winnersPayout(4, [2]), 1000, [0, 0, 4000, 0]],
  ['winning partners share it', winnersPayout(4, [1, 3]), 1000, [0, 2000, 0, 2000]],
  ['everyone gets the stake back if nobody won', winnersPayout(3, []), 1000, [1000, 1000, 1000]],
  [
    'the chips left over from a three-way split go to the first winner',
    shared(0, 1 / 3, 1 / 3, 1 / 3),
    1000,
    [0, 1334, 1333, 1333],
  ],
  [
    'in a draw, everyone but the player who left gets the stake back',
    [...winnersPayout(2, []), ...winnersPayout(1, [9])],
    1000,
    [1000, 1000, 0],
  ],
  ['nobody gets anything if everyone lost', winnersPayout(3, [9]), 1000, [0, 0, 0]],
  ['it is empty at a table without a stake', winnersPayout(2, [0]), 0, [0, 0]],
])('splits the pot: %s', (_how, outcome, stake, chips) => {
  expect(splitPot(outcome, stake)).toEqual(chips);
});

const seatsOf = (count: number) =>
  Array.from({ length: count }, (_, seat) => ({
    id: `bot${seat}`,
    name: `Bot ${seat}`,
    avatarUrl: null,
    isBot: true,
    level: 1,
    isVip: false,
    skill: 'hard' as const,
  }));

/**
 * Returns `turnMs` next to the match, so that an option which only changes the turn time still
 * makes two deals differ. It is false for phase games.
 */
const deal = (key: GameKey, chosen: TableOptions) => {
  const { engine, matchOptions } = HOSTED_GAME_DEFINITIONS[key];
  const options = matchOptions({ options: chosen, rounds: 2, mode: 'TEK' });
  const setup = { seats: seatsOf(seatCount(key, chosen)), options, tableId: 't1', tableName: 'Masa', stake: 100 };
  return { match: engine.newMatch(setup, seededRng(7), 0), turnMs: engine.kind === 'turn' && engine.turnMs(options) };
};

function playTurns(engine: TurnEngine, state: TurnBasedMatchState, rng: Rng) {
  expect(roundStartEvents(engine, state)[0]).toEqual({ kind: 'round_start', round: 1, starter: state.starter });
  let match = state;
  while (!match.matchOver) {
    // A finished round doesn't end the match, so the next one is dealt before a bot is asked.
    // `match.turn` is read afterwards and belongs to the new round.
    if (match.phase === 'finished') match = engine.nextRound(match, rng);
    const action = engine.botStep(match, match.turn, rng);
    expect(engine.isAction(action)).toBe(true);
    match = stateAfter(engine.applyAction(match, match.turn, action));
  }
  // Renk Atak is a single hand. The other turn-based games play several rounds here.
  expect(match.round > 1).toBe(engine.gameType !== 'renk');
  return match;
}

type Timed = MatchState & { deadline: number | null };

/** Plays a match in which nobody acts, so every phase runs until its deadline. */
function playWithoutActions(engine: PhaseEngine, state: MatchState, rng: Rng) {
  let match = state;
  // Passes the deadline itself as the current time, so the match jumps from phase to phase without
  // waiting. An earlier time would be refused, and `stateAfter` would throw.
  while (!match.matchOver) match = stateAfter(engine.tick(match, (match as Timed).deadline!, rng));
  return match;
}

function stateAfter<State>(step: StepResult<State>): State {
  if (!step.ok) throw new Error(step.reason);
  return step.state;
}

test.each(GAME_KEYS)('hosts a match of %s from the deal to the payout', (key) => {
  const { engine } = HOSTED_GAME_DEFINITIONS[key];
  const rng = seededRng(7);
  const { match: first } = deal(key, normalizeOptions(key, {}));
  const last =
    engine.kind === 'turn'
      ? playTurns(engine, first as TurnBasedMatchState, rng)
      : playWithoutActions(engine, first, rng);
  const match = last as TurnBasedMatchState;
  expect(engine.viewFor(match, 0, { serverNow: 5 })).toMatchObject({ gameType: key, serverNow: 5, matchOver: true });
  // With 4 seats the parts must add up to 400, so no chip is lost or created.
  const chips = splitPot(engine.matchOutcome(match)!, 100);
  expect(chips.reduce((sum, part) => sum + part, 0)).toBe(100 * chips.length);
});

// First place is the lowest score in 101 Okey (80) and the highest in Okey (7). The seats behind
// the tie get their stakes back too.
test.each([
  ['okey101', [80, 80, 120, 300]],
  ['okey', [7, 7, 3, -1]],
] as const)('%s refunds every stake after a tie for first place', (key, scores) => {
  const first = deal(key, {}).match as TurnBasedMatchState & { players: object[] };
  const players = first.players.map((player, seat) => ({ ...player, score: scores[seat] }));
  // The outcome is only available once the match is over, so the freshly dealt record is marked as
  // ended.
  const endedMatch = { ...first, phase: 'finished', matchOver: true, players };
  expect(splitPot(HOSTED_GAME_DEFINITIONS[key].engine.matchOutcome(endedMatch)!, 100)).toEqual([100, 100, 100, 100]);
});

const choices = GAME_KEYS.flatMap((key) =>
  GAMES[key].options.flatMap((option) => option.choices.map(({ value, label }) => ({ key, option, value, label }))),
);

// Compares the value with each other choice of the same option. An option that changes neither the
// match record nor the turn time gives two equal deals and fails.
test.each(choices)('$key applies the table option "$option.label": $label', ({ key, option, value }) => {
  for (const other of option.choices) {
    if (other.value === value) continue;
    const [chosen, another] = [value, other.value].map((choice) =>
      deal(key, normalizeOptions(key, { [option.key]: choice })),
    );
    expect(chosen).not.toEqual(another);
  }
});
