import { type AlertButton, AppAlert } from '../../core/alert';
import { GAMES } from '../../core/catalog';
import { showTable } from '../../core/navigation';
import { api, type LeaveOptions, PLAY_ID_WITHOUT_MATCH } from '../../core/service/api';
import { refusalOf } from '../../core/service/refusal';
import { requireServerConfig } from '../../core/start/bootstrap';
import { useAppStore } from '../../core/store';
import { isInMatch, isPhoneBotMatch } from '../../core/store/currentGame';
import { mapTable, type Table, type User } from '../../core/store/records';
import { refreshOwnUser, stillSignedInGuard } from '../../core/store/staleResponses';
import type { ActionResult } from '../../core/store/storeTypes';
import { leaveWarning } from '../../core/store/tables/leaveWarning';
import { explainSeatRefusal } from '../../core/store/tables/tooFewChips';
import { alertInLobby } from '../lobbySession';
import { askToLeaveInDialog } from '../match/gameExit';

const CANCEL: AlertButton = { text: 'Vazgeç', style: 'cancel' };

/** Returns false if the player who wanted the seat has signed out. Check it after every wait. */
export type IsStillSignedIn = () => boolean;

let currentAttempt: { isHere: IsStillSignedIn; end: Promise<void>; tableId?: string } | null = null;

/**
 * Runs `takeSeat` and returns its promise. If an earlier attempt to get a seat is still running, returns the promise of
 * that attempt instead. Without this check, a second tap, on this screen or another, could request a second seat. An
 * earlier attempt is ignored if its player has signed out since.
 */
export function runSeatAttempt(
  takeSeat: (isStillSignedIn: IsStillSignedIn) => Promise<void>,
  tableId?: string,
): Promise<void> {
  if (currentAttempt?.isHere()) return currentAttempt.end;
  const isStillSignedIn = stillSignedInGuard();
  const mine = {
    isHere: isStillSignedIn,
    tableId,
    end: takeSeat(isStillSignedIn).finally(() => {
      if (currentAttempt === mine) currentAttempt = null;
    }),
  };
  currentAttempt = mine;
  return mine.end;
}

/** Resolves when the current attempt to get a seat ends, or at once if there is none. */
export const waitForSeatAttempt = async (): Promise<void> => currentAttempt?.end;

/** Whether the player has accepted an invitation to this table and is being seated there. */
export const isJoiningByInvite = (tableId: string): boolean =>
  currentAttempt?.tableId === tableId && currentAttempt.isHere();

export function showPlayingNotice(): void {
  AppAlert.alert('Oyunun sürüyor', 'Yeni bir masaya geçmeden önce sürmekte olan oyununu bitir.', [
    CANCEL,
    { text: 'Oyuna dön', onPress: () => showTable('Game') },
  ]);
}

/** Tells the player that they already sit at a table. Offers the way back if the app knows which table it is. */
export function showSeatedNotice(tableId?: string): void {
  const title = 'Zaten açık bir masan var';
  const { lobbyTable } = useAppStore.getState();
  if (lobbyTable && (!tableId || tableId === lobbyTable.id)) {
    alertInLobby(title, `"${lobbyTable.name}" masasında oturuyorsun. Aynı anda tek masada oturabilirsin.`, [
      CANCEL,
      { text: 'Masana dön', onPress: () => showTable('Lobby') },
    ]);
  } else if (tableId) {
    AppAlert.alert(title, 'Daha önce oturduğun bir masa hâlâ açık. Aynı anda tek masada oturabilirsin.', [
      CANCEL,
      { text: 'Masadan kalk', style: 'destructive', onPress: () => void giveUpServerSeat(tableId) },
      {
        text: 'Masana dön',
        onPress: () => void runSeatAttempt((isStillSignedIn) => returnToServerTable(tableId, isStillSignedIn)),
      },
    ]);
  } else {
    AppAlert.alert(title, 'Aynı anda tek masada oturabilirsin.');
  }
}

/** If the player is in a match or a lobby on this phone, tells them so and returns true. */
export function blockNewTable(): boolean {
  const state = useAppStore.getState();
  if (isInMatch(state)) showPlayingNotice();
  else if (state.lobbyTable) showSeatedNotice(state.lobbyTable.id);
  else return false;
  return true;
}

/**
 * Shows a dialog if a seat was refused because the player is in a match or already has a seat. Returns true if the
 * caller doesn't have to explain the refusal: after such a dialog, or if no message is needed, for example because the
 * player has signed out.
 */
export function explainTableFail({ ok, reason, tableId }: ActionResult): boolean {
  if (ok) return false;
  // After a restart, the app may have returned the player to their match during the request.
  if (reason === 'playing' || (reason === 'seated' && isInMatch(useAppStore.getState()))) showPlayingNotice();
  else if (reason === 'seated') showSeatedNotice(tableId);
  else return reason === 'left';
  return true;
}

/** Returns the fullest open table that the player can join and pay for, or the first one in a tie. */
export function pickQuickTable(tables: readonly Table[], user: User): Table | null {
  let best: Table | null = null;
  for (const table of tables) {
    const { status, players, maxPlayers, isPrivate, hasPassword, stake } = table;
    const isFitting =
      status === 'waiting' &&
      players.length < (maxPlayers || 4) &&
      !isPrivate &&
      !hasPassword &&
      !players.some(({ id }) => id === user.id) &&
      (stake <= 0 || user.chips >= stake);
    if (isFitting && players.length > (best?.players.length ?? -1)) best = table;
  }
  return best;
}

