/*
 * Turns the flights and labels in the `useCoinFx` store into animations above the screens, and
 * tells the store how far they have got. A flight throws its coins from one point to the balance;
 * landings are reported with `flightArrived`, and `flightDone` follows after an afterglow. Labels
 * run on their own timer and end with `labelDone`. With reduced decor no coins are drawn, so the
 * layer makes the two flight calls itself. The layer also starts the watcher that notices a rising
 * balance, for as long as it is mounted.
 */
import { memo, useEffect, useRef, useState } from 'react';
import { Dimensions, Image, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { stageLightPictures } from '../assets/stage';
import { isScreenFocused, navigationRef } from '../core/navigation';
import { playUiSfx } from '../core/sounds';
import { useAppStore } from '../core/store';
import { buzz } from '../core/store/prefs';
import { AnimatedBalance } from '../ui/AnimatedBalance';
import { animationDelayStyle, bakedAnimation, outCubic, outQuad } from '../ui/bakedAnimation';
import { COIN_IMAGE } from '../ui/Coin';
import {
  animateWinnings,
  type CoinAmountLabelData,
  type CoinFlightData,
  flightArrived,
  flightDone,
  labelDone,
  useCoinFx,
  useDisplayChips,
  watchChipChanges,
} from '../ui/coinFx';
import { clamp01, quad } from '../ui/easing';
import { formatNumber } from '../ui/format';
import { useAppSafeArea } from '../ui/insets';
import { useDecorReduced } from '../ui/reducedMotion';
import { TintedImage } from '../ui/TintedImage';
import { colors } from '../ui/theme';
import { WILL_CHANGE } from '../ui/willChange';
import type { WindowPoint } from '../ui/windowPoint';

/**
 * Sends coins flying when the balance rises. If it rises while the table is on the screen, the coins wait until the
 * player opens a screen other than the table or its lobby.
 */
function followTheBalance() {
  const stopWatching = watchChipChanges(() => isScreenFocused('Game'));
  const stopListening = navigationRef.addListener('state', () => {
    if (!isScreenFocused('Game', 'Lobby')) animateWinnings();
  });
  return () => {
    stopWatching();
    stopListening();
  };
}

/** Draws the coins that fly to the balance, above every screen. */
export function CoinFxLayer() {
  const flights = useCoinFx((state) => state.flights);
  const labels = useCoinFx((state) => state.labels);
  const reduced = useDecorReduced();
  useEffect(followTheBalance, []);
  // Without drawn coins nothing would ever land, and the flights would stay in the store. If decor
  // is reduced in mid-flight, the coins unmount and their cancelled animations report nothing, so
  // this settles those flights too.
  useEffect(() => {
    if (!reduced) return;
    for (const flight of flights) {
      flightArrived(flight, true);
      flightDone(flight.id);
    }
  }, [reduced, flights]);
  return (
    <View style={styles.layer}>
      {reduced ? null : flights.map((flight) => <Flight key={flight.id} flight={flight} />)}
      {labels.map((label) => (
        <FloatingAmount key={label.id} label={label} />
      ))}
    </View>
  );
}

/** Milliseconds for which a flight stays visible after the coin that started last has landed. */
const AFTERGLOW_MS = 700;

/**
 * `memo` keeps a flight from rendering again when another flight or a label joins the store,
 * provided its own `flight` object stays the same.
 */
const Flight = memo(function Flight({ flight }: { flight: CoinFlightData }) {
  const { id, from, coins } = flight;
  const { to, isAway } = useLanding(flight.to);
  // A ref, not state, because the coins keep the `land` function of the first render. That old
  // closure still reads the current count here, whereas a state value in it would stay at 0.
  const landedCoins = useRef(0);
  const [isOver, setOver] = useState(false);
  const [hasArrived, setArrived] = useState(false);
  useEffect(() => playUiSfx('whoosh', { volume: 0.32, vary: true }), []);

  // Runs once for each coin that lands. The first landing sets off the ring, the sparks, the buzz
  // and the sound; later ones only pass `false` to `flightArrived`.
  const land = (index: number) => {
    landedCoins.current += 1;
    const isFirst = landedCoins.current === 1;
    if (isFirst) {
      setArrived(true);
      buzz(18);
      playUiSfx('coins');
    }
    flightArrived(flight, isFirst);
    // Durations differ by up to 260 ms while neighbours start 42 ms apart, so the coin that
    // started last can land before earlier ones. Its landing is enough to end the flight, and the
    // afterglow leaves the stragglers time to come in.
    if (landedCoins.current < coins && index < coins - 1) return;
    setOver(true);
    setTimeout(flightDone, AFTERGLOW_MS, id);
  };
  return (
    <>
      {isAway && to ? <PassingBalance at={to} isLeaving={isOver} /> : null}
      <Animated.View style={[styles.flash, around(from, 120), FLASH]} />
      {Array.from({ length: coins }, (_, index) => (
        <FlyingCoin key={index} index={index} coins={coins} from={from} to={to} onLand={land} />
      ))}
      {hasArrived && to ? (
        <>
          <Animated.View style={[styles.ring, around(to, 68), RING]} />
          {SPARKS.map((spark, index) => (
            <Animated.View key={index} style={[styles.spark, { left: to.x - 2, top: to.y - 6 }, spark]} />
          ))}
        </>
      ) : null}
    </>
  );
});

/**
 * Returns where the coins land. If the balance has been scrolled out of view, `isAway` is true, and they land on a
 * stand-in at the top of the window.
 */
function useLanding(target: WindowPoint | null): { to: WindowPoint | null; isAway: boolean } {
  const { top } = useAppSafeArea();
  // Decided once, when the flight mounts, so scrolling or turning the phone doesn't move the goal
  // of coins that are already in the air. A null target stays null and isn't counted as away; the
  // coins then rise and fade instead of landing.
  const [landing] = useState(() => {
    const { width, height } = Dimensions.get('window');
    const isAway = target !== null && (target.y < top || target.y > height || target.x < 0 || target.x > width);
    const x = Math.min(width - BALANCE_WIDTH, Math.max(BALANCE_WIDTH, target?.x ?? 0));
    return { to: isAway ? { x, y: top + 30 } : target, isAway };
  });
  return landing;
}

/** Stands in for a balance that has been scrolled out of view, to show how it grows. */
function PassingBalance({ at, isLeaving }: { at: WindowPoint; isLeaving: boolean }) {
  const chips = useDisplayChips(useAppStore((state) => state.user.chips));
  const position = { left: at.x - BALANCE_WIDTH / 2, top: at.y - 18, width: BALANCE_WIDTH };
  return (
    <Animated.View style={[styles.label, position, isLeaving ? BALANCE_GOES : BALANCE_COMES]}>
      <Image source={COIN_IMAGE} style={styles.labelCoin} />
      <AnimatedBalance value={chips} style={styles.amount} />
    </Animated.View>
  );
}

const BALANCE_WIDTH = 110;
const BALANCE_COMES = bakedAnimation(240, (t) => ({
  opacity: outCubic(t),
  transform: [{ translateY: -40 * (1 - outCubic(t)) }],
}));
const BALANCE_GOES = {
  ...bakedAnimation(180, (t) => ({ opacity: 1 - t, transform: [{ translateY: -40 * t * t }] })),
  ...animationDelayStyle(AFTERGLOW_MS - 200),
};

const COIN_SIZE = 28;
/**
 * Also the size of the coin's box, in which glow and coin are centred. The flying style subtracts
 * half of it, so that the middle of the coin follows the path, not its corner.
 */
const GLOW_SIZE = 1.7 * COIN_SIZE;
/** Fraction of the flight in which a coin bursts out of its starting point. */
const BURST_FRACTION = 0.3;
const COIN_INTERVAL_MS = 42;

/** Picks random values for the flight of one coin, as no two should fly alike. */
function throwCoin(index: number, coins: number) {
  // Spreads the coins evenly around a circle, with up to 0.6 radians of jitter. With 8 coins the
  // neighbours are about 0.79 apart, so they don't swap places. Below, the circle is flattened to
  // 80% and raised by 18: a reach of 100 goes 98 up but only 62 down.
  const angle = (index / coins) * 2 * Math.PI + Math.random() * 0.6;
  const reach = 46 + Math.random() * 58;
  return {
    bx: Math.cos(angle) * reach,
    by: Math.sin(angle) * reach * 0.8 - 18,
    side: index % 2 === 0 ? -1 : 1,
    bend: 40 + Math.random() * 70,
    spin: (300 + Math.random() * 360) * (Math.random() < 0.5 ? -1 : 1),
    duration: 980 + Math.random() * 260,
  };
}

interface FlyingCoinProps extends Pick<CoinFlightData, 'coins' | 'from' | 'to'> {
  index: number;
  onLand: (index: number) => void;
}

function FlyingCoin({ index, coins, from, to, onLand }: FlyingCoinProps) {
  // The random values are drawn once and kept in state. The parent renders again when the first
  // coin lands, and new values at that point would make the coins in the air jump.
  const [{ bx, by, side, bend, spin, duration }] = useState(() => throwCoin(index, coins));
  const progress = useSharedValue(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a coin flies once
  useEffect(() => {
    // Linear, because the worklet below eases each phase by itself. A cancelled flight has
    // `finished` false and doesn't count as a landing.
    const flight = withTiming(1, { duration, easing: Easing.linear }, (finished) => {
      if (finished) scheduleOnRN(onLand, index);
    });
    progress.value = withDelay(index * COIN_INTERVAL_MS, flight);
    return () => cancelAnimation(progress);
  }, []);

  const flyingStyle = useAnimatedStyle(() => {
    const t = progress.value;
    const burst = { x: from.x + bx, y: from.y + by };
    let { x, y } = burst;
    let scale: number;
    let opacity = clamp01(t / 0.03);
    if (t < BURST_FRACTION) {
      // Fast at first, then slowing: halfway through the burst, at t = 0.15, the coin has already
      // covered 87.5% of the way. At k = 1 it is exactly at `burst` with scale 1.2, which is where
      // both branches below begin, so there is no jump between the phases.
      const k = 1 - (1 - t / BURST_FRACTION) ** 3;
      x = from.x + bx * k;
      y = from.y + by * k;
      scale = 0.25 + 0.95 * k;
    } else {
      const u = (t - BURST_FRACTION) / (1 - BURST_FRACTION);
      if (to) {
        // Starts and ends with zero speed and is 0.5 at u = 0.5, so the coin hangs for a moment
        // after the burst and then settles gently into the balance. It shrinks to 0.58 and fades
        // in the last 6% of the flight.
        const e = u ** 3 * (6 * u * u - 15 * u + 10);
        x = quad(burst.x, (burst.x + to.x) / 2 + side * bend, to.x, e);
        y = quad(burst.y, Math.min(burst.y, to.y) - 60, to.y, e);
        scale = 1.2 - 0.62 * e;
        opacity = clamp01((1 - t) / 0.06);
      } else {
        // No balance to fly to: the coin drifts 90 up and 10 sideways, and fades from t = 0.6 on.
        x = burst.x + side * 10 * u;
        y = burst.y - 90 * u;
        scale = 1.2 - 0.5 * u;
        opacity = clamp01((1 - t) / 0.4);
      }
    }
    return {
      opacity,
      transform: [
        { translateX: x - GLOW_SIZE / 2 },
        { translateY: y - GLOW_SIZE / 2 },
        { scale },
        { rotate: `${spin * t}deg` },
      ],
    };
  });
  return (
    <Animated.View style={[styles.coin, flyingStyle]}>
      <TintedImage source={stageLightPictures.glow} color="#FFC83D" style={styles.glow} />
      <Image source={COIN_IMAGE} style={styles.coinImage} />
    </Animated.View>
  );
}

const LABEL_WIDTH = 140;
const LABEL_MS = 860;
/** A label that is closer to the top than this floats down. If it floated up, it could leave the window. */
const NEAR_TOP = 140;

const floating = (direction: 1 | -1) =>
  bakedAnimation(LABEL_MS, (t) => {
    // Enters during the first 200 ms, rests, and leaves from 560 to 860 ms, after travelling 26 +
    // 22 = 48 in all. The sine is 0 at both ends of the entry, so the label swells in between but
    // settles at scale 1.
    const ms = t * LABEL_MS;
    const entry = outCubic(clamp01(ms / 200));
    const exit = clamp01((ms - 560) / 300) ** 2;
    return {
      opacity: Math.min(1, 2 * entry) * (1 - exit),
      transform: [
        { translateY: direction * (26 * entry + 22 * exit) },
        { scale: 0.6 + 0.4 * entry + 0.14 * Math.sin(Math.PI * entry) - 0.15 * exit },
      ],
    };
  });
const UPWARDS = floating(-1);
const DOWNWARDS = floating(1);

/** Shows how many chips the player has received, at the place where their coins start. */
function FloatingAmount({ label: { id, at, amount } }: { label: CoinAmountLabelData }) {
  const { width } = useWindowDimensions();
  // The timer is as long as the animation, so the label leaves the store just as it has faded out.
  // Both must keep using `LABEL_MS`.
  useEffect(() => {
    const timer = setTimeout(labelDone, LABEL_MS, id);
    return () => clearTimeout(timer);
  }, [id]);
  // Keeps the label at least 12 from the left edge and 10 from the right one. In a window 390
  // wide, coins that start at x = 380 get a label from 240 to 380.
  const position = { left: Math.max(12, Math.min(width - 150, at.x - LABEL_WIDTH / 2)), top: at.y - 18 };
  return (
    <Animated.View style={[styles.label, position, at.y < NEAR_TOP ? DOWNWARDS : UPWARDS]}>
      <Image source={COIN_IMAGE} style={styles.labelCoin} />
      <Text style={styles.amount}>{`+${formatNumber(amount)}`}</Text>
    </Animated.View>
  );
}

/**
 * Centres a square on a point. `size` must match the width and height in the style it is used
 * with: 120 for the flash, 68 for the ring.
 */
const around = ({ x, y }: WindowPoint, size: number) => ({ left: x - size / 2, top: y - size / 2 });

const FLASH = bakedAnimation(520, (t) => ({
  opacity: 0.9 * (1 - outCubic(t)),
  transform: [{ scale: 0.2 + 1.1 * outCubic(t) }],
}));

const RING_MS = 640;
const RING = bakedAnimation(RING_MS, (t) => ({
  opacity: 1 - outQuad(t),
  transform: [{ scale: 0.4 + 1.4 * outQuad(t) }],
}));
/**
 * The rotation comes before the shift, so each spark moves outwards along its own direction, from
 * 14 to 48 away. With the order reversed, all eight would turn on one spot above the balance.
 */
const SPARKS = Array.from({ length: 8 }, (_, index) =>
  bakedAnimation(RING_MS, (t) => ({
    opacity: 1 - outQuad(t),
    transform: [
      { rotate: `${45 * index}deg` },
      { translateY: -14 - 34 * outQuad(t) },
      { scaleY: 1 - 0.6 * outQuad(t) },
    ],
  })),
);

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  coin: {
    ...WILL_CHANGE,
    position: 'absolute',
    left: 0,
    top: 0,
    width: GLOW_SIZE,
    height: GLOW_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
  },
  glow: { position: 'absolute', width: GLOW_SIZE, height: GLOW_SIZE },
  coinImage: { width: COIN_SIZE, height: COIN_SIZE },
  flash: {
    position: 'absolute',
    width: 120,
    height: 120,
    borderRadius: 60,
    borderWidth: 7,
    borderColor: '#FFE9A8',
    backgroundColor: 'rgba(255, 216, 110, 0.18)',
  },
  ring: { position: 'absolute', width: 68, height: 68, borderRadius: 34, borderWidth: 3, borderColor: colors.coinGold },
  spark: { position: 'absolute', width: 4, height: 12, borderRadius: 2, backgroundColor: '#FFE08A' },
  label: {
    position: 'absolute',
    width: LABEL_WIDTH,
    height: 36,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    borderRadius: 18,
    borderWidth: 1.5,
    borderColor: colors.coinGold,
    backgroundColor: '#101C38',
    boxShadow: '0 0 14px rgba(245, 197, 66, 0.55)',
  },
  labelCoin: { width: 18, height: 18 },
  amount: { color: '#FFE08A', fontSize: 17, fontWeight: '900', fontVariant: ['tabular-nums'] },
});
