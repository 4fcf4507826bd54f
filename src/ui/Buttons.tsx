/*
 * Builds pressable controls on `ScalePress`, which adds a spring and a sound to `AnimatedButton`.
 * One shared value per button runs from 0 (released) to 1 (held): the press handlers drive it, and
 * the animated style turns it into scale, opacity and tilt. `PrimaryButton` and `ChipBalance` only
 * add looks and content, so a change to `ScalePress` reaches both. `AppLogo` stands apart as a
 * plain image.
 */
import type { ReactNode } from 'react';
import {
  type GestureResponderEvent,
  Image,
  type ImageStyle,
  type StyleProp,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native';
import { interpolate, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import type { SoundFile } from '../assets/sounds';
import { playUiSfx } from '../core/sounds';
import { AnimatedBalance } from './AnimatedBalance';
import { AnimatedCoin } from './Coin';
import { formatBalance } from './format';
import { AnimatedButton } from './MultiTouchButton';
import type { AppPressableProps } from './Pressable';
import { useSystemReducedMotion } from './reducedMotion';
import { withSpring } from './spring';
import { colors, radii, shadows, spacing } from './theme';

/** Shrinks quickly under the finger. */
const PRESS_SPRING = { damping: 22, stiffness: 520, mass: 0.55 };
/** Grows back with a visible bounce. */
const RELEASE_SPRING = { damping: 10, stiffness: 280, mass: 0.6 };

export interface ScalePressProps extends Omit<AppPressableProps, 'style' | 'children'> {
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  activeScale?: number;
  /**
   * A factor for the opacity that `style` already has. At 1, the animated style leaves opacity
   * alone.
   */
  activeOpacity?: number;
  /** Tilts back slightly while held. */
  tilt?: boolean;
  /** The sound of the press; false or null for none. */
  sound?: SoundFile | false | null;
}

/** A button that shrinks under the finger and clicks. With `aria-disabled` it does neither, but still accepts taps. */
export function ScalePress({
  activeScale = 0.95,
  activeOpacity = 1,
  tilt = false,
  sound = 'tap',
  onPressIn,
  onPressOut,
  accessibilityRole = 'button',
  style,
  ...rest
}: ScalePressProps) {
  // Reduced motion only stops the shrinking. The sound still plays.
  const reduced = useSystemReducedMotion();
  const held = useSharedValue(0);
  // The animated style comes after `style` and would override its opacity, so the original value
  // is multiplied in. A button with opacity 0.5 and an `activeOpacity` of 0.8 goes from 0.5 to 0.4
  // instead of jumping to 0.8.
  const opacity = Number(StyleSheet.flatten(style)?.opacity ?? 1);
  const moving = useAnimatedStyle(() => {
    const p = held.value;
    // `interpolate` continues beyond its range by default, which lets the release spring
    // overshoot: with an `activeScale` of 0.95, a `p` of -0.1 gives a scale of 1.005.
    const scale = interpolate(p, [0, 1], [1, activeScale]);
    return {
      ...(activeOpacity !== 1 && { opacity: opacity * interpolate(p, [0, 1], [1, activeOpacity]) }),
      transform: tilt ? [{ perspective: 600 }, { scale }, { rotateX: `${6 * p}deg` }] : [{ scale }],
    };
  });
  const isOff = rest.disabled || rest['aria-disabled'];
  // The caller's `onPressIn` runs in every case, even if the movement and the sound are skipped.
  const pressIn = (event: GestureResponderEvent) => {
    if (!reduced && !isOff) held.value = withSpring(1, PRESS_SPRING);
    if (sound && !isOff) playUiSfx(sound, { vary: true });
    onPressIn?.(event);
  };
  // Doesn't check `isOff` or `reduced`. Otherwise, a button that gets `aria-disabled` while it is
  // held would stay shrunk after the release.
  const pressOut = (event: GestureResponderEvent) => {
    held.value = withSpring(0, RELEASE_SPRING);
    onPressOut?.(event);
  };
  // `rest` is spread first so that it can't replace the handlers set here, which call the caller's
  // own. `moving` comes last, so its `transform` replaces any `transform` in `style`.
  return (
    <AnimatedButton
      {...rest}
      accessibilityRole={accessibilityRole}
      onPressIn={pressIn}
      onPressOut={pressOut}
      style={[withDefinedBorder(style), moving]}
    />
  );
}

/** Returns a view's style, with a `borderWidth` of 0 if the view is clipped and its style has no `borderWidth`. */
export function withDefinedBorder(style: StyleProp<ViewStyle>): StyleProp<ViewStyle> {
  // `flatten` returns undefined for a missing style, hence the fallback. Only `borderWidth` itself
  // is checked: `{ overflow: 'hidden' }` gets the zero border, while a style that also has a
  // `borderWidth` of 1 is returned as it is.
  const { overflow, borderWidth } = StyleSheet.flatten(style) ?? {};
  return overflow === 'hidden' && borderWidth === undefined ? [styles.noBorder, style] : style;
}

const LOGO = require('../assets/brand/logo.webp');
/**
 * Height divided by width. The default width of 128 gives 126.25, rounded to 126. A caller that
 * passes only a width therefore keeps the logo's proportions.
 */
const LOGO_PROPORTION = 505 / 512;

interface AppLogoProps {
  width?: number;
  height?: number;
  style?: StyleProp<ImageStyle>;
}

export const AppLogo = ({ width = 128, height = Math.round(width * LOGO_PROPORTION), style }: AppLogoProps) => (
  <Image
    accessibilityRole="image"
    accessibilityLabel="Pavra Okey"
    source={LOGO}
    resizeMode="contain"
    style={[{ width, height }, style]}
  />
);

/**
 * `ground` styles the button itself and `text` colours its label. The `variant` prop takes its
 * type from these keys, so a new entry can be used at once.
 */
const BUTTONS = {
  primary: { ground: { backgroundColor: colors.primary }, text: colors.text },
  dark: { ground: { backgroundColor: colors.primaryDark }, text: '#FFFFFF' },
  muted: { ground: { backgroundColor: '#F3F4F6' }, text: colors.text },
  ghost: { ground: { borderWidth: 1, borderColor: colors.border }, text: colors.primaryDark },
} as const;

interface PrimaryButtonProps {
  title: string;
  onPress?: () => void;
  variant?: keyof typeof BUTTONS;
  style?: StyleProp<ViewStyle>;
  disabled?: boolean;
}

/**
 * The caller's `style` is applied last, so an `opacity` in it also overrides the dimming of a
 * disabled button.
 */
export function PrimaryButton({ title, onPress, variant = 'primary', style, disabled = false }: PrimaryButtonProps) {
  const { ground, text } = BUTTONS[variant];
  return (
    <ScalePress onPress={onPress} disabled={disabled} style={[styles.button, ground, disabled && styles.off, style]}>
      <Text style={[styles.buttonText, { color: text }]}>{title}</Text>
    </ScalePress>
  );
}

interface ChipBalanceProps {
  /**
   * The accessibility label is made from this number directly, so it doesn't follow the counting
   * digits.
   */
  chips: number;
  onPress?: () => void;
  /** For dark backgrounds. */
  dark?: boolean;
}

/** The balance with a plus sign, as a button that leads to more chips. */
export const ChipBalance = ({ chips, onPress, dark = false }: ChipBalanceProps) => (
  <ScalePress
    activeScale={0.93}
    accessibilityLabel={`${formatBalance(chips)} çip`}
    onPress={onPress}
    style={[styles.balance, dark ? styles.balanceDark : styles.balanceLight]}
  >
    <AnimatedCoin size={20} spin spinDuration={2600} />
    <AnimatedBalance value={chips} style={[styles.balanceText, dark && styles.onDark]} />
    <View style={styles.plus}>
      <Text style={styles.plusText}>+</Text>
    </View>
  </ScalePress>
);

const styles = StyleSheet.create({
  noBorder: { borderWidth: 0 },
  button: {
    alignItems: 'center',
    justifyContent: 'center',
    paddingVertical: 14,
    paddingHorizontal: 18,
    borderRadius: radii.lg,
  },
  off: { opacity: 0.5 },
  buttonText: { fontSize: 15, fontWeight: '700', textAlign: 'center' },
  balance: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingVertical: 6,
    paddingLeft: 10,
    paddingRight: 6,
    borderRadius: radii.md,
  },
  balanceLight: { backgroundColor: colors.surface, borderWidth: 1, borderColor: colors.border, ...shadows.soft },
  balanceDark: { backgroundColor: colors.primaryDarker },
  balanceText: {
    minWidth: 48,
    color: colors.primaryDark,
    fontSize: 13,
    fontWeight: '700',
    // With digits of different widths, the row would shift all the time while the balance counts.
    fontVariant: ['tabular-nums'],
  },
  onDark: { color: '#FFFFFF' },
  plus: {
    width: 22,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 6,
    backgroundColor: colors.primary,
  },
  plusText: { color: '#FFFFFF', fontSize: 16, lineHeight: 19, fontWeight: '800' },
});
