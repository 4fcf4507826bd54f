/*
 * Tests the store's actions for the signed-in player, and the blocks, chats and notices that
 * depend on the sign-in, against a fake service. Player u1 signs in before each test. Many tests
 * then install the service's answers, call an action, and check the state at once and again after
 * `settle` has let the answers in. Where timing matters, a test keeps a response receiver and
 * calls it late, or changes the player while an answer is on its way. All of them use the same
 * `useAppStore`.
 */
import { dateKey, resolveDailyStatus } from '../dailyStreak';
import { fakeSignIn, fakeTable } from '../service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../service/fakeService';
import { getAccessToken } from '../service/http';
import { loadSession } from '../service/session';
import { useAppStore } from '../store';
import { blockedPlayersResponseReceiver, sendPendingPlayerBlocks } from './blocking';
import { chatsResponseReceiver, deleteChat } from './chats/chatList';
import { dailyStatusResponseReceiver } from './dailyStatus';
import { clearNotices, markAllNoticesRead, noticesResponseReceiver } from './noticeList';
import { mapUser } from './records';

jest.mock('../../platform/secretStore');

const state = () => useAppStore.getState();
const settle = () => new Promise((resolve) => setTimeout(resolve, 0));
const yesterday = () => dateKey(new Date(Date.now() - 86_400_000));

beforeEach(() => fakeSignIn({ id: 'u1', chips: 5000, xp: 40, level: 4, rank: 'GUMUS' }));

// The first row shows what outlives a record that has only an id: the balance and the points do,
// whereas the name and the level fall back to their defaults, so level 4 becomes 1.
test.each([
  ['without a balance keeps the old one', { id: 'u1' }, { chips: 5000, xp: 40, name: 'Oyuncu', level: 1 }],
  ['with an invalid balance keeps the old one', { id: 'u1', chips: 'çok' }, { chips: 5000 }],
  ['can have its balance as text', { id: 'u1', chips: '1200' }, { chips: 1200 }],
  ["of another player doesn't keep the old points", { id: 'u2' }, { xp: 0, isGuest: false }],
  ['without an id is still applied', {}, { id: 'me', online: true }],
])('a record %s', (_rule, record, expected) => {
  state().applyRemoteUser(record);
  expect(state().user).toMatchObject(expected);
});

test('features depend on their switch, the level and the league', () => {
  const isOn = (enabled: boolean, minLevel = 0, minRank = '') => {
    useAppStore.setState({ featureFlags: { wheel: enabled }, featureRules: { wheel: { minLevel, minRank } } });
    return state().isFeatureEnabled('wheel');
  };
  expect([isOn(true), isOn(false), isOn(true, 4), isOn(true, 5)]).toEqual([true, false, true, false]);
  // The player's GUMUS lies above BRONZ and below ALTIN. TUNÇ isn't in the list of leagues, and an
  // unknown minimum sets no limit.
  expect([isOn(true, 0, 'BRONZ'), isOn(true, 0, 'ALTIN'), isOn(true, 0, 'TUNÇ')]).toEqual([true, false, true]);
  // A list in `ranks` replaces the built-in order. Here ALTIN comes before GUMUS, so the same rule
  // now lets the player in.
  useAppStore.setState({ ranks: [{ code: 'ALTIN' }, { code: 'GUMUS' }] });
  expect(isOn(true, 0, 'ALTIN')).toBe(true);
  // Neither code has a switch, so the standard value decides. Plain objects inherit a
  // `constructor`, which mustn't be taken for a switch.
  expect([state().isFeatureEnabled('chat'), state().isFeatureEnabled('constructor', false)]).toEqual([true, false]);
});

