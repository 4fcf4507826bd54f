/** The length of a turn at the tile tables. The service and a match on the phone end it by then, and the table counts it. */
export const TURN_SECONDS = 60;
