import { memo, useEffect, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { clamp01 } from '../../ui/easing';
import { useSystemReducedMotion } from '../../ui/reducedMotion';
import { withSpring } from '../../ui/spring';
import { T } from '../../ui/tableTokens';
import type { DragPosition } from './RackGhost';
import { indexToPosition, type RackLayout } from './rackGeometry';
import { getVisualIndex, type SlotsByTileId } from './rackPreview';
import type { Tile } from './rules/tiles';
import { TileView } from './TileView';

export interface RackGridLayout extends RackLayout {
  cols: number;
  rows: number;
}

/** Values that the rack shares with its tiles on the UI thread. */
export interface RackSharedValues extends DragPosition {
  grid: SharedValue<RackGridLayout>;
  slots: SharedValue<SlotsByTileId>;
  occupied: SharedValue<number[]>;
  /** Slot where a tile was last touched. -1 before the first touch, and once a tile has been picked up. */
  touched: SharedValue<number>;
  /** How far the touch has raised the tile in the slot `touched`, from 0 to 1. */
  touch: SharedValue<number>;
  /** Id of the tile whose quick tap may still become a double tap, or an empty string. */
  tapped: SharedValue<string>;
}

interface RackTileProps {
  tile: Tile;
  /** The tile's slot when this component was last rendered. */
  index: number;
  selected: boolean;
  hot: boolean;
  width: number;
  height: number;
  values: RackSharedValues;
}

const RISE_SPRING = { damping: 11, stiffness: 420, mass: 0.6 };
const SETTLE_SPRING = { damping: 17, stiffness: 380, mass: 0.6 };
/**
 * How far a touched tile rises, relative to a selected one. It rises at once, before it is clear whether the touch
 * selects or drags it.
 */
const TOUCHED_LIFT = 0.35;

/** A tile on the rack. Its position is computed on the UI thread, so a drag doesn't re-render it. */
export const RackTile = memo(RackTileView, arePropsEqual);

function RackTileView({ tile, index, selected, hot, width, height, values }: RackTileProps) {
  const { grid, slots, occupied, held, touched, touch } = values;
  const { id } = tile;

  const [lift, hasGlow] = useLift(selected);
  const placed = useAnimatedStyle(() => {
    const { slotW, slotH, tileW, tileH, originX, cols } = grid.value;
    const slot = slots.value[id] ?? index;
    const from = slots.value[held.value?.id ?? ''] ?? -1;
    const shownSlot = getVisualIndex(slot, from, held.value?.slot ?? -1, occupied.value, cols);
    const { x, y } = indexToPosition(Math.max(0, shownSlot), slotW, slotH, tileW, tileH, originX, cols);
    const raised = lift.value + (slot === touched.value ? TOUCHED_LIFT * touch.value : 0);
    return {
      opacity: held.value?.id === id ? 0 : 1,
      transform: [{ translateX: x }, { translateY: y - 7 * raised }, { scale: 1 + 0.06 * raised }],
    };
  });
  return (
    <Animated.View testID={`rack-tile-${id}`} style={[styles.tile, { width, height }, placed]}>
      {hasGlow ? <SelectionGlow lift={lift} /> : null}
      <TileView tile={tile} width={width} height={height} hot={hot} />
    </Animated.View>
  );
}

/** Glow and shadow of a selected tile. The shadow stays on the ledge below while the tile rises. */
function SelectionGlow({ lift }: { lift: SharedValue<number> }) {
  const glowing = useAnimatedStyle(() => ({ opacity: clamp01(lift.value) }));
  const cast = useAnimatedStyle(() => {
    const k = clamp01(lift.value);
    return { opacity: 0.38 * k, transform: [{ translateY: 7 * lift.value }, { scaleX: 0.75 + 0.2 * k }] };
  });
  return (
    <>
      <Animated.View style={[styles.shadow, cast]} />
      <Animated.View style={[styles.glow, glowing]} />
    </>
  );
}

/** Ignores `index`, because a tile moves to a new slot without re-rendering. */
function arePropsEqual({ index: _before, ...before }: RackTileProps, { index: _now, ...now }: RackTileProps) {
  return (Object.keys(now) as (keyof typeof now)[]).every((name) => now[name] === before[name]);
}

/**
 * Returns how far a selected tile has risen, and whether to render its glow and shadow. Other tiles have neither,
 * except while they settle after being deselected.
 */
function useLift(selected: boolean) {
  const reduced = useSystemReducedMotion();
  const lift = useSharedValue(selected ? 1 : 0);
  const wasSelected = useRef(selected);
  const [hasGlow, setHasGlow] = useState(selected);
  if (selected && !hasGlow) setHasGlow(true);

  useEffect(() => {
    if (selected === wasSelected.current) return;
    wasSelected.current = selected;
    if (reduced) {
      lift.value = selected ? 1 : 0;
      setHasGlow(selected);
      return;
    }
    const fade = () => setHasGlow(false);
    lift.value = withSpring(selected ? 1 : 0, selected ? RISE_SPRING : SETTLE_SPRING, (finished) => {
      if (finished && !selected) scheduleOnRN(fade);
    });
  }, [selected, reduced, lift]);
  return [lift, hasGlow] as const;
}

const styles = StyleSheet.create({
  tile: { position: 'absolute', left: 0, top: 0, pointerEvents: 'none' },
  shadow: {
    position: 'absolute',
    left: 2,
    right: 2,
    bottom: -2,
    height: 6,
    borderRadius: 3,
    backgroundColor: '#000000',
  },
  glow: {
    position: 'absolute',
    left: -2,
    top: -2,
    right: -2,
    bottom: -2,
    borderWidth: 2,
    borderRadius: 7,
    borderColor: T.gold,
    backgroundColor: 'rgba(245, 197, 66, 0.14)',
    boxShadow: '0px 0px 8px rgba(245, 197, 66, 0.7)',
  },
});
