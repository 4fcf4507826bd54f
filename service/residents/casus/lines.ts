/** Groups of similar places. */
const PLACE_GROUPS: Readonly<Record<string, string>> = {
  sea: 'vapur kizkulesi buyukada kadikoy ortakoy eminonu haydarpasa galatakoprusu bogazkoprusu plaj yolcugemisi korsangemisi',
  old: 'galatakulesi ayasofya topkapisarayi dolmabahce yerebatan muze',
  market: 'kapalicarsi misircarsisi supermarket',
  street: 'balat kadikoy ortakoy sultanahmet taksimmeydani istiklal eminonu',
  ride: 'vapur metrobus marmaray tramvay ucak tren',
  green: 'buyukada rumelihisari camlicatepesi gulhaneparki lalefestivali',
  show: 'sinema tiyatro sirk stadyum dugunsalonu',
  errand: 'hastane banka eczane berber firin',
  holiday: 'otel kayakmerkezi yolcugemisi',
  far: 'korsangemisi denizalti uzayistasyonu kutupistasyon',
};

/**
 * One group of interchangeable replies to a topic's question. Each object in the tables below is
 * also the key of its own set in `PLACES_BY_ANSWER`, so it has to be passed on by reference: a
 * copy made by spreading has equal content but isn't found there. The patterns are in lower case,
 * use no Turkish letters and have no flags, so /cocuk/ doesn't match “Çocuk” until the text has
 * been folded the same way. Folding matters for `\b` too, because a letter such as “ş” counts as a
 * word boundary there. Without a `g` flag, a pattern keeps no position between tests and can be
 * shared.
 */
export interface PlaceQuestionAnswer {
  /** The groups and single places that this answer fits. Anywhere else, it sounds like a spy's. */
  fits: string;
  /** Recognizes this answer in people's own words. */
  pattern: RegExp;
  /**
   * Wordings of this answer as a resident would type them. They needn't match `pattern`, which is
   * for people's words: “Kimi getirsem bana küser” belongs to the answer with
   * /kimse|istemem|gelmem/ but contains none of the three. So the pattern can't be used to find
   * the answer that a line came from. An answer can also be quoted inside a sentence, as “{words}”
   * in `ACCUSATION_LINES`, where a full stop at its end would read badly. All lines of one answer
   * share its `fits`, so a new line has to suit every place listed there, not just some of them.
   */
  lines: readonly string[];
}

/**
 * What both topic tables have in common. Only `CASUS_QUESTION_TOPICS` adds `questions`, so a topic
 * of this bare type can be recognized and answered but has no wording for asking it. Patterns of
 * different topics may match the same text. “gözünü kapatsan ne duyarsın?” is a question of the
 * topic with /duy/, yet once folded it also matches /\bgoz/ of a later topic. Try a changed
 * pattern against the other topics' `questions` and `typed` too. The `vague` lines are plain
 * strings without `fits`, so they have no entry in `PLACES_BY_ANSWER` and can't be passed to
 * `placesFittingAnswer`.
 */
export interface CasusQuestionTopic {
  /** Recognizes this question in people's own words. */
  pattern: RegExp;
  /** Examples of what people type. */
  typed: string;
  /** Answers that fit everywhere and give nothing away. */
  vague: readonly string[];
  /**
   * The answers overlap in two ways. One place may fit several: in the first topic, vapur is
   * listed by the first three answers and reaches the fourth through the group “ride”. One reply
   * may match several patterns: in the topic with /cocu/, “evet” matches the first two answers and
   * “hayir” the third and the fifth, so a match doesn't single out one answer. A place that no
   * answer of a topic lists, by itself or through a group, has only the `vague` lines left there.
   * A new place therefore has to be worked into the `fits` of each topic or into a group.
   */
  answers: readonly PlaceQuestionAnswer[];
}

