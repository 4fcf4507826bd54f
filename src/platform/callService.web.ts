/*
 * Gives the browser the same call interface as the phone, but only the two tones do anything. The
 * other commands are empty, and the queries resolve at once to fixed answers.
 */
import { playUiSfx } from '../core/sounds';
import type { CallLaunch, nativeCall as PhoneCalls } from './callService';

export type { CallLaunch };

const nothing = () => {};

/** A tone that comes again until it is told to stop. */
function repeatedTone(sound: 'notify' | 'tick', everyMs: number) {
  let timer: ReturnType<typeof setInterval> | undefined;
  return (on: boolean) => {
    // Repeating the current state changes nothing, so a second `ring(true)` neither restarts the
    // rhythm nor starts another timer.
    if (on === (timer !== undefined)) return;
    clearInterval(timer);
    timer = undefined;
    if (!on) return;
    playUiSfx(sound);
    timer = setInterval(() => playUiSfx(sound), everyMs);
  };
}

export const nativeCall: typeof PhoneCalls = {
  available: false,
  startService: nothing,
  stopService: nothing,
  ring: repeatedTone('notify', 2000),
  ringback: repeatedTone('tick', 2500),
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
