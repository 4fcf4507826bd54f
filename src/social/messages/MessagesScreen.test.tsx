import { NavigationContext } from '@react-navigation/native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn } from '../../core/service/fakePlayer';
import { installFakeService } from '../../core/service/fakeService';
import { useAppStore } from '../../core/store';
import { mergeThreads } from '../../core/store/chats/chatList';
import { mapUser } from '../../core/store/records';
import { ScalePress } from '../../ui/Buttons';
import { MessagesScreen } from './MessagesScreen';

jest.mock('../../platform/secretStore');

test('the list of online players agrees with the chats below on who is online', async () => {
  const player = (id: string, online: boolean) => ({ id, name: id, online });
  installFakeService({});
  fakeSignIn({ id: 'ben' });
  useAppStore.setState({
    users: [player('Ada', true), player('Can', true), player('Ece', false), player('Naz', false)].map(mapUser),
    threads: mergeThreads([{ user: player('Can', false) }, { user: player('Ece', true) }], []),
  });
  const navigation = { getParent: () => undefined, isFocused: () => true, addListener: () => () => {} } as never;
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(
      <NavigationContext.Provider value={navigation}>
        <MessagesScreen navigation={navigation} />
      </NavigationContext.Provider>,
    );
  });
  const labels = page.root.findAllByType(ScalePress).map(({ props }) => props.accessibilityLabel);
  expect(labels.filter((label) => label?.endsWith(', çevrimiçi'))).toEqual(['Ada, çevrimiçi', 'Ece, çevrimiçi']);
  await act(async () => page.unmount());
});
