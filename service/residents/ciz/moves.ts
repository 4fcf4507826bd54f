import { normalizeGuess } from '../../../src/games/ciz/rules/guess';
import type { CizChatEntry, CizMatch } from '../../../src/games/ciz/rules/match';
import type { CizAction } from '../../../src/games/ciz/rules/steps';
import { type CizView, legalFromView } from '../../../src/games/ciz/rules/view';
import { HARD_WORDS } from '../../../src/games/ciz/rules/words';
import { type Rng, seededRng } from '../../../src/games/random';
import { isDistress, isKindness, mentionsFirstName, type ResidentLines, smallTalkAnswersTo } from '../smallTalk';
import { type MatchTalk, pick, type ResidentMove } from '../talk';
import { drawingClarityOf } from './clarity';
import { RESIDENT_DRAWABLE_WORDS, residentStrokes } from './drawings';
import {
  ALMOST_RIGHT_REPLIES,
  CLUELESS_GUESSER_REMARKS,
  DRAWER_REMARKS,
  EMPTY_CANVAS_REMARKS,
  FORGETFUL_GUESSER_REMARKS,
  findGuesserReplies,
  HALF_RIGHT_REPLIES,
  isGreeting,
  SCRIBBLE_REMARKS,
  WRONG_GUESS_REPLIES,
} from './lines';
import { drawingLookalikesOf, isHalfRightGuess } from './lookalikes';

/** Milliseconds between two pieces of a line, if the setting `pace` is 1. */
export const STROKE_PIECE_MS = 160;
/** Probability, every `STROKE_PIECE_MS`, that a resident chooses the word to draw. */
const CHOOSE_CHANCE = 0.05;
/** Probability, every `STROKE_PIECE_MS`, that a resident starts the next line of the drawing. */
const NEXT_LINE_CHANCE = 0.16;

/** Returns the next move of a resident whose turn it is to draw; null while they pause or have nothing more to draw. */
export function chooseDrawingMove({ phase, word, drawNo, strokes }: CizMatch, rng: Rng): CizAction | null {
  if (phase === 'choose') return rng() < CHOOSE_CHANCE ? { type: 'pick', index: 0 } : null;
  const pieces = phase === 'draw' && word ? residentStrokes(word, drawNo) : [];
  const next = pieces[strokes.length];
  const last = strokes.at(-1)?.p.slice(-2).join();
  if (!next || (last !== next.p.slice(0, 2).join() && rng() > NEXT_LINE_CHANCE)) return null;
  return { type: 'stroke', s: next };
}

/** Returns the first letters of each part of a word, which are enough to find "saat" in "kum saati". */
const beginnings = (word: string) => word.split(' ').map((part) => part.slice(0, 3));

/**
 * Makes sure that the first word on offer suits residents, because they always choose that one. Replaces it in the
 * returned match if residents have no drawing of it, if it is too easy or too hard, if it is one of `recentWords`, or
 * if it is too similar to one of them from this match. Nobody notices, because only the player who draws sees the words
 * on offer. If the match mixes easy and hard words, residents draw an easy one in every third drawing of the match, and
 * a hard one in the others.
 */
export function ensureDrawableWord(match: CizMatch, recentWords: readonly string[], rng: Rng): CizMatch {
  const { phase, choices, used, wordLevel, drawNo } = match;
  if (phase !== 'choose') return match;
  const isHard = wordLevel > 0 && drawNo % 3 > 0;
  const usedBeginnings = recentWords.filter((word) => used.includes(word)).flatMap(beginnings);
  const isFit = (word: string) =>
    HARD_WORDS.includes(word) === isHard &&
    !recentWords.includes(word) &&
    !beginnings(word).some((beginning) => usedBeginnings.includes(beginning));
  if (RESIDENT_DRAWABLE_WORDS.includes(choices[0]) && isFit(choices[0])) return match;
  const word = pick(
    RESIDENT_DRAWABLE_WORDS.filter((one) => !used.includes(one) && isFit(one)),
    rng,
  );
  return word ? { ...match, choices: [word, ...choices.slice(1)], used: [...used, word] } : match;
}

/** Seconds of quiet before residents write. `Scene.quiet` says what counts as quiet. */
const LOOKING_S = 3;
/**
 * Seconds of quiet after which residents think aloud. Residents who don't understand the drawing may also do so without
 * such a pause, with probability `PUZZLED_CHANCE`, but not sooner than this after the drawing began or a letter opened.
 */
