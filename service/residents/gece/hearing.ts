import { foldSearch } from '../../../src/core/turkish';
import type { GeceView } from '../../../src/games/gece/rules/view';
import { callsFor } from '../smallTalk';
import type { Said } from '../talk';
import { type GeceLine, lineSaid } from './lines';

/** A name beside such words is not meant as a suspicion, unless they are denied; and a suspicion that is denied is none. */
const IN_DEFENCE =
  /temiz|bizden|koylu(sun|dur)?\b(?! gibi)|kefil|masum|guven|\binan|hakli|vampir olmaz|koru(du|mam)|kurtard|bi ?r? ?sey yapmadi(?!m)|dogru (soyluy|diy)|^\S+ (gozcu|doktor)( (ya|iste|zaten|degil))?$/;
const DENIAL = /(?<!emin )degil(?! m[iu])|(guven|inan)m/;
/** "Onu asmayın" speaks for somebody in any case; "beni asmayın" says nothing of others. */
const SPARES =
  /(?<!\b(beni|bana( oy)?) )\b(as|at|ver|cikar|gonder|dokun|harca)m[ae](yin|y[ae]li|s)|(?<!\bbeni )\bbirak(in|alim)?\b/;
/** Who says "Kaan vampir, inanın" defends nobody. */
const BRANDS = /^\S+( \S)? (kesin )?vampir\b(?! (degil|mi|ol))/;
/** Whoever is called first is told about somebody else: "Elif, Kaan vampir". */
const TELLS_FIRST = /^\S+( \S\.)?(,| bence) /i;
/** "Elif düşün, bana vampir diyen kim?" is about somebody else, and "Elif geçen el vampirdin" about another match. */
const BESIDE = /^\S+ (bir? )?(dusun|dinle|bak\b|inan\b|guven\b)|\bgecen (el|mac|sefer)/;
/** People also chat. Only such words make a suspect of whoever is named beside them. */
const ACCUSES =
  /vampir|suphe|\boy(?!n|lam|lay|un(da|lar)?\b)|\bver(el|in|iyor|ir)|bence|kesin|diyorum|derim|yalan|sakl|sessiz|\bsus|tuhaf|garip|sinmi|yakaladim|\bbu el \S+$|\b(iki|uc|dort|hep)imiz\b|(guven|inan)m|(temiz|masum|koylu) degil|\b(as|at|gonder|cikar|bas)([ae]l|in|iyor|sin)|tutmadi|\bsensin\b|\bsec(tim|elim)|\bdiyelim\b|\bya ben ya\b|\bolmasin\b/;
