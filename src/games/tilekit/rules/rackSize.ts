/** Default size of a rack, in slots. */
export const RACK_COLS = 15;
export const RACK_ROWS = 2;
