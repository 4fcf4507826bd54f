/*
 * Shows a won prize in a modal: the chest drops in, a sound and confetti follow, and coins fly
 * from the chest to the balance in the corner. A shared hold on `coinFx` begins on mount and must
 * be released exactly once, by dismissal or by unmounting. Dismissal has a fixed order: measure
 * the chest, release the hold with that point, fade out, then call `onClose`. The decorations run
 * beside this on their own timers and depend on the motion settings.
 */
import { type RefObject, useCallback, useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withDelay } from 'react-native-reanimated';
import { stageLightPictures } from '../assets/stage';
import { playUiSfx } from '../core/sounds';
import { AnimatedBalance } from '../ui/AnimatedBalance';
import { AppModal } from '../ui/AppModal';
import { backAndForthAnimation, bakedAnimation, endlessSpinStyle, FILL_BACKWARDS_STYLE } from '../ui/bakedAnimation';
import { AnimatedCoin, ShopArt } from '../ui/Coin';
import { ConfettiBurst } from '../ui/ConfettiBurst';
import { coinFx } from '../ui/coinFx';
import { formatNumber } from '../ui/format';
import { useAppSafeArea } from '../ui/insets';
import { MotionPressable } from '../ui/motion';
import { useAmbientMotion, useDecorReduced } from '../ui/reducedMotion';
import { withSpring } from '../ui/spring';
import { TintedImage } from '../ui/TintedImage';
import { useLatest } from '../ui/useLatest';
import { useReadOut } from '../ui/useReadOut';
import { measureFrameOf, measureMiddleOf, type WindowPoint } from '../ui/windowPoint';
import { CoinBurst } from './CoinBurst';
import { RaysSvg } from './RaysSvg';

export interface Reward {
  title: string;
  amount: number;
  subtitle?: string;
}

interface RewardCelebrationProps {
  reward: Reward;
  balance: number;
  onClose: () => void;
}

const BALANCE_HEIGHT = 44;
/**
 * Counted from mount, whereas `BURST_DELAY_MS` counts from the moment the modal reports that it is
 * shown.
 */
const FANFARE_DELAY_MS = 260;
const BURST_DELAY_MS = 650;
/** Maximum milliseconds to wait for a position, which the phone may never report. */
const MEASURE_TIMEOUT_MS = 140;

/**
 * Shows a prize above all screens. While it is open, but for at most 15 seconds, the balance on the screen below stays
 * the same. Then the coins fly to that balance.
 */
export function RewardCelebration({ reward, balance, onClose }: RewardCelebrationProps) {
  useReadOut(`${reward.title} ${reward.amount} çip kazandın`);
  const { top, bottom } = useAppSafeArea();
  const reduced = useDecorReduced();
  const ambient = useAmbientMotion();
  // These three refs serve only for measuring. Their views set `collapsable={false}`, because
  // Android may otherwise leave out a view that does nothing but layout, and there would be
  // nothing to measure.
  const layer = useRef<View>(null);
  const chest = useRef<View>(null);
  const box = useRef<View>(null);
  const celebrates = useFanfare();
  const { burst, onShow, onLanded } = useCoinsToBalance(ambient, { layer, chest, box });
  const { isLeaving, dismiss } = useHeldBalance(chest, onClose);
  const [amount, setAmount] = useState(0);
  // The amount starts at 0 and changes after the first render, so that `AnimatedBalance` receives
  // a change from 0 to the prize.
  useEffect(() => setAmount(reward.amount), [reward.amount]);

  // With reduced decoration the layer turns invisible at once instead of fading, but stays mounted
  // for the same `LEAVE_MS`. The balance box lies over the scroll view, so the top padding
  // includes its height: with a safe area of 24 the box spans 40 to 84, and the content starts at
  // 84.
  return (
    <AppModal onShow={onShow} onBack={dismiss}>
      <Animated.View
        ref={layer}
        collapsable={false}
        accessibilityViewIsModal
        aria-modal
        style={[styles.layer, isLeaving && (reduced ? styles.gone : LEAVING)]}
      >
        <ScrollView
          contentContainerStyle={[styles.middle, { paddingTop: top + 16 + BALANCE_HEIGHT, paddingBottom: bottom + 16 }]}
          showsVerticalScrollIndicator={false}
        >
          <Animated.View style={[styles.card, !reduced && [ENTERING, FILL_BACKWARDS_STYLE]]}>
            <View ref={chest} collapsable={false} style={styles.chest}>
              <Chest reduced={reduced} ambient={ambient} />
            </View>
            <Text accessibilityRole="header" style={styles.yours}>
              ÖDÜL SENİN!
            </Text>
            <Text style={styles.title}>{reward.title}</Text>
            <AnimatedBalance value={amount} format={withPlus} style={styles.amount} />
            <Text style={styles.won}>ÇİP KAZANDIN</Text>
            <Text style={styles.subtitle}>
              {reward.subtitle ?? 'Ödülün bakiyene eklendi. Şansın masada da devam etsin!'}
            </Text>
            <MotionPressable
              accessibilityLabel="Ödül sonucunu kapat"
              activeOpacity={0.85}
              onPress={dismiss}
              style={styles.button}
            >
              <Text style={styles.buttonText}>Harika, devam et!</Text>
            </MotionPressable>
          </Animated.View>
        </ScrollView>
        <View ref={box} collapsable={false} style={[styles.balance, { top: top + 16 }]}>
          <AnimatedCoin size={24} />
          <View>
            <Text style={styles.balanceLabel}>TOPLAM BAKİYEN</Text>
            <AnimatedBalance value={balance} style={styles.balanceText} />
          </View>
        </View>
        {celebrates ? <ConfettiBurst count={60} spread={1.1} /> : null}
        {burst ? <CoinBurst {...burst} onComplete={onLanded} /> : null}
      </Animated.View>
    </AppModal>
  );
}

