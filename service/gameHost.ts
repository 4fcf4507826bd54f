import type { FastifyInstance } from 'fastify';
import { HOSTED_GAME_DEFINITIONS } from '../src/games/hosts';
import { authenticateToken, phoneIdOfToken } from './accounts';
import { claimConnection, type PhoneConnection } from './attendance';
import { limitedText } from './input';
import { MatchRoom } from './matchRoom';
import { markMatchEndSeen, sendMatchEndToPlayer } from './missedMatchEnds';
import { createSeatUse, isSeatUsedElsewhereSince } from './seatUse';
import type { Service } from './service';
import { handleSocketMessages } from './sockets';
import type { Account, SeatUse, Table } from './state';
import { seatOf, type Tables } from './tables';

const RUNS_ON_PHONE_TEXT = 'Bu maç telefonda oynanıyor.';
const NOT_BEGUN_TEXT = 'Maç başlamadı. Masana dönüp yeniden hazır ol.';
const MAX_KEPT_ANSWERS = 100;

/** Runs all matches that are played on the service, and connects each phone to its own. */
export class GameHost {
  private readonly rooms = new Map<string, MatchRoom>();
  /** Phones that connected before the end of the countdown, by table and player. */
  private readonly early = new Map<string, Map<string, PhoneConnection>>();

  constructor(
    private readonly service: Service,
    private readonly tables: Tables,
  ) {
    tables.watchers.push({
      started: (table) => this.open(table),
      left: (table, playerId, bot) => {
        this.rooms.get(table.id)?.replace(playerId, bot);
        // Residents don't need a match that nobody watches.
        if (table.play?.hosted && tables.realPeople(table).length === 0) {
          this.close(table);
          tables.callOff(table);
        }
      },
      withdrawn: (table) => {
        for (const phone of this.early.get(table.id)?.values() ?? []) sendError(phone, NOT_BEGUN_TEXT);
        this.early.delete(table.id);
      },
      closed: (table) => this.close(table),
    });
    for (const table of service.state.tables.values()) this.open(table);
  }

  stop() {
    for (const room of this.rooms.values()) room.stop();
  }

  /**
   * Connects a phone to its table's match. `use` says when the player opened the table on this phone, which may have
   * been offline since. With `aside`, the phone doesn't take the match over from another one.
   */
  enter(player: Account, tableId: string, phone: PhoneConnection, use: SeatUse, aside: boolean) {
    const table = this.service.state.tables.get(tableId);
    const isSeated = table !== undefined && seatOf(table, player.id) !== undefined;
    const mustYield = aside || (isSeated && isSeatUsedElsewhereSince(use, seatOf(table, player.id)!));
    if (isSeated && !mustYield) this.tables.noteUse(table, player, use);
    const room = this.rooms.get(tableId);
    if (isSeated && room) room.enter(player.id, phone, mustYield);
    else if (isSeated && table.play) sendError(phone, RUNS_ON_PHONE_TEXT);
    else if (isSeated && table.startsAt > 0) this.awaitStart(table, player, phone, mustYield);
    // The match may have ended, and the player may have lost the seat, while this phone was offline.
    else if (!sendMatchEndToPlayer(this.service, player, tableId, phone, { isBack: true, aside })) {
      if (isSeated && this.service.settings.plain) phone.send({ type: 'og_wait', have: 1, expect: table.seatTotal });
      else if (isSeated) sendError(phone, NOT_BEGUN_TEXT);
      else phone.send({ type: 'og_removed', why: 'left' });
    }
  }

  /**
   * Returns the match that this connection plays in, or null if there is none, for example because a newer connection
   * has replaced this one.
   */
  roomOf(player: Account, tableId: string, phone: PhoneConnection): MatchRoom | null {
    const room = this.rooms.get(tableId);
    return room?.hears(player.id, phone) ? room : null;
  }

  /** Returns this table's match, unless it's over or suspended. */
  matchAt = (table: Table) => this.rooms.get(table.id)?.running;

  /**
   * Makes a phone's move. If it's accepted, also notes that the player now uses this phone. If another phone's earlier
   * request to leave the table arrives only after that, the player keeps the seat.
   */
  act(player: Account, tableId: string, phone: PhoneConnection, use: SeatUse, action: unknown) {
    const room = this.roomOf(player, tableId, phone);
    const result = room?.act(player.id, action) ?? { ok: false, reason: 'Maç sürmüyor.' };
    if (result.ok) this.tables.noteUse(this.tables.get(tableId), player, use);
    return result;
  }

