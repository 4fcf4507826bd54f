// Runs the browser's sound code against a fake audio context and a slow fake `fetch`. Each test
// loads the module afresh, since its caches and flags live at module level, and then triggers the
// unlock handler as a first touch would. Sounds are identified by their file addresses all the way
// from download to `start`.
jest.mock('../assets/sounds', () => ({ soundFiles: { tap: 'tap.ogg', win: 'win.ogg' }, musicFile: 'music.ogg' }));

/**
 * Longer than the 0.4 seconds after which `playFx` skips a sound.
 */
const DOWNLOAD_MS = 600;
const played: string[] = [];
let isRunning = false;

/** An audio context that uses a file's address as its decoded sound. */
class FakeAudioContext {
  destination = {};
  get currentTime() {
    // Jest's fake timers also control `Date.now`, so the audio clock advances together with the
    // downloads.
    return Date.now() / 1000;
  }
  resume = async () => {
    isRunning = true;
  };
  suspend = async () => {
    isRunning = false;
  };
  decodeAudioData = async (file: string) => file;
  createGain = () => ({ gain: {}, connect: () => {} });
  createBufferSource = () => ({
    buffer: '',
    playbackRate: {},
    connect: <Next>(next: Next) => next,
    start() {
      played.push(this.buffer);
    },
  });
}

/** Loads a new page and touches it for the first time. */
function touchPage() {
  jest.useFakeTimers();
  jest.resetModules();
  const listeners = new Map<string, () => void>();
  Object.assign(globalThis, {
    AudioContext: FakeAudioContext,
    addEventListener: (event: string, listener: () => void) => listeners.set(event, listener),
    removeEventListener: () => {},
    fetch: async (address: string) => {
      await new Promise((resolve) => setTimeout(resolve, DOWNLOAD_MS));
      return { ok: true, arrayBuffer: async () => address };
    },
  });
  const { GameSfx } = require('./sfx.web') as typeof import('./sfx.web');
  listeners.get('pointerup')?.();
  return GameSfx;
}

test('downloads all other sounds after the first one, so that they play in time on a slow connection', async () => {
  const sounds = touchPage();
  const play = async (name: string) => {
    sounds.play(name);
    // This leaves time for two downloads in a row: after the first tap, `tap.ogg` arrives at 600
    // ms and `win.ogg`, which `loadOthers` fetches next, at 1200 ms.
    await jest.advanceTimersByTimeAsync(3 * DOWNLOAD_MS);
  };
  // The first sound takes too long to download and is skipped.
  for (const name of ['tap', 'tap', 'win']) await play(name);
  // Of the two taps, only the second is heard, because its sound is already decoded.
  expect(played).toEqual(['tap.ogg', 'win.ogg']);
});

test('suspends the audio context until there is something to play', async () => {
  const sounds = touchPage();
  // Lets the promise that follows `resume` settle, since the context is suspended only there.
  await jest.advanceTimersByTimeAsync(0);
  expect(isRunning).toBe(false);
  sounds.play('tap');
  expect(isRunning).toBe(true);
});
