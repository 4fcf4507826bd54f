import { AccessibilityInfo } from 'react-native';
import { isAppAway } from './appState';

/** Lets a screen reader announce a text once, after its current one. Without a screen reader, nothing happens. */
export function readOut(words: string): void {
  // Don't talk over another app.
  if (!isAppAway()) AccessibilityInfo.announceForAccessibility(words);
}
