import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Animated, Easing, type StyleProp, StyleSheet, type TextProps, type TextStyle } from 'react-native';
import { MAX_BOXED_TEXT_FONT_SCALE } from './boxedText';
import { formatBalance } from './format';
import { useDecorReduced } from './reducedMotion';
import { useIsScreenFocused } from './screenFocus';

const RISE_COLOR = '#2DA66E';
const DROP_COLOR = '#E85D4C';

interface AnimatedBalanceProps extends Omit<TextProps, 'style' | 'children'> {
  value: number;
  format?: (value: number) => string;
  style?: StyleProp<TextStyle>;
}

/** Returns how long a balance counts to its new value, in milliseconds. Larger changes take longer, up to 1300 ms. */
const countDuration = (change: number): number =>
  Math.round(Math.min(1300, 320 + 150 * Math.log10(Math.max(10, Math.abs(change)))));

/** A balance that counts to its new value: green and briefly larger when it grows, red with a shake when it falls. */
export function AnimatedBalance({ value, format = formatBalance, style, ...rest }: AnimatedBalanceProps) {
  const reduced = useDecorReduced();
  const [shown, setShown] = useState(value);
  const [direction, setDirection] = useState(0);
  // Driven from the JS thread, since the text itself changes with every frame.
  const [count] = useState(() => new Animated.Value(value));
  const [flash] = useState(() => new Animated.Value(0));
  const target = useRef(value);
  const focused = useIsScreenFocused(true);
  const wasFocused = useRef(focused);

  useEffect(() => {
    const listener = count.addListener((frame) => setShown(Math.round(frame.value)));
    return () => count.removeListener(listener);
  }, [count]);

  // This has to run before the next frame. Otherwise, a tab that gets the focus back would briefly show the old
  // balance.
  useLayoutEffect(() => {
    const change = value - target.current;
    target.current = value;
    // Don't animate changes that happened while this screen was covered.
    const isWatched = focused && wasFocused.current;
    wasFocused.current = focused;
    if (!change || reduced || !isWatched) {
      count.setValue(value);
      setShown(value);
      flash.setValue(0);
      return;
    }
    setDirection(Math.sign(change));
    flash.setValue(1);
    const duration = countDuration(change);
    const animation = Animated.parallel([
      Animated.timing(count, {
        toValue: value,
        duration,
        easing: Easing.out(Easing.cubic),
        useNativeDriver: false,
      }),
      Animated.timing(flash, { toValue: 0, duration, easing: Easing.out(Easing.quad), useNativeDriver: false }),
    ]);
    animation.start(({ finished }) => finished && setShown(value));
    return () => animation.stop();
  }, [value, reduced, focused, count, flash]);

  return (
    <Animated.Text
      numberOfLines={1}
      maxFontSizeMultiplier={MAX_BOXED_TEXT_FONT_SCALE}
      {...rest}
      style={[style, direction !== 0 && flashStyle(flash, direction, style)]}
    >
      {format(shown)}
    </Animated.Text>
  );
}

function flashStyle(flash: Animated.Value, direction: number, style: StyleProp<TextStyle>) {
  const restColor = StyleSheet.flatten(style)?.color ?? '#1B2A4A';
  const color = flash.interpolate({
    inputRange: [0, 1],
    outputRange: [String(restColor), direction > 0 ? RISE_COLOR : DROP_COLOR],
  });
  const move =
    direction > 0
      ? { scale: flash.interpolate({ inputRange: [0, 0.85, 1], outputRange: [1, 1.16, 1] }) }
      : { translateX: flash.interpolate({ inputRange: [0, 0.25, 0.5, 0.75, 1], outputRange: [0, -2, 2, -2, 0] }) };
  return { color, transform: [move] };
}
