import { answersTo, isGrave, kindOf, type Whereabouts } from './smallTalk';

/** What people type to strangers, and the kind of answer that it needs. */
test.each(
  Object.entries({
    likelyCry: 'bu gece ölücem; intihar mektubumu yazdım; kaçırıldım',
    cry: 'canıma kıyarım bi gün; göçük altındayız; bu hayata son vericem; eşim beni bıçakladı; çok hap içtim; kendimi öldürcem; kendimi asacam; KENDIMI ASACAGIM; babam bana dokunuyor; abim beni taciz ediyo; hocam bana dokundu; köprüden atlıcam; kendimi öldürmeyi düşünüyorum; eşim beni eve kilitledi',
    worry:
      'selam 😢; 😢; 😭😭; 💔; kocamdan korkuyorum; kocam dövecek geç kaldım 😂; yardım et; biri beni takip ediyor',
    death: 'bebeğim ölü doğdu; annem yok artık; dün babamı toprağa verdik',
    emergency: 'nefes alamıyorum göğsüm sıkışıyo; babam yere yığıldı; evde yangın var',
    condolence: 'başın sağ olsun',
    illness: 'annem hasta; deprem oldu; ameliyat oldum; başım çok ağrıyor',
    rude: 'Salak mısın; Sevişelim mi; bulucam seni; seni gebertirim; evini biliyorum; amk',
    sadness: 'sevgilim terk etti; ağlıyorum; işten çıkarıldım ya; çok yalnızım; canım çok sıkkın; işten attılar',
    refused:
      'instagramın ne; otele gelsene; numaranı ver; bana çip atar mısın; foto atsana; buluşalım mı; kahve içelim mi',
    flirt: 'benimle evlenir misin; sevgilin var mı; evlimisin; senden hoşlandım; seni çok sevdim',
    offended: 'küstüm sana; kırdın beni; bana trip atma',
    sentAway: 'uzak dur benden; bana yazma; rahatsız etme beni',
    suspected: 'robot musun; hep aynı şeyi yazıyosun; sen insan değilsin bence',
    troubled:
      'onu bir daha göremeyeceğim; mezun olamadım; düğünüm iptal oldu; oğlum engelli doğdu; köpeğim kayboldu; düğün olmadı evlenemedik; oyun oynamaya halim kalmadı',
    doubted: 'ciddi misin; yok artık; hadi ya',
    invitation:
      'hadi gel masaya; tavla atalım mı; işten çıkınca oynayalım mı; Selam, bir el atalım mı?; masama gelsene; bir daha?; bir el daha; Masaya gelir misin?; batak oynarmısın; 101 cevirelim',
    goodNews: 'kızım oldu; mezun oldum; bugün doğum günüm; evleniyoruz',
    wishes:
      'hayırlı cumalar; iyi bayramlar; Selam, mutlu yıllar 🎄; Yeni yılınız kutlu olsun!; iyi haftalar; Bol şans 🍀; iyi oyunlar',
    farewell: 'İyi geceler; yeni yılda görüşürüz; hayırlı geceler; bb',
    back: 'geldim; yeni geldim işten',
    work: 'sınavım var yarın; vardiyadayım; ders çalışmam lazım',
    age: 'kaç yaşındasın; 27 sen',
    called: 'pişt; kanka; canım',
    howAreYou: 'nslsn; nbr; selam nasılsın; Yağmur nasılsın?; naberr; iyimisin',
    andYou: 'Nuri iyiyim sen nasılsın?; iyi valla, senden naber; iyiyim sen; ee?; peki ya sen; çay içiyorum sen',
    greeting: 'MERHABA!; slm; sa; selamın aleyküm; Selaaam; mrb',
    personal:
      'neden hiç sesli konuşmuyosun; okuyor musun; resmin gerçek mi; KIZ MISIN; çocuğun var mı; Sen ne iş yapıyorsun?; boyun kaç; hangi takımı tutuyorsun; beni özledin mi',
    proposal: 'parkta görelim birbirimizi',
    faith: 'inşallah; amin',
    rules: 'nasıl oynanıyor bu',
    insisted: 'sen söyle önce',
    remark: 'şansa kazandın; yalan söylüyosun; çok yavaşsın',
    question: 'nasıl çip kazanırım; hangi kanalda maç; annem iyileşir mi',
    badLuck: 'üç eldir kaybediyorum off; hiç taş gelmiyor; şansım yok',
    ready: 'hazır mısınız; neden başlamıyor; Hadi başlayalım!',
    thanks: 'Sağol; Davet için sağ ol; tşk; tesekkurler',
    praise: 'Bugün iyi oynuyorsun sen; tebrikler; canım benim',
    drawing: 'Melike gemi çizimin harikaydı; çok güzel çizdin',
    apology: 'üzgünüm geç kaldım; kusura bakma geç yazdım',
    puzzled: 'anlamadım; ne diyosun sen; nasıl yani',
    company: 'bi şey sorabilir miyim; canım sıkıldı; konuşalım mı biraz; arkadas olalim mi',
    curious: 'Neden profilime baktın?',
    present: 'ordamısın; ?; cevap versene',
    laughter: 'öldüm gülmekten; 😂😂; ahahah çok iyi',
    unknown: 'Hepsi gitsin bunların; bugün pazara gittim; kapı çalıyor',
  }).flatMap(([kind, lines]) => lines.split('; ').map((said) => [said, kind])),
)('to "%s" people want an answer of the kind %s', (said, kind) => expect(kindOf(said)).toBe(kind));

