import { isAppActive, onAppState } from '../../platform/appState';
import { appCallbacks } from '../appCallbacks';
import { navigationRef } from '../navigation';
import { api } from '../service/api';
import { useGameSession } from '../service/gameSession';
import { isRetryable } from '../service/refusal';
import { useAppStore } from '../store';
import { activeMatchOf, isPhoneBotMatch, isServerTable } from '../store/currentGame';
import { mapTable } from '../store/records';
import type { StoreState } from '../store/storeTypes';
import { isTableOpenInOtherWindow } from '../store/tables/openInOtherWindow';
import { hasDueLeaveOrResult, settleLeave } from '../store/tables/pendingReports';
import { readTableResumeRecord, saveTableResumeRecord, type TableResumeRecord } from '../store/tables/resumeRecord';
import { requireServerConfig } from './bootstrap';

/** After this long, the player isn't returned to a lobby, because the other players have probably gone. */
const MAX_RECORD_AGE_MS = 20 * 60_000;
const READY_TIMEOUT_MS = 30_000;
const READY_POLL_MS = 500;
const SAVE_INTERVAL_MS = 60_000;
const RETRY_MS = 3000;

type TableState = Pick<StoreState, 'lobbyTable' | 'game'>;

/**
 * Returns the player's match until it is over. Except in 101 and Okey, a finished match counts as running until the
 * service has reported its end. That takes a moment after the last move.
 */
function unfinishedMatch(state: TableState) {
  const { view, end } = useGameSession.getState();
  return view?.matchOver && !end ? state.game : activeMatchOf(state);
}

export function activeTableOf(state: TableState): string | null {
  if (state.lobbyTable?.id) return String(state.lobbyTable.id);
  const match = unfinishedMatch(state);
  return match && isServerTable(match.tableId) ? match.tableId : null;
}

/** Whether the player is in a match with `online` set (see `CurrentGame`), or ready for the next one. */
const isPlaying = (state: StoreState): boolean =>
  state.lobbyTable ? state.lobbyReady[state.user.id] === true : unfinishedMatch(state)?.online === true;

let isInstalled = false;

/** Saves the player's table on the phone. Tries to return them to it when the app starts or they sign in. */
export function installResume(): void {
  if (isInstalled) return;
  isInstalled = true;
  void readTableResumeRecord().then(
    (record) => {
      lastRecord = record;
      track();
      void resumeWithRetries(record);
    },
    () => track(),
  );
}

function track(): void {
  useAppStore.subscribe((state, before) => {
    if (state.isAuthenticated && !before.isAuthenticated) void resumeWithRetries(lastRecord);
    const isSame =
      activeTableOf(state) === (lastRecord?.tableId ?? null) && isPlaying(state) === (lastRecord?.plays ?? false);
    if (!isSame) saveTable();
  });
  onAppState((active) => {
    if (!active) saveTable();
  });
  setInterval(() => isAppActive() && saveTable(), SAVE_INTERVAL_MS);
}

/** The latest record that this window has read or created. `writeRecord` may not have stored it. */
let lastRecord: TableResumeRecord | null = null;
/**
 * Whether the app is still trying to return the player to their table. Meanwhile, `saveTable` doesn't clear the record,
 * so that the next start can try again if the app is closed. If the player comes to another table, the record changes
 * as usual.
 */
let isReturnPending = false;

/** Saves the current table at once, because the phone may end the app at any moment. */
function saveTable(): void {
  const state = useAppStore.getState();
  // If there is no table to save, replace only the record of the player who is signed in. The record of somebody who
  // has signed out may return them to their match when they sign in again.
  const isMine = state.isAuthenticated && lastRecord?.userId === state.user.id;
  if ((isReturnPending || !isMine) && !activeTableOf(state)) return;
  void writeRecord({
    at: Date.now(),
    ...(state.user.id && { userId: String(state.user.id) }),
    tableId: activeTableOf(state),
    ...(isPlaying(state) && { plays: true }),
  });
}

/**
 * Writes the record, which all of the player's browser windows share. A window without a table doesn't clear it while
 * the player is still at the table in another window.
 */
async function writeRecord(record: TableResumeRecord): Promise<void> {
  const previousRecord = lastRecord;
  lastRecord = record;
  if (record.tableId === null) {
    if (!previousRecord?.tableId || (await isTableOpenInOtherWindow(previousRecord.tableId)) || lastRecord.tableId)
      return;
    record.leftId = previousRecord.tableId;
  }
  await saveTableResumeRecord(record);
}

const isTooOld = ({ at }: TableResumeRecord): boolean => Date.now() - at > MAX_RECORD_AGE_MS;
/**
 * Whether a record is too old to act on. A record with `plays` is never too old: after an outage, the match may still
 * be running, and if it has ended, the player has to be told.
 */
