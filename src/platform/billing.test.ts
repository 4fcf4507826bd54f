/*
 * Runs the real purchase code against a simulated shop library, whose flags let each test choose
 * how the shop misbehaves. A purchase goes through `requestPurchase` to the listeners in
 * `mockShop`, and these settle the promise that `purchase` returned. The connection, the listeners
 * and the flags carry over from one test to the next, so the order of the tests matters.
 */
import { AppState } from 'react-native';
import type { PlayPurchase } from './billing';
import { onPlayPurchases, playBilling } from './billing';

/** Simulates the phone's shop, which can disconnect from the app at any time. */
const mockShop = {
  connected: false,
  connections: 0,
  reachable: true,
  silent: false,
  /** Whether the library misses the end of a purchase. It then keeps waiting, and accepts no other purchase. */
  waitsOn: false,
  isWaiting: false,
  bought: [] as ((purchase: object) => void)[],
  failed: [] as ((error: object) => void)[],
};
const mockSell = (productId: string) => {
  for (const listener of mockShop.bought) listener({ productId, purchaseToken: 'fiş', purchaseState: 'purchased' });
};
const mockFailure = (code: string) => Object.assign(new Error(code), { code });

// Jest lets this factory use outside variables only if their names start with `mock`. It runs when
// `openConnection` first requires the library, so `mockShop` exists by then.
jest.mock('react-native-iap', () => ({
  async initConnection() {
    if (!mockShop.reachable) throw mockFailure('init-connection');
    mockShop.connected = true;
    mockShop.connections += 1;
  },
  async endConnection() {
    // Closing removes the listeners, whereas `dropConnection` keeps them. `openConnection` relies
    // on this difference when it decides whether to add them again.
    Object.assign(mockShop, { connected: false, isWaiting: false, bought: [], failed: [] });
  },
  purchaseUpdatedListener: (listener: (purchase: object) => void) => mockShop.bought.push(listener),
  purchaseErrorListener: (listener: (error: object) => void) => mockShop.failed.push(listener),
  // The library reports the outcome of a purchase only through events, even if the purchase couldn't start.
  async requestPurchase({ request }: { request: { google: { skus: string[] } } }) {
    const [productId] = request.google.skus;
    const refusal = mockShop.isWaiting ? 'developer-error' : !mockShop.connected && 'not-prepared';
    if (refusal) {
      for (const listener of mockShop.failed) listener({ code: refusal });
      return;
    }
    mockShop.isWaiting = mockShop.waitsOn;
    if (!mockShop.silent) mockSell(productId);
    // This promise never settles, so `pendingRequests` stays above zero although the purchase
    // itself may have been reported.
    if (mockShop.waitsOn) await new Promise(() => {});
  },
  async getAvailablePurchases() {
    // The code appears only inside the message here, so this covers the text search in
    // `isConnectionLost`.
    if (!mockShop.connected) throw new Error('{"code":"not-prepared","message":"…"}');
    return [{ productId: 'çip', purchaseToken: 'eski', purchaseState: 'purchased' }];
  },
  async fetchProducts({ skus }: { skus: string[] }) {
    if (!mockShop.connected) throw mockFailure('service-disconnected');
    return skus.map((id) => ({ id, displayPrice: '₺10', currency: 'TRY' }));
  },
}));

const shop = playBilling()!;
const dropConnection = () => {
  mockShop.connected = false;
};

test('reconnects for a purchase after the shop has dropped the connection, and reports each purchase once', async () => {
  const reported: PlayPurchase[] = [];
  onPlayPurchases((purchases) => reported.push(...purchases));
  const paid = { code: 'ok', purchases: [{ productIds: ['çip'], token: 'fiş', state: 'purchased' }] };
  await expect(shop.purchase('çip', 'u1')).resolves.toEqual(paid);

  dropConnection();
  await expect(shop.purchase('çip', 'u1')).resolves.toEqual(paid);
  dropConnection();
  await expect(shop.pendingPurchases()).resolves.toHaveLength(1);
  dropConnection();
  await expect(shop.getProducts(['çip'])).resolves.toHaveLength(1);

  // One connection at the start and one after each of the three drops.
  expect(mockShop.connections).toBe(4);
  // Adding the listeners again after a drop would make these counts grow. Nothing was reported,
  // because each payment belonged to the running purchase.
  expect([mockShop.bought.length, mockShop.failed.length, reported.length]).toEqual([1, 1, 0]);
});

