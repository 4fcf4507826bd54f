/**
 * Milliseconds that the parts of a play take, for both animations and sounds. First the card flies. A full trick then
 * stays for a while, and each of its cards flies to the winner.
 */
export const FLY_MS = 260;
export const HOLD_MS = 950;
export const SWEEP_FLIGHT_MS = 380;
/** Delay between the cards that fly to the winner. */
export const SWEPT_CARD_GAP_MS = 30;
/** Duration of the stage in which the trick is swept up. It ends just before the last card would land. */
export const SWEEP_MS = 440;
