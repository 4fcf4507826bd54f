import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedProps,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { useDecorReduced } from '../../ui/reducedMotion';
import { colors } from '../../ui/theme';

const FIRST = { d: 'M2.5 8.2 L5.7 11.4 L11 5.2', length: 13 };
const SECOND = { d: 'M8.2 8.2 L11.4 11.4 L18.8 4.2', length: 15 };
const SENT_COLOR = '#8EA0B8';
/** Width that the second tick adds. */
const SECOND_TICK_WIDTH = 7;
const VIEW_BOX = '0 0 24 16';
const LINE = { fill: 'none', strokeWidth: 1.8, strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

const EASE_OUT = Easing.out(Easing.cubic);
const DRAW_AFTER_MS = 260;
const DRAW_MS = 300;
const SEEN_MS = 420;

const AnimatedPath = Animated.createAnimatedComponent(Path);

interface ReadTicksProps {
  /** Whether the other player has read the message. */
  seen: boolean;
  size?: number;
  /** Animates the first tick. */
  animate?: boolean;
}

/** One grey tick for a sent message, two coloured ones for a message that was read. */
export function ReadTicks({ seen, size = 15, animate = false }: ReadTicksProps) {
  const reduced = useDecorReduced();
  const [initial] = useState({ seen, draws: animate && !reduced });
  const [isAnimated, setAnimated] = useState(initial.draws);
  // Ticks use animated components only once they have something to animate. A long chat has hundreds of ticks, and
  // hardly any of them ever do.
  if (!isAnimated && seen !== initial.seen) setAnimated(true);

  const box = { width: size + SECOND_TICK_WIDTH, height: size };
  return isAnimated && !reduced ? (
    <MovingTicks seen={seen} wasSeen={initial.seen} draws={initial.draws} box={box} />
  ) : (
    <View style={[styles.window, { width: seen ? box.width : size }]}>
      <Svg {...box} viewBox={VIEW_BOX}>
        <Path {...LINE} d={FIRST.d} stroke={seen ? colors.primary : SENT_COLOR} />
        {seen ? <Path {...LINE} d={SECOND.d} stroke={colors.primary} /> : null}
      </Svg>
    </View>
  );
}

interface MovingTicksProps {
  seen: boolean;
  wasSeen: boolean;
  draws: boolean;
  box: { width: number; height: number };
}

function MovingTicks({ seen, wasSeen, draws, box }: MovingTicksProps) {
  const drawn = useSharedValue(draws ? 0 : 1);
  const read = useSharedValue(wasSeen ? 1 : 0);
  useEffect(() => {
    if (draws) drawn.value = withDelay(DRAW_AFTER_MS, withTiming(1, { duration: DRAW_MS, easing: EASE_OUT }));
  }, [draws, drawn]);
  useEffect(() => {
    read.value = withTiming(seen ? 1 : 0, { duration: SEEN_MS, easing: EASE_OUT });
  }, [seen, read]);

  const window = useAnimatedStyle(() => ({ width: box.height + SECOND_TICK_WIDTH * read.value }));
  const sent = useAnimatedProps(() => ({ strokeDashoffset: FIRST.length * (1 - drawn.value) }));
  const seenFirst = useAnimatedProps(() => ({
    strokeDashoffset: FIRST.length * (1 - drawn.value),
    strokeOpacity: read.value,
  }));
  const seenSecond = useAnimatedProps(() => ({
    strokeDashoffset: SECOND.length * (1 - read.value),
    // Hides the tick until it is drawn. With a rounding error in the offset, its round cap could show as a dot.
    strokeOpacity: read.value > 0 ? 1 : 0,
  }));
  return (
    <Animated.View style={[styles.window, window]}>
      <Svg {...box} viewBox={VIEW_BOX}>
        <AnimatedPath {...LINE} {...dashed(FIRST)} stroke={SENT_COLOR} animatedProps={sent} />
        <AnimatedPath {...LINE} {...dashed(FIRST)} stroke={colors.primary} animatedProps={seenFirst} />
        <AnimatedPath {...LINE} {...dashed(SECOND)} stroke={colors.primary} animatedProps={seenSecond} />
      </Svg>
    </Animated.View>
  );
}

const dashed = ({ d, length }: typeof FIRST) => ({ d, strokeDasharray: [length, length] });

const styles = StyleSheet.create({ window: { overflow: 'hidden' } });
