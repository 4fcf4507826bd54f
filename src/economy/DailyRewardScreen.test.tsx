/*
 * Runs the daily reward screen against a fake service and a fake clock, to check when a prize is
 * claimed, when it is celebrated and when the shown balance may rise. Most tests call `open`,
 * press buttons by their accessibility label, let time go by with `pass` and read the screen
 * through `texts`. The clock starts at noon on 10 March 2026, so the default last claim was
 * yesterday and a streak of 2 can go on. The cleanup unmounts `screen`, so each test has to mount
 * one.
 */
import { Text } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { dateKey } from '../core/dailyStreak';
import { setPerfMode } from '../core/device';
import { fakeSignIn } from '../core/service/fakePlayer';
import { type FakeAnswer, installFakeService, type SentServiceRequest } from '../core/service/fakeService';
import { useAppStore } from '../core/store';
import { useCoinFx, watchChipChanges } from '../ui/coinFx';
import { DailyRewardScreen } from './DailyRewardScreen';

jest.mock('../platform/secretStore');

const CLAIM = 'POST /v1/daily/claim';
/**
 * `chips` is the new total, not the prize. `open` signs in with 10,000, so this answer means a
 * prize of 25,000.
 */
const paid: FakeAnswer = { json: { chips: 35_000, streak: 3 } };
const navigation = { goBack: jest.fn(), replace: jest.fn() };
let screen: ReactTestRenderer;
let sent: SentServiceRequest[];
let stopWatching: () => void;

beforeEach(() => {
  jest.useFakeTimers({ now: new Date(2026, 2, 10, 12) });
  jest.clearAllMocks();
  // Lets a rising balance start flights here, as the coin layer does in the app. The answer
  // `false` means that the table is never on the screen.
  stopWatching = watchChipChanges(() => false);
});
afterEach(() => {
  // Unmounts first, so the screen doesn't react to the logout, and while the fake timers are still
  // installed, so that its cleanup clears the timers it has set.
  act(() => screen.unmount());
  useAppStore.getState().logout();
  stopWatching();
  jest.useRealTimers();
  setPerfMode('auto');
});

/**
 * An array holds one answer per call, in order. Passing `undefined` for the streak or the date
 * selects the default.
 */
async function open(answer: FakeAnswer | FakeAnswer[], dailyStreak = 2, lastClaimDate = '2026-03-09') {
  sent = installFakeService({ [CLAIM]: answer });
  fakeSignIn({ id: 'u1', chips: 10_000 });
  useAppStore.setState({ dailyStreak, lastClaimDate });
  await act(async () => {
    screen = create(<DailyRewardScreen navigation={navigation} />);
  });
}

/**
 * The async variant also lets promises settle between timers, which the fake answers and the steps
 * that follow them need.
 */
const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
/**
 * Several nested elements can carry the same label, and the first match is the outermost. The
 * handler is called directly, so a missing label makes the test throw.
 */
const press = (label: string) => screen.root.findAllByProps({ accessibilityLabel: label })[0].props.onPress();
/**
 * The bars separate the text elements, so an expectation such as `|3. GÜN|` matches a whole
 * element and not part of a longer one.
 */
const texts = () =>
  screen.root
    .findAllByType(Text)
    .map(({ props }) => [props.children].flat().join(''))
    .join('|');
/**
 * A frozen balance takes precedence over the real one; null means that nothing is held back.
 */
const shownBalance = () => useCoinFx.getState().frozen ?? useAppStore.getState().user.chips;

