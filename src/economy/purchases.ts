import { type Loose, numberOf, own } from '../core/lookup';
import { api } from '../core/service/api';
import { refusalOf } from '../core/service/refusal';
import { longAgo, stopwatch } from '../core/stopwatch';
import { useAppStore } from '../core/store';
import { refreshOwnRecord, stillPlaying } from '../core/store/lateAnswers';
import { storeGuards } from '../core/store/storeGuards';
import type { PurchaseResult } from '../core/store/storeTypes';
import { onAppActive } from '../platform/appState';
import { onPlayPurchases, type PlayPurchase, playBilling } from '../platform/billing';
import { markFirstOfferUsed } from './firstOffer';
import { type PlayPrice, setPlayPrices, useStoreCatalog } from './storeCatalog';

// The service credits a purchase, and only then is it consumed. Until that has happened the phone's store keeps it, and the
// next look through its purchases finds it again, whatever died in between. A token is money: it goes to the service and
// nowhere else.

const RETRY_WAITS_MS = [1200, 3500];
/** On a line that has gone silent the three attempts take more than a minute and a half. */
const PATIENCE_MS = 15_000;
const RECOVERY_SPACING_MS = 60_000;
/** What waits for its payment or for the service is looked at again after this long, and then less and less often. */
const LATER_MS = 10_000;
const LATEST_MS = 300_000;

/** What became of a purchase that was brought to the service. */
type Outcome =
  | 'granted'
  /** The service had credited it before. */
  | 'known'
  /** It belongs to another player, who has it now. */
  | 'elsewhere'
  /** Not paid yet. */
  | 'pending'
  /** Refused for good. */
  | 'rejected'
  | 'retry';

const app = useAppStore.getState;

const mayBuy = () => app().isAuthenticated && !app().user.isGuest;

/** Purchases whose answer got lost. The service may have credited them all the same. */
const unanswered = new Set<string>();

/** Brings a purchase to the service: what it has credited, or why it hasn't. */
async function bring(productId: string, purchaseToken: string) {
  const packageId = useStoreCatalog.getState().products.find(({ playProductId }) => playProductId === productId)?.id;
  try {
    const answer = await api.storePurchase({ packageId, productId, purchaseToken });
    // A service may report an unpaid purchase in a success.
    return Object.values(answer as Loose).includes('purchase_pending') ? 'pending' : answer;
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

  const isSenderHere = stillPlaying();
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
    // When another balance has come in between, only the service knows which is the newer one.
    if (isKnown || !Number.isFinite(chips) || storeGuards.balance !== balance) await refreshOwnRecord(useAppStore);
    else app().applyPurchaseBalance(chips, answer.isVip === true);
  }
  await billing.consume(token).catch(() => undefined);
  if (!isMine) return 'elsewhere';
  return isOld ? 'known' : 'granted';
}

const deliveries = new Map<string, Promise<Outcome>>();
/** The tokens that the phone's store has reported since the app was opened. */
const reported = new Set<string>();

/** Purchase, event and recovery can hold the same purchase at the same time: it goes out once. */
function deliver(purchase: PlayPurchase): Promise<Outcome> {
  reported.add(purchase.token);
  const running = deliveries.get(purchase.token);
  if (running) return running;
  const delivery = send(purchase).finally(() => deliveries.delete(purchase.token));
  deliveries.set(purchase.token, delivery);
  return delivery;
}

/** Ends when the buyer leaves: what goes out after that would carry the next player's name. */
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

/** By what the phone's store says when nothing was paid. */
const STORE_RESULTS: Record<string, PurchaseResult> = {
  pending: 'pending',
  cancelled: 'cancelled',
  network: 'offline',
  unavailable: 'unavailable',
  item_unavailable: 'unavailable',
  developer_error: 'unavailable',
};

