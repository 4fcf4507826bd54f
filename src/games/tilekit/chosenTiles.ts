import { useMemo, useRef, useState } from 'react';
import type { TableFlightAndNoticeActions } from './tableFeedback';

/** Tracks the tiles that the player has selected on the rack, at most the last `max` of them. */
export function useChosenTiles(stage: TableFlightAndNoticeActions, max = Number.POSITIVE_INFINITY) {
  const [selected, setSelected] = useState<string[]>([]);
  const latest = useRef(selected);
  latest.current = selected;
  const actions = useMemo(() => {
    const withToggled = (ids: string[], tileId: string) =>
      ids.includes(tileId) ? ids.filter((id) => id !== tileId) : [...ids, tileId].slice(-max);
    return {
      clear: () => setSelected([]),
      toggle: (tileId: string) => setSelected((held) => withToggled(held, tileId)),
      /**
       * Returns the selected tiles for a move. After a quick tap on a tile, the rack waits for a possible second tap
       * before it selects or deselects the tile. If the player makes the move during that time, the tap already counts.
       */
      chosen() {
        const tappedId = stage.places.rack.current?.tapped();
        return tappedId ? withToggled(latest.current, tappedId) : latest.current;
      },
    };
  }, [stage, max]);
  /**
   * Deselects tiles that have left the rack. When time runs out, a selected tile may be discarded automatically, and
   * the player could no longer deselect it.
   */
  const keep = (isHeld: (tileId: string) => boolean) => {
    if (!selected.every(isHeld)) setSelected(selected.filter(isHeld));
  };
  return { selected, keep, ...actions };
}
