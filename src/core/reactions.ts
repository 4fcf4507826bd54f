/**
 * What push messages, tapped notices and refusals set going in subsystems that the core doesn't know. Each puts its own
 * functions here when it first stands; until then the call does nothing.
 */
export const reactions = {
  /** A call may be ringing: ask the service. */
  checkIncomingCall: () => {},
  callEnded: (_callId: string) => {},
  /** Ends the player's call and voice chat while the service still knows who asks. */
  endTalks: () => {},
  /** The player's seat is gone from this window, and the voice at the table goes with it. */
  leaveTableVoice: () => {},
  /** Leads to the table, or tells the player why not. */
  acceptTableInvite: (_tableId: string) => {},
  /** The player's match may have ended while this phone was off. */
  matchMissed: (_tableId: string) => {},
  /** The service wants a consent that the player has not given: the terms may have changed since the app was opened. */
  consentMissing: () => {},
  /** The access token was refused. Ends when a new one is in place, or can't be had. */
  tokenRefused: async () => {},
};
