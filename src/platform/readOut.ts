import { AccessibilityInfo } from 'react-native';
import { isAppAway } from './appState';

/** Lets a screen reader announce `text` once. Without a screen reader, nothing happens. */
export function readOut(text: string): void {
  // Don't talk over another app.
  if (!isAppAway()) AccessibilityInfo.announceForAccessibility(text);
}
