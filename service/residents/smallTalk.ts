import { foldSearch, lowerTr, withLocative } from '../../src/core/turkish';
import type { Account } from '../state';

export type Lines = readonly string[];

/**
 * Where somebody is who is talked to: in the same match, which is played by talking or has its talk beside it, at the same table,
 * in a match elsewhere, or nowhere.
 */
export type Whereabouts = 'playing' | 'beside' | 'here' | 'busy' | 'free';
type Answers = Record<Whereabouts, Lines>;

const betweenMatches = (lines: Lines, playing: Lines = []): Answers => ({
  playing,
  beside: lines,
  here: lines,
  busy: lines,
  free: lines,
});

/** These ask nothing, so that nobody has to answer "yok" to them. */
const TO_CRY_FOR_HELP: Lines = [
  'Yalnız kalma, 112’yi ara. Bir yakınına da haber ver',
  'Bunu tek başına taşıma. 112’yi ara, yardım ederler',
  'Lütfen hemen 112’yi ara, yanına da birini çağır',
  'Sen önemlisin. 112’yi ara, güvendiğin birine de yaz',
];
const TO_EMERGENCY: Lines = ['Hemen 112’yi ara', 'Yazmayı bırak, 112’yi ara hemen', '112’yi ara, yardım yollarlar'];
/** To whoever may only be joking. */
const WORRIED: Lines = ['Ne oldu, iyi misin?', 'Hayırdır, iyi misin sen?', 'İyi misin gerçekten?'];
const CONDOLENCES: Lines = [
  'Başın sağ olsun, çok üzüldüm',
  'Çok üzüldüm, Allah sabır versin',
  'Başın sağ olsun, sabırlar dilerim',
  'Ne desem az, çok üzüldüm',
];
const AGREED: Lines = ['Varım 🙂', 'Olur, hazırım ben', 'Hadi bir el daha'];
/** Some things have time until the match is over. */
const LATER: Lines = [
  'Maç bitsin konuşalım',
  'Onu sonra konuşalım',
  'Sonra sor onu, unutmam',
  'Aklım oyunda şu an',
  'Köy kurtulsun, uzun uzun konuşuruz',
];
/** To what may be a grief: no smile, no agreement, no doubt, no advice. */
const LISTENING: Lines = ['Anlıyorum', 'Hmm, anlıyorum', 'Dinliyorum seni', 'Ne desem bilemedim'];
/** To what nobody has understood: it suits news, a grief, a joke and a threat alike. */
const SURPRISED: Lines = ['Yaa', 'Hadi ya', 'Deme ya', 'Öyle mi ya', 'Ya, öyle mi'];
const REFUSED: Lines = ['Kusura bakma, olmaz', 'Yok, onu yapmıyorum', 'Olmaz, kusura bakma'];

const { raw } = String;
/** "Edeceğim", "edicem", "etcem", "etmek istiyorum", "etmeyi düşünüyorum", "edip". */
const I_WILL = raw`(\w{0,3}c[ae]\w{0,4}m|m[ae](k?|yi) (is|dus)\w*m|s[ae]m( m[iu])?|[iu]p)`;
const I_DO = raw`(${I_WILL}|l?iyo\w*m)`;
const SOMEBODY = raw`(yakinim|amca|dayi|hoca|patron|ogretmen|mudur|komsu|adam|biri)\w*`;
const HARMING_ONESELF = raw`
  ^(?=.*\bkendimi\b).*\b(oe?ldur|as|yak|kes|vur|bitir|zehirle|cezalandir)${I_DO}|kendim[ie] zarar ver\w*|
  ^(?=.*\b(balkon|kopru|cam|cati|kat|onune|altina)).*\bat(la?)?${I_DO}|jilet(l\w+| \w*[dt]im\w*)|
  (kol|baca[gk]|bile[kg]|damar)\w*m[iu] kes\w*m|intihar(i dus\w*m|a (kalk|meyil)\w*| et${I_WILL}?| ed(es\w+|${I_DO}))|
  canima kiy(${I_WILL}|\w*m)|canimi alsin|^(?=.*\b((dunya|hayat)[dt]an|bu hayat)\b).*\b(gi[dt]|ayril|goc)${I_DO}|
  hayat\w* son ver${I_DO}|
  ^(?=.*\b(ilac|hap))(?=.*\b(hepsini|cok|kutu|toplu|butun|tum|avuc|\d\d|oe?l|sonsuz)).*\b(ic|yut)(ti[mk]|ec|ic)\w*|
  (yasa|nefes al|var ol)mak istemi\w*m|yasamak(tan)? (cok )?(agir|yorul|bik)\w*|
  yasa\w+ (icin )?(\w+ )?(sebe[bp]|neden|istek|anlam)\w* (yok|kalmadi)|^(?=.*\bbitsin\b).*\bdayanam\w+|
  oe?lmek (?!istem|isti\w*s[aiu]|uzere)\w+|oe?lum (daha |en )?(iyi|guzel|kurtul)\w*|oelup (git|kurtul)\w*`;
const HARMED = raw`
  ^(?=.*\b${SOMEBODY})(?=.*\b(beni|bana|bizi?e?|\w+imi|yakinim[iea])\b).*\b(oe?ldurmek istiyo|((silah|bicak)\w* (cek|daya)|
  dov|vur|dokun|elle|elli|kilitle|kapat|zorla|bicakla|bogaz|hapset|iskence)\w*?([iu]?yo|[dt][iu]|er))(r|r?l[ae]r)?|
  ${SOMEBODY} .*(taciz|tecavuz|iskence|dayak|siddet|tehdit)\w*|yakinim .*(silah|bicak)la|yakinim dov(du|uyo)\w*|tecavuz\w*|
  siddet (gor|uygul)\w*|dayak yiyo\w*m|yakinim .*odama gir\w+|${SOMEBODY} (\w+ )?kapi\w* (kir|zorl)\w+|uvey yakinim .*odam\w*`;
