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
const RECORD_AGE_MS = 20 * 60_000;
const READY_WAIT_MS = 30_000;
const READY_CHECK_MS = 500;
const SNAPSHOT_MS = 60_000;
const RETRY_MS = 3000;

type Place = Pick<StoreState, 'lobbyTable' | 'game'>;

/** Returns the player's match until they have been told how it ended. Its points are counted first. */
function unfinishedMatch(place: Place) {
  const { view, end } = useGameSession.getState();
  return view?.matchOver && !end ? place.game : matchOf(place);
}

export function activeTableOf(place: Place): string | null {
  if (place.lobbyTable?.id) return String(place.lobbyTable.id);
  const match = unfinishedMatch(place);
  return match && isServerTable(match.tableId) ? match.tableId : null;
}

const isExpected = (state: StoreState): boolean =>
  state.lobbyTable ? state.lobbyReady[state.user.id] === true : unfinishedMatch(state)?.online === true;

let installed = false;

/** Saves the player's table on the phone, and returns them to it if the app was killed while they were there. */
export function installResume(): void {
  if (installed) return;
  installed = true;
  void readResumeRecord().then(
    (record) => {
      known = record;
      track();
      void resumeInTime(record);
    },
    () => track(),
  );
}

function track(): void {
  useAppStore.subscribe((state, before) => {
    if (state.isAuthenticated && !before.isAuthenticated) void resumeInTime(known);
    const isSame = activeTableOf(state) === (known?.tableId ?? null) && isExpected(state) === (known?.plays ?? false);
    if (!isSame) noteTable();
  });
  onAppState((active) => {
    if (!active) noteTable();
  });
  setInterval(() => isAppActive() && noteTable(), SNAPSHOT_MS);
}

/** The record as this window last read or wrote it. */
let known: ResumeRecord | null = null;
/** The player still has to be returned to their table. The next start needs the record for that, too. */
let isAwaited = false;

/** Saves the current table at once: the phone may end the app at any moment, and others are waiting at the table. */
function noteTable(): void {
  const state = useAppStore.getState();
  // A player who signs out of a match kept on this phone returns to it after the next sign-in.
  const isMine = state.isAuthenticated && known?.userId === state.user.id;
  if ((isAwaited || !isMine) && !activeTableOf(state)) return;
  void write({
    at: Date.now(),
    ...(state.user.id && { userId: String(state.user.id) }),
    tableId: activeTableOf(state),
    ...(isExpected(state) && { plays: true }),
  });
}

/**
 * Writes the record, which all windows of a browser share. A window without a table doesn't clear it while the player
 * is still at the table in another one.
 */
async function write(record: ResumeRecord): Promise<void> {
  const left = known;
  known = record;
  if (record.tableId === null) {
    if (!left?.tableId || (await isOpenElsewhere(left.tableId)) || known.tableId) return;
    record.leftId = left.tableId;
  }
  await saveResumeRecord(record);
}

const isTooOld = ({ at }: ResumeRecord): boolean => Date.now() - at > RECORD_AGE_MS;
/**
 * Whether a record is too old to act on. A match that the service plays is always checked: after an outage it may still
 * be waiting, and its end is news.
 */
const isForgotten = (record: ResumeRecord): boolean => isTooOld(record) && !record.plays;

/**
 * Retries for as long as resuming may still work. A start without a network, or signing out and in again, must not cost
 * the seat.
 */
async function resumeInTime(record: ResumeRecord | null): Promise<void> {
  if (!record?.tableId || isAwaited) return;
  isAwaited = true;
  for (;;) {
    const way = await findWayBack(record);
    const isOpen = way === 'later' || !useAppStore.getState().isAuthenticated;
    if (!isOpen || isForgotten(record)) break;
    await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
  }
  isAwaited = false;
  // The player must not be told again about the same match at the next start.
  noteTable();
}

/**
 * Returns the player to the table on record: to its lobby ("table"), or to the running match ("game"), which the lobby
 * keeper then opens. If that isn't possible, the app opens as usual ("none"), and the player is only told how their
 * match ended.
 */
export async function resumeFrom(record: ResumeRecord | null): Promise<'table' | 'game' | 'none'> {
  const way = await findWayBack(record);
  return way === 'table' || way === 'game' ? way : 'none';
}

/** "elsewhere" means that the player's match continues, but isn't resumed here. */
type WayBack = 'table' | 'game' | 'elsewhere' | 'none' | 'later';

async function findWayBack(record: ResumeRecord | null): Promise<WayBack> {
  if (!record?.at || !record.tableId || isForgotten(record)) return 'none';
  if (!(await playerIsBack())) return 'later';
  const userId = String(useAppStore.getState().user.id);
  if ((record.userId && record.userId !== userId) || !isFree(userId)) return 'none';
  const way = await findWayTo(record.tableId, userId, isTooOld(record));
  if (record.plays && (way === 'table' || way === 'none')) appCallbacks.matchMissed(record.tableId);
  return way;
}

/**
 * Reads only the table, because the service would take a request for the match itself as the player's return. With
 * `isLongAgo`, doesn't return to a lobby.
 */
async function findWayTo(tableId: string, userId: string, isLongAgo: boolean): Promise<WayBack> {
  const isOnWayOut = () => isLeaving(useAppStore, tableId);
  try {
    // A table that the player left while offline must not be restored before the service has been told.
    await settleLeave(useAppStore);
    if (isOnWayOut()) return 'later';
    const table = mapTable((await api.table(tableId)).table);
    if (!table.players.some((player) => player.id === userId)) return 'none';
    if (table.status === 'playing') {
      // A match against the phone's own bots continues from its save, or in the other window that plays it. Returning
      // to this table would deal it again and destroy the save.
      const saved = await useAppStore.getState().loadSavedGame();
      const isKept = saved?.tableId === table.id || (isAmongBots(table) && (await isOpenElsewhere(table.id)));
      if (isOnWayOut()) return 'later';
      if (isKept || !isFree(userId)) return 'elsewhere';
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

async function playerIsBack(): Promise<boolean> {
  const giveUpAt = Date.now() + READY_WAIT_MS;
  for (;;) {
    const { isAuthenticated, user } = useAppStore.getState();
    if (navigationRef.isReady() && isAuthenticated && user.id) return true;
    if (Date.now() >= giveUpAt) return false;
    await new Promise((resolve) => setTimeout(resolve, READY_CHECK_MS));
  }
}
