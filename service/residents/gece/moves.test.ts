/*
 * Checks how residents, the players whom the program moves, talk, vote and pick targets in Gece.
 * Most cases put a fixed village of seven into a chosen state, write earlier talk as short "name:
 * text" strings, and look at a sample of possible moves, because a resident may react in several
 * ways. `movesIn` builds that state and turns the strings into talk lines, using `residentLine` to
 * mark the ones that residents could have said. Other tests call `chooseResidentMove` directly
 * with a `MatchTalk` whose timing they set by hand, or repeat it through `chosenBy` to collect
 * targets. The last test plays whole simulated matches instead. Seats are indexes into `VILLAGE`
 * throughout, so its order ties names, roles and votes together.
 */
import { type GeceState, newGeceMatch } from '../../../src/games/gece/rules/match';
import type { GeceRole } from '../../../src/games/gece/rules/roles';
import { seededRng } from '../../../src/games/random';
import { chooseResidentMove } from '../chooseResidentMove';
import { sampleResidentMoves, simulateMatch } from '../simulateMatch';
import { MatchTalk, type TalkLine } from '../talk';
import { accuses } from './beliefs';
import { GECE_LINES, type GeceLineKind } from './lines';
import { meaningOfLineKind, type ParsedLine } from './parseLine';

/**
 * The index of an entry is the player's seat: Elif is 0, Kaan is 3 and Ebru is 6. Tests depend on
 * this order, for example the one that shuffles hidden roles, which needs Ebru, a villager, to be
 * last. Two names have a second part, so the short forms "Umut" and "Çağrı" in the tests have to
 * be resolved by `seatOf`.
 */
const VILLAGE: [name: string, role: GeceRole][] = [
  ['Elif', 'vampire'],
  ['Umut Ş.', 'vampire'],
  ['Defne', 'seer'],
  ['Kaan', 'doctor'],
  ['Işıl', 'villager'],
  ['Çağrı Koç', 'villager'],
  ['Ebru', 'villager'],
];
/**
 * Returns the line in `GECE_LINES` from which a text was made, and its meaning. All other texts are by people and have
 * neither.
 */
function residentLine(text: string): Pick<TalkLine<ParsedLine>, 'line' | 'means'> {
  // The first template that fits wins, so when two could produce the same text, the order of the
  // kinds in `GECE_LINES` decides the meaning.
  for (const [kind, lines] of Object.entries(GECE_LINES)) {
    for (const line of lines) {
      // Turns a template into a pattern: the fixed parts are escaped so that a full stop or
      // question mark stands for itself, and each placeholder becomes a group. A template "{who}
      // temiz." would give `^(.+) temiz\.$`, which finds "Ebru" in "Ebru temiz.".
      const parts = line.split(/\{\w+\}/).map((part) => part.replace(/[.?*+^$()|]/g, '\\$&'));
      // The placeholder names in order of appearance, so that the name at index 0 belongs to group
      // 1 of the match, and so on.
      const facts = [...line.matchAll(/\{(\w+)\}/g)].map(([, fact]) => fact);
      const found = new RegExp(`^${parts.join('(.+)')}$`).exec(text);
      // For a placeholder that the template lacks, `indexOf` gives -1, so this returns group 0,
      // which is the whole text. That does no harm below as long as the whole text isn't the
      // beginning of a player's name: `seatOf` then gives -1, and a text other than "doktor" gives
      // the role "seer".
      const fact = (name: string) => found?.[1 + facts.indexOf(name)] ?? '';
      // The groups accept any words, so a template with `{who}` counts only if the group is a
      // player's name. With a template "Bence {who}", the text "Bence Umut haklı, Ebru seni
      // dinlemedi" would fit the pattern, but "Umut haklı, Ebru seni dinlemedi" is nobody's name
      // and the search goes on.
      if (found && (!facts.includes('who') || seatOf(fact('who')) >= 0))
        return {
          line,
          means: meaningOfLineKind(
            kind as GeceLineKind,
            seatOf(fact('who')),
            fact('role') === 'doktor' ? 'doctor' : 'seer',
          ),
        };
    }
  }
  // Spreading this empty object in `movesIn` leaves `line` and `means` unset, which is how a
  // person's words are told from those of a resident.
  return {};
}

/**
 * Accepts the beginning of a name, so "Çağrı" gives 5 for "Çağrı Koç". Upper and lower case
 * matter, and the first seat that fits wins. An empty name must be caught first, because every
 * string starts with an empty one and the result would be seat 0 instead of -1.
 */
const seatOf = (name: string) => (name ? VILLAGE.findIndex(([other]) => other.startsWith(name)) : -1);

/**
 * Each player's id is also their name. `movesIn` and `matchIn` replace the roles with those in
 * `VILLAGE`, but the tests that use this match directly keep the roles that `newGeceMatch` has
 * set, so they shouldn't rely on who is the seer or a vampire.
 */
function newVillage() {
  const seats = VILLAGE.map(([id]) => ({ id, name: id, avatarUrl: null, isBot: false, level: 1, isVip: false }));
  return newGeceMatch({ seats, options: {}, tableId: 't', tableName: '', stake: 0 }, () => 0, 0);
}

