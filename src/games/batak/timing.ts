/**
 * Milliseconds that each phase of a play takes, for both animations and sounds. First the card flies. Then a full trick
 * stays for a while and is swept up.
 */
export const FLY_MS = 260;
export const HOLD_MS = 950;
export const SWEEP_FLIGHT_MS = 380;
/** Delay between the cards of a swept trick. */
export const SWEEP_GAP_MS = 30;
export const SWEEP_MS = 440;
