import { AppState } from 'react-native';
import { holdWhileAway } from '../../scripts/test/phoneAway';
import { signedIn } from '../core/service/fakePlayer';
import { type FakeAnswer, fakeService } from '../core/service/fakeService';
import { setTokens } from '../core/service/http';
import { useAppStore } from '../core/store';
import type { PlayPurchase, PurchaseAnswer } from '../platform/billing';
import { useFirstOfferStore } from './firstOffer';
import { buyStoreProduct, recoverStorePurchases, refreshPlayPrices } from './purchases';
import { applyServerCatalog } from './storeCatalog';

/** The phone's store: what was paid stays in it until it is consumed. */
const mockStore = {
  held: [] as PlayPurchase[],
  listeners: [] as ((purchases: PlayPurchase[]) => void)[],
  answer: null as (() => Promise<PurchaseAnswer>) | null,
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
const credited = { json: { chips: 1_010_000, isVip: false } };
const known = { status: 409, json: { error: 'receipt_used' } };
const left = (state = 'purchased', token = 'eski'): PlayPurchase => ({ productIds: ['play.p1'], token, state });

const listeners = jest.spyOn(AppState, 'addEventListener');
const comeBack = () => {
  for (const [, listener] of listeners.mock.calls) listener('active');
};

let chipsNow: () => number;

beforeEach(() => {
  jest.useFakeTimers();
  signedIn({ id: 'ben', name: 'Ben' });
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

/** Runs it to its end, however long the waits in it are. */
async function finish<Result>(work: Promise<Result>): Promise<Result> {
  let isOver = false;
  const end = () => {
    isOver = true;
  };
  work.then(end, end);
  while (!isOver) await jest.advanceTimersByTimeAsync(100);
  return work;
}

const requests = (answers: Record<string, FakeAnswer | FakeAnswer[]>) => {
  const sent = fakeService({ [ME]: { json: { user: { id: 'ben', chips: 1_010_000 } } }, ...answers });
  return () => sent.filter(({ call }) => call === PURCHASE);
};

describe('a purchase', () => {
  test.each<[string, FakeAnswer | FakeAnswer[], string, chips: number, sent: number, held: number]>([
    ['is credited', credited, 'ok', 1_010_000, 1, 0],
    ['is credited after a broken line', ['offline', 'cut off', credited], 'ok', 1_010_000, 3, 0],
    ['was credited, but the answer got lost', ['cut off', known], 'ok', 1_010_000, 2, 0],
    ['met a page that says yes to everything', [{ json: {} }, known], 'ok', 1_010_000, 2, 0],
    ['met a bare OK, which is no receipt', [{ text: 'OK' }, known], 'ok', 1_010_000, 2, 0],
    ['is credited without the new balance', { json: { ok: true } }, 'ok', 1_010_000, 1, 0],
    ['waits for a service that is gone', 'offline', 'queued', 10_000, 3, 1],
    ['waits for its payment', { status: 400, json: { error: 'purchase_pending' } }, 'pending', 10_000, 1, 1],
    ['waits for its payment, says a success', { json: { code: 'purchase_pending' } }, 'pending', 10_000, 1, 1],
    ['is refused', { status: 402, json: { error: 'purchase_refused' } }, 'failed', 10_000, 1, 1],
    ['is somebody else’s', { json: { chips: 5, otherAccount: true } }, 'failed', 10_000, 1, 0],
  ])('%s', async (_situation, answer, result, chips, sent, held) => {
    const purchases = requests({ [PURCHASE]: answer });
    await expect(finish(buyStoreProduct('p1'))).resolves.toBe(result);
    expect([chipsNow(), purchases().length, mockStore.held.length]).toEqual([chips, sent, held]);
    const body = { packageId: 'p1', productId: 'play.p1', purchaseToken: `ben-${mockStore.sold}`, platform: 'android' };
    expect(purchases()[0].body).toEqual(body);
    expect(useFirstOfferStore.getState().status === 'none').toBe(result === 'ok');
    useFirstOfferStore.setState({ status: 'unknown' });
  });

  test('that could not be delivered comes by itself when the service is back', async () => {
    const purchases = requests({ [PURCHASE]: ['offline', 'offline', 'offline', 'offline', credited] });
    await finish(buyStoreProduct('p1'));
    await jest.advanceTimersByTimeAsync(60_000);
    expect([chipsNow(), purchases().length, mockStore.held.length]).toEqual([1_010_000, 5, 0]);
  });

  test('whose answer got lost is told of as credited when its player tries again', async () => {
    requests({ [PURCHASE]: ['cut off', 'cut off', 'cut off', known] });
    await expect(finish(buyStoreProduct('p1'))).resolves.toBe('queued');
    await expect(finish(buyStoreProduct('p1'))).resolves.toBe('ok');
  });

  test('that was made outside the shop comes when the phone’s store tells of it', async () => {
    requests({ [PURCHASE]: credited });
    await recoverStorePurchases({ force: true });
    mockStore.held = [left('purchased', 'kod')];
    for (const tell of mockStore.listeners) tell(mockStore.held);
    await jest.advanceTimersByTimeAsync(100);
    expect([chipsNow(), mockStore.held.length]).toEqual([1_010_000, 0]);
  });

  test('on a silent line keeps its player waiting for a quarter of a minute, and comes all the same', async () => {
    const purchases = requests({ [PURCHASE]: ['silent', credited] });
    const began = Date.now();
    await expect(finish(buyStoreProduct('p1'))).resolves.toBe('queued');
    expect(Date.now() - began).toBeLessThan(16_000);
    await jest.advanceTimersByTimeAsync(60_000);
    expect([chipsNow(), purchases().length, mockStore.held.length]).toEqual([1_010_000, 2, 0]);
  });

  test('whose buyer looks at another app meanwhile is told of as credited', async () => {
    requests({ [PURCHASE]: { ...credited, afterMs: 500 } });
    holdWhileAway();
    const buying = buyStoreProduct('p1');
    await jest.advanceTimersByTimeAsync(100);
    putAppAway(true);
    await jest.advanceTimersByTimeAsync(60_000);
    comeBack();
    putAppAway(false);
    await expect(buying).resolves.toBe('ok');
  });

  test.each([
    ['cancelled', 'cancelled'],
    ['network', 'offline'],
    ['error', 'failed'],
  ])('that was paid though the phone’s store says "%s" comes by itself soon after', async (code, result) => {
    const purchases = requests({ [PURCHASE]: credited });
    mockStore.answer = async () => {
      setTimeout(() => {
        mockStore.held = [left()];
      }, 5000);
      return { code, purchases: [] };
    };
    await expect(buyStoreProduct('p1')).resolves.toBe(result);
    await jest.advanceTimersByTimeAsync(11_000);
    expect([chipsNow(), purchases().length, mockStore.held.length]).toEqual([1_010_000, 1, 0]);
  });

  test('that was made in the phone’s store comes soon after its player is back, however short they were away', async () => {
    requests({ [PURCHASE]: credited });
    await recoverStorePurchases({ force: true });
    mockStore.held = [left('purchased', 'kupon')];
    comeBack();
    await jest.advanceTimersByTimeAsync(11_000);
    expect([chipsNow(), mockStore.held.length]).toEqual([1_010_000, 0]);
  });

  test('that was paid at a counter comes by itself, also when the phone’s store says nothing', async () => {
    requests({ [PURCHASE]: credited });
    Object.assign(mockStore, { held: [left('pending')], answer: async () => ({ code: 'pending', purchases: [] }) });
    await expect(buyStoreProduct('p1')).resolves.toBe('pending');
    await jest.advanceTimersByTimeAsync(15_000);
    mockStore.held = [left()];
    await jest.advanceTimersByTimeAsync(60_000);
    expect([chipsNow(), mockStore.held.length]).toEqual([1_010_000, 0]);
  });

  test('that the phone’s store could not be asked about comes once it can', async () => {
    requests({ [PURCHASE]: credited });
    const owned = async () => ({ code: 'owned', purchases: [] });
    Object.assign(mockStore, { held: [left()], isListable: false, answer: owned });
    await expect(finish(buyStoreProduct('p1'))).resolves.toBe('queued');
    await jest.advanceTimersByTimeAsync(15_000);
    mockStore.isListable = true;
    await jest.advanceTimersByTimeAsync(60_000);
    expect([chipsNow(), mockStore.held.length]).toEqual([1_010_000, 0]);
  });

  test('is not brought by the next player on the phone, and its answer not shown to them', async () => {
    const purchases = requests({ [PURCHASE]: ['offline', { ...credited, afterMs: 500 }] });
    const buying = buyStoreProduct('p1');
    await jest.advanceTimersByTimeAsync(600);
    signedIn({ id: 'sen', name: 'Sen' });
    await finish(buying);
    expect([chipsNow(), purchases().length, mockStore.held.length]).toEqual([10_000, 1, 1]);

    const recovering = recoverStorePurchases({ force: true });
    await jest.advanceTimersByTimeAsync(100);
    signedIn({ id: 'o', name: 'O' });
    await expect(finish(recovering)).resolves.toBe(0);
    expect([chipsNow(), mockStore.held.length]).toEqual([10_000, 0]);
  });

  test('that the store makes out of an old one, of which it still held on, brings nothing and says so', async () => {
    requests({ [PURCHASE]: [credited, known] });
    mockStore.held = [left()];
    await expect(finish(recoverStorePurchases({ force: true }))).resolves.toBe(1);
    // The word that it may go has not reached the store.
    mockStore.held = [left()];
    mockStore.answer = async () => ({ code: 'ok', purchases: mockStore.held });
    await expect(finish(buyStoreProduct('p1'))).resolves.toBe('failed');
    expect(mockStore.held).toEqual([]);
  });

  test('that the app sees among all others before the store has answered is a new one', async () => {
    requests({ [PURCHASE]: [credited, known] });
    mockStore.answer = async () => {
      mockStore.held = [left('purchased', 'yeni')];
      await recoverStorePurchases({ force: true });
      return { code: 'ok', purchases: [left('purchased', 'yeni')] };
    };
    await expect(finish(buyStoreProduct('p1'))).resolves.toBe('ok');
  });

  test.each([
    ['cancelled', 'cancelled'],
    ['network', 'offline'],
    ['item_unavailable', 'unavailable'],
    ['constructor', 'failed'],
  ])('that the store ends with "%s"', async (code, result) => {
    mockStore.answer = () => Promise.reject(Object.assign(new Error(code), { code }));
    await expect(buyStoreProduct('p1')).resolves.toBe(result);
    mockStore.answer = async () => ({ code, purchases: [] });
    await expect(buyStoreProduct('p1')).resolves.toBe(result);
  });

  test('needs a member, and a product that the store knows', async () => {
    await expect(buyStoreProduct('p2')).resolves.toBe('unavailable');
    signedIn({ id: 'ben', isGuest: true });
    await expect(buyStoreProduct('p1')).resolves.toBe('failed');
  });
});

test.each<[string, PlayPurchase[] | null, FakeAnswer, string, chips: number]>([
  ['arrives now', [left()], credited, 'ok', 1_010_000],
  ['is not paid yet', [left('pending')], 'offline', 'pending', 10_000],
  ['can’t be brought yet', [left()], 'offline', 'queued', 10_000],
  ['can’t be looked for', null, 'offline', 'queued', 10_000],
  ['belongs to another player', [left()], { json: { chips: 5, otherAccount: true } }, 'failed', 10_000],
  ['was credited long ago', [left()], known, 'failed', 1_010_000],
  ['is gone', [], 'offline', 'failed', 10_000],
])('a product that the store says is owned: its purchase %s', async (_situation, held, answer, result, chips) => {
  requests({ [PURCHASE]: answer });
  Object.assign(mockStore, { held: held ?? [], isListable: held !== null });
  mockStore.answer = async () => ({ code: 'owned', purchases: [] });
  await expect(finish(buyStoreProduct('p1'))).resolves.toBe(result);
  expect(chipsNow()).toBe(chips);
});

test('recovery and event bring one purchase once, and soon after it there is no need to look again', async () => {
  const purchases = requests({ [PURCHASE]: { ...credited, afterMs: 300 } });
  mockStore.held = [left(), left('pending', 'nakit')];
  const looks = [recoverStorePurchases({ force: true }), recoverStorePurchases({ force: true })];
  for (const tell of mockStore.listeners) tell([left()]);
  await expect(finish(Promise.all(looks))).resolves.toEqual([1, 1]);
  expect([purchases().length, mockStore.held.length]).toEqual([1, 1]);

  mockStore.held = [left('purchased', 'yeni')];
  await expect(recoverStorePurchases()).resolves.toBe(0);
  setTokens(null);
  useAppStore.getState().logout();
  await expect(recoverStorePurchases({ force: true })).resolves.toBe(0);
  expect(purchases()).toHaveLength(1);
});

test('the store’s own prices stand on its products', async () => {
  await refreshPlayPrices();
  expect(useAppStore.getState().packages.map(({ priceLabel }) => priceLabel)).toEqual(['TRY 31.90', '₺99,90']);
});
