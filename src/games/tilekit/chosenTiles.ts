import { useMemo, useRef, useState } from 'react';
import { isOpeningTap, isSlowHand } from '../../ui/SecondTap';
import type { TableStage } from './tableStage';

/** The tiles that the player has raised on the rack: `most` of them, and of more the last ones. */
export function useChosenTiles(stage: TableStage, most = Number.POSITIVE_INFINITY) {
  const [selected, choose] = useState<string[]>([]);
  const latest = useRef(selected);
  latest.current = selected;
  const last = useRef({ tileId: '', at: 0 });
  const actions = useMemo(() => {
    // A slow hand that taps a tile twice means one tap. A quick one lets go of it as soon as it likes.
    const isSecond = (tileId: string) =>
      isSlowHand() && tileId === last.current.tileId && isOpeningTap(last.current.at);
    const tap = (held: string[], tileId: string) =>
      held.includes(tileId) ? held.filter((id) => id !== tileId) : [...held, tileId].slice(-most);
    return {
      clear: () => choose([]),
      toggle(tileId: string) {
        if (isSecond(tileId)) return;
        last.current = { tileId, at: performance.now() };
        choose((held) => tap(held, tileId));
      },
      /** For a move. A tap that still waits for a second one was a single one: the player has gone on. */
      chosen() {
        const tapped = stage.places.rack.current?.tapped();
        return tapped && !isSecond(tapped) ? tap(latest.current, tapped) : latest.current;
      },
    };
  }, [stage, most]);
  /** The clock may have thrown one, and nobody could let go of it any more. */
  const keep = (isHeld: (tileId: string) => boolean) => {
    if (!selected.every(isHeld)) choose(selected.filter(isHeld));
  };
  return { selected, keep, ...actions };
}