/** Buys a product of the catalog. Gives "ok" only when the service has credited it to this player. */
export async function buyStoreProduct(productId: string): Promise<PurchaseResult> {
  const result = await buy(productId);
  // The store also says "cancelled" or "network" of what was paid for.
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

  const isBuyerHere = stillPlaying();
  const earlier = new Set(reported);
  const { code, purchases } = await billing.purchase(billingId, app().user.id || null).catch((error) => ({
    code: String(error?.code || 'error'),
    purchases: [] as PlayPurchase[],
  }));
  // Of a product that is still owned some phones hand out the earlier purchase as if it had just been made.
  if (code === 'owned' || purchases.some(({ token }) => earlier.has(token))) return inTime(claimOwned(billingId));
  if (code !== 'ok') return own(STORE_RESULTS, code) ?? 'failed';
  return inTime(deliverAll(purchases, billingId, isBuyerHere));
}

/** Gives what became of the product that was asked for. */
async function deliverAll(purchases: PlayPurchase[], billingId: string, isBuyerHere: () => boolean) {
  let result: PurchaseResult = 'failed';
  for (const purchase of purchases) {
    const outcome = await deliverWithRetries(purchase, isBuyerHere);
    if (purchase.productIds.includes(billingId)) result = RESULTS[outcome];
  }
  return result;
}

/** What has been paid for is brought to its end in any case, but its player looks at a locked page until then. */
function inTime(delivery: Promise<PurchaseResult>): Promise<PurchaseResult> {
  let timer: ReturnType<typeof setTimeout>;
  let forget = () => {};
  const patience = new Promise<PurchaseResult>((resolve) => {
    const wait = () => {
      clearTimeout(timer);
      timer = setTimeout(resolve, PATIENCE_MS, 'queued');
    };
    wait();
    // Behind another app the time runs out, and the answer lies there unread.
    forget = onAppActive(wait);
  });
  return Promise.race([delivery, patience]).finally(() => {
    clearTimeout(timer);
    forget();
  });
}

/** The store holds an earlier purchase of the product that never arrived. */
async function claimOwned(billingId: string): Promise<PurchaseResult> {
  // A recovery that was already running may have looked before the purchase was there.
  for (let look = 0; look < 2; look += 1) {
    const found = await recover();
    if (!found) return 'queued';
    const outcome = found.find(({ productIds }) => productIds.includes(billingId))?.outcome;
    // Credited long ago and only left lying about: nothing has come now.
    if (outcome) return outcome === 'known' ? 'failed' : RESULTS[outcome];
  }
  return 'failed';
}

/** What the store held, and what became of it; nothing when the store could not be asked. */
type Recovery = { productIds: string[]; outcome: Outcome }[] | null;

let recovery: Promise<Recovery> | null = null;
let sinceRecovery = longAgo;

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
    // Whoever is signed in by then brings it; the service credits the one who paid.
    const outcome = mayBuy() ? await deliver(purchase) : 'retry';
    found.push({ productIds: purchase.productIds, outcome });
  }
  // The phone's store doesn't always tell when somebody has paid at a counter.
  if (found.some(({ outcome }) => outcome === 'retry' || outcome === 'pending')) recoverLater();
  else laterMs = LATER_MS;
  return found;
}

let later: ReturnType<typeof setTimeout> | undefined;
let laterMs = LATER_MS;

/** The player was promised the chips for when the connection is back. */
function recoverLater() {
  clearTimeout(later);
  later = setTimeout(async () => {
    // A store that can't be asked now still holds what was paid.
    if (mayBuy() && !(await recover())) recoverLater();
  }, laterMs);
  laterMs = Math.min(2 * laterMs, LATEST_MS);
}

/** What the store has only just done may not be in its list yet. */
function recoverSoon() {
  laterMs = LATER_MS;
  recoverLater();
}

/** Credits what was paid for but never arrived; gives how many purchases that were. */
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

/** A payment may come through long after the player has left the shop. */
function watchPurchases() {
  if (watches) return;
  watches = true;
  onPlayPurchases((purchases) => {
    if (!mayBuy()) return;
    for (const purchase of purchases) {
      if (purchase.state === 'purchased') void deliverWithRetries(purchase, stillPlaying());
    }
  });
  onAppActive(() => void recoverStorePurchases());
}

/** Shows what the phone's store asks for, in the money of the player's country. */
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
