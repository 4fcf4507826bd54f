/*
 * Runs the chat actions on the real store against a fake service. The tests follow a chat from its
 * local id to the one that the service gives, and a message from its first showing to its
 * confirmation or refusal. Each begins with a signed-in player who has 1000 chips and knows one
 * other user, `u2`; some then sign in as a guest. The actions return before the service has
 * answered, so a test checks the state at once and again after `answered`.
 */
import { AppAlert } from '../ui/alert';
import { signedIn } from './fakePlayer';
import { type FakeAnswer, fakeService } from './fakeService';
import { mapUser } from './records';
import { useAppStore } from './store';

jest.mock('../platform/secretStore');

const state = () => useAppStore.getState();
/**
 * `ensureThread` and `sendMessage` hand out no promise for their requests. A short real timer lets
 * the chain of answers run to its end.
 */
const answered = () => new Promise((resolve) => setTimeout(resolve, 5));
const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});
/**
 * Undefined as long as there is no chat, which differs from the empty list of a chat without
 * messages.
 */
const texts = () => state().threads[0]?.messages.map(({ text }) => text);

const CHAT = 'POST /v1/chats';
/**
 * The chat id `c:7` as it stands in a path, with its colon encoded.
 */
const SEND = 'POST /v1/chats/c%3A7/messages';
const READ = 'GET /v1/chats/c%3A7/messages';
/**
 * `photos` is null on purpose: the null must not replace the list that the store already has.
 */
const named = { json: { thread: { id: 'c:7', user: { name: 'Elif', photos: null } } } };
const served = (id: number, text: string, more = {}) => ({ id, senderId: 'me', text, createdAt: '2026', ...more });

beforeEach(() => {
  alerts.mockClear();
  signedIn({ id: 'u1', chips: 1000 });
  useAppStore.setState({ users: [mapUser({ id: 'u2', name: 'Eli' })] });
});

test('a chat opens at once and takes the name that the service gives it', async () => {
  fakeService({ [CHAT]: named, [READ]: { json: { messages: [served(1, 'selam', { senderId: 'u2' })] } } });
  expect(state().ensureThread('u2')).toBe('th-u2');
  expect(state().threads).toMatchObject([{ id: 'th-u2', keepLocal: true, user: { id: 'u2' } }]);
  await answered();
  expect(state().threads).toMatchObject([
    { id: 'c:7', lastMessage: 'selam', user: { id: 'u2', name: 'Elif', photos: [] } },
  ]);
  expect(state().ensureThread('u2')).toBe('c:7');
});

// An unknown id gets a chat only when the caller hands over the matching user, as the last line
// does with `u77`.
test('no chat can be had with oneself, with nobody or with a stranger', () => {
  for (const id of ['', 'me', 'guest', 'u1', 'u77']) expect(state().ensureThread(id)).toBe('');
  expect(state().threads).toEqual([]);
  expect(state().ensureThread('u77', mapUser({ id: 'u77' }))).toBe('th-u77');
});

test('the support chat has its own name, and guests may write there', async () => {
  signedIn({ id: 'g1', isGuest: true });
  const sent = fakeService({ 'POST /v1/chats/a%3Astaff/messages': {} });
  state().sendMessage('staff:support', 'yardım');
  await answered();
  expect(sent.map(({ call, body }) => [call, body])).toEqual([
    [CHAT, { userId: 'staff:support' }],
    ['POST /v1/chats/a%3Astaff/messages', { text: 'yardım', type: 'text' }],
  ]);
  // The same guest may not write to an ordinary player and sees a notice instead.
  state().sendMessage('u2', 'selam');
  expect(alerts).toHaveBeenCalledTimes(1);
});

// Two equal messages are sent while the service lists one. Matching by text alone would remove
// both local ones; counting removes one and keeps the other.
test('a message shows at once and stays once, however the answers come', async () => {
  fakeService({
    [CHAT]: named,
    [SEND]: { json: { chips: 950 } },
    [READ]: [{ json: { messages: [served(1, 'hey')] } }],
  });
  state().sendMessage('u2', 'hey');
  state().sendMessage('u2', 'hey');
  expect(texts()).toEqual(['hey', 'hey']);
  await answered();
  expect(state().user.chips).toBe(950);
  await state().loadThreadMessages('c:7');
  // The service has one of the two; the other is still on its way.
  expect(texts()).toEqual(['hey', 'hey']);
  // The first place now belongs to the service's copy, no longer to a local `msg-` id.
  expect(state().threads[0].messages[0].id).toBe('1');

  // `toBe` compares identity: reading an unchanged chat must leave the very same object in the
  // store.
  const [thread] = state().threads;
  await state().loadThreadMessages('c:7');
  expect(state().threads[0]).toBe(thread);
});

const refusal = (status: number, error: string): FakeAnswer => ({ status, json: { error } });

// Columns are the answer, the title of the notice or null for none, and the texts left in the
// chat. Too few chips removes the message without a notice, whereas a server error or a lost
// connection leaves it standing.
test.each<[FakeAnswer, string | null, string[]]>([
  [refusal(403, 'guest_account'), 'Misafir hesabı', []],
  [refusal(403, 'consent_required'), 'Mesaj gönderilemedi', []],
  [refusal(400, 'blocked'), 'Mesaj gönderilemedi', []],
  [refusal(422, 'no_chips'), null, []],
  [refusal(500, 'oops'), null, ['selam']],
  ['offline', null, ['selam']],
])('a message answered with %j', async (answer, title, left) => {
  fakeService({ [CHAT]: named, [SEND]: answer, [READ]: 'offline' });
  state().sendMessage('u2', 'selam');
  await answered();
  expect(alerts.mock.calls.map(([shown]) => shown)).toEqual(title ? [title] : []);
  expect(texts()).toEqual(left);
});

describe('a gift that does not arrive is paid back', () => {
  // The price is taken first, as whoever offers a gift does: 1000 - 400 = 600, and the refund has
  // to bring it back to 1000.
  const give = async (to: string) => {
    state().addChips(-400);
    state().sendMessage(to, 'Kahve', 'gift', { id: 'coffee', cost: 400 });
    await answered();
    expect(state().user.chips).toBe(1000);
    expect(texts() ?? []).toEqual([]);
  };

  // The last case gets an answer without a thread. That becomes the error `no_thread`, which is
  // treated like a lost connection.
  test.each<[string, Record<string, FakeAnswer>, string]>([
    [
      'when the service counts fewer chips',
      { [CHAT]: named, [SEND]: refusal(422, 'no_chips') },
      'Bakiyen bu hediye için yetmiyor.',
    ],
    ['without a network', {}, 'Bağlantı sorunu oldu, çipin iade edildi. Tekrar dene.'],
    ['when the service names no chat', { [CHAT]: {} }, 'Bağlantı sorunu oldu, çipin iade edildi. Tekrar dene.'],
  ])('%s', async (_situation, answers, text) => {
    fakeService(answers);
    await give('u2');
    expect(alerts).toHaveBeenCalledWith('Hediye gönderilemedi', text);
  });

  // `u77` is not among the users, so no chat is opened and the refund comes before any request.
  test('when there is nobody to send it to', () => give('u77'));
});
