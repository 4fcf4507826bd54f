import type { PlayBillingModule, PlayPurchase, ProductPrice, PurchaseAnswer } from './billing';
import { storedKey } from './playerWindow';

export type { PlayBillingModule, PlayPurchase, ProductPrice, PurchaseAnswer };

/** Paid for and not yet consumed: kept like a shop's own memory, so that a reload can't lose a purchase. */
const HELD_KEY = storedKey('local-purchases');

function held(): PlayPurchase[] {
  try {
    const purchases = JSON.parse(localStorage.getItem(HELD_KEY) ?? '[]');
    return Array.isArray(purchases) ? purchases : [];
  } catch {
    return [];
  }
}

const hold = (purchases: PlayPurchase[]) => localStorage.setItem(HELD_KEY, JSON.stringify(purchases));

/** No money moves: a dialog stands for the shop, and only the local service takes its tokens. */
const billing: PlayBillingModule = {
  async purchase(productId) {
    if (held().some(({ productIds }) => productIds.includes(productId))) return { code: 'owned', purchases: [] };
    const { ask } = await import('./browserDialog');
    const answer = await ask({
      title: 'Satın alma denemesi',
      text: `${productId} · Gerçek ödeme alınmaz.`,
      choices: [{ value: 'pay', label: 'Satın al', look: 'main' }],
    });
    if (answer !== 'pay') return { code: 'cancelled', purchases: [] };
    const random = Array.from(crypto.getRandomValues(new Uint32Array(4)), (part) => part.toString(36)).join('');
    const purchase = { productIds: [productId], token: `local-purchase:${productId}:${random}`, state: 'purchased' };
    hold([...held(), purchase]);
    return { code: 'ok', purchases: [purchase] };
  },
  pendingPurchases: async () => held(),
  consume: async (token) => hold(held().filter((purchase) => purchase.token !== token)),
  // The catalog's own prices stand.
  getProducts: async () => [],
};

export const playBilling = (): PlayBillingModule | null => billing;

export const onPlayPurchases =
  (_listener: (purchases: PlayPurchase[]) => void): (() => void) =>
  () =>
    undefined;
