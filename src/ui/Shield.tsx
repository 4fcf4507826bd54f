import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { FINGER_PROOF } from './fingers';

export const UNREAD_MS = 300;
/** Whoever still taps after this long has seen what is there, and means it. */
const SEEN_MS = 1200;

/** Takes the rest of a few hasty taps: they were not meant for a dialog that nobody has read yet. */
export function Shield({ forMs = UNREAD_MS, mostMs = SEEN_MS }) {
  const [isUp, setUp] = useState(true);
  const [taps, setTaps] = useState(0);
  useEffect(() => {
    // Whoever is still tapping has not begun to read.
    const timer = setTimeout(setUp, taps === 0 ? forMs : UNREAD_MS, false);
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