const LONG_PAUSE_S = 10;
const PUZZLED_CHANCE = 0.5;
/**
 * Probability that a guessing resident answers a person's line instead of looking at the drawing. If residents always
 * answered, a talkative person could keep them from guessing.
 */
const ANSWER_CHANCE = 0.8;
/**
 * Thresholds for how clear a drawing is: a scribble below the first, half done at the second, and done above the last.
 */
const SCRIBBLE_CLARITY = 0.25;
const HALF_DRAWN_CLARITY = 0.5;
const WELL_DRAWN_CLARITY = 0.9;

/**
 * Returns what a resident writes, if anything. Residents can't see the drawing. Instead, the service estimates how much
 * the lines show, and chance makes some residents understand them sooner than others.
 */
export function chooseCizMove(view: CizView, match: CizMatch, talk: MatchTalk, rng: Rng): ResidentMove | null {
  const scene = lookAround(match, talk);
  const { write, guess } = legalFromView(view);
  if (!write || scene.quiet < LOOKING_S) return null;
  if (guess) return guesserMove(view, match, scene, talk, rng);

  // A resident who draws is busy, but answers people soon and breaks a long silence.
  const { last, isPersons, quiet } = scene;
  const answer = sayNewLine(answersToGuess(match.word!, last), talk, rng);
  const move = answer ?? (quiet > LONG_PAUSE_S ? sayNewLine(DRAWER_REMARKS, talk, rng) : null);
  return move && { ...move, isAwaited: isPersons || quiet > LONG_PAUSE_S };
}

/**
 * Returns what a guessing resident writes, if anything: an answer to a person, the word, a thought or a wrong guess.
 */
function guesserMove(view: CizView, match: CizMatch, scene: Scene, talk: MatchTalk, rng: Rng): ResidentMove | null {
  const { chat, quiet, last, isPersons } = scene;
  const answer = isPersons && rng() < ANSWER_CHANCE ? sayNewLine(answersToTalk(view, last!), talk, rng) : null;
  if (answer) return answer;

  const clarity = currentClarity(match, talk);
  const mistake = mistakeFor(view, match, clarity);
  if (understands(view, match, chat, talk, clarity)) {
    // If the very first guess were right, the resident would seem to have known the word.
    const isFirstTry = chat.every(({ kind }) => kind !== 'guess');
    return typeText((isFirstTry && mistake) || match.word!);
  }
  if (quiet > LONG_PAUSE_S) return sayNewLine(thoughtsOn(view, clarity), talk, rng);
  if (clarity < SCRIBBLE_CLARITY) return null;
  const isAtLoss = talk.lasted > LONG_PAUSE_S && last?.seat !== view.me && rng() < PUZZLED_CHANCE;
  if (isAtLoss) return sayNewLine(thoughtsOn(view, clarity), talk, rng);
  return mistake ? typeText(mistake) : null;
}

const typeText = (text: string, line?: string): ResidentMove => ({
  action: { type: 'guess', text },
  line,
  isAwaited: true,
});

function sayNewLine(lines: ResidentLines, talk: MatchTalk, rng: Rng): ResidentMove | null {
  const line = talk.newLine(lines, rng);
  return line ? typeText(line, line) : null;
}

interface Scene {
  /** The chat since this drawing began. */
  chat: CizChatEntry[];
  /**
   * The latest line, which may need an answer. A line by a person still counts as the latest if only announcements that
   * somebody has found the word have followed it.
   */
  last?: CizChatEntry;
  isPersons: boolean;
  /**
   * Seconds since something happened, such as the first stroke, an open letter, a found word or a resident's line.
   * Wrong guesses and messages by people don't count, so a talkative person can't keep residents from writing.
   */
  quiet: number;
}

const latestChanges = new WeakMap<MatchTalk, { at: string; since: number; before: number }>();

function lookAround({ phase, strokes, chat, guessed }: CizMatch, talk: MatchTalk): Scene {
  const { guests, step, lasted } = talk;
  const previous = latestChanges.get(talk);
  const latestLine = chat.findLast(({ seat }) => !guests.includes(seat));
  const at = [step, strokes.length > 0, guessed.length, latestLine?.id].join();
  const since = previous?.at === at ? previous.since : lasted;
  // The chat still has the lines about earlier drawings. This is the id of the last one.
  const before = phase === 'draw' ? (previous?.before ?? -1) : (chat.at(-1)?.id ?? -1);
  latestChanges.set(talk, { at, since, before });

  const lines = chat.filter(({ id }) => id > before);
  const said = lines.findLast(({ kind }) => kind !== 'correct');
  const isPersons = said !== undefined && guests.includes(said.seat);
  return { chat: lines, last: isPersons ? said : lines.at(-1), isPersons, quiet: lasted - since };
}

