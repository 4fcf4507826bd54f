/*
 * Runs the whole chat screen in a test renderer against a fake service, and checks both what the
 * player sees and which requests go out. The tests share two variables: `chat` holds the mounted
 * screen, and `sent` the log of requests. Before each test the signed-in player, the chats and the
 * service answers are set again, so a test must call `open` before it reads the field or presses
 * anything. Actions then go through the props of the rendered components, and `settle` gives the
 * answers time to arrive before the result is checked.
 */
import { TextInput } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { AppAlert } from '../../core/alert';
import { fakeSignIn } from '../../core/service/fakePlayer';
import { installFakeService, type SentServiceRequest } from '../../core/service/fakeService';
import { useReportSheet } from '../../core/service/report';
import { useAppStore } from '../../core/store';
import { mergeThreads } from '../../core/store/chats/chatList';
import { type ChatThread, mapUser } from '../../core/store/records';
import { fakeFocusableScreen } from '../../ui/fakeFocusableScreen';
import { ChatHeader } from './ChatHeader';
import { ChatScreen } from './ChatScreen';
import { GiftPicker } from './GiftPicker';

jest.mock('../../platform/secretStore');
// Message polling skips its request while the app is inactive, so without this answer no chat
// would load any messages.
jest.mock('../../platform/appState', () => ({
  ...jest.requireActual('../../platform/appState'),
  isAppActive: () => true,
}));
/**
 * Alerts are only recorded. A test reads the title and text from the recorded call, and answers a
 * question by calling its button's `onPress`.
 */
const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});

const navigation = {
  navigate: jest.fn(),
  setParams: jest.fn(),
  canGoBack: () => true,
  goBack: jest.fn(),
  isFocused: () => true,
};

const served = (id: string, text: string, senderId = 'u2', type = 'text') => ({
  id,
  senderId,
  text,
  createdAt: '2026',
  type,
});
/**
 * A `lastMessage` with an empty `messages` list means that the chat has messages which haven't
 * loaded yet. The screen treats it as loading until a poll succeeds.
 */
const thread = (id: string, peerId: string, name: string): ChatThread => ({
  id,
  user: mapUser({ id: peerId, name }),
  lastMessage: 'Selam',
  unread: 0,
  updatedAt: '2026',
  messages: [],
  lastMine: false,
  lastSeen: false,
});
/**
 * The colon in a chat id is percent-encoded in the path, so '2' stands for the chat 'c:2' and
 * gives `POST /v1/chats/c%3A2/messages`.
 */
const SEND = (chat: string) => `POST /v1/chats/c%3A${chat}/messages`;
const READ = (chat: string) => `GET /v1/chats/c%3A${chat}/messages`;

let chat: ReactTestRenderer;
let sent: SentServiceRequest[];
const answers = { [READ('2')]: { json: { messages: [served('1', 'Selam')] } } };

const screen = fakeFocusableScreen();
const draw = (params: object) => screen.around(<ChatScreen navigation={navigation} route={{ params }} />);
/** Returns the last POST request. There may be later GET requests, because the chat polls for messages. */
const lastPosted = () => sent.findLast(({ call }) => call.startsWith('POST'));
/**
 * Waits in real time. The default 20 ms is enough for the fake answers, but far below the 2500 ms
 * between polls, so a short test sees just the first poll.
 */
const settle = (ms = 20) => act(() => new Promise((resolve) => setTimeout(resolve, ms)));
const open = async (params: object) => {
  await act(async () => {
    chat = create(draw(params));
  });
  await settle();
};
/**
 * Changes the route of the screen that is already mounted, whereas `open` mounts a new one. State
 * kept across a change of chat can only be tested this way.
 */
const show = async (params: object) => {
  await act(async () => chat.update(draw(params)));
  await settle();
};
const field = () => chat.root.findByType(TextInput).props;
/**
 * Replaces the whole text of the field, as `onChangeText` does. It doesn't append.
 */
const type = (text: string) => act(async () => field().onChangeText(text));
const shows = (text: string) => JSON.stringify(chat.toJSON()).includes(text);
const press = (label: string) =>
  act(async () => {
    chat.root.findAll(({ props }) => props.accessibilityLabel === label && props.onPress)[0].props.onPress();
  });

beforeEach(() => {
  // Clears the recorded calls but keeps the mock implementations, so `alerts.mock.calls[0]` is the
  // first alert of the current test.
  jest.clearAllMocks();
  fakeSignIn({ id: 'u1', chips: 5000 });
  useAppStore.setState({ threads: [thread('c:2', 'u2', 'Ayşe'), thread('c:3', 'u3', 'Fatma')] });
  const accepted = { json: { ok: true } };
  sent = installFakeService({
    ...answers,
    [READ('3')]: { json: { messages: [] } },
    [SEND('2')]: accepted,
    [SEND('3')]: accepted,
  });
});
afterEach(() => act(async () => chat.unmount()));

