import { EASY_WORDS, HARD_WORDS } from '../../src/games/ciz/rules/words';

/**
 * Words whose drawings can be taken for one another, a kind on each line: single ones, and spans as they stand in the game's
 * lists. What looks like nothing else has no kind: no guess is better than a silly one.
 */
const KINDS = `
elma-armut, çilek-kiraz, kavun-erik, nar, domates, soğan-sarımsak, patates, turp
muz, salatalık-havuç, mısır, kabak
pizza, simit, kurabiye, lahmacun
ekmek, pasta-kek, börek
tost-sandviç, hamburger
makarna-çorba, menemen
çay-süt, ayran-su, çay bardağı
kedi-köpek, tavşan-kirpi, ayı-kaplan, maymun, panda, tilki-kurt, kunduz-leopar
at-kuzu, zürafa-zebra, deve, geyik
fil, gergedan, mamut
kuş, tavuk-hindi, penguen, baykuş-martı, pelikan-kanarya, deve kuşu-muhabbet kuşu
balık, balina-yunus, hamsi, köpek balığı
ahtapot-yengeç, ıstakoz
yılan, solucan-tırtıl
arı-örümcek, sinek, akrep, çekirge-sivrisinek, uğur böceği-ateş böceği
timsah, dinozor-ejderha, bukalemun
kaplumbağa-kurbağa
el-parmak
ağız-dil, dudak
saç, sakal-bıyık, peruk
kapı-pencere, ayna, buzdolabı-fırın, dolap
masa-yatak, şezlong
lamba, ampul, fener, avize
vazo-saksı, bardak-fincan, şişe-kova, termos
tencere-tava, çaydanlık, semaver-cezve
kaşık-çatal, süpürge, kürek, tırmık, kepçe
çekiç-testere, matkap-kerpeten
telefon-klavye
kalem, cetvel-fırça
kitap-defter, harita-gazete, takvim-diploma
çanta, bavul, sırt çantası, alet çantası
gömlek, elbise-kazak, bornoz, gelinlik-pelerin
çorap-çizme
şapka, taç, kask
kolye-yüzük
gözlük, dürbün, deniz gözlüğü, güneş gözlüğü
güneş, yıldız, dünya, gezegen
bulut-kar
deniz-nehir, dalga
dağ, piramit, yanardağ
ağaç, palmiye, çam ağacı
çiçek, gül-papatya, ayçiçeği, yonca
araba-tren, traktör-taksi, ambulans, dozer-limuzin, yarış arabası-çöp kamyonu
uçak-helikopter, roket
gemi, kayık, denizaltı, feribot
bisiklet-motosiklet
balon, uçurtma, paraşüt
gitar, keman, kemençe
davul, darbuka
flüt, klarnet-zurna
salıncak-kaydırak, lunapark-trambolin
ev-kale, kule-hastane, kulübe-apartman, gökdelen, saray, hamam
köprü, tünel, baraj
doktor-öğretmen, avukat-itfaiyeci
kral-prenses
kukla-bebek, astronot, uzaylı, dev-kardan adam
`;

const ALL_WORDS = [...EASY_WORDS, ...HARD_WORDS];

const kinds = KINDS.trim()
  .split('\n')
  .map((kind) =>
    kind.split(', ').flatMap((span) => {
      const [from, to = from] = span.split('-').map((word) => ALL_WORDS.indexOf(word));
      return ALL_WORDS.slice(from, to + 1);
    }),
  );

/** The words of the same kind, itself among them; none for a word that is like no other. */
export const kindOf = (word: string): readonly string[] => kinds.find((kind) => kind.includes(word)) ?? [];

/** What an ending has changed: kalesi is a kale, balığı a balık, ağacı an ağaç. */
const withoutEnding = (part: string) =>
  part
    .replace(/s?[ıiuü]$/, '')
    .replace(/ğ$/, 'k')
    .replace(/c$/, 'ç');

/** The part of a longer word that people see first: its last one that is a word of the game itself. */
export const partOf = (word: string): string | undefined =>
  word.includes(' ')
    ? word
        .split(' ')
        .flatMap((part) => [withoutEnding(part), part])
        .filter((part) => ALL_WORDS.includes(part))
        .at(-1)
    : undefined;
