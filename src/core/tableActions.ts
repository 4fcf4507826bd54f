/*
 * Seats the player at game tables and gets them up again: opening, joining and rejoining a lobby,
 * marking seats ready, filling free ones with bots and stopping the running game. Opening and
 * joining check the store first, let the last leave settle, ask the service, and then check again
 * whether the seat still fits what the player is doing. A lobby enters the store in one step, as
 * table list, lobby, ready marks and a game without tiles. Refusals travel as an `ActionResult`
 * whose reason `tableFailText` turns into words.
 */
import { leaveOkeyGame } from '../games/okey/play/session';
import { cancelGameSave } from '../games/okey101/play/life';
import { onlineLeave } from '../games/okey101/play/online';
import { gameWithoutTiles, isServerTable } from '../games/okey101/play/record';
import { clearGameSnapshot } from '../games/okey101/play/snapshot';
import { resetBotChain } from '../games/okey101/play/turns';
import { expectReopen } from '../table/lobby/reopenWait';
import { AppAlert } from '../ui/alert';
import { api } from './api';
import { mockUsers } from './builtIns';
import { type GameKey, isNewGame, normalizeGameKey, normalizeOptions, seatCount } from './catalog';
import { leaveGameSession, stopGameSession, useGameSession } from './gameSession';
import { stillPlaying } from './generalActions';
import { isRecord } from './lookup';
import { serverRematch } from './onlineConnection';
import { reactions } from './reactions';
import type { Table, User } from './records';
import { settleLeave } from './storeGuards';
import type { ActionResult, AppGet, AppSet, TableActions, TableFailure, TableRequest } from './storeTypes';

/**
 * The record type asks for a sentence for each `TableFailure`, so a new reason doesn't compile
 * until it has one here.
 */
const FAIL_TEXTS: Record<TableFailure, string> = {
  chips: 'Çipin bu masa ücreti için yetmiyor.',
  password: 'Şifre hatalı.',
  closed: 'Bu masa kapanmış.',
  full: 'Masa dolu.',
  seated: 'Zaten açık bir masan var. Aynı anda tek masada oturabilirsin.',
  playing: 'Sürmekte olan bir oyunun var. Önce onu bitir.',
  missing: 'Masaya şu an girilemedi. Tekrar dene.',
  error: 'Masaya şu an girilemedi. Tekrar dene.',
};

/**
 * A reason that is undefined or has no entry gets the `error` sentence, so callers can pass on the
 * reason of a result without checking it.
 */
export const tableFailText = (reason: string | undefined): string =>
  FAIL_TEXTS[reason as TableFailure] ?? FAIL_TEXTS.error;

/**
 * The key `tableId` is left out altogether when there is no id, rather than being present as
 * undefined.
 */
const refuse = (reason: TableFailure, tableId?: string): ActionResult => ({
  ok: false,
  reason,
  ...(tableId && { tableId }),
});

/** Why the service refused a seat, from the codes and sentences that it answers with. */
export function tableFailFromError(error: unknown): TableFailure {
  // Whatever is not a record counts as a failure without message, code or status, and so ends as
  // `error`.
  const failure = isRecord(error) ? error : {};
  const message = String(failure.message ?? '');
  const code = isRecord(failure.payload) ? failure.payload.code : undefined;
  // The first match wins. Being seated is tested first, so that an id behind the colon of
  // `already_seated:` can't be mistaken for one of the words looked for below.
  if (code === 'already_seated' || message.includes('already_seated')) return 'seated';
  if (message.includes('password')) return 'password';
  if (message.includes('insufficient') || code === 'chips') return 'chips';
  if (message.includes('table_full')) return 'full';
  if (message.includes('table_unavailable') || message.includes('not_found')) return 'closed';
  // With no known text the status decides: a bare 404 or 409 becomes `closed`, while a 500 or a
  // failure without a status becomes `error`.
  return failure.status === 404 || failure.status === 409 ? 'closed' : 'error';
}

/** The refusal of a failed request; the service names the table where the player sits behind a colon. */
function refusalOf(error: unknown): ActionResult {
  const reason = tableFailFromError(error);
  // From `already_seated:t42` this takes `t42`. When just the code says that the player is seated,
  // nothing matches and the refusal names no table.
  const seatedAt = /already_seated:(\S+)/.exec(isRecord(error) ? String(error.message) : '')?.[1];
  return refuse(reason, reason === 'seated' ? seatedAt : undefined);
}

