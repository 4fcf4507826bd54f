import { useEffect } from 'react';
import { onBackButton } from '../platform/backButton';
import { useScreenFocus } from './reducedMotion';
import { useLatest } from './useLatest';

/** While something lies over the screen around, the back button is for that. */
export function useBackButton(isOpen: boolean, onBack: () => void): void {
  const listens = useScreenFocus(true) && isOpen;
  const latest = useLatest(onBack);
  useEffect(() => (listens ? onBackButton(() => latest.current()) : undefined), [listens, latest]);
}
