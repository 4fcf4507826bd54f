import { AppAlert } from '../../alert';
import { appCallbacks } from '../../appCallbacks';
import { type GameKey, isNewGame, normalizeGameKey, normalizeOptions, seatCount } from '../../catalog';
import { leaveLobbyScreen } from '../../navigation';
import { api, PLAY_ID_WITHOUT_MATCH } from '../../service/api';
import { type GameSessionState, stopGameSession, useGameSession } from '../../service/gameSession';
import { serverRematch } from '../../service/onlineConnection';
import { mockUsers } from '../builtIns';
import { type CurrentGame, createLobbyGame, isInMatch, isMatchRunning, isServerTable } from '../currentGame';
import { isBot, mapTable, type Table, type User } from '../records';
import { refreshOwnUser, stillSignedInGuard } from '../staleResponses';
import type { NewTableRequest, Store, StoreState, TableStoreActions } from '../storeTypes';
import { leaveGame, stopPlaySession } from './leaveGame';
import { cancelLeave, hasDueLeaveOrResult, leaveSeat } from './pendingReports';
import type { PhoneMatchActionsByGame } from './phoneGame';
import { expectReopen } from './reopenWait';
import { createSeatRequests, requestJoin } from './seatRequests';
import { returnToLobbyIfCalledOff, startGameFromLobby } from './startGame';
import { tableRefusalResult } from './tableFailures';
import { explainSeatRefusal } from './tooFewChips';

/** The reasons for a refused seat that `createTable` passes on. All others become "error". */
const NEW_TABLE_REFUSALS = new Set<string | undefined>(['seated', 'chips', 'playing', 'left']);

/**
 * Asks the player whether to leave their lobby for another table. Aborting `signal` closes the question and resolves to
 * false.
 */
export function confirmSwitchTable(signal?: AbortSignal): Promise<boolean> {
  return new Promise((resolve) => {
    AppAlert.alert(
      'Başka bir masadasın',
      'Bir masanın lobisinde oturuyorsun. Oradan kalkıp bu masaya geçilsin mi?',
      [
        { text: 'Masama dön', style: 'cancel', onPress: () => resolve(false) },
        { text: 'Masaya geç', onPress: () => resolve(true) },
      ],
      { cancelable: true, onDismiss: () => resolve(false), signal },
    );
    signal?.addEventListener('abort', () => resolve(false));
  });
}

/**
 * Returns the request for a new table. `mode` and `rounds` are always the same for games that run only on the service.
 * Those games have `options` instead.
 */
function requestOf(request: NewTableRequest, { user, ranks }: Pick<StoreState, 'user' | 'ranks'>) {
  const { stake, gameType, options, password } = request;
  const serverGame = isNewGame(gameType) ? (gameType as GameKey) : null;
  const isPrivate = Boolean(request.isPrivate);
  const rank = ranks.find(({ code }) => code === user.rank)?.label;
  const namePrefix = [user.city, rank].filter(Boolean).join(' ') || 'Masa';
  return {
    serverGame,
    body: {
      stake,
      mode: serverGame || gameType === 'okey' ? ('TEK' as const) : request.mode,
      rounds: serverGame ? 1 : request.rounds,
      name: request.name?.trim() || `${namePrefix} #${1 + Math.floor(Math.random() * 90)}`,
      isPrivate,
      ...(isPrivate && password && { password }),
      ...(gameType === 'okey' && { gameType }),
      ...(serverGame && { gameType: serverGame, options: normalizeOptions(serverGame, options) }),
    },
  };
}

/** Whether the player stayed until the end. The seat of a player who leaves goes to a bot or stays empty. */
function hasStayed({ view }: GameSessionState, { id }: User): boolean {
  type Seats = { id: string; left?: boolean }[];
  const { players, seats = players } = (view ?? {}) as { players?: Seats; seats?: Seats };
  return !seats || seats.some((seat) => seat.id === id && !seat.left);
}

