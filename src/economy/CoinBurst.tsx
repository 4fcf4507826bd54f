/*
 * Plays one short burst of ten coins between two given points and reports when it is over. The
 * coins mount together, and each one drives its own flight with a shared value that runs from 0 to
 * 1, from which a worklet works out position, size, tilt and opacity. Only the coin with the
 * highest index is given `onComplete`: the flights are equally long and it starts last, so it
 * lands last.
 */
import { useEffect, useRef } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { COIN_IMAGE } from '../ui/Coin';
import { quad } from '../ui/easing';
import { WILL_CHANGE } from '../ui/willChange';
import type { WindowPoint } from '../ui/windowPoint';

interface CoinBurstProps {
  /** Where the coins start. Like `to`, it is in the coordinates of the view that contains the burst. */
  from: WindowPoint;
  to: WindowPoint;
  /** Called when the last coin has landed. */
  onComplete: () => void;
}

const COIN_COUNT = 10;
const COIN_SIZE = 24;

/** A handful of coins that fly from one point of a screen to another. */
export const CoinBurst = ({ from, to, onComplete }: CoinBurstProps) => (
  <View style={styles.layer}>
    {Array.from({ length: COIN_COUNT }, (_, index) => (
      <Coin key={index} index={index} from={from} to={to} onLand={index === COIN_COUNT - 1 ? onComplete : undefined} />
    ))}
  </View>
);

interface CoinProps extends Pick<CoinBurstProps, 'from' | 'to'> {
  index: number;
  onLand?: () => void;
}

function Coin({ index, from, to, onLand }: CoinProps) {
  const progress = useSharedValue(0);
  // Holds the newest callback, so a parent that passes a new function on each render doesn't
  // restart the flight.
  const latest = useRef(onLand);
  useEffect(() => {
    latest.current = onLand;
  });
  useEffect(() => {
    const land = () => latest.current?.();
    // `finished` is false when the flight is cancelled, so a burst that is unmounted early never
    // reports a landing.
    const flight = withTiming(1, { duration: 760, easing: Easing.inOut(Easing.cubic) }, (finished) => {
      if (finished) scheduleOnRN(land);
    });
    // Coin 9 starts after 216 ms and lands after 976 ms.
    progress.value = withDelay(24 * index, flight);
    return () => cancelAnimation(progress);
  }, [index, progress]);

  const side = index % 2 === 0 ? -1 : 1;
  // Even coins swing left and odd ones right, wider as the index grows: 35 for coin 0, 89 for coin
  // 9.
  const peak = { x: (from.x + to.x) / 2 + side * (35 + 6 * index), y: Math.min(from.y, to.y) - 70 };
  const flyingStyle = useAnimatedStyle(() => {
    const s = progress.value;
    return {
      opacity: interpolate(s, [0, 0.05, 0.9, 1], [0, 1, 1, 0]),
      transform: [
        { translateX: quad(from.x, peak.x, to.x, s) - COIN_SIZE / 2 },
        { translateY: quad(from.y, peak.y, to.y, s) - COIN_SIZE / 2 },
        { scale: interpolate(s, [0, 0.3, 1], [0.4, 1.2, 0.6]) },
        { rotate: `${side * 180 * s}deg` },
      ],
    };
  });
  return (
    <Animated.View style={[styles.coin, flyingStyle]}>
      <Image source={COIN_IMAGE} style={styles.image} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  coin: { ...WILL_CHANGE, position: 'absolute', left: 0, top: 0 },
  image: { width: COIN_SIZE, height: COIN_SIZE },
});
