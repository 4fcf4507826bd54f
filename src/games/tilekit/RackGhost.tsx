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
import { AFLOAT } from '../../ui/afloat';
import type { LayoutFrame } from './layout';
import type { Tile } from './rules/tiles';
import { TileView } from './TileView';

/** Where the finger drags a tile. The ghost follows these values on the UI thread, without a new drawing. */
export interface RackDrag {
  /** Counted from the rack's own corner. */
  x: SharedValue<number>;
  y: SharedValue<number>;
  visible: SharedValue<boolean>;
  /** The slot that the dragged tile left, or -1. */
  active: SharedValue<number>;
}

export function useRackDrag(): RackDrag {
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  const visible = useSharedValue(false);
  const active = useSharedValue(-1);
  const [drag] = useState({ x, y, visible, active });
  return drag;
}

/** The tile that hangs over the finger, in the size that it has on the rack. */
export interface Ghost {
  tile: Tile;
  w: number;
  h: number;
}

export const GHOST_SCALE = 1.4;
// It shows that the tile is in the hand, so it also plays for players who want less motion.
const PICK_UP = { duration: 90, easing: Easing.out(Easing.quad), reduceMotion: ReduceMotion.Never };

/** How far a tile rises above the finger, which would cover it. */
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

export interface RackGhostProps {
  tile?: Tile | null;
  sizeW: number;
  sizeH: number;
  dragX: RackDrag['x'];
  dragY: RackDrag['y'];
  visible: RackDrag['visible'];
  active: RackDrag['active'];
  /** The rack's corner in the layer that draws the ghost. */
  offsetX?: number;
  offsetY?: number;
}

/** The dragged tile, large above the finger. */
export const RackGhost = memo(function RackGhost(props: RackGhostProps) {
  const { tile, sizeW, sizeH, dragX, dragY, visible, active, offsetX = 0, offsetY = 0 } = props;
  const grip = useSharedValue(0);
  useAnimatedReaction(
    () => visible.value,
    (shown, before) => {
      if (shown !== before) grip.value = shown ? withTiming(1, PICK_UP) : 0;
    },
  );

  const held = Boolean(tile);
  const lift = ghostLift(sizeH);
  const riding = useAnimatedStyle(() => {
    const k = active.value < 0 ? 0 : grip.value;
    return {
      opacity: visible.value && held ? 1 : 0,
      transform: [
        { translateX: offsetX + dragX.value - sizeW / 2 },
        { translateY: offsetY + dragY.value - 0.55 * sizeH - lift * k },
        { scale: 1 + (GHOST_SCALE - 1) * k },
      ],
    };
  });
  const cast = useAnimatedStyle(() => {
    const k = active.value < 0 ? 0 : grip.value;
    return {
      opacity: visible.value && held ? 0.26 * k : 0,
      transform: [
        { translateX: offsetX + dragX.value - sizeW / 2 + 4 * k },
        { translateY: offsetY + dragY.value - 0.55 * sizeH - lift * k + 14 * k },
        { scale: 1 + 0.34 * k },
      ],
    };
  });
  const size = { width: sizeW, height: sizeH };
  return (
    <>
      <Animated.View style={[styles.shadow, size, cast]} />
      <Animated.View testID="rack-ghost" style={[styles.ghost, size, riding]}>
        {tile ? <TileView tile={tile} width={sizeW} height={sizeH} /> : null}
      </Animated.View>
    </>
  );
});

export interface GhostHandle {
  show(ghost: Ghost | null): void;
}

interface GhostLayerProps {
  ref: Ref<GhostHandle>;
  drag: RackDrag;
  offsetX: number;
  offsetY: number;
}

/** Keeps the ghost in a state of its own, so that the table is not drawn again when a drag begins or ends. */
export function GhostLayer({ ref, drag, offsetX, offsetY }: GhostLayerProps) {
  const [ghost, setGhost] = useState<Ghost | null>(null);
  useImperativeHandle(ref, () => ({ show: setGhost }), []);
  return (
    <RackGhost
      tile={ghost?.tile}
      sizeW={ghost?.w ?? 0}
      sizeH={ghost?.h ?? 0}
      dragX={drag.x}
      dragY={drag.y}
      visible={drag.visible}
      active={drag.active}
      offsetX={offsetX}
      offsetY={offsetY}
    />
  );
}

const styles = StyleSheet.create({
  ghost: { ...AFLOAT, position: 'absolute', left: 0, top: 0, zIndex: 40, elevation: 40, pointerEvents: 'none' },
  shadow: {
    ...AFLOAT,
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
