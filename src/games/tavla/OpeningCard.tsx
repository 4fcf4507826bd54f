/*
 * Presents the result of the opening throw on a card that closes itself. One shared value,
 * `reveal`, goes from 0 to 1 and drives the whole disclosure: the verdict rises, a ring grows
 * around the starter's die, and the other die fades. With `decor`, this waits until the dice have
 * had time to tumble; otherwise the result is there from the first frame. A timer started at mount
 * calls `onClose` in both cases. Who starts is passed in, not worked out from the dice.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { upperTr } from '../../core/turkish';
import { briefRivalName } from '../../table/match/seatNames';
import { TableText } from '../../table/match/tableText';
import { useLatest } from '../../ui/useLatest';
import { useReadOut } from '../../ui/useReadOut';
import { RollingDie, TV } from './pieces';

/**
 * `iStart` has to agree with `mine` and `theirs`, which should differ. `ties` counts the equal
 * throws and is mentioned only above 0.
 */
interface OpeningCardProps {
  mine: number;
  theirs: number;
  iStart: boolean;
  ties: number;
  oppName: string;
  /** Whether the dice tumble before the winner is shown. */
  decor: boolean;
  onClose: () => void;
  width: number;
}

/** Longest name that fits above a die and in the text below it, in characters. */
const MAX_NAME_LENGTH = 13;
/**
 * Counted from mount, with or without animation. With `decor`, the result is fully shown after 850
 * + 380 = 1230 ms, which leaves 1670 ms to read it. Raising the delay shortens that time.
 */
const SHOWN_MS = 2900;
const REVEAL_DELAY_MS = 850;
/**
 * This easing overshoots 1 before it settles. Scales and offsets use that for a small bounce,
 * while opacities are capped at 1.
 */
const REVEAL_TIMING = { duration: 380, easing: Easing.out(Easing.back(1.6)) };

/** Shows the opening throw. The player with the higher die starts. */
export function OpeningCard({ mine, theirs, iStart, ties, oppName, decor, onClose, width }: OpeningCardProps) {
  // Starting at 1 shows the final state at once, and the effect then leaves the value alone.
  const reveal = useSharedValue(decor ? 0 : 1);
  // The effect runs once, so it would keep the first `onClose`. Through this reference, the timer
  // calls the current one.
  const close = useLatest(onClose);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the card runs its course once
  useEffect(() => {
    if (decor) reveal.value = withDelay(REVEAL_DELAY_MS, withTiming(1, REVEAL_TIMING));
    const timer = setTimeout(() => close.current(), SHOWN_MS);
    // If the card is removed early, `onClose` isn't called later.
    return () => {
      clearTimeout(timer);
      cancelAnimation(reveal);
    };
  }, []);
  const rising = useAnimatedStyle(() => ({
    opacity: Math.min(1, reveal.value),
    transform: [{ translateY: 8 * (1 - reveal.value) }],
  }));

  // A width of 300 gives dice of 51, and from 320 the limit of 52 applies.
  const size = Math.min(52, Math.round(width * 0.17));
  // The first move is named with the higher die first, whoever threw it: 2 and 5 become "5 ve 2".
  const high = Math.max(mine, theirs);
  const low = Math.min(mine, theirs);
  // Screen readers get the full name, while the visible texts use the shortened one.
  const spokenText = `${iStart ? 'Sen başlıyorsun' : `${oppName} başlıyor`}. İlk hamle ${high} ve ${low}`;
  useReadOut(spokenText);
  // Props that both dice share. Passing the same `reveal` keeps them in step with the verdict.
  const die = { size, reveal, roll: decor };
  const rival = briefRivalName(oppName, MAX_NAME_LENGTH);
  return (
    <View accessible accessibilityLabel={spokenText} style={[styles.card, { width }]}>
      <View style={styles.chip}>
        <TableText size={11} style={styles.chipText}>
          Kim başlar?
        </TableText>
      </View>
      <View style={styles.dice}>
        <ThrownDie {...die} name={rival} value={theirs} index={0} starts={!iStart} navy />
        <TableText size={26} style={styles.sign}>
          {theirs < mine ? '<' : '>'}
        </TableText>
        <ThrownDie {...die} name="Sen" value={mine} index={1} starts={iStart} />
      </View>
      <Animated.View style={[styles.verdict, rising]}>
        <LinearGradient colors={[TV.green, TV.greenDark]} style={styles.starter}>
          <TableText size={13} numberOfLines={1}>
            {iStart ? 'SEN BAŞLIYORSUN' : `${upperTr(rival)} BAŞLIYOR`}
          </TableText>
        </LinearGradient>
        <TableText size={12} style={styles.first}>
          {`${iStart ? 'İlk hamlen' : 'İlk hamlesi'}: ${high} ve ${low}${ties > 0 ? `  ·  ${ties} kez eşit geldi` : ''}`}
        </TableText>
      </Animated.View>
    </View>
  );
}

