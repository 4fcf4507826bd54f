import { BOTS_ONLY_AWAY_FACTOR, RECONNECT_GRACE_FRACTION, SAVED_MATCH_MS } from './attendance';
import type { Service } from './service';
import type { Table } from './state';
import type { Tables } from './tables';

const POLL_MS = 5000;
/** How long a player can be away from a match that runs on phones, once somebody at the table has finished it. */
const REMATCH_WAIT_MS = 30 * 60_000;

/**
 * Frees the seats of players who have been offline for too long, so the others needn't wait. A player whose match runs
 * on their own phone keeps the seat for longer and can still resume the match. `MatchRoom` handles players who are
 * absent from a match on the service.
 */
export function startFreeingSeats({ state, settings }: Service, tables: Tables): () => void {
  /** When each table was last found with all its real players away. */
  const emptyAt = new WeakMap<Table, number>();
  let checkedAt = Date.now();
  /**
   * No seat is freed here before this time. It gives phones time to come back after the service was down or its machine
   * was asleep.
   */
  let phonesBackBy = checkedAt + settings.awayMs;

  const freeSeats = () => {
    const now = Date.now();
    const { awayMs } = settings;
    if (now - checkedAt > 2 * POLL_MS) phonesBackBy = now + awayMs;
    checkedAt = now;
    if (now < phonesBackBy) return;
    for (const table of [...state.tables.values()]) {
      if (table.play?.hosted) continue;
      const players = tables.realPeople(table);
      const isEmpty = players.every(({ seenAt }) => now - seenAt > RECONNECT_GRACE_FRACTION * awayMs);
      if (isEmpty) emptyAt.set(table, now);
      const hasResults = Object.keys(table.reports).length > 0;
      const matchMs = hasResults ? REMATCH_WAIT_MS : SAVED_MATCH_MS;
      const maxAbsenceMs = table.play ? matchMs : awayMs * (isEmpty ? BOTS_ONLY_AWAY_FACTOR : 1);
      // In the lobby, an absent player's time starts when another real player is there to wait for them. While all real
      // players are away, the longer limit applies.
      const awaitedSince = table.play || isEmpty ? 0 : (emptyAt.get(table) ?? 0);
      for (const player of players) {
        if (now - Math.max(player.seenAt, awaitedSince) > maxAbsenceMs) tables.leave(player, table.id, false);
      }
    }
  };
  const timer = setInterval(freeSeats, Math.min(POLL_MS, settings.awayMs));
  return () => clearInterval(timer);
}