/**
 * Returns what a player may do on the second day, or in the round that `changes` sets. `said` has lines like "Elif:
 * Bence Ebru"; those of the first day start with "1 ".
 */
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
  // Roles are dealt by seat from `cards`, which a test can swap to change what is hidden. `dead`
  // is compared with the full name, unlike the names that go through `seatOf`, so a short form
  // such as "Umut" would kill nobody. If nobody matches, `death` is false, and spreading false
  // adds nothing.
  const players = match.players.map((player, i) => {
    const death = player.name === dead && { dead: true, death: { cause: 'vote' as const, round: 1 } };
    return { ...player, role: cards[i][1], ...death };
  });
  // The speaker ends at the first colon followed by a space, because that group is lazy. So "1
  // Elif: Madem öyle söyleyeyim: gözcüyüm, Ebru temiz" is a line by Elif in round 1, and the
  // second colon stays in the text. A string without this form throws here, as the match would be
  // null. Lines of the second round get step 1 during the day and step 0 in a vote; those marked
  // "1 " have step 0 in either phase.
  const lines = said.map((line): TalkLine => {
    const [, first, speaker, text] = /^(1 )?(.+?): (.+)$/.exec(line)!;
    return {
      seat: seatOf(speaker),
      text,
      ...residentLine(text),
      round: first ? 1 : 2,
      step: !first && (changes.phase ?? phase) === 'day' ? 1 : 0,
    };
  });
  // `changes` is spread last so that it overrides both the phase and round 2. That is how
  // `votesFor` turns a test that asks for "day" into one about a vote.
  return sampleResidentMoves('gece', { ...match, players, phase, round: 2, ...changes }, seatOf(name), lines, lasted);
}

/**
 * An entry for the seer's log with the player's true role, as if checked in the first night:
 * "Elif" gives seat 0 and "vampire".
 */
const checkedCard = (name: string) => ({ round: 1, seat: seatOf(name), role: VILLAGE[seatOf(name)][1] });
/**
 * Lets the three villagers vote for one player while the other four haven't voted. For "Kaan" the
 * votes are [null, null, null, null, 3, 3, 3], which puts him clearly in the lead.
 */
const votesFor = (name: string) => ({
  phase: 'vote' as const,
  votes: VILLAGE.map(([, role]) => (role === 'villager' ? seatOf(name) : null)),
});
/**
 * The state after a night in which Ebru was protected and nobody died, which lets the doctor
 * conclude that she was the target.
 */
const ebruSaved = { lastProtect: seatOf('Ebru'), lastNight: { round: 2, victim: null } };

