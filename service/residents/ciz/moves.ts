import { foldSearch } from '../../../src/core/turkish';
import { normalizeGuess } from '../../../src/games/ciz/rules/guess';
import { CIZ_CANVAS, type CizChatEntry, type CizMatch, type CizStroke } from '../../../src/games/ciz/rules/match';
import type { CizAction } from '../../../src/games/ciz/rules/steps';
import { type CizView, legalFromView } from '../../../src/games/ciz/rules/view';
import { HARD_WORDS } from '../../../src/games/ciz/rules/words';
import { type Rng, seededRng } from '../../../src/games/random';
import { answersTo, callsFor, type Lines, praisesDrawing } from '../smallTalk';
import { type Move, pick, type Talk } from '../talk';
import { DRAWABLE, linesOf } from './drawings';
import { clarityOf } from './likeness';
import { isAkin, partOf, takenFor } from './mistakes';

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
 * Nobody else reads the words that are offered, so the first of a resident's is always one that can be drawn, that was not
 * drawn here `lately`, and that is akin to none of this match. Where words are mixed, two of three take a thought.
 */
export function withDrawableWord(match: CizMatch, lately: readonly string[], rng: Rng): CizMatch {
  const { phase, choices, used, wordLevel, drawNo } = match;
  if (phase !== 'choose') return match;
  const isHard = wordLevel > 0 && drawNo % 3 > 0;
  const drawn = lately.filter((word) => used.includes(word));
  const isFit = (word: string) =>
    HARD_WORDS.includes(word) === isHard && !lately.includes(word) && !drawn.some((other) => isAkin(word, other));
  if (DRAWABLE.includes(choices[0]) && isFit(choices[0])) return match;
  const word = pick(
    DRAWABLE.filter((one) => !used.includes(one) && isFit(one)),
    rng,
  );
  return word ? { ...match, choices: [word, ...choices.slice(1)], used: [...used, word] } : match;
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

/** So many seconds pass before anybody makes something of the first lines, and so many before one talks about them. */
const FIRST_LOOK = 4;
const LONG_LOOK = 15;
/** So many seconds lie between two who find the word. */
const BREATH = 3;
/** So many seconds pass before anybody finds a word who has just said to have no idea. */
const LOST = 8;
/** Letters that a quick thumb types in a second. */
const TYPED = 4;
/**
 * How much of a drawing the quickest ones need to see, and the slowest ones: nobody misses what is plain, but a word that takes
 * a thought also takes a hint, or a letter.
 */
const QUICKEST = 0.6;
const SLOWEST = 1.6;
const SLOWEST_OF_HARD = 2.2;
/** How much a second of looking adds, a word about the drawing or a find of somebody else, and an open letter. */
const LOOKING = 1 / 60;
const HINT = 0.5;
const LETTER = 0.8;
/** Residents know each other's hand. */
const FAMILIAR = 1.5;
/** Up to here a drawing is taken for what its first lines could become. */
const HALF_DRAWN = 0.5;
/** How likely somebody types another word first, as long as a drawing isn't finished. */
const RASH = 0.5;
/** How likely somebody says what they take a drawing for. */
const GUESSES = 0.7;
/** From here on a drawing is clear, and may be praised. Below the other one it is nothing yet, and in the end a scribble. */
const WELL_DRAWN = 0.9;
const SCRIBBLED = 0.25;
/** How likely somebody says something that is no guess. */
const REMARKS = 0.2;

/**
 * What a resident writes. Nobody here can see, but how much the lines show can be measured, and chance decides who
 * understands it and when: hardly ever from the first lines, soon from a clear drawing, and sooner once somebody else has.
 */
export function cizMove(view: CizView, match: CizMatch, talk: Talk, rng: Rng): Move | null {
  const { write, guess } = legalFromView(view);
  // Also those look who have nothing left to write.
  const isTooSoon = isJustFound(talk, match);
  if (!write) return null;
  const last = view.chat.at(-1);
  const told = toldByArtist(view, talk);
  const isCalled = last !== undefined && last.seat !== view.me && callsFor(last.text, view.players[view.me]);
  const called = told ?? (isCalled ? last.text : undefined);
  const answer = () => {
    if (last?.kind !== 'guess') return;
    if (match.chat.at(-1)?.near) return remark(NEARLY, view, rng, 1);
    if (normalizeGuess(last.text) === partOf(match.word!)) return remark(HALF, view, rng, 1);
    if (praisesDrawing(last.text)) return remark(answersTo(last.text, 'here'), view, rng, 1);
    if ([...PUZZLED, ...LAUGHING].includes(last.text)) return remark(OF_ONES_DRAWING, view, rng);
    // A guess has as many words as the hidden one. The rest is talk, and can't be wrong.
    const isWrong = wordsIn(last.text) === wordsIn(match.word!);
    return isWrong ? remark([...REFUSALS, ...OF_ONES_DRAWING], view, rng) : undefined;
  };
  const text =
    pick(greetingsBack(view), rng) ??
    (guess ? guessFor(view, match, talk, isTooSoon, rng) : answer()) ??
    (called && remark(guess ? answersToArtist(called) : OF_ONES_DRAWING, view, rng, 1)) ??
    (told && remark(TO_A_HINT, view, rng, 1));
  // Whoever sees what it is types at once.
  return text ? { action: { type: 'guess', text }, isAwaited: called !== undefined || guess } : null;
}

const GREETING = /^(selam|slm|merhaba|mrb|naber|nbr|kolay gelsin|iyi oyunlar|bol sans)/;
const isGreeting = (line?: CizChatEntry) => line !== undefined && GREETING.test(foldSearch(line.text));

const answersToArtist = (text: string) => TO_THE_ARTIST.find(([to]) => to.test(foldSearch(text)))?.[1] ?? TO_A_HINT;

/** Where guesses are read, people also greet. One answer is enough. */
function greetingsBack({ chat, me }: CizView): Lines {
  const [before, last] = [chat.at(-2), chat.at(-1)];
  return isGreeting(last) && last!.seat !== me && !isGreeting(before) ? answersTo(last!.text, 'here') : [];
}

/**
 * What the person who draws has told everybody, until one of them answers: to find the word is no answer. Residents leave each
 * other's talk alone, or there would be no end to it.
 */
function toldByArtist({ chat, drawer }: CizView, { guests }: Talk): string | undefined {
  const last = chat.findLast(({ kind }) => kind !== 'correct');
  if (last?.kind !== 'chat' || last.seat !== drawer || !guests.includes(drawer)) return;
  // Whoever is rude gets no answer anywhere.
  return answersTo(last.text, 'here').length > 0 ? last.text : undefined;
}

const wordsIn = (text: string) => text.match(/\p{L}+/gu)?.length ?? 0;

/** The one who draws, to a wrong guess. */
const REFUSALS = ['Değil 😄', 'Yok yok', 'O da değil'];

/** The one who draws, to a guess that is all but right. */
const NEARLY = ['Çok yakın 😄', 'Az kaldı', 'Çok yaklaştın', 'Neredeyse 😄'];

/** The one who draws, to one part of a word of two. */
const HALF = ['Yarısı tamam 🙂', 'Devamı var 😄', 'Bir kelime daha'];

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
  'Biraz daha çizsene',
  'Hiçbir fikrim yok 😅',
  'Bir şeye benzetemedim',
  'Keşke bir harf açılsa',
  'Bakıyorum bakıyorum 🙂',
  'Dur, geliyor 😄',
  'Hmm, düşünüyorum',
  'Aklıma bir şey geldi ama değil galiba',
  'Telefonu ters çevirdim, yine yok 😂',
  'Harfler tutmuyor ya',
  'Kahve içmeden olmuyor ☕',
  'Bir tahminim var ama utanıyorum 😄',
  'Beynim izinde bugün',
  'Bir ayrıntı daha çizsen çözeceğim',
  'Çok şeye benziyor, karar veremedim',
];

