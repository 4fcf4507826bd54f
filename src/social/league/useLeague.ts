import { useCallback, useMemo, useRef, useState } from 'react';
import { inRankLp } from '../../core/progression';
import { poll } from '../../core/service/polling';
import { refusalOf } from '../../core/service/refusal';
import { type LeagueEntry, type LeaguePeriod, type LeagueView, socialApi } from '../../core/service/socialApi';
import { startStopwatch } from '../../core/stopwatch';
import { useAppStore } from '../../core/store';
import type { User } from '../../core/store/records';
import { useWhileFocused } from '../../ui/screenFocus';
import { useOwnUser } from '../../ui/useOwnUser';
import { useTimeDependentValue } from '../../ui/useTimeDependentValue';
import { leaguePointsOf, localLeaderboard } from './localLeaderboard';

const FRESH_MS = 60_000;
/** Milliseconds between polls. If this were less than `FRESH_MS`, some polls would find the last board still fresh. */
const POLL_MS = 65_000;
const STANDARD_POINTS = { win: 30, draw: 8, lose: -12 };

/**
 * All loaded boards, shared by all screens. Boards differ between players: they show the player's own place, and leave
 * out whom the player has blocked.
 */
const cache = new Map<string, CachedBoard>();
const keyOf = (period: LeaguePeriod, playerAndBlocked: string) => `${period} ${playerAndBlocked}`;

interface CachedBoard extends BoardState {
  view: LeagueView;
  /** The player's number of matches when the board was requested. After another match, the board is out of date. */
  games: number;
  age: () => number;
}

/** Whether the week of the board has ended since it was loaded. */
const hasWeekEnded = (cached?: CachedBoard): boolean =>
  cached?.view.resetsIn ? cached.age() >= 1000 * cached.view.resetsIn : false;

interface BoardState {
  key: string;
  view?: LeagueView;
  status: 'loading' | 'ready' | 'error';
}

/**
 * Returns the cached board, or an empty one that counts as loading. The cached object is the same each time, so
 * applying it again doesn't re-render anything.
 */
const fromCache = (key: string): BoardState => cache.get(key) ?? { key, status: 'loading' };

export interface LeagueState {
  period: LeaguePeriod;
  setPeriod(period: LeaguePeriod): void;
  status: BoardState['status'];
  /** Whether the service has no league. The phone then ranks the players it knows. */
  legacy: boolean;
  load(period: LeaguePeriod, force?: boolean): Promise<void>;
  view?: LeagueView;
  items: LeagueEntry[];
  /** The player's own place, which may be below those in `items`. */
  mine?: LeagueEntry;
  /** League points for each result of a match. */
  pts: { win: number; draw: number; lose: number };
  weekly: boolean;
  /** Returns the entry's points above the minimum of its league, or undefined if they aren't known. */
  rankLp(entry: LeagueEntry): number | undefined;
  authed: boolean;
}

const NOBODY: User[] = [];
const NO_ENTRIES: LeagueEntry[] = [];

/** Returns the board of the selected period. Each component that calls this has its own selection. */
export function useLeague(): LeagueState {
  const authed = useAppStore((state) => state.isAuthenticated);
  const playerAndBlocked = useAppStore(({ user, blockedUserIds }) => [user.id, ...blockedUserIds].join());
  const ownPoints = useOwnUser(leaguePointsOf);
  const games = useAppStore((state) => state.user.gamesPlayed ?? 0);
  const [period, setPeriod] = useState<LeaguePeriod>('week');
  const [legacy, setLegacy] = useState(false);
  const key = keyOf(period, playerAndBlocked);
  const [current, setCurrent] = useState(() => fromCache(key));
  const lastRequest = useRef(0);

  const load = useCallback(
    async (requestedPeriod: LeaguePeriod, force = false) => {
      const requestedKey = keyOf(requestedPeriod, playerAndBlocked);
      const cached = cache.get(requestedKey);
      lastRequest.current += 1;
      const request = lastRequest.current;
      setCurrent(fromCache(requestedKey));
      if (cached?.games === games && !force && cached.age() < FRESH_MS && !hasWeekEnded(cached)) return;
      try {
        const view = await socialApi.league(requestedPeriod);
        const board: CachedBoard = { key: requestedKey, view, status: 'ready', games, age: startStopwatch() };
        cache.set(requestedKey, board);
        if (lastRequest.current !== request) return;
        setLegacy(false);
        setCurrent(board);
      } catch (error) {
        if (lastRequest.current !== request) return;
        const hasNoLeague = refusalOf(error)?.status === 404;
        if (hasNoLeague) setLegacy(true);
        setCurrent({ key: requestedKey, view: cached?.view, status: cached || hasNoLeague ? 'ready' : 'error' });
      }
    },
    [playerAndBlocked, games],
  );
  const isWeekOver = useTimeDependentValue(() => hasWeekEnded(cache.get(key)));
  // biome-ignore lint/correctness/useExhaustiveDependencies: an open board is reloaded when its week ends
  useWhileFocused(() => poll(() => load(period), POLL_MS).stop, [period, load, isWeekOver]);

  const users = useAppStore((state) => (legacy ? state.users : NOBODY));
  const me = useAppStore((state) => (legacy && state.isAuthenticated ? state.user : undefined));
  const localView = useMemo(() => (legacy ? localLeaderboard(users, me) : undefined), [legacy, users, me]);
  // After a change of player or period, the previous board must not show while the new one is loading.
  const shown = current.key === key ? current : fromCache(key);
  const view = localView ?? shown.view;
  const weekly = !legacy && period === 'week';

  const rankLp = useCallback(
    (entry: LeagueEntry) => {
      const own = entry.isMe ? ownPoints : undefined;
      const points = typeof entry.lp === 'number' ? entry.lp : weekly ? own : entry.points;
      return points === undefined ? undefined : inRankLp(entry.rank, points);
    },
    [weekly, ownPoints],
  );
  return {
    period,
    setPeriod,
    status: localView ? 'ready' : shown.status,
    legacy,
    load,
    view,
    items: view?.items ?? NO_ENTRIES,
    mine: view?.me ?? undefined,
    pts: view?.points ?? STANDARD_POINTS,
    weekly,
    rankLp,
    authed,
  };
}
