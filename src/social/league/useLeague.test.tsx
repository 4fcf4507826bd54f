/*
 * Tests `useLeague` through a component that renders nothing and stores the hook's latest result
 * in `league`. Each test signs in a player, installs the service's answers and then gives the
 * screen focus, which makes the hook load its board. The order matters, because the first load
 * starts as soon as the screen is focused. Time passes through short real waits, a mocked clock or
 * Jest's fake timers, depending on the length needed.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn } from '../../core/service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../../core/service/fakeService';
import type { LeagueEntry } from '../../core/service/socialApi';
import { useAppStore } from '../../core/store';
import type { User } from '../../core/store/records';
import { fakeFocusableScreen } from '../../ui/fakeFocusableScreen';
import { type LeagueState, useLeague } from './useLeague';

const WEEK = 'GET /v1/league?period=week';
const ALL = 'GET /v1/league?period=all';
/**
 * Leaves out `lp`, so `rankLp` has to fall back on other sources for these entries.
 */
const entry = (about: Partial<LeagueEntry> & { id: string }): LeagueEntry => ({
  pos: 1,
  name: about.id,
  avatarUrl: '',
  rank: 'GUMUS',
  isVip: false,
  points: 0,
  wins: 0,
  games: 1,
  isMe: false,
  ...about,
});
/**
 * The week ends 3600 seconds after loading, far beyond the time that passes in these tests, so it
 * never causes a reload by itself.
 */
const board = (...items: LeagueEntry[]): FakeAnswer => ({
  json: { items, me: items.find(({ isMe }) => isMe) ?? null, resetsIn: 3600 },
});

/**
 * Replaced on each render of `Board`. Read it again after every `act`, since a saved copy would
 * keep the old state.
 */
let league: LeagueState;
let renderer: ReactTestRenderer | undefined;
function Board() {
  league = useLeague();
  return null;
}
/**
 * Waits in real time for the fake service to answer. Under fake timers this timeout wouldn't fire
 * by itself, so those tests call `render` directly and advance the clock.
 */
const settle = () => act(async () => void (await new Promise((resolve) => setTimeout(resolve, 5))));
const screen = fakeFocusableScreen();
/**
 * Creates the tree on the first call only. Later calls just switch the focus, so the hook keeps
 * its state.
 */
function render(isFocused: boolean) {
  screen.setFocused(isFocused);
  renderer ??= create(screen.around(<Board />));
}
async function focus(isFocused = true) {
  act(() => render(isFocused));
  await settle();
}
afterEach(() => {
  act(() => renderer?.unmount());
  renderer = undefined;
  jest.restoreAllMocks();
});
/** Number of players so far. Each test signs in a new one, or it would find the cached boards of the tests before. */
let playerCount = 0;
/**
 * Don't pass an `id` in `about`: it would replace the generated one, and the returned id would no
 * longer match the player.
 */
const nextPlayer = (about: Partial<User> = {}) => {
  playerCount += 1;
  fakeSignIn({ id: `u${playerCount}`, ...about });
  return `u${playerCount}`;
};

test('a board younger than a minute is shown without a request, and an older one is replaced', async () => {
  nextPlayer();
  const sent = installFakeService({
    [WEEK]: [board(entry({ id: 'a' })), { ...(board(entry({ id: 'b' })) as object) }],
  });
  await focus();
  const loaded = performance.now();
  // Meanwhile, the phone's clock is set back by an hour, which must not change the age of the board.
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() - 3_600_000);
  // The limit is 60,000 ms. At 59,000 the cached board is still used, and at 61,000 a second
  // request brings 'b'. The margin of a second covers the few milliseconds between loading the
  // board and reading `loaded`.
  for (const [age, requests, first] of [
    [59_000, 1, 'a'],
    [61_000, 2, 'b'],
  ] as const) {
    // Losing and regaining focus makes the hook call `load` again, which then checks the board's
    // age.
    await focus(false);
    jest.spyOn(performance, 'now').mockReturnValue(loaded + age);
    await focus();
    expect([sent.length, league.items[0].id, league.status]).toEqual([requests, first, 'ready']);
  }
});

test('a finished match reloads even a fresh board', async () => {
  nextPlayer({ gamesPlayed: 3 });
  const sent = installFakeService({
    [WEEK]: [board(entry({ id: 'a' })), { ...(board(entry({ id: 'b' })) as object) }],
  });
  await focus();
  // The cached board was requested at 3 matches, so it no longer counts as fresh at 4, however
  // young it is.
  await act(async () => useAppStore.setState(({ user }) => ({ user: { ...user, gamesPlayed: 4 } })));
  await settle();
  expect([sent.length, league.items[0].id]).toEqual([2, 'b']);
});

