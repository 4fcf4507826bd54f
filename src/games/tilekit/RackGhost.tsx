import { memo, type Ref, useImperativeHandle, useState } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  Easing,
  ReduceMotion,
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { WILL_CHANGE } from '../../ui/willChange';
import type { LayoutFrame } from './layout';
import type { Tile } from './rules/tiles';
import { TileView } from './TileView';

/** The tile that the player is dragging. */
export interface DraggedTileState {
  id: string;
  /**
   * Slot where the tile would land now, or -1 once the table has taken the tile. Its ghost then stays visible for a
   * moment, to give the table time to show the tile elsewhere.
   */
  slot: number;
}

export const isStillDragged = (tile: DraggedTileState | null): tile is DraggedTileState => {
  'worklet';
  return tile !== null && tile.slot >= 0;
};

/** Position of the dragged tile. The ghost follows these values on the UI thread, without re-rendering. */
export interface DragPosition {
  /** Position of the finger, relative to the rack. */
  x: SharedValue<number>;
  y: SharedValue<number>;
  held: SharedValue<DraggedTileState | null>;
}

export function useDragPosition(): DragPosition {
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  const held = useSharedValue<DraggedTileState | null>(null);
  const [drag] = useState({ x, y, held });
  return drag;
}

/** The tile to draw above the finger, and its size on the rack. */
export interface GhostContent {
  tile: Tile;
  w: number;
  h: number;
}

export const GHOST_SCALE = 1.4;
// This animation also plays with reduced motion, because it shows that the tile was picked up.
const PICK_UP = { duration: 90, easing: Easing.out(Easing.quad), reduceMotion: ReduceMotion.Never };

/** Returns how far a tile rises above the finger, which would cover it otherwise. */
export const ghostLift = (h: number): number => {
  'worklet';
  return Math.round(0.3 * h) + 4;
};

/** Returns the box of a tile held above a finger. */
export const ghostBox = (x: number, y: number, w: number, h: number): LayoutFrame => ({
  x: x - w / 2,
  y: y - ghostLift(h) - h / 2,
  w,
  h,
});

export interface DraggedTileLayerHandle {
  show(ghost: GhostContent | null): void;
}

interface DraggedTileLayerProps {
  ref: Ref<DraggedTileLayerHandle>;
  drag: DragPosition;
  /** Position of the rack in this layer. */
  offsetX: number;
  offsetY: number;
}

/** Draws the dragged tile enlarged above the finger. It has its own state, so the table needn't re-render for it. */
export const DraggedTileLayer = memo(function DraggedTileLayer({ ref, drag, offsetX, offsetY }: DraggedTileLayerProps) {
  const [ghost, setGhost] = useState<GhostContent | null>(null);
  useImperativeHandle(ref, () => ({ show: setGhost }), []);
  const { x, y, held } = drag;
  const grip = useSharedValue(0);
  useAnimatedReaction(
    () => held.value !== null,
    (isHolding, before) => {
      if (isHolding !== before) grip.value = isHolding ? withTiming(1, PICK_UP) : 0;
    },
  );

  const { tile, w, h } = ghost ?? { w: 0, h: 0 };
  const id = tile?.id ?? '';
  const lift = ghostLift(h);
  const following = useAnimatedStyle(() => ({
    opacity: held.value?.id === id ? 1 : 0,
    transform: [
      { translateX: offsetX + x.value - w / 2 },
      { translateY: offsetY + y.value - 0.55 * h - lift * grip.value },
      { scale: 1 + (GHOST_SCALE - 1) * grip.value },
    ],
  }));
  const cast = useAnimatedStyle(() => ({
    opacity: held.value?.id === id ? 0.26 * grip.value : 0,
    transform: [
      { translateX: offsetX + x.value - w / 2 + 4 * grip.value },
      { translateY: offsetY + y.value - 0.55 * h - lift * grip.value + 14 * grip.value },
      { scale: 1 + 0.34 * grip.value },
    ],
  }));
  const size = { width: w, height: h };
  return (
    <>
      <Animated.View style={[styles.shadow, size, cast]} />
      <Animated.View testID="rack-ghost" style={[styles.ghost, size, following]}>
        {tile ? <TileView tile={tile} width={w} height={h} /> : null}
      </Animated.View>
    </>
  );
});

const styles = StyleSheet.create({
  ghost: { ...WILL_CHANGE, position: 'absolute', left: 0, top: 0, zIndex: 40, elevation: 40, pointerEvents: 'none' },
  shadow: {
    ...WILL_CHANGE,
    position: 'absolute',
    left: 0,
    top: 0,
    zIndex: 39,
    elevation: 39,
    borderRadius: 6,
    backgroundColor: '#000000',
    pointerEvents: 'none',
  },
});
