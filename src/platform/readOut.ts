import { AccessibilityInfo } from 'react-native';

/** Has a screen reader say something once, after what it is just saying. Others hear and see nothing of it. */
export const readOut = (words: string): void => AccessibilityInfo.announceForAccessibility(words);
