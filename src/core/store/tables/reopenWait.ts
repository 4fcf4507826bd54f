/** Time that the service has to reopen a table after a match. See `playerTableStatus` for what happens after that. */
export const REOPEN_WAIT_MS = 20_000;

const deadlines = new Map<string, number>();

/** Notes that the service is expected to reopen this table for a rematch. */
export function expectReopen(tableId: string, waitMs = REOPEN_WAIT_MS): void {
  deadlines.set(tableId, Date.now() + waitMs);
}

export function reopenState(tableId: string): 'wait' | 'late' | null {
  const deadline = deadlines.get(tableId);
  if (deadline === undefined) return null;
  return Date.now() < deadline ? 'wait' : 'late';
}

export function reopenDone(tableId: string): void {
  deadlines.delete(tableId);
}
