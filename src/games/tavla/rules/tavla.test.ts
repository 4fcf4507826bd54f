/*
 * Tests the tavla rules, views and bots. The move generator is compared with a plain search on
 * random positions, tables of cases pin down single rules and refusals, and the last test plays
 * whole matches between bots. Positions are written as text such as '24:2 13:5', a place and its
 * number of checkers, with each side in its own numbering. Random draws come from seeded
 * generators, so a failure can be repeated.
 */
import type { BotSkill, MatchSetup } from '../../engine';
import { seededRng } from '../../random';
import { createStateWithDice, parseCheckers } from '../testTable';
import {
  BAR,
  CHECKERS,
  diceToPlay,
  finalsOf,
  legalPSteps,
  OFF,
  posKey,
  type RelativeTavlaStep,
  type SeatCheckerCounts,
  startPos,
} from './board';
import { evaluatePosition, tavlaBotDelayMs, tavlaBotStep, tavlaTimeoutStep } from './bots';
import { newSeed, rollOpening, rollTwo } from './dice';
import { ENGINE } from './engine';
import { newTavlaMatch, type TavlaState, targetOf, turnSecOf } from './match';
import { applyTavlaAction, isTavlaAction, type TavlaAction, tavlaRoundStartEvents } from './steps';
import { checkersAt, homeCount, legalFromView, previewStep, tavlaViewFor } from './view';

/**
 * A target of 3 needs at least two rounds, since a round gives two points at most.
 */
function setup(skills: [BotSkill, BotSkill] = ['medium', 'medium'], starter?: number, target = 3): MatchSetup {
  const seats = skills.map((skill, seat) => ({
    id: `p${seat}`,
    name: `Oyuncu ${seat}`,
    avatarUrl: null,
    isBot: true,
    level: 1,
    isVip: false,
    skill,
  }));
  return { seats, options: { target }, starter, tableId: 't', tableName: 'Masa', stake: 100 };
}

/**
 * Without a die the action still has the key `die`, with the value undefined, which
 * `isTavlaAction` accepts.
 */
const move = (from: number | 'bar', to: number | 'off', die?: number): TavlaAction => ({ type: 'move', from, to, die });
/**
 * Writes a step as '24/18(6)'. The bar appears as 25 and a checker borne off goes to 0.
 */
const stepsText = (steps: RelativeTavlaStep[]) => steps.map(({ from, to, die }) => `${from}/${to}(${die})`).join(' ');

// A second, simpler move generator, to compare the real one with. It plays the dice in every order on copies of the
// board, and picks the lines that use the most dice.

interface Line {
  steps: RelativeTavlaStep[];
  me: SeatCheckerCounts;
  op: SeatCheckerCounts;
}

/**
 * Plays each distinct die from each place that allows it, then calls itself with the new board and
 * the dice left. A line therefore ends only when its dice are used up or none of them can be
 * played, and its boards are those after its last step.
 */
function everyLine(me: SeatCheckerCounts, op: SeatCheckerCounts, dice: number[]): Line[] {
  const lines = [...new Set(dice)].flatMap((die) =>
    placesOf(me)
      .filter((from) => canMove(me, op, from, die))
      .flatMap((from) => {
        // A die larger than needed would give a negative place, so it is raised to OFF: a 6 from
        // point 5 becomes 5/0.
        const step = { from, to: Math.max(OFF, from - die), die };
        const after = applyStep(me, op, step);
        // Only one copy of the die is removed, so [6, 6, 6] leaves [6, 6].
        const rest = [...dice];
        rest.splice(dice.indexOf(die), 1);
        return everyLine(after.me, after.op, rest).map((line) => ({ ...line, steps: [step, ...line.steps] }));
      }),
  );
  // The end of the recursion. One line without steps is returned, not an empty list, so that the
  // caller has something to put its own step in front of.
  return lines.length > 0 ? lines : [{ steps: [], me, op }];
}

/**
 * The bar counts as a place, so a checker there rules out bearing off. OFF is left out, or
 * checkers already borne off would move again.
 */
const placesOf = (me: SeatCheckerCounts) => me.flatMap((count, place) => (count > 0 && place !== OFF ? [place] : []));

