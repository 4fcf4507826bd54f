import type { GameKey } from '../core/catalog';
import { type LazyScreen, lazyScreen } from '../ui/lazyScreen';

/** The table of each game, loaded when it is first played. A game without one says that it is still to come. */
export const gameScreens: Partial<Record<GameKey, LazyScreen<unknown>>> = {
  okey101: lazyScreen(() => import('../games/okey101/Okey101Screen').then((file) => file.Okey101Screen)),
  pisti: lazyScreen(() => import('../games/pisti/PistiScreen').then((file) => file.PistiScreen)),
};
