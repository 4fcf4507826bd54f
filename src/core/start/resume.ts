import { isAppActive, onAppState } from '../../platform/appState';
import { appCallbacks } from '../appCallbacks';
import { navigationRef } from '../navigation';
import { api } from '../service/api';
import { useGameSession } from '../service/gameSession';
import { isRetryable } from '../service/refusal';
import { useAppStore } from '../store';
import { isAmongBots, isServerTable, matchOf } from '../store/currentGame';
import { mapTable } from '../store/records';
import type { StoreState } from '../store/storeTypes';
import { isOpenElsewhere } from '../store/tables/openElsewhere';
import { isLeaving, settleLeave } from '../store/tables/pendingReports';
import { type ResumeRecord, readResumeRecord, saveResumeRecord } from '../store/tables/resumeRecord';

/** Other players don't wait any longer for a player who has gone. */
const MAX_RECORD_AGE_MS = 20 * 60_000;
const READY_TIMEOUT_MS = 30_000;
const READY_POLL_MS = 500;
const SAVE_INTERVAL_MS = 60_000;
const RETRY_MS = 3000;

type TableState = Pick<StoreState, 'lobbyTable' | 'game'>;

/** Returns the player's match until they have been told how it ended. Its points are counted first. */
function unfinishedMatch(state: TableState) {
  const { view, end } = useGameSession.getState();
  return view?.matchOver && !end ? state.game : matchOf(state);
}

export function activeTableOf(state: TableState): string | null {
  if (state.lobbyTable?.id) return String(state.lobbyTable.id);
  const match = unfinishedMatch(state);
  return match && isServerTable(match.tableId) ? match.tableId : null;
}

const isPlaying = (state: StoreState): boolean =>
  state.lobbyTable ? state.lobbyReady[state.user.id] === true : unfinishedMatch(state)?.online === true;

let isInstalled = false;

/** Saves the player's table on the phone, and returns them to it if the app was killed while they were there. */
export function installResume(): void {
  if (isInstalled) return;
  isInstalled = true;
  void readResumeRecord().then(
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
    const isSame = activeTableOf(state) === (lastRecord?.tableId ?? null) && isPlaying(state) === (lastRecord?.plays ?? false);
    if (!isSame) saveTable();
  });
  onAppState((active) => {
    if (!active) saveTable();
  });
  setInterval(() => isAppActive() && saveTable(), SAVE_INTERVAL_MS);
}

/** The record as this window last read or wrote it. */
let lastRecord: ResumeRecord | null = null;
/** The player still has to be returned to their table. The next start needs the record for that, too. */
let isReturnPending = false;

/** Saves the current table at once: the phone may end the app at any moment, and others are waiting at the table. */
function saveTable(): void {
  const state = useAppStore.getState();
  // A player who signs out of a match kept on this phone returns to it after the next sign-in.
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
 * Writes the record, which all windows of a browser share. A window without a table doesn't clear it while the player
 * is still at the table in another one.
 */
async function writeRecord(record: ResumeRecord): Promise<void> {
  const previousRecord = lastRecord;
  lastRecord = record;
  if (record.tableId === null) {
    if (!previousRecord?.tableId || (await isOpenElsewhere(previousRecord.tableId)) || lastRecord.tableId) return;
    record.leftId = previousRecord.tableId;
  }
  await saveResumeRecord(record);
}

const isTooOld = ({ at }: ResumeRecord): boolean => Date.now() - at > MAX_RECORD_AGE_MS;
/**
 * Whether a record is too old to act on. A match that the service plays is always checked: after an outage it may still
 * be waiting, and its end is news.
 */
const isExpired = (record: ResumeRecord): boolean => isTooOld(record) && !record.plays;

/**
 * Retries for as long as resuming may still work. A start without a network, or signing out and in again, must not cost
 * the seat.
 */
async function resumeWithRetries(record: ResumeRecord | null): Promise<void> {
  if (!record?.tableId || isReturnPending) return;
  isReturnPending = true;
  for (;;) {
    const outcome = await resumeOnce(record);
    const canRetry = outcome === 'later' || !useAppStore.getState().isAuthenticated;
    if (!canRetry || isExpired(record)) break;
    await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
  }
  isReturnPending = false;
  // The player must not be told again about the same match at the next start.
  saveTable();
}

/**
 * Returns the player to the table on record: to its lobby ("table"), or to the running match ("game"), which the lobby
 * keeper then opens. If that isn't possible, the app opens as usual ("none"), and the player is only told how their
 * match ended.
 */
export async function resumeFrom(record: ResumeRecord | null): Promise<'table' | 'game' | 'none'> {
  const outcome = await resumeOnce(record);
  return outcome === 'table' || outcome === 'game' ? outcome : 'none';
}

/** "elsewhere" means that the player's match continues, but isn't resumed here. */
type Outcome = 'table' | 'game' | 'elsewhere' | 'none' | 'later';

async function resumeOnce(record: ResumeRecord | null): Promise<Outcome> {
  if (!record?.at || !record.tableId || isExpired(record)) return 'none';
  if (!(await waitForPlayer())) return 'later';
  const userId = String(useAppStore.getState().user.id);
  if ((record.userId && record.userId !== userId) || !isFree(userId)) return 'none';
  const outcome = await returnToTable(record.tableId, userId, isTooOld(record));
  if (record.plays && (outcome === 'table' || outcome === 'none')) appCallbacks.matchMissed(record.tableId);
  return outcome;
}

/**
 * Reads only the table, because the service would take a request for the match itself as the player's return. With
 * `isLongAgo`, doesn't return to a lobby.
 */
async function returnToTable(tableId: string, userId: string, isLongAgo: boolean): Promise<Outcome> {
  const isStillLeaving = () => isLeaving(useAppStore, tableId);
  try {
    // A table that the player left while offline must not be restored before the service has been told.
    await settleLeave(useAppStore);
    if (isStillLeaving()) return 'later';
    const table = mapTable((await api.table(tableId)).table);
    if (!table.players.some((player) => player.id === userId)) return 'none';
    if (table.status === 'playing') {
      // A match against the phone's own bots continues from its save, or in the other window that plays it. Returning
      // to this table would deal it again and destroy the save.
      const saved = await useAppStore.getState().loadSavedGame();
      const isElsewhere = saved?.tableId === table.id || (isAmongBots(table) && (await isOpenElsewhere(table.id)));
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

/** Whether the player is still signed in and hasn't come to another table by now. */
function isFree(userId: string): boolean {
  const { isAuthenticated, user, lobbyTable, game } = useAppStore.getState();
  return isAuthenticated && user.id === userId && !lobbyTable && !game;
}

async function waitForPlayer(): Promise<boolean> {
  const giveUpAt = Date.now() + READY_TIMEOUT_MS;
  for (;;) {
    const { isAuthenticated, user } = useAppStore.getState();
    if (navigationRef.isReady() && isAuthenticated && user.id) return true;
    if (Date.now() >= giveUpAt) return false;
    await new Promise((resolve) => setTimeout(resolve, READY_POLL_MS));
  }
}
