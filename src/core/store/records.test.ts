/*
 * Feeds incomplete, misspelt and malformed service records to the mappers and checks that usable
 * users and tables come out. Most checks compare only the fields they name, so fields that must be
 * left out are tested separately.
 */
import { mapTable, mapUser } from './records';

test('completes a user record that has only an id', () => {
  const user = mapUser({ public_id: 42 });
  expect(user).toMatchObject({
    id: '42',
    name: 'Oyuncu',
    age: 25,
    gender: 'F',
    rank: 'BRONZ',
    level: 1,
    chips: 0,
    online: true,
    photos: [],
    isGuest: false,
  });
  expect(user.avatarUrl).toContain('default-f');
  // Without a provider in the record, the sign-in fields are left out rather than set to defaults.
  expect(user).not.toHaveProperty('authProvider');
});

// Every row adds its fields to a record with the id u1. In the video row, the http address is
// dropped first, and the limit of three then cuts the last of the four that remain.
test.each([
  ['a level below one', { level: 0 }, { level: 1 }],
  ['a lowercase gender', { gender: 'm' }, { gender: 'F' }],
  ['invalid numbers', { chips: 'çok', xp: {} }, { chips: 0, xp: 0 }],
  ['the guest provider', { isGuest: false, authProvider: 'guest' }, { isGuest: true, authProvider: 'guest' }],
  ['an unknown provider', { authProvider: 'posta' }, { authProvider: 'email', linkedGoogle: false }],
  ['other spellings', { avatar_url: 'https://a/b.png', is_vip: 1 }, { avatarUrl: 'https://a/b.png', isVip: true }],
  [
    'insecure and too many videos',
    { videos: ['http://a/1', 'https://a/2', 'HTTPS://a/3', 'https://a/4', 'https://a/5'] },
    { videos: ['https://a/2', 'HTTPS://a/3', 'https://a/4'] },
  ],
])('converts a user record with %s', (_what, record, expected) => {
  expect(mapUser({ id: 'u1', ...record })).toMatchObject(expected);
});

test('reads the players of a table from nested and from bare seats', () => {
  const table = mapTable({
    id: 7,
    seats: [{ seat: 2, user: { id: 'a' } }, { id: 'b' }, {}, null],
    isPrivate: '1',
    status: 'closed',
    rounds: 0,
    options: [],
  });
  // The empty seat and the null one yield no player.
  expect(table.players.map(({ id }) => id)).toEqual(['a', 'b']);
  // Player a has an explicit seat number, 2. Player b has none and gets its position in the list,
  // 1.
  expect(table.seatOf).toEqual({ a: 2, b: 1 });
  expect(table).toMatchObject({ id: '7', gameType: 'okey101', isPrivate: true, hasPassword: true, status: 'finished' });
  // No owner is sent, so the first seated player counts as the owner.
  expect(table.ownerId).toBe('a');
  // Zero rounds and options that aren't a record count as not given, so neither key appears.
  expect(table).not.toHaveProperty('rounds');
  expect(table).not.toHaveProperty('options');
});
