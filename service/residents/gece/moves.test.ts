import { type GeceState, newGeceMatch } from '../../../src/games/gece/rules/match';
import type { GeceRole } from '../../../src/games/gece/rules/roles';
import { seededRng } from '../../../src/games/random';
import { moveOf } from '../moveOf';
import { movesOf, rehearse } from '../rehearsal';
import { type Said, Talk } from '../talk';
import { accuses } from './beliefs';
import { type Means, meaningOf } from './hearing';
import { GECE_LINES, type GeceLine } from './lines';

const VILLAGE: [name: string, role: GeceRole][] = [
  ['Elif', 'vampire'],
  ['Umut Ş.', 'vampire'],
  ['Defne', 'seer'],
  ['Kaan', 'doctor'],
  ['Işıl', 'villager'],
  ['Çağrı Koç', 'villager'],
  ['Ebru', 'villager'],
];
/** What residents say comes with its meaning; anything else is a person's line. */
function sayingOf(text: string): Pick<Said<Means>, 'line' | 'means'> {
  for (const [kind, lines] of Object.entries(GECE_LINES)) {
    for (const line of lines) {
      const parts = line.split(/\{\w+\}/).map((part) => part.replace(/[.?*+^$()|]/g, '\\$&'));
      const facts = [...line.matchAll(/\{(\w+)\}/g)].map(([, fact]) => fact);
      const found = new RegExp(`^${parts.join('(.+)')}$`).exec(text);
      const fact = (name: string) => found?.[1 + facts.indexOf(name)] ?? '';
      if (found && (!facts.includes('who') || seatOf(fact('who')) >= 0))
        return {
          line,
          means: meaningOf(kind as GeceLine, seatOf(fact('who')), fact('role') === 'doktor' ? 'doctor' : 'seer'),
        };
    }
  }
  return {};
}

const seatOf = (name: string) => (name ? VILLAGE.findIndex(([other]) => other.startsWith(name)) : -1);

function newVillage() {
  const seats = VILLAGE.map(([id]) => ({ id, name: id, avatarUrl: null, isBot: false, level: 1, isVip: false }));
  return newGeceMatch({ seats, options: {}, tableId: 't', tableName: '', stake: 0 }, () => 0, 0);
}

/** The second day; `said` holds lines like "Elif: Bence Ebru", those of the first day begin with "1 ". */
function movesIn(
  name: string,
  phase: 'day' | 'vote',
  said: string[],
  changes: Partial<GeceState> = {},
  dead = '',
  cards = VILLAGE,
  lasted = 60,
) {
  const match = newVillage();
  const players = match.players.map((player, i) => {
    const end = player.name === dead && { dead: true, death: { cause: 'vote' as const, round: 1 } };
    return { ...player, role: cards[i][1], ...end };
  });
  const lines = said.map((line): Said => {
    const [, first, speaker, text] = /^(1 )?(.+?): (.+)$/.exec(line)!;
    return {
      seat: seatOf(speaker),
      text,
      ...sayingOf(text),
      round: first ? 1 : 2,
      step: !first && (changes.phase ?? phase) === 'day' ? 1 : 0,
    };
  });
  return movesOf('gece', { ...match, players, phase, round: 2, ...changes }, seatOf(name), lines, lasted);
}

const looked = (name: string) => ({ round: 1, seat: seatOf(name), role: VILLAGE[seatOf(name)][1] });
const votesFor = (name: string) => ({
  phase: 'vote' as const,
  votes: VILLAGE.map(([, role]) => (role === 'villager' ? seatOf(name) : null)),
});
const saved = { lastProtect: seatOf('Ebru'), lastNight: { round: 2, victim: null } };

