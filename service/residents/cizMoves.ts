import { foldSearch } from '../../src/core/turkish';
import { CIZ_CANVAS, type CizChatEntry, type CizMatch, type CizStroke } from '../../src/games/ciz/rules/match';
import type { CizAction } from '../../src/games/ciz/rules/steps';
import { type CizView, legalFromView } from '../../src/games/ciz/rules/view';
import { EASY_WORDS, HARD_WORDS } from '../../src/games/ciz/rules/words';
import { type Rng, seededRng } from '../../src/games/random';
import { DRAWABLE, linesOf } from './drawings';
import { looksLike } from './likeness';
import { answersTo, callsFor, type Lines, praisesDrawing } from './smallTalk';
import { type Move, newLine, pick, type Talk } from './talk';

/** Between two pieces of a line. */
export const HAND_MS = 160;
const PIECE_POINTS = 3;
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

/**
 * Nobody else reads the words that are offered, so the first of a resident's is always one that can be drawn, and that was
 * not drawn here `lately`.
 */
export function withDrawableWord(match: CizMatch, lately: readonly string[], rng: Rng): CizMatch {
  const { phase, choices, used, wordLevel } = match;
  if (phase !== 'choose' || (DRAWABLE.includes(choices[0]) && !lately.includes(choices[0]))) return match;
  const known = [...used, ...lately];
  const words = DRAWABLE.filter((word) => !known.includes(word) && (wordLevel > 0 || EASY_WORDS.includes(word)));
  if (words.length === 0) return match;
  const word = pick(words, rng)!;
  return { ...match, choices: [word, ...choices.slice(1)], used: [...used, word] };
}

/** The drawing as a hand sends it: a little crooked, never the same twice in a match, piece by piece. */
export function piecesOf(word: string, drawNo: number): CizStroke[] {
  const rng = seededRng(drawNo);
  const [size, tilt, left, top] = [0.8 + 0.1 * rng(), 0.12 * (rng() - 0.5), 60 * (rng() - 0.5), 30 + 30 * rng()];
  const middle = CIZ_CANVAS / 2;
  const onCanvas = (at: number) => Math.min(CIZ_CANVAS, Math.max(0, Math.round(middle + at)));
  return linesOf(word).flatMap((line) => {
    const [phase, shake] = [9 * rng(), 3 + 5 * rng()];
    const points = Array.from({ length: line.p.length / 2 }, (_, i) => {
      const [x, y] = [line.p[2 * i] - middle, line.p[2 * i + 1] - middle];
      return [
        onCanvas(left + size * (x - tilt * y) + shake * Math.sin(phase + i / 3)),
        onCanvas(top + size * (y + tilt * x) + shake * Math.cos(phase + i / 4)),
      ];
    });
    const pieces: CizStroke[] = [];
    // Each piece begins where the last one ended.
    for (let from = 0; from === 0 || from < points.length - 1; from += PIECE_POINTS) {
      pieces.push({ ...line, p: points.slice(from, from + PIECE_POINTS + 1).flat() });
    }
    return pieces;
  });
}

/** So much line shows what is meant, in units of the canvas: a simple house, or most of what residents draw. */
const FULL_INK = 2500;
/** A bone takes less: there, this share of the residents' own drawing will do. */
const ENOUGH = 0.75;
/** How likely somebody who could write has found the word of such a drawing after so many seconds. */
const LONG_LOOK = 15;
const FINDS = 0.3;
/** Some don't understand a drawing at all: most of them one of a few lines, hardly anybody one with so many. */
const AT_A_LOSS = 0.85;
const MANY_LINES = 10;
/** How often a mistake is of the same kind as the word. The others only look like the drawing. */
const KIND = 0.4;
/** So many words are near enough to be taken for another one. */
const NEAR = 24;
/** How likely the one who draws answers a wrong guess, and somebody says that no other word comes to them. */
const REMARKS = 0.2;

function lengthOf({ p, e }: CizStroke): number {
  let length = 0;
  for (let i = 2; i < p.length && !e; i += 2) length += Math.hypot(p[i] - p[i - 2], p[i + 1] - p[i - 1]);
  return length;
}

const inkOf = (strokes: readonly CizStroke[]) => strokes.reduce((sum, stroke) => sum + lengthOf(stroke), 0);

/** Each line comes in pieces, of which the next begins where the last one ended. */
const linesIn = (strokes: readonly CizStroke[]) =>
  strokes.filter(({ p, e }, i) => !e && strokes[i - 1]?.p.slice(-2).join() !== p.slice(0, 2).join()).length;

/** Whether this drawing tells this seat nothing; letters do. */
function isAtLoss({ me, strokes, publicHints }: CizView, { word, drawNo }: CizMatch): boolean {
  const enough = Math.min(MANY_LINES, linesOf(word!).length || MANY_LINES);
  const clear = Math.min(1, linesIn(strokes) / enough) + publicHints / 4;
  return seededRng(97 * drawNo + me)() < AT_A_LOSS * (1 - 0.9 * clear);
}

