/*
 * Checks when an `afk` mark counts as a missed turn. With `turn` at 3, seat 2 was one turn ago, so
 * `turnSeq` must be at least 1.
 */
import { hasMissedTurn } from './viewSeats';

test.each([
  ['time has just run out for them', 3, 1, true],
  ['it is their turn again a round later', 2, 4, true],
  ['a new hand starts with another seat', 3, 0, false],
  ['they have yet to play in a new hand', 1, 2, false],
])('knows whether a player was late when %s', (_when, turn, turnSeq, isLate) => {
  const afk = [false, false, true, false];
  expect(hasMissedTurn({ afk, mySeat: 2, turn, turnSeq })).toBe(isLate);
  expect(hasMissedTurn({ afk: [], mySeat: 2, turn, turnSeq })).toBe(false);
});