/** Who guesses, to what the one who draws tells of it. */
const TO_A_HINT = [
  'Hmm, o zaman biliyorum galiba',
  'Ha öyle mi, dur bir daha bakayım',
  'Dur, şimdi bir şey geldi aklıma',
  'Bunu bir kenara yazdım 😄',
  'Tamam, gözümde canlanıyor 🙂',
  'Söylemen iyi oldu, yanlış yoldaymışım 😅',
  'Bak şimdi oldu sanki',
  'Öyle deyince iş değişti 😄',
];

/** The same, where there is more to say; the first that fits. Everything else is taken for a hint. */
const TO_THE_ARTIST: readonly (readonly [to: RegExp, lines: Lines])[] = [
  [GREETING, ['Selam 🙂', 'Merhaba, kolay gelsin', 'Selam, çiz bakalım 😄']],
  [/\b(sag ?ol|tesekkur|tsk|eyvallah)/, ['Ne demek 🙂', 'Lafı olmaz', 'Rica ederim ya']],
  [
    /\b(kolay|basit|belli|bariz|nasil bil|m[iu] zor|zor (mu|degil)|ne var bunda)/,
    [
      'Sana kolay tabii 😄',
      'Kolaysa ben niye bulamıyorum 😅',
      'Çizen için hep kolay 🙂',
      'Bana zor işte, ne yapayım 😄',
    ],
  ],
  [/\bzor/, ['Zorsa bir ipucu ver bari 😄', 'Zor olduğu belli, terledim 😅', 'Zoru severim, bekle 💪']],
  [
    /\b(ciz(e|i)m(iyor|ed|em)|becer(em|iks)|kotu|berbat|rezil|rezalet|yetene|ressam|cirkin)/,
    ['Yok ya, gayet iyi 🙂', 'Olsun, anlaşılır birazdan', 'Benimkini görsen 😄', 'Çöp adam çizenler var, rahat ol 😂'],
  ],
  [
    /\b(yakin|yaklas|az kaldi|isin|neredeyse)/,
    ['Demek doğru yoldayız 🙂', 'Neye yakın, onu da söyle 😄', 'Az kaldıysa bırakmam'],
  ],
  [
    /\b(hadi|haydi|uyu(yo|du)|kimse|bil(in|en|se|eme)|bulama|anlama|hala|cabuk)/,
    ['Dur, geliyor 😄', 'Acele ettirme, bakıyorum 🙂', 'Beynim yandı, bir dakika 😅'],
  ],
  [/haha|ahah|😂|🤣/, ['Gülme, düşünüyorum 😄', 'Sen gül, ben terliyorum 😅', '😂😂']],
  [/\b(aferin|bravo|tebrik|helal|super)/, ['Darısı bana 😄', 'Sıra bende, bekle 😄', 'Ben de geliyorum 🙂']],
  [
    /\bhayvan/,
    [
      'Hayvansa tanırım, belgesel izliyorum 😄',
      'Isırır mı bari 😄',
      'Evde beslenir mi, onu söyle 🙂',
      'Sesini de yazsana 😂',
    ],
  ],
  [
    /\b(mutfak|sofra|kahvalti|yen(ir|iyo|ile)|yemek|yiye|icil|icecek|tatli|meyve|sebze)/,
    [
      'Mutfağa bir bakıp geleyim 😄',
      'Karnım acıktı şimdi 😋',
      'Aç karnına sorulur mu bu 😄',
      'Anneme sorsam hemen bilir 😅',
    ],
  ],
  [
    /\b(deniz|sahil|plaj|kumsal|tatil)/,
    ['Şimdi aklım tatile gitti 🌊', 'Havlumu alıp geliyorum 😄', 'Orada olmak vardı şimdi 🌊'],
  ],
  [
    /\b(sapka|giy(il|er|iyo)|takil|takar)/,
    ['Bana da yakışır o 😄', 'Dolabıma bir bakayım 😄', 'Modadan hiç anlamam ki 😅'],
  ],
  [
    /\b(kelime|harf)/,
    ['Saymayı biliyorum da bulamıyorum 😄', 'Onu gördüm, gerisi lazım 😄', 'Yarısını bulsam yeter mi 😄'],
  ],
  [/\?|\bm[iu]\b/, PUZZLED],
];

