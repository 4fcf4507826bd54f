import { GAMES, normalizeGameKey, okeyFormatOf } from '../core/catalog';
import type { Table } from '../core/store/records';
import { formatChips } from '../ui/format';

/** Short name of the game for a small card. */
function gameLabel({ gameType, rounds }: Pick<Table, 'gameType' | 'rounds'>): string {
  const game = normalizeGameKey(gameType);
  if (game === 'okey101') return '101';
  if (game === 'okey') return okeyFormatOf(rounds) === 'tek' ? 'Okey Tekli' : 'Okey Puanlı';
  return GAMES[game].name;
}

/** Describes a table on its card: "Okey Tekli · 2/4 · 5K". */
export const tableLabel = (table: Table): string =>
  [gameLabel(table), `${table.players.length}/${table.maxPlayers}`, formatChips(table.stake)].join(' · ');
