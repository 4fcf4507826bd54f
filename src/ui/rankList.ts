/*
 * Merges the leagues in the store with the app's built-in labels and colours into one sorted list
 * of ranks. Both hooks go through `ranksFromLeagues`, and a single rank is then looked up by its
 * code.
 */
import { useMemo } from 'react';
import { LEAGUES } from '../core/contentDefaults';
import { ownPropertyOf } from '../core/lookup';
import { useAppStore } from '../core/store';
import type { ServedLeague } from '../core/store/storeTypes';
import { BUILT_IN_RANKS, rankTier } from './rankTones';
import { colors } from './theme';

export interface RankMeta {
  code: string;
  label: string;
  color: string;
  /** The rank's index in the order from lowest to highest. */
  index: number;
}

const UNKNOWN_COLOR = '#64748B';

const builtInMeta = (code: string, index = rankTier(code)): RankMeta => ({
  code,
  label: ownPropertyOf(BUILT_IN_RANKS, code)?.label ?? code,
  color: ownPropertyOf(colors.rank, code) ?? UNKNOWN_COLOR,
  index,
});

export function ranksFromLeagues(served: readonly ServedLeague[]): RankMeta[] {
  if (served.length === 0) return LEAGUES.map((code) => builtInMeta(code));
  // Leagues without a `sort` count as 0; those with equal values keep their served order.
  const sortKey = ({ sort = 0 }: ServedLeague) => sort;
  return [...served]
    .sort((a, b) => sortKey(a) - sortKey(b))
    .map(({ code, label, color }, index) => {
      const standard = builtInMeta(code, index);
      // `||` rather than `??` makes an empty label or colour fall back too.
      return { ...standard, label: label || standard.label, color: color || standard.color };
    });
}

/** Returns all ranks, lowest first. */
export function useRankList(): RankMeta[] {
  const served = useAppStore((state) => state.ranks);
  return useMemo(() => ranksFromLeagues(served), [served]);
}

export function useRankMeta(code: string): RankMeta {
  const ranks = useRankList();
  // A code that isn't in the list gets its built-in index, which may equal that of a listed rank.
  return ranks.find((rank) => rank.code === code) ?? builtInMeta(code);
}
