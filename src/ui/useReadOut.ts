import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect } from 'react';
import { readOut } from '../platform/readOut';

/** What gives way to other words so soon is not worth hearing. */
const STANDS_MS = 300;

/**
 * Has a screen reader say a line as it comes, and whenever it changes. A live region doesn't do: what changes in one and the
 * same view is told every 30 seconds only, and nothing is told of a view that Android has folded away.
 */
export function useReadOut(words: string | false | null | undefined): void {
  const screen = useContext(NavigationContext);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only words are news
  useEffect(() => {
    if (!words) return;
    const timer = setTimeout(() => {
      // What goes on in a covered screen can't be seen either.
      if (screen?.isFocused() ?? true) readOut(words);
    }, STANDS_MS);
    return () => clearTimeout(timer);
  }, [words]);
}
