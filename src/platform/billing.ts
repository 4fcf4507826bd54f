import type { Purchase } from 'react-native-iap';
import { onAppState } from './appState';

export interface PlayPurchase {
  productIds: string[];
  token: string;
  /** "purchased", "pending" or another state that the shop reports. */
  state: string;
}

export interface BillingAnswer {
  /**
   * Such as "ok", "owned", "pending", "cancelled", "network", "unavailable", "item_unavailable", "developer_error" or
   * "error".
   */
  code: string;
  purchases: PlayPurchase[];
}

export interface ProductPrice {
  productId: string;
  price: string;
  currency: string;
}

export interface PlayBillingModule {
  purchase(productId: string, playerId: string | null): Promise<BillingAnswer>;
  /** Returns the purchases that haven't been consumed yet. Some may still be waiting for their payment. */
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
  'connection-closed': 'network',
  'not-prepared': 'network',
  'service-timeout': 'network',
  'service-error': 'network',
  'init-connection': 'unavailable',
  'billing-unavailable': 'unavailable',
  'iap-not-available': 'unavailable',
  'query-product': 'unavailable',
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

/**
 * Error codes for a lost connection. The shop can drop the connection at any time, and reports that only in response to
 * the next request.
 */
const CONNECTION_LOST = ['not-prepared', 'service-disconnected', 'connection-closed'];

/**
 * Milliseconds to wait for the outcome of a purchase after its request has ended. The shop reports the outcome as an
 * event at about the same time.
 */
const OUTCOME_TIMEOUT_MS = 1000;
/**
 * Milliseconds from the player's return to the app until a purchase without an outcome counts as cancelled. The app
 * isn't active while the shop's window is open, and that window can close without an event.
 */
const CANCEL_TIMEOUT_MS = 10_000;

const listeners = new Set<PurchaseListener>();
/** The purchase in progress. The shop reports its outcome as an event. */
let runningPurchase: {
  productId: string;
  settle: (answer: BillingAnswer) => void;
  fail: (error: ShopError) => void;
} | null = null;
/**
 * Number of purchase requests that the library is still waiting for. Until they end, the library accepts no other
 * purchase, and only closing the connection cancels them. If the phone's clock is fast, a request can remain open
 * although the player has paid.
 */
let pendingRequests = 0;
let connection: Promise<Library> | undefined;
let isListening = false;

interface ShopError {
  code?: string;
  message?: string;
}

/** Some of the library's functions give the error code only as part of the message. */
const isConnectionLost = (error: ShopError | null) =>
  CONNECTION_LOST.some((code) => error?.code === code || error?.message?.includes(`"${code}"`));

async function openConnection({ anew = false } = {}): Promise<Library> {
  const iap = require('react-native-iap') as Library;
  if (anew) {
    await iap.endConnection();
    isListening = false;
  }
  await iap.initConnection();
  // The library keeps its listeners when the shop drops the connection, but not after `endConnection`.
  if (!isListening) addShopListeners(iap);
  isListening = true;
  return iap;
}

function connect(): Promise<Library> {
  connection ??= openConnection();
  connection.catch(() => {
    connection = undefined;
  });
  return connection;
}

function addShopListeners(iap: Library): void {
  iap.purchaseUpdatedListener((purchase) => {
    const playPurchase = asPlayPurchase(purchase);
    if (runningPurchase && playPurchase.productIds.includes(runningPurchase.productId)) {
      runningPurchase.settle({ code: playPurchase.state === 'pending' ? 'pending' : 'ok', purchases: [playPurchase] });
    } else {
      for (const listener of listeners) listener([playPurchase]);
    }
  });
  iap.purchaseErrorListener((error) => runningPurchase?.fail(error));
}

/** Sends a request to the shop. If the connection turns out to be lost, sends it once more over a new one. */
async function sendToShop<Answer>(request: (iap: Library) => Promise<Answer>): Promise<Answer> {
  const usedConnection = connect();
  try {
    return await request(await usedConnection);
  } catch (error) {
    if (!isConnectionLost(error as ShopError | null)) throw error;
    if (connection === usedConnection) connection = undefined;
    return request(await connect());
  }
}

function buy(iap: Library, productId: string, playerId: string | null): Promise<BillingAnswer> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let unsubscribe = () => {};
  return new Promise<BillingAnswer>((resolve, reject) => {
    unsubscribe = onAppState((isActive) => {
      clearTimeout(timer);
      if (isActive) timer = setTimeout(reject, CANCEL_TIMEOUT_MS, { code: 'user-cancelled' });
    });
    runningPurchase = { productId, settle: resolve, fail: reject };
    pendingRequests += 1;
    iap
      .requestPurchase({
        request: { google: { skus: [productId], obfuscatedAccountId: playerId } },
        type: 'in-app',
      })
      .finally(() => {
        pendingRequests -= 1;
      })
      .then(() => setTimeout(() => reject(new Error('Google Play did not respond')), OUTCOME_TIMEOUT_MS), reject);
  }).finally(() => {
    clearTimeout(timer);
    unsubscribe();
    runningPurchase = null;
  });
}

const billing: PlayBillingModule = {
  purchase(productId, playerId) {
    if (pendingRequests > 0) connection = openConnection({ anew: true });
    return sendToShop((iap) => buy(iap, productId, playerId)).catch((error: ShopError | null) => ({
      code: CODES[String(error?.code)] ?? 'error',
      purchases: [],
    }));
  },
  async pendingPurchases() {
    return (await sendToShop((iap) => iap.getAvailablePurchases())).map(asPlayPurchase);
  },
  async consume(token) {
    await sendToShop((iap) => iap.consumePurchaseAndroid(token));
  },
  async getProducts(productIds) {
    const products = (await sendToShop((iap) => iap.fetchProducts({ skus: productIds, type: 'in-app' }))) ?? [];
    return products.map(({ id, displayPrice, currency }) => ({ productId: id, price: displayPrice, currency }));
  },
};

/** Returns the shop. Phones and browsers both have one; null would mean that nothing can be sold. */
export const playBilling = (): PlayBillingModule | null => billing;

/** Reports purchases that don't belong to a running `purchase` call, such as a payment that was approved later. */
export function onPlayPurchases(listener: PurchaseListener): () => void {
  listeners.add(listener);
  connect().catch(() => undefined);
  return () => listeners.delete(listener);
}
