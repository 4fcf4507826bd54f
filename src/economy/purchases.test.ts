import { AppState } from 'react-native';
import { simulateBackgroundPause } from '../../scripts/test/simulateBackgroundPause';
import { fakeSignIn } from '../core/service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../core/service/fakeService';
import { setTokens } from '../core/service/http';
import { useAppStore } from '../core/store';
import type { BillingAnswer, PlayPurchase } from '../platform/billing';
import { useFirstOfferStore } from './firstOffer';
import { buyStoreProduct, recoverStorePurchases, refreshPlayPrices } from './purchases';
import { applyServerCatalog } from './storeCatalog';

/** Simulates Google Play, which keeps a paid purchase until it is consumed. */
const mockStore = {
  held: [] as PlayPurchase[],
  listeners: [] as ((purchases: PlayPurchase[]) => void)[],
  answer: null as (() => Promise<BillingAnswer>) | null,
  isListable: true,
  sold: 0,
};

jest.mock('../platform/billing', () => ({
  playBilling: () => ({
    async purchase(productId: string, playerId: string) {
      if (mockStore.answer) return mockStore.answer();
      if (mockStore.held.some(({ productIds }) => productIds[0] === productId)) return { code: 'owned', purchases: [] };
      mockStore.sold += 1;
      mockStore.held.push({ productIds: [productId], token: `${playerId}-${mockStore.sold}`, state: 'purchased' });
      return { code: 'ok', purchases: mockStore.held };
    },
    async pendingPurchases() {
      if (!mockStore.isListable) throw new Error('billing');
      return [...mockStore.held];
    },
    async consume(token: string) {
      mockStore.held = mockStore.held.filter((purchase) => purchase.token !== token);
    },
    getProducts: async () => [{ productId: 'play.p1', price: 'TRY 31.90', currency: 'TRY' }],
  }),
  onPlayPurchases: (listener: (purchases: PlayPurchase[]) => void) => mockStore.listeners.push(listener),
}));

const PURCHASE = 'POST /v1/shop/purchase';
const ME = 'GET /v1/me';
const creditedAnswer = { json: { chips: 1_010_000, isVip: false } };
const knownAnswer = { status: 409, json: { error: 'receipt_used' } };
const heldPurchase = (state = 'purchased', token = 'eski'): PlayPurchase => ({ productIds: ['play.p1'], token, state });

const listeners = jest.spyOn(AppState, 'addEventListener');
const returnToApp = () => {
  for (const [, listener] of listeners.mock.calls) listener('active');
};

let chipsNow: () => number;

beforeEach(() => {
  jest.useFakeTimers();
  fakeSignIn({ id: 'ben', name: 'Ben' });
  useFirstOfferStore.setState({ status: 'unknown' });
  Object.assign(mockStore, { held: [], answer: null, isListable: true });
  applyServerCatalog({
    products: [
      { id: 'p1', kind: 'chips', priceLabel: '₺29,90', playProductId: 'play.p1' },
      { id: 'p2', kind: 'chips', priceLabel: '₺99,90' },
    ],
  });
  chipsNow = () => useAppStore.getState().user.chips;
});
afterEach(() => jest.useRealTimers());

/** Advances the timers until the work has settled. */
async function finish<Result>(work: Promise<Result>): Promise<Result> {
  let isOver = false;
  const end = () => {
    isOver = true;
  };
  work.then(end, end);
  while (!isOver) await jest.advanceTimersByTimeAsync(100);
  return work;
}

const fakeRequests = (answers: Record<string, FakeAnswer | FakeAnswer[]>) => {
  const sent = installFakeService({ [ME]: { json: { user: { id: 'ben', chips: 1_010_000 } } }, ...answers });
  return () => sent.filter(({ call }) => call === PURCHASE);
};