test.each<[string, string, string[], Partial<GeceState>, RegExp | null, dead?: string]>([
  [
    'a seer names the vampire that was found',
    'Defne',
    [],
    { seerLog: [looked('Ebru'), looked('Elif')] },
    /(?=.*Elif)(?=.*gözcü)/i,
  ],
  [
    'a seer who is about to be sent away speaks out',
    'Defne',
    ['Defne: Bence Kaan', 'Elif: Bence Defne'],
    { ...votesFor('Defne'), seerLog: [looked('Ebru')] },
    /gözcü.*Ebru temiz/i,
  ],
  ['a vampire plays the seer then', 'Elif', [], votesFor('Elif'), /gözcü/i],
  ['a doctor tells who they are then', 'Kaan', [], votesFor('Kaan'), /doktor benim/],
  ['anybody else begs', 'Ebru', [], votesFor('Ebru'), /Yazık edeceksiniz bana/],
  [
    'whoever is called by their card comes forward',
    'Kaan',
    ['Kaan: Bence Elif', 'Ebru: İkinizden biri. Doktor olan söylesin'],
    {},
    /doktor benim/,
  ],
  [
    'a person says one thing after the other',
    'Kaan',
    ['Kaan: Bence Elif', 'Ebru: ben gözcüyüm, Işıl köylü, ona dokunmayın. Kaan, Elif’ten niye şüphelendin?'],
    {},
    /Elif nerede, sesi çıkmıyor/,
  ],
  [
    'whoever is called innocent has nothing to deny',
    'Işıl',
    ['Işıl: Bence Elif', 'Ebru: Işıl köylü, ona dokunmayın. Kaan, neden Elif?'],
    {},
    null,
  ],
  [
    'what a seer has seen is believed at once',
    'Ebru',
    ['Işıl: Umut vampir, gece ona baktım'],
    {},
    /(?=.*Umut)(?=.*Işıl|.*gözcü)/i,
  ],
  [
    'a person’s own words are none of the residents’',
    'Ebru',
    ['Ebru: Bence Elif', 'Kaan: Bence Umut haklı, Ebru seni dinlemedi'],
    {},
    null,
  ],
  ['a seer vouches for somebody', 'Defne', [], { seerLog: [looked('Ebru')] }, /Ebru.*(temiz|bizden|kefil)/],
  ['a seer contradicts a false one', 'Defne', ['Elif: gözcüyüm, ebru vampir'], {}, /(?=.*Elif)(?=.*gözcü)/i],
  ['a seer contradicts yesterday’s', 'Defne', ['1 Elif: gözcüyüm, ebru temiz'], {}, /(?=.*Elif)(?=.*gözcü)/i],
  [
    'a doctor contradicts a false one in the vote',
    'Kaan',
    ['Elif: Durun, doktor benim!'],
    { phase: 'vote' },
    /doktor benim/,
  ],
  ['a doctor vouches for whom the vampires meant', 'Kaan', ['Elif: Bence Işıl'], saved, /Ebru.*temiz/],
  ['the first word is about the dead', 'Kaan', [], { lastNight: { round: 2, victim: seatOf('Ebru') } }, /Ebru gitti/],
  [
    'whoever is accused speaks of themselves',
    'Ebru',
    ['Ebru: Bence Kaan', 'Elif: Bence Ebru'],
    {},
    /^(?!.*(Kaan|Elif))/,
  ],
  [
    'whoever is asked names somebody',
    'Ebru',
    ['Ebru: Bence Kaan', 'Elif: Kaan olmaz. ebru sence kim'],
    {},
    /Kaan|Elif|Umut/,
  ],
  [
    'whoever is asked to choose names somebody',
    'Ebru',
    ['Ebru: Bence Defne', 'Elif: Ebru, Kaan mı Umut mu?'],
    {},
    /Kaan|Elif|Umut/,
  ],
  [
    'whoever is asked for a reason gives one',
    'Ebru',
    ['Ebru: Bence Kaan', 'Elif: Ebru neden Kaan?'],
    {},
    /Kaan bugün tek kelime yazmadı/,
  ],
  [
    'whoever is asked what their word stands on says what they have noticed',
    'Ebru',
    ['Kaan: Bence Umut', 'Ebru: Bence Kaan', 'Elif: Ebru neye dayanarak Kaan? Gece ses mi duydun?'],
    {},
    /ilk ismi Kaan verdi/,
  ],
  [
    'whoever has answered is still asked about the night',
    'Ebru',
    ['Elif: Bence Ebru', 'Ebru: Yemin ederim ben değilim', 'Elif: Ebru gece ne yaptın?'],
    {},
    /mışıl mışıl uyudum/,
  ],
  [
    'whoever is asked for their card says to be a villager',
    'Ebru',
    ['Elif: Ebru sen nesin, doktor musun?'],
    {},
    /köylü/i,
  ],
  [
    'a doctor who has told of the night does not take it back',
    'Kaan',
    ['Kaan: Ebru bu gece benim sayemde hayatta, temiz yani', 'Elif: Kaan doktor musun yani?'],
    saved,
    /Doktorum.*Ebru/,
  ],
  [
    'a doctor tells whom they have covered',
    'Kaan',
    ['Kaan: Ebru bu gece benim sayemde hayatta, temiz yani', 'Elif: Kaan bu gece kimi korudun?'],
    saved,
    /Doktorum.*Ebru/,
  ],
  [
    'a doctor whom nobody attacked at night tells it too',
    'Kaan',
    ['Kaan: Durun, doktor benim!', 'Elif: Kaan bu gece kimi korudun?'],
    { lastProtect: seatOf('Işıl') },
    /Işıl.*koru/,
  ],
  [
    'who says again who they are knows that they have',
    'Kaan',
    ['1 Kaan: Durun, doktor benim!'],
    votesFor('Kaan'),
    /Söyledim ya, doktor benim/,
  ],
  ['a person’s claim is believed', 'Ebru', ['Ebru: Bence Umut', 'Kaan: ben doktorum'], {}, /Tamam Kaan, .*inanıyorum/],
  ['or doubted', 'Ebru', ['Ebru: Bence Umut', 'Kaan: ben doktorum'], {}, /Kaan doktor ise bunu nasıl kanıtlayacak/],
  ['but not by whom they have cleared', 'Ebru', ['Ebru: Bence Umut', 'Kaan: gözcüyüm, ebru temiz'], {}, null],
  [
    'what a person has seen is taken up by those who have spoken',
    'Ebru',
    ['Ebru: Bence Umut', 'Kaan: elif vampir gözcüyüm inanın'],
    {},
    /Kaan gözcüyse iş bitti: Elif/,
  ],
  [
    'or they are doubted',
    'Ebru',
    ['Ebru: Bence Umut', 'Kaan: elif vampir gözcüyüm inanın'],
    {},
    /Kaan gözcü ise bunu nasıl kanıtlayacak/,
  ],
  [
    'who says to be the seer whose card has been seen is told so',
    'Ebru',
    ['Ebru: Bence Umut', 'Kaan: ben gözcüyüm'],
    {},
    /Hani gözcü sendin Kaan|asıl gözcü Defne/i,
    'Defne',
  ],
  [
    'one word to it is enough',
    'Ebru',
    ['Ebru: Bence Umut', 'Kaan: ben doktorum', 'Işıl: Tamam Kaan, ben sana inanıyorum'],
    {},
    null,
  ],
  [
    'on the first day one asks what somebody goes by',
    'Ebru',
    ['1 Kaan: Bence Işıl'],
    { round: 1 },
    /“Bence Işıl”.*(neye göre|sebe)/,
  ],
  [
    'whoever is held to their own words answers each time',
    'Ebru',
    ['Elif: Bence Ebru', 'Ebru: Bence Kaan', 'Kaan: Ebru “Bence Kaan” dedi de neye göre?'],
    {},
    /içime öyle doğdu/,
  ],
  ['who has answered is there', 'Ebru', ['Elif: Ebru nesin', 'Ebru: Köylü', 'Elif: Ebru niye sustun'], {}, /okuyorum/],
  [
    'whoever has lied about the night stands by it',
    'Elif',
    ['Elif: Gözcü benim, Ebru vampir', 'Kaan: Elif sen gözcü müsün?'],
    {},
    /gece baktım.*Ebru/,
  ],
  [
    'whoever is to be spared has nothing to deny',
    'Ebru',
    ['Ebru: Bence Kaan', 'Elif: Ebru doktorsa onu asmayın, ben Kaana veriyorum'],
    {},
    null,
  ],
  [
    'whoever was covered has nothing to deny',
    'Ebru',
    ['Ebru: Bence Kaan', 'Elif: Kaan az önce Ebruyu kurtardım dedin, hangisi doğru?'],
    {},
    null,
  ],
  [
    'whoever alone has said nothing is asked before the vote',
    'Ebru',
    ['Elif', 'Umut', 'Defne', 'Kaan', 'Çağrı', 'Ebru'].map((name) => `${name}: Horoz ötene kadar deliksiz uyudum`),
    {},
    /Işıl.*(sence kim|ne diyorsun)/,
  ],
  ['whoever is asked that way names somebody', 'Işıl', ['Işıl: Bence Defne', 'Elif: Işıl, sence kim?'], {}, /Defne/],
  [
    'whoever is to defend themselves does it again',
    'Ebru',
    ['Elif: Bence Ebru', 'Ebru: Yemin ederim ben değilim', 'Elif: Ebru kendini savun, herkes senden şüpheli'],
    {},
    /Yok artık, ben miyim/,
  ],
  [
    'whoever others are asked about has nothing to deny',
    'Ebru',
    ['Ebru: Bence Kaan', 'Elif: Kaan sen ne dersin Ebru için?'],
    {},
    null,
  ],
  [
    'whoever is asked to vote along has nothing to deny',
    'Ebru',
    ['Ebru: Bence Kaan', 'Elif: Ebru gel benimle Kaan’a oy ver'],
    {},
    null,
  ],
  ['a question to all finds somebody', 'Elif', ['Ebru: bana inanıyor musunuz'], {}, /inandım|inanıyorum/],
  [
    'whoever is asked for their vote tells it',
    'Ebru',
    ['1 Ebru: Bence Kaan', 'Elif: ebru dün kime verdin, niye?'],
    {},
    /Kaan/,
  ],
  [
    'whoever sat beside the dead has heard nothing',
    'Ebru',
    ['Kaan: Ebru duvar komşusuydu, Işıl giderken bir şey duymadı mı?'],
    {},
    /Duvarlar kalın/,
  ],
  ['a person is answered to the reason too', 'Ebru', ['Kaan: bence ebru, çok acele ediyor'], {}, /Biri başlamasa/],
  ['whoever is called silent is there', 'Ebru', ['Elif: ebru çok sessiz'], {}, /okuyorum sizi/],
  [
    'a slip is quoted',
    'Ebru',
    ['Elif: Gece ayaz vardı, ellerim dondu'],
    {},
    /(?=.*Elif).*“Gece ayaz vardı, ellerim dondu”/,
  ],
  [
    'whoever has named nobody does so in the end',
    'Ebru',
    ['Ebru: Rüyamda bile vampir gördüm', 'Elif: Bence Kaan', 'Kaan: Bence Elif'],
    {},
    /Kaan|Elif|Umut|Defne/,
  ],
  ['nobody says more when nobody asks for it', 'Ebru', ['Ebru: Bence Kaan', 'Elif: Bence Kaan'], {}, null],
  [
    'one answer a day is enough',
    'Ebru',
    ['Ebru: Bence Kaan', 'Elif: Bence Ebru', 'Ebru: Yemin ederim ben değilim', 'Kaan: Ebru vampir'],
    {},
    null,
  ],
])('in Gece Köyü %s', (_what, name, said, changes, line, dead = '') => {
  // Later on one may add something.
  const moves = movesIn(name, 'day', said, changes, dead, VILLAGE, line ? 60 : 20);
  if (line) expect(moves).toContainEqual(expect.objectContaining({ say: expect.stringMatching(line) }));
  else expect(moves[0]).toMatchObject({ action: { type: 'ready', on: true } });
});

