import { AppAlert } from '../../alert';
import { OG_URL } from '../../buildConfig';
import { isNewGame, normalizeGameKey, normalizeOptions } from '../../catalog';
import { ownPropertyOf, seatsOf } from '../../lookup';
import { api } from '../../service/api';
import { startGameSession, stopGameSession, useGameSession } from '../../service/gameSession';
import { getAccessToken, markBalanceStale } from '../../service/http';
import { onlineAuth } from '../../service/onlineConnection';
import { isRetryable } from '../../service/refusal';
import {
  type CurrentGame,
  countHumanPlayers,
  createLobbyGame,
  isOtherMatch,
  isPhoneBotMatch,
  isServerTable,
} from '../currentGame';
import { isBot, mapTable, readyFlagsOf, type Table, type User } from '../records';
import { balanceResponseReceiver, refreshOwnUser, stillSignedInGuard } from '../staleResponses';
import type { GameStartOptions, Store, StoreState } from '../storeTypes';
import { stopPlaySession } from './leaveGame';
import { createMatchListener } from './matchListener';
import type { PhoneMatchActionsByGame } from './phoneGame';
import { explainTooFewChips } from './tooFewChips';

const FIRST_PAUSE_MS = 2000;
const MAX_PAUSE_MS = 30_000;

/** Starts the match of the player's lobby. If that isn't possible, returns false and keeps the lobby open. */
export function startGameFromLobby(
  store: Store,
  games: PhoneMatchActionsByGame,
  { fillBots = false, isUnderWay = false }: GameStartOptions = {},
): boolean {
  if (fillBots) store.getState().fillLobbyWithBots();
  const { lobbyTable: table } = store.getState();
  if (!table) return false;
  const hasStarted = isNewGame(table.gameType)
    ? startServerGame(store, table)
    : startPhoneGame(store, games, table, isUnderWay);
  if (hasStarted) void payStake(store, games, table.id);
  return hasStarted;
}

/** Closes the lobby and removes its table from the list. */
const leaveLobby = (store: Store, table: Table) =>
  store.setState(({ tables }) => ({
    tables: tables.filter(({ id }) => id !== table.id),
    lobbyTable: null,
    lobbyReady: {},
  }));

function startServerGame(store: Store, table: Table): boolean {
  const { user } = store.getState();
  const roster = table.players.map((player) => (player.id === user.id ? user : player));
  if (!isServerTable(table.id) || !roster.includes(user)) return false;
  const gameType = normalizeGameKey(table.gameType);
  leaveLobby(store, table);
  store.setState({
    game: {
      ...createLobbyGame(table, 1),
      gameType,
      online: true,
      phase: 'playing',
      mode: 'TEK',
      tableName: table.name,
      startedAt: Date.now(),
    },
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
    follow(listener, connect) {
      const hasResults = () => useGameSession.getState().end !== null;
      return createMatchListener(store, { tableId: table.id, connect, hasResults }, listener);
    },
  });
  return true;
}

function startPhoneGame(store: Store, games: PhoneMatchActionsByGame, table: Table, isUnderWay: boolean): boolean {
  const phoneGame = games[normalizeGameKey(table.gameType)];
  const seated = seatPlayers(store, table);
  if (!phoneGame || !seated) return false;
  const { game, appSettings } = store.getState();
  leaveLobby(store, table);
  phoneGame.start({
    table,
    seated,
    stake: game?.stake ?? table.stake,
    maxRounds: game?.maxRounds || table.rounds || 1,
    mode: game?.mode ?? table.mode,
    online: isServerTable(table.id) && wantsOnlineTable(appSettings, seated, isUnderWay),
    isUnderWay,
  });
  return true;
}

/** Seat number for players whose seat isn't known. It is higher than any at a table of four. */
const UNKNOWN_SEAT = 9;

/** Returns the four players in turn order, the local one first, or null if the table isn't full. */
function seatPlayers(store: Store, table: Table): User[] | null {
  const { user } = store.getState();
  let { players } = table;
  if (!players.some((player) => player.id === user.id)) players = [user, ...players].slice(0, 4);
  if (players.length < 4) return null;
  const seatOf = new Map(Object.entries(table.seatOf ?? {}));
  const seat = (player: User) => seatOf.get(player.id) ?? UNKNOWN_SEAT;
  const inOrder = table.seatOf ? [...players].sort((a, b) => seat(a) - seat(b)) : players;
  const ownIndex = inOrder.findIndex((player) => player.id === user.id);
  return [user, ...inOrder.slice(ownIndex + 1), ...inOrder.slice(0, ownIndex)].slice(0, 4);
}

/**
 * Whether the service runs, or may run, a table's match of 101 or Okey. Depending on the settings, it runs all matches,
 * none, or those with at least two people. With the last setting, it may also run a match against bots that had already
 * begun, because the people who began it may have left.
 */
export function wantsOnlineTable(settings: StoreState['appSettings'], players: User[], isUnderWay = false): boolean {
  if (!getAccessToken()) return false;
  const engine = Number(settings.online_engine ?? 0);
  return engine === 2 || (engine === 1 && (isUnderWay || countHumanPlayers(players) >= 2));
}

