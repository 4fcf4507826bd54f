import { useCallback, useEffect, useState } from 'react';
import { useIsScreenFocused } from './screenFocus';

/**
 * Lets a screen play its exit animation and then goes back. While another screen covers this one, it waits, because
 * going back would close the other screen.
 */
export function useGoBackAfterExitAnimation(
  navigation: { goBack(): void },
  playsMs: number,
): { leaving: boolean; leave: () => void } {
  const focused = useIsScreenFocused(true);
  const [leaving, setLeaving] = useState(false);
  useEffect(() => {
    if (!leaving || !focused) return;
    const timer = setTimeout(() => navigation.goBack(), playsMs);
    return () => clearTimeout(timer);
  }, [leaving, focused, playsMs, navigation]);
  return { leaving, leave: useCallback(() => setLeaving(true), []) };
}
