import { useEffect } from 'react';
import { onBackButton } from '../platform/backButton';
import { useLatest } from './useLatest';
import { useScreenFocus } from './useScreenFocus';

/** While something lies over the screen around, the back button is for that. */
export function useBackButton(isOpen: boolean, onBack: () => void): void {
  const listens = useScreenFocus(true) && isOpen;
  const latest = useLatest(onBack);
  useEffect(() => (listens ? onBackButton(() => latest.current()) : undefined), [listens, latest]);
}
