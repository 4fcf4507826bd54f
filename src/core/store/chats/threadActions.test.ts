/*
 * Drives the chat actions of the app store against a fake service and checks what is left in the
 * threads, chips, alerts, drafts and recorded requests. A test prepares answers keyed by method
 * and path, calls an action on the current state, waits for the requests to finish and then
 * compares. Many tests swap in a second set of answers midway, to change the network's behaviour
 * under messages that are still unsent. The store, the unsent messages, the drafts and the alert
 * spy are shared by the tests, so what one leaves behind has to be cleared before the next. The
 * later groups cover lost responses, gifts with a price, and unsent messages that outlive a
 * restart or a change of player.
 */
import { AppAlert } from '../../alert';
import { draftOf, keepDraft } from '../../drafts';
import { fakeSignIn } from '../../service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../../service/fakeService';
import { noteServiceTime } from '../../service/serviceTime';
import { useAppStore } from '../../store';
import { mapUser } from '../records';
import { deleteChat, mergeThreads, refreshChats } from './chatList';
import { dropUnsent, unsentMessages } from './unsent';

// Jest moves this call above the imports, so the modules loaded there already get the mocked
// storage.
jest.mock('../../../platform/secretStore');

/**
 * Reads the store anew on each call. A state kept in a variable would be a snapshot and would miss
 * later updates.
 */
const state = () => useAppStore.getState();
/**
 * Five real milliseconds are enough for answers without a delay, while answers with `afterMs` of
 * 10 or more are still on their way afterwards. Several tests rely on both. With fake timers this
 * would hang, so those tests switch back to real ones before they call it.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 5));
/**
 * The empty implementation keeps real alerts from opening. `mockClear` before each test forgets
 * the recorded calls but leaves this implementation in place.
 */
const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});
/**
 * Looks at the first thread alone, and gives undefined rather than an empty list when there is no
 * thread.
 */
const texts = () => state().threads[0]?.messages.map(({ text }) => text);

const CHAT = 'POST /v1/chats';
const LIST = 'GET /v1/chats';
/**
 * The colon in the id `c:7` is percent-encoded in the path, so the keys need `%3A` to match the
 * requests.
 */
const SEND = 'POST /v1/chats/c%3A7/messages';
const READ = 'GET /v1/chats/c%3A7/messages';
/**
 * The name differs from the "Eli" that the store starts with, which shows whose record wins. The
 * null photos check that the app turns them into an empty list.
 */
const named = { json: { thread: { id: 'c:7', user: { name: 'Elif', photos: null } } } };
/** The list of chats with one chat, which has this number of unread messages. */
const listed = (unread: number) => ({ json: { threads: [{ id: 'c:7', user: { id: 'u2' }, unread }] } });
/** The response to an accepted message. */
const accepted = { json: { ok: true } };
/**
 * A message from the player, created just now, unless `more` says otherwise: it is spread last and
 * so overrides the defaults. The fresh time matters where the app decides whether a served message
 * is the copy of one it has sent.
 */
const served = (id: number, text: string, more = {}) => ({
  id,
  senderId: 'me',
  text,
  createdAt: new Date().toISOString(),
  ...more,
});

beforeEach(async () => {
  alerts.mockClear();
  // Unsent messages survive a new sign-in, as the restart tests below show. Without this step,
  // messages from one test would be sent again in the next.
  await dropUnsent(() => true);
  fakeSignIn({ id: 'u1', chips: 1000 });
  useAppStore.setState({ users: [mapUser({ id: 'u2', name: 'Eli' })] });
});

test('opens a chat at once and then uses the id that the service gives it', async () => {
  installFakeService({
    [CHAT]: named,
    [READ]: { json: { messages: [served(1, 'selam', { senderId: 'u2', read: 1 })] } },
  });
  // The id is returned before any response: `th-` plus the id of the user. The request for the
  // real id runs in the background.
  expect(state().ensureThread('u2')).toBe('th-u2');
  expect(state().threads).toMatchObject([{ id: 'th-u2', keepLocal: true, user: { id: 'u2' } }]);
  await settle();
  // The provisional thread has become `c:7` instead of getting a second one beside it. The
  // service's values have been converted: `read: 1` is now true, and the null photos are an empty
  // list.
  expect(state().threads).toMatchObject([
    { id: 'c:7', lastMessage: 'selam', user: { id: 'u2', name: 'Elif', photos: [] }, messages: [{ read: true }] },
  ]);
  expect(state().ensureThread('u2')).toBe('c:7');
});

test('opens no chat with the player themselves, with nobody or with a stranger', () => {
  // `u1` is the signed-in player, and `u77` is unknown because the store holds just `u2`. An empty
  // id tells the caller that no chat was opened.
  for (const id of ['', 'me', 'guest', 'u1', 'u77']) expect(state().ensureThread(id)).toBe('');
  expect(state().threads).toEqual([]);
  // The same stranger is accepted once the caller passes their user record along.
  expect(state().ensureThread('u77', mapUser({ id: 'u77' }))).toBe('th-u77');
});

test('gives the support chat its own id, and lets guests write there', async () => {
  fakeSignIn({ id: 'g1', isGuest: true });
  const sent = installFakeService({
    [CHAT]: { json: { thread: { id: 'a:staff' } } },
    'POST /v1/chats/a%3Astaff/messages': accepted,
    'GET /v1/chats/a%3Astaff/messages': { json: { messages: [] } },
  });
  state().sendMessage('staff:support', 'yardım');
  await settle();
  // The chat is requested with the user id `staff:support`, but the message goes to the id in the
  // response, `a:staff`. Requests that load messages are filtered out, as they don't matter here.
  expect(sent.filter(({ call }) => call.startsWith('POST')).map(({ call, body }) => [call, body])).toMatchObject([
    [CHAT, { userId: 'staff:support' }],
    ['POST /v1/chats/a%3Astaff/messages', { text: 'yardım', type: 'text' }],
  ]);
  state().sendMessage('u2', 'selam');
  // This count covers the whole test: the guest's message to support raised no alert, and the one
  // to another player raised one.
  expect(alerts).toHaveBeenCalledTimes(1);
});