test("a draft is kept for its player when another player's chat opens", async () => {
  await open({ threadId: 'c:2' });
  await type('Seni özledim');
  await show({ threadId: 'c:3' });
  // The conversation is keyed by the peer's id, so going from u2 to u3 mounts a new composer,
  // which must not inherit the text.
  expect(field().value).toBe('');
  await type('Merhaba');
  await act(async () => field().onSubmitEditing());
  await settle();
  expect(sent.filter(({ call }) => call.startsWith('POST'))).toMatchObject([
    { call: SEND('3'), body: { text: 'Merhaba' } },
  ]);
  await show({ threadId: 'c:2' });
  expect(field().value).toBe('Seni özledim');
});

test('loads messages only while the chat is focused', async () => {
  // Focus is removed before mounting, because loading messages tells the other player that they
  // were read.
  screen.setFocused(false);
  await open({ threadId: 'c:2' });
  expect(sent).toEqual([]);
  act(() => screen.setFocused(true));
  await settle();
  expect(sent.map(({ call }) => call)).toEqual([READ('2')]);
});

test('the chat with a blocked player stays on the screen, and continues after unblocking', async () => {
  await open({ threadId: 'c:2' });
  expect(shows('Selam')).toBe(true);
  // Blocking comes first, and the merge then drops the chat from the store. As the peer is
  // blocked, the screen keeps its last copy and doesn't search for the chat.
  await act(async () => useAppStore.getState().blockUser('u2'));
  await act(async () =>
    useAppStore.setState(({ threads }) => ({ threads: mergeThreads([], threads, new Set(['u2'])) })),
  );
  await settle();
  expect([shows('Selam'), shows('Bu kişiyi engelledin'), sent.some(({ call }) => call === 'POST /v1/chats')]).toEqual([
    true,
    true,
    false,
  ]);

  // The chat now counts as lost. Its messages had loaded, so the screen puts its copy back into
  // the store, and the composer returns.
  await act(async () => useAppStore.getState().unblockUser('u2'));
  await settle();
  expect([shows('Selam'), shows('Bu kişiyi engelledin')]).toEqual([true, false]);
  await type('Barıştık');
  await act(async () => field().onSubmitEditing());
  expect(shows('Barıştık')).toBe(true);
});

test('a chat deleted on another phone while it is open disappears when the player leaves it', async () => {
  await open({ threadId: 'c:2' });
  await act(async () => useAppStore.setState({ threads: [thread('c:1', 'u1', 'Can')] }));
  // The new list holds only c:1, but the open chat c:2 has loaded a message and is put back, which
  // makes two. Unmounting removes it again, because it holds no unsent message.
  expect(useAppStore.getState().threads).toHaveLength(2);
  await act(async () => chat.unmount());
  expect(useAppStore.getState().threads.map(({ id }) => id)).toEqual(['c:1']);
});

test('offers gifts for players, but not for the support desk', async () => {
  useAppStore.setState({ threads: [thread('c:2', 'u2', 'Ayşe'), thread('a:staff', 'staff:support', 'Pavra Destek')] });
  await open({ threadId: 'c:2' });
  expect(shows('Hediye gönder')).toBe(true);
  await show({ threadId: 'a:staff' });
  expect([shows('Pavra Destek'), shows('Hediye gönder')]).toEqual([true, false]);
});

test("reporting a player from the chat's menu reports the chat", async () => {
  await open({ threadId: 'c:2' });
  // Calls the header's prop without opening the menu. The sheet waits for a 200 ms timer, so the
  // default `settle` would end too early.
  chat.root.findByType(ChatHeader).props.onReport();
  // The report sheet opens after the menu has closed.
  await settle(250);
  expect(useReportSheet.getState()).toMatchObject({ people: [{ id: 'u2' }], context: 'chat' });
});

test("reports that a chat doesn't exist", async () => {
  installFakeService({ 'GET /v1/chats': { json: { threads: [] } } });
  await open({ threadId: 'c:99' });
  expect(shows('Sohbet bulunamadı')).toBe(true);
});

test("reports that a chat doesn't exist if the other player disappears before any message has loaded", async () => {
  const gone = { status: 404, json: { error: 'not_found' } };
  installFakeService({ 'GET /v1/chats': { json: { threads: [] } }, [READ('2')]: gone, 'POST /v1/chats': gone });
  useAppStore.setState({ users: [mapUser({ id: 'u2', name: 'Ayşe' })] });
  await open({ threadId: 'c:2', userId: 'u2' });
  expect(shows('Mesajlar yükleniyor')).toBe(true);
  // Drops the chat while its messages are still unloaded. Such a chat isn't kept: the list is
  // reloaded once more, and then the chat is reported missing.
  await act(async () => useAppStore.setState(({ threads }) => ({ threads: mergeThreads([], threads) })));
  await settle();
  expect(shows('Sohbet bulunamadı')).toBe(true);
});

