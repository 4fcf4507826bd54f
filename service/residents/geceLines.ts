/*
 * Holds the stock Turkish chat lines of a village vampire game, grouped by the situation they fit,
 * and recognises them again in text that somebody has said. The groups are plain templates with
 * placeholders in braces; nothing here fills them in. When the module loads, each template is
 * folded with foldSearch and turned into one regular expression that carries its group name along.
 * lineSaid folds the incoming text the same way and tries these patterns in the order of the
 * table, so the wording above is both what can be said and what can be recognised. A changed line
 * therefore changes both.
 */
import { foldSearch } from '../../src/core/turkish';

/**
 * What is said in the village by day. "{who}" is the one it is about, “{line}” what they have said, and "{dead}" somebody whose
 * card is known. No ending hangs on a name: it would have to fit each one.
 */
export const GECE_LINES = {
  /** The first word of a day belongs to whoever has died, or to whoever nobody has to mourn. */
  mourned: [
    'Ah be {who}, daha anlatacakların vardı 😢',
    'Başımız sağ olsun, {who} iyi komşuydu',
    'Yapmayın ya, {who} gitti',
    '{who} için bir dakika saygı duruşu 🕯️',
    'Neden {who}? Kimseye zararı yoktu',
    'Rahat uyu {who}, bunun hesabını soracağız',
    '{who} olmadan bu köyün tadı kaçtı',
    'Günaydın demeye dilim varmıyor, {who} yok artık',
    'Güle güle {who}, çayın ocakta kaldı ☕',
    'Kim yaptıysa çıksın, {who} bunu hak etmedi',
  ],
  spared: [
    'Oh be, bu gece kimse gitmedi! Doktora helal olsun 👏',
    'Ölen yok, gözümüz aydın ☀️',
    'Bu sabah eksilen yok. Doktor kimse sağ olsun',
    'Vampirler aç kaldı bu gece 😄',
    'Doktor kimsen, akşam çaylar benden ☕',
  ],
  found: [
    'Gözcü benim, {who} vampir',
    'Gece baktım, {who} vampir çıktı. Gözcüyüm',
    '{who} vampir, gözcü olarak söylüyorum',
    'Saklamayacağım, gözcüyüm. {who} vampir!',
    'Gözcüyüm ve eminim: vampir {who}',
    'Toplanın, gözcü benim. {who} vampir',
  ],
  /** A seer whom everybody knows by now has looked at another one. */
  foundNext: [
    'Bu gece baktım, {who} vampir',
    'Yeni haberim var, gece baktım: {who} vampir',
    'Bir vampir daha buldum, gece baktım: {who}',
  ],
  countered: [
    '{who} yalan söylüyor, {role} benim',
    'Yok artık, {role} benim! {who} kimi kandırıyor',
    'Asıl {role} benim, {who} uyduruyor',
    'Hoppala! {who} rol yapıyor, {role} benim',
  ],
  cleared: [
    '{who} temiz, ona oy vermeyin',
    '{who} bizden, nereden bildiğimi sormayın 🙂',
    '{who} köylü tarafında, kefilim',
    '{who} için içim rahat, temiz',
    '{who} masum, kalıbımı basarım',
  ],
  /** The last words of whoever is about to be sent away. */
  revealed: [
    'Durun, gözcü benim! {who} temiz, gece baktım',
    'Gözcüyüm ben, {who} temiz. Beni gönderirseniz kör kalırsınız',
    'Oylarınızı çekin, gözcüyüm! {who} temiz çıktı',
    'Madem öyle söyleyeyim: gözcüyüm, {who} temiz',
  ],
  admitted: [
    'Durun, {role} benim!',
    'Madem öyle söyleyeyim: {role} benim',
    'Saklamanın anlamı kalmadı, {role} benim',
    'Sakın beni göndermeyin, {role} benim',
  ],
  /** Whoever has said before who they are. */
  repeated: [
    'Söyledim ya, {role} benim!',
    'Yine söylüyorum, {role} benim',
    'Dedim ya size, {role} benim',
    'Kaçıncı kez diyorum, {role} benim',
  ],
  /** To somebody who says who they are. */
  trusted: [
    '{who} {role} ise dokunmayalım',
    '{who} bana doğru söylüyor gibi geldi',
    'Tamam {who}, ben sana inanıyorum',
    '{who} için oyumu başkasına saklarım, inandım',
    'Benden {who} için oy çıkmaz, inandım',
  ],
  doubted: [
    '{who} {role} ise niye bu kadar bekledi?',
    'Herkes {role} olur böyle, {who} kanıtlasın',
    '{who} şimdi mi {role} oldu, yemezler 😄',
    'Öyle {role} demek kolay {who}, nereden bilelim?',
  ],
  begged: [
    'Yapmayın, oylarınızı değiştirin 🙏',
    'Yazık edeceksiniz bana',
    'Son sözüm: yanlış kişiyi gönderiyorsunuz',
    'Durun bir dakika, ben vampir değilim!',
    'Köy bir kişi daha kaybediyor, haberiniz olsun',
    'Bavulumu topluyorum ama günahım boynunuza 🧳',
    'Yarın sabah beni ararsınız',
    'Ya neden ben, ne yaptım size 😢',
    'Bana verilen oy boşa gider, söylemedi demeyin',
    'Komşularım, son kez düşünün',
  ],
  saved: [
    '{who} bu gece benim sayemde hayatta, temiz yani',
    'Doktorum, gece {who} saldırıya uğradı. Demek ki temiz',
    'Gece {who} gidiyordu, ben yetiştim. Temiz, bilin',
  ],
  /** Whom a doctor says to have covered. */
  covered: [
    'Dün gece {who} korumam altındaydı',
    'Gece nöbetim {who} içindi, onu korudum',
    'Son gece {who} vardı listemde, korudum',
  ],
  caught: [
    '{who} “{line}” dedi, gece uyumuyor muydu?',
    '“{line}” diyen {who} gece ne yapıyordu acaba 🤔',
    'Bir dakika, {who} “{line}” dedi. Köylüler gece uyur',
    '{who} “{line}” dedi ya, uyuyan bunu nereden bilsin',
    'Uyuyan biri “{line}” der mi? Bence {who}',
    '{who} “{line}” dedi, not aldım 👀',
  ],
  excused: [
    'Su içmeye kalktım ya, suç mu 😅',
    'Sabah komşu anlattı, oradan biliyorum',
    'Bebek ağladı, mecbur uyandım',
    'Uykum hafif benim, her şeyi duyarım',
    'Tuvalete kalkan da mı vampir şimdi 😂',
    'Pencere açık kalmış, üşüyüp uyandım',
  ],
  wrong: [
    '{who} “{line}” demişti, {dead} masum çıktı',
    '{dead} masumdu. “{line}” diyen kimdi? {who}',
    'Yazık oldu, {dead} masumdu. {who} “{line}” diyordu',
    'Gördünüz mü, {dead} masummuş! “{line}” diyen {who} ne diyecek şimdi?',
    '{who} “{line}” dedi, sonra ne oldu? {dead} masummuş',
    'Unutmadım: {who} “{line}” dedi, {dead} masumdu',
  ],
  exposed: [
    'Hani {role} sendin {who}? {dead} çıktı {role}',
    '{who} “{line}” demişti, asıl {role} {dead} imiş',
    'Asıl {role} {dead} imiş. “{line}” diyen {who} yalancı o zaman',
  ],
  changed: [
    '{who} bir gözcü bir doktor, yarın ne olacak acaba 😄',
    'Bir karar ver {who}, gözcü müydün doktor mu?',
    '{who} her gün başka biri oluyor, inanan var mı?',
  ],
  regretted: [
    'Yanıldım işte, bilerek yapmadım',
    'Keşke sussaydım, çok üzüldüm',
    'Bir yanlışla vampir mi olunur 😅',
    'Faturayı hemen bana kesmeyin',
    'O günkü aklım oydu, ne yapayım',
    'Hata yaptım, helallik istiyorum 🙏',
  ],
  /** On the first day nobody has been wrong yet. But one can ask what somebody goes by. */
  baseless: [
    '{who} “{line}” dedi de neye göre?',
    '“{line}” demek kolay {who}, sebep nerede?',
    '{who} “{line}” diyor ama sebep yok 🤨',
    '{who} “{line}” dedi, bunu nereden çıkardı?',
    '{who} “{line}” dedi, suçu atmak için acele etti bence',
    'Pardon {who}, “{line}” derken ne gördün?',
    '“{line}” demek bedava {who}, bir sebep söyle',
    '{who} “{line}” dedi, ispatı var mıymış?',
    'Bana “{line}” lafı uydurma geldi {who}',
    '{who} durduk yere “{line}” dedi, ben olsam susardım',
  ],
  followed: [
    '“{line}” diyen {who} hazıra kondu',
    '{who} “{line}” dedi, kendi fikri yok mu?',
    '{who} “{line}” deyip arkaya saklandı 🤨',
    'Sürüye uyan vampir olur derler: {who} “{line}” dedi',
    '{who} kalabalığa karıştı: “{line}”',
    '“{line}” ne kolay {who}, başkası diyince sen de dedin',
    '{who} kuyruğa girdi, “{line}” dedi 😄',
    'Kendi aklın ne diyor {who}? “{line}” herkesin lafı',
  ],
  dodged: [
    '{who} işi şakaya vurdu, gece ne yaptığını söylemedi',
    '“{line}” demekle kurtulamaz {who}, gece neredeydi?',
    '“{line}” diyerek geçiştirdi {who}, gözümden kaçmadı',
    '{who} güldürdü ama gece neredeydi, hâlâ bilmiyoruz',
    'Espri güzel {who}, peki gece ne yaptın?',
    '{who} lafı değiştirdi gibi geldi bana',
  ],
  silent: [
    '{who} çok sessiz, hoşuma gitmiyor',
    '{who} bugün tek kelime yazmadı',
    '{who} hâlâ susuyor, dikkatinizi çekerim',
    '{who} nerede, sesi çıkmıyor',
    '{who} uyuyakaldı mı? Bir şey yazsın',
    'Bir {who} konuşmadı bugün 🤨',
  ],
  present: [
    'Buradayım, okuyorum sizi',
    'Yavaş yazıyorum, bir durun 😅',
    'Susmak suçsa balıklar da vampir 🐟',
    'Çay koyuyordum ya, ne oldu?',
    'Konuşsam suç, sussam suç',
    'Dinliyorum, ondan sessizim',
  ],
  /** For whoever has not said a word while all others have. */
  asked: [
    '{who}, sence kim?',
    '{who} sen ne diyorsun? Bir tek sen kaldın',
    'Herkes yazdı, {who} sen kimden şüpheleniyorsun?',
    '{who} orada mısın? Sen ne diyorsun 🙂',
  ],
  undecided: [
    '{who} konuşuyor ama bir isim vermedi',
    '{who} yazıyor da kimden şüpheleniyor, anlamadım',
    '{who} lafı dolandırıyor, bir isim söylesin',
    '{who} hep havadan sudan konuşuyor',
    '{who} kimseyi kırmadan aradan sıyrılacak 🤨',
  ],
  unsure: [
    'Emin olmadan isim vermem ben',
    'Boş yere kimseyi yakmak istemiyorum',
    'Kimi desem kızacaksınız 😄',
    'Düşünüyorum daha, acele ettirmeyin',
    'Ben de bilmiyorum ki, bilsem derim',
  ],
  scattered: [
    '{who} önüne gelene vampir diyor',
    '{who} isim üstüne isim sayıyor, bir karar versin',
    '{who} bir onu diyor bir bunu, kafam karıştı',
  ],
  suspected: [
    'Bence {who}',
    'Benim oyum {who}, içime doğdu',
    'Gözüm sende, {who} 👀',
    'Kanıtım yok ama {who} diyorum',
    '{who} olabilir mi acaba?',
    'İlla bir isim derseniz {who}',
    '{who} diyorum, yanılırsam kusura bakmasın',
    'Sezgim {who} diyor',
    'Yazı tura attım, {who} çıktı 😄',
    'Şu an en şüpheli {who} bence',
    'Kahve falımda {who} göründü ☕',
    '{who} dişlerini bir göstersin 🧛',
    '{who} sarımsak yer mi, bir soralım 🧄',
    'Rüyamda {who} pelerin takmıştı 🦇',
    'Aynada {who} görünüyor mu, bakan var mı?',
    '{who} bir türlü içime sinmiyor',
    'Bugünkü adayım {who}',
    'Uzun uzun düşündüm, {who}',
    'Kedim bile {who} gelince tısladı 🐈',
    '{who} bana pek köylü gibi gelmiyor',
    'Bahis açılsa {who} derdim',
  ],
  /** "{dead}" was the seer, and had nothing against them. */
  vouched: [
    '{dead} gözcüydü ve {who} için temiz dedi',
    'Unutmayın, gözcü {dead} bize {who} temiz demişti',
    '{who} temiz, {dead} gece bakmıştı',
  ],
  /** Where "{dead}" has seen somebody as the seer: whose card is known, and who may still be lying. */
  recalled: [
    '{dead} gözcüydü ve {who} dedi, unutmayın',
    'Gözcü {dead} boşuna mı öldü? {who} gidecek',
    '{dead} rahat uyusun, bugün {who} hesap verecek',
    'Kanıt ortada: {dead} gözcüydü, {who} demişti',
  ],
  believed: [
    '{dead} gözcüyse iş bitti: {who}',
    '{dead} bana doğru söylüyor gibi geldi, {who} gitsin',
    '{who}, sana ne oldu? {dead} gece görmüş işte',
    'Gözcü konuştu: {who}. Yalansa yarın {dead} düşünsün',
    'Büyük laf etti {dead}, ben {who} diyorum o zaman',
  ],
  agreed: [
    'Ben de {who} diyorum',
    'Aynen, {who}',
    'Bana da {who} gibi geliyor',
    'Benim oyum da {who}',
    '{who} bence de',
    'Tamam, {who} o zaman',
    'Madem öyle, {who}',
    'Katılıyorum, {who} 👍',
    'Ben de tam {who} yazacaktım',
    'Aklın yolu bir: {who}',
  ],
  slept: [
    'Ben köylüyüm, gece mışıl mışıl uyudum',
    'Yatar yatmaz sızmışım valla',
    'Rüyamda bile vampir gördüm 😅',
    'Horoz ötene kadar deliksiz uyudum',
    'Başımı yastığa koydum, gerisini hatırlamıyorum',
    'Uykum ağırdır, top atsan duymam',
    'Erkenden yattım, bir şey görmedim',
    'Alarm çalana kadar kıpırdamadım',
    'Yorganı kafama çektim, bir açtım sabah',
    'Dizi izlerken sızmışım, sonunu bilen var mı?',
    'Kulak tıkacıyla yatarım, hiçbir şey duymadım',
  ],
  /** Only who is awake at night could know it. */
  awake: [
    'Gece köpekler hiç susmadı ya',
    'Ay ne güzeldi gece, her yer apaydınlık',
    'Gece ayaz vardı, ellerim dondu',
    'Sokak lambası gece yine yanmıyordu',
    'Gece bekçi iki kere geçti sokaktan',
    'Gece sokaklar bomboştu, in cin top oynuyordu',
    'Karanlıkta ayağımı taşa çarptım, hâlâ acıyor',
    'Gece baykuş öttü durdu, ürperdim',
    'Saat üçte hâlâ birkaç evde ışık vardı',
    'Rüzgâr bütün gece kapıları çarptı',
  ],
  insisted: [
    'Ne dediysem o, arkasındayım',
    'Söyledim ya, yukarı bakın 🙂',
    'Bir kere söyledim, lafım değişmez',
    'Hâlâ aynı şeyi diyorum, ister inanın ister inanmayın',
  ],
  explained: [
    'Öyle hissettim, elimde kanıt yok',
    'Sebebi yok, içime öyle doğdu',
    'Birinden başlamak lazımdı',
    'İlk aklıma gelen oydu, saklamıyorum',
    'Sezgi işte, çok kurcalama 🔮',
    'Bakışını beğenmedim desem yeter mi 😄',
    'İlk gün kimde kanıt var ki',
    'Lafın gelişi dedim, büyütmeyin',
    'Ortaya attım, bakalım ne diyecek dedim',
    'Yanılabilirim, fikrimi değiştirmeye açığım',
    'Bir şey bildiğimden değil, içim rahat etmedi',
    'Tahmin işte, siz de bir isim söyleyin',
  ],
  denied: [
    'Yok artık, ben miyim vampir 😂',
    'Ben vampir olsam böyle mi konuşurum 😅',
    'Beni asarsanız pişman olursunuz',
    'Boşuna bana bakmayın, yarın anlarsınız',
    'Ben değilim, bu kadar emin konuşmayın',
    'Beni gönderin, sabah yine biri ölür',
    'Yanlış kapıyı çalıyorsunuz 🙂',
    'Yemin ederim ben değilim',
    'Ben mi? Şu an sarımsaklı yoğurt yiyorum 🧄',
    'Kan görünce bayılırım ben 😅',
    'Güneşte oturuyorum, yanmadım işte ☀️',
    'Oyunuza yazık olur, ben değilim',
    'Alındım şimdi 😄 ben masumum',
    'Dişim çekildi, neyle ısıracağım 😂',
    'Vejetaryenim ben, bana uymaz 🥦',
    'Annem duymasın vampir dediğinizi 😅',
    'Hadi oradan, ben karıncayı incitmem 🐜',
    'Kolonya getirin, fenalaştım 😄',
  ],
} satisfies Record<string, readonly string[]>;

