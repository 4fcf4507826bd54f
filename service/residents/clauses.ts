import { foldSearch } from '../../src/core/turkish';

/** One clause of what a person has written. */
export interface Clause {
  /** In plain lower-case letters without diacritics, and with "@" for each player it is about. */
  words: string;
  /** The seat of the player it is addressed to, if it calls one by name. */
  to?: number;
  /** The players it is about, each with the words around the name: "bence @", "@ temiz". */
  about: { seat: number; words: string }[];
}

interface Named {
  seat: number;
  at: number;
  /** Index of the first word after the name. */
  end: number;
  /** False for a name with a suffix or in doubt, because nobody is addressed like that: "Kaan’a", "Kaan mı?" */
  isCallable: boolean;
}

/** Suffixes that a name can have: "Elif’i", "Umut’a", "Kaan’dan". */
const ENDING = /^(y?[aeiu]|n?[iu]n|[dt][ae]n?|y?l[ae]|c[ae]|[dt]?[ae]?ki)?$/;
/** Final consonants that soften before a suffix: many write "Tarığa" for Tarık and "Umuda" for Umut. */
const SOFT: readonly [RegExp, string][] = [
  [/k$/, 'g'],
  [/t$/, 'd'],
  [/p$/, 'b'],
];
/** Words that address somebody: "sustun", "musun", "rolün", "söylesene". "Versin" and "edin" look alike, but don't. */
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
/** Fillers between the player addressed and the rest of the clause: "Beyza bence Sinan". */
const ASIDE = /^(bence|sence|yaa?|abi|abla|bak|inan|dinle|hadi|peki|canim|kanka|sen|yemin|ederim|valla|vallahi|kiz)$/;
/** A name after one of these words is the subject, not the player addressed: "neden Elif", "bence Kaan". */
const MEANS = /^(neden|niye|nicin|bence|sence|sizce|kesin|asil)$/;
/** Words that join names. What is said about one applies to both: "Kaan ve Elif", "ya Kaan ya Elif". */
const JOINS = /^(ve|ile|ya|yada|veya)$/;
/** After a name, these words speak about the player, not to them. */
const OF_THEM =
  /^(temiz|masum|vampir|casus|koylu|degil|hakli|olamaz|kesin|bizden|bu|o|ve|ile|yada|veya|ya|hakkinda|icin)$/;
/** A question with a name at its end addresses that player: "hava nasıl orada, Kaan". */
const ASKS = /\b(ne|neden|niye|nicin|nasil|kim[ei]?|kac|hangi|m[iu]|nere?de)\b/;
/** Questions to the player they name, though no word in them addresses anybody: "Kaan neden ben?", "Kaan oyun kime?" */
const TO_WHOM = /\b(neden|niye) (ben\b|(bana|beni)$)|\bben mi\b|\boyun kim/;

const wordsOf = (text: string) =>
  foldSearch(text)
    .replace(/['’]/g, '')
    .match(/[\p{L}\p{N}]+/gu) ?? [];

/**
 * Returns the name by which each player is called: the first name, or the full name if another player shares the first.
 */
export function shortNames(players: readonly { name: string }[]): string[] {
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
  // Keeps the longest match: "Elif Su" doesn't mention Elif.
  const isPart = (one: Named) => found.some(({ at, end }) => at === one.at && end > one.end);
  return found.filter((one) => !isPart(one)).sort((a, b) => a.at - b.at);
}

/** Returns the player addressed in a clause that also says something. */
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

/**
 * Splits what a person has written into clauses. `names` has the name each seat is called by, or '' if it can't be
 * meant.
 */
export function splitClauses(text: string, names: readonly string[]): Clause[] {
  const thoughts: Clause[] = [];
  let called: number | undefined;
  for (const clause of text.split(/[^\p{L}\p{N}\s'’]+/u)) {
    const words = wordsOf(clause);
    if (words.length === 0) continue;
    const found = namesIn(words, names);
    const [only] = found;
    // "Umut değil, Kaan" addresses nobody.
    const isCorrected = /@.* degil$/.test(thoughts.at(-1)?.words ?? '');
    if (
      found.length === 1 &&
      only.isCallable &&
      !isCorrected &&
      words.every((word, at) => (at >= only.at && at < only.end) || (ASIDE.test(word) && !MEANS.test(word)))
    ) {
      // A clause with only a name addresses that player in the clauses around it: "Elif, neden Kaan?", "Neden Kaan,
      // Elif?"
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
    // Where the words about each player begin. Joined names share them.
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
