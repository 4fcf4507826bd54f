/*
 * Draws a switch whose state belongs to the parent. A press reports the opposite of `value` and
 * moves nothing itself; the knob slides when the parent passes the new `value` back. One shared
 * number, `position`, runs from 0 (off) to 1 (on) and drives both the track's colour and the
 * knob's place.
 */
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { interpolateColor, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { playUiSfx } from '../core/sounds';
import { Pressable } from './Pressable';
import { useDecorReduced } from './reducedMotion';
import { colors } from './theme';

interface ToggleProps {
  value: boolean;
  onChange: (value: boolean) => void;
  accessibilityLabel: string;
}

/**
 * The track's width less its padding and the knob: 50 - 2 * 3 - 24 = 20. Change it together with
 * those styles.
 */
const TRAVEL = 20;

/** A switch that looks the same on every phone. */
export function Toggle({ value, onChange, accessibilityLabel }: ToggleProps) {
  const reduced = useDecorReduced();
  // Starts at the resting place, so a switch that is on doesn't slide there when it mounts.
  const position = useSharedValue(value ? 1 : 0);
  useEffect(() => {
    const end = value ? 1 : 0;
    // The timing starts from wherever the knob is, so a change in mid-slide turns it around
    // without a jump.
    position.value = reduced ? end : withTiming(end, { duration: 160 });
  }, [value, reduced, position]);
  const track = useAnimatedStyle(() => ({
    backgroundColor: interpolateColor(position.value, [0, 1], ['#CBD5E1', colors.primary]),
  }));
  const knob = useAnimatedStyle(() => ({ transform: [{ translateX: TRAVEL * position.value }] }));
  const press = () => {
    playUiSfx('tap', { vary: true });
    onChange(!value);
  };
  return (
    <Pressable
      accessibilityRole="switch"
      accessibilityLabel={accessibilityLabel}
      aria-checked={value}
      hitSlop={10}
      onPress={press}
    >
      <Animated.View style={[styles.track, track]}>
        <Animated.View style={[styles.knob, knob]} />
      </Animated.View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  track: { width: 50, height: 30, padding: 3, borderRadius: 15 },
  knob: {
    width: 24,
    height: 24,
    borderRadius: 12,
    backgroundColor: '#FFFFFF',
    shadowColor: '#121C33',
    shadowOffset: { width: 0, height: 1 },
    shadowOpacity: 0.25,
    shadowRadius: 3,
    elevation: 2,
  },
});
