/*
 * Holds the table's shared colours, gradients and styles, so that its components draw on one
 * palette.
 */
import { StyleSheet } from 'react-native';

/** Colours of the table, which looks like ink on paper */
export const CIZ_TABLE_COLORS = {
  teal: '#0D9488',
  deep: '#0F766E',
  pale: '#CCFBF1',
  mist: '#F0FDFA',
  navy: '#1B2A4A',
  grey: '#64748B',
  faint: '#94A3B8',
  line: '#E2E8F0',
  ground: '#F3F5F9',
  red: '#E85D4C',
  green: '#16A34A',
  gold: '#B45309',
  amber: '#D97706',
  white: '#FFFFFF',
} as const;

/**
 * Ends in the palette's teal, so it follows any change there.
 */
export const TEAL_GRADIENT = ['#2DD4BF', CIZ_TABLE_COLORS.teal] as const;
export const GOLD_GRADIENT = ['#FFE08A', '#F5C542'] as const;

/**
 * The card's shadow is the palette's navy, 27,42,74, written out as numbers, so a new navy must be
 * copied here. `digits` gives numerals equal width, which keeps changing numbers from shifting.
 */
export const cizTableStyles = StyleSheet.create({
  card: {
    borderRadius: 16,
    borderWidth: 1,
    borderColor: CIZ_TABLE_COLORS.line,
    backgroundColor: CIZ_TABLE_COLORS.white,
    boxShadow: '0 2px 8px rgba(27,42,74,0.07)',
  },
  row: { flexDirection: 'row', alignItems: 'center' },
  centred: { alignItems: 'center', justifyContent: 'center' },
  through: { pointerEvents: 'none' },
  heavy: { fontWeight: '900' },
  digits: { fontVariant: ['tabular-nums'] },
  pressed: { opacity: 0.75 },
});
