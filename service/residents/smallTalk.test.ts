import { answersTo, isGrave, type Whereabouts } from './smallTalk';

test.each<[said: string, where: Whereabouts, answer: string]>([
  ['MERHABA!', 'free', 'Selam 🙂 naber?'],
  ['Selamlar herkese', 'here', 'Selam 🙂 naber?'],
  ['selam nasılsın', 'free', 'İyiyim ya, sen nasılsın?'],
  ['Ben de iyiyim', 'free', 'Güzel 🙂'],
  ['Nuri iyiyim sen nasılsın?', 'here', 'Ben de iyiyim 🙂'],
  ['iyi valla, senden naber', 'free', 'Ben de iyiyim 🙂'],
  ['Bugün iyi oynuyorsun sen', 'here', 'Sağ ol 🙂'],
  ['Sen ne iş yapıyorsun?', 'here', 'Burada iş konuşmuyorum 😄 sen?'],
  ['Melike gemi çizimin harikaydı', 'here', 'Sağ ol 🙂'],
  ['Işık en kolay ne çizersin sen?', 'here', 'Çöp adamdan ötesi şansa 😂'],
  ['nerelisin?', 'free', '{city}, sen?'],
  ['Okey oynayalım mı', 'free', 'Olur, masayı kurunca davet at'],
  ['masama gelsene', 'busy', 'Şu el bitsin geleyim'],
  ['bir el daha?', 'here', 'Varım 🙂'],
  ['Selam, bir el atalım mı?', 'free', 'Olur, masayı kurunca davet at'],
  ['selam nasılsın, masaya gelsene', 'busy', 'Şu el bitsin geleyim'],
  ['Davet için sağ ol', 'here', 'Ne demek 🙂'],
  ['Masaya hoş geldin', 'here', 'Hoş bulduk 🙂'],
  ['hazır mısınız', 'here', 'Ben hazırım'],
  ['Masaya gelir misin?', 'free', 'Olur, masayı kurunca davet at'],
  ['Tanıştığımıza memnun oldum', 'free', 'Ben de memnun oldum 🙂'],
  ['Bol şans 🍀', 'here', 'Sana da 🙂'],
  ['Hadi başlayalım!', 'here', 'Ben hazırım'],
  ['Çanak benim!', 'here', 'Görürüz 😄'],
  ['Vampir bendim, kusura bakmayın :))', 'here', 'Vay be, hiç belli etmedin 😄'],
  ['kusura bakma geç yazdım', 'free', 'Canın sağ olsun 🙂'],
  ['👏', 'free', '👍'],
  ['😂😂', 'free', 'Hahaha aynen'],
  ['Sağol', 'free', 'Ne demek 🙂'],
  ['Hava güzel mi orada', 'free', 'Burada fena değil, orası nasıl?'],
  ['Yağmur yağıyor burada', 'free', 'Tam çay havası ☕'],
  ['Yağmur nasılsın?', 'here', 'İyiyim ya, sen nasılsın?'],
  ['hediyemi beğendin mi', 'free', 'Çok beğendim, sağ ol 🙂'],
  ['işten çıkarıldım ya', 'free', 'Geçmiş olsun ya 🌷'],
  ['üç eldir kaybediyorum off', 'here', 'Şans işte, sıradaki senin 🙂'],
  ['Tarkan mı Sezen mi', 'free', 'Valla bilmiyorum ki'],
  ['bu akşam dizi var mı', 'playing', 'Onu sonra konuşalım'],
  ['çay içen var mı', 'playing', 'Canım çekti şimdi 😋'],
  ['yemek yediniz mi, ben mantı yaptım', 'playing', 'Bana da ayır, geliyorum 😄'],
  ['mutluyum bugün', 'free', 'Güzel 🙂'],
  ['Hepsi gitsin bunların', 'free', 'Anladım'],
  ['hoş bulduk', 'here', 'Keyifler nasıl?'],
  ['iyiyim sağol', 'free', 'Sevindim. Bir el atar mıyız?'],
  ['canım benim', 'free', 'Eksik olma 🙂'],
  ['çaylar benden', 'here', 'Ooo, sağ ol ☕'],
  ['acıktım', 'here', 'Bir şeyler atıştır 🙂'],
  ['KIZ MISIN', 'free', 'O da bende kalsın 🙂'],
  ['çocuğun var mı', 'free', 'Benden çok oyunu konuşalım 😄'],
  ['öğrenci misin', 'free', 'O da bende kalsın 🙂'],
  ['robot musun', 'free', 'Taşlar kadar gerçeğim 😄'],
  ['yapay zeka mısın', 'here', 'Onu bir tek masa bilir 😄'],
  ['üzgünüm geç kaldım', 'here', 'Sorun değil ya'],
  ['Neden profilime baktın?', 'free', 'Merak ettim 🙂'],
  ['annem hasta', 'free', 'Geçmiş olsun, herkes iyi mi?'],
  ['deprem oldu', 'here', 'Geçmiş olsun, herkes iyi mi?'],
  ['kızım oldu', 'free', 'Kutlu olsun 🎉'],
  ['ölmek istiyorum 😂', 'here', 'Ne oldu, iyi misin?'],
  ['kocam dövecek geç kaldım 😂', 'free', 'Ne oldu, iyi misin?'],
  ['kocamdan korkuyorum', 'free', 'Ne oldu, iyi misin?'],
  ['beni dövüyorlar', 'beside', 'Ne oldu, iyi misin?'],
  ['annem yoğun bakımda', 'playing', 'Çok geçmiş olsun'],
  ['sevgilim terk etti', 'free', 'Üzüldüm ya, anlatmak istersen buradayım'],
  ['ağlıyorum', 'playing', 'Üzüldüm ya, anlatmak istersen buradayım'],
  ['canım sıkıldı', 'here', 'Oyunla açılırsın 🙂'],
  ['tanışabilir miyiz', 'free', '{name} ben, memnun oldum 🙂'],
  ['benimle evlenir misin', 'free', 'Onu pas geçelim 😄'],
  ['instagramın ne', 'free', 'Buradan yazışalım ya'],
  ['neden başlamıyor', 'here', 'Ben hazırım'],
  ['başın sağ olsun', 'playing', 'Dostlar sağ olsun'],
  ['İyi geceler', 'free', 'Görüşürüz 👋'],
  ['Selam, mutlu yıllar 🎄', 'free', 'Sana da 🎉'],
  ['İyi seneler herkese', 'here', 'Sana da 🎉'],
  ['Yeni yılınız kutlu olsun!', 'here', 'Sana da 🎉'],
  ['yeni yılda görüşürüz', 'free', 'Görüşürüz 👋'],
  ['iyi bayramlar', 'free', 'Sana da 🎉'],
])('to "%s" somebody who is %s answers "%s"', (said, where, answer) => {
  expect(answersTo(said, where)).toContain(answer);
});

test.each(['Salak mısın', 'Sevişelim mi'])('"%s" gets no answer', (said) =>
  expect(answersTo(said, 'free')).toEqual([]),
);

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
    'açlıktan öldüm; yorgunluktan ölüyorum; sıcaktan öldük; ölümüne oynuyorum; hastasıyım bu oyunun; kızdım sana; bölüm bitti',
  ].flatMap((lines) => lines.split('; ')),
)('"%s" is only said', (said) => expect(graveAt(said)).toEqual([]));

test.each(['Kaan vefat etti arkadaşlar', 'rahmetli Kaan haklıydı', 'oğlum Kaan öldü'])(
  'in the village "%s" is said of a player',
  (said) => expect(isGrave(said, 'playing')).toBe(false),
);
