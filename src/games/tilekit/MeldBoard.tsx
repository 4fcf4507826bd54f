import type { Ref } from 'react';
import type { View } from 'react-native';
import type { BoardCell } from './meldGrid';

export { type BoardCell, type BoardMeld, emptyCell, gridKey, packSeriesGrid } from './meldGrid';

export interface MeldBoardProps {
  grid: readonly BoardCell[][];
  cellW: number;
  cellH: number;
  cols: number;
  onPressCell: (meldId: string, pending: boolean) => void;
  boardRef?: Ref<View>;
  minRows?: number;
  /** Ids of tiles that have been on the table before: they enter without a show. */
  seen: ReadonlySet<string>;
  /** Ids of melds that take the dragged tile, joined by commas. */
  hot?: string;
}

export function MeldBoard(_: MeldBoardProps) {
  return null;
}
