import { playCallTone } from '../core/sounds';

/** A tone that comes again until it is told to stop. */
function repeatedTone(sound: 'notify' | 'tick', everyMs: number) {
  let timer: ReturnType<typeof setInterval> | undefined;
  return (on: boolean) => {
    if (on === (timer !== undefined)) return;
    clearInterval(timer);
    timer = undefined;
    if (!on) return;
    playCallTone(sound);
    timer = setInterval(() => playCallTone(sound), everyMs);
  };
}

/** The app's own sounds for a call, where the phone has none. */
export const callTones = {
  ring: repeatedTone('notify', 2000),
  ringback: repeatedTone('tick', 2500),
};
