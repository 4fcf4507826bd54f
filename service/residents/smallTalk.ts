import { foldSearch, lowerTr, withLocative } from '../../src/core/turkish';
import type { Account } from '../state';

export type Lines = readonly string[];

/** Where somebody is who is talked to: in the same match, at the same table, in a match elsewhere, or nowhere. */
export type Whereabouts = 'playing' | 'here' | 'busy' | 'free';
type Answers = Record<Whereabouts, Lines>;

const TO_INVITATION: Answers = {
  playing: [],
  here: ['Varım 🙂', 'Olur, hazırım ben', 'Hadi bir el daha'],
  busy: ['Şu el bitsin geleyim', 'Masadayım şu an, sonra oynayalım'],
  free: ['Olur, masayı kurunca davet at', 'Tamam, çağır geleyim', 'Varım 🙂 davet atman yeter'],
};

/** Some things have time until the match is over. */
const LATER: Lines = [
  'Maç bitsin anlatırım 🙂',
  'Aklım oyunda şu an 😅',
  'Onu sonra konuşalım',
  'Dikkatimi dağıtma 😄',
  'Sonra sor onu, unutmam',
  'Önce şu vampiri bulalım 😄',
  'Köy kurtulsun, uzun uzun konuşuruz ☕',
];
const WONDERING: Lines = [
  'Göreceğiz bakalım',
  'Hayırlısı diyelim 🙂',
  'Gerildim ya',
  'Kafam allak bullak',
  'Bakalım ne olacak',
];
const betweenMatches = (lines: Lines, playing: Lines = []): Answers => ({
  playing,
  here: lines,
  busy: lines,
  free: lines,
});

const TO_GREETING: Lines = ['Selam 🙂 naber?', 'Merhaba, nasılsın?', 'Selaam', 'Selam, hoş geldin'];
const TO_PRAISED_DRAWING: Lines = ['Sağ ol 🙂', 'Elim alıştı artık 😄', 'Seninkiler de güzel'];

