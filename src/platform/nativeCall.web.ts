/*
 * Gives the browser the phone's call interface with idle operations, so callers need no case of
 * their own.
 */
import type { CallLaunchAction, nativeCall as PhoneCalls } from './nativeCall';

export type { CallLaunchAction };

const doNothing = () => {};

export const nativeCall: typeof PhoneCalls = {
  available: false,
  startService: doNothing,
  stopService: doNothing,
  ring: doNothing,
  ringback: doNothing,
  keepScreenOn: doNothing,
  proximity: doNothing,
  callScreen: doNothing,
  configure: doNothing,
  markEnded: doNothing,
  openFullScreenIntentSettings: doNothing,
  // The phone's version gives these same answers when it has no native module.
  canUseFullScreenIntent: async () => true,
  ringerSilent: async () => false,
  takeLaunchAction: async () => null,
};
