import { useEffect } from 'react';
import { onBackButton } from '../platform/backButton';
import { useIsScreenFocused } from './screenFocus';
import { useLatest } from './useLatest';

/** Handles the back button while `isOpen` is true and the surrounding screen, if any, is focused. */
export function useBackButton(isOpen: boolean, onBack: () => void): void {
  const isListening = useIsScreenFocused(true) && isOpen;
  const latest = useLatest(onBack);
  useEffect(() => (isListening ? onBackButton(() => latest.current()) : undefined), [isListening, latest]);
}
