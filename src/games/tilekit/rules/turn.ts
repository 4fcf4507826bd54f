/** The length of a turn at the tile tables. The service and a match on the phone end it by then, and the table counts it. */
export const TURN_SECONDS = 60;

export interface Turn {
  tableId: string;
  round: number;
  turnSeq?: number;
  turnIndex: number;
}

/** Names one turn of one hand at one table: timers act only on the turn that they were set for. */
export const turnKeyOf = ({ tableId, round, turnSeq, turnIndex }: Turn): string =>
  `${tableId}|${round}|${turnSeq ?? 0}|${turnIndex}`;