const NAMES_ONE = /Kaan|Elif|Umut|Defne|Çağrı/;
test.each<[string, string, RegExp | null]>([
  ['Işıl', 'Işıl’a katılıyorum, güzel gece', null],
  ['Işıl', 'Işıl, Kaan’ı koru bu gece', null],
  ['Kaan', 'Işıl, Kaan’ı koru bu gece', null],
  ['Işıl', 'Işıl sonunda uşak çıktı 😄', null],
  ['Kaan', 'Işıl, Kaan seni diyor, ne diyeceksin?', null],
  ['Işıl', 'Işıl? Dün Kaan diyordun, hâlâ aynı fikirde misin?', NAMES_ONE],
  ['Işıl', 'Işıl, Kaan’a verelim mi?', NAMES_ONE],
  ['Kaan', 'Işıl sen misin doktor, Kaan mı?', null],
  ['Kaan', 'Kaan sen misin doktor?', /doktor benim/],
  ['Defne', 'Defne temiz, Elif gözcüyüm dedi', null],
  ['Kaan', 'Kaan yalan söylüyor', /ben miyim/],
  ['Kaan', 'Doktor beni korusun bu gece', null],
  ['Kaan', 'kaan gece napıyodun', /mışıl mışıl uyudum/],
  ['Kaan', 'sen kimsin?', /köylü/i],
  ['Kaan', 'neden elif', /içime öyle doğdu/],
  ['Kaan', 'niye ben ya kaan', /içime öyle doğdu/],
  ['Kaan', 'neden ışıl? kaan', /içime öyle doğdu/],
  ['Işıl', 'neden ışıl? kaan', null],
  ['Kaan', 'ışıl kanıtın ne', null],
  ['Kaan', 'elimde kanıt var, ışıl vampir', null],
  ['Kaan', 'bende ne gördün', /içime öyle doğdu/],
  ['Kaan', 'kaan inanıyo musun bana', /inandım|inanıyorum/],
  ['Kaan', 'kaan dün kime verdin', /Oy gizlidir/],
  ['Kaan', 'kaan ışıla ne diyosun', /Işıl|öyle görmedim/],
  ['Işıl', 'kaan ışıla ne diyosun', null],
])('%s hears "%s"', (name, line, reply) => {
  const moves = movesIn(name, 'day', [`${name}: Bence Elif`, `Ebru: ${line}`], {}, '', VILLAGE, 20);
  if (reply) expect(moves).toContainEqual(expect.objectContaining({ say: expect.stringMatching(reply) }));
  else expect(moves[0]).toMatchObject({ action: { type: 'ready', on: true } });
});