/**
 * The union of the group names, taken from the table itself, so a new group joins it without a
 * second edit. This works because the table uses "satisfies": the shape is checked, yet the exact
 * keys survive. With a Record<string, ...> annotation instead, this type would be plain string and
 * a misspelt group name would compile.
 */
export type GeceLine = keyof typeof GECE_LINES;

/**
 * Puts a backslash before each character that has a meaning in a pattern, so that the wording
 * matches literally: "ne oldu?" becomes "ne oldu\?". Unescaped, the question mark would make the
 * letter before it optional, and the real line with its question mark would no longer match.
 * Braces are not in the set, because text of the form "{word}" has already been split off before a
 * part gets here.
 */
const escaped = (text: string) => text.replace(/[.?*+^$()|[\]\\]/g, '\\$&');

/**
 * Built once at load, one entry for each template, in the order in which the groups and their
 * lines are written above. That order matters, since the search takes the first entry that fits:
 * where two templates could match the same text, the earlier one decides the kind.
 */
const TEMPLATES = Object.entries(GECE_LINES).flatMap(([kind, lines]) =>
  lines.map((template) => {
    // The parentheses around the whole split pattern keep the placeholders in the result instead
    // of dropping them. A template "a {who} b" gives "a ", "{who}", " b". One that begins or ends
    // with a placeholder gives an empty string at that end, which adds nothing to the pattern.
    // Folding comes first, so it has to leave "{who}" exactly as it is, or the comparison in the
    // next step would miss it.
    const parts = foldSearch(template).split(/(\{\w+\})/);
    // Only "{who}" becomes a capturing group, because the lookup reads the name from group 1.
    // Other placeholders match any text of at least one character but are not captured. If
    // "{dead}" were captured too, a line such as "{dead} gözcüydü ve {who} dedi, unutmayın" would
    // put the dead one in group 1 and the wrong name would be tested. A placeholder that occurs
    // twice, like "{role}" in one of the exposed lines, may stand for different text each time.
    const sound = parts.map((part) => (part === '{who}' ? '(.+)' : part.startsWith('{') ? '.+' : escaped(part)));
    // Anchored at both ends, so the whole text has to be the line: one quoted inside a longer
    // sentence does not count as said. Apart from folding, "Benim oyum da {who}" becomes ^Benim
    // oyum da (.+)$. There is no g flag, and these shared patterns depend on that: with one, exec
    // would remember its position after a match and could miss the same line on the next call.
    // Object.entries types its keys as string, hence the cast.
    return { template, kind: kind as GeceLine, sound: new RegExp(`^${sound.join('')}$`) };
  }),
);

