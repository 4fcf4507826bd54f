import { useState } from 'react';
import { useAppStore } from '../core/store';
import type { StoreState } from '../core/store/storeTypes';
import { useAppSafeArea } from './insets';
import { useWhileUncovered } from './screenFocus';

/** Where the pill above the other screens leads: to a match or a lobby. Null if there is neither. */
export const gamePillTarget = ({ game, lobbyTable }: StoreState): 'game' | 'lobby' | null => {
  if (lobbyTable) return 'lobby';
  // Without a lobby, `game` is a match, even if this phone is still connecting to it.
  return game ? 'game' : null;
};

const hasPill = (state: StoreState): boolean => gamePillTarget(state) !== null;

/** Whether there is a match or a lobby that the pill leads to. Some screens don't show the pill even then. */
export const useHasGamePill = (): boolean => useAppStore(hasPill);

const PILL_INSET = 64;

/**
 * Returns how much space to leave for the pill at the bottom of a screen. While another screen covers this one, the
 * value doesn't change. Otherwise, sitting down at a table would re-render all covered screens, which takes time.
 */
export function useGamePillInset(): number {
  const [isPillShown, setPillShown] = useState(() => hasPill(useAppStore.getState()));
  useWhileUncovered(() => {
    setPillShown(hasPill(useAppStore.getState()));
    return useAppStore.subscribe((state, previous) => {
      if (hasPill(state) !== hasPill(previous)) setPillShown(hasPill(state));
    });
  }, []);
  return isPillShown ? PILL_INSET : 0;
}

/** Returns how much space to leave for the system's navigation bar and the pill at the bottom of a page. */
export function useBottomInset(): number {
  const { bottom } = useAppSafeArea();
  return bottom + useGamePillInset();
}
