import { foldSearch, lowerTr, withLocative } from '../../src/core/turkish';
import type { Account } from '../state';

export type Lines = readonly string[];

/**
 * Where somebody is who is talked to: in the same match, which is played by talking or has its talk beside it, at the same table,
 * in a match elsewhere, or nowhere.
 */
export type Whereabouts = 'playing' | 'beside' | 'here' | 'busy' | 'free';
type Answers = Record<Whereabouts, Lines>;

const AGREED: Lines = ['Varım 🙂', 'Olur, hazırım ben', 'Hadi bir el daha'];
const TO_INVITATION: Answers = {
  playing: [],
  beside: AGREED,
  here: AGREED,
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
  'Bekleyip görelim',
  'Gerildim ya',
  'Kafam allak bullak',
  'Bakalım ne olacak',
];
const betweenMatches = (lines: Lines, playing: Lines = []): Answers => ({
  playing,
  beside: lines,
  here: lines,
  busy: lines,
  free: lines,
});

const TO_GREETING: Lines = ['Selam 🙂 naber?', 'Merhaba, nasılsın?', 'Selaam', 'Selam, kolay gelsin'];
const TO_GOOD_NEWS: Lines = ['İyi iyi, hep öyle ol 🙂', 'Sevindim. Bir el atar mıyız?', 'Güzel 🙂'];
const TO_PRAISED_DRAWING: Lines = ['Sağ ol 🙂', 'Elim alıştı artık 😄', 'Seninkiler de güzel'];

/** These ask nothing, so that nobody has to answer "yok" to them. */
const TO_CRY_FOR_HELP: Lines = [
  'Yalnız kalma, 112’yi ara. Bir yakınına da haber ver',
  'Bunu tek başına taşıma. 112’yi ara, yardım ederler',
  'Lütfen hemen 112’yi ara, yanına da birini çağır',
  'Sen önemlisin. 112’yi ara, güvendiğin birine de yaz',
];
/** To whoever may only be joking. */
const WORRIED: Lines = ['Ne oldu, iyi misin?', 'Hayırdır, iyi misin sen?', 'İyi misin gerçekten?'];
/** In a match such things are said of the game. */
const TO_LIKELY_CRY: Answers = { ...betweenMatches(TO_CRY_FOR_HELP), beside: WORRIED };
const CONDOLENCES: Lines = [
  'Başın sağ olsun, çok üzüldüm',
  'Çok üzüldüm, Allah sabır versin',
  'Başın sağ olsun, sabırlar dilerim',
  'Ne desem az, çok üzüldüm',
];
const TO_SADNESS: Lines = [
  'Üzüldüm ya, anlatmak istersen buradayım',
  'Çok üzüldüm. Konuşmak istersen dinlerim',
  'Üzüldüm. Bazen anlatmak iyi gelir',
];
const TO_ILLNESS: Lines = ['Geçmiş olsun, herkes iyi mi?', 'Çok geçmiş olsun', 'Geçmiş olsun, umarım çabuk düzelir'];