describe('a purchase', () => {
  test.each<[string, FakeAnswer | FakeAnswer[], string, chips: number, sent: number, held: number]>([
    ['is credited', creditedAnswer, 'ok', 1_010_000, 1, 0],
    ['is credited after the connection drops', ['offline', 'cut off', creditedAnswer], 'ok', 1_010_000, 3, 0],
    ['is credited even if the first response was lost', ['cut off', knownAnswer], 'ok', 1_010_000, 2, 0],
    [
      "is sent again after an empty JSON response, such as a captive portal's",
      [{ json: {} }, knownAnswer],
      'ok',
      1_010_000,
      2,
      0,
    ],
    ['is sent again after a bare OK, which is no receipt', [{ text: 'OK' }, knownAnswer], 'ok', 1_010_000, 2, 0],
    ['is credited if the response lacks the new balance', { json: { ok: true } }, 'ok', 1_010_000, 1, 0],
    ["waits for a service that can't be reached", 'offline', 'queued', 10_000, 3, 1],
    ['waits for its payment', { status: 400, json: { error: 'purchase_pending' } }, 'pending', 10_000, 1, 1],
    [
      'waits for its payment if a successful response reports it as pending',
      { json: { code: 'purchase_pending' } },
      'pending',
      10_000,
      1,
      1,
    ],
    ['fails if the service refuses it', { status: 402, json: { error: 'purchase_refused' } }, 'failed', 10_000, 1, 1],
    ['fails if it belongs to another player', { json: { chips: 5, otherAccount: true } }, 'failed', 10_000, 1, 0],
  ])('%s', async (_situation, answer, result, chips, sent, held) => {
    const purchases = fakeRequests({ [PURCHASE]: answer });
    await expect(finish(buyStoreProduct('p1'))).resolves.toBe(result);
    expect([chipsNow(), purchases().length, mockStore.held.length]).toEqual([chips, sent, held]);
    const body = { packageId: 'p1', productId: 'play.p1', purchaseToken: `ben-${mockStore.sold}`, platform: 'android' };
    expect(purchases()[0].body).toEqual(body);
    expect(useFirstOfferStore.getState().status === 'none').toBe(result === 'ok');
  });

  test('is delivered automatically when the service is back', async () => {
    const purchases = fakeRequests({ [PURCHASE]: ['offline', 'offline', 'offline', 'offline', creditedAnswer] });
    await finish(buyStoreProduct('p1'));
    await jest.advanceTimersByTimeAsync(60_000);
    expect([chipsNow(), purchases().length, mockStore.held.length]).toEqual([1_010_000, 5, 0]);
  });

  test('succeeds when its player tries again after all responses were lost', async () => {
    fakeRequests({ [PURCHASE]: ['cut off', 'cut off', 'cut off', knownAnswer] });
    await expect(finish(buyStoreProduct('p1'))).resolves.toBe('queued');
    await expect(finish(buyStoreProduct('p1'))).resolves.toBe('ok');
  });

  test('is delivered when Google Play reports it, even if it was made outside the shop', async () => {
    fakeRequests({ [PURCHASE]: creditedAnswer });
    await recoverStorePurchases({ force: true });
    mockStore.held = [heldPurchase('purchased', 'kod')];
    for (const listener of mockStore.listeners) listener(mockStore.held);
    await jest.advanceTimersByTimeAsync(100);
    expect([chipsNow(), mockStore.held.length]).toEqual([1_010_000, 0]);
  });

  test('without a response keeps its player waiting for 15 seconds, and is delivered later', async () => {
    const purchases = fakeRequests({ [PURCHASE]: ['silent', creditedAnswer] });
    const began = Date.now();
    await expect(finish(buyStoreProduct('p1'))).resolves.toBe('queued');
    expect(Date.now() - began).toBeLessThan(16_000);
    await jest.advanceTimersByTimeAsync(60_000);
    expect([chipsNow(), purchases().length, mockStore.held.length]).toEqual([1_010_000, 2, 0]);
  });

  test('succeeds even if its response arrives while the buyer uses another app', async () => {
    fakeRequests({ [PURCHASE]: { ...creditedAnswer, afterMs: 500 } });
    simulateBackgroundPause();
    const buying = buyStoreProduct('p1');
    await jest.advanceTimersByTimeAsync(100);
    putAppAway(true);
    await jest.advanceTimersByTimeAsync(60_000);
    returnToApp();
    putAppAway(false);
    await expect(buying).resolves.toBe('ok');
  });

  test.each([
    ['cancelled', 'cancelled'],
    ['network', 'offline'],
    ['error', 'failed'],
  ])('is delivered soon after Google Play wrongly reports "%s"', async (code, result) => {
    const purchases = fakeRequests({ [PURCHASE]: creditedAnswer });
    mockStore.answer = async () => {
      setTimeout(() => {
        mockStore.held = [heldPurchase()];
      }, 5000);
      return { code, purchases: [] };
    };
    await expect(buyStoreProduct('p1')).resolves.toBe(result);
    await jest.advanceTimersByTimeAsync(11_000);
    expect([chipsNow(), purchases().length, mockStore.held.length]).toEqual([1_010_000, 1, 0]);
  });

  test('made in Google Play is delivered soon after the player returns, however briefly they were away', async () => {
    fakeRequests({ [PURCHASE]: creditedAnswer });
    await recoverStorePurchases({ force: true });
    mockStore.held = [heldPurchase('purchased', 'kupon')];
    returnToApp();
    await jest.advanceTimersByTimeAsync(11_000);
    expect([chipsNow(), mockStore.held.length]).toEqual([1_010_000, 0]);
  });

  test("paid in cash is delivered automatically, even if Google Play doesn't report the payment", async () => {
    fakeRequests({ [PURCHASE]: creditedAnswer });
    Object.assign(mockStore, {
      held: [heldPurchase('pending')],
      answer: async () => ({ code: 'pending', purchases: [] }),
    });
    await expect(buyStoreProduct('p1')).resolves.toBe('pending');
    await jest.advanceTimersByTimeAsync(15_000);
    mockStore.held = [heldPurchase()];
    await jest.advanceTimersByTimeAsync(60_000);
    expect([chipsNow(), mockStore.held.length]).toEqual([1_010_000, 0]);
  });

  test('is delivered once Google Play can be queried again', async () => {
    fakeRequests({ [PURCHASE]: creditedAnswer });
    const owned = async () => ({ code: 'owned', purchases: [] });
    Object.assign(mockStore, { held: [heldPurchase()], isListable: false, answer: owned });
    await expect(finish(buyStoreProduct('p1'))).resolves.toBe('queued');
    await jest.advanceTimersByTimeAsync(15_000);
    mockStore.isListable = true;
    await jest.advanceTimersByTimeAsync(60_000);
    expect([chipsNow(), mockStore.held.length]).toEqual([1_010_000, 0]);
  });

  test("isn't retried for the next player on the phone, whose balance never changes", async () => {
    const purchases = fakeRequests({ [PURCHASE]: ['offline', { ...creditedAnswer, afterMs: 500 }] });
    const buying = buyStoreProduct('p1');
    await jest.advanceTimersByTimeAsync(600);
    fakeSignIn({ id: 'sen', name: 'Sen' });
    await finish(buying);
    expect([chipsNow(), purchases().length, mockStore.held.length]).toEqual([10_000, 1, 1]);

    const recovering = recoverStorePurchases({ force: true });
    await jest.advanceTimersByTimeAsync(100);
    fakeSignIn({ id: 'o', name: 'O' });
    await expect(finish(recovering)).resolves.toBe(0);
    expect([chipsNow(), mockStore.held.length]).toEqual([10_000, 0]);
  });

  test('fails if Google Play only returns an old one that was credited before', async () => {
    fakeRequests({ [PURCHASE]: [creditedAnswer, knownAnswer] });
    mockStore.held = [heldPurchase()];
    await expect(finish(recoverStorePurchases({ force: true }))).resolves.toBe(1);
    // Google Play never received the request to consume the purchase, and still holds it.
    mockStore.held = [heldPurchase()];
    mockStore.answer = async () => ({ code: 'ok', purchases: mockStore.held });
    await expect(finish(buyStoreProduct('p1'))).resolves.toBe('failed');
    expect(mockStore.held).toEqual([]);
  });

  test('counts as new even if a recovery finds it before Google Play responds', async () => {
    fakeRequests({ [PURCHASE]: [creditedAnswer, knownAnswer] });
    mockStore.answer = async () => {
      mockStore.held = [heldPurchase('purchased', 'yeni')];
      await recoverStorePurchases({ force: true });
      return { code: 'ok', purchases: [heldPurchase('purchased', 'yeni')] };
    };
    await expect(finish(buyStoreProduct('p1'))).resolves.toBe('ok');
  });

  test.each([
    ['cancelled', 'cancelled'],
    ['network', 'offline'],
    ['item_unavailable', 'unavailable'],
    ['constructor', 'failed'],
  ])('for which Google Play reports "%s" ends as "%s"', async (code, result) => {
    mockStore.answer = () => Promise.reject(Object.assign(new Error(code), { code }));
    await expect(buyStoreProduct('p1')).resolves.toBe(result);
    mockStore.answer = async () => ({ code, purchases: [] });
    await expect(buyStoreProduct('p1')).resolves.toBe(result);
  });

  test('needs a full account and a product that Google Play sells', async () => {
    await expect(buyStoreProduct('p2')).resolves.toBe('unavailable');
    fakeSignIn({ id: 'ben', isGuest: true });
    await expect(buyStoreProduct('p1')).resolves.toBe('failed');
  });
});

