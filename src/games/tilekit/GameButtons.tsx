import type { StyleProp, ViewStyle } from 'react-native';
import type { GameIconName } from './icons';

export interface GameButtonProps {
  /** A line break starts a second line. */
  label: string;
  a11yLabel?: string;
  onPress: () => void;
  tone: 'coral' | 'gold' | 'navy';
  glyph?: 'series' | 'pairs';
  icon?: GameIconName;
  /** The player's next useful move. */
  glow?: boolean;
  /** Still answers: the action says why it can't be done. */
  dim?: boolean;
  layout?: 'row' | 'stack';
  width: number;
  height: number;
  style?: StyleProp<ViewStyle>;
}
export function GameButton(_: GameButtonProps) {
  return null;
}

export function TileGlyph(_: { kind: 'series' | 'pairs'; height: number; arrow?: 'up' | 'down' }) {
  return null;
}

export interface SortButtonsProps {
  onSort: (kind: 'series' | 'pairs') => void;
  width: number;
  height: number;
  vertical?: boolean;
}
export function SortButtons(_: SortButtonsProps) {
  return null;
}
