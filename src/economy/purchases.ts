import { numberOf, ownValue, type UncheckedRecord } from '../core/lookup';
import { api } from '../core/service/api';
import { refusalOf } from '../core/service/refusal';
import { neverStarted, stopwatch } from '../core/stopwatch';
import { useAppStore } from '../core/store';
import { refreshOwnUser, sessionGuard } from '../core/store/staleResponses';
import { storeGuards } from '../core/store/storeGuards';
import type { PurchaseResult } from '../core/store/storeTypes';
import { onAppActive } from '../platform/appState';
import { onPlayPurchases, type PlayPurchase, playBilling } from '../platform/billing';
import { markFirstOfferUsed } from './firstOffer';
import { type PlayPrice, setPlayPrices, useStoreCatalog } from './storeCatalog';

// The app consumes a purchase only after the service has credited it. Until then Google Play keeps it, and the next
// recovery finds it again, whatever crashed in between. A purchase token is worth money: send it to the service and
// nowhere else.

const RETRY_WAITS_MS = [1200, 3500];
/** Maximum milliseconds that a buyer waits. If the service never responds, the three attempts take over 90 seconds. */
const PATIENCE_MS = 15_000;
const RECOVERY_SPACING_MS = 60_000;
/**
 * Milliseconds until an unpaid or undelivered purchase is checked again. The wait doubles each time, up to `LATEST_MS`.
 */
const LATER_MS = 10_000;
const LATEST_MS = 300_000;

/** What became of a purchase that was sent to the service. */
type Outcome =
  | 'granted'
  /** The service had already credited it. */
  | 'known'
  /** Credited, but not to the player who is signed in now. */
  | 'elsewhere'
  /** Not paid yet. */
  | 'pending'
  /** Refused permanently. */
  | 'rejected'
  | 'retry';

const app = useAppStore.getState;

const mayBuy = () => app().isAuthenticated && !app().user.isGuest;

/** Tokens of purchases whose response was lost. The service may have credited them anyway. */
const unanswered = new Set<string>();

/** Sends a purchase to the service. Returns the response if the service credits it now, otherwise an outcome. */
async function bring(productId: string, purchaseToken: string) {
  const packageId = useStoreCatalog.getState().products.find(({ playProductId }) => playProductId === productId)?.id;
  try {
    const answer = await api.storePurchase({ packageId, productId, purchaseToken });
    // A service may report an unpaid purchase in a successful response.
    return Object.values(answer as UncheckedRecord).includes('purchase_pending') ? 'pending' : answer;
  } catch (error) {
    const refusal = refusalOf(error);
    if (refusal?.says('purchase_pending')) return 'pending';
    if (refusal?.status === 409 && refusal.says('receipt_used')) return 'known';
    return refusal?.status === 402 ? 'rejected' : 'retry';
  }
}

async function send({ productIds: [productId = ''], token, state }: PlayPurchase): Promise<Outcome> {
  if (state === 'pending') return 'pending';
  const billing = playBilling();
  if (!billing || state !== 'purchased') return 'rejected';

  const isSenderHere = sessionGuard();
  const { balance } = storeGuards;
  const answer = await bring(productId, token);
  if (answer === 'retry') unanswered.add(token);
  if (answer === 'retry' || answer === 'pending' || answer === 'rejected') return answer;

  const isKnown = answer === 'known';
  const isOld = isKnown && !unanswered.has(token);
  unanswered.delete(token);
  const isMine = isSenderHere() && (isKnown || answer.otherAccount !== true);
  if (isMine) {
    void markFirstOfferUsed();
    const chips = isKnown ? Number.NaN : numberOf(answer.chips);
    // If the balance has changed since the request, only the service knows which one is newer.
    if (isKnown || !Number.isFinite(chips) || storeGuards.balance !== balance) await refreshOwnUser(useAppStore);
    else app().applyPurchaseBalance(chips, answer.isVip === true);
  }
  await billing.consume(token).catch(() => undefined);
  if (!isMine) return 'elsewhere';
  return isOld ? 'known' : 'granted';
}

const deliveries = new Map<string, Promise<Outcome>>();
/** Tokens of the purchases that Google Play has reported since launch. */
const reported = new Set<string>();

