import {
  type GameEvent,
  type MatchOutcome,
  type MatchState,
  type SetupSeat,
  type StepResult,
  winnersPayout,
} from '../src/games/engine';
import { HOSTED_GAME_DEFINITIONS, type HostedGameDefinition, roundStartEvents } from '../src/games/hosts';
import { MatchAttendance, type PhoneConnection } from './attendance';
import { saveMissedMatchEnd, sendMatchEndToPlayer } from './missedMatchEnds';
import { noteEnteredMatch } from './seatUse';
import { logSaveError, type Service } from './service';
import { isExcusedFromStake, settleHostedMatch } from './stakes';
import type { HostedMatch, HostedState, Seat, Table } from './state';
import { seatOf, type Tables } from './tables';

/**
 * Extra time for a move that was made at the last moment. The move takes time to arrive. The phone's clock is also
 * slightly late, because the message that set it took time, too.
 */
const LATE_MOVE_MS = 800;
/**
 * Maximum time for which a player can still make any move after the turn's time has run out. After that, only a move
 * that ends the turn counts.
 */
const OVERTIME_MS = 5000;
/**
 * Maximum time for which a turn waits for a disconnected player whose time has run out before. It applies only while
 * others are connected.
 */
const MAX_ABSENT_TURN_MS = 3000;
/** Delay before the next check of a phase that wasn't quite over when its timer fired. */
const RETRY_MS = 350;
/** Minimum time between updates about players who connect or disconnect. */
const MIN_UPDATE_INTERVAL_MS = 50;
/** Minimum time left in a phase when a suspended match resumes. The other players need it to reconnect. */
const MIN_RETURN_MS = 20_000;

const CALLED_OFF_MESSAGE = { type: 'og_error', reason: 'Maç yarıda kaldı. Masa ücretin iade edildi.', calledOff: true };

type Ack = { ok: boolean; reason?: string };

/** Runs one table's match: the clock, the bots, the pauses and the end. It contains no game's rules. */
export class MatchRoom {
  private readonly game: HostedGameDefinition;
  private readonly attendance: MatchAttendance;
  private readonly askedNext = new Set<string>();
  private timer: ReturnType<typeof setTimeout> | undefined;
  private updateTimer: ReturnType<typeof setTimeout> | undefined;
  private stopped = false;
  /** The turn in which the service makes the moves, because the player's time has run out. */
  private lateTurn = '';
  /**
   * Whether the match is suspended until the first player connects: either nobody was there when it should have begun,
   * or the service was stopped during it.
   */
  private isSuspended: boolean;

  constructor(
    private readonly service: Service,
    private readonly tables: Tables,
    private readonly table: Table,
    private readonly ended: () => void,
  ) {
    this.game = HOSTED_GAME_DEFINITIONS[table.gameType];
    this.isSuspended = this.match !== null && !this.match.settled;
    this.attendance = new MatchAttendance(service.settings, tables.realPeople(table), this.timeIsUp);
    if (this.match) this.schedule();
    else this.awaitOthers();
  }

  /** Calls off the match if `work` throws. One broken match mustn't stop all others or cost anybody chips. */
  private guarded =
    <Args extends unknown[]>(work: (...args: Args) => void) =>
    (...args: Args) => {
      try {
        work(...args);
      } catch (error) {
        console.error(`A match of ${this.table.gameType} can't continue:`, error);
        this.callOff();
      }
    };

  stop() {
    this.stopped = true;
    clearTimeout(this.timer);
    this.attendance.stop();
  }

  enter = this.guarded((playerId: string, phone: PhoneConnection, aside: boolean) => {
    if (!this.attendance.enter(playerId, phone, aside)) return;
    if (!this.match) {
      if (this.isSuspended) this.awaitOthers();
      return this.gather();
    }
    // Do this before `wake`. If others left while the match was suspended, it may end immediately, and this player
    // mustn't count as absent then.
    noteEnteredMatch(this.table.play!, playerId);
    if (this.isSuspended) this.wake();
    this.show(playerId, []);
    this.tellOthers();
  });

  exit = this.guarded((playerId: string, phone: PhoneConnection) => {
    if (this.stopped || !this.attendance.exit(playerId, phone) || !this.match) return;
    this.tellOthers();
    this.dealWhenAsked();
  });

