/*
 * Shows the direction of play in two forms, a small label with words and an oval ring with arrows.
 * Both depend on `dir` alone for the direction. When it changes, the ring's arrows turn around at
 * once, and `usePulseOnReverse` runs a shared value that briefly enlarges the ring and flashes a
 * second oval over it.
 */
import { memo, useEffect, useId, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { Easing, interpolate, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import Svg, { Defs, Ellipse, Path, RadialGradient, Stop } from 'react-native-svg';
import { TableText } from '../../table/match/tableText';
import { IGNORE_REDUCED_MOTION } from './motion';

const PINK = '#F0ABFC';

interface DirectionLabelProps {
  /**
   * 1 means clockwise, -1 counterclockwise.
   */
  dir: 1 | -1;
  k: number;
}

/**
 * The icon is drawn once, for clockwise play, and mirrored for the other direction. The wrapper is
 * a single accessible element, so a screen reader reads its full label instead of the short text.
 */
export const DirectionLabel = memo(function DirectionLabel({ dir, k }: DirectionLabelProps) {
  const isClockwise = dir === 1;
  const text = isClockwise ? 'Saat yönü' : 'Ters yön';
  return (
    <View
      accessible
      accessibilityRole="text"
      accessibilityLabel={`Oyun yönü: ${isClockwise ? 'saat yönü' : 'ters yön'}`}
      style={[styles.label, { height: 22 * k, borderRadius: 11 * k, paddingHorizontal: 9 * k, gap: 5 * k }]}
    >
      <Svg
        width={12 * k}
        height={12 * k}
        viewBox="0 0 24 24"
        style={isClockwise ? undefined : { transform: [{ scaleX: -1 }] }}
      >
        <Path
          d="M20 12A8 8 0 1 1 17.7 6.3M18.2 1.6V6.8H13"
          fill="none"
          stroke={PINK}
          strokeWidth={2.6}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </Svg>
      <TableText size={10.5 * k} style={[styles.words, { lineHeight: 12 * k }]}>
        {text}
      </TableText>
    </View>
  );
});

interface DirectionRingProps {
  /** `width` and `height` are in points. `unit` is the size of one unit of the drawing, also in points. */
  width: number;
  height?: number;
  /**
   * By default, the drawing is 290 units wide, whatever the width in points. For an oval of
   * another shape, pass `height` and `unit`: a width of 580 with a unit of 1 gives a drawing 580
   * units wide, whose arrows and lines keep their size.
   */
  unit?: number;
  /** Leaves out the arrows at the top and bottom. */
  sidesOnly?: boolean;
  dir: 1 | -1;
  /**
   * Only shortens the pulse, from 700 to 300 ms. The drawing stays the same.
   */
  lite: boolean;
}

/**
 * Distance in units from the edge of the drawing to the oval's line. The arrows use it too, which
 * puts them on the line, and it keeps them and the 8-unit stroke from being cut off.
 */
const EDGE_INSET = 15;
const round = (value: number) => Number(value.toFixed(2));

/** The oval that shows the direction of play. It pulses when the direction changes. */
export const DirectionRing = memo(function DirectionRing({
  width,
  height = (width * 266) / 290,
  unit = width / 290,
  sidesOnly = false,
  dir,
  lite,
}: DirectionRingProps) {
  // Each ring needs its own gradient id. React's ids can contain characters that don't work inside
  // `url(#…)`, so these are removed.
  const id = useId().replace(/\W/g, '');
  const W = round(width / unit);
  const H = round(height / unit);
  const oval = { cx: W / 2, cy: H / 2, rx: W / 2 - EDGE_INSET, ry: H / 2 - EDGE_INSET };
  const line = { ...oval, fill: 'none', stroke: PINK };
  // Shared by both drawings, so that the flash lies exactly on the ring.
  const drawing = { width, height, viewBox: `0 0 ${W} ${H}` };

  const pulse = usePulseOnReverse(dir, lite ? 300 : 700);
  // The scale is 1 at both ends of the run, so the ring rests at its normal size and only swells
  // in between, to 1.06 at 0.35.
  const pulseStyle = useAnimatedStyle(() => ({
    transform: [{ scale: interpolate(pulse.value, [0, 0.35, 1], [1, 1.06, 1]) }],
  }));
  const flashStyle = useAnimatedStyle(() => ({ opacity: interpolate(pulse.value, [0, 0.3, 1], [0, 1, 0]) }));

  /** Positions of the arrows, and their rotations for clockwise play. */
  const arrows = [
    { x: W - EDGE_INSET, y: H / 2, turn: 90 },
    { x: EDGE_INSET, y: H / 2, turn: 270 },
    ...(sidesOnly
      ? []
      : [
          { x: W / 2, y: EDGE_INSET, turn: 0 },
          { x: W / 2, y: H - EDGE_INSET, turn: 180 },
        ]),
  ];
  // Unrotated, an arrow points right, which is clockwise at the top of the oval. The one on the
  // right is turned by 90 degrees and points down. For the other direction, 180 is added, so it
  // points up at 270.
  return (
    <Animated.View style={[styles.still, { width, height }, pulseStyle]}>
      <Svg {...drawing}>
        <Defs>
          <RadialGradient id={id} cx="50%" cy="50%" r="50%">
            <Stop offset={0} stopColor="#C026D3" stopOpacity={0.12} />
            <Stop offset={1} stopColor="#081022" stopOpacity={0.3} />
          </RadialGradient>
        </Defs>
        <Ellipse {...line} fill={`url(#${id})`} strokeOpacity={0.16} />
        <Ellipse {...line} strokeOpacity={0.12} strokeWidth={8} />
        <Ellipse {...line} strokeOpacity={0.6} strokeWidth={2} strokeLinecap="round" strokeDasharray={[1, 9]} />
        {arrows.map(({ x, y, turn }) => (
          <Path
            key={turn}
            transform={`translate(${round(x)} ${round(y)}) rotate(${dir === 1 ? turn : turn + 180})`}
            d="M-6 -6L1 0L-6 6"
            fill="none"
            stroke={PINK}
            strokeWidth={2.6}
            strokeLinecap="round"
            strokeLinejoin="round"
          />
        ))}
      </Svg>
      <Animated.View style={[StyleSheet.absoluteFill, flashStyle]}>
        <Svg {...drawing}>
          <Ellipse {...line} strokeOpacity={0.55} strokeWidth={8} />
        </Svg>
      </Animated.View>
    </Animated.View>
  );
});

/** Returns a value that runs from 0 to 1 at each change of direction, and otherwise stays at 1. */
function usePulseOnReverse(dir: 1 | -1, duration: number) {
  // Starts at the end of the run, so that the ring doesn't pulse when it first appears.
  const pulse = useSharedValue(1);
  const shownDir = useRef(dir);
  // The effect also runs when `duration` changes. Comparing with the last direction shown keeps
  // that from starting a pulse.
  useEffect(() => {
    if (shownDir.current === dir) return;
    shownDir.current = dir;
    // Without this reset, the animation would run from 1 to 1 and show nothing. It also restarts a
    // pulse that a second reversal interrupts.
    pulse.value = 0;
    pulse.value = withTiming(1, { duration, easing: Easing.out(Easing.cubic), reduceMotion: IGNORE_REDUCED_MOTION });
  }, [dir, duration, pulse]);
  return pulse;
}

const styles = StyleSheet.create({
  still: { pointerEvents: 'none' },
  label: {
    flexDirection: 'row',
    alignItems: 'center',
    borderWidth: 1,
    borderColor: 'rgba(240, 171, 252, 0.5)',
    backgroundColor: '#121C33',
  },
  words: { color: PINK, fontWeight: '900' },
});
