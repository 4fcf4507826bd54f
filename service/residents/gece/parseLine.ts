import type { GeceView } from '../../../src/games/gece/rules/view';
import { shortNames, splitClauses } from '../clauses';
import { isDistress } from '../smallTalk';
import type { TalkLine } from '../talk';
import {
  type ClaimableRole,
  DEFENCE_WORD_WEIGHT,
  type GeceLineKind,
  MEANINGS_BY_LINE_KIND,
  SEER_WORD_WEIGHT,
} from './lines';

/** What a line means to the game. */
export interface ParsedLine {
  /** The list that a resident's line is from. */
  kind?: GeceLineKind;
  /** How much it speaks against each player, by seat. A negative number speaks for them. */
  against?: Readonly<Record<number, number>>;
  /** The role that the speaker claims, and the role whose holder they ask to come forward. */
  claims?: ClaimableRole;
  calls?: ClaimableRole;
  /** The seat of the player it is addressed to. Of the residents' lines, only those of kind `asked` have one. */
  to?: number;
  /** The kind of line that can answer this one. */
  answer?: GeceLineKind;
  /** The seats that a question is about, if any. Undefined if the line isn't answered like a question. */
  about?: readonly number[];
}

/** Returns the meaning of a line of this kind that is about this player. */
export function meaningOfLineKind(kind: GeceLineKind, who: number, role?: ClaimableRole): ParsedLine {
  const { weight, answer, claims } = MEANINGS_BY_LINE_KIND[kind] ?? {};
  return {
    kind,
    answer,
    claims: claims === 'role' ? role : claims,
    ...(weight && { against: { [who]: weight } }),
    ...(kind === 'asked' && { to: who, about: [] }),
  };
}

/**
 * A pattern to look for in what people type, its meaning, and examples. "@" in a pattern stands for the name of a
 * player. If several rows match, the first one counts.
 */
export type PhrasePattern<Meaning> = readonly [pattern: RegExp, meaning: Meaning, examples: string];

const meaningIn = <Meaning>(rows: readonly PhrasePattern<Meaning>[], words: string) =>
  rows.find(([pattern]) => pattern.test(words))?.[1];

/** Accusations with more words than this are assumed to give a reason. */
const MAX_SHORT_WORDS = 4;
export const isShortLine = (text: string) => text.split(' ').length <= MAX_SHORT_WORDS;

