import { EASY_WORDS, HARD_WORDS } from '../../src/games/ciz/rules/words';

/**
 * Words whose drawings can be taken for one another, a kind on each line: single ones, and spans as they stand in the game's
 * lists. The kinds of one paragraph begin alike: with something round, with a box, with a body on legs.
 */
const KINDS = `
elma-armut, çilek-kiraz, kavun-erik, nar, domates, soğan-sarımsak, patates, turp, lahana
üzüm, incir, ceviz-zeytin, mantar, kozalak, ananas, taş
karpuz, ay, kivi
pizza, simit, kurabiye, lahmacun, yumurta, köfte, mantı
tabak, saat, düğme, tekerlek, para, madalya, rozet, pusula, duvar saati, kol saati
güneş, yıldız, dünya, gezegen, gün batımı, top, kar topu, plaj topu
göz, ağız-dil, dudak, kulak, burun, nazar boncuğu
balon, paraşüt, sıcak hava balonu
davul, darbuka
kalp, yaprak, tespih, kolye-yüzük, midye, kulaklık

muz, salatalık-havuç, mısır, kabak, bezelye
yılan, solucan-tırtıl, ip
el-parmak, diş, kemik, ok
kaşık-çatal, süpürge, kürek, tırmık, kepçe, büyüteç, tenis raketi, süzgeç
oklava, çekiç-testere, matkap-kerpeten, çivi, iğne, makas, anahtar, çapa, mıknatıs, mandal, halter, golf
kalem, cetvel-fırça, mum, tarak, termometre, mızıka, kürdan-pipet, teleskop, şiş kebap, sihirli değnek
flüt, klarnet-zurna, mikrofon
gitar, keman, kemençe
kravat, kemer, atkı, papyon, fermuar
fener, ampul, lamba, avize, el feneri, masa lambası
şemsiye, bayrak, merdiven, anten, tabela, uçurtma, baca
ağaç, palmiye, çam ağacı, çimen-orman, kaktüs, marul, sarmaşık
çiçek, gül-papatya, ayçiçeği, yonca

kapı-pencere, ayna, buzdolabı-fırın, dolap, halı-perde, havlu, asansör, balkon, şömine
masa-yatak, şezlong, yastık-yorgan, piyano, hamak
telefon-klavye, hoparlör, akordeon
kitap-defter, harita-gazete, takvim-diploma, silgi, kibrit, pasaport
çanta, bavul, sırt çantası, alet çantası, cüzdan, sepet
kutu, hediye, hazine sandığı, zar, sabun, kilit, ütü, yapboz
ekmek, pasta-kek, börek, peynir, çikolata-bal, baklava-lokum, turşu, gözleme
tost-sandviç, hamburger, dondurma, kumpir
ev-kale, kule-hastane, kulübe-apartman, gökdelen, saray, hamam, sinema, tiyatro, kütüphane, eczane, yel değirmeni, ağaç ev
araba-tren, traktör-taksi, ambulans, dozer-limuzin, yarış arabası-çöp kamyonu, vinç, fayton, kaykay, kızak
uçak-helikopter, roket, uydu, uçan daire
gömlek, elbise-kazak, bornoz, gelinlik-pelerin, pantolon, mayo

kedi-köpek, tavşan-kirpi, ayı-kaplan, maymun, panda, tilki-kurt, kunduz-leopar
at-kuzu, zürafa-zebra, deve, geyik, kanguru
fil, gergedan, mamut
kuş, tavuk-hindi, penguen, baykuş-martı, pelikan-kanarya, deve kuşu-muhabbet kuşu
balık, balina-yunus, hamsi, köpek balığı
ahtapot-yengeç, ıstakoz
arı-örümcek, sinek, akrep, çekirge-sivrisinek, uğur böceği-ateş böceği, yarasa
timsah, dinozor-ejderha, bukalemun
kaplumbağa-kurbağa, salyangoz

doktor-öğretmen, avukat-itfaiyeci
kral-cadı, melek-kovboy
kukla-bebek, heykel, astronot, uzaylı, dev-kardan adam, hayalet

saç, sakal-bıyık, peruk, kaş-kirpik
şapka, taç, kask, maske
çorap-çizme, eldiven, buz pateni
gözlük, dürbün, deniz gözlüğü, güneş gözlüğü, bisiklet-motosiklet

makarna-çorba, menemen
çay-süt, ayran-su, çay bardağı
vazo-saksı, bardak-fincan, şişe-kova, termos, kupa, parfüm
tencere-tava, çaydanlık, semaver-cezve, mangal, huni, tuzluk, rende
musluk-küvet, çeşme, kuyu

bulut-kar, şimşek-gökkuşağı
deniz-nehir, dalga, ada, bataklık, yosun, sörf
dağ, piramit, yanardağ, çadır, sirk, lunapark, çöl, mağara, uçurum
köprü, tünel, baraj, çit
gemi, kayık, denizaltı, feribot
ateş, kamp ateşi, hortum
salıncak-kaydırak, trambolin, teleferik, atlıkarınca
`;

const ALL_WORDS = [...EASY_WORDS, ...HARD_WORDS];

const looks = KINDS.trim()
  .split('\n\n')
  .map((look) =>
    look.split('\n').map((kind) =>
      kind.split(', ').flatMap((span) => {
        const [from, to = from] = span.split('-').map((word) => ALL_WORDS.indexOf(word));
        return ALL_WORDS.slice(from, to + 1);
      }),
    ),
  );

/** What an ending may have changed: kalesi is a kale, dağı a dağ, balığı a balık, ağacı an ağaç, simidi a simit. */
const HARDENED: Record<string, string> = { ğ: 'k', c: 'ç', d: 't', b: 'p' };
const withoutEnding = (part: string) => {
  const stem = part.replace(/s?[ıiuü]$/, '');
  return [stem.replace(/[ğcdb]$/, (last) => HARDENED[last]), stem];
};

/** The part of a longer word that people see first: its last one that is a word of the game itself. */
export const partOf = (word: string): string | undefined =>
  word.includes(' ')
    ? word
        .split(' ')
        .flatMap((part) => [...withoutEnding(part), part])
        .filter((part) => ALL_WORDS.includes(part))
        .at(-1)
    : undefined;

/** Of a longer word that is in no kind, its part decides. */
const seenAs = (word: string) => (looks.flat(2).includes(word) ? word : (partOf(word) ?? word));

/** The words of the same kind, and longer ones that share a part; none for a word that is like no other. */
export const kindOf = (word: string): readonly string[] => [
  ...(looks.flat().find((kind) => kind.includes(seenAs(word))) ?? []),
  ...ALL_WORDS.filter(
    (other) => other.includes(' ') && other.split(' ').some((part) => word.split(' ').includes(part)),
  ),
];

/** All that could still come of a drawing's first lines. */
export const beginsLike = (word: string): readonly string[] =>
  looks.find((look) => look.flat().includes(seenAs(word)))?.flat() ?? [];