const withPlus = (chips: number) => `+${formatNumber(chips)}`;

/**
 * Turns true once, together with the sound. Unmounting before the delay is over clears the timer,
 * so neither happens.
 */
function useFanfare(): boolean {
  const [celebrates, setCelebrates] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => {
      playUiSfx('reward');
      setCelebrates(true);
    }, FANFARE_DELAY_MS);
    return () => clearTimeout(timer);
  }, []);
  return celebrates;
}

/**
 * Holds the shown balance and releases it when the celebration closes, at the latest. `dismiss` closes the celebration,
 * which still catches touches while it fades out. Otherwise a double tap could press something under the button.
 */
function useHeldBalance(chest: RefObject<View | null>, onClose: () => void) {
  // These two flags are refs because a tap and a back press may arrive before the next render.
  // Both calls must see a change at once, which state wouldn't give them.
  const isHeld = useRef(false);
  const isDismissed = useRef(false);
  const [isLeaving, setLeaving] = useState(false);
  const latestOnClose = useLatest(onClose);
  // Ends the hold at most once and tells whether this call was the one that did it. The point is
  // where the chest was measured; it is left out if that failed or if the celebration is
  // unmounted.
  const release = useCallback((from?: WindowPoint) => {
    if (!isHeld.current) return false;
    isHeld.current = false;
    coinFx.release(from);
    return true;
  }, []);
  // The cleanup covers a removal by another screen, after which nothing else here would end the
  // hold. After a normal dismissal it finds `isHeld` already false and does nothing.
  useEffect(() => {
    isHeld.current = true;
    coinFx.hold();
    return () => void release();
  }, [release]);
  // Does nothing until `isLeaving` is set, so a removal before dismissal doesn't call `onClose`.
  // Normally the timer calls it; `isOpen` then stops the cleanup from calling it again when the
  // parent removes the celebration.
  useEffect(() => {
    if (!isLeaving) return;
    let isOpen = true;
    const end = () => {
      // Read through the ref because `onClose` as a dependency would rerun the effect whenever the
      // parent passes a new function, and the cleanup would then close too early.
      if (isOpen) latestOnClose.current();
      isOpen = false;
    };
    const timer = setTimeout(end, LEAVE_MS);
    return () => {
      clearTimeout(timer);
      // If the celebration is unmounted while it fades out, call `onClose` now: the player has seen the prize.
      end();
    };
  }, [isLeaving, latestOnClose]);
  // The flag is set before the `await`, so a second press returns at once. A position that doesn't
  // arrive delays closing by 140 ms but doesn't prevent it. If the celebration is unmounted during
  // the wait, the cleanup has already released the hold, so `release` returns false and the
  // fade-out isn't started.
  const dismiss = async () => {
    if (isDismissed.current) return;
    isDismissed.current = true;
    const from = await measureMiddleOf(chest.current, MEASURE_TIMEOUT_MS);
    if (release(from ?? undefined)) setLeaving(true);
  };
  return { isLeaving, dismiss };
}