  hears = (playerId: string, phone: PhoneConnection) => this.attendance.phoneOf(playerId) === phone;

  act(playerId: string, action: unknown): Ack {
    const seat = this.seatOf(playerId);
    const match = this.running;
    if (!match || seat < 0) return { ok: false, reason: 'Maç sürmüyor.' };
    const { engine } = this.game;
    if (!engine.isAction(action)) return { ok: false, reason: 'Bu hamle anlaşılmadı.' };
    const step =
      engine.kind === 'turn'
        ? engine.applyAction(match.state, seat, action)
        : engine.applyAction(match.state, seat, action, this.now());
    if (!step.ok) return step;
    // Refuse moves that don't end the turn if its time ran out long ago. Otherwise a player could take a tile and put
    // it back forever.
    const isOvertime = engine.kind === 'turn' && Date.now() > match.deadline + Math.min(OVERTIME_MS, this.turnMs());
    if (isOvertime && turnKey(step.state as HostedState) === turnKey(match.state)) {
      return { ok: false, reason: 'Süren doldu.' };
    }
    match.afk[seat] = false;
    this.lateTurn = '';
    this.take(step);
    return { ok: true };
  }

  /** Notes that the player is ready for the next round. */
  next(playerId: string) {
    this.askedNext.add(playerId);
    this.dealWhenAsked();
  }

  back(playerId: string) {
    const seat = this.seatOf(playerId);
    if (!this.match?.afk[seat]) return;
    this.match.afk[seat] = false;
    this.publish([]);
  }

  sync(playerId: string) {
    if (this.match) this.show(playerId, []);
  }

  /**
   * Handles a player who is leaving the match. In a turn-based game, the service now plays for them. The cost is
   * settled when they leave the table.
   */
  leave(playerId: string) {
    if (this.match?.settled || !seatOf(this.table, playerId)) return;
    this.attendance.leave(playerId);
    if (!this.match) this.gather();
    // `schedule` restarts the delay before the next move. Don't call it once the turn's time is up, or a player could
    // delay the match forever by coming and going.
    else if (Date.now() < this.match.deadline) this.schedule();
  }

  /** Handles a player who has left the table. If there is a `bot`, it takes over the seat. */
  replace = this.guarded((playerId: string, bot: Seat | null) => {
    if (this.match?.settled) return;
    // This message reaches only a phone that still shows the table, for example because the player has left it on
    // another phone.
    this.attendance.remove(playerId)?.send({ type: 'og_removed', why: 'left' });
    if (!this.match) return this.gather();
    const seat = this.seatOf(playerId);
    if (seat < 0) return;
    const { engine } = this.game;
    if (engine.kind === 'phase') {
      this.take(engine.leave(this.match.state, seat, this.now(), this.service.rng));
      return;
    }
    if (!bot) return;
    const state = this.match.state as HostedState & { players: SetupSeat[] };
    const players = state.players.map((player, index) =>
      index === seat ? { ...player, ...this.setupSeat(bot) } : player,
    );
    this.match.state = { ...state, players, seq: state.seq + 1 } as HostedState;
    this.match.playerIds[seat] = bot.playerId;
    this.match.afk[seat] = false;
    this.service.changed();
    this.publish([]);
    this.schedule();
  });

  private get match(): HostedMatch | null {
    return this.table.match;
  }

  /**
   * The match in progress, or null. A suspended match doesn't count, because only residents could make a move in it.
   */
  get running(): HostedMatch | null {
    return this.isSuspended || this.match?.settled ? null : this.match;
  }

  private seatOf = (playerId: string) => this.match?.playerIds.indexOf(playerId) ?? -1;

  private setupSeat(seat: Seat): SetupSeat {
    const { id, name, avatarUrl, level, isVip } = this.tables.personAt(seat);
    return { id, name, avatarUrl, level, isVip, isBot: Boolean(seat.bot), ...(seat.bot && { skill: seat.bot.skill }) };
  }

  private wait(ms: number, then: () => void) {
    clearTimeout(this.timer);
    this.timer = setTimeout(this.guarded(then), Math.max(0, ms));
  }

  /**
   * The match's own clock. It's set back after the service was down, if players would otherwise have too little time
   * left to vote or draw.
   */
  private now = () => Date.now() - (this.match?.stoodMs ?? 0);

