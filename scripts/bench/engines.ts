/*
 * Measures how long bots take to decide and carry out their turns. `playMatches` runs whole
 * matches on any turn-based engine, while `benchHeavyRacks` times single turns of 101 from hands
 * built to be hard. Both pass their work to `timed` and their durations to `printTimes`. All
 * random numbers come from fixed seeds, so each run of the benchmark meets the same deals.
 */
import { pathToFileURL } from 'node:url';
import { GAMES } from '../../src/core/catalog';
import type { MatchSetup, TurnEngine } from '../../src/games/engine';
import { HOSTED_GAME_DEFINITIONS } from '../../src/games/hosts';
import { botStep } from '../../src/games/okey101/rules/autoplay';
import { newMatch, type Okey101Match } from '../../src/games/okey101/rules/match';
import { applyAction } from '../../src/games/okey101/rules/steps';
import { type Rng, seededRng, shuffleWith } from '../../src/games/random';
import { isWild, resolveOkey, type Tile } from '../../src/games/tilekit/rules/tiles';

const SKILLS = ['easy', 'medium', 'hard'] as const;

/**
 * The skills rotate with the match number, so no seat keeps one skill: match 1 seats medium, hard,
 * easy, medium.
 */
const botTable = (seats: number, match: number): MatchSetup => ({
  seats: Array.from({ length: seats }, (_, seat) => ({
    id: `bot${seat}`,
    name: `Bot ${seat}`,
    avatarUrl: null,
    isBot: true,
    level: 1,
    isVip: false,
    skill: SKILLS[(match + seat) % SKILLS.length],
  })),
  options: {},
  tableId: `bench-${match}`,
  tableName: '',
  stake: 0,
});

/**
 * Needs at least one time. With 200 times, the median is at index 100 and the 99% figure at 198;
 * for `worst` the index 200 is capped at 199.
 */
function printTimes(name: string, times: number[], suffix = '') {
  const sorted = [...times].sort((a, b) => a - b);
  const percentile = (fraction: number) =>
    sorted[Math.min(sorted.length - 1, Math.floor(fraction * sorted.length))].toFixed(2);
  console.log(
    `${name.padEnd(34)} median ${percentile(0.5)} ms   99% ${percentile(0.99)} ms   worst ${percentile(1)} ms${suffix}`,
  );
}

/**
 * Runs a pure function and returns its result and duration. Other programs sometimes occupy the processor for many
 * milliseconds, so slow runs are repeated and the shortest time counts.
 */
function timed<T>(run: () => T): { result: T; ms: number } {
  let ms = Number.POSITIVE_INFINITY;
  for (let tries = 0; ; tries++) {
    const started = performance.now();
    const result = run();
    ms = Math.min(ms, performance.now() - started);
    // A run below 1 ms is accepted at once, a slower one is tried up to five times. The result is
    // that of the last run, which is why `run` must be pure.
    if (ms < 1 || tries === 4) return { result, ms };
  }
}

/** Plays whole matches between bots. The steps of a turn, such as drawing and discarding a tile, are timed together. */
function playMatches(engine: TurnEngine, seats: number, matches: number) {
  const turns: number[] = [];
  const started = performance.now();
  for (let match = 0; match < matches; match++) {
    const rng = seededRng(match);
    let state = engine.newMatch(botTable(seats, match), rng);
    let turnMs = 0;
    while (!state.matchOver) {
      // A finished round doesn't end the match, so the next one is dealt from the same `rng`.
      if (state.phase === 'finished') state = engine.nextRound(state, rng);
      const { result: step, ms } = timed(() => {
        // The generator is created anew inside the timed function. A shared one would advance with
        // each repetition, and the bot could then choose differently.
        const action = engine.botStep(state, state.turn, seededRng(state.seq));
        return engine.applyAction(state, state.turn, action);
      });
      if (!step.ok) throw new Error(`${engine.gameType}: ${step.reason}`);
      turnMs += ms;
      // Steps add up until the turn passes on or the round ends: 0.4 ms for drawing and 0.6 ms for
      // discarding count as one turn of 1 ms.
      if (step.state.turnSeq !== state.turnSeq || step.state.phase === 'finished') {
        turns.push(turnMs);
        turnMs = 0;
      }
      state = step.state;
    }
  }
  // This is elapsed time, so it includes dealing and the repetitions in `timed`.
  const perSecond = (matches / (performance.now() - started)) * 1000;
  printTimes(`${engine.gameType}: bot turn`, turns, `   ${perSecond.toFixed(0)} matches a second`);
}