const isExpired = (record: TableResumeRecord): boolean => isTooOld(record) && !record.plays;

/**
 * Brings the player back to the table on record, and retries for as long as that may still work. A start without a
 * network must not cost the seat, even if the player signs out and in again before they are back at the table.
 */
async function resumeWithRetries(record: TableResumeRecord | null): Promise<void> {
  if (!record?.tableId || isReturnPending) return;
  isReturnPending = true;
  for (;;) {
    const outcome = await resumeOnce(record);
    const canRetry = outcome === 'later' || !useAppStore.getState().isAuthenticated;
    if (!canRetry || isExpired(record)) break;
    await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
  }
  isReturnPending = false;
  // Replace the record. Otherwise, the next start could tell the player about the same match again.
  saveTable();
}

/**
 * Brings the player back to the table on record. The result is "table" if its lobby is open now, "game" if the match is
 * still running (`LobbyKeeper` then opens it), and "none" if neither opens. If the player has missed the end of their
 * match, `appCallbacks.matchMissed` tells them about it.
 */
export async function resumeFrom(record: TableResumeRecord | null): Promise<'table' | 'game' | 'none'> {
  const outcome = await resumeOnce(record);
  return outcome === 'table' || outcome === 'game' ? outcome : 'none';
}

/**
 * "elsewhere" means that the player's match continues, but isn't resumed here. "later" means that another attempt may
 * succeed.
 */
type Outcome = 'table' | 'game' | 'elsewhere' | 'none' | 'later';

async function resumeOnce(record: TableResumeRecord | null): Promise<Outcome> {
  if (!record?.at || !record.tableId || isExpired(record)) return 'none';
  if (!(await waitForPlayer())) return 'later';
  const userId = String(useAppStore.getState().user.id);
  if ((record.userId && record.userId !== userId) || !isFree(userId)) return 'none';
  const outcome = await returnToTable(record.tableId, userId, isTooOld(record));
  if (record.plays && (outcome === 'table' || outcome === 'none')) appCallbacks.matchMissed(record.tableId);
  return outcome;
}

/**
 * Brings the player back to the table if they still have a seat there. Looks for the seat in the table's record,
 * because connecting to the match would already count as returning to it. With `isLongAgo`, only returns to a running
 * match, not to a lobby.
 */
async function returnToTable(tableId: string, userId: string, isLongAgo: boolean): Promise<Outcome> {
  const isStillLeaving = () => hasDueLeaveOrResult(useAppStore, tableId);
  try {
    // A table that the player left while offline must not be restored before the service has been told.
    await settleLeave(useAppStore);
    if (isStillLeaving()) return 'later';
    const table = mapTable((await api.table(tableId)).table);
    if (!table.players.some((player) => player.id === userId)) return 'none';
    await requireServerConfig(useAppStore, table);
    if (table.status === 'playing') {
      // Don't return to a saved 101 match, because `ResumePrompt` offers to resume it. Don't return to a tile match
      // against bots either if it is open in another window.
      const saved = await useAppStore.getState().loadSavedGame();
      const isElsewhere =
        saved?.tableId === table.id || (isPhoneBotMatch(table) && (await isTableOpenInOtherWindow(table.id)));
      if (isStillLeaving()) return 'later';
      if (isElsewhere || !isFree(userId)) return 'elsewhere';
      useAppStore.getState().restoreLobby(table);
      return 'game';
    }
    const isOpen = table.status === 'waiting' || table.status === 'full';
    if (isLongAgo || !isOpen || !isFree(userId)) return 'none';

    const { tables, joinTable } = useAppStore.getState();
    useAppStore.setState({ tables: [table, ...tables.filter(({ id }) => id !== table.id)] });
    const joined = await joinTable(table.id);
    if (!joined.ok) return joined.reason === 'error' || joined.reason === 'left' ? 'later' : 'none';
    if (navigationRef.isReady()) navigationRef.navigate('Lobby');
    return 'table';
  } catch (error) {
    return isRetryable(error) ? 'later' : 'none';
  }
}

/** Whether the player is still signed in and hasn't come to a table by now. */
function isFree(userId: string): boolean {
  const { isAuthenticated, user, lobbyTable, game } = useAppStore.getState();
  return isAuthenticated && user.id === userId && !lobbyTable && !game;
}

/** Waits until the player is signed in and the screens are ready. Resolves to false if that takes too long. */
async function waitForPlayer(): Promise<boolean> {
  const giveUpAt = Date.now() + READY_TIMEOUT_MS;
  for (;;) {
    const { isAuthenticated, user } = useAppStore.getState();
    if (navigationRef.isReady() && isAuthenticated && user.id) return true;
    if (Date.now() >= giveUpAt) return false;
    await new Promise((resolve) => setTimeout(resolve, READY_POLL_MS));
  }
}