test('a question is also answered in the vote', () => {
  const votes = VILLAGE.map(([name]) => (name === 'Kaan' ? seatOf('Ebru') : null));
  expect(movesIn('Kaan', 'vote', ['Ebru: niye bana oy verdin kaan'], { votes })).toContainEqual(
    expect.objectContaining({ say: expect.stringMatching(/içime öyle doğdu/) }),
  );
});

test.each<[string, string, RegExp | null]>([
  ['Ebru', 'selam', /^Selam|^Merhaba/],
  ['Ebru', 'herkese iyi oyunlar', /sağ ol/i],
  ['Ebru', 'ahahah', /😂|Hahaha|Çok iyiydi/],
  ['Ebru', 'hayır ben değilim', /inandım/],
  ['Ebru', 'kaç yaşındasınız', /Maç bitsin/],
  ['Ebru', 'selam ışıl', null],
  // Residents leave that to people.
  ['Elif', 'selam', null],
])('%s says "%s" beside the game', (speaker, text, reply) => {
  const day = { ...newVillage(), phase: 'day' as const, round: 2 };
  const talk = Object.assign(new Talk([seatOf('Ebru')]), { silence: 60, pause: 5, lasted: 20 });
  const say = (name: string, line: string) => talk.said.push({ seat: seatOf(name), text: line, round: 2, step: 0 });
  say('Kaan', 'Bence Elif');
  say(speaker, text);
  const means = meaningOf('suspected', seatOf('Elif'));
  talk.said.push({ seat: seatOf('Umut'), text: 'Bana sorarsanız Elif', means, round: 2, step: 0 });
  const answer = moveOf('gece', day, seatOf('Kaan'), talk, () => 0)?.say;
  if (!reply) return expect(answer).toBeUndefined();
  expect(answer).toMatch(reply);
  say('Kaan', answer!);
  // One is enough, and the others go on with the game.
  expect(moveOf('gece', day, seatOf('Işıl'), talk, () => 0)?.say).not.toMatch(reply);
});

