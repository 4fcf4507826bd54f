import { type ReactNode, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';

// Whoever taps twice in haste means one tap. Where the first takes away what it fell on, the second would press whatever
// has come to light there.

/** From one touch to the next. Whoever goes on to something else takes longer. */
const DOUBLE_TAP_MS = 300;
/** A touch that came while the new screen was being built may be told only now. */
const LATE_MS = 60;
/** The longest tap. A browser presses what lies under the finger when it ends. */
const TAP_MS = 200;

let touchedAt = Number.NEGATIVE_INFINITY;
const noteTouch = () => {
  touchedAt = performance.now();
  return false;
};

let timesClosed = 0;
const howOftenClosed = () => timesClosed;
const watchers = new Set<() => void>();
function watchClosing(changed: () => void) {
  watchers.add(changed);
  return () => void watchers.delete(changed);
}

/** For a sheet that vanishes at once when it is closed. */
export function useCatchSecondTap(open = true): void {
  useLayoutEffect(() => {
    if (!open) return;
    return () => {
      // Not every phone tells the screens below of touches in the sheet's own window.
      noteTouch();
      timesClosed += 1;
      for (const changed of watchers) changed();
    };
  }, [open]);
}

interface SecondTapGuardProps {
  /** The screen in front; none where every touch counts. */
  front: string | null;
  children: ReactNode;
}

/** Holds the screens, and takes the second tap when another one comes to the front or a sheet above them closes. */
export function SecondTapGuard({ front, children }: SecondTapGuardProps) {
  const closed = useSyncExternalStore(watchClosing, howOftenClosed, howOftenClosed);
  return (
    <View onStartShouldSetResponderCapture={noteTouch} style={styles.screens}>
      {children}
      {front === null ? null : <Catch key={`${front} ${closed}`} />}
    </View>
  );
}

/** What lies far to the left is neither touched nor makes a page wider. */
const FAR_OFF = -100_000;

function Catch() {
  const [leastMs] = useState(() => (performance.now() - touchedAt < DOUBLE_TAP_MS ? LATE_MS : 0));
  const [hasCaught, setCaught] = useState(false);
  const [isOver, setOver] = useState(false);
  const x = useSharedValue(0);
  useLayoutEffect(() => {
    // Not before the new screen stands: building it may have taken longer than any hasty finger.
    const waitMs = hasCaught ? TAP_MS : Math.max(leastMs, touchedAt + DOUBLE_TAP_MS - performance.now());
    if (waitMs <= 0) return setOver(true);
    // The script may be busy for long with the new screen, and must not keep from it what is meant for it.
    // It keeps time rather than moves, so it waits also where animations are off.
    const go = withTiming(FAR_OFF, { duration: 0, reduceMotion: ReduceMotion.Never });
    x.value = withDelay(waitMs, go, ReduceMotion.Never);
    const timer = setTimeout(setOver, waitMs, true);
    return () => {
      clearTimeout(timer);
      // What waits lets the movement before it go on.
      cancelAnimation(x);
    };
  }, [hasCaught, leastMs, x]);
  const place = useAnimatedStyle(() => ({ transform: [{ translateX: x.value }] }));
  return isOver ? null : (
    <Animated.View
      collapsable={false}
      onStartShouldSetResponder={() => true}
      onResponderGrant={() => setCaught(true)}
      style={[StyleSheet.absoluteFill, place]}
    />
  );
}

const styles = StyleSheet.create({ screens: { flex: 1 } });
