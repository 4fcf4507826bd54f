import { BLINK, PATIENT_BOTS, SAVED_MATCH_MS } from './attendance';
import type { Service } from './service';
import type { Table } from './state';
import type { Tables } from './tables';

const LOOK_MS = 5000;
/** Others who have ended their match at the table wait for the next one, though not for a day. */
const REMATCH_WAIT_MS = 30 * 60_000;

/**
 * A phone that has been off for long keeps nobody waiting. A match that runs on the phone itself may be resumed; who is away
 * from one on the service is seen to there.
 */
export function freeForgottenSeats({ state, settings }: Service, tables: Tables): () => void {
  /** When each table was last found without anybody there. */
  const emptyAt = new WeakMap<Table, number>();
  let lookedAt = Date.now();
  /** Until then a phone may not have been heard because the service was off, or its machine asleep. */
  let phonesBackBy = lookedAt + settings.awayMs;

  const look = () => {
    const now = Date.now();
    const { awayMs } = settings;
    if (now - lookedAt > 2 * LOOK_MS) phonesBackBy = now + awayMs;
    lookedAt = now;
    if (now < phonesBackBy) return;
    for (const table of [...state.tables.values()]) {
      if (table.play?.hosted) continue;
      const players = tables.realPeople(table);
      const isEmpty = players.every(({ seenAt }) => now - seenAt > BLINK * awayMs);
      if (isEmpty) emptyAt.set(table, now);
      const isAwaited = Object.keys(table.reports).length > 0;
      const matchMs = isAwaited ? REMATCH_WAIT_MS : SAVED_MATCH_MS;
      const patience = table.play ? matchMs : awayMs * (isEmpty ? PATIENT_BOTS : 1);
      // In a waiting room the others' time runs only while somebody is there.
      const awaitedSince = table.play || isEmpty ? 0 : (emptyAt.get(table) ?? 0);
      for (const player of players) {
        if (now - Math.max(player.seenAt, awaitedSince) > patience) tables.leave(player, table.id, false);
      }
    }
  };
  const looks = setInterval(look, Math.min(LOOK_MS, settings.awayMs));
  return () => clearInterval(looks);
}
