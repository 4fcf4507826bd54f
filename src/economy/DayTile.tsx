/*
 * Draws one reward day as a tile whose look and spoken label both follow from `state`, `mega` and
 * `milestone`. The parent decides the state and the width, while the tile itself keeps no state.
 * The ring exists only on today's tile and moves through a ready-made style. `Check` stays mounted
 * on each tile, hidden or not, because it has to notice the change to claimed in order to animate
 * it.
 */
import { memo, useEffect, useRef } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import type { DailyRewardDay } from '../core/dailyStreak';
import { backAndForthAnimation } from '../ui/bakedAnimation';
import { COIN_IMAGE } from '../ui/Coin';
import { FitText } from '../ui/FitText';
import { formatChips } from '../ui/format';
import { withSpring } from '../ui/spring';

interface DayTileProps extends DailyRewardDay {
  state: 'done' | 'today' | 'future';
  width: number;
  /** Whether the ring around today's tile pulses. */
  pulse: boolean;
  /** Whether the player is claiming this day's reward or has just claimed it. */
  fresh: boolean;
}

/** One day of the daily rewards. */
export const DayTile = memo(function DayTile({
  day,
  chips,
  milestone,
  mega,
  state,
  width,
  pulse,
  fresh,
}: DayTileProps) {
  const isDone = state === 'done';
  const isToday = state === 'today';
  // A mega day has bright text even in the future, although its coin is still faded then. A
  // milestone that isn't mega gets only the star.
  const gold = isDone || isToday || mega;
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel={`${day}. gün, ${formatChips(chips)} çip${isDone ? ', alındı' : isToday ? ', bugün' : ''}`}
      style={{ width, height: TILE_HEIGHT }}
    >
      {isToday ? <Animated.View style={[styles.ring, pulse && BREATHING]} /> : null}
      <View style={[styles.tile, mega && styles.mega, isDone && styles.done, isToday && styles.today]}>
        <FitText style={[styles.day, gold && styles.brightDay]}>
          {mega ? `👑 ${day}` : milestone ? `⭐ ${day}` : `${day}. gün`}
        </FitText>
        <Image source={COIN_IMAGE} style={[styles.coin, state === 'future' && styles.faded]} />
        <FitText style={[styles.chips, gold && styles.gold]}>{formatChips(chips)}</FitText>
      </View>
      <Check shown={isDone} fresh={fresh} />
    </View>
  );
});

function Check({ shown, fresh }: { shown: boolean; fresh: boolean }) {
  // Starts at its final size, so a tile that mounts as already claimed shows its mark at once,
  // without the spring.
  const size = useSharedValue(shown ? 1 : 0);
  // The last value acted on. It is a ref because changing it needs no render.
  const wasShown = useRef(shown);
  useEffect(() => {
    // The effect also runs after mounting and when only `fresh` changes. Without this return,
    // `fresh` turning false in the middle of the spring would set the size to 1 and cut the motion
    // short.
    if (wasShown.current === shown) return;
    wasShown.current = shown;
    // Only a fresh claim springs. A day that becomes done in another way jumps to 1, and a mark
    // that is withdrawn jumps to 0.
    size.value = shown && fresh ? withSpring(1, { damping: 7, stiffness: 220 }) : Number(shown);
  }, [shown, fresh, size]);
  // Opacity is a switch and not a fade: at size 0.5 the mark is half as big but fully opaque.
  const checkStyle = useAnimatedStyle(() => ({
    opacity: size.value > 0.01 ? 1 : 0,
    transform: [{ scale: size.value }],
  }));
  return (
    <Animated.View style={[styles.check, checkStyle]}>
      <Text style={styles.checkText}>✓</Text>
    </Animated.View>
  );
}

/**
 * The same in each state. The ring and the check mark are positioned absolutely, so they reach
 * past this height without moving anything.
 */
const TILE_HEIGHT = 74;

/**
 * The first frame equals the ring's resting look, opacity 0.35 at normal size, so change it
 * together with `styles.ring`.
 */
const BREATHING = backAndForthAnimation(
  { opacity: 0.35, transform: [{ scale: 1 }] },
  { opacity: 1, transform: [{ scale: 1.05 }] },
  760,
);

const styles = StyleSheet.create({
  ring: {
    position: 'absolute',
    top: -3,
    bottom: -3,
    left: -3,
    right: -3,
    borderRadius: 17,
    borderWidth: 2,
    borderColor: '#FFD978',
    opacity: 0.35,
  },
  tile: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    paddingHorizontal: 3,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.1)',
    backgroundColor: 'rgba(255, 255, 255, 0.06)',
  },
  mega: { borderColor: '#C99A2E', backgroundColor: '#4A3510' },
  done: { borderColor: 'rgba(74, 214, 145, 0.45)', backgroundColor: 'rgba(46, 166, 110, 0.22)' },
  today: { borderWidth: 1.5, borderColor: '#F5C542', backgroundColor: '#5B3FC4' },
  day: { color: '#9FB0D0', fontSize: 11, fontWeight: '700' },
  brightDay: { color: '#FFFFFF' },
  coin: { width: 22, height: 22 },
  faded: { opacity: 0.45 },
  chips: { color: '#B8C4DC', fontSize: 13, fontWeight: '800' },
  gold: { color: '#FFD978' },
  check: {
    position: 'absolute',
    top: -5,
    right: -4,
    width: 18,
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 9,
    backgroundColor: '#2EA66E',
  },
  checkText: { color: '#FFFFFF', fontSize: 11, lineHeight: 14, fontWeight: '900' },
});
