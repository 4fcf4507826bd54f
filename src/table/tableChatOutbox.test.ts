/*
 * Drives TableChatOutbox against a scripted service and checks two things: which texts it posts,
 * and which messages each poll hands back. The fake answers a route's requests from the given list
 * and records what was sent, while fake timers let timeouts pass at once. A poll has two steps,
 * calling messagesReceiver() and then passing the messages to its result, because the first step
 * notes whether a message is lost and the second acts on it.
 */
import { type FakeAnswer, installFakeService } from '../core/service/fakeService';
import { TableChatOutbox } from './tableChatOutbox';

const SEND = 'POST /v1/tables/t1/chat';
/**
 * Ids come from the index, so a second call with the same texts gives the same ids, and a repeated
 * poll holds nothing new.
 */
const messagesOf = (texts: string[]) =>
  texts.map((text, index) => ({ id: `m${index}`, userId: 'me', name: 'Ben', text, mine: true }));
/** Waits until a request without a response has timed out. */
const waitForTimeout = () => jest.advanceTimersByTimeAsync(60_000);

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
])('a message that gets no response from the service %s', async (_situation, lines, answers, messages, expected) => {
  // In the last case say() makes attempt 1 and each poll one more, so poll 29 makes attempt 30 and
  // 'son' follows at once; 32 polls are enough.
  const sent = installFakeService({ [SEND]: answers });
  const outbox = new TableChatOutbox('t1');
  // This empty first response gives later ones something to be compared with. Without it, the
  // first 'hadi' shown would count as old and be sent again.
  outbox.messagesReceiver()([]);
  for (const line of lines) outbox.say(line);
  await jest.advanceTimersByTimeAsync(100);
  for (let poll = 0; poll < 32; poll += 1) {
    outbox.messagesReceiver()(messagesOf(messages));
    await waitForTimeout();
  }
  expect(sent.map(({ body }) => (body as { text: string }).text)).toEqual(expected);
});

test('returns each new message of other players once, and none from before the first poll', () => {
  const outbox = new TableChatOutbox('t1');
  // The outbox tells own messages by `mine`, so the shared userId 'me' doesn't matter here.
  const [old, own, newMessage] = messagesOf(['selam', 'hadi', 'son el']).map((line, i) => ({ ...line, mine: i === 1 }));
  const returned = [[old], [old, own, newMessage], [own, newMessage]].map((messages) =>
    outbox.messagesReceiver()(messages),
  );
  expect(returned).toEqual([[], [newMessage], []]);
});

test('resends a failed message even if the first poll shows the same text from earlier', async () => {
  const sent = installFakeService({ [SEND]: ['offline', {}] });
  const outbox = new TableChatOutbox('t1');
  outbox.say('selam');
  // The failure has to be known before messagesReceiver() is called, or that poll wouldn't resend.
  await waitForTimeout();
  outbox.messagesReceiver()(messagesOf(['selam']));
  await waitForTimeout();
  expect(sent).toHaveLength(2);
});

test('returns only the last three messages after an absence', () => {
  const outbox = new TableChatOutbox('t1');
  outbox.messagesReceiver()([]);
  const missed = messagesOf(['bir', 'iki', 'üç', 'dört', 'beş']).map((line) => ({ ...line, mine: false }));
  expect(
    outbox
      .messagesReceiver()(missed)
      .map(({ text }) => text),
  ).toEqual(['üç', 'dört', 'beş']);
});
