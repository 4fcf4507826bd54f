import { type EarnedProgress, type MatchResult, userAfterMatch } from '../../progression';
import { useGameSession } from '../../service/gameSession';
import type { MatchResultRecord } from '../../service/onlineConnection';
import { isMatchRunning } from '../currentGame';
import { internalStoreState } from '../internalStoreState';
import { refreshOwnUser } from '../staleResponses';
import type { Store } from '../storeTypes';

/** How the service settled a match, whether it ran the match itself or received the result from this phone. */
export interface MatchSettlement {
  ok?: boolean;
  /** The service no longer accepts a result of this match, so it pays nothing. */
  refused?: true;
  /** The player's new balance, not the difference. */
  chips?: number | null;
  progress?: EarnedProgress | null;
  table?: MatchResultRecord['table'];
}

/** The player's gains, as far as a results screen knows them. */
export interface MatchGains extends Pick<MatchSettlement, 'table' | 'refused'> {
  /** Null while the service is still counting, and for a match that it has refused. */
  data: EarnedProgress | null;
}

/** Maximum time for which the results screens of 101 and Okey say that the player's gains are still being counted. */
export const MAX_GAINS_WAIT_MS = 25_000;

/** Returns null if there is nothing to show. */
export function matchGainsOf({ ok, refused, progress, table = null }: MatchSettlement): MatchGains | null {
  if (refused) return { data: null, refused };
  return ok && progress ? { data: progress, table } : null;
}

/** Applies the player's gains from a match, whichever screen is open. */
export function applyMatchGains(store: Store, answer: MatchSettlement, outcome: MatchResult | undefined): void {
  const { ok, chips, progress, table } = answer;
  const isPaid = typeof chips === 'number';
  const expected = store.getState().user.chips + (table?.payout ?? 0) + (table?.extra ?? 0);
  // A response to an earlier request must not remove the prize from the balance.
  if (isPaid) internalStoreState.balanceVersion += 1;
  store.setState(({ user }) => {
    const paid = isPaid ? { ...user, chips } : user;
    return { user: ok && progress && outcome ? userAfterMatch(paid, progress, outcome) : paid };
  });
  // The result arrives on a different connection from the responses to purchases and gifts, so its balance may be
  // older.
  if (isPaid && chips !== expected) void refreshOwnUser(store);
}

/**
 * In games that run only on the service, applies the end of the match and its gains to the app store. Set up once, with
 * the store.
 */
export function installMatchResultReceiver(store: Store): void {
  useGameSession.subscribe(({ tableId, view, end, result }, before) => {
    const { game } = store.getState();
    if ((end || view?.matchOver) && game?.tableId === tableId && isMatchRunning(game)) {
      store.setState({ game: { ...game, phase: 'finished', matchOver: true } });
    }
    if (result && result !== before.result) applyMatchGains(store, result, end?.outcome);
  });
}