/** Asks before the player gets up from one lobby to sit down in another. */
export function confirmSwitchTable(): Promise<boolean> {
  return new Promise((resolve) => {
    // Each way out of the dialog has to settle the promise, or the caller would wait forever.
    // Dismissing it counts as staying. Should `onDismiss` follow a button, its `resolve` has no
    // effect, because a promise settles once.
    AppAlert.alert(
      'Başka bir masadasın',
      'Bir masanın lobisinde oturuyorsun. Oradan kalkıp bu masaya geçilsin mi?',
      [
        { text: 'Masama dön', style: 'cancel', onPress: () => resolve(false) },
        { text: 'Masaya geç', onPress: () => resolve(true) },
      ],
      { cancelable: true, onDismiss: () => resolve(false) },
    );
  });
}

interface Store {
  get: AppGet;
  set: AppSet;
}

/** Stops whatever the player plays, wherever it runs. The record of the game stays for the caller to replace. */
export function stopPlaySession({ get, set }: Store): void {
  // At most one of the branches runs, chosen by the game in the store. The clean-up after them
  // runs in any case, even without a game.
  const { game, online } = get();
  if (isNewGame(game?.gameType)) {
    // After the end there is no seat to give up any more.
    if (game?.phase !== 'playing' || useGameSession.getState().end) stopGameSession();
    else leaveGameSession();
  } else if (game?.gameType === 'okey') {
    leaveOkeyGame();
  } else if (game?.online || online) {
    onlineLeave();
    set({ online: null });
  }
  // A scheduled bot turn, a pending save or a stored snapshot would otherwise outlast the stopped
  // game. Clearing the snapshot is not awaited, and its failure is ignored.
  resetBotChain();
  cancelGameSave();
  clearGameSnapshot().catch(() => undefined);
}

const isPlaying = (get: AppGet) => get().game?.phase === 'playing';

/** What the service is asked for: it knows no modes or rounds of the games that it runs itself. */
function requestOf(request: TableRequest, user: User) {
  // Turns a request into the body for the service. `serverGame` is null for okey and 101; for the
  // other games it is the key that `createTable` later compares with the table it gets. Those
  // games and okey are sent with mode `TEK`, and `serverGame` tables with one round. A table
  // without a name is called after the player's city and rank plus a number from 1 to 90. A
  // password goes along just for a private table.
  const { stake, gameType, options, password } = request;
  const serverGame = isNewGame(gameType) ? (gameType as GameKey) : null;
  const isPrivate = Boolean(request.isPrivate);
  const home = [user.city, user.rank].filter(Boolean).join(' ');
  return {
    serverGame,
    body: {
      stake,
      mode: serverGame || gameType === 'okey' ? ('TEK' as const) : request.mode,
      rounds: serverGame ? 1 : request.rounds,
      name: request.name?.trim() || `${home} #${1 + Math.floor(Math.random() * 90)}`,
      isPrivate,
      ...(isPrivate && password && { password }),
      ...(gameType === 'okey' && { gameType }),
      ...(serverGame && { gameType: serverGame, options: normalizeOptions(serverGame, options) }),
    },
  };
}

/**
 * Null and undefined are sorted out first because `Number(null)` is 0 and would pass for a real
 * value. With a standard of 4, `'2'` gives 2, 0 stays 0, and null or `'abc'` gives 4.
 */
const numberOr = (value: unknown, standard: number): number => {
  const number = value === null || value === undefined ? Number.NaN : Number(value);
  return Number.isFinite(number) ? number : standard;
};

