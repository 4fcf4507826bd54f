/*
 * Checks that a slow save survives leaving and reopening the profile page. The page is mounted
 * twice against one fake service, and the body of the last request shows which values the form
 * held.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { AppAlert } from '../core/alert';
import { fakeSignIn } from '../core/service/fakePlayer';
import { installFakeService } from '../core/service/fakeService';
import { ProfileEditScreen } from './ProfileEditScreen';

jest.mock('../platform/secretStore');
jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});

const navigation = { goBack: jest.fn(), canGoBack: () => true, navigate: jest.fn(), isFocused: () => true };
let page: ReactTestRenderer;
const open = () =>
  act(async () => {
    page = create(<ProfileEditScreen navigation={navigation} />);
  });
/**
 * Searches the tree anew on each call, so the handlers come from the latest render and see the
 * current text.
 */
const find = (label: string) => page.root.findAll(({ props }) => props.accessibilityLabel === label)[0].props;
const write = (label: string, text: string) => act(async () => find(label).onChangeText(text));
/**
 * Waits 80 ms, longer than the 50 ms the service takes to answer.
 */
const settle = () => act(() => new Promise<void>((resolve) => setTimeout(resolve, 80)));

test('doesn’t revert a change that is still in flight when the page is reopened', async () => {
  const ayse = { id: 'u1', name: 'Ayşe', city: 'Ankara', bio: '' };
  fakeSignIn(ayse);
  const sent = installFakeService({ 'PATCH /v1/me': { json: { user: { ...ayse, name: 'Ayşe K.' } }, afterMs: 50 } });
  await open();
  await write('İsim', 'Ayşe K.');
  await act(async () => find('Kaydet').onPress());
  await act(async () => page.unmount());
  await open();
  await write('Bio', 'Akşamları okey');
  await settle();
  await act(async () => find('Kaydet').onPress());
  // When the page was reopened, the store still held 'Ayşe'. Had the form kept that value, this
  // second save would have undone the new name.
  expect(sent.at(-1)?.body).toEqual({ name: 'Ayşe K.', city: 'Ankara', bio: 'Akşamları okey' });
  await settle();
  await act(async () => page.unmount());
});