  /** Makes a move for a player without a phone. */
  actFor = (table: Table, playerId: string, action: unknown) => this.rooms.get(table.id)?.act(playerId, action);

  forget(playerId: string, tableId: string, phone: PhoneConnection) {
    const earlyPhones = this.early.get(tableId);
    if (earlyPhones?.get(playerId) === phone) earlyPhones.delete(playerId);
    this.rooms.get(tableId)?.exit(playerId, phone);
  }

  private awaitStart(table: Table, player: Account, phone: PhoneConnection, aside: boolean) {
    const earlyPhones = this.early.get(table.id) ?? new Map<string, PhoneConnection>();
    this.early.set(table.id, earlyPhones);
    if (!claimConnection(phone, earlyPhones.get(player.id), aside)) return;
    earlyPhones.set(player.id, phone);
    phone.send({ type: 'og_wait', have: table.seats.length, expect: table.seatTotal });
  }

  private open(table: Table) {
    const earlyPhones = this.early.get(table.id) ?? new Map<string, PhoneConnection>();
    this.early.delete(table.id);
    if (!table.play?.hosted || this.tables.realPeople(table).length === 0) {
      for (const phone of earlyPhones.values()) sendError(phone, RUNS_ON_PHONE_TEXT);
      return;
    }
    const room = new MatchRoom(this.service, this.tables, table, () => this.close(table));
    this.rooms.set(table.id, room);
    for (const [playerId, phone] of earlyPhones) {
      if (seatOf(table, playerId)) room.enter(playerId, phone, false);
    }
  }

  private close(table: Table) {
    this.rooms.get(table.id)?.stop();
    this.rooms.delete(table.id);
    this.early.delete(table.id);
  }
}

const sendError = (phone: PhoneConnection, reason: string) => phone.send({ type: 'og_error', reason });

export function gameSocketRoute(app: FastifyInstance, service: Service, host: GameHost) {
  app.get('/ws/og', { websocket: true }, (socket, request) => {
    let player: Account | null = null;
    let phoneId = '';
    let tableId = '';
    // The latest responses, by request id. If one of these requests is repeated, it gets the same response again, and
    // its move isn't made twice.
    const answersById = new Map<unknown, object>();

    const phone = handleSocketMessages(
      socket,
      request,
      (message) => {
        if (message.type === 'og_hello') {
          const previous = player;
          player = authenticateToken(service, limitedText(message.token));
          phoneId = phoneIdOfToken(service, limitedText(message.token));
          if (player) phone.send({ type: 'og_hello_ok', rematch: true, games: Object.keys(HOSTED_GAME_DEFINITIONS) });
          else sendError(phone, 'Oturumun süresi dolmuş. Yeniden giriş yap.');
          if (previous && previous !== player) host.forget(previous.id, tableId, phone);
          return;
        }
        if (!player) return;
        player.seenAt = Date.now();
        if (message.type === 'og_join') {
          // A connection can only play at one table.
          const previous = tableId;
          tableId = limitedText(message.tableId);
          if (previous !== tableId) host.forget(player.id, previous, phone);
          host.enter(player, tableId, phone, createSeatUse(phoneId, message), message.aside === true);
          return;
        }
        const room = host.roomOf(player, tableId, phone);
        switch (message.type) {
          case 'og_action': {
            const { rid, action } = message;
            if (!answersById.has(rid)) {
              const result = host.act(player, tableId, phone, createSeatUse(phoneId), action);
              answersById.set(rid, { type: 'og_ack', rid, ...result });
              if (answersById.size > MAX_KEPT_ANSWERS) answersById.delete(answersById.keys().next().value);
            }
            return phone.send(answersById.get(rid)!);
          }
          case 'og_next':
            return room?.next(player.id);
          case 'og_sync':
            return room?.sync(player.id);
          case 'og_back':
            return room?.back(player.id);
          case 'og_leave':
            return room?.leave(player.id);
        }
      },
      (isClosedByPhone) => {
        if (isClosedByPhone) markMatchEndSeen(service, phone);
        if (player) host.forget(player.id, tableId, phone);
      },
    );
  });

  // Phones also report here that they have left a table. The service already knows that from another request, so it
  // only responds to the sign-in.
  app.get('/ws', { websocket: true }, (socket, request) => {
    const phone = handleSocketMessages(socket, request, (message) => {
      if (message.type === 'auth' && authenticateToken(service, limitedText(message.token)))
        phone.send({ type: 'auth_ok' });
    });
  });
}
