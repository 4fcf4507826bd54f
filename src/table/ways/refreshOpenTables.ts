import { recordsOf } from '../../core/lookup';
import { api } from '../../core/service/api';
import { getAccessToken } from '../../core/service/http';
import { longAgo, stopwatch } from '../../core/stopwatch';
import { useAppStore } from '../../core/store';
import { stillPlaying } from '../../core/store/lateAnswers';
import type { Table } from '../../core/store/records';
import { storeGuards } from '../../core/store/storeGuards';
import { openTablesOf } from '../../core/store/tables/openTables';

/** Puts the open tables of this moment into the store. Null when nobody is signed in or nothing came. */
export async function refreshOpenTables(): Promise<Table[] | null> {
  if (!getAccessToken()) return null;
  const isHere = stillPlaying();
  const isNewest = storeGuards.tables.ask();
  const listed = recordsOf((await api.tables().catch(() => null))?.tables);
  if (!listed || !isHere()) return null;
  // What has overtaken this answer is in the store.
  if (!isNewest()) return useAppStore.getState().tables;
  const tables = openTablesOf(listed, useAppStore.getState());
  const { tables: held, hasTables } = useAppStore.getState();
  if (tables !== held || !hasTables) useAppStore.setState({ tables, hasTables: true });
  return tables;
}

/** A little more than half of the pause between two looks: of two who look in turn, one always finds the other's answer. */
const RECENT_MS = 1600;
let latest = { since: longAgo, isHere: () => false, answer: Promise.resolve<Table[] | null>(null) };

/** For those who look every few seconds. Several do at a time, and the list is long: one answer serves them all. */
export function followOpenTables(): Promise<Table[] | null> {
  if (latest.since() > RECENT_MS || !latest.isHere()) {
    latest = { since: stopwatch(), isHere: stillPlaying(), answer: refreshOpenTables() };
  }
  return latest.answer;
}
