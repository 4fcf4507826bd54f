import { musicFile, soundFiles } from '../assets/sounds';

// The Web Audio API overlaps sounds, changes their pitch and loops music without a gap, all without a library.

/** Downloaded sounds that haven't been decoded yet. */
const files = new Map<string, Promise<ArrayBuffer | null>>();
/** Decoded sounds, which are many times as large as their files. */
const decoded = new Map<string, Promise<AudioBuffer | null>>();
let context: AudioContext | undefined;
/**
 * Whether the `AudioContext` has been needed yet. Until then, it is kept suspended, because a running one uses the
 * processor even in silence.
 */
let hasPlayed = false;
let musicVolume: number | null = null;
let music: { source: AudioBufferSourceNode; gain: GainNode } | undefined;

/** Events after which browsers allow the page to play sounds. A touch counts only once the finger is lifted. */
const UNLOCK_EVENTS = ['mousedown', 'pointerup', 'keydown'] as const;
function unlock() {
  context ??= new AudioContext({ latencyHint: 'interactive' });
  void context.resume().then(() => {
    for (const event of UNLOCK_EVENTS) window.removeEventListener(event, unlock, true);
    if (musicVolume !== null) void playMusic();
    else if (!hasPlayed) void context?.suspend();
  });
}
for (const event of UNLOCK_EVENTS) window.addEventListener(event, unlock, true);

// The bundler turns an imported sound into its URL in the browser, and into a number on a phone.
const soundAddress = (name: string) => String(soundFiles[name]);

/**
 * Returns the cached result for an address, or else calls `get`. A failed result isn't cached, because the next attempt
 * may succeed.
 */
async function cached<Value>(
  cache: Map<string, Promise<Value | null>>,
  address: string,
  get: () => Promise<Value | null>,
) {
  const pending = cache.get(address) ?? get().catch(() => null);
  cache.set(address, pending);
  const found = await pending;
  if (!found) cache.delete(address);
  return found;
}

const fetchSound = (address: string) =>
  cached(files, address, async () => {
    const response = await fetch(address);
    return response.ok ? response.arrayBuffer() : null;
  });

function resumeContext() {
  if (hasPlayed) return;
  hasPlayed = true;
  void context?.resume();
}

const loadSound = (address: string) =>
  cached(decoded, address, async () => {
    const file = await fetchSound(address);
    // Decoding detaches the file's buffer, so it can't be used again.
    files.delete(address);
    return file && context ? context.decodeAudioData(file) : null;
  });

async function playFx(name: string, volume = 1, rate = 1) {
  if (!context || !Object.hasOwn(soundFiles, name)) return;
  resumeContext();
  const requestedAt = context.currentTime;
  const buffer = await loadSound(soundAddress(name));
  if (!buffer) return;
  void loadOthers();
  // A sound that took too long to download is skipped, because its moment has passed.
  if (context.currentTime - requestedAt > 0.4) return;
  const { source } = connect(buffer, volume);
  source.playbackRate.value = rate;
  source.start();
}

let isLoadingOthers = false;

/**
 * Downloads all other sounds after the first one, so that they play in time. One download at a time leaves a slow
 * connection free for the screens.
 */
async function loadOthers() {
  if (isLoadingOthers) return;
  isLoadingOthers = true;
  for (const name of Object.keys(soundFiles)) {
    if (decoded.has(soundAddress(name)) || (await fetchSound(soundAddress(name)))) continue;
    isLoadingOthers = false;
    return;
  }
}

function connect(buffer: AudioBuffer, volume: number) {
  const source = context!.createBufferSource();
  const gain = context!.createGain();
  source.buffer = buffer;
  gain.gain.value = volume;
  source.connect(gain).connect(context!.destination);
  return { source, gain };
}

async function playMusic() {
  if (!context || music) return;
  resumeContext();
  const buffer = await loadSound(String(musicFile));
  if (!buffer || music || musicVolume === null) return;
  music = connect(buffer, musicVolume);
  music.source.loop = true;
  music.source.start();
}

/** Plays the app's sounds by name and ignores unknown names. */
export const GameSfx = {
  playFx: (name: string, volume?: number, rate?: number) => void playFx(name, volume, rate),
  play: (name: string) => void playFx(name),
  warmup() {
    // Sounds are decoded only after the player's first touch, so this just downloads them into the browser's cache.
    for (const name of ['tap', 'pop']) fetch(soundAddress(name)).catch(() => {});
  },
  /** Browsers don't reveal whether the phone is in silent mode. */
  heedRinger: async (_on: boolean) => {},
  startMusic(volume: number) {
    musicVolume = volume;
    void playMusic();
  },
  stopMusic() {
    musicVolume = null;
    music?.source.stop();
    music = undefined;
  },
};