const ALL_WORDS = [...EASY_WORDS, ...HARD_WORDS];

/**
 * What a resident writes. Nobody here can see, so chance decides whether the drawing was understood: hardly ever from its
 * first lines, and often once it is done or letters are open.
 */
export function cizMove(view: CizView, match: CizMatch, { lasted }: Talk, rng: Rng): Move | null {
  const { write, guess } = legalFromView(view);
  if (!write) return null;
  const last = view.chat.at(-1);
  const isCalled = last !== undefined && last.seat !== view.me && callsFor(last.text, view.players[view.me]);
  const answer = () => {
    if (last?.kind !== 'guess' || PUZZLED.includes(last.text)) return;
    if (praisesDrawing(last.text)) return remark(answersTo(last.text, 'here'), view, rng, 1);
    // A guess has as many words as the hidden one. The rest is talk, and can't be wrong.
    const isWrong = wordsIn(last.text) === wordsIn(match.word!);
    return isWrong ? remark([...REFUSALS, ...OF_ONES_DRAWING], view, rng) : undefined;
  };
  const text =
    pick(greetingsBack(view), rng) ??
    (guess ? guessFor(view, match, lasted, rng) : answer()) ??
    (isCalled ? remark(guess ? PUZZLED : OF_ONES_DRAWING, view, rng, 1) : undefined);
  return text ? { action: { type: 'guess', text }, isAwaited: isCalled } : null;
}

const GREETING = /^(selam|slm|merhaba|mrb|naber|nbr|kolay gelsin|iyi oyunlar|bol sans)/;
const isGreeting = (line?: CizChatEntry) => line !== undefined && GREETING.test(foldSearch(line.text));

/** Where guesses are read, people also greet. One answer is enough. */
function greetingsBack({ chat, me }: CizView): Lines {
  const [before, last] = [chat.at(-2), chat.at(-1)];
  return isGreeting(last) && last!.seat !== me && !isGreeting(before) ? answersTo(last!.text, 'here') : [];
}

const wordsIn = (text: string) => text.match(/\p{L}+/gu)?.length ?? 0;

/** The one who draws, to a wrong guess. */
const REFUSALS = ['Değil 😄', 'Yok yok', 'O da değil'];

/** The one who draws, to whatever is said. */
const OF_ONES_DRAWING = [
  'Bir daha bakın 🙂',
  'Hadi, yaparsınız',
  'Ressam değilim ki 😅',
  'Elimden gelen bu 😅',
  'Bence çok belli 😄',
];

/** Who guesses and is at a loss. */
const PUZZLED = [
  'Çıkaramadım',
  'Bu ne ya 😄',
  'Dilimin ucunda',
  'Biraz daha çizsene',
  'Hiçbir fikrim yok 😅',
  'Bir şeye benzetemedim',
  'Keşke bir harf açılsa',
];

/** Who looks at an empty canvas. */
const WAITING = ['Hadi çizsene 😄', 'Orada mısın?', 'Kalemin mi bitti 😄', 'Bir çizgi bari 🙂'];

function remark(lines: Lines, { chat }: CizView, rng: Rng, chance = REMARKS): string | undefined {
  const said = chat.map(({ text }) => text);
  return rng() < chance ? newLine(lines, said, rng) : undefined;
}

function guessFor(view: CizView, match: CizMatch, lasted: number, rng: Rng): string | undefined {
  const { word, used, chat } = match;
  const own = ENOUGH * inkOf(linesOf(word!));
  const seen = Math.min(1, inkOf(view.strokes) / (own > 0 ? Math.min(own, FULL_INK) : FULL_INK));
  const last = chat.at(-1);
  // The one who draws has just said something about it, or somebody has all but written the word.
  const isHelped = last?.kind === 'chat' || last?.near === true;
  // Such a line tells as much as a long look. With an open letter a new step of the match begins, so it tells of both.
  const told = 2 * view.publicHints + Number(isHelped) + lasted / LONG_LOOK;
  // Neither time nor letters make up for what is not drawn.
  if (rng() < FINDS * seen ** 5 * told ** 2 && (isHelped || !isAtLoss(view, match))) return word!;
  if (seen === 0 && lasted > LONG_LOOK) return remark(WAITING, view, rng);
  // Nobody types two words in one breath.
  if (rng() > seen * (view.chat.at(-1)?.seat === view.me ? 0.3 : 1)) return;
  const known = [word, ...used, ...view.chat.map(({ text }) => text)];
  const fits = (other: string) =>
    !known.includes(other) &&
    other.length === view.mask.length &&
    view.mask.every((char, place) => char === other[place] || (char === '_' && other[place] !== ' '));
  // Words of one kind stand together in the list.
  const from = Math.max(0, ALL_WORDS.indexOf(word!) - NEAR / 2);
  const mistakes = rng() < KIND * seen ? ALL_WORDS.slice(from, from + NEAR) : looksLike(view.strokes).slice(0, NEAR);
  return pick(mistakes.filter(fits), rng) ?? remark(PUZZLED, view, rng);
}