interface MeasuredViews {
  layer: RefObject<View | null>;
  chest: RefObject<View | null>;
  box: RefObject<View | null>;
}

/** Lets some coins fly from the chest to the balance in the corner, once, shortly after the window has appeared. */
function useCoinsToBalance(ambient: boolean, { layer, chest, box }: MeasuredViews) {
  const [isShown, setShown] = useState(false);
  const [burst, setBurst] = useState<{ from: WindowPoint; to: WindowPoint } | null>(null);
  // Set only after a successful measurement. A failed attempt can therefore be repeated when the
  // effect runs again, but switching ambient motion off and on doesn't repeat a flight.
  const hasRun = useRef(false);
  useEffect(() => {
    if (!isShown || !ambient || hasRun.current) return;
    // Clearing the timer can't stop a measurement that is already under way, so this flag discards
    // its result.
    let isWanted = true;
    const timer = setTimeout(async () => {
      const [layerFrame, from, to] = await Promise.all([
        measureFrameOf(layer.current, MEASURE_TIMEOUT_MS),
        measureMiddleOf(chest.current, MEASURE_TIMEOUT_MS),
        measureMiddleOf(box.current, MEASURE_TIMEOUT_MS),
      ]);
      if (!isWanted || !layerFrame || !from || !to) return;
      hasRun.current = true;
      // Positions are measured in the window, but the coins are drawn inside `layer`. With the
      // layer at y = 24 and the chest's middle at y = 300, they start at y = 276.
      const inLayer = ({ x, y }: WindowPoint) => ({ x: x - layerFrame.x, y: y - layerFrame.y });
      setBurst({ from: inLayer(from), to: inLayer(to) });
    }, BURST_DELAY_MS);
    return () => {
      isWanted = false;
      clearTimeout(timer);
    };
  }, [isShown, ambient, layer, chest, box]);
  return { burst, onShow: useCallback(() => setShown(true), []), onLanded: useCallback(() => setBurst(null), []) };
}

/**
 * In the usual spring equation the damping ratio is 9 / (2 · √(120 · 0.9)) ≈ 0.43. Below 1 a
 * spring swings past its target before it settles.
 */
const DROP = { damping: 9, stiffness: 120, mass: 0.9 };

/** The chest, which drops into the middle of its rays. */
function Chest({ reduced, ambient }: { reduced: boolean; ambient: boolean }) {
  // One value drives both the chest and the rays: 0 is before the drop and 1 is at rest. Reduced
  // decoration starts at 1, so nothing moves.
  const drop = useSharedValue(reduced ? 1 : 0);
  useEffect(() => {
    drop.value = reduced ? 1 : withDelay(120, withSpring(1, DROP));
  }, [reduced, drop]);
  // At p = 0.5 the chest is fully opaque, 60 points above its place, at 0.7 of its size and turned
  // by -9°. The spring can push p above 1, so the opacity is capped while the movement may
  // overshoot.
  const chestStyle = useAnimatedStyle(() => {
    const p = drop.value;
    return {
      opacity: Math.min(1, 2 * p),
      transform: [{ translateY: -120 * (1 - p) }, { scale: 0.4 + 0.6 * p }, { rotate: `${-18 * (1 - p)}deg` }],
    };
  });
  const raysStyle = useAnimatedStyle(() => ({
    opacity: 0.25 + 0.55 * drop.value,
    transform: [{ scale: 0.6 + 0.5 * drop.value }],
  }));
  // The rays use two nested views, one scaled by the drop and one for the spin, so that the two
  // animations don't compete for one `transform`. The chest comes last to be drawn above the light
  // and the stars.
  return (
    <>
      <Animated.View style={[styles.halo, ambient && HALO]}>
        <TintedImage source={stageLightPictures.glow} color="#FFD978" style={styles.glow} />
      </Animated.View>
      <Animated.View style={[styles.rays, raysStyle]}>
        <Animated.View style={ambient && TURNING}>
          <RaysSvg id="reward-rays" size={300} rays={12} color="#FFD978" />
        </Animated.View>
      </Animated.View>
      {STARS.map((position, index) => (
        <Animated.Text
          key={index}
          aria-hidden
          style={[styles.star, position, ambient && (index % 2 ? TWINKLE : TWINKLE_BACK)]}
        >
          ✦
        </Animated.Text>
      ))}
      <Animated.View style={chestStyle}>
        <ShopArt kind="chest" size={174} />
      </Animated.View>
    </>
  );
}