/** The questions that the table suggests, in the same order, and how residents ask them. */
export const CASUS_QUESTION_TOPICS: readonly (CasusQuestionTopic & { questions: readonly string[] })[] = [
  {
    pattern: /\bkim(in|le(?!r\b)|i )/,
    typed: 'umut kiminle gidersin; kimle gelinir buraya; kimi getirirsin yanında',
    questions: ['buraya en çok kiminle gelirdin?', 'buraya kiminle gelinir?', 'kiminle gelmek güzel olur buraya?'],
    vague: ['Kim gelirse onunla', 'Seninle gelirdim 😄', 'O gün kim boşsa onunla'],
    answers: [
      {
        fits: 'street show green vapur kizkulesi galatakoprusu maraton lokanta sporsalonu hamam okul lunapark hayvanat plaj holiday tren korsangemisi',
        pattern: /arkadas|kanka|ekip|tayfa|dost|kuzen/,
        lines: ['Arkadaşlarla, kalabalık olunca güzel', 'Bizim tayfayı toplar gelirdim', 'Kankalarla, muhabbeti bol'],
      },
      {
        fits: 'market street old green show vapur kizkulesi lokanta hayvanat lunapark plaj holiday tren',
        pattern: /anne|baba|aile|cocuk|kardes|torun|bizimki|teyze/,
        lines: ['Annemle, çok sever böyle yerleri', 'Ailecek, herkese göre bir şey var', 'Bizimkilerle, çoluk çocuk'],
      },
      {
        fits: 'vapur kizkulesi galatakulesi yerebatan dolmabahce balat kadikoy ortakoy galatakoprusu green istiklal tramvay lokanta sinema tiyatro lunapark otel plaj yolcugemisi tren',
        pattern: /sevgili|esim|kocam|karim|nisanli|romantik|sevdig/,
        lines: ['Sevgilimle, tam baş başa kalmalık', 'Eşimle, şöyle romantik romantik', 'Sevdiceğimle, el ele 😄'],
      },
      {
        fits: 'ride bogazkoprusu haydarpasa errand supermarket okul kutuphane havaalani sporsalonu muze',
        pattern: /\btek|yalniz|kendim/,
        lines: ['Tek başıma, işimi görür çıkarım', 'Yalnız, kimseyi peşimden sürüklemem', 'Kendim, kimseyi bekleyemem'],
      },
      {
        fits: 'far hastane banka metrobus marmaray bogazkoprusu',
        pattern: /kimse|istemem|gelmem/,
        lines: ['Kimseyi ikna edemem ki 😄', 'Kimse gelmez, gelen de pişman olur', 'Kimi getirsem bana küser'],
      },
    ],
  },
  {
    pattern: /giy|kiyafet|\bustunde|ayakkabi/,
    typed: 'burda ne giyilir; beyza üstünde ne var; ayakkabıyla girilir mi beyza',
    questions: ['buraya gelirken ne giyersin?', 'üstüne ne giyip gelirsin buraya?', 'nasıl giyinmek lazım burada?'],
    vague: ['O gün ne denk gelirse', 'Siyah giyerim, her yere uyuyor 😄', 'Dolapta ütülü ne varsa'],
    answers: [
      {
        fits: 'kapalicarsi misircarsisi street green old galatakoprusu maraton hayvanat lunapark havaalani sporsalonu',
        pattern: /ayakkabi|spor|rahat|sort|terlik/,
        lines: ['Rahat ayakkabı, gerisi boş', 'Spor ayakkabı, ayaklarım şişiyor', 'Düz ayakkabı, topukluyla olmaz'],
      },
      {
        fits: 'vapur kizkulesi galatakulesi yerebatan galatakoprusu bogazkoprusu green stadyum kayakmerkezi korsangemisi kutupistasyon',
        pattern: /kalin|mont|hirka|ceket|kazak|atki|kaban|yagmurluk/,
        lines: ['Kalın bir şey, havası çarpar', 'Üstüme bir şey alırım, serin oluyor', 'Hırkasız gelme, üşütürsün'],
      },
      {
        fits: 'ayasofya sultanahmet topkapisarayi dolmabahce ortakoy muze okul banka otel lokanta tiyatro dugunsalonu yolcugemisi',
        pattern: /\bsik\b|gomlek|takim|elbise|duzgun|temiz|kravat|topuklu/,
        lines: ['Derli toplu, öyle salaş gelinmez', 'Özenirim, ayıp olmasın', 'Temiz pak, insan içine çıkıyorsun'],
      },
      {
        fits: 'ride market street green bogazkoprusu galatakoprusu haydarpasa errand okul sinema kutuphane stadyum lunapark sirk hayvanat havaalani',
        pattern: /fark etmez|ne varsa|esofman|normal|tisort|\bkot|siradan/,
        lines: ['Üstümde ne varsa, kim bakacak', 'Hiç özenmem, evden çıktığım gibi', 'Eşofman bile olur, kimse bakmaz'],
      },
      {
        fits: 'ayasofya sultanahmet maraton okul hamam sporsalonu dugunsalonu plaj kayakmerkezi far',
        pattern: /mayo|terlik|forma|uniforma|onluk|ozel|tulum|pestamal|kostum|kayak/,
        lines: ['Günlük kıyafetle olmuyor burada', 'Buranın kıyafeti ayrı 😄', 'Kendine göre kıyafeti var, sıkıyor'],
      },
    ],
  },
  {
    pattern: /kalabalik|yogun|dolu|igne|\byer (var|bul)|\bsigar/,
    typed: 'kalabalık mıdır; oturacak yer bulunur mu; şükrü kaç kişi sığar',
    questions: ['burası en çok ne zaman kalabalık?', 'burası ne zaman doluyor?', 'ne zaman iğne atsan yere düşmez?'],
    vague: ['Belli olmuyor ya, günü gününe uymuyor', 'Ben ne zaman gelsem 😄', 'Şansına bağlı biraz'],
    answers: [
      {
        fits: 'market street green old kizkulesi galatakoprusu vapur tramvay maraton berber hamam show lokanta hayvanat lunapark plaj kayakmerkezi otel',
        pattern: /hafta ?son|cumartesi|pazar\b/,
        lines: ['Hafta sonu, adım atamazsın', 'Hafta sonu gelme derim 😅', 'Hafta sonu oldu mu herkes burada'],
      },
      {
        fits: 'old sultanahmet kapalicarsi kizkulesi vapur buyukada bogazkoprusu holiday plaj hayvanat lunapark havaalani ucak tren',
        pattern: /tatil|bayram|\byaz|sezon/,
        lines: [
          'Tatil başladı mı yer bulamazsın',
          'Okullar kapanınca, herkes aynı anda geliyor',
          'Yaz tatilinde felaket',
        ],
      },
      {
        fits: 'vapur metrobus marmaray tramvay bogazkoprusu galatakoprusu haydarpasa eminonu kadikoy taksimmeydani okul firin sporsalonu tren',
        pattern: /sabah|cikis|mesai|trafik|hafta ?ici/,
        lines: ['Sabah bir, akşam bir', 'Mesai giriş çıkışında felaket', 'Sabah sekizde gör burayı 😅'],
      },
      {
        fits: 'metrobus marmaray bogazkoprusu haydarpasa hastane okul banka eczane havaalani tren',
        pattern: /pazartesi|hafta ?(ici|bas)|ogle|sabah|mesai/,
        lines: ['Pazartesi sabahı, herkes burada', 'Pazartesi gelme derim 😅', 'Hafta başında çekilmez'],
      },
      {
        fits: 'kadikoy ortakoy taksimmeydani istiklal galatakoprusu bogazkoprusu metrobus marmaray vapur tramvay lokanta show lunapark berber firin supermarket sporsalonu',
        pattern: /aksam|gece|karar/,
        lines: ['Akşam olunca dolar', 'Hava kararsın, gör kalabalığı', 'Akşama doğru, adım atacak yer kalmaz'],
      },
      {
        fits: 'far kutuphane eczane',
        pattern: /hic|nadir|\bbos|sakin|olmaz/,
        lines: ['Kalabalık olduğunu hiç görmedim', 'Kolay kolay dolmaz burası', 'Üç kişi gelse kalabalık sayılır 😄'],
      },
    ],
  },
  {
    pattern: /duy|\bses|kulag|bagir|gurultu/,
    typed: 'ne duyuyosun orda; burda bağırılır mı; sessiz mi burası',
    questions: ['en çok hangi sesi duyarsın burada?', 'gözünü kapatsan ne duyarsın?', 'burada kulağına ilk ne gelir?'],
    vague: ['Hiç dikkat etmedim valla', 'Kendi sesim, çok konuşuyorum 😄', 'Ne geleceği belli olmuyor'],
    answers: [
      {
        fits: 'vapur kizkulesi buyukada kadikoy ortakoy eminonu galatakoprusu rumelihisari yerebatan hamam plaj yolcugemisi korsangemisi denizalti',
        pattern: /\bsu\b|deniz|dalga|marti|damla/,
        lines: ['Su sesi, insanı dinlendiriyor', 'Kulak verirsen su sesi gelir', 'Suyun sesi, uykumu getiriyor 😄'],
      },
      {
        fits: 'market street vapur metrobus marmaray tramvay haydarpasa galatakoprusu maraton lalefestivali hastane okul lokanta sirk stadyum dugunsalonu hamam hayvanat lunapark plaj havaalani tren',
        pattern: /insan|konus|ugultu|bagir|satici|cocuk|kalabalik|gurultu/,
        lines: ['Uğultu, herkes bir ağızdan konuşuyor', 'Her kafadan bir ses çıkıyor', 'Bağıran çağıran eksik olmaz'],
      },
      {
        fits: 'ride eminonu galatakoprusu bogazkoprusu haydarpasa berber firin lunapark sporsalonu kayakmerkezi havaalani yolcugemisi denizalti uzayistasyonu kutupistasyon',
        pattern: /motor|makine|anons|tren|\bray|fren|korna|ucak|duduk|trafik/,
        lines: ['Makine sesi, alışıyorsun sonra', 'Motor gibi bir uğultu, hiç durmaz', 'Vın vın, kulağın çınlıyor'],
      },
      {
        fits: 'kadikoy ortakoy taksimmeydani istiklal maraton lalefestivali show sporsalonu lunapark lokanta otel plaj berber yolcugemisi',
        pattern: /muzik|sarki|davul|alkis|kahkaha|tezahurat/,
        lines: ['Müzik, yerinde duramazsın', 'Müzik, kahkaha, hepsi karışık', 'Hep bir müzik, insan mırıldanıyor'],
      },
      {
        fits: 'old kizkulesi green balat haydarpasa hastane banka otel kutuphane eczane kayakmerkezi denizalti uzayistasyonu kutupistasyon',
        pattern: /sessiz|sakin|\bkus|ruzgar|ayak|fisil|\byok/,
        lines: [
          'Pek ses olmaz, kendi nefesini duyarsın',
          'Sessiz, insan kendini dinliyor',
          'Fısıldasan duyulur, öyle sakin',
        ],
      },
    ],
  },
  {
    pattern: /cocu/,
    typed: 'çocukla gelinir mi; çocuk var mı orda',
    questions: ['çocukla gelinir mi buraya?', 'çocuğun olsa getirir miydin buraya?', 'burası çocuğa göre mi sence?'],
    vague: ['Çocuğuna göre değişir', 'Uslu duracaksa neden olmasın', 'Bazısı sever bazısı sevmez'],
    answers: [
      {
        fits: 'vapur tramvay kizkulesi green supermarket firin sinema sirk stadyum dugunsalonu hayvanat lunapark plaj holiday ucak tren korsangemisi uzayistasyonu',
        pattern: /evet|tabi|olur|bayil|sever|gel(in)?ir|getirir|eglen/,
        lines: ['Çocuk bayılır buraya', 'Tabii, bizimki çıkmak istemez', 'Çocuk burayı görsün bir daha eve dönmez 😄'],
      },
      {
        fits: 'market street vapur metrobus marmaray tramvay galatakulesi kizkulesi yerebatan green galatakoprusu haydarpasa maraton stadyum hayvanat lunapark plaj kayakmerkezi yolcugemisi havaalani tren',
        pattern: /evet|olur|dikkat|kaybol|\belin|gel(in)?ir|getirir/,
        lines: ['Olur ama elini hiç bırakmam', 'Olur da gözün hep üstünde olacak', 'Bir anda kaybolur, ödüm kopar'],
      },
      {
        fits: 'old kapalicarsi misircarsisi sultanahmet balat haydarpasa okul hastane banka lokanta tiyatro kutuphane berber eczane ucak tren',
        pattern: /sikil|hayir|\byok|gel(in)?me|getirme/,
        lines: ['Yarım saatte sıkılır, eve gidelim der', 'Çocuk burada pek eğlenmez', 'Sus, otur demekten yorulursun'],
      },
      {
        fits: 'okul lunapark hayvanat sirk',
        pattern: /dolu|zaten|kayn/,
        lines: ['Zaten çocuk dolu 😄', 'Çocuktan geçilmiyor ki', 'Çocuk sesi hiç eksik olmaz'],
      },
      {
        fits: 'metrobus marmaray bogazkoprusu maraton hastane banka hamam sporsalonu far',
        pattern: /hayir|\byok|asla|tehlike|olmaz|yasak|gel(in)?me|getirme/,
        lines: ['Yok ya, çocuk yeri değil', 'Yok, yazık çocuğa', 'Ben zor duruyorum, çocuk hiç duramaz'],
      },
    ],
  },
  {
    pattern: /ne kadar (kal|dur|vakit|zaman|sure)|kac (saat|gun|gece)\b/,
    typed: 'kaç gece kaldın; orda kaç gün kalınır sükrü; ne kadar kalırsın',
    questions: ['ne kadar kalmak isterdin burada?', 'kaç saat durursun burada?', 'burada ne kadar vakit geçirirsin?'],
    vague: ['Canım sıkılana kadar', 'Keyfime bağlı', 'Saate bakmam ben'],
    answers: [
      {
        fits: 'vapur metrobus marmaray tramvay galatakulesi kizkulesi yerebatan misircarsisi eminonu taksimmeydani galatakoprusu bogazkoprusu haydarpasa errand supermarket',
        // “Bir dakika” may only ask the others to wait, so it doesn't count as a duration.
        pattern: /(?<!\bbir? )(dakika|dk\b)|kisa|cabuk|hemen|\baz\b|yarim/,
        lines: ['Yarım saat yeter, fazlası fazla', 'Çok durmam, işim gücüm var', 'On dakika, bilemedin yirmi'],
      },
      {
        fits: 'vapur kapalicarsi misircarsisi street old green kizkulesi galatakoprusu maraton show lokanta kutuphane hamam sporsalonu hayvanat lunapark havaalani ucak tren',
        pattern: /saat/,
        lines: [
          'Bir iki saat, sonra yoruluyor insan',
          'İki saat falan, tadında bırakırım',
          'Bir bakmışım iki saat geçmiş 😄',
        ],
      },
      {
        fits: 'kapalicarsi street topkapisarayi green okul kutuphane hayvanat lunapark plaj holiday',
        pattern: /butun|\btum|aksam|uzun|saatlerce/,
        lines: ['Bütün gün, başka plan yapmam', 'Sabah gelir akşam dönerim', 'Akşamı bulur, vakit uçup gidiyor'],
      },
      {
        fits: 'holiday far hastane',
        pattern: /hafta|\bgun|gece|\bay\b/,
        lines: ['Geldin mi üç gün buradasın', 'Bir hafta, bavulla geliyorsun zaten', 'Günlerce, günübirlik olmaz ki'],
      },
    ],
  },
  {
    pattern: /yanin|alirsin|getir|cantan/,
    typed: 'yanına ne alırsın; çantanda ne var',
    questions: ['gelirken yanına ne alırsın?', 'çantanda ne olur buraya gelirken?', 'yanında ne olmazsa olmaz burada?'],
    vague: ['Hiçbir şey, elimi kolumu sallar gelirim', 'Her zamanki ıvır zıvır işte', 'Anahtarı unutmayayım yeter 😄'],
    answers: [
      {
        fits: 'market street buyukada lokanta berber firin eczane lunapark otel',
        pattern: /para|cuzdan|nakit|\bkart/,
        lines: ['Dolu cüzdan, eli boş çıkılmaz', 'Para 😅 çıkarken cüzdan hafifliyor', 'Para ve biraz daha para 😄'],
      },
      {
        fits: 'kapalicarsi misircarsisi street old green kizkulesi vapur tramvay haydarpasa galatakoprusu bogazkoprusu maraton dugunsalonu hayvanat lunapark plaj holiday uzayistasyonu kutupistasyon',
        pattern: /telefon|fotograf|kamera|selfie|sarj/,
        lines: ['Şarjı dolu telefon, foto şart', 'Fotoğraf makinem boynumda', 'Telefon, iki yüz fotoğrafla dönerim'],
      },
      {
        fits: 'vapur green galatakoprusu maraton okul sinema sirk stadyum hayvanat lunapark plaj tren',
        pattern: /\bsu\b|suyu|yiyecek|yemek|cekirdek|simit|sandvic|cikolata/,
        lines: ['Su, bir de atıştırmalık', 'Suyumu alırım, yanına da çekirdek', 'Simit alırım, yolda biter 😄'],
      },
      {
        fits: 'ride bogazkoprusu haydarpasa hastane banka kutuphane sporsalonu plaj havaalani yolcugemisi denizalti uzayistasyonu kutupistasyon',
        pattern: /kulaklik|kitap|muzik|dergi|tablet/,
        lines: ['Kulaklık, vakit geçsin', 'Kulaklığı unuttum mu gün bitmez', 'Müziğim olsun, gerisi kolay'],
      },
      {
        fits: 'ride old kizkulesi maraton hastane okul banka otel kutuphane show sporsalonu hayvanat lunapark havaalani yolcugemisi kayakmerkezi',
        pattern: /bilet|kimlik|pasaport|\bkart|davetiye|evrak|rapor/,
        lines: ['Göstermen gereken şeyi unutma', 'Cebimi yoklarım, onsuz almazlar', 'Girişte soracakları şey, yeter'],
      },
      {
        fits: 'holiday plaj hamam sporsalonu hastane far',
        pattern: /havlu|terlik|mayo|kiyafet|corap|bavul|camasir/,
        lines: ['Yedek kıyafet, lazım oluyor', 'Havlu, bir de yedek çamaşır', 'Yedek çorap, bir çift yetmiyor'],
      },
    ],
  },
  {
    pattern: /kok/,
    typed: 'koku nasıl orda; ne kokar burda',
    questions: ['burası nasıl kokuyor sence?', 'burnuna ilk ne kokusu gelir?', 'buranın kokusunu nasıl anlatırsın?'],
    vague: ['Burnum tıkalı bu aralar 😄', 'Kendine has bir kokusu var işte', 'Bildiğin koku, alışıyorsun'],
    answers: [
      {
        fits: 'sea rumelihisari dolmabahce',
        pattern: /deniz|yosun|balik|tuz/,
        lines: ['Deniz kokar, içim açılıyor', 'Tuzlu tuzlu, hafif yosun', 'İyot kokusu, ciğerlerin bayram eder'],
      },
      {
        fits: 'market street galatakoprusu vapur lokanta sinema stadyum dugunsalonu firin lunapark otel',
        pattern: /yemek|ekmek|baharat|kahve|misir|simit|kebap|kofte|tatli|guzel|\bmis\b/,
        lines: ['Mis gibi, karnım acıkıyor', 'Yemek kokusu, tok gelsen acıkırsın', 'Diyet miyet kalmaz, öyle güzel 😄'],
      },
      {
        fits: 'old kapalicarsi balat haydarpasa tramvay tiyatro kutuphane korsangemisi',
        pattern: /eski|\btoz|rutubet|\bkuf|tarih|ahsap/,
        lines: ['Eski eşya gibi, biraz rutubet', 'Toz, rutubet, öyle eski bir koku', 'Anneannemin sandığı gibi kokar'],
      },
      {
        fits: 'green kizkulesi vapur maraton plaj kayakmerkezi yolcugemisi kutupistasyon',
        pattern: /temiz|hava|cicek|orman|agac|cimen|ferah/,
        lines: ['Temiz hava, derin derin çekiyorsun', 'Tertemiz hava, şehir gibi değil', 'Oh mis, bol oksijen'],
      },
      {
        fits: 'hastane okul banka otel supermarket dugunsalonu berber eczane hamam havaalani ucak uzayistasyonu',
        pattern: /temizlik|kolonya|sabun|ilac|deterjan|parfum|sampuan/,
        lines: ['Temizlik kokusu, kolonya gibi', 'Tertemiz, sabun gibi', 'Deterjan mı kolonya mı, öyle bir şey'],
      },
      {
        fits: 'metrobus marmaray eminonu galatakoprusu maraton hastane okul sporsalonu stadyum hayvanat sirk tren korsangemisi denizalti uzayistasyonu',
        pattern: /\bter\b|kotu|\bpis|berbat|egzoz|mazot|agir/,
        lines: ['Pek iyi kokmuyor 😅', 'Burnunu tutasın gelir 😅', 'Ağır kokar, alışman lazım'],
      },
    ],
  },
  {
    pattern: /calis|ise gir/,
    typed: 'orda çalışır mıydın',
    questions: ['burada çalışmak ister miydin?', 'burada iş bulsan çalışır mısın?', 'burada işe girer miydin?'],
    vague: ['Parası iyiyse neden olmasın', 'Patronuna bağlı 😄', 'İş iştir, seçmem'],
    answers: [
      {
        fits: 'vapur kizkulesi galatakulesi topkapisarayi dolmabahce green balat kadikoy ortakoy galatakoprusu tramvay sinema tiyatro hayvanat lunapark plaj holiday tren korsangemisi',
        pattern: /evet|ister|tabi|olur|seve|calisir/,
        lines: [
          'Seve seve, insanın içi açılıyor',
          'İsterdim, iş gibi gelmez insana',
          'Para vermeseler de çalışırım 😄',
        ],
      },
      {
        fits: 'market street old maraton hastane okul otel lokanta dugunsalonu berber firin eczane hamam sporsalonu stadyum hayvanat lunapark havaalani yolcugemisi',
        pattern: /hayir|\byok|istemem|calism|yoru|\bzor|kalabalik|ayakta/,
        lines: ['Yok, bütün gün ayakta duramam', 'Zor iş, akşama pestilin çıkar', 'O kadar insanla uğraşamam'],
      },
      {
        fits: 'old kizkulesi rumelihisari camlicatepesi gulhaneparki haydarpasa banka sinema kutuphane eczane',
        pattern: /evet|olur|sakin|rahat|kolay|huzur/,
        lines: ['Olur, sakin iş', 'İsterdim ama öğleden sonra uykum gelir 😄', 'Oturur beklersin, daha ne olsun'],
      },
      {
        fits: 'ride bogazkoprusu hastane okul tiyatro sirk stadyum berber eczane hamam havaalani far',
        pattern: /hayir|\bzor|yapamam|egitim|sorumluluk|tehlike|kork/,
        lines: ['Herkesin harcı değil, ben yapamam', 'Ustalık ister, beni almazlar', 'Elime yüzüme bulaştırırım 😄'],
      },
    ],
  },
  {
    pattern: /\bgoz|dikkat|gorur|gorun|manzara|nasil (bi ?r? )?yer|\ben (cok )?sev/,
    typed: 'manzara nasıl ordan; sence burası nasıl bi yer; en sevdiğin kısmı ne elif; ne görürsün orda',
    questions: ['burada ilk gözüne çarpan ne?', 'gelince ilk neyi görürsün?', 'burada en çok ne dikkatini çeker?'],
    vague: ['Nereye baktığına bağlı', 'Saat, hep geç kalıyorum 😄', 'Yerler, hep önüme bakarım'],
    answers: [
      {
        fits: 'sea galatakulesi rumelihisari camlicatepesi kayakmerkezi ucak tren uzayistasyonu kutupistasyon',
        pattern: /manzara|deniz|gokyuzu|ufuk|uzak|bogaz|bulut|yildiz|\bkar\b/,
        lines: ['Manzara, başka bir şeye bakamıyorsun', 'Uzaklar, dalıp gidiyorsun', 'Göz alabildiğine manzara'],
      },
      {
        fits: 'ride market street kizkulesi ayasofya topkapisarayi galatakoprusu maraton lalefestivali hastane okul banka stadyum dugunsalonu lunapark hayvanat plaj havaalani',
        pattern: /insan|kalabalik|\bsira|kuyruk|turist/,
        lines: ['İnsan, insan, insan', 'Kalabalık 😅', 'Önümdekinin sırtı, öyle kalabalık 😄'],
      },
      {
        fits: 'kapalicarsi misircarsisi balat gulhaneparki lalefestivali maraton supermarket stadyum dugunsalonu hayvanat lunapark sirk plaj',
        pattern: /renk|isik|cicek|lale|balon|\bsus/,
        lines: ['Renkler, nereye bakacağını şaşırıyorsun', 'Rengârenk her yer', 'Kırmızısı sarısı moru, hepsi var'],
      },
      {
        fits: 'old kapalicarsi misircarsisi sultanahmet balat kizkulesi rumelihisari haydarpasa hamam tiyatro',
        pattern: /bina|duvar|tavan|kubbe|\btas|sutun|tarih|kule/,
        lines: ['Duvarları. Ne emek var', 'Binanın kendisi, eskiler yapmış', 'Taşları, kim bilir kaç yaşında'],
      },
      {
        fits: 'market yerebatan lalefestivali okul otel lokanta muze sinema tiyatro kutuphane dugunsalonu berber firin eczane sporsalonu ucak denizalti uzayistasyonu kutupistasyon',
        pattern: /\braf|koltuk|masa|duzen|dizi|makine|kitap/,
        lines: ['Düzen, her şeyin bir yeri var', 'Dizi dizi, hepsi yerli yerinde', 'Her şey ip gibi dizilmiş'],
      },
    ],
  },
  {
    pattern: /\busu|\bterl|sicak|soguk|\bhava\b/,
    typed: 'sıcak mı orası; hava nasıl orda; üşür müsün kaan',
    questions: ['üşür müsün burada, terler misin?', 'sıcak mı burası, soğuk mu?', 'terletir mi burası, üşütür mü?'],
    vague: ['Ben her yerde üşürüm 😄', 'Ne giydiğime bağlı', 'Alışıyor insan, fark etmiyorsun'],
    answers: [
      {
        fits: 'kapalicarsi misircarsisi street metrobus tramvay maraton lokanta dugunsalonu firin hamam sporsalonu lunapark sirk plaj denizalti',
        pattern: /terle|sicak|yan[ai]|bunal/,
        lines: ['Terlerim, hem de nasıl', 'Sıcak basıyor, mendil şart', 'Su gibi ter akar, on dakika yeter'],
      },
      {
        fits: 'vapur kizkulesi galatakulesi ayasofya yerebatan rumelihisari galatakoprusu bogazkoprusu camlicatepesi haydarpasa sinema supermarket stadyum kayakmerkezi ucak yolcugemisi korsangemisi kutupistasyon',
        pattern: /usu|soguk|serin|ruzgar|\bdon/,
        lines: ['Üşürüm, yazın bile hırka alırım', 'Serin olur, hafif titrersin', 'Üşürüm, ince giyinip gelme'],
      },
      {
        fits: 'old market marmaray haydarpasa hastane okul banka otel lokanta sinema tiyatro kutuphane dugunsalonu berber eczane sporsalonu havaalani ucak tren uzayistasyonu denizalti',
        pattern: /normal|klima|hicbiri|ikisi|rahat|ideal/,
        lines: ['İkisi de değil, içerisi hep aynı', 'Dışarısı buz kesse burası rahat', 'Ne sıcak ne soğuk, kararında'],
      },
      {
        fits: 'street green kizkulesi vapur galatakoprusu bogazkoprusu maraton stadyum hayvanat lunapark yolcugemisi korsangemisi',
        pattern: /mevsim|yazin|kisin|hava|degis/,
        lines: [
          'Güneş varsa pişersin, yoksa donarsın',
          'Havasına bakar, dışarısı sonuçta',
          'Hava durumuna bakmadan gelmem',
        ],
      },
    ],
  },
  {
    pattern: /telefon/,
    typed: 'telefonla konusulur mu burda; telefonun çeker mi',
    questions: ['telefonla rahat konuşur musun?', 'telefonun çalsa açar mısın?', 'burada telefonla konuşulur mu?'],
    vague: ['Kim aradı, ona bağlı 😄', 'Ben telefonda kısa konuşurum zaten', 'Açmam, mesaj atsınlar'],
    answers: [
      {
        fits: 'kapalicarsi misircarsisi kadikoy ortakoy taksimmeydani istiklal eminonu metrobus galatakoprusu bogazkoprusu maraton okul dugunsalonu sporsalonu stadyum lunapark sirk havaalani korsangemisi',
        pattern: /gurultu|duyul|duya|duym|bagir|\bzor|hayir/,
        lines: ['Duyamazsın ki gürültüden', 'Bağıra bağıra anca 😅', 'Alo alo derken şarjın biter'],
      },
      {
        fits: 'old metrobus marmaray tramvay hastane okul banka lokanta sinema tiyatro kutuphane hamam tren',
        pattern: /ayip|sessiz|kisik|yasak|rahatsiz|hayir|konus(ul)?m/,
        lines: ['Ayıp olur, dönüp bakarlar', 'Kısık sesle, o da iki dakika', 'Sessize alırım, cık cık yapıyorlar'],
      },
      {
        fits: 'street green market vapur kizkulesi galatakulesi galatakoprusu haydarpasa otel lokanta berber firin eczane hayvanat lunapark plaj kayakmerkezi havaalani tren yolcugemisi',
        pattern: /evet|konus(ul)?ur|acarim|rahat|tabi|olur/,
        lines: ['Konuşurum, kimse karışmaz', 'Rahat rahat, bir kenara çekilirim', 'Uzun uzun, kim ne diyecek'],
      },
      {
        fits: 'kapalicarsi misircarsisi marmaray yerebatan vapur maraton hamam stadyum kayakmerkezi ucak tren yolcugemisi far',
        pattern: /cekm|sinyal|\bhat|internet|kapsama/,
        lines: ['Doğru düzgün çekmiyor ki', 'Hat gidip geliyor burada', 'Çekmez, bir çubuk ya var ya yok'],
      },
    ],
  },
];

