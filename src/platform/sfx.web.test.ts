jest.mock('../assets/sounds', () => ({ soundFiles: { tap: 'tap.ogg', win: 'win.ogg' }, musicFile: 'music.ogg' }));

const SLOW_LINE_MS = 600;
const heard: string[] = [];
let isMixing = false;

/** Uses a file's name as its sound. */
class Mixer {
  destination = {};
  get currentTime() {
    return Date.now() / 1000;
  }
  resume = async () => {
    isMixing = true;
  };
  suspend = async () => {
    isMixing = false;
  };
  decodeAudioData = async (file: string) => file;
  createGain = () => ({ gain: {}, connect: () => {} });
  createBufferSource = () => ({
    buffer: '',
    playbackRate: {},
    connect: <Next>(next: Next) => next,
    start() {
      heard.push(this.buffer);
    },
  });
}

/** Loads a new page and touches it for the first time. */
function touchPage() {
  jest.useFakeTimers();
  jest.resetModules();
  const acts = new Map<string, () => void>();
  Object.assign(globalThis, {
    AudioContext: Mixer,
    addEventListener: (act: string, listener: () => void) => acts.set(act, listener),
    removeEventListener: () => {},
    fetch: async (address: string) => {
      await new Promise((answer) => setTimeout(answer, SLOW_LINE_MS));
      return { ok: true, arrayBuffer: async () => address };
    },
  });
  const { GameSfx } = require('./sfx.web') as typeof import('./sfx.web');
  acts.get('pointerup')?.();
  return GameSfx;
}

test('plays every other sound in time on a slow connection once a player has heard the buttons', async () => {
  const sounds = touchPage();
  const play = async (name: string) => {
    sounds.play(name);
    await jest.advanceTimersByTimeAsync(3 * SLOW_LINE_MS);
  };
  // The first sound takes too long to download and is skipped.
  for (const name of ['tap', 'tap', 'win']) await play(name);
  expect(heard).toEqual(['tap.ogg', 'win.ogg']);
});

test('suspends the audio context until there is something to play', async () => {
  const sounds = touchPage();
  await jest.advanceTimersByTimeAsync(0);
  expect(isMixing).toBe(false);
  sounds.play('tap');
  expect(isMixing).toBe(true);
});
