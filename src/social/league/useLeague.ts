import { useCallback, useMemo, useRef, useState } from 'react';
import { inRankLp } from '../../core/progression';
import { poll } from '../../core/service/polling';
import { refusalOf } from '../../core/service/refusal';
import { type LeagueEntry, type LeaguePeriod, type LeagueView, socialApi } from '../../core/service/socialApi';
import { stopwatch } from '../../core/stopwatch';
import { useAppStore } from '../../core/store';
import type { User } from '../../core/store/records';
import { useShownUser } from '../../ui/shownUser';
import { useAsTimePasses } from '../../ui/useAsTimePasses';
import { useWhileInFront } from '../../ui/useScreenFocus';
import { phoneBoard, pointsOf } from './phoneBoard';

const FRESH_MS = 60_000;
/** More than that, or every second look would find the board of the one before it still fresh. */
const LOOK_MS = 65_000;
const STANDARD_POINTS = { win: 30, draw: 8, lose: -12 };

/** Every board that came in, for all screens. Each player has their own: it says where they stand, without whom they blocked. */
const cache = new Map<string, KnownBoard>();
const keyOf = (period: LeaguePeriod, playerAndBlocked: string) => `${period} ${playerAndBlocked}`;

interface KnownBoard extends Shown {
  view: LeagueView;
  /** How many matches the player had to their name: the next one changes the board. */
  games: number;
  age: () => number;
}

/** The week that it tells of has ended since it came in. */
const isLastWeeks = (known?: KnownBoard): boolean =>
  known?.view.resetsIn ? known.age() >= 1000 * known.view.resetsIn : false;

interface Shown {
  key: string;
  view?: LeagueView;
  status: 'loading' | 'ready' | 'error';
}

/** The same record each time, so that a board that is still fresh isn't drawn again. */
const fromCache = (key: string): Shown => cache.get(key) ?? { key, status: 'loading' };

export interface LeagueState {
  period: LeaguePeriod;
  setPeriod(period: LeaguePeriod): void;
  status: Shown['status'];
  /** The service has no league, and the phone ranks whom it knows. */
  legacy: boolean;
  load(period: LeaguePeriod, force?: boolean): Promise<void>;
  view?: LeagueView;
  items: LeagueEntry[];
  /** The player's own place, wherever it is. */
  mine?: LeagueEntry;
  /** What a match brings. */
  pts: { win: number; draw: number; lose: number };
  weekly: boolean;
  /** An entry's points within its league, where they are known. */
  rankLp(entry: LeagueEntry): number | undefined;
  authed: boolean;
}

const NOBODY: User[] = [];
const NO_ENTRIES: LeagueEntry[] = [];

/** The league's boards, for one place that shows them. */
export function useLeague(): LeagueState {
  const authed = useAppStore((state) => state.isAuthenticated);
  const playerAndBlocked = useAppStore(({ user, blockedUserIds }) => [user.id, ...blockedUserIds].join());
  const ownPoints = useShownUser(pointsOf);
  const games = useAppStore((state) => state.user.gamesPlayed ?? 0);
  const [period, setPeriod] = useState<LeaguePeriod>('week');
  const [legacy, setLegacy] = useState(false);
  const key = keyOf(period, playerAndBlocked);
  const [held, setHeld] = useState(() => fromCache(key));
  const newest = useRef(0);

  const load = useCallback(
    async (wanted: LeaguePeriod, force = false) => {
      const wantedKey = keyOf(wanted, playerAndBlocked);
      const known = cache.get(wantedKey);
      newest.current += 1;
      const mine = newest.current;
      setHeld(fromCache(wantedKey));
      if (known?.games === games && !force && known.age() < FRESH_MS && !isLastWeeks(known)) return;
      try {
        const view = await socialApi.league(wanted);
        const board: KnownBoard = { key: wantedKey, view, status: 'ready', games, age: stopwatch() };
        cache.set(wantedKey, board);
        if (newest.current !== mine) return;
        setLegacy(false);
        setHeld(board);
      } catch (error) {
        if (newest.current !== mine) return;
        const hasNone = refusalOf(error)?.status === 404;
        if (hasNone) setLegacy(true);
        setHeld({ key: wantedKey, view: known?.view, status: known || hasNone ? 'ready' : 'error' });
      }
    },
    [playerAndBlocked, games],
  );
  const isOver = useAsTimePasses(() => isLastWeeks(cache.get(key)));
  // biome-ignore lint/correctness/useExhaustiveDependencies: a board that stays in front is asked for anew when its week ends
  useWhileInFront(() => poll(() => load(period), LOOK_MS).stop, [period, load, isOver]);

  const users = useAppStore((state) => (legacy ? state.users : NOBODY));
  const me = useAppStore((state) => (legacy && state.isAuthenticated ? state.user : undefined));
  const ofPhone = useMemo(() => (legacy ? phoneBoard(users, me) : undefined), [legacy, users, me]);
  // Until the board of another player or period has been looked for, nothing of the former one may show.
  const shown = held.key === key ? held : fromCache(key);
  const view = ofPhone ?? shown.view;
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
    status: ofPhone ? 'ready' : shown.status,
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
