/*
 * Translates HTTP requests about tables into calls to `Tables`, and tables into the records that
 * phones get. Each handler runs for a signed-in player, reads the untyped body into checked values
 * and leaves the rules of seating, starting and leaving to `Tables`. Many calls also pass on which
 * phone is asking, because a player can use several. Invitations are the exception: their rules
 * are checked here, and the table's list of awaited guests is changed here.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { GAME_KEYS, isNewGame, normalizeGameKey, normalizeOptions } from '../src/core/catalog';
import { phoneIdOf, requireSignIn } from './accounts';
import { bodyFields, isOneOf, limitedText, parseIntegerInRange, singleLine } from './input';
import { findPlayerOrRefuse, followersOf, shortUserRecord } from './players';
import { refuse } from './refusal';
import { createSeatUse, isDifferentPhone } from './seatUse';
import type { Service } from './service';
import type { Account, Table } from './state';
import {
  isBegunElsewhere,
  isStartingOrPlaying,
  isTablePlaying,
  type RequestedTableSettings,
  seatOf,
  type Tables,
} from './tables';

/**
 * The highest stake a player may ask for, in chips.
 */
const MAX_STAKE = 1_000_000_000;

/** Formats a time in UTC without a time zone, as databases do. */
const timeText = (ms: number) => new Date(ms).toISOString().replace('T', ' ').replace('Z', '');

/**
 * A game in progress comes before the seat count. Otherwise a table for four counts as waiting
 * with three seats taken and as full with four.
 */
function statusOf(table: Table) {
  if (isTablePlaying(table)) return 'playing';
  return table.seats.length < table.seatTotal ? 'waiting' : 'full';
}

/**
 * Describes a table as this viewer may see it: `personAt` gets the viewer for each seat. The start
 * time and the play id are left out entirely while they don't apply, since spreading `false` adds
 * nothing. `serverNow` comes from the same clock as `startsAt`, so the difference between them
 * doesn't depend on the phone's clock.
 */
const tableRecord = (tables: Tables, table: Table, viewer: Account) => ({
  id: table.id,
  gameType: table.gameType,
  options: table.options,
  name: table.name,
  city: table.city,
  rankTier: table.rankTier,
  mode: table.mode,
  stake: table.stake,
  rounds: table.rounds,
  maxRounds: table.rounds,
  maxPlayers: table.seatTotal,
  status: statusOf(table),
  ownerId: table.ownerId,
  isPrivate: table.isPrivate,
  hasPassword: table.isPrivate,
  players: table.seats.map((seat) => ({ seat: seat.seat, ready: seat.ready, user: tables.personAt(seat, viewer) })),
  ...(table.startsAt > 0 && { startsAt: timeText(table.startsAt) }),
  ...(isStartingOrPlaying(table) && { playId: tables.playIdOf(table) }),
  serverNow: timeText(Date.now()),
});

/**
 * Reads the settings for both creating and changing a table. An unusable stake is refused, because
 * it decides what players pay, while other unusable values fall back to a default, such as 1 round
 * or the name "Masa". The stake needs `??`, because 0 is valid and `||` would refuse it.
 * `isPrivate` counts only as a real `true`, not as the text "true".
 */
function readWishes(body: unknown): RequestedTableSettings {
  const input = bodyFields(body);
  const gameType = normalizeGameKey(limitedText(input.gameType));
  return {
    gameType,
    options: normalizeOptions(gameType, input.options),
    stake: parseIntegerInRange(input.stake, 0, MAX_STAKE) ?? refuse(422, 'stake_invalid'),
    rounds: isNewGame(gameType) ? 1 : (parseIntegerInRange(input.rounds, 1, 100) ?? 1),
    mode: input.mode === 'ESLI' && gameType === 'okey101' ? 'ESLI' : 'TEK',
    name: singleLine(input.name, 40) || 'Masa',
    isPrivate: input.isPrivate === true,
    password: limitedText(input.password, 64),
  };
}