/** Which of these lines somebody has said, if any. A person's "Bence Kaan haklı" is none, so one may say who can be meant. */
export function lineSaid(text: string, isName = (_name: string) => true) {
  // Has to be the same folding as was used for the templates, since the patterns contain folded
  // wording. It also means that the name handed to isName is folded, so a caller must compare it
  // with folded names and not with names as they are displayed.
  const heard = foldSearch(text);
  // Returns the shared table entry itself, with the template in its original spelling, its kind
  // and its pattern, or undefined when nothing fits. The name that was found is not part of the
  // result.
  return TEMPLATES.find(({ sound }) => {
    // The group is greedy, so the name takes as much text as the rest of the template allows. For
    // "{who} {role} ise dokunmayalım", the text "Ali Can doktor ise dokunmayalım" gives "Ali Can"
    // as the name and leaves "doktor" for the role. Only this one division is tested; a shorter
    // name is not tried if isName refuses it.
    const found = sound.exec(heard);
    // Group 1 is undefined for templates without "{who}", and these count as said on the match
    // alone, whatever stands in for "{role}", "{line}" or "{dead}". Otherwise isName decides, and
    // a refusal only moves the search on to the next template. "Bence Kaan haklı" fits "Bence
    // {who}" with "Kaan haklı" as the name, folded: the default isName accepts that, so a caller
    // who wants such sentences left out has to pass its own check.
    return found !== null && (found[1] === undefined || isName(found[1]));
  });
}
