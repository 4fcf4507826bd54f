/*
 * Applies one player action to a tavla match and returns either a refusal with its reason or the
 * next state with its events. `applyTavlaAction` checks phase, seat and turn, then hands a throw
 * to `roll` and a checker move to `move`. Both lead to `continueTurn`, which keeps or passes the
 * turn, except that a move bearing off the mover's last checker goes to `endRound`. Each stage
 * builds a new state by spreading the one before and passes on the events gathered so far.
 */
import { accept, type GameEvent, refuse, type StepResult } from '../../engine';
import {
  allHome,
  applyPStep,
  BAR,
  CHECKERS,
  diceToPlay,
  legalPSteps,
  maxPlayable,
  OFF,
  POINTS,
  type SeatCheckerCounts,
  singleSteps,
  toPersp,
  withoutDie,
} from './board';
import { type OpeningDice, rollTwo } from './dice';
import {
  type CheckerSource,
  type CheckerTarget,
  checkersBySide,
  type TavlaMove,
  type TavlaRoundResult,
  type TavlaState,
} from './match';

export type TavlaAction = { type: 'roll' } | TavlaMoveAction;

/**
 * Points are in the numbering that both seats share, so `move` converts them to the mover's own
 * before it checks a rule.
 */
export interface TavlaMoveAction {
  type: 'move';
  from: CheckerSource;
  to: CheckerTarget;
  die?: number;
}

export type TavlaEvent =
  | { kind: 'roll'; seat: number; dice: number[] }
  | ({ kind: 'move' } & TavlaMove)
  | { kind: 'noMove'; seat: number; dice: number[] }
  | { kind: 'turn'; seat: number }
  | ({ kind: 'roundEnd'; scores: number[]; matchOver: boolean } & TavlaRoundResult)
  | ({ kind: 'opening'; round: number; starter: number } & OpeningDice);

type Step = StepResult<TavlaState, TavlaEvent & GameEvent>;

/**
 * Number.isInteger is false for anything but a number, so a text such as '4' or NaN fails before
 * the comparisons, and the casts only satisfy the compiler.
 */
const isIntegerUpTo = (value: unknown, max: number): value is number =>
  Number.isInteger(value) && (value as number) >= 1 && (value as number) <= max;

const isSource = (value: unknown): value is CheckerSource => value === 'bar' || isIntegerUpTo(value, POINTS);
const isTarget = (value: unknown): value is CheckerTarget => value === 'off' || isIntegerUpTo(value, POINTS);

/**
 * Checks the shape only. Turn, dice and board are left to `applyTavlaAction`. A `die` of null
 * fails, because only undefined counts as not chosen.
 */
export function isTavlaAction(value: unknown): value is TavlaAction {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return false;
  const { type, from, to, die } = value as { [field in keyof TavlaMoveAction]?: unknown };
  if (type === 'roll') return true;
  return type === 'move' && isSource(from) && isTarget(to) && (die === undefined || isIntegerUpTo(die, 6));
}

/** Throws the dice for a seat, or moves one of its checkers by one die. */
export function applyTavlaAction(state: TavlaState, seat: number, action: TavlaAction): Step {
  if (state.phase !== 'playing') return refuse('El bitti.');
  if (seat !== 0 && seat !== 1) return refuse('Geçersiz koltuk.');
  if (seat !== state.turn) return refuse('Sıra sende değil.');
  if (action?.type === 'roll') return roll(state, seat);
  if (action?.type === 'move') return move(state, seat, action);
  return refuse('Bilinmeyen hamle.');
}

function roll(state: TavlaState, seat: number): Step {
  if (state.rolled) return refuse('Zarı zaten attın.');
  const { dice, seed } = rollTwo(state.seed);
  // The new seed must be stored with the throw, or the next throw would repeat the same dice.
  // `dice` keeps the two numbers thrown, while `remaining` holds four for a double.
  const thrown = { seed, rolled: true, dice, remaining: diceToPlay(...dice), turnMoves: [] };
  return continueTurn(state, { ...state, ...thrown }, [{ kind: 'roll', seat, dice }]);
}

function move(state: TavlaState, seat: number, { from, to, die }: TavlaMoveAction): Step {
  if (!state.rolled) return refuse('Önce zarı at.');
  if (!isSource(from) || !isTarget(to)) return refuse('Geçersiz hamle.');
  // If the player chose no die, the smallest that fits is used.
  const chosenDie = die ?? null;
  if (chosenDie !== null && !state.remaining.includes(chosenDie)) return refuse('Bu zar sende yok.');

  const { me, op } = checkersBySide(state, seat);
  const source = from === 'bar' ? BAR : toPersp(seat, from);
  const target = to === 'off' ? OFF : toPersp(seat, to);
  // All remaining dice go in, even if the player chose one, because whether a step is legal
  // depends on what the other dice can still do. The choice only filters the result.
  const fitting = legalPSteps(me, op, state.remaining).filter(
    (step) => step.from === source && step.to === target && (chosenDie === null || step.die === chosenDie),
  );
  if (fitting.length === 0) {
    const dice = chosenDie === null ? state.remaining : [chosenDie];
    return refuse(refusalReason(me, op, source, target, dice, state.remaining));
  }

  const used = Math.min(...fitting.map((step) => step.die));
  const after = applyPStep(me, op, source, target);
  const played: TavlaMove = { seat, from, to, die: used, hit: after.hit };
  // The helpers work with mover and opponent, but `pos` is in seat order, so the two boards are
  // swapped back for seat 1.
  const next: TavlaState = {
    ...state,
    pos: seat === 0 ? [after.me, after.op] : [after.op, after.me],
    remaining: withoutDie(state.remaining, used),
    turnMoves: [...state.turnMoves, played],
  };
  const events: TavlaEvent[] = [{ kind: 'move', ...played }];
  return after.me[OFF] === CHECKERS ? endRound(state, next, events) : continueTurn(state, next, events);
}

