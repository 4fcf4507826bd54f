import type { GeceView } from '../../../src/games/gece/rules/view';
import type { Said } from '../talk';
import { callNames, thoughtsIn } from '../thoughts';
import { DEFENCE, type GeceLine, type Known, MEANINGS, SEEN } from './lines';

/** What the village makes of a line. */
export interface Means {
  /** Which of the lists a resident's line is from. */
  kind?: GeceLine;
  /** How much it speaks against somebody, by seat; below 0 it speaks for them. */
  against?: Readonly<Record<number, number>>;
  /** Who its speaker says they are, and whom it asks to come forward. */
  claims?: Known;
  calls?: Known;
  /** Who it is said to, if they are called by name. */
  to?: number;
  /** What is said to it by whoever it asks, accuses, or leaves a word to. */
  answer?: GeceLine;
  /** It is a question, and these are whom it is about. */
  about?: readonly number[];
}

/** What a line from the lists means that is about this one. */
export function meaningOf(kind: GeceLine, who: number, role?: Known): Means {
  const { weight, answer, claims } = MEANINGS[kind] ?? {};
  return {
    kind,
    answer,
    claims: claims === 'role' ? role : claims,
    ...(weight && { against: { [who]: weight } }),
    ...(kind === 'asked' && { to: who, about: [] }),
  };
}

/** The first row that fits; beside it what people type, with "@" for whoever they name. */
export type Row<Meaning> = readonly [heard: RegExp, meaning: Meaning, typed: string];

