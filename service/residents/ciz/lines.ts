import { foldSearch } from '../../../src/core/turkish';
import { isDistress, type ResidentLines, smallTalkAnswersTo } from '../smallTalk';

/** The drawing player's replies to a wrong guess. */
export const WRONG_GUESS_REPLIES = [
  'Değil 😄',
  'Yok yok',
  'O da değil',
  'Güzel tahmin ama değil',
  'Benzettin ama yok 😅',
];

/** The drawing player's replies to a guess that is almost right. */
export const ALMOST_RIGHT_REPLIES = ['Çok yakın 😄', 'Az kaldı', 'Çok yaklaştın', 'Neredeyse 😄'];

/** The drawing player's replies to a guess that is one part of a longer word. */
export const HALF_RIGHT_REPLIES = ['Yarısı tamam 🙂', 'Devamı var 😄', 'Bir kelime daha'];

/** The drawing player's replies to most other lines, also said unasked. */
export const DRAWER_REMARKS = [
  'Bir daha bakın 🙂',
  'Hadi, yaparsınız',
  'Ressam değilim ki 😅',
  'Elimden gelen bu 😅',
  'Bence çok belli 😄',
  'Daha iyisini çizemem, söyleyeyim 😄',
  'İpucu istemeyin, kıyamam 😅',
  'Bakış açısı meselesi bu 😄',
  'Kafamda çok daha güzeldi 😅',
  'Acele yok, bakın bakın 🙂',
  'Harfleri sayın, gerisi gelir',
  'Elim titredi, kusura bakmayın 😅',
  'Biraz uzaktan bakınca oluyor 😂',
  'Benden bu kadar, sıra sizde 😄',
  'Çocukken daha iyi çizerdim 😄',
];

