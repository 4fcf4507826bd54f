import type { PurchaseResult } from './storeTypes';

/**
 * What the core asks of the shop. The shop puts its functions here as it loads, so that the first screen comes without
 * it; until then nothing can be bought and the built-in lists are shown.
 */
export const shop = {
  /** Shows the catalog of an earlier run, or the built-in one. */
  hydrateStoreProducts: async (): Promise<void> => {},
  /** Takes an answer of the service's catalog; true when it held products. */
  applyServerCatalog: (_answer: object): boolean => false,
  refreshPlayPrices: async (): Promise<void> => {},
  /** Credits what was paid for but never arrived. */
  recoverStorePurchases: async (_options?: { force?: boolean }): Promise<number> => 0,
  buyStoreProduct: async (_productId: string): Promise<PurchaseResult> => 'unavailable',
};
