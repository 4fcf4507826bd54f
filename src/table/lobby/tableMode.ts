import { GAMES, type GameKey, isNewGame, normalizeGameKey, okeyFormatOf } from '../../core/catalog';
import type { Table } from '../../core/store/records';
import { newGameLine } from '../gameLooks';
import { okeyFormatLabel, okeyFormatShort } from '../joining/okeyModes';

type GameSettings = { gameType?: GameKey | string } & Partial<Pick<Table, 'rounds' | 'mode' | 'options'>>;

interface ModeParts {
  /** Whether the game is classic Okey. */
  okey: boolean;
  type: string;
  format: string;
  short: string;
  /** Whether the game is classic Okey with a single hand. */
  tek: boolean;
  mode: 'Tekli' | 'Eşli' | null;
}

/** Returns the parts of a table's description, which the lobby combines in several ways. */
export function tableModeParts({ gameType, rounds, mode, options }: GameSettings): ModeParts {
  if (isNewGame(gameType)) {
    const game = normalizeGameKey(gameType);
    const format = newGameLine(game, options, false);
    return { okey: false, type: GAMES[game].name, format, short: format, tek: false, mode: null };
  }
  if (gameType === 'okey') {
    const tek = okeyFormatOf(rounds) === 'tek';
    return {
      okey: true,
      type: 'Okey',
      format: tek ? 'Tekli · tek el' : okeyFormatLabel(rounds),
      short: okeyFormatShort(rounds),
      tek,
      mode: null,
    };
  }
  const hands = `${Math.max(1, Math.trunc(Number(rounds)) || 1)} el`;
  return {
    okey: false,
    type: GAMES.okey101.name,
    format: hands,
    short: hands,
    tek: false,
    mode: mode === 'ESLI' ? 'Eşli' : 'Tekli',
  };
}

/** Describes a table's game in one short line: "101 · 3 el · Eşli". */
export function tableModeShort(table: GameSettings): string {
  if (isNewGame(table.gameType)) return newGameLine(normalizeGameKey(table.gameType), table.options);
  const { okey, format, short, mode } = tableModeParts(table);
  if (okey) return `Okey · ${short}`;
  return `101 · ${format}${mode === 'Eşli' ? ' · Eşli' : ''}`;
}
