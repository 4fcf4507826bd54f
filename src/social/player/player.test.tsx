/*
 * Tests the whole profile screen against a fake service, with the real store and fake timers. Each
 * test installs its answers, shows a player, lets the requests settle and then checks the texts,
 * the requests sent or the store. Answers given as a list are used in order, which lets a test
 * change what the service says between two polls. `show` has to come after `installFakeService`,
 * because mounting the screen already sends requests.
 */
import { Text } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { getCurrentAlert } from '../../core/alert';
import { fakeSignIn } from '../../core/service/fakePlayer';
import { type FakeAnswer, installFakeService, type SentServiceRequest } from '../../core/service/fakeService';
import { useAppStore } from '../../core/store';
import { mapUser } from '../../core/store/records';
import { cacheProfilePreview } from '../kit/cachedProfilePreview';
import { UserProfileScreen } from './UserProfileScreen';
import { PROFILE_POLL_MS } from './useFollow';

jest.mock('../../platform/secretStore');
// The list is created inside the factory, because Jest moves this call above the file's own
// variables. It isn't emptied between tests, so a test that expects no alert has to compare with
// the one before.
jest.mock('../../core/alert', () => {
  const shown: string[][] = [];
  const AppAlert = { alert: (...texts: string[]) => shown.push(texts) };
  return { AppAlert, getCurrentAlert: () => shown.at(-1), closeAllAlerts: () => undefined };
});

const USER = 'GET /v1/users/a1';
const FOLLOW = 'POST /v1/users/a1/follow';
const ayse = { id: 'a1', name: 'Ayşe', city: 'Bursa', age: 31, followers: 7, following: 2, bio: 'Çay demli.' };
/**
 * The usual answers for a player who isn't followed yet. Entries in `more` replace those with the
 * same key.
 */
const answers = (more: Record<string, FakeAnswer | FakeAnswer[]> = {}) => ({
  [USER]: { json: { user: ayse } },
  'GET /v1/users/a1/follow': { json: { followed: false } },
  'POST /v1/users/a1/view': { json: {} },
  ...more,
});

const navigation = {
  navigate: jest.fn(),
  goBack: jest.fn(),
  canGoBack: () => true,
  // Reads `screen` when called, so a test can take the focus away while a request or timer is
  // pending.
  isFocused: () => screen.isFocused,
  // The profile lies above the main page, so there is a screen to go back to.
  getState: () => ({ index: 1, routes: [{ name: 'Main' }, { name: 'UserProfile' }] }),
};
const screen = { isFocused: true };
let page: ReactTestRenderer;
let sent: SentServiceRequest[];

/**
 * The async variant also lets promises resolve between the timers. With 0 ms, it delivers answers
 * that are already due without reaching the next poll.
 */
const settle = (ms = 0) => act(async () => void (await jest.advanceTimersByTimeAsync(ms)));
/**
 * The first call mounts the screen. Later calls in the same test update it, as when the route
 * changes to another player.
 */
const show = async (userId: string) => {
  const profile = <UserProfileScreen navigation={navigation} route={{ params: { userId } }} />;
  await act(async () => {
    if (page) page.update(profile);
    else page = create(profile);
  });
};
/**
 * Joins the parts of a text, so that 'Bursa', ' · ' and 31 would read 'Bursa · 31'.
 */
const texts = () => page.root.findAllByType(Text).map(({ props }) => [props.children].flat().join(''));
const press = (label: string) =>
  act(async () => {
    // Takes the outermost match and, like a real touch, does nothing if it is disabled. A label
    // that isn't on the screen makes the test fail here.
    const [found] = page.root.findAll(({ props }) => props.accessibilityLabel === label && props.onPress);
    if (!found.props.disabled) await found.props.onPress();
  });
const calls = () => sent.map(({ call }) => call);

