import { useMemo, useRef, useState } from 'react';
import type { TableStage } from './tableStage';

/** The tiles that the player has raised on the rack: `most` of them, and of more the last ones. */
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
      /** For a move. A tap that still waits for a second one was a single one: the player has gone on. */
      chosen() {
        const tapped = stage.places.rack.current?.tapped();
        return tapped ? tap(latest.current, tapped) : latest.current;
      },
    };
  }, [stage, most]);
  /** The clock may have thrown one, and nobody could let go of it any more. */
  const keep = (isHeld: (tileId: string) => boolean) => {
    if (!selected.every(isHeld)) choose(selected.filter(isHeld));
  };
  return { selected, keep, ...actions };
}
