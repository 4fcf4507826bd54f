/*
 * Checks which moves residents choose in a match: what they ask, answer, reply, accuse and vote.
 * Most tests build a match with matchWith and a conversation with talkAfter, then sample
 * chooseCasusMove a hundred times through movesAt, which hands it the view of one seat. The talk
 * is mutable, so a line heard between two expectations changes what the later samples see, and the
 * order of those calls matters. Later tests play whole matches with simulateMatch, one per seed,
 * and check rules over everything said.
 */
import { type CasusMatch, newCasusMatch } from '../../../src/games/casus/rules/match';
import { ISTANBUL_PLACES, WORLD_PLACES } from '../../../src/games/casus/rules/places';
import { casusViewFor } from '../../../src/games/casus/rules/view';
import { seededRng } from '../../../src/games/random';
import { simulateMatch } from '../simulateMatch';
import { MatchTalk, type TalkLine } from '../talk';
import { doubtsOf, mindOf } from './doubts';
import {
  AGREEING_ACCUSATION_LINES,
  CASUS_ANSWER_ONLY_TOPICS,
  CASUS_QUESTION_TOPICS,
  EVASIVE_ANSWERS,
  placesFittingAnswer,
  SUSPICION_REPLIES,
} from './lines';
import { chooseCasusMove } from './moves';
import type { Line, ParsedLine } from './parseLine';

const PLACES = [...ISTANBUL_PLACES, ...WORLD_PLACES].map(({ id }) => id);

/** The seat of the spy, the last of the five players. */
const SPY = 4;
/** Returns a match with these changes. Without any, seat 0 has just chosen to ask seat 1. */
function matchWith(changes: Partial<CasusMatch>) {
  const seats = ['Elif', 'Umut Ş.', 'Defne', 'Kaan', 'Ebru'].map((name) => {
    return { id: name, name, avatarUrl: null, isBot: false, level: 1, isVip: false };
  });
  // Gets Math.random, so whatever roles this match holds are replaced below to keep the spy in
  // seat 4.
  const match = newCasusMatch({ seats, options: { places: 2 }, tableId: 't', tableName: '', stake: 0 }, Math.random, 0);
  const players = match.players.map((player, i) => ({
    ...player,
    role: i === SPY ? ('spy' as const) : ('agent' as const),
  }));
  // `changes` is spread last and overrides these defaults. The player objects are new on each
  // call, so a test may set fields such as `out` on them without affecting other tests.
  return { ...match, players, phase: 'questions' as const, place: 'vapur', asker: 0, target: 1, ...changes };
}

const SMELL = 'Burası nasıl kokuyor?';
const ANSWERS = CASUS_QUESTION_TOPICS.flatMap(({ answers }) => answers);

/**
 * Returns the talk of a match in which seat 0 has asked a question for each of the `answers`. An answer says who was
 * asked, and what they wrote. `question` is what seat 0 has written since, and `lasted` the seconds since the current
 * step began.
 */
function talkAfter(answers: [seat: number, text: string][], question = '', lasted = 60) {
  const talk = new MatchTalk<ParsedLine>();
  for (const [seat, text] of answers) {
    // The increment gives each round a deadline of its own. `as never` lets this partial state
    // through the type check.
    talk.see({ deadline: ++talk.step, asker: 0, target: seat } as never);
    // Each round asks about the smell, so every text in `answers` is an answer to that one topic.
    talk.hear(0, SMELL);
    // Lines by residents come with their meaning.
    const residentAnswer = ANSWERS.find(({ lines }) => lines.includes(text));
    // An empty text stands for a player who was asked and stayed silent: the question is heard,
    // but no answer follows. Only a text that equals a listed line gets places as its meaning;
    // other texts are heard without one, like those of a person.
    if (text)
      talk.hear(seat, text, residentAnswer && { line: text, means: { places: placesFittingAnswer(residentAnswer) } });
  }
  // Shows a further state after the rounds, so that `question` is heard after it and not within
  // the round of the last answer.
  talk.see({ deadline: -1 } as never);
  if (question) talk.hear(0, question);
  return Object.assign(talk, { lasted });
}

/** Returns a hundred samples of what this player may do in one second. */
function movesAt(seat: number, match: CasusMatch, talk: MatchTalk<ParsedLine>) {
  // The seed is the same on each call, so equal inputs give equal samples, and tests can compare
  // two whole results. One generator serves all hundred samples, which lets them differ from each
  // other.
  const rng = seededRng(3);
  return Array.from({ length: 100 }, () => chooseCasusMove(casusViewFor(match, seat), talk, rng));
}