/** What is answered to what; the first that fits. Most people type without capitals, dots and tails. */
const ANSWERS: readonly (readonly [to: RegExp, lines: Lines | Answers])[] = [
  [/\b(salak|aptal|gerizekali|mal misin|serefsiz|amk|aq\b|siktir|orospu|got\b|sapik)/, []],
  [
    /\b(numaran|telefonun|hesabin|adresin|instan|bulusalim|foto\w* (at|yolla|gonder))/,
    ['Onu vermiyorum kusura bakma 🙂', 'Buradan yazışalım ya'],
  ],
  [/\b(evli m|sevgilin|bekar m)/, ['Onu pas geçelim 😄', 'Benim gönlüm okeyde 😄']],
  // Nobody pretends to be a person, or spoils the evening.
  [/\bbot m|\bgercek (insan|kisi)/, ['Onu bir tek masa bilir 😄', 'Taşlar kadar gerçeğim 😄']],
  [
    /\b(hediye|gul|cicek)\w* .*(begen|aldin|geldi mi|guzel mi)/,
    ['Bayıldım, çok incesin 🌹', 'Çok beğendim, sağ ol 🙂', 'Beğenmez miyim, günüm güzelleşti'],
  ],
  [
    /\b(hava(lar|si)?\b|(yagmur|kar) (yag|var)|(cok|ne) (sicak|soguk))/,
    ['Burada fena değil, orası nasıl?', 'Camdan bakmadım daha, orası nasıl?', 'Tam çay havası ☕'],
  ],
  [
    /\b(hasta(yim| oldum)|isten (cik|at)|(cok )?kotu bi\w* gun|uzgunum|moralim)/,
    ['Geçmiş olsun ya 🌷', 'Üzüldüm, umarım çabuk düzelir', 'Takma kafana, geçer bu da 🙂'],
  ],
  [/\b(gecmis olsun)/, ['Sağ ol 🙂', 'Çok sağ ol, iyiyim']],
  [
    /\b(dogum gunum|kazand[ai]*i+m|yavrula|mezun ol|evlen)/,
    ['Kutlu olsun 🎉', 'Ne güzel, tebrikler 🎉', 'Oo, kutlarım 🎉'],
  ],
  [
    /\b(sans(im)? yok|kaybed(iyo|ip)|hep bana|hile|yine mi ben)/,
    ['Şans işte, sıradaki senin 🙂', 'Bir sonraki elde döner 🍀', 'Dün de bende yoktu şans 😅'],
  ],
  [
    /\b(or(a)?da m|burada m|uyudun|musait m|(neden|niye) (cevap|yazm))|^\?+$/,
    betweenMatches(['Buradayım 🙂', 'Geldim, buradayım', 'Kusura bakma, dalmışım']),
  ],
  [
    /\bdoktor\w*\b.* (helal|sag ?ol|super|iyi ki)|\b(helal|sag ?ol)\b.* doktor/,
    betweenMatches(
      ['Doktor kimse hakkını verdi 👏', 'Köyün kahramanı doktor 😄'],
      ['Doktor kimse iyi ki var 👏', 'Bir gece daha dayansın yeter 🙂', 'Çayları hak etti doktorumuz ☕'],
    ),
  ],
  [
    /\bsarimsak/,
    ['Sarımsaksız yemek mi olur 🧄', 'Yerim tabii, kokuya katlanırsan 😄', 'Şu an cacık yiyorum, buyur 🧄'],
  ],
  // Before the greetings: an invitation often comes with one.
  [
    /\b(oynayalim|oynar mi|oynayak|gelsene|gelir mi|el atalim|bir? (el|daha|tur)|rovans|davet (at|et)|masama|masaya (gel|gec|bekl))/,
    TO_INVITATION,
  ],
  [
    /\b(iyi geceler|gorusuruz|hosca ?kal|bay bay|bye?\b|kactim|sonra yaz)/,
    betweenMatches(['Görüşürüz 👋', 'Kendine iyi bak', 'Yine bekleriz 🙂']),
  ],
  [
    /\b((mutlu|iyi) (yillar|seneler|bayramlar)|(yil|bayram)\w* (kutlu|mubarek))/,
    ['Sana da 🎉', 'Hepimize 🎉', 'Çok teşekkürler, sana da 🙂'],
  ],
  [/\b(gunaydin)/, ['Günaydın ☀️', 'Günaydın, erkencisin']],
  [/\b(iyi(yim|yiz|dir)\b.*|iyi( valla| ya)?,? )\bsen(den)?\b/, ['Ben de iyiyim 🙂', 'İyiyim ben de, sağ ol']],
  [
    /\b((ne|nasil|iyi|guzel) ciz(er|ebil)|cizim\w* nasil)/,
    ['Ev, güneş, ağaç... gerisi zor 😄', 'Çöp adamdan ötesi şansa 😂', 'Bir kedi çizerim, o kadar 😅'],
  ],
  [
    /\b(n'?aber|nbr|ne haber|nasilsin|nasil gidiyor|iyi misin|keyifler)/,
    ['İyiyim ya, sen nasılsın?', 'İyi valla, senden naber?', 'İyidir, takılıyoruz işte 🙂 sen?'],
  ],
  [/\b(nap[iy]+o|ne yapiyo)/, ['Oyun işte 🙂 sen napıyorsun?', 'Çay içiyorum, iki el atacağım. Sen?']],
  [
    /\b(nerelisin|nere?den(sin| yaz)|nerede yas|nerde yas|hangi sehir|memleket)/,
    betweenMatches(['{city}, sen?', '{in city} yaşıyorum, sen?'], LATER),
  ],
  [/\b(kac yas|yas(in)? kac)/, betweenMatches(['{age}, sen?'], LATER)],
  [
    /\b(ne is yap|ne isle|meslegin|calisiyor musun)/,
    ['Burada iş konuşmuyorum 😄 sen?', 'Boş ver işi, oyuna bak 😄', 'İş güç işte, bildiğin gibi 🙂 sen?'],
  ],
  [/\b(adin ne|ismin ne)/, betweenMatches(['{name} ben, memnun oldum 🙂'], LATER)],
  [
    /\b(ilk (kez|defa|oyun|mac)|yeniyim|yeni basla|acemi)/,
    ['Hemen alışırsın, kolay 🙂', 'Hoş geldin aramıza 😄', 'Acemi şansı diye bir şey var, dikkat 😄'],
  ],
  [
    /\b(daha once|hep|sik sik|cok)( mu)? oyn|\biyi oynar m/,
    ['Arada oynarım, akşamları 🙂', 'Birkaç kere, hâlâ alışamadım 😅', 'Buraların eskisiyim 😄'],
  ],
  [/\bneydi\b/, ['O an öyle göründü 😄', 'Hiç sorma 😂', 'Aklıma ilk o geldi 😅']],
  [/\b(hos ?geldin)/, ['Hoş bulduk 🙂', 'Hoş bulduk, naber?']],
  [/\b(selam\w*|slm|merhaba\w*|mrb|meraba|sa|hey|iyi aksamlar|iyi gunler|kolay gelsin)\b/, TO_GREETING],
  [/\b(cay|kahve|yemek|aciktim)\b/, ['Canım çekti şimdi 😋', 'Bana da ayır, geliyorum 😄', 'Afiyet olsun 🙂']],
  [/\b(memnun old|tanistig)/, ['Ben de memnun oldum 🙂', 'Ben de, hoş geldin']],
  [/\b(iyi oyunlar|bol sans|iyi sanslar|basarilar)/, ['Sana da 🙂', 'Bol şans', 'Hepimize']],
  [
    /\b(vampir|casus) bendim\b/,
    ['Vay be, hiç belli etmedin 😄', 'Helal, iyi sakladın 👏', 'Biliyordum ya, kimse dinlemedi 😂'],
  ],
  [/\bbendim\b/, ['Rolünün hakkını verdin 👏', 'Bir dahakine o rolü ben istiyorum 😄', 'Helal, iyi oynadın']],
  [/\b(kusura bakma|ozur dile)/, ['Canın sağ olsun 🙂', 'Sorun değil ya', 'Olur öyle 🙂']],
  [/\b(benim|benden)!?$/, betweenMatches(['Görürüz 😄', 'Bakalım bakalım', 'Rüyanda 😄'])],
  [
    /\b(korudun|baktin|kurtardin)/,
    betweenMatches(
      ['O geceler sır olarak kalsın 😏', 'Anlatırsam büyüsü kaçar 😄', 'Kartlara sor, ben söylemem 😄'],
      LATER,
    ),
  ],
  [
    /\b(neden|niye|nicin|naptin|ne yaptin|nasil (anladi|bildi|buldu)\w*)\b/,
    [
      'Öyle denk geldi ya 😅',
      'Sorma, ben de kendime kızdım',
      'O an aklıma gelmedi valla',
      'Bir bildiğim vardı sanki 😄',
    ],
  ],
  [
    /haha|ahah|jsj|sjs|ksks|:d\b|\bxd\b|😂|🤣/,
    betweenMatches(['😂😂', 'Hahaha aynen', 'Çok iyiydi ya 😄'], ['😂😂', 'Güldürme beni 😄', 'Yapma ya 😂']),
  ],
  [/^[^a-z?]+$/, ['😄', '🙂', '👍']],
  [/\b(sa(g ?)?ol|tesekkur|tsk|ey(vallah|w))/, ['Ne demek 🙂', 'Rica ederim ya', 'Lafı olmaz']],
  [
    /\b(tebrik|helal|(iyi|guzel) oyn[au]|guzel hamle|bravo)/,
    ['Sağ ol 🙂', 'Eyvallah, şans işte', 'Sen de iyi oynuyorsun'],
  ],
  [
    /\b((guzel|iyi|harika) (ciz(d|iyor|im|mis)|olmus)|eline saglik|cizim\w* (cok )?(guzel|iyi|harika))/,
    TO_PRAISED_DRAWING,
  ],
  [
    /\b(super|efsane|mukemmel|harika|bayildim|cok iyiy?d|tatlisin|dokturd)|👏/,
    ['Sağ ol 🙂', 'Eyvallah 😄', 'Sen de iyiydin'],
  ],
  [/\b(basla|hazir|bekliyor)/, betweenMatches(['Ben hazırım', 'Hazırım, başlayalım', 'Hadi bakalım 🙂'])],
  [/\b(iyiyim|iyidir|de iyi|fena degil)/, ['İyi iyi, hep öyle ol 🙂', 'Sevindim. Bir el atar mıyız?', 'Güzel 🙂']],
  [/^(evet|olur|tamam|tmm|tabii?|ok|peki)\b/, betweenMatches(['Süper 🙂', 'Tamamdır', 'Anlaştık o zaman'])],
  [/^(hayir|yok|olmaz)\b/, betweenMatches(['Tamam, sorun değil', 'Olsun, başka zaman'])],
  [
    /\?|\b(m[iu](s[iu]n\w*|y[iu]\w*)?|ne|neden|niye|nasil|kim|hangi|kac|nerede|nerde)\b/,
    betweenMatches(
      ['Valla bilmiyorum ki', 'Emin değilim ya, sence?', 'Hiç düşünmedim 😄 sen ne dersin?', 'Olabilir 🙂'],
      LATER,
    ),
  ],
  // Nobody agrees with what they haven't understood.
  [/./s, betweenMatches(['Öyle valla', 'Öyle işte 🙂', 'Hayırlısı 🙂', '🙂'], WONDERING)],
];
export const GREETINGS = ['Selam', 'Herkese selam', 'Merhaba 🙂', 'Selam, kolay gelsin', 'Bol şans', 'Selam, naber?'];
export const WELCOMES = ['Hoş geldin', 'Selam, hoş geldin 🙂', 'Hoş geldin, iyi oyunlar'];
export const ARRIVALS = ['Davet için sağ ol 🙂', 'Geldim!', 'Selam, hazırım'];
export const WITHOUT_VOICE = [
  'Mikrofonum bozuk, oyunda da sohbetten yazacağım',
  'Evde uyuyan var, konuşamam. Sohbete yazarım 🙂',
  'Benden ses çıkmaz, oyunda sohbete bakın 💬',
  'Ben yazarak oynuyorum, sohbeti açık tutun',
];
export const READY_TO_BEGIN = [
  'Hepimiz hazırız, başlatabilirsin 🙂',
  'Başlatalım mı?',
  'Hadi başlat, heyecanlandım 😄',
  'Kimi bekliyoruz? Başlayalım',
  'Tamamız bence, bas düğmeye 🙂',
  'Başlat gitsin, gelen sonra gelir',
];
export const AFTER_A_MATCH = [
  'Güzel maçtı, bir daha?',
  'Ben varım, bir el daha?',
  'Heyecanlıydı ya, devam edelim',
  'Kalkmayın, bir el daha çevirelim 😄',
  'Bir tur daha dönelim mi?',
  'Çayımı tazeledim, hazırım ☕',
];
/** From who has lost to who has won. */
export const CONGRATULATIONS = [
  'Tebrikler 👏 devam mı?',
  'Helal, güzel kazandın 👏 rövanş?',
  'Tebrikler, hak ettin 👏',
];
/** What those who had something to hide say of it afterwards. */
export const CONFESSIONS: Partial<Record<string, Partial<Record<string, Lines>>>> = {
  vampire: {
    win: [
      'Vampir bendim, hiç mi şüphelenmediniz 😏',
      'Köyünüz çok lezzetliydi, sağ olun 🧛',
      'Gözünüzün içine baka baka yedim sizi 😄',
      'Masum rolü yaparken çok zorlandım 😅',
    ],
    lose: [
      'Nasıl anladınız vampir olduğumu ya 😅',
      'Bir gece daha verseydiniz bitiyordu işiniz',
      'Yakaladınız beni, helal olsun 👏',
      'Yüzümden mi anladınız, hemen buldunuz 🧛',
    ],
  },
  spy: {
    win: [
      'Yeri bilmeden konuştum durdum, ter döktüm 😅',
      'Casus bendim, iyi kıvırdım değil mi 😏',
      'Bir ara bittim dedim, yine yırttım 😄',
    ],
    lose: ['Nerede olduğumuzu hiç anlamadım ki 😅', 'Tek yanlış cevap yaktı beni', 'Yakaladınız, iyi dinlemişsiniz 👏'],
  },
};
export const PARTINGS = [
  'Güzel eldi, ben kaçtım',
  'Yine oynarız, görüşürüz',
  'Benden bu kadar, iyi oyunlar',
  'Eyvallah, görüşürüz 👋',
];
export const THANKS = ['Çok teşekkür ederim 🌹', 'Ya ne incesin, sağ ol!', 'Günümü güzelleştirdin 🙂'];
export const TO_PHOTO = ['Çok güzel çıkmış', 'Güzel fotoğraf 😊', 'Vay, çok iyi'];

/** These lines as this person says them of themselves. */
export function ownLines({ name, city, age }: Account, lines: Lines): Lines {
  const facts = { '{name}': name.split(' ')[0], '{city}': city, '{in city}': withLocative(city), '{age}': String(age) };
  return lines.map((line) => line.replace(/\{.+\}/, (fact) => facts[fact as keyof typeof facts]));
}

/** The young don't look for the shift key. */
export const typedBy = ({ age }: Account, line: string) => (age < 35 ? lowerTr(line) : line);

/** Whether somebody is called by their first name. */
export const callsFor = (text: string, { name }: { name: string }) =>
  foldSearch(text)
    .split(/[^a-z]+/)
    .includes(foldSearch(name.split(' ')[0]));

const answerTo = (text: string) => ANSWERS.find(([to]) => to.test(foldSearch(text)))?.[1] ?? [];

export const asksToPlay = (text: string): boolean => answerTo(text) === TO_INVITATION;
export const greets = (text: string): boolean => answerTo(text) === TO_GREETING;
export const praisesDrawing = (text: string): boolean => answerTo(text) === TO_PRAISED_DRAWING;
/** The lines that fit what was said; none when it is better left alone. */
export function answersTo(text: string, where: Whereabouts): Lines {
  const lines = answerTo(text);
  return 'free' in lines ? lines[where] : lines;
}
