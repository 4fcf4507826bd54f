import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect } from 'react';
import { readOut } from '../platform/readOut';

/**
 * Milliseconds for which a text has to stay before it is read out. A text that is replaced sooner isn't worth hearing.
 */
const DELAY_MS = 300;

/**
 * Makes a screen reader read out a text when it appears and whenever it changes. A live region isn't enough: if React
 * Native flattens its view, a phone doesn't announce the text.
 */
export function useReadOut(text: string | false | null | undefined): void {
  const screen = useContext(NavigationContext);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only new text is read out
  useEffect(() => {
    if (!text) return;
    const timer = setTimeout(() => {
      // Don't read out what happens on a covered screen, since sighted players don't notice it either.
      if (screen?.isFocused() ?? true) readOut(text);
    }, DELAY_MS);
    return () => clearTimeout(timer);
  }, [text]);
}