/** Other questions that people like to ask. Residents only answer them. */
export const CASUS_ANSWER_ONLY_TOPICS: readonly CasusQuestionTopic[] = [
  {
    pattern: /\bpara|pahali|ucuz|ucret|fiyat|lira|pazarlik|bedava|bilet|giris|masraf/,
    typed: 'kaç para burası; burda pazarlık yapılır mı; giriş ücretli mi; pahalı mı',
    vague: ['Hesabı ödeyene sor 😄', 'Kesene bağlı', 'Ona göre, buna göre değişir'],
    answers: [
      {
        fits: 'street buyukada camlicatepesi gulhaneparki lalefestivali galatakoprusu haydarpasa maraton okul kutuphane plaj',
        pattern: /bedava|ucretsiz|beles/,
        lines: ['Cebinden beş kuruş çıkmaz', 'Bedava, dilediğin kadar dur', 'Kimse senden para istemez'],
      },
      {
        fits: 'vapur metrobus marmaray tramvay misircarsisi eminonu balat gulhaneparki bogazkoprusu supermarket berber firin eczane hayvanat',
        pattern: /ucuz|uygun|bozuk/,
        lines: ['Ucuz, herkesin cebine göre', 'Üç beş lira, lafı olmaz', 'Cüzdanın hafiflediğini duymazsın'],
      },
      {
        fits: 'old kizkulesi rumelihisari tren sinema tiyatro sirk stadyum hamam sporsalonu hayvanat',
        pattern: /bilet|giris|kapida/,
        lines: ['Önce ödersin, sonra keyfine bakarsın', 'Ödemeden içeri almazlar', 'Öğrenciysen yarı fiyat 😄'],
      },
      {
        fits: 'kapalicarsi ortakoy istiklal kizkulesi hastane lokanta dugunsalonu lunapark holiday havaalani ucak',
        pattern: /pahali|tuzlu|kazik|pazarlik|yuksek/,
        lines: ['Tuzludur, cüzdan ağlar 😄', 'Pahalı, maaş gününü beklerim', 'Fiyatı duyunca bir daha sordum'],
      },
      {
        fits: 'far okul banka',
        pattern: /yaramaz|gecmez|harca/,
        lines: ['Harcayacak yer mi var?', 'Üste para alman lazım 😄', 'Cüzdan burada işe yaramaz'],
      },
    ],
  },
  {
    pattern: /yenir|yersin|yiyecek|yemek|\bic(ilir|ersin|tin)|\bcay|simit|\bac\b|karn|atistir/,
    typed: 'çağrı burda ne yenir; işıl çay içtin mi orda; simit atıyo musun sen; ne yersin burda',
    vague: ['Ben her yerde yerim 😄', 'Ne bulursam', 'Diyetteyim, hiç sorma'],
    answers: [
      {
        fits: 'street green vapur kizkulesi galatakulesi galatakoprusu haydarpasa maraton okul stadyum sirk sinema hayvanat lunapark plaj havaalani tren',
        pattern: /simit|cay|atistir|ayakustu|misir|cekirdek|dondurma/,
        lines: ['Ayaküstü bir şeyler atıştırırım', 'Elimde bir şey, kemirir dururum', 'Çay bulsam yeter, gerisi keyif'],
      },
      {
        fits: 'market kadikoy ortakoy eminonu istiklal buyukada galatakoprusu lokanta dugunsalonu firin holiday',
        pattern: /balik|kebap|doy|lezzet|tatli|lokum|sofra/,
        lines: ['Aç gel, tok dönersin', 'Çeşit çok, göz doymuyor', 'Neyi ağzına atsan güzel'],
      },
      {
        fits: 'old metrobus marmaray tramvay bogazkoprusu banka tiyatro kutuphane berber eczane hamam sporsalonu',
        pattern: /yenmez|yasak|hicbir|ayip|\btok/,
        lines: ['Tok gel, burada bir şey yenmez', 'Yemek mi? Ters ters bakarlar', 'Sakızla idare ediyorum 😄'],
      },
      {
        fits: 'far hastane okul ucak',
        pattern: /verirlerse|tepsi|konserve|kotu/,
        lines: ['Ne verirlerse onu yersin', 'Önüne gelene razı olacaksın', 'Annemin yemekleri burnumda tütüyor'],
      },
    ],
  },
  {
    pattern: /(nasil|neyle|ne ile) (gel|gid|gez|cik|ulas|var)|ulasim|araba|yuru|trafik|merdiven/,
    typed:
      'oraya nasıl gidiliyo; ne ile gezilir isil; araba var mı orda; çağrı yürüyerek geçilir mi; Kaan merdiven çok mu?',
    vague: ['Tarif üzerine, kaybola kaybola', 'Kim bırakırsa onunla 😄', 'Geç kalarak, her zamanki gibi'],
    answers: [
      {
        fits: 'sea dolmabahce',
        pattern: /vapur|tekne|deniz|iskele|gemi|motor/,
        lines: ['En keyiflisi suyun üstünden', 'Rüzgârı yiye yiye', 'Islanmayı göze alırsan kolay 😄'],
      },
      {
        fits: 'galatakulesi camlicatepesi rumelihisari balat buyukada',
        pattern: /yokus|tirman|merdiven|yuru/,
        lines: ['Yokuş var, nefesin kesiliyor', 'Tırmana tırmana, dizlerim bilir', 'Yürüyerek, spor olsun diye 😄'],
      },
      {
        fits: 'market street old metrobus marmaray tramvay tren gulhaneparki lalefestivali haydarpasa maraton errand okul kutuphane show lokanta hamam sporsalonu',
        pattern: /otobus|metro|tramvay|durak|toplu/,
        lines: ['Durakta inersin, iki adım', 'Toplu taşıma, ayakta tabii', 'Kapısına kadar otobüs var'],
      },
      {
        fits: 'bogazkoprusu camlicatepesi rumelihisari errand okul lokanta dugunsalonu stadyum hayvanat lunapark plaj holiday havaalani',
        pattern: /araba|taksi|surer|otopark/,
        lines: ['Arabayla, trafik yoksa', 'Taksiyle, taksimetreye bakmadan', 'Direksiyonda türkü söyleye söyleye'],
      },
      {
        fits: 'far ucak kayakmerkezi',
        pattern: /zor|uzak|kolay degil/,
        lines: ['Öyle her isteyen gelemiyor', 'Uzun yol, sabır ister', 'Zor geliniyor, dönüşü daha da zor'],
      },
    ],
  },
  {
    pattern: /ne(ler)? yap|yapilir|\beglenir|vakit gec/,
    typed: 'ne yapılır burda; umut ne yapıyosun orda',
    vague: ['Canım ne isterse', 'Etrafa bakar dururum', 'Telefona bakarım, her yerdeki gibi 😄'],
    answers: [
      {
        fits: 'old street green market kizkulesi galatakoprusu hayvanat',
        pattern: /gez|dolas|fotograf|\bbak/,
        lines: ['Gezer dolaşırım, ayaklarıma kara su iner', 'Bakına bakına yürürüm', 'Köşe bucak dolaşırım'],
      },
      {
        fits: 'ride bogazkoprusu haydarpasa errand okul havaalani',
        pattern: /bekle|\bsira|otur/,
        lines: ['Beklerim, başka ne yapayım', 'İşimin bitmesini beklerim', 'Saate bakar, of çekerim 😄'],
      },
      {
        fits: 'maraton taksimmeydani istiklal lalefestivali sirk stadyum dugunsalonu lunapark hayvanat',
        pattern: /alkis|bagir|oyna|dans|tezahurat/,
        lines: ['Alkışlarım, avuçlarım kızarır', 'Coşarım, ertesi gün sesim çıkmaz', 'Ne varsa izlerim, çok eğlenceli'],
      },
      {
        fits: 'green vapur kizkulesi ortakoy lokanta sinema tiyatro kutuphane hamam plaj holiday',
        pattern: /dinlen|yayil|keyif|\bcay|seyret|kafa/,
        lines: ['Kafa dinlerim, oh', 'Hiçbir şey, güzelliği orada', 'Yayılırım, kaldırana aşk olsun 😄'],
      },
      {
        fits: 'far okul hastane sporsalonu banka',
        pattern: /calis|\bis\b|gorev/,
        lines: ['Çalışırsın, eğlence arama', 'Ne derlerse onu yaparsın', 'Programı var, kafana göre olmaz'],
      },
    ],
  },
  {
    pattern: /\ben son\b|siklik|sik sik|\bsik (gel|gid)|\bkac (kere|kez|defa)|\bhic (gel|git)|daha once/,
    typed:
      'en son ne zaman geldin buraya; Defne en son ne zaman gittin; ne sıklıkla gelirsin; kaç kere gittin; hiç gittin mi oraya',
    vague: ['Takvim tutmuyorum ki 😄', 'Saymadım valla', 'Hatırlasam söylerdim'],
    answers: [
      {
        fits: 'vapur metrobus marmaray tramvay bogazkoprusu haydarpasa kadikoy eminonu taksimmeydani istiklal okul supermarket firin sporsalonu',
        pattern: /her (gun|hafta)|\bdun\b|surekli|\bbu (sabah|hafta)/,
        lines: ['Daha dün buradaydım', 'Her hafta, ezberledim artık', 'Bu hafta üç kere, sayıyorum 😄'],
      },
      {
        fits: 'market street green galatakoprusu vapur lokanta show hamam kutuphane berber hayvanat lunapark plaj otel tren',
        pattern: /arada|ara sira|bazen|\bgecen|\bay(da|di)?\b/,
        lines: ['Geçen aydı galiba, arada uğrarım', 'Ayda yılda bir, özleyince', 'Bir ara gelmiştim, daha dün gibi'],
      },
      {
        fits: 'old kizkulesi rumelihisari camlicatepesi maraton lalefestivali sirk hayvanat lunapark ucak kayakmerkezi yolcugemisi',
        pattern: /\bbir? (kere|kez|defa)|\byil|okul|kucuk|misafir/,
        lines: ['Bir kere, o da yıllar önce', 'Küçükken bir kere, hayal meyal', 'Yıllar oldu, yine gelmek lazım'],
      },
      {
        fits: 'hastane banka eczane havaalani berber metrobus marmaray bogazkoprusu',
        pattern: /mecbur|\bisim|umarim|insallah|gerek/,
        lines: ['İşim düştükçe, fazlası olmasın', 'Mecbur kalınca, keyfimden değil', 'Gerekmedikçe uğramam'],
      },
      {
        fits: 'far',
        pattern: /kismet|kimse|nasip|filmler/,
        lines: ['Böyle yere insan bir kere gelir', 'Bir kere geldim, dönüşüm olay oldu', 'Ömürde bir kere yeter 😅'],
      },
    ],
  },
  {
    pattern: /\bgece\b|gunduz|\b(kis|yaz)(in)?\b|mevsim|kacta|ne zaman (gel|gid|ac|kap)|kapan/,
    typed: 'Gece gidilir mi oraya?; kışın gidilir mi; saat kaçta açılıyo; hangi mevsimde gidersin; ne zaman gidilir',
    vague: ['Canın ne zaman isterse', 'Sana uyan saat bana da uyar', 'Ben hep geç kalırım zaten 😄'],
    answers: [
      {
        fits: 'street galatakoprusu bogazkoprusu camlicatepesi hastane otel havaalani yolcugemisi',
        pattern: /her (zaman|saat)|fark etmez|hep acik|\b(7|24)\b/,
        lines: ['Günün her saati, burası uyumaz', 'Gecenin üçünde gelsen biri vardır', 'Yaz kış fark etmez, hep açık'],
      },
      {
        fits: 'old market kizkulesi rumelihisari gulhaneparki okul banka kutuphane berber firin eczane',
        pattern: /gunduz|sabah|ogle|erken/,
        lines: ['Sabahtan gel, geceye kalma', 'Gündüz gözüyle, geç kalma', 'Erken gel, gece kapısı kapalı'],
      },
      {
        fits: 'green vapur kizkulesi ortakoy galatakoprusu maraton stadyum hayvanat lunapark plaj kayakmerkezi',
        pattern: /hava|gunes|bahar|\byaz|\bkis|mevsim|yagmur/,
        lines: ['Hava güzelse hiç kaçırma', 'Yağmurda gelme, tadı kaçar', 'Hava açtı mı buradayım'],
      },
      {
        fits: 'kadikoy ortakoy taksimmeydani istiklal galatakoprusu lokanta show sporsalonu hamam',
        pattern: /aksam|gece|\bis cikisi|hafta ?son/,
        lines: ['Akşamı daha güzel', 'İş çıkışı, yorgunluk falan kalmaz', 'Hava kararınca tadı çıkar'],
      },
      {
        fits: 'vapur metrobus marmaray tramvay haydarpasa tren ucak yolcugemisi sinema tiyatro',
        pattern: /saati|kacir|sefer|tarife|seans/,
        lines: ['Saatine bak, kimseyi beklemez', 'Bir dakika geciktin mi geçmiş olsun', 'Saati belli, sen ona uyarsın'],
      },
      {
        fits: 'far',
        pattern: /belli degil|karis/,
        lines: ['Gecesi gündüzü belli değil', 'Burada saat kavramı kalmıyor', 'Mevsim değişmiyor ki burada'],
      },
    ],
  },
  {
    pattern: /\bsat(il|iy|in)|\bne alin|alisveris|hediye/,
    typed: 'elif burda ne satılıyo; burdan ne alınır; hediye alınır mı',
    vague: ['Cebine göre', 'Canım ne çekerse', 'Ben sadece bakarım 😄'],
    answers: [
      {
        fits: 'market kadikoy eminonu istiklal firin eczane havaalani',
        pattern: /her ?sey|ne ararsan|poset|baharat|altin|lokum/,
        lines: ['Bir şey diye gelir, poşetle dönersin', 'Liste yapmadan gelme', 'Ne lazımsa o, sonra bir tane daha 😄'],
      },
      {
        fits: 'old street green kapalicarsi kizkulesi hayvanat lunapark plaj holiday stadyum',
        pattern: /hatira|hediye|magnet|biblo/,
        lines: [
          'Ufak bir hatıra, dolaba yapışsın',
          'Eşe dosta hediyelik bir şey',
          'Dönerken bir hatıra, gerisi fotoğraf',
        ],
      },
      {
        fits: 'ride bogazkoprusu galatakoprusu haydarpasa maraton hastane okul show sporsalonu',
        pattern: /\bsu\b|cekirdek|bilet|simit/,
        lines: ['Alsan alsan bir şişe su', 'Su, en fazla yanına bir bisküvi', 'Bir su içer, yoluna bakarsın'],
      },
      {
        fits: 'far banka kutuphane lokanta hamam berber dugunsalonu',
        pattern: /hicbir|\byok|satilmaz/,
        lines: ['Alışverişe gelinmez buraya', 'Burası çarşı mı 😄', 'Alışveriş listeni evde bırak'],
      },
    ],
  },
  {
    pattern: /\bicer(i|de)|disar|kapali|\bacik (hava|alan)|\bustu\b|pencere|karanlik|aydinlik|\bdar\b|genis|buyuk/,
    typed: 'pencere var mı; içerisi karanlık mı; kapalı bi yer mi; büyük mü orası; dışarda mı burası',
    vague: ['Gözümü kapatınca hepsi bir 😄', 'Hiç o gözle bakmadım', 'Gelince anlarsın'],
    answers: [
      {
        fits: 'street green galatakoprusu bogazkoprusu maraton stadyum hayvanat lunapark plaj kayakmerkezi korsangemisi',
        pattern: /disar|\bacik|gokyuzu|genis|buyuk/,
        lines: ['Başını kaldır, gökyüzü', 'Dört yanın açık, esti mi eser', 'Tavanı yok, şemsiyen olsun'],
      },
      {
        fits: 'ayasofya topkapisarayi dolmabahce muze market haydarpasa errand okul otel lokanta kutuphane dugunsalonu sporsalonu havaalani',
        pattern: /icer|kapali|aydinlik|ferah|genis|buyuk/,
        lines: [
          'Kapalı ama ferah, ışığı bol',
          'Üstün kapalı, yağmur dert değil',
          'Duvarı var, tavanı var, ışığı da var 😄',
        ],
      },
      {
        fits: 'yerebatan marmaray ayasofya galatakulesi sinema tiyatro sirk hamam denizalti',
        pattern: /karanlik|\blos|isik yok|kapali|pencere/,
        lines: [
          'Loş, gözün alışsın diye beklersin',
          'Güneş buraya pek uğramaz',
          'Önüne bakarak yürü, pek aydınlık değil',
        ],
      },
      {
        fits: 'vapur metrobus tramvay kizkulesi galatakulesi tren ucak yolcugemisi uzayistasyonu kutupistasyon',
        pattern: /\bdar|\bcam|pencere|kucuk|sikis/,
        lines: [
          'Ufak ama camı var, dışarı bakarsın',
          'Dar biraz, cam kenarını kapan yaşadı',
          'Camdan bakınca ferahlıyorsun',
        ],
      },
    ],
  },
  {
    pattern: /\beski|tarihi|\byeni m|kac (yil|yas|asir)|kimler|ne zaman (yap|kur)/,
    typed: 'kaç yıllık burası; burda kimler yaşardı; tarihi bi yer mi; eski mi yeni mi',
    vague: ['Yaşını sormak ayıp 😄', 'Tarih dersim zayıftı', 'Benden büyük mü küçük mü bilemedim'],
    answers: [
      {
        fits: 'old kapalicarsi misircarsisi sultanahmet balat kizkulesi rumelihisari hamam korsangemisi',
        pattern: /\beski|asir|yuzyil|\btarih|padisah|osmanli|sultan|bizans/,
        lines: ['Dedemin dedesi de görmüştür', 'Çok eski, neler görüp geçirmiş', 'Taş devri değil ama ona yakın 😄'],
      },
      {
        fits: 'street vapur tramvay buyukada camlicatepesi gulhaneparki galatakoprusu bogazkoprusu haydarpasa errand okul otel lokanta sinema tiyatro sirk kutuphane stadyum dugunsalonu hayvanat lunapark tren plaj yolcugemisi',
        pattern: /annem|babam|dedem|yillardir|eskiden/,
        lines: ['Annemler gençken de varmış', 'Babam da bilir burayı', 'Eskiden de vardı, boyası yeni'],
      },
      {
        fits: 'metrobus marmaray maraton lalefestivali supermarket sporsalonu havaalani ucak otel kayakmerkezi denizalti uzayistasyonu kutupistasyon',
        pattern: /\byeni|modern|gecen|son yillar/,
        lines: ['Yeni sayılır, dedem bilmez böyle şey', 'Tarih kitabına daha girmedi', 'Eskiden böyle şeyler yoktu ki'],
      },
    ],
  },
  {
    pattern: /\bsev(er|iyo|di)|hosuna|isteyerek|(bir daha|tekrar|yine) (gel|gid)|guzel mi|eglenceli|sikici/,
    typed: 'insan buraya isteyerek gelir mi; sever misin orayı; bir daha gider misin; eğlenceli mi',
    vague: ['Günüme bağlı', 'Yanımdakine göre değişir 😄', 'Sevmek büyük laf'],
    answers: [
      {
        fits: 'street green vapur tramvay kizkulesi ortakoy galatakoprusu show lokanta firin hamam hayvanat lunapark plaj holiday tren',
        pattern: /evet|sever|bayil|guzel|tabi|eglen/,
        lines: ['Bayılırım, zor kaldırırlar', 'Her seferinde yüzüm güler', 'Ayaklarım kendiliğinden getiriyor'],
      },
      {
        fits: 'metrobus marmaray bogazkoprusu haydarpasa errand okul supermarket sporsalonu havaalani ucak',
        pattern: /mecbur|hayir|sevmem|sevmez|allah|dusurmesin|sikici/,
        lines: ['Mecburiyet, keyfine gelen görmedim', 'İşim olmasa kapısından geçmem', 'Çıkarken daha mutluyum 😄'],
      },
      {
        fits: 'old kapalicarsi misircarsisi sultanahmet balat rumelihisari maraton kutuphane far',
        pattern: /\bbir? (kere|kez)|gormeye deger|ilginc|merak/,
        lines: ['Bir görmeye değer', 'Herkes ömründe bir kere görsün', 'Gelmeden inanmazsın, öyle bir yer'],
      },
    ],
  },
];