describe('the daily reward', () => {
  beforeEach(() => useAppStore.setState({ dailyStreak: 2, lastClaimDate: yesterday() }));

  test("is credited once a day, with the service's balance and streak", async () => {
    installFakeService({ 'POST /v1/daily/claim': { json: { chips: '30000', streak: 3 } } });
    // The claim returns the amount of the reward at once, but the balance stays at 5000 until the
    // service answers. A second call already finds today's date in the store and returns 0.
    expect(state().claimDailyBonus()).toBe(25_000);
    expect(state()).toMatchObject({ user: { chips: 5000 }, dailyStreak: 3, lastClaimDate: dateKey() });
    expect(state().claimDailyBonus()).toBe(0);
    await settle();
    expect(state()).toMatchObject({ user: { chips: 30_000 }, dailyStreak: 3 });
  });

  // None of these answers holds a balance, and no status confirms the claim. So the streak, which
  // the claim had raised to 3, goes back to 2 with yesterday's date, and another claim is
  // possible.
  test.each<[string, FakeAnswer]>([
    ['there is no network', 'offline'],
    ['the service fails', { status: 500 }],
    ['a captive portal responds', { text: '<html>' }],
  ])('can be claimed again if %s', async (_situation, answer) => {
    installFakeService({ 'POST /v1/daily/claim': answer });
    state().claimDailyBonus();
    await settle();
    expect(state()).toMatchObject({ dailyStreak: 2, lastClaimDate: yesterday(), user: { chips: 5000 } });
    expect(state().claimDailyBonus()).toBe(25_000);
  });

  // The status says that today is claimed, so the streak stays at 3. The balance comes from the
  // player's own record, since the claim's answer never arrived.
  test('counts as claimed if only the response was lost', async () => {
    installFakeService({
      'POST /v1/daily/claim': 'cut off',
      'GET /v1/daily/status': { json: { streak: 3, claimedToday: 1 } },
      'GET /v1/me': { json: { user: { id: 'u1', chips: 30_000 } } },
    });
    state().claimDailyBonus();
    await settle();
    expect(state()).toMatchObject({ dailyStreak: 3, lastClaimDate: dateKey(), user: { chips: 30_000 } });
  });

  test("isn't undone by a status that was requested before it was credited", async () => {
    installFakeService({ 'POST /v1/daily/claim': { json: { chips: 30_000, streak: 3 } } });
    const answers = [dailyStatusResponseReceiver(useAppStore)];
    state().claimDailyBonus();
    answers.push(dailyStatusResponseReceiver(useAppStore), dailyStatusResponseReceiver(useAppStore));
    // This is the newest request, so its age can't rule it out. Its streak of 2 is ignored because
    // the claim is still under way.
    answers.pop()!({ streak: 2, claimedToday: false });
    await settle();
    // The claim has ended, so `claimingIn` no longer blocks these two. They are ignored because
    // `daily.changedHere()` ran after they were requested.
    for (const answer of answers) answer({ streak: 2, claimedToday: false });
    expect(state()).toMatchObject({ dailyStreak: 3, lastClaimDate: dateKey(), user: { chips: 30_000 } });
  });

  test("can be claimed when the service says so, whatever the phone's calendar says", async () => {
    useAppStore.setState({ dailyStreak: 3, lastClaimDate: dateKey() });
    // This answer replaces today's date with yesterday's. The next claim is then for day four,
    // which pays 40,000 chips.
    dailyStatusResponseReceiver(useAppStore)({ streak: 3, claimedToday: false });
    expect(state().claimDailyBonus()).toBe(40_000);
    await settle();
  });

  test('shows a broken streak that the service has dropped, but not to the next player', () => {
    const status = () => resolveDailyStatus(state().dailyStreak, state().lastClaimDate);
    useAppStore.setState({ dailyStreak: 4, lastClaimDate: dateKey(new Date(Date.now() - 3 * 86_400_000)) });
    dailyStatusResponseReceiver(useAppStore)({ streak: 0, claimedToday: false });
    expect(status()).toMatchObject({ activeDay: 1, streakBroken: true });
    state().logout();
    fakeSignIn({ id: 'u2' });
    // If the old streak were still stored after the sign-out, this answer would keep it and show
    // u2 a broken streak that isn't theirs.
    dailyStatusResponseReceiver(useAppStore)({ streak: 0, claimedToday: false });
    expect(status()).toMatchObject({ activeDay: 1, streakBroken: false });
  });

  test("doesn't remove chips that were bought while it was being claimed", async () => {
    installFakeService({
      'POST /v1/daily/claim': { json: { chips: 30_000, streak: 3 } },
      'GET /v1/me': { json: { user: { id: state().user.id, chips: 80_000 } } },
    });
    state().claimDailyBonus();
    // The purchase raises `balanceVersion` after the claim was sent, so the claim's 30,000 may be
    // outdated and the balance is loaded again. The 80,000 it then gets are these 55,000 plus the
    // reward of 25,000.
    state().applyPurchaseBalance(55_000);
    await settle();
    expect(state().user.chips).toBe(80_000);
  });

  test("isn't credited to the next player", async () => {
    installFakeService({ 'POST /v1/daily/claim': { json: { chips: 30_000, streak: 3 } } });
    state().claimDailyBonus();
    fakeSignIn({ id: 'u2', chips: 10 });
    await settle();
    expect(state().user).toMatchObject({ id: 'u2', chips: 10 });
  });
});

test('stores a changed profile for the next start', async () => {
  installFakeService({ 'PATCH /v1/me': { json: { user: { id: 'u1', name: 'Ayşe', profileIncomplete: false } } } });
  state().updateProfile({ name: 'Ayşe' });
  await settle();
  await expect(loadSession()).resolves.toMatchObject({ user: { name: 'Ayşe', profileIncomplete: false } });
});

test("a late response doesn't sign the player in again", async () => {
  installFakeService({ 'PATCH /v1/me': { json: { user: { id: 'u1', name: 'Ayşe' } } } });
  state().updateProfile({ name: 'Ayşe' });
  expect(state().user).toMatchObject({ id: 'u1', name: 'Ayşe' });
  state().logout();
  await settle();
  expect(state()).toMatchObject({ isAuthenticated: false, user: { id: 'guest', chips: 0 } });
  expect(getAccessToken()).toBeNull();
});