const overshoot = Easing.back(1.2);
/**
 * `Easing.back` dips below 0 near its start. Played backwards, this lifts p above 1 shortly before
 * the end, so the card rises slightly too far and then settles.
 */
const ENTERING = bakedAnimation(280, (t) => {
  const p = 1 - overshoot(1 - t);
  return { opacity: Math.min(1, p), transform: [{ translateY: 26 * (1 - p) }, { scale: 0.94 + 0.06 * p }] };
});

/**
 * Used by both the fade-out and the timer in `useHeldBalance`, so `onClose` isn't called before
 * the fade has had its time.
 */
const LEAVE_MS = 200;
const LEAVING = bakedAnimation(LEAVE_MS, (t) => ({ opacity: 1 - t }));

const BREATH_MS = 2100;
const HALO = backAndForthAnimation(
  { opacity: 0.2, transform: [{ scale: 0.9 }] },
  { opacity: 0.55, transform: [{ scale: 1.08 }] },
  BREATH_MS,
);
const LOW = { opacity: 0.3, transform: [{ translateY: 0 }] };
const HIGH = { opacity: 0.8, transform: [{ translateY: -6 }] };
const TWINKLE = backAndForthAnimation(LOW, HIGH, BREATH_MS);
/**
 * The same movement in the opposite phase. Stars with an even index use it, so neighbours in a row
 * rise and sink in turn.
 */
const TWINKLE_BACK = backAndForthAnimation(HIGH, LOW, BREATH_MS);
/**
 * Two rows of three stars, with the middle one 24 points higher: the tops are 16, -8, 16 and 128,
 * 104, 128.
 */
const STARS = [16, 128].flatMap((top) => [-14, 103, 220].map((left) => ({ left, top: left === 103 ? top - 24 : top })));

const TURNING = endlessSpinStyle(9000);

/**
 * The offsets in `rays` centre the 300-point rays on the 220 by 175 chest box: (220 - 300) / 2 =
 * -40 and (175 - 300) / 2 ≈ -62. The fixed opacities of `halo` and `star` apply when ambient
 * motion is off.
 */
const styles = StyleSheet.create({
  gone: { opacity: 0 },
  layer: { flex: 1, backgroundColor: 'rgba(7, 16, 36, 0.985)' },
  balance: {
    position: 'absolute',
    right: 16,
    height: BALANCE_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 12,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: 'rgba(251, 230, 176, 0.35)',
    backgroundColor: 'rgba(255, 255, 255, 0.08)',
  },
  balanceLabel: { color: '#B8C4DC', fontSize: 9, fontWeight: '700', letterSpacing: 0.6 },
  balanceText: { minWidth: 60, color: '#FFFFFF', fontSize: 16, fontWeight: '800', fontVariant: ['tabular-nums'] },
  middle: { flexGrow: 1, paddingHorizontal: 16, alignItems: 'center', justifyContent: 'center' },
  card: { width: '100%', maxWidth: 420, alignItems: 'center' },
  chest: { width: 220, height: 175, alignItems: 'center', justifyContent: 'center' },
  halo: { position: 'absolute', opacity: 0.4 },
  glow: { width: 300, height: 300 },
  star: { position: 'absolute', color: '#FFE9A8', fontSize: 14, opacity: 0.55 },
  rays: { position: 'absolute', left: -40, top: -62 },
  yours: { marginTop: 12, color: '#FFD978', fontSize: 28, fontWeight: '900', letterSpacing: 0.5 },
  title: { marginTop: 4, color: '#FFFFFF', fontSize: 16, fontWeight: '700', textAlign: 'center' },
  amount: { marginTop: 10, color: '#FFFFFF', fontSize: 48, fontWeight: '900', fontVariant: ['tabular-nums'] },
  won: { color: '#FFD978', fontSize: 12, fontWeight: '800', letterSpacing: 2 },
  subtitle: { maxWidth: 300, marginTop: 12, color: '#C9D3E6', fontSize: 14, lineHeight: 20, textAlign: 'center' },
  button: {
    minWidth: 240,
    alignItems: 'center',
    marginTop: 20,
    paddingVertical: 15,
    paddingHorizontal: 24,
    borderRadius: 16,
    backgroundColor: '#E0483A',
  },
  buttonText: { color: '#FFFFFF', fontSize: 16, fontWeight: '800' },
});
