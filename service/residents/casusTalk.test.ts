import { CASUS_STEP_MS } from '../../src/games/casus/rules/limits';
import { type CasusMatch, newCasusMatch } from '../../src/games/casus/rules/match';
import { ISTANBUL_PLACES, WORLD_PLACES } from '../../src/games/casus/rules/places';
import { casusViewFor } from '../../src/games/casus/rules/view';
import { QUESTION_TIPS } from '../../src/games/casus/viewTexts';
import { answersFor } from './casusTalk';
import { casusChoices } from './residentMoves';
import type { Said } from './smallTalk';

/** What decides whether somebody who knows the place is shy, and a spy daring. */
const decide = (chance: number) => jest.spyOn(Math, 'random').mockReturnValue(chance);
const OPEN = 0.99;
const DARING = 0.3;
beforeEach(() => void decide(OPEN));
afterEach(() => jest.restoreAllMocks());

/** Seat 0 asks seat 1; the last of the five is the spy. */
const SPY = 4;
function viewOf(seat: number, changes: Partial<CasusMatch>) {
  const seats = ['Elif', 'Umut Ş.', 'Defne', 'Kaan', 'Ebru'].map((name) => {
    return { id: name, name, avatarUrl: null, isBot: false, level: 1, isVip: false };
  });
  const match = newCasusMatch({ seats, options: { places: 2 }, tableId: 't', tableName: '', stake: 0 }, Math.random, 0);
  const players = match.players.map((player, i) => ({
    ...player,
    role: i === SPY ? ('spy' as const) : ('agent' as const),
  }));
  return casusViewFor({ ...match, players, phase: 'questions', asker: 0, target: 1, ...changes }, seat);
}
const answer = (place: string, questions: number, said: readonly Said[] = []) =>
  answersFor(viewOf(1, { place, questions }), said)[0];

test.each([
  ['İstanbul', ISTANBUL_PLACES],
  ['the world', WORLD_PLACES],
])('in %s there is an answer for every place and question, and none gives a place away', (_list, places) => {
  for (const questions of QUESTION_TIPS.keys()) {
    const answers = places.map(({ id }) => answer(id, questions));
    expect(answers.every(Boolean)).toBe(true);
    const alone = answers.filter((one) => answers.filter((other) => other === one).length < 3);
    expect(alone).toEqual([]);
  }
});

test('whatever question of the table somebody asks, it is the one that is answered', () => {
  const heard = QUESTION_TIPS.map((text) => answer('vapur', 3, [{ seat: 0, text: `İlker, ${text}`, turn: 3 }]));
  expect(heard).toEqual(QUESTION_TIPS.map((_, questions) => answer('vapur', questions)));
  expect(new Set(heard).size).toBe(QUESTION_TIPS.length);
});

test('a question that the table does not know gets no answer to another one', () => {
  const asked = [{ seat: 0, text: 'Girişi ne kadar?', turn: 3 }];
  const answers = [...ISTANBUL_PLACES, ...WORLD_PLACES].map(({ id }) => answer(id, 3, asked));
  expect(new Set(answers).size).toBe(1);
  const known = QUESTION_TIPS.flatMap((_, questions) => ISTANBUL_PLACES.map(({ id }) => answer(id, questions)));
  expect(known).not.toContain(answers[0]);
});

test('whoever has touched somebody gets the time to type the question', () => {
  const choicesAfter = (ms: number, said: readonly Said[] = []) =>
    casusChoices(viewOf(1, { place: 'vapur', stepEnd: Date.now() + CASUS_STEP_MS - ms }), said);
  expect(choicesAfter(5000)).toEqual([]);
  expect(choicesAfter(5000, [{ seat: 0, text: 'Ne giyersin?', turn: 0 }])).toHaveLength(1);
  expect(choicesAfter(15_000)).toHaveLength(1);
});

test('a spy says the same wherever the others are, and dares only what fits to their words', () => {
  const spyIn = (place: string, said: readonly Said[] = []) =>
    answersFor(viewOf(SPY, { place, questions: 3, target: SPY }), said)[0];
  const careful = spyIn('vapur');
  expect([...ISTANBUL_PLACES, ...WORLD_PLACES].filter(({ id }) => spyIn(id) !== careful)).toEqual([]);
  expect([...ISTANBUL_PLACES, ...WORLD_PLACES].filter(({ id }) => answer(id, 3) === careful)).toEqual([]);

  const smell = answer('vapur', 7);
  const alike = ISTANBUL_PLACES.concat(WORLD_PLACES).filter(({ id }) => answer(id, 7) === smell);
  const fitting = alike.map(({ id }) => answer(id, 3));
  decide(DARING);
  expect(fitting).toContain(spyIn('hastane', [{ seat: 2, text: smell, turn: 2 }]));
});

test('votes follow answers: those that fit the place clear, vague ones are odd, others give away', () => {
  const said = [
    { seat: 1, text: answer('vapur', 7), turn: 7 },
    { seat: 3, text: answer('hastane', 7), turn: 9 },
    { seat: SPY, text: answersFor(viewOf(SPY, { questions: 8 }), [])[0], turn: 8 },
  ];
  const votesOf = (seat: number) => {
    const votes = casusChoices(viewOf(seat, { place: 'vapur', phase: 'vote' }), said);
    return [0, 1, 2, 3, 4].map((other) => votes.filter((vote) => vote?.seat === other).length);
  };
  const [person, clear, , wrong, vague] = votesOf(2);
  expect([clear, person, vague, wrong]).toEqual([1, 7, 7, 19]);
  // To the spy both hints sound alike.
  expect(votesOf(SPY)).toEqual([7, 1, 7, 1, 0]);
});