beforeEach(() => {
  jest.useFakeTimers();
  screen.isFocused = true;
  // Makes `show` mount a new screen instead of updating the unmounted one of the last test.
  page = undefined as never;
  navigation.navigate.mockClear();
  navigation.goBack.mockClear();
  // With a new id, each test has a different signed-in player, so nothing kept under the id of an
  // earlier one applies.
  fakeSignIn({ id: `me${Math.random()}`, following: 4 });
});
afterEach(() => act(async () => page.unmount()));

test('shows at once what a list knows about a player, and the service adds the rest', async () => {
  let answer = () => {};
  // Holds back the answer for the profile until `answer()` is called, so the test can look at the
  // page while only the preview is known.
  const after = new Promise<void>((resolve) => {
    answer = resolve;
  });
  sent = installFakeService(answers({ [USER]: { json: { user: ayse }, after } }));
  cacheProfilePreview({ id: 'a1', name: 'Ayşe', avatarUrl: '' });
  await show('a1');
  expect(texts()).toContain('Ayşe');
  // No age, rank or count is made up.
  expect(texts().join()).not.toMatch(/25|Çevrimdışı|BRONZ|Sv|\b0\b/);
  answer();
  await settle();
  expect(texts()).toEqual(expect.arrayContaining(['Bursa · 31', 'Çay demli.', '7']));
  expect(useAppStore.getState().users[0].id).toBe('a1');
  // The page has rendered again with the full data, but that is still a single visit.
  expect(calls().filter((call) => call.endsWith('/view'))).toHaveLength(1);
});

test.each<[string, string, FakeAnswer, number]>([
  ['an empty id', '', 'offline', 0],
  ['a bot', 'bot:3', 'offline', 0],
  ['a deleted player whom the phone still knows', 'a1', { status: 404, json: { error: 'not_found' } }, 1],
])('%s has no profile', async (_who, id, answer, requests) => {
  sent = installFakeService(answers({ [USER]: answer }));
  // The store knows the player in all three cases. For the deleted one, the 404 has to win over
  // this copy.
  useAppStore.setState({ users: [mapUser(ayse)] });
  await show(id);
  await settle();
  expect(texts()).toContain('Profil bulunamadı');
  expect(calls().filter((call) => call === USER)).toHaveLength(requests);
});

test("opening one's own profile isn't a visit, and calling oneself isn't possible", async () => {
  sent = installFakeService({});
  useAppStore.setState(({ user }) => ({ user: { ...user, name: 'Elif' } }));
  await show(useAppStore.getState().user.id);
  await settle();
  expect(texts()).toContain('Elif');
  // Neither the profile nor a visit is requested, since one's own data is already in the store.
  expect(calls()).toEqual([]);
  await press('Sesli ara');
  expect(getCurrentAlert()).toEqual(['Arama', 'Kendini arayamazsın.']);
  await press('Diğer seçenekler');
  expect(texts()).toContain('Profili Paylaş');
  expect(texts()).not.toContain('Engelle');
});

test('a known player stays on the screen without a connection', async () => {
  sent = installFakeService({});
  useAppStore.setState({ users: [mapUser(ayse)] });
  await show('a1');
  await settle();
  expect(texts()).toContain('Bursa · 31');
});

test('a player from a list stays on the screen while the service is unreachable, and the rest of the profile follows later', async () => {
  // The first two attempts fail in different ways, and the third brings the profile. Nine seconds
  // are enough for both retries.
  sent = installFakeService(answers({ [USER]: ['offline', { status: 503 }, { json: { user: ayse } }] }));
  cacheProfilePreview({ id: 'a1', name: 'Ayşe', avatarUrl: '' });
  await show('a1');
  await settle();
  expect(texts()).toContain('Ayşe');
  await settle(9000);
  expect(texts()).toContain('Bursa · 31');
});

test('shows a new player without followers, even though the service omits a count of zero', async () => {
  // Takes `followers` out of the record, so the answer has no such field at all. The profile must
  // still count as complete and show the city and the age.
  const { followers, ...newcomer } = ayse;
  sent = installFakeService(answers({ [USER]: { json: { user: newcomer } } }));
  await show('a1');
  await settle();
  expect(texts()).toContain('Bursa · 31');
});