test("shows a message at once, and only once when the service's copy arrives", async () => {
  installFakeService({
    [CHAT]: named,
    [SEND]: { json: { chips: 950 } },
    [READ]: [{ json: { messages: [served(1, 'hey')] } }],
  });
  state().sendMessage('u2', 'hey');
  state().sendMessage('u2', 'hey');
  // Two equal texts are two messages, so they must not be merged before the service has answered.
  expect(texts()).toEqual(['hey', 'hey']);
  await settle();
  expect(state().user.chips).toBe(950);
  await state().loadThreadMessages('c:7');
  // The service's response has only one of the two so far. The other stays.
  expect(texts()).toEqual(['hey', 'hey']);
  // The first of the two has taken over the served copy's id, converted from the number 1 to a
  // string. One copy can stand for one message, which is why the second "hey" is still there.
  expect(state().threads[0].messages[0].id).toBe('1');

  const [thread] = state().threads;
  await state().loadThreadMessages('c:7');
  // `toBe` compares identity. A load that brings nothing new must keep the same thread object, so
  // that code watching the store sees no change.
  expect(state().threads[0]).toBe(thread);
});

test('keeps the first message to a new player if the service already lists the chat', async () => {
  // The delay leaves time for the list of chats to bring in `c:7` while the app is still waiting
  // for that id. Loading is offline, so the text can't come back from the service if the app loses
  // it.
  installFakeService({ [CHAT]: { ...named, afterMs: 10 }, [SEND]: accepted, [READ]: 'offline' });
  state().sendMessage('u2', 'selam');
  // At this point the store has a provisional thread and the service lists a real one for the same
  // user. Merging has to join them and carry the message over, and the late response for the chat
  // must not undo that.
  useAppStore.setState(({ threads }) => ({ threads: mergeThreads([{ id: 'c:7', user: { id: 'u2' } }], threads) }));
  expect(texts()).toEqual(['selam']);
  await new Promise((resolve) => setTimeout(resolve, 30));
  expect(texts()).toEqual(['selam']);
});

test("ignores the older of two responses with the same chat's messages", async () => {
  installFakeService({
    [CHAT]: named,
    [SEND]: accepted,
    [READ]: ['offline', { json: { messages: [] }, afterMs: 20 }, { json: { messages: [served(1, 'hey')] } }],
  });
  state().sendMessage('u2', 'hey');
  await settle();
  // Opening the chat has used up the offline answer. Of these two loads, the first gets an empty
  // list after 20 ms and the second gets the message at once. Applying the responses in order of
  // arrival would end with the outdated empty list.
  await Promise.all([state().loadThreadMessages('c:7'), state().loadThreadMessages('c:7')]);
  expect(state().threads[0].messages.map(({ id }) => id)).toEqual(['1']);
});

test('keeps the loaded messages of a chat that the service reports as unchanged', async () => {
  const messages = [served(1, 'hey')];
  const sent = installFakeService({
    [CHAT]: named,
    [READ]: { json: { messages, version: 'a' } },
    [`${READ}?version=a`]: [
      { json: { version: 'a' } },
      { json: { messages: [...messages, served(2, 'sen?')], version: 'b' } },
    ],
  });
  state().ensureThread('u2');
  await settle();
  const [thread] = state().threads;
  // The chat was loaded with version `a`, so this request asks with `?version=a`. The answer has a
  // version but no messages, which counts as a successful load and leaves the thread object as it
  // was.
  expect(await state().loadThreadMessages('c:7')).toBe(true);
  expect(state().threads[0]).toBe(thread);
  await state().loadThreadMessages('c:7');
  expect(texts()).toEqual(['hey', 'sen?']);
  // The one plain request is the load on opening. The two later loads both asked with the version.
  expect(sent.filter(({ call }) => call === READ)).toHaveLength(1);
});

// The second answer repeats version 1.4, which the app already has, so the version alone doesn't
// decide. Two served messages are shown, while null or an empty list keeps "hey". Taking the empty
// list literally would clear the chat.
test.each<[string, unknown, string[]]>([
  ['new messages next to the known version are shown', [served(1, 'hey'), served(2, 'sen?')], ['hey', 'sen?']],
  ['null next to the known version means that nothing has changed', null, ['hey']],
  ['an empty list next to the known version means that nothing has changed', [], ['hey']],
])('%s', async (_rule, messages, expected) => {
  installFakeService({
    [CHAT]: named,
    [READ]: { json: { messages: [served(1, 'hey')], version: '1.4' } },
    [`${READ}?version=1.4`]: { json: { messages, version: '1.4' } },
  });
  state().ensureThread('u2');
  await settle();
  expect(await state().loadThreadMessages('c:7')).toBe(true);
  expect(texts()).toEqual(expected);
});

test('ignores a late "unchanged" for a chat that has changed by now', async () => {
  const messages = [served(1, 'hey'), served(2, 'sen?')];
  installFakeService({
    [CHAT]: named,
    [READ]: { json: { messages: [served(1, 'hey')], version: 'a' } },
    [`${READ}?version=a`]: [
      { json: { messages, version: 'b' } },
      { json: { messages: null, version: 'a' }, afterMs: 20 },
    ],
  });
  state().ensureThread('u2');
  await settle();
  // Both loads ask with version `a`. The first brings version `b` and two messages at once; the
  // second says 20 ms later that `a` is unchanged. That refers to a state the chat has left, so
  // "sen?" must stay.
  await Promise.all([state().loadThreadMessages('c:7'), state().loadThreadMessages('c:7')]);
  expect(texts()).toEqual(['hey', 'sen?']);
});

