/** The course of a play, which pictures and sounds share: the card flies, the full trick lies there, and it is swept. */
export const FLY_MS = 260;
export const HOLD_MS = 950;
export const SWEEP_FLIGHT_MS = 380;
/** One card of the trick leaves after the other. */
export const SWEEP_GAP_MS = 30;
export const SWEEP_MS = 440;