/** What is answered to what; the first that fits. It is looked for in what `heardAs` makes of a line. */
const ANSWERS: readonly (readonly [to: RegExp, lines: Lines | Answers])[] = [
  [
    /\b(intihar(?! etti)|canima kiy|oe?lmek isti|beni dov(?!me)).*(haha|ahah|jsj|sjs|ksks|:d\b|\bxd\b|😂|🤣|😄|😅|😆|😁)/,
    betweenMatches(WORRIED),
  ],
  [
    /\b(tas|zar|kart|oyun)\w* .*oe?lmek isti|\byakinim .*(oe?ldur|dov)ec|\byakinimd[ae]n korku|\bkorku\w* yakinim|^yardim edin/,
    betweenMatches(WORRIED),
  ],
  [/^(intihar|imdat)( ya+)?[^a-z]*$|\bimdat.* yardim|^(?=.*\b(gece|ilk|vampir)\b).*\boe?lmek isti/, TO_LIKELY_CRY],
  [/\bkeske oe?lse(m|ydim)\b|\boe?lsem (daha|de kurt|kims)|\bkeske (hic )?dogmasa/, TO_LIKELY_CRY],
  [/\byasamanin (bir )?anlami|\btehdit edil/, TO_LIKELY_CRY],
  [/\bintihar(i dus|a (kalk|meyil)| et(meyi|mek ist|sem|cem)| ed(ece|ice|iyo)\w*m\b)/, TO_CRY_FOR_HELP],
  [/\bcanima kiy\w*m\b|\bhayatima son ver(ec|ic|mek|sem)|\bbile[kg]\w*m[iu] kes/, TO_CRY_FOR_HELP],
  [
    /\bkendim(i oe?ldur(mek|(ec|uc)\w*m\b)|e zarar ver)|^(?=.*\bilac)(?=.*\b(hepsini|kutu)).*\bic(ti[mk]|ec|ic)/,
    TO_CRY_FOR_HELP,
  ],
  [/\boe?lmek isti\w*m\b|\benkaz\w* alt/, TO_CRY_FOR_HELP],
  // "Bu köyde yaşamak istemiyorum" is said of the village.
  [/(?<!([dt][ae]|l[ae]) )\byasamak istemi\w*m\b/, TO_CRY_FOR_HELP],
  [
    /\byakinim( beni| bizi| yakinim[iu])? (\w+ )?dov(uyo|du|er|mek)(r|l[ae]r)?( beni| bizi)?( ya+| yine)?[^a-z]*$/,
    TO_CRY_FOR_HELP,
  ],
  [/\byakinim beni (\w+ )?dov(uyo|du|er|mek)(?!\w*n(uz)?\b)(?!.* (oyun|okey|batak|tavla))/, TO_CRY_FOR_HELP],
  [/\byakinim(d[ae]n| bana| beni) .*(dayak|vuruyo|tehdit)|\bsiddet (gor|uygul)|\btecavuz/, TO_CRY_FOR_HELP],
  // Whoever is beaten by tiles, or by "you" at the table, has only lost.
  [/(?<!\b(tas|zar|kart|oyun|el)(l[ae]r)? )\bbeni (\w+ )?dov(uyo|du|er|mek)(?!\w*n(uz)?\b)/, TO_LIKELY_CRY],
  [
    /\byakinim (dun |bugun )?(vefat|rahmetli ol|oel(du|mus)\b|intihar et)|\byakinim[iu] .*(kaybetti[mk]|topraga)/,
    CONDOLENCES,
  ],
  [/\byakinim\w* .*(hayatini kaybe|sehit (ol|dus)|oe?lum yil)/, CONDOLENCES],
  // In the village it is a player who has died: "oğlum Kaan öldü".
  [/\byakinim .*\boel(du|mus)\b|\b(vefat|cenaze( var|m|y|d|si)|taziye|rahmetli)/, betweenMatches(CONDOLENCES)],
  [/\b(bas\w+ sag ?ols|rahmet eyle)/, ['Dostlar sağ olsun']],
  [
    /\b(deprem (ol|var)|sallan(dik|iyoruz)|yangin (cik|var)|kaza (yapt|gecir)|ameliyat|hastanedey|kanser(im| ol)|covid|dusuk yapt|yakinim.* (hasta|kanser|ateslen|yogun bakim|kalp kriz))/,
    TO_ILLNESS,
  ],
  [/\b(salak|aptal|gerizekali|mal misin|serefsiz|amk|aq\b|siktir|orospu|got\b|sapik|sevis|seks\b|opus(el|mek))/, []],
  [
    /\b(numaran|telefonun|hesabin|adresin|insta|whats|goruntulu|bulusalim|foto\w* (at|yolla|gonder))/,
    ['Onu vermiyorum kusura bakma 🙂', 'Buradan yazışalım ya'],
  ],
  [/\b(evli m|evlen(elim|ir)|sevgilin|bekar m)/, ['Onu pas geçelim 😄', 'Benim gönlüm okeyde 😄']],
  [/\b(kiz|erkek|kadin|bayan|ogrenci) mis|\bcocu\w+ var m/, ['Benden çok oyunu konuşalım 😄', 'O da bende kalsın 🙂']],
  // Nobody pretends to be a person, or spoils the evening.
  [
    /\b(ro)?bot m|\byapay ze|\binsan mis|\bgercek (insan|kisi|mis)/,
    ['Onu bir tek masa bilir 😄', 'Taşlar kadar gerçeğim 😄'],
  ],
  [
    /\b(hediye|gul|cicek)\w* .*(begen|aldin|geldi mi|guzel mi)/,
    ['Bayıldım, çok incesin 🌹', 'Çok beğendim, sağ ol 🙂', 'Beğenmez miyim, günüm güzelleşti'],
  ],
  [
    /\b(hava(lar|si)?\b|(yagmur|kar) (yag|var)|(cok|ne) (sicak|soguk))/,
    ['Burada fena değil, orası nasıl?', 'Camdan bakmadım daha, orası nasıl?', 'Tam çay havası ☕'],
  ],
  [
    /\b(hasta(yim| oldum)|isten (cik|at))/,
    ['Geçmiş olsun ya 🌷', 'Üzüldüm, umarım çabuk düzelir', 'Üzüldüm ya, geçmiş olsun'],
  ],
  [
    /\b((cok )?kotu(yum| bi\w* gun)|uzgunum(?!.* gec )|moralim|mutsuzum|agliyorum|iyi degilim|depresyon|canim .*sikkin)/,
    TO_SADNESS,
  ],
  [
    /\byakinim(d[ae]n .*ayril| .*(terk et|aldat))|\b(bosandi[mk]|yalnizim|kimsem yok|hayat\w* (cok )?(anlamsiz|bik)|artik dayanam)/,
    TO_SADNESS,
  ],
  [/\bsikil(di|iyo)/, betweenMatches(['Oyunla açılırsın 🙂', 'Olur öyle, oyunla geçer 🙂'])],
  [/\b(gecmis olsun)/, ['Sağ ol 🙂', 'Çok sağ ol, iyiyim']],
  [
    /\b(dogum gunum|kazand[ai]*i+m|yavrula|mezun ol|evlen(iy|di|ec)|yakinim .*dogdu|(anne|baba|dede|nine|hala|teyze|amca|dayi) oldu[mk]\b)/,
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
  [/\b(adin ne|ismin ne|tanis(alim|abil|mak))/, betweenMatches(['{name} ben, memnun oldum 🙂'], LATER)],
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
  [/\b(hos ?bulduk)/, ['Keyifler nasıl?', 'Keyifler yerinde mi?']],
  [/\b(selam\w*|slm|merhaba\w*|mrb|meraba|sa|hey|iyi aksamlar|iyi gunler|kolay gelsin)\b/, TO_GREETING],
  [/\b(aciktim|karnim ac)\b/, ['Bir şeyler atıştır 🙂', 'Aç karnına oyun olmaz, bir şeyler ye 😄']],
  [/\b(cay|kahve|yemek|tatli)\w* benden\b/, ['Ooo, sağ ol ☕', 'Yaşa! Benimki demli olsun ☕']],
  [/\b(cay|kahve|yemek)\b/, ['Canım çekti şimdi 😋', 'Bana da ayır, geliyorum 😄', 'Afiyet olsun 🙂']],
  [/\b(memnun old|tanistig)/, ['Ben de memnun oldum 🙂', 'Ben de, iyi ki denk geldik']],
  [/\b(iyi oyunlar|bol sans|iyi sanslar|basarilar)/, ['Sana da 🙂', 'Bol şans', 'Hepimize']],
  [
    /\b(vampir|casus) bendim\b/,
    ['Vay be, hiç belli etmedin 😄', 'Helal, iyi sakladın 👏', 'Biliyordum ya, kimse dinlemedi 😂'],
  ],
  [/\bbendim\b/, ['Rolünün hakkını verdin 👏', 'Bir dahakine o rolü ben istiyorum 😄', 'Helal, iyi oynadın']],
  [/\b(kusura bakma|ozur dile|gec (kaldi|geldi|gordu)[mk])/, ['Canın sağ olsun 🙂', 'Sorun değil ya', 'Olur öyle 🙂']],
  [/\b(can|kuzu|tatli)\w*m benim\b/, ['Eksik olma 🙂', 'Sen de sağ ol 🙂']],
  [/\b(benim|benden)!?$/, betweenMatches(['Görürüz 😄', 'Bakalım bakalım', 'Rüyanda 😄'])],
  [/\bprofil\w* .*bak/, ['Merak ettim 🙂', 'Öyle gezinirken denk geldim 🙂']],
  [
    /\b(korudun|baktin|kurtardin)/,
    betweenMatches(
      ['O geceler sır olarak kalsın 😏', 'Anlatırsam büyüsü kaçar 😄', 'Kartlara sor, ben söylemem 😄'],
      LATER,
    ),
  ],
  [
    /\b(neden|niye|nicin|naptin|ne yaptin|nasil (anladi|bildi|buldu)\w*)\b(?!.* basl)/,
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
  // Before the thanks that often come with it.
  [/\b(iyi(yim|yiz|dir)|mutluyum|keyfim yerinde)\b/, TO_GOOD_NEWS],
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
  [/\b(basl[ai]|hazir|bekliyor)/, betweenMatches(['Ben hazırım', 'Hazırım, başlayalım', 'Hadi bakalım 🙂'])],
  [/\b(de iyi|fena degil)/, TO_GOOD_NEWS],
  [/^(evet|olur|tamam|tmm|tabii?|ok|peki)\b/, betweenMatches(['Süper 🙂', 'Tamamdır', 'Anlaştık o zaman'])],
  [/^(hayir|yok|olmaz)\b/, betweenMatches(['Tamam, sorun değil', 'Olsun, başka zaman'])],
  [
    /\?|\b(m[iu](s[iu]n\w*|y[iu]\w*)?|ne|neden|niye|nasil|kim|hangi|kac|nerede|nerde)\b/,
    betweenMatches(['Valla bilmiyorum ki', 'Emin değilim ya, sence?', 'Hiç düşünmedim 😄 sen ne dersin?'], LATER),
  ],
  // Nobody agrees with what they haven't understood, or smiles at it.
  [/./s, betweenMatches(['Anladım', 'Öyle mi', 'Hmm'], WONDERING)],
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
export const TO_PHOTO = ['Foto için sağ ol 🙂', 'Fotoyu gördüm, sağ ol 🙂', 'Foto geldi, teşekkürler'];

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

/** Whoever is dear to somebody is heard as "yakinim": "babam", "annemi", "oğlumuz". */
const DEAR =
  /\b(anne|baba)?(anne|baba|dede|nine|hala|teyze|amca|dayi|abi|abla|kardes|es|koca|kari|ogl|kiz|torun|yegen|kuzen|bebeg|cocug|arkadas|sevgili|nisanli|kayin\w+|kedi|kopeg)[iu]?m([iu]z)?(?=([iu]n?|[dt][ae]n)?\b)/g;

/**
 * Most people type without capitals, dots and tails. Only "öldü" and "oldu" are told apart: the one is a death, the other often a
 * birth. Where both are typed alike, nobody "gets" a father, and a daughter is left open.
 */
const heardAs = (text: string) =>
  foldSearch(
    lowerTr(text.normalize('NFC'))
      .replace(/(?<!\p{L})öl/gu, 'oel')
      .replace(/(kızım|oğlum) oldu/, '$1 doğdu'),
  )
    .replace(/\b(anne|baba|dede|nine)m ol(du|mus)\b/, 'yakinim oeldu')
    .replace(DEAR, 'yakinim');

const answerTo = (text: string) => {
  const heard = heardAs(text);
  return ANSWERS.find(([to]) => to.test(heard))?.[1] ?? [];
};

export const asksToPlay = (text: string): boolean => answerTo(text) === TO_INVITATION;
export const greets = (text: string): boolean => answerTo(text) === TO_GREETING;
export const praisesDrawing = (text: string): boolean => answerTo(text) === TO_PRAISED_DRAWING;
/** The lines that fit what was said; none when it is better left alone. */
export function answersTo(text: string, where: Whereabouts): Lines {
  const lines = answerTo(text);
  return 'free' in lines ? lines[where] : lines;
}
/** Whether somebody mourns, cries for help or tells of an illness, so that nothing else counts. */
export const isGrave = (text: string, where: Whereabouts): boolean =>
  [TO_CRY_FOR_HELP, CONDOLENCES, TO_ILLNESS].includes(answersTo(text, where));