test('others wait a moment for whoever was asked', () => {
  const day = { ...newVillage(), phase: 'day' as const, round: 2 };
  const speaks = (name: string, silence: number, guests: number[] = []) => {
    const talk = Object.assign(new Talk(guests), { silence, pause: 5, lasted: 20 });
    talk.said.push({ seat: seatOf('Ebru'), text: 'kaan sence kim', round: 2, step: 0 });
    return moveOf('gece', day, seatOf(name), talk, () => 0)?.say !== undefined;
  };
  expect([speaks('Kaan', 5), speaks('Işıl', 5), speaks('Işıl', 20)]).toEqual([true, false, true]);
  // A person may never answer.
  expect(speaks('Işıl', 5, [seatOf('Kaan')])).toBe(true);
});

test('what is said of somebody is so', () => {
  const said = [
    '1 Kaan: Bence Işıl',
    'Elif: Bence Kaan',
    'Kaan: Çağrı olabilir mi acaba?',
    'Çağrı: Rüyamda bile vampir gördüm',
    'Ebru: Çay koyuyordum ya, ne oldu?',
  ];
  const lines = movesIn('Ebru', 'day', said, {}, 'Işıl').map(({ say }) => say ?? '');
  const about = (what: RegExp) =>
    new Set(lines.filter((line) => what.test(line)).map((line) => /Elif|Umut|Defne|Kaan|Çağrı/.exec(line)![0]));
  expect(about(/sessiz|susuyor|tek kelime/)).toEqual(new Set(['Umut', 'Defne']));
  expect(about(/masum/)).toEqual(new Set(['Kaan']));
});