function canMove(me: SeatCheckerCounts, op: SeatCheckerCounts, from: number, die: number): boolean {
  if (me[BAR] > 0 && from !== BAR) return false;
  // One opposing checker does not block a point, but two do. Entering from the bar with a 5 leads
  // to 25 - 5 = 20, which is point 5 of the opponent.
  if (from - die > 0) return op[25 - (from - die)] < 2;
  const behind = placesOf(me).filter((place) => place > from);
  // Bearing off needs all checkers on points 1 to 6, and then either the exact die or no checker
  // farther back.
  return placesOf(me).every((place) => place <= 6) && (from === die || behind.length === 0);
}

/**
 * Returns new arrays, because other branches of the search still start from the old ones.
 */
function applyStep(me: SeatCheckerCounts, op: SeatCheckerCounts, { from, to }: RelativeTavlaStep) {
  const mine = me.map((count, place) => count - (place === from ? 1 : 0) + (place === to ? 1 : 0));
  // OFF must be excluded: 25 - 0 is the opponent's bar, and a single checker waiting there would
  // count as hit.
  const hit = to !== OFF && op[25 - to] === 1;
  const theirs = op.map((count, place) => count + (hit ? (place === BAR ? 1 : place === 25 - to ? -1 : 0) : 0));
  return { me: mine, op: theirs };
}

/**
 * Returns the legal first steps and final positions, by the letter of the rules: as many dice as possible, and the
 * larger one if only one of two can be played.
 */
function expectedMoves(me: SeatCheckerCounts, op: SeatCheckerCounts, dice: number[]) {
  // A side that has borne off everything counts as having played all its dice.
  const played = (line: Line) => (line.me[OFF] === CHECKERS ? dice.length : line.steps.length);
  const lines = everyLine(me, op, dice);
  const maxPlayed = Math.max(...lines.map(played));
  // If nothing can be played, the longest line has no steps and `best` stays empty. The final
  // position is then taken from `lines`, which is the unchanged board.
  let best = lines.filter((line) => played(line) === maxPlayed && line.steps.length > 0);
  // Applies only if neither order plays both dice. A last checker on point 2 with 5 and 3 is not
  // such a case: either line counts as two dice played, so both first steps stay legal.
  if (maxPlayed === 1 && dice.length === 2 && dice[0] !== dice[1]) {
    const larger = Math.max(...best.map((line) => line.steps[0].die));
    best = best.filter((line) => line.steps[0].die === larger);
  }
  const unique = (texts: string[]) => [...new Set(texts)].sort();
  return {
    first: unique(best.map((line) => stepsText(line.steps.slice(0, 1)))),
    ends: unique((best.length > 0 ? best : lines).map((line) => posKey(line.me, line.op))),
  };
}

/** Returns a random position. It can have checkers on the bar, all checkers at home, or some already borne off. */
function randomPosition(random: () => number): [SeatCheckerCounts, SeatCheckerCounts] {
  // The farthest point that `me` can occupy. With 6, its checkers on points are all at home, so
  // bearing off is tested often enough.
  const reach = [6, 8, 13, 24][Math.floor(random() * 4)];
  const me: SeatCheckerCounts = new Array<number>(26).fill(0);
  const op: SeatCheckerCounts = new Array<number>(26).fill(0);
  const addCheckers = (mine: SeatCheckerCounts, theirs: SeatCheckerCounts, farthest: number) => {
    for (let checker = 0; checker < CHECKERS; checker++) {
      const at = random() < 0.04 ? BAR : random() < 0.15 ? OFF : 1 + Math.floor(random() * farthest);
      // No point may hold checkers of both sides. A checker that would land on an occupied one is
      // borne off instead, which keeps the total at CHECKERS.
      mine[at === OFF || at === BAR || theirs[25 - at] === 0 ? at : OFF]++;
    }
  };
  addCheckers(me, op, reach);
  addCheckers(op, me, [6, 12, 24][Math.floor(random() * 3)]);
  return [me, op];
}

