/*
 * Checks which name and avatar a seat shows, how long names are shortened, and when a screen
 * reader needs more than the first name.
 */
import { briefName, nameThatFits, seatFace, seatName, spokenName } from './seatNames';

test.each([
  ['known to the app', 'other', { name: 'Ayşe', avatarUrl: 'a.png' }, 'Ayşe', 'a.png'],
  ['unknown to the app', 'other', undefined, 'Umut', 'u.png'],
  ['whose id is the name of a built-in property', 'constructor', undefined, 'Umut', 'u.png'],
])('a player %s has a name and an avatar', (_who, id, rosterEntry, name, uri) => {
  const players = [
    { id: 'me', name: 'Ben', avatarUrl: null },
    { id, name: 'Umut', avatarUrl: 'u.png' },
  ];
  const view = { mySeat: 0, players };
  // With an empty roster, a plain lookup of `constructor` would find the inherited function
  // `Object` and show its name for the player.
  const roster = rosterEntry ? { [id]: rosterEntry } : {};
  expect([seatName(view, roster, 1), seatFace(view, roster, 1).uri]).toEqual([name, uri]);
});

test.each([
  ['Elif Yıldız', 54, 'Elif Yıldız'],
  ['Mert Kaya', 44, 'Mert'],
  ['Nurefşan', 40, 'Nurefşan'],
  ['Misafir 4419', 60, 'Misafir 4419'],
  ['Misafir 4419', 50, '4419'],
])('%s on a plate of %d points is shown as %s', (name, maxWidth, shown) => {
  // "Mert Kaya" is about 5.24 × 11 = 57.6 points wide. Even at the smallest scale, 0.8, it takes
  // 46.1, which is more than 44, so only "Mert" remains.
  expect(nameThatFits(name, maxWidth, 11, 0.8)).toBe(shown);
});

test.each([
  ['Elif Yıldız', 'Elif Yıldız'],
  ['Abdurrahman Gülşahoğlu', 'Abdurrahman'],
  ['Misafir 4419', 'Misafir 4419'],
])('with a limit of eleven letters, %s is shown as %s', (name, shown) => {
  expect(briefName(name, 11)).toBe(shown);
});

test('screen readers use first names, or the whole name if two players share the first', () => {
  // "Elif" and "elif" count as the same first name, because they are compared in lower case.
  const players = ['Ben', 'Elif Yıldız', 'Misafir 4419', 'elif Kaya'].map((name) => ({
    id: name,
    name,
    avatarUrl: null,
  }));
  expect(players.map((_, seat) => spokenName({ mySeat: 0, players }, {}, seat))).toEqual([
    'Sen',
    'Elif Yıldız',
    'Misafir',
    'elif Kaya',
  ]);
});
