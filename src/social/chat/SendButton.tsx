/*
 * Draws the chat's send button and runs two independent animations on it. `on` follows `disabled`
 * and changes the whole button, while `fly` makes one run per new `shot` and moves the plane and
 * the label. Both are shared values, so the animated styles follow them without rendering the
 * component again. A press only calls `onPress`; the plane takes off when the parent then passes
 * another `shot`.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withSequence, withTiming } from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { ScalePress } from '../../ui/Buttons';
import { KEEP_FIELD_FOCUS } from '../../ui/keyboard';
import { useDecorReduced } from '../../ui/reducedMotion';
import { withSpring } from '../../ui/spring';
import { colors } from '../../ui/theme';

interface SendButtonProps {
  disabled: boolean;
  /** Each new number launches the paper plane. */
  shot: number;
  onPress: () => void;
  /** Hides the label on a narrow screen. */
  compact?: boolean;
}

const WAKE = { damping: 9, stiffness: 260, mass: 0.7 };
const RETURN = { damping: 13, stiffness: 240 };

export function SendButton({ disabled, shot, onPress, compact = false }: SendButtonProps) {
  const reduced = useDecorReduced();
  // Starting at the value that fits `disabled` shows the button in its final look at once, with no
  // fade on mounting.
  const on = useSharedValue(disabled ? 0 : 1);
  const fly = useSharedValue(0);

  useEffect(() => {
    // With reduced motion, the plain assignment jumps to the end value and also stops an animation
    // of `on` that is still running.
    if (reduced) on.value = disabled ? 0 : 1;
    else on.value = disabled ? withTiming(0, { duration: 180 }) : withSpring(1, WAKE);
  }, [disabled, reduced, on]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a new shot launches the plane
  useEffect(() => {
    // 0 stands for no shot yet, so a button that mounts with 0 keeps its plane still.
    if (shot === 0 || reduced) return;
    // `fly` goes from 0 to 1 as the plane leaves, jumps to -1 and springs back to 0. The plane is
    // fully transparent at both 1 and -1, which hides the jump from 34 points on the right to 20
    // on the left.
    fly.value = withSequence(
      withTiming(1, { duration: 180, easing: Easing.in(Easing.quad) }),
      withTiming(-1, { duration: 0 }),
      withSpring(0, RETURN),
    );
  }, [shot]);

  // Disabled gives opacity 0.45 and scale 0.9. A spring can overshoot 1, so the opacity is capped,
  // while the scale may follow it for a little bounce.
  const body = useAnimatedStyle(() => ({
    opacity: 0.45 + 0.55 * Math.min(1, on.value),
    transform: [{ scale: 0.9 + 0.1 * on.value }],
  }));
  // At `f` = 0.5, the plane is 17 points right, 6 up, turned by -9 degrees, scaled to 1.125 and
  // half transparent. At -0.5, `away` is 0, so it only slides and fades in.
  const plane = useAnimatedStyle(() => {
    const f = fly.value;
    const away = Math.max(0, f);
    return {
      opacity: 1 - Math.min(1, Math.abs(f)),
      transform: [
        { translateX: f > 0 ? 34 * f : 20 * f },
        { translateY: -12 * away },
        { rotate: `${-18 * away}deg` },
        { scale: 1 + 0.25 * away },
      ],
    };
  });
  const label = useAnimatedStyle(() => ({ transform: [{ translateX: 3 * Math.max(0, fly.value) }] }));
  return (
    <Animated.View style={[styles.place, body]}>
      <ScalePress
        {...KEEP_FIELD_FOCUS}
        accessibilityLabel="Gönder"
        aria-disabled={disabled}
        activeScale={reduced ? 1 : 0.92}
        sound={false}
        quick
        onPress={onPress}
      >
        <View style={[styles.button, compact && styles.compact]}>
          <Animated.View style={plane}>
            <PaperPlane size={compact ? 18 : 15} />
          </Animated.View>
          {compact ? null : (
            <Animated.Text numberOfLines={1} maxFontSizeMultiplier={1.2} style={[styles.label, label]}>
              Gönder
            </Animated.Text>
          )}
        </View>
      </ScalePress>
    </Animated.View>
  );
}

const PaperPlane = ({ size }: { size: number }) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Path
      d="M2.6 11.2 20.7 3a.9.9 0 0 1 1.2 1.1L16.4 21a.9.9 0 0 1-1.6.2l-4-6.3-8.1-2a.9.9 0 0 1-.1-1.7Z"
      fill="#FFFFFF"
    />
    <Path d="M10.8 14.9 21 4" stroke={colors.primaryDark} strokeWidth={1.8} strokeLinecap="round" />
  </Svg>
);

/**
 * `compact` stands after `button` in the style array, so its zero padding wins. With width and
 * height 40 and radius 20, the button becomes a circle.
 */
const styles = StyleSheet.create({
  place: { flexShrink: 0 },
  button: {
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    paddingHorizontal: 14,
    borderRadius: 20,
    borderWidth: 0,
    overflow: 'hidden',
    backgroundColor: colors.primaryDark,
  },
  compact: { width: 40, paddingHorizontal: 0 },
  label: { color: '#FFFFFF', fontSize: 14, fontWeight: '800' },
});
