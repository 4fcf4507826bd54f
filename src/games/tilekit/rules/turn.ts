/**
 * Time limit of a turn at the tile tables, in seconds. After that, the match's host starts to play for the player. The
 * host is the service or the phone.
 */
export const TURN_SECONDS = 60;

export interface TurnKeyFields {
  tableId: string;
  round: number;
  turnSeq?: number;
  turnIndex: number;
}

/**
 * Returns a key for one turn of one hand at one table. Timers compare it, so that they act only on the turn that they
 * were set for.
 */
export const turnKeyOf = ({ tableId, round, turnSeq, turnIndex }: TurnKeyFields): string =>
  `${tableId}|${round}|${turnSeq ?? 0}|${turnIndex}`;
