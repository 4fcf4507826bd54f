/*
 * Checks the whole line on a table's card: the game's short name, the seats taken and the stake.
 */
import { fakeTable } from '../core/service/fakePlayer';
import type { Table } from '../core/store/records';
import { tableLabel } from './tableLabel';

// Leaving out `rounds` must give the same label as 20 rounds.
test.each<[Partial<Table>, string]>([
  [{ gameType: 'okey101' }, '101 · 0/4 · 5K'],
  [{ gameType: 'okey', rounds: 1 }, 'Okey Tekli · 0/4 · 5K'],
  [{ gameType: 'okey', rounds: 20 }, 'Okey Puanlı · 0/4 · 5K'],
  [{ gameType: 'okey' }, 'Okey Puanlı · 0/4 · 5K'],
  [{ gameType: 'tavla', maxPlayers: 2 }, 'Tavla · 0/2 · 5K'],
])('describes a table on its card: %j', (change, line) => {
  expect(tableLabel(fakeTable({ id: 't', stake: 5000, ...change }))).toBe(line);
});
