jest.mock('../assets/sounds', () => ({ soundFiles: { tap: 'tap.ogg', win: 'win.ogg' }, musicFile: 'music.ogg' }));

const SLOW_LINE_MS = 600;
const heard: string[] = [];

/** Takes the name of a file for its sound. */
class Mixer {
  destination = {};
  get currentTime() {
    return Date.now() / 1000;
  }
  resume = async () => {};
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

test('once a player hears the buttons, no other sound misses its moment on a slow line', async () => {
  jest.useFakeTimers();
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
  const play = async (name: string) => {
    GameSfx.play(name);
    await jest.advanceTimersByTimeAsync(3 * SLOW_LINE_MS);
  };
  // The first one is fetched for too long itself.
  for (const name of ['tap', 'tap', 'win']) await play(name);
  expect(heard).toEqual(['tap.ogg', 'win.ogg']);
});
