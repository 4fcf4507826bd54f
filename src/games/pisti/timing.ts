/**
 * Timing of a play, shared by animations and sounds. The card flies to the pile. If a player then gets the pile, the
 * card rests there first.
 */
export const FLY_MS = 300;
export const HOLD_MS = 450;
export const PISTI_HOLD_MS = 1100;
export const SWEEP_FLIGHT_MS = 380;

export const CELEBRATION_MS = 1700;
