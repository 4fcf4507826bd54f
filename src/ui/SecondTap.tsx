import { type ReactNode, useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';

// Whoever taps twice in haste means one tap. Where the first takes away what it fell on, the second would press whatever
// has come to light there.

/** From one touch to the next. Whoever goes on to something else takes longer. */
const DOUBLE_TAP_MS = 300;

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

function Catch() {
  const [waitMs] = useState(() => touchedAt + DOUBLE_TAP_MS - performance.now());
  const [isOver, setOver] = useState(waitMs <= 0);
  useEffect(() => {
    const timer = setTimeout(() => setOver(true), waitMs);
    return () => clearTimeout(timer);
  }, [waitMs]);
  return isOver ? null : (
    <View collapsable={false} onStartShouldSetResponder={() => true} style={StyleSheet.absoluteFill} />
  );
}

const styles = StyleSheet.create({ screens: { flex: 1 } });
