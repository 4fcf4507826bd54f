import { normalizeOptions } from '../../../core/catalog';
import type { MatchSetup, MatchState, SetupSeat } from '../../engine';
import { type Rng, seededRng } from '../../random';
import { letterCount, letterIndexes } from './guess';
import { EASY_WORDS, HARD_WORDS } from './words';

// The texts in rulesText.ts and in the guide (src/guides/ciz) repeat some of these numbers. Change them together.

/** Pen colours, from near black to brown. A stroke refers to its colour by index. */
export const CIZ_COLORS = ['#1B1B1B', '#E53935', '#FB8C00', '#FDD835', '#43A047', '#1E88E5', '#8E24AA', '#6D4C41'];
/** Pen widths in canvas units */
export const CIZ_WIDTHS = [6, 14, 30];
/** Side length of the square canvas in its own units, the same on every phone */
export const CIZ_CANVAS = 1000;
export const CIZ_MAX_POINTS = 400;
export const CIZ_MAX_STROKES = 1500;
/** Maximum length of a guess or a message, in characters */
export const CIZ_GUESS_MAX = 40;
/**
 * Limits how fast a seat may write: some ten words at once, and then one word per second. Players hardly ever type that
 * fast, but a script could try every word.
 */
export const CIZ_MAX_GUESS_BACKLOG_MS = 10_000;
/** Number of chat lines that the table keeps */
export const CIZ_CHAT_MAX = 40;
export const CIZ_CHOOSE_MS = 10_000;
export const CIZ_REVEAL_MS = 5000;
/** Points for the first, the second, the third and every later player who finds the word */
export const CIZ_GUESS_POINTS = [100, 80, 60, 40];
/** The drawer's points for each player who finds the word */
export const CIZ_DRAWER_POINTS = 25;

export type CizPhase = 'choose' | 'draw' | 'reveal' | 'over';

/** A line, a piece of a line, or a dot */
export interface CizStroke {
  /** Index in `CIZ_COLORS` */
  c: number;
  /** Index in `CIZ_WIDTHS` */
  w: number;
  /** Whether the stroke erases */
  e: boolean;
  /** Coordinates x0, y0, x1, y1 and so on, in whole canvas units */
  p: number[];
}

export interface CizPlayer extends SetupSeat {
  score: number;
  left: boolean;
  /**
   * When the player would have finished typing all accepted texts, at one word per second. If this is too far ahead,
   * the next text is refused.
   */
  writesUntil?: number;
}

export interface CizChatEntry {
  id: number;
  seat: number;
  /** A message from the drawer, a wrong guess, or the news that somebody found the word */
  kind: 'chat' | 'guess' | 'correct';
  /** Empty if `kind` is 'correct', because the others would read the word here. */
  text: string;
  near?: true;
  points?: number;
}

export interface CizMatch extends MatchState {
  gameType: 'ciz';
  phase: CizPhase;
  /** When the next automatic step is due; null when the match is over */
  deadline: number | null;
  tableId: string;
  tableName: string;
  players: CizPlayer[];
  totalRounds: number;
  drawMs: number;
  /** 0 for easy words only, 1 for mixed */
  wordLevel: number;
  round: number;
  /** The seat that draws first in every round, unless its player has left */
  starter: number;
  drawer: number;
  /** Seats that draw after the current drawer in this round, in order */
  queue: number[];
  /** Number of the current drawing within the match */
  drawNo: number;
  choices: string[];
  word: string | null;
  /** Every word offered so far */
  used: string[];
  strokes: CizStroke[];
  chat: CizChatEntry[];
  chatId: number;
  /** Seats that found the word, in order */
  guessed: number[];
  /** Points that each seat won in this drawing */
  gains: number[];
  /** Positions of the letters that are open to everybody */
  publicHints: number[];
  /** Position of the letter that each seat opened for itself, or -1 */
  selfHints: number[];
  /** Each seat's last guess if it was near, otherwise null */
  near: (string | null)[];
  drawStart: number;
  drawEnd: number;
  /** Times at which more letters will open to everybody */
  hintTimes: number[];
  winners: number[];
  /** State of the match's own random generator */
  seed: number;
}

export const isInt = (value: unknown, low: number, high: number): value is number =>
  Number.isInteger(value) && (value as number) >= low && (value as number) <= high;

export function isStroke(value: unknown): value is CizStroke {
  if (typeof value !== 'object' || value === null) return false;
  const { c, w, e, p } = value as Partial<Record<keyof CizStroke, unknown>>;
  return (
    isInt(c, 0, CIZ_COLORS.length - 1) &&
    isInt(w, 0, CIZ_WIDTHS.length - 1) &&
    typeof e === 'boolean' &&
    Array.isArray(p) &&
    p.length % 2 === 0 &&
    isInt(p.length, 2, 2 * CIZ_MAX_POINTS) &&
    p.every((at) => isInt(at, 0, CIZ_CANVAS))
  );
}

