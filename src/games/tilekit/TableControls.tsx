import type { ReactNode, Ref } from 'react';
import type { View, ViewStyle } from 'react-native';
import type { Tile } from '../okey101/rules/tiles';
import type { GameIconName } from './icons';
import type { LayoutFrame } from './layout';

export const abs = ({ x, y, w, h }: LayoutFrame): ViewStyle => ({
  position: 'absolute',
  left: x,
  top: y,
  width: w,
  height: h,
});

export interface IconButtonProps {
  icon?: GameIconName;
  onPress?: () => void;
  onLongPress?: () => void;
  size?: number;
  /** Dimmed, but it still answers. */
  off?: boolean;
  label: string;
  children?: ReactNode;
}
export function IconButton(_: IconButtonProps) {
  return null;
}

export function CoinPill(_: { chips: number; width: number; onPress: () => void }) {
  return null;
}

export function RoundPill(_: { round: number; max: number; onPress?: () => void }) {
  return null;
}

export interface StockPileProps {
  count: number;
  tileW: number;
  tileH: number;
  hot?: boolean;
  /** The top tile is in the player's hand. */
  lifted?: boolean;
  /** Where tiles fly from. */
  anchorRef?: Ref<View>;
}
export function StockPile(_: StockPileProps) {
  return null;
}

export function IndicatorWell(_: { indicator?: Tile | null; tileW: number; tileH: number }) {
  return null;
}

export interface DiscardSlotProps {
  tile?: Tile | null;
  tileW: number;
  tileH: number;
  hot?: boolean;
  warn?: boolean;
  /** The tile is on its way. */
  hidden?: boolean;
  /** A blank keeps the room of a caption free. */
  caption?: string;
  grow?: boolean;
  slotRef?: Ref<View>;
}
export function DiscardSlot(_: DiscardSlotProps) {
  return null;
}

export interface OpenMeterProps {
  value: number;
  target: number;
  opened: boolean;
  /** Diameter of the full form. */
  size: number;
  compact?: boolean;
}
export function OpenMeter(_: OpenMeterProps) {
  return null;
}

export interface ModalButton {
  label: string;
  kind?: 'primary' | 'ghost' | 'danger';
  onPress?: () => void;
}
export interface ModalNotice {
  title: string;
  message: string;
  buttons?: ModalButton[];
}
export function MessageModal(_: { notice?: ModalNotice | null; onClose: () => void }) {
  return null;
}
