import { TextInput } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { signedIn } from '../core/service/fakePlayer';
import { fakeService } from '../core/service/fakeService';
import { SupportScreen } from './SupportScreen';

jest.mock('../platform/secretStore');

const navigation = { goBack: jest.fn(), canGoBack: () => true, navigate: jest.fn() };
const settle = (ms: number) => act(() => new Promise<void>((resolve) => setTimeout(resolve, ms)));

let screen: ReactTestRenderer;
const shows = (text: string) => screen.root.findAll(({ props }) => props.children === text).length > 0;

beforeEach(async () => {
  signedIn({ id: 'u1' });
  const answer = {
    id: '7',
    senderId: 'staff:support',
    text: 'Bakıyoruz',
    createdAt: '2026-12-24T10:00:00Z',
    type: 'text',
  };
  fakeService({
    'POST /v1/chats': { json: { thread: { id: 'a:staff', user: { id: 'staff:support' } } } },
    'GET /v1/support/tickets': { json: { tickets: [{ status: 'answered' }] }, afterMs: 20 },
    'GET /v1/chats/a%3Astaff/messages': { json: { messages: [answer] }, afterMs: 100 },
  });
  await act(async () => {
    screen = create(<SupportScreen navigation={navigation} />);
  });
});
afterEach(() => act(() => screen.unmount()));

test('an open conversation with the desk comes up, and is not called empty while it loads', async () => {
  await settle(60);
  expect([shows('YENİ TALEP'), shows('Henüz mesaj yok')]).toEqual([false, false]);
  await settle(150);
  expect(shows('Bakıyoruz')).toBe(true);
});

test('it takes the place of no form in which the player has begun', async () => {
  await act(async () => screen.root.findAllByType(TextInput)[0].props.onFocus());
  await settle(180);
  expect(shows('YENİ TALEP')).toBe(true);
});