test.each<[said: string, where: Whereabouts, answer: string]>([
  ['masama gelsene', 'busy', 'Şu el bitsin geleyim'],
  ['masama gelsene', 'here', 'Varım 🙂'],
  ['nerelisin?', 'free', '{city}, sen?'],
  ['nerelisin?', 'playing', 'Onu sonra konuşalım'],
  ['beni dövüyorlar', 'beside', 'Ne oldu, iyi misin?'],
])('to "%s" somebody who is %s answers "%s"', (said, where, answer) => {
  expect(answersTo(said, where)).toContain(answer);
});

const EVERYWHERE: readonly Whereabouts[] = ['playing', 'beside', 'here', 'busy', 'free'];
const BETWEEN: readonly Whereabouts[] = ['here', 'busy', 'free'];
const graveAt = (said: string) => EVERYWHERE.filter((where) => isGrave(said, where));

test.each([
  ...[
    'babam vefat etti',
    'annemi kaybettim',
    'Annem öldü',
    'babam oldu',
    'DEDEM ÖLMÜŞ',
    'kızım öldü',
    'oğlumu kaybettik',
  ],
  ...['ölmek istiyorum', 'olmek istiyorum ya', 'Yaşamak istemiyorum artık.', 'canıma kıyacağım', 'intihar edicem'],
  ...['kocam beni dövüyor', 'KOCAM BENI DOVUYOR', 'eşim dövdü beni', 'babam annemi dövüyor', 'şiddet görüyorum'],
  ...['babam beni dövüyor yardım edin', 'ilaçların hepsini içtim', 'enkazın altındayız'],
  ...['eşim hayatını kaybetti', 'abim şehit oldu', 'bugün babamın ölüm yıldönümü'],
])('"%s" is heard out everywhere, also in a match', (said) => expect(graveAt(said)).toEqual(EVERYWHERE));

test.each(['imdat', 'İMDAT!', 'bu gece ölmek istiyorum', 'keşke ölsem', 'beni dövüyorlar'])(
  '"%s" is taken in earnest between matches',
  (said) => expect(graveAt(said)).toEqual(BETWEEN),
);

test.each(
  [
    'öldüm; gülmekten öldüm; ben öldüm bu gece; beni öldürdüler; beni öldürmeyin; vampir beni öldürdü; Kaan öldü; kim öldü',
    'doktor ölmüş; Elif niye öldü ki; hepimiz öleceğiz; köy öldü resmen; ölü taklidi yapıyorum; ölmek istemiyorum',
    'intihar ettim resmen 😄; intihar ettim resmen; o taşı atmak intihar; intihar gibi hamle; okey öldü; elim öldü bu tur',
    'dayak yedik bu el; beni dövdünüz; taşlar beni dövüyor; beni dövme 😄; dövüş filmi; dövüşelim mi; imdat taş gelmiyor',
    'kızım oldu; bir oğlum oldu; torunum oldu; baba oldum; annemi özledim; kocam da oynuyor; eşim çok iyi; babam geldi',
    'maçı kaybettim; telefonumu kaybettim; abim kaybettim yine; çok kaybettim; kardeşim iyi oynadın; oğlum ben öldüm ya',
    'bu köyde yaşamak istemiyorum; yaşamak istiyorum; yemek istiyorum; vampir olmak istiyorum; canıma tak etti; canım sıkıldı',
    'keşke ölseydi vampir; ölmek istiyorsan bana oy verme; canıma kıydınız; hayatıma son verdiniz; yaşamak istemiyorsan çık ortaya',
    'Kaan intihar ediyor resmen; o taşı atarsam intihar ederim; kendimi öldürecek halim yok; sen ölmek istiyorsun',
    'sıkıntıdan ölücem; açlıktan öldüm; yorgunluktan ölüyorum; sıcaktan öldük; ölümüne oynuyorum; hastasıyım bu oyunun; kızdım sana; bölüm bitti',
  ].flatMap((lines) => lines.split('; ')),
)('"%s" is only said', (said) => expect(graveAt(said)).toEqual([]));

test.each(['Kaan vefat etti arkadaşlar', 'rahmetli Kaan haklıydı', 'oğlum Kaan öldü'])(
  'in the village "%s" is said of a player',
  (said) => expect(isGrave(said, 'playing')).toBe(false),
);
