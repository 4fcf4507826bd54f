import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { UNSEEN_MS } from './doubleTap';
import { FINGER_PROOF } from './fingers';

/** A player who is still tapping after this many milliseconds has seen what is there, and means it. */
const SEEN_MS = 1200;

/** Blocks the rest of a series of quick taps, which aren't meant for a dialog that nobody has read yet. */
export function TapShield({ mostMs = SEEN_MS }) {
  const [isUp, setUp] = useState(true);
  const [taps, setTaps] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a player who is still tapping hasn't begun to read
  useEffect(() => {
    const timer = setTimeout(setUp, UNSEEN_MS, false);
    return () => clearTimeout(timer);
  }, [taps]);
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
