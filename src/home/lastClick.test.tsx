/*
 * Runs `useLastClickGameRound` in a focusable screen against scripted service answers and fake
 * timers. Each test lists answers by request, shows the card, then moves the clock by poll
 * intervals of 3000 ms or touches the card. The results are read from the latest hook value, the
 * store, the `onWin` mock and the alert spy.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { AppAlert } from '../core/alert';
import { fakeSignIn } from '../core/service/fakePlayer';
import { type FakeAnswer, installFakeService, type SentServiceRequest } from '../core/service/fakeService';
import { useAppStore } from '../core/store';
import { coinFx } from '../ui/coinFx';
import { fakeFocusableScreen } from '../ui/fakeFocusableScreen';
import { useLastClickGameRound } from './lastClick';

jest.mock('../platform/secretStore');

const STATUS = 'GET /v1/last-click/status';
const CLAIM = 'POST /v1/last-click/claim';
const me = { id: 'u1', name: 'Ayşe' };
const other = { id: 'u2', name: 'Can' };
/**
 * `endsAt` serves just as the round's id here, so '1' and '2' are enough. `more` is spread last
 * and can override any default.
 */
const round = (endsAt: string, more: object = {}): FakeAnswer => ({
  json: { secsLeft: 60, roundSecs: 120, prizeChips: 1000, endsAt, cooldownLeft: 0, ...more },
});

const navigation = { navigate: jest.fn() };
const onWin = jest.fn();
let card: ReturnType<typeof useLastClickGameRound>;
let screen: ReactTestRenderer;

const feed = fakeFocusableScreen();
/**
 * Renders nothing, but stores the hook's result on each render. Tests must read `card` again after
 * an update, because an older result keeps its old round.
 */
function Card() {
  card = useLastClickGameRound({ navigation, onWin });
  return null;
}

const wait = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
const countRequests = (sent: SentServiceRequest[], wantedCall: string) =>
  sent.filter(({ call }) => call === wantedCall).length;

async function showCard(answers: Record<string, FakeAnswer | FakeAnswer[]>) {
  // The player signs in with 10,000 chips, so 11,000 shows one balance refresh and 12,000 a second
  // one.
  const balances = [11_000, 12_000].map((chips) => ({ json: { user: { ...me, chips } } }));
  const sent = installFakeService({ 'GET /v1/me': balances, ...answers });
  await act(async () => {
    screen = create(feed.around(<Card />));
  });
  // Lets the first poll's answer arrive before the test goes on.
  await wait(0);
  return sent;
}

beforeEach(() => {
  jest.useFakeTimers();
  fakeSignIn({ id: 'u1', chips: 10_000 });
  onWin.mockClear();
  jest.spyOn(AppAlert, 'alert').mockClear().mockImplementation();
});
afterEach(() => {
  coinFx.release();
  act(() => screen.unmount());
  jest.useRealTimers();
});

test('announces a won round once, and no round that was won before the card was shown', async () => {
  const won = { lastWinner: me };
  await showCard({
    [STATUS]: [round('1', won), round('1', won), round('2', won), round('2', won), round('3', { lastWinner: other })],
  });
  await wait(3000);
  expect(onWin).not.toHaveBeenCalled();
  // The balance includes the prize, although the round wasn't announced.
  expect(useAppStore.getState().user.chips).toBe(11_000);
  // The poll at 6 s brings round 2, which is announced. The one at 9 s repeats its id and is
  // ignored, and round 3 has another winner.
  await wait(10_000);
  expect(onWin.mock.calls).toEqual([[{ title: 'Son dokunuş senindi!', amount: 1000 }]]);
  expect(useAppStore.getState().user.chips).toBe(12_000);
});

test('announces a round that the player has won, even if only their next touch reveals it', async () => {
  await showCard({
    [STATUS]: round('1', { holder: me }),
    [CLAIM]: round('2', { lastWinner: me, holder: me, cooldownLeft: 20 }),
  });
  act(() => card.touch());
  await wait(0);
  expect(onWin).toHaveBeenCalledTimes(1);
});

test('sends one touch for a double tap and shows no error', async () => {
  const sent = await showCard({
    [STATUS]: round('1'),
    [CLAIM]: [
      { ...(round('1', { holder: me, cooldownLeft: 20 }) as object), afterMs: 200 },
      { status: 429, json: { error: 'cooldown' } },
    ],
  });
  act(() => {
    card.touch();
    card.touch();
  });
  await wait(300);
  // This touch isn't sent, because the cooldown is running by now.
  act(() => card.touch());
  await wait(0);
  expect(countRequests(sent, CLAIM)).toBe(1);
  expect(card.round.holder?.name).toBe('Ayşe');
  expect(AppAlert.alert).not.toHaveBeenCalled();
});

test.each<[string, FakeAnswer, object, number]>([
  ['shows no error if only the response is lost', 'offline', { holder: me, cooldownLeft: 20 }, 0],
  ['shows an error for a touch that never arrived', 'offline', {}, 1],
  ['shows an error for a refused touch', { status: 429, json: { error: 'cooldown' } }, { cooldownLeft: 12 }, 1],
])('%s', async (_fate, claim, after, alerts) => {
  // The second status answers the check that follows a failed claim. A running cooldown of 20
  // means the lost touch counted, so no alert appears. A refusal shows one even with 12 seconds
  // left.
  await showCard({ [STATUS]: [round('1'), round('1', after)], [CLAIM]: claim });
  act(() => card.touch());
  await wait(0);
  expect(AppAlert.alert).toHaveBeenCalledTimes(alerts);
});

test('shows a round as live only while the service responds', async () => {
  await showCard({ [STATUS]: ['offline', round('1'), 'offline', round('1')] });
  const isLiveAfterPolls = [card.isLive];
  for (let poll = 1; poll < 4; poll += 1) {
    await wait(3000);
    isLiveAfterPolls.push(card.isLive);
  }
  expect(isLiveAfterPolls).toEqual([false, true, false, true]);
});

test('ignores a refusal that arrives after the player has signed out', async () => {
  const refused = { status: 401, json: { error: 'unauthorized' }, afterMs: 100 };
  await showCard({ [STATUS]: round('1'), [CLAIM]: refused });
  act(() => card.touch());
  // Signs out while the refusal is still 100 ms away, so it arrives in the next wait.
  await act(async () => useAppStore.getState().logout());
  await wait(200);
  expect(AppAlert.alert).not.toHaveBeenCalled();
});

test('keeps the same round object when a poll brings nothing new', async () => {
  // After 3 s, 57 seconds left give the same end time as 60 did before, so the merge returns the
  // current object.
  await showCard({ [STATUS]: [round('1', { holder: other }), round('1', { holder: other, secsLeft: 57 })] });
  const before = card.round;
  await wait(3000);
  expect(card.round).toBe(before);
});
