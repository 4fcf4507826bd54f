/*
 * Supplies believable wrong guesses for a drawing, and tells whether two words of the game are
 * related. The text table is parsed once, when the module loads, into a map that takenFor reads; a
 * word without an entry gets an empty list. The second half works on words of several parts:
 * withoutEnding proposes stems, partOf keeps the last candidate that the game itself knows, and
 * isAkin compares the parts of two words. The two halves share no data, so a new line in the table
 * changes nothing about which words count as related.
 */
import { EASY_WORDS, HARD_WORDS } from '../../src/games/ciz/rules/words';

/**
 * What a drawing of a word is taken for, with as many letters: first what its first lines could become, last what it looks like
 * when it is nearly done. A wrong guess should make people nod, so a word that looks like nothing else is missing here.
 */
const MISTAKES = `
elma: kalp, erik, ayva
armut: kulak, ampul, kabak
muz: kaş, yay
çilek: üçgen, yürek, biber
kiraz: düğme, balon, vişne
üzüm: inci, erik
karpuz: mangal, sandal
kavun: limon, kabak
portakal: greyfurt
limon: mango, armut
şeftali: domates
erik: elma, ayva
incir: armut, soğan
nar: top
ananas: kaktüs
kivi: para, elma
ceviz: beyin
fındık: boncuk
zeytin: boncuk
domates: şeftali
biber: külah, havuç
havuç: külah, kazık, biber
soğan: ampul, armut
patates: yumurta
mısır: havuç
bezelye: fasulye
kabak: armut, kavun
marul: bulut, çiçek
mantar: karpuz, miğfer, abajur
turp: kalp, elma
ekmek: bulut, çörek
simit: tabak, teker, halka, çörek
peynir: sünger
yumurta: patates
pasta: havuz, sepet, davul, turta
kek: tas
kurabiye: madalyon
dondurma: mikrofon, karanfil
şeker: balık
bal: küp, arı
pizza: üçgen, külah, börek
makarna: solucan
pilav: tabak, çorba
çorba: tabak, pilav
köfte: çakıl
lahmacun: kurabiye
döner: topaç, kebap
baklava: uçurtma
lokum: tuğla, sabun
çay: tas, süt
kahve: kazan, çorba
süt: tüp, çay
ayran: kahve
tost: kutu, pide
börek: yılan, pasta
kedi: elma, kafa, kurt
köpek: maske, koala, koyun
kuş: kaz
balık: limon, yunus, hamsi
eşek: keçi, deve
inek: keçi, boğa
koyun: bulut, marul, kaniş
keçi: kuzu, inek
kuzu: keçi
tavuk: ördek, horoz
horoz: ördek, tavuk
ördek: serçe, martı, tavuk
kaz: kuş
hindi: tavuk, horoz
tavşan: maymun, sincap, kunduz
fare: kaya, kask, kedi
sincap: tavşan, kunduz
kirpi: güneş, fırça
ayı: fok
aslan: çiçek, güneş
kaplan: leopar
fil: yak, ayı
zürafa: iskele, ceylan, alpaka
zebra: geyik
maymun: tavşan
timsah: iguana
yılan: nehir, şerit, kobra
kaplumbağa: karnabahar, kertenkele
kurbağa: hamster
penguen: kavanoz, hayalet, papağan
balina: yastık, levrek
yunus: kayık, hamsi
ahtapot: hayalet, palyaço, kalamar
yengeç: uzaylı
salyangoz: bukalemun
arı: ufo, göz, kuş
kelebek: papatya, pervane
karınca: çekirge, örümcek
örümcek: çekirge, karınca
deve: lama
kanguru: dinozor
panda: maske, koala
geyik: zebra
tilki: köpek, çakal
kurt: kedi, tazı
baykuş: kartal
kartal: baykuş, akbaba
papağan: penguen, kanarya
güvercin: saksağan
martı: serçe, karga
sinek: böcek
solucan: makarna
tırtıl: boncuk
akrep: böcek
yarasa: batman
dinozor: kanguru, ejderha
ejderha: dinozor
göz: ufo, arı
kulak: midye
burun: kanca
ağız: kase
diş: bot, kot
el: ot
kol: dal
bacak: çizme, çorap
parmak: kaktüs
saç: çim
kaş: yay
sakal: bulut, bıyık
bıyık: dalga, kanat, sakal
dudak: martı, biber
kalp: elma, kupa
kemik: kaşık, çubuk, pense
kapı: kart, kutu, ayna
pencere: telefon, satranç, çerçeve
masa: halı, bank, sıra
sandalye: merdiven
koltuk: tabure, kanepe
yatak: sedye, beşik, divan
yastık: yorgan, minder
yorgan: yastık
halı: kart, masa
perde: kitap, sahne
lamba: şapka, fener
mum: tüp, ruj
ampul: balon, armut, güneş
ayna: para, tava
saat: para, ayna
vazo: kupa, şişe
saksı: kazan, sepet
fırın: ekran, dolap
tencere: düdüklü
tava: ayna
tabak: simit, pizza
bardak: sürahi, fincan
fincan: demlik, bardak
kaşık: balon, raket, kürek
çatal: bıçak, fırça, tarak
şişe: kule, vazo
kavanoz: semaver
kova: kupa, fıçı
süpürge: şemsiye
ütü: bot
merdiven: salıncak, sandalye
anahtar: madalya, testere
kilit: paket, sepet, çanta
çekiç: direk, kürek, balta
testere: anahtar
çivi: iğne, vida
musluk: hortum
küvet: havuz, kayık
sabun: tuğla, silgi
havlu: perde, kilim
tarak: fırça, çatal
makas: çarpı, kılıç, pense
iğne: çivi
düğme: simit
kutu: zarf, koli
sepet: saksı, çanta
telefon: pencere, kumanda
televizyon: bilgisayar, mikrodalga
bilgisayar: televizyon
kamera: dürbün
klavye: piyano
dolap: bavul, fırın
fener: kafes, lamba
kibrit: kürdan
mandal: timsah, cımbız
kürek: kaşık
kalem: tahta, çubuk, fırça
kitap: perde, albüm, dergi
defter: takvim, ajanda
silgi: lokum, sabun
cetvel: mezura
fırça: kalem, tarak
harita: yapboz
zarf: kutu, halı, kart
mektup: defter
gazete: defter, mektup
çanta: sepet, kilit
şapka: davul, kazan
gömlek: tişört
pantolon: bacaklar
elbise: gömlek
etek: kova, şort
ceket: kazak, yelek
kazak: ceket, yelek
çorap: bacak, çizme, patik
terlik: sandal
çizme: bacak, çorap
eldiven: ahtapot
atkı: halı
kravat: papyon
papyon: bonbon, kravat, fiyonk
kemer: yılan, tasma
gözlük: lastik, dürbün
kolye: halka, yüzük
küpe: olta, inci
yüzük: simit, halka, kolye
taç: çit, dağ
şemsiye: hayalet, paraşüt
cüzdan: defter
mayo: şort
güneş: limon, çiçek
yıldız: zikzak, pusula
bulut: beyin, koyun
yağmur: yorgan, şimşek
kar: toz
şimşek: yorgan, yağmur
dağ: çam, çöl, köy
deniz: nehir, dalga
göl: ada
nehir: yılan
ada: dağ, çöl, koy
ağaç: baca, çalı, meşe
çiçek: kiraz, yonca
lale: kupa
papatya: pervane
kaktüs: parmak, şamdan
ayçiçeği: karanfil
çimen: tarak, kirpi
orman: bahçe
ateş: odun, alev
dünya: balon, bilye
dalga: yılan, deniz
palmiye: fıskiye, pervane
araba: şapka, taksi
otobüs: sandık, kamyon, dolmuş
kamyon: otobüs
tren: kutu, gemi, tank
uçak: gemi, füze
helikopter: kaplumbağa, pervaneler
gemi: kase, tank
bisiklet: kamyonet, otomobil
taksi: araba
roket: mermi, kalem
balon: ampul, kiraz
kayık: küvet, hamak
ambulans: kamyonet
paraşüt: şemsiye
kızak: yatak
tekerlek: yuvarlak
top: nar
uçurtma: baklava, paraşüt
gitar: armut, kabak, keman
davul: tabak, kazan, pasta
piyano: klavye
keman: gitar
flüt: boru
salıncak: merdiven
kaydırak: merdiven
zar: buz, küp
kukla: robot, bebek
robot: fırın, radyo, kukla
bebek: kukla
okul: cami, otel
cami: okul, köşk, kale
kale: kapı, okul, cami
köprü: tünel, baraj
kule: şişe, baca
hastane: postane
çadır: üçgen, pizza, külah
kulübe: kilise
apartman: gökdelen
çit: ray
çeşme: mezar
doktor: eczacı
polis: asker, pilot
aşçı: adam
öğretmen: profesör
kral: adam
kraliçe: prenses
prenses: balerin, kraliçe
korsan: kaptan
palyaço: soytarı
cadı: peri
hayalet: penguen, ahtapot
melek: gelin
kovboy: korsan
uzaylı: yengeç
hediye: sandık, fiyonk
bayrak: tabela, yelken, sancak
para: saat, kart
madalya: lolipop
kupa: lale, vazo
çapa: iğne, adam, olta
maske: surat
dürbün: gözlük
mıknatıs: saksafon
bavul: radyo, çanta
avukat: garson
terzi: makas
kuaför: berber
eczacı: doktor
dişçi: hasta
kasap: bıçak
manav: pazar
fırıncı: pizzacı
ressam: boyacı
balerin: prenses
sihirbaz: korkuluk
dalgıç: yüzücü
madenci: itfaiye
kaptan: korsan
dedektif: gazeteci
casus: polis
hakem: düdük
çoban: koyun
bekçi: polis, asker
turist: gezgin
damat: müdür
gelin: melek
yüzücü: dalgıç
postacı: kargocu
bukalemun: salyangoz
kunduz: sincap, tavşan
leopar: kaplan
pelikan: penguen
kanarya: papağan
ıstakoz: karides
midye: kulak
hamsi: kayık, balık
çekirge: karınca
mamut: bizon
yanardağ: himalaya
çöl: dağ, kum
uçurum: şelale
hortum: sarmal, girdap
kuyu: fıçı, baca, büfe
baraj: duvar, köprü
tünel: höyük, köprü, metro
gezegen: yeryüzü, jüpiter
yosun: çimen
yonca: yürek, çiçek
kozalak: enginar
tırmık: dirgen
matkap: mikser
oklava: tokmak, halter
süzgeç: kevgir
kepçe: kaşık
huni: kupa, vazo, şişe
termos: bardak
semaver: kavanoz, tencere
cezve: testi, güveç, ibrik
mangal: karpuz, lavabo, ızgara
kürdan: kibrit
pipet: çubuk, kamış
mikser: matkap
faraş: kürek
hamak: orman, bahçe, köprü
takvim: defter, ajanda
sözlük: defter
karne: kitap, belge
diploma: papirüs
rozet: düğme, çiçek
tespih: boncuk
parfüm: sürahi
mikrofon: teleskop, dondurma
kulaklık: mıknatıs
anten: çatal
uydu: uçak
avize: lamba
şömine: ızgara
baca: kule
balkon: ızgara, vitrin, çardak
tabela: bayrak
büyüteç: madalya, lolipop
teleskop: mikrofon, periskop
termometre: dolmakalem
pusula: çember, yıldız
klarnet: trompet
zurna: kaval
kemençe: bağlama
mızıka: klavye
pelerin: hayalet
kask: kaya, bere
peruk: yosun, bulut
bornoz: gömlek
fermuar: testere
piknik: mangal
eczane: market
saray: konak
heykel: manken
hamam: banyo
asansör: telefon, pencere, gardrop
gökdelen: apartman
yapboz: harita
halay: düğün
halter: tokmak, oklava
golf: olta
karate: boksör
vinç: olta
dozer: kepçe
karavan: minibüs
limuzin: minibüs
menemen: yumurta
turşu: biber
kumpir: sandal
korkuluk: futbolcu, sihirbaz
zombi: mumya
kardan adam: tombul adam
deniz feneri: gözcü kulesi
deniz kızı: bebek yüzü, balık adam
deniz kabuğu: tavuk kanadı, ceviz kabuğu
köpek balığı: yunus balığı, kılıç balığı
uğur böceği: ateş böceği
deve kuşu: anka kuşu
kuş yuvası: çay tabağı, kek kalıbı
kuş kafesi: arı kovanı, kuş yuvası
örümcek ağı: balıkçı ağı
arı kovanı: kuş yuvası
köpek kulübesi: çoban kulübesi, bekçi kulübesi
dönme dolap: çarkı felek
can simidi: kek kalıbı, can yeleği
kum kalesi: kum tepesi
oyuncak ayı: sevimli ayı
tenis raketi: pilav kaşığı, sinek raketi
buz pateni: yün çorabı, kar kızağı
diş fırçası: saç fırçası
el feneri: su borusu
sokak lambası: duvar lambası, bahçe lambası
kum saati: dar geçit, kol saati
çalar saat: büyük saat
güneş gözlüğü: deniz gözlüğü, kayak gözlüğü
posta kutusu: ekmek kutusu, bağış kutusu
alet çantası: okul çantası
trafik lambası: trafik levhası
bebek arabası: pazar arabası, çocuk arabası
uçan daire: uçan balon, uçan tabak
uçan halı: uzun atkı, ipek halı
kar tanesi: dev yıldız, buz tanesi
gün batımı: yaz tatili, gün doğumu
buz dağı: kar dağı
çam ağacı: dut ağacı
hazine haritası: define haritası
hazine sandığı: define sandığı
korsan gemisi: viking gemisi
nazar boncuğu: hedef tahtası
muz kabuğu: kuş kanadı
elma şekeri: kuru kayısı, nane şekeri
şiş kebap: köz biber
`;

