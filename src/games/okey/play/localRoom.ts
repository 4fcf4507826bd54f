import type { OkeyFormat } from '../../../core/catalog';
import type { GameEvent, SeatMatchOutcome, SetupSeat } from '../../engine';
import { handRng, seededRng } from '../../random';
import { okeyBotStep, okeyTimeoutStep } from '../rules/bots';
import { LOCAL_OKEY_TIMING } from '../rules/engine';
import { newOkeyMatch, nextOkeyRound, type OkeyMatch, okeyMatchOutcome } from '../rules/match';
import { applyOkeyAction, type OkeyAction, okeyHasDrawn } from '../rules/steps';
import { type OkeySeatView, okeyViewFor } from '../rules/view';

type Outcome = SeatMatchOutcome['outcome'];

/** How a match on this phone ended. For a match on the service, `MatchEndRecord` says that. */
export type LocalOkeyEnd = {
  outcome: Outcome;
  summary: {
    tableId: string;
    stake: number;
    /** Number of the last hand played. */
    maxRounds: number;
    /** Always 0, because okeyGame.ts measures the duration. */
    durationSec: number;
    players: { seat: number; id: string; isBot: boolean; score: number; outcome: Outcome }[];
  };
};

export interface LocalOkeyRoomOptions {
  tableId: string;
  tableName: string;
  stake: number;
  startScore: number;
  format: OkeyFormat;
  /** In seat order. */
  seats: SetupSeat[];
  mySeat: number;
  /** Called at each step, before `onView`. Until the match is over, `start` can resume it from this state. */
  onStep?(match: OkeyMatch): void;
  onView(view: OkeySeatView, events: GameEvent[]): void;
  /** Called once, after the view that shows the end of the match. */
  onEnd(end: LocalOkeyEnd): void;
  /** The service's id for the match. */
  playId?: number;
  timing?: Partial<typeof LOCAL_OKEY_TIMING>;
}

/**
 * Hosts a match on this phone, with bots in all other seats. As in a match on the game service, the table gets only the
 * player's own view. The rules and the pace of the bots are the same, too.
 */
export class LocalOkeyRoom {
  private readonly timing: typeof LOCAL_OKEY_TIMING;
  private readonly randomRng = seededRng(Math.floor(Math.random() * 2 ** 31));
  private match: OkeyMatch | null = null;
  private timer: ReturnType<typeof setTimeout> | undefined;
  /**
   * End of the player's turn, or of the pause between two hands. Like all times here, it is based on
   * `performance.now()`, so that the player doesn't lose the turn if the phone's date changes.
   */
  private deadline: number | undefined;
  /** Identifies the player's latest turn, so that drawing a tile during that turn doesn't extend the deadline. */
  private timedTurn = '';
  /** Whether a turn of the player has timed out since their last move. If so, the view marks them as away. */
  private isLate = false;
  private stopped = false;
  /** Whether the next hand has to wait until the player can see the results. */
  private isUnseen = false;

  constructor(private readonly options: LocalOkeyRoomOptions) {
    this.timing = { ...LOCAL_OKEY_TIMING, ...options.timing };
  }

  /** Deals the first hand, or resumes `storedMatch` if there is one. */
  start(storedMatch?: OkeyMatch) {
    if (this.match) return;
    if (storedMatch) return this.publish(storedMatch, []);
    this.deal(newOkeyMatch(this.options, this.rngOf(1)));
  }

  /** Stops the timer. After this, the room accepts no more moves. */
  stop() {
    this.stopped = true;
    clearTimeout(this.timer);
  }

  act(action: OkeyAction): { ok: true } | { ok: false; reason: string } {
    if (!this.match || this.stopped) return { ok: false, reason: 'Masa kapalı' };
    const step = applyOkeyAction(this.match, this.options.mySeat, action);
    if (!step.ok) return step;
    this.isLate = false;
    this.publish(step.state, step.events);
    return { ok: true };
  }