  /**
   * Resumes a suspended match. The current turn or pause gets its full time again, and a phase has enough time left for
   * players to reconnect.
   */
  private wake() {
    this.isSuspended = false;
    const match = this.match!;
    if (this.game.engine.kind === 'phase') {
      const left = this.deadline() - this.now();
      match.stoodMs = (match.stoodMs ?? 0) + Math.max(0, (this.service.settings.turnMs || MIN_RETURN_MS) - left);
    }
    this.openTurn();
    this.schedule();
  }

  private awaitOthers() {
    this.isSuspended = false;
    this.wait(this.service.settings.gatherMs, () => this.begin());
  }

  private gather() {
    const expect = this.table.seats.length;
    const have = this.table.seats.filter(({ playerId }) => !this.attendance.isAwaited(playerId)).length;
    if (have === expect) return this.begin();
    this.tell({ type: 'og_wait', have, expect });
  }

  private begin() {
    this.isSuspended = this.attendance.connectedPhones().length === 0;
    if (this.isSuspended) return;
    const { engine } = this.game;
    const { table, service } = this;
    const seats = [...table.seats].sort((a, b) => a.seat - b.seat);
    const options = this.game.matchOptions(table);
    const setup = {
      seats: seats.map((seat) => this.setupSeat(seat)),
      options,
      tableId: table.id,
      tableName: table.name,
      stake: table.stake,
    };
    let state: HostedState;
    try {
      state = (
        engine.kind === 'turn' ? engine.newMatch(setup, service.rng) : engine.newMatch(setup, service.rng, Date.now())
      ) as HostedState;
    } catch (error) {
      // Engines only throw if the game can't be played with this number of people.
      this.tell({ type: 'og_error', reason: (error as Error).message });
      this.ended();
      return this.tables.callOff(table);
    }
    table.match = {
      state,
      options,
      playerIds: seats.map((seat) => seat.playerId),
      afk: seats.map(() => false),
      deadline: 0,
      settled: false,
    };
    for (const [playerId] of this.attendance.connectedPhones()) noteEnteredMatch(table.play!, playerId);
    this.service.changed();
    this.openTurn();
    this.publish(engine.kind === 'turn' ? roundStartEvents(engine, state) : []);
    this.schedule();
  }

  private take(step: StepResult<MatchState>): boolean {
    const match = this.match!;
    if (!step.ok) return false;
    const turnBefore = turnKey(match.state);
    match.state = step.state as HostedState;
    if (turnKey(match.state) !== turnBefore) this.openTurn();
    this.service.changed();
    this.publish(step.events, step.light);
    for (const watcher of this.tables.watchers) watcher.played?.(this.table);
    this.schedule();
    return true;
  }

  /** Sets the deadline of a new turn, or of the pause after a round. */
  private openTurn() {
    const match = this.match!;
    const { engine, nextRoundMs } = this.game;
    if (engine.kind === 'phase') return;
    const isBetweenRounds = match.state.phase !== 'playing';
    this.askedNext.clear();
    match.deadline = Date.now() + (isBetweenRounds ? this.service.settings.pauseMs || nextRoundMs : this.turnMs());
    this.service.changed();
  }

  private turnMs() {
    const { engine } = this.game;
    return this.service.settings.turnMs || (engine.kind === 'turn' ? engine.turnMs(this.match!.options) : 0);
  }

