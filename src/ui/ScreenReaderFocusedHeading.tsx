import { useEffect, useRef } from 'react';
import { View, type ViewProps } from 'react-native';
import { focusForScreenReader } from '../platform/focusForScreenReader';

/** Milliseconds until the entrance animation is over. Screen readers can't focus something invisible. */
const ENTRANCE_MS = 400;

/**
 * A heading that takes the screen reader's focus when it appears. Use it for panels that open inside the current
 * window. Without it, a phone's screen reader would stay on the button that opened the panel, and the player would have
 * to move through the whole covered screen to reach the panel.
 */
export function ScreenReaderFocusedHeading(props: ViewProps) {
  const view = useRef<View>(null);
  useEffect(() => {
    const timer = setTimeout(() => view.current && focusForScreenReader(view.current), ENTRANCE_MS);
    return () => clearTimeout(timer);
  }, []);
  return <View ref={view} accessible accessibilityRole="header" {...props} />;
}
