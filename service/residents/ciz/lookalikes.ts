/**
 * Groups of things that look alike while somebody draws them. Residents take wrong guesses from the groups of the right
 * word: the first one that fits if they see only a few lines, and the last one if they see more. Most of these guesses
 * have as many letters as that word. So keep the groups small, and put two words of the same length into the same group
 * only if they really look alike. Some groups contain a longer word and one part of it, such as "köpek balığı" and
 * "balık". Residents may guess that part first, as people do.
 */
const GROUPS = `
top, nar, erik, kivi, elma, dünya, balon, bilye, portakal, greyfurt, mandalina, basketbol, gezegen, jüpiter
simit, pizza, tabak, düğme, halka, çörek, kurabiye, lahmacun, tekerlek, can simidi, kek kalıbı
para, saat, ayna, pusula, çember, rozet, düğme, madalya, lolipop, altın madalya, gümüş madalya
tava, ayna, büyüteç, lolipop / ceviz, badem, limon
limon, mango, kavun, zeytin, fındık, kayısı, boncuk, yumurta, patates
turp, kalp, elma, yonca, çilek, yürek, domates, şeftali, patates / armut, kabak, gitar, keman, kemençe, bağlama
armut, incir, soğan, kabak, ampul, sarımsak, patlıcan / üzüm, küpe, inci, vişne, kiraz, balon / taç, dağ
dağ, çam, çadır, üçgen, külah, pizza / dağ, çöl, köy, ada, yanardağ, himalaya, buz dağı, kar dağı / taş, göl, ada
taç, diş, çit / külah, roket, mısır, biber, havuç / piramit, sandviç / piramit, uçurtma, baklava
kapı, halı, kart, zarf, kutu, kitap, perde, havlu, kilim, bayrak, yorgan, pencere, çerçeve, kırmızı kart, kırmızı halı
sabun, silgi, lokum, tuğla, peynir, sünger / ekmek, tuğla / piknik, yorgan / yastık, minder, yorgan
ip, su, yılan, nehir, dalga, şerit, kobra, solucan, makarna, atlama ipi, kovboy ipi / ay, ip, ok / ev, ok / ev, at
muz, kaş, yay / el, ot / gül, dal / saç, yün, çim / mum, ruj, tüp, kalem, roket, mermi, yangın tüpü, dalgıç tüpü
çivi, iğne, vida, kibrit, kürdan, mızrak / ney, dal, tüp, flüt, boru, pipet, zurna, kaval, kamış, klarnet, trompet
kemik, çubuk, halter, oklava, tokmak / çekiç, kürek, balta
raket, faraş, kürek, kepçe, kaşık, tenis raketi, sinek raketi / çimen, kirpi, yosun / çimen, tarak
anten, çatal, tarak, fırça, tırmık, dirgen, kirpik, diş fırçası, saç fırçası, çim tırmığı, boya fırçası, boru fırçası
çimen, orman, bahçe / anahtar, testere, fermuar / kulaklık, mıknatıs, salıncak
sandalye, salıncak, kaydırak, merdiven, su kaydırağı, ip merdiveni, tekerlekli sandalye, tekerlekli merdiven
merdiven, kaldırım, yürüyen merdiven, yürüyen kaldırım
çit, ray, tren, tank, gemi, tren rayı, tren yolu, hız treni, yük treni / bavul, radyo
kilit, sepet, çanta, bavul, alet çantası, sırt çantası, okul çantası / rende, kafes / radyo, ekran, fırın, dolap, robot
kazan, saksı, sepet, kova, kupa, fıçı / şapka, taksi, araba, kask, kaya, bere / davul, kazan, şapka, pasta
huni, şişe, kupa, vazo / cezve, testi, ibrik, güveç / bardak, termos, parfüm, tuzluk
bardak, sürahi, demlik, fincan, çay bardağı, gaz lambası / çay, süt, tas, kahve, ayran / bal, küp / kek, fes, tas
çorba, pilav, tabak / ağız, gemi, kase, hamak, küvet, kayık / küvet, havuz, yüzme havuzu, balık havuzu / çeşme, havuz
ütü, bot, tır / göz, ufo, arı / marul, bulut, koyun, beyin, peruk, sakal / kirpi, aslan, çiçek, güneş
lale, ateş, alev, kamp ateşi, odun ateşi / penguen, hayalet, kavanoz / pelerin, paraşüt, şemsiye
ahtapot, şemsiye, paraşüt / ahtapot, eldiven, boks eldiveni, spor ayakkabı / ahtapot, kalamar, hayalet
pelerin, hayalet / mantar, abajur, miğfer, kulübe / elbise, abajur, gömlek
palmiye, süpürge, fıskiye, cadı süpürgesi, çalı süpürgesi / papatya, pervane, kelebek / yarasa, bonbon, papyon, fiyonk
şeker, balık, elma şekeri, nane şekeri / şeker, mantı, bohça, düğüm / karpuz, mangal, sandal / ananas, kaktüs, meşale
kaktüs, parmak, şamdan / salatalık, denizaltı / bezelye, solucan, fasulye / tırtıl, tespih, boncuk / yıldız, yaprak
yıldız, pusula / lahana, yaprak, yelken / ekmek, çörek, köfte, somun, balık ekmek, köfte ekmek
mikrofon, teleskop, periskop / karanfil, mikrofon, dondurma, dondurma külahı, çikolata külahı / çikolata, labirent
hamburger, istiridye, gökkuşağı / döner, kebap, topaç, şiş kebap, şiş köfte / tost, pide, tost makinesi, yazı makinesi
pizza, börek / pasta, saray, doğum günü, düğün günü, düğün pastası, çilek pastası / baklava, gözleme / zar, küp, buz
kar, toz, tüy, kar tanesi, buz tanesi / top, kar topu, bez topu, plaj topu, oyun topu / maske, panda, koala
kedi, kurt, köpek, tilki, çakal, çoban köpeği, sokak köpeği / kedi, fare, maymun, kunduz, sincap, tavşan / ayı, dev
fok, fil, ayı, kutup ayısı, kutup kurdu, oyuncak ayı, oyuncak fil / inek, boğa, keçi / kuzu, keçi / koyun, mamut, bizon
leylek, zürafa / zürafa, leopar, kaplan / eşek, deve, zebra, geyik, zürafa, ceylan, alpaka, deve kervanı, atlı karınca
gergedan, köstebek / kurbağa, hamster / timsah, mandal, cımbız / timsah, iguana / kaplumbağa, karnabahar, kertenkele
kanguru, dinozor, ejderha / salyangoz, çaydanlık / salyangoz, bukalemun
kuş, kaz, serçe, martı, karga, ördek, kuş yuvası, kuş kafesi, kek kalıbı
kuş, deve kuşu, anka kuşu, tavus kuşu, kumru kuşu, muhabbet kuşu, güvercin kuşu / horoz, hindi, tavuk / ördek, tavuk
civciv, ponpon, bülbül / baykuş, dürbün, gözlük / baykuş, akbaba, kartal / penguen, kanarya, pelikan, papağan
güvercin, saksağan / ağaçkakan, kırlangıç, sinekkuşu / balık, yunus, hamsi, balina, levrek, köpek balığı, kılıç balığı
yengeç, uzaylı / yengeç, boksör / sinek, böcek, uğur böceği, ateş böceği / akrep, böcek
akrep, makas, pense, tırnak makası, berber makası / çekirge, karınca, örümcek, örümcek ağı, balıkçı ağı
ıstakoz, karides / arı, arı kovanı, kuş kafesi / helikopter, sivrisinek / martı, kanat, dudak, bıyık / sakal, bıyık
dudak, midye / kulak, midye, deniz kabuğu, ceviz kabuğu / burun, kanca, kulak / dil, nal / ayak, pati / kol, dal, ray
bacak, çizme, çorap, patik / ayakkabı, otomobil, kamyonet / kumpir, sandal, kaykay, terlik
masa, sıra, bank, masa tenisi, okul sırası / şezlong, karyola / koltuk, tabure, kanepe
kızak, beşik, yatak, divan, kamp yatağı, uyku tulumu
avize, fener, lamba, masa lambası, gece lambası, sokak lambası, bahçe lambası, sihirli lamba, sihirli ibrik
fener, el feneri, su borusu, deniz feneri, gözcü kulesi / buzdolabı, kütüphane / darbuka, semaver, tencere, düdüklü
musluk, baston, hortum, bahçe hortumu, bahçe musluğu / televizyon, bilgisayar, mikrodalga / tiyatro, pencere
pencere, asansör, kumanda, telefon, cep telefonu, oda telefonu, uzaktan kumanda, oyuncak telefon / sinema, kamera
kamera, telsiz, fotoğraf makinesi, güvenlik kamerası / klavye, sudoku / sudoku, seksek, döşeme / mızıka, klavye, piyano
cetvel, mızıka, mezura / harita, yapboz, hazine haritası, define haritası / cüzdan, ajanda, defter
gazete, mektup, takvim, ajanda, sözlük, defter / kitap, karne, dergi, albüm, pasaport, kitapçık / diploma, papirüs
pantolon, kerpeten / etek, mayo, şort / ceket, kazak, yelek, can yeleği, kot yeleği / gömlek, bornoz, kimono, tişört
atkı, pide, halı, uçan halı, ipek halı / kravat, hançer / kemer, şerit, tasma / halka, kolye, yüzük
yağmur, şimşek, yağmur damlası, petrol damlası / dalga, nehir, deniz
ağaç, çalı, meşe, çam ağacı, dut ağacı, ağaç ev, mini ev / ayçiçeği, karanfil
fayton, otobüs, kamyon, dolmuş, dozer, vagon, çöp kamyonu, yük kamyonu, otobüs durağı, dolmuş durağı / uçak, uydu, füze
bisiklet, otomobil, motosiklet, bisikletçi / ambulans, kamyonet / traktör, karavan, minibüs
feribot, limuzin, karavan, minibüs
araba, el arabası, at arabası, bebek arabası, pazar arabası, çarpışan araba, devrilen araba
araba, yarış arabası, gelin arabası, polis arabası, alışveriş arabası, alışveriş çantası / robot, kukla, bebek
bebek, gelin, melek / köşk, otel, cami, okul / köşk, sirk, cami, kale, kum kalesi, kum tepesi / kuyu, baca, kule
hastane, postane / köprü, tünel, baraj
kulübe, kilise, köpek kulübesi, bekçi kulübesi, telefon kulübesi, nöbetçi kulübesi / apartman, gökdelen
hakem, pilot, asker, bekçi, polis, trafik polisi, futbol hakemi / casus, zorro, dedektif, gazeteci
garson, avukat, eczacı, doktor / kuaför, berber / kral, vale, papa, aşçı / öğretmen, profesör
balerin, kraliçe, prenses / turist, kovboy, gezgin / kaptan, kovboy, korsan / palyaço, soytarı / cadı, nine, peri
uzaylı, dalgıç, astronot, kozmonot / dalgıç, sörfçü, yüzücü / kaleci, yüzücü, mahkum / mimar, çizer / ressam, boyacı
terzi, dişçi, kasap / dişçi, hasta / kasap, balta, bıçak / manav, pazar / marangoz, muslukçu / fırıncı, simitçi, pizzacı
simitçi, postacı, kargocu / veteriner, kedisever / sihirbaz, korkuluk / bahçıvan, korkuluk / cambaz, dansçı, dansöz
madenci, demirci, tamirci / güreşçi, ikizler / karate, boksör / çoban, çöpçü / şarkıcı, popstar / damat, papaz, müdür
fotoğrafçı, belgeselci / itfaiyeci, tesisatçı / mağara, hangar, şömine / uçurum, iskele, şelale / hortum, sarmal, girdap
gölge, çukur, insan / bataklık, akvaryum / sarmaşık, begonvil / kozalak, enginar / matkap, pergel, mikser
süzgeç, miğfer, kevgir / mangal, lavabo, ızgara / hoparlör, gramofon / çapa, olta / golf, olta, vinç
balkon, ızgara, vitrin / tabela, yelken, bayrak / mikroskop, projektör / termometre, dolmakalem / akordeon, radyatör
saksafon, denizatı / gelinlik, sabahlık / zırh, mont / zırh, kask / sinema, konser, miting / eczane, dükkan, market
heykel, manken / hamam, banyo, kubbe / lunapark, karnaval / atlıkarınca, salıncaklar / trambolin, jimnastik
teleferik, troleybüs / saklambaç, gizlenmek / halay, kavga, düğün / sörf, gemi, kano / bilardo, bowling
maraton, yürüyüş / menemen, kavurma / yumurta, sahanda yumurta, haşlama yumurta / turşu, reçel / turşu, biber
limonata, kalemlik / zombi, hasta, mumya / hediye, sandık, fiyonk, hediye paketi, hediye kutusu
kardan adam, lastik adam / deniz kızı, balık adam / gözlük, deniz gözlüğü, güneş gözlüğü, kayak gözlüğü
saat, kol saati, cep saati, kum saati, çalar saat, alarm zili / saat, duvar saati, güneş saati, dönme dolap, çarkı felek
halat çekme, kürek çekme / satranç tahtası, bulmaca dergisi / futbol sahası, basket sahası / buz pateni, kar kızağı
diş macunu, saç boyası / saç tokası, saç tarağı / yara bandı, koli bandı / duş başlığı, çay süzgeci
çamaşır makinesi, bulaşık makinesi, dikiş makinesi, kahve makinesi / hesap makinesi, çocuk telefonu
elektrik süpürgesi, elektrik kabloları / kutu, çöp kutusu, süt kutusu, posta kutusu, ekmek kutusu
lamba, trafik lambası, trafik levhası / yaya geçidi, tren geçidi / benzin istasyonu, otobüs istasyonu
uçan daire, uçan tabak / uzay gemisi, uzay roketi / güneş, güneş sistemi, nazar boncuğu, hedef tahtası
yıldız, kuyruklu yıldız, patlayan volkan / gün batımı, gün doğumu / yel değirmeni, tuz değirmeni
zeytin, zeytin dalı, fındık dalı / çiçek, çiçek buketi, çiçek sepeti / sandık, hazine sandığı, define sandığı
gemi, korsan gemisi, viking gemisi / sihirli değnek, kayakçı sopası / tahta, kara tahta, ders saati
kalem, kurşun kalem, kurşun asker / sulu boya, kuru boya / muz, muz kabuğu, nar kabuğu
mısır, patlamış mısır, kızarmış tavuk / portakal, portakal suyu, greyfurt suyu
patates, patates kızartması, karides kızartması / balon, sıcak hava balonu, doğum günü balonu
saç kurutma makinesi, saç düzleme makinesi, çim biçme makinesi, saç kesme makinesi
`;

/**
 * Both a line break and a slash with one space on each side end a group, so "tava, ayna, büyüteç,
 * lolipop / ceviz, badem, limon" becomes two groups. Words are compared exactly later, so a stray
 * space or a missing one after a comma would leave a word that matches nothing. Without the trim,
 * the line breaks next to the backticks would add groups holding just an empty string. The order
 * of the text survives: "limon" first yields "ceviz" and "badem", then "mango" and "kavun" from
 * the next line, so moving a group changes which guesses come first.
 */
const groups = GROUPS.trim()
  .split(/ \/ |\n/)
  .map((group) => group.split(', '));

/** Returns what a drawing of this word could be mistaken for, in the order of the groups. */
export const drawingLookalikesOf = (word: string): string[] =>
  [...new Set(groups.filter((group) => group.includes(word)).flat())].filter((other) => other !== word);

/** Whether this is the part of a longer word that people see first, such as "balık" in "köpek balığı". */
export const isHalfRightGuess = (part: string, word: string): boolean =>
  drawingLookalikesOf(word).includes(part) &&
  // The last letter of the part may have softened before a suffix, as in "can simidi" for "simit".
  word.split(' ').some((one) => one !== word && one.startsWith(part.replace(/[çkpt]$/, '')));
