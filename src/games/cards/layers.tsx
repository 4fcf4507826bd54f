import { type ReactNode, useEffect, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useSystemReducedMotion } from '../../ui/reducedMotion';
import { useLatest } from '../../ui/useLatest';

export interface EdgePadding {
  l: number;
  t: number;
  r: number;
  b: number;
}

interface FlatLayerProps extends ViewProps {
  /** Space around this view for what the children draw outside it, such as shadows. */
  pad: number | EdgePadding;
}

/** On Android, renders its children into one texture, so that a card and its shadow move and fade as one image. */
export function FlatLayer({ pad, style, children, ...rest }: FlatLayerProps) {
  const { l, t, r, b } = typeof pad === 'number' ? { l: pad, t: pad, r: pad, b: pad } : pad;
  return (
    <View {...rest} style={style}>
      <View
        collapsable={false}
        renderToHardwareTextureAndroid
        style={[styles.texture, { left: -l, top: -t, right: -r, bottom: -b }]}
      >
        <View style={[styles.inside, { left: l, top: t, right: r, bottom: b }]}>{children}</View>
      </View>
    </View>
  );
}

/**
 * Position and appearance of a box. `x` and `y` are its top left corner before it is rotated and scaled about its
 * centre.
 */
export interface BoxPose {
  x: number;
  y: number;
  rotate?: number;
  scale?: number;
  opacity?: number;
}

