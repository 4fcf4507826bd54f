import type { BillingAnswer, PlayBillingModule, PlayPurchase, ProductPrice } from './billing';
import { storageKeyFor } from './browserWindows';

export type { BillingAnswer, PlayBillingModule, PlayPurchase, ProductPrice };

/**
 * Storage key of the purchases that haven't been consumed yet. Like a real shop, this one remembers them, so a reload
 * can't lose any.
 */
const PURCHASES_KEY = storageKeyFor('local-purchases');
/** Milliseconds until a cash payment is approved. */
const CASH_DELAY_MS = 10_000;

interface StoredPurchase extends Omit<PlayPurchase, 'state'> {
  paidAt: number;
}

function readStoredPurchases(): StoredPurchase[] {
  try {
    const purchases = JSON.parse(localStorage.getItem(PURCHASES_KEY) ?? '[]');
    return Array.isArray(purchases) ? purchases : [];
  } catch {
    return [];
  }
}

const storePurchases = (purchases: StoredPurchase[]) => localStorage.setItem(PURCHASES_KEY, JSON.stringify(purchases));

const unconsumedPurchases = (): PlayPurchase[] =>
  readStoredPurchases().map(({ productIds, token, paidAt }) => ({
    productIds,
    token,
    state: paidAt > Date.now() ? 'pending' : 'purchased',
  }));

/**
 * Simulates the shop with a dialog, and no money moves. Only the local service accepts the purchase tokens, which
 * contain the buyer's id.
 */
const billing: PlayBillingModule = {
  async purchase(productId, playerId) {
    if (unconsumedPurchases().some(({ productIds }) => productIds.includes(productId)))
      return { code: 'owned', purchases: [] };
    const { ask } = await import('./browserDialog');
    const answer = await ask({
      title: 'Satın alma denemesi',
      text: `${productId} · Gerçek ödeme alınmaz.`,
      choices: [
        { value: 'pay', label: 'Satın al', look: 'main' },
        { value: 'cash', label: 'Nakit öde, 10 saniye sonra onaylansın' },
      ],
    });
    if (!answer) return { code: 'cancelled', purchases: [] };
    const random = Array.from(crypto.getRandomValues(new Uint32Array(4)), (part) => part.toString(36)).join('');
    const token = `local-purchase:${productId}:${playerId}:${random}`;
    const delay = answer === 'cash' ? CASH_DELAY_MS : 0;
    storePurchases([...readStoredPurchases(), { productIds: [productId], token, paidAt: Date.now() + delay }]);
    if (delay > 0) reportWhenPaid();
    return {
      code: delay > 0 ? 'pending' : 'ok',
      purchases: unconsumedPurchases().filter((purchase) => purchase.token === token),
    };
  },
  pendingPurchases: async () => unconsumedPurchases(),
  consume: async (token) => storePurchases(readStoredPurchases().filter((purchase) => purchase.token !== token)),
  // This shop has no prices, so the app shows those of its catalog.
  getProducts: async () => [],
};

export const playBilling = (): PlayBillingModule | null => billing;

const listeners = new Set<(purchases: PlayPurchase[]) => void>();

function reportPaid() {
  const paid = unconsumedPurchases().filter(({ state }) => state === 'purchased');
  if (paid.length > 0) for (const listener of listeners) listener(paid);
}

function reportWhenPaid() {
  for (const { paidAt } of readStoredPurchases()) if (paidAt > Date.now()) setTimeout(reportPaid, paidAt - Date.now());
}

// The browser sends this event when another window of the same player has changed the purchases.
window.addEventListener('storage', ({ key }) => key === PURCHASES_KEY && reportPaid());

export function onPlayPurchases(listener: (purchases: PlayPurchase[]) => void): () => void {
  listeners.add(listener);
  reportWhenPaid();
  return () => listeners.delete(listener);
}