/** Whoever is called like this is asked: "Elif, Kaan ne dedi?" */
const ASKS_FIRST = /^\S+( \S\.)?([,?!]| sen\b)/i;
/** What is answered to a person who accuses somebody, by the reason they give. */
const REASONS: readonly [RegExp, GeceLine][] = [
  [/sessiz|\bsus(kun|tu|uyor)/, 'present'],
  [/\byan(inda|yana|indaki)\b|\bkomsu/, 'unheard'],
  [/\bilk (sen|o|ismi?|suclay)|\bacele/, 'begun'],
  [/\bfikr\w+ degis|\bdun\b.*\bbugun\b|\bcelis/, 'reconsidered'],
  [/\b(sorma|soran)\w*\b.* (anlat|uyu|soyle)/, 'volunteered'],
  [/\bsebepsiz|\bsebep (ver|yok|soyleme)/, 'explained'],
  [/\b(cunku|diye|de(di|mis)\w*|hep|cok|surekli|bile|yap(ti|iy)\w*|konus\w+|davran\w+)\b/, 'shrugged'],
];
/** Whose word counts most, once they have said who they are. */
export type Known = 'seer' | 'doctor';
export const KNOWN: readonly Known[] = ['seer', 'doctor'];
const PLAYS: Record<Known, RegExp> = {
  seer: /gozcu(yum| ben(im)?\b| olarak)(?! (de[dgm]|diy(?!orum)))|\b(gece|ona|rolune)( \S+)? baktim|rolunu gordum/,
  doctor: /doktor(um| ben(im)?\b| olarak)(?! (de[dgm]|diy(?!orum)))|\b(korudum|kurtardim)\b(?! (de[dgm]|diy))/,
};
/** Such words leave no doubt who says them. */
const IMPLIED: Partial<Record<GeceLine, Known>> = {
  checked: 'seer',
  saved: 'doctor',
  covered: 'doctor',
  guarded: 'doctor',
};
/** "Doktor kim?", "gözcü olan söylesin", "doktorsan şimdi konuş", "sen misin gözcü?" */
const ASKS_FOR: Record<Known, RegExp> = {
  seer: /gozcu(( olan)? (kim|nerde|nerede|var mi|musun)|\S*( \S+){0,2} (soyle|konus|cik(?!t)|belli et|acikla))|(misin|kim) gozcu/,
  doctor:
    /doktor(( olan)? (kim|nerde|nerede|var mi|musun)|\S*( \S+){0,4} (soyle|konus|cik(?!t)|belli et|acikla))|(misin|kim) doktor/,
};
/** Whoever is asked such a thing is not accused yet, and always answers. */
const QUESTIONS: readonly [RegExp, GeceLine][] = [
  [/\bkim[ei] (koru|kurtar|bakt|kontrol)|\bbaktin\b|\bgece\S* anlat/, 'slept'],
  [/\b(ses|bi ?r? ?sey) duy(dun|an)/, 'unheard'],
  [/\b(kimse|soran)\b.*\b(sor|ol)ma(di|dan)\b.* (anlat|acikl|soyle)/, 'volunteered'],
  [/\b(neden|niye|nicin)\b.* (sus|sessiz|(konus|yaz)m)/, 'present'],
  [/\b(neden|niye|nicin)\b.* (sectiler|oldur\w+|vurdular|gitti)\b/, 'guessed'],
  [/\b(neden|niye|nicin)\b.* (savun|koru|kolla)(dun|yo)/, 'defended'],
  [
    /\byardim et|\b(emin|benimle) mi|\bvar mis[iu]n|\b(inan|guven)\w*( \w+)? m[iu]|\bdogru mu (soyl|diy)|\bgercekten\b.* m[iu]/,
    'wavering',
  ],
  // "Bende ne gördün?", "neyim şüpheli?", "ne yaptım ki?"
  [
    /\bbende\b.* (ne|gor)|\bne\b.* bende\b|\bn(eyim|eremden|apt[iu]m|apmis[iu]m)\b|\bne (yapt|ded|yapmis)[iu]m|\bhangi lafim|^(?!.*\bgece).*\bne gordun\b|\bnesi\b|\bne cabuk\b|\bne yapti\b/,
    'explained',
  ],
  [
    /\bkime (oy )?(ver(di|mis)|bast|att)|\boy\w* kime (ver(di|mis)|bast|att|gitti)|\bm[iu] (oy )?(verd|att|bast)|\b(kim bana|bana kim)\b/,
    'secretive',
  ],
  [/\b(seni|sana|senden)\b.* ne di|\bne diyeceks|\bne diyo\S* buna|\bson sozun|\bikna et|\byine mi sen\b/, 'denied'],
  [/\b(gecelim|oylayalim|baslayalim) m[iu]\b/, 'hurried'],
  [/\b(sezgi|bilgi|his) mi\b/, 'explained'],
  [
    /\bsence\b|\bhangi(si|niz)|\bkim(den|e|i)\b|\bne (diyo|dusunuyo|der)|\bkim (diyo|var)|\bsizce$|\bhala (ayni|oyle)|\bfikirde mis|\bsen de mi\b|\b(konus|de|soyle|yaz)s[ae]n[ae]\b/,
    'suspected',
  ],
  [
    /\b(neden|niye|nicin)\b|\bne(ye (gore|dayan)|re?den (cikar|bil|anla|gel)| alaka)|\bsebe(bin|p (ne|(soyle|ver)(?!m)))|\bkanit(in\b|la|i ne| var m)|\bispatla|^(\S+ )?(kanit|sebep)$/,
    'explained',
  ],
  [
    /\bn(e y)?ap(tin|iyor?dun|tiniz)\b|\bgece n(e y)?ap|\bne (duydun|yaptigin)|\bgece\b.* ne gordun|\bnere?deydi|\buyu(dun|yo)|\bgece\b.* (gor|duy|uyanik).* (m[iu]|kim)/,
    'slept',
  ],
  [
    /\b(ney?|kim)sin\b|\bbaska (doktor|gozcu)|\b(doktor|gozcu)\S* diyen|\brol(un|unu|unuz)\b|\b(doktor|gozcu|koylu) (mu|sen mi)|\bbot mu/,
    'introduced',
  ],
  [/\bsen mi \S+ m[iu]\b/, 'suspected'],
  [/\b(sen|vampir) ?mi(sin)?\b|\bmi vampirsin\b|\bsensin (di|degil) mi\b|\bsavun(sana|mani)?\b/, 'denied'],
  [
    /\bkim (vampir|supheli|sizce|kaldi|olabilir|yapti|yalan|sakl)|\b(vampir|sizce) kim|\btahmin(in|iniz|i olan)\b|\bisim (soyle|ver)|\b(fikri|supheli) olan|\bbi(r ?)?sey (de|soyle|yaz)/,
    'suspected',
  ],
  [/(?<!\b(doktor|gozcu) )\bkim$/, 'suspected'],
  [/\b(hic konusm|sustun|ordam|orada m|ses ver|cevap ver|okusana|dinlesene)/, 'present'],
];
/** "Elif, Kaan mı Umut mu?" */
const CHOICE = /\bm[iu](s[iu]n|yiz|yuz)?\b/;
/** "Kaan nasıl sizce?" asks others about Kaan. */
const OF_OTHERS = /\b(sizce|ne yapti|degil m[iu]|[a-z]+[ae]n var m[iu])\b/g;
/** "Bana mı Kaan’a mı?" */
const OF_ASKER = /\bb[ae]n(a|den)? m[iu]\b/;
/** "Neden Umut?" and "Bence Umut, sen ne dersin?" ask somebody else about Umut. */
const ABOUT = /^(neden|niye|nicin|bence|sizce) |^sence \S+ m[iu]$| (hakkinda|yalan)$/;
/** Who asks without a name means somebody all the same: "sen kimsin?", "sence kim?" */
const ASKS_YOU = /\bsen(in|den)?\b|[a-z]{2}([sdt][iu]n|sana|sene)\b/;
/** What may hang on a name: "Elif’i", "Umut’a", "Kaan’dan". */
const ENDING = /^(y?[aeiu]|n?[iu]n|[dt][ae]n?|y?l[ae]|c[ae])?$/;

