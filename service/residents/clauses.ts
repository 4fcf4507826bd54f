import { foldSearch } from '../../src/core/turkish';

/** One clause of what a person has written. */
export interface MessageClause {
  /**
   * The clause in lower case, without diacritics and without the name of the player it is addressed to. "@" stands for
   * each player it is about.
   */
  words: string;
  /** The seat of the player it is addressed to, if the person calls one by name. */
  to?: number;
  /** The players it is about, each with the words around the name: "bence @", "@ temiz". */
  about: { seat: number; words: string }[];
}

interface Named {
  seat: number;
  at: number;
  /** Index of the first word after the name. */
  end: number;
  /**
   * Whether the name can address the player. A name with a suffix can't, and neither can a name before "mı" or "da":
   * "Kaan’a", "Kaan mı?"
   */
  isCallable: boolean;
}

/** Suffixes that a name can have: "Elif’i", "Umut’a", "Kaan’dan". */
const SUFFIX = /^(y?[aeiu]|n?[iu]n|[dt][ae]n?|y?l[ae]|c[ae]|[dt]?[ae]?ki)?$/;
/** Final consonants that soften before a suffix: many write "Tarığa" for Tarık and "Umuda" for Umut. */
const SOFTENED: readonly [RegExp, string][] = [
  [/k$/, 'g'],
  [/t$/, 'd'],
  [/p$/, 'b'],
];
/**
 * Words that address somebody: "sustun", "musun", "rolün", "söylesene". Leaves out some words that have the same
 * endings but don't address a single player, such as "versin" and "edin".
 */
