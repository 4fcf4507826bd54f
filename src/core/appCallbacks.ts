/**
 * Lets the core call subsystems that it doesn't know, for example when a push message arrives. Until a function is
 * installed here, calling it does nothing.
 */
export const appCallbacks = {
  /** Asks the service whether a call is ringing. */
  checkIncomingCall: () => {},
  callEnded: (_callId: string) => {},
  /** Ends the player's call and voice chat. Call this while the app still has their token. */
  endTalks: () => {},
  /** Leaves the table's voice chat, because this window has lost the player's seat. */
  leaveTableVoice: () => {},
  /** Tries to take the player to a table that they were invited to. */
  acceptTableInvite: (_tableId: string) => {},
  /** Handles a match that may have ended without this phone noticing. */
  matchMissed: (_tableId: string) => {},
  /**
   * Called when the service refuses a request because the player's birth date or consent is missing. The terms may have
   * changed since launch.
   */
  consentMissing: () => {},
  /** Renews an access token that was refused. Resolves once there is a new one or the attempt has failed. */
  tokenRefused: async () => {},
};
