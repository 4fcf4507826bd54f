import type { FastifyInstance } from 'fastify';
import { GAMES } from '../src/core/catalog';
import { requireSignIn } from './accounts';
import { charge } from './chips';
import { CALL_CONFIG, TABLE_VOICE_CONFIG } from './config';
import { bodyFields, parseIntegerInRange } from './input';
import { isVip } from './players';
import { refuse } from './refusal';
import type { Service } from './service';
import type { Account, Table } from './state';
import { mayTalkInMatch, seatOf, type Tables } from './tables';
import type { VoiceChannels } from './voiceChannels';

interface Session {
  id: number;
  tableId: string;
  player: Account;
  /** The id by which the other phones know this voice. */
  uid: number;
  listen: boolean;
  canSpeak: boolean;
  mic: boolean;
  paidUntil: number;
  beatAt: number;
}

const POLL_SECONDS = 8;
const MAX_MISSED_BEATS = 3;

const mayTalk = (player: Account, { gameType }: Table) =>
  GAMES[gameType].voice || TABLE_VOICE_CONFIG.speakers === 'all' || isVip(player);

/** Manages who talks and who listens at the tables. */
export class TableVoiceSessions {
  private readonly sessions = new Map<number, Session>();
  private lastId = 0;

  constructor(
    private readonly service: Service,
    private readonly tables: Tables,
    private readonly relay: VoiceChannels,
  ) {
    tables.watchers.push({
      left: (table, playerId) => this.endFor(table.id, playerId),
      played: (table) => {
        for (const session of this.sessions.values()) if (session.tableId === table.id) this.followGame(session, table);
      },
    });
  }

  join(player: Account, tableId: string, listen: boolean) {
    const table = this.at(player, tableId);
    if (player.provider === 'guest') refuse(403, 'guest_forbidden');
    const canSpeak = !listen && mayTalk(player, table) && mayTalkInMatch(table, player.id);
    const session: Session = {
      id: ++this.lastId,
      tableId,
      player,
      uid: this.lastId,
      listen,
      canSpeak,
      mic: canSpeak,
      paidUntil: Date.now(),
      beatAt: Date.now(),
    };
    if (!this.pay(session, table)) refuse(409, 'chips', 'chips');
    // A player who switches from listening to talking starts a new session. It replaces the previous one, because a
    // player has only one voice.
    const previous = this.voiceOf(player, tableId);
    if (previous) {
      session.uid = previous.uid;
      this.sessions.delete(previous.id);
    }
    this.sessions.set(session.id, session);
    return {
      ...this.answer(session, table),
      agora: this.relay.admit(tableId, session.uid, () => this.isSpeaker(session.uid)),
    };
  }

  beat(player: Account, tableId: string, id: number, mic: unknown) {
    const session = this.sessions.get(id);
    const endedSession = (reason: string) => ({ session: { id, active: false, reason } });
    // Tell the phone why its session is gone: the player has left the table, a newer session has replaced this one, or
    // the service has dropped it.
    if (!session || session.player !== player || session.tableId !== tableId) {
      if (!this.isSeated(player, tableId)) return endedSession('left');
      return endedSession(this.voiceOf(player, tableId) ? 'elsewhere' : 'lost');
    }
    if (!this.service.settings.tableVoice) return endedSession('disabled');
    const table = this.tables.get(tableId);
    session.beatAt = Date.now();
    this.followGame(session, table);
    if (typeof mic === 'boolean') session.mic = mic && session.canSpeak;
    if (!this.pay(session, table)) {
      this.end(session);
      return endedSession('chips');
    }
    return this.answer(session, table);
  }

  /**
   * Returns whether the phone may listen automatically, and how many others have their microphones on. Responds even if
   * the player has just left and the table is gone, because a phone takes a 404 to mean that the service has no table
   * voice.
   */
  status(player: Account, tableId: string) {
    if (!this.service.settings.tableVoice) refuse(404, 'table_voice_unavailable');
    const isSeated = this.isSeated(player, tableId);
    const others = this.present(tableId).filter((session) => session.player !== player);
    const speakers = isSeated ? others.filter((session) => session.mic).length : 0;
    const ownSession = this.voiceOf(player, tableId);
    // A phone that is talking doesn't request the status. So if the player is talking, this request is from another
    // window or phone. That one mustn't start listening, because this would cut off the player's voice. But if the
    // voice has no connection, the app was probably killed. Then this request is from the restarted app, which can
    // listen.
    const isTalking = ownSession?.listen === false && this.relay.hears(tableId, ownSession.uid);
    return { pollSeconds: POLL_SECONDS, autoListen: TABLE_VOICE_CONFIG.autoListen && isSeated && !isTalking, speakers };
  }

