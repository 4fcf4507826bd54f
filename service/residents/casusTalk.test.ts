/*
 * Checks the answers and votes of residents against a match of five in which seat 4 is the spy.
 * Answers are taken from answersFor with a constant in place of chance, so each draw in it has a
 * known outcome and the first line of the result can be compared. Timing and votes go through
 * movesOf instead, and those tests count moves.
 */
import { type CasusMatch, newCasusMatch } from '../../src/games/casus/rules/match';
import { ISTANBUL_PLACES, WORLD_PLACES } from '../../src/games/casus/rules/places';
import { casusViewFor } from '../../src/games/casus/rules/view';
import { QUESTION_TIPS } from '../../src/games/casus/viewTexts';
import { answersFor } from './casusTalk';
import { movesOf } from './rehearsal';
import type { Said } from './talk';

/** What decides whether somebody who knows the place is shy, and a spy daring. */
const OPEN = 0.99;
/**
 * Has to stay between SHY (0.2) and DARING (0.35) of casusTalk.ts: 0.3 makes a spy settle on a
 * likely place and then also speak of it. With OPEN, a spy fails the first draw and stays vague.
 */
const DARING = 0.3;

/** Seat 0 asks seat 1; the last of the five is the spy. */
const SPY = 4;
function matchWith(changes: Partial<CasusMatch>) {
  const seats = ['Elif', 'Umut Ş.', 'Defne', 'Kaan', 'Ebru'].map((name) => {
    return { id: name, name, avatarUrl: null, isBot: false, level: 1, isVip: false };
  });
  const match = newCasusMatch({ seats, options: { places: 2 }, tableId: 't', tableName: '', stake: 0 }, Math.random, 0);
  // The match is set up with Math.random, so the roles are overwritten to make seat 4 the spy in
  // every run.
  const players = match.players.map((player, i) => ({
    ...player,
    role: i === SPY ? ('spy' as const) : ('agent' as const),
  }));
  return { ...match, players, phase: 'questions' as const, asker: 0, target: 1, ...changes };
}
const answerAt = (
  seat: number,
  place: string,
  questions: number,
  asked = '',
  said: readonly Said[] = [],
  chance = OPEN,
) => answersFor(casusViewFor(matchWith({ place, questions, target: seat }), seat), said, asked, () => chance)[0];
const answer = (place: string, questions: number, asked = '') => answerAt(1, place, questions, asked);
const line = (seat: number, text: string, step = 0): Said => ({ seat, text, step, round: 0 });

test.each([
  ['İstanbul', ISTANBUL_PLACES],
  ['the world', WORLD_PLACES],
])('in %s there is an answer for every place and question, and none gives a place away', (_list, places) => {
  for (const questions of QUESTION_TIPS.keys()) {
    const answers = places.map(({ id }) => answer(id, questions));
    expect(answers.every(Boolean)).toBe(true);
    // An answer that fits only one or two places of a list would nearly name the place, so at
    // least three must share it.
    const alone = answers.filter((one) => answers.filter((other) => other === one).length < 3);
    expect(alone).toEqual([]);
  }
});

test('whatever question of the table somebody asks, it is the one that is answered', () => {
  // The table suggests topic 3 throughout, so only the written words can lead to the other topics.
  const heard = QUESTION_TIPS.map((text) => answer('vapur', 3, `İlker, ${text}`));
  expect(heard).toEqual(QUESTION_TIPS.map((_, questions) => answer('vapur', questions)));
  expect(new Set(heard).size).toBe(QUESTION_TIPS.length);
});

test('a question that the table does not know gets no answer to another one', () => {
  // "Girişi ne kadar?" contains "ne kadar", but none of the words that the pattern about the
  // length of a stay needs after it.
  const answers = [...ISTANBUL_PLACES, ...WORLD_PLACES].map(({ id }) => answer(id, 3, 'Girişi ne kadar?'));
  expect(new Set(answers).size).toBe(1);
  const known = QUESTION_TIPS.flatMap((_, questions) => ISTANBUL_PLACES.map(({ id }) => answer(id, questions)));
  expect(known).not.toContain(answers[0]);
});

test('whoever has touched somebody gets the time to type the question', () => {
  const movesAfter = (seconds: number, said: readonly Said[] = []) =>
    movesOf('casus', matchWith({ place: 'vapur' }), 1, said, seconds).length;
  expect(movesAfter(5)).toBe(0);
  expect(movesAfter(5, [line(0, 'Ne giyersin?', 1)])).toBeGreaterThan(0);
  expect(movesAfter(15)).toBeGreaterThan(0);
});

test('a spy says the same wherever the others are, and dares only what fits to their words', () => {
  const spyIn = (place: string) => answerAt(SPY, place, 3);
  const careful = spyIn('vapur');
  // Would fail if the spy's view contained the place, because answersFor uses view.place whenever
  // it is set.
  expect([...ISTANBUL_PLACES, ...WORLD_PLACES].filter(({ id }) => spyIn(id) !== careful)).toEqual([]);
  expect([...ISTANBUL_PLACES, ...WORLD_PLACES].filter(({ id }) => answer(id, 3) === careful)).toEqual([]);

  const smell = answer('vapur', 7);
  const alike = ISTANBUL_PLACES.concat(WORLD_PLACES).filter(({ id }) => answer(id, 7) === smell);
  const fitting = alike.map(({ id }) => answer(id, 3));
  // The match is set in the hospital, but seat 2 has described the smell of the ferry. The spy
  // must follow those words and name a sound that fits one of the places with that smell.
  expect(fitting).toContain(answerAt(SPY, 'hastane', 3, '', [line(2, smell)], DARING));
});

test('votes follow answers: those that fit the place clear, vague ones are odd, others give away', () => {
  const said = [line(1, answer('vapur', 7)), line(3, answer('hastane', 7)), line(SPY, answerAt(SPY, 'vapur', 8))];
  const votes = movesOf('casus', matchWith({ place: 'vapur', phase: 'vote', target: null }), 2, said);
  // By the weights in casusMove, before any vote is cast, the silent person and the vague spy
  // weigh 1 + 3 * 2 = 7, the fitting answer 1 and the wrong one 1 + 3 * 6 = 19. The gap skips seat
  // 2, who votes.
  const [person, clear, , wrong, vague] = [0, 1, 2, 3, 4].map(
    (other) => votes.filter(({ action }) => action?.seat === other).length,
  );
  expect(clear).toBeLessThan(person);
  expect(clear).toBeLessThan(vague);
  expect(Math.max(person, vague)).toBeLessThan(wrong);
});
