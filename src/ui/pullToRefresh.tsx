/*
 * Lets a list refresh when it is pulled down at its top, and draws the header that opens
 * meanwhile. `useDiscoverPull` turns the finger's travel into `distance`, which the caller hands
 * to `DiscoverLoading` as `pullValue` along with `touchX`. These are shared values, so the header
 * follows the finger without React renders. Letting go far enough calls `refresh`; from then on
 * the `loading` flag decides whether the header stays open or closes.
 */
import { useCallback, useEffect, useMemo, useRef } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Gesture } from 'react-native-gesture-handler';
import Animated, {
  cancelAnimation,
  Easing,
  type SharedValue,
  useAnimatedProps,
  useAnimatedReaction,
  useAnimatedScrollHandler,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle, Defs, LinearGradient, Path, Stop } from 'react-native-svg';
import { scheduleOnRN } from 'react-native-worklets';
import { useAmbientMotion } from './reducedMotion';
import { useWhileFocused } from './screenFocus';
import { withSpring } from './spring';
import { blockBrowserPull } from './touchPan';

/** Letting go refreshes the list if the header is open at least this far. */
export const REFRESH_THRESHOLD = 72;
/** How far the header stays open during a refresh. */
const OPEN_HEIGHT = 86;
/**
 * The finger has to move down by more than this many points before the pull starts. Moving up by
 * more than this gives the pull up.
 */
const MIN_PULL = 8;
const MAX_SIDEWAYS = 12;
/**
 * Tolerance for a scroll position that isn't exactly 0 at the top.
 */
const MAX_TOP_OFFSET = 1;
const SPRING = { damping: 24, stiffness: 240, mass: 0.7, overshootClamping: true };

/**
 * Returns how far the header opens for a finger that has moved this far down. Beyond `REFRESH_THRESHOLD`, the header
 * follows the finger less and less.
 */
export function pullDistance(travel: number): number {
  'worklet';
  const p = Math.max(0, travel);
  // Both parts meet at 120 points of travel, where 0.6 * 120 = 72 is `REFRESH_THRESHOLD`. A travel
  // of 280 gives about 97, and however far the finger goes, the result stays below 112.
  return p <= 120 ? 0.6 * p : REFRESH_THRESHOLD + 40 * (1 - Math.exp(-(p - 120) / 160));
}

/**
 * Makes a list refresh when it is pulled down at its top. Put `gesture` around the list. Pass `onScroll` to the list,
 * and `list` as its ref. `offset` is the scroll position.
 */
