/*
 * Throws a burst of confetti whose motion comes from a single animated number. Random values for
 * the pieces are drawn once per burst, then `progress` runs linearly from 0 to 1 and each
 * `PieceView` works out its own place from it in an animated style, so no React render is needed
 * per frame. A new `burstKey` makes new pieces and restarts `progress`. When decoration is reduced
 * nothing is drawn, and `onDone` is called from an effect instead of at the end of the animation.
 */
import { useEffect, useMemo } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useDecorReduced } from './reducedMotion';
import { WILL_CHANGE } from './willChange';

interface ConfettiBurstProps {
  /** The point from which the pieces are thrown, in the coordinates of the view that contains the burst. */
  origin?: { x: number; y: number };
  count?: number;
  /**
   * Pass the same array on each render. A new one makes new random pieces, even in the middle of a
   * burst, because `pieces` depends on its identity.
   */
  colors?: readonly string[];
  spread?: number;
  duration?: number;
  /** Each new value starts another burst. */
  burstKey?: number | string;
  onDone?: () => void;
}

const CONFETTI_COLORS = ['#FFD35E', '#FF6A5C', '#7C6CF2', '#36C2A0', '#4C91FA', '#FFFFFF', '#F5A524'];

/** Confetti that is thrown up from a point and falls back. It ignores touches. */
export function ConfettiBurst(props: ConfettiBurstProps) {
  const reduced = useDecorReduced();
  const { burstKey = 0, onDone } = props;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a burst that isn't drawn is done at once
  useEffect(() => {
    if (reduced) onDone?.();
  }, [reduced, burstKey]);
  return reduced ? null : <Burst {...props} />;
}

function Burst({
  origin,
  count = 42,
  colors = CONFETTI_COLORS,
  spread = 1,
  duration = 2200,
  burstKey = 0,
  onDone,
}: ConfettiBurstProps) {
  const window = useWindowDimensions();
  const from = origin ?? { x: window.width / 2, y: window.height * 0.38 };
  const progress = useSharedValue(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new key creates new pieces
  const pieces = useMemo(
    () => Array.from({ length: count }, (_, index) => throwPiece(index, colors, spread)),
    [count, colors, spread, burstKey],
  );

  // biome-ignore lint/correctness/useExhaustiveDependencies: only a new key starts another burst
  useEffect(() => {
    const done = () => onDone?.();
    // Back to the start first: after an earlier burst the value is 1, and animating from 1 to 1
    // would show nothing.
    progress.value = 0;
    progress.value = withDelay(
      16,
      withTiming(1, { duration, easing: Easing.linear }, (finished) => {
        // A cancelled animation arrives here with `finished` false, so unmounting or a new key
        // doesn't report the old burst as done. The callback runs on the UI thread, so `done` has
        // to be scheduled on the React Native thread.
        if (finished) scheduleOnRN(done);
      }),
    );
    return () => cancelAnimation(progress);
  }, [burstKey]);

  return (
    <View pointerEvents="none" style={StyleSheet.absoluteFill}>
      {pieces.map((piece, index) => (
        <PieceView key={index} piece={piece} x={from.x} y={from.y} progress={progress} seconds={duration / 1000} />
      ))}
    </View>
  );
}

type Piece = ReturnType<typeof throwPiece>;

function throwPiece(index: number, colors: readonly string[], spread: number) {
  // From -160 to -20 degrees. The y axis points down, so -90 is straight up and even the flattest
  // throw still rises.
  const angle = ((-160 + Math.random() * 140) * Math.PI) / 180;
  const speed = (520 + Math.random() * 620) * spread;
  const round = index % 5 === 0;
  const w = round ? 7 + Math.random() * 4 : 6 + Math.random() * 6;
  return {
    vx: Math.cos(angle) * speed,
    vy: Math.sin(angle) * speed,
    spin: (240 + Math.random() * 520) * (Math.random() < 0.5 ? -1 : 1),
    flutter: 6 + Math.random() * 8,
    round,
    w,
    h: round ? w : w * (1.6 + Math.random()),
    color: colors[index % colors.length],
    delay: Math.random() * 0.12,
  };
}

interface PieceViewProps {
  piece: Piece;
  x: number;
  y: number;
  progress: SharedValue<number>;
  seconds: number;
}

function PieceView({ piece, x, y, progress, seconds }: PieceViewProps) {
  const style = useAnimatedStyle(() => {
    const p = progress.value;
    // Seconds since this piece was thrown. With a duration of 2200 ms, progress 0.05 is 0.11 s, so
    // a piece with a delay of 0.115 still has t = 0 and stays hidden.
    const t = Math.max(0, p * seconds - piece.delay);
    // The distance covered per unit of starting speed while air slows the piece. It approaches 1 /
    // 1.6 = 0.625, so a sideways speed of 800 carries a piece less than 500 units.
    const drag = (1 - Math.exp(-1.6 * t)) / 1.6;
    return {
      opacity: t === 0 ? 0 : p < 0.78 ? 1 : (1 - p) / 0.22,
      transform: [
        { translateX: x + piece.vx * drag + 14 * Math.sin(t * piece.flutter) - piece.w / 2 },
        { translateY: y + piece.vy * drag + 0.55 * 490 * t * t - piece.h / 2 },
        { rotate: `${piece.spin * t}deg` },
        { scaleX: Math.cos(1.3 * piece.flutter * t) },
      ],
    };
  });
  return (
    <Animated.View
      style={[
        styles.piece,
        { width: piece.w, height: piece.h, borderRadius: piece.round ? piece.w / 2 : 2, backgroundColor: piece.color },
        style,
      ]}
    />
  );
}

const styles = StyleSheet.create({
  piece: { ...WILL_CHANGE, position: 'absolute', top: 0, left: 0 },
});