test('legal moves match a plain search through every order of the dice', () => {
  const random = seededRng(15);
  for (let round = 0; round < 3000; round++) {
    const [me, op] = randomPosition(random);
    const dice = diceToPlay(1 + Math.floor(random() * 6), 1 + Math.floor(random() * 6));
    // A double is tested in the middle of a turn, with one to three dice left.
    const left = dice.slice(0, dice.length === 4 ? 1 + Math.floor(random() * 3) : 2);
    const expected = expectedMoves(me, op, left);
    // Taken before the real generator runs, to show at the end that it left both boards as they
    // were.
    const before = posKey(me, op);
    const finals = finalsOf(me, op, left);
    const found = {
      first: legalPSteps(me, op, left).map((step) => stepsText([step])),
      ends: finals.map((final) => final.key),
    };
    const where = `${posKey(me, op)} with ${left}`;
    // `where` is in both objects only so that a failure names the position and dice. The expected
    // lists have no duplicates and the found ones are not filtered, so a step returned twice fails
    // too.
    expect({ where, first: found.first.sort(), ends: found.ends.sort() }).toEqual({ where, ...expected });
    expect(finals.every((final) => final.key === posKey(final.me, final.op))).toBe(true);
    expect(posKey(me, op)).toBe(before);
  }
});

// The columns are the rule, the mover's checkers, the opponent's checkers, the dice and the legal
// first steps. The steps are compared as one text without sorting, so their order counts as well:
// in these rows the larger die comes first.
test.each([
  ['a checker on the bar waits if its entry point is blocked', 'bar:1 10:2 6:5', '6:2 8:3', [6, 6], ''],
  ['hit checkers enter before any other checker moves', 'bar:2 6:5', '12:5', [5, 3], '25/20(5) 25/22(3)'],
  ['a larger die bears off only the farthest checker', '5:2 3:2', '', [6, 6], '5/0(6)'],
  ['smaller dice can move checkers within the home', '3:1 2:1', '12:2', [2, 1], '2/0(2) 3/1(2) 2/1(1) 3/2(1)'],
  ['if only one of two dice can be played, it is the larger one', '24:1', '8:2 12:2', [6, 1], '24/18(6)'],
  ['either die can bear off the last checker', '2:1', '1:1', [5, 3], '2/0(5) 2/0(3)'],
])('%s', (_rule, me, op, dice, steps) => {
  expect(stepsText(legalPSteps(parseCheckers(me), parseCheckers(op), diceToPlay(dice[0], dice[1])))).toBe(steps);
});

// Both sides start alike in their own numbering, so the same text appears twice.
test('encodes the starting position as text', () => {
  expect(posKey(startPos(), startPos())).toBe('AAAAAAFADAAAAFAAAAAAAAAACA'.repeat(2));
});

// Seat 0 has thrown 4 and 3 unless a row changes that. From 24, a 4 leads to 20, where the
// opponent has two checkers on its point 5. From 13 to 6 is 7, the sum of both dice, and a step
// uses just one.
test.each([
  ['a second roll in a turn', {}, 0, { type: 'roll' }, 'Zarı zaten attın.'],
  ['a roll after the round', { phase: 'finished' as const }, 0, { type: 'roll' }, 'El bitti.'],
  ['an unknown seat', {}, 2, { type: 'roll' }, 'Geçersiz koltuk.'],
  ['a roll out of turn', {}, 1, { type: 'roll' }, 'Sıra sende değil.'],
  ['a move before the throw', { rolled: false }, 0, move(8, 4), 'Önce zarı at.'],
  ['a point outside the board', {}, 0, move(25, 20), 'Geçersiz hamle.'],
  ['a die that was not thrown', {}, 0, move(8, 4, 6), 'Bu zar sende yok.'],
  ['a move from an empty point', {}, 0, move(9, 5), 'O hanede taşın yok.'],
  ['a move from an empty bar', {}, 0, move('bar', 21), 'Kırık taşın yok.'],
  ['bearing off too early', {}, 0, move(6, 'off'), 'Taş toplamak için 15 taşının da evinde olması gerek.'],
  ['a move backwards', {}, 0, move(6, 10), 'Taşların yalnız evine doğru gider.'],
  ['both dice in one step', {}, 0, move(13, 6), 'Bu hamle zarına uymuyor.'],
  ['a move to a blocked point', {}, 0, move(24, 20), 'O hane kapalı: rakibin 2 ya da daha çok taşı var.'],
])('refuses %s', (_situation, changes, seat, action, reason) => {
  const state = createStateWithDice('24:2 13:5 8:3 6:5', '24:1 5:2 13:4 8:3 6:5', [4, 3], changes);
  expect(applyTavlaAction(state, seat, action as TavlaAction)).toEqual({ ok: false, reason });
});

