import { type ReactNode, startTransition, useEffect, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { Easing } from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { useGameSession } from '../../core/service/gameSession';
import { RaysSvg } from '../../economy/RaysSvg';
import { Avatar } from '../../ui/Avatar';
import { animationDelayStyle, bakedAnimation, endlessSpinStyle, FILL_BACKWARDS_STYLE } from '../../ui/bakedAnimation';
import { Text } from '../../ui/boxedText';
import { useDecorReduced, useScreenActive } from '../../ui/reducedMotion';
import { textColorOn } from '../../ui/textColorOn';
import { type MatchWithPlayers, seatFace } from './seatNames';

interface EndHeadingProps {
  outcome: unknown;
  background: string;
  text: string;
  subtitle?: string;
  /** Seats that have won, or that share a draw. Empty if there is no space for their avatars. */
  seats: readonly number[];
  /** Whether to use smaller avatars, to leave space for the rows. */
  low: boolean;
  /** Whether the heading is beside the rest of the card instead of above it. */
  beside: boolean;
}

/** The heading of the end card: the result, and the avatars of `seats`, or of the first ones if many have won. */
export function EndHeading({ outcome, background, text, subtitle, seats, low, beside }: EndHeadingProps) {
  const reduced = useDecorReduced();
  const faceOf = useSeatFaceLookup();
  const hasWon = outcome === 'win';
  const ink = { color: hasWon ? textColorOn(background) : '#FFFFFF' };
  const size = seats.length > 2 ? 40 : low ? 48 : seats.length > 1 ? 56 : 72;
  return (
    <View style={[styles.heading, beside && styles.beside, { backgroundColor: background }]}>
      {seats.length > 0 ? (
        <View style={styles.faces}>
          {hasWon ? (
            <RenderLater after={120}>
              <Rays />
            </RenderLater>
          ) : null}
          <Animated.View style={[styles.row, !reduced && POP_IN]}>
            {(outcome === 'draw' ? seats : seats.slice(0, MAX_SHOWN_WINNERS)).map((seat) => (
              <View key={seat} style={[styles.ring, seats.length > 1 && styles.overlapping]}>
                <Avatar {...faceOf(seat)} size={size} />
                {outcome === 'draw' ? null : <Crown over={size} />}
              </View>
            ))}
          </Animated.View>
        </View>
      ) : null}
      <FadeInLater after={80}>
        <Text accessibilityRole="header" style={[styles.title, ink]}>
          {text}
        </Text>
        {/* In Gece Köyü, the subtitle of a draw is the same word as the heading. */}
        {subtitle && subtitle !== text ? <Text style={[styles.subtitle, ink]}>{subtitle}</Text> : null}
      </FadeInLater>
    </View>
  );
}

/** Returns a function that returns the avatar for a seat. */
export function useSeatFaceLookup() {
  const view = useGameSession((state) => state.view) as Partial<
    Record<'players' | 'seats', MatchWithPlayers['players']>
  > | null;
  const roster = useGameSession((state) => state.roster);
  const players = view?.players ?? view?.seats ?? [];
  return (seat: number) => seatFace({ players }, roster, seat);
}

const MAX_SHOWN_WINNERS = 5;
const RAYS_SIZE = 440;

function Rays() {
  const isActive = useScreenActive();
  return (
    <Animated.View style={[styles.rays, isActive && endlessSpinStyle(24_000)]}>
      <RaysSvg id="end-rays" size={RAYS_SIZE} color="#FFFFFF" opacity={0.32} />
    </Animated.View>
  );
}

function Crown({ over }: { over: number }) {
  const width = Math.round(0.34 * over + 10);
  return (
    <View style={[styles.crown, { top: -0.45 * width }]}>
      <Svg width={width} height={0.75 * width} viewBox="0 0 32 24">
        <Path d={CROWN_PATH} fill="#FFD35E" stroke="#8A5A12" strokeWidth={1.6} strokeLinejoin="round" />
        <Path d="M6.6 18.4H25.4" stroke="#E0453A" strokeWidth={2.6} strokeLinecap="round" />
      </Svg>
    </View>
  );
}

const CROWN_PATH = 'M4.5 21.5 2 7.5 9.2 12 16 2.5 22.8 12 30 7.5 27.5 21.5Q16 23.6 4.5 21.5Z';

const overshoot = Easing.back(1.8);
const POP_IN = [
  bakedAnimation(420, (t) => {
    const p = 1 - overshoot(1 - t);
    return { opacity: Math.min(1, 4 * t), transform: [{ scale: 0.5 + 0.5 * p }] };
  }),
  FILL_BACKWARDS_STYLE,
];

const FADE_IN = bakedAnimation(320, (t) => {
  const p = 1 - (1 - t) ** 3;
  return { opacity: p, transform: [{ translateY: 14 * (1 - p) }] };
});

interface FadeInLaterProps {
  after: number;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Fades a part of the card in after a delay. With different delays, the parts appear one after another. */
export function FadeInLater({ after, style, children }: FadeInLaterProps) {
  const reduced = useDecorReduced();
  return (
    <Animated.View style={[style, !reduced && [FADE_IN, FILL_BACKWARDS_STYLE, animationDelayStyle(after)]]}>
      {children}
    </Animated.View>
  );
}

interface RenderLaterProps {
  after: number;
  children: ReactNode;
}

/** Renders its children after a delay. Rendering the whole card at once would drop frames. */
export function RenderLater({ after, children }: RenderLaterProps) {
  const [isDue, setDue] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => startTransition(() => setDue(true)), after);
    return () => clearTimeout(timer);
  }, [after]);
  return isDue ? children : null;
}

const GOLD = '#FFE08A';
/** How far the card's body, with its rounded corners, overlaps the heading. */
export const END_HEADING_OVERLAP = 24;

const styles = StyleSheet.create({
  heading: {
    alignItems: 'center',
    gap: 6,
    overflow: 'hidden',
    borderTopLeftRadius: 24,
    borderTopRightRadius: 24,
    paddingTop: 26,
    paddingHorizontal: 18,
    paddingBottom: 14 + END_HEADING_OVERLAP,
  },
  beside: {
    width: 220 + END_HEADING_OVERLAP,
    justifyContent: 'center',
    borderTopRightRadius: 0,
    borderBottomLeftRadius: 24,
    paddingBottom: 18,
    paddingLeft: 12,
    paddingRight: 12 + END_HEADING_OVERLAP,
  },
  faces: { alignItems: 'center', justifyContent: 'center' },
  row: { maxWidth: 184, flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center' },
  rays: { position: 'absolute', width: RAYS_SIZE, height: RAYS_SIZE, pointerEvents: 'none' },
  ring: {
    borderWidth: 3,
    borderColor: GOLD,
    borderRadius: 999,
    backgroundColor: GOLD,
    boxShadow: '0 0 18px rgba(255,224,138,0.55)',
  },
  overlapping: { marginHorizontal: -6, marginTop: -2 },
  crown: { position: 'absolute', alignSelf: 'center' },
  title: { fontSize: 28, lineHeight: 34, fontWeight: '900', textAlign: 'center' },
  subtitle: { fontSize: 14, lineHeight: 18, fontWeight: '600', textAlign: 'center', opacity: 0.86 },
});