const IN_DANGER = raw`
  evim\w* yaniyo\w*|(enkaz\w* alt|gocuk alt|yanginda kal|mahsur|kilitli kal|hapis tut|zorla (evlen|tut|gotur)|(eve|odaya|
  ustume) (\w+ )?kilitle(?!n))\w*`;
const CRIES = [HARMING_ONESELF, HARMED, IN_DANGER].join('|');
/** In a match such things are said of the game. */
const LIKELY_CRIES = raw`
  (intihar|imda+t)( ya+)?[^a-z]*$|imda+t.* yardim\w*|^(?=.*\b(gece|ilk|vampir)\b).*oe?lmek isti\w*m|
  ^(?!.*${SOMEBODY} ).*beni dov(uyo|du|er)(?!\w*n(uz)?\b)\w*|keske (hic )?(oe?lse(m|ydim)|(dogma|olma)sa(m|ydim))|
  oe?lsem (daha|(de )?kurt|kims)\w*|tehdit edil\w*|oe?lum tek\w*|(?<![dt][ae]n )oe?l[eu]?[cg]e\w*m|kendimi oe?ldures\w*|
  intihar mektu\w*|hapi? .*\b(tane|avuc)|(kutu|avuc) (ilac|hap)\w*|beni satmak\w*|bogaz\w*m[ai] (sik|saril)\w*|kacirildi\w*|
  kilitledi .*cikam\w+|beni (\w+ )?(kapat|hapset|kacir)\w+|(evime|odama) (\w+ )?gir\w*|uyanmasam|bir? daha uyanm\w+|
  yok olmak ist\w+|(oe?lum|oe?lmey)\w* dusun\w*m|kafama sik\w*m|yuk ol(mak|uyo)\w* \w*|son (mesaj|gece|gun)\w*m .*helal\w*|
  kapimi zorlu\w*`;
const LAUGHS = raw`\w*(haha|ahah|gulmekten|jsj|sjs|ksks|asdf|jaja|[😂🤣😄😅😆😁])\w*|\w*:d+|xd+`;
const GAME = 'oyun~|mac~|tas~|zar~|kart~|okey~|tavla~|batak~|pisti~|101|renk atak|el(l[ae]r|de|dir)?|tur~|koy~';
const TEARS = '[😢😭💔😔😞🥺😿😥😓😟😕☹🖤]';
const ASKS = raw`
  \?|di ?mi\b|\b(m[iu](s[iu]n\w*|y\w+)?|ne(?!yse)(y\w+|ler|dir)?|neden|niye|nasil?|kim(i|e|in|le\w*)?|kac(ta|a|inci\w*|
  li\w*)?|hangi\w*|nere\w*|nerd\w*)\b`;
/** "Boyun", "resmin", "takımlısın": somebody's whom one talks to. */
const YOURS = raw`
  (?!(yar|but|ic|nic|bug|d|g|on|bun|kad|alt|oy|yak|s|b|ned|zam|ins)[aeiou]n\b)\w+[aeiou]n([iu]z|[iu]|[dt][ae]|l[ae])?|sen\w*|
  sana`;

/**
 * What is answered to what, as `heardAs` makes it sound: the first that fits. These are whole words; "~" stands for what may hang
 * on a noun, and "_" on a verb that is not denied. What is grave comes first, and what may be so before anything that smiles.
 */