// Each row has a title, the player who moves, what was said, changes to the match, the expected
// words and, if needed, a dead player. Null instead of a pattern means that the player should stay
// silent. Patterns with several lookaheads accept the names or words in either order.
test.each<[string, string, string[], Partial<GeceState>, RegExp | null, dead?: string]>([
  [
    'a seer names the vampire they have found',
    'Defne',
    [],
    { seerLog: [checkedCard('Ebru'), checkedCard('Elif')] },
    /(?=.*Elif)(?=.*gözcü)/i,
  ],
  [
    'a seer who is about to be voted out reveals their role',
    'Defne',
    ['Defne: Bence Kaan', 'Elif: Bence Defne'],
    { ...votesFor('Defne'), seerLog: [checkedCard('Ebru')] },
    /gözcü.*Ebru temiz/i,
  ],
  ['a vampire who is about to be voted out claims to be the seer', 'Elif', [], votesFor('Elif'), /gözcü/i],
  ['a doctor who is about to be voted out reveals their role', 'Kaan', [], votesFor('Kaan'), /doktor benim/],
  ['a villager who is about to be voted out begs', 'Ebru', [], votesFor('Ebru'), /Yazık edeceksiniz bana/],
  [
    'a doctor who is called on reveals their role',
    'Kaan',
    ['Kaan: Bence Elif', 'Ebru: İkinizden biri. Doktor olan söylesin'],
    {},
    /doktor benim/,
  ],
  [
    'a resident answers the question at the end of a longer message',
    'Kaan',
    ['Kaan: Bence Elif', 'Ebru: ben gözcüyüm, Işıl köylü, ona dokunmayın. Kaan, Elif’ten niye şüphelendin?'],
    {},
    /Elif nerede, sesi çıkmıyor/,
  ],
  [
    'a player who is called innocent has nothing to deny',
    'Işıl',
    ['Işıl: Bence Elif', 'Ebru: Işıl köylü, ona dokunmayın. Kaan, neden Elif?'],
    {},
    null,
  ],
  [
    'a resident takes up at once what a seer has seen',
    'Ebru',
    ['Işıl: Umut vampir, gece ona baktım'],
    {},
    /(?=.*Umut)(?=.*Işıl|.*gözcü)/i,
  ],
  [
    "a person's words aren't mistaken for a line by residents",
    'Ebru',
    ['Ebru: Bence Elif', 'Kaan: Bence Umut haklı, Ebru seni dinlemedi'],
    {},
    null,
  ],
  [
    'a seer vouches for a player they have checked',
    'Defne',
    [],
    { seerLog: [checkedCard('Ebru')] },
    /Ebru.*(temiz|bizden|kefil)/,
  ],
  ['a seer contradicts a false seer', 'Defne', ['Elif: gözcüyüm, ebru vampir'], {}, /(?=.*Elif)(?=.*gözcü)/i],
  [
    'a seer contradicts a false seer of the day before',
    'Defne',
    ['1 Elif: gözcüyüm, ebru temiz'],
    {},
    /(?=.*Elif)(?=.*gözcü)/i,
  ],
  [
    'a doctor contradicts a false doctor in the vote',
    'Kaan',
    ['Elif: Durun, doktor benim!'],
    { phase: 'vote' },
    /doktor benim/,
  ],
  [
    'a doctor vouches for the player whom the vampires had chosen',
    'Kaan',
    ['Elif: Bence Işıl'],
    ebruSaved,
    /Ebru.*temiz/,
  ],
  [
    'the first line of the day is about the victim',
    'Kaan',
    [],
    { lastNight: { round: 2, victim: seatOf('Ebru') } },
    /Ebru gitti/,
  ],
  [
    'a player who is accused talks about themselves',
    'Ebru',
    ['Ebru: Bence Kaan', 'Elif: Bence Ebru'],
    {},
    /^(?!.*(Kaan|Elif))/,
  ],
  [
    'a player who is asked for a suspect names one',
    'Ebru',
    ['Ebru: Bence Kaan', 'Elif: Kaan olmaz. ebru sence kim'],
    {},
    /Kaan|Elif|Umut/,
  ],
  [
    'a player who is asked to choose between two names somebody',
    'Ebru',
    ['Ebru: Bence Defne', 'Elif: Ebru, Kaan mı Umut mu?'],
    {},
    /Kaan|Elif|Umut/,
  ],
  [
    'a player who is asked for a reason gives one',
    'Ebru',
    ['Ebru: Bence Kaan', 'Elif: Ebru neden Kaan?'],
    {},
    /Kaan bugün tek kelime yazmadı/,
  ],
  [
    'a player who is asked what a suspicion is based on says what they have noticed',
    'Ebru',
    ['Kaan: Bence Umut', 'Ebru: Bence Kaan', 'Elif: Ebru neye dayanarak Kaan? Gece ses mi duydun?'],
    {},
    /ilk ismi Kaan verdi/,
  ],
  [
    'a player who has answered an accusation also answers a question about the night',
    'Ebru',
    ['Elif: Bence Ebru', 'Ebru: Yemin ederim ben değilim', 'Elif: Ebru gece ne yaptın?'],
    {},
    /mışıl mışıl uyudum/,
  ],
  [
    'a villager who is asked for their role says that they are a villager',
    'Ebru',
    ['Elif: Ebru sen nesin, doktor musun?'],
    {},
    /köylü/i,
  ],
  [
    "a doctor who has talked about the night doesn't deny their role",
    'Kaan',
    ['Kaan: Ebru bu gece benim sayemde hayatta, temiz yani', 'Elif: Kaan doktor musun yani?'],
    ebruSaved,
    /Doktorum.*Ebru/,
  ],
  [
    'a doctor says whom they have saved',
    'Kaan',
    ['Kaan: Ebru bu gece benim sayemde hayatta, temiz yani', 'Elif: Kaan bu gece kimi korudun?'],
    ebruSaved,
    /Doktorum.*Ebru/,
  ],
  [
    'a doctor also says whom they have protected if nobody attacked that player',
    'Kaan',
    ['Kaan: Durun, doktor benim!', 'Elif: Kaan bu gece kimi korudun?'],
    { lastProtect: seatOf('Işıl') },
    /Işıl.*koru/,
  ],
  [
    'a doctor who reveals their role again knows that they already have',
    'Kaan',
    ['1 Kaan: Durun, doktor benim!'],
    votesFor('Kaan'),
    /Söyledim ya, doktor benim/,
  ],
  [
    "a resident may believe a person's claim",
    'Ebru',
    ['Ebru: Bence Umut', 'Kaan: ben doktorum'],
    {},
    /Tamam Kaan, .*inanıyorum/,
  ],
  [
    "a resident may doubt a person's claim",
    'Ebru',
    ['Ebru: Bence Umut', 'Kaan: ben doktorum'],
    {},
    /Kaan doktor ise bunu nasıl kanıtlayacak/,
  ],
  [
    "a resident whom a seer has cleared doesn't doubt the seer",
    'Ebru',
    ['Ebru: Bence Umut', 'Kaan: gözcüyüm, ebru temiz'],
    {},
    null,
  ],
  [
    'a resident who has already spoken may believe a person who has seen a vampire',
    'Ebru',
    ['Ebru: Bence Umut', 'Kaan: elif vampir gözcüyüm inanın'],
    {},
    /Kaan gözcüyse iş bitti: Elif/,
  ],
  [
    'a resident who has already spoken may doubt a person who has seen a vampire',
    'Ebru',
    ['Ebru: Bence Umut', 'Kaan: elif vampir gözcüyüm inanın'],
    {},
    /Kaan gözcü ise bunu nasıl kanıtlayacak/,
  ],
  [
    "a player who claims to be the seer is contradicted if the real seer's card is known",
    'Ebru',
    ['Ebru: Bence Umut', 'Kaan: ben gözcüyüm'],
    {},
    /Hani gözcü sendin Kaan|asıl gözcü Defne/i,
    'Defne',
  ],
  [
    'one comment on a claim is enough',
    'Ebru',
    ['Ebru: Bence Umut', 'Kaan: ben doktorum', 'Işıl: Tamam Kaan, ben sana inanıyorum'],
    {},
    null,
  ],
  [
    'on the first day, a resident asks what a suspicion is based on',
    'Ebru',
    ['1 Kaan: Bence Işıl'],
    { round: 1 },
    /“Bence Işıl”.*(neye göre|sebe)/,
  ],
  [
    'a player who is held to their own words explains them',
    'Ebru',
    ['Elif: Bence Ebru', 'Ebru: Bence Kaan', 'Kaan: Ebru “Bence Kaan” dedi de neye göre?'],
    {},
    /içime öyle doğdu/,
  ],
  [
    'a player who has answered, but is called silent, says that they are there',
    'Ebru',
    ['Elif: Ebru nesin', 'Ebru: Köylü', 'Elif: Ebru niye sustun'],
    {},
    /okuyorum/,
  ],
  [
    'a vampire who has lied about the night sticks to it',
    'Elif',
    ['Elif: Gözcü benim, Ebru vampir', 'Kaan: Elif sen gözcü müsün?'],
    {},
    /gece baktım.*Ebru/,
  ],
  [
    'a player whom somebody wants to spare has nothing to deny',
    'Ebru',
    ['Ebru: Bence Kaan', 'Elif: Ebru doktorsa onu asmayın, ben Kaana veriyorum'],
    {},
    null,
  ],
  [
    'a player who was protected has nothing to deny',
    'Ebru',
    ['Ebru: Bence Kaan', 'Elif: Kaan az önce Ebruyu kurtardım dedin, hangisi doğru?'],
    {},
    null,
  ],
  [
    'the only player who has said nothing is asked before the vote',
    'Ebru',
    ['Elif', 'Umut', 'Defne', 'Kaan', 'Çağrı', 'Ebru'].map((name) => `${name}: Horoz ötene kadar deliksiz uyudum`),
    {},
    /Işıl.*(sence kim|ne diyorsun)/,
  ],
  [
    'a silent player who is asked for a suspect names one',
    'Işıl',
    ['Işıl: Bence Defne', 'Elif: Işıl, sence kim?'],
    {},
    /Defne/,
  ],
  [
    'a player who is told to defend themselves does so again',
    'Ebru',
    ['Elif: Bence Ebru', 'Ebru: Yemin ederim ben değilim', 'Elif: Ebru kendini savun, herkes senden şüpheli'],
    {},
    /Yok artık, ben miyim/,
  ],
  [
    'a player about whom others are asked has nothing to deny',
    'Ebru',
    ['Ebru: Bence Kaan', 'Elif: Kaan sen ne dersin Ebru için?'],
    {},
    null,
  ],
  [
    'a player who is asked to join a vote has nothing to deny',
    'Ebru',
    ['Ebru: Bence Kaan', 'Elif: Ebru gel benimle Kaan’a oy ver'],
    {},
    null,
  ],
  ['somebody answers a question to everybody', 'Elif', ['Ebru: bana inanıyor musunuz'], {}, /inandım|inanıyorum/],
  [
    'a player who is asked for their vote reveals it',
    'Ebru',
    ['1 Ebru: Bence Kaan', 'Elif: ebru dün kime verdin, niye?'],
    {},
    /Kaan/,
  ],
  [
    'a player who sat next to the victim has heard nothing',
    'Ebru',
    ['Kaan: Ebru duvar komşusuydu, Işıl giderken bir şey duymadı mı?'],
    {},
    /Duvarlar kalın/,
  ],
  [
    'a player accused by a person answers the reason',
    'Ebru',
    ['Kaan: bence ebru, çok acele ediyor'],
    {},
    /Biri başlamasa/,
  ],
  ['a player who is called silent says that they are there', 'Ebru', ['Elif: ebru çok sessiz'], {}, /okuyorum sizi/],
  [
    'a slip about the night is quoted',
    'Ebru',
    ['Elif: Gece ayaz vardı, ellerim dondu'],
    {},
    /(?=.*Elif).*“Gece ayaz vardı, ellerim dondu”/,
  ],
  [
    'a player who has named nobody does so late in the day',
    'Ebru',
    ['Ebru: Rüyamda bile vampir gördüm', 'Elif: Bence Kaan', 'Kaan: Bence Elif'],
    {},
    /Kaan|Elif|Umut|Defne/,
  ],
  [
    'a player who has spoken says no more unless somebody asks',
    'Ebru',
    ['Ebru: Bence Kaan', 'Elif: Bence Kaan'],
    {},
    null,
  ],
  [
    'a player denies accusations only once a day',
    'Ebru',
    ['Ebru: Bence Kaan', 'Elif: Bence Ebru', 'Ebru: Yemin ederim ben değilim', 'Kaan: Ebru vampir'],
    {},
    null,
  ],
])('in Gece Köyü, %s', (_what, name, said, changes, line, dead = '') => {
  // Later in the day, residents may add something, so the tests that expect silence look earlier.
  const moves = movesIn(name, 'day', said, changes, dead, VILLAGE, line ? 60 : 20);
  // One fitting move in the sample is enough, since residents vary what they say. That is why two
  // rows can have the same input and opposite patterns: after "ben doktorum", one row looks for
  // belief and the next for doubt. For silence, only the first move is looked at, and it has to be
  // the one that reports the player as ready.
  if (line) expect(moves).toContainEqual(expect.objectContaining({ say: expect.stringMatching(line) }));
  else expect(moves[0]).toMatchObject({ action: { type: 'ready', on: true } });
});

