import type { Purchase } from 'react-native-iap';
import { onAppState } from './appState';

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

/** The shop lets go of the app whenever it likes, and says so only when it is asked for something. */
const CONNECTION_LOST = ['not-prepared', 'service-disconnected', 'connection-closed'];

/** The shop's word about a purchase comes as an event, around the time when the request for it ends. */
const LAST_WORD_MS = 1000;
/** The shop's window can end without a word. While it is open the app isn't in front. */
const SILENCE_MS = 10_000;

const listeners = new Set<PurchaseListener>();
/** The purchase that the player is making now; the shop reports its outcome as an event. */
let running: { productId: string; settle: (answer: PurchaseAnswer) => void; fail: (error: ShopError) => void } | null =
  null;
/**
 * Requests for which the library still waits. It takes no other beside them, and lets go of them only with the connection. It
 * knows a new purchase by the phone's clock: where that is ahead it waits on after the player has paid.
 */
let unended = 0;
let connection: Promise<Library> | undefined;
let listening = false;

interface ShopError {
  code?: string;
  message?: string;
}

/** Some of the library's calls hide the code in the text of their error. */
const isLost = (error: ShopError | null) =>
  CONNECTION_LOST.some((code) => error?.code === code || error?.message?.includes(`"${code}"`));

async function begin({ anew = false } = {}): Promise<Library> {
  const iap = require('react-native-iap') as Library;
  if (anew) {
    await iap.endConnection();
    listening = false;
  }
  await iap.initConnection();
  // They outlive a connection that the shop has dropped, but not one that was ended.
  if (!listening) listen(iap);
  listening = true;
  return iap;
}

function connect(): Promise<Library> {
  connection ??= begin();
  connection.catch(() => {
    connection = undefined;
  });
  return connection;
}

function listen(iap: Library): void {
  iap.purchaseUpdatedListener((purchase) => {
    const made = asPlayPurchase(purchase);
    if (running && made.productIds.includes(running.productId)) {
      running.settle({ code: made.state === 'pending' ? 'pending' : 'ok', purchases: [made] });
    } else {
      for (const listener of listeners) listener([made]);
    }
  });
  iap.purchaseErrorListener((error) => running?.fail(error));
}

/** Asks the shop for something, and once more over a new connection when the old one turns out to be gone. */
async function ask<Answer>(request: (iap: Library) => Promise<Answer>): Promise<Answer> {
  const used = connect();
  try {
    return await request(await used);
  } catch (error) {
    if (!isLost(error as ShopError | null)) throw error;
    if (connection === used) connection = undefined;
    return request(await connect());
  }
}

function buy(iap: Library, productId: string, playerId: string | null): Promise<PurchaseAnswer> {
  let silence: ReturnType<typeof setTimeout> | undefined;
  let forget = () => {};
  return new Promise<PurchaseAnswer>((resolve, reject) => {
    forget = onAppState((isInFront) => {
      clearTimeout(silence);
      if (isInFront) silence = setTimeout(reject, SILENCE_MS, { code: 'user-cancelled' });
    });
    running = { productId, settle: resolve, fail: reject };
    unended += 1;
    iap
      .requestPurchase({
        request: { google: { skus: [productId], obfuscatedAccountId: playerId } },
        type: 'in-app',
      })
      .finally(() => {
        unended -= 1;
      })
      .then(() => setTimeout(() => reject(new Error('The shop says nothing')), LAST_WORD_MS), reject);
  }).finally(() => {
    clearTimeout(silence);
    forget();
    running = null;
  });
}

const billing: PlayBillingModule = {
  purchase(productId, playerId) {
    if (unended > 0) connection = begin({ anew: true });
    return ask((iap) => buy(iap, productId, playerId)).catch((error: ShopError | null) => ({
      code: CODES[String(error?.code)] ?? 'error',
      purchases: [],
    }));
  },
  async pendingPurchases() {
    return (await ask((iap) => iap.getAvailablePurchases())).map(asPlayPurchase);
  },
  async consume(token) {
    await ask((iap) => iap.consumePurchaseAndroid(token));
  },
  async getProducts(productIds) {
    const products = (await ask((iap) => iap.fetchProducts({ skus: productIds, type: 'in-app' }))) ?? [];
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
