/*
 * Draws the checkers, dice and board numbers of the table, and animates the dice. A checker is an
 * SVG shape filled by a gradient that has to be defined in the same Svg, and the link between the
 * two is an id built from a shared prefix. Dice share one face, which is drawn from paths computed
 * at load. Around it are an idle swing made of precomputed keyframes and a throw in which one
 * shared value drives the flight while a separate timer changes the face. Both dice motions are
 * scaled to the die's size, and the throw ends in the tilt of a resting die.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo, type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle, Defs, G, Path, RadialGradient, Rect, Stop, Text as SvgText } from 'react-native-svg';
import { animationDelayStyle, bakedAnimation, LOOP_FOREVER_STYLE } from '../../ui/bakedAnimation';
import type { Point } from './geometry';

/** The player's own checkers are always ivory, the opponent's navy. */
export const CHECKER = {
  ivory: {
    stops: ['#FFFFFF', '#F3E9D4', '#D2BD93'],
    stroke: '#A88C5A',
    ring: 'rgba(168, 128, 62, 0.55)',
    ringWidth: 1.5,
    text: '#5C3A1A',
  },
  navy: {
    stops: ['#546E9E', '#22365E', '#0E1830'],
    stroke: '#0A1222',
    ring: '#E85D4C',
    ringWidth: 2,
    text: '#FFFFFF',
  },
};

export const TV = {
  cream: '#FFF7EA',
  gold: '#FCD34D',
  goldSoft: '#FDE68A',
  navy: '#1B2A4A',
  coral: '#E85D4C',
  green: '#34D399',
  greenDark: '#059669',
};

/**
 * Sets both properties because Android draws views with a higher `elevation` on top, so `zIndex`
 * alone may not decide the order there.
 */
const layer = (order: number) => ({ zIndex: order, elevation: order });
/** Stacking order at the table. */
export const LAYER = { ghost: layer(20), fx: layer(40), modal: layer(60) };

/** Defines the gradients for every `CheckerShape` with the same `prefix` in the same Svg. */
export const CheckerDefs = memo(function CheckerDefs({ prefix = 'tv' }: { prefix?: string }) {
  // The ids are `prefix + side`, such as `tvivory`. `CheckerShape` builds the same string for its
  // fill, so change both together.
  return (
    <Defs>
      {(['ivory', 'navy'] as const).map((side) => (
        <RadialGradient key={side} id={prefix + side} cx="38%" cy="32%" fx="38%" fy="32%" r="75%">
          {CHECKER[side].stops.map((color, i) => (
            <Stop key={color} offset={[0, 0.55, 1][i]} stopColor={color} />
          ))}
        </RadialGradient>
      ))}
    </Defs>
  );
});

interface CheckerShapeProps {
  cx: number;
  cy: number;
  r: number;
  ivory: boolean;
  prefix?: string;
  shadow?: boolean;
}

/**
 * Measures are in units of r / 17. With r = 17, the body's radius is 16.5 and its outline is 1
 * wide, so the outer edge lies exactly at 17. The shadow is 2 units lower and thus extends beyond
 * `r`, so the Svg needs room below.
 */
export const CheckerShape = memo(function CheckerShape(props: CheckerShapeProps) {
  const { cx, cy, r, ivory, prefix = 'tv', shadow = true } = props;
  const unit = r / 17;
  const side = ivory ? 'ivory' : 'navy';
  const { stroke, ring, ringWidth } = CHECKER[side];
  return (
    <G>
      {shadow ? <Circle cx={cx} cy={cy + 2 * unit} r={r} fill="rgba(40, 20, 5, 0.38)" /> : null}
      <Circle cx={cx} cy={cy} r={r - unit / 2} fill={`url(#${prefix}${side})`} stroke={stroke} strokeWidth={unit} />
      <Circle cx={cx} cy={cy} r={11.5 * unit} fill="none" stroke={ring} strokeWidth={ringWidth * unit} />
    </G>
  );
});

/**
 * The checker fills the whole Svg, so a shadow would be cut off at the bottom. Each colour has its
 * own prefix, which keeps these ids apart from the default ones of a board.
 */