export function createTableActions(set: AppSet, get: AppGet): TableActions {
  const store: Store = { get, set };

  /** Sits the player down in a lobby that takes its place in the table list. */
  const enterLobby = (table: Table, maxRounds: number, tables: Table[]) =>
    set({
      tables,
      lobbyTable: table,
      lobbyReady: Object.fromEntries(table.players.map((player) => [player.id, false])),
      game: { ...gameWithoutTiles(table), maxRounds },
    });

  /**
   * A seat was given to a player who has meanwhile left or begun a game: it goes back, or the service would refuse them
   * every other table.
   */
  const giveBack = (tableId: string): ActionResult => {
    // Nobody waits for this request, and its failure is ignored: the player gets the refusal
    // either way.
    api.leaveTable(tableId).catch(() => undefined);
    return refuse(isPlaying(get) ? 'playing' : 'error');
  };

  /** Gets the player up from the present lobby, if they want that. Much can happen while they decide. */
  const leaveLobbyFor = async (): Promise<'free' | 'stay' | 'busy'> => {
    // The id is remembered before the question and compared after it. A game begun meanwhile, or a
    // different lobby, gives `busy`, since the answer was about the old lobby. If the lobby has
    // gone by itself, there is nothing to leave and the way is `free`.
    const from = get().lobbyTable?.id;
    if (!from) return 'free';
    const leave = await confirmSwitchTable();
    const now = get().lobbyTable?.id;
    if (isPlaying(get) || (now && now !== from)) return 'busy';
    if (now && !leave) return 'stay';
    if (now) get().leaveGame();
    return 'free';
  };

  return {
    // Opens a table at the service and sits the player down in its lobby. The checks that need no
    // network come first, in an order that also decides which reason is given when several apply.
    async createTable(request) {
      const { user, lobbyTable } = get();
      if (request.stake > 0 && user.chips < request.stake) return refuse('chips');
      if (isPlaying(get)) return refuse('playing');
      if (lobbyTable) return refuse('seated', lobbyTable.id);

      // Taken before the first wait and asked after the last one, so it covers the whole time in
      // which the player may have gone elsewhere.
      const here = stillPlaying(get);
      // The service may still count the player at the table they have just left and refuse a new
      // one. The wait ends after four seconds at the latest.
      await settleLeave();
      const { body, serverGame } = requestOf(request, user);
      let opened: Record<string, unknown>;
      try {
        opened = (await api.createTable(body)).table ?? {};
      } catch (error) {
        const refusal = refusalOf(error);
        // The other reasons, such as `password` or `closed`, speak of a table that already exists
        // and would make no sense to someone opening one.
        return refusal.reason === 'seated' || refusal.reason === 'chips' ? refusal : refuse('error');
      }
      // Without an id there is no table to enter, and none that could be given back.
      if (!opened.id) return refuse('error');
      const id = String(opened.id);
      const gameType = normalizeGameKey(opened.gameType);
      // From here on the player holds a seat, so each refusal has to return it. That includes a
      // table opened for another game than the one asked for.
      if (!here() || isPlaying(get) || (serverGame && gameType !== serverGame)) return giveBack(id);

      // The user is read again, as the record from before the waits may be out of date.
      const me = get().user;
      const options = serverGame ? normalizeOptions(serverGame, opened.options) : undefined;
      // What the service answers goes before what was asked for, and the request fills the gaps.
      // For okey, `maxRounds` of 0 counts as missing: with 0 from the service and 10 requested,
      // the table gets 10 rounds.
      const table: Table = {
        id,
        gameType,
        name: String(opened.name || body.name),
        city: String(opened.city || me.city),
        rankTier: String(opened.rankTier || me.rank),
        mode: body.mode,
        stake: numberOr(opened.stake, request.stake),
        players: [me],
        maxPlayers: numberOr(opened.maxPlayers, serverGame && options ? seatCount(serverGame, options) : 4),
        status: 'waiting',
        ownerId: String(opened.ownerId || me.id),
        isPrivate: Boolean(opened.isPrivate),
        hasPassword: Boolean(opened.hasPassword),
        ...(options && { options }),
        ...(gameType === 'okey' && { rounds: numberOr(opened.maxRounds, 0) || request.rounds }),
      };
      // The new table goes to the top. An entry with the same id is dropped first, so that the
      // list doesn't show the table twice.
      enterLobby(table, table.rounds ?? body.rounds, [table, ...get().tables.filter((other) => other.id !== id)]);
      return { ok: true, id };
    },

    // Takes a seat at a listed table. Sitting there already counts as success without a request.
    async joinTable(tableId, password) {
      const { lobbyTable, tables, user } = get();
      if (lobbyTable?.id === tableId) return { ok: true };
      if (isPlaying(get)) return refuse('playing');
      const table = tables.find((listed) => listed.id === tableId);
      if (!table) return refuse('missing');
      // A `full` table passes here because the player may be one of those listed at it. The next
      // check turns away the others when no seat is free.
      if (table.status !== 'waiting' && table.status !== 'full') return refuse('closed');
      const isListed = table.players.some((player) => player.id === user.id);
      if (!isListed && table.players.length >= table.maxPlayers) return refuse('full');
      if (table.stake > 0 && user.chips < table.stake) return refuse('chips');

      const here = stillPlaying(get);
      // The present lobby is given up after the checks above, so a table that is closed, full or
      // too expensive doesn't cost the player their seat.
      const way = await leaveLobbyFor();
      // The caller opens the lobby, and that is the one where the player stays.
      if (way === 'stay') return { ok: true };
      if (way === 'busy') return refuse('error');
      // This must come after `leaveLobbyFor`, which may just have started the leave that is to be
      // waited for.
      await settleLeave();
      try {
        await api.joinTable(tableId, password);
      } catch (error) {
        return refusalOf(error);
      }
      if (!here() || isPlaying(get)) return giveBack(tableId);
      get().restoreLobby(table);
      return { ok: true };
    },

    // Shows a lobby without asking the service, so the caller must already hold the seat. The
    // player is added if the list lacks them.
    restoreLobby(listed) {
      const { user, tables } = get();
      const isListed = listed.players.some((player) => player.id === user.id);
      const table: Table = {
        ...listed,
        players: isListed ? listed.players : [...listed.players, user],
        status: 'waiting',
      };
      const isKnown = tables.some((other) => other.id === table.id);
      enterLobby(
        table,
        Math.max(1, Math.trunc(table.rounds ?? 1) || 1),
        isKnown ? tables.map((other) => (other.id === table.id ? table : other)) : [table, ...tables],
      );
    },

    // Goes back from a game to a lobby with the same settings. Where the server offers a rematch
    // the table is kept; otherwise the player leaves and opens a new one. The result is false when
    // there is no game or the new table is refused.
    async returnToTableLobby({ rounds } = {}) {
      const { game, user } = get();
      if (!game) return false;
      // Read before anything is stopped, so that options and roster are those of the game just
      // played.
      const session = useGameSession.getState();
      const serverGame = isNewGame(game.gameType) ? normalizeGameKey(game.gameType) : null;
      const options = serverGame ? normalizeOptions(serverGame, session.options) : undefined;
      const isClassic = game.gameType === 'okey';
      const mode = serverGame || isClassic ? 'TEK' : game.mode || 'TEK';
      const stake = Math.max(0, game.stake || 0);

      if (serverRematch() && isServerTable(game.tableId)) {
        // Bots don't come along to the rematch. A roster has no bot flag to go by here, so the
        // prefix of the id decides, the same one that `fillLobbyWithBots` gives.
        const people = serverGame
          ? Object.values(session.roster).filter((player) => !player.id.startsWith('bot'))
          : game.players.filter((seat) => !seat.isBot).map((seat) => seat.user);
        // The old game is stopped before `restoreLobby` puts a fresh one in its place; the other
        // way round, the new state would be taken for the game to stop.
        stopPlaySession(store);
        expectReopen(game.tableId);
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
        });
        return true;
      }

      // `createTable` refuses a player who is still in a game or a lobby, so leaving comes first.
      // The settings below come from the `game` read at the start.
      get().leaveGame();
      const opened = await get().createTable({
        stake,
        rounds: isClassic ? rounds || game.maxRounds || 20 : Math.max(1, game.maxRounds || 1),
        mode,
        name: game.tableName,
        ...(isClassic && { gameType: 'okey' }),
        ...(serverGame && { gameType: serverGame, options }),
      });
      if (opened.ok) return true;
      AppAlert.alert(opened.reason === 'chips' ? 'Çip yetmiyor' : 'Masa açılmadı', tableFailText(opened.reason));
      return false;
    },

    // Shows the mark at once and tells the service afterwards, and then only about the player's
    // own seat at a server table. A failed request is thrown on, so the caller has to handle it.
    async setLobbyReady(userId, ready) {
      const show = (flag: boolean) => set(({ lobbyReady }) => ({ lobbyReady: { ...lobbyReady, [userId]: flag } }));
      show(ready);
      const { lobbyTable, game, user } = get();
      const tableId = lobbyTable?.id ?? game?.tableId;
      if (userId !== user.id || !isServerTable(tableId)) return;
      try {
        await api.readyTable(tableId, ready);
      } catch (error) {
        const now = get();
        const isHere = (now.lobbyTable?.id ?? now.game?.tableId) === tableId;
        // The mark is turned back if the player is still at this table and it still shows what
        // this call set. A newer tap is left alone.
        if (isHere && now.lobbyReady[userId] === ready) show(!ready);
        throw error;
      }
    },

    // Gives each free seat to a bot that is ready at once. A full lobby, or none, changes nothing.
    fillLobbyWithBots() {
      const { lobbyTable: table, lobbyReady, tables } = get();
      const free = table ? table.maxPlayers - table.players.length : 0;
      if (!table || free <= 0) return;
      const now = Date.now();
      const women = mockUsers.filter((player) => player.gender === 'F');
      const men = mockUsers.filter((player) => player.gender === 'M');
      // Women and men take turns. Three free seats get the women at places 0 and 2 and the man at
      // place 1, starting over when a group is too short. The id joins place and time, so one
      // sample player can sit down twice without a clash.
      const bots = Array.from({ length: free }, (_, count): User => {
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

    // Ends the talks of `reactions` before the game they belong to is left.
    endPlaySession() {
      reactions.endTalks();
      get().leaveGame();
    },
  };
}
