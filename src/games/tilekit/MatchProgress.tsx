/*
 * Shows what a finished match brought and counts down to the lobby. The card takes one
 * `MatchGains` object and renders nothing for null, a spinner while `data` is missing, and then
 * the rows. The level and league rows turn their points into fractions from 0 to 1 with
 * `progressBetween` and pass them to `ProgressRow`, which animates once after mounting, so its
 * numbers must be final by then. The countdown shares no state with the card: it depends on screen
 * visibility and on the latest touch.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { ActivityIndicator, type StyleProp, StyleSheet, type TextStyle, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  FadeIn,
  FadeInDown,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
  ZoomIn,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { EarnedProgress } from '../../core/progression';
import { serverRematch } from '../../core/service/onlineConnection';
import { playUiSfx } from '../../core/sounds';
import type { MatchGains } from '../../core/store/tables/matchResults';
import { groupDigits, upperTr } from '../../core/turkish';
import { AppGradient } from '../../ui/AppGradient';
import { Text } from '../../ui/boxedText';
import { AnimatedCoin } from '../../ui/Coin';
import { getLatestTouch } from '../../ui/fingers';
import { formatChips } from '../../ui/format';
import { RankEmblem } from '../../ui/Rank';
import { useRankMeta } from '../../ui/rankList';
import { useDecorReduced } from '../../ui/reducedMotion';
import { applySpringToAnimation, withSpring } from '../../ui/spring';
import { useIsScreenVisible } from '../../ui/useIsScreenVisible';
import { secondsLeft } from './turnClock';

interface MatchProgressCardProps {
  progress: MatchGains | null;
  compact?: boolean;
}

const GOLD = '#EBC271';
const WIN_COLOR = '#FFD35E';

/** Shows what a match brought: chips, experience and league points. */
export function MatchProgressCard({ progress, compact = false }: MatchProgressCardProps) {
  if (!progress) return null;
  // The chips row waits here too, even if `table` is already known. The bars mount only once
  // `data` is there, so their single animation starts from final values.
  if (!progress.data) {
    return (
      <Animated.View entering={FadeIn} style={styles.waiting}>
        <ActivityIndicator color={GOLD} />
        <Text style={styles.waitingText}>Seviye ve lig puanın hesaplanıyor…</Text>
      </Animated.View>
    );
  }
  // The level bar starts at 350 ms and takes 760 ms, so it is full at about 1110 ms and the league
  // bar follows at 1100 ms. After a level-up the level bar fills a second time, from about 1430 to
  // 2190 ms, and the league bar joins in at 1700 ms.
  const { xp } = progress.data;
  return (
    <Animated.View
      entering={applySpringToAnimation(FadeInDown, { stiffness: 100, damping: 16 })}
      style={compact ? null : styles.regular}
    >
      <AppGradient
        colors={['rgba(235, 194, 113, 0.16)', 'rgba(235, 194, 113, 0.03)']}
        style={[styles.card, compact && styles.compact]}
      >
        <Text style={styles.title}>Bu maçtan kazandıkların</Text>
        <TableRow table={progress.table} compact={compact} />
        <LevelRow xp={xp} compact={compact} />
        <LeagueRow
          league={progress.data.league}
          delay={xp.levelAfter > xp.levelBefore ? 1700 : 1100}
          compact={compact}
        />
      </AppGradient>
    </Animated.View>
  );
}

/**
 * A missing value gives NaN, which becomes 0 like null or unreadable text. Numeric text such as
 * '250' becomes 250.
 */
const amountOf = (value: unknown) => Number(value) || 0;

function TableRow({ table, compact }: { table: MatchGains['table']; compact: boolean }) {
  // Without a stake there is no row, even if a payout is set.
  const stake = amountOf(table?.stake);
  if (stake <= 0) return null;
  const payout = amountOf(table?.payout);
  // A refund is never more than the stake. Comparing with the pot isn't enough, because a prize is also less than the
  // pot if another player's stake was refunded from it.
  const isRefund = payout <= stake && payout < amountOf(table?.pot);
  // With a stake of 100 and a pot of 400, a payout of 0 is shown as the fee (−100), 100 as a
  // refund and 400 as a prize. The amount shown is the whole payout, so the stake isn't subtracted
  // from it. If the pot is missing it counts as 0, and a positive payout is then labelled a prize.
  const label = payout <= 0 ? 'Masa ücreti' : isRefund ? 'Masa ücreti iadesi' : 'Masa ödülü';
  return (
    <Animated.View entering={FadeIn.delay(200)} style={styles.table}>
      <AnimatedCoin size={compact ? 20 : 24} />
      <Text style={styles.tableLabel}>{label}</Text>
      <Text style={[styles.amount, payout > 0 && styles.won]}>
        {payout > 0 ? `+${formatChips(payout)}` : `−${formatChips(stake)}`}
      </Text>
    </Animated.View>
  );
}

