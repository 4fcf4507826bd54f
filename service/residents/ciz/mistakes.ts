/*
 * Keeps, for each listed word, what a drawing of it could be mistaken for, and works out which
 * words contain one another. The text table is parsed into a map once, when the module loads;
 * after that the functions only read constants, so their results depend on their arguments alone.
 * For words of several parts, Turkish endings are stripped from each part and the rest is looked
 * up among the words of the game, which yields the one thing people would name first. The test for
 * related words builds on that same step, so a change to how endings are stripped alters both
 * results.
 */
import { EASY_WORDS, HARD_WORDS } from '../../../src/games/ciz/rules/words';

/**
 * What a drawing of a word is taken for, with as many letters: first what its first lines could become, last what it looks like
 * when it is nearly done. A wrong guess should make people nod.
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
portakal: yuvarlak, greyfurt
mandalina: basketbol, balkabağı
limon: mango, armut
şeftali: patates, domates
kayısı: boncuk, zeytin
erik: elma, ayva
incir: armut, soğan
nar: top, gül
ananas: meşale, kaktüs
kivi: para, elma
ceviz: limon, beyin
fındık: zeytin, boncuk
zeytin: kayısı, boncuk
domates: patates, şeftali
salatalık: denizaltı
biber: külah, havuç
patlıcan: çekirdek, denizatı
havuç: külah, kazık, biber
soğan: ampul, armut
sarımsak: karanfil, portakal
patates: domates, yumurta
mısır: roket, havuç
bezelye: solucan, fasulye
kabak: armut, kavun
marul: bulut, çiçek
mantar: karpuz, miğfer, abajur
lahana: karpuz, yaprak
turp: kalp, elma
ekmek: bulut, çörek
simit: tabak, teker, halka, çörek
peynir: karpuz, sünger
yumurta: domates, patates
pasta: havuz, sepet, davul, turta
kek: fes, tas
kurabiye: yuvarlak, madalyon
dondurma: mikrofon, karanfil
çikolata: merdiven, kurabiye
şeker: düğüm, balık
bal: küp, arı
pizza: üçgen, külah, börek
hamburger: balkabağı, istiridye
makarna: örgüler, solucan
pilav: tabak, çorba
çorba: tabak, pilav
köfte: limon, çakıl
lahmacun: yuvarlak, kurabiye
döner: topaç, kebap
baklava: pencere, uçurtma
lokum: tuğla, sabun
çay: tas, süt
kahve: kazan, çorba
süt: tüp, çay
ayran: saksı, kahve
su: ip, ot
tost: kutu, pide
sandviç: uçurtma, baklava
börek: yılan, pasta
kedi: elma, kafa, kurt
köpek: maske, koala, koyun
kuş: yay, kaz
balık: limon, yunus, hamsi
at: ev
eşek: keçi, deve
inek: keçi, boğa
koyun: bulut, marul, kaniş
keçi: kuzu, inek
kuzu: kedi, keçi
tavuk: ördek, horoz
horoz: ördek, tavuk
civciv: ponpon, leylek
ördek: serçe, martı, tavuk
kaz: fok, kuş
hindi: tavuk, horoz
tavşan: maymun, sincap, kunduz
fare: kaya, kask, kedi
sincap: tavşan, kunduz
kirpi: güneş, fırça
ayı: fil, fok
aslan: çiçek, güneş
kaplan: maymun, leopar
fil: yak, ayı
zürafa: iskele, ceylan, alpaka
zebra: köpek, geyik
maymun: sincap, tavşan
timsah: tırtıl, iguana
yılan: nehir, şerit, kobra
kaplumbağa: karnabahar, kertenkele
kurbağa: palyaço, hamster
penguen: kavanoz, hayalet, papağan
balina: yastık, levrek
yunus: kayık, hamsi
ahtapot: hayalet, palyaço, kalamar
yengeç: boksör, uzaylı
salyangoz: çaydanlık, bukalemun
arı: ufo, göz, kuş
kelebek: papatya, pervane
karınca: çekirge, örümcek
örümcek: çekirge, karınca
deve: tepe, lama
kanguru: fareler, dinozor
panda: maske, koala
geyik: köpek, zebra
tilki: köpek, çakal
kurt: kedi, tazı
baykuş: gözlük, kartal
kartal: baykuş, akbaba
papağan: penguen, kanarya
leylek: zürafa, kartal
güvercin: ördekler, saksağan
martı: serçe, karga
sinek: böcek
solucan: atkılar, makarna
tırtıl: tespih, boncuk
akrep: makas, böcek
yarasa: papyon, batman
dinozor: kanguru, ejderha
ejderha: kanguru, dinozor
göz: ufo, arı
kulak: kanca, midye
burun: armut, kanca
ağız: gemi, kase
dil: yol, nal
diş: bot, kot
el: ot
ayak: kaya, pati
kol: ray, dal
bacak: çizme, çorap
parmak: tırtıl, kaktüs
saç: yün, çim
kaş: muz, yay
kirpik: tırmık, perçem
sakal: bulut, bıyık
bıyık: dalga, kanat, sakal
dudak: martı, biber
kalp: elma, kupa
kemik: kaşık, çubuk, pense
kapı: kart, kutu, ayna
pencere: telefon, satranç, çerçeve
masa: halı, bank, sıra
sandalye: salıncak, merdiven
koltuk: tabure, kanepe
yatak: sedye, beşik, divan
yastık: yorgan, minder
yorgan: bayrak, yastık
halı: kart, masa
perde: kitap, sahne
lamba: şapka, fener
mum: tüp, ruj
ampul: balon, armut, güneş
ayna: para, tava
saat: para, ayna
vazo: kupa, şişe
saksı: kazan, sepet
buzdolabı: portmanto, dondurucu
fırın: ekran, dolap
tencere: semaver, düdüklü
tava: pipo, ayna
tabak: simit, pizza
bardak: sürahi, fincan
fincan: demlik, bardak
kaşık: balon, raket, kürek
çatal: bıçak, fırça, tarak
çaydanlık: salyangoz, fincanlar
şişe: kule, vazo
kavanoz: şişeler, semaver
kova: kupa, fıçı
süpürge: palmiye, şemsiye
ütü: tır, bot
merdiven: salıncak, sandalye
anahtar: madalya, testere
kilit: paket, sepet, çanta
çekiç: direk, kürek, balta
testere: fermuar, anahtar
çivi: iğne, vida
musluk: baston, hortum
küvet: havuz, kayık
sabun: tuğla, silgi
havlu: perde, kilim
tarak: fırça, çatal
makas: çarpı, kılıç, pense
iğne: olta, çivi
düğme: pizza, simit
ip: su, ok
kutu: zarf, koli
sepet: saksı, çanta
telefon: pencere, kumanda
televizyon: bilgisayar, mikrodalga
bilgisayar: pencereler, televizyon
kamera: telsiz, dürbün
klavye: sudoku, piyano
dolap: bavul, fırın
fener: kafes, lamba
kibrit: mızrak, kürdan
mandal: timsah, cımbız
kürek: raket, kaşık
kalem: tahta, çubuk, fırça
kitap: perde, albüm, dergi
defter: takvim, ajanda
silgi: lokum, sabun
cetvel: tabela, mezura
fırça: kalem, tarak
harita: yaprak, yapboz
zarf: kutu, halı, kart
mektup: yastık, defter
gazete: defter, mektup
çanta: sepet, kilit
şapka: davul, kazan
gömlek: bornoz, tişört
pantolon: kerpeten, bacaklar
elbise: abajur, gömlek
etek: kova, şort
ceket: kazak, yelek
kazak: ceket, yelek
çorap: bacak, çizme, patik
ayakkabı: otomobil, kamyonet
terlik: kaykay, sandal
çizme: bacak, çorap
eldiven: ahtapot
atkı: pide, halı
kravat: hançer, papyon
papyon: bonbon, kravat, fiyonk
kemer: yılan, tasma
gözlük: lastik, dürbün
kolye: halka, yüzük
küpe: olta, inci
yüzük: simit, halka, kolye
taç: çit, dağ
şemsiye: hayalet, paraşüt
cüzdan: yastık, defter
mayo: kupa, şort
güneş: limon, çiçek
ay: ip, ok
yıldız: zikzak, pusula
bulut: beyin, koyun
yağmur: yorgan, şimşek
kar: tüy, toz
şimşek: yorgan, yağmur
gökkuşağı: otoyollar, karpuzlar
dağ: çam, çöl, köy
deniz: nehir, dalga
göl: taş, ada
nehir: dalga, yılan
ada: dağ, çöl, koy
ağaç: baca, çalı, meşe
çiçek: kiraz, yonca
yaprak: zeytin, yelken
gül: top, nar
lale: ateş, kupa
papatya: örümcek, pervane
kaktüs: parmak, şamdan
ayçiçeği: tekerlek, karanfil
çimen: tarak, kirpi
orman: çimen, bahçe
taş: top, kek
ateş: odun, alev
dünya: balon, bilye
dalga: yılan, deniz
palmiye: fıskiye, pervane
araba: şapka, taksi
otobüs: sandık, kamyon, dolmuş
kamyon: fayton, otobüs
tren: kutu, gemi, tank
uçak: gemi, füze
helikopter: kaplumbağa, pervaneler
gemi: kase, tank
bisiklet: kamyonet, otomobil
motosiklet: traktörler, bisikletçi
traktör: karavan, minibüs
taksi: şapka, araba
roket: mermi, kalem
balon: ampul, kiraz
kayık: küvet, hamak
ambulans: otomobil, kamyonet
denizaltı: salatalık, balinalar
paraşüt: ahtapot, şemsiye
kızak: kayık, yatak
kaykay: sandal, kamyon
tekerlek: kurabiye, yuvarlak
top: göz, nar
uçurtma: baklava, paraşüt
gitar: armut, kabak, keman
davul: tabak, kazan, pasta
piyano: çitler, klavye
keman: armut, gitar
flüt: çivi, boru
salıncak: sandalye, merdiven
kaydırak: sandalye, merdiven
zar: buz, küp
kukla: robot, bebek
robot: fırın, radyo, kukla
bebek: çocuk, kukla
ev: ok
okul: cami, otel
cami: okul, köşk, kale
kale: kapı, okul, cami
köprü: tünel, baraj
kule: şişe, baca
hastane: oteller, postane
çadır: üçgen, pizza, külah
kulübe: mantar, kilise
apartman: kitaplık, gökdelen
piramit: uçurtma, sandviç
çit: diş, ray
çeşme: duvar, mezar
doktor: garson, eczacı
polis: asker, pilot
aşçı: adam, kral
öğretmen: müdürler, profesör
kral: adam, vale
kraliçe: balerin, prenses
prenses: balerin, kraliçe
korsan: kovboy, kaptan
palyaço: soytarı
cadı: nine, peri
hayalet: penguen, ahtapot
astronot: futbolcu, kaskadör
melek: bebek, gelin
kovboy: çiftçi, korsan
uzaylı: maymun, yengeç
hediye: sandık, fiyonk
bayrak: tabela, yelken, sancak
para: saat, kart
madalya: anahtar, lolipop
kupa: lale, vazo
çapa: iğne, adam, olta
ok: ip, ev
maske: panda, surat
dürbün: bardak, gözlük
mıknatıs: kulaklık, saksafon
bavul: radyo, çanta
avukat: doktor, garson
mimar: terzi, çizer
terzi: kasap, makas
marangoz: müzisyen, muslukçu
kuaför: ressam, berber
eczacı: garson, doktor
dişçi: terzi, hasta
kasap: balta, bıçak
manav: sepet, pazar
fırıncı: kürekçi, pizzacı
veteriner: doktorlar, kedisever
ressam: büyücü, boyacı
balerin: patenci, prenses
sihirbaz: korkuluk
cambaz: dansçı, dansöz
dalgıç: uzaylı, yüzücü
madenci: tamirci, itfaiye
kaptan: hostes, korsan
dedektif: kaşifler, gazeteci
casus: zorro, polis
hakem: polis, düdük
kaleci: yüzücü, mahkum
boksör: kaleci, yengeç
güreşçi: ikizler, kavgacı
çoban: çöpçü, koyun
bahçıvan: korkuluk, köylüler
tamirci: madenci, demirci
simitçi: postacı, pizzacı
şarkıcı: balerin, haberci
bekçi: polis, asker
turist: kovboy, gezgin
damat: papaz, müdür
gelin: kadın, melek
yüzücü: sörfçü, dalgıç
fotoğrafçı: televizyon, muhabirler
postacı: öğrenci, kargocu
itfaiyeci: tesisatçı, kurtarıcı
bukalemun: timsahlar, salyangoz
gergedan: kamyonet, mandalar
kunduz: sincap, tavşan
leopar: zürafa, kaplan
pelikan: papağan, penguen
ağaçkakan: bülbüller, sinekkuşu
kırlangıç: akbabalar, sinekkuşu
kanarya: penguen, papağan
ıstakoz: karınca, karides
midye: dudak, kulak
hamsi: kayık, balık
çekirge: örümcek, karınca
sivrisinek: helikopter, örümcekler
mamut: koyun, bizon
yanardağ: çadırlar, himalaya
mağara: tümsek, hangar
çöl: dağ, kum
uçurum: iskele, şelale
hortum: sarmal, girdap
gölge: çukur, insan
bataklık: havuzlar, akvaryum
kuyu: fıçı, baca, büfe
baraj: duvar, köprü
tünel: höyük, köprü, metro
gezegen: yeryüzü, jüpiter
yosun: dalga, çimen
yonca: yürek, çiçek
sarmaşık: yılanlar, çiçekler
kozalak: patates, enginar
tırmık: kirpik, dirgen
matkap: hortum, mikser
kerpeten: pantolon, makaslar
oklava: tokmak, halter
rende: çanta, kafes
süzgeç: miğfer, kevgir
kepçe: kanca, kaşık
huni: kupa, vazo, şişe
tuzluk: bardak, parfüm
termos: parfüm, bardak
semaver: kavanoz, tencere
cezve: testi, güveç, ibrik
mangal: karpuz, lavabo, ızgara
kürdan: mızrak, kibrit
pipet: çubuk, kamış
mikser: pergel, matkap
faraş: tepsi, kürek
hamak: orman, bahçe, köprü
şezlong: karyola
pasaport: dergiler, kitapçık
takvim: defter, ajanda
sözlük: yastık, defter
karne: kitap, belge
diploma: merdane, papirüs
rozet: düğme, çiçek
tespih: tırtıl, boncuk
parfüm: tuzluk, sürahi
hoparlör: düğmeler, davullar
mikrofon: teleskop, dondurma
kulaklık: salıncak, mıknatıs
anten: tarak, çatal
uydu: gemi, uçak
avize: çiçek, lamba
şömine: mağara, ızgara
baca: kova, kule
balkon: ızgara, vitrin, çardak
kaldırım: merdiven, duvarlar
tabela: bayrak
büyüteç: madalya, lolipop
mikroskop: musluklar, matkaplar
teleskop: mikrofon, periskop
termometre: dolmakalem
pusula: çember, yıldız
akordeon: bavullar, radyatör
klarnet: trompet
saksafon: çoraplar, denizatı
ney: dal, tüp
zurna: külah, kaval
darbuka: vazolar, kupalar
kemençe: bağlama
mızıka: cetvel, klavye
gelinlik: çadırlar, balerina
pelerin: şemsiye, hayalet
kask: kaya, bere
zırh: mont, kask
peruk: yosun, bulut
bornoz: kimono, gömlek
fermuar: testere
piknik: yorgan, mangal
konser: miting, sinema
tiyatro: pencere, kuklacı
sinema: tablet, konser
sirk: kale, cami
kütüphane: buzdolabı, kırtasiye
eczane: dükkan, market
saray: pasta, konak
labirent: kilimler, sokaklar
heykel: manken
hamam: kubbe, banyo
lunapark: tekerlek, bisiklet
atlıkarınca: salıncaklar
trambolin: çemberler, tabureler
teleferik: otobüsler, troleybüs
asansör: telefon, pencere, gardrop
gökdelen: roketler, apartman
yapboz: sünger, harita
saklambaç: oduncular, ağaçkakan
seksek: döşeme, sudoku
halay: kavga, düğün
halter: tokmak, oklava
sörf: gemi, kano
golf: olta
bilardo: yumurta, bowling
karate: dansçı, boksör
maraton: kayakçı, yürüyüş
vinç: kule, olta
dozer: vagon, kepçe
karavan: traktör, minibüs
limuzin: trenler, minibüs
feribot: karavan, gemiler
fayton: kamyon, kovboy
mantı: şeker, bohça
menemen: tavalar, yumurta
gözleme: yelpaze, baklava
turşu: reçel, biber
kumpir: terlik, sandal
limonata: kalemlik, çiçeklik
dev: kız, ayı
korkuluk: futbolcu, sihirbaz
zombi: hasta, mumya
kardan adam: tombul kedi, tombul adam
deniz feneri: kağıt bardak, gözcü kulesi
deniz kızı: bebek yüzü, balık adam
deniz kabuğu: tavuk kanadı, ceviz kabuğu
deniz gözlüğü: çelik kelepçe, kayak gözlüğü
köpek balığı: üçgen yelken, yunus balığı, kılıç balığı
kutup ayısı: yavru köpek, beyaz koyun
uğur böceği: yarı karpuz, ateş böceği
ateş böceği: sarı civciv, uğur böceği
deve kuşu: anka kuşu
tavus kuşu: çiçek dalı, deniz kızı
muhabbet kuşu: kuyruklu kedi, şaşırmış kedi
kuş yuvası: çay tabağı, kek kalıbı
kuş kafesi: arı kovanı, kuş yuvası
örümcek ağı: balıkçı ağı
arı kovanı: kuş yuvası
köpek kulübesi: çoban kulübesi, bekçi kulübesi
çoban köpeği: yaban domuzu, sokak köpeği
deve kervanı: sıra tepeler, atlı karınca
dönme dolap: çarkı felek
hız treni: yük treni
çarpışan araba: bozulmuş araba
su kaydırağı: ip merdiveni
yüzme havuzu: çocuk havuzu
can simidi: kek kalıbı, can yeleği
can yeleği: kot yeleği
kum kalesi: taş kilise, kum tepesi
plaj topu: mavi küre, oyun topu
atlama ipi: gergin yay, kovboy ipi
halat çekme: tahta köprü, kızak çekme
oyuncak ayı: sevimli fil, sevimli ayı
satranç tahtası: pencere camları, bulmaca dergisi
tenis raketi: pilav kaşığı, sinek raketi
masa tenisi: okul sırası, ders masası
futbol sahası: mutfak masası, basket sahası
boks eldiveni: spor ayakkabı
altın madalya: gümüş madalya
kırmızı kart: plastik kapı, kırmızı halı
buz pateni: yün çorabı, kar kızağı
diş fırçası: çim tırmığı, saç fırçası
diş macunu: cep feneri
saç tokası: saç tarağı
tırnak makası: timsah çenesi, berber makası
yara bandı: koli bandı
duş başlığı: tuz kepçesi, çay süzgeci
çamaşır makinesi: bulaşık makinesi
bulaşık makinesi: çamaşır makinesi
dikiş makinesi: kahve makinesi
hesap makinesi: çocuk telefonu
fotoğraf makinesi: espresso makinesi
elektrik süpürgesi: kuyruklu salyangoz
tost makinesi: yazı makinesi
uzaktan kumanda: plastik klarnet
güvenlik kamerası: belgesel kamerası
telefon kulübesi: nöbetçi kulübesi
el feneri: su bidonu, su borusu
el arabası: ev terliği, at arabası
masa lambası: eğik şemsiye, gece lambası
sokak lambası: duvar lambası, bahçe lambası
kol saati: cep saati
kum saati: dar geçit, kol saati
çalar saat: büyük saat
güneş gözlüğü: siyah kelepçe, deniz gözlüğü, kayak gözlüğü
çöp kutusu: süt kutusu
posta kutusu: ekmek kutusu, bağış kutusu
alet çantası: okul çantası
sırt çantası: okul çantası
trafik lambası: trafik levhası
trafik polisi: kızgın garson, futbol hakemi
yaya geçidi: tren geçidi
otobüs durağı: dolmuş durağı
benzin istasyonu: otobüs istasyonu
alışveriş arabası: devrilmiş şemsiye, alışveriş çantası
bebek arabası: pazar arabası, çocuk arabası
yarış arabası: kadın terliği, polis arabası
at arabası: ot kamyonu, el arabası
gelin arabası: kadın şapkası, polis arabası
çöp kamyonu: tur otobüsü, yük kamyonu
tekerlekli sandalye: tekerlekli merdiven
yangın tüpü: zeytin yağı, dalgıç tüpü
uçan daire: uçan balon, uçan tabak
uçan halı: ipek halı
uzay gemisi: uçan balina, uzay roketi
güneş sistemi: hedef tahtası
kuyruklu yıldız: patlayan volkan, kuyruklu balina
kar tanesi: buz tanesi
kar topu: ham elma, bez topu
gün batımı: yaz tatili, gün doğumu
yağmur damlası: dolgun patates, petrol damlası
buz dağı: kar dağı
kamp ateşi: odun ateşi
yel değirmeni: tuz değirmeni
çam ağacı: dut ağacı
ağaç ev: taze ot, eski ev
zeytin dalı: kartal tüyü, fındık dalı
çiçek buketi: pamuk şekeri, çiçek sepeti
hazine haritası: yırtık pasaport, define haritası
hazine sandığı: define sandığı
korsan gemisi: viking gemisi
cadı süpürgesi: çalı süpürgesi
sihirli lamba: sihirli ibrik
kurşun kalem: keskin bıçak, boyalı kalem
sulu boya: yedi para, kuru boya
boya fırçası: boru fırçası
doğum günü: şeker dağı, nikah günü
hediye paketi: gözlük kutusu, bayram paketi
nazar boncuğu: balık gözleri, hedef tahtası
muz kabuğu: kuş kanadı
patlamış mısır: kızarmış tavuk, kızarmış mısır
elma şekeri: kuru kayısı, nane şekeri
düğün pastası: saray kubbesi, çilek pastası
portakal suyu: greyfurt suyu
çay bardağı: gaz lambası
balık ekmek: köfte ekmek
patates kızartması: kırmızı eldivenler
sahanda yumurta: haşlama yumurta
dondurma külahı: kızarmış mantar, çikolata külahı
çim biçme makinesi: bir küçük kamyonet
`;

/**
 * Each line is cut at the colon into a word and its mistakes, then at the commas: "elma: kalp,
 * erik, ayva" becomes the key elma with kalp, erik and ayva, in that order. Spaces inside an entry
 * survive, because only a colon or comma followed by a space separates. The trim has to come
 * first: the template begins and ends with a line break, and an empty line would leave others
 * undefined and make the module throw while loading. For the same reason a line without a colon
 * and space can't be added. A word listed twice would keep just its later line.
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
 * Both levels are joined because a hard word may well contain an easy one. The list is used for
 * membership only, so its order has no influence; which part wins is decided by the order of
 * candidates in partOf.
 */
