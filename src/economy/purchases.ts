import { ownPropertyOf, parseNumber, type UncheckedRecord } from '../core/lookup';
import { api } from '../core/service/api';
import { refusalOf } from '../core/service/refusal';
import { startStopwatch, unstartedStopwatch } from '../core/stopwatch';
import { useAppStore } from '../core/store';
import { internalStoreState } from '../core/store/internalStoreState';
import { refreshOwnUser, stillSignedInGuard } from '../core/store/staleResponses';
import type { PurchaseResult } from '../core/store/storeTypes';
import { onAppActive } from '../platform/appState';
import { onPlayPurchases, type PlayPurchase, playBilling } from '../platform/billing';
import { markFirstOfferUsed } from './firstOffer';
import { type GooglePlayPrice, setPlayPrices, useStoreCatalog } from './storeCatalog';

// The app consumes a purchase only after the service has accepted it. Until then Google Play keeps it, so
// `recoverStorePurchases` finds it again, whatever crashed in between. A purchase token is worth money: give it only to
// the service and to Google Play.

const RETRY_WAITS_MS = [1200, 3500];
/**
 * Milliseconds after which a buyer no longer has to wait for the delivery. If the service never responds, all three
 * attempts together take over 90 seconds.
 */
const BUYER_TIMEOUT_MS = 15_000;
const MIN_RECOVERY_INTERVAL_MS = 60_000;
/**
 * Milliseconds until an unpaid or undelivered purchase is checked again. The wait doubles each time, up to
 * `MAX_RETRY_MS`.
 */
const MIN_RETRY_MS = 10_000;
const MAX_RETRY_MS = 300_000;

/** What became of a purchase. */
type Outcome =
  | 'granted'
  /** The service had already credited it. */
  | 'known'
  /** Accepted, but not for the player who is signed in now. */
  | 'elsewhere'
  /** Not paid yet. */
  | 'pending'
  /** Refused by the service, or neither paid nor waiting for its payment. */
  | 'rejected'
  | 'retry';

const getAppState = useAppStore.getState;

const canBuy = () => getAppState().isAuthenticated && !getAppState().user.isGuest;

/** Tokens of purchases that have to be sent again. The service may have credited them at an earlier attempt. */
const unansweredTokens = new Set<string>();