test('a player known only from a notice appears as soon as the service is reachable', async () => {
  sent = installFakeService({ 'GET /v1/users/b7': ['offline', { json: { user: { ...ayse, id: 'b7' } } }] });
  await show('b7');
  await settle();
  // Without any stored data, the failed request leads to this text, but the screen keeps asking
  // and replaces it later.
  expect(texts()).toContain('Profil bulunamadı');
  await settle(5000);
  expect(texts()).toContain('Bursa · 31');
});

test('a follow shows at once, and both counts come from the service', async () => {
  // Differs from the start values, which are 7 followers for her and 4 followed players for the
  // viewer.
  const follows = { json: { followed: true, followers: 8, following: 5 } };
  const status = 'GET /v1/users/a1/follow';
  sent = installFakeService(answers({ [FOLLOW]: follows, [status]: [{ json: { followed: false } }, follows] }));
  await show('a1');
  await settle();
  await press('Takip Et');
  await settle(150);
  // This attempt to end the follow fails, because the fake service has no response for it. The follow must stay.
  await press('Takibi bırak');
  await settle();
  expect(useAppStore.getState().user.following).toBe(5);
  expect(useAppStore.getState().users[0].followers).toBe(8);
  expect(texts()).toEqual(expect.arrayContaining(['8', 'Takip']));
});

test.each<[string, FakeAnswer, string]>([
  ['for lack of a connection', 'offline', 'Bağlantı kurulamadı. Tekrar dene.'],
  [
    'because of a block by the other player',
    { status: 403, json: { error: 'blocked' } },
    'Bu kullanıcıya şu an ulaşılamıyor.',
  ],
])('a follow that fails %s is undone and explained', async (_why, answer, text) => {
  sent = installFakeService(answers({ [FOLLOW]: answer }));
  await show('a1');
  await settle();
  await press('Takip Et');
  await settle();
  // The button offers the follow again, so the change shown in advance has been taken back.
  expect(texts()).toContain('Takip Et');
  expect(getCurrentAlert()).toEqual(['Takip edilemedi', text]);
});

test('an open profile shows changes from elsewhere: a follow on another phone, and a block in the chat above it', async () => {
  const follows = { json: { followed: true } };
  sent = installFakeService(
    answers({
      [USER]: [{ json: { user: ayse } }, { json: { user: { ...ayse, followers: 8 } } }],
      'GET /v1/users/a1/follow': [{ json: { followed: false } }, follows, 'silent'],
      'POST /v1/users/a1/block': { json: {} },
      'POST /v1/users/a1/unblock': { json: {} },
    }),
  );
  await show('a1');
  await settle();
  expect(texts()).toEqual(expect.arrayContaining(['7', 'Takip Et']));
  // Long enough for the next poll, which brings the eighth follower and the follow made on the
  // other phone.
  await settle(4000);
  expect(texts()).toEqual(expect.arrayContaining(['8', 'Takip']));
  const { blockUser, unblockUser } = useAppStore.getState();
  await act(async () => blockUser('a1'));
  await act(async () => unblockUser('a1'));
  // Blocking has ended the follow, and unblocking doesn't bring it back.
  expect(texts()).toContain('Takip Et');
});

test('the profile of an unblocked player shows nothing made up until the service sends the rest', async () => {
  const { id, name } = ayse;
  // For a blocked player, the service sends an age of 0 and no counts. These must not be shown as
  // facts after the unblocking.
  const blocked = { json: { user: { id, name, age: 0, online: false } } };
  sent = installFakeService(
    answers({ [USER]: [blocked, blocked, { json: { user: ayse } }], 'POST /v1/users/a1/unblock': {} }),
  );
  act(() => useAppStore.setState({ blockedUserIds: ['a1'] }));
  await show('a1');
  await settle();
  expect(texts()).toEqual(expect.arrayContaining(['Ayşe', 'Bu kişiyi engelledin']));
  await act(async () => useAppStore.getState().unblockUser('a1'));
  expect(texts()).toContain('Ayşe');
  expect(texts().join()).not.toMatch(/Çevrimdışı|BRONZ|Sv|\b0\b/);
  // Two polls are enough to get past the second short answer and reach the full one.
  await settle(2 * PROFILE_POLL_MS);
  expect(texts()).toEqual(expect.arrayContaining(['Bursa · 31', '7']));
});

