import { seededRng } from '../random';
import { BAR, CHECKERS, diceToPlay, OFF, type SeatCheckerCounts } from './rules/board';
import { newTavlaMatch, type TavlaState } from './rules/match';
import { type TavlaView, tavlaViewFor } from './rules/view';

/**
 * Builds a side from a text such as '6:5 bar:1': five checkers on its own point 6 and one on the bar. All others have
 * been borne off.
 */
export function parseCheckers(places: string): SeatCheckerCounts {
  const counts: SeatCheckerCounts = new Array<number>(BAR + 1).fill(0);
  for (const place of places.split(' ').filter(Boolean)) {
    const [at, count] = place.split(':');
    counts[at === 'bar' ? BAR : Number(at)] = Number(count);
  }
  counts[OFF] = CHECKERS - counts.reduce((sum, count) => sum + count, 0);
  return counts;
}

export const newTestMatch = (seed = 1) =>
  newTavlaMatch(
    {
      seats: ['me', 'other'].map((id) => ({ id, name: id, avatarUrl: null, isBot: true, level: 1, isVip: false })),
      options: { target: 3 },
      starter: 0,
      tableId: 't',
      tableName: 'Masa',
      stake: 100,
    },
    seededRng(seed),
  );

/** Returns a match in which seat 0 has thrown `dice`, unless `changes` say otherwise. */
export function createStateWithDice(
  me: string,
  op: string,
  dice: [number, number],
  changes: Partial<TavlaState> = {},
): TavlaState {
  const played = { dice, remaining: diceToPlay(...dice), openingTurn: false };
  return { ...newTestMatch(), pos: [parseCheckers(me), parseCheckers(op)], ...played, ...changes };
}

export const rolledView = (me: string, op: string, dice: [number, number], changes?: Partial<TavlaState>): TavlaView =>
  tavlaViewFor(createStateWithDice(me, op, dice, changes), 0);