/** What people ask, and which lines answer it. */
export const QUESTIONS: readonly Row<GeceLine>[] = [
  [
    /\b(neden|niye|nicin) .*\b(oldu|oldur\w+|sectiler|vurdular|gitti)$|@ (neden|niye) (oldu|gitti)/,
    'guessed',
    'neden Kaanı öldürdüler ki; Kaan neden öldü; Kaanı niye öldürdüler sizce',
  ],
  [/\bkimse olme|\bdoktor mu kurtar/, 'calm', 'bu gece niye kimse ölmedi; kimse ölmemiş doktor mu kurtardı'],
  [/\bkac (vampir|kisi)/, 'counted', 'kaç vampir kaldı şimdi; kaç vampir var'],
  [/\bolen kim|\bkim (oldu|gitti)/, 'missed', 'ölen kimdi kaçırdım; kim öldü'],
  [/\bnasi?l oyna|\bne yap(i|a)ca[gm]|\bilk (defa|kez)/, 'taught', 'nasıl oynanıyo bu; ilk defa oynuyorum ne yapıcam'],
  [/\b(ses|bi ?r? ?sey) (gor|duy)(dun|an)/, 'unheard', 'Kaan bir şey duydun mu; gece bi şey gören duyan var mı'],
  [
    /\bkim[ei] (koru|kurtar|bak|kontrol|ziyaret)|\bkimin kart|\b(bana|ona|@) baktin|\bkendini mi koru/,
    'slept',
    'kime baktın; dün gece kimi kurtardın söyle; kimin kartını gördün Kaan',
  ],
  [
    /\b(neden|niye|nicin|hic) (\w+ )?(sus(tun|uyo)|sessiz|sesin|konusm|yazm|soylemedin)|\bsustun kaldin|\bses (ver|versene)|\bhic konusm|\bcevap ver|\b(okusana|dinlesene)/,
    'present',
    'Kaan neden sustun; Kaan niye konuşmuyosun; Kaan hiç sesin çıkmıyo hayırdır; ses versenize; Kaan cevap ver',
  ],
  [/\b(neden|niye|nicin) .*(savun|koru|kolla)(dun|yo)/, 'defended', 'sen onu niye savundun; Kaanı niye koruyosun'],
  [/\b(neden|niye) (fikir|fikrin)|\bfikr\w* degis/, 'reconsidered', 'Kaan niye fikir değiştirdin'],
  [
    /\bkime (oy )?(ver(di|mis)|basti|atti)|\boy\w* kime (ver(di|mis)|gitti)|\bkim(ler)? (oy )?(verdi|bana)/,
    'secretive',
    'Kaan dün kime oy verdin; dün Kaana kimler oy verdi; kime verdin',
  ],
  [
    /\b(guven|inan)\w*( \w+)? m[iu]|\bgercekten m|\bdogru mu|\bbenimle mi|\bniye guven|\byardim et/,
    'wavering',
    'Kaan bana güveniyo musun; Kaan sana güvenebilir miyim; gerçekten mi; inanıyo musun bana',
  ],
  [
    /\b(neden|niye|nicin)\b|\bne(ye gore|ye dayan|r?e?den (cikar|bil|anla)| alaka)|\bsebe(bi|p( ne)?$)|\bkanit(in\b|la|i ne|$)|\bispat|\bemin mi|\bbende ne|\bne gordun$|\bn(eyim|ap(ti|mis)[iu]m)\b|\bne (yap|de)\w*m\b|\bhis mi\b|\bnasi?l? .*emins/,
    'explained',
    'neden; niye Kaan; neden ben; Kaan beni neden seçtin; kanıtın ne; sebep; nerden biliyosun; emin misin; bende ne gördün; ben naptım',
  ],
  [
    /\bgece\w* .*(yap|nap|nere|gor|duy|uya|uyu|gec|anlat)|\bn(e )?(y?ap)(tin|iyo\w*d[iu]n)|\bnere?deyd|\b(nap|uyu)(yo|di|du)\w*n\b/,
    'slept',
    'Kaan gece naptın; dün gece nerdeydin Kaan; Kaan uyuyomuydun gece; gece kim uyanıktı; herkes gece ne yaptığını yazsın; sen ne yaptın peki',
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
    /(?<!(emin|gozcu|doktor) )\bdegilim\b|\bben (koylu|masum)yum|\biftira/,
    'wavering',
    'ben değilim yemin ederim; ben köylüyüm ya',
  ],
  [
    /\bsen mis?i?n?\b|\bvampir mis[iu]n|\bsavun|\byemin et|\bne di(yo|ce)\w* (buna|simdi)|\bbuna ne di/,
    'denied',
    'Kaan sen misin itiraf et; vampir misin Kaan dürüst ol; Kaan kendini savunsana; Kaan yemin et vampir değilim de; Kaan ne diyosun buna',
  ],
  [
    /\bs(en|iz)ce\b|\bkim(i|e|den|ler)?\b|\bhangi|\bne (diyo|dusun|der)|\b(isim|fikr|tahmin|supheli)\w* (ver|soyle|olan|var|ne)|@ (\w+ )?m[iu]\b|\b\w+en var m|\bhala (ayni|oyle)/,
    'suspected',
    'Kaan sence kim; sizce kim; kimi asıyoz; kime vereceksin Kaan; Kaan bi isim ver; fikri olan var mı; Kaana ne diyosunuz; Kaan mı Elif mi; Kaan vampir mi sizce',
  ],
];

/** What people say of somebody they name, and what that one says to it. */
export const ACCUSATIONS: readonly Row<GeceLine>[] = [
  [/\b(masum|koylu)\w* (cikti|ast|gonder)/, 'regretted', '@ iki gündür masumları astırıyo'],
  [/\btesaduf/, 'framed', '@ dün onu suçladı gece öldü tesadüf mü'],
  [/\b(kimse\w*|isim) (sucla|ver)m/, 'unsure', '@ hiç kimseyi suçlamıyo bu normal mi'],
  [/sessiz|\bsus(kun|tu|uyor)/, 'present', '@ cok sessiz kesin o'],
  [/\byan(inda|yana|indaki)\b|\bkomsu/, 'unheard', '@ duvar komsusuydu kesin o'],
  [/\bilk (sen|o|ismi?|suclay)|\bacele/, 'begun', 'bence @ cok acele ediyor'],
  [/\bfikr\w+ degis|\bdun\b.*\bbugun\b|\bcelis/, 'reconsidered', '@ dun baska diyordu bugun baska'],
  [/\bsebepsiz|\bsebep (ver|yok|soyleme)/, 'explained', '@ sebep vermedi'],
  [/\b(cunku|diye|de(di|mis)\w*|hep|cok|surekli|bile|konus\w+|davran\w+)\b/, 'shrugged', '@ hep son anda oy veriyo'],
];

