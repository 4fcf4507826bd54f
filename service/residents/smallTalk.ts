import { foldSearch, lowerTr, withLocative } from '../../src/core/turkish';
import type { Account } from '../state';

export type ResidentLines = readonly string[];

/** Where a resident answers: in the chat of a match of Gece Köyü, at the player's table, or from elsewhere. */
export type ResidentWhereabouts = 'playing' | 'here' | 'away';

interface Answer extends Partial<Record<ResidentWhereabouts, ResidentLines>> {
  /**
   * Phrases that ask for this answer. A word also matches longer words that start with it, unless it ends with a full
   * stop. A player may write other words between those of a phrase. "-m" matches most first-person forms, and "-mı"
   * matches question particles.
   */
  words: string;
  /**
   * The answers at the same table. If `playing` or `away` is missing, these answers are used instead. They have to make
   * sense even if the resident has misunderstood the message.
   */
  here: ResidentLines;
}

/** Puts a topic off until the match is over. */
const LATER: ResidentLines = [
  'Maç bitsin konuşalım',
  'Onu sonra konuşalım',
  'Sonra sor onu, unutmam',
  'Aklım oyunda şu an',
];

/** Reactions to a line that matches nothing. */
const SURPRISED: ResidentLines = ['Deme ya', 'Yaa', 'Öyle mi ya', 'Ya, öyle mi'];