test.each<[string, PlayPurchase[] | null, FakeAnswer, string, chips: number]>([
  ['can be delivered now', [heldPurchase()], creditedAnswer, 'ok', 1_010_000],
  ["isn't paid yet", [heldPurchase('pending')], 'offline', 'pending', 10_000],
  ["can't be delivered yet", [heldPurchase()], 'offline', 'queued', 10_000],
  ["can't be looked up", null, 'offline', 'queued', 10_000],
  ['belongs to another player', [heldPurchase()], { json: { chips: 5, otherAccount: true } }, 'failed', 10_000],
  ['was credited long ago', [heldPurchase()], knownAnswer, 'failed', 1_010_000],
  ['no longer exists', [], 'offline', 'failed', 10_000],
])('handles a product that is already owned and whose purchase %s', async (_situation, held, answer, result, chips) => {
  fakeRequests({ [PURCHASE]: answer });
  Object.assign(mockStore, { held: held ?? [], isListable: held !== null });
  mockStore.answer = async () => ({ code: 'owned', purchases: [] });
  await expect(finish(buyStoreProduct('p1'))).resolves.toBe(result);
  expect(chipsNow()).toBe(chips);
});

test("delivers a purchase only once if a recovery and an event both report it, and doesn't repeat the recovery right away", async () => {
  const purchases = fakeRequests({ [PURCHASE]: { ...creditedAnswer, afterMs: 300 } });
  mockStore.held = [heldPurchase(), heldPurchase('pending', 'nakit')];
  const recoveries = [recoverStorePurchases({ force: true }), recoverStorePurchases({ force: true })];
  for (const listener of mockStore.listeners) listener([heldPurchase()]);
  await expect(finish(Promise.all(recoveries))).resolves.toEqual([1, 1]);
  expect([purchases().length, mockStore.held.length]).toEqual([1, 1]);

  mockStore.held = [heldPurchase('purchased', 'yeni')];
  await expect(recoverStorePurchases()).resolves.toBe(0);
  setTokens(null);
  useAppStore.getState().logout();
  await expect(recoverStorePurchases({ force: true })).resolves.toBe(0);
  expect(purchases()).toHaveLength(1);
});

test("shows Google Play's own prices", async () => {
  await refreshPlayPrices();
  expect(useAppStore.getState().packages.map(({ priceLabel }) => priceLabel)).toEqual(['TRY 31.90', '₺99,90']);
});
