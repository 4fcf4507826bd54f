import { isAppActive, onAppState } from '../../platform/appState';
import { plainStore } from '../../platform/plainStore';
import { isNewGame } from '../catalog';
import { isRecord } from '../lookup';
import { navigationRef } from '../navigation';
import { reactions } from '../reactions';
import { api } from '../service/api';
import { refusalOf } from '../service/refusal';
import { useAppStore } from '../store';
import { mapTable } from '../store/records';
import type { AppState } from '../store/storeTypes';
import { isServerTable, matchOf, peopleAmong } from '../store/tableGame';
import { isOpenElsewhere } from '../store/tables/openElsewhere';

const RESUME_KEY = '@pavra/resume_v1';
/** Nobody waits longer for a player who has gone. */
const RECORD_AGE_MS = 20 * 60_000;
const READY_WAIT_MS = 30_000;
const READY_CHECK_MS = 500;
const SNAPSHOT_MS = 60_000;
const WRITE_DELAY_MS = 400;
const RETRY_MS = 3000;

/** Where the player sat, and when. */
export interface ResumeRecord {
  at: number;
  userId?: string;
  tableId: string | null;
  /** The player was in a match that the service plays, or ready for the next one. */
  plays?: boolean;
}

export function activeTableOf({ lobbyTable, game }: Pick<AppState, 'lobbyTable' | 'game'>): string | null {
  if (lobbyTable?.id) return String(lobbyTable.id);
  return game && !game.matchOver && isServerTable(game.tableId) ? game.tableId : null;
}

const isExpected = (state: AppState): boolean =>
  state.lobbyTable ? state.lobbyReady[state.user.id] === true : matchOf(state)?.online === true;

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

/** Where the player sits, in whichever window. */
export const readWayBack = (): Promise<ResumeRecord | null> => plainStore.get(RESUME_KEY).then(parse);

function parse(text: string | null): ResumeRecord | null {
  try {
    const record: unknown = JSON.parse(text ?? 'null');
    return isRecord(record) && typeof record.at === 'number' ? (record as unknown as ResumeRecord) : null;
  } catch {
    return null;
  }
}

function track(): void {
  useAppStore.subscribe((state, before) => {
    const isSame = activeTableOf(state) === activeTableOf(before) && isExpected(state) === isExpected(before);
    if (!isSame) scheduleWrite();
  });
  onAppState((active) => {
    if (!active) scheduleWrite();
  });
  setInterval(() => isAppActive() && scheduleWrite(), SNAPSHOT_MS);
}

let pendingWrite: ReturnType<typeof setTimeout> | undefined;
/** The record as this window found it or last wrote it. */
let known: ResumeRecord | null = null;
/** Somebody still has to be taken back to their table, and the next start must know of it too. */
let isAwaited = false;

function scheduleWrite(): void {
  const state = useAppStore.getState();
  if (isAwaited && !activeTableOf(state)) return;
  const record: ResumeRecord = {
    at: Date.now(),
    ...(state.user.id && { userId: String(state.user.id) }),
    tableId: activeTableOf(state),
    ...(isExpected(state) && { plays: true }),
  };
  clearTimeout(pendingWrite);
  pendingWrite = setTimeout(() => void write(record), WRITE_DELAY_MS);
}

/** All windows of a browser share the record. One without a table takes it from none that the player is still at. */
async function write(record: ResumeRecord): Promise<void> {
  const left = known;
  known = record;
  if (record.tableId === null) {
    if (!left?.tableId || (await isOpenElsewhere(left.tableId))) return;
  }
  await plainStore.set(RESUME_KEY, JSON.stringify(record)).catch(() => undefined);
}

const isTooOld = ({ at }: ResumeRecord): boolean => Date.now() - at > RECORD_AGE_MS;
/** A match at the service is worth a look however long ago it was left: after a stop it waits, and its end is news. */
const isForgotten = (record: ResumeRecord): boolean => isTooOld(record) && !record.plays;

/** A start in a tunnel, or a player who signs out and in again, must not cost the seat. */
async function resumeInTime(record: ResumeRecord | null): Promise<void> {
  if (!record?.tableId) return;
  isAwaited = true;
  for (;;) {
    const way = await findWayBack(record);
    const isOpen = way === 'later' || !useAppStore.getState().isAuthenticated;
    if (!isOpen || isForgotten(record)) break;
    await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
  }
  isAwaited = false;
  // What the player was told of a match is not told again at the next start.
  scheduleWrite();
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
  try {
    const table = mapTable((await api.table(tableId)).table);
    if (!table.players.some((player) => player.id === userId)) return 'none';
    if (table.status === 'playing') {
      // A match against the phone's own players goes on from its save, which a new deal at this table would destroy, or in
      // the other window that plays it.
      const saved = await useAppStore.getState().loadSavedGame();
      const isDealtHere = !isNewGame(table.gameType) && peopleAmong(table.players) < 2;
      const isKept = saved?.tableId === table.id || (isDealtHere && (await isOpenElsewhere(table.id)));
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
    const refusal = refusalOf(error);
    return !refusal || refusal.status === 401 ? 'later' : 'none';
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
