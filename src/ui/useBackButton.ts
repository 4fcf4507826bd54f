import { useEffect } from 'react';
import { onBackButton } from '../platform/backButton';
import { useLatest } from './useLatest';
import { useScreenFocus } from './useScreenFocus';

/** Handles the back button while something is open above the surrounding screen. */
export function useBackButton(isOpen: boolean, onBack: () => void): void {
  const isListening = useScreenFocus(true) && isOpen;
  const latest = useLatest(onBack);
  useEffect(() => (isListening ? onBackButton(() => latest.current()) : undefined), [isListening, latest]);
}