test('whoever had suspected somebody and was killed is remembered', () => {
  const said = ['1 Işıl: Bence Kaan', '1 Elif: Bence Umut', 'Umut: Yapmayın ya, Işıl gitti'];
  const lines = movesIn('Ebru', 'day', said, { lastNight: { round: 2, victim: seatOf('Işıl') } }, 'Işıl').map(
    ({ say }) => say ?? '',
  );
  const remembering = lines.filter((line) => /dün|susturuldu/i.test(line));
  expect(remembering.length).toBeGreaterThan(0);
  expect(remembering.filter((line) => !line.includes('Kaan'))).toEqual([]);
});

test.each(['day', 'vote'] as const)('whatever cards the others hide, one does the same by %s', (phase) => {
  const said = ['Elif: Gece ayaz vardı, ellerim dondu', 'Kaan: Bence Elif', 'Çağrı: Gözcüyüm, Umut vampir'];
  const others = VILLAGE.slice(0, -1).reverse();
  const cards = VILLAGE.map(([name, role], i): (typeof VILLAGE)[number] => [name, others[i]?.[1] ?? role]);
  expect(movesIn('Ebru', phase, said, {}, '', cards)).toEqual(movesIn('Ebru', phase, said));
});

test('what a dead seer has cleared is remembered, and nobody votes against it', () => {
  const said = ['1 Defne: gözcü benim, Kaan köylü çıktı', 'Elif: Bence Kaan', 'Umut: Kaan olabilir mi acaba?'];
  const lines = movesIn('Ebru', 'day', said, {}, 'Defne').map(({ say }) => say);
  expect(lines).toContainEqual(expect.stringMatching(/(?=.*Defne)(?=.*Kaan).*temiz/));
  const votes = movesIn('Ebru', 'vote', said, {}, 'Defne').map(({ action }) => action?.seat);
  expect(votes).not.toContain(seatOf('Kaan'));
});

test.each([
  ['whom nobody has contradicted', ['1 Işıl: Gözcüyüm, Çağrı temiz']],
  ['whom they have believed', ['Işıl: Gözcüyüm, Elif vampir', 'Ebru: Işıl gözcüyse iş bitti: Elif']],
])('nobody votes against a seer %s', (_whom, said) => {
  const accusations = ['Umut: Bence Işıl', 'Kaan: Bence Işıl', 'Defne: Bence Çağrı'];
  const votes = movesIn('Ebru', 'vote', [...said, ...accusations]).map(({ action }) => action?.seat);
  expect(votes).not.toContain(seatOf('Işıl'));
  if (said[0].includes('temiz')) expect(votes).not.toContain(seatOf('Çağrı'));
});

test('the dead say nothing', () => expect(movesIn('Ebru', 'day', [], {}, 'Ebru')).toEqual([]));

test('a vampire lies of others, never of a friend', () => {
  const lines = movesIn('Elif', 'day', []).map(({ say }) => say);
  expect(lines).toContainEqual(expect.stringMatching(/gözcü/i));
  expect(lines).not.toContainEqual(expect.stringMatching(/Umut/));
});

test('a vampire who has played the seer goes on as one', () => {
  const cleared = movesIn('Elif', 'day', ['1 Elif: Madem öyle söyleyeyim: gözcüyüm, Ebru temiz']).map(({ say }) => say);
  for (const line of cleared) expect(line).toMatch(/Işıl.*(temiz|bizden|köylü tarafında|masum)/);
  const found = ['1 Elif: Gözcü benim, Ebru vampir'];
  for (const { say } of movesIn('Elif', 'day', found)) expect(say).toMatch(/gece baktım.*Ebru/);
  for (const { action } of movesIn('Elif', 'vote', found)) expect(action).toMatchObject({ seat: seatOf('Ebru') });
  // Nobody else can be what a card has shown.
  expect(movesIn('Elif', 'day', found, {}, 'Defne').map(({ say }) => say)).not.toContainEqual(
    expect.stringMatching(/gece baktım/),
  );
});

