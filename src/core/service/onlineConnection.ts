import type { GameEvent, SeatView } from '../../games/engine';
import { isAppAway, onAppActive } from '../../platform/appState';
import type { GameKey } from '../catalog';
import { isRecord, parseNumber, seatsOf, toStringOrDefault, type UncheckedRecord } from '../lookup';
import type { EarnedProgress, MatchResult } from '../progression';
import type { ActionResult } from '../store/storeTypes';
import { closeSocket } from './closeSocket';
import { getAccessToken } from './http';

export type MatchConnectionStatus = 'connecting' | 'reconnecting' | 'waiting' | 'live' | 'error';

/** The server's message that the match is over, as sent to this seat. */
export interface MatchEndRecord {
  outcome?: MatchResult;
  summary?: { players?: { seat: number; outcome: MatchResult }[] };
  [field: string]: unknown;
}

/** The result of the match, as settled by the service. */
export interface MatchResultRecord {
  ok: boolean;
  progress: EarnedProgress | null;
  table: { payout?: number; extra?: number; [field: string]: unknown } | null;
  /** The player's new balance, not the difference. */
  chips: number | null;
}

/** Receives what the connection reports. `View` is the seat view of the connection's game. */
export interface MatchConnectionListener<View = SeatView> {
  onView(view: View, events: GameEvent[]): void;
  /** Reports events that came without a new view. */
  onEvents?(seq: number, events: GameEvent[]): void;
  onEnd(end: MatchEndRecord): void;
  onResult?(result: MatchResultRecord): void;
  /** `isCalledOff` means that the match is over for this player without a result, and that they got the stake back. */
  onStatus(status: MatchConnectionStatus, info?: string, isCalledOff?: boolean): void;
  onRemoved?(why: string): void;
}

export type SocketAuth = { token: string };
type SocketAuthSource = SocketAuth | null | (() => SocketAuth | null);

/** How long the socket stays open after the player has left, so that `og_leave` still reaches the server. */
const LEAVE_MS = 300;
const ACK_TIMEOUT_MS = 8000;
/** Connecting can take long on a poor mobile network. */
const OPEN_TIMEOUT_MS = 20_000;
/**
 * While other players think, the server may send nothing. After a silence of this length, the app tests the connection.
 * If the server refuses the token and it isn't renewed within about this time, the player is told the server's reason.
 */
const MAX_SILENCE_MS = 20_000;
/** Milliseconds between checks for a renewed token, after the server has refused the current one. */
const RENEWAL_POLL_MS = 3000;
/**
 * Time for a response when the player returns to the app. It is shorter than usual: it may be their turn, and the phone
 * may have changed networks.
 */
const RETURN_TIMEOUT_MS = 2500;
/**
 * Tells the player that their time ran out and their turn was played for them. If that happens while their own move is
 * on its way, this text replaces the server's reason for refusing the move, which may already be about the next turn.
 */
export const TURN_TIMED_OUT_TEXT = 'Süren doldu, senin yerine oynandı.';
/**
 * After a restart of the service, the server that responds first may not have loaded the running match yet. If the
 * match was already on the screen, the app therefore tries to join again for 15 seconds before it reports an error.
 */
const REJOIN_RETRY_MS = 3000;
const MAX_REJOINS = 5;
const MIN_RETRY_MS = 400;
const MAX_RETRY_MS = 8000;

let hasRematch = false;

/**
 * Whether the game server has said that it reopens a table after its match, so that its players meet again in the same
 * lobby.
 */
export const serverRematch = (): boolean => hasRematch;
export const setServerRematch = (offered: boolean): void => {
  hasRematch = offered;
};

/** Returns the credentials for the greeting, with the current access token. Returns null if there is none. */
export function onlineAuth(): SocketAuth | null {
  const token = getAccessToken();
  return token ? { token } : null;
}

