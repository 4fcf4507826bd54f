import { AppAlert } from '../../alert';
import { OG_URL } from '../../buildConfig';
import { isNewGame, normalizeGameKey, normalizeOptions } from '../../catalog';
import { own, seatsOf } from '../../lookup';
import { api } from '../../service/api';
import { startGameSession, stopGameSession, useGameSession } from '../../service/gameSession';
import { doubtBalance, getAccessToken } from '../../service/http';
import { onlineAuth } from '../../service/onlineConnection';
import { mayPassLater } from '../../service/refusal';
import { expectBalance, refreshOwnRecord, stillPlaying } from '../lateAnswers';
import { isBot, mapTable, readyFlags, type Table, type User } from '../records';
import type { AppState, GameStartOptions, Store } from '../storeTypes';
import { gameInLobby, isAmongBots, isOtherMatch, isServerTable, peopleAmong, type TableGame } from '../tableGame';
import { followMatch } from './followMatch';
import { stopPlaySession } from './leaveGame';
import type { PhoneGames } from './phoneGame';
import { tellTooFewChips } from './tooFewChips';

const FIRST_PAUSE_MS = 2000;
const LONGEST_PAUSE_MS = 30_000;

/** Starts the game of the lobby that the player sits in. False leaves the lobby as it is, for a later try. */
export function startGameFromLobby(
  store: Store,
  games: PhoneGames,
  { fillBots = false, isUnderWay = false }: GameStartOptions = {},
): boolean {
  if (fillBots) store.getState().fillLobbyWithBots();
  const { lobbyTable: table } = store.getState();
  if (!table) return false;
  const hasStarted = isNewGame(table.gameType)
    ? startServerGame(store, table)
    : startPhoneGame(store, games, table, isUnderWay);
  if (hasStarted) void postStart(store, games, table.id);
  return hasStarted;
}

/** The table leaves the lists, and with it the lobby. */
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
      ...gameInLobby(table, 1),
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
      return followMatch(store, { tableId: table.id, connect, hasResults }, listener);
    },
  });
  return true;
}

