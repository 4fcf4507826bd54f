import { isActive } from '../../../src/games/casus/rules/match';
import type { CasusView } from '../../../src/games/casus/rules/view';
import { shortNames, splitClauses } from '../clauses';
import { isDistress } from '../smallTalk';
import type { TalkLine } from '../talk';
import {
  CASUS_ANSWER_ONLY_TOPICS,
  CASUS_QUESTION_TOPICS,
  type CasusQuestionTopic,
  placesFittingAnswer,
  type SuspicionReplyKind,
} from './lines';

/** What a line means to the game. */
export interface ParsedLine {
  /** The topic that the line asks about or mentions. */
  topic?: CasusQuestionTopic;
  /**
   * The places that the line fits as an answer to the asker. Empty if the answer reveals nothing about the place, or if
   * residents don't understand it. If this is undefined, residents don't judge the line as an answer.
   */
  places?: ReadonlySet<string>;
  /** The seats that the line accuses, and the answer that the accusation is about. */
  against?: readonly number[];
  over?: Line;
  /** The kind of reply that the line asks for. 'told' is an answer about the place. */
  reply?: SuspicionReplyKind | 'told';
  /** The seats that should reply. Undefined if anybody may reply. */
  by?: readonly number[];
  /**
   * The seat that a person's line speaks about, if any. "Sence kim casus?" has none, so whoever replies names a
   * suspect.
   */
  about?: number;
  /** The line that this one replies to. */
  answers?: Line;
}
export type Line = TalkLine<ParsedLine> & { means: ParsedLine };

/**
 * What people say about the spy, and the kind of reply to it. The first match counts. The last column has examples of
 * what people type.
 */
export const SPY_TALK_PATTERNS: readonly (readonly [pattern: RegExp, reply: SuspicionReplyKind, examples: string])[] = [
  [
    /(?<!emin )\bdegilim|\bbana (oy )?verme|\bben (yeri )?biliyorum|\b(dedim|soyledim|cevabim)\b|\bdemek istedim/,
    'doubted',
    'casus ben değilim; yemin ederim değilim; bana vermeyin valla pişman olursunuz; ben biliyorum yeri niye ben olayım; şaka olsun diye öyle dedim',
  ],
  [
    /\b(degil|temiz|masum|hakli)\b(?! m[iu])|@ (oy )?verme|\bguven(?!m)/,
    'wondered',
    'Kaan degil ya; Kaan temiz cevabı doğruydu; Kaana vermeyin o biliyo yeri; Kaan haklı',
  ],
  [
    /\bceva[bp]|\bde(di|mis)|\bsor(du|uy)|kacamak|\bneydi|\bne demek/,
    'explained',
    'Kaanın cevabı çok saçmaydı; Kaan kesin casus pencere açılır dedi; Kaan hep kaçamak cevap verdi; Kaanın "bazen" cevabı neydi öyle; Kaan neden öyle dedin; Kaan çok genel sordu ondan şüpheliyim',
  ],
  [
    /\bsen(sin| mi| casus)|\bcasus (sen|mus)/,
    'denied',
    'Kaan sen misin; Kaan casus musun; yine mi sensin Kaan; Kaan sen casussun',
  ],
  [/@ (\w+ )?m[iu]\b|\bben(den)? m[iu]/, 'cleared', 'Elif sence Kaan mı; Kaan casus mu sizce; Elif sence ben miyim'],
  [
    /\b(neden|niye)\b|\bs(en|iz)ce\b|\bkim(e|i|den)?\b|\bfikr|\bemin degil|\bayni kisi|\bne d[ie](yo|rs)/,
    'suspected',
    'Kaan neden ben; Kaan sen ne diyosun; neden Elif; Kaan, sence kim casus?; kime veriyosunuz; hiç fikrim yok; hepiniz aynı kişiye verin bölünmeyin',
  ],
];
/**
 * Words about the spy. Outside votes, a person's line can accuse somebody only if it contains one of them, because
 * people then write about other things, too.
 */
const SPEAKS_OF_SPIES = /casus|suphe|kacamak|\bcevabi|\bsakliyo|\bsence kim$/;
const QUESTION_WORD = /\b(ne|nasil|kac|m[iu]\w*)\b/;
const FIRST_PERSON = /\bben(i|den)?\b|\bbana\b/;

/** Returns what a person's line means. `askedTopic` is the topic they were asked about, if any. */
export function parseLine(
  { seat: speaker, text }: TalkLine,
  { phase, players }: CasusView,
  askedTopic?: CasusQuestionTopic,
): ParsedLine {
  // Don't quote grief or cries for help, and don't hold them against anybody.
  if (isDistress(text)) return {};
  const names = shortNames(players).map((name, seat) => (seat === speaker || !isActive(players[seat]) ? '' : name));
  const clauses = splitClauses(text.replace(/["“”]/g, ''), names);
  const line = clauses.map(({ words }) => words).join(' ');
  const topic = [...CASUS_QUESTION_TOPICS, ...CASUS_ANSWER_ONLY_TOPICS].find(({ pattern }) => pattern.test(line));
  const places = askedTopic?.answers.flatMap((answer) =>
    answer.pattern.test(line) ? [...placesFittingAnswer(answer)] : [],
  );
  const means: ParsedLine = { topic, places: places && new Set(places) };
  if (phase !== 'vote' && !SPEAKS_OF_SPIES.test(line)) return means;

  // Players can be asked about the place in a vote, too.
  if (topic && QUESTION_WORD.test(line)) {
    const addressees = clauses.flatMap(({ to, about }) => to ?? about.map(({ seat }) => seat));
    return { ...means, reply: 'told', by: addressees.length > 0 ? addressees : undefined };
  }

  const against: number[] = [];
  for (const { words, to, about } of clauses) {
    // In a vote, a line that is only a name accuses that player.
    const parts = about.length > 0 ? about : [{ words, seat: words === '' ? to : undefined }];
    for (const { words: part, seat } of parts) {
      const reply =
        SPY_TALK_PATTERNS.find(([pattern]) => pattern.test(part))?.[1] ?? (seat === undefined ? undefined : 'denied');
      if (!reply) continue;
      const isBlamed = seat !== undefined && (reply === 'denied' || reply === 'explained');
      if (isBlamed) against.push(seat);
      means.reply = reply;
      means.by = isBlamed ? against : to === undefined ? undefined : [to];
      means.about = seat ?? (FIRST_PERSON.test(part) ? speaker : undefined);
    }
  }
  return { ...means, against };
}