test.each<[string, string, string[], string, string]>([
  ['somebody is accused', 'Ebru', ['Kaan: umut çok sessiz'], '', 'Umut'],
  ['a person has seen something', 'Ebru', ['Kaan: Bence Işıl', 'Çağrı: ben gözcüyüm, UMUT VAMPİR'], '', 'Umut'],
  ['a person softens a name', 'Ebru', ['Kaan: Bence Işıl', 'Çağrı: gece umuda baktım VAMPİR'], '', 'Umut'],
  ['a person tells one of another', 'Ebru', ['Kaan: Ebru, Işıl da dedi', 'Çağrı: Işıl, Umut vampir'], '', 'Umut'],
  ['a person clears one and names another', 'Ebru', ['Kaan: Elif değil, Umut vampir'], '', 'Umut'],
  [
    'a person takes sides',
    'Ebru',
    ['Kaan: Elif haklı, Umut bir şey saklıyor', 'Işıl: Elif doğru söylüyor'],
    '',
    'Umut',
  ],
  ['a person wants one spared and another gone', 'Ebru', ['Kaan: Elif doktorsa onu asmayın, Umuta verin'], '', 'Umut'],
  ['a person blames somebody who has not voted', 'Ebru', ['Kaan: oy vermeyen Umut vampir'], '', 'Umut'],
  ['a person fears for themselves', 'Ebru', ['Kaan: beni asmayın, Umut vampir'], '', 'Umut'],
  ['a person trusts somebody no longer', 'Ebru', ['Kaan: Umut’a güvenmiyorum', 'Işıl: umut temiz değil'], '', 'Umut'],
  ['they have said it themselves', 'Ebru', ['Kaan: Bence Elif', 'Elif: Bence Kaan', 'Ebru: Bence Işıl'], '', 'Işıl'],
  ['the seer has named somebody and died for it', 'Ebru', ['1 Defne: Gözcü benim, Elif vampir'], 'Defne', 'Elif'],
  [
    'somebody plays the doctor whom one is',
    'Kaan',
    ['1 Elif: Gözcüyüm, Kaan temiz', 'Elif: Doktor benim', 'Kaan: Asıl doktor benim, Elif uyduruyor'],
    '',
    'Elif',
  ],
  ['somebody is another one each day', 'Ebru', ['1 Elif: Gözcüyüm, Ebru temiz', 'Elif: Doktor benim'], '', 'Elif'],
  ['somebody has played the seer who is dead now', 'Ebru', ['1 Elif: Gözcüyüm, Işıl temiz'], 'Defne', 'Elif'],
  [
    'somebody whom one has believed was a liar',
    'Işıl',
    ['1 Elif: Gözcüyüm, Çağrı temiz', '1 Işıl: Tamam Elif, ben sana inanıyorum'],
    'Defne',
    'Elif',
  ],
  ['somebody has sent an innocent to death', 'Ebru', ['1 Elif: Işıl vampir, gözcü olarak söylüyorum'], 'Işıl', 'Elif'],
])('most votes of Gece Köyü go that way when %s', (_what, name, said, dead, suspect) => {
  const moves = movesIn(name, 'vote', said, {}, dead).filter(({ action }) => action);
  const votes = moves.map((vote) => VILLAGE[vote.action!.seat as number][0]);
  const count = (one: string) => votes.filter((vote) => vote === one).length;
  const [first, second] = [...new Set(votes)].sort((a, b) => count(b) - count(a));
  expect(first).toMatch(suspect);
  expect(count(first)).toBeGreaterThan(count(second));
});

test('no line of the last match comes back with another name', () => {
  const match = newVillage();
  const morning = { ...match, phase: 'day' as const, round: 1, lastNight: { round: 1, victim: seatOf('Defne') } };
  const lines = GECE_LINES.mourned.map((line) => line.replace('{who}', 'Kaan'));
  const talk = Object.assign(new Talk(), { silence: 60, lasted: 60 });
  for (const line of GECE_LINES.mourned.slice(0, -1)) talk.heard.add(line);
  expect(moveOf('gece', morning, 0, talk, () => 0)?.say).toBe(lines.at(-1)!.replace('Kaan', 'Defne'));
});

