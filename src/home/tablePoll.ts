import { useEffect, useRef } from 'react';
import { poll } from '../core/service/polling';
import { isAppActive } from '../platform/appState';
import { followOpenTables } from '../table/ways/openTables';

export const TABLES_REFRESH_MS = 5000;
/** Going back and forth between two tabs starts no request each time. */
const SHORTEST_PAUSE_MS = TABLES_REFRESH_MS - 250;

/** Keeps the open tables fresh while the player looks at the stage. */
export function useTablePoll(on: boolean): void {
  const startedAt = useRef(Number.NEGATIVE_INFINITY);
  useEffect(() => {
    if (!on) return;
    const look = async () => {
      const now = performance.now();
      if (!isAppActive() || now - startedAt.current < SHORTEST_PAUSE_MS) return;
      startedAt.current = now;
      await followOpenTables();
    };
    return poll(look, TABLES_REFRESH_MS).stop;
  }, [on]);
}