/** What people write that is answered like a question, and the kind of line that can answer it. */
export const QUESTION_PATTERNS: readonly PhrasePattern<GeceLineKind>[] = [
  [
    /\bitiraf ed\w+m\b|\bvampir(im\b(?! de| diy)| benim$)/,
    'startled',
    'Tamam itiraf ediyorum, vampir benim, bana verin; ben vampirim asın beni; vampir benim',
  ],
  [
    /\b(neden|niye|nicin) (.* )?(oldur|sectiler|vurdular|(oldu|gitti)$)/,
    'guessed',
    'neden Kaanı öldürdüler ki; Kaan neden öldü; Kaanı niye öldürdüler sizce',
  ],
  [/\bkimse olme|\bdoktor mu kurtar/, 'calm', 'bu gece niye kimse ölmedi; kimse ölmemiş doktor mu kurtardı'],
  [/\bkac (vampir|kisi)/, 'counted', 'kaç vampir kaldı şimdi; kaç vampir var'],
  [/\bolen kim|\bkim (oldu|gitti)/, 'missed', 'ölen kimdi kaçırdım; kim öldü'],
  [/\bnasi?l oyna|\bne yap(i|a)ca[gm]|\bilk (defa|kez)/, 'taught', 'nasıl oynanıyo bu; ilk defa oynuyorum ne yapıcam'],
  [/\b(neden|niye) .*(rahat|gergin|sakin|sinirli|hizli)s[iu]n/, 'shrugged', 'Kaan sen neden bu kadar rahatsın'],
  [
    /\bkim[ei] (koru|kurtar|bak|kontrol|ziyaret)|\bkimin kart|\b(bana|ona|@) baktin|\bkendini mi koru/,
    'covered',
    'kime baktın; dün gece kimi kurtardın söyle; kimin kartını gördün Kaan',
  ],
  [
    /\b(neden|niye|nicin|hic) (\w+ ){0,2}(sus(tun|uyo)|sessiz|sesin|konusm|yazm|soylemedin)|\bsustun kaldin|\bses (ver|versene)|\bhic konusm|\bcevap ver|\b(okusana|dinlesene)|\bora?da ?m[iu]/,
    'present',
    'Kaan neden sustun; Kaan sen neden bu kadar sessizsin; Kaan niye konuşmuyosun; Kaan hiç sesin çıkmıyo hayırdır; ses versenize; Kaan cevap ver',
  ],
  [/\b(neden|niye|nicin) .*(savun|koru|kolla)(dun|yo)/, 'defended', 'sen onu niye savundun; Kaanı niye koruyosun'],
  [/\b(neden|niye) (fikir|fikrin)|\bfikr\w* degis/, 'reconsidered', 'Kaan niye fikir değiştirdin'],
  [
    /\bkime (oy )?(ver(di|mis)|basti|atti)|\boy\w* kime (ver(di|mis)|gitti)|\bkim(ler)? (oy )?(verdi|bana)/,
    'secretive',
    'Kaan dün kime oy verdin; dün Kaana kimler oy verdi; kime verdin',
  ],
  [
    /\bsana (\w+ )?(guven|inan)\w+ ?(m[iu]|ki)/,
    'assured',
    'Kaan sana güvenebilir miyim; sana inanayım mı; Kaan sana niye inanayım ki',
  ],
  [
    /\b(guven|inan)\w*( \w+)? m[iu]|\bgercekten m|\bdogru mu|\bbenimle mi|\bniye guven|\byardim et/,
    'wavering',
    'Kaan bana güveniyo musun; gerçekten mi; inanıyo musun bana',
  ],
  [
    /\b(neden|niye|nicin)\b|\bne(ye gore|ye dayan|r?e?den (cikar|bil|anla)| alaka)|\bsebe(bi|p( ne)?$)|\bkanit(in\b|la|i ne|$)|\bispat|\bemin mi|\bne demek|\bbende ne|\bne gordun$|\bn(eyim|ap(t|mis)[iu]m)\b|\bne (yap|de)\w*m\b|\bhis mi\b|\bemins[iu]n|\bdiye mi\b/,
    'explained',
    'neden; niye Kaan; neden ben; Kaan beni neden seçtin; kanıtın ne; sebep; nerden biliyosun; emin misin; bende ne gördün; ben naptım',
  ],
  [
    /\b(ses|bi ?r? ?sey) (gor|duy)(dun|[ae]n)|\bgece\w* .*(yap|nap|nere|gor|duy|\buya|\buyu|gecir|anlat)(?!\w*m\b)|\bn(e )?(y?ap)(tin|iyo\w*d[iu]n)|\bnere?deyd|\b(nap|uyu)(yo|di|du)\w*n\b/,
    'slept',
    'gece bişey duyan oldu mu; Kaan bir şey duydun mu; Kaan gece naptın; dün gece nerdeydin Kaan; Kaan uyuyomuydun gece; gece kim uyanıktı; herkes gece ne yaptığını yazsın; sen ne yaptın peki',
  ],
  [
    /\b(ney?|kim)sin\b|\b(rol|kart)\w*n (ne|soyle|yaz)|\b(rol|kart)unu|\b(doktor|gozcu|koylu) m[iu]s[iu]n|\bsen mi(sin)? (doktor|gozcu)|\b(doktor|gozcu) sen mi/,
    'introduced',
    'Kaan rolün ne; Kaan sen nesin; sen doktor musun Kaan; Kaan köylü müsün; herkes rolünü söylesin; kartın ne Kaan',
  ],
  [
    /\b(gecelim|oylayalim)\b|\boylama\w* (gel|basla|gec)|\buzatma|\bverin oy/,
    'hurried',
    'oylayalım mı; hadi oylayalım; oylama gelsin artık; uzatmayın verin oyları',
  ],
  [
    /\bsen mis?i?n?\b|\bvampir mis[iu]n|\bsavun|\byemin et|\bne di(yo|ce)\w* (buna|simdi)|\bbuna ne di/,
    'denied',
    'Kaan sen misin itiraf et; vampir misin Kaan dürüst ol; Kaan kendini savunsana; Kaan yemin et vampir değilim de; Kaan ne diyosun buna',
  ],
  [
    /(?<!(emin|gozcu|doktor) )\bdegilim\b|\b(ben koyluy|masum)um|\biftira|\bgece\w* [^@]*(uyu|duy|gor)\w*m\b/,
    'wavering',
    'ben değilim yemin ederim; ben köylüyüm ya, gece uyudum; ben gece bi ses duydum, köpek havladı; masumum ben',
  ],
  [
    /\bs(en|iz)ce\b|\bkim(i|e|den|ler)?\b|\bhangi(si|niz)|\bne (diyo|dusun|der)|\b(isim|fikr|tahmin|supheli)\w* (ver(?!m)|yok|soyle|olan|var|ne)|@ (\w+ )?m[iu]\b|\b(suphelen|dusun|bil|diy|ver)en var m|\bhala (ayni|oyle)/,
    'suspected',
    'Kaan sence kim; sizce kim; kimi asıyoz; kime vereceksin Kaan; Kaan oyun kime; Kaan bi isim ver; fikri olan var mı; şüphelenen var mı; Kaana ne diyosunuz; Kaan mı Elif mi; Kaan vampir mi sizce',
  ],
];

