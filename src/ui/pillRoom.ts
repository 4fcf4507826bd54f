import { useAppStore } from '../core/store';
import type { AppState } from '../core/store/storeTypes';
import { useAppSafeArea } from './insets';

/** Where the pill over the other screens leads back to; null while the player sits nowhere. */
export const tableToReturnTo = ({ game, lobbyTable }: AppState): 'game' | 'lobby' | null => {
  if (lobbyTable) return 'lobby';
  // The match has begun, though this phone may still have to reach it.
  return game ? 'game' : null;
};

/** For a screen whose own content would lie below the pill. */
export const useHasPill = (): boolean => useAppStore((state) => tableToReturnTo(state) !== null);

/** What the pill covers above the lower edge of a screen. */
const PILL_ROOM = 64;
export const usePillRoom = (): number => (useHasPill() ? PILL_ROOM : 0);

/** What covers the end of a page: the phone's own bar, and the way back to the player's table. */
export function usePageEnd(): number {
  const { bottom } = useAppSafeArea();
  return bottom + usePillRoom();
}
