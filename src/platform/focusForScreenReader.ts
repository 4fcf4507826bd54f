import { AccessibilityInfo, type HostInstance } from 'react-native';

/** Moves a screen reader's focus to this view. */
export const focusForScreenReader = (view: HostInstance): void =>
  AccessibilityInfo.sendAccessibilityEvent(view, 'focus');
