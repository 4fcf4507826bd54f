/*
 * Floats a negative chip amount upward and fades it out, one run per shot key. A new key remounts
 * CostRun, so progress starts again at 0 and the mount effect plays a single timeline, from which
 * the animated style derives position, size and opacity. The end of a run isn't reported: the pill
 * stays mounted at opacity 0 until the shot changes.
 */
import { useEffect } from 'react';
import { Image, StyleSheet, Text } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { groupDigits } from '../../core/turkish';
import { COIN_IMAGE } from '../../ui/Coin';
import { colors, shadows } from '../../ui/theme';
import type { CostShot } from './useChatFx';

/** The price of a gift, which floats up from the composer. */
export const ChipCostFloat = ({ shot }: { shot: CostShot | null }) =>
  shot ? <CostRun key={shot.key} amount={shot.amount} /> : null;

function CostRun({ amount }: { amount: number }) {
  const progress = useSharedValue(0);
  useEffect(() => {
    progress.value = withDelay(260, withTiming(1, { duration: 1300, easing: Easing.out(Easing.cubic) }));
    return () => cancelAnimation(progress);
  }, [progress]);
  const floating = useAnimatedStyle(() => {
    // During the 260 ms delay p is 0 and the pill is hidden. It is opaque from p = 0.12 to 0.7,
    // and its scale peaks at 1.1 at p = 0.18, then settles at 1 from p = 0.43.
    const p = progress.value;
    return {
      opacity: p <= 0 ? 0 : Math.min(1, p / 0.12, (1 - p) / 0.3),
      transform: [
        { translateY: -64 * p },
        { scale: p < 0.18 ? 0.6 + (p / 0.18) * 0.5 : 1.1 - Math.min(0.1, (p - 0.18) * 0.4) },
      ],
    };
  });
  return (
    <Animated.View style={[styles.pill, floating]}>
      <Image source={COIN_IMAGE} style={styles.coin} />
      <Text style={styles.text}>-{groupDigits(amount)}</Text>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  pill: {
    position: 'absolute',
    right: 16,
    bottom: '100%',
    marginBottom: 6,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderRadius: 999,
    borderWidth: 1,
    borderColor: colors.primarySoft,
    backgroundColor: '#FFFFFF',
    pointerEvents: 'none',
    ...shadows.soft,
  },
  coin: { width: 16, height: 16 },
  text: { color: colors.primary, fontSize: 13, fontWeight: '900' },
});
