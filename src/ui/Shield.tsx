import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

const UNREAD_MS = 300;

/** Takes the rest of a few hasty taps: they were not meant for a dialog that nobody has read yet. */
export function Shield({ forMs = UNREAD_MS }) {
  const [isUp, setUp] = useState(true);
  const [taps, setTaps] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever is still tapping has not begun to read
  useEffect(() => {
    const timer = setTimeout(() => setUp(false), forMs);
    return () => clearTimeout(timer);
  }, [taps, forMs]);
  return isUp ? (
    <View
      collapsable={false}
      onStartShouldSetResponder={() => true}
      onResponderGrant={() => setTaps((count) => count + 1)}
      style={StyleSheet.absoluteFill}
    />
  ) : null;
}