/**
 * Leaves out Işıl, who is asked in the rows that use this, and Ebru, who does the asking, so only
 * a name that could be a real answer counts.
 */
const NAMES_ONE = /Kaan|Elif|Umut|Defne|Çağrı/;
// The columns are the player who may answer, what Ebru says, and the expected answer or null for
// silence. Some sentences appear twice with different players, to check who is being addressed:
// "kaan ışıla ne diyosun" is a question to Kaan about Işıl, so Kaan answers and Işıl doesn't.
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
])('%s knows whether and how to answer "%s"', (name, line, reply) => {
  // The player has already named a suspect, so without a question to them they have no need to
  // speak, and the early time of 20 keeps them from adding something unasked. Their "Bence Elif"
  // also gives short questions such as "neden elif" something to refer to.
  const moves = movesIn(name, 'day', [`${name}: Bence Elif`, `Ebru: ${line}`], {}, '', VILLAGE, 20);
  if (reply) expect(moves).toContainEqual(expect.objectContaining({ say: expect.stringMatching(reply) }));
  else expect(moves[0]).toMatchObject({ action: { type: 'ready', on: true } });
});

// Kaan's vote for Ebru is the only one, and it has to be in the state because her question is
// about it. She uses no capital letter and puts his name last, as a person might.
test('a question is also answered in a vote', () => {
  const votes = VILLAGE.map(([name]) => (name === 'Kaan' ? seatOf('Ebru') : null));
  expect(movesIn('Kaan', 'vote', ['Ebru: niye bana oy verdin kaan'], { votes })).toContainEqual(
    expect.objectContaining({ say: expect.stringMatching(/içime öyle doğdu/) }),
  );
});

