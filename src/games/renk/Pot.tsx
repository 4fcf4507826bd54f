/*
 * Draws the pot with its coins, its total and the number of pot cards, and the number that rises
 * when chips are added. `CanakBox` stays mounted and compares the key of `bump` with the last one
 * seen, so an increase makes the pot spring once. `PotRise` has no such memory: its animation runs
 * on mount, so the owner must mount it with a new React key for each increase.
 */
import { memo, useEffect, useId, useRef } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import Animated, { Easing, interpolate, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import Svg, { Defs, Ellipse, RadialGradient, Stop } from 'react-native-svg';
import { TableText } from '../../table/match/tableText';
import { COIN_IMAGE } from '../../ui/Coin';
import { formatChips } from '../../ui/format';
import { withSpring } from '../../ui/spring';
import { CanakPot } from './CanakPot';
import type { RenkLayout } from './layout';
import { IGNORE_REDUCED_MOTION, useEntrance } from './motion';

/** An increase of the pot. Each one has a new `key`. */
export interface PotIncrease {
  key: number;
  add: number;
}

interface CanakBoxProps {
  L: RenkLayout;
  /** In chips. */
  total: number;
  /** Number of pot cards that have added chips to the pot. */
  count: number;
  bump: PotIncrease | null;
  lite: boolean;
}

/**
 * The number of coins is 0 without pot cards, else 1 + 2 × `count` up to this cap: 3, 5, then 7
 * from the third pot card on.
 */
const MAX_COINS = 7;

export const CanakBox = memo(function CanakBox({ L, total, count, bump, lite }: CanakBoxProps) {
  const id = useId().replace(/\W/g, '');
  const { k, canak } = L;
  const amount = formatChips(total);
  const spokenText = `Çanak: ${amount} çip${count > 0 ? `, ${count} çanak kartı atıldı` : ''}`;

  const scale = useSharedValue(1);
  // Starts with the key present at mount, so a box that appears with an old increase doesn't
  // spring.
  const seenKey = useRef(bump?.key);
  useEffect(() => {
    // The effect also runs when `lite` changes or when `bump` is a new object with the same key,
    // and must not spring again then.
    if (!bump || bump.key === seenKey.current) return;
    seenKey.current = bump.key;
    // The pot jumps to the larger size and springs back from there. A damping of 13 is far below
    // the critical value of 2 × √520 ≈ 45.6, which is what gives such a spring its bounce.
    scale.value = lite ? 1.12 : 1.3;
    scale.value = withSpring(1, { stiffness: 520, damping: 13, mass: 1, reduceMotion: IGNORE_REDUCED_MOTION });
  }, [bump, lite, scale]);
  const bumpStyle = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));

  // The halo and the pot are centred on the box of 128: (128 - 140) / 2 = -6 and (128 - 72) / 2 =
  // 28. The halo gets stronger once a pot card has been played.
  return (
    <View
      accessible
      accessibilityLabel={spokenText}
      style={[styles.box, { left: canak.x, top: canak.y, width: 128 * k, height: 100 * k }]}
    >
      {lite ? null : (
        <Svg width={140 * k} height={84 * k} style={[styles.place, { left: -6 * k }]}>
          <Defs>
            <RadialGradient id={id} cx="50%" cy="50%" r="50%">
              <Stop offset={0} stopColor="#F5C542" stopOpacity={count > 0 ? 0.34 : 0.16} />
              <Stop offset={1} stopColor="#F5C542" stopOpacity={0} />
            </RadialGradient>
          </Defs>
          <Ellipse cx={70 * k} cy={42 * k} rx={70 * k} ry={42 * k} fill={`url(#${id})`} />
        </Svg>
      )}
      <Animated.View style={[styles.place, { left: 28 * k, top: 8 * k }, bumpStyle]}>
        <CanakPot width={72 * k} coins={count > 0 ? Math.min(MAX_COINS, 1 + 2 * count) : 0} />
      </Animated.View>
      {count > 0 ? (
        <View
          style={[
            styles.count,
            {
              left: 92 * k,
              top: 6 * k,
              height: 20 * k,
              minWidth: 24 * k,
              borderRadius: 10 * k,
              paddingHorizontal: 5 * k,
            },
          ]}
        >
          <TableText size={11.5 * k}>{`×${count}`}</TableText>
        </View>
      ) : null}
      <View style={[styles.line, { top: 66 * k, height: 26 * k }]}>
        <View
          style={[
            styles.pill,
            { height: 26 * k, minWidth: 100 * k, borderRadius: 13 * k, paddingHorizontal: 9 * k, gap: 4 * k },
          ]}
        >
          <TableText size={10.5 * k} style={styles.word}>
            ÇANAK
          </TableText>
          <Image source={COIN_IMAGE} style={{ width: 15 * k, height: 15 * k }} />
          <TableText size={13 * k} style={styles.total}>
            {amount}
          </TableText>
        </View>
      </View>
    </View>
  );
});

/** Shows how many chips were just added, as a number that rises out of the pot. */
export function PotRise({ L, add }: { L: RenkLayout; add: number }) {
  const { k, canak } = L;
  const progress = useEntrance(1300, { easing: Easing.out(Easing.cubic) });
  // Rises by 38 × k in all, from 20 × k below the top of the pot box to 18 × k above it. It ends
  // fully faded out, so it may stay mounted afterwards without being seen.
  const rising = useAnimatedStyle(() => ({
    opacity: interpolate(progress.value, [0, 0.15, 0.7, 1], [0, 1, 1, 0]),
    transform: [{ translateY: interpolate(progress.value, [0, 1], [20 * k, -18 * k]) }],
  }));
  return (
    <Animated.View style={[styles.rise, { left: canak.x, top: canak.y, width: 128 * k }, rising]}>
      <TableText size={15 * k} style={styles.add}>{`+${formatChips(add)}`}</TableText>
    </Animated.View>
  );
}

/**
 * `tabular-nums` gives the digits equal widths, so the total doesn't shift while only its digits
 * change.
 */
const styles = StyleSheet.create({
  box: { position: 'absolute' },
  place: { position: 'absolute', top: 0 },
  count: { position: 'absolute', alignItems: 'center', justifyContent: 'center', backgroundColor: '#C026D3' },
  line: { position: 'absolute', left: 0, right: 0, alignItems: 'center' },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: 'rgba(245, 197, 66, 0.35)',
    backgroundColor: 'rgba(10, 14, 30, 0.78)',
  },
  word: { color: '#F5C542', fontWeight: '900', letterSpacing: 0.4 },
  total: { fontVariant: ['tabular-nums'] },
  rise: { position: 'absolute', alignItems: 'center' },
  add: {
    color: '#FFE9A8',
    fontWeight: '900',
    textShadowColor: 'rgba(0, 0, 0, 0.6)',
    textShadowOffset: { width: 0, height: 1 },
    textShadowRadius: 3,
  },
});