function startPhoneGame(store: Store, games: PhoneGames, table: Table, isUnderWay: boolean): boolean {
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

/** Someone whose seat isn't known sits after everyone else. */
const LAST_SEAT = 9;

/** The four players in turn order, the local one first; null while the table isn't full. */
function seatPlayers(store: Store, table: Table): User[] | null {
  const { user } = store.getState();
  let { players } = table;
  if (!players.some((player) => player.id === user.id)) players = [user, ...players].slice(0, 4);
  if (players.length < 4) return null;
  const seatOf = new Map(Object.entries(table.seatOf ?? {}));
  const seat = (player: User) => seatOf.get(player.id) ?? LAST_SEAT;
  const inOrder = table.seatOf ? [...players].sort((a, b) => seat(a) - seat(b)) : players;
  const mine = inOrder.findIndex((player) => player.id === user.id);
  return [user, ...inOrder.slice(mine + 1), ...inOrder.slice(0, mine)].slice(0, 4);
}

/**
 * Whether a table's match is played on the service: always, never, or when people would meet there. Of a match that is
 * under way only the service knows; those who began it may have left since.
 */
export function wantsOnlineTable(settings: AppState['appSettings'], players: User[], isUnderWay = false): boolean {
  if (!getAccessToken()) return false;
  const engine = Number(settings.online_engine ?? 0);
  return engine === 2 || (engine === 1 && (isUnderWay || peopleAmong(players) >= 2));
}

/** Pays the stake. The match goes on without the answer, unless there is to be none. */
async function postStart(store: Store, games: PhoneGames, tableId: string): Promise<void> {
  if (!isServerTable(tableId)) return;
  const isHere = stillPlaying();
  const isOpen = () => {
    const { game, lobbyTable } = store.getState();
    // After a short match the player may wait in the same table's lobby for the next one.
    const isAtTable = !lobbyTable && game?.tableId === tableId;
    return isHere() && isAtTable && !hasBeenPlayed(game);
  };
  if (await tellStart(store, tableId, isOpen)) await returnWhenCalledOff(store, games, tableId, isOpen);
}

/** Leads back to the lobby when the service has called the match off. Whoever `knowsWhy` is not told again. */
export async function returnWhenCalledOff(
  store: Store,
  games: PhoneGames,
  tableId: string,
  isOpen: () => boolean,
  knowsWhy = false,
): Promise<void> {
  const withdrawn = await lookAtStart(store, tableId);
  if (!withdrawn || !isOpen()) return;
  // The service isn't told: there is no match to leave, and the seat in the lobby shall stay.
  stopGameSession();
  stopPlaySession(store, games);
  store.getState().restoreLobby(withdrawn.table);
  if (!withdrawn.isReady && !knowsWhy) void tellWhyUnready(store, withdrawn.table, true);
}

/**
 * Says why the player counts as ready no longer: the stake is spent, perhaps in another window, or the service was stopped
 * when the match `wasStarting`.
 */
export async function tellWhyUnready(store: Store, { id, stake }: Table, wasStarting: boolean): Promise<void> {
  // A stake that was paid has come back.
  await refreshOwnRecord(store);
  const { lobbyTable, lobbyReady, user } = store.getState();
  // On a slow line the player may have got ready again meanwhile.
  if (lobbyTable?.id !== id || own(lobbyReady, user.id)) return;
  if (user.chips < stake) await tellTooFewChips(store, stake);
  else if (wasStarting) AppAlert.alert('Maç başlamadı', 'Oynamak için yeniden hazır ol.');
}

/** A service that was out of reach may have called the match off: it is asked until it answers, as long as the match is open. */
async function tellStart(store: Store, tableId: string, isOpen: () => boolean): Promise<boolean> {
  for (let pause = FIRST_PAUSE_MS; ; pause = Math.min(LONGEST_PAUSE_MS, 2 * pause)) {
    const takeBalance = expectBalance(store);
    try {
      takeBalance((await api.startTable(tableId)).chips);
      return true;
    } catch (error) {
      if (!mayPassLater(error)) return false;
    }
    await new Promise((resolve) => setTimeout(resolve, pause));
    if (!isOpen()) return false;
  }
}

/** After a short match, or a slow answer, the table waits again because everything has been played. */
const hasBeenPlayed = (game: TableGame | null): boolean =>
  useGameSession.getState().view !== null || (game?.matchOver === true && game.players.length > 0);

/**
 * Looks what has become of the start. Gives the table if it waits again because somebody has left it, or spent the stake,
 * during the countdown, or because the service was stopped; with it, whether the player still counts as ready there.
 */
async function lookAtStart(store: Store, tableId: string): Promise<{ table: Table; isReady: boolean } | null> {
  const record = (await api.table(tableId).catch(() => null))?.table;
  // A page of the network's own is no table.
  if (!record || seatsOf(record).length === 0) return null;
  const table = mapTable(record);
  takeName(store, table);
  const isWaiting = (table.status === 'waiting' || table.status === 'full') && !record.startsAt;
  const ready = readyFlags(record);
  const isStarting =
    table.players.length >= table.maxPlayers && table.players.every((player) => isBot(player) || ready[player.id]);
  return isWaiting && !isStarting ? { table, isReady: own(ready, store.getState().user.id) !== false } : null;
}

/**
 * Somebody can take "ready" back in the countdown and give it again, and a slow phone hears nothing of it. Under the name of
 * the first countdown its player could never leave the match. One that the phone deals by itself keeps the name it has.
 */
function takeName(store: Store, table: Table): void {
  const { game } = store.getState();
  if (game?.tableId !== table.id || game.matchOver || isAmongBots(table) || !isOtherMatch(game, table)) return;
  store.setState({ game: { ...game, playId: table.playId } });
  // The stake was paid after the service had told of the balance.
  doubtBalance();
}
