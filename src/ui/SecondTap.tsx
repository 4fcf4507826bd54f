import { type ReactNode, useCallback, useLayoutEffect, useRef, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { FINGER_PROOF } from './fingers';

// A hasty player taps twice and means one tap. When the first tap closes a screen or a sheet, the second would press
// whatever lay below it. So for a moment an invisible layer takes that second tap.

/** Two taps this close together are one. */
export const DOUBLE_TAP_MS = 300;
/** The layer stays at least this long: a tap made while the new screen was being built is reported late. */
const LATE_MS = 60;
/** The longest tap. A browser presses what lies under the finger when it ends. */
const TAP_MS = 200;

/**
 * For a button that stays: what it gives back is asked at each press, and tells whether that belongs to the tap before. The
 * second press would repeat what is done, or take it back. An `OtherThumbButton` that `ignoresSecondTap` asks by itself.
 */
export function secondTapWatch(): () => boolean {
  let doneAt = Number.NEGATIVE_INFINITY;
  return () => {
    const isSecond = performance.now() - doneAt < DOUBLE_TAP_MS;
    // A busy phone tells of the second press only when it has done what the first one asked for.
    doneAt = Number.POSITIVE_INFINITY;
    setTimeout(() => {
      doneAt = performance.now();
    }, 0);
    return isSecond;
  };
}

/**
 * For a choice that comes up under the finger: what it gives back tells whether a press still belongs to the tap that brought
 * it. It means none of what has just appeared. Where the same buttons stay and mean something else, `choice` says what.
 */
export function useOpeningTap(choice?: string): () => boolean {
  // A busy phone tells of the press only when the choice stands.
  const openedAt = useRef(Number.POSITIVE_INFINITY);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each choice opens anew
  useLayoutEffect(() => {
    openedAt.current = performance.now();
  }, [choice]);
  return useCallback(() => isOpeningTap(openedAt.current), []);
}

/** Whether a press of this moment was meant for what lay under the finger before that time. */
export const isOpeningTap = (openedAt: number): boolean => performance.now() - openedAt < DOUBLE_TAP_MS + TAP_MS / 2;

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
  // Mostly there is none to catch. Were that found out only below, React would draw twice before anything shows.
  const [isOver, setOver] = useState(leastMs === 0);
  const x = useSharedValue(0);
  useLayoutEffect(() => {
    // Counted now that the new screen stands. When building it took longer than a double tap, there is none to catch.
    const waitMs = hasCaught ? TAP_MS : Math.max(leastMs, touchedAt + DOUBLE_TAP_MS - performance.now());
    setOver(waitMs <= 0);
    if (waitMs <= 0) return;
    // The new screen may keep the script busy, so the UI thread moves the layer away in time. `Never`: with animations
    // off it would go at once.
    const go = withTiming(FAR_OFF, { duration: 0, reduceMotion: ReduceMotion.Never });
    x.value = withDelay(waitMs, go, ReduceMotion.Never);
    const timer = setTimeout(setOver, waitMs, true);
    return () => {
      clearTimeout(timer);
      // A delayed animation does not stop the one before it.
      cancelAnimation(x);
    };
  }, [hasCaught, leastMs, x]);
  const place = useAnimatedStyle(() => ({ transform: [{ translateX: x.value }] }));
  return isOver ? null : (
    <Animated.View
      collapsable={false}
      onStartShouldSetResponder={() => true}
      onResponderGrant={() => setCaught(true)}
      style={[FINGER_PROOF, place]}
    />
  );
}

const styles = StyleSheet.create({ screens: { flex: 1 } });