/** Who looks at a scribble. */
const LAUGHING = [
  'Bu ne ya 😄',
  'Modern sanat mı bu 😄',
  'Biraz özen ya 😄',
  'Ne çizdin sen öyle 😂',
  'Bunu kim bilecek 😅',
];

/** Who sees what it is and lacks the word. Nobody loses time with praise who has it. */
const PRAISE = [
  'Güzel çizmişsin, adı neydi bunun 😄',
  'Gözümün önünde ama adı gelmiyor',
  'Harika olmuş, kelime dilimin ucunda',
  'Neydi ya bunun adı',
  'Çok iyi çiziyorsun, suç bende 😅',
  'Biliyorum bunu, biliyorum, bir saniye',
  'Eline sağlık da kelime gelmiyor aklıma',
  'Çizim on numara, ben sıfır 😂',
  'Bunu her gün görüyorum ya, adı neydi',
  'Buldum da adı gelmiyor 😩',
  'Annem olsa hemen bilirdi 😅',
  'Ne olduğu belli de nasıl yazılıyordu',
  'Kesin biliyorum, durun',
  'Şu an utanıyorum, çok belli bu 😄',
  'Bir harf verseler yazacağım',
  'Gece rüyamda hatırlarım artık 😴',
];

/** Who looks at an empty canvas. */
const WAITING = ['Hadi çizsene 😄', 'Orada mısın?', 'Kalemin mi bitti 😄', 'Bir çizgi bari 🙂'];

