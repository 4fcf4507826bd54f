import { playCallTone } from '../core/sounds';
import { buzz } from '../core/store/prefs';
import { GameSfx } from '../platform/sfx';
import { currentEngine } from './engine';

/** A tone that comes again until it is told to stop. `prepare` hears of both, and the first tone waits for it. */
function repeatedTone(play: () => void, everyMs: number, prepare = async (_on: boolean) => {}) {
  let timer: ReturnType<typeof setInterval> | undefined;
  return (on: boolean) => {
    if (on === (timer !== undefined)) return;
    clearInterval(timer);
    timer = undefined;
    const prepared = prepare(on);
    if (!on) return;
    const started = setInterval(play, everyMs);
    timer = started;
    void prepared.then(() => timer === started && play());
  };
}

function ring() {
  playCallTone('notify');
  buzz(500);
}

let heedsRinger = false;
/** Not while a table's voices are heard: `expo-audio` would take them from the headset to the loudspeaker with it. */
const heedRinger = async (on: boolean) => {
  const heeds = on && !currentEngine('table');
  if (heeds === heedsRinger) return;
  heedsRinger = heeds;
  await GameSfx.heedRinger(heeds);
};

/** The app's own sounds for a call, where the phone has none. A silenced phone only shakes, as with any other call. */
export const callTones = {
  ring: repeatedTone(ring, 2000, heedRinger),
  ringback: repeatedTone(() => playCallTone('tick'), 2500),
};
