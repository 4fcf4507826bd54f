/*
 * Checks that the roster's name and face win over those in the view, which serve as fallback.
 */
import { pistiViewFor } from './rules/view';
import { seatFace, seatName } from './tableTexts';
import { newTable } from './testTable';

test.each([
  ['known to the app', 'other', { name: 'Ayşe', avatarUrl: 'a.png' }, 'Ayşe', 'a.png'],
  ['whom the app doesn’t know', 'other', undefined, 'Umut', 'u.png'],
  ['whose id is a word of the language', 'constructor', undefined, 'Umut', 'u.png'],
])('a player %s has a name and a face', (_who, id, known, name, uri) => {
  const view = pistiViewFor(newTable(1), 0);
  Object.assign(view.players[1], { id, name: 'Umut', avatarUrl: 'u.png' });
  // With the id `constructor`, a plain lookup in this empty object would find the inherited
  // `Object.prototype.constructor`.
  const roster = known ? { [id]: known } : {};
  expect([seatName(view, roster, 1), seatFace(view, roster, 1).uri]).toEqual([name, uri]);
});
