import type { GameKey } from '../core/catalog';
import { type LazyComponentType, lazyScreen } from '../ui/lazyScreen';

/** The table screen of each game. Each is loaded when it is first opened, or in advance once the app is idle. */
export const gameScreens: Record<GameKey, LazyComponentType<unknown>> = {
  okey101: lazyScreen(() => import('./okey101/Okey101Screen').then((file) => file.Okey101Screen)),
  okey: lazyScreen(() => import('./okey/OkeyGameScreen').then((file) => file.OkeyGameScreen)),
  pisti: lazyScreen(() => import('./pisti/PistiScreen').then((file) => file.PistiScreen)),
  renk: lazyScreen(() => import('./renk/RenkAtakScreen').then((file) => file.RenkAtakScreen)),
  batak: lazyScreen(() => import('./batak/BatakScreen').then((file) => file.BatakScreen)),
  tavla: lazyScreen(() => import('./tavla/TavlaScreen').then((file) => file.TavlaScreen)),
  gece: lazyScreen(() => import('./gece/GeceKoyuScreen').then((file) => file.GeceKoyuScreen)),
  ciz: lazyScreen(() => import('./ciz/CizBilScreen').then((file) => file.CizBilScreen)),
  casus: lazyScreen(() => import('./casus/CasusKimScreen').then((file) => file.CasusKimScreen)),
};