/**
 * The `error` code matters as well as the status. A 403 that carries HTML instead, as in a later
 * test, is tried again rather than treated as a refusal.
 */
const refusal = (status: number, error: string): FakeAnswer => ({ status, json: { error } });

// The columns are the response, the title of the alert or null for none, the texts left in the
// chat, and the text put back into the draft. After `blocked` or `not_found` the text is dropped,
// because trying again wouldn't help. After a 500 or an outage it stays in the chat and no alert
// appears.
test.each<[FakeAnswer, string | null, string[], string]>([
  [refusal(403, 'guest_account'), 'Misafir hesabı', [], 'selam'],
  [refusal(403, 'consent_required'), 'Mesaj gönderilemedi', [], 'selam'],
  [refusal(400, 'blocked'), 'Mesaj gönderilemedi', [], ''],
  [refusal(404, 'not_found'), 'Mesaj gönderilemedi', [], ''],
  [refusal(422, 'no_chips'), 'Çip yetmiyor', [], 'selam'],
  [refusal(413, 'text_too_long'), 'Mesaj gönderilemedi', [], 'selam'],
  [refusal(500, 'oops'), null, ['selam'], ''],
  ['offline', null, ['selam'], ''],
])(
  'keeps a message, returns it to the draft or drops it, depending on the response: %j',
  async (answer, title, left, backInField) => {
    installFakeService({ [CHAT]: named, [SEND]: answer, [READ]: 'offline' });
    state().sendMessage('u2', 'selam');
    await settle();
    expect(alerts.mock.calls.map(([shown]) => shown)).toEqual(title ? [title] : []);
    expect(texts()).toEqual(left);
    expect(draftOf('u1', 'u2') ?? '').toBe(backInField);
    // The next row has the same player and the same peer, so a draft left here could show up where
    // an empty one is expected.
    keepDraft('u1', 'u2', '');
  },
);

test.each<[string, Record<string, FakeAnswer>]>([
  ['the peer accepts no messages from the player', { [CHAT]: refusal(403, 'blocked') }],
  [
    'the service knows the chat',
    { [CHAT]: named, [SEND]: refusal(403, 'blocked'), [READ]: { json: { messages: [] } } },
  ],
])('leaves the chat as it was after a refused first message: %s', async (_situation, answers) => {
  installFakeService(answers);
  state().sendMessage('u2', 'selam');
  // The preview changes as soon as the message is sent, before any response. That is why a refusal
  // has to take back `lastMessage` and `lastMine` along with the message. The thread itself stays.
  expect(state().threads).toMatchObject([{ lastMessage: 'selam', lastMine: true }]);
  await settle();
  expect(state().threads).toMatchObject([{ messages: [], lastMessage: '', lastMine: false }]);
});

test('shows the message before a refused one as the last', async () => {
  installFakeService({
    [CHAT]: named,
    [SEND]: refusal(403, 'blocked'),
    [READ]: { json: { messages: [served(1, 'hey', { read: true })] } },
  });
  state().ensureThread('u2');
  await settle();
  state().sendMessage('u2', 'orada mısın?');
  expect(state().threads).toMatchObject([{ lastMessage: 'orada mısın?', lastSeen: false }]);
  await settle();
  // The preview is derived again from the message that remains, including its read state: "hey"
  // was served with `read: true`, so `lastSeen` goes from false back to true.
  expect(state().threads).toMatchObject([{ lastMessage: 'hey', lastMine: true, lastSeen: true }]);
});

describe("a gift that doesn't arrive is refunded", () => {
  const give = async (to: string) => {
    // The caller deducts the price before sending, and the refund belongs to the sending: 1000 -
    // 400 = 600, and back to 1000 once the gift has failed.
    state().addChips(-400);
    state().sendMessage(to, 'Kahve', 'gift', { id: 'coffee', cost: 400 });
    await settle();
    expect(state().user.chips).toBe(1000);
    expect(texts() ?? []).toEqual([]);
  };

  // An empty set of answers acts as a missing network. A successful response without a chat id is
  // handled the same way, since there is no chat to send the gift to.
  test.each<[string, Record<string, FakeAnswer>, string]>([
    [
      'when the service counts fewer chips',
      { [CHAT]: named, [SEND]: refusal(422, 'no_chips') },
      'Bakiyen bu hediye için yetmiyor.',
    ],
    ['without a network', {}, 'Bağlantı sorunu oldu, çipin iade edildi. Tekrar dene.'],
    ['when the service returns no chat id', { [CHAT]: {} }, 'Bağlantı sorunu oldu, çipin iade edildi. Tekrar dene.'],
  ])('%s', async (_situation, answers, text) => {
    installFakeService(answers);
    await give('u2');
    expect(alerts).toHaveBeenCalledWith('Hediye gönderilemedi', text);
  });

  test('when there is nobody to send it to', () => give('u77'));
});