export function createTableActions(store: Store, games: PhoneMatchActionsByGame): TableStoreActions {
  const { getState: get, setState: set } = store;
  const isPlaying = () => isInMatch(get());

  /**
   * Seats the player in the table's lobby and stores the list of tables, which contains this one. Pass `playId` if the
   * player returns to a running match, unless it runs on another phone. With `playId`, leaving the lobby counts as
   * leaving that match.
   */
  const enterLobby = (table: Table, maxRounds: number, tables: Table[], playId?: number) => {
    const { game } = get();
    // The store still has another table. The player must have lost their seat there, because the service gives nobody
    // two.
    if (game && game.tableId !== table.id) stopPlaySession(store, games);
    cancelLeave(store, table.id);
    set({
      tables,
      lobbyTable: table,
      // The lobby's polls load the ready flags of the others.
      lobbyReady: { [get().user.id]: false },
      game: { ...createLobbyGame(table, maxRounds), playId },
    });
  };

  /** The table of the last match that was started from a lobby, as it was in that lobby. */
  let playedTable: Table | null = null;

  const { prepareSeatRequest, findUnconfirmedTable } = createSeatRequests(store);

  /** Closes the dialog of `leaveLobbyFor`. Aborted when the match of the player's lobby starts. */
  let switchQuestion = new AbortController();

  /**
   * Asks players who are in a lobby whether to leave it, and leaves it if they agree. Returns "free" if they are in no
   * lobby now, and "stay" if they want to stay. Other things can happen while they decide: "over" means that their
   * lobby's match has started, or that they wanted to stay in a lobby that has closed; "busy" means that they are in
   * another match or lobby.
   */
  const leaveLobbyFor = async (): Promise<'free' | 'stay' | 'busy' | 'over'> => {
    const previousId = get().lobbyTable?.id;
    if (!previousId) return 'free';
    switchQuestion = new AbortController();
    const { signal } = switchQuestion;
    const hasAgreed = await confirmSwitchTable(signal);
    if (signal.aborted) return 'over';
    const currentId = get().lobbyTable?.id;
    if (isPlaying() || (currentId && currentId !== previousId)) return 'busy';
    if (!hasAgreed) return currentId ? 'stay' : 'over';
    if (currentId) {
      get().leaveGame();
      // Close the screen. Otherwise, it would show the next lobby with the message that the player was writing in this
      // one.
      leaveLobbyScreen();
    }
    return 'free';
  };

  /** Returns the settings of the finished match, for the next one. */
  const settingsOf = (game: CurrentGame) => {
    const serverGame = isNewGame(game.gameType) ? normalizeGameKey(game.gameType) : null;
    const isClassic = game.gameType === 'okey';
    return {
      serverGame,
      isClassic,
      options: serverGame ? normalizeOptions(serverGame, useGameSession.getState().options) : undefined,
      mode: serverGame || isClassic ? 'TEK' : game.mode || 'TEK',
      stake: Math.max(0, game.stake || 0),
    } as const;
  };

  /** Returns to the lobby of the same table, which the service should reopen for the people who haven't left. */
  const returnToLobby = (game: CurrentGame, rounds?: number) => {
    const { user } = get();
    const { serverGame, isClassic, options, mode, stake } = settingsOf(game);
    const session = useGameSession.getState();
    const people = serverGame
      ? Object.values(session.roster).filter((player) => !isBot(player) && hasStayed(session, player))
      : game.players.filter((seat) => !seat.isBot).map((seat) => seat.user);
    stopPlaySession(store, games);
    // The service may not have reported the match's gains yet.
    void refreshOwnUser(store);
    expectReopen(game.tableId);
    const last = playedTable?.id === game.tableId ? playedTable : null;
    const { isPrivate } = last ?? game;
    get().restoreLobby({
      id: game.tableId,
      name: game.tableName || 'Masa',
      city: user.city,
      rankTier: user.rank,
      mode,
      stake,
      players: people.length > 0 ? people.map((player) => (player.id === user.id ? user : player)) : [user],
      maxPlayers: serverGame && options ? seatCount(serverGame, options) : 4,
      status: 'waiting',
      rounds: rounds ?? game.maxRounds,
      gameType: serverGame ?? (isClassic ? 'okey' : 'okey101'),
      ...(options && { options }),
      ...(isPrivate && { isPrivate, hasPassword: true }),
      // Keeps the seats in place and the owner's buttons with the owner until the service responds.
      ...(last && { password: last.password, ownerId: last.ownerId, seatOf: last.seatOf }),
    });
  };

  /** Leaves the table and opens a new one of the same kind. */
  const openAnother = async (game: CurrentGame, rounds?: number): Promise<boolean> => {
    const { serverGame, isClassic, options, mode, stake } = settingsOf(game);
    const privateTable = playedTable?.id === game.tableId && playedTable.isPrivate ? playedTable : null;
    get().leaveGame();
    const opened = await get().createTable({
      stake,
      rounds: isClassic ? rounds || game.maxRounds || 20 : Math.max(1, game.maxRounds || 1),
      mode,
      name: game.tableName,
      ...(privateTable?.password && { isPrivate: true, password: privateTable.password }),
      ...(isClassic && { gameType: 'okey' }),
      ...(serverGame && { gameType: serverGame, options }),
    });
    if (!opened.ok && opened.reason !== 'left') await explainSeatRefusal(store, 'Masa açılmadı', opened.reason, stake);
    return opened.ok;
  };

  return {
    async createTable(request) {
      const { user, lobbyTable } = get();
      // Check this first: the stake of the running match may be why the player has too few chips.
      if (isPlaying()) return tableRefusalResult('playing');
      if (request.stake > 0 && user.chips < request.stake) return tableRefusalResult('chips');
      if (lobbyTable) return tableRefusalResult('seated', lobbyTable.id);

      const { body, serverGame } = requestOf(request, get());
      const isStillSignedIn = stillSignedInGuard();
      const open = async () => {
        const created = await api.createTable(body);
        // The service may have opened the table all the same. This error starts the search for it.
        if (!created.table?.id) throw new Error('no table in the response');
        return created;
      };
      const { answer, refusal } = await prepareSeatRequest()(
        open,
        (created) => created.table?.id,
        () => findUnconfirmedTable(body.name, isStillSignedIn),
      );
      if (refusal) return NEW_TABLE_REFUSALS.has(refusal.reason) ? refusal : tableRefusalResult('error');
      const me = get().user;
      const { password, rounds, gameType: _requestedGame, ...requested } = body;
      // The requested game is left out, because a service that doesn't know it opens a table for another game. Only the
      // response shows which.
      const defaults = {
        ...requested,
        players: [me],
        maxRounds: rounds,
        city: me.city,
        rankTier: me.rank,
        ownerId: me.id,
      };
      const opened = mapTable({ ...defaults, ...answer.table });
      const { id } = opened;
      if (serverGame && opened.gameType !== serverGame) {
        leaveSeat(store, id, { playId: PLAY_ID_WITHOUT_MATCH });
        return tableRefusalResult('error');
      }
      const table: Table = { ...opened, status: 'waiting', ...(password && { password }) };
      enterLobby(table, table.rounds ?? rounds, [table, ...get().tables.filter((other) => other.id !== id)]);
      return { ok: true, id };
    },

    async joinTable(tableId, password) {
      const { lobbyTable, tables, user } = get();
      if (lobbyTable?.id === tableId) return { ok: true };
      if (isPlaying()) return tableRefusalResult('playing');
      const table = tables.find((listed) => listed.id === tableId);
      if (!table) return tableRefusalResult('missing');
      if (table.status !== 'waiting' && table.status !== 'full') return tableRefusalResult('closed');
      const isListed = table.players.some((player) => player.id === user.id);
      if (!isListed && table.players.length >= table.maxPlayers) return tableRefusalResult('full');
      // Players who already sit at this table may return without enough chips: they can still get them before tapping
      // "Hazırım", or leave.
      if (!isListed && table.stake > 0 && user.chips < table.stake) return tableRefusalResult('chips');

      const requestSeat = prepareSeatRequest();
      const lobbyAnswer = await leaveLobbyFor();
      // Report a success, so that the caller opens the player's lobby. That is still the old one, where they want to
      // stay.
      if (lobbyAnswer === 'stay') return { ok: true };
      if (lobbyAnswer === 'busy') return tableRefusalResult('error');
      // Show no message. The match has opened, or the lobby has closed, which its own code explains if necessary.
      if (lobbyAnswer === 'over') return tableRefusalResult('left');
      const { refusal } = await requestSeat<unknown>(
        // `requestJoin` counts it as a success if the service refuses because the player already sits at this table.
        // While an earlier leave is still on its way, that refusal is about the old seat.
        () => (hasDueLeaveOrResult(store, tableId) ? api.joinTable(tableId, password) : requestJoin(tableId, password)),
        () => tableId,
        // If the response is lost, the seat is given up, unless the player already had it before.
        isListed ? undefined : async () => tableId,
      );
      if (refusal) return refusal;
      // After a restart, the app may have returned the player to this table during the request. If its match has begun,
      // show no message over it.
      if (get().game?.tableId === tableId) return get().lobbyTable ? { ok: true } : tableRefusalResult('left');
      get().restoreLobby({ ...table, ...(password && { password }) });
      return { ok: true };
    },

    restoreLobby(listed) {
      const { user, tables } = get();
      const isListed = listed.players.some((player) => player.id === user.id);
      const table: Table = {
        ...listed,
        players: isListed ? listed.players : [...listed.players, user],
        status: listed.status === 'playing' ? 'playing' : 'waiting',
      };
      const isKnown = tables.some((other) => other.id === table.id);
      enterLobby(
        table,
        Math.max(1, Math.trunc(table.rounds ?? 1) || 1),
        isKnown ? tables.map((other) => (other.id === table.id ? table : other)) : [table, ...tables],
        listed.status === 'playing' && !listed.begunElsewhere ? listed.playId : undefined,
      );
      // `enterLobby` has marked the player as not ready. Remove that mark if a match is running or about to begin,
      // because they were ready for it, here or on another phone.
      if (listed.status === 'playing' || listed.isStarting) set({ lobbyReady: {} });
    },

    async returnToTableLobby({ rounds } = {}) {
      const { game } = get();
      if (!game) return false;
      // Only 101 matches on this phone set `isPrivate`. Reuse their private room even without `serverRematch`: the
      // player's friends know it, and after a restart the app may no longer have the password that a new room needs.
      const isKept = isServerTable(game.tableId) && (serverRematch() || game.isPrivate);
      if (!isKept) return openAnother(game, rounds);
      returnToLobby(game, rounds);
      return true;
    },

    async returnToWaitingTable(tableId, knowsWhy) {
      const isStillSignedIn = stillSignedInGuard();
      const isOpen = () => {
        const { game, lobbyTable } = get();
        return isStillSignedIn() && !lobbyTable && game?.tableId === tableId;
      };
      await returnToLobbyIfCalledOff(store, games, tableId, isOpen, knowsWhy);
      // Check where the player is, because another call may have returned them to the lobby in the meantime.
      return get().lobbyTable?.id === tableId;
    },

    async setLobbyReady(userId, ready) {
      const show = (flag: boolean) => set(({ lobbyReady }) => ({ lobbyReady: { ...lobbyReady, [userId]: flag } }));
      show(ready);
      const { lobbyTable, game, user } = get();
      const tableId = lobbyTable?.id ?? game?.tableId;
      if (userId !== user.id || !isServerTable(tableId)) return;
      try {
        await api.readyTable(tableId, ready, lobbyTable?.stake);
      } catch (error) {
        const current = get();
        const isSameTable = (current.lobbyTable?.id ?? current.game?.tableId) === tableId;
        if (isSameTable && current.lobbyReady[userId] === ready) show(!ready);
        throw error;
      }
    },

    fillLobbyWithBots() {
      const { lobbyTable: table, lobbyReady, tables } = get();
      const freeSeats = table ? table.maxPlayers - table.players.length : 0;
      if (!table || freeSeats <= 0) return;
      const now = Date.now();
      const women = mockUsers.filter((player) => player.gender === 'F');
      const men = mockUsers.filter((player) => player.gender === 'M');
      const bots = Array.from({ length: freeSeats }, (_, count): User => {
        const group = count % 2 === 0 ? women : men;
        return { ...group[count % group.length], id: `bot-${count}-${now}`, online: true };
      });
      const filled: Table = { ...table, players: [...table.players, ...bots] };
      set({
        lobbyTable: filled,
        lobbyReady: { ...lobbyReady, ...Object.fromEntries(bots.map((bot) => [bot.id, true])) },
        tables: tables.map((other) => (other.id === table.id ? filled : other)),
      });
    },

    startGameFromLobby(options) {
      const { lobbyTable } = get();
      const hasStarted = startGameFromLobby(store, games, options);
      if (hasStarted) {
        playedTable = lobbyTable;
        switchQuestion.abort();
      }
      return hasStarted;
    },
    leaveGame: (options) => leaveGame(store, games, options?.abandon === true),

    endPlaySession() {
      appCallbacks.endTalks();
      const { game, lobbyTable, online } = get();
      const phoneGame = games[normalizeGameKey(game?.gameType)];
      // If the phone can save the match, don't leave it. The stake has been paid, and the player can resume the match
      // after signing in again.
      if (isMatchRunning(game) && phoneGame?.suspend()) return;
      if (game || lobbyTable || online) get().leaveGame();
      else stopGameSession();
    },
  };
}