/** People also chat. Only such words make a suspect of whoever is named beside them. */
const ACCUSES =
  /^(oyum |kesin |bence |asil )?@( kesin| bu| bence| o)?$|vampir|suphe|\boy(?!un|na|la)|\bver(el|in|iyo|ir|s)|\bbence @|kesin|diyorum|yalan|sakl|sessiz|\bsus|gergin|tuhaf|garip|\bortak|guvenm|inanm|(temiz|masum|koylu) degil|\b(as|at|gonder|cikar)(al|el|in|iyo)|tutm[au]|\bdikkat|\bgid(ince|ecek)|\btesaduf|suclamiy|\b(masum|koylu)\w* (cikti|ast|gonder)|\basil @|@ bak(in|al)|\bbaskasi olamaz/;
const DEFENDS =
  /temiz(?! deg)|bizden|\bkoylu( cikti|dur)?$|kefil|masum(?! deg|\w* (cikti|ast|gonder))|guven(?!m)|\binan(?!m|in)|hakli|(?<!baskasi )olamaz|koru(du|mam)|kurtar(?!ma)|dogru (soyluy|diy)|(?<!(temiz|masum|koylu|emin) )degil(?! m|se|im)|\b(ver|as|at|dokun|harca|cikar|gonder)m[ae](?!yen)|\bb(os|i)rak|bosver|\bozur/;
/** Whoever is spoken to is accused as well: "sensin", "yalan söylüyorsun". */
const ACCUSES_YOU = /\bsensin\b|\bvampirsin|\byalan(ci|) s|\bsakl\w*s[iu]n|\bsen vampir/;
const PLAYS: Readonly<Record<Known, RegExp>> = {
  seer: /gozcu(yum| ben(im)?\b)(?! de| diy)|\b(gece|ona|rolune)( \w+)? baktim|\bbaktim .*(vampir|koylu|temiz)|@ vampir gordum/,
  doctor: /doktor(um| ben(im)?\b)(?! de| diy)|\b(korudum|kurtardim)\b(?! de| diy)/,
};
const callsFor = (name: string) =>
  new RegExp(
    `\\b${name}\\b.*(\\bkim\\b|\\bnerde|\\bvar |varsa|\\bcik(?!ma)|soyle|konus|\\bses ver|\\bkime? )|\\bmisin ${name}`,
  );
const CALLS: Readonly<Record<Known, RegExp>> = { seer: callsFor('gozcu'), doctor: callsFor('doktor') };
const KNOWN: readonly Known[] = ['seer', 'doctor'];

/** What a person means with a line. */
export function hear({ seats }: GeceView, { seat: speaker, text }: Said): Means {
  // Nobody talks of themselves by name, and nothing can be said against the dead.
  const names = callNames(seats).map((name, seat) => (seat === speaker || seats[seat].dead ? '' : name));
  const thoughts = thoughtsIn(text, names);
  const line = thoughts.map(({ words }) => words).join(' ');
  const claims = KNOWN.find((role) => PLAYS[role].test(line));
  const means: Means = { claims, calls: claims ? undefined : KNOWN.find((role) => CALLS[role].test(line)) };
  const against: Record<number, number> = {};
  for (const { words, to, about } of thoughts) {
    means.to = to ?? means.to;
    const question = QUESTIONS.find(([heard]) => heard.test(words));
    if (question) {
      // Who asks for two things at once is answered to the first.
      means.answer ??= question[1];
      means.about ??= about.map(({ seat }) => seat);
      continue;
    }
    if (to !== undefined && (ACCUSES_YOU.test(words) || (words === '' && !text.includes('?')))) against[to] = 1;
    for (const { seat, words: beside } of about) {
      if (DEFENDS.test(beside)) against[seat] = DEFENCE;
      else if (ACCUSES.test(beside)) against[seat] = claims === 'seer' ? SEEN : 1;
      else continue;
      means.answer ??= ACCUSATIONS.find(([heard]) => heard.test(line))?.[1];
    }
  }
  return Object.keys(against).length > 0 ? { ...means, against } : means;
}
