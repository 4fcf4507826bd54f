/*
 * Renders the whole support screen against a fake service and checks when it shows the form and
 * when the conversation. Before each test, a player signs in and the screen mounts while the
 * responses for tickets and messages are held back. A test releases them with `sendTickets` and
 * `sendMessages`, in the order it wants to examine. The store and the mocked route are shared with
 * the code under test, so the tests also read the unread count and `isChatInFront`.
 */
import { TextInput } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn } from '../core/service/fakePlayer';
import { installFakeService } from '../core/service/fakeService';
import { useAppStore } from '../core/store';
import { chatsResponseReceiver } from '../core/store/chats/chatList';
import { isChatInFront } from '../social/toast/toast';
import { SupportScreen } from './SupportScreen';

jest.mock('../platform/secretStore');
/**
 * Jest hoists the mock below above the imports and accepts this outside variable because its name
 * starts with `mock`. It is read when `getCurrentRoute` is called, not when the factory runs, so
 * it is initialized by then.
 */
const mockRoute = { name: 'Support', params: {} };
jest.mock('../core/navigation', () => ({ navigationRef: { isReady: () => true, getCurrentRoute: () => mockRoute } }));

const navigation = {
  goBack: jest.fn(),
  canGoBack: () => true,
  navigate: jest.fn(),
  // Merges into the mocked route, so that the `isWriting` set by the screen can be read from the
  // current route.
  setParams: (params: object = {}) => void Object.assign(mockRoute.params, params),
};
const reply = {
  id: '7',
  senderId: 'staff:support',
  text: 'Bakıyoruz',
  createdAt: '2026-12-24T10:00:00Z',
  type: 'text',
};

const sentTicket = { status: 'answered', title: 'Çipim gelmedi', body: 'Dün aldığım çipler yok.' };

let screen: ReactTestRenderer;
/**
 * Matches an element whose whole content is this one string. A component and the native element it
 * renders can both match, hence no exact count.
 */
const shows = (text: string) => screen.root.findAll(({ props }) => props.children === text).length > 0;
/** Each of these lets the service send one of its responses. */
let sendTickets: () => void;
let sendMessages: () => void;
const settleAfter = (respond: () => void) =>
  act(async () => {
    respond();
    await new Promise((resolve) => setTimeout(resolve, 20));
  });

beforeEach(async () => {
  fakeSignIn({ id: 'u1' });
  const tickets = new Promise<void>((resolve) => {
    sendTickets = resolve;
  });
  const messages = new Promise<void>((resolve) => {
    sendMessages = resolve;
  });
  installFakeService({
    'POST /v1/chats': { json: { thread: { id: 'a:staff', user: { id: 'staff:support' } } } },
    'GET /v1/support/tickets': { json: { tickets: [sentTicket] }, after: tickets },
    'GET /v1/chats/a%3Astaff/messages': { json: { messages: [reply] }, after: messages },
  });
  await act(async () => {
    screen = create(<SupportScreen navigation={navigation} />);
  });
});
afterEach(() => {
  act(() => screen.unmount());
  jest.useRealTimers();
});

test('opens an existing conversation, and doesn’t call it empty while it loads', async () => {
  await settleAfter(sendTickets);
  expect([shows('YENİ TALEP'), shows('Henüz mesaj yok')]).toEqual([false, false]);
  await settleAfter(sendMessages);
  expect(shows('Bakıyoruz')).toBe(true);
});

test('retries a conversation that failed to load, and doesn’t call it empty in the meantime', async () => {
  await settleAfter(sendTickets);
  await settleAfter(sendMessages);
  act(() => screen.unmount());
  fakeSignIn({ id: 'u2' });
  // Comes before the screen mounts, so that the retry interval runs on the fake clock.
  jest.useFakeTimers();
  installFakeService({
    'POST /v1/chats': { json: { thread: { id: 'a:staff', user: { id: 'staff:support' } } } },
    'GET /v1/support/tickets': { json: { tickets: [{ status: 'answered' }] } },
    'GET /v1/chats/a%3Astaff/messages': [{ status: 503 }, { json: { messages: [reply] } }],
  });
  chatsResponseReceiver(useAppStore)([{ id: 'a:staff', user: { id: 'staff:support' }, lastMessage: reply.text }]);
  await act(async () => {
    screen = create(<SupportScreen navigation={navigation} />);
  });
  await act(() => jest.advanceTimersByTimeAsync(100));
  expect([shows('YENİ TALEP'), shows('Henüz mesaj yok'), shows('Bakıyoruz')]).toEqual([false, false, false]);
  // Covers two retry intervals of 3000 ms, enough to get past the 503 to the second answer.
  await act(() => jest.advanceTimersByTimeAsync(6000));
  expect(shows('Bakıyoruz')).toBe(true);
});

test('keeps a form that the player has started, and leaves replies unread until the chat is open', async () => {
  await act(async () => screen.root.findAllByType(TextInput)[0].props.onFocus());
  await settleAfter(sendTickets);
  await settleAfter(sendMessages);
  expect(shows('YENİ TALEP')).toBe(true);

  const unread = () => useAppStore.getState().threads[0].unread;
  const changedChat = { id: 'a:staff', user: { id: 'staff:support' }, lastMessage: 'Çözdük', unread: 1 };
  await settleAfter(() => chatsResponseReceiver(useAppStore)([changedChat]));
  expect([unread(), isChatInFront('a:staff', 'staff:support')]).toEqual([1, false]);
  await act(async () => {
    // The form receives `onChat` once the thread has messages. Calling it ends the writing state,
    // which lets the messages load and so marks them as read.
    for (const { props } of screen.root.findAll(({ props }) => props.onChat)) props.onChat();
  });
  await settleAfter(() => {});
  expect([unread(), isChatInFront('a:staff', 'staff:support')]).toEqual([0, true]);
});

test.each([
  ['is cleared if its ticket arrived before the app was closed', sentTicket.body, ['', '']],
  ['stays if only another ticket has arrived', 'Bugün de yok.', [sentTicket.title, 'Bugün de yok.']],
])('the draft %s', async (_which, body, expected) => {
  const fields = () => screen.root.findAllByType(TextInput).map(({ props }) => props);
  for (const [field, text] of [sentTicket.title, body].entries())
    await act(async () => fields()[field].onChangeText(text));
  // Marks the form as being written. Otherwise the answered ticket would replace it with the
  // conversation, and its fields would be gone.
  await act(async () => fields()[0].onFocus());
  await settleAfter(sendTickets);
  expect(fields().map(({ value }) => value)).toEqual(expected);
});
