/*
 * Shows the running round of a game in which the last player to tap wins, with the current holder,
 * the time left and a button that rests after each tap. The round and the touch function come from
 * useLastClickGameRound; a clock in the card supplies `now`, and LastClickView derives from both
 * what to draw. Times are in milliseconds on the scale of performance.now(), so they can be
 * compared directly. The ring moves on with the clock once a second, while the cooldown bar and
 * the decorations are animated without re-rendering.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { Easing, ReduceMotion, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import Svg, { Circle } from 'react-native-svg';
import { useAppContent } from '../core/content';
import { useAppStore } from '../core/store';
import { AppGradient } from '../ui/AppGradient';
import { Avatar } from '../ui/Avatar';
import { ScalePress } from '../ui/Buttons';
import { backAndForthAnimation, bakedAnimation, endlessSpinStyle, outCubic } from '../ui/bakedAnimation';
import { FitText } from '../ui/FitText';
import { formatChips } from '../ui/format';
import { useAmbientMotion } from '../ui/reducedMotion';
import { useWhileFocused } from '../ui/screenFocus';
import { abs } from '../ui/stageKit';
import { colors, shadows } from '../ui/theme';
import { type LastClickGameProps, type LastClickGameRound, useLastClickGameRound } from './lastClick';

interface LastClickGameCardProps extends LastClickGameProps {
  /** Whether the animated part of the feed is on the screen, or has been scrolled past. */
  near: boolean;
}

/** A game for all players at once: whoever taps last before the time is up wins. */
export function LastClickGameCard({ near, ...props }: LastClickGameCardProps) {
  const { round, isLive, touch } = useLastClickGameRound(props);
  // The time is read in this component, so the update each second re-renders only this card.
  const now = useNow(near);
  const me = useAppStore((state) => state.user.id);
  // Switches the decorative animations on or off together. The cooldown bar doesn't depend on it,
  // because it carries information.
  const moves = useAmbientMotion(near);
  return <LastClickView round={round} isLive={isLive} now={now} me={me} moves={moves} onTouch={touch} />;
}

/** Returns `performance.now()`, updated every second while the card is active and its screen focused. */
function useNow(active: boolean): number {
  // Changes to the device's date or time don't affect this clock. It must not be mixed with
  // Date.now(), which counts from a different origin.
  const [now, setNow] = useState(() => performance.now());
  useWhileFocused(() => {
    if (!active) return;
    const tick = () => setNow(performance.now());
    // The value stands still while the card is inactive or the screen not focused. Reading it at
    // once avoids showing the old time for another second after the return.
    tick();
    const timer = setInterval(tick, 1000);
    return () => clearInterval(timer);
  }, [active]);
  return now;
}

interface LastClickViewProps {
  round: LastClickGameRound;
  isLive: boolean;
  now: number;
  /** The player's id. */
  me: string;
  moves: boolean;
  onTouch: () => void;
}

function LastClickView({ round, isLive, now, me, moves, onTouch }: LastClickViewProps) {
  const { holder, lastWinner, prize, endsAt, seconds, readyAt } = round;
  // The null check comes first because a round may have no holder yet.
  const mine = holder !== null && holder.id === me;
  // With 30 seconds to go in a round of 120, this gives 30000 / 1000 / 120 = 0.25. The limits keep
  // it at 0 after the end and at 1 if the end is further away than the round's length. A length of
  // 0 is treated as 1, to avoid a division by zero.
  const remainingFraction = Math.min(1, Math.max(0, (endsAt - now) / 1000 / Math.max(1, seconds)));
  // Follows the clock above, so the button can become ready up to about a second after `readyAt`.
  // A touch that moves `readyAt` into the future locks it again in the same render.
  const ready = readyAt <= now;
  return (
    <View style={styles.shadow}>
      <AppGradient colors={GROUND} end={{ x: 1, y: 1 }} style={styles.card}>
        <View style={styles.head}>
          <View style={styles.pill}>
            <Text style={styles.pillText}>👆 Son Tık</Text>
          </View>
          {isLive ? (
            <View style={[styles.pill, styles.live]}>
              <PulseDot moves={moves} />
              <Text style={styles.liveText}>Canlı tur</Text>
            </View>
          ) : null}
        </View>
        <View style={styles.body}>
          <Throne
            holder={holder}
            mine={mine}
            prize={prize}
            left={remainingFraction}
            touchedUntil={ready ? 0 : readyAt}
            moves={moves}
          />
          <View style={styles.copy}>
            <FitText minimumFontScale={0.8} style={styles.title}>
              Son dokunuş senin olsun
            </FitText>
            <Text numberOfLines={2} style={styles.line}>
              {mine
                ? 'Taht sende · süre dolunca ödül senin'
                : holder
                  ? `${holder.name} önde · dokun, geç`
                  : 'Süre dolunca son dokunan kazanır'}
            </Text>
            <TouchButton ready={ready} readyAt={readyAt} onPress={onTouch} />
            {lastWinner ? (
              <Text numberOfLines={1} style={styles.winner}>
                {`Önceki: ${lastWinner.name} 💛`}
              </Text>
            ) : null}
          </View>
        </View>
      </AppGradient>
    </View>
  );
}

