import { Text } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { dateKey } from '../core/dailyStreak';
import { setPerfMode } from '../core/device';
import { signedIn } from '../core/service/fakePlayer';
import { type FakeAnswer, fakeService, type SentRequest } from '../core/service/fakeService';
import { useAppStore } from '../core/store';
import { useCoinFx, watchChipChanges } from '../ui/coinFx';
import { DailyRewardScreen } from './DailyRewardScreen';

jest.mock('../platform/secretStore');

const CLAIM = 'POST /v1/daily/claim';
const paid: FakeAnswer = { json: { chips: 35_000, streak: 3 } };
const navigation = { goBack: jest.fn(), replace: jest.fn() };
let screen: ReactTestRenderer;
let sent: SentRequest[];
let stopWatching: () => void;

beforeEach(() => {
  jest.useFakeTimers({ now: new Date(2026, 2, 10, 12) });
  jest.clearAllMocks();
  stopWatching = watchChipChanges(() => false);
});
afterEach(() => {
  act(() => screen.unmount());
  useAppStore.getState().logout();
  stopWatching();
  jest.useRealTimers();
  setPerfMode('auto');
});

async function open(answer: FakeAnswer | FakeAnswer[], dailyStreak = 2, lastClaimDate = '2026-03-09') {
  sent = fakeService({ [CLAIM]: answer });
  signedIn({ id: 'u1', chips: 10_000 });
  useAppStore.setState({ dailyStreak, lastClaimDate });
  await act(async () => {
    screen = create(<DailyRewardScreen navigation={navigation} />);
  });
}

const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
const press = (label: string) => screen.root.findAllByProps({ accessibilityLabel: label })[0].props.onPress();
const texts = () =>
  screen.root
    .findAllByType(Text)
    .map(({ props }) => [props.children].flat().join(''))
    .join('|');
const shownBalance = () => useCoinFx.getState().frozen ?? useAppStore.getState().user.chips;

test.each([
  ['', 0],
  [', however long its booking takes', 7000],
  [', also on the worst of lines', 18_000],
])(
  'a hurried player claims once, and the balance waits until the prize is collected, once%s',
  async (_how, afterMs) => {
    // Of a minute with an open chest, decoration would draw every frame.
    setPerfMode('lite');
    await open({ ...(paid as object), afterMs });
    act(() => {
      press('Günlük ödülü al');
      press('Günlük ödülü al');
      press('Sandığı aç');
    });
    await pass(1000);
    await pass(60_000);
    expect(sent.filter(({ call }) => call === CLAIM)).toHaveLength(1);
    expect(texts()).toMatch(/çip bakiyene eklendi!.*Seri 3\/10/);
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
  },
);

test('a prize is celebrated once the service has booked it; one that it could not book can be claimed again', async () => {
  await open([
    { status: 503, afterMs: 4000 },
    { ...(paid as object), afterMs: 2000 },
  ]);
  act(() => press('Günlük ödülü al'));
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
  ['whose calendar is a day ahead', undefined, undefined],
  ['that has not heard yet of a claim on another one', 0, ''],
])('a phone %s celebrates nothing, for nothing came', async (_which, dailyStreak, lastClaimDate) => {
  await open({ json: { chips: 10_000, streak: 2 } }, dailyStreak, lastClaimDate);
  act(() => press('Günlük ödülü al'));
  await pass(1000);
  expect(texts()).toMatch(/Bugünkü ödülünü aldın.*Seri 2\/10/);
  expect(useCoinFx.getState().frozen).toBeNull();
});

test('a prize that was booked while both answers about it got lost is celebrated at the next press', async () => {
  await open(['offline', { json: { chips: 35_000, streak: 3 } }]);
  act(() => press('Günlük ödülü al'));
  await pass(1000);
  expect(texts()).toContain('Bağlantı kurulamadı. Tekrar dene.');
  // The line is back, and the balance comes before the player has pressed again.
  act(() => useAppStore.getState().applyPurchaseBalance(35_000));
  act(() => press('Günlük ödülü al'));
  await pass(1000);
  expect(texts()).toMatch(/çip bakiyene eklendi!.*Seri 3\/10/);
});

test('a prize is celebrated also when an older balance comes in while it is booked', async () => {
  await open({ ...(paid as object), afterMs: 3000 });
  act(() => press('Günlük ödülü al'));
  await pass(1000);
  useAppStore.getState().applyPurchaseBalance(10_000);
  fakeService({ 'GET /v1/me': { json: { user: { id: 'u1', chips: 35_000 } }, afterMs: 2000 } });
  await pass(3000);
  expect(texts()).toContain('AÇILIYOR…');
  await pass(2000);
  expect(texts()).toContain('çip bakiyene eklendi!');
});

test('nobody is kept at a chest that a silent line holds up', async () => {
  await open('silent');
  act(() => press('Günlük ödülü al'));
  await pass(1000);
  act(() => press('Günlük ödül ekranını kapat'));
  await pass(300);
  expect(navigation.goBack).toHaveBeenCalledTimes(1);
  await pass(60_000);
  expect(useAppStore.getState()).toMatchObject({ dailyStreak: 2, lastClaimDate: '2026-03-09' });
});

test('whoever goes back while the chest opens keeps the prize, and the balance is let go', async () => {
  await open(paid);
  act(() => press('Günlük ödülü al'));
  await pass(200);
  act(() => screen.unmount());
  await pass(5000);
  expect(shownBalance()).toBe(35_000);
});

test('abroad, the next prize comes when the day ends at the service, not at the phone’s midnight', async () => {
  sent = fakeService({ 'GET /v1/daily/status': { json: { streak: 3, claimedToday: true, resetsIn: 36_000 } } });
  signedIn({ id: 'u1' });
  await act(async () => {
    screen = create(<DailyRewardScreen navigation={navigation} />);
  });
  await pass(120_000);
  expect(texts()).toMatch(/Yeni ödül (10:00:00|9:59:\d\d) sonra/);
  // The phone's clock is set, and the service can't be reached.
  fakeService({});
  jest.setSystemTime(new Date(2026, 2, 9, 23));
  await pass(60_000);
  expect(texts()).toMatch(/Yeni ödül 9:5[89]:\d\d sonra/);
});

test('whoever waits for the service’s new day gets its prize within seconds', async () => {
  const status = (claimedToday: boolean, resetsIn: number) => ({ json: { streak: 3, claimedToday, resetsIn } });
  fakeService({ 'GET /v1/daily/status': [status(true, 15), status(false, 86_400)] });
  signedIn({ id: 'u1' });
  // The last look of the test before is long ago.
  await pass(600_000);
  await act(async () => {
    screen = create(<DailyRewardScreen navigation={navigation} />);
  });
  expect(texts()).toContain('Yeni ödül 00:15 sonra');
  await pass(16_000);
  expect(texts()).toContain('Bugünkü ödülün hazır!');
});

test('a prize that is still on the screen at midnight stays won', async () => {
  await open(paid);
  jest.setSystemTime(new Date(2026, 2, 10, 23, 59, 50));
  act(() => press('Günlük ödülü al'));
  await pass(20_000);
  expect(texts()).toContain('çip bakiyene eklendi!');
});

test('a guest without a session is asked to sign in', async () => {
  await open(paid);
  useAppStore.setState({ isAuthenticated: false });
  act(() => press('Günlük ödülü al'));
  expect(navigation.replace).toHaveBeenCalledWith('LoginSheet');
  expect(sent.filter(({ call }) => call === CLAIM)).toEqual([]);
});