test('every question has an answer for every place, and none gives the place away', () => {
  const topics = [...CASUS_QUESTION_TOPICS, ...CASUS_ANSWER_ONLY_TOPICS];
  const unknown = topics.flatMap(({ answers }) => answers.flatMap((answer) => [...placesFittingAnswer(answer)]));
  expect(unknown.filter((place) => !PLACES.includes(place))).toEqual([]);
  for (const { pattern, answers } of topics) {
    const fitting = answers.map(placesFittingAnswer);
    // The pattern stands on both sides so that a failure shows which topic lacks an answer for the
    // listed places.
    expect([pattern, PLACES.filter((place) => !fitting.some((places) => places.has(place)))]).toEqual([pattern, []]);
    for (const list of [ISTANBUL_PLACES, WORLD_PLACES]) {
      const few = fitting.map((places) => list.filter(({ id }) => places.has(id)).map(({ id }) => id));
      // Counted for each list by itself. An answer may fit no place of a list or at least three:
      // one that fits five places of one list and two of the other fails, as two would nearly name
      // the place.
      expect(few.filter(({ length }) => length === 1 || length === 2)).toEqual([]);
    }
  }
});

test("residents don't ask about the same topic again, but may ask about one that an answer has touched on", () => {
  const talk = talkAfter([[1, 'çok kalabalık kokar']]);
  // A null target means that seat 0 still has to choose whom to ask. The topic is looked up by
  // identity, and one that isn't in the list would show up as -1. The smell has index 7, the one
  // number left out below.
  const asked = movesAt(0, matchWith({ target: null }), talk).map((move) =>
    CASUS_QUESTION_TOPICS.indexOf(move!.means!.topic as never),
  );
  // All topics but the smell.
  expect([...new Set(asked)].sort((a, b) => a - b)).toEqual([0, 1, 2, 3, 4, 5, 6, 8, 9, 10, 11]);
});

test("a question that residents don't understand gets an evasive answer", () => {
  const said = movesAt(1, matchWith({}), talkAfter([], 'Duvarlar ne renk?')).map((move) => move?.say);
  // A sample without a move gives undefined, which isn't an evasive answer either, so all hundred
  // samples have to speak.
  expect(said.filter((line) => !EVASIVE_ANSWERS.includes(line!))).toEqual([]);
});

test('a resident who is called a spy during the questions denies it once, and nobody else does', () => {
  const talk = talkAfter([], 'Defne yine mi sen casussun');
  const match = matchWith({});
  // Samples anew on each call, so it reflects lines heard and changes made to `match` in between.
  const deniers = () =>
    [0, 1, 2, 3].filter((seat) =>
      movesAt(seat, match, talk).some((move) => SUSPICION_REPLIES.denied.includes(move?.say ?? '')),
    );
  expect(deniers()).toEqual([2]);
  // Names Kaan next to the word for spy but negates it, so seat 3 has nothing to deny.
  talk.hear(3, 'Kaan casus değil');
  expect(deniers()).toEqual([2]);
  match.players[2].out = true;
  expect(deniers()).toEqual([]);
  match.players[2].out = false;
  // Passing the sampled move along as the meaning of the line is what links the denial to the
  // accusation. After that, seat 2 has no more to deny.
  const denial = movesAt(2, match, talk).find((move) => move?.say)!;
  talk.hear(2, denial.say!, denial);
  expect(deniers()).toEqual([]);
});

test('an asker who has chosen a player gets time to type the question', () => {
  const answers = (question: string, seconds: number) =>
    movesAt(1, matchWith({}), talkAfter([], question, seconds)).some(Boolean);
  // Silent after 5 seconds without a question, but not once there is one. After 15 seconds the
  // target stops waiting for it.
  expect([answers('', 5), answers('Ne giyersin?', 5), answers('', 15)]).toEqual([false, true, true]);
});

test.each<[string, number, Partial<CasusMatch>, number]>([
  ['a spy answers', SPY, { target: SPY }, 60],
  ['a spy gives a reason', SPY, { phase: 'vote', target: null }, 5],
  ['a spy votes', SPY, { phase: 'vote', target: null }, 60],
  ['a caught spy guesses', SPY, { phase: 'lastChance', target: null, lastChanceSeat: SPY }, 60],
])('%s without knowing the place', (_what, seat, changes, lasted) => {
  const talk = talkAfter(
    [
      [1, 'Deniz kokar, içim açılıyor'],
      [2, 'Tuzlu tuzlu, hafif yosun'],
      [SPY, 'Tertemiz, sabun gibi'],
    ],
    '',
    lasted,
  );
  // Only the place differs between these runs. The talk, the seat and the seed are the same, so
  // any difference in the moves would come from knowing the place.
  const [first, ...others] = PLACES.map((place) =>
    JSON.stringify(movesAt(seat, matchWith({ ...changes, place }), talk)),
  );
  // A hundred nulls would be equal for every place too, so this makes sure that at least one
  // sample is a move.
  expect(first).toContain('{');
  expect(others.filter((moves) => moves !== first)).toEqual([]);
});

