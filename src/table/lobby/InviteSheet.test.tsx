/*
 * Tests the invitation sheet against a fake service: search, a double tap, a refusal and a list
 * that fails to load. Each test passes its answers to `open`, which renders the sheet, and then
 * reads texts, list data or button props from the tree. The signed-in player and the table are set
 * anew before each test.
 */
import { AccessibilityInfo, FlatList, Text, TextInput } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn } from '../../core/service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../../core/service/fakeService';
import { useAppStore } from '../../core/store';
import { mapTable } from '../../core/store/records';
import { InviteSheet } from './InviteSheet';

jest.mock('../../platform/secretStore');

/**
 * The table id `t/1` contains a slash, so these keys match only if the client escapes the id in
 * the path.
 */
const LIST = 'GET /v1/tables/t%2F1/invitable';
const INVITE = 'POST /v1/tables/t%2F1/invite';
/**
 * Seven names are just enough for the search field. The second test takes six and expects no
 * field.
 */
const NAMES = ['Işık', 'İpek', 'Can', 'Ece', 'Ali', 'Veli', 'Nur'];
const follower = (name: string) => ({ id: name, name, online: name === 'Can', invited: name === 'Nur', gender: 'F' });

let sheet: ReactTestRenderer;
/**
 * The asynchronous `act` lets the answer for the list arrive before the test goes on.
 */
const open = async (answers: Record<string, FakeAnswer | FakeAnswer[]>) => {
  const sent = installFakeService(answers);
  await act(async () => {
    sheet = create(<InviteSheet visible tableId="t/1" onClose={() => {}} />);
  });
  return sent;
};
const texts = () => sheet.root.findAllByType(Text).map(({ props }) => [props.children].flat(3).join(''));
const names = () => sheet.root.findByType(FlatList).props.data.map(({ name }: { name: string }) => name);
const button = (name: string) => sheet.root.findByProps({ accessibilityLabel: `${name} oyuncusunu davet et` });

beforeEach(() => {
  fakeSignIn({ id: 'u1' });
  // Two of four places are taken, so two seats are free and the invite buttons are enabled.
  useAppStore.setState({ lobbyTable: mapTable({ id: 't/1', maxPlayers: 4, players: [{ id: 'u1' }, { id: 'u2' }] }) });
});
afterEach(() => act(() => sheet.unmount()));

test('finds followers regardless of case, spaces and Turkish letters', async () => {
  await open({ [LIST]: { json: { users: NAMES.map(follower) } } });
  expect(texts()).toContain('Seni takip edenler · 1 çevrimiçi · 2 boş koltuk');
  for (const [query, found] of [
    [' isik', ['Işık']],
    ['İPEK', ['İpek']],
    ['', NAMES],
  ] as const) {
    act(() => sheet.root.findByType(TextInput).props.onChangeText(query));
    expect(names()).toEqual(found);
  }
});

test('sends one invitation for a double tap, and allows another after a refusal', async () => {
  const sent = await open({
    [LIST]: { json: { users: NAMES.slice(0, 6).map(follower) } },
    [INVITE]: [{ status: 409, json: { error: 'table_locked' } }, {}],
  });
  expect(sheet.root.findAllByType(TextInput)).toEqual([]);
  // Both taps use the handler of one render, so state set by the first is not yet visible to the
  // second.
  const { onPress } = button('Ece').props;
  await act(async () => {
    onPress();
    onPress();
  });
  // One request for the list and one for the invitation.
  expect(sent).toHaveLength(2);
  expect(texts()).toContain('Oyun başlamak üzere, artık davet gönderilemez.');
  await act(async () => button('Ece').props.onPress());
  expect(texts()).toContain('Gönderildi ✓');
  expect(texts()).not.toContain('Oyun başlamak üzere, artık davet gönderilemez.');
});

test('shows and reads out that the list failed to load, instead of claiming that the player has no followers', async () => {
  jest.useFakeTimers();
  await open({});
  expect(texts()).toContain('Liste yüklenemedi. Tekrar dene.');
  act(() => jest.advanceTimersByTime(1000));
  expect(AccessibilityInfo.announceForAccessibility).toHaveBeenLastCalledWith('Liste yüklenemedi. Tekrar dene.');
  jest.useRealTimers();
  expect(texts()).not.toContain('Henüz takipçin yok');
});
