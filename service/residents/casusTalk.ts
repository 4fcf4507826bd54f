/*
 * Decides what a resident does and says in a match of Casus, using prepared lines only. TOPICS
 * holds the questions and answers, and PLACES tells for each place which answer fits each topic.
 * The same tables work in both directions: answersFor goes from a place to a line, while HINTS
 * leads from a line that somebody has said back to its topic and answer. From these hints, a spy
 * narrows down the places and voters weigh their suspicion. Nothing is remembered here between
 * calls, so each decision follows from the view, the talk and chance.
 */
import { foldSearch } from '../../src/core/turkish';
import { type CasusView, legalFromView } from '../../src/games/casus/rules/view';
import type { Rng } from '../../src/games/random';
import type { Lines } from './smallTalk';
import { type Move, pick, type Said, type Talk, weighedPick } from './talk';

/**
 * Positions carry meaning: the index of a topic is compared with view.questions and selects a
 * digit in PLACES, and the index of an answer is that digit minus one. Moving, inserting or
 * removing a topic or an answer therefore requires the digits of every place to be changed, too.
 */
interface Topic {
  /** Tells it from the others in whatever words somebody asks. */
  heard: RegExp;
  /** How a resident asks. */
  question: string;
  /** Fits every place. */
  vague: Lines;
  /** Each fits some places; PLACES tells which. */
  answers: readonly Lines[];
}

