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

/** Sets whether the phone's silent and vibrate modes also mute everything that `GameSfx` plays. */
async function heedRinger(on: boolean): Promise<void> {
  try {
    await audio().setAudioModeAsync({ ...AUDIO_MODE, playsInSilentMode: !on });
  } catch {
    // The sounds keep their former setting.
  }
}

/**
 * Lets the app's sounds play together with those of other apps. Otherwise, the sound of a tap would pause the music
 * that the player is listening to.
 */
const AUDIO_MODE = {
  interruptionMode: 'mixWithOthers',
  shouldPlayInBackground: false,
  shouldRouteThroughEarpiece: false,
  allowsBackgroundRecording: false,
} as const;

/**
 * At this interval, each audio player checks whether it has to report its position, even while it is silent. The app
 * doesn't use these reports, so the interval is an hour.
 */
const PLAYER_OPTIONS = { updateInterval: 3_600_000 };

const FREQUENT_SOUNDS = ['tap', 'pop', 'click0', 'wood0', 'table0'];

function makePlayer(firstSound: string) {
  const player = audio().createAudioPlayer(soundFiles[firstSound], PLAYER_OPTIONS);
  player.shouldCorrectPitch = false;
  let hasPlayed = false;
  return {
    load(name: string) {
      player.replace(soundFiles[name]);
      hasPlayed = false;
    },
    start(volume: number, rate: number) {
      player.volume = volume;
      player.setPlaybackRate(rate);
      // An audio player stays at the end of the sound that it has played, so it has to go back to the start.
      if (hasPlayed) void player.seekTo(0);
      hasPlayed = true;
      player.play();
    },
  };
}

const pool = createSoundPool(makePlayer);
let music: AudioPlayer | undefined;
let isMusicOn = false;

function makeMusic() {
  const player = audio().createAudioPlayer(musicFile, PLAYER_OPTIONS);
  player.loop = true;
  // When the player returns to the app, the library resumes music that was playing before, although a match or call may
  // have started since.
  onAppActive(() => {
    if (!isMusicOn) player.pause();
  });
  return player;
}

const playFx = (name: string, volume = 1, rate = 1) => {
  if (Object.hasOwn(soundFiles, name)) pool.play(name, volume, rate);
};

/** Plays the app's sounds by name and ignores unknown names. Music from other apps keeps playing. */
export const GameSfx = {
  playFx,
  play: (name: string) => playFx(name),
  warmup: () => pool.prepare(FREQUENT_SOUNDS),
  heedRinger,
  startMusic(volume: number) {
    isMusicOn = true;
    music ??= makeMusic();
    music.volume = volume;
    music.play();
  },
  stopMusic() {
    isMusicOn = false;
    music?.pause();
  },
};
