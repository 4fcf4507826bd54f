import type { GameKey } from '../core/catalog';
import type { Rng } from './random';

/**
 * The interface of every game's rules. An engine is a set of pure functions over a plain match record. Whoever hosts
 * the match passes in the time and the random numbers, so the phone, the local service and the tests can use the same
 * rules.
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
  /** How well a bot plays this seat. */
  skill?: BotSkill;
}

/** The player details that everyone at the table may see. */
export interface PublicPlayerFields extends Omit<SetupSeat, 'skill'> {
  score: number;
  /** Added by the match's host. */
  connected?: boolean;
}

/**
 * Returns the details that everyone may see. It copies the fields one by one, so fields added to the player record
 * later stay hidden.
 */
export const pickPublicPlayerFields = (player: PublicPlayerFields): PublicPlayerFields => ({
  id: player.id,
  name: player.name,
  avatarUrl: player.avatarUrl,
  isBot: player.isBot,
  level: player.level,
  isVip: player.isVip,
  score: player.score,
});

export interface MatchSetup {
  /** In the order of the table's seats. In the match, the index is the seat number. */
  seats: SetupSeat[];
  options: Record<string, number>;
  /** The seat that moves first, in games that have one. If absent, the game chooses. */
  starter?: number;
  tableId: string;
  tableName: string;
  /** Chips that each seat staked. */
  stake: number;
}

/**
 * Something that happened in the match. The table can animate it or play a sound for it. Each game adds its own kinds
 * and their fields.
 */
export interface GameEvent {
  kind: string;
}

export type StepResult<State, Event extends GameEvent = GameEvent> =
  | {
      ok: true;
      state: State;
      events: Event[];
      /** The events describe the whole change, so clients don't need a new view. */
      light?: true;
    }
  | { ok: false; reason: string };

export interface SeatMatchOutcome {
  outcome: 'win' | 'lose' | 'draw';
  /** The fraction of the pot that this seat wins. If no seat wins a share, those with a draw get their stakes back. */
  share: number;
  /** Chips that this seat receives from other seats besides its share of the pot. Negative if it pays them. */
  extra: number;
}

/** One entry per seat. Available once the match is over. */
export type MatchOutcome = SeatMatchOutcome[];

/** Both times are in milliseconds, on the match's own clock. */
export interface HostClockTimes {
  deadline?: number | null;
  serverNow?: number;
}

/** The fields that the match records of all games share. */
export interface MatchState {
  /** Absent in the match records of 101 Okey. */
  gameType?: GameKey;
  /** Increases by one with every accepted step. */
  seq: number;
  phase: string;
  matchOver: boolean;
}

export interface TurnBasedMatchState extends MatchState {
  round: number;
  starter: number;
  /** The seat to act. */
  turn: number;
  turnSeq: number;
}

/** The part of a match that one seat may see. */
export interface SeatView extends MatchState, HostClockTimes {
  gameType: GameKey;
  /** Added by the match's host: whether each seat is connected. */
  connected?: boolean[];
  /**
   * Added by the match's host: for each seat, whether its time ran out and its turn was played automatically. False
   * again once the player is back.
   */
  afk?: boolean[];
  /**
   * Added by the match's host: the chips in the pot. This can be less than the sum of all stakes, because a stake may
   * be refunded from the pot.
   */
  pot?: number;
}

export interface TurnBasedSeatView extends SeatView {
  mySeat: number;
  round: number;
  starter: number;
  turn: number;
  turnSeq: number;
}

// The functions below are declared as methods, not as properties. TypeScript checks method parameters less strictly, so
// a host can keep the engines of all games in one list although each has its own record and action types.

interface EngineBase<State, Action, View> {
  gameType: GameKey;
  /** Returns one Turkish text per problem; empty if the record is consistent. */
  checkState(state: State): string[];
  /** Returns a spectator's view if `seat` isn't a valid seat. */
  viewFor(state: State, seat: number, clock?: HostClockTimes): View;
  matchOutcome(state: State): MatchOutcome | null;
  /** Whether an untrusted value has the shape of an action, not whether the move is allowed now. */
  isAction(value: unknown): value is Action;
}

/** A game in which one seat acts at a time. */
export interface TurnEngine<
  State extends TurnBasedMatchState = TurnBasedMatchState,
  Action = unknown,
  View extends SeatView = SeatView,
  Event extends GameEvent = GameEvent,
> extends EngineBase<State, Action, View> {
  kind: 'turn';
  newMatch(setup: MatchSetup, rng: Rng): State;
  /** Returns the next round's record, or the given record if there is no next round to deal. */
  nextRound(state: State, rng: Rng): State;
  applyAction(state: State, seat: number, action: Action): StepResult<State, Event>;
  botStep(state: State, seat: number, rng: Rng): Action | null;
  timeoutStep(state: State, seat: number): Action | null;
  turnMs(options: Record<string, number>): number;
  botDelayMs(state: State, seat: number): number;
  /** Returns the events that a game needs at the start of a round besides the common `round_start`. */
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
  /** Does what is due at the match's deadline, such as ending the current phase. Refuses if it is too early. */
  tick(state: State, now: number, rng: Rng): StepResult<State, Event>;
  leave(state: State, seat: number, now: number, rng: Rng): StepResult<State, Event>;
}

/** Accepts a step: returns a copy of the record with the changes and the next `seq`. */
export function accept<State extends { seq: number }, Event extends GameEvent>(
  state: State,
  changes: Partial<State>,
  events: Event[],
): { ok: true; state: State; events: Event[] } {
  return { ok: true, state: { ...state, ...changes, seq: state.seq + 1 }, events };
}

/** Refuses a step that isn't allowed now. `reason` is a text for the player. */
export const refuse = (reason: string): { ok: false; reason: string } => ({ ok: false, reason });

/** Returns a copy of the list with one element replaced, such as a seat's record or its last discard. */
export const replaceAt = <T>(list: readonly T[], at: number, element: T): T[] =>
  list.map((held, i) => (i === at ? element : held));

/** Splits the pot equally among the winning seats. If there are none, the match is a draw for every seat. */
export function winnersPayout(seatCount: number, winners: readonly number[]): MatchOutcome {
  return Array.from({ length: seatCount }, (_, seat): SeatMatchOutcome => {
    if (winners.length === 0) return { outcome: 'draw', share: 0, extra: 0 };
    if (winners.includes(seat)) return { outcome: 'win', share: 1 / winners.length, extra: 0 };
    return { outcome: 'lose', share: 0, extra: 0 };
  });
}

/** Returns the next seat in the direction of play. */
export const seatAfter = (seat: number, seatCount: number, dir: 1 | -1 = 1) => (seat + dir + seatCount) % seatCount;
