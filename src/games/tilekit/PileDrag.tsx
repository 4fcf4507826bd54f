import { type ReactNode, type Ref, useCallback, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { type GestureResponderEvent, type NativeTouchEvent, StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { useSingleTap } from '../../ui/doubleTap';
import { getLatestTouch, ignoreBackAfterCancelledTouch } from '../../ui/fingers';
import { useMultiTouchPress } from '../../ui/MultiTouchButton';
import { ScreenReaderButton } from '../../ui/ScreenReaderButton';
import { WILL_CHANGE } from '../../ui/willChange';
import { isDragMove, missedDropIsTap } from './pileTouch';
import type { Tile } from './rules/tiles';
import { TileView } from './TileView';

interface DraggableSourceProps {
  /** Screen reader text that says what is here and, while the pile can be used, what a tap does. */
  label: string;
  enabled: boolean;
  onTap: () => void;
  /** Called instead of `onTap`, if set. */
  onShowPile?: () => void;
  /** All points are the finger's window coordinates. */
  onStart: (x: number, y: number) => void;
  onMove: (x: number, y: number) => void;
  /** Returns whether the drop hit a target. If it didn't, a short drag counts as a tap. */
  onDrop: (x: number, y: number) => boolean;
  onCancel: () => void;
  children: ReactNode;
}

/** A pile that can be tapped, or whose top tile can be dragged to the rack. */
export function DraggableSource({ label, children, onShowPile, ...props }: DraggableSourceProps) {
  const latest = useRef(props);
  latest.current = props;
  const onTap = onShowPile ?? props.onTap;
  const tap = useSingleTap(onTap, { accessibilityLabel: label });
  const touch = useRef({ finger: '', x: 0, y: 0, dragging: false, over: false });
  /**
   * Identifies the last finger that dropped a tile on a target or moved too far for a tap, by the time when it came
   * down. Lifting this finger isn't a tap. The number of its touch wouldn't do: while a thumb rests on the screen, the
   * next finger belongs to the same touch.
   */
  const dragCameAt = useRef(-1);
  const cancelDrag = useCallback(() => {
    if (!touch.current.dragging || touch.current.over) return;
    touch.current.over = true;
    latest.current.onCancel();
  }, []);
  // The gesture may report a tap before or after `release` is called. If the tap comes first, it also ends the drag
  // that a trembling finger has started. Otherwise, `release` could draw a second tile.
  const { gesture, press } = useMultiTouchPress((event) => {
    if (dragCameAt.current === getLatestTouch().cameAt) return;
    cancelDrag();
    tap?.(event);
  });

  const { enabled } = props;
  useEffect(() => {
    // The player can no longer draw, for example because time has run out and a tile was drawn for them. The drag is
    // over, and lifting the finger must not count as a tap.
    if (!enabled) cancelDrag();
  }, [enabled, cancelDrag]);

  const pointOf = ({ pageX, pageY }: NativeTouchEvent) => ({ x: pageX, y: pageY });
  const offset = (x: number, y: number): [number, number] => [x - touch.current.x, y - touch.current.y];

  function move({ nativeEvent }: GestureResponderEvent) {
    const { enabled, onStart, onMove } = latest.current;
    // Move events also report a palm that rests elsewhere on the table.
    const ownTouch = nativeEvent.changedTouches.find(({ identifier }) => identifier === touch.current.finger);
    if (!ownTouch) return;
    const { x, y } = pointOf(ownTouch);
    if (!enabled || touch.current.over || (!touch.current.dragging && !isDragMove(...offset(x, y)))) return;
    if (!touch.current.dragging) {
      touch.current.dragging = true;
      onStart(x, y);
    }
    if (!missedDropIsTap(...offset(x, y))) dragCameAt.current = getLatestTouch().cameAt;
    onMove(x, y);
  }

  function release(event: GestureResponderEvent) {
    const { enabled, onDrop, onCancel } = latest.current;
    const { x, y } = pointOf(event.nativeEvent);
    if (touch.current.over) return;
    touch.current.over = true;
    if (!touch.current.dragging || !enabled) {
      onCancel();
      press(event);
    } else if (onDrop(x, y)) {
      dragCameAt.current = getLatestTouch().cameAt;
    } else if (missedDropIsTap(...offset(x, y))) {
      press(event);
    }
  }

  return (
    <>
      <GestureDetector gesture={gesture}>
        <View
          aria-hidden
          style={styles.source}
          onStartShouldSetResponder={() => true}
          onResponderTerminationRequest={() => false}
          onResponderGrant={({ nativeEvent }) => {
            touch.current = { finger: nativeEvent.identifier, ...pointOf(nativeEvent), dragging: false, over: false };
          }}
          onResponderMove={move}
          onResponderRelease={release}
          onResponderTerminate={() => {
            if (props.enabled) ignoreBackAfterCancelledTouch();
            props.onCancel();
          }}
        >
          {children}
        </View>
      </GestureDetector>
      <ScreenReaderButton
        accessibilityLabel={label}
        tabIndex={enabled || onShowPile ? 0 : -1}
        onPress={onTap}
        style={StyleSheet.absoluteFill}
      />
    </>
  );
}

export interface DragGhostHandle {
  /** Shows the back of a tile if `tile` is null. */
  show(tile: Tile | null, x: number, y: number, w: number, h: number): void;
  move(x: number, y: number): void;
  hide(): void;
}

/** The tile under the finger while it is drawn from a pile. Follows the finger without re-rendering. */
export function DragGhost({ ref }: { ref: Ref<DragGhostHandle> }) {
  const [shown, setShown] = useState<{ tile: Tile | null; w: number; h: number } | null>(null);
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  const visible = useSharedValue(0);

  useImperativeHandle(ref, () => {
    const move = (toX: number, toY: number) => {
      x.value = toX;
      y.value = toY;
    };
    return {
      show(tile, toX, toY, w, h) {
        setShown((before) =>
          before?.w === w && before.h === h && before.tile?.id === tile?.id ? before : { tile, w, h },
        );
        move(toX, toY);
        visible.value = 1;
      },
      move,
      hide() {
        visible.value = 0;
      },
    };
  }, [x, y, visible]);

  const w = shown?.w ?? 0;
  const h = shown?.h ?? 0;
  const style = useAnimatedStyle(() => ({
    opacity: visible.value,
    transform: [{ translateX: x.value - w / 2 }, { translateY: y.value - 0.55 * h }],
  }));
  return (
    <Animated.View style={[styles.ghost, style]}>
      {shown ? <TileView tile={shown.tile} faceDown={!shown.tile} width={w} height={h} selected /> : null}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  // In a browser, dragging a tile from the pile must not scroll or zoom the page.
  source: { touchAction: 'none' } as object,
  ghost: { ...WILL_CHANGE, position: 'absolute', left: 0, top: 0, zIndex: 130, pointerEvents: 'none' },
});