export function CheckerChip({ ivory, size = 14 }: { ivory: boolean; size?: number }) {
  const prefix = ivory ? 'chipI' : 'chipN';
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants">
      <Svg width={size} height={size}>
        <CheckerDefs prefix={prefix} />
        <CheckerShape cx={size / 2} cy={size / 2} r={size / 2} ivory={ivory} prefix={prefix} shadow={false} />
      </Svg>
    </View>
  );
}

/**
 * Pip coordinates lie 6.5 to either side of the centre, 15, so a face is symmetrical.
 */
const LOW = 8.5;
const MIDDLE = 15;
const HIGH = 21.5;
const DIAGONAL = [
  [LOW, LOW],
  [HIGH, HIGH],
];
const CORNERS = [...DIAGONAL, [HIGH, LOW], [LOW, HIGH]];
/** Positions of each value's pips on a face of 30 × 30. */
const PIPS: Record<number, number[][]> = {
  1: [[MIDDLE, MIDDLE]],
  2: DIAGONAL,
  3: [...DIAGONAL, [MIDDLE, MIDDLE]],
  4: CORNERS,
  5: [...CORNERS, [MIDDLE, MIDDLE]],
  6: [...CORNERS, [LOW, MIDDLE], [HIGH, MIDDLE]],
};
const PIP_RADIUS = 2.7;
/**
 * Draws each pip as two half circles, because an SVG arc that ends where it starts draws nothing.
 * The centre pip starts at x = 12.3, goes 5.4 to the right and comes back. A value without pips
 * gives an empty list.
 */
const pipPath = (value: number) =>
  (PIPS[value] ?? []).map(
    ([x, y]) =>
      `M${x - PIP_RADIUS} ${y}a${PIP_RADIUS} ${PIP_RADIUS} 0 1 0 ${2 * PIP_RADIUS} 0a${PIP_RADIUS} ${PIP_RADIUS} 0 1 0 ${-2 * PIP_RADIUS} 0Z`,
  );
/**
 * Index 0 is an empty face, so that a die's value can be used directly as the index.
 */
const FACE_PATHS = [0, 1, 2, 3, 4, 5, 6].map((value) => pipPath(value).join(''));

interface BoardNumberProps extends Point {
  value: number;
  size: number;
  color: string;
  bold?: boolean;
}

/** A number on the board, centred on `x` and `y`. */
export const BoardNumber = ({ x, y, value, size, color, bold = true }: BoardNumberProps) => (
  <SvgText
    x={x}
    y={y + 0.36 * size}
    fontFamily="sans-serif"
    fontSize={size}
    fontWeight={bold ? '800' : '600'}
    textAnchor="middle"
    fill={color}
  >
    {value}
  </SvgText>
);

interface DieFaceProps {
  value: number;
  size: number;
  navy?: boolean;
}

/**
 * The corner radius is 7/30 of the side, in the same proportions as the 30 × 30 view box of the
 * pips. A value outside 1 to 6 gives a blank die.
 */
export function DieFace({ value, size, navy = false }: DieFaceProps) {
  return (
    <View style={[styles.dieShadow, { width: size, height: size, borderRadius: (size * 7) / 30 }]}>
      <LinearGradient
        colors={navy ? ['#3A5283', '#1B2A4A'] : ['#FFFFFF', '#EDE3CF']}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 1 }}
        style={[styles.die, navy && styles.navyDie, { borderRadius: (size * 7) / 30 }]}
      >
        <Svg width={size} height={size} viewBox="0 0 30 30" style={styles.pips}>
          <Path d={FACE_PATHS[value] ?? ''} fill={navy ? '#FFFFFF' : TV.navy} />
        </Svg>
      </LinearGradient>
    </View>
  );
}

export const DiceIcon = ({ size = 18, color = '#FFFFFF' }: { size?: number; color?: string }) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Rect x={3} y={3} width={18} height={18} rx={4.5} fill="none" stroke={color} strokeWidth={2} />
    {[8.5, 12, 15.5].map((at) => (
      <Circle key={at} cx={at} cy={at} r={1.5} fill={color} />
    ))}
  </Svg>
);

/** Tilt of a resting die, in degrees: dice never lie quite straight. */
const restTilt = (index: number) => (index % 2 === 0 ? -10 : 8);

interface IdleDieProps {
  value: number;
  size: number;
  index: number;
  decor: boolean;
}