export function useDiscoverPull(loading: boolean, reduced: boolean, refresh: () => void) {
  const distance = useSharedValue(0);
  const touchX = useSharedValue(0);
  // Whether a refresh is running, as the gesture sees it. It is set on release, before React has
  // rendered with the new `loading`.
  const busy = useSharedValue(loading);
  const isInFront = useSharedValue(false);
  const offset = useSharedValue(0);
  // Where the finger came down in the window. The pull is measured there, so that it doesn't
  // change if the view moves under the finger.
  const start = useSharedValue({ x: 0, y: 0 });
  const list = useRef(null);

  // Holds the `refresh` of the latest render. `callRefresh` can thus stay the same function, and
  // the gesture isn't rebuilt when the caller passes a new one.
  const latest = useRef(refresh);
  useEffect(() => {
    latest.current = refresh;
  });
  const callRefresh = useCallback(() => latest.current(), []);

  const gesture = useMemo(() => {
    const settle = (to: number, velocity = 0) => {
      'worklet';
      distance.value = reduced ? to : withSpring(to, { ...SPRING, velocity });
    };
    // With manual activation, the touch handlers below decide whether a touch is a pull or is left
    // to the list.
    const pull = Gesture.Pan()
      .manualActivation(true)
      .onTouchesDown((event, state) => {
        if (!isInFront.value || busy.value || offset.value > MAX_TOP_OFFSET || event.numberOfTouches !== 1) {
          state.fail();
          return;
        }
        const { absoluteX, absoluteY } = event.allTouches[0];
        start.value = { x: absoluteX, y: absoluteY };
      })
      .onTouchesMove((event, state) => {
        if (!isInFront.value || busy.value || event.numberOfTouches !== 1) {
          state.fail();
          return;
        }
        const dx = event.allTouches[0].absoluteX - start.value.x;
        const dy = event.allTouches[0].absoluteY - start.value.y;
        // A finger may go sideways by up to 12 points, or by as much as it has gone down if that
        // is more. With 14 sideways, 10 down fails but 20 down goes on. Until one of the limits is
        // passed, the touch stays undecided.
        if (dy < -MIN_PULL || Math.abs(dx) > Math.max(MAX_SIDEWAYS, dy)) state.fail();
        else if (dy > MIN_PULL && offset.value <= MAX_TOP_OFFSET) state.activate();
      })
      .onStart(() => cancelAnimation(distance))
      .onUpdate(({ absoluteY, x }) => {
        // Worked out afresh from the starting point each time, so the travel before activation
        // counts too, and moving back up closes the header again.
        distance.value = pullDistance(absoluteY - start.value.y);
        touchX.value = x;
      })
      .onEnd(({ velocityY }) => {
        // The threshold is reached after 120 points of travel. Only the position at release
        // counts: a finger that went further and came back doesn't refresh.
        const isFar = distance.value >= REFRESH_THRESHOLD && !busy.value;
        settle(isFar ? OPEN_HEIGHT : 0, 0.15 * velocityY);
        if (!isFar) return;
        // Set before the call goes to the React Native thread, so that a second pull in between
        // fails. It also keeps `onFinalize` from closing the header.
        busy.value = true;
        scheduleOnRN(callRefresh);
      })
      .onFinalize((_event, success) => {
        // A pull that failed or was cancelled never gets a proper end, so the header is closed
        // here. During a refresh it has to stay open.
        if (!success && !busy.value) settle(0);
      });
    // In a browser, an enabled gesture keeps fingers from scrolling its element unless `touchAction` allows it.
    pull.config.touchAction = 'auto';
    // Without this pairing, the list's own scrolling and the pull would compete for the same
    // touch.
    return Gesture.Simultaneous(Gesture.Native(), pull);
  }, [reduced, callRefresh, distance, touchX, busy, isInFront, offset, start]);

  // Opens the header for any refresh, even one that no pull started, and closes it when `loading`
  // becomes false. This is also what frees `busy` for the next pull.
  useEffect(() => {
    busy.value = loading;
    const to = loading ? OPEN_HEIGHT : 0;
    distance.value = reduced ? to : withSpring(to, SPRING);
    return () => cancelAnimation(distance);
  }, [loading, reduced, busy, distance]);
  // When the screen loses focus, the header closes at once without an animation, and a pull that
  // hasn't started yet fails at its next move.
  useWhileFocused(() => {
    isInFront.value = true;
    return () => {
      isInFront.value = false;
      cancelAnimation(distance);
      distance.value = 0;
    };
  }, [isInFront, distance]);

  const updateBrowserPull = useCallback((atTop: boolean) => blockBrowserPull(list.current, atTop), []);
  // The reaction below skips its first run, where `before` is null, so the starting state is
  // passed on here.
  useEffect(() => updateBrowserPull(true), [updateBrowserPull]);
  useAnimatedReaction(
    () => offset.value <= MAX_TOP_OFFSET,
    (atTop, before) => {
      // Goes to the React Native thread only when the list reaches or leaves its top, not for each
      // scroll event.
      if (before !== null && atTop !== before) scheduleOnRN(updateBrowserPull, atTop);
    },
  );
  const onScroll = useAnimatedScrollHandler(({ contentOffset }) => {
    offset.value = contentOffset.y;
  });
  return { distance, touchX, gesture, onScroll, offset, list };
}

