import { colors } from './theme';

/** The colours of the tile tables. */
export const T = {
  feltTop: '#284A76',
  feltMid: colors.tableFelt,
  feltBottom: colors.tableFeltDark,
  panel: 'rgba(9, 18, 36, 0.42)',
  panelStrong: 'rgba(10, 19, 38, 0.80)',
  panelBorder: 'rgba(220, 232, 255, 0.12)',
  board: 'rgba(8, 16, 34, 0.26)',
  boardBorder: 'rgba(220, 232, 255, 0.07)',
  text: '#F4F7FC',
  textMuted: 'rgba(222, 232, 250, 0.66)',
  /** The accent colour, which also marks whose turn it is. */
  gold: colors.coinGold,
  goldSoft: 'rgba(245, 197, 66, 0.16)',
  /** Mainly for warnings and primary actions. */
  coral: colors.primary,
  coralDeep: '#C9483A',
  coralSoft: 'rgba(232, 93, 76, 0.20)',
  navy: colors.primaryDark,
  navyDeep: colors.primaryDarker,
} as const;