test.each([
  ['', 0],
  [', even if booking takes 7 seconds', 7000],
  [', even if booking takes 18 seconds', 18_000],
])('claims once after quick taps, and holds the balance until the prize is collected%s', async (_how, afterMs) => {
  // Full effects would slow this test down, because it would have to render each frame of the confetti.
  setPerfMode('lite');
  await open({ ...(paid as object), afterMs });
  // All three presses happen before React renders again, so a button that is merely disabled by
  // the next render wouldn't be enough to prevent a second claim.
  act(() => {
    press('Günlük ödülü al');
    press('Günlük ödülü al');
    press('Sandığı aç');
  });
  await pass(1000);
  await pass(60_000);
  expect(sent.filter(({ call }) => call === CLAIM)).toHaveLength(1);
  expect(texts()).toMatch(/çip bakiyene eklendi!.*Seri 3\/10/);
  // The store already has the new total, while the player still sees the old one.
  expect([useAppStore.getState().user.chips, shownBalance()]).toEqual([35_000, 10_000]);
  act(() => {
    press('Ödülü topla');
    press('Günlük ödül ekranını kapat');
  });
  await pass(200);
  await pass(3000);
  expect(navigation.goBack).toHaveBeenCalledTimes(1);
  expect(useCoinFx.getState().flights).toMatchObject([{ amount: 25_000 }]);
  await pass(3000);
  expect(shownBalance()).toBe(35_000);
});

test('celebrates a prize once the service has booked it, and lets the player claim again if that fails', async () => {
  await open([
    { status: 503, afterMs: 4000 },
    { ...(paid as object), afterMs: 2000 },
  ]);
  act(() => press('Günlük ödülü al'));
  // The failure arrives after 4 seconds, so at 3 the chest must still be opening and at 5 the
  // error must show.
  await pass(3000);
  expect(texts()).toContain('AÇILIYOR…');
  await pass(2000);
  expect(texts()).toMatch(/Bağlantı kurulamadı. Tekrar dene.*Seri 2\/10.*ÖDÜLÜ AL/);
  expect(useCoinFx.getState().frozen).toBeNull();
  act(() => press('Günlük ödülü al'));
  await pass(1000);
  expect(texts()).toContain('AÇILIYOR…');
  await pass(2000);
  expect(texts()).toContain('çip bakiyene eklendi!');
  expect(useAppStore.getState()).toMatchObject({ lastClaimDate: dateKey(), user: { chips: 35_000 } });
});

test.each([
  ['whose date is a day ahead', undefined, undefined],
  ["that doesn't know yet of a claim on another phone", 0, ''],
])('celebrates no second prize on a phone %s', async (_which, dailyStreak, lastClaimDate) => {
  // The balance stays at 10,000, so the claim has brought nothing and there is nothing to
  // celebrate.
  await open({ json: { chips: 10_000, streak: 2 } }, dailyStreak, lastClaimDate);
  act(() => press('Günlük ödülü al'));
  await pass(1000);
  expect(texts()).toMatch(/Bugünkü ödülünü aldın.*Seri 2\/10/);
  expect(useCoinFx.getState().frozen).toBeNull();
});

test("celebrates the day that the service has paid, even if the phone didn't know the streak", async () => {
  // Without effects, the amount appears at once.
  setPerfMode('lite');
  await open(paid, 0, '');
  // The phone expects day 1. The service then answers with streak 3 and 25,000 more chips, and the
  // celebration must follow that answer.
  expect(texts()).toContain('|1. GÜN|+10K|');
  act(() => press('Günlük ödülü al'));
  await pass(1000);
  await pass(1000);
  expect(texts()).toContain('|3. GÜN|+25.000|çip bakiyene eklendi!|');
});

test('celebrates a booked prize at the next press if both responses about it were lost', async () => {
  await open(['offline', { json: { chips: 35_000, streak: 3 } }]);
  act(() => press('Günlük ödülü al'));
  await pass(1000);
  expect(texts()).toContain('Bağlantı kurulamadı. Tekrar dene.');
  // The connection is back, and the balance arrives before the player presses again.
  act(() => useAppStore.getState().applyPurchaseBalance(35_000));
  // The balance is already 35,000 at this press, so the second answer doesn't raise it. The prize
  // must be recognised all the same.
  act(() => press('Günlük ödülü al'));
  await pass(1000);
  expect(texts()).toMatch(/çip bakiyene eklendi!.*Seri 3\/10/);
});

