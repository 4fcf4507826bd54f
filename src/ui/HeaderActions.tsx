/*
 * Builds the right side of a screen header: a pill with the player's balance that leads to the
 * shop, and a bell that leads to the notifications. Both read their numbers from the app's state
 * themselves, so a screen passes just its navigation and the look it wants. The round button and
 * the icons are exported separately, so other headers can combine them in their own way.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { useAppStore } from '../core/store';
import { AnimatedBalance } from './AnimatedBalance';
import { AppGradient } from './AppGradient';
import { Text } from './boxedText';
import { AnimatedCoin } from './Coin';
import { useCoinTargetRef, useDisplayChips } from './coinFx';
import { formatBalance, labelWithNewCount } from './format';
import { Pressable } from './Pressable';
import { useOwnUser } from './useOwnUser';

type Tone = 'light' | 'dark';
/**
 * The icon color for each tone: dark strokes for the white light button, white ones for the dark
 * button, which has no background of its own.
 */
const ICON_COLOR: Record<Tone, string> = { light: '#283652', dark: '#FFFFFF' };

/**
 * Names just the two routes used here, so a navigation object fits if it can reach both.
 */
export interface HeaderNavigationProp {
  navigate(route: 'Notifications' | 'Shop'): void;
}

interface ScreenHeaderRightProps {
  navigation: HeaderNavigationProp;
  masked?: boolean;
  tone?: Tone;
}

/** The right side of the header in all tabs except the first. */
export const ScreenHeaderRight = ({ navigation, masked, tone }: ScreenHeaderRightProps) => (
  <View style={styles.row}>
    <HeaderBalancePill masked={masked} onPress={() => navigation.navigate('Shop')} />
    <HeaderIconActions navigation={navigation} tone={tone} />
  </View>
);

interface HeaderIconActionsProps {
  navigation: HeaderNavigationProp;
  tone?: Tone;
}

export function HeaderIconActions({ navigation, tone = 'light' }: HeaderIconActionsProps) {
  // Counts unread notices. The label gets the exact number while the badge stops at 99, so 120
  // unread notices are read out from 120 but drawn as 99.
  const unread = useAppStore((state) => state.notifications.filter((notice) => !notice.read).length);
  return (
    <HeaderRoundButton
      accessibilityLabel={labelWithNewCount('Bildirimler', unread)}
      tone={tone}
      badge={Math.min(99, unread)}
      onPress={() => navigation.navigate('Notifications')}
    >
      <HeaderBellIcon color={ICON_COLOR[tone]} />
    </HeaderRoundButton>
  );
}

interface HeaderRoundButtonProps {
  onPress: () => void;
  children: ReactNode;
  /**
   * Zero, an empty string and null all hide the badge, so a caller can pass a plain count.
   */
  badge?: number | string | null;
  accessibilityLabel: string;
  tone?: Tone;
}

export const HeaderRoundButton = ({
  onPress,
  children,
  badge,
  accessibilityLabel,
  tone = 'light',
}: HeaderRoundButtonProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={accessibilityLabel}
    hitSlop={4}
    onPress={onPress}
    style={({ pressed }) => [
      styles.round,
      tone === 'dark' ? styles.roundDark : styles.roundLight,
      pressed && styles.held,
    ]}
  >
    {children}
    {badge ? (
      <View style={styles.badge}>
        <Text style={styles.badgeText}>{badge}</Text>
      </View>
    ) : null}
  </Pressable>
);

interface HeaderBalancePillProps {
  onPress: () => void;
  /** Shows a dash instead of the number, for players who aren't signed in. */
  masked?: boolean;
}

/** The balance in the header, to which coins fly. */
export function HeaderBalancePill({ onPress, masked = false }: HeaderBalancePillProps) {
  // Marks where the coins land. The view that holds this ref has `collapsable={false}` because
  // Android may otherwise drop a view that only wraps others, and there would be nothing to
  // measure.
  const target = useCoinTargetRef();
  const chips = useOwnUser((user) => user.chips);
  // The drawn number follows this value, whereas the label for screen readers is made from `chips`
  // itself.
  const shown = useDisplayChips(chips);
  return (
    <View ref={target} collapsable={false}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={masked ? 'Mağaza' : `${formatBalance(chips)} çip, mağaza`}
        onPress={onPress}
        style={({ pressed }) => pressed && styles.heldPill}
      >
        <AppGradient colors={['#10264C', '#071936']} style={styles.pill}>
          <AnimatedCoin size={22} spin spinDuration={2600} />
          <AnimatedBalance value={shown} format={masked ? noNumber : formatBalance} style={styles.balance} />
        </AppGradient>
      </Pressable>
    </View>
  );
}