const at = (phase: 'night' | 'vote', changes: Partial<GeceState> = {}) => {
  const match = newVillage();
  const players = match.players.map((player, seat) => ({ ...player, role: VILLAGE[seat][1] }));
  return { ...match, players, phase, ...changes };
};
/** Whom this one chooses in a thousand chances. */
const chosenBy = (name: string, match: GeceState, talk: Talk, lasted = 60) => {
  const rng = seededRng(5);
  const waited = Object.assign(talk, { silence: 60, pause: 60, lasted, step: 1 });
  const moves = Array.from({ length: 1000 }, () => moveOf('gece', match, seatOf(name), waited, rng)?.action?.seat);
  return new Set(moves.flatMap((seat) => (typeof seat === 'number' ? VILLAGE[seat][0] : [])));
};

test('in the first night vampires leave people alone', () => {
  const talk = () => new Talk([seatOf('Defne'), seatOf('Kaan')]);
  expect(chosenBy('Elif', at('night', { round: 1 }), talk())).toEqual(new Set(['Işıl', 'Çağrı Koç', 'Ebru']));
  expect(chosenBy('Elif', at('night', { round: 2 }), talk())).toContain('Kaan');
});

test('the last vote waits for the word of whoever has just come to the top', () => {
  const [kaan, isil] = ['Kaan', 'Işıl'].map(seatOf);
  const votes = [kaan, kaan, isil, isil, kaan, isil, null];
  const talk = new Talk();
  expect(chosenBy('Ebru', at('vote', { votes }), talk, 20)).toEqual(new Set());
  for (const seat of [kaan, isil]) talk.said.push({ seat, text: 'Durun, doktor benim!', round: 1, step: 1 });
  expect(chosenBy('Ebru', at('vote', { votes }), talk, 20).size).toBeGreaterThan(0);
});

test.each<[string, string, string, string[], string[]]>([
  ['the last vote makes no tie', 'Ebru', 'Elif→Kaan Umut→Kaan Defne→Işıl Kaan→Işıl Işıl→Kaan Çağrı→Umut', [], ['Kaan']],
  ['it decides one', 'Ebru', 'Elif→Kaan Umut→Kaan Defne→Işıl Kaan→Işıl Işıl→Elif Çağrı→Umut', [], ['Işıl', 'Kaan']],
  [
    'a wasted vote is changed',
    'Çağrı',
    'Elif→Kaan Umut→Kaan Defne→Işıl Kaan→Işıl Çağrı→Elif Ebru→Kaan',
    [],
    ['Işıl', 'Kaan'],
  ],
  ['any other one stays', 'Çağrı', 'Elif→Kaan Umut→Kaan Defne→Işıl Kaan→Işıl Çağrı→Işıl', [], []],
  [
    'nobody is sent away by a friend',
    'Ebru',
    'Elif→Kaan Umut→Kaan Defne→Işıl Kaan→Işıl Işıl→Elif Çağrı→Elif',
    ['Kaan temiz'],
    ['Elif', 'Işıl'],
  ],
])('so that the village agrees, %s', (_what, name, given, said, chosen) => {
  const votes: (number | null)[] = VILLAGE.map(() => null);
  for (const [voter, seat] of given.split(' ').map((vote) => vote.split('→').map(seatOf))) votes[voter] = seat;
  const talk = new Talk();
  for (const text of said) talk.said.push({ seat: seatOf(name), text, round: 1, step: 0 });
  expect([...chosenBy(name, at('vote', { votes }), talk)].sort()).toEqual(chosen);
});

test('whoever agrees agrees with somebody else', () => {
  for (let seed = 0; seed < 50; seed++) {
    const said = rehearse('gece', 8, seededRng(seed)).said as (Said<Means> & { means: Means })[];
    const isSo = ({ seat, round, means }: (typeof said)[number], at: number) =>
      said
        .slice(0, at)
        .some(
          (line) => line.round === round && line.seat !== seat && accuses(line, Number(Object.keys(means.against!)[0])),
        );
    expect(said.filter((line, at) => line.means.kind === 'agreed' && !isSo(line, at)).map(({ text }) => text)).toEqual(
      [],
    );
  }
});