/**
 * Returns how clearly the drawing shows its word by now, from 0 to 1. Residents know each other's style: two thirds of
 * a drawing by another resident are as clear to them as all of it.
 */
function currentClarity({ strokes, word, drawer, drawNo }: CizMatch, { guests }: MatchTalk): number {
  if (guests.includes(drawer)) return drawingClarityOf(strokes, word!);
  return Math.min(1, (1.5 * strokes.length) / residentStrokes(word!, drawNo).length);
}

/**
 * Whether a resident understands the drawing. Each of these helps equally: every player who has found the word, every
 * open letter, half a minute since the drawing began or the last letter opened, and a hint, which is any message from
 * the drawer or a nearly right guess. In each drawing, chance makes some residents slower than others.
 */
function understands(
  { me, guessed, publicHints }: CizView,
  { drawStart, drawNo }: CizMatch,
  chat: readonly CizChatEntry[],
  { lasted }: MatchTalk,
  clarity: number,
): boolean {
  const isHinted = chat.some(({ kind, near }) => kind === 'chat' || near);
  const help = lasted / 30 + guessed.length + Number(isHinted) + publicHints;
  const slowness = seededRng(drawStart + 97 * drawNo + me)();
  return clarity * (1 + help / 2) > 0.5 + 0.8 * slowness ** 2;
}

/** Returns what a resident mistakes the drawing for: half of the word, or something similar that fits the letters. */
function mistakeFor({ mask }: CizView, { word, used, chat, guessed }: CizMatch, clarity: number): string | undefined {
  const usedWords = [...used, ...chat.map(({ text }) => text)];
  const others = drawingLookalikesOf(word!).filter((other) => !usedWords.includes(other));
  // Once somebody has found the word, residents no longer waste time on guessing half of it.
  const half = guessed.length === 0 ? others.find((other) => isHalfRightGuess(other, word!)) : undefined;
  const fitting = others.filter(
    (other) =>
      other.length === mask.length &&
      mask.every((char, at) => char === other[at] || (char === '_' && other[at] !== ' ')),
  );
  return half ?? (clarity < HALF_DRAWN_CLARITY ? fitting[0] : fitting.at(-1));
}

/**
 * Returns a guessing resident's possible answers to a person's line. Residents answer only greetings, lines that
 * mention their name, and lines by the player who draws.
 */
function answersToTalk({ me, drawer, players }: CizView, { seat, text }: CizChatEntry): ResidentLines {
  return seat === drawer || isGreeting(text) || mentionsFirstName(text, players[me]) ? findGuesserReplies(text) : [];
}

/** Returns a drawing resident's possible answers to a guess. */
function answersToGuess(word: string, last?: CizChatEntry): ResidentLines {
  if (last?.kind !== 'guess') return [];
  const { text, near } = last;
  const guess = normalizeGuess(text);
  if (near) return ALMOST_RIGHT_REPLIES;
  if (isHalfRightGuess(guess, word)) return HALF_RIGHT_REPLIES;
  if (drawingLookalikesOf(guess).length > 0) return WRONG_GUESS_REPLIES;
  // A guess that isn't in the list of lookalikes may be small talk, so don't call it wrong. Insults get no answer.
  const answers = smallTalkAnswersTo(text, 'here');
  const isSmallTalk = isGreeting(text) || isKindness(text) || isDistress(text);
  return isSmallTalk || answers.length === 0 ? answers : DRAWER_REMARKS;
}

function thoughtsOn({ strokes, publicHints }: CizView, clarity: number): ResidentLines {
  if (strokes.length === 0) return EMPTY_CANVAS_REMARKS;
  if (clarity > WELL_DRAWN_CLARITY) return FORGETFUL_GUESSER_REMARKS;
  return clarity < SCRIBBLE_CLARITY && publicHints > 0 ? SCRIBBLE_REMARKS : CLUELESS_GUESSER_REMARKS;
}