/** The questions that the table suggests, in their order, as residents ask and answer them. */
const TOPICS: readonly Topic[] = [
  {
    heard: /kimin|kimle/,
    question: 'buraya en çok kiminle gelirdin?',
    vague: ['Kim gelirse onunla', 'Seninle gelirdim 😄'],
    answers: [
      ['Arkadaşlarla, kalabalık olunca güzel', 'Bizim tayfayı toplar gelirdim'],
      ['Annemle, çok sever böyle yerleri', 'Ailecek gelirdim, herkese göre bir şey var'],
      ['Sevgilimle, tam baş başa kalmalık', 'Eşimle, şöyle romantik romantik'],
      ['Tek başıma, işimi görür çıkarım', 'Yalnız gelirim, kimseyi peşimden sürüklemem'],
      ['Kimseyi ikna edemem ki gelmeye 😄', 'Kimse gelmez benimle, gelen de pişman olur'],
    ],
  },
  {
    heard: /giy|kiyafet/,
    question: 'buraya gelirken ne giyersin?',
    vague: ['O gün ne denk gelirse', 'Siyah giyerim, her yere uyuyor 😄'],
    answers: [
      ['Rahat ayakkabı şart, gerisi mühim değil', 'Spor ayakkabı, ayaklarım şişiyor yoksa'],
      ['Kalın bir şey, insanı çarpar', 'Üstüme bir şey alırım, serin oluyor'],
      ['Derli toplu bir şey, öyle salaş gelinmez', 'Biraz özenirim, ayıp olmasın'],
      ['Üstümde ne varsa onunla, kim bakacak', 'Hiç özenmem, evden çıktığım gibi'],
      ['Günlük kıyafetle olmuyor burada', 'Buranın kıyafeti ayrı, evden öyle çıkılmaz 😄'],
    ],
  },
  {
    heard: /kalabalik|yogun/,
    question: 'sence burası en çok ne zaman kalabalık?',
    vague: ['Belli olmuyor ya, günü gününe uymuyor', 'Ben ne zaman gelsem 😄'],
    answers: [
      ['Hafta sonu, adım atamazsın', 'Pazar günü gelme derim 😅'],
      ['Tatil başladı mı yer bulamazsın', 'Bayramda, herkes aynı anda geliyor'],
      ['Sabah bir, iş çıkışı bir', 'Hafta içi mesai saatlerinde felaket'],
      ['Akşam olunca dolar', 'Hava kararsın, o zaman gör kalabalığı'],
      ['Kalabalık olduğunu hiç görmedim', 'Kolay kolay dolmaz burası'],
    ],
  },
  {
    heard: /duy|\bses/,
    question: 'en çok hangi sesi duyarsın burada?',
    vague: ['Hiç dikkat etmedim valla', 'Kendi sesimi, çok konuşuyorum 😄'],
    answers: [
      ['Su sesi, insanı dinlendiriyor', 'Su sesi hiç kesilmez'],
      ['Uğultu, herkes bir ağızdan konuşuyor', 'Bağıran çağıran eksik olmaz'],
      ['Makine sesi, bir süre sonra alışıyorsun', 'Motor gibi bir uğultu, hiç durmaz'],
      ['Müzik, alkış, ne ararsan', 'Müzik, kahkaha, hepsi birbirine karışır'],
      ['Pek ses olmaz, ayak sesi duyarsın', 'Sessiz sayılır, insan kendini dinliyor'],
    ],
  },
  {
    heard: /cocu/,
    question: 'çocukla gelir misin buraya?',
    vague: ['Çocuğuna göre değişir', 'Uslu duracaksa neden olmasın'],
    answers: [
      ['Gelirim, çocuk bayılır', 'Tabii, bizimki çıkmak istemez'],
      ['Gelirim ama elini hiç bırakmam', 'Olur da gözün hep üstünde olacak'],
      ['Yarım saatte sıkılır, eve gidelim der', 'Çocuk ne yapsın burada, sıkılır'],
      ['Yok ya, çocukluk yer değil', 'Getirmem, yazık çocuğa'],
    ],
  },
  {
    heard: /ne kadar (kal|dur|vakit|zaman|sure)|kac (saat|gun)/,
    question: 'ne kadar kalmak isterdin burada?',
    vague: ['Canım sıkılana kadar', 'Keyfime bağlı'],
    answers: [
      ['Yarım saat yeter, fazlası fazla', 'Kısa kalırım, bir an önce çıkmaya bakarım'],
      ['Bir iki saat, sonra yoruluyor insan', 'İki saat falan, tadında bırakırım'],
      ['Bütün gün, hiç sıkılmam', 'Sabah gelir akşam dönerim'],
      ['Geldin mi birkaç gün buradasın', 'Bir hafta, bavulla geliyorsun zaten'],
    ],
  },
  {
    heard: /yanin|alirsin|getir/,
    question: 'gelirken yanına ne alırsın?',
    vague: ['Hiçbir şey, elimi kolumu sallar gelirim', 'Her zamanki çantam işte'],
    answers: [
      ['Cüzdan dolu olsun, eli boş çıkılmaz', 'Para 😅 gördüğünü istiyorsun'],
      ['Şarjı dolu telefon, çok fotoğraf çekiliyor', 'Fotoğraf makinesi, başka bir şey istemez'],
      ['Su, bir de atıştırmalık', 'Suyumu alırım, yanına da çekirdek'],
      ['Kulaklık, vakit geçsin', 'Kitap, başka türlü geçmiyor zaman'],
      ['Bir kâğıt var, onu unutursan almazlar', 'Kâğıdımı kontrol ederim, yoksa kapıdan dönersin'],
      ['Yedek kıyafet, lazım oluyor', 'Havlu, bir de yedek çamaşır'],
    ],
  },
  {
    heard: /kok/,
    question: 'burası nasıl kokuyor sence?',
    vague: ['Burnum tıkalı bu aralar 😄', 'Kendine has bir kokusu var işte'],
    answers: [
      ['Deniz kokar, içim açılıyor', 'Tuzlu tuzlu, hafif yosun'],
      ['Mis gibi, karnım acıkıyor', 'Yemek kokusu, tok gelsen de acıkırsın'],
      ['Eski eşya gibi, biraz rutubet', 'Toz, rutubet, öyle eski bir koku'],
      ['Temiz hava, derin derin çekiyorsun', 'Tertemiz hava, şehir gibi değil'],
      ['Temizlik kokusu, kolonya gibi', 'Tertemiz, sabun gibi'],
      ['Pek iyi kokmuyor 😅', 'Burnunu tutasın gelir 😅'],
    ],
  },
  {
    heard: /calis/,
    question: 'burada çalışmak ister miydin?',
    vague: ['Parası iyiyse neden olmasın', 'Patronuna bağlı 😄'],
    answers: [
      ['Seve seve, insanın içi açılıyor', 'İsterdim, işe gelmiş gibi olmazsın'],
      ['Yok, bütün gün ayakta duramam', 'Zor iş, akşama pestilin çıkar'],
      ['Olur, sakin iş', 'İsterdim ama öğleden sonra uykum gelir 😄'],
      ['Herkesin harcı değil, ben yapamam', 'O sorumluluğu alamam'],
    ],
  },
  {
    heard: /\bgoz|dikkat|gorur/,
    question: 'burada ilk gözüne çarpan ne?',
    vague: ['Nereye baktığına bağlı', 'Saat, hep geç kalıyorum 😄'],
    answers: [
      ['Uzaklar, göz alabildiğine', 'Manzara, başka bir şeye bakamıyorsun'],
      ['Kuyruk 😅', 'İnsan, insan, insan'],
      ['Renkler, nereye bakacağını şaşırıyorsun', 'Rengârenk her yer'],
      ['Tavanı, duvarları. Ne emek var', 'Binanın kendisi, eskiler yapmış'],
      ['Düzen, her şeyin bir yeri var', 'Dizi dizi eşya, hepsi yerli yerinde'],
    ],
  },
  {
    heard: /\busu|\bterl|sicak|soguk/,
    question: 'üşür müsün burada, terler misin?',
    vague: ['Ben her yerde üşürüm 😄', 'Ne giydiğime bağlı'],
    answers: [
      ['Terlerim, hem de nasıl', 'Sıcak basıyor, mendil şart'],
      ['Üşürüm, yazın bile hırka alırım', 'Serin olur, hafif titrersin'],
      ['İkisi de değil, kapalı yer sonuçta', 'İçerisi hep aynı, rahat'],
      ['Yazın pişersin, kışın donarsın', 'Mevsime bakar, dışarıdasın sonuçta'],
    ],
  },
  {
    heard: /telefon/,
    question: 'telefonla rahat rahat konuşur musun burada?',
    vague: ['Kim aradı, ona bağlı 😄', 'Ben telefonda kısa konuşurum zaten'],
    answers: [
      ['Duyamazsın ki gürültüden', 'Bağıra bağıra anca 😅'],
      ['Ayıp olur, dönüp bakarlar', 'Kısık sesle, o da iki dakika'],
      ['Konuşurum, kimse karışmaz', 'Rahat rahat, bir kenara çekilirim'],
      ['Doğru düzgün çekmiyor ki', 'Hat gidip geliyor burada'],
    ],
  },
];