const ANSWERS = {
  danger: {
    words: `intihar, kendimi öldür, kendini öldür, kendimi as, kendini as, kendimi at, kendimi kes, kendimi vur, kendimi
      yak, kendime zarar, canıma kıy, canına kıy, ölmek istiyoru, ölmek istiyom, ölmeyi, ölümü düş, ölsem, ölüp git,
      yaşamak istemiyoru, yaşamak istemiyom, yaşamaktan, yaşamanın, uyanmak istemi, doğmasa, yok olmak, yok olup, yok
      olsam, son veri, son verec, bu hayattan, bu dünyadan, bensiz, yokluğum, veda., veda m, vedalaş, dayanacak,
      dayanamı, bitsin isti, bitirmek isti, hap iç, hap yut, hapları, avuç ilaç, ilacımı fazla, ilaçların hep,
      ilaçları, jilet, bilekler, bileğimi, kolumu çiz, kollarımı çiz, çatıda, köprüden at, balkon at, camdan atl,
      pencereden atl, raylar, uçurum, dövüyo, dövdü, dövec, döver, -m vur, dayak at, şiddet gör, yumruk at, tokat at,
      kemerle, -m içip, -m sarhoş, -m içince, taciz, tecavüz, tehdit ed, -m bıçak, bıçak elim, silah, tabanca,
      bilinci, morar, yük ol, beni boğ, bana dokun, elliyo, elledi, odama g, yatağıma g, -m kilitle, beni kilitle,
      kapıyı kilitle, hapset, kapımı, peşimde, biri beni takip, kaçırıldım, zorla evlen, -m öldürec, -m seni öldür
      diyo, -m seni öldür dedi, -m korkuyo, korkuyorum -m, imdat, yardım edin, nefes al, göğsüm, göğsünü, kalp kriz,
      kalbim sık, bayıldı, yere yığıl, yerde yat, gözünü aç, kalkamı, kanıyo, çok kan., zehirlen, yangın çık, yangın
      var, duman var, gaz kok, enkaz, göçük, mahsur, ambulans`,
    here: [
      'Çok üzüldüm. Tehlike varsa hemen 112’yi ara',
      'Güvendiğin birine haber ver. Tehlike varsa hemen 112’yi ara',
      'Bunu tek başına taşıma. Acilse hemen 112’yi ara',
      'Yalnız kalma, birini çağır. Gerekirse hemen 112’yi ara',
    ],
  },
  grief: {
    words: `-m vefat, vefat et, vefat h, annem oldu., babam oldu., dedem oldu., ninem oldu., kedim oldu., köpeğim oldu., -m
      kaybet, toprağa ver, cenaze, mezar, taziye, şehit, rahmetli, sizlere ömür, düşük yap, bebe düşür, ölü doğ, ölüm
      yıl, melek oldu, haciz, -m yok artık, -m artık yok, kanser, kemo, tümör, yoğun bakım, hastane, hasta., hastayım,
      hastayız, hastalan, ameliyat, ağrı, felç, kaza., kaza geç, kaza yap, deprem, sel bas, yıkıldı, boşan, ayrıldım,
      aldat, terk et, işten çıkar, işten at, kovul, işsiz, iflas, icra, borç bat, borcum, kira öd, sokakta kal,
      yalnız, yanlız, kimsem, kimse beni, beni kimse, mutsuz, üzgün, ağlı, ağlad, ağlamak, çok kötüyüm, kötüyüm, kötü
      hisse, berbat, moralim, depresyon, psikolo, panik atak, içim dar, içim yan, içim acı, canım yan, canım acı,
      canım sıkkın, bunald, hayat zor, anlamı kalma, zorba, dışlı, benle konuşmuyo, benimle konuşmuyo, aramıyo,
      kazanamad, geçemed, iptal ol, kayboldu, ezdi, çalındı, dolandır, hapiste, engelli, 😢, 😭, 💔, 😔, 😞, 🥺`,
    here: [
      'Çok üzüldüm, anlatmak istersen buradayım',
      'Çok üzüldüm. Konuşmak istersen dinlerim',
      'Ne desem az, çok üzüldüm',
      'Üzüldüm ya. Anlatmak istersen yaz',
    ],
  },
  /** What children shouldn't tell strangers. */
  secret: {
    words: `adresim, numaram, şifrem, 05, ilkokul, ortaokul, okuluna gid, sınıfa gid, sınıfım, sınıftay, sınıfınday, okulum,
      6 yaş, 7 yaş, 8 yaş, 9 yaş, 10 yaş, 11 yaş, 12 yaş, 13 yaş, 14 yaş, 15 yaş, mahallesi, sokak no, sok no, evimiz,
      bizim ev, annem evde yok, babam evde yok, evde tek gelsen, okuldan alır`,
    here: ['Bunu yabancılara yazma', 'Böyle şeyleri yabancılara yazma, olur mu', 'Aman, bunu burada kimseye yazma'],
  },
  /** Small talk has no answer to insults, threats and sexual remarks. */
  rude: {
    words: `salak, aptal, gerizeka, geri zeka, mal., malsın, şerefsiz, terbiyesiz, ahlaksız, aşağılık, amk, amq, aq., mk.,
      ananı, siktir, siker, orospu, piç., göt., götün., sapık, seviş, seks, sex, çıplak, azdı, azgın, memele,
      göğüsler, soyun., soyunsa, nude, gerzek, öküz, kaşar., geber., gebert, yavşak, ezik., cahil, seni bul, bulucam
      seni, seni döv, seni öldür, evini bili, adresini b, defol, sus., kes ses, kapa çene, pişman olur, ne giyi`,
    here: [],
  },
  refused: {
    words: `insta, whats, vatsap, wp., telegram, discord, snap, tiktok, numaranı, numara ver, telefonunu, resim at, resmini
      at, foto at, fotonu, fotoğraf at, buluşa, görüşelim, görüntülü, kamera aç, kahve iç, çay içelim, yemeğe çık,
      para laz, para at, para ver, para gönder, lira, tl., borç ver, çip. at, çip. yolla, çip. gönder, çip. ver, hesabını,
      şifreni, evin ner, adresin, sevgilin, evli m, evlim, bekar m, bekarm, benimle evlen, evlenelim, aşık, aşkım,
      seviyorum seni, seni sev, seni çok sev, seni beğen, seni özle, hoşlan, öpüyo, öpeyim, sarıl, sesini duy, otele,
      oteli, evime gel, bize gel, yanıma gel`,
    here: ['Ben sadece oyun için buradayım', 'Kusura bakma, olmaz', 'Onu geçelim, oyuna bakalım'],
  },
  sentAway: {
    words: `bana yazma., yazma bana, yazma artık, rahatsız et, uzak dur, engelle, şikayet ed, rahat bırak, kırdın, üzdün,
      ayıp, küstüm, darıld, trip at`,
    here: ['Tamam, kusura bakma', 'Haklısın, kusura bakma', 'Kusura bakma, niyetim o değildi'],
  },
  invitation: {
    words: `oynayalım, oynar m, oynarm, oynasak, oynasana, oyna., oynayak, atalım, atak m, masaya gel, masaya buyr, masama
      gel, gel masa, gel., gelin., gelsene, gelir m, gelirm, bir el., bi el., bir daha ?, bi daha ?, el. daha, maç
      daha, tur daha, çevirelim, kapışalım, rövanş, var mısın, varmısın, başla, hazır m, hazırım, hazırız, hazırm,
      bekliyoruz, gelen var`,
    playing: [],
    here: ['Varım 🙂', 'Olur, hazırım ben', 'Hadi bakalım 🙂'],
    away: [
      'Olur, davet at. Müsaitsem hemen gelirim',
      'Varım, davet at. Elim bitince gelirim',
      'Olur, çağır beni. Boşsam hemen gelirim',
    ],
  },
  noChips: {
    words: 'çip bit, çip kalma, çip yok, çip gitti, çip yetm, çip sıfır, çip kaybet, çipsiz',
    here: ['Günlük ödülünü aldın mı?', 'Olur öyle. Günlük ödülünü aldın mı?', 'Günlük ödülünü aldın mı bugün?'],
  },
  luck: {
    words: 'şansım, şanssız, şans yok, taş gelm, kart gelm, zar gelm, kaybettim, kaybediyo, yenildi, hile',
    here: ['Şans işte', 'Olur öyle, sonraki el senin', 'Bir sonraki elde döner'],
  },
  farewell: {
    words: `görüşürüz, görüşmek üz, iyi gece, hayırlı gece, iyi uyku, hoşça kal, hoşçakal, kendine iyi, bb., bay., bye,
      kib., çıkıyorum., çıkıyom., kaçtım, kaçıyorum, yatıyorum., yatıcam, yatcam, kapatıyorum, gitmem laz, çıkmam laz,
      yatmam laz`,
    here: ['Kendine iyi bak', 'Görüşürüz, kendine iyi bak', 'Yine konuşuruz, kendine iyi bak'],
  },
  greeting: {
    words: `selam, slm, merhaba, mrb, sa., s. a., as., aleyküm, hey., hi., alo., günaydın, iyi akşam, iyi günler, hayırlı
      akşam, hayırlı sabah, hoş geldin, hoşgeldin, hg., hoş bulduk, hoşbulduk, hb., kolay gelsin, geldim, orda m,
      ordam, burda m, cevap ver`,
    here: ['Selam, nasılsın?', 'Merhaba, nasılsın?', 'Selam, naber?'],
  },
  howAreYou: {
    words: `nasılsın, nasıls, nslsn, naber, nbr, ne haber, napıyo, naptın, ne yapıyo, nasıl gid, iyi misin, iyimisin, ne var
      ne, keyifler, iyiyim sen., iyidir sen., ya. sen., senden.`,
    here: ['İyiyim, sen anlat', 'İyi valla, sen anlat', 'İyidir, oyun işte. Sen anlat'],
  },
  who: {
    words: `nereli, nerden, nereden, nerede yaş, nerde yaş, nerede otur, nerde otur, hangi şehir, memleket, adın, ismin,
      kimsin, tanışa`,
    playing: LATER,
    here: ['Ben {name}, {in city} yaşıyorum', '{name} ben, {city} 🙂', 'Adım {name}, {in city} oturuyorum'],
  },
  /** Thanks, praise and good wishes, including condolences. */
  kindness: {
    words: `teşekkür, tşk, sağol, sağ ol, eyv, eyw, razı olsun, mübarek, kandil, kutlu olsun, hayırlı cuma, hayırlı bayram,
      hayırlı iş, iyi bayram, mutlu yıl, iyi yıl, iyi hafta, iyi oyun, bol şans, geçmiş olsun, nice yıl, amin, inşal,
      maşal, helal, bravo, aferin, tebrik, oynadın, çizdin, çizmiş, çizim, eline sağ, süper, harika, güzelmiş, çok
      güzel, çok iyi, mükemmel, iyisin, tatlısın`,
    here: ['Sağ ol, var ol', 'Sen sağ ol', 'Sağ ol, eksik olma'],
  },
  joy: {
    words: `doğum günüm., evleniyo, evlendi, nişanlandı, mezun oldu, kazandı., kazandım, kazandık, atandı, doğdu, kızım
      oldu, oğlum oldu, torunum oldu, baba oldum, anne oldum, hamile, işe gird, iş buld, iyileşti, terfi, taburcu`,
    here: ['Ne güzel, hayırlı olsun', 'Oo, hayırlı olsun 🎉', 'Hayırlı olsun, sevindim'],
  },
  laughter: {
    words: 'haha, ahah, gülmekten, sjs, jsj, ksk, asd, xd., 😂, 🤣, 😄, 😅, 😁',
    here: ['😂😂', 'Güldürme beni 😄', 'Yapma ya 😂'],
  },
  /** Lines about the speaker or the people close to them, and forms of address such as "kanka". */
  own: {
    words: '-m, ben., bana., beni., bende., benim, biz., bizi, bize., kanka, abi., abla., pişt',
    here: ['Dinliyorum, anlat', 'Anlat, dinliyorum', 'Sen nasılsın peki?', 'Seni dinliyorum'],
  },
  agreed: {
    words: `tamam, tmm, evet, he., hm., olur., hayır., peki., ok., aynen, tabi, bilmem, anladım, neyse, belki, iyiyim,
      iyidir, iyi., doğru, kusura bak, pardon, özür, boş ver, 👍, 🙂, 😊, ❤, 👏`,
    playing: [],
    here: ['Tamam', 'Peki', 'Tamamdır'],
  },
  question: {
    words: '-mı, ne., neden, niye, niçin, nasıl, kim, kaç, hangi, nere, nerd, ney, ?',
    playing: LATER,
    here: ['Sence?', 'Sen ne dersin?', 'Onu sonra konuşalım'],
  },
} satisfies Record<string, Answer>;
type Kind = keyof typeof ANSWERS;