/**
 * What people say against a player they name, and the kind of line with which that player can answer. Some answers fit
 * a reason that people often give.
 */
export const ACCUSATION_PATTERNS: readonly PhrasePattern<GeceLineKind>[] = [
  [
    /\b(masum|koylu)\w* (cikti|ast|gonder)/,
    'regretted',
    'Kaan iki gündür masumları astırıyo; Kaan dün onu dedi masum çıktı',
  ],
  [/\btesaduf/, 'framed', 'Kaan dün onu suçladı gece öldü tesadüf mü'],
  [/\b(suclam(iyo|adi|az)|isim verme)/, 'unsure', 'Kaan hiç kimseyi suçlamıyo; Kaan hâlâ isim vermedi'],
  [/sessiz|\bsus(kun|tu|uyo)/, 'present', 'Kaan çok sessiz; kaan susuyo kesin o'],
  [/\byan(inda|yana)\b|\bkomsu/, 'unheard', 'Kaan ölenin komşusuydu, bence o'],
  [/\bilk (o|ismi?|sucla)|\bacele/, 'begun', 'bence kaan, çok acele ediyor; ilk ismi Kaan verdi şüpheli'],
  [/\bfikr\w+ degis|\bdun .*\bbugun |\bcelis/, 'reconsidered', 'Kaan dün başka diyodu bugün başka, şüpheli'],
  [/\bsebe[bp]/, 'explained', 'Kaan sebep vermedi, bence o'],
  [
    /^(oyum |kesin |bence |asil |hadi )*@( kesin| bu| bence| o| olabilir)?$/,
    'denied',
    'bence kaan; oyum kaana; kesin kaan; kaan bu; Kaan olabilir',
  ],
  [
    /vampir|suphe|kesin|yalan|sakl|ortak|(guven|inan)m|(temiz|masum|koylu) degil|gergin|tuhaf|garip|tutm[au]|\bdikkat/,
    'denied',
    'kaan vampir; Kaandan şüpheleniyorum; kaan yalan söylüyo; kaana güvenmiyorum; kaanın hikayesi tutmuyor',
  ],
  [
    /\boy(?!un|na|la)|\bver(el|in|iyo|ir|s)|\b(as|at|gonder|cikar)(al|el|in|iyo)|\bgid(ince|ecek)|\bdiyorum|@ bak(in|al)|\bbaskasi olamaz/,
    'denied',
    'kaana veriyorum; kaanı asalım gitsin; ben kaan diyorum; Kaana bakın; ya Kaan ya Elif başkası olamaz',
  ],
];