test('residents judge players by what they have said, not by their role', () => {
  const talk = talkAfter(
    [
      [1, 'Tertemiz, sabun gibi'],
      [SPY, 'Deterjan mı kolonya mı, öyle bir şey'],
    ],
    '',
    5,
  );
  const match = matchWith({ phase: 'vote', target: null });
  // Moves the spy from seat 4 to seat 1. Seat 2, which is sampled, is an agent both times, so its
  // own role stays the same.
  const players = match.players.map((player, i) => ({
    ...player,
    role: i === 1 ? ('spy' as const) : ('agent' as const),
  }));
  expect(movesAt(2, match, talk)).toEqual(movesAt(2, { ...match, players }, talk));
});

test.each<[string, [number, string][], [number, string][], number]>([
  [
    "whose answer doesn't fit",
    [
      [1, 'Deniz kokar, içim açılıyor'],
      [SPY, 'Tertemiz, sabun gibi'],
    ],
    [[0, 'Umut değil, Ebru']],
    SPY,
  ],
  [
    'who objects to an answer that fits',
    [
      [1, 'Deniz kokar, içim açılıyor'],
      [SPY, 'Tuzlu tuzlu, hafif yosun'],
    ],
    [
      [SPY, 'Umut “{words}” dedi, burada ne alaka?'],
      [0, 'ebru casus'],
    ],
    SPY,
  ],
  [
    'who was asked and has written nothing',
    [
      [1, 'Deniz kokar, içim açılıyor'],
      [3, ''],
    ],
    [[0, 'Kaan sustu']],
    3,
  ],
])('residents follow a person who accuses a player %s', (_what, answers, lines, suspect) => {
  const talk = talkAfter(answers);
  // Each row starts with an answer by seat 1, so this finds the line that the spy objects to in
  // the second row.
  const over = talk.said.find(({ seat }) => seat === 1) as Line;
  // In these rows, seat 4 speaks as a resident, whose line brings its meaning, while the others
  // write as people and their words have to be understood.
  for (const [seat, text] of lines) talk.hear(seat, text, seat === SPY ? { means: { against: [1], over } } : {});
  const match = matchWith({ phase: 'vote', target: null, finalVote: true });
  const votes = movesAt(2, match, talk).map((move) => move?.action?.seat);
  // Samples without a vote count as misses, so more than 60 of all hundred must vote for the
  // suspect.
  expect(votes.filter((seat) => seat === suspect).length).toBeGreaterThan(60);
});

/** Returns the verdicts that seat 2 holds against the others in a vote. */
const verdictsOf = (talk: MatchTalk<ParsedLine>, changes: Partial<CasusMatch> = {}) =>
  doubtsOf(mindOf(casusViewFor(matchWith({ phase: 'vote', target: null, ...changes }), 2), talk, Math.random)).map(
    ({ verdict }) => verdict,
  );

test.each([
  ['in a vote', matchWith({ phase: 'vote', target: null })],
  ['during the questions', matchWith({})],
])(
  'a resident who is asked %s who the spy is names somebody, but only once, and nobody answers for them',
  (_when, match) => {
    const talk = talkAfter([[SPY, 'Tertemiz, sabun gibi']], 'Umut, sence kim casus?', 5);
    // Compares by identity with the last line said, so this works only while the question is still
    // that line.
    const repliesOf = (seat: number) =>
      movesAt(seat, match, talk).filter((move) => move?.means?.answers === talk.said.at(-1));
    const [answer, ...others] = repliesOf(1);
    // One reply is split off above, so 99 others mean that every sample answers.
    expect(others.length).toBe(99);
    expect(answer!.say).toMatch(/Elif|Defne|Kaan|Ebru/);
    expect(repliesOf(2)).toEqual([]);
    talk.hear(1, answer!.say!, answer!);
    // The answer is now the last line, so this looks for replies to any line. Moves with an action
    // are left out because a vote may carry `answers` as well.
    expect(movesAt(1, match, talk).filter((move) => move?.means?.answers && !move.action)).toEqual([]);
  },
);

test('a resident whom a person accuses in a vote answers before voting, as long as there is time', () => {
  const votes = (seat: number, lasted: number) => {
    const talk = talkAfter([[SPY, 'Tertemiz, sabun gibi']], 'Umut şüpheli', lasted);
    return movesAt(seat, matchWith({ phase: 'vote', target: null }), talk).some((move) => move?.action);
  };
  // The accused seat 1 holds back its vote at 24 seconds and may vote at 25, while seat 2, whom
  // nobody accused, may already vote at 16.
  expect([votes(1, 24), votes(1, 25), votes(2, 16)]).toEqual([false, true, true]);
});

