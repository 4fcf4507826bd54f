/*
 * Draws the short messages on the table: a bubble with a player's bid or pass, and a pill with the
 * current status. The bubble pops up through a shared value of its own whenever its content
 * changes. The status arrives as ready content that is also read out, and its `kind` decides how
 * the pill looks.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo, type ReactNode, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { TableText } from '../../table/match/tableText';
import { WaitDots } from '../../table/match/WaitDots';
import { Avatar } from '../../ui/Avatar';
import { useReadOut } from '../../ui/useReadOut';
import { SuitIcon } from '../cards/suits';
import type { BatakGeometry, BubblePlace } from './geometry';
import { BATAK_BORDER_COLOR, centredContentStyle, GOLD_RAMP, INK_ON_GOLD, PALE_GOLD } from './look';
import { bidLabel, type StatusLineContent } from './tableTexts';

interface BidBubbleProps {
  p(u: number): number;
  place: BubblePlace;
  /** null for a pass. */
  value: number | null;
  /** Whether this is the highest bid. */
  high: boolean;
}

export const BidBubble = memo(function BidBubble({ p, place, value, high }: BidBubbleProps) {
  // Runs from 0, small and transparent, to 1, full size. The effect resets it to 0 first, since
  // otherwise a second pop would start at its end value and show no movement.
  const shown = useSharedValue(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: pops up for a new bid or pass, and again when outbid
  useEffect(() => {
    shown.value = 0;
    shown.value = withTiming(1, { duration: 260, easing: Easing.out(Easing.back(2)) });
    return () => cancelAnimation(shown);
  }, [value, high]);
  // `Easing.back` overshoots: the value peaks at about 1.13, which makes the scale about 1.05
  // before it settles at 1. Opacity has no use for values above 1, so it is clamped.
  const popping = useAnimatedStyle(() => ({
    opacity: Math.min(1, Math.max(0, shown.value)),
    transform: [{ scale: 0.6 + 0.4 * shown.value }],
  }));

  // `tail` and `anchorRight` are independent: the first picks the pointed corner, the second the
  // screen side from which `x` is measured.
  const { x, y, tail, anchorRight } = place;
  const onLeft = tail === 'left';
  // The computed key gives one lower corner a smaller radius than the rest, which forms the tail.
  // The bubble also scales from that corner, so it seems to grow out of it.
  const shape = {
    height: p(30),
    minWidth: p(36),
    paddingHorizontal: p(10),
    borderRadius: p(15),
    [onLeft ? 'borderBottomLeftRadius' : 'borderBottomRightRadius']: p(4),
  };
  // A pass is checked first, so it keeps its grey style even if `high` is set. Only null becomes
  // "Pas"; any number is shown as it is.
  const label = (
    <TableText
      size={p(value === null ? 14 : 16)}
      style={value === null ? styles.pass : high ? styles.onGold : styles.bid}
    >
      {value ?? 'Pas'}
    </TableText>
  );
  return (
    <Animated.View
      accessible
      accessibilityRole="text"
      accessibilityLabel={bidLabel({ value })}
      style={[
        styles.bubble,
        { top: y, transformOrigin: onLeft ? 'left bottom' : 'right bottom' },
        anchorRight ? { right: x } : { left: x },
        popping,
      ]}
    >
      {high && value !== null ? (
        <LinearGradient colors={GOLD_RAMP} style={[styles.word, styles.high, shape]}>
          {label}
        </LinearGradient>
      ) : (
        <View style={[styles.word, value === null ? styles.passGround : styles.bidGround, shape]}>{label}</View>
      )}
    </Animated.View>
  );
});

interface StatusPillProps {
  geo: BatakGeometry;
  status: StatusLineContent | null;
  decor: boolean;
}

export const StatusPill = memo(function StatusPill({ geo, status, decor }: StatusPillProps) {
  const { p, statusTop, statusRow } = geo;
  // Called before the check for a missing status, because a hook must run on every render.
  useReadOut(status?.spokenText);
  // The row stays mounted without a status; only the pill inside it comes and goes.
  return (
    <View style={[styles.statusRow, { ...statusRow, top: statusTop, height: p(28) }]}>
      {status ? <Pill p={p} status={status} decor={decor} /> : null}
    </View>
  );
});

/**
 * Chooses the layout by `status.kind`. The kinds with their own branch return early, and what
 * remains gets the gold pill.
 */
function Pill({ p, status, decor }: { p: BatakGeometry['p']; status: StatusLineContent; decor: boolean }) {
  const shape = { height: p(28), borderRadius: p(14), paddingHorizontal: p(12), gap: p(7) };
  const size = p(12);
  // Text shrinks to fit one line, because the pill may take at most 96% of the row and names can
  // be long.
  const line = (text: ReactNode, style?: object) => (
    <TableText size={size} numberOfLines={1} adjustsFontSizeToFit style={[styles.shrinks, style]}>
      {text}
    </TableText>
  );
  // The suit and the right part are both optional; the divider belongs to the right part, so it
  // never stands at the end alone.
  if (status.kind === 'hint') {
    return (
      <View style={[styles.pill, styles.dark, shape]}>
        {status.suit ? (
          <View style={[styles.suit, { width: p(18), height: p(18), borderRadius: p(9) }]}>
            <SuitIcon suit={status.suit} size={p(12)} />
          </View>
        ) : null}
        {line(status.left)}
        {status.right ? (
          <>
            <View style={[styles.divider, { height: p(14) }]} />
            {line(status.right, styles.pale)}
          </>
        ) : null}
      </View>
    );
  }
  // The smaller left padding fits the round avatar into the pill's round end: a height of 28 and
  // an avatar of 20 leave (28 - 20) / 2 = 4 on each side.
  if (status.kind === 'wait') {
    return (
      <View style={[styles.pill, styles.dark, shape, { paddingLeft: p(4) }]}>
        <Avatar uri={status.uri} gender={status.gender} size={p(20)} />
        {line(status.text)}
        <WaitDots size={p(4)} color="#C4B5FD" moves={decor} />
      </View>
    );
  }
  if (status.kind === 'warn') {
    return <View style={[styles.pill, styles.warn, shape]}>{line(status.text, styles.warnText)}</View>;
  }
  return (
    <LinearGradient colors={GOLD_RAMP} style={[styles.pill, styles.high, shape]}>
      {line(status.text, styles.onGold)}
    </LinearGradient>
  );
}

/**
 * The bubble and the status row ignore touches, so the cards and buttons they cover can still be
 * used.
 */
const styles = StyleSheet.create({
  bubble: { position: 'absolute', pointerEvents: 'none' },
  word: { ...centredContentStyle, boxShadow: '0px 4px 10px rgba(6, 2, 16, 0.4)' },
  bidGround: { backgroundColor: '#FFFDF7' },
  passGround: { backgroundColor: '#E2E8F0' },
  high: { boxShadow: '0px 0px 14px rgba(253, 230, 138, 0.55)' },
  bid: { color: '#5B21B6', fontWeight: '900' },
  pass: { color: '#475569' },
  onGold: { color: INK_ON_GOLD, fontWeight: '900' },
  shrinks: { flexShrink: 1 },
  pale: { color: PALE_GOLD },

  statusRow: { position: 'absolute', ...centredContentStyle, pointerEvents: 'none' },
  pill: { flexDirection: 'row', ...centredContentStyle, maxWidth: '96%' },
  dark: { backgroundColor: 'rgba(20, 9, 42, 0.9)', borderWidth: 1, borderColor: BATAK_BORDER_COLOR },
  suit: { ...centredContentStyle, backgroundColor: '#FFFFFF' },
  divider: { width: 1, backgroundColor: 'rgba(237, 233, 254, 0.3)' },
  warn: { backgroundColor: '#FEE2E2', borderWidth: 1, borderColor: '#FCA5A5' },
  warnText: { color: '#B91C1C' },
});
