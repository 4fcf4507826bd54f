/*
 * Checks `playerTableStatus` against a table of cases, with the expected place first in each row.
 */
import { playerTableStatus } from './lobbyPolling';

test.each([
  ['nowhere', 'finished', 'seated hosted', 'wait'],
  ['lobby', 'waiting', 'seated', 'wait'],
  ['no seat', 'waiting', 'hosted', 'late'],
  ['last match', 'playing', 'seated hosted', 'wait'],
  ['last match', 'playing', '', 'wait'],
  ['match', 'playing', 'seated hosted', 'late'],
  ['nowhere', 'playing', 'seated', 'late'],
  ['nowhere', 'playing', 'hosted', 'late'],
  ['match', 'playing', 'seated', null],
  ['no seat', 'playing', 'hosted', null],
] as const)(
  'returns "%s" if the table is "%s", the player and match are "%s", and `reopening` is "%s"',
  (place, status, player, reopening) => {
    // The third column is a set of words: "seated hosted" makes both flags true, "hosted" only the
    // second, and an empty string neither.
    expect(playerTableStatus({ status }, player.includes('seated'), player.includes('hosted'), reopening)).toBe(place);
  },
);
