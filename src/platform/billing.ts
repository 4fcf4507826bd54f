import type { Purchase } from 'react-native-iap';

export interface PlayPurchase {
  productIds: string[];
  token: string;
  /** "purchased", "pending" or another word of the shop's. */
  state: string;
}

export interface PurchaseAnswer {
  /** "ok", "owned", "pending", "cancelled", "network", "unavailable", "item_unavailable", "developer_error" or another. */
  code: string;
  purchases: PlayPurchase[];
}

export interface ProductPrice {
  productId: string;
  price: string;
  currency: string;
}

export interface PlayBillingModule {
  purchase(productId: string, playerId: string | null): Promise<PurchaseAnswer>;
  /** What was paid for and not yet consumed. */
  pendingPurchases(): Promise<PlayPurchase[]>;
  /** Lets the product be bought again. */
  consume(token: string): Promise<void>;
  getProducts(productIds: string[]): Promise<ProductPrice[]>;
}

const CODES: Record<string, string> = {
  'already-owned': 'owned',
  'deferred-payment': 'pending',
  pending: 'pending',
  'user-cancelled': 'cancelled',
  'network-error': 'network',
  'service-disconnected': 'network',
  'service-timeout': 'network',
  'billing-unavailable': 'unavailable',
  'iap-not-available': 'unavailable',
  'item-unavailable': 'item_unavailable',
  'sku-not-found': 'item_unavailable',
  'developer-error': 'developer_error',
};

type Library = typeof import('react-native-iap');
type PurchaseListener = (purchases: PlayPurchase[]) => void;

const asPlayPurchase = (purchase: Purchase): PlayPurchase => ({
  productIds: purchase.ids?.length ? purchase.ids : [purchase.productId],
  token: purchase.purchaseToken ?? '',
  state: purchase.purchaseState,
});

const listeners = new Set<PurchaseListener>();
/** The purchase that the player is making now; the shop reports its outcome as an event. */
let running: { productId: string; settle: (answer: PurchaseAnswer) => void } | null = null;
let connection: Promise<Library> | undefined;

function connect(): Promise<Library> {
  connection ??= (async () => {
    const iap = require('react-native-iap') as Library;
    await iap.initConnection();
    iap.purchaseUpdatedListener((purchase) => {
      const made = asPlayPurchase(purchase);
      if (running && made.productIds.includes(running.productId)) {
        running.settle({ code: made.state === 'pending' ? 'pending' : 'ok', purchases: [made] });
      } else {
        for (const listener of listeners) listener([made]);
      }
    });
    iap.purchaseErrorListener(({ code }) => running?.settle({ code: CODES[code] ?? 'error', purchases: [] }));
    return iap;
  })();
  connection.catch(() => {
    connection = undefined;
  });
  return connection;
}

const billing: PlayBillingModule = {
  async purchase(productId, playerId) {
    const iap = await connect();
    return new Promise((resolve, reject) => {
      const settle = (answer: PurchaseAnswer) => {
        running = null;
        resolve(answer);
      };
      running = { productId, settle };
      iap
        .requestPurchase({
          request: { google: { skus: [productId], obfuscatedAccountId: playerId } },
          type: 'in-app',
        })
        .catch((error) => {
          running = null;
          reject(Object.assign(new Error('purchase_failed'), { code: CODES[error?.code] ?? 'error' }));
        });
    });
  },
  async pendingPurchases() {
    const iap = await connect();
    return (await iap.getAvailablePurchases()).map(asPlayPurchase);
  },
  async consume(token) {
    const iap = await connect();
    await iap.consumePurchaseAndroid(token);
  },
  async getProducts(productIds) {
    const iap = await connect();
    const products = (await iap.fetchProducts({ skus: productIds, type: 'in-app' })) ?? [];
    return products.map(({ id, displayPrice, currency }) => ({ productId: id, price: displayPrice, currency }));
  },
};

/** Null where nothing can be sold. */
export const playBilling = (): PlayBillingModule | null => billing;

/** Purchases that the shop reports outside a purchase call, such as a payment that has come through at last. */
export function onPlayPurchases(listener: PurchaseListener): () => void {
  listeners.add(listener);
  connect().catch(() => undefined);
  return () => listeners.delete(listener);
}