/** Answers that say nothing about the place. Residents use them if they have no better answer to a question. */
export const EVASIVE_ANSWERS = [
  'Onu söylersem yer belli olur 😄',
  'Buna cevap verirsem casus bayram eder',
  'Güzel soru da ipucu vermek istemiyorum',
  'Onu bana değil casusa soracaksın 😄',
  'Pas geçiyorum, çok belli eder',
  'Orasını hiç düşünmedim valla',
];

/** How an answer sounds, or that there was none. */
export type CasusAnswerVerdict = 'odd' | 'vague' | 'unclear' | 'silent' | 'fits';

/**
 * Accusations by verdict. "{who}" is the player's first name, "{words}" the answer that the accusation is about.
 * Neither can have a suffix, because its form would depend on the name or the answer.
 */
export const ACCUSATION_LINES: Readonly<Record<CasusAnswerVerdict, readonly string[]>> = {
  odd: [
    '{who} “{words}” dedi, burada ne alaka?',
    'Bence {who}. “{words}” buraya hiç uymuyor',
    '“{words}” ne demek {who}? Biz başka yerdeyiz galiba 😄',
    '{who} buraya hiç gelmemiş, “{words}” diyor',
    '“{words}” lafına takıldım ben, oyum {who}',
    '{who} yeri bilmiyor bence, “{words}” dedi ya',
    'Kusura bakma {who} ama “{words}” burası için denmez',
    '“{words}”?? {who} sallamış resmen',
  ],
  vague: [
    '{who} “{words}” deyip geçti, bir şey saklıyor',
    '{who}, “{words}” cevap mı şimdi?',
    'Bak {who} “{words}” dedi, gerisini sen düşün 🤔',
    '“{words}” her yere uyar {who}, yemezler',
    'Ben {who} diyorum, “{words}” deyip lafı dolandırdı',
  ],
  // The lines for `unclear` and `silent` don't call an answer wrong. People also answer in their own words, which
  // residents may not understand, or aloud, which residents don't hear.
  unclear: [
    '{who}, “{words}” derken neyi kastettin?',
    '{who} “{words}” dedi, ben pek anlamadım',
    '“{words}” lafını çözemedim ben. {who} olabilir mi?',
  ],
  silent: [
    '{who} bir soruyu boş geçti, gören oldu mu?',
    'Ben {who} diyorum, soruldu ama tek kelime yazmadı',
    '{who} sorulunca bir şey yazmadı 🤔',
  ],
  /**
   * Accuses a player who has wrongly objected to somebody else's answer. "{words}" is that answer, which fits the
   * place.
   */
  fits: [
    '“{words}” gayet uyuyor {who}, yeri bilmiyorsun sen 👀',
    '“{words}” tam burası işte, {who} niye takıldı ki buna?',
    'Nesi uymuyor {who}? Tam da öyle burası',
    'Bi dakika, o cevap doğru. {who} niye itiraz etti ki?',
  ],
};
/** Agrees with the others about a suspect, because there is no new reason to give. */
export const AGREEING_ACCUSATION_LINES = [
  'Ben de {who} diyorum',
  'Aynen, benim de oyum {who}',
  'Katılıyorum, {who} bence de',
  'Valla ben de içimden {who} diyordum',
];

