/**
 * The words to draw. Each one should be widely known, recognizable from a few lines, and harmless at a table of
 * strangers. They are spelt as in a dictionary, in lower case and without circumflexes.
 */
const words = (text: string): readonly string[] => text.trim().split(/,\s+/);

/** Words that a child can draw */
export const EASY_WORDS = words(`
elma, armut, muz, çilek, kiraz, üzüm, karpuz, kavun, portakal, mandalina, limon, şeftali, kayısı, erik, incir, nar,
ananas, kivi, ceviz, fındık, zeytin, domates, salatalık, biber, patlıcan, havuç, soğan, sarımsak, patates, mısır,
bezelye, kabak, marul, mantar, lahana, turp, ekmek, simit, peynir, yumurta, pasta, kek, kurabiye, dondurma, çikolata,
şeker, bal, pizza, hamburger, makarna, pilav, çorba, köfte, lahmacun, döner, baklava, lokum, çay, kahve, süt, ayran, su,
tost, sandviç, börek, kedi, köpek, kuş, balık, at, eşek, inek, koyun, keçi, kuzu, tavuk, horoz, civciv, ördek, kaz,
hindi, tavşan, fare, sincap, kirpi, ayı, aslan, kaplan, fil, zürafa, zebra, maymun, timsah, yılan, kaplumbağa, kurbağa,
penguen, balina, yunus, ahtapot, yengeç, salyangoz, arı, kelebek, karınca, örümcek, deve, kanguru, panda, geyik, tilki,
kurt, baykuş, kartal, papağan, leylek, güvercin, martı, sinek, solucan, tırtıl, akrep, yarasa, dinozor, ejderha, göz,
kulak, burun, ağız, dil, diş, el, ayak, kol, bacak, parmak, saç, kaş, kirpik, sakal, bıyık, dudak, kalp, kemik, kapı,
pencere, masa, sandalye, koltuk, yatak, yastık, yorgan, halı, perde, lamba, mum, ampul, ayna, saat, vazo, saksı,
buzdolabı, fırın, tencere, tava, tabak, bardak, fincan, kaşık, çatal, çaydanlık, şişe, kavanoz, kova, süpürge, ütü,
merdiven, anahtar, kilit, çekiç, testere, çivi, musluk, küvet, sabun, havlu, tarak, makas, iğne, düğme, ip, kutu, sepet,
telefon, televizyon, bilgisayar, kamera, klavye, dolap, fener, kibrit, mandal, kürek, kalem, kitap, defter, silgi,
cetvel, fırça, harita, zarf, mektup, gazete, çanta, şapka, gömlek, pantolon, elbise, etek, ceket, kazak, çorap,
ayakkabı, terlik, çizme, eldiven, atkı, kravat, papyon, kemer, gözlük, kolye, küpe, yüzük, taç, şemsiye, cüzdan, mayo,
güneş, ay, yıldız, bulut, yağmur, kar, şimşek, gökkuşağı, dağ, deniz, göl, nehir, ada, ağaç, çiçek, yaprak, gül, lale,
papatya, kaktüs, ayçiçeği, çimen, orman, taş, ateş, dünya, dalga, palmiye, araba, otobüs, kamyon, tren, uçak,
helikopter, gemi, bisiklet, motosiklet, traktör, taksi, roket, balon, kayık, ambulans, denizaltı, paraşüt, kızak,
kaykay, tekerlek, top, uçurtma, gitar, davul, piyano, keman, flüt, salıncak, kaydırak, zar, kukla, robot, bebek, ev,
okul, cami, kale, köprü, kule, hastane, çadır, kulübe, apartman, piramit, çit, çeşme, doktor, polis, aşçı, öğretmen,
kral, kraliçe, prenses, korsan, palyaço, cadı, hayalet, astronot, melek, kovboy, uzaylı, hediye, bayrak, para, madalya,
kupa, çapa, ok, maske, dürbün, mıknatıs, bavul
`);