  leave(player: Account, id: number) {
    const session = this.sessions.get(id);
    if (session?.player === player) this.end(session);
  }

  /**
   * Updates the right to speak, which players can lose when they are out of the game. After a change, the microphone
   * stays off until the phone reports that it is on again.
   */
  private followGame(session: Session, table: Table) {
    const canSpeak = !session.listen && mayTalk(session.player, table) && mayTalkInMatch(table, session.player.id);
    if (canSpeak === session.canSpeak) return;
    session.canSpeak = canSpeak;
    session.mic = false;
    this.relay.rightChanged(table.id, session.uid);
  }

  /**
   * Whether this voice may speak. Looks for its current session each time, because a player who switches from listening
   * to talking keeps the `uid`, but gets a new session.
   */
  private isSpeaker = (uid: number) =>
    [...this.sessions.values()].some((session) => session.uid === uid && session.canSpeak);

  private voiceOf = (player: Account, tableId: string) =>
    [...this.sessions.values()].find((session) => session.player === player && session.tableId === tableId);

  private isSeated = (player: Account, tableId: string) => this.tables.of(player.id)?.id === tableId;

  private at(player: Account, tableId: string): Table {
    if (!this.service.settings.tableVoice) refuse(404, 'table_voice_unavailable');
    const table = this.tables.get(tableId);
    return seatOf(table, player.id) ? table : refuse(403, 'not_seated');
  }

  /** Returns the price per minute. Listening and voice games are free. */
  private priceOf = (session: Session, table: Table) =>
    session.listen || GAMES[table.gameType].voice ? 0 : TABLE_VOICE_CONFIG.perMin;

  /** Charges for every minute that has begun. Returns false if the player can't afford it. */
  private pay(session: Session, table: Table): boolean {
    const price = this.priceOf(session, table);
    while (price > 0 && session.paidUntil <= Date.now()) {
      if (session.player.chips < price) return false;
      charge(this.service, session.player, price);
      session.paidUntil += this.service.settings.minuteMs;
    }
    return true;
  }

  private present(tableId: string): Session[] {
    const timeoutMs = CALL_CONFIG.beatSeconds * 1000 * MAX_MISSED_BEATS;
    for (const session of this.sessions.values()) if (Date.now() - session.beatAt > timeoutMs) this.end(session);
    return [...this.sessions.values()].filter((session) => session.tableId === tableId);
  }

  private answer(session: Session, table: Table) {
    const { player } = session;
    const price = this.priceOf(session, table);
    return {
      session: {
        id: session.id,
        active: true,
        canSpeak: session.canSpeak,
        mayTalk: mayTalk(player, table),
        listen: session.listen,
        perMin: price,
        beatSeconds: CALL_CONFIG.beatSeconds,
      },
      peers: Object.fromEntries(this.present(table.id).map((one) => [one.player.id, one.uid])),
      chips: player.chips,
      ...(price > 0 && { minutesLeft: Math.floor(player.chips / price) }),
    };
  }

  private endFor(tableId: string, playerId: string) {
    for (const session of this.sessions.values()) {
      if (session.tableId === tableId && session.player.id === playerId) this.end(session);
    }
  }

  private end(session: Session) {
    this.sessions.delete(session.id);
    this.relay.close(session.tableId, session.uid);
  }
}

export function tableVoiceRoutes(app: FastifyInstance, service: Service, voice: TableVoiceSessions) {
  const idOf = (request: { params: unknown }) => (request.params as { id: string }).id;
  const sessionOf = (body: unknown) => parseIntegerInRange(bodyFields(body).session, 1, Number.MAX_SAFE_INTEGER) ?? 0;

  app.post(
    '/v1/tables/:id/voice',
    requireSignIn(service, (player, request) =>
      voice.join(player, idOf(request), bodyFields(request.body).listen === true),
    ),
  );
  app.post(
    '/v1/tables/:id/voice/beat',
    requireSignIn(service, (player, request) => {
      const { mic } = bodyFields(request.body);
      return voice.beat(player, idOf(request), sessionOf(request.body), mic);
    }),
  );
  app.get(
    '/v1/tables/:id/voice/status',
    requireSignIn(service, (player, request) => voice.status(player, idOf(request))),
  );
  app.post(
    '/v1/tables/:id/voice/leave',
    requireSignIn(service, (player, request) => {
      voice.leave(player, sessionOf(request.body));
      return {};
    }),
  );
}
