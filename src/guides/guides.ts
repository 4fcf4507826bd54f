import type { GameKey } from '../core/catalog';
import type { Guide } from './guide';

/**
 * The guide of each game. A guide's module is loaded on first use, because loading all nine at once takes long on a
 * phone.
 */
export const GUIDES: Readonly<Record<GameKey, Guide>> = {
  get okey101() {
    return (require('./okey101/guide') as typeof import('./okey101/guide')).GUIDE;
  },
  get okey() {
    return (require('./okey/guide') as typeof import('./okey/guide')).GUIDE;
  },
  get renk() {
    return (require('./renk/guide') as typeof import('./renk/guide')).GUIDE;
  },
  get pisti() {
    return (require('./pisti/guide') as typeof import('./pisti/guide')).GUIDE;
  },
  get batak() {
    return (require('./batak/guide') as typeof import('./batak/guide')).GUIDE;
  },
  get tavla() {
    return (require('./tavla/guide') as typeof import('./tavla/guide')).GUIDE;
  },
  get gece() {
    return (require('./gece/guide') as typeof import('./gece/guide')).GUIDE;
  },
  get ciz() {
    return (require('./ciz/guide') as typeof import('./ciz/guide')).GUIDE;
  },
  get casus() {
    return (require('./casus/guide') as typeof import('./casus/guide')).GUIDE;
  },
};