// These reasons need boards of their own. In the last row, 8/7 uses the 1, and then the 6 is
// blocked both from 24, at 18, and from 7, at 1. Starting with 8/2 leaves 24/23 for the 1, so both
// dice can be used.
test.each([
  ['a checker is on the bar', 'bar:1 6:5', '12:2', [4, 3], move(6, 2), 'Önce kırık taşını oyuna sokmalısın.'],
  ['the die is too small to bear off', '5:1 6:1', '1:1', [3, 2], move(6, 'off'), 'Bu taşı toplamaya zarın yetmiyor.'],
  [
    'a checker is farther back',
    '6:1 3:1',
    '1:1',
    [5, 4],
    move(3, 'off'),
    'Önce daha üst hanedeki taşlarını oynamalısın.',
  ],
  [
    'only one die can be played and the player chose the smaller one',
    '24:1',
    '8:2 12:2',
    [6, 1],
    move(24, 23),
    'Yalnız bir zar oynanabiliyor: büyük zarı oynamalısın.',
  ],
  [
    'the other die would be wasted',
    '24:1 8:1',
    '7:2 24:2',
    [6, 1],
    move(8, 7),
    'Bu hamleden sonra kalan zarın oynanamıyor: iki zarını da kullanan bir hamle yap.',
  ],
])('says why a move is refused when %s', (_why, me, op, dice, action, reason) => {
  const state = createStateWithDice(me, op, dice as [number, number]);
  expect(applyTavlaAction(state, 0, action)).toEqual({ ok: false, reason });
});

// The checker on point 1 can still use the other die, so the turn goes on. If it passed,
// `remaining` would be emptied and would not show which die was used.
test('a move uses the given die, or else the smallest that fits', () => {
  const state = createStateWithDice('3:1 1:1', '1:1', [5, 4]);
  const played = (die?: number) => {
    const step = applyTavlaAction(state, 0, move(3, 'off', die));
    return step.ok && step.state.remaining;
  };
  expect([played(), played(5), played(4)]).toEqual([[5], [4], [5]]);
});

test('a throw that cannot be played is reported, and the turn passes', () => {
  // All entry points are blocked, so no throw can be played.
  const closed = createStateWithDice('bar:1 6:5', '1:2 2:2 3:2 4:2 5:2 6:2', [1, 2], {
    rolled: false,
    dice: [],
    remaining: [],
  });
  const step = applyTavlaAction(closed, 0, { type: 'roll' });
  // The same seed gives the same throw, so the test can find out which dice to expect.
  const { dice } = rollTwo(closed.seed);
  expect(step.ok && step.events).toEqual([
    { kind: 'roll', seat: 0, dice },
    { kind: 'noMove', seat: 0, dice: diceToPlay(...dice) },
    { kind: 'turn', seat: 1 },
  ]);
  expect(step.ok && step.state.lastTurn).toEqual({ seat: 0, dice, moves: [], blocked: true });
});

// The first loser still has all 15 checkers on the board. The second has only 1 + 5 + 3 + 5 = 14
// there, so one is off and the winner gets a single point.
test.each([
  [
    'a mars scores two points and can exceed the target',
    '24:2 13:5 8:3 6:5',
    4,
    { points: 2, mars: true },
    [6, 0],
    true,
  ],
  ['a loser with one checker off avoids a mars', '24:1 13:5 8:3 6:5', 0, { points: 1, mars: false }, [1, 0], false],
])('%s', (_end, loser, score, result, scores, matchOver) => {
  const before = createStateWithDice('2:1', loser, [5, 3], { target: 5 });
  before.players[0].score = score;
  const step = applyTavlaAction(before, 0, move(2, 'off'));
  expect(step.ok && step.events).toEqual([
    { kind: 'move', seat: 0, from: 2, to: 'off', die: 3, hit: false },
    { kind: 'roundEnd', winner: 0, ...result, scores, matchOver },
  ]);
  expect(step.ok && ENGINE.checkState(step.state)).toEqual([]);
});