const THRONE_SIZE = 116;
const RADIUS = 51;
/**
 * About 320.4. The ring is a single dash of this length times the remaining fraction, for example
 * 80.1 for a quarter.
 */
const CIRCUMFERENCE = 2 * Math.PI * RADIUS;
/** The ring changes colour when less than this fraction of the round is left. */
const LATE_FRACTION = 0.08;

interface ThroneProps {
  holder: LastClickGameRound['holder'];
  mine: boolean;
  prize: number;
  /** Remaining fraction of the round. */
  left: number;
  /** When the cooldown after the player's last touch ends; 0 if it is over. */
  touchedUntil: number;
  moves: boolean;
}

/**
 * Later elements lie above earlier ones: halo, disc, sparks, time ring, avatar, crown and prize.
 * SVG circles start at three o'clock, so the ring is rotated by -90 degrees to start at the top.
 * It is left out at 0, since its round caps could still leave a dot. The flash has `touchedUntil`
 * as its key, so a new cooldown mounts it again and replays it. Without `moves`, the style lists
 * contain false, which React Native ignores.
 */
function Throne({ holder, mine, prize, left, touchedUntil, moves }: ThroneProps) {
  return (
    <View style={styles.throne}>
      <View style={styles.halo} />
      <View style={styles.disc} />
      <Animated.View style={[StyleSheet.absoluteFill, moves && ORBIT]}>
        {SPARKS.map(([spark, x, y]) => (
          <Text key={spark} style={[styles.spark, { left: x, top: y }]}>
            {spark}
          </Text>
        ))}
      </Animated.View>
      <Svg width={THRONE_SIZE} height={THRONE_SIZE} style={StyleSheet.absoluteFill}>
        <Circle cx={THRONE_SIZE / 2} cy={THRONE_SIZE / 2} r={RADIUS} fill="none" stroke="#FBE0D8" strokeWidth={6} />
        {left > 0 ? (
          <Circle
            cx={THRONE_SIZE / 2}
            cy={THRONE_SIZE / 2}
            r={RADIUS}
            fill="none"
            stroke={left < LATE_FRACTION ? '#F2B33D' : '#D9302A'}
            strokeWidth={6}
            strokeLinecap="round"
            strokeDasharray={`${CIRCUMFERENCE * left} ${CIRCUMFERENCE}`}
            transform={`rotate(-90 ${THRONE_SIZE / 2} ${THRONE_SIZE / 2})`}
          />
        ) : null}
      </Svg>
      <Animated.View style={[styles.holder, moves && BREATH]}>
        <Animated.View style={[styles.glow, { borderColor: mine ? '#F2B33D' : '#F0473F' }, moves && GLOW]} />
        {moves && touchedUntil > 0 ? (
          <Animated.View key={touchedUntil} style={[styles.glow, styles.flash, FLASH]} />
        ) : null}
        {holder ? (
          <Avatar uri={holder.avatarUrl} gender={holder.gender} size={62} />
        ) : (
          <View style={styles.nobody}>
            <Text style={styles.nobodyText}>💝</Text>
          </View>
        )}
      </Animated.View>
      <View style={styles.crown}>
        <Text style={styles.crownText}>{mine ? '👑' : '💘'}</Text>
      </View>
      <View style={styles.prize}>
        <Text style={styles.prizeText}>{`+${formatChips(prize)}`}</Text>
      </View>
    </View>
  );
}