// The columns are the speaker, the text and the answer expected from Kaan, or null if he should
// leave it alone. Ebru is the only person at this table, so the same "selam" gets an answer from
// her seat and none from Elif's.
test.each<[string, string, RegExp | null]>([
  ['Ebru', 'selam', /^Selam|^Merhaba/],
  ['Ebru', 'herkese iyi oyunlar', /sağ ol/i],
  ['Ebru', 'ahahah', /😂|Hahaha|Çok iyiydi/],
  ['Ebru', 'hayır ben değilim', /inandım/],
  ['Ebru', 'kaç yaşındasınız', /Maç bitsin/],
  ['Ebru', 'selam ışıl', null],
  // Residents don't answer each other's small talk.
  ['Elif', 'selam', null],
])('small talk by %s gets no more than one answer: "%s"', (speaker, text, reply) => {
  const day = { ...newVillage(), phase: 'day' as const, round: 2 };
  // The constructor takes the seats of people. The other fields are set by hand to fix the moment
  // at which the move is chosen.
  const talk = Object.assign(new MatchTalk([seatOf('Ebru')]), { silence: 60, pause: 5, lasted: 20 });
  // Adds a line without a meaning, so residents have to work it out from the words, as they do
  // with a person's text.
  const say = (name: string, line: string) => talk.said.push({ seat: seatOf(name), text: line, round: 2, step: 0 });
  say('Kaan', 'Bence Elif');
  say(speaker, text);
  // Umut is a resident here, so his accusation gets its meaning explicitly. It comes after the
  // small talk, so the greeting or joke is no longer the last line when Kaan chooses his move.
  const means = meaningOfLineKind('suspected', seatOf('Elif'));
  talk.said.push({ seat: seatOf('Umut'), text: 'Bana sorarsanız Elif', means, round: 2, step: 0 });
  const answer = chooseResidentMove('gece', day, seatOf('Kaan'), talk, () => 0)?.say;
  if (!reply) return expect(answer).toBeUndefined();
  expect(answer).toMatch(reply);
  // Kaan's own answer joins the talk before Işıl is asked for a move. Without it she would have no
  // way to know that the small talk has been dealt with.
  say('Kaan', answer!);
  // One answer is enough, and the others go on with the game.
  expect(chooseResidentMove('gece', day, seatOf('Işıl'), talk, () => 0)?.say).not.toMatch(reply);
});

test('others let a resident who was asked speak first', () => {
  const day = { ...newVillage(), phase: 'day' as const, round: 2 };
  // Tells whether a player says something after Ebru has asked Kaan for a suspect. `silence`
  // varies the time without a new line, and `guests` has the seats of people; by default,
  // everybody is a resident.
  const speaks = (name: string, silence: number, guests: number[] = []) => {
    const talk = Object.assign(new MatchTalk(guests), { silence, pause: 5, lasted: 20 });
    talk.said.push({ seat: seatOf('Ebru'), text: 'kaan sence kim', round: 2, step: 0 });
    return chooseResidentMove('gece', day, seatOf(name), talk, () => 0)?.say !== undefined;
  };
  // At a silence of 5, Kaan answers and Işıl holds back; at 20 she no longer waits for him.
  expect([speaks('Kaan', 5), speaks('Işıl', 5), speaks('Işıl', 20)]).toEqual([true, false, true]);
  // Nobody waits for a person, who may never answer.
  expect(speaks('Işıl', 5, [seatOf('Kaan')])).toBe(true);
});

// The talk fixes which reproaches are true on the second day. Elif, Kaan, Çağrı and Ebru have
// spoken, so only Umut and Defne are silent among the living. Işıl was a villager and is dead, and
// Kaan had accused her, so only he has accused an innocent player.
test('what residents hold against a player is true', () => {
  const said = [
    '1 Kaan: Bence Işıl',
    'Elif: Bence Kaan',
    'Kaan: Çağrı olabilir mi acaba?',
    'Çağrı: Rüyamda bile vampir gördüm',
    'Ebru: Çay koyuyordum ya, ne oldu?',
  ];
  // Moves without words become empty strings, which none of the patterns below fit.
  const lines = movesIn('Ebru', 'day', said, {}, 'Işıl').map(({ say }) => say ?? '');
  // Collects whom the lines with a certain reproach are about, taking the first name in each. The
  // list of names lacks Ebru, who speaks, and Işıl, who is dead. A reproach that names none of the
  // others would throw, which also fails the test.
  const about = (what: RegExp) =>
    new Set(lines.filter((line) => what.test(line)).map((line) => /Elif|Umut|Defne|Kaan|Çağrı/.exec(line)![0]));
  // Comparing whole sets checks two things: nobody is blamed wrongly, and each player who deserves
  // the reproach gets it somewhere in the sample.
  expect(about(/sessiz|susuyor|tek kelime/)).toEqual(new Set(['Umut', 'Defne']));
  expect(about(/masum/)).toEqual(new Set(['Kaan']));
});

// Işıl had suspected Kaan before she died. Elif's suspicion of Umut is there as a distraction: a
// resident who mixed up the speakers would name him instead.
test("residents remember whom last night's victim had suspected", () => {
  const said = ['1 Işıl: Bence Kaan', '1 Elif: Bence Umut', 'Umut: Yapmayın ya, Işıl gitti'];
  const lines = movesIn('Ebru', 'day', said, { lastNight: { round: 2, victim: seatOf('Işıl') } }, 'Işıl').map(
    ({ say }) => say ?? '',
  );
  const remembering = lines.filter((line) => /dün|susturuldu/i.test(line));
  // Without this, the next check would also pass if no line mentioned the day before.
  expect(remembering.length).toBeGreaterThan(0);
  expect(remembering.filter((line) => !line.includes('Kaan'))).toEqual([]);
});

// Compares two villages that look the same to Ebru but have different cards. If a villager's
// choice read somebody else's role, the two samples could differ.
test.each(['day', 'vote'] as const)(
  'in the phase "%s", the hidden roles of others don\'t change what a villager does',
  (phase) => {
    const said = ['Elif: Gece ayaz vardı, ellerim dondu', 'Kaan: Bence Elif', 'Çağrı: Gözcüyüm, Umut vampir'];
    // `slice` makes a copy, so `reverse` leaves `VILLAGE` as it is. The first six roles are dealt
    // backwards: Elif and Umut become villagers, Defne the doctor, Kaan the seer, and Işıl and
    // Çağrı vampires. Index 6 doesn't exist in this list, so Ebru keeps her own role.
    const others = VILLAGE.slice(0, -1).reverse();
    const cards = VILLAGE.map(([name, role], i): (typeof VILLAGE)[number] => [name, others[i]?.[1] ?? role]);
    // The full lists are compared, including their order, so this relies on sampling giving the
    // same result for the same input.
    expect(movesIn('Ebru', phase, said, {}, '', cards)).toEqual(movesIn('Ebru', phase, said));
  },
);