/**
 * A match's connection to the game server. It greets the server, joins the match, and reconnects to the same seat after
 * a drop, until `og_result` or `og_removed` has arrived. A move is sent only once: if its response is lost, the next
 * view shows whether it was played.
 */
export class OnlineConnection<View = SeatView> {
  private ws: WebSocket | null = null;
  private rid = 0;
  private readonly acks = new Map<number, (answer: ActionResult) => void>();
  private retry = 0;
  /** `stop` was called. */
  private stopped = false;
  /**
   * `og_result` or `og_removed` has arrived, or the server doesn't support the game: a connection that drops now is not
   * opened again.
   */
  private done = false;
  private timer: ReturnType<typeof setTimeout> | null = null;
  /**
   * Fires if no message arrives for some time. The app then tests the connection, or drops it if `awaitsMessage` is
   * set. After a refused greeting, it looks for a renewed token instead.
   */
  private silenceTimer: ReturnType<typeof setTimeout> | undefined;
  /**
   * The app is waiting for a message that the server should send. If `silenceTimer` fires before one arrives, the app
   * drops the socket.
   */
  private awaitsMessage = false;
  /** This socket has received a view of the match, and no error since. */
  private hasView = false;
  /** This socket has asked to join the match. An error resets this until the app joins again or a view arrives. */
  private joined = false;
  /** How many more times to join if the server responds to `og_join` with an error. 0 until a match has been shown. */
  private rejoins = 0;
  private hasAsked = false;
  /** When the player entered the match on this phone. */
  private readonly openedAt = Date.now();
  private view: UncheckedRecord = {};
  /**
   * The current round. When the player asks for the next one, `nextRequestedAfter` is set to this round, so that a new
   * connection can repeat the request.
   */
  private round: unknown;
  private nextRequestedAfter: unknown = null;
  /** The token of the last greeting. If the server has refused it, `refusal` is the reason. */
  private token = '';
  private refusal: string | null = null;
  private welcomed = false;
  private forgetForeground: (() => void) | null = null;

  constructor(
    private readonly url: string,
    private readonly auth: SocketAuthSource,
    private readonly tableId: string,
    private readonly listener: MatchConnectionListener<View>,
    private readonly joinExtra: UncheckedRecord = {},
    /** If set, joins only if the server supports this game. */
    private readonly needGame: GameKey | null = null,
  ) {}

  start(): void {
    this.stopped = false;
    this.forgetForeground?.();
    this.forgetForeground = onAppActive(() => {
      if (!this.stopped && !this.done) this.comeBack();
    });
    this.open();
  }

  /** Called when the player returns to the app. Requests a new view, or replaces a connection that isn't ready. */
  private comeBack(): void {
    if (this.welcomed && this.ws?.readyState === WebSocket.OPEN) {
      this.back();
      this.sync();
      if (this.hasView) this.expectFrame(RETURN_TIMEOUT_MS);
      return;
    }
    // A socket that is still connecting may be waiting for a network that the phone has left.
    this.hangUp();
    this.failAcks('Bağlantı koptu');
    this.retry = Math.min(this.retry, 1);
    this.open();
  }

  /** Ends the connection for good. From here on, nothing is sent, and the listener isn't called. */
  stop(): void {
    this.stopped = true;
    this.forgetForeground?.();
    this.forgetForeground = null;
    this.failAcks('Bağlantı kapandı');
    this.hangUp();
  }

  private hangUp(): void {
    if (this.timer) clearTimeout(this.timer);
    this.timer = null;
    clearTimeout(this.silenceTimer);
    const ws = this.ws;
    this.ws = null;
    if (ws) closeSocket(ws);
  }

  /**
   * Drops the socket and reconnects if no message arrives within `ms`. A dead connection may report nothing by itself.
   */
  private expectFrame(ms = ACK_TIMEOUT_MS): void {
    clearTimeout(this.silenceTimer);
    this.awaitsMessage = true;
    this.silenceTimer = setTimeout(() => {
      this.hangUp();
      this.lost();
    }, ms);
  }

