/*
 * Checks how raw catalog records become products and how the bundled, saved, service and Google
 * Play data combine into what the shop shows. The tests feed records or fake responses to the
 * catalog's functions and read the result from the app's store, mostly through `prices`. The
 * catalog lives in module variables and stores that outlast a test, so `beforeEach` puts back the
 * prices, the products and the saved copy. The shared catalog request isn't reset, so what one
 * request test leaves behind is still there in the next.
 */
import { installFakeService } from '../core/service/fakeService';
import { useAppStore } from '../core/store';
import { unencryptedStore } from '../platform/unencryptedStore';
import { BUNDLED_PRODUCTS } from './products';
import {
  applyProducts,
  applyServerCatalog,
  hydrateStoreProducts,
  parseProduct,
  refreshStoreCatalog,
  setPlayPrices,
  toSubscription,
  useStoreCatalog,
} from './storeCatalog';

/**
 * Has to equal the private `STORAGE_KEY` of the catalog. Otherwise the cleanup removes nothing and
 * a saved catalog leaks into the next test.
 */
const KEY = 'shop:products:v1';
/**
 * `more` is spread last, so a test can override any field, even with an invalid value.
 */
const pack = (id: string, more: object = {}) => ({ id, kind: 'chips', chips: 5, priceLabel: '₺10', ...more });
const prices = () => useAppStore.getState().packages.map(({ id, priceLabel }) => `${id} ${priceLabel}`);

// The source has to be 'bundled' again, because `hydrateStoreProducts` leaves the products alone
// while it is 'server'.
beforeEach(async () => {
  setPlayPrices(new Map());
  applyProducts(BUNDLED_PRODUCTS, 'bundled');
  await unencryptedStore.remove(KEY);
});

test('accepts only records that can be sold as products', () => {
  // The blank id counts as missing because ids are trimmed, and 'VIP' fails because kinds are
  // compared with their case.
  const broken = [null, 'p1', {}, pack(' '), pack('p', { priceLabel: '' }), pack('p', { kind: 'VIP' })];
  expect(broken.map(parseProduct)).toEqual(broken.map(() => null));
  // Only the id, kind and price label are required. Other unusable values fall back: 'x' becomes
  // 0, a blank badge null and an empty currency 'TRY'.
  const loose = { id: 7, kind: 'chips', priceLabel: 10, chips: '500', bonus: 'x', badge: ' ', currency: '' };
  expect(parseProduct(loose)).toMatchObject({
    id: '7',
    title: '7',
    priceLabel: '10',
    chips: 500,
    bonus: 0,
    badge: null,
    currency: 'TRY',
  });
});

test.each([
  [0, '₺10 / ay', 30],
  [7, '₺10 / hafta', 7],
  [90, '₺10 / 3 ay', 90],
  [365, '₺10 / yıl', 365],
])('labels the price of a %s-day membership "%s"', (vipDays, priceLabel, days) => {
  // 0 days is treated as 30. `toSubscription` doesn't look at the kind, so a chip pack serves as
  // input here.
  expect(toSubscription(parseProduct(pack('sub', { vipDays }))!)).toMatchObject({ priceLabel, days });
});

test("saves the service's catalog and shows it at the next launch until the service responds", async () => {
  expect(prices()).toEqual(['p1 ₺29,90', 'p2 ₺99,90', 'p3 ₺299,90']);
  // The sort value '2' is converted to a number, so 'a' comes first although it was sent last. The
  // record without a kind is dropped without rejecting the others.
  applyServerCatalog({ products: [pack('b', { sort: '2' }), pack('a', { sort: 1 }), { id: 'broken' }] });
  expect(prices()).toEqual(['a ₺10', 'b ₺10']);

  // Imitates a restart: the products in memory are the bundled ones again, but the saved copy
  // remains.
  applyProducts(BUNDLED_PRODUCTS, 'bundled');
  await hydrateStoreProducts();
  expect([prices(), useStoreCatalog.getState().source]).toEqual([['a ₺10', 'b ₺10'], 'cache']);

  // The service responds while the saved copy is still being read. The source is checked after the
  // read, so the older products don't replace 'c'.
  const hydrating = hydrateStoreProducts();
  applyServerCatalog({ products: [pack('c')] });
  await hydrating;
  // A response without a single usable product or package leaves the shop as it was.
  applyServerCatalog({ products: [{ id: 'broken' }], packages: [] });
  expect(prices()).toEqual(['c ₺10']);
  applyServerCatalog({ packages: [{ id: 9, tierName: 'Eski', amount: '100', priceLabel: '₺5', badge: null }] });
  expect(useAppStore.getState().packages).toEqual([
    { id: '9', tierName: 'Eski', amount: 100, bonus: 0, priceLabel: '₺5' },
  ]);
});

test('shares one catalog request between launch and a shop that was opened early, and repeats a failed one', async () => {
  const sent = installFakeService({ 'GET /v1/shop/packages': ['offline', { json: { products: [pack('a')] } }] });
  await refreshStoreCatalog();
  expect(useStoreCatalog.getState().source).toBe('bundled');
  await Promise.all([refreshStoreCatalog(), refreshStoreCatalog()]);
  // The failed request resets the stopwatch, so the next call sends the second one. The two later
  // calls fall within its 60 seconds and share it.
  await refreshStoreCatalog();
  expect([prices(), sent.length]).toEqual([['a ₺10'], 2]);
});

test('sends one catalog request at a time while a shop stays open without a response', async () => {
  jest.useFakeTimers({ now: Date.now() + 3_600_000 });
  const sent = installFakeService({ 'GET /v1/shop/packages': 'silent' });
  // Calls that share a request get the same promise, which a set holds once. The difference in
  // size is thus the number of requests still waiting.
  const [requests, settledRequests] = [new Set<Promise<void>>(), new Set<Promise<void>>()];
  for (let second = 0; second < 60; second++) {
    const request = refreshStoreCatalog();
    requests.add(request);
    void request.then(() => settledRequests.add(request));
    expect(requests.size - settledRequests.size).toBeLessThanOrEqual(1);
    await jest.advanceTimersByTimeAsync(1000);
  }
  expect(sent.length).toBeGreaterThan(3);
  jest.useRealTimers();
});

test('hides the old price if the new one is in another currency', () => {
  const [one, two] = ['TRY', 'EUR'].map((currency) => [currency, { label: `5 ${currency}`, currency }] as const);
  // All three products are priced in TRY by default; the names are only their Google Play ids.
  // 'EUR' loses its old price because the currencies differ, and 'USD' keeps its own label because
  // Google Play has no price for it.
  const products = ['TRY', 'EUR', 'USD'].map((playProductId) =>
    pack(playProductId, { playProductId, oldPrice: '₺20' }),
  );
  applyServerCatalog({ products });
  setPlayPrices(new Map([one, two]));
  const shown = () => useAppStore.getState().packages.map(({ priceLabel, oldPrice }) => [priceLabel, oldPrice]);
  expect(shown()).toEqual([
    ['5 TRY', '₺20'],
    ['5 EUR', undefined],
    ['₺10', '₺20'],
  ]);
  // Google Play's prices are applied to copies, so clearing them brings back the catalog's labels
  // and old prices.
  setPlayPrices(new Map());
  expect(shown()).toEqual(Array(3).fill(['₺10', '₺20']));
});