/**
 * Each line is split at ': ' into the word and its guesses, and those at ', ', so "elma: kalp,
 * erik, ayva" becomes elma with three guesses in that order, which runs from the first strokes to
 * the finished drawing. The trim is needed because the template begins and ends with a line break:
 * an empty line has no ': ', `others` would be undefined, and the module would throw while
 * loading. The same goes for a blank line in the middle. If a word has two lines, the later one
 * replaces the earlier.
 */
const mistakes = new Map(
  MISTAKES.trim()
    .split('\n')
    .map((line) => line.split(': '))
    .map(([word, others]) => [word, others.split(', ')]),
);

/** What somebody could take a drawing of this word for, from its first lines to its last. */
export const takenFor = (word: string): readonly string[] => mistakes.get(word) ?? [];

/**
 * Serves only to check whether a candidate stem is a real word of the game, so the order of the
 * two lists doesn't matter here. The candidates are pieces of a word split at its spaces, which
 * means that entries of several words can never match one.
 */
const ALL_WORDS = [...EASY_WORDS, ...HARD_WORDS];

/** What an ending may have changed: kalesi is a kale, dağı a dağ, balığı a balık, ağacı an ağaç, simidi a simit. */
const HARDENED: Record<string, string> = { ğ: 'k', c: 'ç', d: 't', b: 'p' };
/**
 * Proposes stems without knowing whether they are words; partOf sorts that out against the game's
 * lists. The order of the result matters, because partOf takes the last match: the hardened stem
 * comes first, then the plain one, and partOf puts the untouched part after both. So "dağı" gives
 * "dak", "dağ" and "dağı", of which "dağ" is meant, while "halı" gives "hal" twice and then
 * "halı", which wins as it stands.
 */
