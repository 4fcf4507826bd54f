import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { FINGER_PROOF } from './fingers';
import { isSlowHand } from './SecondTap';

export const UNREAD_MS = 300;
/** A slow hand's second tap comes later, and may land beside the first one. */
const SLOW_UNREAD_MS = 600;
/** Whoever still taps after this long has seen what is there, and means it. */
const SEEN_MS = 1200;

/** Takes the rest of a few hasty taps: they were not meant for a dialog that nobody has read yet. */
export function Shield({ forMs = 0, mostMs = SEEN_MS }) {
  const [isUp, setUp] = useState(true);
  const [taps, setTaps] = useState(0);
  useEffect(() => {
    // Whoever is still tapping has not begun to read.
    const unreadMs = isSlowHand() ? SLOW_UNREAD_MS : UNREAD_MS;
    const timer = setTimeout(setUp, taps === 0 ? Math.max(forMs, unreadMs) : unreadMs, false);
    return () => clearTimeout(timer);
  }, [taps, forMs]);
  useEffect(() => {
    const timer = setTimeout(setUp, mostMs, false);
    return () => clearTimeout(timer);
  }, [mostMs]);
  return isUp ? (
    <View
      collapsable={false}
      onStartShouldSetResponder={() => true}
      onResponderGrant={() => setTaps((count) => count + 1)}
      style={FINGER_PROOF}
    />
  ) : null;
}