  /** Like `expectFrame`, but if the app is already waiting for a message, the earlier deadline stays. */
  private expectAnswer(): void {
    if (!this.awaitsMessage) this.expectFrame();
  }

  private lost(): void {
    this.failAcks('Bağlantı koptu');
    if (!this.stopped && !this.done) this.scheduleRetry();
  }

  /**
   * Called after each message from the game server. Decides what the app does if no other message follows. If a move is
   * waiting for its response, the app reconnects after a few seconds. If the app has joined the match, it waits longer
   * and then tests the connection. If the greeting was refused, the app reconnects once the token has been renewed.
   */
  private watch(): void {
    clearTimeout(this.silenceTimer);
    this.awaitsMessage = false;
    if (this.done) return;
    if (this.acks.size > 0) this.expectFrame();
    // While a table fills, the server may have nothing to send. Joining again makes it respond.
    else if (this.joined)
      this.silenceTimer = setTimeout(() => (this.hasView ? this.sync() : this.join()), MAX_SILENCE_MS);
    else if (this.refusal !== null) this.awaitRenewal(this.refusal);
  }

  private awaitRenewal(reason: string, silentMs = MAX_SILENCE_MS): void {
    this.silenceTimer = setTimeout(() => {
      const token = this.credentials()?.token;
      if (token && token !== this.token) {
        this.hangUp();
        this.open();
        return;
      }
      // An expired token is usually renewed soon. The player is told the reason only when that takes too long.
      if (silentMs <= 0) this.listener.onStatus('reconnecting', reason);
      this.awaitRenewal(reason, silentMs - RENEWAL_POLL_MS);
    }, RENEWAL_POLL_MS);
  }

  private credentials(): SocketAuth | null {
    return typeof this.auth === 'function' ? this.auth() : this.auth;
  }

  /** Sends a move. Always resolves, even if no response comes. */
  act(action: unknown): Promise<ActionResult> {
    this.rid += 1;
    const rid = this.rid;
    // The server accepts no moves before `og_join`.
    if (!this.joined || !this.send({ type: 'og_action', rid, action })) {
      return Promise.resolve({ ok: false, reason: 'Sunucuya bağlı değil' });
    }
    this.expectAnswer();
    const { seq } = this.view;
    return new Promise((resolve) => {
      const timer = setTimeout(() => this.settle(rid, { ok: false, reason: 'Sunucu cevap vermedi' }), ACK_TIMEOUT_MS);
      this.acks.set(rid, (answer) => {
        clearTimeout(timer);
        const isAway = this.isMarkedAway();
        // A player who makes a move is back.
        if (answer.ok && isAway) this.back();
        const isTooLate = !answer.ok && this.view.seq !== seq && isAway;
        resolve(isTooLate ? { ok: false, reason: TURN_TIMED_OUT_TEXT } : answer);
      });
    });
  }

  /** Whether the server has marked the player as away, after making a move for them. */
  private isMarkedAway(): boolean {
    const { afk, mySeat } = this.view;
    return Array.isArray(afk) && afk[Number(mySeat)] === true;
  }

  /**
   * Asks for the next round. Returns false without a connection. A new connection repeats the request if the match is
   * still in the same round.
   */
  next(): boolean {
    this.nextRequestedAfter = this.round;
    return this.send({ type: 'og_next' });
  }

  sync(): void {
    if (this.send({ type: 'og_sync' }) && this.hasView) this.expectAnswer();
  }

  back(): void {
    this.send({ type: 'og_back' });
  }

  /** Ends the connection for good, like `stop`. If it is open, first tells the server that the player is leaving. */
  leave(): void {
    const { ws } = this;
    this.send({ type: 'og_leave' });
    this.ws = null;
    this.stop();
    // Leave the socket open until the message is out.
    if (ws) setTimeout(() => closeSocket(ws), LEAVE_MS);
  }

