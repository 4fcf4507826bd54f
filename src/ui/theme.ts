import type { League } from '../core/contentDefaults';
import { LOW_END_AT_BOOT } from '../core/device';
import { LEAGUE_COLORS } from './rankTones';

/** The app's main colours. Many files also use literal ones. */
export const colors = {
  bg: '#F3F5F9',
  bgMint: '#EEF1F8',
  primary: '#E85D4C',
  primarySoft: '#FFD4CC',
  primaryDark: '#1B2A4A',
  primaryDarker: '#121C33',
  accent: '#F5A524',
  accentSoft: '#FEF3C7',
  text: '#121826',
  textMuted: '#64748B',
  textLight: '#94A3B8',
  surface: '#FFFFFF',
  border: '#E2E8F0',
  coinGold: '#F5C542',
  danger: '#EF4444',
  chipFree: '#FFF1EE',
  bannerYellow: '#FFF7ED',
  onlineBar: '#E8EEF9',
  overlay: 'rgba(18, 28, 51, 0.55)',
  tableFelt: '#1E3A5F',
  tableFeltDark: '#152A45',
  rank: LEAGUE_COLORS,
} as const;

export const spacing = { xs: 4, sm: 8, md: 12, lg: 16, xl: 20, xxl: 24, xxxl: 32 } as const;

export const radii = { sm: 8, md: 12, lg: 16, xl: 20, xxl: 24, pill: 999 } as const;

// Drawing the shadows of many rows makes a slow phone drop frames, so a phone that counts as low-end at launch gets
// flatter ones.
export const shadows = {
  soft: {
    shadowColor: '#1B2A4A',
    shadowOffset: { width: 0, height: 2 },
    shadowOpacity: 0.08,
    shadowRadius: 8,
    elevation: LOW_END_AT_BOOT ? 1 : 3,
  },
  card: {
    shadowColor: '#1B2A4A',
    shadowOffset: { width: 0, height: 4 },
    shadowOpacity: 0.1,
    shadowRadius: 12,
    elevation: LOW_END_AT_BOOT ? 2 : 4,
  },
} as const;

/**
 * Keeps a view visible where it overlaps an earlier sibling with one of these shadows. Without an elevation of its own,
 * Android would draw it below that sibling.
 */
export const aboveShadowsStyle = { elevation: shadows.card.elevation } as const;

/** The names of the leagues in capitals. */
export const rankLabel = {
  BRONZ: 'BRONZ',
  GUMUS: 'GÜMÜŞ',
  ALTIN: 'ALTIN',
  ELMAS: 'ELMAS',
  EFSANE: 'EFSANE',
} as const satisfies Record<League, string>;
