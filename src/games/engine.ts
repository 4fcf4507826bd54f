import type { GameKey } from '../core/catalog';
import type { Rng } from './random';

/**
 * What every rules engine offers. An engine is a set of pure functions over a plain match record: the match's
 * host passes in the time and the chance, so the same engine serves the phone, the local service and a test.
 */
export type GameEngine = TurnEngine | PhaseEngine;

export type BotSkill = 'easy' | 'medium' | 'hard';

export interface SetupSeat {
  id: string;
  name: string;
  avatarUrl: string | null;
  isBot: boolean;
  level: number;
  isVip: boolean;
  /** Bots only. */
  skill?: BotSkill;
}

/** What a table shows of everybody who plays there. */
export interface ShownPlayer extends Omit<SetupSeat, 'skill'> {
  score: number;
  /** Added by the match's host. */
  connected?: boolean;
}

/** Named one by one: what a player's record gains later stays hidden. */
export const shownPlayer = (player: ShownPlayer): ShownPlayer => ({
  id: player.id,
  name: player.name,
  avatarUrl: player.avatarUrl,
  isBot: player.isBot,
  level: player.level,
  isVip: player.isVip,
  score: player.score,
});

export interface MatchSetup {
  /** In seat order: a player's seat is the index. */
  seats: SetupSeat[];
  options: Record<string, number>;
  /** The seat that moves first; without it the game chooses. */
  starter?: number;
  tableId: string;
  tableName: string;
  /** Chips that each seat staked. */
  stake: number;
}

/** Something the table shows or sounds. Each game lists its kinds and their fields. */
export interface GameEvent {
  kind: string;
}

export type StepResult<State, Event extends GameEvent = GameEvent> =
  | {
      ok: true;
      state: State;
      events: Event[];
      /** The events alone tell the change, so no new view is needed. */
      light?: true;
    }
  | { ok: false; reason: string };

export interface SeatOutcome {
  outcome: 'win' | 'lose' | 'draw';
  /** The part of the table prize (stake × seats) that this seat receives. */
  share: number;
  /** Chips beyond the prize; negative when the seat pays. */
  extra: number;
}

/** One record per seat, once the match is over. */
export type MatchOutcome = SeatOutcome[];

/** Both times in milliseconds on the clock of the match's host. */
export interface ViewClock {
  deadline?: number | null;
  serverNow?: number;
}

/** What every match record holds, whatever the game. */
export interface MatchState {
  /** A 101 record goes without: it is older than the other games. */
  gameType?: GameKey;
  /** One higher after every accepted step. */
  seq: number;
  phase: string;
  matchOver: boolean;
}

export interface TurnState extends MatchState {
  round: number;
  starter: number;
  /** The seat to act. */
  turn: number;
  turnSeq: number;
}

/** What one seat may see of a match. */
export interface SeatView extends MatchState, ViewClock {
  gameType: GameKey;
  /** Added by the match's host, one flag a seat: the connection stands. */
  connected?: boolean[];
  /** Added by the match's host, one flag a seat: the seat was away and its turn was played for it. */
  afk?: boolean[];
  /** Added by the match's host: what is played for. Less than all stakes once one of them was given back. */
  pot?: number;
}

export interface TurnSeatView extends SeatView {
  mySeat: number;
  round: number;
  starter: number;
  turn: number;
  turnSeq: number;
}

// The members below are methods, not properties: that lets a host keep the engines of all games in one list, each with
// records and actions of its own.

interface EngineBase<State, Action, View> {
  gameType: GameKey;
  /** Turkish texts, one a problem; empty when the record is consistent. */
  checkState(state: State): string[];
  /** A number that is no seat gives an onlooker's view. */
  viewFor(state: State, seat: number, clock?: ViewClock): View;
  matchOutcome(state: State): MatchOutcome | null;
  /** Whether an untrusted value has the shape of an action; not whether the move is allowed now. */
  isAction(value: unknown): value is Action;
}

/** A game in which one seat acts at a time. */
export interface TurnEngine<
  State extends TurnState = TurnState,
  Action = unknown,
  View extends SeatView = SeatView,
  Event extends GameEvent = GameEvent,
> extends EngineBase<State, Action, View> {
  kind: 'turn';
  newMatch(setup: MatchSetup, rng: Rng): State;
  /** The next round's record, or the given one when there is no next round to deal. */
  nextRound(state: State, rng: Rng): State;
  applyAction(state: State, seat: number, action: Action): StepResult<State, Event>;
  botStep(state: State, seat: number, rng: Rng): Action | null;
  timeoutStep(state: State, seat: number): Action | null;
  turnMs(options: Record<string, number>): number;
  botDelayMs(state: State, seat: number): number;
  /** Games that open a round with more than a deal announce it here. */
  roundStartEvents?(state: State): GameEvent[];
}

/** A game that moves through timed phases in which several seats may act. */
export interface PhaseEngine<
  State extends MatchState = MatchState,
  Action = unknown,
  View extends SeatView = SeatView,
  Event extends GameEvent = GameEvent,
> extends EngineBase<State, Action, View> {
  kind: 'phase';
  newMatch(setup: MatchSetup, rng: Rng, now: number): State;
  applyAction(state: State, seat: number, action: Action, now: number): StepResult<State, Event>;
  /** Ends the phase whose deadline has passed. */
  tick(state: State, now: number, rng: Rng): StepResult<State, Event>;
  leave(state: State, seat: number, now: number, rng: Rng): StepResult<State, Event>;
}

/** The next record of an accepted step: a copy with the changes, one step further. */
export function accept<State extends { seq: number }, Event extends GameEvent>(
  state: State,
  changes: Partial<State>,
  events: Event[],
): { ok: true; state: State; events: Event[] } {
  return { ok: true, state: { ...state, ...changes, seq: state.seq + 1 }, events };
}

/** A move that is not allowed is an ordinary answer: `reason` is the text that the table shows. */
export const refuse = (reason: string): { ok: false; reason: string } => ({ ok: false, reason });

/** A copy of the list with another element at one place: a seat's record, say, or what it threw last. */
export const replaceAt = <T>(list: readonly T[], at: number, element: T): T[] =>
  list.map((held, i) => (i === at ? element : held));

/** Shares the table prize equally among the winning seats; without a winner every seat draws. */
export function winnersPayout(seatCount: number, winners: readonly number[]): MatchOutcome {
  return Array.from({ length: seatCount }, (_, seat): SeatOutcome => {
    if (winners.length === 0) return { outcome: 'draw', share: 0, extra: 0 };
    if (winners.includes(seat)) return { outcome: 'win', share: 1 / winners.length, extra: 0 };
    return { outcome: 'lose', share: 0, extra: 0 };
  });
}

/** The seat that comes after `seat` in the direction of play. */
export const seatAfter = (seat: number, seatCount: number, dir: 1 | -1 = 1) => (seat + dir + seatCount) % seatCount;
