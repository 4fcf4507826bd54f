import { musicFile, soundFiles } from '../assets/sounds';

// The browser's own mixer: it overlaps sounds, bends their pitch and loops music without a gap, and needs no library.

/** Sounds that nobody has heard yet. */
const files = new Map<string, Promise<ArrayBuffer | null>>();
/** Ten times as large as their files. */
const decoded = new Map<string, Promise<AudioBuffer | null>>();
let context: AudioContext | undefined;
/** A mixer works all the time, also while nothing sounds. For whoever has the sounds off it never begins. */
let isHeard = false;
let musicVolume: number | null = null;
let music: { source: AudioBufferSourceNode; gain: GainNode } | undefined;

/** A page may not sound before the player has done something; a finger counts only once it is lifted. */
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

// The bundler gives a sound as a number on a phone and as its address here.
const soundAddress = (name: string) => String(soundFiles[name]);

/** What `get` brings is kept, but not when it failed: the next time may go well. */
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
    // Decoding empties the file.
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
  // A sound that had to be fetched for long belongs to a moment that has passed.
  if (context.currentTime - askedAt > 0.4) return;
  const { source } = connect(buffer, volume);
  source.playbackRate.value = rate;
  source.start();
}

let loadsOthers = false;

/** Whoever hears one sound will hear others, and each belongs to its moment. One at a time leaves a slow line to the screens. */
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

/** Plays the app's sounds by name; an unknown name stays silent. */
export const GameSfx = {
  playFx: (name: string, volume?: number, rate?: number) => void playFx(name, volume, rate),
  play: (name: string) => void playFx(name),
  warmup() {
    // Decoding has to wait for the first touch; until then the browser's cache keeps them.
    for (const name of ['tap', 'pop']) fetch(soundAddress(name)).catch(() => {});
  },
  /** A browser doesn't tell a page how the phone is set. */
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
