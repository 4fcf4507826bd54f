import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { internalStoreState } from '../../core/store/internalStoreState';
import { onAppActive } from '../../platform/appState';
import { clamp01, mix } from '../../ui/easing';
import { FitText } from '../../ui/FitText';
import { CountdownNumber, MotionPulse } from '../../ui/motion';
import { T } from '../../ui/tableTokens';
import { useReadOut } from '../../ui/useReadOut';
import type { LayoutFrame } from './layout';
import { TURN_SECONDS, type TurnKeyFields, turnKeyOf } from './rules/turn';

/**
 * Returns when the turn ends, on the phone's monotonic clock. The time of day can't be used, because the player may
 * change it during a turn. If the match's host sets no deadline, the turn begins at the first call.
 */
export function turnDeadline(
  game: TurnKeyFields & { online?: boolean; turnDeadline?: number | null },
  now: number = performance.now(),
): number {
  if (game.online && game.turnDeadline) return game.turnDeadline;
  const key = turnKeyOf(game);
  if (internalStoreState.lastTurn?.key !== key) internalStoreState.lastTurn = { key, startedAt: now };
  return internalStoreState.lastTurn.startedAt + TURN_SECONDS * 1000;
}

export const secondsLeft = (deadline: number, now: number = performance.now()): number =>
  Math.max(0, Math.ceil((deadline - now) / 1000));

const TICK_MS = 250;
const WARNING_SECONDS = 10;
const LATE_COLOR = '#FF8A7A';

export interface TurnClockProps {
  /** Whether the clock runs. */
  active: boolean;
  turnKey: string;
  deadline: number;
  /** Called when the time runs out. */
  onTimeout: () => void;
  label?: string;
  /** Whether it is the player's own turn. */
  mine?: boolean;
  warn?: boolean;
  statusFrame: LayoutFrame;
  statusAlign?: 'start' | 'end';
  secondsFrame: LayoutFrame;
  barFrame: LayoutFrame;
}

/** Shows whose turn it is. While `active`, also shows the seconds left and a bar that runs empty. */
export function TurnClock(props: TurnClockProps) {
  const { active, label, mine = false, warn = false, statusFrame, secondsFrame, barFrame } = props;
  const seconds = useSecondsLeft(props);
  // Reads out only the player's own turn, and the time left only once. Anything more would interrupt a screen reader
  // that is going through the player's tiles.
  useReadOut(mine && label);
  useReadOut(mine && active && seconds > 0 && seconds <= WARNING_SECONDS && `${WARNING_SECONDS} saniyen kaldı`);
  const late = active && seconds >= 1 && seconds <= 5;
  const pillStyle = mine ? (warn ? styles.warned : styles.mine) : null;
  const end = props.statusAlign === 'end' && styles.end;
  return (
    <>
      <View style={[styles.status, position(statusFrame), end]}>
        {label ? (
          <View style={[styles.pill, pillStyle]}>
            {mine ? <View style={[styles.dot, warn && styles.warnedDot]} /> : null}
            <FitText allowFontScaling={false} style={[styles.label, mine && styles.mineLabel]}>
              {label}
            </FitText>
          </View>
        ) : null}
      </View>
      <View style={[styles.seconds, position(secondsFrame)]}>
        {late && seconds <= 3 ? (
          <CountdownNumber value={seconds} style={[styles.number, styles.late]} />
        ) : (
          <Text allowFontScaling={false} style={[styles.number, late && styles.late]}>
            {active ? seconds : '—'}
          </Text>
        )}
      </View>
      <MotionPulse active={active} style={[styles.bar, position(barFrame)]}>
        <View style={styles.track}>
          <TimerFill pct={active ? Math.max(0, seconds / TURN_SECONDS) : 0} />
        </View>
      </MotionPulse>
    </>
  );
}

const position = ({ x, y, w, h }: LayoutFrame) => ({ left: x, top: y, width: w, height: h });