/**
 * Returns a 101 match in which the player to move has both okeys. The values of the player's other tiles, except for
 * false okeys, lie in a range of `span` values.
 */
function heavyMatch(span: number, seed: number): Okey101Match {
  const rng = seededRng(seed);
  const match = newMatch({ ...botTable(4, seed), starter: 3 }, rng);
  const allTiles = [...match.players.flatMap((player) => player.hand), ...match.stock];
  const okey = resolveOkey(match.indicator);
  // Keeps the range within 1 to 13: a span of 3 starts at 11 at the latest, and a span of 13
  // always starts at 1.
  const lowestValue = 1 + Math.floor(rng() * (14 - span));
  const isNear = (tile: Tile) => tile.isFalseOkey || (tile.value >= lowestValue && tile.value < lowestValue + span);
  const okeys = allTiles.filter((tile) => isWild(tile, okey));
  const others = shuffleWith(
    allTiles.filter((tile) => !okeys.includes(tile)),
    rng,
  );
  // The order decides who gets what. Seat 0 takes the first 21 tiles: the okeys, then near tiles,
  // then others only if the near ones run out. Four hands use 84 tiles, the next one is the
  // discard and the rest the stock.
  const sorted = [...okeys, ...others.filter(isNear), ...others.filter((tile) => !isNear(tile))];
  const hands = [sorted.slice(0, 21), sorted.slice(21, 42), sorted.slice(42, 63), sorted.slice(63, 84)];
  return {
    ...match,
    turn: 0,
    drawn: false,
    players: match.players.map((player, seat) => ({ ...player, hand: hands[seat], skill: 'hard' })),
    discard: [sorted[84]],
    stock: sorted.slice(85),
  };
}

/**
 * Applies the bot's steps until the turn passes on or the round ends. `match` stays the starting
 * point, so `timed` can repeat the turn.
 */
function playTurn(match: Okey101Match) {
  let state = match;
  while (state.turn === match.turn && state.phase === 'playing') {
    const step = applyAction(state, state.turn, botStep(state, state.turn)!);
    if (!step.ok) throw new Error(step.reason);
    state = step.state;
  }
}

function benchHeavyRacks(name: string, span: (rng: Rng) => number, racks: number) {
  const rng = seededRng(racks);
  const times = Array.from({ length: racks }, (_, seed) => {
    // Built outside `timed`, so that only the bot's turn is measured.
    const match = heavyMatch(span(rng), seed);
    return timed(() => playTurn(match)).ms;
  });
  printTimes(name, times);
}

/** Prints how long bots think, and how many matches per second each turn-based engine plays. */
export function benchmarkGameEngines() {
  benchHeavyRacks('101, both okeys: bot turn', () => 13, 10_000);
  // Spans of 3 to 8 values crowd the hand with tiles that combine in many ways, whereas 13 above
  // leaves the values unrestricted.
  benchHeavyRacks('101, both okeys, crowded: bot turn', (rng) => 3 + Math.floor(rng() * 6), 10_000);
  for (const game of Object.values(HOSTED_GAME_DEFINITIONS)) {
    // Games with another kind of engine are skipped, because `playMatches` relies on turns.
    if (game.engine.kind === 'turn') playMatches(game.engine, GAMES[game.engine.gameType].seats, 200);
  }
}

// Runs only when this is the script being started, not when `all.ts` imports it.
if (import.meta.url === pathToFileURL(process.argv[1]).href) benchmarkGameEngines();
