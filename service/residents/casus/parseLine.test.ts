/*
 * Checks that parseLine reads typed Turkish lines as the residents need them: the topic of a
 * question, the places that an answer fits, who is accused and who should reply in which way. The
 * cases go through one helper that writes as Deniz in a minimal view. Two tests take their
 * sentences from the pattern tables, so examples added there are checked as well.
 */
import type { CasusView } from '../../../src/games/casus/rules/view';
import { QUESTION_TIPS } from '../../../src/games/casus/viewTexts';
import type { TalkLine } from '../talk';
import { CASUS_ANSWER_ONLY_TOPICS, CASUS_QUESTION_TOPICS, type CasusQuestionTopic } from './lines';
import { parseLine, SPY_TALK_PATTERNS } from './parseLine';

/**
 * The index is the seat. The cases write these names shortened, in lower case or with an ending,
 * as in "ışıla" for Işıl.
 */
const NAMES = ['Deniz', 'Elif', 'Kaan', 'Umut Ş.', 'Işıl', 'Çağrı Koç', 'Beyza', 'Şükrü', 'Defne'];
const PLAYERS = NAMES.map((name) => ({ name, left: false, out: false }));

/** Parses a line that Deniz has written. */
const parse = (text: string, phase = 'vote', asked?: CasusQuestionTopic) =>
  parseLine({ seat: 0, text } as TalkLine, { phase, players: PLAYERS } as unknown as CasusView, asked);

// Tips and topics are paired by index, so both lists must keep the same order. The first topic
// whose pattern matches wins, so this also fails if an earlier pattern catches a later topic's
// question.
test('understands every question that residents ask, the table suggests or people type', () => {
  const asked = [
    ...CASUS_QUESTION_TOPICS.map(
      (topic, i) => [topic, QUESTION_TIPS[i], ...topic.questions, ...topic.typed.split('; ')] as const,
    ),
    ...CASUS_ANSWER_ONLY_TOPICS.map((topic) => [topic, ...topic.typed.split('; ')] as const),
  ];
  for (const [topic, ...questions] of asked) {
    expect(questions.filter((question) => parse(question, 'questions').topic !== topic)).toEqual([]);
  }
});

// Guards the order of the patterns, because the first match counts: "Kaan neden öyle dedin" also
// contains "neden" from the last pattern, but has to be "explained".
test.each(SPY_TALK_PATTERNS.map(([, reply, typed]) => [reply, typed]))(
  'the reply of kind "%s" answers "%s"',
  (reply, typed) => {
    expect(typed.split('; ').filter((text) => parse(text).reply !== reply)).toEqual([]);
  },
);

test.each<[text: string, against: string, by: string]>([
  ['bence kaan', 'Kaan', 'Kaan'],
  ['oyum ışıla', 'Işıl', 'Işıl'],
  ['çağrı', 'Çağrı Koç', 'Çağrı Koç'],
  ['Elif ve Umut arasında kaldım', 'Elif,Umut Ş.', 'Elif,Umut Ş.'],
  ['çağrı değil bence şükrü', 'Şükrü', 'Şükrü'],
  ['Umut değil, Elif', 'Elif', 'Elif'],
  ['beyza, kaan yeri bilmiyo', 'Kaan', 'Kaan'],
  ['Elif, sence kim casus?', '', 'Elif'],
  ['beyza sence kaan mı', '', 'Beyza'],
  ['çağrı sen misin', '', 'Çağrı Koç'],
  ['defne degil ya', '', ''],
  ['kime veriyosunuz', '', ''],
  ['kaan kaç yıllık burası', '', 'Kaan'],
])('"%s" accuses "%s" and is answered by "%s"', (text, against, by) => {
  const means = parse(text);
  // An undefined list and an empty one both become '', so the table can't tell "anybody may reply"
  // from "nobody".
  const namesOf = (seats: readonly number[] = []) => seats.map((seat) => NAMES[seat]).join();
  expect([namesOf(means.against), namesOf(means.by)]).toEqual([against, by]);
});

test.each([
  ['çocukla gelinir mi', 'gelinir ama ıslanır biraz', 'yerebatan'],
  ['telefonla konuşulur mu', 'konuşulmaz', 'tiyatro'],
  ['ne kadar kalırsın', '10 dk', 'metrobus'],
  ['ne giyersin', 'terlik yeter', 'plaj'],
  ['kaç para burası', 'pahalı ama hızlı', 'ucak'],
  ['en son ne zaman geldin', 'her gün biniyorum nerdeyse', 'vapur'],
])('to "%s", the answer "%s" fits %s, but not every place', (question, answer, place) => {
  const { topic } = parse(question, 'questions');
  // If the question had no topic, places would be undefined and the next line would throw.
  const places = parse(answer, 'questions', topic).places!;
  expect(places.has(place)).toBe(true);
  expect(places.size).toBeLessThan(58);
});

test.each([
  ['kaan nerdesin cevap ver', undefined],
  ['çok belli ettin elif', undefined],
  ['kaan bi şey saklıyo', 'denied'],
  ['kaan çok kaçamak cevap veriyor', 'explained'],
  ['kaanın cevabı tuhaftı', 'explained'],
])('during the questions, "%s" gets the reply "%s"', (text, reply) =>
  expect(parse(text, 'questions').reply).toBe(reply),
);

// The topic matters here: without the early return for distress, the result would hold a set of
// places, which toEqual doesn't ignore even if it is empty.
test("grief isn't taken for an answer that could be held against somebody", () =>
  expect(parse('babam vefat etti', 'questions', CASUS_QUESTION_TOPICS[0])).toEqual({}));
