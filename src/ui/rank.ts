/*
 * Builds the ordered list of ranks that the UI shows, from the ranks in the store and a built-in
 * table. The hooks read the store and pass its ranks to `orderRanks`, which sorts them and fills
 * gaps from the table. Shades for drawing come from the table alone, whatever the store holds.
 */
import { useMemo } from 'react';
import { own } from '../core/lookup';
import { useAppStore } from '../core/store';
import type { LeagueRank } from '../core/store/storeTypes';

export interface RankTones {
  light: string;
  mid: string;
  dark: string;
  /** For texts and lines on a dark ground. */
  onDark: string;
}

export interface RankMeta {
  code: string;
  label: string;
  color: string;
  /** The place in the league's order, lowest first. */
  index: number;
}

interface BuiltInRank extends RankTones {
  label: string;
  color: string;
}

const BUILT_IN: Record<string, BuiltInRank> = {
  BRONZ: { label: 'Bronz', color: '#B87333', light: '#F5C8A0', mid: '#AF693D', dark: '#633E2E', onDark: '#EBAA7C' },
  GUMUS: { label: 'Gümüş', color: '#9CA3AF', light: '#F2F7FF', mid: '#9FAFC6', dark: '#4A607D', onDark: '#D7E0EE' },
  ALTIN: { label: 'Altın', color: '#D4AF37', light: '#FFF1AD', mid: '#E1AD42', dark: '#926122', onDark: '#F6C95A' },
  ELMAS: { label: 'Elmas', color: '#6366F1', light: '#D2FFFF', mid: '#60CDE8', dark: '#286FAD', onDark: '#7FDDF2' },
  EFSANE: { label: 'Efsane', color: '#7C3AED', light: '#FFE4B5', mid: '#ED9277', dark: '#8F3E65', onDark: '#F4A38C' },
};
/**
 * The key order of the table is the rank order, so moving an entry there changes tiers and the
 * default list.
 */
const CODES = Object.keys(BUILT_IN);
const UNKNOWN_COLOR = '#64748B';

/** The place in the built-in order; a rank that the app doesn't know counts as the lowest. */
export const rankTier = (code: string): number => Math.max(0, CODES.indexOf(code));

export function rankTones(code: string): RankTones {
  // An unknown code gets the shades of BRONZ.
  const { light, mid, dark, onDark } = own(BUILT_IN, code) ?? BUILT_IN.BRONZ;
  return { light, mid, dark, onDark };
}

/**
 * For an unknown code, the label is the code itself and the index is 0, the same as for BRONZ.
 */
const builtInMeta = (code: string, index = rankTier(code)): RankMeta => ({
  code,
  label: own(BUILT_IN, code)?.label ?? code,
  color: own(BUILT_IN, code)?.color ?? UNKNOWN_COLOR,
  index,
});

export function orderRanks(served: readonly LeagueRank[]): RankMeta[] {
  if (served.length === 0) return CODES.map((code) => builtInMeta(code));
  // A missing or non-numeric `sort` counts as 0, since NaN would make the comparison below
  // meaningless.
  const place = ({ sort }: LeagueRank) => Number(sort) || 0;
  // Sorts a copy, because `sort` works in place and would reorder the store's own array.
  return [...served]
    .sort((a, b) => place(a) - place(b))
    .map(({ code, label, color }, index) => {
      // The index is the position after sorting, not `sort` itself: sorts of 1, 3 and 4 give 0, 1
      // and 2.
      const standard = builtInMeta(code, index);
      return { ...standard, label: label || standard.label, color: color || standard.color };
    });
}

/** The league's ranks, lowest first. */
export function useRankList(): RankMeta[] {
  const served = useAppStore((state) => state.ranks);
  return useMemo(() => orderRanks(served), [served]);
}

export function useRankMeta(code: string): RankMeta {
  const ranks = useRankList();
  return ranks.find((rank) => rank.code === code) ?? builtInMeta(code);
}
