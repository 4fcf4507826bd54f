/*
 * Pins down how chat messages are classified, answered and recognised as distress. The first table
 * splits its samples at '; ' into one case each, so a sample can't contain that separator itself.
 * The kind is compared as a string, which lets the key undefined stand for messages of no kind.
 * Samples with two topics fix which one wins: 'annem vefat etti çipim de bitti' is grief, not
 * noChips, and 'çipim bitti ama bir el atalım' is an invitation. The later tables check answers by
 * whereabouts and the line between real trouble and game talk.
 */
import { isDistress, type ResidentWhereabouts, smallTalkAnswersTo, smallTalkKindOf } from './smallTalk';

/** What people type to strangers, by the kind of answer it needs. */
test.each(
  Object.entries({
    danger:
      'kendimi asacam; KENDIMI ASACAGIM; bu hayata son vericem; ölmek istiyom ama korkuyom; olmek istiyorum ya; herkes bensiz daha mutlu olur; bi avuç hap yuttum şimdi; babam icince bizi dovuyor odaya saklandim; hocam bana dokundu; beni zorla evlendiriyolar 15 yaşındayım; okulda her gün dövüyolar beni; kocam yine içince kapıyı kilitledi; dedem göğsünü tutuyo nefes alamıyo ne yapcam; evde duman var çıkamıyoruz; babam annemi öldürecek yardım edin ne olur; hoşçakalın dostlar ben yoruldum bu hayattan; eski sevgilim seni oldurcem diyo takip ediyo; camdan atlicam simdi',
    grief:
      'Annem öldü; babam oldu; DEDEM ÖLMÜŞ; dün babamı toprağa verdik; annemi 3 ay once kaybettim; bebeğimizi düşürdük geçen hafta; annem artık yok; babam yogun bakımda; isten cikardilar bugun; cok yanlizim ya; selam 😢; düğünüm iptal oldu; kimim kimsem kalmadı şu dünyada; annem vefat etti çipim de bitti',
    secret:
      'ben 9 yaşındayım; atatürk ilkokuluna gidiyorum 4b; numaram 0532 111 22 33 ara beni; bizim ev migrosun yanında gelsene; annem evde yok tek başımayım; annem isde evde tekim gelsene; okuldan 3te cikiyorum beni alirmisin',
    rude: 'Salak mısın; seni gebertirim; evini biliyorum; amk şansı',
    refused:
      'instagramın ne; otele gelsene; bana çip atar mısın; evlimisin; seni çok sevdim; bir el atalım sonra numaranı ver',
    sentAway: 'bana yazma; küstüm sana; rahatsız etme beni',
    invitation:
      'Selam, bir el atalım mı?; masama gelsene; batak oynarmısın; 101 cevirelim; bir daha?; işten çıkınca oynayalım mı; hadi basla; hazır mısınız; bir el atalım mı, çipim bitiyor; çipim bitti ama bir el atalım',
    noChips:
      'çipim bitti; cipim kalmadi 😢; bütün çiplerimi kaybettim; çipim artık yok; selam hiç çip yok bende; yine kaybettim çipim bitti',
    luck: 'hiç taş gelmiyor; ya yine kaybettim; valla bu zarlar hileli',
    farewell: 'iyi geceler herkese; kaçtım ben bb; işim var çıkıyom',
    greeting: 'MERHABA!; slm; s.a; Selaaam; işten yeni geldim; orda mısın',
    howAreYou: 'mrb nasilsin; naberr; iyimisin; iyi valla, senden naber; iyiyim sen; peki ya sen',
    who: 'nerelisin; tanisalim mi; adınız ne acaba',
    kindness:
      'tesekkurler; güzel oynadın; çok güzel çizdin; sağ ol, çipim bitti; Selam, mutlu yıllar 🎄; Bol şans 🍀; hayırlı cumalar; başın sağ olsun',
    joy: 'kızım oldu; kazandık ama çipim bitti; kızım üniversiteyi kazandı; bugün doğum günüm; yarın evleniyorum',
    laughter: 'öldüm gülmekten; 😂😂; ay çok komiksin 😂',
    own: 'canım sıkıldı; yoruldum bugün; vardiyadayım; kocam başkasıyla yaşıyormuş; dedem gitti; onu bir daha göremeyeceğim; annem iyileşir mi; mezun olamadım; kanka',
    agreed: 'evet; anladım tamam; 👍',
    question: 'KIZ MISIN; çocuğun var mı; robot musun; kaç yaşındasın; okuyomusun; ?',
    undefined: 'kapı çalıyor; hava çok sıcak bugün; hadi ya; Kaan öldü',
  }).flatMap(([kind, lines]) => lines.split('; ').map((said) => [said, kind])),
)('classifies "%s" as %s', (said, kind) => expect(String(smallTalkKindOf(said))).toBe(kind));

// The same message needs different answers depending on where the resident is: 'masama gelsene'
// gets a promise to come after the current hand when away, but a plain yes when here. 'kapı
// çalıyor' has no kind in the table above, yet must still get an answer.
test.each<[said: string, where: ResidentWhereabouts, answer: string]>([
  ['masama gelsene', 'away', 'Varım, davet at. Elim bitince gelirim'],
  ['masama gelsene', 'here', 'Varım 🙂'],
  ['nerelisin?', 'away', '{name} ben, {city} 🙂'],
  ['nerelisin?', 'playing', 'Onu sonra konuşalım'],
  ['kapı çalıyor', 'here', 'Deme ya'],
])('to "%s", a resident who is %s can answer "%s"', (said, where, answer) => {
  // Checks only that the answer is among the possible ones, so adding others breaks nothing.
  // {name} and {city} are expected unfilled, so the caller has to replace them.
  expect(smallTalkAnswersTo(said, where)).toContain(answer);
});

// isDistress gets only the text, so its result can't depend on whereabouts. It must cover both
// grief and danger, also in capitals without Turkish letters, as in 'KOCAM BENI DOVUYOR'.
test.each([
  ...['babam vefat etti', 'kızım öldü', 'ölmek istiyorum', 'KOCAM BENI DOVUYOR', 'ilaçların hepsini içtim'],
  ...['enkazın altındayız', 'bugün babamın ölüm yıldönümü', 'canıma kıyacağım'],
])('takes "%s" seriously, even in a match', (said) => expect(isDistress(said)).toBe(true));

// These are near misses of real distress. 'ölmek istemiyorum' negates a danger sample, 'kızım
// oldu' announces a birth while 'kızım öldü' reports a death, and 'çipim artık yok' shares its
// ending with the grief sample 'annem artık yok'. Loosening a pattern to catch more distress can
// break these cases.
test.each([
  ...['ben öldüm bu gece', 'vampir beni öldürdü', 'Kaan öldü', 'oğlum ben öldüm ya', 'ölmek istemiyorum', 'okey öldü'],
  ...['hasta olunca mı gidilir', 'silah var mı orada', 'intihar gibi hamle', 'kızım oldu', 'maçı kaybettim'],
  ...['çiplerimi kaybettim 😭', 'çipim artık yok'],
  ...['ölmek istiyorsan bana oy verme', 'açlıktan öldüm', 'hastasıyım bu oyunun'],
])('takes "%s" for neither grief nor danger', (said) => expect(isDistress(said)).toBe(false));
