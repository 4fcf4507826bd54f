import { create } from 'zustand';
import { getAccessToken } from '../../../core/service/http';
import { isServerTable } from '../../../core/store/currentGame';
import type { Store } from '../../../core/store/storeTypes';
import {
  applyMatchGains,
  MAX_GAINS_WAIT_MS,
  type MatchGains,
  type MatchSettlement,
  matchGainsOf,
} from '../../../core/store/tables/matchResults';
import { reportMatchResult } from '../../../core/store/tables/pendingReports';
import { isMatchOver, outcomeForPayout } from '../rules/results';
import { type GameRecord, get101Game } from './record';

interface LastMatch {
  key: string;
  /** Whether the phone has begun to report the match to the service, or has applied the service's result. */
  settled: boolean;
  gains: MatchGains | null;
}

/**
 * The last match that this phone has settled, or that is still waiting for the service's result. Its results can be
 * reopened any number of times, but the match is settled only once.
 */
export const useLastMatchSettlement = create<LastMatch>()(() => ({ key: '', settled: false, gains: null }));

/**
 * Returns a key that identifies a finished match. While a match on the phone is still running, its key changes with
 * every hand, because `startedAt` does.
 */
export const matchKey = ({ tableId, startedAt = 0 }: Pick<GameRecord, 'tableId' | 'startedAt'>): string =>
  `${tableId}|${startedAt}`;

/**
 * Settles a 101 match when it ends, whichever screen is shown. The result of a match on this phone is reported to the
 * service if the player is signed in. The result of a match on the service is applied here. Set up once, with the
 * store.
 */
export function installOkey101Settlement(store: Store): void {
  store.subscribe((state, previous) => {
    const { online } = state;
    const game = get101Game(state);
    if (!game || (game === previous.game && online?.result === previous.online?.result)) return;
    rememberStart(game);
    if (!isMatchOver(game)) return;
    const key = matchKey(game);
    if (!game.online) {
      if (getAccessToken() && beginSettling(key)) void reportMatch(store, key, game);
    } else if (online?.result) {
      const outcome = online.end?.outcome ?? outcomeForPayout(game);
      if (!beginSettling(key)) return;
      applyMatchGains(store, online.result, outcome);
      showGains(key, online.result);
    } else if (useLastMatchSettlement.getState().key !== key) {
      awaitGains(key, false);
    }
  });
}

/**
 * The current match's table, and the time from which the match's duration is counted. The match's own `startedAt` can't
 * be used for that, because on the phone it changes with every hand.
 */
let matchStart = { tableId: '', at: 0 };

function rememberStart({ tableId, round, startedAt }: GameRecord): void {
  if (startedAt && (matchStart.tableId !== tableId || round === 1)) matchStart = { tableId, at: startedAt };
}

/** Marks the match as settled. Returns false if it already was, so that it is reported or counted only once. */
function beginSettling(key: string): boolean {
  const last = useLastMatchSettlement.getState();
  if (last.key === key && last.settled) return false;
  awaitGains(key, true);
  return true;
}

function awaitGains(key: string, settled: boolean): void {
  useLastMatchSettlement.setState({ key, settled, gains: { data: null } });
  setTimeout(() => {
    const last = useLastMatchSettlement.getState();
    if (last.key === key && last.gains?.data === null) useLastMatchSettlement.setState({ gains: null });
  }, MAX_GAINS_WAIT_MS);
}

async function reportMatch(store: Store, key: string, game: GameRecord): Promise<void> {
  const answer = await reportMatchResult(store, game.tableId, {
    tableName: game.tableName || 'Masa',
    stake: game.stake || 0,
    result: outcomeForPayout(game),
    durationSec: matchStart.at ? Math.max(1, Math.round((Date.now() - matchStart.at) / 1000)) : 0,
    rounds: game.maxRounds || 1,
    matchId: key,
    ...(isServerTable(game.tableId) && { tableId: game.tableId }),
  });
  showGains(key, answer);
}

function showGains(key: string, answer: MatchSettlement): void {
  if (useLastMatchSettlement.getState().key !== key) return;
  useLastMatchSettlement.setState({ gains: matchGainsOf(answer) });
}
