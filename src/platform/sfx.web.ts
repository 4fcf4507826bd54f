import { musicFile, soundFiles } from '../assets/sounds';

// The Web Audio API overlaps sounds, changes their pitch and loops music without a gap, all without a library.

/** Downloaded sounds that haven't been decoded yet. */
const files = new Map<string, Promise<ArrayBuffer | null>>();
/** Decoded sounds, which are ten times as large as their files. */
const decoded = new Map<string, Promise<AudioBuffer | null>>();
let context: AudioContext | undefined;
/**
 * Whether anything has been played yet. A running `AudioContext` uses the processor even in silence, so it stays
 * suspended for players who have turned the sounds off.
 */
let isHeard = false;
let musicVolume: number | null = null;
let music: { source: AudioBufferSourceNode; gain: GainNode } | undefined;

/**
 * Browsers allow a page no sound until the player has interacted with it. A touch counts only once the finger is
 * lifted.
 */
const FIRST_ACTS = ['mousedown', 'pointerup', 'keydown'] as const;
function unlock() {
  context ??= new AudioContext({ latencyHint: 'interactive' });
  void context.resume().then(() => {
    for (const act of FIRST_ACTS) window.removeEventListener(act, unlock, true);
    if (musicVolume !== null) void playMusic();
    else if (!isHeard) void context?.suspend();
  });
}
for (const act of FIRST_ACTS) window.addEventListener(act, unlock, true);

// The bundler resolves a sound to a number on a phone, but to its URL here.
const soundAddress = (name: string) => String(soundFiles[name]);

/** Caches the result of `get`, unless it failed: the next attempt may succeed. */
async function once<Kept>(kept: Map<string, Promise<Kept | null>>, address: string, get: () => Promise<Kept | null>) {
  const waiting = kept.get(address) ?? get().catch(() => null);
  kept.set(address, waiting);
  const found = await waiting;
  if (!found) kept.delete(address);
  return found;
}

const fetchSound = (address: string) =>
  once(files, address, async () => {
    const response = await fetch(address);
    return response.ok ? response.arrayBuffer() : null;
  });

function wakeMixer() {
  if (isHeard) return;
  isHeard = true;
  void context?.resume();
}

const load = (address: string) =>
  once(decoded, address, async () => {
    const file = await fetchSound(address);
    // Decoding detaches the file's buffer.
    files.delete(address);
    return file && context ? context.decodeAudioData(file) : null;
  });

async function playFx(name: string, volume = 1, rate = 1) {
  if (!context || !Object.hasOwn(soundFiles, name)) return;
  wakeMixer();
  const askedAt = context.currentTime;
  const buffer = await load(soundAddress(name));
  if (!buffer) return;
  void loadOthers();
  // A sound that took too long to download is skipped, because its moment has passed.
  if (context.currentTime - askedAt > 0.4) return;
  const { source } = connect(buffer, volume);
  source.playbackRate.value = rate;
  source.start();
}

let loadsOthers = false;

/**
 * Downloads all other sounds once one has been played, so that they play in time. One download at a time leaves a slow
 * connection free for the screens.
 */
async function loadOthers() {
  if (loadsOthers) return;
  loadsOthers = true;
  for (const name of Object.keys(soundFiles)) {
    if (decoded.has(soundAddress(name)) || (await fetchSound(soundAddress(name)))) continue;
    loadsOthers = false;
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
  wakeMixer();
  const buffer = await load(String(musicFile));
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
    // Decoding has to wait for the first touch. Until then, the files are in the browser's cache.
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
