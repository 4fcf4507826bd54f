import { normalizeGuess } from '../../../src/games/ciz/rules/guess';
import type { CizChatEntry, CizMatch } from '../../../src/games/ciz/rules/match';
import type { CizAction } from '../../../src/games/ciz/rules/steps';
import { type CizView, legalFromView } from '../../../src/games/ciz/rules/view';
import { HARD_WORDS } from '../../../src/games/ciz/rules/words';
import { type Rng, seededRng } from '../../../src/games/random';
import { answersTo, callsFor, isGrave, isKindness, type Lines } from '../smallTalk';
import { type Move, pick, type Talk } from '../talk';
import { clarityOf } from './clarity';
import { DRAWABLE, piecesOf } from './drawings';
import {
  answersWhileDrawing,
  HALF,
  isGreeting,
  LAUGHING,
  NEARLY,
  OF_ONES_DRAWING,
  PRAISE,
  PUZZLED,
  REFUSALS,
  WAITING,
} from './lines';
import { isHalf, lookalikesOf } from './lookalikes';

/** Between two pieces of a line. */
export const HAND_MS = 160;
/** How likely the hand is to begin within one such moment: a word takes some thought, a new line a breath. */
const CHOOSES = 0.05;
const BEGINS = 0.16;

/** The next thing that a resident does who is to draw; null while the hand rests. */
export function drawingMove({ phase, word, drawNo, strokes }: CizMatch, rng: Rng): CizAction | null {
  if (phase === 'choose') return rng() < CHOOSES ? { type: 'pick', index: 0 } : null;
  const pieces = phase === 'draw' && word ? piecesOf(word, drawNo) : [];
  const next = pieces[strokes.length];
  const last = strokes.at(-1)?.p.slice(-2).join();
  if (!next || (last !== next.p.slice(0, 2).join() && rng() > BEGINS)) return null;
  return { type: 'stroke', s: next };
}

/** By these one knows a word again in a longer one: the saat in a kum saati. */
const beginnings = (word: string) => word.split(' ').map((part) => part.slice(0, 3));

/**
 * Nobody else reads the words that are offered, so the first of a resident's is always one that can be drawn, that was not
 * drawn here `lately`, and that has no part in common with others of this match. Where words are mixed, two of three take
 * a thought.
 */
export function withDrawableWord(match: CizMatch, lately: readonly string[], rng: Rng): CizMatch {
  const { phase, choices, used, wordLevel, drawNo } = match;
  if (phase !== 'choose') return match;
  const isHard = wordLevel > 0 && drawNo % 3 > 0;
  const drawn = lately.filter((word) => used.includes(word)).flatMap(beginnings);
  const isFit = (word: string) =>
    HARD_WORDS.includes(word) === isHard &&
    !lately.includes(word) &&
    !beginnings(word).some((beginning) => drawn.includes(beginning));
  if (DRAWABLE.includes(choices[0]) && isFit(choices[0])) return match;
  const word = pick(
    DRAWABLE.filter((one) => !used.includes(one) && isFit(one)),
    rng,
  );
  return word ? { ...match, choices: [word, ...choices.slice(1)], used: [...used, word] } : match;
}

/** For so many seconds everybody looks when there is something new to see or to read. */
const LOOKS = 3;
/** After so many seconds people think aloud: when there is nothing new, and now and then when they still have no idea. */
const LONG = 10;
const AT_LOSS = 0.5;
/** How likely somebody answers first who is spoken to. If they always did, a talker could hold them up. */
const ANSWERS = 0.8;
/** How clear a drawing is: a scribble up to here, half done, and done. */
const SCRIBBLED = 0.25;
const HALF_DRAWN = 0.5;
const WELL_DRAWN = 0.9;

/**
 * What a resident writes. Nobody here can see, but how much the lines show can be measured, and chance decides who
 * understands it and when.
 */
export function cizMove(view: CizView, match: CizMatch, talk: Talk, rng: Rng): Move | null {
  const scene = lookAround(match, talk);
  const { write, guess } = legalFromView(view);
  if (!write || scene.quiet < LOOKS) return null;
  if (guess) return guesserMove(view, match, scene, talk, rng);

  // Whoever draws has a busy hand, but answers people soon, and breaks a long silence.
  const { last, isPersons, quiet } = scene;
  const answer = says(answersToGuess(match.word!, last), talk, rng);
  const move = answer ?? (quiet > LONG ? says(OF_ONES_DRAWING, talk, rng) : null);
  return move && { ...move, isAwaited: isPersons || quiet > LONG };
}

/** Who guesses answers people, types the word when they see it, thinks aloud, or takes the drawing for something else. */
function guesserMove(view: CizView, match: CizMatch, scene: Scene, talk: Talk, rng: Rng): Move | null {
  const { chat, quiet, last, isPersons } = scene;
  const answer = isPersons && rng() < ANSWERS ? says(answersToTalk(view, last!), talk, rng) : null;
  if (answer) return answer;

  const clear = clearnessOf(match, talk);
  const mistake = mistakeFor(view, match, clear);
  if (understands(view, match, chat, talk, clear)) {
    // Who finds a word at the first try seems to have known it.
    const isFirstTry = chat.every(({ kind }) => kind !== 'guess');
    return types((isFirstTry && mistake) || match.word!);
  }
  if (quiet > LONG) return says(thoughtsOn(view, clear), talk, rng);
  if (clear < SCRIBBLED) return null;
  const isAtLoss = talk.lasted > LONG && last?.seat !== view.me && rng() < AT_LOSS;
  if (isAtLoss) return says(thoughtsOn(view, clear), talk, rng);
  return mistake ? types(mistake) : null;
}

