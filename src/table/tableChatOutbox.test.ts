import { type FakeAnswer, fakeService } from '../core/service/fakeService';
import { TableChatOutbox } from './tableChatOutbox';

const SAY = 'POST /v1/tables/t1/chat';
const talkOf = (texts: string[]) =>
  texts.map((text, index) => ({ id: `m${index}`, userId: 'me', name: 'Ben', text, mine: true }));
/** Long enough for a request without a response to time out. */
const wait = () => jest.advanceTimersByTimeAsync(60_000);

beforeEach(() => jest.useFakeTimers());

test.each<[string, string[], FakeAnswer[], string[], string[]]>([
  ['is not resent if the chat shows it', ['hadi', 'son'], ['silent', {}], ['hadi'], ['hadi', 'son']],
  ["is resent if the chat doesn't show it", ['hadi', 'son'], ['silent', {}], [], ['hadi', 'hadi', 'son']],
  [
    'is not resent if the chat shows it after an identical one',
    ['hadi', 'hadi'],
    [{}, 'silent'],
    ['hadi', 'hadi'],
    ['hadi', 'hadi'],
  ],
  [
    'is resent if the chat shows only an earlier identical one',
    ['hadi', 'hadi'],
    [{}, 'silent', {}],
    ['hadi'],
    ['hadi', 'hadi', 'hadi'],
  ],
  [
    'is dropped after 30 attempts, and the next one is sent',
    ['hadi', 'son'],
    [...Array(30).fill({ status: 403, text: '<html>' }), {}],
    [],
    [...Array(30).fill('hadi'), 'son'],
  ],
])('a message whose response is lost %s', async (_situation, lines, answers, talk, said) => {
  const sent = fakeService({ [SAY]: answers });
  const speech = new TableChatOutbox('t1');
  speech.messagesReceiver()([]);
  for (const line of lines) speech.say(line);
  await jest.advanceTimersByTimeAsync(100);
  for (let poll = 0; poll < 32; poll += 1) {
    speech.messagesReceiver()(talkOf(talk));
    await wait();
  }
  expect(sent.map(({ body }) => (body as { text: string }).text)).toEqual(said);
});

test('returns each new message of other players once, and none from before the first poll', () => {
  const speech = new TableChatOutbox('t1');
  const [old, own, news] = talkOf(['selam', 'hadi', 'son el']).map((line, i) => ({ ...line, mine: i === 1 }));
  const told = [[old], [old, own, news], [own, news]].map((talk) => speech.messagesReceiver()(talk));
  expect(told).toEqual([[], [news], []]);
});

test('resends a failed message even if the first poll shows the same text from earlier', async () => {
  const sent = fakeService({ [SAY]: ['offline', {}] });
  const speech = new TableChatOutbox('t1');
  speech.say('selam');
  await wait();
  speech.messagesReceiver()(talkOf(['selam']));
  await wait();
  expect(sent).toHaveLength(2);
});

test('returns only the last three messages after an absence', () => {
  const speech = new TableChatOutbox('t1');
  speech.messagesReceiver()([]);
  const missed = talkOf(['bir', 'iki', 'üç', 'dört', 'beş']).map((line) => ({ ...line, mine: false }));
  expect(
    speech
      .messagesReceiver()(missed)
      .map(({ text }) => text),
  ).toEqual(['üç', 'dört', 'beş']);
});