/** Sends a purchase to the service. Returns the response if the service accepts it, otherwise an outcome. */
async function requestCredit(productId: string, purchaseToken: string) {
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

async function sendPurchase({ productIds: [productId = ''], token, state }: PlayPurchase): Promise<Outcome> {
  if (state === 'pending') return 'pending';
  const billing = playBilling();
  if (!billing || state !== 'purchased') return 'rejected';

  const isStillSignedIn = stillSignedInGuard();
  const { balanceVersion } = internalStoreState;
  const answer = await requestCredit(productId, token);
  if (answer === 'retry') unansweredTokens.add(token);
  if (answer === 'retry' || answer === 'pending' || answer === 'rejected') return answer;

  const isKnown = answer === 'known';
  const wasCreditedBefore = isKnown && !unansweredTokens.has(token);
  unansweredTokens.delete(token);
  const isMine = isStillSignedIn() && (isKnown || answer.otherAccount !== true);
  if (isMine) {
    void markFirstOfferUsed();
    const chips = isKnown ? Number.NaN : parseNumber(answer.chips);
    // Reload the balance if the response doesn't contain it. Also reload it if it has changed since the request,
    // because the balance in the response may be older.
    if (isKnown || !Number.isFinite(chips) || internalStoreState.balanceVersion !== balanceVersion)
      await refreshOwnUser(useAppStore);
    else getAppState().applyPurchaseBalance(chips, answer.isVip === true);
  }
  await billing.consume(token).catch(() => undefined);
  if (!isMine) return 'elsewhere';
  return wasCreditedBefore ? 'known' : 'granted';
}

const deliveries = new Map<string, Promise<Outcome>>();
/** Tokens of the purchases that the app has tried to deliver, or has found at Google Play, since launch. */
const reportedTokens = new Set<string>();

/**
 * Sends a purchase to the service. The buyer's own purchase, an event from Google Play and a recovery may all deliver
 * the same purchase at the same time. They share one request.
 */
function deliver(purchase: PlayPurchase): Promise<Outcome> {
  reportedTokens.add(purchase.token);
  const running = deliveries.get(purchase.token);
  if (running) return running;
  const delivery = sendPurchase(purchase).finally(() => deliveries.delete(purchase.token));
  deliveries.set(purchase.token, delivery);
  return delivery;
}

/**
 * Delivers a purchase in up to three attempts. If they all fail or the buyer signs out, leaves the purchase to a later
 * recovery.
 */
async function deliverWithRetries(purchase: PlayPurchase, isStillSignedIn: () => boolean): Promise<Outcome> {
  for (const waitMs of RETRY_WAITS_MS) {
    if (!isStillSignedIn()) break;
    const outcome = await deliver(purchase);
    if (outcome !== 'retry') return outcome;
    await new Promise((resolve) => setTimeout(resolve, waitMs));
  }
  const outcome = isStillSignedIn() ? await deliver(purchase) : 'retry';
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

/** Results by the code of a purchase that hasn't gone through (see `BillingAnswer`). */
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
  if (!canBuy()) return 'failed';
  watchPurchases();
  const billingId = useStoreCatalog.getState().products.find(({ id }) => id === productId)?.playProductId;
  if (!billingId) return 'unavailable';

  const isStillSignedIn = stillSignedInGuard();
  const earlierTokens = new Set(reportedTokens);
  const { code, purchases } = await billing.purchase(billingId, getAppState().user.id || null).catch((error) => ({
    code: String(error?.code || 'error'),
    purchases: [] as PlayPurchase[],
  }));
  // If the product is still owned, Google Play may return the earlier purchase as if it were new.
  if (code === 'owned' || purchases.some(({ token }) => earlierTokens.has(token)))
    return withTimeout(claimOwned(billingId));
  if (code !== 'ok') return ownPropertyOf(STORE_RESULTS, code) ?? 'failed';
  return withTimeout(deliverAll(purchases, billingId, isStillSignedIn));
}

/** Delivers all purchases and returns the result for the requested product. */
async function deliverAll(purchases: PlayPurchase[], billingId: string, isStillSignedIn: () => boolean) {
  let result: PurchaseResult = 'failed';
  for (const purchase of purchases) {
    const outcome = await deliverWithRetries(purchase, isStillSignedIn);
    if (purchase.productIds.includes(billingId)) result = RESULTS[outcome];
  }
  return result;
}

/**
 * Resolves to "queued" if the delivery takes too long, so that the buyer doesn't have to wait on a locked page. The
 * delivery itself continues.
 */
function withTimeout(delivery: Promise<PurchaseResult>): Promise<PurchaseResult> {
  let timer: ReturnType<typeof setTimeout>;
  let unsubscribe = () => {};
  const timeout = new Promise<PurchaseResult>((resolve) => {
    const startTimer = () => {
      clearTimeout(timer);
      timer = setTimeout(resolve, BUYER_TIMEOUT_MS, 'queued');
    };
    startTimer();
    // Restart the timer when the player returns to the app. In the background, the time may run out even if the
    // response is already waiting to be read.
    unsubscribe = onAppActive(startTimer);
  });
  return Promise.race([delivery, timeout]).finally(() => {
    clearTimeout(timer);
    unsubscribe();
  });
}

/** Delivers an earlier purchase of the product, which Google Play still holds. */
async function claimOwned(billingId: string): Promise<PurchaseResult> {
  // Try twice: if a recovery was already running, it may have listed the purchases before this one was made.
  for (let attempt = 0; attempt < 2; attempt += 1) {
    const found = await recover();
    if (!found) return 'queued';
    const outcome = found.find(({ productIds }) => productIds.includes(billingId))?.outcome;
    // "known" means here that the purchase had been credited before and just never consumed, so the player gets nothing
    // now.
    if (outcome) return outcome === 'known' ? 'failed' : RESULTS[outcome];
  }
  return 'failed';
}

/** The purchases that Google Play held, with their outcomes; null if Google Play couldn't be queried. */
type Recovery = { productIds: string[]; outcome: Outcome }[] | null;

let recovery: Promise<Recovery> | null = null;
let sinceRecovery = unstartedStopwatch;

function recover(): Promise<Recovery> {
  if (recovery) return recovery;
  sinceRecovery = startStopwatch();
  recovery = deliverHeldPurchases().finally(() => {
    recovery = null;
  });
  return recovery;
}

async function deliverHeldPurchases(): Promise<Recovery> {
  const purchases = await playBilling()
    ?.pendingPurchases()
    .catch(() => null);
  if (!purchases) return null;
  const found: Recovery = [];
  for (const purchase of purchases) {
    reportedTokens.add(purchase.token);
    // Any signed-in player except a guest may send the purchase, because the service credits the one who paid.
    const outcome = canBuy() ? await deliver(purchase) : 'retry';
    found.push({ productIds: purchase.productIds, outcome });
  }
  // Check unfinished purchases again later. Google Play doesn't always notify the app when somebody has paid in cash at
  // a shop.
  if (found.some(({ outcome }) => outcome === 'retry' || outcome === 'pending')) recoverLater();
  else retryMs = MIN_RETRY_MS;
  return found;
}

let retryTimer: ReturnType<typeof setTimeout> | undefined;
let retryMs = MIN_RETRY_MS;

/**
 * Schedules another recovery. After a failed delivery, the shop may have told the player that the chips will arrive
 * when the connection is back.
 */
function recoverLater() {
  clearTimeout(retryTimer);
  retryTimer = setTimeout(async () => {
    // If Google Play can't be queried now, try again later: it still holds what was paid.
    if (canBuy() && !(await recover())) recoverLater();
  }, retryMs);
  retryMs = Math.min(2 * retryMs, MAX_RETRY_MS);
}

/**
 * Schedules a recovery in `MIN_RETRY_MS`, not at once, because Google Play may not list a purchase right after it was
 * made.
 */
function recoverSoon() {
  retryMs = MIN_RETRY_MS;
  recoverLater();
}

/**
 * Delivers purchases that were paid but never arrived. Returns the number of purchases that have been credited to this
 * player, now or earlier. If the last recovery has ended but began less than a minute ago, only schedules another one
 * and returns 0, unless `force` is set.
 */
export async function recoverStorePurchases({ force = false } = {}): Promise<number> {
  if (!playBilling() || !canBuy()) return 0;
  watchPurchases();
  if (!recovery && !force && sinceRecovery() < MIN_RECOVERY_INTERVAL_MS) {
    recoverSoon();
    return 0;
  }
  const found = (await recover()) ?? [];
  return found.filter(({ outcome }) => outcome === 'granted' || outcome === 'known').length;
}

let isWatching = false;

/** Delivers purchases as Google Play reports them. A payment may go through long after the player has left the shop. */
function watchPurchases() {
  if (isWatching) return;
  isWatching = true;
  onPlayPurchases((purchases) => {
    if (!canBuy()) return;
    for (const purchase of purchases) {
      if (purchase.state === 'purchased') void deliverWithRetries(purchase, stillSignedInGuard());
    }
  });
  onAppActive(() => void recoverStorePurchases());
}

/** Shows Google Play's prices, which are in the currency of the player's country. */
export async function refreshPlayPrices(): Promise<void> {
  const { products, source } = useStoreCatalog.getState();
  const billingIds = products.flatMap(({ playProductId }) => playProductId ?? []);
  const billing = billingIds.length > 0 ? playBilling() : null;
  const playProducts = billing ? await billing.getProducts(billingIds).catch(() => null) : [];
  if (!playProducts) return;
  const prices = new Map<string, GooglePlayPrice>();
  for (const { productId, price, currency } of playProducts)
    if (price) prices.set(productId, { label: price, currency });
  if (prices.size > 0) setPlayPrices(prices);
  if (source === 'server') useStoreCatalog.setState({ isCurrent: true });
}
