import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { EARLY_TAP_MS, MIN_TAP_INTERVAL_MS } from './doubleTap';
import { TOUCH_BLOCKING_STYLE } from './fingers';

/** A player who is still tapping after this many milliseconds has seen the dialog and means to tap it. */
const SEEN_MS = 1200;

interface TapShieldProps {
  /**
   * Milliseconds for which an ignored tap blocks the next one. Something that opens late or by itself needs
   * `EARLY_TAP_MS`, because the player may still be tapping on what was there before.
   */
  pauseMs?: number;
}

/**
 * Put this over something that has just appeared, such as a dialog. At first, it blocks a series of quick taps, because
 * the player can't have seen the dialog yet. But players who know the dialog tap immediately, and tap again if nothing
 * happens. That second tap should count.
 */
export function TapShield({ pauseMs = MIN_TAP_INTERVAL_MS }: TapShieldProps) {
  const [isUp, setUp] = useState(true);
  const [taps, setTaps] = useState(0);
  const openedAt = useRef(Number.POSITIVE_INFINITY);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each ignored tap restarts the pause
  useEffect(() => {
    const now = performance.now();
    openedAt.current = Math.min(openedAt.current, now);
    const age = now - openedAt.current;
    const timer = setTimeout(setUp, Math.min(Math.max(pauseMs, EARLY_TAP_MS - age), SEEN_MS - age), false);
    return () => clearTimeout(timer);
  }, [taps, pauseMs]);
  return isUp ? (
    <View
      collapsable={false}
      onStartShouldSetResponder={() => true}
      onResponderGrant={() => setTaps((count) => count + 1)}
      style={TOUCH_BLOCKING_STYLE}
    />
  ) : null;
}
