/*
 * Tests the rules behind the discover list without drawing it: which players a tab and a search
 * keep and in what order, how the service's list is tidied, and from whom a VIP member is hidden.
 */
import type { User } from '../../core/store/records';
import { parsePlayersToMeet } from '../playersToMeet';
import { type DiscoverTabId, findDiscoverPlayers } from './discoverList';
import { isVipLocked, maskName } from './vipLock';

/**
 * The default age of 40 and 50 followers keep a player out of the "YENI" tab unless a test
 * overrides one of them.
 */
const player = (id: string, about: Partial<User> = {}) =>
  ({ id, name: id, city: '', age: 40, followers: 50, avatarUrl: 'https://x.test/a.jpg', ...about }) as User;

const USERS = [
  player('Işıl', { city: 'İzmir', followers: 30 }),
  player('Can', { age: 24, popular: true }),
  player('Ada', { isVip: true, followers: 19 }),
  player('4512345678', { name: 'İzzet', followers: 90 }),
  player('Naz', { popular: true, isVip: true, followers: 60 }),
];

// "iz" finds İzzet by name and Işıl by the city İzmir. In "SECKIN", Naz comes before Can with 60
// followers to 50, and Ada is last because she isn't popular.
test.each<[DiscoverTabId, search: string, found: string]>([
  ['NORMAL', '', '4512345678 Işıl Ada'],
  ['YENI', '', 'Can Ada'],
  ['SECKIN', '', 'Naz Can Ada'],
  ['VIP', '  ', 'Naz Ada'],
  ['NORMAL', 'izmir', 'Işıl'],
  ['NORMAL', 'IŞIL', 'Işıl'],
  ['NORMAL', 'isil', 'Işıl'],
  ['NORMAL', '4512345', '4512345678'],
  ['NORMAL', 'iz', '4512345678 Işıl'],
])('%s with the search "%s" shows %s', (tab, search, found) => {
  expect(
    findDiscoverPlayers(USERS, tab, search)
      .map(({ id }) => id)
      .join(' '),
  ).toBe(found);
});

test('lists each player once, without guests and the player on this phone', () => {
  const users = parsePlayersToMeet(
    [
      { id: 'a', name: 'old' },
      { id: 'b' },
      { id: 'a', name: 'new' },
      ...['', 'me', 'guest', 'u1'].map((id) => ({ id })),
      { id: 'c', isGuest: true },
      null,
    ],
    'u1',
  );
  // The later entry for `a` wins but keeps the first place.
  expect(users.map(({ id, name }) => [id, name])).toEqual([
    ['a', 'new'],
    ['b', 'Oyuncu'],
  ]);
});

test('hides a VIP member from everyone but VIP members and themselves', () => {
  const member = { id: 'm', isVip: true };
  expect([
    isVipLocked(member, false, 'u'),
    isVipLocked(member, true, 'u'),
    isVipLocked(member, false, 'm'),
    isVipLocked({ ...member, isMe: true }, false),
    isVipLocked({ id: 'u2' }, false, 'u'),
    isVipLocked(null, false),
  ]).toEqual([true, false, false, false, false, false]);
  // The emoji must stay whole, although it takes two UTF-16 units.
  expect(['  işıl', 'ışık', ' ', undefined, '🙂 Can'].map(maskName)).toEqual(['İ***', 'I***', '***', '***', '🙂***']);
});