function useSecondsLeft({ active, turnKey, deadline, onTimeout }: TurnClockProps): number {
  const [counted, setCounted] = useState(() => ({ deadline, seconds: secondsLeft(deadline) }));
  const timedOut = useRef<string | null>(null);

  useEffect(() => {
    const count = () => {
      const seconds = secondsLeft(deadline);
      setCounted((before) =>
        before.seconds === seconds && before.deadline === deadline ? before : { deadline, seconds },
      );
    };
    count();
    if (!active) return;
    const tick = setInterval(count, TICK_MS);
    const unsubscribe = onAppActive(count);
    return () => {
      clearInterval(tick);
      unsubscribe();
    };
  }, [active, deadline]);

  // Right after a new turn has begun, `counted` still has the seconds of the previous turn. If those are 0, they must
  // not end the new turn.
  const isCurrent = counted.deadline === deadline;
  useEffect(() => {
    if (!isCurrent || !active || counted.seconds > 0 || timedOut.current === turnKey) return;
    timedOut.current = turnKey;
    onTimeout();
  }, [isCurrent, active, counted.seconds, turnKey, onTimeout]);

  return isCurrent ? counted.seconds : secondsLeft(deadline);
}

// Animate the colour together with the length. Otherwise, if much of the time is suddenly gone, the bar would turn red
// while it is still long.
const ANIMATED_PROPERTIES: ('transform' | 'backgroundColor')[] = ['transform', 'backgroundColor'];

/**
 * A new turn quickly refills the bar. When the number of seconds left changes, the bar takes a whole second to shrink,
 * so that it doesn't move in jumps.
 */
const REFILL = {
  transitionProperty: ANIMATED_PROPERTIES,
  transitionDuration: 260,
  transitionTimingFunction: 'ease-out',
} as const;
const DRAIN = {
  transitionProperty: ANIMATED_PROPERTIES,
  transitionDuration: 1000,
  transitionTimingFunction: 'linear',
} as const;

/**
 * The filled part of the bar. It shrinks throughout the player's turn, so it uses a transition. Setting its length in
 * each frame would keep the phone busy all that time.
 */
function TimerFill({ pct }: { pct: number }) {
  const [shown, setShown] = useState({ pct, move: REFILL as typeof REFILL | typeof DRAIN });
  if (pct !== shown.pct) setShown({ pct, move: pct > shown.pct ? REFILL : DRAIN });
  const style = { transform: [{ scaleX: clamp01(pct) }], backgroundColor: timerColor(pct) };
  return <Animated.View style={[styles.fill, style, shown.move]} />;
}

const RED = [0xe8, 0x5d, 0x4c];
const AMBER = [0xf5, 0xa5, 0x24];
const GOLD = [0xf5, 0xc5, 0x42];

/** Returns gold while at least 45% of the time is left, then fades through amber to red. */
export function timerColor(share: number): string {
  const [from, to, t] = share < 0.2 ? [RED, AMBER, share / 0.2] : [AMBER, GOLD, (share - 0.2) / 0.25];
  return `rgb(${from.map((channel, i) => Math.round(mix(channel, to[i], clamp01(t)))).join(', ')})`;
}

const styles = StyleSheet.create({
  status: { position: 'absolute', alignItems: 'flex-start', justifyContent: 'center', pointerEvents: 'none' },
  end: { alignItems: 'flex-end' },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    maxWidth: '100%',
    height: 24,
    paddingHorizontal: 10,
    borderRadius: 12,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: T.panelBorder,
    backgroundColor: T.panel,
  },
  mine: { borderColor: T.gold, backgroundColor: T.goldSoft },
  warned: { borderColor: T.coral, backgroundColor: T.coralSoft },
  dot: { width: 7, height: 7, borderRadius: 4, backgroundColor: T.gold },
  warnedDot: { backgroundColor: T.coral },
  label: { flexShrink: 1, color: T.textMuted, fontSize: 11, fontWeight: '800', letterSpacing: 0.3 },
  mineLabel: { color: '#FFFFFF', fontWeight: '900' },
  seconds: { position: 'absolute', alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
  number: { color: '#FFFFFF', fontSize: 19, lineHeight: 23, fontWeight: '900', fontVariant: ['tabular-nums'] },
  late: { color: LATE_COLOR },
  bar: { position: 'absolute', pointerEvents: 'none' },
  track: { flex: 1, overflow: 'hidden', borderRadius: 4, backgroundColor: 'rgba(0, 0, 0, 0.38)' },
  fill: { flex: 1, transformOrigin: 'left' },
});