/** Continues the seat's turn while a die can be played, and otherwise passes the turn. */
function continueTurn(state: TavlaState, next: TavlaState, events: TavlaEvent[]): Step {
  const { turn: seat, dice, remaining } = next;
  const { me, op } = checkersBySide(next, seat);
  if (singleSteps(me, op, remaining).length > 0) return accept(state, next, events);

  // There are two ways to get here: all dice are used, or some are left and none fits. Only the
  // second is reported as `noMove`, with the dice that were left.
  const blocked = remaining.length > 0;
  if (blocked) events.push({ kind: 'noMove', seat, dice: remaining });
  const turn = 1 - seat;
  events.push({ kind: 'turn', seat: turn });
  // Spread over `next` below, so these values win. `lastTurn` takes its dice and moves from
  // `next`, which still has them.
  const passed: Partial<TavlaState> = {
    turn,
    turnSeq: next.turnSeq + 1,
    rolled: false,
    dice: [],
    remaining: [],
    turnMoves: [],
    lastTurn: { seat, dice, moves: next.turnMoves, blocked },
    openingTurn: false,
  };
  return accept(state, { ...next, ...passed }, events);
}

/** Ends the round. The last throw and its moves remain in the record. */
function endRound(state: TavlaState, next: TavlaState, events: TavlaEvent[]): Step {
  const winner = next.turn;
  // A mars is a round in which the loser has borne off nothing. One checker off is enough to avoid
  // it.
  const mars = next.pos[1 - winner][OFF] === 0;
  const result: TavlaRoundResult = { winner, points: mars ? 2 : 1, mars };
  const players = next.players.map((player, seat) =>
    seat === winner ? { ...player, score: player.score + result.points } : player,
  );
  // A mars can jump past the target: with 4 points of 5, two more give 6.
  const matchOver = players[winner].score >= next.target;
  events.push({ kind: 'roundEnd', ...result, scores: players.map((player) => player.score), matchOver });
  const lastTurn = { seat: winner, dice: next.dice, moves: next.turnMoves, blocked: false };
  return accept(state, { ...next, phase: 'finished', matchOver, players, remaining: [], lastTurn, result }, events);
}

/**
 * Returns the most helpful reason for refusing a move. `dice` contains only the die that the player chose, or all
 * remaining dice if the player chose none.
 */
function refusalReason(
  me: SeatCheckerCounts,
  op: SeatCheckerCounts,
  from: number,
  to: number,
  dice: number[],
  remaining: number[],
): string {
  // The order matters: each check relies on the earlier ones having passed, and the two reasons at
  // the end are right only for a step that fits a die and the board.
  if (me[BAR] > 0 && from !== BAR) return 'Önce kırık taşını oyuna sokmalısın.';
  if (!me[from]) return from === BAR ? 'Kırık taşın yok.' : 'O hanede taşın yok.';
  if (to === OFF) {
    if (!allHome(me)) return 'Taş toplamak için 15 taşının da evinde olması gerek.';
    if (dice.every((die) => die < from)) return 'Bu taşı toplamaya zarın yetmiyor.';
    // Some die is larger than needed here, but none is exact. With 5 and 4, a checker on 3 must
    // wait while another stands on 6.
    if (!dice.includes(from)) return 'Önce daha üst hanedeki taşlarını oynamalısın.';
  } else {
    if (to >= from) return 'Taşların yalnız evine doğru gider.';
    if (!dice.includes(from - to)) return 'Bu hamle zarına uymuyor.';
    // Each side counts from its own end, so point 20 of the mover is point 5 of the opponent.
    if (op[25 - to] >= 2) return 'O hane kapalı: rakibin 2 ya da daha çok taşı var.';
  }
  const different = remaining.length === 2 && remaining[0] !== remaining[1];
  if (different && maxPlayable(me, op, remaining) === 1) {
    return 'Yalnız bir zar oynanabiliyor: büyük zarı oynamalısın.';
  }
  return 'Bu hamleden sonra kalan zarın oynanamıyor: iki zarını da kullanan bir hamle yap.';
}

/** Returns the event about the throw that decided who starts. It is sent with the first view of a round. */
export function tavlaRoundStartEvents({ phase, openingTurn, round, opening, starter }: TavlaState): TavlaEvent[] {
  return phase === 'playing' && openingTurn ? [{ kind: 'opening', round, ...opening, starter }] : [];
}
