import { foldSearch } from '../../src/core/turkish';

/** One clause of what a person has written. */
export interface Thought {
  /** As it sounds, without capitals and tails, and "@" for whoever it is about. */
  words: string;
  /** Who it is said to, if they are called by name. */
  to?: number;
  /** Whom it is about, and what stands beside each name: "bence @", "@ temiz". */
  about: { seat: number; words: string }[];
}

interface Named {
  seat: number;
  at: number;
  /** The first word after the name. */
  end: number;
  /** Nobody is called with an ending, and nobody who is doubted: "Kaan’a", "Kaan mı?" */
  isCallable: boolean;
}

/** What may hang on a name: "Elif’i", "Umut’a", "Kaan’dan". */
const ENDING = /^(y?[aeiu]|n?[iu]n|[dt][ae]n?|y?l[ae]|c[ae]|[dt]?[ae]?ki)?$/;
/** Before an ending many write Tarık as "Tarığa", and Umut as "Umuda". */
const SOFT: readonly [RegExp, string][] = [
  [/k$/, 'g'],
  [/t$/, 'd'],
  [/p$/, 'b'],
];
/** Whoever says such a thing speaks to somebody: "sustun", "musun", "rolün", "söylesene". "Versin" and "edin" speak of others. */
const TO_YOU = new RegExp(
  [
    'sen(i|in|ce|den|de|le|inle)?|sana',
    '(?!(ver|git|konus|soyle|cik|ol|kal|dur|yaz|bak|gel|de|et|at|bil|sus|anlat|sec|as|sor|gir|ke|herke)s[iu]n$)\\w{2,}s[iu]n',
    '(?!butun|altin|kadin|edin|gidin|atin)\\w+[dt][iu]n',
    '(?!heyecan)\\w{3,}c[ae]n|\\w+(sene|sana|yon)|hangisi',
    '(rol|ses|kart|ad|fikr|tahmini?|kanit|savunma)[iu]?n',
    'soyle|ver|et|acikla|kanitla|savun|dinle|anlat|yaz',
    'selam|slm|merhaba|naber|nbr|gunaydin|sa[go]+l|tesekkurler|aferin|helal',
  ]
    .map((kind) => `^(${kind})$`)
    .join('|'),
);
/** What stands between whoever is called and what they are told: "Beyza bence Sinan". */
const ASIDE = /^(bence|sence|yaa?|abi|abla|bak|inan|dinle|hadi|peki|canim|kanka|sen|yemin|ederim|valla|vallahi|kiz)$/;
/** Whoever is named after such a word is meant, and not called: "neden Elif", "bence Kaan". */
const MEANS = /^(neden|niye|nicin|bence|sence|sizce|kesin|asil)$/;
/** "Kaan ve Elif", "ya Kaan ya Elif": what is said of one is said of both. */
const JOINS = /^(ve|ile|ya|yada|veya)$/;
/** What is said of whoever stands before it. */
const OF_THEM =
  /^(temiz|masum|vampir|casus|koylu|degil|hakli|olamaz|kesin|bizden|bu|o|ve|ile|yada|veya|ya|hakkinda|icin)$/;
/** At its end a question calls somebody: "hava nasıl orada, Kaan". */
const ASKS = /\b(ne|neden|niye|nicin|nasil|kim[ei]?|kac|hangi|m[iu]|nere?de)\b/;
/** "Kaan neden ben?" and "Kaan oyun kime?" are put to Kaan, without a word that says so. */
const TO_WHOM = /\b(neden|niye) (ben\b|(bana|beni)$)|\bben mi\b|\boyun kim/;

