/*
 * Draws the daily prize screen: a chest to open, a ladder of day tiles, a streak bar and a button
 * at the foot. The status and a single claim object are read once at the top and passed down, so
 * the chest and the foot button act on the same claim. Its phase steers the parts: 'idle' offers
 * the prize unless today's is already claimed, 'opening' shakes the chest and disables the
 * buttons, and 'won' brings the sounds, confetti and counter and turns a tap on either control
 * into collecting. Baked animations play as style objects, while values that follow state run
 * through Reanimated shared values.
 */
import { useEffect, useState } from 'react';
import { Image, ScrollView, StatusBar, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { type DailyRewardDay, type DailyStreakStatus, dailyRewards, nextDailyReward } from '../core/dailyStreak';
import { playUiSfx } from '../core/sounds';
import { buzz } from '../core/store/prefs';
import { groupDigits } from '../core/turkish';
import { AnimatedBalance } from '../ui/AnimatedBalance';
import { AppGradient } from '../ui/AppGradient';
import { ScalePress } from '../ui/Buttons';
import {
  animationDelayStyle,
  bakedAnimation,
  endlessSpinStyle,
  FILL_BACKWARDS_STYLE,
  outCubic,
} from '../ui/bakedAnimation';
import { COIN_IMAGE, ShopArt } from '../ui/Coin';
import { ConfettiBurst } from '../ui/ConfettiBurst';
import { column, useColumnWidth } from '../ui/column';
import { formatChips } from '../ui/format';
import { useAppSafeArea } from '../ui/insets';
import { Pressable } from '../ui/Pressable';
import { useAmbientMotion, useDecorReduced } from '../ui/reducedMotion';
import { Sheen, sheenAnimation } from '../ui/Sheen';
import { withSpring } from '../ui/spring';
import { TapShield } from '../ui/TapShield';
import { useReadOut } from '../ui/useReadOut';
import { DayTile } from './DayTile';
import { type DailyRewardNavigation, useDailyClaim } from './dailyClaim';
import { formatClock, useMidnightCountdown } from './midnight';
import { RaysSvg } from './RaysSvg';
import { useDailyStatus } from './useDailyStatus';

/**
 * Derived from the hook, so a field or phase added there reaches the props of the parts below
 * without a second declaration to keep in step.
 */
type Claim = ReturnType<typeof useDailyClaim>;

/** Today's chest, and the player's streak. */
export function DailyRewardScreen({ navigation }: { navigation: DailyRewardNavigation }) {
  const { top, bottom } = useAppSafeArea();
  const reduced = useDecorReduced();
  const ambient = useAmbientMotion();
  const status = useDailyStatus();
  // Call this once only and hand the result down. A claim started at the foot button shakes the
  // chest because both read this object.
  const claim = useDailyClaim(navigation);
  const { phase, won, leaving } = claim;
  const rewards = dailyRewards();
  // `won.day` counts from 1 and the array from 0, so a win on day 3 reads `rewards[2]`. With
  // nothing won, the left side is nullish and the status supplies the prize. Preferring `won`
  // keeps the opened prize on display even if the status has moved on.
  const shown = (won && rewards[won.day - 1]) ?? status.reward;
  const chestSize = useChestSize();
  // With reduced motion this is `false`, which React Native ignores in a style array, so the
  // screen appears and goes without sliding.
  const animation = !reduced && (leaving ? LEAVING : [ENTERING, FILL_BACKWARDS_STYLE]);
  return (
    <Animated.View accessibilityViewIsModal style={[styles.screen, { paddingBottom: bottom + 12 }, animation]}>
      <StatusBar barStyle="light-content" />
      <ScrollView
        contentContainerStyle={[styles.content, { paddingTop: top + 8 }]}
        showsVerticalScrollIndicator={false}
      >
        <Head days={rewards.length} busy={phase === 'opening'} onClose={claim.close} />
        <Hero claim={claim} status={status} shown={shown} size={chestSize} ambient={ambient} />
        <Ladder claim={claim} status={status} rewards={rewards} ambient={ambient} />
        <Streak status={status} rewards={rewards} />
      </ScrollView>
      <View style={styles.foot}>
        <Foot claim={claim} status={status} />
      </View>
      {phase === 'won' ? (
        <>
          <Confetti mega={shown.mega} chestSize={chestSize} />
          {/* The button that collects the prize appears where the player has just tapped to claim it. The shield
              catches a second tap. */}
          <TapShield />
        </>
      ) : null}
    </Animated.View>
  );
}

/**
 * `busy` covers the time while the chest opens. The close button is then disabled as well as
 * faded, so it can't be used in the middle of a claim.
 */
const Head = ({ days, busy, onClose }: { days: number; busy: boolean; onClose: () => void }) => (
  <View style={styles.head}>
    <View>
      <Text style={styles.eyebrow}>{`${days} GÜNLÜK SERİ`}</Text>
      <Text accessibilityRole="header" style={styles.title}>
        Günlük Ödül
      </Text>
    </View>
    <ScalePress
      accessibilityLabel="Günlük ödül ekranını kapat"
      hitSlop={8}
      disabled={busy}
      onPress={onClose}
      style={[styles.close, busy && styles.closeOff]}
    >
      <Text style={styles.closeText}>✕</Text>
    </ScalePress>
  </View>
);

function useChestSize(): number {
  const { height } = useWindowDimensions();
  // A fifth of the window height, held between 96 and 176: a height of 800 gives 160, 400 gives 96
  // instead of 80, and 1000 gives 176 instead of 200. Short landscape windows thus keep a chest
  // large enough to tap.
  return Math.round(Math.min(176, Math.max(96, 0.2 * height)));
}

/**
 * What the parts share. Foot omits `ambient`, since nothing it draws depends on it.
 */
interface PartProps {
  claim: Claim;
  status: DailyStreakStatus;
  /**
   * Whether idle motion may run: the bobbing chest, the turning rays and the pulse of the tiles.
   */
  ambient: boolean;
}

interface HeroProps extends PartProps {
  /** The day whose prize is on offer or was won last. */
  shown: DailyRewardDay;
  /**
   * Side of the chest, from which the surroundings are scaled. At 160 the tappable stage is 304 by
   * 200, the rays are 368 across and the flash ring 208.
   */
  size: number;
}

/**
 * Draws the chest, the label of the day, the amount and one line of text. The chest is a button
 * too: it claims while ready, collects once won, and is disabled in between and after today's
 * claim.
 */
function Hero({ claim: { chest, phase, won, failed, claim, collect }, status, shown, size, ambient }: HeroProps) {
  // This flag and the next both require 'idle'. While the chest opens or shows its prize, neither
  // holds, even if the status already counts today as claimed.
  const isClaimed = status.claimedToday && phase === 'idle';
  const isReady = !status.claimedToday && phase === 'idle';
  const isWon = phase === 'won';
  const amount = useCountedAmount(isWon, won?.amount ?? 0);
  // The order matters, as the first match wins. A win hides all other messages, and a failed
  // attempt shows only while the player can retry, ahead of the note about a broken streak. During
  // 'opening' the text falls through to the last two cases.
  const line = isWon
    ? 'çip bakiyene eklendi!'
    : isClaimed
      ? 'Bugünkü ödülünü aldın, serin sürüyor'
      : failed && isReady
        ? 'Bağlantı kurulamadı. Tekrar dene.'
        : status.streakBroken
          ? 'Bir gün kaçtı, seri 1. günden yeniden başladı'
          : 'Bugünkü ödülün hazır!';
  // The amount is added for the spoken text only, because on screen it stands in a separate
  // element above the line.
  useReadOut(isWon ? `${won?.amount} ${line}` : line);
  return (
    <View style={styles.hero}>
      <Pressable
        ref={chest}
        collapsable={false}
        accessibilityRole="button"
        accessibilityLabel={isWon ? 'Ödülü topla' : 'Sandığı aç'}
        disabled={!isReady && !isWon}
        onPress={isWon ? collect : claim}
        style={[styles.stage, { width: 1.9 * size, height: 1.25 * size }]}
      >
        <Chest phase={phase} size={size} bobs={ambient && isReady} ambient={ambient} dimmed={isClaimed} />
      </Pressable>
      <View style={[styles.pill, shown.mega && styles.megaPill]}>
        <Text style={[styles.pillText, shown.mega && styles.megaPillText]}>
          {shown.mega ? `BÜYÜK ÖDÜL · ${shown.day}. GÜN` : `${shown.day}. GÜN`}
        </Text>
      </View>
      <View style={styles.amountRow}>
        <Image source={COIN_IMAGE} style={styles.coin} />
        {isWon ? (
          <AnimatedBalance value={amount} format={withPlus} style={styles.amount} />
        ) : (
          <Text style={styles.amount}>{`+${formatChips(shown.chips)}`}</Text>
        )}
      </View>
      <Text style={[styles.line, failed && isReady && styles.failed]}>{line}</Text>
    </View>
  );
}

/**
 * Kept outside the component so that AnimatedBalance gets the same function on each render.
 */
const withPlus = (chips: number) => `+${groupDigits(chips)}`;

/** Plays the sounds of an opened chest. Returns the amount that the counter runs up to: 0 at first, then the prize. */
function useCountedAmount(isWon: boolean, amount: number): number {
  // Starting at 0 gives the counter something to climb from. For a prize of 5000 it shows +0 at
  // first and gets 5000 as its target 240 ms after the win.
  const [counted, setCounted] = useState(0);
  useEffect(() => {
    if (!isWon) {
      // Back to 0, so that another win on the same mounted screen counts up from the start again.
      setCounted(0);
      return;
    }
    playUiSfx('reward');
    buzz(60);
    // The extra arguments of `setTimeout` go to the callback: the counter starts after 240 ms, and
    // the coin sound follows at 380 ms.
    const timers = [setTimeout(setCounted, 240, amount), setTimeout(playUiSfx, 380, 'coins')];
    // Closing the screen, or leaving 'won', within those 380 ms cancels what is still pending, so
    // no coins sound after the chest is gone.
    return () => timers.forEach(clearTimeout);
  }, [isWon, amount]);
  return counted;
}

interface ChestProps {
  phase: Claim['phase'];
  size: number;
  bobs: boolean;
  ambient: boolean;
  dimmed: boolean;
}

/**
 * Stacks rays, flash ring and chest. Three shared values move them: `bob` for idle floating, `pop`
 * for the jump on a win and `glow` for the brightness of the rays.
 */
function Chest({ phase, size, bobs, ambient, dimmed }: ChestProps) {
  const reduced = useDecorReduced();
  const bob = useSharedValue(0);
  const pop = useSharedValue(1);
  const glow = useSharedValue(0);
  const isWon = phase === 'won';
  useEffect(() => {
    const swing = withTiming(1, { duration: 1100, easing: Easing.inOut(Easing.sin) });
    // The -1 repeats forever and `true` plays every second run backwards, so the chest takes 1.1 s
    // up and 1.1 s down. Once it may no longer bob, it settles to 0 in 200 ms instead of jumping.
    bob.value = bobs ? withRepeat(swing, -1, true) : withTiming(0, { duration: 200 });
    // An endless repeat doesn't stop by itself. It must be cancelled on unmount and before the
    // next run of this effect.
    return () => cancelAnimation(bob);
  }, [bobs, bob]);
  useEffect(() => {
    glow.value = withTiming(isWon ? 1 : 0, { duration: 300 });
    // Leaving 'won' only needs the glow to fade. `pop` needs no reset, because its sequence ends
    // at 1.
    if (!isWon) return;
    const grow = withTiming(1.22, { duration: 150, easing: Easing.out(Easing.quad) });
    // Swells to 1.22 in 150 ms, then springs back to normal size. The low damping lets it wobble
    // before it rests.
    pop.value = withSequence(grow, withSpring(1, { damping: 7, stiffness: 180 }));
  }, [isWon, glow, pop]);

  // `bob` at 1 lifts the chest by 7. The shake sits on a separate inner view, because it sets
  // `transform` too, and on one view one of the two would replace the other.
  const chestStyle = useAnimatedStyle(() => ({ transform: [{ translateY: -7 * bob.value }, { scale: pop.value }] }));
  // From rest to full glow, the opacity goes from 0.3 to 0.8 and the scale from 0.85 to 1.1. The
  // rays therefore stay faintly visible before a win.
  const raysStyle = useAnimatedStyle(() => ({
    opacity: 0.3 + 0.5 * glow.value,
    transform: [{ scale: 0.85 + 0.25 * glow.value }],
  }));
  const ringSize = 1.3 * size;
  return (
    <>
      <Animated.View style={[styles.rays, raysStyle]}>
        <Animated.View style={ambient && TURNING}>
          <RaysSvg id="dailyRay" size={2.3 * size} />
        </Animated.View>
      </Animated.View>
      {isWon && !reduced ? (
        <Animated.View
          style={[styles.flash, { width: ringSize, height: ringSize, borderRadius: ringSize / 2 }, FLASH]}
        />
      ) : null}
      <Animated.View style={[chestStyle, dimmed && styles.dimmed]}>
        <Animated.View style={phase === 'opening' && !reduced && SHAKING}>
          <ShopArt kind="chest" size={size} />
        </Animated.View>
      </Animated.View>
    </>
  );
}

/**
 * Also the `gap` of the ladder style. The tile width below is computed from it, so both must use
 * this constant.
 */
const TILE_GAP = 6;
/**
 * The padding on each side of the content, taken off twice when the ladder works out its tiles.
 */
const SIDE_PADDING = 18;

interface LadderProps extends PartProps {
  rewards: DailyRewardDay[];
}

/**
 * Lays out the tiles five to a row. A column width of 393 leaves 393 - 36 - 24 = 333 for them, so
 * each gets 66 after rounding down. Rounding up to 67 would need 335 and push the fifth tile onto
 * the next row.
 */
function Ladder({ claim: { phase, won }, status, rewards, ambient }: LadderProps) {
  const width = useColumnWidth();
  const stateOf = (day: number) => {
    // Must come before the test of `completed`. If the status already counts day 4 while the chest
    // is still opening, the tile of day 4 stays 'today' and turns to 'done' only when the prize is
    // shown.
    if (day === won?.day) return phase === 'won' ? 'done' : 'today';
    if (day <= status.completed) return 'done';
    // Once today's prize is claimed no further day is marked as today, so the days after
    // `completed` are 'future' until the status changes.
    return day === status.activeDay && !status.claimedToday ? 'today' : 'future';
  };
  return (
    <View style={styles.ladder}>
      {rewards.map((reward) => (
        <DayTile
          key={reward.day}
          {...reward}
          state={stateOf(reward.day)}
          width={Math.floor((width - 2 * SIDE_PADDING - 4 * TILE_GAP) / 5)}
          pulse={ambient}
          fresh={reward.day === won?.day}
        />
      ))}
    </View>
  );
}

function Streak({ status: { completed }, rewards }: { status: DailyStreakStatus; rewards: DailyRewardDay[] }) {
  // `rewards` must not be empty: the last day is read without a check, and the fraction below
  // divides by the length.
  const lastDay = rewards[rewards.length - 1];
  const fraction = completed / rewards.length;
  // Starts at the current fraction, so the bar is already filled when the screen opens. Only a
  // later change, such as today's claim, makes it slide for 700 ms.
  const bar = useSharedValue(fraction);
  useEffect(() => {
    bar.value = withTiming(fraction, { duration: 700, easing: Easing.out(Easing.cubic) });
  }, [fraction, bar]);
  // At least 4% wide, so a streak of 0 still shows a small gold stub. A fraction of 0.3 gives 30%.
  const fillStyle = useAnimatedStyle(() => ({ width: `${Math.max(4, 100 * bar.value)}%` }));
  return (
    <View style={styles.streak}>
      <View style={styles.streakRow}>
        <Text style={styles.streakText}>{`Seri ${completed}/${rewards.length}`}</Text>
        <Text style={styles.streakText}>
          {`${lastDay.day}. gün `}
          <Text style={styles.gold}>{formatChips(lastDay.chips)}</Text>
        </Text>
      </View>
      <View style={styles.track}>
        <Animated.View style={[styles.fill, fillStyle]} />
      </View>
    </View>
  );
}

/** Lets the player claim or collect the prize, or says when the next one is available. */
function Foot({ claim: { phase, claim, collect }, status }: Omit<PartProps, 'ambient'>) {
  const isClaimed = status.claimedToday && phase === 'idle';
  // Hooks must run on each render, so this stands before the early returns. The flag tells it
  // whether the countdown is on display.
  const seconds = useMidnightCountdown(isClaimed);
  if (isClaimed) {
    return (
      <View style={styles.tomorrow}>
        <Text style={styles.tomorrowText}>
          Yarın <Text style={styles.gold}>{`+${formatChips(nextDailyReward(status).chips)}`}</Text> seni bekliyor
        </Text>
        <Text style={styles.clock}>{`Yeni ödül ${formatClock(seconds)} sonra`}</Text>
      </View>
    );
  }
  if (phase === 'won') {
    return (
      <ScalePress sound="coin" accessibilityLabel="Ödülü topla" onPress={collect}>
        <AppGradient colors={GOLD} style={styles.button}>
          <Sheen pace={COLLECT_LIGHT} style={styles.light} />
          <Text style={styles.collect}>TOPLA</Text>
        </AppGradient>
      </ScalePress>
    );
  }
  // The claimed and won cases have returned by now, so anything but 'idle' means the chest is
  // opening. The button then keeps its place, dulled and disabled.
  const isReady = phase === 'idle';
  return (
    <ScalePress sound={false} accessibilityLabel="Günlük ödülü al" disabled={!isReady} onPress={claim}>
      <AppGradient colors={isReady ? GOLD : DULL} style={styles.button}>
        {isReady ? <Sheen pace={CLAIM_LIGHT} style={styles.light} /> : null}
        <Text style={[styles.claim, !isReady && styles.dullText]}>{isReady ? 'ÖDÜLÜ AL' : 'AÇILIYOR…'}</Text>
        <Text
          style={[styles.claimAmount, !isReady && styles.dullText]}
        >{`+${formatChips(status.reward.chips)} çip`}</Text>
      </AppGradient>
    </ScalePress>
  );
}

function Confetti({ mega, chestSize }: { mega?: true; chestSize: number }) {
  const { width } = useWindowDimensions();
  const { top } = useAppSafeArea();
  // Kept in state so that the burst stays where it began, even if the window is resized meanwhile.
  // With a top inset of 47 and a chest of 160, y is 47 + 80 + 96 = 223.
  const [origin] = useState({ x: width / 2, y: top + 80 + 0.6 * chestSize });
  return <ConfettiBurst origin={origin} count={mega ? 110 : 70} spread={mega ? 1.25 : 1.05} />;
}

const GOLD = ['#FFE08A', '#F5B92E', '#DF9417'];
const DULL = ['#5C4A2A', '#4A3B21'];
/**
 * Built once here, like the animations below, rather than on each render. The delay is spread
 * last, so it wins over a delay in the first object.
 */
const CLAIM_LIGHT = { ...sheenAnimation(850, 1800), ...animationDelayStyle(400) };
const COLLECT_LIGHT = { ...sheenAnimation(850, 1600), ...animationDelayStyle(400) };

/**
 * `t` runs from 0 to 1. The screen starts 40 lower and transparent, and ends in place and opaque.
 */
const ENTERING = bakedAnimation(320, (t) => ({
  opacity: outCubic(t),
  transform: [{ translateY: 40 * (1 - outCubic(t)) }],
}));
/**
 * Linear, unlike the entrance: halfway through, the screen is half transparent and has sunk by 20.
 */
const LEAVING = bakedAnimation(200, (t) => ({ opacity: 1 - t, transform: [{ translateY: 40 * t }] }));
/**
 * The ring grows from 0.4 to 1.8 times its size while it fades out, so it has vanished by the time
 * it is largest.
 */
const FLASH = bakedAnimation(650, (t) => ({
  opacity: 1 - outCubic(t),
  transform: [{ scale: 0.4 + 1.4 * outCubic(t) }],
}));

/** Rotations of the shaking chest, in units of 9 degrees. It ends upright. */
const SHAKES = [0, -1, 1, -1, 1, -0.6, 0.6, 0];
/**
 * Eight entries have seven intervals, hence the 7 as the last argument. At t = 5/7 the index is 5,
 * which gives 9 × -0.6 = -5.4 degrees. Rounding guards against a product just below a whole
 * number. Adding a shake to the list needs no change here.
 */
const SHAKING = bakedAnimation(
  530,
  (t) => ({ transform: [{ rotate: `${9 * SHAKES[Math.round(t * (SHAKES.length - 1))]}deg` }] }),
  SHAKES.length - 1,
);

const TURNING = endlessSpinStyle(30_000);

/**
 * Spare height goes to the hero, which grows, so the ladder and streak sit low on tall screens,
 * while short ones scroll. Rays and flash are absolute, so they can exceed the stage without
 * moving anything, and ignore touches so that they don't block the chest.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#0B142BF4' },
  content: { ...column, flexGrow: 1, paddingHorizontal: SIDE_PADDING, paddingBottom: 10 },
  // Keeps the header above the rays around the chest.
  head: { zIndex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  eyebrow: { color: '#FFD978', fontSize: 11, fontWeight: '800', letterSpacing: 1.4 },
  title: { color: '#FFFFFF', fontSize: 22, fontWeight: '900' },
  close: {
    width: 38,
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 19,
    backgroundColor: 'rgba(255, 255, 255, 0.12)',
  },
  closeOff: { opacity: 0.35 },
  closeText: { color: '#FFFFFF', fontSize: 16, fontWeight: '700' },

  hero: { flexGrow: 1, alignItems: 'center', justifyContent: 'center' },
  stage: { alignItems: 'center', justifyContent: 'center' },
  rays: { position: 'absolute', pointerEvents: 'none' },
  flash: {
    position: 'absolute',
    borderWidth: 6,
    borderColor: '#FFE9A8',
    backgroundColor: 'rgba(255, 224, 138, 0.16)',
    pointerEvents: 'none',
  },
  dimmed: { opacity: 0.6 },
  // Moves the label up into the empty space below the chest, whose container is taller than its image.
  pill: {
    marginTop: -12,
    paddingVertical: 4,
    paddingHorizontal: 14,
    borderRadius: 999,
    backgroundColor: 'rgba(255, 255, 255, 0.14)',
  },
  megaPill: { backgroundColor: '#F5C542' },
  pillText: { color: '#FFFFFF', fontSize: 12, fontWeight: '800', letterSpacing: 0.8 },
  megaPillText: { color: '#3B2A06' },
  amountRow: { flexDirection: 'row', alignItems: 'center', gap: 8, marginTop: 2 },
  coin: { width: 32, height: 32 },
  amount: { color: '#FFFFFF', fontSize: 34, lineHeight: 42, fontWeight: '900', fontVariant: ['tabular-nums'] },
  line: { color: '#B8C4DC', fontSize: 13, lineHeight: 18, textAlign: 'center' },
  failed: { color: '#FF9C8F', fontWeight: '700' },

  ladder: { flexDirection: 'row', flexWrap: 'wrap', gap: TILE_GAP, marginTop: 10 },
  streak: { gap: 5, marginTop: 9 },
  streakRow: { flexDirection: 'row', justifyContent: 'space-between' },
  streakText: { color: '#B8C4DC', fontSize: 12, fontWeight: '700' },
  gold: { color: '#FFD978', fontWeight: '900' },
  track: { height: 8, overflow: 'hidden', borderRadius: 4, backgroundColor: 'rgba(255, 255, 255, 0.1)' },
  fill: { height: 8, borderRadius: 4, backgroundColor: '#F5C542' },

  foot: { ...column, paddingHorizontal: SIDE_PADDING },
  button: { height: 58, alignItems: 'center', justifyContent: 'center', borderRadius: 18 },
  light: { width: 26, opacity: 0.38, transform: [{ rotate: '-22deg' }] },
  collect: { color: '#3B2A06', fontSize: 20, fontWeight: '900', letterSpacing: 1 },
  claim: { color: '#3B2A06', fontSize: 18, fontWeight: '900', letterSpacing: 0.6 },
  claimAmount: { color: '#6B4A0C', fontSize: 12, fontWeight: '800' },
  dullText: { color: '#C9B68E' },
  tomorrow: {
    height: 58,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.14)',
    backgroundColor: 'rgba(255, 255, 255, 0.07)',
  },
  tomorrowText: { color: '#FFFFFF', fontSize: 15, fontWeight: '700' },
  clock: { color: '#B8C4DC', fontSize: 12, fontWeight: '600', fontVariant: ['tabular-nums'] },
});