export function tableRoutes(app: FastifyInstance, service: Service, tables: Tables) {
  type Asked = { params: { id: string } };
  const idOf = (request: unknown) => (request as Asked).params.id;
  const phoneAndTimeOfRequest = (request: FastifyRequest) => createSeatUse(phoneIdOf(service, request), request.body);
  // Turns a missing or unusable play id into `undefined`, so that `Tables` sees one form of "not
  // given".
  const playIdIn = (request: FastifyRequest) =>
    parseIntegerInRange(bodyFields(request.body).playId, 0, Number.MAX_SAFE_INTEGER) ?? undefined;
  const tableResponse = (table: Table, player: Account) => ({ table: tableRecord(tables, table, player) });

  app.get(
    '/v1/tables',
    requireSignIn(service, (player, request) => {
      const { games } = request.query as { games?: string };
      // An app names the games it knows, separated by commas, and sees only tables for those.
      // Without a single text in `games`, it counts as knowing all of them.
      const knownGames = typeof games === 'string' ? games.split(',') : GAME_KEYS;
      const shown = tables
        .open()
        .filter((table) => isOneOf(table.gameType, knownGames) && !tables.isBarred(player, table));
      // Newest tables first. `filter` has made a new array, so sorting it in place leaves the
      // order in `Tables` alone.
      return {
        tables: shown.sort((a, b) => b.createdAt - a.createdAt).map((table) => tableRecord(tables, table, player)),
      };
    }),
  );
  app.get(
    '/v1/tables/:id',
    requireSignIn(service, (player, request) => {
      const table = tables.look(player, idOf(request));
      const use = phoneAndTimeOfRequest(request);
      // Both flags concern a player who uses more than one phone, and are sent only when true. The
      // first depends on where play was begun. The second is possible only without a seat, when
      // the phone recorded in `leftOn` differs from the one that asks.
      const begunElsewhere = isBegunElsewhere(table, player, use);
      const leftElsewhere = !seatOf(table, player.id) && isDifferentPhone(use.phone, table.leftOn?.[player.id]);
      return {
        table: {
          ...tableRecord(tables, table, player),
          ...(begunElsewhere && { begunElsewhere }),
          ...(leftElsewhere && { leftElsewhere }),
        },
      };
    }),
  );
  app.post(
    '/v1/tables',
    requireSignIn(service, (player, request) => {
      const bots = bodyFields(request.body).bots === true;
      return tableResponse(
        tables.create(player, readWishes(request.body), bots, phoneAndTimeOfRequest(request)),
        player,
      );
    }),
  );
  app.post(
    '/v1/tables/:id/join',
    requireSignIn(service, (player, request) => {
      const { password, games } = bodyFields(request.body);
      // Unlike the list of tables, which assumes every game when none is named, joining without a
      // list assumes only okey101.
      const knownGames = Array.isArray(games) ? games : ['okey101'];
      tables.join(player, idOf(request), limitedText(password, 64), knownGames, phoneAndTimeOfRequest(request));
      return {};
    }),
  );
  app.post(
    '/v1/tables/:id/ready',
    requireSignIn(service, (player, request) => {
      const { ready, stake } = bodyFields(request.body);
      // Only an explicit `false` takes readiness back, so an empty body means ready. The stake is
      // handed on as it came, unchecked at this point.
      tables.setReady(player, idOf(request), ready !== false, phoneAndTimeOfRequest(request), stake);
      return {};
    }),
  );
  app.post(
    '/v1/tables/:id/seat',
    requireSignIn(service, (player, request) => {
      // `??` keeps seat 0, which is a valid seat.
      const seat = parseIntegerInRange(bodyFields(request.body).seat, 0, 20) ?? refuse(422, 'seat_invalid');
      tables.changeSeat(player, idOf(request), seat);
      return {};
    }),
  );
  app.post(
    '/v1/tables/:id/bots',
    requireSignIn(service, (player, request) =>
      tableResponse(tables.fillWithBots(player, idOf(request), phoneAndTimeOfRequest(request)), player),
    ),
  );
  app.post(
    '/v1/tables/:id/settings',
    requireSignIn(service, (player, request) => {
      const { table, changed } = tables.change(player, idOf(request), readWishes(request.body));
      return { ...tableResponse(table, player), changed };
    }),
  );
  app.post(
    '/v1/tables/:id/start',
    requireSignIn(service, (player, request) => {
      tables.start(player, idOf(request));
      // Read after the call, so the answer has the balance as starting the game left it.
      return { chips: player.chips };
    }),
  );
  app.post(
    '/v1/tables/:id/leave',
    requireSignIn(service, (player, request) => {
      // Anything but a real `true` counts as leaving without abandoning.
      const abandon = bodyFields(request.body).abandon === true;
      tables.leave(player, idOf(request), abandon, playIdIn(request), phoneAndTimeOfRequest(request));
      return { chips: player.chips };
    }),
  );

  app.post(
    '/v1/games/result',
    requireSignIn(service, (player, request) => {
      const { tableId, result, matchId } = bodyFields(request.body);
      if (!isOneOf(result, ['win', 'lose', 'draw'])) return refuse(422, 'result_invalid');
      // Ignore the result of a match without a table. The service has taken no stake for it, and can't verify it.
      if (!tableId) return { ok: true, chips: player.chips };
      // The outcome is only what this phone claims. The match and play ids go along with it, so
      // that `Tables` can tell which game is meant.
      const phoneResult = { outcome: result, matchId: limitedText(matchId), playId: playIdIn(request) };
      return tables.report(player, limitedText(tableId), phoneResult, phoneAndTimeOfRequest(request));
    }),
  );

  // Shared by the list of possible guests and the invitation itself, so both refuse under the same
  // conditions: the player must sit at the table, and its game must be neither starting nor
  // running.
  const tableToInviteTo = (player: Account, id: string) => {
    const table = tables.get(id);
    if (!seatOf(table, player.id)) refuse(403, 'not_seated');
    if (isStartingOrPlaying(table)) refuse(409, 'table_locked');
    return table;
  };
  app.get(
    '/v1/tables/:id/invitable',
    requireSignIn(service, (player, request) => {
      const table = tableToInviteTo(player, idOf(request));
      // Watchers hear of it before the list is made. `inviting` is optional, so those without it
      // are skipped.
      for (const watcher of tables.watchers) watcher.inviting?.(table);
      // Offers followers who are neither barred nor seated. Those already invited stay in the list
      // but are marked. Subtracting the flags as 1 and 0 puts players who are online first, and
      // the stable sort keeps the order of followers within both groups.
      const users = followersOf(service, player.id)
        .filter((other) => !tables.isBarred(other, table) && !seatOf(table, other.id))
        .map((other) => ({ ...shortUserRecord(other), invited: table.awaited?.includes(other.id) ?? false }))
        .sort((a, b) => Number(b.online) - Number(a.online));
      return { users, seatsLeft: table.seatTotal - table.seats.length };
    }),
  );
  app.post(
    '/v1/tables/:id/invite',
    requireSignIn(service, (player, request) => {
      const table = tableToInviteTo(player, idOf(request));
      if (table.seats.length >= table.seatTotal) refuse(409, 'table_full');
      const guest = findPlayerOrRefuse(service, bodyFields(request.body).userId);
      if (tables.isBarred(guest, table)) refuse(403, 'blocked');
      // The guest must follow the player who invites. This repeats the condition of the list
      // above, because a request can name anyone.
      if (!guest.following.includes(player.id)) refuse(403, 'not_follower');
      const { awaited = [] } = table;
      // A repeated invitation succeeds without doing anything, so the guest isn't invited twice
      // and watchers aren't told again.
      if (awaited.includes(guest.id)) return {};
      // Assigns a new array, because `awaited` may be the default `[]`, which doesn't belong to
      // the table. Pushing to that would lose the guest.
      table.awaited = [...awaited, guest.id];
      tables.invite(table, player, guest);
      // Comes after the change to `awaited`, so that the write it asks for includes the new guest.
      service.changed();
      for (const watcher of tables.watchers) watcher.invited?.(table, guest.id);
      return {};
    }),
  );
}