  private send(message: UncheckedRecord): boolean {
    if (this.ws?.readyState !== WebSocket.OPEN) return false;
    this.ws.send(JSON.stringify(message));
    return true;
  }

  private settle(rid: number, answer: ActionResult): void {
    const resolveMove = this.acks.get(rid);
    this.acks.delete(rid);
    resolveMove?.(answer);
  }

  private failAcks(reason: string): void {
    for (const rid of [...this.acks.keys()]) this.settle(rid, { ok: false, reason });
  }

  private open(): void {
    this.listener.onStatus(this.retry > 0 ? 'reconnecting' : 'connecting');
    // The listener may have called `stop`.
    if (this.stopped) return;
    let ws: WebSocket;
    try {
      ws = new WebSocket(this.url);
    } catch {
      this.scheduleRetry();
      return;
    }
    this.ws = ws;
    this.hasView = false;
    this.joined = false;
    this.welcomed = false;
    this.refusal = null;
    this.expectFrame(OPEN_TIMEOUT_MS);
    ws.onopen = () => {
      if (this.ws === ws) this.greet();
    };
    ws.onmessage = ({ data }) => {
      if (this.stopped || this.ws !== ws) return;
      const message = parseMessage(data);
      if (!message) return;
      this.receive(message);
      if (this.ws === ws) this.watch();
    };
    ws.onclose = () => {
      if (this.ws !== ws) return;
      this.hangUp();
      this.lost();
    };
    // Errors are handled in `onclose`, which follows. Without this handler, the sockets used in tests would throw them.
    ws.onerror = () => undefined;
  }

  private scheduleRetry(): void {
    if (this.stopped) return;
    this.retry += 1;
    this.listener.onStatus('reconnecting');
    if (this.stopped) return;
    // In the background, make the first attempt at once. A timer may not fire there until the player returns, and the
    // seat could be lost by then.
    if (this.retry === 1 && isAppAway()) {
      this.open();
      return;
    }
    const delayMs = Math.min(MAX_RETRY_MS, MIN_RETRY_MS * 2 ** Math.min(5, this.retry - 1));
    this.timer = setTimeout(() => {
      this.timer = null;
      this.open();
    }, delayMs);
  }

  private greet(): void {
    const credentials = this.credentials();
    if (!credentials) {
      clearTimeout(this.silenceTimer);
      this.listener.onStatus('error', 'Oturum bulunamadı');
      return;
    }
    this.token = credentials.token;
    this.send({ type: 'og_hello', ...credentials });
    this.expectFrame();
    if (!this.needGame) this.join();
  }

  private join(): void {
    this.joined = true;
    // If the lobby is open in two windows, both join the match. `aside` keeps a hidden window from taking the match
    // away from the other one.
    const aside = !this.hasAsked && isAppAway();
    this.hasAsked = true;
    // `agoMs` is how long ago the player entered the match on this phone. If they have moved on to another phone since,
    // this one must not take the match back when it reconnects.
    const agoMs = this.retry > 0 && Math.max(0, Date.now() - this.openedAt);
    const circumstances = { ...(aside && { aside }), ...(agoMs && { agoMs }) };
    this.send({ type: 'og_join', tableId: this.tableId, ...this.joinExtra, ...circumstances });
    this.expectFrame();
  }

  private rejoinLater(): ReturnType<typeof setTimeout> {
    // Count the attempt now, not when the timer fires. If the server closes the connection after each refusal, the
    // timer never fires, and the app would never report the error.
    this.rejoins -= 1;
    return setTimeout(() => {
      this.timer = null;
      if (!this.done && !this.hasView) this.join();
    }, REJOIN_RETRY_MS);
  }

