import { useHasPill } from '../../table/lobby/ActiveGamePill';
import { useAppSafeArea } from '../../ui/insets';

const PILL_ROOM = 64;

/** What covers the end of a page: the phone's own bar, and the way back to the player's table. */
export function usePageEnd(): number {
  const { bottom } = useAppSafeArea();
  return bottom + (useHasPill() ? PILL_ROOM : 0);
}