test("residents remember whom a dead seer has cleared, and don't vote for them", () => {
  // Defne's word stands against two players who suspect Kaan today. Her claim weighs more because
  // she is dead and her card shows that she was the seer.
  const said = ['1 Defne: gözcü benim, Kaan köylü çıktı', 'Elif: Bence Kaan', 'Umut: Kaan olabilir mi acaba?'];
  const lines = movesIn('Ebru', 'day', said, {}, 'Defne').map(({ say }) => say);
  expect(lines).toContainEqual(expect.stringMatching(/(?=.*Defne)(?=.*Kaan).*temiz/));
  const votes = movesIn('Ebru', 'vote', said, {}, 'Defne').map(({ action }) => action?.seat);
  expect(votes).not.toContain(seatOf('Kaan'));
});

// Işıl is really a villager, but Ebru can't see that. She has to go by the talk: either nobody has
// disputed the claim, or she has said herself that she believes it.
test.each([
  ['whom nobody has contradicted', ['1 Işıl: Gözcüyüm, Çağrı temiz']],
  ['whom they have believed', ['Işıl: Gözcüyüm, Elif vampir', 'Ebru: Işıl gözcüyse iş bitti: Elif']],
])('nobody votes against a seer %s', (_whom, said) => {
  // Two players accuse Işıl and one accuses Çağrı, so a voter who merely followed the others would
  // pick one of them.
  const accusations = ['Umut: Bence Işıl', 'Kaan: Bence Işıl', 'Defne: Bence Çağrı'];
  const votes = movesIn('Ebru', 'vote', [...said, ...accusations]).map(({ action }) => action?.seat);
  expect(votes).not.toContain(seatOf('Işıl'));
  // Only the first row has Işıl clear Çağrı, so only there should her word protect him too.
  if (said[0].includes('temiz')) expect(votes).not.toContain(seatOf('Çağrı'));
});

// The columns are whom not to believe, what was said, changes to the match and the dead player. In
// the first row, Elif's card has exposed the claim; in the others, Ebru is accused by the one who
// makes it and knows that she is innocent.
test.each<[string, string[], Partial<GeceState>, string]>([
  ['a dead vampire who had claimed to be the seer', ['1 Elif: Gözcü benim, Işıl vampir'], {}, 'Elif'],
  [
    'an accuser of theirs who claims to be the seer',
    ['Ebru: Bence Umut', 'Kaan: Gözcü benim, Ebru vampir', 'Ebru: Yemin ederim ben değilim'],
    {},
    '',
  ],
  [
    'an accuser of theirs who claims to be the doctor',
    ['Ebru: Bence Umut', 'Kaan: ben doktorum, bence Ebru', 'Ebru: Yemin ederim ben değilim'],
    {},
    '',
  ],
  [
    'an accuser of theirs who claims to be the doctor after a night without a death',
    ['Ebru: Bence Umut', 'Kaan: ben doktorum, bence Ebru', 'Ebru: Yemin ederim ben değilim'],
    { lastNight: { round: 2, victim: null } },
    '',
  ],
])('residents never say that they believe %s', (_whom, said, changes, dead) => {
  // Takes the template instead of the finished sentence, so it can be looked up in `GECE_LINES`
  // whatever names were filled in.
  const lines = movesIn('Ebru', 'day', said, changes, dead).map(({ line }) => line);
  const { trusted, believed, proven } = GECE_LINES;
  // The type admits undefined because moves without words have no template. The list itself has
  // none, so such moves are never counted as a belief.
  const beliefs: (string | undefined)[] = [...trusted, ...believed, ...proven];
  expect(lines.filter((line) => beliefs.includes(line))).toEqual([]);
});

// Not even a move that reports them as ready is expected, so the sample has to be empty.
test('the dead say nothing', () => expect(movesIn('Ebru', 'day', [], {}, 'Ebru')).toEqual([]));

// Elif is a vampire and so is Umut. She may pretend to be the seer, but a line about Umut would
// draw attention to her partner.
test('a vampire lies about others, but never about a fellow vampire', () => {
  const lines = movesIn('Elif', 'day', []).map(({ say }) => say);
  expect(lines).toContainEqual(expect.stringMatching(/gözcü/i));
  expect(lines).not.toContainEqual(expect.stringMatching(/Umut/));
});

test('a vampire who has claimed to be the seer goes on as one', () => {
  // She cleared Ebru on the first day, so on the second she needs a new result, here about Işıl.
  // The loop demands this of each sampled move, whereas `toContainEqual` would accept a single
  // one.
  const cleared = movesIn('Elif', 'day', ['1 Elif: Madem öyle söyleyeyim: gözcüyüm, Ebru temiz']).map(({ say }) => say);
  for (const line of cleared) expect(line).toMatch(/Işıl.*(temiz|bizden|köylü tarafında|masum)/);
  // Having called Ebru a vampire, she has to stay consistent: each line repeats the result and
  // each vote goes to Ebru, although Ebru is a villager.
  const found = ['1 Elif: Gözcü benim, Ebru vampir'];
  for (const { say } of movesIn('Elif', 'day', found)) expect(say).toMatch(/gece baktım.*Ebru/);
  for (const { action } of movesIn('Elif', 'vote', found)) expect(action).toMatchObject({ seat: seatOf('Ebru') });
  // Vampires stop pretending to have a role once its card has been shown.
  expect(movesIn('Elif', 'day', found, {}, 'Defne').map(({ say }) => say)).not.toContainEqual(
    expect.stringMatching(/gece baktım/),
  );
});