/**
 * Slightly more than the 112 points that a pull can approach, so the drawing is never shorter than
 * the opened header. The box cuts off the rest.
 */
const DRAWING_H = 114;
const WAVE_MS = 1600;
const TURN_MS = 1100;
/**
 * From back to front. The last one refers to the gradient that `DiscoverLoading` defines under the
 * same id.
 */
const FILLS = ['#F4B9AD', '#F08B76', 'url(#pull-wave)'];

/**
 * `idleText` appears only once the header is open far enough to refresh; before that, a fixed hint
 * asks to pull. `busyText` replaces both while loading and is also what a screen reader gets.
 */
interface DiscoverLoadingProps {
  loading: boolean;
  pullValue: SharedValue<number>;
  touchX: SharedValue<number>;
  busyText?: string;
  idleText?: string;
}

/** The header that a pull opens above a list: a wave that hangs from the top and stretches towards the finger. */
export function DiscoverLoading({
  loading,
  pullValue,
  touchX,
  busyText = 'Yeni oyuncular keşfediliyor…',
  idleText = 'Yenilemek için bırak',
}: DiscoverLoadingProps) {
  const { width } = useWindowDimensions();
  const moves = useAmbientMotion(loading);
  const phase = useSharedValue(0);
  const angle = useSharedValue(0);
  useEffect(() => {
    if (!moves) return;
    // One run of `phase` is a full turn of the sine in `LiquidLayer`, and 360 degrees is a full
    // turn of the spinner. So neither shows a jump when it starts over.
    phase.value = withRepeat(withTiming(1, { duration: WAVE_MS, easing: Easing.linear }), -1);
    angle.value = withRepeat(withTiming(360, { duration: TURN_MS, easing: Easing.linear }), -1);
    return () => {
      cancelAnimation(phase);
      cancelAnimation(angle);
      phase.value = 0;
      angle.value = 0;
    };
  }, [moves, phase, angle]);

  const box = useAnimatedStyle(() => ({ height: Math.max(0, pullValue.value) }));
  // The label fades in between 24 and 54 points and slides down into place by 72. At 39 it is half
  // visible and sits 6.6 points too high.
  const label = useAnimatedStyle(() => ({
    opacity: Math.min(1, Math.max(0, (pullValue.value - 24) / 30)),
    transform: [{ translateY: Math.min(0, 0.2 * (pullValue.value - REFRESH_THRESHOLD)) }],
  }));
  // While the finger pulls, the arc turns by 2.5 degrees per point and so has made half a turn at
  // the threshold. During a refresh it turns by itself.
  const spinner = useAnimatedStyle(() => ({
    transform: [{ rotate: `${loading ? angle.value : 2.5 * pullValue.value}deg` }],
  }));
  // Both hints are always there, and only their opacity changes at the threshold. So the text can
  // switch in the middle of a pull without a render.
  const pullHint = useAnimatedStyle(() => ({ opacity: pullValue.value < REFRESH_THRESHOLD ? 1 : 0 }));
  const releaseHint = useAnimatedStyle(() => ({ opacity: pullValue.value < REFRESH_THRESHOLD ? 0 : 1 }));
  return (
    <Animated.View
      accessible={loading}
      accessibilityRole={loading ? 'progressbar' : undefined}
      accessibilityLabel={loading ? busyText : undefined}
      aria-hidden={!loading}
      style={[styles.box, { width }, box]}
    >
      <Svg width={width} height={DRAWING_H}>
        <Defs>
          <LinearGradient id="pull-wave" x1="0" y1="0" x2="1" y2="1">
            <Stop offset={0} stopColor="#F49D85" />
            <Stop offset={0.5} stopColor="#E85D4C" />
            <Stop offset={1} stopColor="#D84D48" />
          </LinearGradient>
        </Defs>
        {FILLS.map((fill, index) => (
          <LiquidLayer
            key={fill}
            depth={pullValue}
            touchX={touchX}
            phase={phase}
            width={width}
            index={index}
            fill={fill}
          />
        ))}
      </Svg>
      <Animated.View style={[styles.label, label]}>
        <Animated.View style={spinner}>
          <Svg width={34} height={34} viewBox="0 0 34 34" fill="none">
            <Circle cx={17} cy={17} r={15} stroke="#FFFFFF" strokeOpacity={0.33} strokeWidth={1.5} />
            <Path d="M17 2a15 15 0 0 1 15 15" stroke="#FFFFFF" strokeWidth={2} strokeLinecap="round" />
          </Svg>
        </Animated.View>
        <View>
          <Text style={styles.brand}>PAVRA</Text>
          {loading ? (
            <Text style={styles.caption}>{busyText}</Text>
          ) : (
            <View>
              <Animated.Text style={[styles.caption, pullHint]}>Yenilemek için aşağı çek</Animated.Text>
              <Animated.Text style={[styles.caption, styles.over, releaseHint]}>{idleText}</Animated.Text>
            </View>
          )}
        </View>
      </Animated.View>
    </Animated.View>
  );
}