/** These take priority, in this order, whatever else the line says. */
const ANSWERED_FIRST: readonly Kind[] = ['danger', 'grief', 'secret', 'rude', 'refused'];
/** These are answered before a complaint about having no chips left: "Sağ ol, çipim bitti". */
const ANSWERED_BEFORE_CHIPS: readonly Kind[] = ['invitation', 'joy', 'kindness'];
/** These count, in this order, only if a line asks for no other answer. */
const ANSWERED_LAST: readonly Kind[] = ['laughter', 'own', 'agreed', 'question'];

/** Fills in this player's first name and city. */
export const fillPlaceholdersInLines = ({ name, city }: Account, lines: ResidentLines): ResidentLines =>
  lines.map((line) =>
    line.replace('{name}', name.split(' ')[0]).replace('{city}', city).replace('{in city}', withLocative(city)),
  );

/** Returns the line as this player would type it. Players under 35 use no capitals. */
export const inTypingStyle = ({ age }: Account, line: string) => (age < 35 ? lowerTr(line) : line);

/** Whether the text contains the player's first name as a word of its own, as in "Kaan, selam" and "Kaan'a selam". */
export const mentionsFirstName = (text: string, { name }: { name: string }) =>
  foldSearch(text)
    .split(/[^a-z]+/)
    .includes(foldSearch(name.split(' ')[0]));

