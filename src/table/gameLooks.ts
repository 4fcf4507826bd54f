import type { GameKey } from '../core/catalog';

export interface GameTheme {
  main: string;
  dark: string;
  light: string;
  /** The ground of the game's table. */
  bg: string;
  /** The game's tile, light to dark. */
  tile: readonly [string, string];
}

export const GAME_THEME: Record<GameKey, GameTheme> = {
  okey101: { main: '#E85D4C', dark: '#B93A2B', light: '#FFE4E0', bg: '#1E3A5F', tile: ['#FF8A7A', '#E85D4C'] },
  okey: { main: '#3B82F6', dark: '#1D4ED8', light: '#DBEAFE', bg: '#1E3A5F', tile: ['#7DB4FF', '#3B82F6'] },
  renk: { main: '#C026D3', dark: '#A21CAF', light: '#FAE8FF', bg: '#2A1238', tile: ['#F0ABFC', '#C026D3'] },
  pisti: { main: '#10B981', dark: '#047857', light: '#D1FAE5', bg: '#0B4A3A', tile: ['#6EE7B7', '#10B981'] },
  batak: { main: '#7C3AED', dark: '#6D28D9', light: '#EDE9FE', bg: '#22184A', tile: ['#C4B5FD', '#7C3AED'] },
  tavla: { main: '#D97706', dark: '#B45309', light: '#FEF3C7', bg: '#3B2412', tile: ['#FCD34D', '#D97706'] },
  gece: { main: '#E11D48', dark: '#BE123C', light: '#FFE4E6', bg: '#1A0E26', tile: ['#FDA4AF', '#9F1239'] },
  ciz: { main: '#0D9488', dark: '#0F766E', light: '#CCFBF1', bg: '#0F2E2C', tile: ['#5EEAD4', '#0D9488'] },
  casus: { main: '#4F46E5', dark: '#4338CA', light: '#E0E7FF', bg: '#161A3D', tile: ['#A5B4FC', '#4F46E5'] },
};