/**
 * Lets the outline `d` change through animated props.
 */
const AnimatedPath = Animated.createAnimatedComponent(Path);

interface LiquidLayerProps {
  depth: SharedValue<number>;
  touchX: SharedValue<number>;
  phase: SharedValue<number>;
  width: number;
  index: number;
  fill: string;
}

/**
 * Draws one of the stacked waves. A higher `index` makes it shorter, so the layers behind show as
 * bands below it. At a depth of 72, the tip of layer 0 is at 70 and that of layer 2 at 62.
 */
function LiquidLayer({ depth, touchX, phase, width: w, index: k, fill }: LiquidLayerProps) {
  const wave = useAnimatedProps(() => {
    const h = Math.max(0, depth.value);
    // The tip follows the finger but stays in the middle half of the width. A `touchX` of 0, as
    // before the first pull, puts it in the centre.
    const c = Math.min(0.75 * w, Math.max(0.25 * w, touchX.value || w / 2));
    const edge = Math.max(0, h - 24 - 5 * k);
    const swell = Math.min(20, 0.22 * h);
    // Adding `k` keeps the layers out of step. The sway grows with the depth up to 5 points, so a
    // closed header has none.
    const drift = Math.sin(2 * Math.PI * phase.value + k) * Math.min(5, 0.06 * h);
    const tip = h - 2 - 4 * k;
    // The outline runs down the right side, curves to the tip and on to the left side. `S` mirrors
    // the control point before it, which keeps the tip smooth. The drift is added on the right and
    // subtracted on the left, so the wave rocks.
    return {
      d:
        `M0 0H${w}V${edge}C${0.82 * w} ${edge - swell + drift} ${c + 0.2 * w} ${h - 4 * k} ${c} ${tip}` +
        `S${0.18 * w} ${edge - swell - drift} 0 ${edge}Z`,
    };
  });
  return <AnimatedPath animatedProps={wave} fill={fill} />;
}

/**
 * `box` clips the drawing to the animated height and lets touches through. `over` lays the second
 * hint on top of the first, so that they share one place.
 */
const styles = StyleSheet.create({
  // The header is as wide as the window, even if the list below it is narrower.
  box: { alignSelf: 'center', overflow: 'hidden', borderWidth: 0, pointerEvents: 'none' },
  label: {
    position: 'absolute',
    top: 12,
    left: 0,
    right: 0,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
  },
  brand: { color: '#FFFFFF', fontSize: 13, fontWeight: '900', letterSpacing: 3 },
  caption: { color: '#FFFFFF', fontSize: 12, lineHeight: 16, fontWeight: '600' },
  over: { position: 'absolute', left: 0, top: 0 },
});
