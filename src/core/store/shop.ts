import type { PurchaseResult } from './storeTypes';

/**
 * What the core asks of the shop. The app puts the shop's functions here, which load its code when they are called: the
 * first screen comes without it. What isn't there yet sells nothing and shows the built-in lists.
 */
export const shop = {
  /** Shows the catalog of an earlier run, or the built-in one. */
  hydrateStoreProducts: async (): Promise<void> => {},
  /** Asks the service for its catalog. */
  refreshCatalog: async (): Promise<void> => {},
  /** Asks the phone's store for its prices of what the catalog holds. */
  refreshPlayPrices: async (): Promise<void> => {},
  /** Credits what was paid for but never arrived. */
  recoverStorePurchases: async (_options?: { force?: boolean }): Promise<number> => 0,
  buyStoreProduct: async (_productId: string): Promise<PurchaseResult> => 'unavailable',
};
