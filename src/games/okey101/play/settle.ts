import { create } from 'zustand';
import { api } from '../../../core/api';
import { getAccessToken } from '../../../core/http';
import type { ResultRecord } from '../../../core/onlineConnection';
import { type MatchProgress, userAfterMatch } from '../../../core/progression';
import { storeGuards } from '../../../core/storeGuards';
import type { AppState, AppStoreApi } from '../../../core/storeTypes';
import { isMatchOver, resultOutcome } from '../rules/results';
import { type GameRecord, isServerTable } from './record';

/** A result that has not come by then won't come. */
const RESULT_WAIT_MS = 25_000;

/** What a match has brought. */
export interface Gains {
  /** Null while the service still counts. */
  data: MatchProgress | null;
  table?: ResultRecord['table'];
}

interface LastMatch {
  key: string;
  /** Reported, or booked with the service's result. */
  settled: boolean;
  gains: Gains | null;
}

/** The match that ended last. Its results can be opened again and again, but it is settled once. */
export const useLastMatch = create<LastMatch>()(() => ({ key: '', settled: false, gains: null }));

/** One match of one table. */
export const matchKey = ({ tableId, startedAt = 0 }: Pick<GameRecord, 'tableId' | 'startedAt'>): string =>
  `${tableId}|${startedAt}`;

type Outcome = ReturnType<typeof resultOutcome>;
type Store = Pick<AppStoreApi, 'getState' | 'setState'>;

interface ObservedStore extends Store {
  subscribe(listener: (state: AppState, previous: AppState) => void): unknown;
}

/**
 * Settles each 101 match that ends, whatever screen the player looks at: one of this phone is reported to the service, one
 * of the service brings its result. Set up once, with the store.
 */
export function settleMatches(store: ObservedStore): void {
  store.subscribe(({ game, online }, previous) => {
    if (!game || (game === previous.game && online?.result === previous.online?.result)) return;
    noteStart(game);
    if (game.players.length === 0 || !isMatchOver(game)) return;
    const key = matchKey(game);
    if (!game.online) {
      if (getAccessToken() && beginSettling(key)) void report(store, key, game);
    } else if (online?.result) {
      const outcome = online.end?.outcome ?? resultOutcome(game);
      if (beginSettling(key)) book(store, key, online.result, outcome);
    } else {
      awaitResult(key);
    }
  });
}

/** Each hand has a start of its own; the match began with the first. */
let start = { tableId: '', at: 0 };

function noteStart({ tableId, round, startedAt }: GameRecord): void {
  if (startedAt && (start.tableId !== tableId || round === 1)) start = { tableId, at: startedAt };
}

/** True for the first who asks: everybody else comes too late to report or to book. */
function beginSettling(key: string): boolean {
  const last = useLastMatch.getState();
  if (last.key === key && last.settled) return false;
  useLastMatch.setState({ key, settled: true, gains: { data: null } });
  return true;
}

function awaitResult(key: string): void {
  if (useLastMatch.getState().key === key) return;
  useLastMatch.setState({ key, settled: false, gains: { data: null } });
  setTimeout(() => {
    const last = useLastMatch.getState();
    if (last.key === key && !last.settled) useLastMatch.setState({ gains: null });
  }, RESULT_WAIT_MS);
}

async function report(store: Store, key: string, game: GameRecord): Promise<void> {
  const player = store.getState().user.id;
  const outcome = resultOutcome(game);
  const answer = await api
    .reportGame({
      tableName: game.tableName || 'Masa',
      stake: game.stake || 0,
      result: outcome,
      durationSec: start.at ? Math.max(1, Math.round((Date.now() - start.at) / 1000)) : 0,
      rounds: game.maxRounds || 1,
      ...(isServerTable(game.tableId) && { tableId: game.tableId }),
    })
    .catch(() => null);
  if (store.getState().user.id !== player) return;
  book(store, key, { ...answer, ok: true }, outcome);
}

type Answer = Partial<Pick<ResultRecord, 'ok' | 'chips' | 'progress'>> & { table?: unknown };

function book({ setState }: Store, key: string, { ok, chips, progress, table }: Answer, outcome: Outcome): void {
  const data = ok && progress ? progress : null;
  const isPaid = typeof chips === 'number' && Number.isFinite(chips);
  // An older answer about the balance must not take the prize away again.
  if (isPaid) storeGuards.balance += 1;
  setState(({ user }) => {
    const paid = isPaid ? { ...user, chips } : user;
    return { user: data ? userAfterMatch(paid, data, outcome) : paid };
  });
  if (useLastMatch.getState().key !== key) return;
  useLastMatch.setState({ gains: data && { data, table: (table ?? null) as Gains['table'] } });
}
