/**
 * Things that look alike while somebody draws them: first those that share an outline, further down those that only the
 * last lines tell apart. A wrong guess is another one of a group with as many letters, and should make people nod. So
 * groups are small, and two of the same length in one of them are always alike. A longer word stands beside its half.
 */
const GROUPS = `
top, nar, gül, elma, erik, kivi, dünya, balon, bilye, portakal, greyfurt, mandalina, basketbol, gezegen, jüpiter
simit, pizza, tabak, düğme, halka, çörek, kurabiye, lahmacun, tekerlek, can simidi, kek kalıbı
para, saat, ayna, pusula, çember, rozet, düğme, madalya, lolipop, altın madalya, gümüş madalya
tava, ayna, büyüteç, lolipop / limon, ceviz, mango, badem, kavun, zeytin, fındık, kayısı, boncuk, yumurta, patates
elma, kalp, turp, çilek, yürek, yonca, domates, şeftali, patates / armut, incir, soğan, ampul, kabak, sarımsak, patlıcan
armut, kabak, gitar, keman, kemençe, bağlama / üzüm, inci, küpe, kiraz, vişne, balon
dağ, çam, çadır, üçgen, külah, pizza / dağ, ada, çöl, köy, yanardağ, himalaya, buz dağı, kar dağı / taş, göl, ada
taç, dağ / taç, diş, çit / havuç, biber, külah, mısır, roket / piramit, uçurtma, baklava, sandviç, gözleme
kapı, kutu, zarf, halı, kart, kitap, perde, havlu, kilim, bayrak, yorgan, pencere, çerçeve, kırmızı kart, kırmızı halı
sabun, silgi, lokum, tuğla, ekmek, peynir, sünger / yastık, minder, yorgan
ip, su, yılan, nehir, dalga, şerit, kobra, solucan, makarna, atlama ipi, kovboy ipi / ay, ip, ok / ev, ok / ev, at
muz, kaş, yay / el, ot / saç, yün, çim / mum, ruj, tüp, kalem, roket, mermi, yangın tüpü, dalgıç tüpü
çivi, iğne, vida, kibrit, kürdan, mızrak / ney, dal, tüp, flüt, boru, pipet, zurna, kaval, kamış, klarnet, trompet
kemik, çubuk, halter, oklava, tokmak / kaşık, kürek, kepçe, faraş, raket, tenis raketi, sinek raketi
kürek, çekiç, balta
çatal, tarak, fırça, anten, tırmık, kirpik, dirgen, diş fırçası, saç fırçası, çim tırmığı, boya fırçası, boru fırçası
çimen, tarak, kirpi, yosun / çimen, orman, bahçe / anahtar, testere, fermuar
sandalye, merdiven, salıncak, kaydırak, su kaydırağı, ip merdiveni, tekerlekli sandalye, tekerlekli merdiven
merdiven, kaldırım, yürüyen merdiven, yürüyen kaldırım
çit, ray, tren, tank, gemi, tren rayı, tren yolu, hız treni, yük treni / kulaklık, mıknatıs, salıncak
kilit, çanta, sepet, bavul, alet çantası, sırt çantası, okul çantası / rende, kafes, çanta / bavul, radyo
radyo, fırın, dolap, ekran, robot / saksı, kazan, sepet, kova, kupa, fıçı / davul, pasta, kazan, şapka / pasta, saray
araba, şapka, taksi, kask, kaya, bere / vazo, kupa, şişe, huni / cezve, testi, ibrik, güveç
bardak, fincan, sürahi, demlik, çay bardağı, gaz lambası / bardak, termos, parfüm, tuzluk / çay, süt, tas, kahve, ayran
bal, küp / kek, fes, tas / çorba, pilav, tabak / ağız, gemi, kase, kayık, küvet, hamak
küvet, havuz, çeşme, yüzme havuzu, balık havuzu / ütü, bot, tır / göz, ufo, arı
bulut, koyun, marul, beyin, sakal, peruk / güneş, çiçek, aslan, kirpi / lale, ateş, alev, kamp ateşi, odun ateşi
penguen, hayalet, kavanoz / ahtapot, hayalet, pelerin, kalamar / şemsiye, paraşüt, ahtapot, pelerin
mantar, abajur, miğfer, kulübe / elbise, abajur, gömlek / palmiye, süpürge, fıskiye, cadı süpürgesi, çalı süpürgesi
papatya, pervane, kelebek / papyon, fiyonk, bonbon, yarasa / şeker, balık, elma şekeri, nane şekeri
şeker, mantı, bohça, düğüm / karpuz, mangal, sandal / ananas, kaktüs, meşale / kaktüs, parmak, şamdan
salatalık, denizaltı / bezelye, fasulye, solucan / tırtıl, tespih, boncuk / lahana, yaprak, yelken / yıldız, yaprak
yıldız, pusula / ekmek, çörek, köfte, somun, balık ekmek, köfte ekmek
dondurma, mikrofon, karanfil, dondurma külahı, çikolata külahı / mikrofon, teleskop, periskop / çikolata, labirent
hamburger, istiridye, gökkuşağı / döner, kebap, topaç, şiş kebap, şiş köfte
tost, pide, kutu, tost makinesi, yazı makinesi / börek, pasta, pizza / zar, küp, buz
kar, tüy, toz, kar tanesi, buz tanesi / top, kar topu, bez topu, plaj topu, oyun topu
kedi, kurt, köpek, tilki, çakal, çoban köpeği, sokak köpeği / kedi, fare, tavşan, sincap, kunduz, maymun
panda, koala, köpek, maske / ayı, fil, fok, kutup ayısı, kutup kurdu, oyuncak ayı, oyuncak fil / ayı, dev
inek, keçi, boğa, kuzu / koyun, bizon, mamut
eşek, deve, zebra, geyik, zürafa, ceylan, alpaka, deve kervanı, atlı karınca / kaplan, leopar, zürafa
gergedan, köstebek / kurbağa, hamster / timsah, iguana / timsah, mandal, cımbız / kaplumbağa, karnabahar, kertenkele
dinozor, ejderha, kanguru / salyangoz, bukalemun / salyangoz, çaydanlık
kuş, kaz, ördek, serçe, martı, karga, kuş yuvası, kuş kafesi, kek kalıbı
kuş, deve kuşu, anka kuşu, tavus kuşu, kumru kuşu, muhabbet kuşu, güvercin kuşu / tavuk, horoz, hindi, ördek
civciv, bülbül, ponpon / baykuş, kartal, akbaba / baykuş, gözlük, dürbün / penguen, papağan, pelikan, kanarya
leylek, zürafa / güvercin, saksağan / ağaçkakan, kırlangıç, sinekkuşu
balık, yunus, hamsi, kayık, balina, levrek, köpek balığı, kılıç balığı / yengeç, boksör / yengeç, uzaylı
sinek, böcek, uğur böceği, ateş böceği / akrep, böcek / akrep, makas, pense, tırnak makası, berber makası
örümcek, karınca, çekirge, örümcek ağı, balıkçı ağı / ıstakoz, karides / arı, arı kovanı, kuş kafesi
helikopter, sivrisinek / bıyık, martı, dudak, kanat / bıyık, sakal / kulak, midye, deniz kabuğu, ceviz kabuğu
dudak, midye / burun, kulak, kanca / dil, nal / ayak, pati / kol, dal, ray / bacak, çorap, çizme, patik
ayakkabı, otomobil, kamyonet / terlik, kaykay, sandal, kumpir / eldiven, ahtapot, boks eldiveni, spor ayakkabı
masa, sıra, bank, masa tenisi, okul sırası / şezlong, karyola / koltuk, kanepe, tabure
yatak, beşik, divan, kızak, kamp yatağı, uyku tulumu
lamba, fener, avize, masa lambası, gece lambası, sokak lambası, bahçe lambası, sihirli lamba, sihirli ibrik
fener, el feneri, su borusu, deniz feneri, gözcü kulesi / buzdolabı, kütüphane / tencere, semaver, düdüklü, darbuka
musluk, baston, hortum, bahçe hortumu, bahçe musluğu / televizyon, bilgisayar, mikrodalga
telefon, kumanda, asansör, pencere, cep telefonu, oda telefonu, uzaktan kumanda, oyuncak telefon
kamera, telsiz, sinema, fotoğraf makinesi, güvenlik kamerası / klavye, piyano, mızıka / klavye, sudoku, seksek
cetvel, mezura, mızıka / harita, yapboz, hazine haritası, define haritası
defter, takvim, ajanda, sözlük, cüzdan, mektup, gazete / kitap, karne, dergi, albüm, pasaport, kitapçık
diploma, papirüs / pantolon, kerpeten / etek, kova / etek, mayo, şort / ceket, kazak, yelek, can yeleği, kot yeleği
gömlek, bornoz, kimono, tişört / atkı, pide, halı, uçan halı, ipek halı / kravat, hançer / kemer, tasma, şerit
yüzük, halka, kolye / yağmur, şimşek, yağmur damlası, petrol damlası / deniz, dalga, nehir
ağaç, çalı, meşe, çam ağacı, dut ağacı, ağaç ev, mini ev / ayçiçeği, karanfil
otobüs, kamyon, dolmuş, fayton, çöp kamyonu, yük kamyonu, otobüs durağı, dolmuş durağı / uçak, füze, uydu
bisiklet, otomobil, motosiklet, bisikletçi / ambulans, kamyonet / traktör, karavan, minibüs
karavan, minibüs, limuzin, feribot
araba, el arabası, at arabası, bebek arabası, pazar arabası, çarpışan araba, devrilen araba
araba, yarış arabası, gelin arabası, polis arabası, alışveriş arabası, alışveriş çantası / robot, kukla, bebek
bebek, melek, gelin / okul, otel, cami, köşk / kale, cami, köşk, sirk, kum kalesi, kum tepesi / kule, baca, kuyu
hastane, postane / köprü, tünel, baraj
kulübe, kilise, köpek kulübesi, bekçi kulübesi, telefon kulübesi, nöbetçi kulübesi / apartman, gökdelen
polis, asker, pilot, bekçi, hakem, trafik polisi, futbol hakemi / casus, zorro, dedektif, gazeteci
doktor, garson, eczacı, avukat / kuaför, berber / aşçı, kral, vale, papa / öğretmen, profesör
kraliçe, prenses, balerin / korsan, kovboy, kaptan / turist, gezgin, kovboy / palyaço, soytarı / cadı, nine, peri
uzaylı, dalgıç, astronot, kozmonot / dalgıç, yüzücü, sörfçü / kaleci, yüzücü, mahkum / mimar, çizer / ressam, boyacı
terzi, makas / terzi, dişçi, berber, hasta / kasap, balta, bıçak / manav, pazar, sepet / marangoz, muslukçu
fırıncı, pizzacı, simitçi / postacı, kargocu, simitçi / veteriner, kedisever / sihirbaz, korkuluk, bahçıvan
cambaz, dansçı, dansöz / madenci, tamirci, demirci / güreşçi, ikizler / karate, boksör / çoban, çöpçü / şarkıcı, popstar
damat, papaz, müdür / fotoğrafçı, belgeselci / itfaiyeci, tesisatçı / mağara, şömine, hangar / uçurum, şelale, iskele
hortum, sarmal, girdap / gölge, insan, çukur / bataklık, akvaryum / sarmaşık, begonvil / kozalak, enginar
matkap, mikser, pergel / süzgeç, kevgir, miğfer / mangal, ızgara, lavabo / hoparlör, gramofon / çapa, olta
golf, olta, vinç / balkon, ızgara, vitrin / tabela, bayrak, yelken / mikroskop, projektör / termometre, dolmakalem
akordeon, radyatör / saksafon, denizatı / gelinlik, sabahlık / zırh, mont, kask / piknik, mangal
konser, miting, sinema / tiyatro, pencere / eczane, market, dükkan / heykel, manken / hamam, kubbe, banyo
lunapark, karnaval / atlıkarınca, salıncaklar / trambolin, jimnastik / teleferik, troleybüs / saklambaç, gizlenmek
halay, düğün, kavga / sörf, kano, gemi / bilardo, bowling / maraton, yürüyüş / dozer, kepçe
menemen, yumurta, sahanda yumurta, haşlama yumurta / turşu, reçel, biber / limonata, kalemlik / zombi, mumya, hasta
hediye, sandık, fiyonk, hediye paketi, hediye kutusu / kardan adam, lastik adam / deniz kızı, balık adam
gözlük, deniz gözlüğü, güneş gözlüğü, kayak gözlüğü / saat, kol saati, cep saati, kum saati, çalar saat, alarm zili
saat, duvar saati, güneş saati, dönme dolap, çarkı felek / halat çekme, kürek çekme / satranç tahtası, bulmaca dergisi
futbol sahası, basket sahası / buz pateni, kar kızağı / diş macunu, saç boyası / saç tokası, saç tarağı
yara bandı, koli bandı / duş başlığı, çay süzgeci / çamaşır makinesi, bulaşık makinesi, dikiş makinesi, kahve makinesi
hesap makinesi, çocuk telefonu / elektrik süpürgesi, elektrik kabloları
kutu, çöp kutusu, süt kutusu, posta kutusu, ekmek kutusu / trafik lambası, trafik levhası, lamba
yaya geçidi, tren geçidi / benzin istasyonu, otobüs istasyonu / uçan daire, uçan tabak / uzay gemisi, uzay roketi
güneş, güneş sistemi, nazar boncuğu, hedef tahtası / kuyruklu yıldız, patlayan volkan, yıldız / gün batımı, gün doğumu
yel değirmeni, tuz değirmeni / zeytin, zeytin dalı, fındık dalı / çiçek, çiçek buketi, çiçek sepeti
sandık, hazine sandığı, define sandığı / gemi, korsan gemisi, viking gemisi / sihirli değnek, kayakçı sopası
tahta, kara tahta, ders saati / kalem, kurşun kalem, kurşun asker / sulu boya, kuru boya
pasta, doğum günü, düğün günü, düğün pastası, çilek pastası / muz, muz kabuğu, nar kabuğu
mısır, patlamış mısır, kızarmış tavuk / portakal, portakal suyu, greyfurt suyu
patates, patates kızartması, karides kızartması / balon, sıcak hava balonu, doğum günü balonu
saç kurutma makinesi, saç düzleme makinesi, çim biçme makinesi, saç kesme makinesi
`;

const groups = GROUPS.trim()
  .split(/ \/ |\n/)
  .map((group) => group.split(', '));

/** What a drawing of this word could be taken for, from its first lines to its last. */
export const lookalikesOf = (word: string): string[] =>
  [...new Set(groups.filter((group) => group.includes(word)).flat())].filter((other) => other !== word);

/** Whether this is a part of a longer word that people see first: in a köpek balığı a balık. */
export const isHalf = (part: string, word: string): boolean =>
  lookalikesOf(word).includes(part) &&
  // Before an ending a last letter may soften.
  word.split(' ').some((one) => one !== word && one.startsWith(part.replace(/[çkpt]$/, '')));
