/*
 * Checks when `useDailyStatus` offers the next daily gift: at local midnight, after the phone
 * wakes, and at the service's midnight. A small component runs the hook and hands its latest
 * result to the test. The tests control the clock with fake timers and imitate waking by calling
 * the recorded `AppState` listeners with 'active'.
 */
import { AppState } from 'react-native';
import { act, create } from 'react-test-renderer';
import { fakeSignIn } from '../core/service/fakePlayer';
import { installFakeService } from '../core/service/fakeService';
import { useAppStore } from '../core/store';
import { DAILY_STATUS_POLL_MS, useDailyStatus } from './useDailyStatus';

jest.mock('../platform/secretStore');

/**
 * Written on each render of `Card`, so changes have to run inside `act` before a test reads it.
 */
let status: ReturnType<typeof useDailyStatus>;
function Card() {
  status = useDailyStatus();
  return null;
}

beforeEach(() => {
  // Months count from 0, so this is 10 March, 23:00 local time. Advancing by 3,600,000 ms lands
  // exactly on midnight.
  jest.useFakeTimers({ now: new Date(2026, 2, 10, 23, 0) });
  installFakeService({});
});
afterEach(() => jest.useRealTimers());

test.each<[string, () => void]>([
  ['at midnight', () => jest.advanceTimersByTime(3_600_000)],
  [
    'after the phone has slept with the app open',
    () => {
      // Changing the system time fires no timers, so only the listeners can tell the hook about
      // the new day.
      jest.setSystemTime(new Date(2026, 2, 11, 8, 0));
      for (const [, listener] of jest.mocked(AppState.addEventListener).mock.calls) listener('active');
    },
  ],
])('offers the next gift %s', (_when, wait) => {
  // Has to come before rendering, because the listeners are looked up in the calls recorded from
  // then on.
  jest.spyOn(AppState, 'addEventListener');
  fakeSignIn({ id: 'u1' });
  useAppStore.setState({ dailyStreak: 2, lastClaimDate: '2026-03-10' });
  let card: ReturnType<typeof create>;
  act(() => {
    card = create(<Card />);
  });
  expect(status).toMatchObject({ claimedToday: true, activeDay: 2 });
  act(wait);
  expect(status).toMatchObject({ claimedToday: false, activeDay: 3 });
  act(() => card.unmount());
});

test("doesn't offer a gift again that was claimed on another phone while this one slept", async () => {
  jest.spyOn(AppState, 'addEventListener');
  fakeSignIn({ id: 'u1' });
  useAppStore.setState({ dailyStreak: 2, lastClaimDate: '2026-03-10' });
  const answer = (streak: number) => ({ json: { streak, claimedToday: true } });
  // The later answer has streak 3 because the gift of 11 March was claimed elsewhere.
  installFakeService({ 'GET /v1/daily/status': [answer(2), answer(3)] });
  let card: ReturnType<typeof create>;
  await act(async () => {
    card = create(<Card />);
    await jest.advanceTimersByTimeAsync(DAILY_STATUS_POLL_MS);
  });
  // Set only the system time, because Android's monotonic clock stops while the phone sleeps.
  jest.setSystemTime(new Date(2026, 2, 11, 8, 0));
  await act(async () => {
    for (const [, listener] of jest.mocked(AppState.addEventListener).mock.calls) listener('active');
    await jest.advanceTimersByTimeAsync(100);
  });
  // Day 3 would be active either way. `claimedToday` is what shows that the service was asked
  // again, since the clock alone would make it false.
  expect(status).toMatchObject({ claimedToday: true, activeDay: 3 });
  act(() => card.unmount());
});

test("offers the next gift at the service's midnight if the player is abroad", async () => {
  fakeSignIn({ id: 'u1' });
  installFakeService({ 'GET /v1/daily/status': { json: { streak: 2, claimedToday: true, resetsIn: 3 * 3600 } } });
  let card: ReturnType<typeof create>;
  await act(async () => {
    card = create(<Card />);
    await jest.advanceTimersByTimeAsync(DAILY_STATUS_POLL_MS);
  });
  // The fixed answer would otherwise keep reporting three hours to go, however much time has
  // passed.
  installFakeService({});
  await act(() => jest.advanceTimersByTimeAsync(2.9 * 3_600_000));
  // Local midnight passed almost two hours ago, yet the gift stays claimed, because the service's
  // day ends three hours after its answer. The next step of 0.2 hours crosses that point.
  expect(status).toMatchObject({ claimedToday: true, activeDay: 2 });
  await act(() => jest.advanceTimersByTimeAsync(0.2 * 3_600_000));
  expect(status).toMatchObject({ claimedToday: false, activeDay: 3 });
  act(() => card.unmount());
});
