import { memo, type ReactNode, useEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { Gesture, GestureDetector, type TouchData } from 'react-native-gesture-handler';
import Animated, { useSharedValue } from 'react-native-reanimated';
import Svg, { Circle, Defs, Path, Pattern, Rect } from 'react-native-svg';
import { scheduleOnRN } from 'react-native-worklets';
import { backAndForthAnimation } from '../../ui/bakedAnimation';
import { WIDER_THAN_PARENT_STYLES } from '../../ui/canOverflow';
import { ignoreBackAfterCancelledTouch, isFingerCarrying } from '../../ui/fingers';
import { useDecorReduced } from '../../ui/reducedMotion';
import { WILL_CHANGE } from '../../ui/willChange';
import { LineText } from '../social/LineText';
import { type CizCanvasStore, useCanvasValue } from './canvasStore';
import { PenTracker, type PenTrackerSettings } from './penTracker';
import { CIZ_CANVAS, type CizStroke } from './rules/match';
import { CANVAS_BG, type InkShape, type StrokeBlock, splitStrokesIntoBlocks, strokeShapes } from './strokes';

interface CizCanvasProps extends PenTrackerSettings {
  store: CizCanvasStore;
  /** Whether a mark shows where the drawer is drawing */
  showPen: boolean;
  /** The name beside the mark */
  penLabel: string;
  /** Rendered on top of the drawing */
  children?: ReactNode;
}

/** The square canvas. The drawer draws on it, everybody else watches. */
export function CizCanvas({ store, showPen, penLabel, children, ...pen }: CizCanvasProps) {
  const { size, canDraw } = pen;
  const latest = useRef<PenTrackerSettings>(pen);
  latest.current = pen;
  const [line] = useState(() => new PenTracker(latest));
  useEffect(() => {
    if (!canDraw) line.drop();
  }, [canDraw, line]);
  useEffect(
    () => () => {
      line.stop();
      isFingerCarrying.value = false;
    },
    [line],
  );
  const gesture = useFinger(line, canDraw);

  return (
    <View style={[styles.canvas, { width: size, height: size }]}>
      <DotGrid size={size} />
      <GestureDetector gesture={gesture}>
        <View
          testID="ciz-canvas"
          accessible
          accessibilityRole="image"
          accessibilityLabel={canDraw ? 'Çizim alanı: parmağınla çiz' : 'Çizim'}
          collapsable={false}
          style={styles.fill}
        >
          <Drawing store={store} size={size} />
          <LiveInk store={store} line={line} size={size} />
        </View>
      </GestureDetector>
      {showPen ? <PenTip store={store} size={size} label={penLabel} /> : null}
      {children}
    </View>
  );
}

/** Milliseconds after which a finger that hasn't moved loses the pen to a new one */
const HOLD_MS = 400;
/** Points that a finger may move and still count as resting */
const MAX_DRIFT = 8;

/**
 * A finger on the canvas, with when and where it touched down. If the finger has the pen and the canvas moves up or
 * down under it, the place is updated.
 */
interface Finger extends TouchData {
  at: number;
}

/**
 * Returns the gesture for drawing. Only one finger at a time draws, so a palm on the screen neither ends the line nor
 * distorts it. This finger "has the pen". Until it moves, it can lose the pen to another finger: to one that moves
 * first, or to one that touches the canvas at least `HOLD_MS` after it.
 */
function useFinger(line: PenTracker, enabled: boolean) {
  const pen = useSharedValue<Finger | null>(null);
  const hasMoved = useSharedValue(false);
  /** Fingers that may take the pen by moving, unless another finger is already drawing with it */
  const restingFingers = useSharedValue<Finger[]>([]);
  return useMemo(() => {
    const begin = (x: number, y: number) => line.begin(x, y);
    const move = (x: number, y: number, isDrawing: boolean, hasSlipped: boolean) =>
      line.move(x, y, isDrawing, hasSlipped);
    const end = (stayedMs = 0) => line.end(stayedMs);
    const drop = () => line.drop();
    const givePen = (finger: Finger) => {
      'worklet';
      if (pen.value) {
        restingFingers.value = [...restingFingers.value, pen.value];
        scheduleOnRN(drop);
      }
      pen.value = finger;
      hasMoved.value = false;
      scheduleOnRN(begin, finger.x, finger.y);
    };
    const releasePen = () => {
      'worklet';
      pen.value = null;
      restingFingers.value = [];
      isFingerCarrying.value = false;
    };
    return Gesture.Manual()
      .withTestId('ciz-canvas')
      .enabled(enabled)
      .onTouchesDown(({ changedTouches: [touch] }, manager) => {
        if (pen.value && hasMoved.value) return;
        const finger = { ...touch, at: Date.now() };
        if (pen.value && finger.at - pen.value.at < HOLD_MS) {
          restingFingers.value = [...restingFingers.value, finger];
          return;
        }
        manager.activate();
        givePen(finger);
      })
      .onTouchesMove(({ changedTouches }) => {
        for (const touch of changedTouches) {
          const { id, x, y, absoluteX, absoluteY } = touch;
          if (!hasMoved.value) {
            const finger = [pen.value, ...restingFingers.value].find((down) => down?.id === id);
            // Measure in the window, because the canvas can move under a resting finger.
            if (finger && Math.hypot(absoluteX - finger.absoluteX, absoluteY - finger.absoluteY) > MAX_DRIFT) {
              if (id !== pen.value?.id) givePen(finger);
              hasMoved.value = true;
              isFingerCarrying.value = true;
            }
          }
          if (id !== pen.value?.id) continue;
          const hasSlipped = Math.abs(absoluteY - y - (pen.value.absoluteY - pen.value.y)) > 1;
          if (hasSlipped) pen.value = { ...pen.value, ...touch };
          scheduleOnRN(move, x, y, hasMoved.value, hasSlipped);
        }
      })
      .onTouchesUp(({ changedTouches, numberOfTouches }, manager) => {
        const isLifted = ({ id }: Finger) => changedTouches.some((touch) => touch.id === id);
        const stillDown = restingFingers.value.filter((finger) => !isLifted(finger));
        if (pen.value && isLifted(pen.value)) {
          const { at } = pen.value;
          releasePen();
          // The lifted finger may have been a palm. Then another one that touched down at about the same time may still
          // be about to draw.
          if (!hasMoved.value) restingFingers.value = stillDown.filter((finger) => at - finger.at < HOLD_MS);
          scheduleOnRN(end, hasMoved.value ? 0 : Date.now() - at);
        } else restingFingers.value = stillDown;
        if (numberOfTouches === 0) manager.end();
      })
      .onTouchesCancelled((_event, manager) => {
        scheduleOnRN(ignoreBackAfterCancelledTouch);
        manager.fail();
      })
      .onFinalize(() => {
        const wasDown = pen.value !== null;
        releasePen();
        // If the system cancels a touch that hasn't moved yet, discard the line, so that it leaves no dot.
        if (wasDown) scheduleOnRN(hasMoved.value ? end : drop);
      });
  }, [line, enabled, pen, hasMoved, restingFingers]);
}

const strokesOf = ({ strokes }: CizCanvasStore) => strokes;
const pendingOf = ({ pending }: CizCanvasStore) => pending;

interface InkProps {
  store: CizCanvasStore;
  size: number;
}

/** Renders the newest block in its own SVG, so a new stroke rarely repaints the finished blocks. */
const Drawing = memo(function Drawing({ store, size }: InkProps) {
  const strokes = useCanvasValue(store, strokesOf);
  const cachedBlocks = useRef<StrokeBlock[]>([]);
  cachedBlocks.current = useMemo(() => splitStrokesIntoBlocks(strokes, cachedBlocks.current), [strokes]);
  const blocks = cachedBlocks.current;
  return (
    <>
      {/* A browser caches the finished blocks as one layer, however much has been drawn. */}
      <Ink size={size} style={WILL_CHANGE}>
        {blocks.slice(0, -1).map((block, i) => (
          <Shapes key={i} shapes={block.shapes} />
        ))}
      </Ink>
      <Ink size={size}>{blocks.length > 0 ? <Shapes shapes={blocks[blocks.length - 1].shapes} /> : null}</Ink>
    </>
  );
});

/** The player's own strokes that the service hasn't confirmed yet */
const LiveInk = memo(function LiveInk({ store, line, size }: InkProps & { line: PenTracker }) {
  const pending = useCanvasValue(store, pendingOf);
  const tail = useSyncExternalStore(line.subscribe, () => line.tail);
  if (pending.length === 0 && !tail) return null;
  return (
    <Ink size={size}>
      <Shapes shapes={strokeShapes(tail ? [...pending, tail] : pending)} />
    </Ink>
  );
});

const Ink = ({ size, style, children }: { size: number; style?: ViewStyle; children: ReactNode }) => (
  <Svg width={size} height={size} viewBox={`0 0 ${CIZ_CANVAS} ${CIZ_CANVAS}`} style={[styles.layer, style]}>
    {children}
  </Svg>
);

const Shapes = memo(function Shapes({ shapes }: { shapes: readonly InkShape[] }) {
  return shapes.map((shape) =>
    shape.kind === 'dot' ? (
      <Circle key={shape.key} cx={shape.x} cy={shape.y} r={shape.width / 2} fill={shape.color} />
    ) : (
      <Path
        key={shape.key}
        d={shape.d}
        fill="none"
        stroke={shape.color}
        strokeWidth={shape.width}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    ),
  );
});

const GRID_SIZE = 16;

const DotGrid = memo(function DotGrid({ size }: { size: number }) {
  return (
    <Svg width={size} height={size} style={styles.layer}>
      <Defs>
        <Pattern id="ciz-dots" width={GRID_SIZE} height={GRID_SIZE} patternUnits="userSpaceOnUse">
          <Circle cx={GRID_SIZE / 2} cy={GRID_SIZE / 2} r={1.15} fill="#1B2A4A" fillOpacity={0.08} />
        </Pattern>
      </Defs>
      <Rect width={size} height={size} fill="url(#ciz-dots)" />
    </Svg>
  );
});

const PEN_SIZE = 26;
const PEN_VISIBLE_MS = 1400;

function PenTip({ store, size, label }: { store: CizCanvasStore; size: number; label: string }) {
  const strokeAt = useCanvasValue(store, ({ lastStrokeAt }) => lastStrokeAt);
  const [expiredAt, setExpiredAt] = useState(0);
  useEffect(() => {
    const timer = setTimeout(() => setExpiredAt(strokeAt), PEN_VISIBLE_MS);
    return () => clearTimeout(timer);
  }, [strokeAt]);
  const last: CizStroke | undefined = store.view.strokes.at(-1);
  if (strokeAt === 0 || expiredAt === strokeAt || !last || last.e) return null;
  const [x, y] = last.p.slice(-2).map((unit) => (unit / CIZ_CANVAS) * size);
  return (
    <View style={[styles.pen, { left: x - PEN_SIZE / 2, top: y - PEN_SIZE / 2 }]}>
      <Halo />
      <View style={styles.penDot} />
      {label ? (
        <LineText
          size={10}
          style={[
            styles.penLabel,
            x > size - LABEL_SPACE ? styles.leftOfPen : styles.rightOfPen,
            y > size - 40 ? styles.abovePen : styles.belowPen,
          ]}
        >
          {label}
        </LineText>
      ) : null}
    </View>
  );
}

const PULSE = backAndForthAnimation({ transform: [{ scale: 0.7 }] }, { transform: [{ scale: 1.3 }] }, 600);

const Halo = () => <Animated.View style={[styles.halo, useDecorReduced() ? styles.stillHalo : PULSE]} />;

const TEAL = '#0D9488';
/** If the mark is closer than this to the right edge, the name appears to its left. */
const LABEL_SPACE = 104;

const styles = StyleSheet.create({
  canvas: { overflow: 'hidden', borderRadius: 22, backgroundColor: CANVAS_BG },
  fill: { flex: 1 },
  layer: { position: 'absolute', left: 0, top: 0, pointerEvents: 'none' },
  pen: { position: 'absolute', width: PEN_SIZE, height: PEN_SIZE, pointerEvents: 'none' },
  halo: { ...StyleSheet.absoluteFill, borderRadius: PEN_SIZE / 2, backgroundColor: 'rgba(13,148,136,0.22)' },
  stillHalo: { transform: [{ scale: 0.7 }] },
  penDot: { position: 'absolute', left: 9, top: 9, width: 8, height: 8, borderRadius: 4, backgroundColor: TEAL },
  penLabel: {
    position: 'absolute',
    maxWidth: 90,
    paddingHorizontal: 6,
    paddingVertical: 2,
    borderRadius: 7,
    overflow: 'hidden',
    color: '#FFFFFF',
    backgroundColor: TEAL,
  },
  leftOfPen: { right: 20, ...WIDER_THAN_PARENT_STYLES.toTheLeft },
  rightOfPen: { left: 20, ...WIDER_THAN_PARENT_STYLES.toTheRight },
  abovePen: { bottom: 20 },
  belowPen: { top: 20 },
});