describe('on a bad connection', () => {
  const KNOWN = { [CHAT]: named };
  // Opens the chat while the service works, so that a test starts with `c:7` known, empty and
  // loaded. The given answers apply from then on, and the returned list of requests doesn't
  // contain the opening. They are spread last and can therefore replace the usual answer for the
  // chat.
  const open = async (answers: Record<string, FakeAnswer | FakeAnswer[]>) => {
    const sent = installFakeService({ ...KNOWN, [READ]: { json: { messages: [] } } });
    state().ensureThread('u2');
    await settle();
    sent.length = 0;
    return installFakeService({ ...KNOWN, ...answers });
  };
  /** Adds another chat. The `clientId` of its message shows the app that the service recognizes messages by that id. */
  const knowIds = () => {
    const messages = [{ ...served(1, 'selam', { clientId: 'msg-1' }), id: '1', type: 'text' as const, read: true }];
    const [other] = mergeThreads([{ id: 'c:9', user: { id: 'u9' } }], []);
    // The other chat goes to the end, because the helpers and the checks look at the first thread.
    useAppStore.setState(({ threads }) => ({ threads: [...threads, { ...other, messages }] }));
  };
  // Lists attempts, not deliveries: a text that failed once and was sent again appears twice.
  const posts = (sent: { call: string; body: unknown }[]) =>
    sent.filter(({ call }) => call === SEND).map(({ body }) => (body as { text: string }).text);
  // Marks the messages that are still waiting, so "bir …" is unsent and "bir" has been accepted or
  // found in the chat.
  const waiting = () => state().threads[0].messages.map(({ text, waits }) => `${text}${waits ? ' …' : ''}`);

  test.each<[string, FakeAnswer]>([
    ['was never sent', 'offline'],
    ['got an empty success from a proxy', {}],
  ])('resends messages in order once the chat has been loaded, if the first one %s', async (_what, answer) => {
    const sent = await open({ [SEND]: [answer, accepted], [READ]: ['offline', { json: { messages: [] } }] });
    state().sendMessage('u2', 'bir');
    state().sendMessage('u2', 'iki');
    await settle();
    expect(waiting()).toEqual(['bir …', 'iki …']);
    await state().loadThreadMessages('c:7');
    // The first load fails, so it is still unknown whether "bir" arrived, and nothing is resent.
    // The second load shows an empty chat, which allows the resend. "iki" has been waiting behind
    // "bir" all along, so that the order is kept.
    expect(posts(sent)).toEqual(['bir']);
    await state().loadThreadMessages('c:7');
    await settle();
    expect(posts(sent)).toEqual(['bir', 'bir', 'iki']);
    expect(waiting()).toEqual(['bir', 'iki']);
  });

  test.each<[string, FakeAnswer]>([
    ['a 204', { status: 204 }],
    ['an empty record', { json: {} }],
    ['a bare OK', { text: 'OK' }],
  ])('sends a message accepted with %s only once, even if the chat never shows the same text', async (_how, answer) => {
    const sent = await open({ [SEND]: answer, [READ]: { json: { messages: [served(1, 'Ara beni: ***')] } } });
    state().sendMessage('u2', 'Ara beni: 0532 111 22 33');
    // The served text is masked, so comparing texts can't show that the message arrived. The
    // response has to be enough. Each round gives the app two chances to resend by mistake: after
    // a load and when it sends what is waiting.
    for (let attempt = 0; attempt < 3; attempt += 1) {
      await settle();
      await state().loadThreadMessages('c:7');
      await state().sendWaiting();
    }
    expect(posts(sent)).toHaveLength(1);
  });

  test('replaces an accepted message with its masked copy, but not with earlier messages', async () => {
    const earlier = served(1, 'selam');
    const later = [earlier, served(2, 'Ara beni: ***')];
    await open({
      [SEND]: { status: 204, afterMs: 20 },
      [READ]: [{ json: { messages: [earlier] } }, { json: { messages: later } }],
    });
    const read = () => state().loadThreadMessages('c:7').then(texts);
    // Waits 40 ms, past the 20 ms that the response takes. Inside this test the name hides the
    // outer `accepted`, which is an answer.
    const accepted = () => new Promise((resolve) => setTimeout(resolve, 40));
    await read();
    state().sendMessage('u2', 'Ara beni: 0532 111 22 33');
    // The copy arrives before the response does.
    await read();
    await accepted();
    // The masked text with id 2 wasn't in the chat before the message was sent, so it can be its
    // copy. "selam" was there already and must not be replaced.
    expect(await read()).toEqual(['selam', 'Ara beni: ***']);
    state().sendMessage('u2', 'tamam');
    await accepted();
    // The service still returns the same two messages. The masked one already belongs to the
    // earlier message, so "tamam" has no copy yet and stays as it is.
    expect(await read()).toEqual(['selam', 'Ara beni: ***', 'tamam']);
  });

  // Without unread messages, each resend follows a load that checks whether the message has
  // arrived: one send, then three pairs of load and send. With unread messages the load is left
  // out, because it would mark them as read.
  test.each([
    ['without unread messages', 0, [SEND, READ, SEND, READ, SEND, READ, SEND]],
    ['with unread messages, which stay unread', 1, [SEND, SEND, SEND, SEND]],
  ])('resends a message until it arrives, in a closed chat %s', async (_news, unread, calls) => {
    const sent = await open({
      [SEND]: ['offline', 'cut off', 'offline', accepted],
      [READ]: { json: { messages: [] } },
    });
    knowIds();
    state().sendMessage('u2', 'bir');
    await settle();
    useAppStore.setState(({ threads }) => ({ threads: threads.map((thread) => ({ ...thread, unread })) }));
    // Three rounds are enough for the message to get through. The fourth must not cause any
    // request.
    for (let attempt = 0; attempt < 4; attempt += 1) {
      await state().sendWaiting();
      await settle();
    }
    expect([sent.map(({ call }) => call), waiting()]).toEqual([calls, ['bir']]);
    expect(state().threads[0].unread).toBe(unread);
  });

  test('waits until the player has read the chat before resending a text that the service might count twice', async () => {
    const messages = [served(1, 'bir'), served(2, 'efendim?', { senderId: 'u2' })];
    const sent = await open({ [SEND]: 'cut off', [READ]: { json: { messages } } });
    state().sendMessage('u2', 'bir');
    await settle();
    useAppStore.setState(({ threads }) => ({ threads: threads.map((thread) => ({ ...thread, unread: 1 })) }));
    // The response was cut off, so the message may have arrived, and nothing has shown that the
    // service recognizes repeated ids. Resending could duplicate it, and loading the chat to check
    // would mark the peer's message as read. So the message waits until the player opens the chat,
    // where its copy is found.
    await state().sendWaiting();
    await settle();
    expect([waiting(), state().threads[0].unread]).toEqual([['bir …'], 1]);
    await state().loadThreadMessages('c:7');
    await settle();
    expect([posts(sent), waiting()]).toEqual([['bir'], ['bir', 'efendim?']]);
  });

  test('sends the first message to a new player even if that player has written first', async () => {
    const sent = installFakeService({ [CHAT]: 'offline', [SEND]: accepted });
    state().sendMessage('u2', 'bir');
    await settle();
    // The chat request failed, so the message itself was never sent and can't arrive twice. It can
    // go out as soon as the list brings the id, without loading the chat and marking the peer's
    // message as read.
    useAppStore.setState({ threads: mergeThreads([{ id: 'c:7', user: { id: 'u2' }, unread: 1 }], state().threads) });
    await state().sendWaiting();
    await settle();
    expect([posts(sent), waiting(), state().threads[0].unread]).toEqual([['bir'], ['bir'], 1]);
  });

  test('silently drops the unsent messages of a deleted chat, and refunds the gifts among them', async () => {
    const sent = await open({
      [SEND]: ['offline', accepted],
      [READ]: { json: { messages: [] } },
      'POST /v1/chats/c%3A7/hide': {},
      'GET /v1/me': { json: { user: { id: 'u1', chips: 1000 } } },
    });
    state().sendMessage('u2', 'bir');
    state().addChips(-400);
    state().sendMessage('u2', 'Kahve', 'gift', { id: 'coffee', cost: 400 });
    state().sendPhoto('u2', { uri: 'file:///foto.jpg' });
    await settle();
    await deleteChat(useAppStore, state().threads[0]);
    state().sendMessage('u2', 'iki');
    await new Promise((resolve) => setTimeout(resolve, 50));
    // The gift and the photo were waiting behind "bir", so the gift was never posted. Deleting the
    // chat drops all three without an alert, and the 400 chips come back. "iki" is sent after the
    // deletion and must not be dropped with them.
    expect(posts(sent)).toEqual(['bir', 'iki']);
    expect(waiting()).toEqual(['iki']);
    expect([state().user.chips, alerts.mock.calls]).toEqual([1000, []]);
  });

  test('reports each unsent message to a deleted account, then removes the chat', async () => {
    await open({ [SEND]: 'offline', [READ]: 'offline' });
    // Each call stands for one load of the list of chats; a call without arguments means that the
    // service no longer lists any.
    const list = (...chats: object[]) =>
      useAppStore.setState(({ threads }) => ({ threads: mergeThreads(chats, threads) }));
    list({ id: 'c:7', user: { id: 'u2' }, lastMessage: 'selam' });
    state().sendMessage('u2', 'bir');
    state().sendMessage('u2', 'iki');
    await settle();
    // An unread message can hold up unsent ones. Once the chat is gone, nobody can read this one any more, so it must
    // not hold them up.
    list({ id: 'c:7', user: { id: 'u2' }, lastMessage: 'hoşça kal', unread: 1 });
    const gone = refusal(404, 'not_found');
    installFakeService({ [SEND]: gone, [READ]: gone, [CHAT]: gone });
    list();
    // A chat that is missing from the list would normally disappear, but this one still holds
    // unsent messages. It stays until both have been reported, and the next list then removes it.
    expect(waiting()).toEqual(['bir …', 'iki …']);
    await state().sendWaiting();
    await settle();
    expect(alerts.mock.calls.map(([title]) => title)).toEqual(['Mesaj gönderilemedi', 'Mesaj gönderilemedi']);
    list();
    expect(state().threads).toEqual([]);
  });

  test.each<[string, () => unknown, number]>([
    ['deletes a chat again if the player has deleted it', () => deleteChat(useAppStore, state().threads[0]), 2],
    ["doesn't delete a chat whose peer the player has blocked", () => state().blockUser('u2'), 0],
  ])('%s while a message was in flight', async (_rule, act, deletions) => {
    const HIDE = 'POST /v1/chats/c%3A7/hide';
    const sent = await open({
      [SEND]: { ...accepted, afterMs: 20 },
      [HIDE]: {},
      [LIST]: { json: { threads: [] } },
      'POST /v1/users/u2/block': {},
    });
    state().sendMessage('u2', 'bir');
    // The response takes 20 ms, so the message is still in flight when the player acts.
    await settle();
    await act();
    await refreshChats(useAppStore);
    expect(state().threads).toEqual([]);
    await new Promise((resolve) => setTimeout(resolve, 40));
    // The message may reach the service after the chat has been hidden and bring it back there, so
    // the app hides the chat a second time once the response is in. After a block it sends no such
    // request at all.
    expect(sent.filter(({ call }) => call === HIDE)).toHaveLength(deletions);
  });

  test.each([
    ['with the same text', {}],
    [
      'whose timestamp has no time zone',
      { createdAt: new Date(Date.now() - 3 * 3_600_000).toISOString().slice(0, 19) },
    ],
    ["whose id looks like a phone's", { id: 'msg-1' }],
  ])("doesn't resend a message whose response was lost if the chat has a copy %s", async (_how, more) => {
    const copy = served(1, 'bir', more);
    const sent = await open({ [SEND]: ['cut off', accepted], [READ]: { json: { messages: [copy] } } });
    state().sendMessage('u2', 'bir');
    await settle();
    const [{ id }] = state().threads[0].messages;
    // The first load replaces the message with its copy. The second must neither resend it nor add
    // it again.
    for (const _look of ['first', 'second']) {
      await state().loadThreadMessages('c:7');
      await settle();
    }
    expect(posts(sent)).toEqual(['bir']);
    // The copy's id takes over `id`, while `shownAs` still holds the id that the phone gave the
    // message.
    expect(state().threads[0].messages).toMatchObject([{ id: `${copy.id}`, shownAs: id }]);
  });

  test("doesn't resend a message whose response was lost if its copy has the id that this phone gave it", async () => {
    await open({ [SEND]: 'cut off' });
    state().sendMessage('u2', 'bir');
    await settle();
    const [{ id }] = state().threads[0].messages;
    const sent = installFakeService({
      [SEND]: accepted,
      [READ]: { json: { messages: [{ ...served(1, 'bir'), id }] } },
    });
    await state().loadThreadMessages('c:7');
    await settle();
    expect([posts(sent), waiting()]).toEqual([[], ['bir']]);
  });

  // A different client id rules out a copy even if the text and time fit. So does an age of a
  // whole day: no offset from UTC reaches 24 hours, so a missing time zone can't explain it.
  test.each([
    ['has another client id', { clientId: 'msg-5' }],
    ['is from yesterday', { createdAt: new Date(Date.now() - 86_400_000).toISOString() }],
    ['is from yesterday in any time zone', { createdAt: new Date(Date.now() - 86_400_000).toISOString().slice(0, 19) }],
  ])('sends a message although an old one has the same text, if that one %s', async (_how, more) => {
    installFakeService({ ...KNOWN, [SEND]: 'offline', [READ]: 'offline' });
    state().sendMessage('u2', 'tamam');
    await settle();
    const sent = installFakeService({ [SEND]: accepted, [READ]: { json: { messages: [served(1, 'tamam', more)] } } });
    await state().loadThreadMessages('c:7');
    await settle();
    expect(posts(sent)).toEqual(['tamam']);
    // One is the old message and the other has just been sent. Taking the old one for the copy
    // would have lost the new message.
    expect(texts()).toEqual(['tamam', 'tamam']);
  });

  test('charges for a gift whose response was lost if the chat shows that it arrived', async () => {
    const gift = { id: 'coffee', cost: 400 };
    await open({
      [SEND]: 'cut off',
      [LIST]: listed(0),
      [READ]: { json: { messages: [served(1, 'Kahve', { type: 'gift' })] } },
      'GET /v1/me': { json: { user: { id: 'u1', chips: 1000 } } },
    });
    state().addChips(-400);
    state().sendMessage('u2', 'Kahve', 'gift', gift);
    await new Promise((resolve) => setTimeout(resolve, 400));
    // The list shows nothing unread, so the chat may be loaded to check. The gift is in it, so the
    // price stays deducted: 1000 - 400 = 600.
    expect([alerts.mock.calls.length, state().user.chips, texts()]).toEqual([0, 600, ['Kahve']]);

    // The next gift really is lost.
    state().addChips(-400);
    state().sendMessage('u2', 'Kahve', 'gift', gift);
    await new Promise((resolve) => setTimeout(resolve, 800));
    // The chat still shows one gift, which already belongs to the first, so it can't confirm the
    // second. Adding back the second price alone would give 600; 1000 is the balance in the answer
    // to `GET /v1/me`.
    expect([alerts.mock.calls.length, state().user.chips, texts()]).toEqual([1, 1000, ['Kahve']]);
  });

  test("doesn't refund a gift while it is unclear whether it arrived", async () => {
    const arrived = { json: { messages: [served(1, 'Kahve', { type: 'gift' })] } };
    await open({ [SEND]: 'cut off', [LIST]: listed(0), [READ]: 'offline' });
    // Fake timers start after `open`, which waits for a real timer. The asynchronous advance below
    // also lets promises run between the timers.
    jest.useFakeTimers();
    state().addChips(-400);
    state().sendMessage('u2', 'Kahve', 'gift', { id: 'coffee', cost: 400 });
    await jest.advanceTimersByTimeAsync(10_000);
    jest.useRealTimers();
    // The chat can't be loaded, so the gift may or may not have arrived. Refunding it now would
    // give it away if it has.
    expect([alerts.mock.calls.length, state().user.chips, texts()]).toEqual([0, 600, ['Kahve']]);

    installFakeService({ ...KNOWN, [READ]: arrived });
    // No answer is prepared for sending, so the gift can't get through by a resend. It is
    // confirmed by its copy in the chat, and the price stays deducted.
    await state().sendWaiting();
    await settle();
    expect([alerts.mock.calls.length, state().user.chips, waiting()]).toEqual([0, 600, ['Kahve']]);
  });

  test.each<[string, FakeAnswer, number]>([
    ['the peer has written since the last poll', listed(1), 1],
    ["the list of chats can't be loaded", 'offline', 0],
  ])("doesn't load the chat to check a gift whose response was lost if %s", async (_situation, list, unread) => {
    const reply = served(2, 'teşekkürler', { senderId: 'u2' });
    const messages = [served(1, 'Kahve', { type: 'gift' }), reply];
    const sent = await open({ [SEND]: 'cut off', [LIST]: list, [READ]: { json: { messages } } });
    jest.useFakeTimers();
    state().addChips(-400);
    state().sendMessage('u2', 'Kahve', 'gift', { id: 'coffee', cost: 400 });
    await jest.advanceTimersByTimeAsync(10_000);
    jest.useRealTimers();
    // The list is asked first, because the unread count in the store may be out of date. A load
    // would mark the peer's reply as read, so with something unread, or without an answer, the
    // gift keeps waiting.
    expect(sent.filter(({ call }) => call === READ)).toEqual([]);
    expect([waiting(), state().threads[0].unread]).toEqual([['Kahve …'], unread]);

    // The player opens the chat.
    await state().loadThreadMessages('c:7');
    await settle();
    expect([posts(sent), waiting()]).toEqual([['Kahve'], ['Kahve', 'teşekkürler']]);
    expect([alerts.mock.calls.length, state().user.chips]).toEqual([0, 600]);
  });

  test('resends a gift in a chat with unread messages, and leaves those unread', async () => {
    const sent = await open({ [SEND]: ['cut off', 'cut off', accepted], [LIST]: listed(1) });
    knowIds();
    jest.useFakeTimers();
    state().addChips(-400);
    state().sendMessage('u2', 'Kahve', 'gift', { id: 'coffee', cost: 400 });
    await jest.advanceTimersByTimeAsync(2000);
    // The service is known to recognize ids here, so a gift can be resent without loading the chat
    // first. The list is asked before each attempt; the third one, within the next 500 ms, is
    // accepted.
    expect(sent.map(({ call }) => call)).toEqual([SEND, LIST, SEND]);
    await jest.advanceTimersByTimeAsync(500);
    jest.useRealTimers();
    expect([sent.map(({ call }) => call), waiting()]).toEqual([[SEND, LIST, SEND, LIST, SEND], ['Kahve']]);
    expect(state().threads[0].unread).toBe(1);
  });

  test("keeps the price of a waiting gift deducted when a text's response brings a new balance", async () => {
    await open({ [SEND]: [{ json: { chips: 900 }, afterMs: 10 }, 'silent'] });
    state().sendMessage('u2', 'al');
    state().addChips(-400);
    state().sendMessage('u2', 'Kahve', 'gift', { id: 'coffee', cost: 400 });
    await new Promise((resolve) => setTimeout(resolve, 30));
    // The service reports 900 without knowing of the gift, whose request is still unanswered. The
    // waiting price is taken off that balance: 900 - 400 = 500. Using 900 as it is would hand the
    // price back too early.
    expect(state().user.chips).toBe(500);
  });

  describe('messages that are unsent when the app closes', () => {
    const LISTED = { id: 'c:7', user: { id: 'u2', name: 'Elif' }, lastMessage: 'dün' };
    /** Restarts the app. The service then lists these chats. */
    const restartApp = (...chats: object[]) => {
      // Signing in leaves the store without threads, so the listed chats are set afterwards.
      // Messages that return after this must come from where unsent ones are kept, not from the
      // old threads.
      fakeSignIn({ id: 'u1', chips: 1000 });
      useAppStore.setState({ threads: mergeThreads(chats, []) });
    };

    test.each<[string, object[]]>([
      ['the service lists the chat', [LISTED]],
      ['the peer is new', []],
    ])('return to their chat and are sent once, in order: %s', async (_situation, chats) => {
      await open({ [SEND]: 'offline', [READ]: 'offline' });
      state().sendMessage('u2', 'bir');
      state().sendMessage('u2', 'iki');
      await settle();

      const sent = installFakeService({
        ...KNOWN,
        [SEND]: accepted,
        [READ]: { json: { messages: [served(1, 'dün')] } },
      });
      restartApp(...chats);
      await state().sendWaiting();
      // The messages are back in their chat as soon as this call resolves, but they aren't sent
      // until a moment later.
      expect(waiting()).toEqual(['bir …', 'iki …']);
      await settle();
      expect(posts(sent)).toEqual(['bir', 'iki']);
      expect(waiting()).toEqual(['dün', 'bir', 'iki']);

      restartApp(LISTED);
      await state().sendWaiting();
      // After being sent, the messages must also be gone from the stored ones, or a second restart
      // would bring them back and send them twice.
      expect(texts()).toEqual([]);
    });

    test('return to the draft after 60 failed attempts, not counting outages, so that the next one can be sent', async () => {
      // The status says 403, but there is no error code from the service, so the app keeps trying
      // instead of giving up at once.
      const firewall: FakeAnswer[] = Array(60).fill({ status: 403, text: '<html>' });
      const empty = { json: { messages: [] } };
      const sent = await open({ [SEND]: [...firewall, accepted], [READ]: [empty, 'offline', 'offline', empty] });
      state().sendMessage('u2', 'kötü');
      state().sendMessage('u2', 'iki');
      for (let attempt = 0; attempt < 70; attempt += 1) {
        // The restart in the middle checks that the count of failed attempts is kept with the
        // message and doesn't start again from zero.
        if (attempt === 30) restartApp(LISTED);
        await state().sendWaiting();
        await settle();
      }
      // Rounds in which the chat couldn't be loaded don't use up an attempt, so there are exactly
      // 60 posts of the first text. The 70 rounds leave room for those outages and for "iki",
      // which was stuck behind it.
      expect(posts(sent)).toEqual([...Array(60).fill('kötü'), 'iki']);
      expect(alerts.mock.calls.map(([title]) => title)).toEqual(['Mesaj gönderilemedi']);
      expect([waiting(), draftOf('u1', 'u2')]).toEqual([['iki'], 'kötü']);
      keepDraft('u1', 'u2', '');
    });

    test("aren't resent if they have arrived, even in a chat that is already open", async () => {
      const sent = await open({ [SEND]: 'cut off', [READ]: 'offline' });
      state().sendMessage('u2', 'bir');
      await settle();
      const messages = [served(1, 'bir', { clientId: state().threads[0].messages[0].id })];
      installFakeService({ ...KNOWN, [SEND]: accepted, [READ]: { json: { messages, version: 'a' } } });
      restartApp(LISTED);
      // The chat is loaded before the unsent message has been put back. Its copy is therefore on
      // screen already, and the message has to be matched with it by client id instead of being
      // added a second time.
      await state().loadThreadMessages('c:7');
      await state().sendWaiting();
      await settle();
      expect([posts(sent), waiting()]).toEqual([['bir'], ['bir']]);
    });

    test('are sent in a chat with unread messages, and only for their own player', async () => {
      await open({ [SEND]: 'offline', [READ]: 'offline' });
      knowIds();
      state().sendMessage('u2', 'bir');
      await settle();
      const sent = installFakeService({ ...KNOWN, [SEND]: accepted, [READ]: { json: { messages: [] } } });
      fakeSignIn({ id: 'u3' });
      await state().sendWaiting();
      // The waiting message belongs to `u1`, so for `u3` it neither opens a chat nor causes a
      // request.
      expect(state().threads).toEqual([]);
      restartApp({ ...LISTED, unread: 1 });
      await state().sendWaiting();
      await settle();
      expect(sent.map(({ call }) => call)).toEqual([SEND]);
      // The resent message doesn't take over the preview, and the peer's message stays unread.
      expect(state().threads).toMatchObject([{ lastMessage: 'dün', unread: 1 }]);
    });

    test.each<[string, object[], Record<string, FakeAnswer>]>([
      ['is no longer listed by the service', [], { [CHAT]: refusal(404, 'not_found') }],
      [
        'deletes their account at that moment',
        [LISTED],
        { [SEND]: refusal(404, 'not_found'), [READ]: refusal(404, 'not_found') },
      ],
    ])('are reported as not sent if the peer %s', async (_situation, chats, answers) => {
      await open({ [SEND]: 'offline', [READ]: 'offline' });
      state().sendMessage('u2', 'bir');
      await settle();
      installFakeService(answers);
      restartApp(...chats);
      for (let attempt = 0; attempt < 3; attempt += 1) {
        await state().sendWaiting();
        await settle();
      }
      expect(alerts.mock.calls.map(([title]) => title)).toEqual(['Mesaj gönderilemedi']);
      // Merging with an empty list removes the chat, which shows that no unsent message is left to
      // hold it. The alert came once, although there were three rounds.
      expect(mergeThreads([], state().threads)).toEqual([]);
    });

    test.each([
      ['has been set ahead since', 0, 10],
      ['was wrong before the first response', -10, -10],
    ])("are sent even if the phone's date %s", async (_how, before, after) => {
      // Taken before the spy replaces it. If the fake clock called `Date.now` instead, it would
      // call itself without end.
      const { now } = Date;
      const clock = jest.spyOn(Date, 'now');
      const setDate = (days: number) => clock.mockImplementation(() => now() + days * 86_400_000);
      await open({ [SEND]: 'offline', [READ]: 'offline' });
      setDate(before);
      // Passes the phone's own time as the service's, so at this point the two clocks agree, even
      // when the phone is ten days behind.
      noteServiceTime(new Date(Date.now()).toUTCString());
      state().sendMessage('u2', 'bir');
      await settle();
      setDate(after);
      // Now the real time is reported. In one row the phone has jumped ten days ahead since
      // sending, and in the other it was ten days behind from the start. Neither may make the
      // message look too old to send.
      noteServiceTime(new Date(now()).toUTCString());
      const sent = installFakeService({ ...KNOWN, [SEND]: accepted, [READ]: { json: { messages: [] } } });
      restartApp(LISTED);
      await state().sendWaiting();
      await settle();
      clock.mockRestore();
      // Runs after the clock has been restored, so that no shifted time is carried into the next
      // tests.
      noteServiceTime(new Date().toUTCString());
      expect(posts(sent)).toEqual(['bir']);
    });

    test('stay if they are photos and the next player opens a chat with the same person', async () => {
      await open({ [SEND]: 'offline', [READ]: 'offline' });
      state().sendPhoto('u2', { uri: 'file:///foto.jpg' });
      await settle();
      installFakeService({ ...KNOWN, [READ]: { json: { messages: [] } } });
      fakeSignIn({ id: 'u3' });
      useAppStore.setState({ threads: mergeThreads([LISTED], []) });
      await state().loadThreadMessages('c:7');
      await settle();
      expect(alerts).not.toHaveBeenCalled();
      // The photo belongs to `u1`. Another player who opens their own chat with the same person
      // must neither see it reported as failed nor cause it to be dropped.
      expect(await unsentMessages.of('u1')).toHaveLength(1);
    });

    test('stay when another player of the phone deletes their own chat with the same person', async () => {
      await open({ [SEND]: 'offline', [READ]: 'offline' });
      state().sendMessage('u2', 'bir');
      await settle();
      const sent = installFakeService({ ...KNOWN, [SEND]: accepted, [READ]: { json: { messages: [] } } });
      fakeSignIn({ id: 'u3' });
      useAppStore.setState({ threads: mergeThreads([LISTED], []) });
      // Deleting a chat drops its unsent messages, but just those of the player who deletes it.
      // The message of `u1` has the same peer and must still be sent later.
      await deleteChat(useAppStore, state().threads[0]);
      restartApp(LISTED);
      await state().sendWaiting();
      await settle();
      expect(posts(sent)).toEqual(['bir']);
    });

    test("are reported as not sent if they are photos and haven't arrived", async () => {
      await open({});
      state().sendPhoto('u2', { uri: 'file:///foto.jpg' });
      await settle();
      installFakeService({ ...KNOWN, [READ]: { json: { messages: [] } } });
      restartApp(LISTED);
      await state().sendWaiting();
      await settle();
      // Unlike a text, a photo isn't resent after a restart. The app looks for it in the chat,
      // doesn't find it, and reports it under its own title.
      expect(alerts.mock.calls.map(([title]) => title)).toEqual(['Resim gönderilemedi']);
      expect(texts()).toEqual([]);
    });
  });

  test('treats a photo as the same message if its copy arrives before the response', async () => {
    await open({ [READ]: { json: { messages: [served(4, 'http://a/b.jpg', { type: 'image' })] } } });
    state().sendPhoto('u2', { uri: 'file:///foto.jpg' });
    const [{ id }] = state().threads[0].messages;
    expect(id).toMatch(/^msg-img-\d+$/);
    // No wait comes before this load, so the copy is there before the response to the photo. There
    // is no text to compare, as the served one is an address; the app still joins the two and
    // keeps the local file next to the service's id.
    await state().loadThreadMessages('c:7');
    expect(state().threads[0].messages).toMatchObject([{ id: '4', shownAs: id, localUri: 'file:///foto.jpg' }]);
  });
});
