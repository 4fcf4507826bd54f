import { useState } from 'react';
import { useAppStore } from '../core/store';
import type { AppState } from '../core/store/storeTypes';
import { useAppSafeArea } from './insets';
import { useWhileInSight } from './useScreenFocus';

/** Where the pill over the other screens leads back to; null while the player sits nowhere. */
export const tableToReturnTo = ({ game, lobbyTable }: AppState): 'game' | 'lobby' | null => {
  if (lobbyTable) return 'lobby';
  // The match has begun, though this phone may still have to reach it.
  return game ? 'game' : null;
};

const hasPill = (state: AppState): boolean => tableToReturnTo(state) !== null;

/** For a screen whose own content would lie below the pill. */
export const useHasPill = (): boolean => useAppStore(hasPill);

const PILL_ROOM = 64;

/**
 * What the pill covers above the lower edge of a screen. One that lies under another makes room only when the player comes
 * back to it, so that nobody who sits down at a table waits for that.
 */
export function usePillRoom(): number {
  const [covered, setCovered] = useState(() => hasPill(useAppStore.getState()));
  useWhileInSight(() => {
    setCovered(hasPill(useAppStore.getState()));
    return useAppStore.subscribe((state, former) => {
      if (hasPill(state) !== hasPill(former)) setCovered(hasPill(state));
    });
  }, []);
  return covered ? PILL_ROOM : 0;
}

/** What covers the end of a page: the phone's own bar, and the way back to the player's table. */
export function usePageEnd(): number {
  const { bottom } = useAppSafeArea();
  return bottom + usePillRoom();
}
