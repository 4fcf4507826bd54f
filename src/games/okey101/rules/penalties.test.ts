/*
 * Checks how a finished or stocked-out hand is scored. A finish is first resolved from flags to a
 * kind, and the kind then gives the score change of each seat. The same four players serve each
 * finish, with the finisher at seat 1.
 */
import { parseTiles, TEST_OKEY } from '../../tilekit/rules/testTiles';
import { drawPenalties, resolveFinishKind, roundPenalties } from './penalties';

const finisher = { opened: true, openedWithPairs: false, rack: [] };
const open = { opened: true, openedWithPairs: false, rack: [...parseTiles('r5 *'), null] };
/**
 * The rack counts 10. A normal finish already doubles it to 20, and an okey finish leaves it at
 * 20, because the larger of the two factors applies and they aren't multiplied.
 */
const paired = { opened: true, openedWithPairs: true, rack: parseTiles('f r3') };
const closed = { opened: false, openedWithPairs: false, rack: parseTiles('r1') };
const table = [open, finisher, paired, closed];

test.each([
  [{}, 'normal', [30, -101, 20, 202]],
  [{ kafa: true }, 'kafa', [30, -202, 20, 404]],
  [{ pairs: true }, 'pairs', [60, -202, 20, 404]],
  [{ pairs: true, kafa: true }, 'pairs', [60, -202, 20, 404]],
  [{ discardedOkey: true }, 'okey', [60, -202, 20, 404]],
  [{ discardedOkey: true, kafa: true }, 'okeyKafa', [60, -404, 20, 808]],
  [{ discardedOkey: true, pairs: true, kafa: true }, 'pairsOkey', [120, -404, 40, 808]],
])('scores a finish with %j as "%s"', (how, kind, changes) => {
  const resolved = resolveFinishKind({ discardedOkey: false, kafa: false, pairs: false, ...how });
  expect(resolved).toBe(kind);
  expect(roundPenalties(table, 1, resolved, TEST_OKEY)).toEqual(changes);
});

test('charges everyone when the stock runs out, including players who never opened', () => {
  expect(drawPenalties([open, { ...open, openedWithPairs: true }, closed], TEST_OKEY)).toEqual([30, 60, 202]);
});