/**
 * Reports the start to the service, which takes the stake unless it already has. Ends the match again if the service
 * has called it off.
 */
async function payStake(store: Store, games: PhoneMatchActionsByGame, tableId: string): Promise<void> {
  if (!isServerTable(tableId)) return;
  const isStillSignedIn = stillSignedInGuard();
  const isOpen = () => {
    const { game, lobbyTable } = store.getState();
    // After a short match, the player may already be in the same table's lobby, waiting for the next one.
    const isAtTable = !lobbyTable && game?.tableId === tableId;
    return isStillSignedIn() && isAtTable && !hasBeenPlayed(game);
  };
  if (await reportStart(store, tableId, isOpen)) await returnToLobbyIfCalledOff(store, games, tableId, isOpen);
}

/**
 * Returns the player to the lobby if the table is waiting for players again, for example because the service has called
 * the match off. If they no longer count as ready, a dialog tells them, unless `knowsWhy` is set.
 */
export async function returnToLobbyIfCalledOff(
  store: Store,
  games: PhoneMatchActionsByGame,
  tableId: string,
  isOpen: () => boolean,
  knowsWhy = false,
): Promise<void> {
  const withdrawn = await findWithdrawnStart(store, tableId);
  if (!withdrawn || !isOpen()) return;
  // Don't call `leaveGame`, because the player keeps the seat in the lobby.
  stopGameSession();
  stopPlaySession(store, games);
  store.getState().restoreLobby(withdrawn.table);
  if (!withdrawn.isReady && !knowsWhy) void explainWhyNoLongerReady(store, withdrawn.table, true);
}

/**
 * Call this when the player no longer counts as ready. If they have too few chips for the stake, a dialog says so. They
 * may have spent the chips in another window. If they have enough chips and `wasStarting` is set, a dialog says that
 * the match hasn't begun.
 */
export async function explainWhyNoLongerReady(store: Store, { id, stake }: Table, wasStarting: boolean): Promise<void> {
  // The service may have refunded the stake, so load the balance.
  await refreshOwnUser(store);
  const { lobbyTable, lobbyReady, user } = store.getState();
  // On a slow connection, the player may be ready again by now.
  if (lobbyTable?.id !== id || ownPropertyOf(lobbyReady, user.id)) return;
  if (user.chips < stake) await explainTooFewChips(store, stake);
  else if (wasStarting) AppAlert.alert('Maç başlamadı', 'Oynamak için yeniden hazır ol.');
}

/**
 * Reports that the match has started. If the service can't be reached, tries again after a pause, as long as `isOpen`
 * returns true. Resolves to true once the service has accepted the report. It may have called the match off by then, so
 * callers have to check that.
 */
async function reportStart(store: Store, tableId: string, isOpen: () => boolean): Promise<boolean> {
  for (let pause = FIRST_PAUSE_MS; ; pause = Math.min(MAX_PAUSE_MS, 2 * pause)) {
    const applyBalance = balanceResponseReceiver(store);
    try {
      applyBalance((await api.startTable(tableId)).chips);
      return true;
    } catch (error) {
      if (!isRetryable(error)) return false;
    }
    await new Promise((resolve) => setTimeout(resolve, pause));
    if (!isOpen()) return false;
  }
}

/**
 * Whether the match was played to its end or, in a game that runs only on the service, has at least begun. A short
 * match may be over before the service responds to its start. The table is then waiting again because the match is
 * over, not because it was called off.
 */
const hasBeenPlayed = (game: CurrentGame | null): boolean =>
  useGameSession.getState().view !== null || (game?.matchOver === true && game.players.length > 0);

/**
 * Checks whether the service has withdrawn the start. Returns the table if it is waiting again, for example because
 * somebody left it or spent the stake during the countdown, or because the service was stopped. `isReady` is false if
 * the player no longer counts as ready there.
 */
async function findWithdrawnStart(store: Store, tableId: string): Promise<{ table: Table; isReady: boolean } | null> {
  const record = (await api.table(tableId).catch(() => null))?.table;
  // A captive portal's response contains no table.
  if (!record || seatsOf(record).length === 0) return null;
  const table = mapTable(record);
  updatePlayId(store, table);
  const isWaiting = (table.status === 'waiting' || table.status === 'full') && !record.startsAt;
  const ready = readyFlagsOf(record);
  const isStarting =
    table.players.length >= table.maxPlayers && table.players.every((player) => isBot(player) || ready[player.id]);
  return isWaiting && !isStarting ? { table, isReady: ownPropertyOf(ready, store.getState().user.id) !== false } : null;
}

/**
 * Updates the `playId` of the match. If a player cancels the countdown and then gets ready again, the service starts a
 * match with a new id, which a slow phone may miss. With the old id, the service would ignore that phone's request to
 * leave the match. A tile match against bots keeps its id, because the phone may have dealt it itself.
 */
function updatePlayId(store: Store, table: Table): void {
  const { game } = store.getState();
  if (game?.tableId !== table.id || game.matchOver || isPhoneBotMatch(table) || !isOtherMatch(game, table)) return;
  store.setState({ game: { ...game, playId: table.playId } });
  // The service may have reported the balance before the stake was paid, so the phone's balance may be outdated.
  markBalanceStale();
}
