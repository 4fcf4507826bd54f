/**
 * Length of a turn at the tile tables. The table counts it down, and the service, or a match played on the phone, ends
 * the turn by then.
 */
export const TURN_SECONDS = 60;

export interface Turn {
  tableId: string;
  round: number;
  turnSeq?: number;
  turnIndex: number;
}

/** Returns a key for one turn of one hand at one table. Timers act only on the turn that they were set for. */
export const turnKeyOf = ({ tableId, round, turnSeq, turnIndex }: Turn): string =>
  `${tableId}|${round}|${turnSeq ?? 0}|${turnIndex}`;