const SWING_MS = 520;
const SWING_REST_MS = 600;
/** Animations for the two dice. Each die swings to one side and back, and then pauses. */
const SWINGS = [0, 1].map((index) =>
  bakedAnimation(
    2 * SWING_MS + SWING_REST_MS,
    (t) => {
      // The swing takes up the first 1040 of 1640 ms. From t ≈ 0.63 on, progress stays at 2, which
      // makes the pause.
      const progress = Math.min(2, (t * (2 * SWING_MS + SWING_REST_MS)) / SWING_MS);
      // Turns progress 0, 1, 2 into 0, 1, 0, slowing down at both ends so that the die doesn't
      // jerk when it turns back.
      const swing = (1 - Math.cos(Math.PI * progress)) / 2;
      // The first die turns from −16° to −4° and back. It is highest, by 10% of its side, halfway
      // through each swing, and is down again at both ends.
      return {
        transform: [
          { translateY: `${-10 * Math.sin(Math.PI * swing)}%` },
          { rotate: `${restTilt(index) - 6 + 12 * swing}deg` },
        ],
      };
    },
    40,
  ),
);

/** A die that invites the player to throw it. */
export function IdleDie({ value, size, index, decor }: IdleDieProps) {
  const restStyle = { transform: [{ translateY: -size / 10 }, { rotate: `${restTilt(index)}deg` }] };
  const swinging = [SWINGS[index % 2], animationDelayStyle(index * 140), LOOP_FOREVER_STYLE];
  return (
    <Animated.View style={[{ width: size, height: size }, decor ? swinging : restStyle]}>
      <View style={[styles.glow, { borderRadius: (size * 9) / 30 }]} />
      <DieFace value={value} size={size} />
    </Animated.View>
  );
}

// Keyframes of a throw, with positions in thirtieths of a die's side. The first die comes from above, the second from
// below.
const THROW_AT = [0, 0.34, 0.56, 0.7, 0.84, 1];
const THROW_SCALE = [0.55, 1.1, 0.95, 1.06, 0.99, 1];
/**
 * Each list needs one entry per time in `THROW_AT`. The last turns, −10 and 8, equal `restTilt`,
 * so a thrown die ends up lying like one that never tumbled.
 */
const THROWS = [
  { x: [-150, -46, 7, -3, 1, 0], y: [-100, 8, -16, 0, -3, 0], turn: [-560, -230, -40, -16, -8, -10] },
  { x: [-110, -24, 9, -2, 1, 0], y: [90, -6, -13, 0, -2, 0], turn: [500, 200, 34, 13, 9, 8] },
];
/**
 * The notices also use this time to hold back a toast about the dice until the throw is over.
 */
export const DICE_THROW_MS = 1050;
const NEXT_DIE_MS = 90;
const FACE_MS = 72;
/** How long the face keeps changing. */
const TUMBLE_MS = 8 * FACE_MS;

interface RollingDieProps {
  value: number;
  size: number;
  index: number;
  /** Whether the die has been played. */
  used?: boolean;
  navy?: boolean;
  /** Whether the die tumbles when it first appears. Later changes have no effect. */
  roll: boolean;
}

/**
 * The style for a played die is on the outer view, because its scale would otherwise replace the
 * tilt or the flight, which are transforms too.
 */
export function RollingDie({ value, size, index, used = false, navy, roll }: RollingDieProps) {
  const spokenText = `Zar ${value}${used ? ', oynandı' : ''}`;
  // Keeps the first value, so that a change of `roll` during the flight doesn't swap the tumbling
  // die for a resting one. Another tumble needs a newly mounted die.
  const [tumbles] = useState(roll);
  const restStyle = { transform: [{ rotate: `${restTilt(index)}deg` }] };
  return (
    <View accessible accessibilityLabel={spokenText} style={used && styles.used}>
      {tumbles ? (
        <TumblingDie value={value} size={size} index={index} navy={navy} />
      ) : (
        <View style={restStyle}>
          <DieFace value={value} size={size} navy={navy} />
        </View>
      )}
    </View>
  );
}

function TumblingDie({ value, size, index, navy }: Omit<RollingDieProps, 'roll' | 'used'>) {
  const face = useTumblingFace(value, index);
  const progress = useSharedValue(0);
  useEffect(() => {
    // Time runs linearly because the keyframes already contain the acceleration and the bounces.
    progress.value = withDelay(index * NEXT_DIE_MS, withTiming(1, { duration: DICE_THROW_MS, easing: Easing.linear }));
    return () => cancelAnimation(progress);
  }, [index, progress]);
  const flying = useThrow(progress, size, index);
  return (
    <Animated.View style={flying}>
      <DieFace value={face} size={size} navy={navy} />
    </Animated.View>
  );
}