const wordsOf = (text: string) =>
  foldSearch(text)
    .replace(/['’]/g, '')
    .match(/[\p{L}\p{N}]+/gu) ?? [];

/** By which name each of these is called: whoever shares a first name is called by both. */
export function callNames(players: readonly { name: string }[]): string[] {
  const firsts = players.map(({ name }) => name.split(' ')[0]);
  return players.map(({ name }, seat) =>
    firsts.indexOf(firsts[seat]) === firsts.lastIndexOf(firsts[seat]) ? firsts[seat] : name,
  );
}

function namesIn(words: readonly string[], names: readonly string[]): Named[] {
  const found: Named[] = [];
  for (const [seat, name] of names.entries()) {
    const parts = wordsOf(name);
    const endingAt = (at: number) => {
      const last = words[at + parts.length - 1] ?? '';
      const part = parts.at(-1)!;
      const stem = [part, ...SOFT.map(([hard, soft]) => part.replace(hard, soft))].find((one) => last.startsWith(one));
      const isHere = stem !== undefined && parts.slice(0, -1).every((one, i) => words[at + i] === one);
      return isHere && ENDING.test(last.slice(stem.length)) ? last.slice(stem.length) : undefined;
    };
    for (let at = 0; parts.length > 0 && at + parts.length <= words.length; at++) {
      const ending = endingAt(at);
      if (ending === undefined) continue;
      const end = at + parts.length;
      found.push({ seat, at, end, isCallable: ending === '' && !/^(m[iu]|d[ae])$/.test(words[end] ?? '') });
      break;
    }
  }
  // “Elif Su” is not Elif.
  const isPart = (one: Named) => found.some(({ at, end }) => at === one.at && end > one.end);
  return found.filter((one) => !isPart(one)).sort((a, b) => a.at - b.at);
}

/** Who is called in a clause that also says something. */
function calledIn(words: readonly string[], found: readonly Named[]): Named | undefined {
  const callable = found.filter(({ at, isCallable }) => isCallable && !MEANS.test(words[at - 1] ?? ''));
  const [first, second] = found;
  const isTold = second && words.slice(first.end, second.at).every((word) => ASIDE.test(word));
  if (isTold && first.at === 0 && callable.includes(first)) return first;
  const last = callable.find(({ end }) => end === words.length);
  const line = words.join(' ');
  if (!words.some((word) => TO_YOU.test(word)) && !TO_WHOM.test(line)) return ASKS.test(line) ? last : undefined;
  const near = callable.filter(
    ({ at, end }) => at === 0 || end === words.length || /^sen/.test(words[end]) || TO_YOU.test(words[at - 1]),
  );
  return near.find(({ end }) => !OF_THEM.test(words[end] ?? '')) ?? near[0];
}

/** What a person has written, clause by clause. `names` are those by which each seat is called; empty for whoever can't be meant. */
export function thoughtsIn(text: string, names: readonly string[]): Thought[] {
  const thoughts: Thought[] = [];
  let called: number | undefined;
  for (const clause of text.split(/[^\p{L}\p{N}\s'’]+/u)) {
    const words = wordsOf(clause);
    if (words.length === 0) continue;
    const found = namesIn(words, names);
    const [only] = found;
    // "Umut değil, Kaan" calls nobody.
    const isCorrected = /@.* degil$/.test(thoughts.at(-1)?.words ?? '');
    if (
      found.length === 1 &&
      only.isCallable &&
      !isCorrected &&
      words.every((word, at) => (at >= only.at && at < only.end) || (ASIDE.test(word) && !MEANS.test(word)))
    ) {
      // "Elif, neden Kaan?" and "Neden Kaan, Elif?"
      called = only.seat;
      const last = thoughts.at(-1);
      if (last) last.to ??= called;
      continue;
    }
    const to = calledIn(words, found);
    const about = found.filter((one) => one !== to);
    const line = (from: number, end: number) =>
      words
        .flatMap((word, at) => {
          const named = found.find((one) => at >= one.at && at < one.end);
          if (at < from || at >= end || (named && named === to)) return [];
          if (!named) return word;
          return at === named.at ? '@' : [];
        })
        .join(' ');
    // Where what is said of the first one begins, and of the next that is not joined to it.
    const starts = about.flatMap(({ at }, i) => {
      const isJoined = i > 0 && words.slice(about[i - 1].end, at).some((word) => JOINS.test(word));
      return isJoined ? [] : i === 0 ? 0 : at;
    });
    thoughts.push({
      words: line(0, words.length),
      to: to?.seat ?? called,
      about: about.map(({ seat, at }) => ({
        seat,
        words: line(starts.findLast((start) => start <= at)!, starts.find((start) => start > at) ?? words.length),
      })),
    });
  }
  return thoughts.length > 0 || called === undefined ? thoughts : [{ words: '', to: called, about: [] }];
}