// The columns are the circumstance, the voter, what was said, the dead player or an empty string,
// and the beginning of the suspect's name. Several rows name a second player whom the speaker
// defends or merely mentions, to check that the suspicion lands on the right one.
test.each<[string, string, string[], string, string]>([
  ['somebody is accused', 'Ebru', ['Kaan: umut çok sessiz'], '', 'Umut'],
  ['a person has seen a vampire', 'Ebru', ['Kaan: Bence Işıl', 'Çağrı: ben gözcüyüm, UMUT VAMPİR'], '', 'Umut'],
  [
    'a person softens the last letter of a name',
    'Ebru',
    ['Kaan: Bence Işıl', 'Çağrı: gece umuda baktım VAMPİR'],
    '',
    'Umut',
  ],
  [
    'a person tells one player about another',
    'Ebru',
    ['Kaan: Ebru, Işıl da dedi', 'Çağrı: Işıl, Umut vampir'],
    '',
    'Umut',
  ],
  ['a person clears one player and accuses another', 'Ebru', ['Kaan: Elif değil, Umut vampir'], '', 'Umut'],
  [
    'a person takes sides',
    'Ebru',
    ['Kaan: Elif haklı, Umut bir şey saklıyor', 'Işıl: Elif doğru söylüyor'],
    '',
    'Umut',
  ],
  [
    'a person wants one player spared and another voted out',
    'Ebru',
    ['Kaan: Elif doktorsa onu asmayın, Umuta verin'],
    '',
    'Umut',
  ],
  ['a person accuses a player of not voting', 'Ebru', ['Kaan: oy vermeyen Umut vampir'], '', 'Umut'],
  ['a person who fears for themselves accuses somebody', 'Ebru', ['Kaan: beni asmayın, Umut vampir'], '', 'Umut'],
  ['people no longer trust somebody', 'Ebru', ['Kaan: Umut’a güvenmiyorum', 'Işıl: umut temiz değil'], '', 'Umut'],
  [
    'the voter has accused that player',
    'Ebru',
    ['Kaan: Bence Elif', 'Elif: Bence Kaan', 'Ebru: Bence Işıl'],
    '',
    'Işıl',
  ],
  ['a seer has named a vampire and died for it', 'Ebru', ['1 Defne: Gözcü benim, Elif vampir'], 'Defne', 'Elif'],
  [
    'somebody claims to be the doctor, and the voter is the real one',
    'Kaan',
    ['1 Elif: Gözcüyüm, Kaan temiz', 'Elif: Doktor benim', 'Kaan: Asıl doktor benim, Elif uyduruyor'],
    '',
    'Elif',
  ],
  ['somebody claims another role each day', 'Ebru', ['1 Elif: Gözcüyüm, Ebru temiz', 'Elif: Doktor benim'], '', 'Elif'],
  [
    "somebody has claimed to be the seer, and the real one's card is known",
    'Ebru',
    ['1 Elif: Gözcüyüm, Işıl temiz'],
    'Defne',
    'Elif',
  ],
  [
    'somebody whom the voter has believed turns out to be a liar',
    'Işıl',
    ['1 Elif: Gözcüyüm, Çağrı temiz', '1 Işıl: Tamam Elif, ben sana inanıyorum'],
    'Defne',
    'Elif',
  ],
  [
    'somebody has accused an innocent player who is dead now',
    'Ebru',
    ['1 Elif: Işıl vampir, gözcü olarak söylüyorum'],
    'Işıl',
    'Elif',
  ],
])('in Gece Köyü, most votes go to the obvious suspect when %s', (_what, name, said, dead, suspect) => {
  // Moves without an action, in which the player only talks or waits, don't count as votes. The
  // remaining ones need a seat, as the lookup below would throw without it.
  const moves = movesIn(name, 'vote', said, {}, dead).filter(({ action }) => action);
  const votes = moves.map((vote) => VILLAGE[vote.action!.seat as number][0]);
  const count = (one: string) => votes.filter((vote) => vote === one).length;
  // The names without duplicates, with the most frequent first. If the whole sample agrees,
  // `second` is undefined and its count is 0, so the strict comparison below still holds.
  const [first, second] = [...new Set(votes)].sort((a, b) => count(b) - count(a));
  // Votes have full names, so "Umut" has to be found within "Umut Ş." instead of being equal to
  // it.
  expect(first).toMatch(suspect);
  expect(count(first)).toBeGreaterThan(count(second));
});

// `recentLines` holds templates, not finished sentences. That is what lets a resident recognize a
// line that was used about somebody else.
test("a line from the last match isn't repeated with another name", () => {
  const match = newVillage();
  const morning = { ...match, phase: 'day' as const, round: 1, lastNight: { round: 1, victim: seatOf('Defne') } };
  const lines = GECE_LINES.mourned.map((line) => line.replace('{who}', 'Kaan'));
  const talk = Object.assign(new MatchTalk(), { silence: 60, lasted: 60 });
  // Marks all templates for mourning as used except the last one, which leaves a single line to
  // choose. The expected sentence is that template with the name of the victim, Defne.
  for (const line of GECE_LINES.mourned.slice(0, -1)) talk.recentLines.add(line);
  expect(chooseResidentMove('gece', morning, 0, talk, () => 0)?.say).toBe(lines.at(-1)!.replace('Kaan', 'Defne'));
});

/**
 * Unlike `movesIn`, this adds no talk and leaves the round as `newGeceMatch` has set it, unless
 * `changes` has another. It suits tests that look at targets instead of words.
 */