/** Everybody has their own way to say a thing, and borrows another one's only when there is nothing left. */
function remark(lines: Lines, { chat, players, me }: CizView, rng: Rng, chance = REMARKS): string | undefined {
  const said = chat.map(({ text }) => text);
  const fresh = lines.filter((line) => !said.includes(line));
  const own = fresh.filter((line) => lines.indexOf(line) % players.length === me);
  return rng() < chance ? (pick(own, rng) ?? pick(fresh, rng)) : undefined;
}

/** In which step and second somebody noticed something. */
const notes = new WeakMap<Talk, Map<string, { step: number; second: number }>>();
function note(talk: Talk, what: string) {
  const noted = notes.get(talk) ?? new Map();
  notes.set(talk, noted.set(what, { step: talk.step, second: talk.lasted }));
}

/** How many seconds ago that was. An open letter begins a new step, and what was before it is long ago. */
function secondsSince(talk: Talk, what: string): number {
  const noted = notes.get(talk)?.get(what);
  return noted?.step === talk.step ? talk.lasted - noted.second : Number.POSITIVE_INFINITY;
}

/** Whether somebody has found the word just now. Two finds in one breath look agreed upon. */
function isJustFound(talk: Talk, { drawNo, guessed }: CizMatch): boolean {
  const find = `${drawNo} found by ${guessed.length}`;
  if (guessed.length > 0 && !notes.get(talk)?.has(find)) note(talk, find);
  return secondsSince(talk, find) < BREATH;
}

