/*
 * Checks which texts the sign-in sheet shows to a guest and to a member, and that they don't
 * change while it is open. Both tests set up the player in the store before mounting, because the
 * sheet reads the account only at that moment.
 */
import { Text } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn } from '../core/service/fakePlayer';
import { useAppStore } from '../core/store';
import { LoginSheet } from './SignInSheet';

jest.mock('../platform/secretStore');

test('the sheet keeps its texts while it closes after linking a guest account', async () => {
  fakeSignIn({ id: 'u1', isGuest: true });
  let sheet!: ReactTestRenderer;
  await act(async () => {
    sheet = create(<LoginSheet />);
  });
  const texts = () => sheet.root.findAllByType(Text).map(({ props }) => props.children);
  const before = texts();
  // Turns the guest into a member in the store alone, without pressing a button, so the sheet
  // stays mounted and its texts can be compared.
  await act(async () => useAppStore.getState().applyRemoteUser({ id: 'u1', isGuest: false }));
  expect(texts()).toEqual(before);
  await act(async () => sheet.unmount());
});

// The last column lists the expected matches. `match` returns null when there are none, which the
// test turns into an empty array.
test.each([
  ['warns a guest that the account may belong to someone else', true, ['Misafir 1049 sen değilsen']],
  ["doesn't warn a member that the account may belong to someone else", false, []],
])('%s', async (_who, isGuest, warned) => {
  fakeSignIn({ id: 'u1', name: 'Misafir 1049', isGuest });
  let sheet!: ReactTestRenderer;
  await act(async () => {
    sheet = create(<LoginSheet />);
  });
  expect(JSON.stringify(sheet.toJSON()).match(/Misafir 1049 sen değilsen/g) ?? []).toEqual(warned);
  await act(async () => sheet.unmount());
});
