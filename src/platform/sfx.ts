import type { AudioPlayer } from 'expo-audio';
import { musicFile, soundFiles } from '../assets/sounds';
import { onAppActive } from './appState';
import { createSoundPool } from './soundPool';

let library: typeof import('expo-audio') | undefined;

function audio() {
  if (library) return library;
  library = require('expo-audio') as typeof import('expo-audio');
  void heedRinger(false);
  return library;
}

/** Whether a phone that is set to silent or to shake silences the app, too: all of it, until told otherwise. */
async function heedRinger(on: boolean): Promise<void> {
  try {
    await audio().setAudioModeAsync({ ...BESIDE_OTHERS, playsInSilentMode: !on });
  } catch {
    // Then it sounds as it did.
  }
}

/** Without it each tap would pause the music that the player has brought along. */
const BESIDE_OTHERS = {
  interruptionMode: 'mixWithOthers',
  shouldPlayInBackground: false,
  shouldRouteThroughEarpiece: false,
  allowsBackgroundRecording: false,
} as const;

/** Each player looks all the time how far it is, for as long as the app is there. Nobody asks for it here. */
const UNWATCHED = { updateInterval: 3_600_000 };

const OFTEN_HEARD = ['tap', 'pop', 'click0', 'wood0', 'table0'];

function makePlayer(first: string) {
  const player = audio().createAudioPlayer(soundFiles[first], UNWATCHED);
  player.shouldCorrectPitch = false;
  let played = false;
  return {
    load(name: string) {
      player.replace(soundFiles[name]);
      played = false;
    },
    start(volume: number, rate: number) {
      player.volume = volume;
      player.setPlaybackRate(rate);
      // A sound that has ended stays at its end.
      if (played) void player.seekTo(0);
      played = true;
      player.play();
    },
  };
}

const pool = createSoundPool(makePlayer);
let music: AudioPlayer | undefined;
let musicOn = false;

function makeMusic() {
  const player = audio().createAudioPlayer(musicFile, UNWATCHED);
  player.loop = true;
  // The library plays on whatever sounded when the app was put away, though a match or a call may have begun since.
  onAppActive(() => {
    if (!musicOn) player.pause();
  });
  return player;
}

const playFx = (name: string, volume = 1, rate = 1) => {
  if (Object.hasOwn(soundFiles, name)) pool.play(name, volume, rate);
};

/** Plays the app's sounds by name; an unknown name stays silent. Another app's music goes on beside them. */
export const GameSfx = {
  playFx,
  play: (name: string) => playFx(name),
  warmup: () => pool.prepare(OFTEN_HEARD),
  heedRinger,
  startMusic(volume: number) {
    musicOn = true;
    music ??= makeMusic();
    music.volume = volume;
    music.play();
  },
  stopMusic() {
    musicOn = false;
    music?.pause();
  },
};
