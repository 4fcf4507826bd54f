import { useRef } from 'react';
import { poll } from '../core/service/polling';
import { sendLowPriority } from '../core/service/sendLowPriority';
import { startStopwatch, unstartedStopwatch } from '../core/stopwatch';
import { isAppActive } from '../platform/appState';
import { refreshOpenTablesIfStale } from '../table/joining/refreshOpenTables';
import { useWhileFocused } from '../ui/screenFocus';

export const TABLES_REFRESH_MS = 5000;
/** Minimum milliseconds between two requests. Without it, switching tabs back and forth would send more of them. */
const MIN_INTERVAL_MS = TABLES_REFRESH_MS - 250;

/** Polls the open tables while the stage is visible. */
export function useAutoTableListRefresh(isStageVisible: boolean): void {
  const sinceStart = useRef(unstartedStopwatch);
  useWhileFocused(() => {
    if (!isStageVisible) return;
    const refreshTables = async () => {
      if (!isAppActive() || sinceStart.current() < MIN_INTERVAL_MS) return;
      sinceStart.current = startStopwatch();
      await sendLowPriority(refreshOpenTablesIfStale);
    };
    return poll(refreshTables, TABLES_REFRESH_MS).stop;
  }, [isStageVisible]);
}