  /** Deals the next hand if this one is over and wasn't the last. */
  readyNext() {
    if (!this.match || this.stopped) return;
    const next = nextOkeyRound(this.match, this.rngOf(this.match.round + 1));
    if (next !== this.match) this.deal(next);
  }

  /** Delays the next hand while the player can't see the results. Once they can, the full pause starts again. */
  keepResults(isUnseen: boolean) {
    if (isUnseen === this.isUnseen) return;
    this.isUnseen = isUnseen;
    if (this.match?.phase === 'finished' && !this.match.matchOver && !this.stopped) this.publish(this.match, []);
  }

  private rngOf = (round: number) => handRng(this.options.playId, round, this.randomRng);

  private deal(match: OkeyMatch) {
    const dealEvent = { kind: 'round_start', round: match.round, starter: match.starter };
    this.publish(match, [dealEvent]);
  }

  private publish(match: OkeyMatch, events: GameEvent[]) {
    this.match = match;
    this.options.onStep?.(match);
    this.schedule(match);
    const { deadline } = this;
    const clock = { ...(deadline !== undefined && { deadline }), serverNow: performance.now() };
    const afk = match.players.map((_, seat) => this.isLate && seat === this.options.mySeat);
    this.options.onView({ ...okeyViewFor(match, this.options.mySeat, clock), afk }, events);
    const outcomes = okeyMatchOutcome(match);
    if (outcomes && !this.stopped) this.options.onEnd(this.endOf(match, outcomes));
  }

  /** Schedules what happens next if the player does nothing. */
  private schedule(match: OkeyMatch) {
    const { turnMs, botDrawMs, botActMs, nextRoundMs } = this.timing;
    const now = performance.now();
    clearTimeout(this.timer);

    if (match.phase === 'finished') {
      const hasNextHand = !match.matchOver && !this.isUnseen;
      this.deadline = hasNextHand ? now + nextRoundMs : undefined;
      if (hasNextHand) this.timer = setTimeout(() => this.readyNext(), nextRoundMs);
      return;
    }
    const { turn } = match;
    if (turn !== this.options.mySeat || match.players[turn].isBot) {
      this.deadline = undefined;
      this.timer = setTimeout(() => this.move(turn, okeyBotStep), okeyHasDrawn(match, turn) ? botActMs : botDrawMs);
      return;
    }
    const timedTurn = `${match.round}:${match.turnSeq}`;
    if (this.timedTurn !== timedTurn || this.deadline === undefined) this.deadline = now + turnMs;
    this.timedTurn = timedTurn;
    this.timer = setTimeout(() => this.endTurn(turn), Math.max(0, this.deadline - now));
  }

  /** Finishes the player's turn when their time is up: draws if necessary, and discards without a pause. */
  private endTurn(seat: number) {
    const { timedTurn } = this;
    this.isLate = true;
    while (!this.stopped && this.timedTurn === timedTurn && this.move(seat, okeyTimeoutStep));
  }

  /**
   * Plays a seat's next action. If the rules refuse a bot's choice, plays the action for a timeout instead. Returns
   * whether an action was played.
   */
  private move(seat: number, choose: typeof okeyBotStep): boolean {
    const match = this.match!;
    for (const pick of [choose, okeyTimeoutStep]) {
      const action = pick(match, seat);
      const step = action && applyOkeyAction(match, seat, action);
      if (!step?.ok) continue;
      this.publish(step.state, step.events);
      return true;
    }
    return false;
  }

  private endOf({ tableId, stake, round, players }: OkeyMatch, outcomes: Outcome[]): LocalOkeyEnd {
    return {
      outcome: outcomes[this.options.mySeat],
      summary: {
        tableId,
        stake,
        maxRounds: round,
        durationSec: 0,
        players: players.map(({ id, isBot, score }, seat) => ({ seat, id, isBot, score, outcome: outcomes[seat] })),
      },
    };
  }
}
