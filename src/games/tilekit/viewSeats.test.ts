import { wasLate } from './viewSeats';

test.each([
  ['the clock has just played for them', 3, 1, true],
  ['a round later it is their turn again', 2, 4, true],
  ['a new hand is dealt, and another seat begins', 3, 0, false],
  ['in a new hand they have yet to play', 1, 2, false],
])('whether a player was late: %s', (_when, turn, turnSeq, isLate) => {
  const afk = [false, false, true, false];
  expect(wasLate({ afk, mySeat: 2, turn, turnSeq })).toBe(isLate);
  expect(wasLate({ afk: [], mySeat: 2, turn, turnSeq })).toBe(false);
});
