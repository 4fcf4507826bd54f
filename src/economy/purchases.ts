import { api } from '../core/api';
import { useAppStore } from '../core/store';
import type { PurchaseResult } from '../core/storeTypes';
import { type PlayPurchase, playBilling } from '../platform/billing';

/** Buys a product of the store's billing; the service credits what was paid for. */
export async function buyStoreProduct(productId: string): Promise<PurchaseResult> {
  const billing = playBilling();
  const { user } = useAppStore.getState();
  if (!billing) return 'unavailable';
  const { code, purchases } = await billing.purchase(productId, user.id).catch((error) => ({
    code: String(error?.code ?? 'error'),
    purchases: [] as PlayPurchase[],
  }));
  if (code === 'owned') return (await recoverStorePurchases()) > 0 ? 'ok' : 'failed';
  const paid = purchases.find((purchase) => purchase.productIds.includes(productId));
  if (code === 'ok' && paid) {
    // What the service can't be told now is credited when the purchases are looked through again.
    return credit(paid).catch(() => 'queued');
  }
  if (code === 'pending' || code === 'cancelled') return code;
  if (code === 'network') return 'offline';
  return code === 'unavailable' || code === 'item_unavailable' ? 'unavailable' : 'failed';
}

/** Credits what was paid for but never arrived; gives how many purchases that were. */
export async function recoverStorePurchases(): Promise<number> {
  const pending =
    (await playBilling()
      ?.pendingPurchases()
      .catch(() => [])) ?? [];
  let recovered = 0;
  for (const purchase of pending) {
    if (purchase.state !== 'purchased') continue;
    if ((await credit(purchase).catch(() => 'queued')) === 'ok') recovered += 1;
  }
  return recovered;
}

async function credit({ productIds: [productId], token }: PlayPurchase): Promise<PurchaseResult> {
  const buyer = useAppStore.getState().user.id;
  try {
    const answer = await api.storePurchase({ packageId: productId, productId, purchaseToken: token });
    const { user, applyPurchaseBalance } = useAppStore.getState();
    if (user.id === buyer && !answer.otherAccount && typeof answer.chips === 'number') {
      applyPurchaseBalance(answer.chips, answer.isVip);
    }
    if (answer.otherAccount) return 'failed';
  } catch (error) {
    const { status, payload } = error as { status?: number; payload?: { code?: string } };
    if (payload?.code === 'purchase_pending') return 'pending';
    // A receipt that was taken before only has to be consumed.
    if (status !== 409) throw error;
  }
  await playBilling()
    ?.consume(token)
    .catch(() => undefined);
  return 'ok';
}
