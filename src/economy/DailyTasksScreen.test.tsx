/*
 * Runs the real tasks screen against the app's store, with a fake service and fake timers. Each
 * test starts with a signed-in player holding 10,000 chips and one finished task worth 1,500, then
 * checks the balance and the Turkish texts on screen. Tests that involve a notice put it into the
 * store after the screen has mounted, and the routes passed to the fake service decide whether
 * marking it as read succeeds.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { AppAlert } from '../core/alert';
import { fakeSignIn } from '../core/service/fakePlayer';
import { installFakeService } from '../core/service/fakeService';
import { useAppStore } from '../core/store';
import { mapNotice } from '../core/store/records';
import { DailyTasksScreen } from './DailyTasksScreen';

// Jest hoists this call above the imports, so the modules of the screen already load with the
// mock.
jest.mock('../platform/secretStore');

const navigation = { goBack: jest.fn(), replace: jest.fn() };
/**
 * Reads the store anew at each call, so it gives the balance after a claim and not one captured
 * earlier.
 */
const chips = () => useAppStore.getState().user.chips;
let screen: ReactTestRenderer;

const open = () =>
  act(() => {
    screen = create(<DailyTasksScreen navigation={navigation} />);
  });

/** Each test has a player of its own, who hasn't collected anything yet. */
let players = 0;
beforeEach(() => {
  // Must precede `open`, so that the timers of the mounted screen are fake ones too.
  jest.useFakeTimers();
  players += 1;
  fakeSignIn({ id: `u${players}`, chips: 10_000 });
  installFakeService({});
  open();
});
afterEach(() => {
  // Unmounts while the timers are still fake, so that the effects clear them with the matching
  // functions.
  act(() => screen.unmount());
  jest.useRealTimers();
});

/**
 * Only a finished, uncollected task has a button with this label, so this throws if no reward is
 * on offer. Several nested elements can carry the label, hence the first match. The handler reads
 * the touch position from the event.
 */
const tap = () =>
  screen.root
    .findAllByProps({ accessibilityLabel: '3 kişiye mesaj at: 1.5K çip al' })[0]
    .props.onPress({ nativeEvent: { pageX: 300, pageY: 400 } });
/**
 * The 10 ms let the promises of the claim settle, yet are far too short for the message about the
 * reward to disappear.
 */
const take = async () => {
  tap();
  await jest.advanceTimersByTimeAsync(10);
};
const READ = 'POST /v1/notifications/read';

// The second tap comes before the first has been awaited. A double payment would give 13,000
// instead of 11,500.
test('collects a reward only once after a double tap', async () => {
  await act(async () => {
    tap();
    await take();
  });
  expect(chips()).toBe(11_500);
  expect(screen.root.findAllByProps({ children: 'Ödül alındı' })).not.toEqual([]);
});

// Mounting the screen again shows that the collected state outlives the component. Two days then
// pay 10,000 + 2 × 1,500.
test('offers a collected reward again only on the next day', async () => {
  await act(take);
  act(() => screen.unmount());
  open();
  expect(screen.root.findAllByProps({ children: 'Ödül alındı' })).not.toEqual([]);
  act(() => screen.unmount());
  jest.setSystemTime(Date.now() + 24 * 3_600_000);
  open();
  await act(take);
  expect(chips()).toBe(13_000);
});

test("resets the tasks at midnight, and pays no second reward for the previous day's notice", async () => {
  // Ten seconds before local midnight, so the 30 seconds further down carry the open screen into
  // the next day without a new mount.
  jest.setSystemTime(new Date(2026, 2, 10, 23, 59, 50));
  const createdAt = new Date().toISOString();
  act(() =>
    useAppStore.setState({ notifications: [mapNotice({ id: `n${players}`, screen: 'DailyTasks', createdAt })] }),
  );
  const offers = () => screen.root.findAllByProps({ children: 'Al' }).length > 0;
  expect(offers()).toBe(true);
  installFakeService({ [READ]: {} });
  await act(take);
  expect(screen.root.findAllByProps({ children: 'Ödül alındı' })).not.toEqual([]);
  await act(() => jest.advanceTimersByTimeAsync(30_000));
  expect(screen.root.findAllByProps({ children: 'Ödül alındı' })).toEqual([]);
  expect(screen.root.findAllByProps({ children: '0/5 tamamlandı' })).not.toEqual([]);
  expect(offers()).toBe(false);
});

test("still pays yesterday's reward to a player who finds its notice in the morning", async () => {
  // Thirty hours is longer than any day, so the notice falls on an earlier date whatever time the
  // test runs.
  const createdAt = new Date(Date.now() - 30 * 3_600_000).toISOString();
  act(() =>
    useAppStore.setState({ notifications: [mapNotice({ id: `n${players}`, screen: 'DailyTasks', createdAt })] }),
  );
  installFakeService({ [READ]: {} });
  await act(take);
  expect(chips()).toBe(11_500);
});

test('pays a reward only if the service can mark its notice as read', async () => {
  const alert = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});
  const id = `n${players}`;
  act(() => useAppStore.setState({ notifications: [mapNotice({ id, screen: 'DailyTasks' })] }));
  // Without the read route the request fails, so there must be an alert but neither chips nor a
  // message. The same reward can then still be collected once the route exists.
  installFakeService({});
  await act(take);
  const won = () => screen.root.findAllByProps({ children: '+1.5K çip kazandın!' }).length > 0;
  expect([chips(), won(), alert.mock.calls.map(([title]) => title)]).toEqual([10_000, false, ['Ödül alınamadı']]);

  const sent = installFakeService({ [READ]: {} });
  await act(take);
  expect([chips(), won(), sent[0].body]).toEqual([11_500, true, { ids: [id] }]);
});

test('shows a reward as collected if its notice has already been read', () => {
  act(() => useAppStore.setState({ notifications: [mapNotice({ id: 'n', screen: 'DailyTasks', read: true })] }));
  expect(screen.root.findAllByProps({ children: 'Ödül alındı' })).not.toEqual([]);
});

test('pays for the unread notices of two days one after the other, and shows only the finished task as collected', async () => {
  const daysAgo = (days: number) => new Date(Date.now() - days * 24 * 3_600_000).toISOString();
  // Today's notice comes first, and the requests are expected in that order, one notice each.
  const notices = [0, 1].map((days) => ({ id: `n${players}-${days}`, screen: 'DailyTasks', createdAt: daysAgo(days) }));
  act(() => useAppStore.setState({ notifications: notices.map(mapNotice) }));
  const sent = installFakeService({ [READ]: {} });
  await act(take);
  await act(take);
  // Drops requests without a body, so only those that mark notices remain.
  const paid = sent.flatMap(({ body }) => body ?? []);
  expect([paid, chips()]).toEqual([notices.map(({ id }) => ({ ids: [id] })), 13_000]);
  const words = JSON.stringify(screen.toJSON()).match(/Ödül alındı|Devam et/g);
  expect(words).toEqual(['Devam et', 'Ödül alındı', 'Devam et', 'Devam et', 'Devam et']);
});

test("doesn't add a reward that the balance already includes", async () => {
  // The service's balance replaces the local 11,500, so a reward it already counts isn't shown
  // twice.
  installFakeService({ 'GET /v1/me': { json: { user: { id: `u${players}`, chips: 10_000 } } } });
  await act(take);
  expect(chips()).toBe(10_000);
});

test('collects nothing without a session, and asks the player to sign in', async () => {
  useAppStore.setState({ isAuthenticated: false });
  await act(take);
  expect(chips()).toBe(10_000);
  expect(navigation.replace).toHaveBeenCalledWith('LoginSheet');
});
