/*
 * Checks which screen or subsystem a notice leads to, using a fake `navigationRef` whose
 * `navigate` calls are compared with the expected route. The first tests run with navigation
 * ready, so a notice opens synchronously. The last one holds back navigation and the session to
 * exercise the waiting and retrying.
 */
import { appCallbacks } from '../appCallbacks';
import { navigationRef } from '../navigation';
import { markSessionReady } from '../service/session';
import { openNotice } from './openNotice';

jest.mock('../../platform/secretStore');
jest.mock('../navigation', () => ({ navigationRef: { isReady: jest.fn(() => true), navigate: jest.fn() } }));

const navigation = jest.mocked(navigationRef);
const navigated = () => navigation.navigate.mock.calls as unknown[][];

beforeEach(() => {
  navigation.navigate.mockClear();
  navigation.isReady.mockReturnValue(true);
  appCallbacks.checkIncomingCall = jest.fn();
  appCallbacks.acceptTableInvite = jest.fn();
});

// The order of the rules matters here: "c:17" opens a chat although its kind points to a player.
// An empty `refId` falls back to `userId`, and screen names are trimmed before they are compared.
test.each([
  ['a chat, whatever the kind of notice', { kind: 'follow', refId: 'c:17' }, ['Chat', { threadId: 'c:17' }]],
  ["the caller's profile", { kind: 'call', refId: 'u5' }, ['UserProfile', { userId: 'u5' }]],
  ["a follower's profile", { kind: 'follow', refId: 'u5' }, ['UserProfile', { userId: 'u5' }]],
  ["a viewer's profile", { kind: 'profile_view', refId: '', userId: 'u6' }, ['UserProfile', { userId: 'u6' }]],
  ['a tab by its old name', { screen: 'Ana Menü' }, ['Oyna']],
  ['a screen by its name', { screen: ' Shop ' }, ['Shop']],
])('a notice opens %s', (_goal, notice, route) => {
  expect(openNotice(notice)).toBe(true);
  expect(navigated()).toEqual([route]);
});

test.each([
  ["a screen that isn't allowed", { screen: 'Lobby' }],
  ['an invitation without a table', { kind: 'table_invite' }],
  ['the name of an inherited property', { screen: 'constructor' }],
])('a notice with %s opens nothing', (_what, notice) => {
  // Screens are looked up by comparing list entries, so "constructor" matches nothing, as it could
  // in an object used as a map.
  expect(openNotice(notice)).toBe(false);
  expect(navigated()).toEqual([]);
});

test('passes calls and invitations on to their subsystems', () => {
  // Without a `refId` there is no profile to open, so the app checks for the incoming call
  // instead.
  expect(openNotice({ kind: 'call' })).toBe(true);
  expect(openNotice({ kind: 'table_invite', refId: 't9' })).toBe(true);
  expect(appCallbacks.checkIncomingCall).toHaveBeenCalledTimes(1);
  expect(appCallbacks.acceptTableInvite).toHaveBeenCalledWith('t9');
});

test('opens only the last notice, as soon as the app that it started is ready', async () => {
  // Controls both the 400 ms retries and the deadline, which is counted from the tap.
  jest.useFakeTimers();
  navigation.isReady.mockReturnValue(false);
  expect(openNotice({ screen: 'Shop' })).toBe(true);
  // Replaces the waiting "Shop" notice. Both still return true, because each had something to
  // open.
  expect(openNotice({ kind: 'follow', refId: 'u5' })).toBe(true);
  await jest.advanceTimersByTimeAsync(3000);
  markSessionReady();
  // The session is ready but navigation isn't, so the newer notice keeps retrying while the older
  // one stops at its first attempt.
  await jest.advanceTimersByTimeAsync(3000);
  expect(navigated()).toEqual([]);
  navigation.isReady.mockReturnValue(true);
  await jest.advanceTimersByTimeAsync(3000);
  expect(navigated()).toEqual([['UserProfile', { userId: 'u5' }]]);
  jest.useRealTimers();
});
