/*
 * Turns the lobby's table into a running game and tells the caller whether one started. New game
 * types go to a server session with whoever sits there. The other types need four players and
 * become either a classic okey game or a 101 hand dealt here. Each path clears the lobby through
 * `enterGame`, and the 101 path reads the old `game` record before that call replaces it. The
 * stake is paid in the background.
 */
import { api } from '../../../core/api';
import { OG_URL } from '../../../core/buildConfig';
import { isNewGame, normalizeGameKey, normalizeOptions } from '../../../core/catalog';
import { startGameSession } from '../../../core/gameSession';
import { onlineAuth } from '../../../core/onlineConnection';
import type { Table, User } from '../../../core/records';
import { storeGuards } from '../../../core/storeGuards';
import { okeyFormatOf, okeyStartOf, startOkeyGame } from '../../okey/play/session';
import { pickBotSkill } from '../rules/bots';
import { dealHand } from './deal';
import type { Store } from './moves';
import { startOnlineGame, wantsOnlineTable } from './online';
import { type GameRecord, gameWithoutTiles, isServerTable } from './record';
import { resetBotChain, wakeStarter } from './turns';

/** Starts the game of the lobby that the player sits in. False leaves the lobby as it is, for a later try. */
export function startGameFromLobby(store: Store, fillBots = false): boolean {
  if (fillBots) store.get().fillLobbyWithBots();
  const { lobbyTable: table } = store.get();
  if (!table) return false;
  if (isNewGame(table.gameType)) return startServerGame(store, table);

  const seated = seatPlayers(store, table);
  if (!seated) return false;
  if (table.gameType === 'okey') startClassicGame(store, table, seated);
  else start101Game(store, table, seated);
  postStart(store, table.id);
  return true;
}

/** The table leaves the lists, and with it the lobby. */
function enterGame(store: Store, table: Table, game?: GameRecord | null): void {
  // An omitted `game` leaves the store's record alone, null clears it, and a record replaces it.
  store.set(({ tables }) => ({
    tables: tables.filter(({ id }) => id !== table.id),
    lobbyTable: null,
    lobbyReady: {},
    ...(game !== undefined && { game }),
  }));
  resetBotChain();
}

function startServerGame(store: Store, table: Table): boolean {
  const { user } = store.get();
  // The player's lobby entry is swapped for the store's own `user` object, so `includes(user)`
  // finds it by identity. Without a seat nothing is swapped, and the start is refused with the
  // lobby intact.
  const roster = table.players.map((player) => (player.id === user.id ? user : player));
  if (!isServerTable(table.id) || !roster.includes(user)) return false;
  const gameType = normalizeGameKey(table.gameType);
  enterGame(store, table, {
    ...gameWithoutTiles(table),
    gameType,
    online: true,
    phase: 'playing',
    mode: 'TEK',
    tableName: table.name,
    startedAt: Date.now(),
  });
  startGameSession({
    tableId: table.id,
    tableName: table.name,
    gameType,
    stake: table.stake,
    options: normalizeOptions(gameType, table.options),
    roster,
    url: OG_URL,
    auth: onlineAuth,
  });
  postStart(store, table.id);
  return true;
}

/** Someone whose seat isn't known sits after everyone else. */
const LAST_SEAT = 9;

/** The four players in turn order, the local one first; null while the table isn't full. */
function seatPlayers(store: Store, table: Table): User[] | null {
  const { user } = store.get();
  let { players } = table;
  if (!players.some((player) => player.id === user.id)) players = [user, ...players].slice(0, 4);
  if (players.length < 4) return null;
  const seatOf = new Map(Object.entries(table.seatOf ?? {}));
  const seat = (player: User) => seatOf.get(player.id) ?? LAST_SEAT;
  // Sorts a copy, because `sort` works in place and would reorder the store's table.
  const inOrder = table.seatOf ? [...players].sort((a, b) => seat(a) - seat(b)) : players;
  const mine = inOrder.findIndex((player) => player.id === user.id);
  // Rotates the order to begin with the player: from [a, b, me, c], `mine` is 2 and the result is
  // [me, c, a, b].
  return [user, ...inOrder.slice(mine + 1), ...inOrder.slice(0, mine)].slice(0, 4);
}

const playsOnline = (store: Store, table: Table, seated: User[]) =>
  isServerTable(table.id) && wantsOnlineTable(store.get().appSettings, seated);

function startClassicGame(store: Store, table: Table, seated: User[]): void {
  const { game } = store.get();
  // `||` also skips a round count of 0, while `??` below keeps a stake of 0.
  const rounds = table.rounds || game?.maxRounds;
  enterGame(store, table);
  startOkeyGame({
    tableId: table.id,
    tableName: table.name,
    stake: game?.stake ?? table.stake,
    startScore: okeyStartOf(rounds),
    format: okeyFormatOf(rounds),
    roster: seated,
    online: playsOnline(store, table, seated),
    url: OG_URL,
    auth: onlineAuth,
  });
}

function start101Game(store: Store, table: Table, seated: User[]): void {
  const { game: placeholder, appSettings } = store.get();
  const starter = Math.floor(Math.random() * 4);
  // Seats 1 to 3 get a skill even if a person sits there, because `adoptAbandonedSeats` can later
  // hand the seat to a bot without picking one.
  const seats = seated.map((user, seat) => ({
    user,
    score: 0,
    isBot: user.id.startsWith('bot'),
    ...(seat > 0 && { botSkill: pickBotSkill(appSettings.bot_level, Math.random) }),
  }));
  // Dealt before it is decided where the match is played, so that `onFail` can fall back on the
  // same hand.
  const game: GameRecord = {
    ...dealHand(seats, starter),
    tableId: table.id,
    round: 1,
    maxRounds: placeholder?.maxRounds || 1,
    stake: placeholder?.stake ?? table.stake,
    mode: placeholder?.mode ?? table.mode,
    tableName: table.name,
  };
  if (!playsOnline(store, table, seated)) {
    enterGame(store, table, game);
    wakeStarter(store, starter);
    return;
  }
  // Null empties the slot, so a game that `onFail` finds there was put in later and must not be
  // overwritten.
  enterGame(store, table, null);
  startOnlineGame(store, {
    url: OG_URL,
    auth: onlineAuth,
    tableId: table.id,
    roster: seated,
    // Without the game server the same deal is played here.
    onFail: () => {
      if (store.get().game) return;
      store.set({ game: { ...game, startedAt: Date.now() } });
      resetBotChain();
      wakeStarter(store, starter);
    },
  });
}

/** Pays the stake. The match goes on without the answer. */
async function postStart(store: Store, tableId: string): Promise<void> {
  if (!isServerTable(tableId)) return;
  const player = store.get().user.id;
  // A failed request leaves `chips` undefined, which fails the finite check below, so the balance
  // stays as it is.
  const chips = (await api.startTable(tableId).catch(() => null))?.chips;
  // Read again after the wait, so that newer changes to the user survive and an answer for a
  // different user is dropped.
  const { user } = store.get();
  if (!Number.isFinite(chips) || user.id !== player) return;
  storeGuards.balance += 1;
  store.set({ user: { ...user, chips: Number(chips) } });
}
