import { AppState } from 'react-native';
import type { SoundFile } from '../assets/sounds';
import { GameSfx } from '../platform/sfx';
import { ownPropertyOf } from './lookup';
import { startStopwatch } from './stopwatch';
import { useAppStore } from './store';

const UI_SOUNDS: Partial<Record<SoundFile, { volume: number; gap?: number }>> = {
  tap: { volume: 0.22, gap: 45 },
  pop: { volume: 0.5, gap: 60 },
  tick: { volume: 0.45, gap: 28 },
  coin: { volume: 0.7, gap: 50 },
  swipe: { volume: 0.35, gap: 120 },
  whoosh: { volume: 0.5, gap: 90 },
  coins: { volume: 0.85 },
  reward: { volume: 0.9 },
  gift: { volume: 0.9 },
  celebrate: { volume: 0.9 },
  notify: { volume: 0.75 },
  error: { volume: 0.6 },
  ob1: { volume: 0.06 },
  ob2: { volume: 0.055 },
  ob3: { volume: 0.06 },
  ob4: { volume: 0.06 },
};

const GAME_GAPS: Partial<Record<GameSound, number>> = {
  slide: 55,
  pick: 40,
  place: 40,
  cardSlide: 28,
  cardPlace: 30,
  cardFlip: 30,
  knock: 60,
  pop: 60,
  // Bots take all free seats at the same moment, and that many sounds at once are a loud crackle.
  join: 60,
  ready: 60,
};

const GAME_VOLUMES: Partial<Record<GameSound, number>> = {
  shuffle: 0.75,
  join: 0.6,
  ready: 0.6,
  cardShuffle: 0.6,
  cardStart: 1,
  pisti: 0.85,
  cardSkip: 0.7,
  cardReverse: 0.7,
  cardPlus: 0.75,
  cardWild: 0.65,
  night: 0.7,
  day: 0.7,
  gavel: 0.7,
  reveal: 0.7,
  toll: 0.65,
  ding: 0.7,
  startChime: 1,
  pop: 0.4,
  whoosh: 0.4,
  notify: 0.6,
  coins: 0.6,
  error: 0.45,
};

/** Number of recordings of each sound that has several. They keep a busy table from sounding mechanical. */
const TAKE_COUNTS = { click: 5, wood: 5, table: 5, cardSlide: 5, cardPlace: 5, cardFlip: 3, cardCollect: 3 };
type SampleSet = keyof typeof TAKE_COUNTS;

const between = (from: number, to: number) => from + Math.random() * (to - from);

function play(name: string, volume: number | undefined, rate: number) {
  try {
    if (GameSfx?.playFx) GameSfx.playFx(name, volume, rate);
    else GameSfx?.play?.(name);
  } catch {
    // The app also works without sound.
  }
}

function warmup() {
  try {
    GameSfx?.warmup?.();
  } catch {
    // The app also works without sound.
  }
}

/**
 * Returns a function that checks whether a sound may play, because it hasn't played within the last `gap` milliseconds.
 * If so, the function also records the current time.
 */
function makeLimiter() {
  const last = new Map<string, number>();
  return (name: string, gap = 0) => {
    const now = Date.now();
    const passed = now - (last.get(name) ?? Number.NEGATIVE_INFINITY);
    // After the clock was set back, a sound must not stay silent until the clock has caught up.
    if (passed >= 0 && passed < gap) return false;
    last.set(name, now);
    return true;
  };
}

export interface UiSoundOptions {
  volume?: number;
  rate?: number;
  /** Varies the pitch slightly each time. */
  vary?: boolean;
}

const canPlayUi = makeLimiter();

/** Plays a sound of the interface, such as that of a button or a notice. */
export function playUiSfx(name: SoundFile, { volume, rate = 1, vary = false }: UiSoundOptions = {}): void {
  if (useAppStore.getState().prefs.sound === false) return;
  const sound = UI_SOUNDS[name];
  if (!canPlayUi(name, sound?.gap)) return;
  play(name, volume ?? sound?.volume, vary ? rate * between(0.94, 1.06) : rate);
}

/** Plays the tone of a ringing call. Unlike button sounds, it can't be turned off in the app's settings. */
export const playCallTone = (name: 'notify' | 'tick') => play(name, UI_SOUNDS[name]?.volume, 1);

/** Loads a few frequent sounds before the first one is needed. */
export const warmupUiSfx = warmup;

let isMuted = false;
const canPlayGame = makeLimiter();
const lastTake: Partial<Record<SampleSet, number>> = {};

const isGameSilent = () => isMuted || useAppStore.getState().prefs.gameSound === false;

/** Mutes the sounds of the table, or lets them play if the player's settings allow that. */
export function setGameSfxMuted(value: boolean): void {
  isMuted = value;
}

