import { useEffect, useRef } from 'react';
import { View, type ViewProps } from 'react-native';
import { readFrom } from '../platform/readFrom';

/** It has come in by then: a screen reader goes to nothing that can't be seen. */
const ARRIVED_MS = 400;

/**
 * The heading of what opens within the window, rather than in one of its own: there a phone's screen reader would stay on the
 * button that has opened it, with all that lies below in between.
 */
export function ReadFirst(props: ViewProps) {
  const view = useRef<View>(null);
  useEffect(() => {
    const timer = setTimeout(() => view.current && readFrom(view.current), ARRIVED_MS);
    return () => clearTimeout(timer);
  }, []);
  return <View ref={view} accessible accessibilityRole="header" {...props} />;
}
