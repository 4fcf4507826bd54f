import { AccessibilityInfo, type HostInstance } from 'react-native';

/** A screen reader goes on from here. */
export const readFrom = (view: HostInstance): void => AccessibilityInfo.sendAccessibilityEvent(view, 'focus');