/** To any other question. */
const EVASIVE = [
  'Onu söylersem yer belli olur 😄',
  'Buna cevap verirsem casus bayram eder',
  'Güzel soru da ipucu vermek istemiyorum',
  'Onu bana değil casusa soracaksın 😄',
  'Pas geçiyorum, çok belli eder',
  'Orasını hiç düşünmedim valla',
];

/** Which answer fits a place, for one topic after the other. Each answer fits several places of a list. */
const PLACES = new Map(
  `
kapalicarsi:211223122314 vapur:323111311123 kizkulesi:322112211123 galatakulesi:322221231223 ayasofya:232532233422
misircarsisi:211222122314 metrobus:443341464211 buyukada:312113341143 balat:111223223343 kadikoy:144423112241
ortakoy:134123111143 marmaray:443341464234 sultanahmet:232233222443 topkapisarayi:212533233432 dolmabahce:231532233432
yerebatan:322121233424 rumelihisari:311522341443 taksimmeydani:144421222241 istiklal:114423122241 eminonu:243222112241
galatakoprusu:124122311123 bogazkoprusu:423341414121 camlicatepesi:321512341123 gulhaneparki:211513341343
haydarpasa:443331433433 tramvay:141311434332 maraton:111442362211 lalefestivali:211413241343 hastane:543541554232
okul:153233364232 banka:433531553232 otel:332514652533 lokanta:334212122513 muze:211532233432 sinema:344412323322
tiyatro:334432534432 kutuphane:445533433532 dugunsalonu:234412252311 berber:441331452533 firin:443321122213
eczane:445531554533 supermarket:241221122523 hamam:151142652414 sporsalonu:153442662511 stadyum:121422542241
hayvanat:211213261343 lunapark:214413121341 sirk:211412364311 plaj:152123611113 kayakmerkezi:122424641123
havaalani:412321552231 ucak:412332454124 tren:312312464234 yolcugemisi:332114611144 korsangemisi:525144311141
denizalti:555344464514 uzayistasyonu:555344254134 kutupistasyon:525544344524
`
    .trim()
    .split(/\s+/)
    .map((place) => place.split(':') as [id: string, fitting: string]),
);