/**
 * Ignores the balance it is given. As a formatter, it lets the masked pill keep the same layout
 * and components.
 */
const noNumber = () => '—';

interface IconProps {
  color?: string;
  size?: number;
}

export const HeaderBellIcon = ({ color = ICON_COLOR.light, size = 17 }: IconProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Path
      d="M6.3 9.6 A5.7 5.7 0 0 1 17.7 9.6 C17.7 12.6 18.3 13.9 19 15.2 H5 C5.7 13.9 6.3 12.6 6.3 9.6 Z"
      fill={color}
      stroke={color}
      strokeWidth={1.2}
      strokeLinejoin="round"
    />
    <Path d="M10 18.4 A2 2 0 0 0 14 18.4 Z" fill={color} stroke={color} strokeWidth={1.8} strokeLinecap="round" />
  </Svg>
);

/** A gear with six teeth. Its stroke rounds the corners. */
const GEAR = (() => {
  const corners = Array.from({ length: 6 }, (_, tooth) => {
    const middle = (tooth * Math.PI) / 3;
    // Four corners per tooth: up from the root at 6.9 units to the tip at 9.6, across, and down
    // again. Angles are in radians from the middle of the tooth. A tooth spans 0.72 of the 1.05
    // radians it has, and the rest is the gap to the next one.
    const edge: [angle: number, reach: number][] = [
      [-0.36, 6.9],
      [-0.21, 9.6],
      [0.21, 9.6],
      [0.36, 6.9],
    ];
    return edge.map(([angle, reach]) => {
      // Sine for x and minus cosine for y put angle 0 at the top and turn clockwise. The second
      // corner of the first tooth, at -0.21 and 9.6, becomes "10.00 2.61".
      const x = 12 + reach * Math.sin(middle + angle);
      const y = 12 - reach * Math.cos(middle + angle);
      return `${x.toFixed(2)} ${y.toFixed(2)}`;
    });
  });
  // The 24 corners become one closed outline. The line from the last corner of a tooth to the
  // first of the next forms the bottom of the gap. With a stroke of 2 the gear reaches 10.6 units
  // from the center, inside the 12 available.
  return `M${corners.flat().join(' L')} Z`;
})();

export const HeaderGearIcon = ({ color = ICON_COLOR.light, size = 18 }: IconProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24" fill="none">
    <Path d={GEAR} stroke={color} strokeWidth={2} strokeLinejoin="round" strokeLinecap="round" />
    <Circle cx={12} cy={12} r={3} stroke={color} strokeWidth={2} />
  </Svg>
);

/**
 * A light button is 36 wide, and its `hitSlop` of 4 on each side widens the touch area to 44.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  round: { alignItems: 'center', justifyContent: 'center' },
  roundLight: {
    width: 36,
    height: 36,
    borderRadius: 18,
    backgroundColor: '#FFFFFF',
    shadowColor: '#1F2E4D',
    shadowOffset: { width: 0, height: 4 },
    shadowOpacity: 0.1,
    shadowRadius: 11,
    elevation: 3,
  },
  roundDark: { width: 44, height: 44, borderRadius: 22 },
  held: { opacity: 0.85 },
  heldPill: { opacity: 0.88 },
  badge: {
    position: 'absolute',
    top: -3,
    right: 0,
    minWidth: 14,
    height: 14,
    paddingHorizontal: 3,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 7,
    borderWidth: 2,
    borderColor: '#F7F9FD',
    backgroundColor: '#FF4A47',
  },
  badgeText: { color: '#FFFFFF', fontSize: 8, lineHeight: 10, fontWeight: '800' },
  pill: {
    height: 36,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    paddingLeft: 7,
    paddingRight: 12,
    borderRadius: 18,
  },
  balance: { minWidth: 30, color: '#FFFFFF', fontSize: 14, fontWeight: '800', fontVariant: ['tabular-nums'] },
});
