/**
 * The phases of a play, shared by animations and sounds: the card flies, a full trick stays for a while, and it is
 * swept up.
 */
export const FLY_MS = 260;
export const HOLD_MS = 950;
export const SWEEP_FLIGHT_MS = 380;
/** Delay between the cards of a swept trick. */
export const SWEEP_GAP_MS = 30;
export const SWEEP_MS = 440;
