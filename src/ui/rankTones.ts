import { LEAGUES, type League } from '../core/contentDefaults';
import { ownPropertyOf } from '../core/lookup';

export interface RankTones {
  light: string;
  mid: string;
  dark: string;
  /** For text on a dark background. */
  onDark: string;
}

interface BuiltInRank extends RankTones {
  label: string;
}

/** The service uses these colours, too. They aren't defined in theme.ts, because only the app can load that file. */
export const LEAGUE_COLORS: Record<League, string> = {
  BRONZ: '#B87333',
  GUMUS: '#9CA3AF',
  ALTIN: '#D4AF37',
  ELMAS: '#6366F1',
  EFSANE: '#7C3AED',
};

/** Each league's colours, and its label unless the service sends another. */
export const BUILT_IN_RANKS: Record<League, BuiltInRank> = {
  BRONZ: { label: 'Bronz', light: '#F5C8A0', mid: '#AF693D', dark: '#633E2E', onDark: '#EBAA7C' },
  GUMUS: { label: 'Gümüş', light: '#F2F7FF', mid: '#9FAFC6', dark: '#4A607D', onDark: '#D7E0EE' },
  ALTIN: { label: 'Altın', light: '#FFF1AD', mid: '#E1AD42', dark: '#926122', onDark: '#F6C95A' },
  ELMAS: { label: 'Elmas', light: '#D2FFFF', mid: '#60CDE8', dark: '#286FAD', onDark: '#7FDDF2' },
  EFSANE: { label: 'Efsane', light: '#FFE4B5', mid: '#ED9277', dark: '#8F3E65', onDark: '#F4A38C' },
};

/** Returns a rank's index in the built-in order. A rank that the app doesn't know counts as the lowest. */
export const rankTier = (code: string): number => Math.max(0, LEAGUES.indexOf(code as League));

export function rankTones(code: string): RankTones {
  const { light, mid, dark, onDark } = ownPropertyOf(BUILT_IN_RANKS, code) ?? BUILT_IN_RANKS.BRONZ;
  return { light, mid, dark, onDark };
}
