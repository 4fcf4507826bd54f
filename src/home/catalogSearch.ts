/*
 * Assigns games to category tabs, and counts or searches the games of a tab. Both work on the list
 * the caller passes, so games left out of it are neither counted nor found.
 */
import { GAMES, type GameKey } from '../core/catalog';
import { foldSearch } from '../core/turkish';

export type GameCategory = 'tas' | 'kart' | 'tahta' | 'sesli';
export type CategoryTab = 'tum' | GameCategory;

/**
 * The `Record` type makes a `GameKey` without a category a compile error.
 */
export const CATALOG_CATEGORY: Record<GameKey, GameCategory> = {
  okey101: 'tas',
  okey: 'tas',
  renk: 'kart',
  pisti: 'kart',
  batak: 'kart',
  tavla: 'tahta',
  gece: 'sesli',
  ciz: 'sesli',
  casus: 'sesli',
};

export const CATALOG_TABS: readonly { key: CategoryTab; label: string }[] = [
  { key: 'tum', label: 'Tümü' },
  { key: 'tas', label: 'Taş oyunları' },
  { key: 'kart', label: 'Kart oyunları' },
  { key: 'tahta', label: 'Tahta oyunları' },
  { key: 'sesli', label: 'Sesli oyunlar' },
];

const isIn = (tab: CategoryTab, game: GameKey) => tab === 'tum' || CATALOG_CATEGORY[game] === tab;

export const countGamesInCategoryTab = (games: readonly GameKey[], tab: CategoryTab): number =>
  games.filter((game) => isIn(tab, game)).length;

export function findGames(games: readonly GameKey[], tab: CategoryTab, query: string): GameKey[] {
  // Query and name are folded alike, so "ÇİZ" and "ciz" both find `ciz`.
  const foldedQuery = foldSearch(query);
  return games.filter((game) => isIn(tab, game) && foldSearch(GAMES[game].name).includes(foldedQuery));
}