const matchIn = (phase: 'night' | 'vote', changes: Partial<GeceState> = {}) => {
  const match = newVillage();
  const players = match.players.map((player, seat) => ({ ...player, role: VILLAGE[seat][1] }));
  return { ...match, players, phase, ...changes };
};
/** Returns all players whom this one chooses in a thousand attempts. */
const chosenBy = (name: string, match: GeceState, talk: MatchTalk, lasted = 60) => {
  // One generator serves all attempts, so they differ from each other, while the fixed seed makes
  // each run of the test the same.
  const rng = seededRng(5);
  // This changes the talk that was passed in and returns the same object. A test can therefore add
  // lines to its own `talk` and call this function again.
  const readyTalk = Object.assign(talk, { silence: 60, pause: 60, lasted, step: 1 });
  const moves = Array.from(
    { length: 1000 },
    () => chooseResidentMove('gece', match, seatOf(name), readyTalk, rng)?.action?.seat,
  );
  // Attempts that choose nobody are dropped, so an empty set means that the player held back each
  // time. The names are full ones, such as "Çağrı Koç".
  return new Set(moves.flatMap((seat) => (typeof seat === 'number' ? VILLAGE[seat][0] : [])));
};

// Defne and Kaan are people here. In the first round, Elif's targets are exactly the residents who
// aren't vampires; in the second, Kaan can be chosen as well. `talk` is a function so that each
// call starts with a fresh object.
test('on the first night, vampires leave people alone', () => {
  const talk = () => new MatchTalk([seatOf('Defne'), seatOf('Kaan')]);
  expect(chosenBy('Elif', matchIn('night', { round: 1 }), talk())).toEqual(new Set(['Işıl', 'Çağrı Koç', 'Ebru']));
  expect(chosenBy('Elif', matchIn('night', { round: 2 }), talk())).toContain('Kaan');
});

test('the last voter waits until the players in the lead have spoken', () => {
  const [kaan, isil] = ['Kaan', 'Işıl'].map(seatOf);
  // Kaan and Işıl have three votes each, and Ebru, in the last seat, hasn't voted. Her vote would
  // decide between them, so she waits to hear both.
  const votes = [kaan, kaan, isil, isil, kaan, isil, null];
  const talk = new MatchTalk();
  expect(chosenBy('Ebru', matchIn('vote', { votes }), talk, 20)).toEqual(new Set());
  // The lines have the same step that `chosenBy` sets, so they count as spoken during this vote
  // and not before it.
  for (const seat of [kaan, isil]) talk.said.push({ seat, text: 'Durun, doktor benim!', round: 1, step: 1 });
  expect(chosenBy('Ebru', matchIn('vote', { votes }), talk, 20).size).toBeGreaterThan(0);
});

// The columns are the title, the voter, the votes so far, the voter's own earlier lines and the
// expected targets in sorted order. In the first row, Kaan has three votes and Işıl two, so a vote
// for Işıl would make it 3 to 3 and only Kaan is left. In the fourth, Çağrı's vote already gives
// Işıl 3 to 2, so he chooses nobody. In the last, three players have two votes each, but Ebru has
// vouched for Kaan.
test.each<[string, string, string, string[], string[]]>([
  [
    "the last vote doesn't cause a tie",
    'Ebru',
    'Elif→Kaan Umut→Kaan Defne→Işıl Kaan→Işıl Işıl→Kaan Çağrı→Umut',
    [],
    ['Kaan'],
  ],
  [
    'the last vote breaks a tie',
    'Ebru',
    'Elif→Kaan Umut→Kaan Defne→Işıl Kaan→Işıl Işıl→Elif Çağrı→Umut',
    [],
    ['Işıl', 'Kaan'],
  ],
  [
    'a wasted vote is changed',
    'Çağrı',
    'Elif→Kaan Umut→Kaan Defne→Işıl Kaan→Işıl Çağrı→Elif Ebru→Kaan',
    [],
    ['Işıl', 'Kaan'],
  ],
  ["a vote that still counts isn't changed", 'Çağrı', 'Elif→Kaan Umut→Kaan Defne→Işıl Kaan→Işıl Çağrı→Işıl', [], []],
  [
    'nobody votes for a player they have vouched for',
    'Ebru',
    'Elif→Kaan Umut→Kaan Defne→Işıl Kaan→Işıl Işıl→Elif Çağrı→Elif',
    ['Kaan temiz'],
    ['Elif', 'Işıl'],
  ],
])('in a close vote, %s', (_what, name, votesSoFar, said, chosen) => {
  const votes: (number | null)[] = VILLAGE.map(() => null);
  // "Elif→Kaan" becomes [0, 3], so seat 0 votes for seat 3. Players who aren't mentioned keep
  // null, which means that they haven't voted.
  for (const [voter, seat] of votesSoFar.split(' ').map((vote) => vote.split('→').map(seatOf))) votes[voter] = seat;
  const talk = new MatchTalk();
  // The voter's words get step 0, before the step of the vote itself.
  for (const text of said) talk.said.push({ seat: seatOf(name), text, round: 1, step: 0 });
  expect([...chosenBy(name, matchIn('vote', { votes }), talk)].sort()).toEqual(chosen);
});

test('residents agree only with accusations that somebody else has made', () => {
  // Each seed gives another match, and a failure can be repeated with the same one.
  for (let seed = 0; seed < 50; seed++) {
    // The type claims a meaning for each line, which holds as long as residents are the only ones
    // who talk in a simulated match.
    const said = simulateMatch('gece', 8, seededRng(seed)).said as (TalkLine<ParsedLine> & { means: ParsedLine })[];
    // Tells whether an accusation came first: an earlier line, in the same round, from another
    // seat, against the same player. The keys of `against` are seats, which `Object.keys` returns
    // as strings, hence the conversion. `slice` leaves out the line itself and later ones, so an
    // agreement can't be justified by what follows it.
    const condition = ({ seat, round, means }: (typeof said)[number], at: number) =>
      said
        .slice(0, at)
        .some(
          (line) => line.round === round && line.seat !== seat && accuses(line, Number(Object.keys(means.against!)[0])),
        );
    // The kind is checked before the condition, because only an agreement is certain to need
    // somebody in `against`. Comparing the texts with an empty list makes a failure show the
    // sentences that had nothing to agree with.
    expect(
      said.filter((line, at) => line.means.kind === 'agreed' && !condition(line, at)).map(({ text }) => text),
    ).toEqual([]);
  }
});
