import type { PurchaseResult } from './storeTypes';

/**
 * The shop's functions that the core calls. The app replaces these defaults, which sell and load nothing. The code for
 * Google Play loads later, so that it doesn't delay the first screen.
 */
export const shop = {
  /** Shows the catalog of an earlier run or the built-in one, unless the service has already sent its catalog. */
  hydrateStoreProducts: async (): Promise<void> => {},
  /** Loads the service's catalog. */
  refreshCatalog: async (): Promise<void> => {},
  /** Loads the prices of the catalog's products from the phone's store. */
  refreshPlayPrices: async (): Promise<void> => {},
  /** Credits purchases that were paid for but never credited. */
  recoverStorePurchases: async (_options?: { force?: boolean }): Promise<number> => 0,
  buyStoreProduct: async (_productId: string): Promise<PurchaseResult> => 'unavailable',
};
