/*
 * Drives `Speech` with a fake chat service and with lists of talk handed to the function that
 * `expectTalk` returns. The tests pin down two things: which lines are sent again after an answer
 * is lost, judged by the requests the service received, and which lines of others are returned as
 * news.
 */
import { type FakeAnswer, fakeService } from '../core/service/fakeService';
import { Speech } from './speech';

const SAY = 'POST /v1/tables/t1/chat';
/**
 * Ids follow the position in the list, so a longer talk with the same beginning keeps the ids of
 * its first lines.
 */
const talkOf = (texts: string[]) =>
  texts.map((text, place) => ({ id: `m${place}`, userId: 'me', name: 'Ben', text, mine: true }));
/** Long enough for a request without an answer to be given up. */
const wait = () => jest.advanceTimersByTimeAsync(60_000);

beforeEach(() => jest.useFakeTimers());

// Each row gives the lines said, the service's answers in order, the talk that comes back, and the
// texts that must have been sent. In the last row one "hadi" in the talk accounts for the answered
// line, so the silent one is sent again, three requests in total.
test.each<[string, string[], FakeAnswer[], string[], string[]]>([
  ['has been heard', ['hadi', 'son'], ['silent', {}], ['hadi'], ['hadi', 'son']],
  ['has not been heard', ['hadi', 'son'], ['silent', {}], [], ['hadi', 'hadi', 'son']],
  [
    'has been heard, like the same words before it',
    ['hadi', 'hadi'],
    [{}, 'silent'],
    ['hadi', 'hadi'],
    ['hadi', 'hadi'],
  ],
  [
    'has not, unlike the same words before it',
    ['hadi', 'hadi'],
    [{}, 'silent', {}],
    ['hadi'],
    ['hadi', 'hadi', 'hadi'],
  ],
])('whose answer gets lost late: a line that %s', async (_situation, lines, answers, talk, said) => {
  const sent = fakeService({ [SAY]: answers });
  const speech = new Speech('t1');
  speech.expectTalk()([]);
  for (const line of lines) speech.say(line);
  // Far too short for the silent request to be given up, so the first talk arrives while it is
  // still open.
  await jest.advanceTimersByTimeAsync(100);
  speech.expectTalk()(talkOf(talk));
  await wait();
  speech.expectTalk()(talkOf(talk));
  await wait();
  expect(sent.map(({ body }) => (body as { text: string }).text)).toEqual(said);
});

test('what others say is news once, and what they said before is none', () => {
  const speech = new Speech('t1');
  const [old, own, news] = talkOf(['selam', 'hadi', 'son el']).map((line, i) => ({ ...line, mine: i === 1 }));
  // The first talk yields nothing, the second just the new line of somebody else, and the third
  // nothing, although an older line has dropped out of it.
  const told = [[old], [old, own, news], [own, news]].map((talk) => speech.expectTalk()(talk));
  expect(told).toEqual([[], [news], []]);
});

test('what the player said before this phone came to the table is not taken for a line that got lost', async () => {
  const sent = fakeService({ [SAY]: ['offline', {}] });
  const speech = new Speech('t1');
  speech.say('selam');
  await wait();
  // This is the first talk the object receives, so its "selam" may date from earlier and doesn't
  // confirm the failed line. Hence two requests.
  speech.expectTalk()(talkOf(['selam']));
  await wait();
  expect(sent).toHaveLength(2);
});

test('of all that was said during an absence only the last is read out', () => {
  const speech = new Speech('t1');
  // An empty first talk makes the five later lines count as missed. The last three of them are
  // returned, in their order.
  speech.expectTalk()([]);
  const missed = talkOf(['bir', 'iki', 'üç', 'dört', 'beş']).map((line) => ({ ...line, mine: false }));
  expect(
    speech
      .expectTalk()(missed)
      .map(({ text }) => text),
  ).toEqual(['üç', 'dört', 'beş']);
});
