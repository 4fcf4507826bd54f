import { type ReactNode, useEffect, useLayoutEffect, useRef } from 'react';
import {
  type GestureResponderEvent,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  type ViewProps,
  type ViewStyle,
} from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { playUiSfx } from '../core/sounds';
import { AnimatedButton } from './MultiTouchButton';
import type { AppPressableProps } from './Pressable';
import { useDecorReduced } from './reducedMotion';
import { withSpring } from './spring';

/** Reacts to the finger at once, without a bounce. */
const PRESS_SPRING = { stiffness: 979.3, damping: 57.97, mass: 1 };
/** Returns with a slight overshoot. */
const RELEASE_SPRING = { stiffness: 427.1, damping: 19.14, mass: 1 };

interface CountdownNumberProps {
  value: ReactNode;
  style?: StyleProp<TextStyle>;
}

/** A number that pops at each tick and then dims. */
export function CountdownNumber({ value, style }: CountdownNumberProps) {
  const reduced = useDecorReduced();
  const progress = useSharedValue(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each new value plays the tick again
  useEffect(() => {
    if (reduced) return;
    progress.value = 0;
    progress.value = withTiming(1, { duration: 280 });
    return () => cancelAnimation(progress);
  }, [value, reduced, progress]);

  const tick = useAnimatedStyle(() =>
    reduced
      ? { opacity: 1, transform: [{ scale: 1 }] }
      : {
          opacity: interpolate(progress.value, [0, 0.3, 1], [1, 1, 0.35]),
          transform: [{ scale: interpolate(progress.value, [0, 0.3, 1], [0.9, 1.2, 1]) }],
        },
  );
  return (
    <Animated.Text allowFontScaling={false} style={[style, tick]}>
      {value}
    </Animated.Text>
  );
}

const ENTER_MS = 520;
const STAGGER_MS = 45;
/**
 * All rows after this one have the same delay. If the delay kept growing, later rows could still be empty when the
 * player scrolls to them.
 */
const LAST_STAGGERED = 10;
const MAX_SLIP = 8;

interface MotionEnterProps extends Omit<ViewProps, 'style'> {
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  /** The position in a list or group, whose first items start one after another. Read only on the first render. */
  index?: number;
  /** Grows in place instead of sliding up. */
  zoom?: boolean;
  pressFeedback?: boolean;
  /** If false, the content is shown at once. A change to true plays the entrance. */
  trigger?: boolean;
}

/** Plays an entrance for its content, such as a card or a list row. */
export function MotionEnter({
  children,
  style,
  index = 0,
  zoom = false,
  pressFeedback = false,
  trigger = true,
  ...rest
}: MotionEnterProps) {
  const reduced = useDecorReduced();
  const delay = useRef(Math.min(index, LAST_STAGGERED) * STAGGER_MS).current;
  const entrance = useSharedValue(trigger && !reduced ? 0 : 1);
  const press = usePressFeedback(pressFeedback, rest);

  useLayoutEffect(() => {
    if (reduced || !trigger) {
      entrance.value = 1;
      return;
    }
    entrance.value = 0;
    entrance.value = withDelay(delay, withTiming(1, { duration: ENTER_MS, easing: Easing.out(Easing.back(1.5)) }));
    return () => cancelAnimation(entrance);
  }, [reduced, trigger, delay, entrance]);

  const moving = useAnimatedStyle(() => {
    const t = entrance.value;
    const grown = press.scale.value * (zoom ? 0.82 + 0.18 * t : 0.94 + 0.06 * t);
    return {
      opacity: Math.min(1, t / 0.55),
      transform: zoom ? [{ scale: grown }] : [{ translateY: 22 * (1 - t) }, { scale: grown }],
    };
  });
  return (
    <Animated.View {...rest} {...press.handlers} style={[style, moving]}>
      {children}
    </Animated.View>
  );
}

type TouchHandlers = Pick<ViewProps, 'onTouchStart' | 'onTouchMove' | 'onTouchEnd' | 'onTouchCancel'>;

/**
 * Shrinks a view slightly under the finger. It uses raw touch events, which it receives even if a button inside handles
 * the touch.
 */
function usePressFeedback(on: boolean, ownHandlers: TouchHandlers) {
  const reduced = useDecorReduced();
  const scale = useSharedValue(1);
  const start = useRef<{ x: number; y: number } | null>(null);
  useEffect(() => () => cancelAnimation(scale), [scale]);
  if (!on) return { scale, handlers: null };

  const release = () => {
    if (!start.current) return;
    start.current = null;
    scale.value = withSpring(1, RELEASE_SPRING);
  };
  const handlers: TouchHandlers = {
    onTouchStart(event) {
      const { pageX, pageY } = event.nativeEvent;
      start.current = { x: pageX, y: pageY };
      scale.value = withSpring(reduced ? 1 : 0.97, PRESS_SPRING);
      ownHandlers.onTouchStart?.(event);
    },
    onTouchMove(event) {
      const { pageX, pageY } = event.nativeEvent;
      const from = start.current;
      if (from && Math.abs(pageX - from.x) + Math.abs(pageY - from.y) > MAX_SLIP) release();
      ownHandlers.onTouchMove?.(event);
    },
    onTouchEnd(event) {
      release();
      ownHandlers.onTouchEnd?.(event);
    },
    onTouchCancel(event) {
      release();
      ownHandlers.onTouchCancel?.(event);
    },
  };
  return { scale, handlers };
}

interface MotionPressableProps extends Omit<AppPressableProps, 'style' | 'children'> {
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  /** The opacity while held. */
  activeOpacity?: number;
}

/** A button that shrinks and dims under the finger, with a tap sound. */
export function MotionPressable({
  style,
  activeOpacity = 0.2,
  onPressIn,
  onPressOut,
  disabled,
  ...rest
}: MotionPressableProps) {
  const reduced = useDecorReduced();
  const scale = useSharedValue(1);
  const dim = useSharedValue(0);
  const opacity = Number(StyleSheet.flatten(style)?.opacity ?? 1);
  useEffect(() => () => cancelAnimation(scale), [scale]);

  const pressStyle = useAnimatedStyle(() => ({
    opacity: opacity + (activeOpacity - opacity) * dim.value,
    transform: [{ scale: scale.value }],
  }));
  const shrink = () => {
    scale.value = withSpring(reduced ? 1 : 0.94, PRESS_SPRING);
  };
  const grow = () => {
    scale.value = withSpring(1, RELEASE_SPRING);
  };
  const pressIn = (event: GestureResponderEvent) => {
    shrink();
    dim.value = withTiming(1, { duration: 150 });
    playUiSfx('tap', { vary: true });
    onPressIn?.(event);
  };
  const pressOut = (event: GestureResponderEvent) => {
    grow();
    dim.value = withTiming(0, { duration: 250 });
    onPressOut?.(event);
  };
  // A disabled button receives no press events but should still react to the finger.
  const touches = disabled ? { onTouchStart: shrink, onTouchEnd: grow, onTouchCancel: grow } : null;
  return (
    <AnimatedButton
      accessibilityRole="button"
      {...rest}
      {...touches}
      disabled={disabled}
      onPressIn={pressIn}
      onPressOut={pressOut}
      style={[style, pressStyle]}
    />
  );
}

interface MotionPulseProps extends Omit<ViewProps, 'style'> {
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  active: boolean;
}

/** Pulses once each time `active` becomes true. */
export function MotionPulse({ children, style, active, ...rest }: MotionPulseProps) {
  const reduced = useDecorReduced();
  const scale = useSharedValue(1);

  useEffect(() => {
    scale.value = 1;
    if (!active || reduced) return;
    scale.value = withSequence(withTiming(1.04, { duration: 120 }), withTiming(1, { duration: 140 }));
    return () => cancelAnimation(scale);
  }, [active, reduced, scale]);

  const pulseStyle = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));
  return (
    <Animated.View {...rest} style={[style, pulseStyle]}>
      {children}
    </Animated.View>
  );
}