test("doesn't show the next player the people that the last one met", () => {
  useAppStore.setState({ users: [mapUser({ id: 'u9' })] });
  state().logout();
  expect(state().users).toEqual([]);
});

test('gives up the seat at sign-out, while the token is still valid', async () => {
  const sent = installFakeService({});
  state().restoreLobby(fakeTable({ id: 't1' }));
  state().logout();
  expect(state()).toMatchObject({ lobbyTable: null, game: null });
  await settle();
  // The leave has to be the first request, and has to carry the token of the player who is signing
  // out.
  const [leave] = sent;
  expect([leave.call, leave.headers.Authorization]).toEqual(['POST /v1/tables/t1/leave', 'Bearer anahtar']);
});

test('sends blocks to the service, except those of bots', async () => {
  const sent = installFakeService({});
  for (const id of ['u5', 'u5', 'bot:3']) state().blockUser(id);
  expect(state().blockedUserIds).toEqual(['u5', 'bot:3']);
  state().unblockUser('bot:3');
  await settle();
  expect(state().blockedUserIds).toEqual(['u5']);
  // The set leaves open how often the block was sent, but shows that neither blocking nor
  // unblocking the bot caused a request.
  expect(new Set(sent.map(({ call }) => call))).toEqual(new Set(['POST /v1/users/u5/block']));
});

test("sends a block that the service didn't receive at the next start, but not at later ones", async () => {
  const BLOCK = 'POST /v1/users/u7/block';
  installFakeService({});
  state().blockUser('u7');
  await settle();
  for (const [start, expected] of [
    ['first', [BLOCK]],
    ['second', []],
  ]) {
    // Signing in again as the same player stands for a new start of the app. At the first one the
    // service accepts the block, so nothing is left to send at the second.
    fakeSignIn({ id: 'u1' });
    const sent = installFakeService({ [BLOCK]: {} });
    blockedPlayersResponseReceiver(useAppStore)([]);
    await sendPendingPlayerBlocks(useAppStore);
    await settle();
    expect([start, sent.map(({ call }) => call).filter((call) => call === BLOCK)]).toEqual([start, expected]);
  }
});

test("doesn't apply the pending changes of a player who signs out to the next one", async () => {
  const slow = { afterMs: 30 };
  const sent = installFakeService({
    'POST /v1/users/u5/block': slow,
    'POST /v1/chats/a%3Astaff/hide': slow,
    'POST /v1/notifications/read': slow,
  });
  const support = { id: 'a:staff', user: { id: 'staff:support' }, lastMessage: 'Merhaba!' };
  chatsResponseReceiver(useAppStore)([support]);
  state().blockUser('u5');
  void deleteChat(useAppStore, state().threads[0]);
  void markAllNoticesRead(useAppStore);
  state().logout();

  // The answers to u1's changes take 30 ms, so they arrive after u2 has signed in and loaded the
  // same chat.
  fakeSignIn({ id: 'u2' });
  blockedPlayersResponseReceiver(useAppStore)([]);
  chatsResponseReceiver(useAppStore)([support]);
  noticesResponseReceiver(useAppStore)([{ id: 'n1', read: false }]);
  expect(state()).toMatchObject({ blockedUserIds: [], threads: [{ id: 'a:staff' }], notifications: [{ read: false }] });
  state().blockUser('u5');
  // After 50 ms, the delayed answers are in. One block comes from each player: the pending one of
  // u1 mustn't keep u2's from being sent.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(sent.filter(({ call }) => call.endsWith('/block'))).toHaveLength(2);
});

test('reduces the number of followed players after a block', async () => {
  fakeSignIn({ id: 'u1', following: 3 });
  installFakeService({ 'POST /v1/users/u6/block': {}, 'GET /v1/me': { json: { user: { id: 'u1', following: 2 } } } });
  state().blockUser('u6');
  await settle();
  expect(state().user.following).toBe(2);
});

test("a guest can't buy anything", async () => {
  fakeSignIn({ id: 'g1', isGuest: true });
  await expect(state().purchasePackage('p1')).resolves.toBe('failed');
});

test.each([
  ['read', markAllNoticesRead],
  ['clear', clearNotices],
])(
  'reloads the balance if one of the notices pays a reward when all are marked as read or deleted (%s)',
  async (way, go) => {
    noticesResponseReceiver(useAppStore)([{ id: 'n1', screen: 'DailyTasks' }]);
    installFakeService({
      [`POST /v1/notifications/${way}`]: {},
      'GET /v1/me': { json: { user: { id: 'u1', chips: 6500 } } },
    });
    // No `settle` follows, so the promise of either function has to include reloading the balance.
    await go(useAppStore);
    expect(state().user.chips).toBe(6500);
  },
);
