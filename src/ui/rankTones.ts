import { own } from '../core/lookup';

export interface RankTones {
  light: string;
  mid: string;
  dark: string;
  /** For texts and lines on a dark ground. */
  onDark: string;
}

interface BuiltInRank extends RankTones {
  label: string;
  color: string;
}

/** The ranks that the app has drawings and colours for, lowest first. */
export const BUILT_IN_RANKS: Record<string, BuiltInRank> = {
  BRONZ: { label: 'Bronz', color: '#B87333', light: '#F5C8A0', mid: '#AF693D', dark: '#633E2E', onDark: '#EBAA7C' },
  GUMUS: { label: 'Gümüş', color: '#9CA3AF', light: '#F2F7FF', mid: '#9FAFC6', dark: '#4A607D', onDark: '#D7E0EE' },
  ALTIN: { label: 'Altın', color: '#D4AF37', light: '#FFF1AD', mid: '#E1AD42', dark: '#926122', onDark: '#F6C95A' },
  ELMAS: { label: 'Elmas', color: '#6366F1', light: '#D2FFFF', mid: '#60CDE8', dark: '#286FAD', onDark: '#7FDDF2' },
  EFSANE: { label: 'Efsane', color: '#7C3AED', light: '#FFE4B5', mid: '#ED9277', dark: '#8F3E65', onDark: '#F4A38C' },
};
const CODES = Object.keys(BUILT_IN_RANKS);

/** The place in the built-in order; a rank that the app doesn't know counts as the lowest. */
export const rankTier = (code: string): number => Math.max(0, CODES.indexOf(code));

export function rankTones(code: string): RankTones {
  const { light, mid, dark, onDark } = own(BUILT_IN_RANKS, code) ?? BUILT_IN_RANKS.BRONZ;
  return { light, mid, dark, onDark };
}