/** What people say in support of a player they name. */
export const DEFENCE_PATTERNS: readonly PhrasePattern<number>[] = [
  [
    /temiz(?! deg)|bizden|\bkoylu( cikti|dur)?$|kefil|masum(?! deg|\w* (cikti|ast|gonder))|hakli|dogru (soyluy|diy)|\bozur/,
    DEFENCE_WORD_WEIGHT,
    'Kaan temiz; kaan masum; Kaan haklı; ona baktım kaan köylü; özür dilerim kaan yanlış suçlamışım',
  ],
  [
    /guven(?!m)|\binan(?!m|in|$)|koru(du|mam)|kurtar(?!ma)/,
    DEFENCE_WORD_WEIGHT,
    'kaana güveniyorum; Kaana inanıyorum; kaanı korudum',
  ],
  [
    /(?<!(temiz|masum|koylu|emin) )degil(?! m|se|im)|(?<!baskasi )olamaz/,
    DEFENCE_WORD_WEIGHT,
    'bence kaan değil; kaan vampir olamaz',
  ],
  [
    /(?<!isim |sebep )\b(ver|as|at|dokun|harca|cikar|gonder)m[ae](?!yen)|\bb[oi]s?rak|bosver/,
    DEFENCE_WORD_WEIGHT,
    'kaana vermeyin; Kaana dokunmayın; kaanı bırakın',
  ],
];
/** These accuse the player they are addressed to: "sensin", "yalan söylüyorsun". */
const ACCUSES_YOU = /\bsensin\b|\bvampirsin|\byalan(ci|) s|\bsakl\w*s[iu]n|\bsen vampir/;
const CLAIM_PATTERNS: Readonly<Record<ClaimableRole, RegExp>> = {
  seer: /gozcu(yum| ben(im)?\b)(?! de| diy)|\b(gece|ona|rolune)( \w+)? baktim|\bbaktim .*(vampir|koylu|temiz)|@ vampir gordum/,
  doctor: /doktor(um| ben(im)?\b)(?! de| diy)|\b(korudum|kurtardim)\b(?! de| diy)/,
};
const callPattern = (name: string) =>
  new RegExp(
    `\\b${name}\\b.*(\\bkim\\b|\\bnerde|\\bvar |varsa|\\bcik(?!ma)|soyle|konus|\\bses ver|\\bkime? )|\\bmisin ${name}`,
  );
const CALL_PATTERNS: Readonly<Record<ClaimableRole, RegExp>> = {
  seer: callPattern('gozcu'),
  doctor: callPattern('doktor'),
};
const SPECIAL_ROLES: readonly ClaimableRole[] = ['seer', 'doctor'];

/**
 * Returns what a person's line means. "Bence Kaan, çok acele ediyor" accuses Kaan, who can answer with `begun`. "Kaan
 * rolün ne?" asks Kaan a question that isn't about another player. Kaan can answer it with `introduced`.
 */
export function parseLine({ seats }: GeceView, { seat: speaker, text }: TalkLine): ParsedLine {
  if (isDistress(text)) return {};
  // Leaves out the speaker and the dead, because there is no point in accusing, defending or addressing them.
  const names = shortNames(seats).map((name, seat) => (seat === speaker || seats[seat].dead ? '' : name));
  const clauses = splitClauses(text, names);
  const line = clauses.map(({ words }) => words).join(' ');
  const claims = SPECIAL_ROLES.find((role) => CLAIM_PATTERNS[role].test(line));
  const means: ParsedLine = {
    claims,
    calls: claims ? undefined : SPECIAL_ROLES.find((role) => CALL_PATTERNS[role].test(line)),
  };
  const against: Record<number, number> = {};
  let reply: GeceLineKind | undefined;
  for (const { words, to, about } of clauses) {
    means.to = to ?? means.to;
    const answer = meaningIn(QUESTION_PATTERNS, words);
    // "Doktor kim?" calls on the doctor, and doesn't ask for a suspect.
    if (answer === 'suspected' && means.calls) continue;
    if (answer) {
      // If several clauses ask something, answer the first one. But `wavering` also answers "I'm innocent", which isn't
      // a question. So the answer to a later question replaces it.
      if (means.answer === 'wavering') means.answer = answer;
      means.answer ??= answer;
      means.about ??= about.map(({ seat }) => seat);
      continue;
    }
    if (to !== undefined && (ACCUSES_YOU.test(words) || (words === '' && !text.includes('?')))) {
      against[to] = 1;
      reply = meaningIn(ACCUSATION_PATTERNS, line) ?? 'denied';
    }
    for (const { seat, words: nearbyWords } of about) {
      if (meaningIn(DEFENCE_PATTERNS, nearbyWords)) against[seat] = DEFENCE_WORD_WEIGHT;
      else if (meaningIn(ACCUSATION_PATTERNS, nearbyWords)) {
        against[seat] = claims === 'seer' ? SEER_WORD_WEIGHT : 1;
        // Looks at the whole line, because the reason may be in another clause.
        reply = meaningIn(ACCUSATION_PATTERNS, line);
      }
    }
  }
  if (Object.keys(against).length > 0) means.against = against;
  means.answer ??= reply === 'denied' && !isShortLine(text) ? 'shrugged' : reply;
  return means;
}