const ALL_WORDS = [...EASY_WORDS, ...HARD_WORDS];

/** What an ending may have changed: kalesi is a kale, dağı a dağ, balığı a balık, ağacı an ağaç, simidi a simit. */
const HARDENED: Record<string, string> = { ğ: 'k', c: 'ç', d: 't', b: 'p' };
/**
 * Strips a final ı, i, u or ü, with an s before it if there is one, and returns two readings of
 * what is left. Both are needed because the last letter alone doesn't tell whether it was changed:
 * balığı leaves balığ, which is a word only as balık, while dağı leaves dağ, which would be lost
 * as dak. A part without such an ending passes through the first step unchanged. The unhardened
 * stem comes second, and partOf puts the whole part after it, so its at(-1) prefers the least
 * altered form: ayı yields ay, ay, ayı and counts as ayı, not as ay. The letters in the pattern
 * must match the keys of HARDENED, or the lookup gives undefined.
 */
const withoutEnding = (part: string) => {
  const stem = part.replace(/s?[ıiuü]$/, '');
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
 * Lists the parts as written and adds the one found by partOf, which is what makes different
 * endings comparable: kum saati gives kum, saati, saat, and çalar saat gives çalar, saat, saat, so
 * they meet in saat. The written parts catch what partOf can't, such as uçan in both uçan daire
 * and uçan halı. They also include the words in UNSEEN, so deniz kızı and deniz feneri are still
 * akin through deniz. A single word has no such part and is simply listed twice, which does no
 * harm in a membership test.
 */
const partsOf = (word: string) => [...word.split(' '), partOf(word) ?? word];

/** Whether two words have a part in common, as a kum saati has with a çalar saat, and with a saat. */
export const isAkin = (one: string, other: string) => partsOf(one).some((part) => partsOf(other).includes(part));