interface TouchButtonProps {
  ready: boolean;
  readyAt: number;
  onPress: () => void;
}

function TouchButton({ ready, readyAt, onPress }: TouchButtonProps) {
  // Only sets the scale of the bar. When the button is usable again is decided by `ready`, not by
  // this value.
  const cooldownMs = useAppContent((content) => content.lastClick.cooldownSecs) * 1000;
  // Share of the cooldown that is over, from 0 to 1. It starts at 1, meaning that there is nothing
  // to wait for.
  const fill = useSharedValue(1);
  useEffect(() => {
    const remainingMs = readyAt - performance.now();
    // A time in the past needs no animation, which is the case if no cooldown is running when the
    // card mounts.
    if (remainingMs <= 0) return;
    // Sets the starting point, so that a card mounted in the middle of a cooldown doesn't begin at
    // zero. With 4 of 10 seconds left the bar starts at 0.6 and takes 4 seconds to fill. If more
    // time is left than the cooldown lasts, it starts at 0.
    fill.value = Math.max(0, 1 - remainingMs / cooldownMs);
    // The bar shows how much of the cooldown is over, so it moves even with reduced motion.
    fill.value = withTiming(1, { duration: remainingMs, easing: Easing.linear, reduceMotion: ReduceMotion.Never });
  }, [readyAt, cooldownMs, fill]);
  // The veil has the full width of the button and is only scaled. Its transformOrigin lies on the
  // left edge, so it grows from left to right; with the default origin it would grow from the
  // middle.
  const veilStyle = useAnimatedStyle(() => ({ transform: [{ scaleX: fill.value }] }));
  return (
    <ScalePress disabled={!ready} onPress={onPress} style={styles.touch}>
      <AppGradient colors={ready ? RED : PALE} end={{ x: 1, y: 0 }} style={[styles.button, !ready && styles.resting]}>
        {ready ? null : <Animated.View style={[styles.veil, veilStyle]} />}
        <FitText minimumFontScale={0.75} style={[styles.buttonText, !ready && styles.restingText]}>
          {ready ? '✨  Dokun · tahtı kap' : '💫 Enerji doluyor…'}
        </FitText>
      </AppGradient>
    </ScalePress>
  );
}

/**
 * Without `moves` the ring keeps the fixed opacity from its style and stays 10 wide, just visible
 * around the dot of 8.
 */
const PulseDot = ({ moves }: { moves: boolean }) => (
  <View style={styles.dotBox}>
    <Animated.View style={[styles.dotRing, moves && PULSE]} />
    <View style={styles.dot} />
  </View>
);

const GROUND = ['#FFFFFF', '#FFF1EE'];
const RED = ['#F0473F', '#D9302A'];
const PALE = ['#F8CFC9', '#F3BDB6'];
/**
 * Each entry is the emoji, left and top. The emoji is also the React key, so it must not occur
 * twice. With boxes of 16 by 16, the centres lie about 61 from the middle of the throne and a
 * third of a turn apart, for example (58, -3) for the first. A moved spark would make the orbit
 * look uneven.
 */
const SPARKS = [
  ['✨', 50, -11],
  ['💗', 103, 80],
  ['🔥', -3, 80],
] as const;

/**
 * These animation styles are built once while the module loads, so renders reuse the same objects
 * and don't need to create them again.
 */
const ORBIT = endlessSpinStyle(4000);
/**
 * The glow lies inside the view that breathes, so the two scales multiply, up to 1.06 × 1.18 =
 * 1.25. Their different durations keep them from moving in step.
 */
const BREATH = backAndForthAnimation({ transform: [{ scale: 1 }] }, { transform: [{ scale: 1.06 }] }, 520);
const GLOW = backAndForthAnimation(
  { opacity: 0.35, transform: [{ scale: 1 }] },
  { opacity: 0.85, transform: [{ scale: 1.18 }] },
  900,
);
/** A flash around the avatar, as feedback for a touch that counted. */
const FLASH = bakedAnimation(460, (t) => {
  // The opacity rises to 1 during the first 40 % and then falls to 0: it is 0.5 at t = 0.2, 1 at
  // 0.4 and 0.5 again at 0.7. Both formulas give 1 at 0.4, so there is no jump. The divisors 0.4
  // and 0.6 are the lengths of the two parts and have to add up to 1.
  const strength = t < 0.4 ? t / 0.4 : (1 - t) / 0.6;
  return { opacity: strength, transform: [{ scale: 1 + 0.4 * outCubic(t) }] };
});
/**
 * At its largest the ring is 18 wide and fully transparent, so it seems to dissolve as it grows.
 */
