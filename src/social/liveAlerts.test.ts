/*
 * Runs startLiveAlerts against a fake service and a fake clock, and checks which requests go out
 * and what reaches the store. Each test installs its answers, starts the polls and then moves the
 * clock with `wait`. The first pass comes at 0 ms and the next ones follow every LIVE_POLL_MS.
 * `stop` is shared, so that afterEach can end the polls of the test that has just run.
 */
import { openTable, signedIn } from '../core/fakePlayer';
import { type FakeAnswer, fakeService, type SentRequest } from '../core/fakeService';
import { useAppStore } from '../core/store';
import { navigationRef } from '../ui/navigation';
import { LIVE_POLL_MS, startLiveAlerts } from './liveAlerts';

jest.mock('../platform/secretStore');
jest.mock('../ui/navigation', () => ({
  navigationRef: { isReady: () => true, getCurrentRoute: jest.fn(() => ({ name: 'Main' })) },
}));

const TABLES = 'GET /v1/tables?games=okey101,okey,renk,pisti,batak,tavla,gece,ciz,casus';
const json = (body: object): FakeAnswer => ({ json: body });
const chat = (lastMessage: string, more = {}) =>
  json({ threads: [{ id: 'c:1', user: { id: 'u2' }, lastMessage, updatedAt: '1', ...more }] });
const state = () => useAppStore.getState();
/**
 * The async variant also lets promises settle between timers. A pass awaits its answers, so it
 * couldn't finish if only the timers were moved.
 */
const wait = (ms: number) => jest.advanceTimersByTimeAsync(ms);
const count = (sent: SentRequest[], wanted: string) => sent.filter(({ call }) => call === wanted).length;

let stop = () => {};
beforeEach(() => {
  jest.useFakeTimers();
  signedIn({ id: 'u1' });
});
afterEach(async () => {
  stop();
  await wait(30_000);
  jest.useRealTimers();
});

test('the lists catch up, and a pass that brings nothing new draws nothing', async () => {
  const lobbyTable = openTable({ id: 'own' });
  useAppStore.setState({ lobbyTable });
  fakeService({
    'GET /v1/online': json({ online: 40 }),
    'GET /v1/chats': chat('selam'),
    'GET /v1/notifications': json({ notifications: [{ id: 1, read: false }] }),
    [TABLES]: json({
      tables: [
        { id: 'a', players: [{ id: 'x' }] },
        { id: 'b', players: [{ id: 'y' }], status: 'playing' },
        { id: 'c', players: [] },
      ],
    }),
  });
  stop = startLiveAlerts();
  await wait(0);
  expect(state()).toMatchObject({ onlineCount: 40, threads: [{ id: 'c:1' }], notifications: [{ id: '1' }] });
  // The player's own table comes from lobbyTable, not from the answer. Of the listed ones, b is
  // already playing and c has nobody at it, so only a is added.
  expect(state().tables.map(({ id }) => id)).toEqual(['own', 'a']);

  const before = state();
  await wait(3 * LIVE_POLL_MS);
  expect(state()).toBe(before);
});

test('a gift and a decided picture bring the new record of the player, once each', async () => {
  const sent = fakeService({
    'GET /v1/me': json({ user: { id: 'u1', chips: 77 } }),
    'GET /v1/chats': [
      chat('HEDİYE gönderdi'),
      chat('selam'),
      chat('Elif HEDİYE gönderdi'),
      chat('Hediye', { mine: true }),
    ],
    'GET /v1/notifications': [
      json({}),
      json({}),
      json({}),
      json({}),
      json({ notifications: [{ id: 1, kind: 'photo' }] }),
    ],
  });
  stop = startLiveAlerts();
  // Stops at 5999 ms, after the passes at 0 and 3000. The gift in the first answer was there from
  // the start, and "selam" is no gift. The third answer, at 6000, causes the first reload; the
  // photo notice, in the fifth at 12,000, causes the second.
  await wait(2 * LIVE_POLL_MS - 1);
  expect(count(sent, 'GET /v1/me')).toBe(0);
  await wait(LIVE_POLL_MS);
  expect(count(sent, 'GET /v1/me')).toBe(1);
  expect(state().user.chips).toBe(77);
  await wait(5 * LIVE_POLL_MS);
  expect(count(sent, 'GET /v1/me')).toBe(2);
});

test('the chat on screen is read on every pass', async () => {
  jest.mocked(navigationRef.getCurrentRoute).mockReturnValue({ key: 'k', name: 'Chat', params: { threadId: 'c:1' } });
  const sent = fakeService({ 'GET /v1/chats': chat('selam') });
  stop = startLiveAlerts();
  await wait(LIVE_POLL_MS);
  expect(count(sent, 'GET /v1/chats/c%3A1/messages')).toBe(2);
});

test('a slow answer is waited for, and dropped when the player has left', async () => {
  // The answer takes 7500 ms, so it is still on its way at the ticks of 3000 and 6000, and arrives
  // after the logout.
  const slow: FakeAnswer = { json: { online: 9 }, afterMs: 2.5 * LIVE_POLL_MS };
  const sent = fakeService({ 'GET /v1/online': slow });
  stop = startLiveAlerts();
  await wait(2 * LIVE_POLL_MS);
  expect(count(sent, 'GET /v1/online')).toBe(1);
  state().logout();
  await wait(10 * LIVE_POLL_MS);
  expect(count(sent, 'GET /v1/online')).toBe(1);
  expect(state().onlineCount).toBe(0);
});