/** Before an ending many write Tarık as "Tarığa", and Umut as "Umuda". */
const SOFT: readonly [RegExp, string][] = [
  [/k$/, 'g'],
  [/t$/, 'd'],
  [/p$/, 'b'],
];

/** How much a word speaks against somebody whom a seer has seen, and for whoever is defended. */
export const CLAIM = 12;
const DEFENCE = -2;
/** Which of the service's own lines speak for the one they are about. */
const VOUCHING = new Set<GeceLine>([
  'checked',
  'cleared',
  'revealed',
  'trusted',
  'proven',
  'saved',
  'covered',
  'vouched',
  'sheltered',
]);
/** They are about somebody, and leave open what they think of them. */
const OPEN = new Set<GeceLine>(['hesitated', 'voted']);

/** What a line says, whoever hears it. */
interface Reading {
  /** Which of the service's own lines it is. */
  kind?: GeceLine;
  template?: string;
  /** What a person hears from whoever they accuse with it. */
  excuse?: GeceLine;
  /** Whom it quotes, in their words. */
  quote: string;
  /** How much it speaks against each seat; below 0 it speaks for them. */
  against: number[];
  /** Who the speaker says they are, and whom they ask to come forward. */
  claims?: Known;
  calls?: Known;
  /** Who is named first. */
  called?: number;
  /** Whom it asks, if they are named, and what is answered to it. */
  asked?: number;
  answer?: GeceLine;
  /** Whom it wants explained, if anybody: who has accused them is asked. */
  about?: number;
  /** Of whom it wants to know something else. */
  among?: number[];
}
const readings = new WeakMap<Said, Reading>();

