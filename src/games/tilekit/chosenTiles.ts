import { useMemo, useRef, useState } from 'react';
import type { TableStage } from './tableStage';

/** Tracks the tiles that the player has selected on the rack, at most the last `most` of them. */
export function useChosenTiles(stage: TableStage, most = Number.POSITIVE_INFINITY) {
  const [selected, choose] = useState<string[]>([]);
  const latest = useRef(selected);
  latest.current = selected;
  const actions = useMemo(() => {
    const tap = (held: string[], tileId: string) =>
      held.includes(tileId) ? held.filter((id) => id !== tileId) : [...held, tileId].slice(-most);
    return {
      clear: () => choose([]),
      toggle: (tileId: string) => choose((held) => tap(held, tileId)),
      /**
       * Returns the selection for a move. A tap that still waits for a second one counts as a single tap, because the
       * player has moved on.
       */
      chosen() {
        const tapped = stage.places.rack.current?.tapped();
        return tapped ? tap(latest.current, tapped) : latest.current;
      },
    };
  }, [stage, most]);
  /**
   * Deselects tiles that are gone. One may have been discarded when time ran out, and the player couldn't deselect it
   * any more.
   */
  const keep = (isHeld: (tileId: string) => boolean) => {
    if (!selected.every(isHeld)) choose(selected.filter(isHeld));
  };
  return { selected, keep, ...actions };
}