/** Words that take some thought to draw */
export const HARD_WORDS = words(`
avukat, mimar, terzi, marangoz, kuaför, eczacı, dişçi, kasap, manav, fırıncı, veteriner, ressam, balerin, sihirbaz,
cambaz, dalgıç, madenci, kaptan, dedektif, casus, hakem, kaleci, boksör, güreşçi, çoban, bahçıvan, tamirci, simitçi,
şarkıcı, bekçi, turist, damat, gelin, yüzücü, fotoğrafçı, postacı, itfaiyeci, bukalemun, gergedan, kunduz, leopar,
pelikan, ağaçkakan, kırlangıç, kanarya, ıstakoz, midye, hamsi, çekirge, sivrisinek, mamut, yanardağ, mağara, çöl,
uçurum, hortum, gölge, bataklık, kuyu, baraj, tünel, gezegen, yosun, yonca, sarmaşık, kozalak, tırmık, matkap, kerpeten,
oklava, rende, süzgeç, kepçe, huni, tuzluk, termos, semaver, cezve, mangal, kürdan, pipet, mikser, faraş, hamak,
şezlong, pasaport, takvim, sözlük, karne, diploma, rozet, tespih, parfüm, hoparlör, mikrofon, kulaklık, anten, uydu,
avize, şömine, baca, balkon, kaldırım, tabela, büyüteç, mikroskop, teleskop, termometre, pusula, akordeon, klarnet,
saksafon, ney, zurna, darbuka, kemençe, mızıka, gelinlik, pelerin, kask, zırh, peruk, bornoz, fermuar, piknik, konser,
tiyatro, sinema, sirk, kütüphane, eczane, saray, labirent, heykel, hamam, lunapark, atlıkarınca, trambolin, teleferik,
asansör, gökdelen, yapboz, saklambaç, seksek, halay, halter, sörf, golf, bilardo, karate, maraton, vinç, dozer, karavan,
limuzin, feribot, fayton, mantı, menemen, gözleme, turşu, kumpir, limonata, dev, korkuluk, zombi, kardan adam,
deniz feneri, deniz kızı, deniz kabuğu, deniz gözlüğü, köpek balığı, kutup ayısı, uğur böceği, ateş böceği, deve kuşu,
tavus kuşu, muhabbet kuşu, kuş yuvası, kuş kafesi, örümcek ağı, arı kovanı, köpek kulübesi, çoban köpeği, deve kervanı,
dönme dolap, hız treni, çarpışan araba, su kaydırağı, yüzme havuzu, can simidi, can yeleği, kum kalesi, plaj topu,
atlama ipi, halat çekme, oyuncak ayı, satranç tahtası, tenis raketi, masa tenisi, futbol sahası, boks eldiveni,
altın madalya, kırmızı kart, buz pateni, diş fırçası, diş macunu, saç tokası, tırnak makası, yara bandı, duş başlığı,
çamaşır makinesi, bulaşık makinesi, dikiş makinesi, hesap makinesi, fotoğraf makinesi, elektrik süpürgesi,
tost makinesi, uzaktan kumanda, cep telefonu, güvenlik kamerası, telefon kulübesi, el feneri, el arabası, masa lambası,
sokak lambası, kol saati, duvar saati, kum saati, çalar saat, güneş gözlüğü, çöp kutusu, posta kutusu, alet çantası,
sırt çantası, bahçe hortumu, trafik lambası, trafik polisi, yaya geçidi, otobüs durağı, benzin istasyonu, tren rayı,
yürüyen merdiven, alışveriş arabası, bebek arabası, yarış arabası, at arabası, gelin arabası, çöp kamyonu,
tekerlekli sandalye, yangın tüpü, uçan daire, uçan halı, uzay gemisi, güneş sistemi, kuyruklu yıldız, kar tanesi,
kar topu, gün batımı, yağmur damlası, buz dağı, kamp ateşi, uyku tulumu, yel değirmeni, çam ağacı, ağaç ev, zeytin dalı,
çiçek buketi, hazine haritası, hazine sandığı, korsan gemisi, cadı süpürgesi, sihirli değnek, sihirli lamba, kara tahta,
kurşun kalem, sulu boya, boya fırçası, doğum günü, hediye paketi, nazar boncuğu, muz kabuğu, patlamış mısır,
elma şekeri, düğün pastası, portakal suyu, çay bardağı, balık ekmek, patates kızartması, sahanda yumurta, şiş kebap,
dondurma külahı, sıcak hava balonu, saç kurutma makinesi, çim biçme makinesi
`);