test('celebrates a prize even if an older balance arrives while it is being booked', async () => {
  await open({ ...(paid as object), afterMs: 3000 });
  act(() => press('Günlük ödülü al'));
  await pass(1000);
  useAppStore.getState().applyPurchaseBalance(10_000);
  installFakeService({ 'GET /v1/me': { json: { user: { id: 'u1', chips: 35_000 } }, afterMs: 2000 } });
  // Now 4 seconds after the press: the claim was due at 3, but the balance request takes 2 more,
  // so the prize may show only after the next wait.
  await pass(3000);
  expect(texts()).toContain('AÇILIYOR…');
  await pass(2000);
  expect(texts()).toContain('çip bakiyene eklendi!');
});

test("lets the player leave the chest while the service doesn't respond", async () => {
  await open('silent');
  act(() => press('Günlük ödülü al'));
  await pass(1000);
  act(() => press('Günlük ödül ekranını kapat'));
  await pass(300);
  expect(navigation.goBack).toHaveBeenCalledTimes(1);
  await pass(60_000);
  // The claim was never confirmed, so the phone must not count the day as claimed.
  expect(useAppStore.getState()).toMatchObject({ dailyStreak: 2, lastClaimDate: '2026-03-09' });
});

test('keeps the prize and releases the balance if the player leaves while the chest opens', async () => {
  await open(paid);
  act(() => press('Günlük ödülü al'));
  await pass(200);
  act(() => screen.unmount());
  await pass(5000);
  // Fails if the prize is lost and also if the balance stays frozen, since a frozen value would be
  // returned first.
  expect(shownBalance()).toBe(35_000);
});

test("counts down to the service's midnight if the player is abroad", async () => {
  sent = installFakeService({ 'GET /v1/daily/status': { json: { streak: 3, claimedToday: true, resetsIn: 36_000 } } });
  fakeSignIn({ id: 'u1' });
  await act(async () => {
    screen = create(<DailyRewardScreen navigation={navigation} />);
  });
  // The phone itself is 12 hours from midnight, but the service says 10. After two minutes a
  // single answer would have run down to 9:58, so 9:59 or more shows that the status was fetched
  // again.
  await pass(120_000);
  expect(texts()).toMatch(/Yeni ödül (10:00:00|9:59:\d\d) sonra/);
  // The phone's clock is changed, and the service can't be reached.
  installFakeService({});
  // One hour before the phone's midnight. The countdown must carry on from the last answer instead
  // of following the changed clock.
  jest.setSystemTime(new Date(2026, 2, 9, 23));
  await pass(60_000);
  expect(texts()).toMatch(/Yeni ödül 9:5[89]:\d\d sonra/);
});

test("offers the next prize within seconds of the service's midnight", async () => {
  const status = (claimedToday: boolean, resetsIn: number) => ({ json: { streak: 3, claimedToday, resetsIn } });
  installFakeService({ 'GET /v1/daily/status': [status(true, 15), status(false, 86_400)] });
  fakeSignIn({ id: 'u1' });
  await act(async () => {
    screen = create(<DailyRewardScreen navigation={navigation} />);
  });
  expect(texts()).toContain('Yeni ödül 00:15 sonra');
  await pass(16_000);
  expect(texts()).toContain('Bugünkü ödülün hazır!');
});

test('still shows a won prize after midnight', async () => {
  await open(paid);
  // Ten seconds before midnight, so the 20 seconds below carry the open prize into the next day.
  jest.setSystemTime(new Date(2026, 2, 10, 23, 59, 50));
  act(() => press('Günlük ödülü al'));
  await pass(20_000);
  expect(texts()).toContain('çip bakiyene eklendi!');
});

test('asks a player without a session to sign in', async () => {
  await open(paid);
  // The session ends only after the screen has opened, so it's the press that has to notice it,
  // before any claim is sent.
  useAppStore.setState({ isAuthenticated: false });
  act(() => press('Günlük ödülü al'));
  expect(navigation.replace).toHaveBeenCalledWith('LoginSheet');
  expect(sent.filter(({ call }) => call === CLAIM)).toEqual([]);
});