/**
 * Sends a purchase to the service. A purchase in progress, an event and a recovery may deliver the same one at the same
 * time; they share one request.
 */
function deliver(purchase: PlayPurchase): Promise<Outcome> {
  reported.add(purchase.token);
  const running = deliveries.get(purchase.token);
  if (running) return running;
  const delivery = send(purchase).finally(() => deliveries.delete(purchase.token));
  deliveries.set(purchase.token, delivery);
  return delivery;
}

/** Stops when the buyer signs out, as any later request would be sent in the next player's name. */
async function deliverWithRetries(purchase: PlayPurchase, isBuyerHere: () => boolean): Promise<Outcome> {
  for (const wait of RETRY_WAITS_MS) {
    if (!isBuyerHere()) break;
    const outcome = await deliver(purchase);
    if (outcome !== 'retry') return outcome;
    await new Promise((resolve) => setTimeout(resolve, wait));
  }
  const outcome = isBuyerHere() ? await deliver(purchase) : 'retry';
  if (outcome === 'retry') recoverLater();
  return outcome;
}

const RESULTS: Record<Outcome, PurchaseResult> = {
  granted: 'ok',
  known: 'ok',
  elsewhere: 'failed',
  pending: 'pending',
  rejected: 'failed',
  retry: 'queued',
};

/** Results by the code that Google Play returns when a purchase didn't go through. */
const STORE_RESULTS: Record<string, PurchaseResult> = {
  pending: 'pending',
  cancelled: 'cancelled',
  network: 'offline',
  unavailable: 'unavailable',
  item_unavailable: 'unavailable',
  developer_error: 'unavailable',
};

/** Buys a product of the catalog. Resolves to "ok" only if the service has credited it to this player. */
export async function buyStoreProduct(productId: string): Promise<PurchaseResult> {
  const result = await buy(productId);
  // Google Play may report "cancelled" or "network" even though the player has paid.
  if (result !== 'ok' && result !== 'unavailable') recoverSoon();
  return result;
}

async function buy(productId: string): Promise<PurchaseResult> {
  const billing = playBilling();
  if (!billing) return 'unavailable';
  if (!mayBuy()) return 'failed';
  watchPurchases();
  const billingId = useStoreCatalog.getState().products.find(({ id }) => id === productId)?.playProductId;
  if (!billingId) return 'unavailable';

  const isBuyerHere = sessionGuard();
  const earlier = new Set(reported);
  const { code, purchases } = await billing.purchase(billingId, app().user.id || null).catch((error) => ({
    code: String(error?.code || 'error'),
    purchases: [] as PlayPurchase[],
  }));
  // If the product is still owned, some phones return the earlier purchase as if it were new.
  if (code === 'owned' || purchases.some(({ token }) => earlier.has(token))) return inTime(claimOwned(billingId));
  if (code !== 'ok') return ownValue(STORE_RESULTS, code) ?? 'failed';
  return inTime(deliverAll(purchases, billingId, isBuyerHere));
}

/** Delivers all purchases and returns the result for the requested product. */
async function deliverAll(purchases: PlayPurchase[], billingId: string, isBuyerHere: () => boolean) {
  let result: PurchaseResult = 'failed';
  for (const purchase of purchases) {
    const outcome = await deliverWithRetries(purchase, isBuyerHere);
    if (purchase.productIds.includes(billingId)) result = RESULTS[outcome];
  }
  return result;
}

/** Limits how long the buyer waits on a locked page. A paid purchase is delivered in any case. */
function inTime(delivery: Promise<PurchaseResult>): Promise<PurchaseResult> {
  let timer: ReturnType<typeof setTimeout>;
  let forget = () => {};
  const patience = new Promise<PurchaseResult>((resolve) => {
    const wait = () => {
      clearTimeout(timer);
      timer = setTimeout(resolve, PATIENCE_MS, 'queued');
    };
    wait();
    // The time may run out in the background, with the response waiting to be read. Start it again on return.
    forget = onAppActive(wait);
  });
  return Promise.race([delivery, patience]).finally(() => {
    clearTimeout(timer);
    forget();
  });
}