test("a response for a period that the player has left doesn't change the screen", async () => {
  nextPlayer();
  const sent = installFakeService({
    [WEEK]: board(entry({ id: 'a' })),
    [ALL]: { ...(board(entry({ id: 'b' })) as object), afterMs: 30 },
  });
  await focus();
  act(() => league.setPeriod('all'));
  expect([league.status, league.items]).toEqual(['loading', []]);
  // The weekly board is still fresh, so this sends nothing, but it does make the pending request
  // for 'all' outdated.
  act(() => league.setPeriod('week'));
  await act(async () => void (await new Promise((resolve) => setTimeout(resolve, 50))));
  expect([league.period, league.items[0].id]).toEqual(['week', 'a']);
  // The late response was cached although it wasn't shown, so the board appears at once and the
  // count stays at 2 requests.
  act(() => league.setPeriod('all'));
  expect([league.items[0].id, sent.length]).toEqual(['b', 2]);
});

test("the next player on the phone never sees the previous player's place", async () => {
  const first = nextPlayer();
  installFakeService({
    [WEEK]: [board(entry({ id: first, isMe: true })), { ...(board(entry({ id: 'x' })) as object), afterMs: 20 }],
  });
  await focus();
  expect(league.mine?.id).toBe(first);
  // The cache key contains the player's id, so the first player's board no longer matches even
  // before the new response arrives.
  act(() => void nextPlayer());
  expect([league.mine, league.status]).toEqual([undefined, 'loading']);
  await act(async () => void (await new Promise((resolve) => setTimeout(resolve, 40))));
  expect([league.mine, league.items[0].id]).toEqual([undefined, 'x']);
});

test('a blocked player leaves the board at once, and an open board reloads about every minute', async () => {
  nextPlayer();
  const [a, b, c] = ['a', 'b', 'c'].map((id) => entry({ id }));
  installFakeService({ [WEEK]: [board(a, b, c), board(a, c), board(a)] });
  jest.useFakeTimers();
  await act(async () => render(true));
  const ids = () => league.items.map(({ id }) => id);
  expect(ids()).toEqual(['a', 'b', 'c']);
  // Blocking changes the cache key too, so the list is empty until the board without 'b' has
  // loaded.
  act(() => useAppStore.setState({ blockedUserIds: ['b'] }));
  expect(ids()).toEqual([]);
  await act(() => jest.advanceTimersByTimeAsync(10));
  expect(ids()).toEqual(['a', 'c']);
  // The poll comes after 65 seconds, when the board is past its 60 seconds of freshness, so it
  // sends the third request.
  await act(() => jest.advanceTimersByTimeAsync(66_000));
  jest.useRealTimers();
  expect(ids()).toEqual(['a']);
});

// The order shows each rule: 'floor' has 0 points but is raised to the minimum of its league, the
// player beats 'low' on wins at 310 points each, and 'idle' and the bot get no place despite their
// 9000.
test('if the service has no league, the phone ranks the players it knows', async () => {
  const me = nextPlayer({ name: 'Ada', rank: 'GUMUS', leaguePoints: 310, gamesPlayed: 4, wins: 2 });
  const user = (id: string, about: Partial<User>) => ({ id, rank: 'BRONZ', gamesPlayed: 3, ...about }) as User;
  useAppStore.setState({
    users: [
      user('low', { leaguePoints: 310, wins: 1 }),
      user('floor', { rank: 'ALTIN', leaguePoints: 0 }),
      user('idle', { gamesPlayed: 0, leaguePoints: 9000 }),
      user('bot:1', { leaguePoints: 9000 }),
    ],
  });
  installFakeService({ [WEEK]: { status: 404, json: { error: 'not_found' } } });
  await focus();
  expect(league).toMatchObject({ legacy: true, weekly: false, status: 'ready', mine: { id: me, pos: 2 } });
  expect(league.items.map(({ id }) => id)).toEqual(['floor', me, 'low']);
  expect(league.pts).toEqual({ win: 30, draw: 8, lose: -12 });
});

// A failed request caches nothing, so there is no older board to fall back on and the status
// becomes 'error'.
test('if the first board fails to load, the league reports an error and can be loaded again', async () => {
  nextPlayer({ rank: 'GUMUS', leaguePoints: 350 });
  installFakeService({ [WEEK]: ['offline', board(entry({ id: 'a', points: -12 }), entry({ id: 'me', isMe: true }))] });
  await focus();
  expect([league.status, league.view]).toEqual(['error', undefined]);
  await act(() => league.load('week', true));
  expect(league.status).toBe('ready');
  // The weekly board may contain only the points gained in the week. For the player's own entry, the phone also knows
  // the league points.
  expect(league.items.map(league.rankLp)).toEqual([undefined, 50]);
});

test('a board that is open when the week ends is soon replaced by the new one', async () => {
  nextPlayer();
  jest.useFakeTimers();
  const lastOfWeek = { json: { items: [entry({ id: 'a' })], me: null, resetsIn: 20 } };
  installFakeService({ [WEEK]: [lastOfWeek, board()] });
  await act(async () => render(true));
  await act(() => jest.advanceTimersByTimeAsync(19_000));
  expect(league.items).toHaveLength(1);
  // At 34 seconds the board is younger than a minute and no poll is due, so the reload must come
  // from the week's end at 20 seconds.
  await act(() => jest.advanceTimersByTimeAsync(15_000));
  jest.useRealTimers();
  expect(league.items).toEqual([]);
});
