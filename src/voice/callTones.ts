import { playCallTone } from '../core/sounds';
import { buzz } from '../core/store/prefs';
import { GameSfx } from '../platform/sfx';
import { currentEngine } from './engine';

/**
 * Returns a function that starts or stops a repeated tone. The function calls `prepare` in both cases. The first tone
 * waits until `prepare` has finished, but not longer than `everyMs`.
 */
function repeatedTone(play: () => void, everyMs: number, prepare = async (_on: boolean) => {}) {
  let timer: ReturnType<typeof setInterval> | undefined;
  return (on: boolean) => {
    if (on === (timer !== undefined)) return;
    clearInterval(timer);
    timer = undefined;
    const prepared = prepare(on);
    if (!on) return;
    const thisTimer = setInterval(play, everyMs);
    timer = thisTimer;
    void prepared.then(() => timer === thisTimer && play());
  };
}

function ring() {
  playCallTone('notify');
  buzz(500);
}

let heedsRinger = false;
/**
 * Sets whether the app's sounds respect the phone's silent mode. If the ringing begins during a table's voice chat, the
 * sounds ignore silent mode: changing this setting with `expo-audio` would also move the voices from the headset to the
 * loudspeaker.
 */
const heedRinger = async (on: boolean) => {
  const heeds = on && !currentEngine('table');
  if (heeds === heedsRinger) return;
  heedsRinger = heeds;
  await GameSfx.heedRinger(heeds);
};

/** The app's own call tones, used where there is no native call module. */
export const callTones = {
  ring: repeatedTone(ring, 2000, heedRinger),
  ringback: repeatedTone(() => playCallTone('tick'), 2500),
};