  /** Sets the timer for whatever happens next if nobody acts. */
  private schedule() {
    const match = this.match!;
    const { engine } = this.game;
    const { settings } = this.service;
    if (this.stopped || this.isSuspended) return;
    if (match.settled) return this.wait(settings.pauseMs || this.game.endPauseMs, () => void this.announceEnd());
    const outcome = engine.matchOutcome(match.state);
    if (outcome) return this.settle(outcome);

    const left = this.deadline() - this.now();
    if (engine.kind === 'phase') {
      return this.wait(left, () => this.take(engine.tick(match.state, this.now(), this.service.rng)) || this.retry());
    }
    const state = match.state;
    if (state.phase !== 'playing') {
      this.wait(left, () => this.deal());
      return this.dealWhenAsked();
    }
    const playerId = match.playerIds[state.turn];
    const delay = settings.botMs || engine.botDelayMs(state, state.turn);
    if (!this.attendance.isPerson(playerId)) {
      return this.wait(delay, () => this.moveFor(state.turn, true));
    }
    // If the settings have a shorter turn length, this delay gets as short. Otherwise a single automatic move could
    // take longer than a whole turn.
    const lateDelay = Math.min(delay, settings.turnMs || delay);
    if (this.lateTurn === turnKey(state)) return this.wait(lateDelay, () => this.moveFor(state.turn, false));
    const isAbsent =
      match.afk[state.turn] && this.attendance.isAwaited(playerId) && this.attendance.connectedPhones().length > 0;
    // If the time has already run out, still wait for `lateDelay`. A player who has just made a late move can then
    // continue the turn.
    const waitMs = left > 0 ? left + Math.min(LATE_MOVE_MS, 0.1 * this.turnMs()) : lateDelay;
    this.wait(isAbsent ? Math.min(waitMs, MAX_ABSENT_TURN_MS) : waitMs, () => this.moveFor(state.turn, false));
  }

  /** Checks the phase again shortly, because it wasn't quite over when its timer fired. */
  private retry() {
    this.wait(RETRY_MS, () => this.schedule());
  }

  private deadline() {
    const match = this.match!;
    if (this.game.engine.kind === 'turn') return match.deadline;
    return match.state.deadline ?? this.now() + 1000;
  }

  private moveFor(seat: number, asBot: boolean) {
    const { engine } = this.game;
    if (engine.kind !== 'turn') return;
    const match = this.match!;
    const state = match.state;
    if (!asBot) {
      match.afk[seat] = true;
      this.lateTurn = turnKey(state);
    }
    const botAction = asBot ? engine.botStep(state, seat, this.service.rng) : null;
    for (const action of [botAction, engine.timeoutStep(state, seat)]) {
      if (action !== null && this.take(engine.applyAction(state, seat, action))) return;
    }
    // The rules allow no further move. Nobody should lose chips because of that, so the match is a draw.
    console.error(`A match of ${engine.gameType} is stuck:`, engine.checkState(state));
    this.settle(winnersPayout(match.playerIds.length, []));
  }

  private dealWhenAsked() {
    const match = this.match;
    if (!match || match.settled || this.game.engine.kind !== 'turn' || match.state.phase === 'playing') return;
    const present = this.attendance.connectedPhones();
    if (present.length > 0 && present.every(([id]) => this.askedNext.has(id))) this.deal();
  }

  private deal() {
    const match = this.match!;
    const { engine } = this.game;
    if (engine.kind !== 'turn') return;
    const next = engine.nextRound(match.state, this.service.rng);
    if (next === match.state) return;
    match.state = next;
    this.openTurn();
    this.publish(roundStartEvents(engine, next));
    this.schedule();
  }

  private publish(events: GameEvent[], light?: true) {
    if (light) this.tell({ type: 'og_events', seq: this.match!.state.seq, events });
    else for (const [playerId] of this.attendance.connectedPhones()) this.show(playerId, events);
  }

  private tell(message: object) {
    for (const [, phone] of this.attendance.connectedPhones()) phone.send(message);
  }

  /**
   * Updates everyone after players have connected or disconnected. Combines several changes into one update, because
   * each view of a table is large, and a single phone could connect and disconnect all the time.
   */
  private tellOthers() {
    const update = this.guarded(() => {
      this.updateTimer = undefined;
      if (this.match && !this.stopped) this.publish([]);
    });
    this.updateTimer ??= setTimeout(update, MIN_UPDATE_INTERVAL_MS);
  }

  private show(playerId: string, events: GameEvent[]) {
    const seat = this.seatOf(playerId);
    const phone = this.attendance.phoneOf(playerId);
    if (seat < 0 || !phone) return;
    phone.send({ type: 'og_view', view: this.viewOf(seat), events });
  }

