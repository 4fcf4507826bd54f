import { type BoardGeom, type Box, barXY, checkerXY, type Point, trayXY } from './geometry';
import type { CheckerPlace, TavlaBoard } from './planning';
import { toPersp } from './rules/board';
import type { CheckerSource } from './rules/match';
import { countAt } from './rules/view';

export const POINT_NUMBERS = Array.from({ length: 24 }, (_, i) => i + 1);

export const rectProps = ({ x, y, w, h }: Box) => ({ x, y, width: w, height: h });

/** Returns the position of the player's topmost checker on a place, or null if there is none. */
export function topCheckerXY(g: BoardGeom, mySeat: number, board: TavlaBoard, from: CheckerSource): Point | null {
  const count = from === 'bar' ? board.bar[mySeat] : countAt(board, mySeat, from);
  if (count === 0) return null;
  return from === 'bar' ? barXY(g, true, count - 1, count) : checkerXY(g, toPersp(mySeat, from), count - 1, count);
}

/** Returns the position where a checker of `seat` would land. */
export function getCheckerLandingXY(
  g: BoardGeom,
  mySeat: number,
  board: TavlaBoard,
  seat: number,
  to: CheckerPlace,
): Point {
  const mine = seat === mySeat;
  if (to === 'bar') return barXY(g, mine, board.bar[seat], board.bar[seat] + 1);
  if (to === 'off') return trayXY(g, mine, board.off[seat]);
  const count = countAt(board, seat, to);
  return checkerXY(g, toPersp(mySeat, to), count, count + 1);
}