  private receive(message: UncheckedRecord): void {
    const { listener } = this;
    switch (message.type) {
      case 'og_hello_ok':
        this.welcomed = true;
        this.refusal = null;
        setServerRematch(message.rematch === true);
        if (!this.needGame) {
          // The app sends `og_join` right after its greeting. If the server refused that because it hadn't checked the
          // token yet, join again.
          if (!this.joined) this.join();
          return;
        }
        if (Array.isArray(message.games) && message.games.includes(this.needGame)) {
          this.join();
        } else {
          this.done = true;
          listener.onStatus('error', 'Oyun sunucusu bu oyun türünü henüz desteklemiyor');
        }
        return;
      case 'og_view':
        this.retry = 0;
        listener.onStatus('live');
        if (this.stopped || !isRecord(message.view)) return;
        this.view = message.view;
        convertPlayerIds(message.view);
        this.round = message.view.round;
        // The player has already asked for the next round, but the connection may have dropped before the server
        // received that.
        if (!this.hasView && this.round === this.nextRequestedAfter) this.next();
        this.hasView = true;
        this.joined = true;
        this.rejoins = MAX_REJOINS;
        listener.onView(message.view as View, eventsOf(message));
        return;
      case 'og_events':
        listener.onEvents?.(typeof message.seq === 'number' ? message.seq : 0, eventsOf(message));
        return;
      case 'og_ack':
        this.settle(Number(message.rid), {
          ok: Boolean(message.ok),
          ...(typeof message.reason === 'string' && { reason: message.reason }),
        });
        return;
      case 'og_end':
        listener.onEnd(message as MatchEndRecord);
        return;
      case 'og_result': {
        this.done = true;
        const { table } = message;
        const chips = parseNumber(message.chips);
        listener.onResult?.({
          ok: Boolean(message.ok),
          progress: isRecord(message.progress) ? (message.progress as unknown as EarnedProgress) : null,
          table: isRecord(table)
            ? { ...table, payout: Number(table.payout) || 0, extra: Number(table.extra) || 0 }
            : null,
          chips: Number.isNaN(chips) ? null : chips,
        });
        return;
      }
      case 'og_removed':
        this.done = true;
        listener.onRemoved?.(typeof message.why === 'string' && message.why ? message.why : 'away');
        return;
      case 'og_wait':
        listener.onStatus('waiting', `${message.have}/${message.expect}`);
        return;
      case 'og_error': {
        const reason = typeof message.reason === 'string' ? message.reason : undefined;
        const wasShown = this.hasView;
        // The server may not have the match. Send no moves until the app joins again or a view arrives.
        this.hasView = false;
        this.joined = false;
        if (!this.welcomed) {
          // The server hasn't accepted the greeting yet. Until it does, `watch` looks for a renewed token.
          this.refusal = reason ?? '';
          listener.onStatus('reconnecting');
          return;
        }
        const isCalledOff = message.calledOff === true;
        if ((this.timer || this.rejoins > 0) && !wasShown && !isCalledOff) {
          this.timer ??= this.rejoinLater();
          listener.onStatus('reconnecting');
          return;
        }
        this.rejoins = 0;
        listener.onStatus('error', reason, isCalledOff);
        // If the match goes on despite the error, a new view shows that.
        if (wasShown) this.sync();
        return;
      }
    }
  }
}

/**
 * Converts the ids of the players to text, which the rest of the app expects. Doesn't change other ids, such as those
 * of cards.
 */
function convertPlayerIds(view: UncheckedRecord): void {
  for (const seat of seatsOf(view)) if (isRecord(seat)) seat.id = toStringOrDefault(seat.id);
}

const eventsOf = (message: UncheckedRecord): GameEvent[] => (Array.isArray(message.events) ? message.events : []);

/**
 * Parses a message from the game server. Returns null for any other, such as the pings of a gateway, which may continue
 * after the game server has died.
 */
function parseMessage(data: unknown): UncheckedRecord | null {
  try {
    const message: unknown = JSON.parse(String(data));
    return isRecord(message) && toStringOrDefault(message.type).startsWith('og_') ? message : null;
  } catch {
    return null;
  }
}
