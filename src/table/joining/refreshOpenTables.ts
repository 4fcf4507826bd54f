import { parseRecords } from '../../core/lookup';
import { api } from '../../core/service/api';
import { getAccessToken } from '../../core/service/http';
import { startStopwatch, unstartedStopwatch } from '../../core/stopwatch';
import { useAppStore } from '../../core/store';
import { internalStoreState } from '../../core/store/internalStoreState';
import type { Table } from '../../core/store/records';
import { stillSignedInGuard } from '../../core/store/staleResponses';
import { openTablesFromResponse } from '../../core/store/tables/openTables';

/** Loads the open tables into the store. Returns null if the player isn't signed in or the request fails. */
export async function refreshOpenTables(): Promise<Table[] | null> {
  if (!getAccessToken()) return null;
  const isStillSignedIn = stillSignedInGuard();
  const isNewest = internalStoreState.tables.ask();
  const listed = parseRecords((await api.tables().catch(() => null))?.tables);
  if (!listed || !isStillSignedIn()) return null;
  // A newer response has overtaken this one and is already in the store.
  if (!isNewest()) return useAppStore.getState().tables;
  const tables = openTablesFromResponse(listed, useAppStore.getState());
  const { tables: currentTables, hasTables } = useAppStore.getState();
  if (tables !== currentTables || !hasTables) useAppStore.setState({ tables, hasTables: true });
  return tables;
}

/**
 * Milliseconds for which callers share a response. This is just over half of 3 seconds: if two callers poll every 3
 * seconds, one of them gets the other's response.
 */
const RECENT_MS = 1600;
let lastRequest = { since: unstartedStopwatch, isHere: () => false, answer: Promise.resolve<Table[] | null>(null) };

/**
 * Loads the open tables for callers that poll every few seconds. The list is long, so several callers share one
 * response.
 */
export function refreshOpenTablesIfStale(): Promise<Table[] | null> {
  if (lastRequest.since() > RECENT_MS || !lastRequest.isHere()) {
    lastRequest = { since: startStopwatch(), isHere: stillSignedInGuard(), answer: refreshOpenTables() };
  }
  return lastRequest.answer;
}