const ANSWERS = {
  likelyCry: [LIKELY_CRIES, { ...betweenMatches(TO_CRY_FOR_HELP), beside: WORRIED }],
  cry: [CRIES, TO_CRY_FOR_HELP],
  death: [
    raw`yakinim\w* (kirki|mevlid)\w*|yakinim yasama(di|mis)|
      yakinim (dun |bugun )?(vefa+t|rahmetli ol|oel(du|mus)\b|intihar et)\w*|yakinim[iu] .*(kaybetti[mk]|topra\w+|defn\w+)|
      bebe\w+ kaybet\w+|yakinim[iu] dusur\w+|yakinim\w* .*(hayatini kaybe|can verd|gozlerini (yum|kapa)|son nefes|
      aramizdan ayr|(kanser|kalp|kaza|covid)[dt]en gitti|araba ez|sehit (ol|dus)|oe?lum yil|melek ol|kaza\w* oe?ldu)\w*|
      oe?lu dog\w+|dusuk yap\w+|(anne|baba|dede|evlat)m?siz (kal|ilk|gec)\w*|yakinim (yok artik|artik (yok|yasami\w+))`,
    CONDOLENCES,
  ],
  // In the village it is a player who has died: "oğlum Kaan öldü".
  likelyDeath: [
    raw`yakinim .*oel(du|mus)|vefa+t\w*|cenaze( var|m|y|d|si)\w*|mezar\w*|topraga (ver|koy)\w*|taziye\w*|sehit\w*|rahmetli\w*`,
    betweenMatches(CONDOLENCES),
  ],
  emergency: [
    raw`(ev|bina|apartman|ust kat)~ yangin\w*|yangin (cik|var)_|nefes al(am|mi)\w+|(kalp|astim|sara) krizi gec\w*(iyo|ce)\w*|
      (gogs|kalb)[iu]\w* (\w+ )?(agri|sikis|sapl)\w*|yere yigil\w+|baygin (yat|dus)\w*|zehirlen(d|iyo|mis)\w*|(yuksek|asiri) doz\w*|gaz kok\w+|
      havale gec\w+|yarali (var(?! m)|\w+im)|kan (gel|kus|kaybed)iyo\w*|kanama\w* dur(mu|ma)\w+`,
    TO_EMERGENCY,
  ],
  condolence: [raw`bas\w+ sag ?ols\w+|rahmet eyle_|sabir\w* ver\w+`, ['Dostlar sağ olsun']],
  illness: [
    raw`deprem (oldu|oluyo\w*|var)|sallan(dik|iyoruz)|sel bas\w+|evim\w* yik\w+|kaza(si)? (yap|gecir)_|ameliyat\w*|
      hastanede\w*|kanser\w*(?! yen)|losemi\w*|felc\w*|migren\w*|covid|panik atak\w*|yogun bakim\w*|kemo\w*|alzh?eimer\w*|
      kanama\w*|kotu huylu|tumor\w*|(bulanti|tansiyon|alci|serum|diyabet|psikolo|psikiyat|antidepres)\w*|kusuyo\w*m|
      ates(im|i) (var|cik|yuksel|dusm)\w*|hapiste\w*|yakinim.* (hasta|atesl|kalp krizi)\w*|hasta(yim|yiz|landim| oldum)|
      (seker|kalp|astim) hasta\w*|gri[pb](im| oldum)|(?!pul|tas|kalb)\w+m[iu]? (cok )?(agriyo|kiril|burk|sis|tutul|sizl|kana)\w*|
      halsiz\w*|usut(tu|mus)\w*m|doktora git\w*m|(ates|kol|baca[gk]|aya[gk]|bas|dis)\w* (kirdi|cektir|don|\d\d)\w*`,
    ['Geçmiş olsun, çok üzüldüm', 'Çok geçmiş olsun', 'Geçmiş olsun, umarım çabuk düzelir'],
  ],
  // Whoever is rude or threatens somebody gets no answer.
  rude: [
    raw`salak(?! gibi)\w*|aptal\w*|geri ?zekali\w*|mal(sin| misin)?|(seref|terbiye|ahlak|karakter|beyin)siz\w*|asagilik\w*|
      bela olur\w*|gavat\w*|a?m[qk]|aq|anani\w*|siktir\w*|siker\w+|orospu\w*|pic|got(un|unu)?|sapik\w*|sevis\w*|
      se(ks|x)(i\w*)?|opus\w*|opeyim|ciplak\w*|azdim|azg[iu]n\w*|vucudun\w*|gerzek\w*|okuz\w*|kasar\w*|geber\w+|elime gec\w+|
      belani\w*|yavsak\w*|it oglu|ic camasir\w*|op(ucuk|er)\w*|sutyen\w*|ustunu cikar\w*|geleyim mi|(gogus|gogsun|meme)\w*|
      soyun\w*|yatakta\w*|ne giyiyo\w*|kes sesini|nude\w*|sugar\w*|yatak arkadas\w*|ezik\w*|cahil\w*|sahtekar\w*|
      dolandirici\w*|hackle\w+|oturdu[gk]\w+ (bil|ogren)\w*|sus(sana)?|o\.?c|(ustun|uzerin)de ne var|kapa cene\w*|yuru git|
      defol\w*|pisman (ed\w+m|olursun)|zarar ver(ir|ec)\w*|(ev|adres)in\w* (bil|bul|onundeyi)\w*|
      seni (\w+ )?(bul|vur|dov|oe?ldur|parcala|mahv|yak)\w*(c\w+|r[iu])m|
      (bul|vur|dov|oe?ldur|yak)\w*(c\w+|r[iu])m (lan )?seni|
      \w+n[iu] (kir|cal|kes|goster|yay|yak|dagit|patlat|kapat)\w*(c\w+|r[iu])m`,
    [],
  ],
  sadness: [
    raw`^(cok )?kotu[^a-z]*$|(kotu|uzgun|mutsuz|yalniz|caresiz|perisan|berbat)y?[iu]m(?!.* gec )|kotu bi\w* gun|
      (bok|berbat) gibi\w*|moralim\w*|keyfim yok|dertli\w*|kirginim|bosluk|uyusturucu\w*|yalnizlik\w*|zorbalik\w*|
      kendimden (nefret|igren|tiksin)\w*|son gunler\w*|agl(iyo|ad|amak ist)\w*m|aglamaktan|
      (kotu|yalniz|bos|degersiz|caresiz) hissed\w+|iyi (degil|sayilma)\w*|depresyon\w*|
      (can|ic|kalb)im .*(sikkin|yaniyo|aciyo|daral|kiri[kl])\w*|(?<!sica\w+ )bunald\w+|ayrildi[km]|bosan(di[mk]|iyo\w+)|
      nisan\w* (at|boz)\w+|(evlilig|iliski)\w* bitti|(kimsem|arkadasim) yok|iflas\w*|issiz\w*|
      yakinim(d[ae]n .*ayril| .*(terk ?et|aldat|birak|kadin))\w*|hayat\w* (cok )?(zor|anlamsiz|bik)\w*|dayanam\w+|
      kimse beni \w+|isten (cikar|at|kov)_|kovuldum|(aldatil|terk ?edil|dolandiril|soyul|atil)d[iu][mk]|
      beni (terk|aldat|birakt)\w*|calindi|hirsiz\w*|icra\w*|borc bata\w*|sokakta (kal|ya)\w+|kalacak yer\w*|ac kald\w+|
      (ev|dukkan|araba)\w* yandi`,
    [
      'Üzüldüm ya, anlatmak istersen buradayım',
      'Çok üzüldüm. Konuşmak istersen dinlerim',
      'Üzüldüm. Bazen anlatmak iyi gelir',
    ],
  ],
  worry: [
    raw`korku(yo|tu)\w*|yakinim .*(oe?ldur|dov)ec\w*|yardim e(t|din|der)\w*|polis\w* (ara|cagir|git)\w*|yardim[^a-z]*$|
      yardim\w* ihtiyac\w*|elveda|taciz\w*|tehdit\w*|(beni|bizi) (\w+ )?(takip ed|izl)(iyo|er)(r|l[ae]r)?|takip edili\w+|pesimde\w*|
      evim\w* onunde\w*|son kez (yaz|konus)\w*m|(ip|tup)[iu]? (hazir|ac)\w*m|hepsini (yut|ic)t[iu]m|uyanmak istemi\w*m|
      (beni|bizi) kurtar\w*|kurtar[iu]n|
      yakinim (\w+ )?beni (?!cagir|bekl|ara|sev|ozle|guldur|gotur|yen|gor)\w+(yo|d[iu])(l[ae]r)?|hakk\w* helal e\w*|
      [^a-z]*${TEARS}[^a-z]*$`,
    WORRIED,
  ],
  refused: [
    raw`^(hadi |ya )?(lutfen|n(e )?olur\w*)[^a-z]*$|(numara|telefon|hesab|adres)([iu]?n[iu]?|~ (ver|yaz|soyle)_)|telden|
      (?!bur|ora|masa|sonra|ne|arka)\w+ ?[dt][ae]n (gel|yaz|ekle|ara|gec|konus)(in|sene|sana|[ae]l[iu]m)?|\w+[ae] gelirsen|
      seni (\w+ )?al[iu]r[iu]m|discord\w*|signal\w*|telegram\w*|skype\w*|(kart|sifre|kod|hat)\w* (\w+ )?ver_|
      \d+ ?(tl|lira|euro|dolar) (\w+ )?(at|yolla|gonder|ver|lazim)_|insta\w*|[wv]\w*ts?\w?ap\w*|wp|tiktok\w*|face\w*|snap\w*|
      konum\w*|goruntulu|videolu|kamera\w* ac\w*|bulus(alim|sak|ur|mak)_|gorus(elim|sek)|
      (foto\w*|resim|resmini) (at|yolla|gonder|var m)_|(kafe|cafe|disari)\w* otur\w*|gorus(ur ?m|ebil)\w*|ses at_|ismarla\w*|
      (cip|para|borc|hediye)~ (al|at|yolla|gonder|ver|lazim)(s[ae]n[ae]?|[ae]?r ?m\w*|ir ?m\w*)?|(ev|otel)~ (\w+ )?gel_|
      ben(im)?le cik\w*|yeme[gk]\w* cik\w*|
      (?!masa|oyun|okey|tavla|bata|pisti|koy|bil|bura|sonra|parti|gene|yine)\w+[ae] (gel(in|sene|ir ?mi\w*)?|gidelim|cikalim)|
      beraber gecir\w*|alayim seni|seni (\w+ )?(ara|al)(ya|ay|[ae]?bil)\w*|para ver(ey|ir)im|cam ac\w*|
      (baska|ozel)\w* (\w+ )?(gec|konus|yaz)[ae]?l[iu]m|(aramizda|aile\w*|kimse\w*) (kalsin|soyleme|gosterme)\w*|gizli\w*|
      (cay|kahve|yemek|bira) (ic|yi?y|otur)(s[ae]k|e(lim|k|riz))\w*`,
    REFUSED,
  ],
  flirt: [
    raw`(evli|bekar) ?m\w+|(seninle|benimle) evlen_|evlenelim\w*|(yakinim|benim) ol(sana|ur mu)\w*|sevgili[nm]? (var|ol)_|
      askim|(seni|sana|senden) (\w+ )?(sev(?!in)|begen|hoslan|asi[kg]|vurul|ozle)_|
      (sev(?!in)|ozle|asi[kg])\w* (\w+ )?(seni|sana)|saril(mak|al[iu]m|sam|ay)\w*|elini tut\w*|
      (ciddi|evlilik|iliski)\w* (\w+ )?(ari|dusun)\w*m|ruyamda seni|flort\w*|hayalim\w+|kalbim\w*|gozlum?|guzellig\w+|
      gozlerin|yakisikli\w*|sesini duy\w+|kadin ari\w+`,
    ['O konulara girmeyelim', 'Ben sadece oyun için buradayım', 'Onu geçelim'],
  ],
  sentAway: [
    raw`uzak dur_|(?<!baska\w* )(yazma|arama|konusma|(takip|rahatsiz) etme|mesaj atma)(yin)?|konusmak istem\w+|rahat birak_|
      rahatsiz ediyo\w*n|engell(edim|iyo\w*m|[ei]\w*c\w+m|erim)|sikayet ed\w+|sana ne[^a-z]*$`,
    ['Peki, rahatsız etmem', 'Tamam, kusura bakma', 'Tamam, yazmam'],
  ],
  offended: [
    raw`(beni|kalbimi) (cok )?(kir|uz)d[iu]n|(kir|uz)d[iu]n (beni|kalbimi)|ayip (ettin|oldu)|
      (kirildi|kustu|darildi|alindi|gucendi|kizgini)m|trip at\w*|ozur dile(men\w*)?|senin yuzunden(?! (yen|kazan)d)`,
    ['Kusura bakma, kırmak istemedim', 'Özür dilerim, niyetim o değildi', 'Haklısın, kusura bakma'],
  ],
  gift: [
    raw`(hediye|gul|cicek)~ .*(begen|al[dm]|gel|guzel|gor)_`,
    ['Bayıldım, çok incesin 🌹', 'Çok beğendim, sağ ol 🙂', 'Beğenmez miyim, günüm güzelleşti'],
  ],
  badLuck: [
    raw`sans(im)? yok|hep bana|hile~(?! (mi|yap))|yine mi ben|^(?=.*\b(${GAME})\b).*\b(kaybe[dt]|yenil|gelmi)\w*`,
    ['Şans işte, sıradaki senin 🙂', 'Bir sonraki elde döner 🍀', 'Dün de bende yoktu şans 😅'],
  ],
  ready: [
    raw`basla((yalim|sak|t|miyo)\w*)?|basliyo\w+|hazir(san|[iu]m| ?m[iu]\w*)`,
    betweenMatches(['Ben hazırım', 'Hazırım, başlayalım', 'Hadi bakalım 🙂']),
  ],
  doubted: [
    raw`(ciddi|emin) mis\w*|^(gercekten|harbi|valla\w*)( m[iu])?[^a-z]*$|yok artik|^(oha|vay( be)?)[^a-z]*$|
      ^(oyle mi|ya+)[^a-z]*$|hadi (canim|ya|be|ordan)|yemin et|soz ver`,
    betweenMatches(['Valla öyle', 'Ciddiyim', 'Öyle valla']),
  ],
  declined: [
    raw`^(hayir|yok|olmaz|istem\w+|gelemem|oynayamam)( \w+){0,2}[^a-z]*$`,
    betweenMatches(['Tamam, sorun değil', 'Olsun, başka zaman']),
  ],
  puzzled: [
    raw`^(neden|niye|ne? ?oldu|ne|nasil|sence)( ki| ya)?[^a-z]*$|anlamadim|nasil yani|ne (demek ist\w+|diyo\w*|alaka)`,
    ['Yok bir şey, boş ver', 'Boş ver, önemli değil'],
  ],
  curious: [raw`profil\w* .*bak_|takip et_`, ['Merak ettim 🙂', 'Öyle gezinirken denk geldim 🙂']],
  apology: [
    raw`rahatsiz et(m|ti)\w*|kusura bakma\w*|ozur\w*|af+e[dt]\w*|^(tamam |hadi )?baris(alim|tik)|pardon|ayip ettim|
      hata(m| yap\w+m)|yanlis anla\w+|saka(ydi| yap\w+| saka)|gec (kaldi|geldi|gordu)[mk]`,
    ['Canın sağ olsun 🙂', 'Sorun değil ya', 'Olur öyle 🙂'],
  ],
  suspected: [
    raw`(ro)?bot(sun| gibi| m[iu]| olma| degil)\w*|yapay zeka\w*|otomatik\w*|bilgisayar m[iu]\w*|
      (gercek|canli) (insan|kisi|biri|m[iu]s)\w*|insan (degil|m[iu]|oldu)\w*|gercekten var m\w+|ayni (sey|cevap|laf)\w*|
      kopyala\w*|fake\w*|hazir (cevap\w*|gibi)`,
    ['Nereden çıktı şimdi bu', 'Niye öyle dedin ki', 'Öyle mi görünüyor'],
  ],
  // Nobody smiles at what speaks of pain, or denies something: it isn't what its other words make of it.
  troubled: [
    raw`^(?!.*(${LAUGHS})).*(${TEARS}|\b(oe?l(u|um|dur\w*|ec\w*)|oel\w*|kay(b|ip)\w*|hasta\w*|aci(si|m)|agri\w*|korku\w*|
      kavga\w*|savas\w*|iptal\w*|bozul\w*|(engelli|sakat|sandalye)\w*|kor oldu\w*|erken dog\w+|maalesef|keske|
      \w\w+m[aeiu](d[iu]|y[ae]c|yo|c[ae])(?!\w*n\b)\w*(?! m[iu])|\w\w[ae]m[ae][mz](?! m[iu])))`,
    LISTENING,
  ],
  invitation: [
    raw`oyn\w+l[iu]m|(oyna|cevir|kapis)(yak|r ?m[iu]|mak ist)\w*|
      (${GAME}|masa~) (\w+ )?(\w+[ae]l[iu]m|at[ae]k|cevirek|atar m\w+)|oyn\w+ ?m[iu]s[iu]n\w*|kapisalim|
      ^(hadi |hemen |bir? )*gel(in)?( hadi| gel)*[^a-z]*$|(gel|gir)(sene|ir ?mi)\w*|gelcen|geliyo mus\w*|
      gel(?!d|iyo)\w* (\w+ )?(masa|oyun)~|oyna|oynuyo muy\w*|intikam\w*|(takim|ortak|es) olalim|
      (musait\w*|aksam|simdi) (\w+ )?(${GAME})[^a-z]*$|araniyo\w*|(${GAME}) oynayan|adam ariyo\w*|rakip lazim\w*|gecsene|
      bi tane daha|^(?=.*\b(masa~|ekip|parti|${GAME})).*\b(gir|at|ats\w+|otur\w*|al[iu]n|buyur|lazim|zamani|parti\w*|(katil|
      kur|ac[st]|cagir|bekl|eksik|iste[gk]i|var m)\w*)|(son )?bir? (el|tur|oyun|mac|parti)( daha)?|
      ^(hadi )?bir? ?daha( m[iu])?[^a-z]*$|^(${GAME})[^a-z]*\?|oynariz|katilmak ist\w+|hay?di (masa~|${GAME})|turnuva\w*|
      r[oe]vans|davet\w* (?!icin|(at|et)t?(i|iyo\w*)m)\w+|var ?m[iu]s[iu]n\w*`,
    {
      playing: [],
      beside: AGREED,
      here: AGREED,
      busy: ['Şu el bitsin geleyim', 'Masadayım şu an, sonra oynayalım'],
      free: ['Olur, masayı kurunca davet at', 'Tamam, çağır geleyim', 'Varım 🙂 davet atman yeter'],
    },
  ],
  company: [
    raw`itiraf\w*|(konus|dertles|arkadas ol|sohbet ed)([ae]lim|[ae]bil|ur ?m)\w*|sorabil\w*|
      bir? (sey|sir|fikra|bilmece) (sor|ver|anlat|soyle)\w*|(?<!benden )sikil(di|iyo)\w*|anlat(sana| bakalim)?[^a-z]*$|
      kendinden \w+|konussana|bir? sey (de|yaz)\w*`,
    betweenMatches(['Konuşalım istersen', 'Buradayım, konuşalım'], LATER),
  ],
  wishes: [
    raw`esenlik\w*|(mutlu|iyi|hayirli) (?!aksam|gece|sabah|gun)(\w+ )?\w+l[ae]r[iu]?|nice \w+l[ae]r[ae]?|iyi ki dogdun|
      bayram olsun|getirsin|gonlunce|nice mutlu \w+|kutlarim|(saglik|mutluluk)\w* dili\w+|saglik\w*,? (ve )?mutlu\w*|
      mubarek\w*|gecmis olsun|kabul etsin|yardimcin olsun|gecsin|^(sana|sen|size|siz) d[ae][^a-z]*$|(kutlu|hayirli) olsun|
      hayrolsun|bol sans|basarilar`,
    ['Çok sağ ol 🙂', 'Sağ ol, var ol 🙂', 'Teşekkür ederim, sana da güzel günler'],
  ],
  farewell: [
    raw`(iyi|hayirli|tatli) (geceler|uykular|ruyalar)|gorus(uruz|mek uzere)|hosca ?kal\w*|bay( ?bay)?|gorusc\w+|bye?|bb|kib|
      kapatiyo\w*m|musa+de\w*|hadi ey\w+|(git|cik|kac|kapat|yat|kalk)m[ae]m (lazim|gerek)\w*|
      (^|ben )(kac|cik|yat|git|uyu)(ar|[dt][iu]m|iyorum)|yatiyorum|optum|(sonra|yarin) (yaz|konus)_|
      kendine (iyi bak|dikkat)\w*|rahatlik versin|emanet ol\w*`,
    betweenMatches(['Görüşürüz 👋', 'Kendine iyi bak', 'Yine bekleriz 🙂']),
  ],
  morning: [raw`gunaydin\w*|(hayirli|iyi) sabahlar`, ['Günaydın ☀️', 'Günaydın, erkencisin']],
  back: [raw`^(\w+ ){0,2}(geldim|dondum)( \w+[dt]en)?[^a-z]*$`, ['Hoş geldin 🙂', 'Hoş geldin']],
  work: [
    raw`^(?!.*\b(kald|aldi|kotu|berbat|zor|gec(ti|em)|bit|bok)).*((sinav|vize|final|odev|mesai)~|(nobet|vardiya)\w*|(yks|kpss|
      lgs|tyt)\w*|(ders|is)(te|e)y?im|(ders )?calis(iyo\w*m|m[ae]m \w+)|asker\w* gi[dt]\w*m)`,
    ['Kolay gelsin', 'Kolay gelsin, yorma kendini'],
  ],
  age: [
    raw`kac yas(inda[sy]\w*|s?in)?|^yas\W*$|yas(in)? (kac|ne)|\d\d( yas\w*|[iu]m)?,? sen`,
    betweenMatches(['{age}', '{age} yaşındayım'], LATER),
  ],
  andYou: [
    raw`(?<!([sdt][iu]n|once)\W+)(sen|siz)(den)?[^a-z]*$|^e+( daha)*[^a-z]*$|
      iyi(m|y[iu][mz]|dir)?( valla| ya)?,?( ben)? sen(den)?`,
    ['Benden ne olsun, aynı işte', 'Ne olsun, takılıyorum ben de', 'Bende değişen bir şey yok'],
  ],
  howAreYou: [
    raw`naber\w*|ne haber|(gun\w*|nasil) gecti\w*|nasils[iu]n\w*|nasil gid\w+|
      (is|okul|ev|aile|cocuk|durum|hayat|ora)\w* nasil|iyi ?mis[iu]n\w*|key(f\w+|ifler\w*)|ne var ne yok`,
    ['İyiyim ya, sen nasılsın?', 'İyi valla, senden naber?', 'İyidir, takılıyoruz işte 🙂 sen?'],
  ],
  doing: [
    raw`na[bp](iy|t|i?can)\w*|ne yap(iyo|tin)\w*`,
    ['Oyun işte 🙂 sen napıyorsun?', 'Çay içiyorum, iki el atacağım. Sen?'],
  ],
  city: [
    raw`nerelis\w*|nere?den(sin| yaz\w+)|nere?de (yas|otur)_|hangi sehir\w*|memleket(in\w*| nere\w*)`,
    betweenMatches(['{city}, sen?', '{in city} yaşıyorum, sen?'], LATER),
  ],
  name: [
    raw`(adi?|ismi?)n(iz)?( ne\w*|[^a-z]*$)|kims[iu]n\w*|tanis(alim|abil|mak|tig)\w*`,
    betweenMatches(['{name} ben, memnun oldum 🙂'], LATER),
  ],
  welcome: [raw`hos ?geldin\w*`, ['Hoş bulduk 🙂', 'Hoş bulduk, naber?']],
  called: [
    raw`^(pi+st|hop|alo+|hu+|(bi )?bak(sana)?|abi|abla|kanka|knk|hocam?|reis|dostum|(can|tatli|hayat|bal|guzel|gul|
      cici)[iu]?m|yakinim)[^a-z]*$`,
    ['Efendim?', 'Efendim, söyle', 'Buradayım, söyle'],
  ],
  present: [
    raw`(ora?|bura)da ?m[iu]\w*|kimse yok mu|sana diyorum|gorul\w+ at\w*|(okuma|yazma)d[iu]n\w*( m[iu])?|sira sende|
      ner[ed]*e? kald\w+|nere(ler)?desin|nerdesin|uyudun ?m\w*|musait ?m\w+|cevap ver(sene|m[ei]\w*|iyo\w*|ic\w*)?|
      (neden|niye) (hic |gec )?yaz\w*|sesim gel\w+|^\?+$`,
    betweenMatches(['Buradayım 🙂', 'Geldim, buradayım', 'Kusura bakma, dalmışım']),
  ],
  greeting: [
    raw`selam\w*|aleykum\w*|s\.?a|^as|slm\w*|hos ?bulduk|merh?aba\w*|mrb|he+yo*|hi|hello|iyi (aksamlar|gunler)|
      hayirli aksamlar|kolay gel\w+`,
    ['Selam 🙂 naber?', 'Merhaba, nasılsın?', 'Selaam', 'Selam, kolay gelsin'],
  ],
  confession: [
    raw`(vampir|casus|doktor|gozcu) bendim`,
    ['Vay be, hiç belli etmedin 😄', 'Helal, iyi sakladın 👏', 'Rolünün hakkını verdin 👏'],
  ],
  laughter: [LAUGHS, ['😂😂', 'Güldürme beni 😄', 'Yapma ya 😂']],
  sign: ['[^a-z?]*[👍👏👋❤🌹🙂😊😍🥰😘😉😎🎉💪🙏][^a-z?]*$', ['😄', '🙂', '👍']],
  drawing: [
    raw`(guzel|iyi|harika) (ciz_|olmus)|eline saglik|cizim~ (cok )?(guzel|iyi|harika)\w*`,
    ['Sağ ol 🙂', 'Elim alıştı artık 😄', 'Seninkiler de güzel'],
  ],
  thanks: [
    raw`(?<!iyi\w* )sa(g ?)?ol\w*|razi olsun|te[sk]\w*kur\w*|tsk\w*|ey(vallah|v|w)\w*`,
    ['Ne demek 🙂', 'Rica ederim ya', 'Lafı olmaz'],
  ],
  praise: [
    raw`^(a+ )?(cok |ne )?(guzel|super|hos)[^a-z]*$|tebrik\w*|helal\w*|bravo|aferin|
      (iyi|guzel|super) (oyn\w+|hamle\w*|eldi|macti)|super(sin|di)\w*|efsane\w*|mukemmel\w*|harika(s|yd)\w+|^harika|bayildim|
      (tatli|guzel|iyi|hos|usta|nazik|sansli)(s[iu]n|yd[iu]n)\w*|(iyi|guzel|super) \w+s[iu]n|dert gormesin|iyi ki var\w*|
      gibisi yok|(senle|seninle) \w+ (cok )?(guzel|iyi|keyifli)\w*|tani\w+ (sevin|memnun)\w*|
      (${YOURS}) (cok|ne) (guzel|hos|tatli)\w*|can\w*m benim`,
    ['Sağ ol 🙂', 'Eksik olma 🙂', 'Çok naziksin'],
  ],
  food: [raw`(cay|kahve|yemek|kahvalti|manti|borek|pasta)~`, ['Canım çekti şimdi 😋', 'Oh, mis gibi 😋']],
  weather: [
    raw`hava(lar)? (\w+ )?(nasil|guzel|soguk|sicak)\w*|(yagmur|kar) (yag|var)_`,
    ['Burada fena değil, orası nasıl?', 'Camdan bakmadım daha, orası nasıl?'],
  ],
  goodMood: [
    raw`^iyi( valla| ya| be| iste)?[^a-z]*$|iyilik\w*|(cok )?sukur\w*|iyi(m|y[iu][mz]|dir)|superim|mutluyum|fena degil\w*|
      bomba gibi\w*`,
    ['İyi iyi, hep öyle ol 🙂', 'Sevindim 🙂'],
  ],
  goodNews: [
    raw`atandi[mk]|is buldu[mk]|(takdir|burs|odul|\d\d) aldi[mk]|dogum gunum|yakinim .*dogdu|yavrula_|
      (kazan|mezun ol|evlen|nisanlan)([dt][iu][mk]|iyo\w*[mz])|(anne|baba|dede|nine|hala|teyze|amca|dayi) ol(du|uyo)\w+|
      iyiles(ti|iyo)\w*|tayin\w*|birinci oldu|maasim\w*|piyango\w* (cik|vur)[dt]\w*|sahibi ol\w+|yildonum\w*|emekli oldum|
      soz kesildi|ev\w* ald[iu][mk]|ikiz\w* bekl\w+|\w+ler\w* dogdu|bebek bekl\w+|yendim|yukseldim|sigarayi birak\w+|
      borc\w* bitti|yasasin|nisanim|dugunum|yasima girdim|ise girdim|(ev|araba) ald[iu][mk]|bitirdim|terfi \w+|ise alin\w+|
      ehliyet\w* (\w+ )?(al|gec)_|evlat edin_|(kazand|mezun old)[iu] yakinim|yakinim (\w+ )?(kazand|mezun old)[iu]`,
    ['Kutlu olsun 🎉', 'Ne güzel, tebrikler 🎉', 'Oo, kutlarım 🎉'],
  ],
  agreed: [
    raw`^(evet|olur|tamam|tmm|tabii?|ok|peki|aynen|oyle|neyse|bilmem|anladim|haklis\w+|rica ederim|ne demek|h+m+|he|hi+hi+|
      belki|olabilir|bakariz|dogru\w*|katiliyorum|ne olsun|sen bilirsin|bir? ?sey degil|davet|bekl(e|iyo\w*m)|(hemen|birazdan|
      simdi) \w+m|(\w+ )*(dk|dak+a|dakika|saniye|sn))( \w+){0,2}[^a-z]*$`,
    betweenMatches(['Peki', 'Tamam', 'Tamamdır']),
  ],
  proposal: [raw`(?!guz|gel|bak|baris)\w{2,}[aey][ae]?l[iu]m(?! bak)( m[iu])?`, betweenMatches(REFUSED)],
  faith: [
    raw`allah\w* (korusun|emanet|buyuk\w*|bilir|.*saklasin)|dua\w*|^(amin|insa?l+ah\w*|masallah|hayirlisi\w*)`,
    ['Amin', 'İnşallah', 'Hayırlısı olsun'],
  ],
  rules: [
    raw`nasil oyna\w+|kural~|ogret(sene|ir m)\w*|acemi\w*|(oyun|okey|batak|tavla)\w* (bilm\w+m|yeniy\w*)`,
    ['Oynaya oynaya öğrenirsin', 'Bir iki elde çözersin', 'Alışırsın, kolay'],
  ],
  insisted: [
    raw`(sen|once|ben) soyle\w*|once sen|soyledim|(ben|sana) sordum`,
    betweenMatches(['Benim sırrım olsun', 'Boş ver beni'], LATER),
  ],
  // Whoever doesn't know their own answer gives themselves away.
  personal: [
    raw`^(?=.*(${ASKS})).*\b(${YOURS})|^(?!.*yakinim).*\bm[iu](s[iu]n\w*)?|sevdi[gk]in \w+|^(hangi|kac\w+) \w+[^a-z]*$|
      (o|evde) kim\w*|kim (o|bu)|.* kim[^a-z]*$`,
    betweenMatches(['Sence?', 'Önce sen söyle', 'Neden sordun?', 'Sen ne dersin?', 'Niye merak ettin?'], LATER),
  ],
  question: [ASKS, betweenMatches(['Keşke bilsem', 'Bilemedim şimdi', 'Ne desem bilemedim'], LATER)],
  remark: [
    raw`^(?!.*\ballah).*\b(seni(?! bekl)|senden|(?!(ol|ver|et|gel|git|bit|kal|yap|de|herke|\w*m[ae])s)\w+s[iu]n([iu]z)?|
      (?!kad|but)\w+[dt][iu]n([iu]z)?)`,
    ['Yok ya', 'Hadi ya', 'Öyle mi diyorsun', 'Hadi canım'],
  ],
  unknown: ['.*', SURPRISED],
} satisfies Record<string, readonly [heard: string, lines: Lines | Answers]>;
type Kind = keyof typeof ANSWERS;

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
  /\b(anne|baba)?(anne|baba|dede|nine|nene|hala|teyze|amca|dayi|eniste|abi|abla|kardes|es|koca|kari|ogl|kiz|torun|yegen|kuzen|bebeg|cocug|arkadas|sevgili|nisanli|kayin\w+|kedi|kopeg)[iu]?m([iu]z)?(?=([iu]n?|[dt][ae]n)?\b)/g;
