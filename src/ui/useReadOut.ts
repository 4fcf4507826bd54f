import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect } from 'react';
import { readOut } from '../platform/readOut';

/** What gives way to other words so soon is not worth hearing. */
const STANDS_MS = 300;
/** What a voice takes for a letter. */
const LETTER_MS = 70;

/** By then all is said that was to be read out so far. */
let silentAt = 0;

/**
 * Has a screen reader say a line as it comes, and whenever it changes. A live region doesn't do: what changes in one and the
 * same view is told every 30 seconds only, and nothing is told of a view that Android has folded away.
 *
 * What `canWait` comes when nothing else is being said, or never if something newer takes its place: so the voice isn't behind
 * when there is something to do.
 */
export function useReadOut(words: string | false | null | undefined, canWait = false): void {
  const screen = useContext(NavigationContext);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only words are news
  useEffect(() => {
    if (!words) return;
    const sayIt = () => {
      // What goes on in a covered screen can't be seen either.
      if (!(screen?.isFocused() ?? true)) return;
      silentAt = Math.max(silentAt, performance.now()) + LETTER_MS * words.length;
      readOut(words);
    };
    const timer = setTimeout(sayIt, Math.max(STANDS_MS, canWait ? silentAt - performance.now() : 0));
    return () => clearTimeout(timer);
  }, [words]);
}
