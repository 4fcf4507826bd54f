import { isAppActive, onAppState } from '../../platform/appState';
import { navigationRef } from '../navigation';
import { reactions } from '../reactions';
import { api } from '../service/api';
import { useGameSession } from '../service/gameSession';
import { mayPassLater } from '../service/refusal';
import { useAppStore } from '../store';
import { mapTable } from '../store/records';
import type { AppState } from '../store/storeTypes';
import { isAmongBots, isServerTable, matchOf } from '../store/tableGame';
import { isOpenElsewhere } from '../store/tables/openElsewhere';
import { isLeaving, settleLeave } from '../store/tables/unheard';
import { keepWayBack, type ResumeRecord, readWayBack } from '../store/tables/wayBack';

/** Nobody waits longer for a player who has gone. */
const RECORD_AGE_MS = 20 * 60_000;
const READY_WAIT_MS = 30_000;
const READY_CHECK_MS = 500;
const SNAPSHOT_MS = 60_000;
const RETRY_MS = 3000;

type Place = Pick<AppState, 'lobbyTable' | 'game'>;

/** The player's match, until they have been told how it ended: at first its points are still being counted. */
function unfinishedMatch(place: Place) {
  const { view, end } = useGameSession.getState();
  return view?.matchOver && !end ? place.game : matchOf(place);
}

export function activeTableOf(place: Place): string | null {
  if (place.lobbyTable?.id) return String(place.lobbyTable.id);
  const match = unfinishedMatch(place);
  return match && isServerTable(match.tableId) ? match.tableId : null;
}

const isExpected = (state: AppState): boolean =>
  state.lobbyTable ? state.lobbyReady[state.user.id] === true : unfinishedMatch(state)?.online === true;

let installed = false;

/** Remembers the player's table on the phone, and takes them back to it when the app was killed in the middle. */
export function installResume(): void {
  if (installed) return;
  installed = true;
  void readWayBack().then(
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

/** The record as this window found it or last wrote it. */
let known: ResumeRecord | null = null;
/** Somebody still has to be taken back to their table, and the next start must know of it too. */
let isAwaited = false;

/** At once: the phone may end the app at any moment, and others wait at the table. */
function noteTable(): void {
  const state = useAppStore.getState();
  // Whoever signs out of a match that this phone keeps finds it after their next sign-in.
  const isMine = state.isAuthenticated && known?.userId === state.user.id;
  if ((isAwaited || !isMine) && !activeTableOf(state)) return;
  void write({
    at: Date.now(),
    ...(state.user.id && { userId: String(state.user.id) }),
    tableId: activeTableOf(state),
    ...(isExpected(state) && { plays: true }),
  });
}

/** All windows of a browser share the record. One without a table takes it from none that the player is still at. */
async function write(record: ResumeRecord): Promise<void> {
  const left = known;
  known = record;
  if (record.tableId === null) {
    if (!left?.tableId || (await isOpenElsewhere(left.tableId)) || known.tableId) return;
    record.leftId = left.tableId;
  }
  await keepWayBack(record);
}

const isTooOld = ({ at }: ResumeRecord): boolean => Date.now() - at > RECORD_AGE_MS;
/** A match at the service is worth a look however long ago it was left: after a stop it waits, and its end is news. */
const isForgotten = (record: ResumeRecord): boolean => isTooOld(record) && !record.plays;

/** A start in a tunnel, or a player who signs out and in again, must not cost the seat. */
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
  // What the player was told of a match is not told again at the next start.
  noteTable();
}

/**
 * Takes the player back to the record's table: into its lobby ("table"), or into the running game, which the lobby keeper
 * then enters ("game"). Whatever stands in the way, the player simply finds the app as usual ("none") and is only told how
 * their match ended.
 */
export async function resumeFrom(record: ResumeRecord | null): Promise<'table' | 'game' | 'none'> {
  const way = await findWayBack(record);
  return way === 'table' || way === 'game' ? way : 'none';
}

/** "elsewhere": the player's match goes on, but not by this way. */
type WayBack = 'table' | 'game' | 'elsewhere' | 'none' | 'later';

async function findWayBack(record: ResumeRecord | null): Promise<WayBack> {
  if (!record?.at || !record.tableId || isForgotten(record)) return 'none';
  if (!(await playerIsBack())) return 'later';
  const userId = String(useAppStore.getState().user.id);
  if ((record.userId && record.userId !== userId) || !isFree(userId)) return 'none';
  const way = await findWayTo(record.tableId, userId, isTooOld(record));
  if (record.plays && (way === 'table' || way === 'none')) reactions.matchMissed(record.tableId);
  return way;
}

/**
 * Asks nothing of the match itself: its service would take that for the player's return. To a lobby of `isLongAgo` nothing
 * leads back by itself.
 */
async function findWayTo(tableId: string, userId: string, isLongAgo: boolean): Promise<WayBack> {
  const isOnWayOut = () => isLeaving(useAppStore, tableId);
  try {
    // A table that its player has left in a tunnel must not come back before the service has heard of it.
    await settleLeave(useAppStore);
    if (isOnWayOut()) return 'later';
    const table = mapTable((await api.table(tableId)).table);
    if (!table.players.some((player) => player.id === userId)) return 'none';
    if (table.status === 'playing') {
      // A match against the phone's own players goes on from its save, which a new deal at this table would destroy, or in
      // the other window that plays it.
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
    return mayPassLater(error) ? 'later' : 'none';
  }
}

/** Still signed in, and not yet at a table that something else led to. */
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