function LevelRow({ xp, compact }: { xp: EarnedProgress['xp']; compact: boolean }) {
  const size = compact ? 32 : 40;
  // Without a next threshold this is 0. With 1250 points and the next level at 1400, it is 150.
  const left = Math.max(0, (xp.next ?? xp.after) - xp.after);
  // Each fraction is measured within its own level. Going from 90 in a level of 0 to 100 up to 130
  // in a level of 100 to 200 gives 0.9 and 0.3. The target can therefore be smaller than the
  // start, and `crossed` tells the row to fill up first instead of running backwards.
  return (
    <ProgressRow
      from={progressBetween(xp.before, xp.floorBefore, xp.nextBefore)}
      to={progressBetween(xp.after, xp.floor, xp.next)}
      crossed={xp.levelAfter > xp.levelBefore}
      delay={350}
      color="#7DD3FC"
      label="SEVİYE"
      gain={`+${groupDigits(xp.gain)} XP`}
      crossText="SEVİYE ATLADIN!"
      compact={compact}
      badge={(reached) => (
        <View style={[styles.medal, { width: size, height: size, borderRadius: size / 2 }]}>
          <Text style={styles.level}>{reached ? xp.levelAfter : xp.levelBefore}</Text>
        </View>
      )}
      caption={(reached) =>
        reached ? `Seviye ${xp.levelAfter} · sonrakine ${groupDigits(left)} XP` : `Seviye ${xp.levelBefore}`
      }
    />
  );
}

interface LeagueRowProps {
  league: EarnedProgress['league'];
  delay: number;
  compact: boolean;
}

function LeagueRow({ league, delay, compact }: LeagueRowProps) {
  // An empty rank is replaced as well as a missing one. Without a rank after the match, the old
  // rank is kept, so nothing is celebrated.
  const rankBefore = league.rankBefore || 'BRONZ';
  const rankAfter = league.rankAfter || rankBefore;
  const before = useRankMeta(rankBefore);
  const after = useRankMeta(rankAfter);
  // The sign is chosen here because the amount is printed without its own: −12 becomes '−12 LP'
  // and 0 becomes '±0 LP'.
  const sign = league.gain > 0 ? '+' : league.gain < 0 ? '−' : '±';
  const left = Math.max(0, (league.next ?? league.after) - league.after);
  const standing = league.next == null ? 'zirvedesin' : `sonraki lige ${groupDigits(left)} LP`;
  // Only a move to a higher rank index is celebrated. After a drop in rank, the bar goes straight
  // to its new place and the new emblem is shown from the start.
  return (
    <ProgressRow
      from={progressBetween(league.before, league.floorBefore, league.nextBefore)}
      to={progressBetween(league.after, league.floor, league.next)}
      crossed={rankAfter !== rankBefore && after.index > before.index}
      delay={delay}
      color={after.color || GOLD}
      label="LİG PUANI"
      gain={`${sign}${groupDigits(Math.abs(league.gain))} LP`}
      crossText={`${upperTr(after.label)}!`}
      compact={compact}
      badge={(reached) => <RankEmblem rank={reached ? rankAfter : rankBefore} size={compact ? 32 : 40} />}
      caption={(reached) => (reached ? `${after.label} · ${standing}` : `${before.label} ligi`)}
    />
  );
}

/** Returns how far a value is between two thresholds, from 0 to 1. Without a next threshold, returns 1. */
export function progressBetween(value: number, floor: number, next: number | null | undefined): number {
  // Also keeps the division below from dividing by zero when both thresholds are equal.
  if (next == null || next <= floor) return 1;
  // For thresholds 100 and 200, a value of 130 gives 0.3, while 90 gives 0 and 250 gives 1.
  return Math.max(0, Math.min(1, (value - floor) / (next - floor)));
}

