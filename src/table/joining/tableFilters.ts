/*
 * Decides which tables pass the player's filters. A Zustand store keeps the chosen filters, while
 * the functions below are pure and take filters or a table as arguments, so they work just as well
 * on filters that aren't in the store. A filter at 'ALL' or false lets every table through.
 */
import { create } from 'zustand';
import { type GameKey, normalizeGameKey } from '../../core/catalog';
import type { Table, TableMode } from '../../core/store/records';

/**
 * Limits are inclusive, so whole stakes fall in one band besides ALL: 10,000 is LOW and 10,001 is
 * MID.
 */
export const STAKE_BANDS = [
  { id: 'ALL', label: 'Tümü', min: 0, max: Number.POSITIVE_INFINITY },
  { id: 'LOW', label: '10K’ya kadar', min: 0, max: 10_000 },
  { id: 'MID', label: '25K – 100K', min: 10_001, max: 100_000 },
  { id: 'HIGH', label: '250K ve üstü', min: 100_001, max: Number.POSITIVE_INFINITY },
] as const;

/**
 * Derived from the list, so a new band extends this type by itself.
 */
export type StakeBandId = (typeof STAKE_BANDS)[number]['id'];

export interface TableFilters {
  stake: StakeBandId;
  mode: 'ALL' | TableMode;
  /**
   * If this is missing, it means 'ALL'. Code that reads it must apply that default, as both
   * functions below do.
   */
  game?: 'ALL' | GameKey;
  /** Hides full tables. */
  seatsOnly: boolean;
  hideLocked: boolean;
}

export const DEFAULT_TABLE_FILTERS: TableFilters = {
  stake: 'ALL',
  mode: 'ALL',
  game: 'ALL',
  seatsOnly: false,
  hideLocked: false,
};

interface FilterStore {
  filters: TableFilters;
  setFilters(filters: TableFilters): void;
  reset(): void;
}

/** The filters of `TableFilterSheet`, kept until the app closes. */
export const useTableFilters = create<FilterStore>()((set) => ({
  filters: DEFAULT_TABLE_FILTERS,
  // Replaces the filters as a whole, so the caller must pass unchanged fields too.
  setFilters: (filters) => set({ filters }),
  reset: () => set({ filters: DEFAULT_TABLE_FILTERS }),
}));

/**
 * A stake that `Number` can't read counts as 0; as NaN it would fail every comparison and drop out
 * even of ALL. An unknown band id accepts any stake.
 */
export function stakeInBand(stake: unknown, bandId: string): boolean {
  const band = STAKE_BANDS.find(({ id }) => id === bandId);
  const chips = Number(stake) || 0;
  return !band || (chips >= band.min && chips <= band.max);
}

export const isLockedTable = ({ isPrivate, hasPassword }: Table): boolean => Boolean(isPrivate || hasPassword);

export const isFullTable = ({ players, maxPlayers }: Table): boolean => players.length >= maxPlayers;

/** Whether the table is waiting for players and has a free seat. */
export const isWaitingWithFreeSeat = (table: Table): boolean => table.status === 'waiting' && !isFullTable(table);

/** Returns the table's mode. In Batak, playing in pairs is one of the game's options instead. */
const modeOf = ({ mode, options }: Table): TableMode => (options?.pairs ? 'ESLI' : mode);

/**
 * A table must pass all five conditions, and the order of the list is kept. The mode comes from
 * `modeOf`, so a table with the `pairs` option passes 'ESLI' whatever its `mode` says.
 */
export const applyTableFilters = (tables: readonly Table[], filters: TableFilters): Table[] => {
  const { stake, mode, game = 'ALL', seatsOnly, hideLocked } = filters;
  return tables.filter(
    (table) =>
      stakeInBand(table.stake, stake) &&
      (mode === 'ALL' || modeOf(table) === mode) &&
      (game === 'ALL' || normalizeGameKey(table.gameType) === game) &&
      !(seatsOnly && isFullTable(table)) &&
      !(hideLocked && isLockedTable(table)),
  );
};

/**
 * Counts the fields that differ from the defaults: stake 'HIGH' with `hideLocked` gives 2. A new
 * filter must be added both here and in `applyTableFilters`.
 */
export const activeFilterCount = ({ stake, mode, game = 'ALL', seatsOnly, hideLocked }: TableFilters): number =>
  [stake !== 'ALL', mode !== 'ALL', game !== 'ALL', seatsOnly, hideLocked].filter(Boolean).length;