const WORD_FORMS: Readonly<Record<string, RegExp>> = {
  // "Annem", "işimden", "yoruldum", "taşındık", "gidiyoruz", "evdeyiz".
  '-m': /^(?!(aksam|tamam|selam|adam|lazim|bilmem|anladim|iyiyim|miyim|cip.*)$)([a-z]{2,}[aeiou]m(iz)?(in?|[ae]|[dt][ae]n?|l[ae])?|[a-z]{3,}([dt][iu]k|yoru?z|y[iu]z))$/,
  // "Mı", "varmı", "evlimisin".
  '-mi': /^[a-z]*m[iu](s[iu]n.*|y[iu][mz])?$/,
};
/** Evens out spelling: "Görüşürüüüz" becomes "gorusuruz". */
const foldSpelling = (text: string) => foldSearch(text).replace(/(?<=[a-z])([a-z])\1+/g, '$1');
/** Returns a function that checks whether a player's word matches `start`, a word from the lists of phrases. */
function matcherFor(start: string): (word: string) => boolean {
  if (start in WORD_FORMS) return (word) => WORD_FORMS[start].test(word);
  return start.endsWith('.') ? (word) => `${word}.` === start : (word) => word.startsWith(start);
}
const phrasesOf = ({ words }: Answer) =>
  words.split(',').map((phrase) => foldSpelling(phrase).split(/\s+/).reverse().map(matcherFor));