test('a resident who is called a spy again and again still answers somebody else', () => {
  const talk = talkAfter([[SPY, 'Tertemiz, sabun gibi']], 'Umut, sence kim casus?', 5);
  // Uses up every denial: each round brings a new accusation by seat 3 and a reply tied to it. The
  // accusation that follows the loop finds none left.
  for (const line of SUSPICION_REPLIES.denied) {
    talk.hear(3, 'Umut sen casussun');
    talk.use(line);
    talk.hear(1, line, { line, means: { answers: talk.said.at(-1) as Line } });
  }
  talk.hear(3, 'Umut sen casussun');
  const moves = movesAt(1, matchWith({ phase: 'vote', target: null }), talk);
  // Seat 0 asked the question that is still open. A sample that answers nobody fails as well,
  // since undefined isn't 0.
  expect(moves.filter((move) => move?.means?.answers?.seat !== 0)).toEqual([]);
});

test('nobody is blamed for a question that a vote has cut off', () => {
  const talk = talkAfter([[3, '']]);
  // The same silence counts in a final vote but not in another one, which may have started before
  // the player could answer.
  const doubts = [true, false].map((finalVote) => verdictsOf(talk, { finalVote }));
  expect(doubts).toEqual([['silent'], []]);
});

test("residents don't doubt unclear answers by a player whom they have understood once", () => {
  const doubts = (first: string) =>
    verdictsOf(
      talkAfter([
        [1, first],
        [1, 'dayımın orası gibi işte'],
      ]),
    );
  // The first text, about seaweed, is understood and clears the later unclear answer. The second
  // says nothing about a smell, so both answers are held against the player.
  expect([doubts('yosun yosun'), doubts('bilemedim')]).toEqual([[], ['unclear', 'unclear']]);
});

test('residents ask everybody once before anybody twice, and use all twelve topics in a new order each time', () => {
  const questions = CASUS_QUESTION_TOPICS.flatMap((topic) => topic.questions);
  const orders = Array.from({ length: 50 }, (_, seed) => {
    const { said, state } = simulateMatch('casus', 6, seededRng(seed));
    const names = (state as CasusMatch).players.map(({ name }) => name.split(' ')[0]);
    const asked = said.filter(({ line }) => questions.includes(line!));
    // A question starts with the name of the player asked and a comma, so the first six must name
    // six different players.
    expect(new Set(asked.slice(0, 6).map(({ text }) => names.indexOf(text.split(',')[0]))).size).toBe(6);
    const topics = asked.map(({ line }) => CASUS_QUESTION_TOPICS.findIndex((topic) => topic.questions.includes(line!)));
    expect(new Set(topics).size).toBe(12);
    return topics.join();
  });
  expect(new Set(orders).size).toBe(orders.length);
});

test('what is quoted against a player in a vote is something they have said', () => {
  for (let seed = 0; seed < 50; seed++) {
    const { said, state } = simulateMatch('casus', 6, seededRng(seed));
    const names = (state as CasusMatch).players.map(({ name }) => name.split(' ')[0]);
    const condition = ({ text }: TalkLine) => {
      // The optional “…” stays outside the captured quote, so a shortened quote can still be found
      // within the full line. Lines without a quote pass.
      const [, quote] = text.match(/“(.*?)…?”/) ?? [];
      // Removes the quote first, so that a name within the quoted words isn't taken for the player
      // accused.
      const who = names.findIndex((name) => text.replace(/“.*”/, '').includes(name));
      // Leaves out lines with the same text, or the accusation could serve as proof of its own
      // quote.
      return !quote || said.some((line) => line.seat === who && line.text !== text && line.text.includes(quote));
    };
    expect(said.filter((line) => !condition(line))).toEqual([]);
  }
});

test('in a vote, residents agree only with accusations that somebody else has made', () => {
  for (let seed = 0; seed < 50; seed++) {
    const said = simulateMatch('casus', 6, seededRng(seed)).said as Line[];
    // The earlier accusation must come from the same step and from another seat, and name the same
    // player. `at` is the index in the whole of `said`, so the slice holds just the lines before
    // this one.
    const condition = ({ seat, step, means }: Line, at: number) =>
      said
        .slice(0, at)
        .some((line) => line.step === step && line.seat !== seat && line.means.against?.includes(means.against![0]));
    expect(said.filter((line, at) => AGREEING_ACCUSATION_LINES.includes(line.line!) && !condition(line, at))).toEqual(
      [],
    );
  }
});