const types = (text: string, line?: string): Move => ({ action: { type: 'guess', text }, line, isAwaited: true });

function says(lines: Lines, talk: Talk, rng: Rng): Move | null {
  const line = talk.newLine(lines, rng);
  return line ? types(line, line) : null;
}

interface Scene {
  /** What has been said of this drawing. */
  chat: CizChatEntry[];
  /** What may want an answer: the last line, or that of a person. To find the word is no answer to it. */
  last?: CizChatEntry;
  isPersons: boolean;
  /** For how many seconds there has been nothing new to see or to read. People write as they like: nobody waits for that. */
  quiet: number;
}

const looks = new WeakMap<Talk, { at: string; since: number; before: number }>();

function lookAround({ phase, strokes, chat, guessed }: CizMatch, talk: Talk): Scene {
  const { guests, step, lasted } = talk;
  const seen = looks.get(talk);
  const line = chat.findLast(({ seat }) => !guests.includes(seat));
  const at = [step, strokes.length > 0, guessed.length, line?.id].join();
  const since = seen?.at === at ? seen.since : lasted;
  // The table keeps what was said of earlier drawings.
  const before = phase === 'draw' ? (seen?.before ?? -1) : (chat.at(-1)?.id ?? -1);
  looks.set(talk, { at, since, before });

  const lines = chat.filter(({ id }) => id > before);
  const said = lines.findLast(({ kind }) => kind !== 'correct');
  const isPersons = said !== undefined && guests.includes(said.seat);
  return { chat: lines, last: isPersons ? said : lines.at(-1), isPersons, quiet: lasted - since };
}

/** How much can be seen of the word by now. Residents know each other's hand: two thirds of a drawing will do. */
function clearnessOf({ strokes, word, drawer, drawNo }: CizMatch, { guests }: Talk): number {
  if (guests.includes(drawer)) return clarityOf(strokes, word!);
  return Math.min(1, (1.5 * strokes.length) / piecesOf(word!, drawNo).length);
}

/** Whether somebody sees what is meant. Half a minute, a find, a hint and an open letter each help as much; some are slow. */
function understands(
  { me, guessed, publicHints }: CizView,
  { drawStart, drawNo }: CizMatch,
  chat: readonly CizChatEntry[],
  { lasted }: Talk,
  clear: number,
): boolean {
  const isHinted = chat.some(({ kind, near }) => kind === 'chat' || near);
  const help = lasted / 30 + guessed.length + Number(isHinted) + publicHints;
  const slowness = seededRng(drawStart + 97 * drawNo + me)();
  return clear * (1 + help / 2) > 0.5 + 0.8 * slowness ** 2;
}

/** What somebody takes the drawing for: one half of the word, or something alike that fits the letters. */
function mistakeFor({ mask }: CizView, { word, used, chat, guessed }: CizMatch, clear: number): string | undefined {
  const known = [...used, ...chat.map(({ text }) => text)];
  const others = lookalikesOf(word!).filter((other) => !known.includes(other));
  // Once somebody has found the word, nobody loses time with a half.
  const half = guessed.length === 0 ? others.find((other) => isHalf(other, word!)) : undefined;
  const fitting = others.filter(
    (other) =>
      other.length === mask.length &&
      mask.every((char, at) => char === other[at] || (char === '_' && other[at] !== ' ')),
  );
  return half ?? (clear < HALF_DRAWN ? fitting[0] : fitting.at(-1));
}

/** What somebody who guesses answers when a person has told everybody something, greeted, or called them by name. */
function answersToTalk({ me, drawer, players }: CizView, { seat, text }: CizChatEntry): Lines {
  return seat === drawer || isGreeting(text) || callsFor(text, players[me]) ? answersWhileDrawing(text) : [];
}

/** What the one who draws says to a guess. */
function answersToGuess(word: string, last?: CizChatEntry): Lines {
  if (last?.kind !== 'guess') return [];
  const { text, near } = last;
  const guess = normalizeGuess(text);
  if (near) return NEARLY;
  if (isHalf(guess, word)) return HALF;
  if (lookalikesOf(guess).length > 0) return REFUSALS;
  // What is no known thing is talk, and can't be wrong. Whoever is rude gets no answer.
  const answers = answersTo(text, 'here');
  const isMeant = isGreeting(text) || isKindness(text) || isGrave(text);
  return isMeant || answers.length === 0 ? answers : OF_ONES_DRAWING;
}

function thoughtsOn({ strokes, publicHints }: CizView, clear: number): Lines {
  if (strokes.length === 0) return WAITING;
  if (clear > WELL_DRAWN) return PRAISE;
  return clear < SCRIBBLED && publicHints > 0 ? LAUGHING : PUZZLED;
}