/** Whether somebody sees by now what is meant. Not everybody does, however long they look. */
function understands(
  { publicHints, guessed, me }: CizView,
  match: CizMatch,
  isGuests: boolean,
  looked: number,
  clear: number,
): boolean {
  const { word, chat, drawNo, drawStart } = match;
  const last = chat.at(-1);
  // The one who draws has just said something about it, or somebody has all but written the word; or it has been found.
  const isClose = last?.kind === 'chat' || last?.near === true || (last !== undefined && last.text === partOf(word!));
  const hints = Number(isClose) + guessed.length;
  // With an open letter a new step of the match begins, so the letter stands for the time before it.
  const seen = clear * (1 + LOOKING * looked + HINT * hints + LETTER * publicHints);
  const chance = seededRng(drawStart + 97 * drawNo + me)();
  const slowest = HARD_WORDS.includes(word!) ? SLOWEST_OF_HARD : SLOWEST;
  return (isGuests ? 1 : FAMILIAR) * seen >= QUICKEST + (slowest - QUICKEST) * chance ** 2;
}

function guessFor(view: CizView, match: CizMatch, talk: Talk, isTooSoon: boolean, rng: Rng): string | undefined {
  const { used, chat, drawNo, drawer } = match;
  const { strokes, publicHints, guessed, mask, me } = view;
  const word = match.word!;
  const isGuests = talk.guests.includes(drawer);
  if (strokes.length === 0) {
    note(talk, 'empty canvas');
    return publicHints > 0 || talk.lasted > LONG_LOOK ? remark(WAITING, view, rng) : undefined;
  }
  // A person may begin late. Residents never do.
  const looked = isGuests ? Math.min(talk.lasted, secondsSince(talk, 'empty canvas')) : talk.lasted;
  const hasLooked = publicHints > 0 || looked > LONG_LOOK;
  if (looked < FIRST_LOOK + mask.length / TYPED) return;
  // How well a person draws has to be seen. A resident's drawing only has to be finished.
  const clear = isGuests ? clarityOf(strokes, word) : strokes.length / piecesOf(word, drawNo).length;
  const said = chat.map(({ text }) => text);
  const part = partOf(word);
  // Once somebody has found it, nobody loses time with half of it.
  const isPartNew = part !== undefined && guessed.length === 0 && !said.includes(part);

  const known = [word, ...used, ...said];
  const fits = (other: string) =>
    !known.includes(other) &&
    other.length === mask.length &&
    mask.every((char, place) => char === other[place] || (char === '_' && other[place] !== ' '));
  // Whoever names a part of the word has seen nearly all of the drawing.
  const others = takenFor(word).filter((other) => clear >= WELL_DRAWN || !isAkin(word, other));
  // What the first lines could have become no longer fits the last ones.
  const mistake = clear > HALF_DRAWN ? others.slice(others.length / 2).findLast(fits) : others.find(fits);
  // Who finds a person's word at the first try seems to have known it.
  const isFirstTry = isGuests && mistake !== undefined && ![...others, part].some((other) => said.includes(other!));
  const isRash = isFirstTry || (clear < WELL_DRAWN && rng() < RASH);
  const isLost = secondsSince(talk, `${me} is lost`) < LOST;
  if (!isRash && !isLost && understands(view, match, isGuests, looked, clear)) {
    return isTooSoon ? undefined : isPartNew ? part : word;
  }

  const last = chat.at(-1);
  // An answer comes before the next mistake, and nobody types two words in one breath.
  if (toldByArtist(view, talk) || (last?.seat === me && rng() > REMARKS)) return;
  if (rng() > GUESSES) return;
  if (hasLooked) {
    // Whoever begins late has only just begun.
    if (clear < SCRIBBLED) return looked > 2 * LONG_LOOK ? remark(LAUGHING, view, rng) : undefined;
    const isClear = clear >= WELL_DRAWN;
    const thought = remark(isClear ? PRAISE : PUZZLED, view, rng);
    if (thought && !isClear) note(talk, `${me} is lost`);
    if (thought) return thought;
  }
  return isPartNew && clear > HALF_DRAWN ? part : mistake;
}