const withoutEnding = (part: string) => {
  // Takes off one final ı, i, u or ü together with an s right before it: "kalesi" becomes "kale",
  // "kutusu" becomes "kutu" and "saati" becomes "saat". A part that ends otherwise, such as "kum",
  // stays whole, so the candidates then merely repeat it, which does no harm to the search.
  const stem = part.replace(/s?[ıiuü]$/, '');
  // Undoes the softening of the last consonant: "balığ" becomes "balık" and "simid" becomes
  // "simit". The letters in the pattern have to be exactly the keys of HARDENED, since a letter
  // without an entry would put the text "undefined" into the stem. The plain stem is returned as
  // well, for words like "dağ" that really end in a soft letter.
  return [stem.replace(/[ğcdb]$/, (last) => HARDENED[last]), stem];
};

/** In a dönme dolap nobody sees a cupboard, and in a deniz kızı no sea. */
const UNSEEN = ['dolap', 'deniz'];

/** The part of a longer word that people see first: its last one that is a word of the game itself. */
export const partOf = (word: string): string | undefined =>
  word.includes(' ')
    ? word
        .split(' ')
        .flatMap((part) => [...withoutEnding(part), part])
        .filter((part) => ALL_WORDS.includes(part) && !UNSEEN.includes(part))
        .at(-1)
    : undefined;

/**
 * The plain pieces of a word plus the one people see first, or the word itself where partOf finds
 * none. "kum saati" gives "kum", "saati" and "saat", and "saat" gives "saat" twice, so the two
 * meet in "saat" although neither "kum" nor "saati" would match. The pieces are not filtered by
 * UNSEEN, which only partOf respects: "deniz feneri" and "deniz kızı" still share "deniz".
 */
const partsOf = (word: string) => [...word.split(' '), partOf(word) ?? word];

/** Whether two words have a part in common, as a kum saati has with a çalar saat, and with a saat. */
export const isAkin = (one: string, other: string) => partsOf(one).some((part) => partsOf(other).includes(part));