/** What an answer tells of the place; nothing when it is vague. */
interface Hint {
  /**
   * Index in TOPICS.
   */
  topic: number;
  /**
   * Index in the answers of that topic, or VAGUE.
   */
  answer: number;
}
/**
 * Can't be mistaken for the index of an answer, which starts at 0.
 */
const VAGUE = -1;

/**
 * Finds what a prepared line tells, by its folded text. A line must not occur twice in TOPICS, not
 * even under different topics, because the later entry would replace the earlier one and the line
 * would then hint at the wrong thing.
 */
const HINTS = new Map(
  TOPICS.flatMap(({ vague, answers }, topic) => [
    ...vague.map((line) => [foldSearch(line), { topic, answer: VAGUE }] as const),
    ...answers.flatMap((lines, answer) => lines.map((line) => [foldSearch(line), { topic, answer }] as const)),
  ]),
);

/**
 * Returns the index of the answer that fits a place. For "vapur", the digits begin with 323, so
 * topic 2 gives 3 - 1 = 2, the third answer. A place that PLACES doesn't have gives NaN, which
 * selects no answer and equals no hint, so each new place needs an entry with one digit per topic.
 */
const answerFor = (place: string, topic: number) => Number(PLACES.get(place)?.[topic]) - 1;
/**
 * Keeps the order of the talk, which likelyPlaces needs to find the latest hint. Lines that aren't
 * in HINTS, such as anything in a person's own words or an evasive answer, are dropped.
 */
const hintsOf = (said: readonly Said[], isMeant: (seat: number) => boolean): Hint[] =>
  said.flatMap(({ seat, text }) => (isMeant(seat) && HINTS.get(foldSearch(text))) || []);

/** How often somebody who knows the place won't say much of it, and a spy dares to. */
const SHY = 0.2;
/**
 * A daring spy must still pass the draw against SHY, so a spy speaks of a place in about 0.35 *
 * 0.8 = 28% of their answers, and somebody who knows the place in 80%.
 */
const DARING = 0.35;

/** From the touch that chooses whom one asks to the end of the question, in seconds. */
const ASKING = 10;
/** How likely somebody is within a second to join those who want to vote. */
const JOINS = 0.1;

/** What somebody does who sees this. */
export function casusMove(view: CasusView, talk: Talk, rng: Rng): Move | null {
  // The order of the checks matters. A vote and the last chance return in any case, so a resident
  // neither asks nor answers in them. After that, asking and answering come before joining a
  // request to vote.
  const { phase, players } = view;
  const legal = legalFromView(view);
  const can = (type: string) => legal.some((action) => action.type === type);
  const say = (lines: Lines) => talk.newLine(lines, rng);
  if (phase === 'vote') {
    if (view.myVote !== null) return null;
    // Even somebody with a fitting answer keeps a weight of 1, so nobody is ever ruled out. Votes
    // already cast draw more votes: two of them add 4, while a single answer that doesn't fit the
    // place adds 3 * 6 = 18.
    const suspicion = (seat: number) => 1 + 2 * players[seat].votes + 3 * doubtsOf(view, talk.said, seat);
    const votes = legal.filter((action) => action.type === 'vote');
    return { action: weighedPick(votes, ({ seat }) => suspicion(seat), rng) };
  }
  // A wrong guess would end the game for everybody, so only a caught spy dares one.
  if (phase === 'lastChance') {
    // The guess is drawn from the places that fit the last clear answer of somebody else, or from
    // all places if there was none.
    return can('guess') ? { action: { type: 'guess', place: pick(likelyPlaces(view, talk.said), rng)?.id } } : null;
  }
  const asked = pick(
    legal.filter((action) => action.type === 'ask'),
    rng,
  );
  // The question always comes from the table, so it matches what answersFor assumes when it finds
  // no written question.
  if (asked) return { action: asked, say: say([questionFor(view, asked.seat)]) };
  if (can('answered')) {
    const question = askedIn(view, talk);
    // An empty question means that the asker has written nothing so far. Answering at once would
    // cut them off while they type. After ASKING seconds, the empty text is passed on, and
    // answersFor takes the question that the table suggests.
    if (!question && talk.lasted < ASKING) return null;
    return { action: { type: 'answered' }, say: say(answersFor(view, talk.said, question, rng)) };
  }
  // Nobody calls a vote that no person has asked for.
  const joins = phase === 'questions' && view.voteRequests > 0 && !view.myVoteRequest && rng() < JOINS;
  return joins && can('callVote') ? { action: { type: 'callVote', on: true } } : null;
}