test("keeps the text and offers chips if the player can't afford the message", async () => {
  // One chip less than the fee of 1000. Later the fee is lowered to 999, which shows that a
  // balance equal to the fee is enough.
  useAppStore.setState(({ user }) => ({ user: { ...user, chips: 999 } }));
  await open({ threadId: 'c:2' });
  await type(' Merhaba ');
  await act(async () => field().onSubmitEditing());
  expect(alerts.mock.calls[0].slice(0, 2)).toEqual(['Çip yetmiyor', 'Bu işlem 1K çip. Bakiyen yetmiyor.']);
  // The field keeps the spaces as typed. They are trimmed only in the request.
  expect(field().value).toBe(' Merhaba ');
  useAppStore.setState({ appSettings: { chip_fee_message: '999' } });
  await act(async () => field().onSubmitEditing());
  await settle();
  expect(lastPosted()).toMatchObject({ call: SEND('2'), body: { text: 'Merhaba' } });
});

test('messages refused until the new terms are accepted return to the field, and are still there after the gate', async () => {
  const refused = { status: 403, json: { error: 'consent_required' } };
  // The promise's executor runs at once, so `refuse` is already the real resolver when the service
  // is installed.
  let refuse = () => {};
  const after = new Promise<void>((resolve) => {
    refuse = resolve;
  });
  sent = installFakeService({ ...answers, [SEND('2')]: [{ ...refused, after }, refused] });
  await open({ threadId: 'c:2' });
  for (const text of ['Nasılsın?', 'Oynayalım mı?']) {
    await type(text);
    await act(async () => field().onSubmitEditing());
  }
  // The refusals arrive while the player is typing the next message.
  await type('Bekl');
  refuse();
  await settle();
  // Refused texts go in front of the unfinished one, in the order they were sent, joined by
  // spaces.
  expect(field().value).toBe('Nasılsın? Oynayalım mı? Bekl');
  await act(async () => chat.unmount());
  await open({ threadId: 'c:2' });
  expect(field().value).toBe('Nasılsın? Oynayalım mı? Bekl');
  // The draft outlives the screen, as the check above shows, so it is emptied here to keep it out
  // of later tests.
  await type('');
});

test('sends a gift only if the player can afford it, and leaves the draft alone', async () => {
  await open({ threadId: 'c:2' });
  await type('Bir dakika');
  await press('Hediye gönder');
  const { onPick } = chat.root.findByType(GiftPicker).props;
  const coffee = { id: 'coffee', label: 'Kahve', cost: 400, tone: '#000', soft: '#fff' };
  // 6000 is more than the 5000 chips the player has, so the pick is refused. Only the coffee is
  // paid for: 5000 - 400 = 4600.
  expect(onPick({ ...coffee, cost: 6000 })).toBe(false);
  await act(async () => {
    expect(onPick(coffee)).toBe(true);
  });
  await settle();
  expect(field().value).toBe('Bir dakika');
  expect(useAppStore.getState().user.chips).toBe(4600);
  expect(lastPosted()).toMatchObject({
    body: { text: 'Kahve hediyesi gönderildi', type: 'gift', giftId: 'coffee' },
  });
});

test('an expensive gift needs a confirmation in this chat, and enough chips at that moment', async () => {
  const setChips = (chips: number) => act(() => useAppStore.setState(({ user }) => ({ user: { ...user, chips } })));
  setChips(60_000);
  await open({ threadId: 'c:2' });
  const letter = { id: 'letter', label: 'Aşk Mektubu', cost: 50_000, tone: '#000', soft: '#fff' };
  const pickLetter = async () => {
    await press('Hediye gönder');
    const { onPick } = chat.root.findByType(GiftPicker).props;
    // `onPick` returns false here although the gift is affordable, because nothing is sent until
    // the question is answered.
    await act(async () => expect(onPick(letter)).toBe(false));
    const [title, text, buttons, options] = alerts.mock.lastCall!;
    return { title, text, options, yes: () => act(async () => buttons!.at(-1)!.onPress!()) };
  };
  const chips = () => useAppStore.getState().user.chips;

  const left = await pickLetter();
  expect([left.text, chips(), lastPosted()]).toEqual(['Aşk Mektubu, 50.000 çip. Gönderilsin mi?', 60_000, undefined]);
  act(() => screen.setFocused(false));
  // Leaving the chat aborts the signal given to the alert, so the question ends with the visit.
  // The next pick gets a new signal.
  expect(left.options!.signal!.aborted).toBe(true);
  act(() => screen.setFocused(true));

  const { yes, options } = await pickLetter();
  expect(options!.signal!.aborted).toBe(false);
  await yes();
  await settle();
  expect([chips(), lastPosted()]).toMatchObject([10_000, { body: { giftId: 'letter' } }]);

  setChips(60_000);
  const late = await pickLetter();
  // The balance falls below the 50,000 price while the question is open. Confirming checks it
  // again, so the 40,000 chips stay untouched and a second alert appears.
  setChips(40_000);
  await late.yes();
  expect([alerts.mock.lastCall![0], chips()]).toEqual(['Yetersiz çip', 40_000]);
});