export function warmupGameSfx(): void {
  if (!isGameSilent()) warmup();
}

/** A knock that plays later than this no longer matches anything on the table. */
const MAX_LATENESS_MS = 400;
/**
 * A busy phone would play all overdue knocks at the same moment. Within this time, only one delayed knock of each kind
 * plays.
 */
const MIN_KNOCK_GAP_MS = 15;
const canPlayKnock = makeLimiter();

function playKnock(set: SampleSet, base: number, rate = 1, delay = 0) {
  const takeCount = TAKE_COUNTS[set];
  let take = Math.floor(Math.random() * takeCount);
  if (take === lastTake[set]) take = (take + 1 + Math.floor(Math.random() * (takeCount - 1))) % takeCount;
  lastTake[set] = take;
  const name = `${set}${take}`;
  const pitch = rate * between(0.94, 1.06);
  const volume = Math.min(1, base * between(0.85, 1.05));
  if (delay === 0) {
    play(name, volume, pitch);
    return;
  }
  const passed = startStopwatch();
  setTimeout(() => {
    if (passed() - delay < MAX_LATENESS_MS && canPlayKnock(set, MIN_KNOCK_GAP_MS)) play(name, volume, pitch);
  }, delay);
}

const DICE_BOUNCES = [150, 178, 235, 290, 352, 425, 505];

/** Table sounds made up of single knocks. */
const RECIPES = {
  pick: (v = 0.55) => playKnock('click', v, 1.05),
  place: (v = 0.8) => playKnock('wood', v),
  slide: (v = 0.22) => playKnock('click', v, 1.35),
  discard: (v = 1) => playKnock('table', v),
  draw: (v = 0.8) => {
    playKnock('click', 0.6 * v, 1.05);
    playKnock('wood', v, 1, 70);
  },
  open: (v = 0.85) => {
    for (let i = 0; i < 4; i += 1) playKnock(i % 2 === 0 ? 'table' : 'wood', v - 0.08 * i, 1, 85 * i);
  },
  sort: (v = 0.6) => {
    for (let i = 0; i < 7; i += 1) playKnock(i % 3 === 0 ? 'click' : 'wood', v * between(0.7, 1), 1.1, 45 * i);
  },
  cardSlide: (v = 0.5) => playKnock('cardSlide', v),
  cardPlace: (v = 0.75) => playKnock('cardPlace', v),
  cardFlip: (v = 0.6) => playKnock('cardFlip', v),
  cardCollect: (v = 0.6) => playKnock('cardCollect', v),
  dice: (v = 0.8) => {
    playKnock('click', 0.4 * v, 1.3);
    playKnock('click', 0.35 * v, 1.35, 60);
    DICE_BOUNCES.forEach((delay, j) => {
      playKnock(j % 2 === 0 ? 'wood' : 'click', v * (1 - 0.12 * j), 1.12 + between(0, 0.12), delay);
    });
  },
  hit: (v = 1) => {
    playKnock('table', v);
    playKnock('click', 0.6 * v, 0.92, 35);
  },
  bearOff: (v = 0.7) => {
    playKnock('click', 0.6 * v, 1.08);
    playKnock('wood', v, 0.9, 65);
  },
  knock: (v = 0.5) => playKnock('wood', v, 0.82),
} satisfies Record<string, (volume?: number) => void>;

export type GameSound = SoundFile | keyof typeof RECIPES;

/**
 * Plays a table sound. Does nothing if the app is in the background, if table sounds are muted or turned off, or if the
 * sound last played less than its `GAME_GAPS` milliseconds ago.
 */
export function playGameSfx(name: GameSound, { volume, rate = 1 }: { volume?: number; rate?: number } = {}): void {
  if (isGameSilent() || AppState.currentState === 'background') return;
  if (!canPlayGame(name, GAME_GAPS[name])) return;
  const recipe = ownPropertyOf<(volume?: number) => void>(RECIPES, name);
  if (recipe) {
    recipe(volume);
    return;
  }
  const loudness = volume ?? GAME_VOLUMES[name];
  if (loudness !== undefined || rate !== 1) {
    play(name, loudness ?? 0.8, rate);
    return;
  }
  try {
    GameSfx?.play?.(name);
  } catch {
    // The app also works without sound.
  }
}

const MUSIC_VOLUME = 0.06;
let isMusicOn = false;

export function setMenuMusic(on: boolean): void {
  if (on === isMusicOn) return;
  isMusicOn = on;
  try {
    if (on) GameSfx?.startMusic?.(MUSIC_VOLUME);
    else GameSfx?.stopMusic?.();
  } catch {
    // The app also works without sound.
  }
}
