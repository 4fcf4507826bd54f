import type { PlayBillingModule, PlayPurchase, ProductPrice, PurchaseAnswer } from './billing';
import { storedKey } from './browserWindows';

export type { PlayBillingModule, PlayPurchase, ProductPrice, PurchaseAnswer };

/**
 * Purchases that are paid for but not yet consumed. Like a real shop, this remembers them, so a reload can't lose one.
 */
const HELD_KEY = storedKey('local-purchases');
/** How long a cash payment stays pending. */
const CASH_MS = 10_000;

interface HeldPurchase extends Omit<PlayPurchase, 'state'> {
  paidAt: number;
}

function readHeld(): HeldPurchase[] {
  try {
    const purchases = JSON.parse(localStorage.getItem(HELD_KEY) ?? '[]');
    return Array.isArray(purchases) ? purchases : [];
  } catch {
    return [];
  }
}

const hold = (purchases: HeldPurchase[]) => localStorage.setItem(HELD_KEY, JSON.stringify(purchases));

const held = (): PlayPurchase[] =>
  readHeld().map(({ productIds, token, paidAt }) => ({
    productIds,
    token,
    state: paidAt > Date.now() ? 'pending' : 'purchased',
  }));

/**
 * No money moves: a dialog stands in for the shop, and only the local service accepts its tokens. Each token contains
 * the buyer's id.
 */
const billing: PlayBillingModule = {
  async purchase(productId, playerId) {
    if (held().some(({ productIds }) => productIds.includes(productId))) return { code: 'owned', purchases: [] };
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
    const wait = answer === 'cash' ? CASH_MS : 0;
    hold([...readHeld(), { productIds: [productId], token, paidAt: Date.now() + wait }]);
    if (wait > 0) tellWhenPaid();
    return { code: wait > 0 ? 'pending' : 'ok', purchases: held().filter((purchase) => purchase.token === token) };
  },
  pendingPurchases: async () => held(),
  consume: async (token) => hold(readHeld().filter((purchase) => purchase.token !== token)),
  // The shop has no prices here, so the app shows the catalog's.
  getProducts: async () => [],
};

export const playBilling = (): PlayBillingModule | null => billing;

const listeners = new Set<(purchases: PlayPurchase[]) => void>();

function tell() {
  const paid = held().filter(({ state }) => state === 'purchased');
  if (paid.length > 0) for (const listener of listeners) listener(paid);
}

function tellWhenPaid() {
  for (const { paidAt } of readHeld()) if (paidAt > Date.now()) setTimeout(tell, paidAt - Date.now());
}

// Another window of the same player has changed the purchases.
window.addEventListener('storage', ({ key }) => key === HELD_KEY && tell());

export function onPlayPurchases(listener: (purchases: PlayPurchase[]) => void): () => void {
  listeners.add(listener);
  tellWhenPaid();
  return () => listeners.delete(listener);
}