/** Replies to what players say about who the spy is. */
export const SUSPICION_REPLIES = {
  /** Denies that the speaker is the spy. */
  denied: [
    'Ben mi? Yok artık 😄',
    'Casus olsam daha güzel uydururdum 😅',
    'Beni seçin, casus bayram etsin',
    'Yanlış kişidesiniz, sonra üzülmeyin',
    'Ben değilim ya, boşuna oy harcamayın',
  ],
  /** Defends what the speaker has said earlier. */
  explained: [
    'Aşk olsun, bir cevaptan casus olduk 😄',
    'Yeri bilen beni anladı, merak etme 😄',
    'Daha açık söylesem casus yeri bulurdu',
    'Casusa koz vermeyeyim dedim',
    'Bilerek öyle söyledim, casus dinliyor 👀',
  ],
  /** Names the player whom the speaker suspects, without giving a reason. */
  suspected: [
    'Emin değilim ama {who} diyorum',
    'İçimden bir ses {who} diyor',
    'Kanıtım yok ama {who} gözüme batıyor',
    'Şimdilik {who}, fikrim değişebilir',
  ],
  /** Says that the speaker doesn't suspect a player. */
  cleared: ['{who} değil bence', '{who} yeri biliyor gibi geldi bana', 'Sanmam, {who} temiz duruyor'],
  /** Answers a player who defends somebody else. */
  wondered: ['Kim o zaman?', 'Olabilir, peki kim?', 'O değilse geriye kim kalıyor?'],
  /** Answers a player who defends themselves. */
  doubted: [
    'Casus da tam böyle derdi 🤔',
    'İnanayım mı, bir düşüneyim',
    'Yeri biliyorsan korkma o zaman 🙂',
    'Kim casusum der ki zaten 😄',
  ],
};
/**
 * The union of the keys above: 'denied', 'explained', 'suspected', 'cleared', 'wondered' and
 * 'doubted'. It follows the object, so a new kind of reply needs no second edit, while renaming a
 * key breaks code that uses the old name at compile time. This works because `SUSPICION_REPLIES`
 * has no type annotation; declared as a `Record<string, …>`, it would make this type accept any
 * string. The kinds differ in what they need: the lines of 'suspected' and 'cleared' contain
 * “{who}” and can't be shown before a name is put in, while those of the other four are complete
 * as they stand.
 */