/** Returns fields that are reset for every drawing. */
export const freshDrawingFields = (players: readonly unknown[]) => ({
  strokes: [],
  guessed: [],
  gains: players.map(() => 0),
  publicHints: [],
  selfHints: players.map(() => -1),
  near: players.map(() => null),
  drawStart: 0,
  drawEnd: 0,
  hintTimes: [],
});

/** Returns a new match in which nobody has been asked to draw yet. */
export function createUnstartedMatch({ seats, options, starter, tableId, tableName }: MatchSetup, rng: Rng): CizMatch {
  const firstDrawer = isInt(starter, 0, seats.length - 1) ? starter : Math.floor(rng() * Math.max(1, seats.length));
  const { rounds, draw, words } = normalizeOptions('ciz', options);
  return {
    gameType: 'ciz',
    seq: 0,
    phase: 'choose',
    deadline: null,
    matchOver: false,
    tableId,
    tableName,
    players: seats.map((seat) => ({ ...seat, score: 0, left: false })),
    totalRounds: rounds,
    drawMs: draw * 1000,
    wordLevel: words,
    round: 1,
    starter: firstDrawer,
    drawer: firstDrawer,
    queue: [],
    drawNo: 0,
    choices: [],
    word: null,
    used: [],
    chat: [],
    chatId: 0,
    ...freshDrawingFields(seats),
    winners: [],
    seed: Math.floor(rng() * 2 ** 32),
  };
}

export const activeSeats = ({ players }: Pick<CizMatch, 'players'>): number[] =>
  players.flatMap(({ left }, seat) => (left ? [] : [seat]));

export const guesserSeats = (match: Pick<CizMatch, 'players' | 'drawer'>): number[] =>
  activeSeats(match).filter((seat) => seat !== match.drawer);

export function allGuessed(match: CizMatch): boolean {
  const guessers = guesserSeats(match);
  return guessers.length > 0 && guessers.every((seat) => match.guessed.includes(seat));
}

/** Returns the seats of the players who stayed, in drawing order. The order is the same in every round. */
export const roundOrder = ({ players, starter }: Pick<CizMatch, 'players' | 'starter'>): number[] =>
  players.map((_, i) => (starter + i) % players.length).filter((seat) => !players[seat].left);

/** Returns the next random number in [0, 1) and the seed for the one after it. */
export const nextRandom = (seed: number): [value: number, seed: number] => [
  seededRng(seed)(),
  (seed + 0x6d2b79f5) % 2 ** 32,
];

const ALL_WORDS = [...EASY_WORDS, ...HARD_WORDS];

/** Picks three different words. A word that was offered before comes back only when its list is used up. */
export function pickChoices(wordLevel: number, used: readonly string[], seed: number) {
  const pools = wordLevel === 0 ? [EASY_WORDS, EASY_WORDS, EASY_WORDS] : [EASY_WORDS, ALL_WORDS, HARD_WORDS];
  const usedWords = new Set(used);
  const words: string[] = [];
  for (const pool of pools) {
    const rest = pool.filter((word) => !words.includes(word));
    const fresh = rest.filter((word) => !usedWords.has(word));
    const candidates = fresh.length > 0 ? fresh : rest;
    const [value, nextSeed] = nextRandom(seed);
    words.push(candidates[Math.floor(value * candidates.length)]);
    seed = nextSeed;
  }
  return { words, seed };
}

/** Picks a random letter that is still hidden. Returns its position and the next seed, or null if there is none. */
export function pickHidden(word: string, open: readonly number[], seed: number) {
  const hidden = letterIndexes(word).filter((at) => !open.includes(at));
  if (hidden.length === 0) return null;
  const [value, nextSeed] = nextRandom(seed);
  return { index: hidden[Math.floor(value * hidden.length)], seed: nextSeed };
}

/**
 * Returns the positions of the letters that are open to a seat: those that are open to everybody, and the one that it
 * opened for itself.
 */
export function openFor({ publicHints, selfHints }: CizMatch, seat: number): number[] {
  const own = selfHints[seat] ?? -1;
  return own < 0 || publicHints.includes(own) ? publicHints : [...publicHints, own];
}

/**
 * Returns how many letters can open to everybody in one drawing: two, but only one if the word has three letters, and
 * none if it has fewer.
 */
export const maxPublicHints = (word: string): number => Math.max(0, Math.min(2, letterCount(word) - 2));

/** Returns the points for the `order`th player to find the word, counted from 1. Taking a hint halves them. */
export function guessPoints(order: number, hinted: boolean): number {
  const points = CIZ_GUESS_POINTS[Math.min(order, CIZ_GUESS_POINTS.length) - 1];
  return hinted ? Math.floor(points / 2) : points;
}

export const drawerPoints = (count: number): number => count * CIZ_DRAWER_POINTS;
