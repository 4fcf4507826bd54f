/** The slots of a rack, where a game names no others. */
export const RACK_COLS = 15;
export const RACK_ROWS = 2;