/**
 * Used for both fills of a bar. The fixed delay of the league row builds on this duration, so
 * change them together.
 */
const BAR_TIMING = { duration: 760, easing: Easing.out(Easing.cubic) };

interface ProgressRowProps {
  /**
   * Both are fractions from 0 to 1, `from` within the old thresholds and `to` within the new ones.
   */
  from: number;
  to: number;
  /** Whether the value rose past a threshold. */
  crossed: boolean;
  /**
   * Milliseconds from mounting until the bar starts to move.
   */
  delay: number;
  color: string;
  label: string;
  gain: string;
  crossText: string;
  compact: boolean;
  /**
   * Both functions are called with true for the level or league after the match, and with false for the one before it.
   */
  badge: (reached: boolean) => ReactNode;
  caption: (reached: boolean) => string;
}

/** A bar that moves from the old value to the new one, and celebrates a threshold passed on the way. */
function ProgressRow(props: ProgressRowProps) {
  const { from, to, crossed, delay, color, label, gain, crossText, compact, badge, caption } = props;
  const reduced = useDecorReduced();
  // With reduced motion the effect below does nothing, so the row has to start in its final state.
  // Otherwise a crossed threshold would keep showing the old level.
  const [celebrated, setCelebrated] = useState(crossed && reduced);
  const bar = useSharedValue(reduced ? to : from);
  const pop = useSharedValue(1);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the animation runs only once
  useEffect(() => {
    if (reduced) return;
    // Runs on the React Native thread, because it sets React state and plays a sound.
    const celebrate = () => {
      setCelebrated(true);
      playUiSfx('reward');
      pop.value = withSequence(withTiming(1.35, { duration: 140 }), withSpring(1, { stiffness: 100, damping: 7 }));
      // The new level begins with an empty bar. It stays empty for 320 ms while the badge pops,
      // then fills to the new value.
      bar.value = 0;
      bar.value = withDelay(320, withTiming(to, BAR_TIMING));
    };
    // If a threshold was passed, the bar first fills completely, and `celebrate` takes it from
    // there.
    bar.value = withDelay(
      delay,
      withTiming(crossed ? 1 : to, BAR_TIMING, (finished) => {
        // `finished` is false if the animation was cancelled, so a row that unmounts early doesn't
        // celebrate.
        if (finished && crossed) scheduleOnRN(celebrate);
      }),
    );
    return () => {
      cancelAnimation(bar);
      cancelAnimation(pop);
    };
  }, []);

  const popping = useAnimatedStyle(() => ({ transform: [{ scale: pop.value }] }));
  // Rounds to a tenth of a percent: 0.3333 becomes 33.3%.
  const filling = useAnimatedStyle(() => ({ width: `${Math.round(1000 * bar.value) / 10}%` }));
  // A row without a crossing shows the state after the match at once. Otherwise, the old badge and
  // caption stay until the bar is full.
  const reached = !crossed || celebrated;
  return (
    <View style={styles.row}>
      <Animated.View style={[styles.badge, compact && styles.compactBadge, popping]}>{badge(reached)}</Animated.View>
      <View style={styles.progress}>
        <View style={styles.line}>
          <Text style={styles.label}>{label}</Text>
          <Text style={[styles.gain, { color }]}>{gain}</Text>
        </View>
        <View style={[styles.track, compact && styles.compactTrack]}>
          <Animated.View style={[styles.fill, { backgroundColor: color }, filling]} />
        </View>
        <View style={[styles.line, styles.below]}>
          <Text numberOfLines={1} style={styles.caption}>
            {caption(reached)}
          </Text>
          {crossed && celebrated ? (
            <Animated.View
              entering={reduced ? undefined : applySpringToAnimation(ZoomIn, { stiffness: 100, damping: 9 })}
              style={[styles.pill, { backgroundColor: color }]}
            >
              <Text style={styles.pillText}>{crossText}</Text>
            </Animated.View>
          ) : null}
        </View>
      </View>
    </View>
  );
}

/** Seconds until the results return to the lobby automatically, if the service reopens tables after their matches. */
export const AUTO_LOBBY_SEC = 6;
/**
 * The remaining time is worked out from a deadline on each tick, so late ticks don't add up to a
 * longer countdown.
 */