/** Whoever shares a first name is called by both. */
export function nameOf({ seats }: GeceView, seat: number): string {
  const first = seats[seat].name.split(' ')[0];
  return seats.filter(({ name }) => name.split(' ')[0] === first).length > 1 ? seats[seat].name : first;
}
const wordsOf = (text: string) =>
  foldSearch(text)
    .replace(/['’]/g, '')
    .match(/[\p{L}\p{N}]+/gu) ?? [];

/** Whoever is named next to this word, and rather before it: "Kaan sence Elif mi?" */
function namedBeside(places: readonly number[], word: number): number {
  const distance = (at: number) => Math.abs(at - word + 0.5);
  const [nearest] = places.filter((at) => at >= 0).sort((a, b) => distance(a) - distance(b));
  return places.indexOf(nearest);
}

/** Where each seat is named among these words; -1 where it isn't. */
const placesIn = (view: GeceView, words: readonly string[]) =>
  view.seats.map(({ seat }) => {
    const parts = wordsOf(nameOf(view, seat));
    const isHere = (at: number) =>
      parts.every((part, i) => {
        const word = words[at + i] ?? '';
        const isMeant = word.startsWith(part) || SOFT.some(([hard, soft]) => word.startsWith(part.replace(hard, soft)));
        return isMeant && ENDING.test(word.slice(part.length));
      });
    return parts.length === 0 ? -1 : words.findIndex((_, at) => isHere(at));
  });

function calledIn({ seats }: GeceView, { seat: speaker, text }: Said): number | undefined {
  const others = seats.filter(({ seat }) => seat !== speaker);
  return text.split(' ').flatMap((word) => others.filter((one) => callsFor(word, one)))[0]?.seat;
}

/** People are heard like everybody else. */
export function read(view: GeceView, said: Said): Reading {
  const known = readings.get(said);
  if (known) return known;
  const names = new Set(view.seats.map(({ seat }) => foldSearch(nameOf(view, seat))));
  const own = lineSaid(said.text, (name) => names.has(name));
  const quote = foldSearch(/“(.*)”/.exec(said.text)?.[1] ?? '');
  // What somebody else has said is not said again by whoever quotes it.
  const text = said.text.replace(/“.*”/, '');
  const heard = foldSearch(text);
  const claims = KNOWN.find((role) => PLAYS[role].test(heard)) ?? (own && IMPLIED[own.kind]);
  const calls = own ? undefined : KNOWN.find((role) => ASKS_FOR[role].test(heard));
  const thoughts = (own ? [text] : thoughtsIn(view, text)).map((one) => readThought(view, said, one, own, claims));
  const question = thoughts.findLast(({ asked }) => asked !== undefined) ?? thoughts.findLast(({ answer }) => answer);
  const against = view.seats.map(({ seat }) => thoughts.findLast((one) => one.against[seat])?.against[seat] ?? 0);
  // "Ya Gökhan ya Ebru. Yalçın, sen hangisi dersin?"
  const places = /\bhangi/.test(heard) ? placesIn(view, wordsOf(text)) : [];
  const open = places.flatMap((at, seat) => (at >= 0 && against[seat] === 0 && seat !== question?.asked ? [seat] : []));
  const reading = {
    kind: own?.kind,
    excuse: REASONS.find(([words]) => words.test(heard))?.[1],
    template: own?.template,
    quote,
    against,
    claims,
    calls,
    called: calledIn(view, said),
    asked: question?.asked,
    answer: question?.answer,
    about: question?.about,
    among: question?.among?.length ? question.among : open,
  };
  readings.set(said, reading);
  return reading;
}

/** Whether somebody talks of anything but the game. */
export function isSmallTalk(view: GeceView, said: Said): boolean {
  const { kind, against, claims, calls, answer } = read(view, said);
  const isOfGame = [ACCUSES, IN_DEFENCE, DENIAL].some((words) => words.test(foldSearch(said.text)));
  return !kind && !claims && !calls && !answer && !isOfGame && against.every((weight) => weight === 0);
}

/** "Kaan temiz. Elif, neden Umut?" are two: each sentence that names somebody begins another one. */
function thoughtsIn(view: GeceView, text: string): string[] {
  const thoughts: string[] = [];
  for (const sentence of text.split(/(?<=[.?!])\s+/)) {
    const isNew = placesIn(view, wordsOf(sentence)).some((at) => at >= 0);
    // "Elif! Neden Kaan?" is one, and so is "Neden Kaan? Elif".
    const goesOn = !isNew || [sentence, thoughts.at(-1) ?? ''].some((one) => wordsOf(one).length === 1);
    thoughts.push(goesOn ? `${thoughts.pop() ?? ''} ${sentence}`.trim() : sentence);
  }
  return thoughts;
}

/** Whether a name stands at this place as it is, and not with an ending. */
function hasNoEnding(view: GeceView, words: readonly string[], at: number, seat: number): boolean {
  const parts = wordsOf(nameOf(view, seat));
  return words[at + parts.length - 1] === parts.at(-1);
}

interface Question {
  answer: GeceLine;
  /** Who is asked, and about whom; -1 when nobody is named. */
  asked: number;
  about: number;
  /** Whom it names without asking them. */
  subjects: number[];
  /** Whether it is one also when it names nobody who is asked. */
  isOpen: boolean;
}

function questionIn(view: GeceView, text: string, places: readonly number[]): Question | undefined {
  const words = wordsOf(text);
  const line = words.join(' ');
  // "Ceren?"
  if (/^\S+\?+$/.test(text) && places.includes(0))
    return { answer: 'present', asked: places.indexOf(0), about: -1, subjects: [], isOpen: true };
  // "Neden diye ilk sen sordun, gece neredeydin?" asks for the night, and "Kime verdin, niye?" for the vote.
  const clauses = [line, ...text.split(',').map((clause) => wordsOf(clause).join(' '))].filter(
    (one) => one.includes(' ') || one === line,
  );
  const asks = clauses.map((clause) => QUESTIONS.find(([one]) => one.test(clause))).findLast((one) => one);
  // "Kaan mı Umut mu?" asks neither of them.
  const isDoubted = (at: number, seat: number) =>
    at >= 0 && /^(m[iu]|d[ae])$/.test(words[at + wordsOf(nameOf(view, seat)).length]);
  // Nobody is called with an ending: "İlker, Melike’ye ne diyorsun?"
  const isSubject = (at: number, seat: number) =>
    at >= 0 &&
    (!hasNoEnding(view, words, at, seat) ||
      isDoubted(at, seat) ||
      ABOUT.test([words[at - 1], words[at], words[at + 1]].join(' ')));
  // "Çok oynar mısın?" is talk beside the game.
  const isChoice = CHOICE.test(line) && (places.some(isSubject) || OF_ASKER.test(line));
  const [wording, answer] = asks ?? (isChoice ? [CHOICE, 'suspected' as const] : []);
  if (!wording) return;

  const asksYou = ASKS_YOU.test(line);
  const named = places.filter((at) => at >= 0).length;
  const isOfOthers = named > 0 && named <= (line.match(OF_OTHERS)?.length ?? 0) && !asksYou && !/\bkim/.test(line);
  const callable = places.map((at, seat) => (isOfOthers || isSubject(at, seat) ? -1 : at));
  // Whoever is to explain something is named before whatever they have said: "Kaan, dün Elif diyordun, neden?"
  const before = answer === 'explained' ? '' : line.slice(0, line.search(wording));
  // "Yalçın, Ebru haklı, cevap ver" is often written without the first comma.
  const isCalled = (ASKS_FIRST.test(text) || places.includes(1)) && callable.includes(0);
  return {
    answer: answer!,
    asked: isCalled ? callable.indexOf(0) : namedBeside(callable, wordsOf(before).length),
    about: answer === 'explained' ? places.findIndex(isSubject) : -1,
    subjects: [...places.keys()].filter((seat) => isSubject(places[seat], seat)),
    isOpen: wording !== CHOICE || isOfOthers || asksYou || places.some(isDoubted),
  };
}

function readThought(
  view: GeceView,
  { round, seat: speaker }: Said,
  text: string,
  own?: ReturnType<typeof lineSaid>,
  claims?: Known,
): Pick<Reading, 'against' | 'asked' | 'answer' | 'about' | 'among'> {
  const words = wordsOf(text);
  const places = placesIn(view, words);
  const question = !own || own.kind === 'asked' ? questionIn(view, text, places) : undefined;
  const { asked = -1, answer, about: subject = -1 } = question ?? {};
  const against = places.map((at, seat) => {
    const { death } = view.seats[seat];
    // By night they die before the day of that number.
    const isDead = death && round >= death.round + Number(death.cause !== 'night');
    if (at < 0 || isDead || seat === asked || answer === 'explained') return 0;
    // Who calls another one a liar has not looked at them.
    const weight = claims === 'seer' && own?.kind !== 'countered' ? CLAIM : 1;
    if (own && foldSearch(nameOf(view, seat)) !== own.who) return own.kind === 'believed' ? DEFENCE : 0;
    if (own && OPEN.has(own.kind)) return 0;
    if (own) return VOUCHING.has(own.kind) ? DEFENCE : weight;
    // What follows a name is about it, up to the next one: "Elif değil, Kaan vampir".
    const next = Math.min(...places.filter((other) => other > at));
    // "Elif oyumuz Kaan": the vote is for whoever is named after it.
    const isFirst = places.every((other) => other < 0 || other >= at);
    const from = isFirst ? 0 : at - Number(/^oy/.test(words[at - 1]));
    const ending = next < Infinity ? / oy\S*$/ : '';
    const about = words.slice(from, next).join(' ').replace(ending, '');
    const isBranded = BRANDS.test(words.slice(at, next).join(' '));
    if (!isBranded && (SPARES.test(about) || IN_DEFENCE.test(about) !== DENIAL.test(about))) return DEFENCE;
    // "Yalçın, Ebru’ya kimse laf etmedi, bence sensin" is about whoever is called.
    if (places.includes(0) && /\bsensin\b/.test(words.join(' '))) return at === 0 ? weight : 0;
    if (at === 0 && next < Infinity && (next === 1 || TELLS_FIRST.test(text))) return 0;
    if (BESIDE.test(words.slice(at, next).join(' '))) return 0;
    // "Elif, sen Kaan’a inanmadın, neden?" is about Elif.
    if (asked >= 0 && !isBranded && !hasNoEnding(view, words, at, seat)) return 0;
    return words.length > 1 && !ACCUSES.test(about) ? 0 : weight;
  });
  const isMeant = ({ seat }: { seat: number }) =>
    places[seat] >= 0 && ![asked, speaker].includes(seat) && against[seat] >= 0;
  const subjects = (question?.subjects ?? []).filter((seat) => against[seat] >= 0);
  const among = subjects.length > 0 ? subjects : view.seats.filter(isMeant).map(({ seat }) => seat);
  if (OF_ASKER.test(words.join(' '))) among.push(speaker);
  if (asked >= 0) return { against, asked, answer, among };
  return question?.isOpen ? { against, answer, about: subject < 0 ? speaker : subject, among } : { against };
}
