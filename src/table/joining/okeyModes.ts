import { normalizeGameKey, OKEY_TEK_ROUNDS, type OkeyFormat, okeyFormatOf, okeyStartOf } from '../../core/catalog';
import type { StakesContentByGame } from '../../core/contentDefaults';
import { useAppStore } from '../../core/store';
import type { Table, TableMode } from '../../core/store/records';
import type { NewTableRequest } from '../../core/store/storeTypes';
import { formatChips } from '../../ui/format';
import { joinOrCreateTable } from './quickPlay';
import { pickQuickTable, showPlayingNotice } from './seatAttempt';

/** The two games played with tiles. Each has two modes. */
export type TileGame = 'okey101' | 'okey';

export interface TileGameMode {
  key: 'TEK' | 'ESLI' | OkeyFormat;
  game: TileGame;
  title: string;
  tag: string;
  desc: string;
  note: string;
  extra: string;
  prize?: string;
  color: string;
  /** A darker shade of `color`, for text on a pale background of that colour. */
  dark: string;
  /** Red, green and blue of `color`, for pale shades with `rgba()`. */
  isik: string;
  mode: TableMode;
  okeyFormat?: OkeyFormat;
}

/** Returns the modes of a game that the service currently offers. */
export function classicModes(game: TileGame, { okey101, okey }: StakesContentByGame): TileGameMode[] {
  const hands = `${okey101.defaultRounds} el`;
  const score = okey.defaultScore;
  const modes: TileGameMode[] =
    game === 'okey101'
      ? [
          {
            key: 'TEK',
            game,
            title: 'Klasik',
            tag: 'TEKLİ',
            desc: 'Herkes kendisi için · 101 ile el aç',
            note: 'Herkes oynar',
            extra: hands,
            prize: 'Ödül ×4',
            color: '#E85D4C',
            dark: '#C2412F',
            isik: '232, 93, 76',
            mode: 'TEK',
          },
          {
            key: 'ESLI',
            game,
            title: 'Eşli',
            tag: 'KARŞILIKLI',
            desc: 'Eşin karşında, herkes kendine yazar',
            note: 'Puanlar ayrı',
            extra: hands,
            color: '#14B8A6',
            dark: '#0F766E',
            isik: '20, 184, 166',
            mode: 'ESLI',
          },
        ]
      : [
          {
            key: 'puan',
            game,
            title: 'Puanlı',
            tag: 'PUANLI',
            desc: 'Biri 0 puana inince maç biter',
            note: `${score} puanla başla`,
            extra: `${score} puan`,
            prize: 'Ödül ×4',
            color: '#10B981',
            dark: '#047857',
            isik: '16, 185, 129',
            mode: 'TEK',
            okeyFormat: 'puan',
          },
          {
            key: 'tek',
            game,
            title: 'Tekli',
            tag: 'TEK EL',
            desc: 'Tek el oynanır, çabuk biter',
            note: 'Çabuk biter',
            extra: 'Tek el',
            prize: 'Ödül ×4',
            color: '#3B82F6',
            dark: '#1D4ED8',
            isik: '59, 130, 246',
            mode: 'TEK',
            okeyFormat: 'tek',
          },
        ];
  return modes.filter(({ mode, okeyFormat }) =>
    okeyFormat ? okey.formats.includes(okeyFormat) : okey101.modes.includes(mode),
  );
}

export function tableMatches(table: Table, { game, mode, okeyFormat }: TileGameMode): boolean {
  if (normalizeGameKey(table.gameType) !== game) return false;
  return okeyFormat ? okeyFormatOf(table.rounds ?? 20) === okeyFormat : (table.mode === 'ESLI') === (mode === 'ESLI');
}

/** Returns how many players sit at the listed tables of this mode. */
export const modeSeated = (tables: readonly Table[], mode: TileGameMode): number =>
  tables
    .filter((table) => table.status !== 'finished' && tableMatches(table, mode))
    .reduce((sum, table) => sum + table.players.filter(Boolean).length, 0);

const ascending = (steps: readonly number[]) => [...steps].sort((a, b) => a - b);

export function feeRange({ game }: TileGameMode, stakes: StakesContentByGame): string {
  const steps = ascending(stakes[game].stakes);
  return steps.length > 0 ? `${formatChips(steps[0])} – ${formatChips(steps[steps.length - 1])}` : '';
}

/** Index of the default stake among the offered ones. It is a moderate stake, even for players who could pay more. */
const DEFAULT_STEP_INDEX = 4;

/**
 * Returns the stake of a new table: the preferred one or, if that isn't offered, the default. If the player can't pay
 * it, returns the highest stake that they can pay, or the lowest one if they can't pay any.
 */
export function pickStake(chips: number, offered: readonly number[], preferred = 0): number | undefined {
  const steps = ascending(offered);
  const affordableIndex = Math.max(
    0,
    steps.findLastIndex((step) => step <= chips),
  );
  const preferredIndex = preferred > 0 ? steps.indexOf(preferred) : -1;
  return steps[Math.min(preferredIndex === -1 ? DEFAULT_STEP_INDEX : preferredIndex, affordableIndex)];
}

/** Runs `joinOrCreateTable` for a table of this mode. */
export const playClassicMode = (mode: TileGameMode, toLobby: () => void, stakes: StakesContentByGame): Promise<void> =>
  joinOrCreateTable(
    {
      game: mode.game,
      tellPlaying: showPlayingNotice,
      pick(openTables, user) {
        const promisedRounds = roundsOf(mode, stakes);
        const tables = openTables ?? useAppStore.getState().tables;
        return pickQuickTable(
          tables.filter((table) => tableMatches(table, mode) && (table.rounds ?? promisedRounds) === promisedRounds),
          user,
        );
      },
      open: ({ chips }) => modeTable(mode, chips, stakes),
    },
    toLobby,
  );

/** Returns the number of hands or points that the mode's card promises. */
const roundsOf = ({ okeyFormat }: TileGameMode, { okey101, okey }: StakesContentByGame): number =>
  ({ tek: OKEY_TEK_ROUNDS, puan: okey.defaultScore, none: okey101.defaultRounds })[okeyFormat ?? 'none'];

function modeTable(classicMode: TileGameMode, chips: number, stakes: StakesContentByGame): NewTableRequest {
  const { game, mode } = classicMode;
  const stake = pickStake(chips, stakes[game].stakes, stakes[game].default)!;
  return { stake, rounds: roundsOf(classicMode, stakes), mode, ...(game === 'okey' && { gameType: game }) };
}

/** Describes the format of a classic Okey table: "Puanlı · 20 puan". */
export const okeyFormatLabel = (rounds: unknown): string =>
  okeyFormatOf(rounds) === 'tek' ? 'Tekli' : `Puanlı · ${okeyStartOf(rounds)} puan`;

export const okeyFormatShort = (rounds: unknown): string =>
  okeyFormatOf(rounds) === 'tek' ? 'Tekli' : `Puanlı ${okeyStartOf(rounds)}`;