/** Delivers an earlier purchase of the product that Google Play still holds. */
async function claimOwned(billingId: string): Promise<PurchaseResult> {
  // A recovery that was already running may have listed the purchases before this one was there.
  for (let look = 0; look < 2; look += 1) {
    const found = await recover();
    if (!found) return 'queued';
    const outcome = found.find(({ productIds }) => productIds.includes(billingId))?.outcome;
    // It was credited long ago and just never consumed, so the player gets nothing now.
    if (outcome) return outcome === 'known' ? 'failed' : RESULTS[outcome];
  }
  return 'failed';
}

/** The purchases that Google Play held, with their outcomes; null if it couldn't be queried. */
type Recovery = { productIds: string[]; outcome: Outcome }[] | null;

let recovery: Promise<Recovery> | null = null;
let sinceRecovery = neverStarted;

function recover(): Promise<Recovery> {
  if (recovery) return recovery;
  sinceRecovery = stopwatch();
  recovery = lookThrough().finally(() => {
    recovery = null;
  });
  return recovery;
}

async function lookThrough(): Promise<Recovery> {
  const purchases = await playBilling()
    ?.pendingPurchases()
    .catch(() => null);
  if (!purchases) return null;
  const found: Recovery = [];
  for (const purchase of purchases) {
    reported.add(purchase.token);
    // Any signed-in player except a guest may send it: the service credits the one who paid.
    const outcome = mayBuy() ? await deliver(purchase) : 'retry';
    found.push({ productIds: purchase.productIds, outcome });
  }
  // Google Play doesn't always notify the app when somebody has paid in cash at a shop.
  if (found.some(({ outcome }) => outcome === 'retry' || outcome === 'pending')) recoverLater();
  else laterMs = LATER_MS;
  return found;
}

let later: ReturnType<typeof setTimeout> | undefined;
let laterMs = LATER_MS;

/** Schedules another recovery. The player was promised the chips as soon as the connection is back. */
function recoverLater() {
  clearTimeout(later);
  later = setTimeout(async () => {
    // If Google Play can't be queried now, it still holds what was paid.
    if (mayBuy() && !(await recover())) recoverLater();
  }, laterMs);
  laterMs = Math.min(2 * laterMs, LATEST_MS);
}

/** Schedules a recovery in `LATER_MS`. Google Play may not list a purchase right after it was made. */
function recoverSoon() {
  laterMs = LATER_MS;
  recoverLater();
}

/**
 * Delivers purchases that were paid but never arrived. Returns how many this player has been credited, now or earlier.
 */
export async function recoverStorePurchases({ force = false } = {}): Promise<number> {
  if (!playBilling() || !mayBuy()) return 0;
  watchPurchases();
  if (!recovery && !force && sinceRecovery() < RECOVERY_SPACING_MS) {
    recoverSoon();
    return 0;
  }
  const found = (await recover()) ?? [];
  return found.filter(({ outcome }) => outcome === 'granted' || outcome === 'known').length;
}

let watches = false;

/** Delivers purchases as Google Play reports them. A payment may go through long after the player has left the shop. */
function watchPurchases() {
  if (watches) return;
  watches = true;
  onPlayPurchases((purchases) => {
    if (!mayBuy()) return;
    for (const purchase of purchases) {
      if (purchase.state === 'purchased') void deliverWithRetries(purchase, sessionGuard());
    }
  });
  onAppActive(() => void recoverStorePurchases());
}

/** Shows Google Play's prices, which are in the currency of the player's country. */
export async function refreshPlayPrices(): Promise<void> {
  const { products, source } = useStoreCatalog.getState();
  const billingIds = products.flatMap(({ playProductId }) => playProductId ?? []);
  const billing = billingIds.length > 0 ? playBilling() : null;
  const offered = billing ? await billing.getProducts(billingIds).catch(() => null) : [];
  if (!offered) return;
  const prices = new Map<string, PlayPrice>();
  for (const { productId, price, currency } of offered) if (price) prices.set(productId, { label: price, currency });
  if (prices.size > 0) setPlayPrices(prices);
  if (source === 'server') useStoreCatalog.setState({ isCurrent: true });
}
