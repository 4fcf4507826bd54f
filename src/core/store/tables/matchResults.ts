import { type MatchProgress, type MatchResult, userAfterMatch } from '../../progression';
import { useGameSession } from '../../service/gameSession';
import type { ResultRecord } from '../../service/onlineConnection';
import { refreshOwnRecord } from '../lateAnswers';
import { storeGuards } from '../storeGuards';
import type { Store } from '../storeTypes';
import { isMatchRunning } from '../tableGame';

/** How the service has settled a match, whether it played that itself or heard of it from this phone. */
export interface MatchAnswer {
  ok?: boolean;
  /** The service takes no result of this match any more, so it pays nothing. */
  refused?: true;
  /** The player's whole new balance. */
  chips?: number | null;
  progress?: MatchProgress | null;
  table?: ResultRecord['table'];
}

/** What a results screen knows of the player's gains. */
export interface MatchGains extends Pick<MatchAnswer, 'table' | 'refused'> {
  /** Null while the service still counts, and of a match that it has refused. */
  data: MatchProgress | null;
}

/** A results screen speaks of gains that are still being counted for no longer than this. */
export const RESULT_WAIT_MS = 25_000;

/** Null when there is nothing to tell. */
export function gainsOf({ ok, refused, progress, table = null }: MatchAnswer): MatchGains | null {
  if (refused) return { data: null, refused };
  return ok && progress ? { data: progress, table } : null;
}

/** Books what a match has brought the player, whichever screen they look at. */
export function bookResult(store: Store, answer: MatchAnswer, outcome: MatchResult | undefined): void {
  const { ok, chips, progress, table } = answer;
  const isPaid = typeof chips === 'number';
  const expected = store.getState().user.chips + (table?.payout ?? 0) + (table?.extra ?? 0);
  // An older answer about the balance must not take the prize away again.
  if (isPaid) storeGuards.balance += 1;
  store.setState(({ user }) => {
    const paid = isPaid ? { ...user, chips } : user;
    return { user: ok && progress && outcome ? userAfterMatch(paid, progress, outcome) : paid };
  });
  // It comes on another line than what the player buys and gives meanwhile, and may be older.
  if (isPaid && chips !== expected) void refreshOwnRecord(store);
}

/** Takes the end of a match on the service into the app store, and what it has brought. Set up once, with the store. */
export function bookServiceMatches(store: Store): void {
  useGameSession.subscribe(({ tableId, view, end, result }, before) => {
    const { game } = store.getState();
    if ((end || view?.matchOver) && game?.tableId === tableId && isMatchRunning(game)) {
      store.setState({ game: { ...game, phase: 'finished', matchOver: true } });
    }
    if (result && result !== before.result) bookResult(store, result, end?.outcome);
  });
}