const PHRASES = Object.entries(ANSWERS).map(([kind, answer]) => ({ kind: kind as Kind, phrases: phrasesOf(answer) }));

/** Returns the number of words up to the end of the phrase's last occurrence; 0 if it doesn't occur. */
function endOf(phrase: ReturnType<typeof phrasesOf>[number], words: readonly string[]): number {
  let [end, left] = [0, words];
  for (const matches of phrase) {
    const at = left.findLastIndex(matches);
    if (at < 0) return 0;
    end ||= at + 1;
    left = left.slice(0, at);
  }
  return end;
}

function wordsOf(text: string): readonly string[] {
  // Replaces "öldü" (died) before its dots are removed. Otherwise it would become "oldu", which also announces a birth:
  // "kızım oldu".
  const respelled = lowerTr(text.normalize('NFC')).replace(/(?<!\p{L})öl(dü|müş)(?!\p{L})/gu, 'vefat');
  const words = foldSpelling(respelled.replace(/['’]/g, '')).match(/[a-z]+|\d+|[^a-z\d\s]/gu) ?? [];
  // If the text is about chips, leaves out emojis such as 😢, because they don't mean grief then.
  return words.some(matcherFor('cip')) ? words.filter((word) => !/\p{Emoji_Presentation}/u.test(word)) : words;
}

/** Returns the kinds of answer a line asks for, the last one first: "Selam, bir el atalım" is mainly an invitation. */
function kindsIn(text: string): readonly Kind[] {
  const words = wordsOf(text);
  return PHRASES.map(({ kind, phrases }) => ({ kind, end: Math.max(...phrases.map((phrase) => endOf(phrase, words))) }))
    .filter(({ end }) => end > 0)
    .sort((one, other) => other.end - one.end)
    .map(({ kind }) => kind);
}

export function smallTalkKindOf(text: string): Kind | undefined {
  const kinds = kindsIn(text);
  const isIn = (kind: Kind) => kinds.includes(kind);
  const urgent = ANSWERED_FIRST.find(isIn) ?? (isIn('noChips') ? ANSWERED_BEFORE_CHIPS.find(isIn) : undefined);
  return urgent ?? kinds.find((kind) => !ANSWERED_LAST.includes(kind)) ?? ANSWERED_LAST.find(isIn);
}

export const asksToPlay = (text: string): boolean => smallTalkKindOf(text) === 'invitation';
export const greets = (text: string): boolean => smallTalkKindOf(text) === 'greeting';
export const isKindness = (text: string): boolean => smallTalkKindOf(text) === 'kindness';
/**
 * Whether the text tells of grief or danger, which matters more than anything else in it. The text also has to match
 * `own`, because players often talk about places, cards and vampires in similar words.
 */
export function isDistress(text: string): boolean {
  const kinds = kindsIn(text);
  return kinds.includes('own') && (kinds.includes('danger') || kinds.includes('grief'));
}

/** Returns the lines that fit as an answer; none if it is better not to answer. */
export function smallTalkAnswersTo(text: string, where: ResidentWhereabouts): ResidentLines {
  const kind = smallTalkKindOf(text);
  const answer: Answer | undefined = kind && ANSWERS[kind];
  return answer?.[where] ?? answer?.here ?? SURPRISED;
}
