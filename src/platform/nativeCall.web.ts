import type { CallLaunch, nativeCall as PhoneCalls } from './nativeCall';

export type { CallLaunch };

const nothing = () => {};

export const nativeCall: typeof PhoneCalls = {
  available: false,
  startService: nothing,
  stopService: nothing,
  ring: nothing,
  ringback: nothing,
  keepScreenOn: nothing,
  proximity: nothing,
  callScreen: nothing,
  configure: nothing,
  markEnded: nothing,
  openFullScreenIntentSettings: nothing,
  canUseFullScreenIntent: async () => true,
  ringerSilent: async () => false,
  takeLaunchAction: async () => null,
};
