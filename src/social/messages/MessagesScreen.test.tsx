/*
 * Mounts the whole chat tab against a fake service with a signed-in player and checks what it
 * shows when two sources disagree. One test gives the list of players and the chats different
 * online states; the other gives a chat an unconfirmed message and a last message from the
 * service. Each test fills the store before it calls openScreen, and unmounts the page at the end
 * so that the effects are cleaned up.
 */
import { NavigationContext } from '@react-navigation/native';
import { Text } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn } from '../../core/service/fakePlayer';
import { installFakeService } from '../../core/service/fakeService';
import { useAppStore } from '../../core/store';
import { mergeThreads } from '../../core/store/chats/chatList';
import { type ChatMessage, mapUser } from '../../core/store/records';
import { ScalePress } from '../../ui/Buttons';
import { MessagesScreen } from './MessagesScreen';

jest.mock('../../platform/secretStore');

const player = (id: string, online: boolean) => ({ id, name: id, online });

async function openScreen(): Promise<ReactTestRenderer> {
  // One stub serves both as the context value and as the screen's prop. It reports the screen as
  // focused, and its listeners unsubscribe without doing anything.
  const navigation = { getParent: () => undefined, isFocused: () => true, addListener: () => () => {} } as never;
  let page!: ReactTestRenderer;
  // The async act lets the effects and promises that start on mount settle before a test reads the
  // page.
  await act(async () => {
    page = create(
      <NavigationContext.Provider value={navigation}>
        <MessagesScreen navigation={navigation} />
      </NavigationContext.Provider>,
    );
  });
  return page;
}

beforeEach(() => {
  installFakeService({});
  fakeSignIn({ id: 'ben' });
});

test('the list of online players agrees with the chats below on who is online', async () => {
  useAppStore.setState({
    users: [player('Ada', true), player('Can', true), player('Ece', false), player('Naz', false)].map(mapUser),
    threads: mergeThreads([{ user: player('Can', false) }, { user: player('Ece', true) }], []),
  });
  const page = await openScreen();
  const labels = page.root.findAllByType(ScalePress).map(({ props }) => props.accessibilityLabel);
  // The suffix picks the players of the strip out of all pressable elements on the page.
  expect(labels.filter((label) => label?.endsWith(', çevrimiçi'))).toEqual(['Ada, çevrimiçi', 'Ece, çevrimiçi']);
  await act(async () => page.unmount());
});

test.each<[string, Pick<ChatMessage, 'type' | 'text'>, string, string]>([
  ["the player's photo while it is being sent", { type: 'image', text: 'blob:1' }, 'blob:1', '📷 Fotoğraf'],
  [
    "the peer's reply while a gift is unconfirmed",
    { type: 'gift', text: 'Gül hediyesi gönderildi' },
    'teşekkürler',
    'teşekkürler',
  ],
])('a row of the list shows %s', async (_last, content, lastMessage, preview) => {
  // The first case has a text equal to lastMessage, so the row uses the message's type; in the
  // second the texts differ.
  const unconfirmed = { ...content, id: 'msg-1', senderId: 'me', createdAt: '', read: false, waits: true };
  const [thread] = mergeThreads([{ id: 'c:1', user: player('Ece', true), lastMessage }], []);
  useAppStore.setState({ threads: [{ ...thread, messages: [unconfirmed] }] });
  const page = await openScreen();
  expect(page.root.findAllByType(Text).map(({ props }) => props.children)).toContain(preview);
  await act(async () => page.unmount());
});
