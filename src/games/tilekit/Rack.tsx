import type { Ref } from 'react';
import { type SharedValue, useSharedValue } from 'react-native-reanimated';
import type { Tile } from '../okey101/rules/tiles';
import type { LayoutFrame } from './layout';

export { computeLayout, indexToPosition, positionToIndex, RACK_H } from './rackGeometry';

/** The finger, for a ghost that the table draws above everything. All four live on the UI thread. */
export interface RackDrag {
  /** Counted from the rack's own corner. */
  x: SharedValue<number>;
  y: SharedValue<number>;
  visible: SharedValue<boolean>;
  /** The slot that the dragged tile left, or -1. */
  active: SharedValue<number>;
}

export interface Ghost {
  tile: Tile;
  w: number;
  h: number;
}

export interface RackHandle {
  /** The window box of a tile in this slot, measured now; null when there is none to be had. */
  slotBox(slot: number): Promise<LayoutFrame | null>;
  /** The slot under a point of the window, or -1. */
  hitSlot(x: number, y: number): number;
  remasure(): void;
}

export interface RackProps {
  ref?: Ref<RackHandle>;
  tiles: readonly (Tile | null)[];
  selected: readonly string[];
  hotIds?: readonly string[];
  height?: number;
  spread?: boolean;
  tileAspect?: number;
  sideInset?: number;
  cols?: number;
  rows?: number;
  /** Lies in the rack, but is still on its way there. */
  flyingTileId?: string | null;
  drag?: RackDrag;
  onSelect: (tileId: string) => void;
  onDoubleSelect?: (tileId: string) => void;
  onReorder: (from: number, to: number) => void;
  /** Asked first at every drop, with a point of the window. True: the table took the tile. */
  onDiscardAttempt?: (tileId: string, x: number, y: number) => boolean;
  onDragTile?: (tileId: string | null) => void;
  onGhost?: (ghost: Ghost | null) => void;
}

export function useRackDrag(): RackDrag {
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  const visible = useSharedValue(false);
  const active = useSharedValue(-1);
  return { x, y, visible, active };
}

export function Rack(_: RackProps) {
  return null;
}

export interface RackGhostProps {
  tile?: Tile | null;
  sizeW: number;
  sizeH: number;
  dragX: RackDrag['x'];
  dragY: RackDrag['y'];
  visible: RackDrag['visible'];
  active: RackDrag['active'];
  offsetX?: number;
  offsetY?: number;
}

export function RackGhost(_: RackGhostProps) {
  return null;
}

export interface GhostLayerProps {
  /** Give `show` to the rack as `onGhost`: the table itself then isn't drawn again when a drag begins. */
  ref: Ref<{ show(ghost: Ghost | null): void }>;
  drag: RackDrag;
  offsetX: number;
  offsetY: number;
}

export function GhostLayer(_: GhostLayerProps) {
  return null;
}

export const ghostLift = (h: number): number => {
  'worklet';
  return Math.round(0.3 * h) + 4;
};

/** The box of a tile that hangs over a finger. */
export const ghostBox = (x: number, y: number, w: number, h: number): LayoutFrame => ({
  x: x - w / 2,
  y: y - ghostLift(h) - h / 2,
  w,
  h,
});

export function TableBackdrop(_: { width: number; height: number; landscape: boolean }) {
  return null;
}