const ADDRESSING_WORD = new RegExp(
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
/** Fillers around the name of the player addressed: "hadi Kaan", "Beyza bence Sinan". */
const FILLER = /^(bence|sence|yaa?|abi|abla|bak|inan|dinle|hadi|peki|canim|kanka|sen|yemin|ederim|valla|vallahi|kiz)$/;
/** A name after one of these words is the subject, not the player addressed: "neden Elif", "bence Kaan". */
const BEFORE_SUBJECT = /^(neden|niye|nicin|bence|sence|sizce|kesin|asil)$/;
/** Words that join names. What is said about one player applies to both: "Kaan ve Elif", "ya Kaan ya Elif". */
const CONJUNCTION = /^(ve|ile|ya|yada|veya)$/;
/** After a name, these words usually speak about the player, not to them. */
const ABOUT_PLAYER =
  /^(temiz|masum|vampir|casus|koylu|degil|hakli|olamaz|kesin|bizden|bu|o|ve|ile|yada|veya|ya|hakkinda|icin)$/;
/** Question words. A name at the end of a question usually addresses that player: "hava nasıl orada Kaan". */
const QUESTION_WORD = /\b(ne|neden|niye|nicin|nasil|kim[ei]?|kac|hangi|m[iu]|nere?de)\b/;
/** Questions to the player they name, though they contain no `ADDRESSING_WORD`: "Kaan neden ben?", "Kaan oyun kime?" */
const ADDRESSING_QUESTION = /\b(neden|niye) (ben\b|(bana|beni)$)|\bben mi\b|\boyun kim/;

const wordsOf = (text: string) =>
  foldSearch(text)
    .replace(/['’]/g, '')
    .match(/[\p{L}\p{N}]+/gu) ?? [];

/**
 * Returns the name by which each player is called: the first name, or the full name if another player shares the first.
 */
export function shortNames(players: readonly { name: string }[]): string[] {
  const firstNames = players.map(({ name }) => name.split(' ')[0]);
  return players.map(({ name }, seat) =>
    firstNames.indexOf(firstNames[seat]) === firstNames.lastIndexOf(firstNames[seat]) ? firstNames[seat] : name,
  );
}

function namesIn(words: readonly string[], names: readonly string[]): Named[] {
  const found: Named[] = [];
  for (const [seat, name] of names.entries()) {
    const parts = wordsOf(name);
    const suffixAt = (at: number) => {
      const last = words[at + parts.length - 1] ?? '';
      const part = parts.at(-1)!;
      const stem = [part, ...SOFTENED.map(([hard, soft]) => part.replace(hard, soft))].find((one) =>
        last.startsWith(one),
      );
      const isMatch = stem !== undefined && parts.slice(0, -1).every((one, i) => words[at + i] === one);
      return isMatch && SUFFIX.test(last.slice(stem.length)) ? last.slice(stem.length) : undefined;
    };
    for (let at = 0; parts.length > 0 && at + parts.length <= words.length; at++) {
      const suffix = suffixAt(at);
      if (suffix === undefined) continue;
      const end = at + parts.length;
      found.push({ seat, at, end, isCallable: suffix === '' && !/^(m[iu]|d[ae])$/.test(words[end] ?? '') });
      break;
    }
  }
  // Keeps the longest match: "Elif Su" doesn't mention Elif.
  const isPart = (one: Named) => found.some(({ at, end }) => at === one.at && end > one.end);
  return found.filter((one) => !isPart(one)).sort((a, b) => a.at - b.at);
}

/**
 * Returns the name by which a clause addresses a player, if any. `splitClauses` itself handles most clauses that are
 * only a name.
 */
function calledIn(words: readonly string[], found: readonly Named[]): Named | undefined {
  const callable = found.filter(({ at, isCallable }) => isCallable && !BEFORE_SUBJECT.test(words[at - 1] ?? ''));
  const [first, second] = found;
  const hasOnlyFillers = second && words.slice(first.end, second.at).every((word) => FILLER.test(word));
  if (hasOnlyFillers && first.at === 0 && callable.includes(first)) return first;
  const last = callable.find(({ end }) => end === words.length);
  const line = words.join(' ');
  if (!words.some((word) => ADDRESSING_WORD.test(word)) && !ADDRESSING_QUESTION.test(line))
    return QUESTION_WORD.test(line) ? last : undefined;
  const candidates = callable.filter(
    ({ at, end }) => at === 0 || end === words.length || /^sen/.test(words[end]) || ADDRESSING_WORD.test(words[at - 1]),
  );
  return candidates.find(({ end }) => !ABOUT_PLAYER.test(words[end] ?? '')) ?? candidates[0];
}

/**
 * Splits what a person has written into clauses. `names` has the name by which each player is called, in the order of
 * the seats. The name is empty for a player to whom the text can't refer.
 */
export function splitClauses(text: string, names: readonly string[]): MessageClause[] {
  const clauses: MessageClause[] = [];
  let addressee: number | undefined;
  for (const part of text.split(/[^\p{L}\p{N}\s'’]+/u)) {
    const words = wordsOf(part);
    if (words.length === 0) continue;
    const found = namesIn(words, names);
    const [only] = found;
    // In "Umut değil, Kaan", the second clause corrects the first one and doesn't address Kaan.
    const isCorrected = /@.* degil$/.test(clauses.at(-1)?.words ?? '');
    if (
      found.length === 1 &&
      only.isCallable &&
      !isCorrected &&
      words.every((word, at) => (at >= only.at && at < only.end) || (FILLER.test(word) && !BEFORE_SUBJECT.test(word)))
    ) {
      // If a clause is only a name and fillers, the clause before it and all later ones are addressed to that player,
      // unless they are addressed to somebody else: "Elif, neden Kaan?", "Neden Kaan, Elif?"
      addressee = only.seat;
      const last = clauses.at(-1);
      if (last) last.to ??= addressee;
      continue;
    }
    const to = calledIn(words, found);
    const about = found.filter((one) => one !== to);
    const joinWords = (from: number, end: number) =>
      words
        .flatMap((word, at) => {
          const named = found.find((one) => at >= one.at && at < one.end);
          if (at < from || at >= end || (named && named === to)) return [];
          if (!named) return word;
          return at === named.at ? '@' : [];
        })
        .join(' ');
    // The indices at which the words about each player begin. A name that a word like "ve" joins to the one before has
    // no index of its own, because the words are about both players.
    const starts = about.flatMap(({ at }, i) => {
      const isJoined = i > 0 && words.slice(about[i - 1].end, at).some((word) => CONJUNCTION.test(word));
      return isJoined ? [] : i === 0 ? 0 : at;
    });
    clauses.push({
      words: joinWords(0, words.length),
      to: to?.seat ?? addressee,
      about: about.map(({ seat, at }) => ({
        seat,
        words: joinWords(starts.findLast((start) => start <= at)!, starts.find((start) => start > at) ?? words.length),
      })),
    });
  }
  return clauses.length > 0 || addressee === undefined ? clauses : [{ words: '', to: addressee, about: [] }];
}