export type SuspicionReplyKind = keyof typeof SUSPICION_REPLIES;

/**
 * Expands each answer's `fits` once, when the module loads, so that later lookups neither split
 * strings nor build sets. It has to stand below both tables and `PLACE_GROUPS`, because reading a
 * `const` before its declaration has run throws an error. The keys are the answer objects
 * themselves, compared by identity. `placesFittingAnswer` relies on this: its `!` only silences
 * the compiler, and an object from outside the two tables would give undefined. Every caller gets
 * the same set for an answer, so its `ReadonlySet` type matters: a change made by one would reach
 * all. `as const` keeps each pair a tuple, as the `Map` constructor expects.
 */
const PLACES_BY_ANSWER = new Map(
  [...CASUS_QUESTION_TOPICS, ...CASUS_ANSWER_ONLY_TOPICS].flatMap(({ answers }) =>
    answers.map((answer) => {
      // Each word is looked up as a group first and otherwise kept as a place id. For 'holiday far
      // hastane', “holiday” gives 3 ids, “far” gives 4 and “hastane” stays itself, 8 in all.
      // Groups overlap, as “sea” and “street” do in kadikoy, ortakoy and eminonu, and the `Set`
      // drops the repeats. The expansion goes one level deep, so a group's name inside another
      // group would stay as an id. A misspelt word passes as an id too, without an error, and the
      // answer then doesn't fit the place that was meant. Words need exactly one space between
      // them, since two would add an empty id.
      const ids = answer.fits.split(' ').flatMap((one) => (PLACE_GROUPS[one] ?? one).split(' '));
      return [answer, new Set(ids)] as const;
    }),
  ),
);
/** Returns the ids of the places that an answer fits. */
export const placesFittingAnswer = (answer: PlaceQuestionAnswer): ReadonlySet<string> => PLACES_BY_ANSWER.get(answer)!;