test('a forced starter gets the larger opening die, and all numbers are equally likely', () => {
  const tied = rollOpening([0, 0, 0, 0], 1);
  expect(tied.opening.dice[1]).toBeGreaterThan(tied.opening.dice[0]);
  // The same seed gives as many ties with and without a forced starter, so forcing one does not
  // change how often the dice are thrown again.
  expect(rollOpening([0, 0, 0, 0]).opening.ties).toBe(tied.opening.ties);
  const counts = new Array<number>(7).fill(0);
  let seed = newSeed(seededRng(4));
  for (let i = 0; i < 6000; i++) {
    const roll = rollTwo(seed);
    seed = roll.seed;
    for (const die of roll.dice) counts[die]++;
  }
  // 6000 throws of two dice make 12000 numbers, or about 2000 for each of the six. Entry 0 is
  // never counted, so it is left out.
  expect(counts.slice(1).every((count) => Math.abs(count - 2000) < 200)).toBe(true);
});

test('rejects malformed actions, and replaces invalid options with defaults', () => {
  // A number written as text is accepted, but values that are out of range, fractional or missing
  // give the default of 5.
  expect([{ target: '7' }, { target: 0 }, { target: 16 }, { target: 2.5 }, {}, null].map(targetOf)).toEqual([
    7, 5, 5, 5, 5, 5,
  ]);
  expect([{ turn: 60 }, { turn: 4 }, { turn: 301 }].map(turnSecOf)).toEqual([60, 30, 30]);
  // The last two shapes here and those added below must fail: a null die, the points 0 and 25, the
  // bar as a target, an array and null.
  const shapes = [move(8, 4), move('bar', 'off', 6), { type: 'roll' }, { ...move(8, 4), die: null }, move(0, 4)];
  expect([...shapes, move(25, 4), { type: 'move', from: 4, to: 'bar' }, [], null].map(isTavlaAction)).toEqual([
    true,
    true,
    true,
    false,
    false,
    false,
    false,
    false,
    false,
  ]);
});

test('a view shows the whole board, but not the state of the dice generator', () => {
  const state = newTavlaMatch(setup(undefined, 1), seededRng(3));
  const view = tavlaViewFor(state, 0);
  expect(view.points.flatMap((count, i) => (count ? [[i + 1, count]] : []))).toEqual([
    [1, -2],
    [6, 5],
    [8, 3],
    [12, -5],
    [13, 5],
    [17, -3],
    [19, -5],
    [24, 2],
  ]);
  // Nothing else may differ between the seats, since both get the board in seat 0's numbering.
  expect(tavlaViewFor(state, 1)).toEqual({ ...view, mySeat: 1 });
  // The starting position needs 6 × 5 + 8 × 3 + 13 × 5 + 24 × 2 = 167 pips.
  expect([view.players[1].pips, homeCount(view, 1), checkersAt(view, 24)]).toEqual([167, 5, { seat: 0, count: 2 }]);
  expect(JSON.stringify(view)).not.toContain(String(state.seed[0]));
  expect(legalFromView(view)).toEqual([]);
  expect(legalFromView(tavlaViewFor(state, 5))).toEqual([]);
});

test('previewing a step shows the hit and keeps the turn', () => {
  // Seat 1 has a lone checker on point 5 of seat 0.
  const view = tavlaViewFor(createStateWithDice('8:1 6:2', '20:1 1:2', [3, 2]), 0);
  const after = previewStep(view, { from: 8, to: 5, die: 3 });
  expect([after.points[4], after.bar, after.remaining, after.turn]).toEqual([1, [0, 1], [2], 0]);
  // The hit checker goes back from point 20 of its own side to the bar, which counts as 25, so it
  // has 5 more pips to go.
  expect(after.players[1].pips - view.players[1].pips).toBe(5);
  // From 8 to 5 needs a 3. For a step that isn't legal the very same object comes back, so toBe is
  // used here.
  expect(previewStep(view, { from: 8, to: 5, die: 2 })).toBe(view);
});