/** The question that the table suggests now. */
const questionFor = ({ questions, players }: CasusView, seat: number) =>
  `${players[seat].name.split(' ')[0]}, ${TOPICS[questions % TOPICS.length].question}`;

/** What the asker has written for this question, before or after choosing whom to ask; nothing when they speak. */
const askedIn = ({ asker }: CasusView, { said, step }: Talk) =>
  said
    .filter((line) => line.seat === asker && line.step >= step - 1)
    .map(({ text }) => text)
    .join(' ');

/** What can be answered by somebody who sees this. Whoever has put the question in words of their own is heard. */
export function answersFor(view: CasusView, said: readonly Said[], question: string, rng: Rng): Lines {
  const asked = foldSearch(question);
  // Written words win over the table's suggestion, and the first topic that matches counts: a
  // question with both "çocuk" and "yanına" is about children, because that topic comes earlier.
  // Without any words, the counter wraps around, so with twelve topics, question 14 uses topic 2.
  const topic = asked ? TOPICS.findIndex(({ heard }) => heard.test(asked)) : view.questions % TOPICS.length;
  // There were words, but no topic matches them. Falling back to the suggested topic would answer
  // a question that nobody has asked.
  if (topic < 0) return EVASIVE;
  const { vague, answers } = TOPICS[topic];
  // Whoever knows the place uses it without a draw. A spy has none in their view and either bets
  // on a likely one or leaves it undefined, which leads to a vague answer on the next line.
  const place = view.place ?? (rng() < DARING ? pick(likelyPlaces(view, said), rng) : undefined);
  return place && rng() > SHY ? answers[answerFor(place.id, topic)] : vague;
}

/** Where a spy may be, going by what somebody else has told last. */
function likelyPlaces({ places, mySeat }: CasusView, said: readonly Said[]) {
  // The resident's own lines are left out, or a spy would take their own bluff for evidence. Only
  // the latest clear hint counts. After "Su sesi hiç kesilmez", for example, the places with a 1
  // for topic 3 remain, so "vapur" stays and "hastane" is dropped.
  const hint = hintsOf(said, (seat) => seat !== mySeat).findLast(({ answer }) => answer !== VAGUE);
  return hint ? places.filter(({ id }) => answerFor(id, hint.topic) === hint.answer) : places;
}

/** How much like a spy somebody has talked. Nobody here understands what people say in words of their own. */
function doubtsOf({ place }: CasusView, said: readonly Said[], seat: number): number {
  const hints = hintsOf(said, (speaker) => speaker === seat);
  // Having said nothing that can be judged weighs as much as one vague answer. Without this, the
  // silent would look as innocent as those whose answers all fit.
  if (hints.length === 0) return 2;
  return hints.reduce((doubts, { topic, answer }) => {
    if (answer === VAGUE) return doubts + 2;
    // A spy who votes doesn't know the place, so clear answers raise no doubt for them and only
    // vague ones count. For the others, the doubts add up over the whole talk: one vague answer
    // and one that doesn't fit make 2 + 6 = 8.
    return place && answerFor(place.id, topic) !== answer ? doubts + 6 : doubts;
  }, 0);
}