  private viewOf(seat: number): object {
    const match = this.match!;
    // In phase-based games, nobody takes over the seat of a player who has left the table, so that seat counts as
    // disconnected.
    const connected = match.playerIds.map(
      (id) => seatOf(this.table, id) !== undefined && !this.attendance.isAwaited(id),
    );
    const clock = { deadline: this.deadline(), serverNow: this.now() };
    const view: object = this.game.engine.viewFor(match.state, seat, clock);
    const marked = Object.fromEntries(
      Object.entries(view).map(([key, value]) => {
        if ((key !== 'players' && key !== 'seats') || !Array.isArray(value)) return [key, value];
        return [key, value.map((player, index) => ({ ...player, connected: connected[index] }))];
      }),
    );
    return { ...marked, connected, afk: match.afk, pot: this.table.play!.pot };
  }

  /** Moves the chips as soon as the match is over. The players see the result only after the last scene. */
  private settle(matchOutcome: MatchOutcome) {
    const { service, table } = this;
    const match = this.match!;
    // Create all views before paying anybody. If one of them fails, the match is called off and the stakes are
    // returned.
    const views = match.playerIds.map((_, seat) => this.viewOf(seat));
    const players = match.playerIds.map((id) => (seatOf(table, id) ? service.state.accounts.get(id) : undefined));
    const { outcome, reports } = settleHostedMatch(service, table, players, matchOutcome);
    const { pot } = table.play!;
    const summary = { players: outcome.map((one, seat) => ({ seat, outcome: one.outcome })) };
    players.forEach((player, seat) => {
      if (!player || player.resident) return;
      const report = reports[seat];
      const end = [
        { type: 'og_end', outcome: outcome[seat].outcome, summary },
        { type: 'og_result', ...report },
      ];
      const matchEnd = report ? { view: { ...views[seat], pot }, messages: end } : { messages: [CALLED_OFF_MESSAGE] };
      saveMissedMatchEnd(service, player.id, { tableId: table.id, ...matchEnd });
    });
    match.settled = true;
    service.changed();
    this.schedule();
  }

  private async announceEnd() {
    // Save first: nobody should be told of a prize that a crash could still undo.
    await this.service.store.save().catch(logSaveError);
    if (this.stopped) return;
    for (const [playerId, phone] of this.attendance.connectedPhones()) {
      const player = this.service.state.accounts.get(playerId);
      if (player) sendMatchEndToPlayer(this.service, player, this.table.id, phone);
    }
    this.ended();
    this.tables.reopen(this.table);
  }

  private callOff() {
    for (const player of this.tables.realPeople(this.table)) {
      saveMissedMatchEnd(this.service, player.id, { tableId: this.table.id, messages: [CALLED_OFF_MESSAGE] });
      this.attendance.phoneOf(player.id)?.send(CALLED_OFF_MESSAGE);
    }
    this.ended();
    this.tables.callOff(this.table);
  }

  private timeIsUp = this.guarded((playerId: string, isLeaving: boolean) => {
    const { service, tables, table } = this;
    const player = service.state.accounts.get(playerId)!;
    if (isLeaving) return tables.leave(player, table.id, undefined);
    if (this.match?.settled) return;
    if (this.isSuspended) return this.callOff();
    if (this.game.keepsAbsent) return;
    if (this.isWonFromAfar()) return this.callOff();
    const message = isExcusedFromStake(table.play!, player) ? CALLED_OFF_MESSAGE : { type: 'og_removed', why: 'away' };
    tables.leave(player, table.id, true);
    saveMissedMatchEnd(service, playerId, { tableId: table.id, messages: [message] });
  });

  /**
   * Tries out what would happen if everybody in `attendance.losing()` lost their seat, one after the other. The match
   * may end before all of them are gone. Returns true if only absent players would win it. The match is called off
   * then, because the players who are present would have to pay these winners.
   */
  private isWonFromAfar(): boolean {
    const { match } = this;
    const { engine } = this.game;
    if (!match || engine.kind !== 'phase') return false;
    let state: MatchState = match.state;
    for (const id of this.attendance.losing()) {
      const step = engine.leave(state, this.seatOf(id), this.now(), this.service.rng);
      if (step.ok) state = step.state;
    }
    const winners = match.playerIds.filter((_, seat) => engine.matchOutcome(state)?.[seat].outcome === 'win');
    return winners.length > 0 && winners.every(this.attendance.isAwaited);
  }
}

const turnKey = ({ round, turnSeq, turn, phase }: HostedState) => [round, turnSeq, turn, phase].join();