const TICK_MS = 250;

interface LobbyCountdownProps {
  seconds?: number;
  onDone: () => void;
  style?: StyleProp<TextStyle>;
}

/**
 * Counts down inside the label of the lobby button, then does what the button does. There is no countdown if the
 * service doesn't reopen tables after their matches.
 *
 * Each touch restarts the countdown, because the player may still be reading the results. The countdown stops while the
 * player can't see the results, for example in the shop or in another app. It restarts when they come back.
 */
export function LobbyCountdown({ seconds = AUTO_LOBBY_SEC, onDone, style }: LobbyCountdownProps) {
  // Read once on mounting, so the countdown can't appear or vanish while the results are shown.
  const [isCounting] = useState(serverRematch);
  const [left, setLeft] = useState(seconds);
  const isWatched = useIsScreenVisible();
  // The interval outlives many renders. Through this ref it calls the latest `onDone` instead of
  // the one from the render that started it.
  const done = useRef(onDone);
  useEffect(() => {
    done.current = onDone;
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: `isCounting` and `seconds` never change
  useEffect(() => {
    if (!isCounting || !isWatched) return;
    // Without this, the number from before the player left would stay until the first tick.
    setLeft(seconds);
    const shownAt = performance.now();
    const tick = setInterval(() => {
      // Counts from the later of the two moments, so a touch made before the results appeared
      // doesn't shorten the countdown. Shown at 10000 and touched at 12500, six seconds end at
      // 18500. Both times must come from the same clock.
      const remaining = secondsLeft(Math.max(shownAt, getLatestTouch().cameAt) + seconds * 1000);
      setLeft(remaining);
      if (remaining > 0) return;
      // Stops first, so `onDone` runs once even if the component stays mounted afterwards.
      clearInterval(tick);
      done.current();
    }, TICK_MS);
    return () => clearInterval(tick);
  }, [isWatched]);

  // The leading space separates the number from the button's own text. At zero the label is empty.
  return isCounting ? <Text style={style}>{left > 0 ? ` (${left})` : ''}</Text> : null;
}

/**
 * The fixed `badge` width makes the bars of both rows start at the same place, and it has to stay
 * wider than the medal and the emblem (40, or 32 when compact).
 */
const styles = StyleSheet.create({
  waiting: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 10, paddingVertical: 14 },
  waitingText: { flexShrink: 1, color: '#C9D5EA', fontSize: 13, fontWeight: '600' },
  regular: { marginBottom: 16 },
  card: { gap: 12, padding: 14, borderRadius: 18, borderWidth: 1, borderColor: 'rgba(235, 194, 113, 0.45)' },
  compact: { gap: 7, padding: 10, borderRadius: 14 },
  title: { color: '#FFFFFF', fontSize: 14, fontWeight: '900', textAlign: 'center' },
  table: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  tableLabel: { flex: 1, color: '#DCE4F1', fontSize: 13, fontWeight: '700' },
  amount: { color: '#93A5C1', fontSize: 15, fontWeight: '900', fontVariant: ['tabular-nums'] },
  won: { color: WIN_COLOR },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  badge: { alignItems: 'center', width: 44 },
  compactBadge: { width: 34 },
  medal: {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: '#7DD3FC',
    backgroundColor: '#0E3B4A',
  },
  level: { color: '#FFFFFF', fontSize: 15, fontWeight: '900' },
  progress: { flex: 1, gap: 4 },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 8 },
  // The pill moves to its own line if the caption leaves no space for it.
  below: { flexWrap: 'wrap', rowGap: 4 },
  label: { color: '#C9D5EA', fontSize: 11, fontWeight: '900', letterSpacing: 0.8 },
  gain: { fontSize: 13, fontWeight: '900' },
  track: { height: 9, overflow: 'hidden', borderRadius: 5, backgroundColor: 'rgba(255, 255, 255, 0.10)' },
  compactTrack: { height: 7 },
  fill: { height: '100%', borderRadius: 5 },
  caption: { maxWidth: '100%', color: '#93A5C1', fontSize: 11, fontWeight: '600' },
  pill: { paddingVertical: 2, paddingHorizontal: 8, borderRadius: 999 },
  pillText: { color: '#0B1530', fontSize: 10, fontWeight: '900', letterSpacing: 0.4 },
});