/**
 * Joins a table that may be missing from the phone's list, and returns the result with the table's stake. Returns null
 * if its lobby isn't open, for example because a match is running. Throws if the table can't be loaded, for example
 * because it no longer exists.
 */
export async function joinUnlisted(
  tableId: string,
  isWanted: IsStillSignedIn,
): Promise<(ActionResult & Pick<Table, 'stake'>) | null> {
  const { table: record } = await api.table(tableId);
  if (!isWanted()) return { ok: false, reason: 'left', stake: 0 };
  if (record?.status !== 'waiting' && record?.status !== 'full') return null;
  const table = mapTable(record);
  const { tables, joinTable } = useAppStore.getState();
  useAppStore.setState({ tables: [table, ...tables.filter(({ id }) => id !== table.id)] });
  return { ...(await joinTable(tableId)), stake: table.stake };
}

const isPlayedBy = (user: User, { status, players }: Table) =>
  status === 'playing' && players.some(({ id }) => id === user.id);

/** Takes the player back to their match at this table. Returns false if there is none or if it can't be resumed. */
async function returnToMatch(tableId: string, isStillSignedIn: IsStillSignedIn): Promise<boolean> {
  const { loadSavedGame, resumeSavedGame, restoreLobby, user } = useAppStore.getState();
  if ((await loadSavedGame())?.tableId === tableId) {
    const isResumed = await resumeSavedGame();
    if (isResumed) showTable('Game');
    return isResumed;
  }
  const table = mapTable((await api.table(tableId)).table);
  if (!isPlayedBy(user, table)) return false;
  await requireServerConfig(useAppStore, table);
  if (!isStillSignedIn()) return false;
  // The lobby finds the match running, and opens it or says that it is open elsewhere.
  restoreLobby(table);
  return true;
}

async function returnToServerTable(tableId: string, isStillSignedIn: IsStillSignedIn): Promise<void> {
  const title = 'Masana dönülemedi';
  try {
    if (await returnToMatch(tableId, isStillSignedIn)) return;
    const joined = await joinUnlisted(tableId, isStillSignedIn);
    if (!joined) AppAlert.alert('Masa kapandı', 'Bu masa artık açık değil. Yeni masa açabilirsin.');
    else if (joined.ok) showTable('Lobby');
    else if (joined.reason !== 'left') {
      await explainSeatRefusal(useAppStore, title, joined.reason, joined.stake, 'Bir sorun oldu, tekrar dene.');
    }
  } catch {
    if (isStillSignedIn()) AppAlert.alert(title, 'Bağlantını kontrol edip tekrar dene.');
  }
}

const showLeaveFailure = () => AppAlert.alert('Masadan kalkılamadı', 'Bağlantını kontrol edip tekrar dene.');

/**
 * Gives up the player's seat at a table. If their match is running there, first asks for confirmation, because leaving
 * it costs the stake and usually a penalty. There is no penalty for a match of 101 or Okey against bots, because the
 * player may be unable to finish it: it usually runs only on the phone where it began, and that phone may be broken.
 */
export async function giveUpServerSeat(tableId: string): Promise<void> {
  const isStillSignedIn = stillSignedInGuard();
  let table: Table;
  try {
    table = mapTable((await api.table(tableId)).table);
  } catch (error) {
    if (!isStillSignedIn()) return;
    return refusalOf(error)?.status === 404 ? releaseServerSeat(tableId) : showLeaveFailure();
  }
  if (!isStillSignedIn()) return;
  const { user, appSettings } = useAppStore.getState();
  if (!isPlayedBy(user, table)) return releaseServerSeat(tableId);
  const abandon = !isPhoneBotMatch(table);
  const terms = abandon ? appSettings : { ...appSettings, leave_penalty_mode: 'none' };
  askToLeaveInDialog({
    title: 'Masadan ayrılıyor musun?',
    message: leaveWarning(terms, table.stake, true, GAMES[table.gameType].voice),
    giveUp: () => void releaseServerSeat(tableId, { abandon, playId: table.playId }),
  });
}

async function releaseServerSeat(
  tableId: string,
  leave: LeaveOptions = { playId: PLAY_ID_WITHOUT_MATCH },
): Promise<void> {
  const isStillSignedIn = stillSignedInGuard();
  const { loadSavedGame, discardSavedGame } = useAppStore.getState();
  try {
    await api.leaveTable(tableId, leave);
    if (!isStillSignedIn()) return;
    // The match may also be open on this phone. Close it, because the player has given it up.
    if (useAppStore.getState().game?.tableId === tableId) useAppStore.getState().leaveGame();
    if (leave.playId !== PLAY_ID_WITHOUT_MATCH) void refreshOwnUser(useAppStore);
    // If a 101 match at this table is saved on this phone, discard it. Playing the rest wouldn't pay anything.
    if ((await loadSavedGame())?.tableId === tableId) await discardSavedGame();
    AppAlert.alert('Masadan kalktın', 'Artık yeni bir masa açabilir ya da başka masaya katılabilirsin.');
  } catch {
    if (isStillSignedIn()) showLeaveFailure();
  }
}