/**
 * Scales the keyframes to the die: at size 45, an x of −150 becomes −225. The translations come
 * before the rotation, so the path follows the table's axes and not those of the spinning die. The
 * die fades in during the first 12% of the flight.
 */
function useThrow(progress: SharedValue<number>, size: number, index: number) {
  const { x, y, turn } = THROWS[index % 2];
  const unit = size / 30;
  return useAnimatedStyle(() => {
    const t = progress.value;
    return {
      opacity: Math.min(1, t / 0.12),
      transform: [
        { translateX: unit * interpolate(t, THROW_AT, x) },
        { translateY: unit * interpolate(t, THROW_AT, y) },
        { rotate: `${interpolate(t, THROW_AT, turn)}deg` },
        { scale: interpolate(t, THROW_AT, THROW_SCALE) },
      ],
    };
  });
}

/** Returns changing faces while the die tumbles, and finally the value thrown. */
function useTumblingFace(value: number, index: number) {
  // The value is fixed at mounting, so a later `value` neither restarts the tumbling nor changes
  // the result.
  const [thrown] = useState(value);
  // Starts on a face other than the one thrown: for a 3, the first die shows 4 and the second 1.
  const [face, setFace] = useState(((value + index * 3) % 6) + 1);
  useEffect(() => {
    const delay = index * NEXT_DIE_MS;
    // The tumbling ends after a fixed time, not after a fixed number of faces. Otherwise, a busy phone could show the
    // value after the text about the throw.
    const landsAt = performance.now() + delay + TUMBLE_MS;
    // Stays undefined until the delay is over. The cleanup may run before that, and
    // `clearInterval` ignores undefined.
    let interval: ReturnType<typeof setInterval> | undefined;
    const timer = setTimeout(() => {
      interval = setInterval(() => {
        const isLast = performance.now() >= landsAt;
        if (isLast) clearInterval(interval);
        const skipped = Math.floor(Math.random() * 4);
        // Moves on by 2 to 5 faces, so the same face never appears twice in a row before the last
        // tick: from 5 with nothing skipped, it goes to 1.
        setFace((now) => (isLast ? thrown : ((now + 1 + skipped) % 6) + 1));
      }, FACE_MS);
    }, delay);
    return () => {
      clearTimeout(timer);
      clearInterval(interval);
    };
  }, [thrown, index]);
  return face;
}

/**
 * Has the size, corners and tilt of a resting die, so that a die put in its place covers it
 * exactly.
 */
export const DieSlot = ({ size, index }: { size: number; index: number }) => (
  <View
    style={[
      styles.slot,
      { width: size, height: size, borderRadius: (size * 7) / 30, transform: [{ rotate: `${restTilt(index)}deg` }] },
    ]}
  />
);

/** Centres its child on `x` and `y`. */
export const CentredAt = ({ x, y, size, children }: { x: number; y: number; size: number; children: ReactNode }) => (
  <View style={[styles.centred, { left: x - size / 2, top: y - size / 2, width: size, height: size }]}>{children}</View>
);

const styles = StyleSheet.create({
  dieShadow: { boxShadow: '0px 3px 5px rgba(30, 14, 2, 0.45)' },
  die: { flex: 1 },
  navyDie: { borderWidth: 1, borderColor: 'rgba(232, 93, 76, 0.55)' },
  pips: { position: 'absolute', left: 0, top: 0 },
  used: { opacity: 0.36, transform: [{ scale: 0.9 }] },
  glow: {
    position: 'absolute',
    left: -4,
    top: -4,
    right: -4,
    bottom: -4,
    borderWidth: 2,
    borderColor: 'rgba(253, 230, 138, 0.85)',
    backgroundColor: 'rgba(252, 211, 77, 0.14)',
    boxShadow: '0px 0px 12px rgba(252, 211, 77, 0.55)',
  },
  slot: { borderWidth: 1.5, borderStyle: 'dashed', borderColor: 'rgba(92, 58, 26, 0.45)' },
  centred: { position: 'absolute', pointerEvents: 'none' },
});