test('sells nothing while the shop is unreachable, and connects again for the next purchase', async () => {
  dropConnection();
  mockShop.reachable = false;
  // The old connection fails with "not-prepared", and the second attempt with "init-connection",
  // which `CODES` maps to "unavailable".
  await expect(shop.purchase('çip', 'u1')).resolves.toEqual({ code: 'unavailable', purchases: [] });
  mockShop.reachable = true;
  await expect(shop.purchase('çip', 'u1')).resolves.toMatchObject({ code: 'ok' });
});

test('fails a purchase whose outcome the shop never reports', async () => {
  // The request ends without an event, so `buy` rejects after `OUTCOME_TIMEOUT_MS`. That error has
  // no code and therefore becomes "error".
  mockShop.silent = true;
  await expect(shop.purchase('çip', 'u1')).resolves.toEqual({ code: 'error', purchases: [] });
  mockShop.silent = false;
  await expect(shop.purchase('çip', 'u1')).resolves.toMatchObject({ code: 'ok' });
});

test('completes the next purchase even if the library still waits for the end of the last one', async () => {
  mockShop.waitsOn = true;
  await expect(shop.purchase('çip', 'u1')).resolves.toMatchObject({ code: 'ok' });
  // The library would refuse this with "developer-error". Because a request is still pending,
  // `purchase` first closes the connection, which ends the waiting.
  await expect(shop.purchase('altın', 'u1')).resolves.toMatchObject({ code: 'ok' });
  expect([mockShop.bought.length, mockShop.failed.length]).toEqual([1, 1]);
});

test('cancels a purchase without an outcome 10 seconds after the player’s last return, and still reports a late payment', async () => {
  jest.useFakeTimers();
  const addEventListener = jest.spyOn(AppState, 'addEventListener');
  // `buy` subscribes anew for each purchase, so the newest listener is the one to call.
  const switchTo = (state: 'active' | 'background') => addEventListener.mock.calls.at(-1)![1](state);
  const reported: PlayPurchase[] = [];
  onPlayPurchases((purchases) => reported.push(...purchases));
  // The request stays open, so the one-second wait for an outcome never starts and only the
  // player's return can end the purchase.
  Object.assign(mockShop, { silent: true, waitsOn: true });
  const onEnd = jest.fn();
  void shop.purchase('gümüş', 'u1').then(onEnd);
  // The shop's window may stay open for minutes, and the player may briefly return to the app before it appears.
  for (const stay of [9000, 9000]) {
    switchTo('background');
    await jest.advanceTimersByTimeAsync(600_000);
    switchTo('active');
    await jest.advanceTimersByTimeAsync(stay);
  }
  expect(onEnd).not.toHaveBeenCalled();
  // Leaving the app stopped the first countdown at 9 seconds. The second has now run for 9000 +
  // 1000 ms, which is the full `CANCEL_TIMEOUT_MS`.
  await jest.advanceTimersByTimeAsync(1000);
  expect(onEnd).toHaveBeenCalledWith({ code: 'cancelled', purchases: [] });

  // No purchase is running any more, so the payment goes to the listeners of `onPlayPurchases`.
  mockSell('gümüş');
  expect(reported).toMatchObject([{ productIds: ['gümüş'] }]);
  jest.useRealTimers();
  mockShop.silent = false;
  // `waitsOn` is still true and the cancelled request is still open, so this purchase also needs a
  // new connection.
  await expect(shop.purchase('gümüş', 'u1')).resolves.toMatchObject({ code: 'ok' });
});