test('the state check reports what is wrong with a record', () => {
  const state = newTavlaMatch(setup(), seededRng(3));
  const broken = (changes: Partial<TavlaState>) => ENGINE.checkState({ ...state, ...changes });
  // `with` returns a changed copy, so the shared state stays intact for the later checks.
  expect(broken({ pos: [state.pos[0].with(24, 1), state.pos[1]] })).toEqual([
    'koltuk 0 taş toplamı 14, olması gereken 15',
  ]);
  expect(broken({ remaining: [] })).toEqual([
    'oynanan ve kalan zar sayısı tutmuyor',
    'kullanılan zarlar atılan zarlarla uyuşmuyor',
    'zarlar bitti ama sıra geçmedi',
  ]);
  // Both sides have 15 checkers, so only the shared point is wrong: point 12 of seat 1 is 25 - 12
  // = 13 for seat 0.
  expect(broken({ pos: [parseCheckers('24:2 13:13'), parseCheckers('12:2 6:13')] })).toEqual([
    "mutlak hane 13'de iki oyuncunun taşı var",
  ]);
});

test('a bot prefers to win, and even more to win with a mars', () => {
  const race = evaluatePosition(parseCheckers('1:1'), parseCheckers('1:3'));
  const won = evaluatePosition(parseCheckers(''), parseCheckers('1:3'));
  const mars = evaluatePosition(parseCheckers(''), parseCheckers('6:15'));
  expect(race < won && won < mars).toBe(true);
  expect(tavlaBotStep(createStateWithDice('', '', [1, 2]), 1)).toBeNull();
  const state = createStateWithDice('6:1 5:1', '1:3', [6, 5]);
  expect(tavlaTimeoutStep(state, 0)).toEqual(tavlaBotStep(state, 0));
  // The delay depends on `seq` but is not random, so exact values can be expected.
  expect([0, 1].map((seq) => tavlaBotDelayMs({ ...state, seq }, 0))).toEqual([700, 1119]);
});

test('bots of all levels finish 300 matches, and the engine accepts exactly the moves that a view offers', () => {
  const skills: BotSkill[] = ['easy', 'medium', 'hard'];
  for (let match = 0; match < 300; match++) {
    const rng = seededRng(match);
    // The two remainders run through all nine pairs of levels in every nine matches.
    const players: [BotSkill, BotSkill] = [skills[match % 3], skills[Math.floor(match / 3) % 3]];
    // With a target of 1 the first round decides the match. Every tenth match goes to 3 and so
    // also covers the change between rounds.
    let state = newTavlaMatch(setup(players, undefined, match % 10 === 0 ? 3 : 1), rng);
    const fail = (what: string) => new Error(`match ${match}, step ${state.seq}: ${what}`);
    for (let steps = 0; !state.matchOver; steps++) {
      // Makes an endless match fail with its number and step instead of hanging the test run.
      if (steps > 10_000) throw fail('it does not end');
      if (state.phase === 'finished') {
        state = ENGINE.nextRound(state, rng);
        if (tavlaRoundStartEvents(state).length !== 1) throw fail('a round without its opening');
      }
      // One such check tries 25 × 25 × 6 = 3750 moves, so it is made only now and then.
      if (match % 20 === 0 && steps % 60 === 0 && !offersExactlyLegalMoves(state))
        throw fail('the view does not offer exactly the accepted moves');
      const action = tavlaBotStep(state, state.turn);
      const step = action && applyTavlaAction(state, state.turn, action);
      if (!step?.ok) throw fail(`a bot's move was refused: ${step?.reason}`);
      // To save time, most matches run the full check only at the end of a round.
      const problems = match % 10 === 0 || step.state.result ? ENGINE.checkState(step.state) : [];
      if (problems.length > 0) throw fail(problems.join(', '));
      state = step.state;
    }
    const shares = ENGINE.matchOutcome(state)?.map((seat) => seat.share);
    if (shares?.sort().join() !== '0,1') throw fail('nobody won');
  }
});

/**
 * Whether the engine accepts exactly the moves that the player's own view offers. Tries all combinations of places and
 * dice.
 */
function offersExactlyLegalMoves(state: TavlaState): boolean {
  // Steps are compared as JSON text, so the keys must come in the same order, from, to, die, here
  // and in the lookup below.
  const offered = new Set(legalFromView(tavlaViewFor(state, state.turn)).map((step) => JSON.stringify(step)));
  const places = Array.from({ length: 24 }, (_, i) => i + 1);
  return ['bar' as const, ...places].every((from) =>
    ['off' as const, ...places].every((to) =>
      [1, 2, 3, 4, 5, 6].every((die) => {
        const { ok } = applyTavlaAction(state, state.turn, move(from, to, die));
        return ok === offered.has(JSON.stringify({ from, to, die }));
      }),
    ),
  );
}
