import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect } from 'react';
import { readOut } from '../platform/readOut';

/**
 * Has a screen reader say a line as it comes, and whenever it changes. A live region doesn't do: what changes in one and the
 * same view is told every 30 seconds only, and nothing is told of a view that Android has folded away.
 */
export function useReadOut(words: string | false | null | undefined): void {
  const screen = useContext(NavigationContext);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only words are news
  useEffect(() => {
    // What goes on in a covered screen can't be seen either.
    if (words && (screen?.isFocused() ?? true)) readOut(words);
  }, [words]);
}
