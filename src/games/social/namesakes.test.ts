/*
 * Checks what players are called after `withDistinctNames`, by passing its names through
 * `firstName`.
 */
import { firstName } from '../../table/match/seatNames';
import { withDistinctNames } from './namesakes';

// In the last row, both surnames start with Ö, so an initial wouldn't help and both names stay
// unchanged.
test.each([
  ['Mustafa Özdemir, Mustafa Ak, Elif Yıldız', 'Mustafa Ö., Mustafa A., Elif'],
  ['Ayşe Nur Şen, ayşe nur ünal', 'Ayşe Ş., ayşe Ü.'],
  ['Mustafa Özdemir, Mustafa', 'Mustafa Ö., Mustafa'],
  ['Misafir 1234, Misafir 5678', 'Misafir 1234, Misafir 5678'],
  ['Mustafa Özdemir, Mustafa Öz', 'Mustafa, Mustafa'],
])('%s are called %s', (names, called) => {
  const players = names.split(', ').map((name) => ({ name }));
  expect(withDistinctNames(players).map(({ name }) => firstName(name))).toEqual(called.split(', '));
});