const PULSE = backAndForthAnimation(
  { opacity: 0.55, transform: [{ scale: 1 }] },
  { opacity: 0, transform: [{ scale: 1.8 }] },
  900,
);

/**
 * Many sizes here depend on THRONE_SIZE = 116. The disc is centred by 12 + 92 + 12 and the
 * avatar's box by 21 + 74 + 21, so a new size means adjusting these offsets as well, and the
 * sparks. The status line reserves 34, two lines of 17, so the button below doesn't jump when the
 * text becomes shorter.
 */
const styles = StyleSheet.create({
  shadow: { borderRadius: 22, ...shadows.soft },
  card: { padding: 14, borderRadius: 22, borderWidth: 1, borderColor: '#FBD9D2' },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  pill: { paddingVertical: 5, paddingHorizontal: 11, borderRadius: 999, backgroundColor: '#FFE1DB' },
  pillText: { color: '#B3261E', fontSize: 12, fontWeight: '800' },
  live: { flexDirection: 'row', alignItems: 'center', gap: 5, backgroundColor: '#E8F7EF' },
  liveText: { color: '#1B7A4B', fontSize: 11, fontWeight: '700' },
  dotBox: { width: 10, height: 10, alignItems: 'center', justifyContent: 'center' },
  dotRing: { position: 'absolute', width: 10, height: 10, borderRadius: 5, backgroundColor: '#34C27B', opacity: 0.55 },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: '#22A565' },
  body: { flexDirection: 'row', alignItems: 'center', gap: 14, marginTop: 12 },
  copy: { flex: 1, gap: 6 },
  title: { color: colors.text, fontSize: 16, fontWeight: '800' },
  line: { minHeight: 34, color: colors.textMuted, fontSize: 12.5, lineHeight: 17 },
  winner: { color: colors.textMuted, fontSize: 11.5 },
  throne: { width: THRONE_SIZE, height: THRONE_SIZE, marginBottom: 6 },
  halo: {
    ...abs(0, 0, THRONE_SIZE, THRONE_SIZE),
    borderRadius: THRONE_SIZE / 2,
    backgroundColor: 'rgba(240, 71, 63, 0.07)',
  },
  disc: { ...abs(12, 12, 92, 92), borderRadius: 46, backgroundColor: '#FFFFFF' },
  spark: { position: 'absolute', width: 16, fontSize: 12, lineHeight: 16, textAlign: 'center' },
  holder: { ...abs(21, 21, 74, 74), alignItems: 'center', justifyContent: 'center' },
  glow: { ...abs(2, 2, 70, 70), borderRadius: 35, borderWidth: 3, opacity: 0.5 },
  flash: { borderColor: '#F2B33D' },
  nobody: {
    width: 62,
    height: 62,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 31,
    backgroundColor: '#FFE9E4',
  },
  nobodyText: { fontSize: 26, lineHeight: 34 },
  crown: { ...abs(45, 6, 26, 26), alignItems: 'center', justifyContent: 'center' },
  crownText: { fontSize: 17, lineHeight: 24 },
  prize: {
    position: 'absolute',
    bottom: -5,
    alignSelf: 'center',
    paddingVertical: 3,
    paddingHorizontal: 10,
    borderRadius: 999,
    borderWidth: 2,
    borderColor: '#FFFFFF',
    backgroundColor: '#F2B33D',
  },
  prizeText: { color: '#4A2F00', fontSize: 12, fontWeight: '900' },
  touch: { borderRadius: 14 },
  button: { height: 44, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 10, borderRadius: 14 },
  resting: { opacity: 0.92 },
  restingText: { color: '#8C1C13' },
  veil: {
    position: 'absolute',
    left: 0,
    right: 0,
    top: 0,
    bottom: 0,
    backgroundColor: 'rgba(255, 255, 255, 0.35)',
    transformOrigin: '0% 50%',
  },
  buttonText: { color: '#FFFFFF', fontSize: 14, fontWeight: '800' },
});