test('the photo on the screen stays, even if its owner deletes another one', async () => {
  const photos = ['https://a/1.jpg', 'https://a/2.jpg', 'https://a/3.jpg'];
  const withPhotos = (shown: string[]) => ({ json: { user: { ...ayse, photos: shown } } });
  sent = installFakeService(answers({ [USER]: [withPhotos(photos), withPhotos(photos.slice(1))] }));
  await show('a1');
  await settle();
  // Opens index 1. After the first photo is deleted, index 1 of the new list would be the third
  // photo, so the viewer must still use its old list. The photo never reports that it has loaded,
  // so its five seconds don't start.
  await press('2. fotoğrafı büyüt');
  await settle(4000);
  expect(texts()).toContain('2 fotoğraf');
  const [large] = page.root.findAll(({ props }) => props.onLoad);
  expect(large.props.source).toEqual({ uri: photos[1] });
});

test('a follow whose response was lost counts if the service confirms it', async () => {
  const status = 'GET /v1/users/a1/follow';
  // The follow request gets no usable response, and the second status check then says that it
  // worked. The count becomes 7 + 1 = 8.
  sent = installFakeService(
    answers({ [FOLLOW]: 'cut off', [status]: [{ json: { followed: false } }, { json: { followed: true } }] }),
  );
  await show('a1');
  await settle();
  const before = getCurrentAlert();
  await press('Takip Et');
  await settle();
  expect(texts()).toEqual(expect.arrayContaining(['8', 'Takip']));
  // Compares by identity, because an earlier alert may still be the latest one.
  expect(getCurrentAlert()).toBe(before);
});

// `meanwhile` runs after the confirmation text has appeared and before the screen goes back by
// itself. `steps` is the expected number of calls to `goBack`: 0 if the player has moved on,
// because going back would then close the wrong screen.
test.each([
  ['closes the profile', () => {}, 1],
  ['leaves another screen open', () => Object.assign(screen, { isFocused: false }), 0],
  ["leaves the next player's profile open", () => show('b2'), 0],
])('blocking a player %s', async (_what, meanwhile, steps) => {
  sent = installFakeService(answers({ 'POST /v1/users/a1/block': { json: {} } }));
  await show('a1');
  await settle();
  await press('Diğer seçenekler');
  await press('Engelle');
  await press('Evet, Engelle');
  // A second tap on the confirmation must not send a second request, as the count at the end
  // checks.
  await press('Evet, Engelle');
  await settle(650);
  expect(texts()).toContain('Kullanıcı engellendi');
  await meanwhile();
  await settle(1400);
  expect(navigation.goBack).toHaveBeenCalledTimes(steps);
  expect(useAppStore.getState().blockedUserIds).toEqual(['a1']);
  expect(calls().filter((call) => call.endsWith('/block'))).toHaveLength(1);
});

test('a guest who tries to follow a player is asked to link an account', async () => {
  sent = installFakeService(answers({ 'POST /v1/users/a1/unfollow': { json: { followed: false } } }));
  useAppStore.setState(({ user }) => ({ user: { ...user, isGuest: true } }));
  await show('a1');
  await settle();
  await press('Takip Et');
  // The follow request isn't sent at all. The guest gets the sheet for linking an account instead.
  expect(navigation.navigate).toHaveBeenCalledWith('LoginSheet', expect.objectContaining({ reason: 'link' }));
  expect(calls()).not.toContain(FOLLOW);
});