interface ThrownDieProps {
  name: string;
  value: number;
  index: number;
  size: number;
  starts: boolean;
  navy?: boolean;
  roll: boolean;
  reveal: SharedValue<number>;
}

/**
 * The starter's die stays fully opaque and gets the ring. The other one has no ring and fades to 1
 * - 0.55 = 0.45.
 */
function ThrownDie({ name, value, index, size, starts, navy, roll, reveal }: ThrownDieProps) {
  // Grows from 0.7 to full size while it appears, so no ring gives the winner away before the
  // reveal.
  const ringing = useAnimatedStyle(() => ({
    opacity: Math.min(1, reveal.value),
    transform: [{ scale: 0.7 + 0.3 * reveal.value }],
  }));
  const fading = useAnimatedStyle(() => ({ opacity: starts ? 1 : 1 - 0.55 * Math.min(1, reveal.value) }));
  return (
    <View style={styles.side}>
      <TableText size={13} numberOfLines={1} style={styles.name}>
        {name}
      </TableText>
      <View style={{ width: size, height: size }}>
        {starts ? <Animated.View style={[styles.ring, { borderRadius: 0.36 * size }, ringing]} /> : null}
        <Animated.View style={fading}>
          <RollingDie value={value} size={size} index={index} navy={navy} roll={roll} />
        </Animated.View>
      </View>
    </View>
  );
}

/**
 * `ring` is absolute and reaches 6 beyond the die on each side, so a die of 50 gets a ring of 62
 * without moving anything around it.
 */
const styles = StyleSheet.create({
  card: {
    alignItems: 'center',
    gap: 12,
    padding: 16,
    borderRadius: 22,
    borderWidth: 1,
    borderColor: 'rgba(252, 211, 77, 0.4)',
    backgroundColor: '#2C180A',
    boxShadow: '0px 16px 34px rgba(0, 0, 0, 0.55)',
  },
  chip: { paddingHorizontal: 12, paddingVertical: 4, borderRadius: 12, backgroundColor: 'rgba(252, 211, 77, 0.16)' },
  chipText: { color: TV.goldSoft },
  dice: { flexDirection: 'row', alignItems: 'flex-end', alignSelf: 'stretch' },
  side: { flex: 1, alignItems: 'center', gap: 12, paddingBottom: 4 },
  name: { color: TV.cream },
  sign: { color: 'rgba(255, 247, 234, 0.6)', marginBottom: 12 },
  ring: {
    position: 'absolute',
    left: -6,
    top: -6,
    right: -6,
    bottom: -6,
    borderWidth: 3,
    borderColor: TV.green,
    boxShadow: '0px 0px 14px rgba(52, 211, 153, 0.7)',
  },
  verdict: { alignItems: 'center', alignSelf: 'stretch', gap: 8 },
  starter: { maxWidth: '100%', paddingHorizontal: 18, paddingVertical: 7, borderRadius: 17 },
  first: { color: 'rgba(255, 247, 234, 0.85)', fontWeight: '600', textAlign: 'center' },
});