interface DealInProps {
  animate: boolean;
  delay?: number;
  /** Start of the slide, relative to the card's final position. */
  dx: number;
  dy: number;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

const DEAL_MS = 320;

/** Slides dealt cards into their place if `animate` is set when they mount. */
export function DealIn({ animate, ...rest }: DealInProps) {
  const [slides] = useState(animate);
  return slides ? <SlideIn {...rest} /> : <View style={rest.style}>{rest.children}</View>;
}

function SlideIn({ delay = 0, dx, dy, style, children }: Omit<DealInProps, 'animate'>) {
  const progress = useSharedValue(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a card is dealt once
  useEffect(() => {
    progress.value = withDelay(delay, withTiming(1, { duration: DEAL_MS, easing: Easing.out(Easing.cubic) }));
    return () => cancelAnimation(progress);
  }, []);

  // The slide has to come before the card's own rotation. After it, the card would slide along rotated axes.
  const transform = StyleSheet.flatten(style)?.transform;
  const ownTransforms = Array.isArray(transform) ? transform : [];
  const sliding = useAnimatedStyle(() => {
    const remaining = 1 - progress.value;
    return {
      opacity: Math.min(1, progress.value / 0.2),
      transform: [{ translateX: dx * remaining }, { translateY: dy * remaining }, ...ownTransforms],
    } as ViewStyle;
  });
  return <Animated.View style={[style, sliding]}>{children}</Animated.View>;
}

interface FlyingCardProps {
  from: BoxPose;
  to: BoxPose;
  duration?: number;
  delay?: number;
  /** How far the card rises above a straight path at mid-flight. */
  lift?: number;
  children: ReactNode;
  onDone?: () => void;
}

const SOFT_LANDING = Easing.bezier(0.22, 1, 0.36, 1);

/** Flies a card once from one pose to another. With reduced motion, it appears at its destination at once. */
export function FlyingCard({ from, to, duration = 300, delay = 0, lift = 0, children, onDone }: FlyingCardProps) {
  const reduced = useSystemReducedMotion();
  const [jumps] = useState(reduced);
  const progress = useSharedValue(jumps ? 1 : 0);
  const done = useLatest(onDone);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a card flies once
  useEffect(() => {
    const land = () => done.current?.();
    if (jumps) {
      land();
      return;
    }
    progress.value = withDelay(
      delay,
      withTiming(1, { duration, easing: SOFT_LANDING }, (finished) => {
        if (finished) scheduleOnRN(land);
      }),
    );
    return () => cancelAnimation(progress);
  }, []);

  const dx = from.x - to.x;
  const dy = from.y - to.y;
  const angles = [from.rotate ?? 0, to.rotate ?? 0];
  const scales = [from.scale ?? 1, to.scale ?? 1];
  const startOpacity = from.opacity ?? 1;
  const opacities = [startOpacity, Math.max(startOpacity, 0.9), to.opacity ?? 1];
  const flying = useAnimatedStyle(() => {
    const t = progress.value;
    return {
      opacity: interpolate(t, [0, 0.15, 1], opacities),
      transform: [
        { translateX: dx * (1 - t) },
        { translateY: lift ? interpolate(t, [0, 0.5, 1], [dy, dy / 2 - lift, 0]) : dy * (1 - t) },
        { rotate: `${interpolate(t, [0, 1], angles)}deg` },
        { scale: interpolate(t, [0, 1], scales) },
      ],
    };
  });
  return <Animated.View style={[styles.flying, { left: to.x, top: to.y }, flying]}>{children}</Animated.View>;
}

/**
 * Returns the pose of a card that is rotated about a point other than its centre. By default, that point is below the
 * card, as in a fan.
 */
export function poseAroundOrigin(x: number, y: number, w: number, h: number, angle: number, ox = 0.5, oy = 1.3) {
  const radians = (angle * Math.PI) / 180;
  const dx = (0.5 - ox) * w;
  const dy = (0.5 - oy) * h;
  return {
    x: x + ox * w + dx * Math.cos(radians) - dy * Math.sin(radians) - w / 2,
    y: y + oy * h + dx * Math.sin(radians) + dy * Math.cos(radians) - h / 2,
    rotate: angle,
  };
}

/** Stacking order at a card table. */
export const LAYER_Z = { table: 0, drag: 100, notice: 200, panel: 300 } as const;

interface TableLayerProps {
  name: keyof typeof LAYER_Z;
  testID?: string;
  children: ReactNode;
}

/** Notices ignore touches. The other layers let through touches that hit none of their children. */
export const TableLayer = ({ name, testID, children }: TableLayerProps) => (
  <View testID={testID} style={[layerStyles[name], name === 'notice' ? styles.noTouch : styles.letsThrough]}>
    {children}
  </View>
);

/** Converts positions and lengths in a table design, which is 390 wide, to positions and lengths on the table. */
export interface CardTableScale {
  W: number;
  H: number;
  s: number;
  x(u: number): number;
  /**
   * Convert a vertical position. There is one function for each part of the design. `makeStage` aligns the top band
   * with the top edge and the bottom band with the bottom edge, and centres the middle band between them.
   */
  yTop(u: number): number;
  yMid(u: number): number;
  yBot(u: number): number;
  /** Converts a length. */
  px(u: number): number;
}

export interface CardTableBands {
  top: number;
  midTop: number;
  midBottom: number;
  bottom: number;
}

export const DESIGN_W = 390;

export function makeStage(W: number, H: number, { top, midTop, midBottom, bottom }: CardTableBands): CardTableScale {
  const s = Math.max(0.6, Math.min(W / DESIGN_W, H / (bottom - top)));
  const left = (W - DESIGN_W * s) / 2;
  const middle = ((midTop - top) * s + H - (bottom - midBottom) * s) / 2;
  const centre = (midTop + midBottom) / 2;
  return {
    W,
    H,
    s,
    x: (u) => left + u * s,
    yTop: (u) => (u - top) * s,
    yMid: (u) => middle + (u - centre) * s,
    yBot: (u) => H - (bottom - u) * s,
    px: (u) => u * s,
  };
}

/** Shakes a card from side to side, to show that it may not be played. */
export function shake(value: SharedValue<number>, amplitude = 7): void {
  const step = (fraction: number) => withTiming(fraction * amplitude, { duration: 55, easing: Easing.linear });
  value.value = 0;
  value.value = withSequence(step(1), step(-1), step(0.8), step(-0.6), step(0.3), step(0));
}

/** Returns a value that runs from 0 to 1 for each new key while `enabled` is set. Otherwise, it rests at 1. */
export function useOnce(key: string | number | boolean | null | undefined, duration: number, enabled = true) {
  const value = useSharedValue(1);
  useEffect(() => {
    const runs = enabled && key !== null && key !== undefined && key !== false;
    value.value = runs ? 0 : 1;
    if (runs) value.value = withTiming(1, { duration, easing: Easing.linear });
    return () => cancelAnimation(value);
  }, [key, duration, enabled, value]);
  return value;
}

const styles = StyleSheet.create({
  texture: { position: 'absolute', pointerEvents: 'none' },
  inside: { position: 'absolute' },
  flying: { position: 'absolute', pointerEvents: 'none' },
  noTouch: { pointerEvents: 'none' },
  letsThrough: { pointerEvents: 'box-none' },
});

const layer = (z: number): ViewStyle => ({ ...StyleSheet.absoluteFill, zIndex: z, elevation: z });
const layerStyles = StyleSheet.create({
  table: layer(LAYER_Z.table),
  drag: layer(LAYER_Z.drag),
  notice: layer(LAYER_Z.notice),
  panel: layer(LAYER_Z.panel),
});