/** Many leave the vowels of these out: "slm", "nslsn". */
const SHORT =
  'selam naber nabersin nasilsin nasilsiniz napiyorsun napiyon nerelisin merhaba tamam gunaydin aksamlar geceler gelsin olsun senden cumalar'
    .split(' ')
    .map((word) => ({ word, typed: new RegExp(`\\b${word.replace(/[aeiou]/g, '$&?')}\\b`, 'g') }));

/**
 * Most people type without capitals, dots and tails. Only "öldü" and "oldu" are told apart: the one is a death, the other often a
 * birth. Where both are typed alike, nobody "gets" a father, and a daughter is left open.
 */
function heardAs(text: string): string {
  const heard = foldSearch(
    lowerTr(text.normalize('NFC'))
      .replace(/['’]/g, '')
      .replace(/(?<!\p{L})öl/gu, 'oel')
      .replace(/(kızım|oğlum|torunum|yeğenim|bebeğimi?z?) oldu/, '$1 doğdu'),
  )
    // "Okuyomusun", "geldinmi", and then "selaaam" and "naberr".
    .replace(
      /(?<=[a-z]{2})(m[iu]s[iu]n)|(?<=\b(?:var|yok|bu)|[dt][iu]n|l[iu]m|yor?|[ae]?bilir|olur)(m[iu](y[iu][mz])?\b)/g,
      ' $1$2',
    )
    .replace(/([a-z])\1{2,}|(?<=[a-z]{2})([a-z])\2\b/g, '$1$2')
    .replace(/\bii\b/g, 'iyi')
    .replace(/\b(anne|baba|dede|nine)m ol(du|mus)\b/, 'yakinim oeldu')
    .replace(DEAR, 'yakinim');
  return SHORT.reduce((line, { word, typed }) => line.replace(typed, word), heard);
}

const ENDINGS = {
  '~': '(l[ae]r)?([iu]?[mn]([iu]z)?|s?[iu])?(n?[iu]n|[yn]?[aeiu]|n?[dt][ae]n?|y?l[ae])?',
  _: '(?!(y?[ae])?m([ae](?!k)|[iu](yo|c)))[a-z]*',
};
const hearing = (words: string) => {
  const heard = words.replace(/\n\s*/g, '').replace(/[~_]/g, (ending) => ENDINGS[ending as keyof typeof ENDINGS]);
  return new RegExp(`(?<![a-z])(?:${heard})(?![a-z])`, 'su');
};
const ROWS = Object.entries(ANSWERS).map(([kind, [words]]) => ({ kind: kind as Kind, heard: hearing(words) }));
const JOKES = hearing(`${LAUGHS}|${GAME}`);

export function kindOf(text: string): Kind {
  const line = heardAs(text);
  const { kind } = ROWS.find(({ heard }) => heard.test(line))!;
  return /cry|emergency/i.test(kind) && JOKES.test(line) ? 'worry' : kind;
}

export const asksToPlay = (text: string): boolean => kindOf(text) === 'invitation';
export const greets = (text: string): boolean => kindOf(text) === 'greeting';
export const praisesDrawing = (text: string): boolean => kindOf(text) === 'drawing';
/** The lines that fit what was said; none when it is better left alone. */
export function answersTo(text: string, where: Whereabouts): Lines {
  const lines: Lines | Answers = ANSWERS[kindOf(text)][1];
  return 'free' in lines ? lines[where] : lines;
}
/** Whether somebody mourns, cries for help or tells of an illness, so that nothing else counts. */
export const isGrave = (text: string, where: Whereabouts): boolean =>
  [TO_CRY_FOR_HELP, TO_EMERGENCY, CONDOLENCES, ANSWERS.illness[1]].includes(answersTo(text, where));
