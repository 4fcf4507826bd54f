import { api } from '../../core/service/api';
import { refusalOf } from '../../core/service/refusal';
import { mapTable } from '../../core/store/records';
import { isServerTable, type TableGame } from '../../core/store/tableGame';

/**
 * Whether the service has done with a match that this phone keeps. Its seat was given up, or the match ended on another phone:
 * it would pay nothing, and its table may have the next one.
 */
export async function isOverThere(
  { tableId, playId }: Pick<TableGame, 'tableId' | 'playId'>,
  player: string,
): Promise<boolean> {
  if (!isServerTable(tableId)) return false;
  try {
    const { table: record } = await api.table(tableId);
    if (!record) return false;
    const { players, status } = mapTable(record);
    const isNext = playId !== undefined && record.playId !== undefined && record.playId !== playId;
    return status !== 'playing' || isNext || !players.some(({ id }) => id === player);
  } catch (error) {
    // A network's own page is "not found" too, and says nothing of the seat.
    return refusalOf(error)?.says('not_found') === true;
  }
}
