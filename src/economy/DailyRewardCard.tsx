/*
 * Shows the daily reward as a card that can be pressed, drawn from `status` alone; it claims
 * nothing itself and leaves that to `onPress`. `claimedToday` switches nearly everything: the
 * amount, the spoken label, the bobbing chest, and whether a button or a countdown stands on the
 * right. The card is memoised and the countdown is a component of its own, so a tick renders only
 * the clock and not the whole card.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { type DailyStreakStatus, dailyRewards, nextDailyReward } from '../core/dailyStreak';
import { AppGradient } from '../ui/AppGradient';
import { ScalePress } from '../ui/Buttons';
import { backAndForthAnimation } from '../ui/bakedAnimation';
import { ShopArt } from '../ui/Coin';
import { FitText } from '../ui/FitText';
import { formatChips } from '../ui/format';
import { useAmbientMotion } from '../ui/reducedMotion';
import { shadows } from '../ui/theme';
import { formatClock, useMidnightCountdown } from './midnight';

interface DailyRewardCardProps {
  status: DailyStreakStatus;
  /**
   * Called on a press whether or not the reward has been claimed, so the receiver has to cope with
   * both.
   */
  onPress: () => void;
  /** Stops the animation and the countdown, for example because the card is out of sight. */
  paused?: boolean;
}

/**
 * Invites the player to claim the daily reward. Once it is claimed, shows tomorrow's reward and when it is available.
 */
export const DailyRewardCard = memo(function DailyRewardCard({
  status,
  onPress,
  paused = false,
}: DailyRewardCardProps) {
  const { activeDay, claimedToday, reward } = status;
  // Motion is asked for only while a reward is waiting and the card isn't paused. Otherwise `bobs`
  // is meant to be false, and the chest gets no animation style.
  const bobs = useAmbientMotion(!paused && !claimedToday);
  // Used for both the spoken label and the visible text, so the two can't disagree.
  const amount = formatChips((claimedToday ? nextDailyReward(status) : reward).chips);
  return (
    <ScalePress
      activeScale={0.97}
      accessibilityLabel={
        claimedToday ? `Günlük ödül alındı, yarın ${amount} çip` : `Günlük ödül hazır, ${activeDay}. gün, ${amount} çip`
      }
      onPress={onPress}
      style={styles.shadow}
    >
      <AppGradient colors={['#FFFFFF', '#FFF4DA']} end={{ x: 1, y: 1 }} style={styles.card}>
        <Animated.View style={bobs && BOBBING}>
          <ShopArt kind="chest" size={54} />
        </Animated.View>
        <View style={styles.words}>
          <FitText style={styles.eyebrow}>{`GÜNLÜK ÖDÜL · ${activeDay}. GÜN${claimedToday ? ' ✓' : ''}`}</FitText>
          <FitText style={styles.amount}>
            {claimedToday ? <Text style={styles.small}>Yarın </Text> : null}
            {`+${amount}`}
            {claimedToday ? null : <Text style={styles.small}> çip</Text>}
          </FitText>
          <StreakDots status={status} />
        </View>
        {claimedToday ? (
          <Countdown paused={paused} />
        ) : (
          <View style={styles.take}>
            <Text style={styles.takeText}>AL</Text>
          </View>
        )}
      </AppGradient>
    </ScalePress>
  );
});

/**
 * Built once for the module, so a new render hands the chest the same style object. It may stand
 * below the card because it is read only when the card renders.
 */
const BOBBING = backAndForthAnimation({ transform: [{ translateY: 0 }] }, { transform: [{ translateY: -3 }] }, 1400);

function Countdown({ paused }: { paused: boolean }) {
  // Mounted only after the claim, so an unclaimed card runs no countdown at all.
  const seconds = useMidnightCountdown(!paused);
  return (
    <View style={styles.next}>
      <Text style={styles.nextLabel}>YENİ</Text>
      <FitText style={styles.clock}>{formatClock(seconds)}</FitText>
    </View>
  );
}

/** One dot per day: claimed, today's or still to come. */
const StreakDots = ({ status: { activeDay, completed, claimedToday } }: { status: DailyStreakStatus }) => (
  <View style={styles.dots}>
    {dailyRewards().map(({ day, mega }) => {
      // With `activeDay` 3, `completed` 2 and nothing claimed today, dots 1 and 2 are filled, dot
      // 3 is red and the rest stay pale. The order of the styles below matters: `done` recolours a
      // mega dot but keeps its larger size and border, and `today` comes last so that its red and
      // its missing border win over both.
      const isToday = day === activeDay && !claimedToday;
      return (
        <View
          key={day}
          style={[styles.dot, mega && styles.mega, day <= completed && styles.done, isToday && styles.today]}
        />
      );
    })}
  </View>
);

const styles = StyleSheet.create({
  shadow: { borderRadius: 20, ...shadows.soft },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 12,
    borderRadius: 20,
    borderWidth: 1,
    borderColor: '#F6E3B4',
  },
  words: { flex: 1, gap: 3 },
  eyebrow: { color: '#96650F', fontSize: 11, fontWeight: '800', letterSpacing: 0.6 },
  amount: { color: '#3B2A06', fontSize: 22, lineHeight: 27, fontWeight: '900' },
  small: { fontSize: 14, fontWeight: '700' },
  dots: { flexDirection: 'row', alignItems: 'center', gap: 5, marginTop: 2 },
  dot: { width: 7, height: 7, borderRadius: 5, backgroundColor: '#F2E2BC' },
  mega: { width: 9, height: 9, borderWidth: 1.5, borderColor: '#E2A93B' },
  done: { backgroundColor: '#E2A93B' },
  today: { borderWidth: 0, backgroundColor: '#E0483A' },
  take: { paddingVertical: 11, paddingHorizontal: 20, borderRadius: 999, backgroundColor: '#E0483A' },
  takeText: { color: '#FFFFFF', fontSize: 14, fontWeight: '900' },
  next: {
    width: 76,
    alignItems: 'center',
    paddingVertical: 8,
    paddingHorizontal: 8,
    borderRadius: 14,
    backgroundColor: '#14264A',
  },
  nextLabel: { color: '#FBE6B0', fontSize: 9, fontWeight: '800', letterSpacing: 1 },
  clock: { color: '#FFFFFF', fontSize: 14, fontWeight: '800', fontVariant: ['tabular-nums'] },
});