/** Said by a guessing player who seems to have no idea. */
export const CLUELESS_GUESSER_REMARKS = [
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

/** Said by a guessing player about a scribble. */
export const SCRIBBLE_REMARKS = [
  'Bu ne ya 😄',
  'Modern sanat mı bu 😄',
  'Biraz özen ya 😄',
  'Ne çizdin sen öyle 😂',
  'Bunu kim bilecek 😅',
];

/** Said by a guessing player who recognizes the drawing but can't think of the word. */
export const FORGETFUL_GUESSER_REMARKS = [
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

/** Said by a guessing player about an empty canvas. */
export const EMPTY_CANVAS_REMARKS = ['Hadi çizsene 😄', 'Orada mısın?', 'Kalemin mi bitti 😄', 'Bir çizgi bari 🙂'];

/** Said by a guessing player in reply to what is probably a hint. */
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

const GREETING = /^(selam|slm|merhaba|mrb|naber|nbr|kolay gelsin|iyi oyunlar|bol sans)/;
export const isGreeting = (text: string) => GREETING.test(foldSearch(text));

/**
 * What people say during a drawing: a pattern, an example, and the answers of guessing residents. The first match
 * counts.
 */
export const REPLIES_BY_GUESSERS: readonly (readonly [pattern: RegExp, example: string, answers: ResidentLines])[] = [
  [GREETING, 'Merhaba millet', ['Selam 🙂', 'Merhaba, kolay gelsin', 'Selam, hadi bakalım 😄']],
  [/\b(sag ?ol|tesekkur|tsk|eyvallah)/, 'sağ olun ya', ['Ne demek 🙂', 'Lafı olmaz', 'Rica ederim ya']],
  [
    /\b(kolay|basit|belli|bariz|nasil bil|m[iu] zor|zor (mu|degil)|ne var bunda)/,
    'bu da mı zor',
    [
      'Sana kolay tabii 😄',
      'Kolaysa ben niye bulamıyorum 😅',
      'Çizen için hep kolay 🙂',
      'Bana zor işte, ne yapayım 😄',
    ],
  ],
  [
    /\bzor/,
    'zor bir kelime',
    ['Zorsa bir ipucu ver bari 😄', 'Zor olduğu belli, terledim 😅', 'Zoru severim, bekle 💪'],
  ],
  [
    /\b(ciz(e|i)m(iyor|ed|em)|becer(em|iks)|kotu|berbat|rezil|rezalet|yetene|ressam|cirkin)/,
    'çizemiyorum ya',
    ['Yok ya, gayet iyi 🙂', 'Olsun, anlaşılır birazdan', 'Benimkini görsen 😄', 'Çöp adam çizenler var, rahat ol 😂'],
  ],
  [
    /\b(degil|yok|hayir|alaka)/,
    'yok o değil',
    ['Tüh, emindim 😅', 'Neyse, pes etmek yok 😄', 'Başka ne olur ki bu 🤔'],
  ],
  [
    /\b(bitmedi|bitir|bekle|ciziyorum|sabir|dur\b)/,
    'durun daha bitmedi',
    ['Tamam, rahat rahat çiz 🙂', 'Bekliyoruz, acelemiz yok', 'Çiz çiz, gözüm sende 👀'],
  ],
  [
    /\b(yakin|yaklas|az kaldi|isin|neredeyse)/,
    'çok yaklaştınız',
    ['Demek doğru yoldayız 🙂', 'Neye yakın, onu da söyle 😄', 'Az kaldıysa bırakmam'],
  ],
  [
    /\b(hadi|haydi|uyu(yo|du)|kimse|bil(in|en|se|eme)|bulama|anlama|hala|cabuk)/,
    'hadi bilin artık',
    ['Dur, geliyor 😄', 'Acele ettirme, bakıyorum 🙂', 'Beynim yandı, bir dakika 😅'],
  ],
  [/haha|ahah|😂|🤣/, 'ahahah', ['Gülme, düşünüyorum 😄', 'Sen gül, ben terliyorum 😅', '😂😂']],
  [
    /\b(aferin|bravo|tebrik|helal|super)/,
    'bravo elif',
    ['Darısı bana 😄', 'Sıra bende, bekle 😄', 'Ben de geliyorum 🙂'],
  ],
  [
    /\bhayvan/,
    'hayvan bu',
    [
      'Hayvansa tanırım, belgesel izliyorum 😄',
      'Isırır mı bari 😄',
      'Evde beslenir mi, onu söyle 🙂',
      'Sesini de yazsana 😂',
    ],
  ],
  [
    /\b(mutfak|sofra|kahvalti|yen(ir|iyo|ile)|yemek|yiye|icil|icecek|tatli|meyve|sebze)/,
    'mutfakta kullanılır',
    [
      'Mutfağa bir bakıp geleyim 😄',
      'Karnım acıktı şimdi 😋',
      'Aç karnına sorulur mu bu 😄',
      'Anneme sorsam hemen bilir 😅',
    ],
  ],
  [
    /\b(deniz|sahil|plaj|kumsal|tatil)/,
    'denizde olur',
    ['Şimdi aklım tatile gitti 🌊', 'Havlumu alıp geliyorum 😄', 'Orada olmak vardı şimdi 🌊'],
  ],
  [
    /\b(sapka|giy(il|er|iyo)|takil|takar)/,
    'kışın giyilir',
    ['Bana da yakışır o 😄', 'Dolabıma bir bakayım 😄', 'Modadan hiç anlamam ki 😅'],
  ],
  [
    /\b(kelime|harf)/,
    'iki kelime',
    ['Saymayı biliyorum da bulamıyorum 😄', 'Onu gördüm, gerisi lazım 😄', 'Yarısını bulsam yeter mi 😄'],
  ],
  [/\?|\bm[iu]\b/, 'olmuyor mu', CLUELESS_GUESSER_REMARKS],
  [/./s, 'üstünden geçilir', TO_A_HINT],
];

/**
 * Returns the possible answers of a guessing resident. An insult gets none, and a player in distress gets the same ones
 * as outside the game.
 */
export function findGuesserReplies(text: string): ResidentLines {
  const answers = smallTalkAnswersTo(text, 'here');
  if (answers.length === 0 || isDistress(text)) return answers;
  return REPLIES_BY_GUESSERS.find(([pattern]) => pattern.test(foldSearch(text)))![2];
}
