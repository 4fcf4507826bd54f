import { AccessibilityInfo } from 'react-native';
import { isAppAway } from './appState';

/** Has a screen reader say something once, after what it is just saying. Others hear and see nothing of it. */
export function readOut(words: string): void {
  // Another app has the player's ear.
  if (!isAppAway()) AccessibilityInfo.announceForAccessibility(words);
}
