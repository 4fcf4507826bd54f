import { useCallback, useEffect, useState } from 'react';
import { useScreenFocus } from './useScreenFocus';

/**
 * Lets a screen play its exit animation and then goes back. It waits while another screen covers this one, since that
 * would be closed instead.
 */
export function useExitAnimation(
  navigation: { goBack(): void },
  playsMs: number,
): { leaving: boolean; leave: () => void } {
  const focused = useScreenFocus(true);
  const [leaving, setLeaving] = useState(false);
  useEffect(() => {
    if (!leaving || !focused) return;
    const timer = setTimeout(() => navigation.goBack(), playsMs);
    return () => clearTimeout(timer);
  }, [leaving, focused, playsMs, navigation]);
  return { leaving, leave: useCallback(() => setLeaving(true), []) };
}
