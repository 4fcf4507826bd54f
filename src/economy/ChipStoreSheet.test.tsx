/*
 * Tests the chip sheet as a player uses it: it renders the sheet, presses buttons by their spoken
 * labels and moves fake time forward. The first tests replace the purchase itself with a promise
 * that they settle by hand, and check when the sheet stays open, closes or shows a notice. The
 * group at the end leaves the purchase alone and controls when the service and Google Play deliver
 * their prices, to check which price is shown when. The counters, the rendered page and the
 * pending purchase are shared variables, set up again or overwritten from test to test.
 */
import { AppState } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn } from '../core/service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../core/service/fakeService';
import { useAppStore } from '../core/store';
import { shop } from '../core/store/shop';
import type { PurchaseResult } from '../core/store/storeTypes';
import type { ProductPrice } from '../platform/billing';
import { ChipStoreSheet } from './ChipStoreSheet';
import { refreshStoreCatalog, setPlayPrices, useStoreCatalog } from './storeCatalog';

const CATALOG = 'GET /v1/shop/packages';
/**
 * The product ID equals `playProductId` in the catalog answer further down. That is what ties this
 * price to the package "p1".
 */
const DOLLARS: ProductPrice = { productId: 'play.p1', price: '$3', currency: 'USD' };
/**
 * Jest moves `jest.mock` above the imports and lets its factory use outside variables only if
 * their names start with "mock". The factory looks up `ask` on each call, so a test can replace it
 * at any time.
 */
const mockStore = { ask: async (): Promise<ProductPrice[]> => [] };
jest.mock('../platform/billing', () => ({ playBilling: () => ({ getProducts: () => mockStore.ask() }) }));

const counts = { bought: 0, closed: 0, redialled: 0, paid: 0 };
/**
 * The sheet is rendered inline, so it puts its back handler here, and the tests call it in the
 * parent's place.
 */
const back: { current: (() => void) | null } = { current: null };
let page: ReactTestRenderer;
/**
 * Settles the latest purchase. It is set only once `buyStoreProduct` has been called, so a test
 * has to confirm a purchase before it can answer.
 */
let answer: (result: PurchaseResult) => void;

/** Renders the sheet with new functions each time, as a running call does every second. */
const sheet = (second: number, doneAction?: { label: string; onPress: () => void }) => (
  <ChipStoreSheet
    visible
    inline
    back={back}
    title="Çip"
    subtitle={`${second}`}
    doneAction={doneAction}
    onClose={() => {
      counts.closed += 1;
    }}
    onBought={() => {
      counts.bought += 1;
    }}
  />
);

const press = (label: string) =>
  act(async () => {
    // Several elements can carry the same label, such as the backdrop and the close button. The
    // first in the tree is pressed, and if there is none, the test fails on the next line.
    const [button] = page.root.findAll(({ props }) => props.onPress && props.accessibilityLabel === label);
    button.props.onPress({ nativeEvent: {} });
  });
const pass = (ms: number) => act(async () => jest.advanceTimersByTime(ms));
const OFFER = '10K satın al, 10.000 çip, ₺10';
const texts = () => JSON.stringify(page.toJSON());

beforeEach(async () => {
  // Has to come before the sheet is rendered, or its timers would run on the real clock.
  jest.useFakeTimers();
  Object.assign(counts, { bought: 0, closed: 0, redialled: 0, paid: 0 });
  fakeSignIn({ id: 'ben', name: 'Ben' });
  useAppStore.setState({ packages: [{ id: 'p1', tierName: '10K', amount: 10_000, bonus: 0, priceLabel: '₺10' }] });
  shop.buyStoreProduct = () => {
    counts.paid += 1;
    return new Promise((resolve) => {
      answer = resolve;
    });
  };
});
afterEach(() => act(async () => page.unmount()));

/**
 * Goes through a whole purchase: picks the package, confirms it and delivers the result.
 */
async function pay(result: PurchaseResult) {
  await press(OFFER);
  await press('Satın almayı onayla');
  await act(async () => answer(result));
}

test('stays open during a purchase and closes automatically after it', async () => {
  await act(async () => {
    page = create(sheet(0));
  });
  await press(OFFER);
  await press('Satın almayı onayla');
  // A second tap on the confirm button must not pay again, which is why `paid` has to stay at 1.
  await press('Satın almayı onayla');
  await act(async () => back.current!());
  await press('Çip penceresini kapat');
  // Longer than the slide-out, so a close that had wrongly started would be counted by now.
  await pass(1000);
  expect(counts).toMatchObject({ closed: 0, paid: 1 });

  await act(async () => answer('ok'));
  // The sheet closes 1800 ms after the purchase and needs up to 180 ms more to slide out. If a new
  // render restarted that wait, it would never end here, because a render comes every 1000 ms.
  for (let second = 1; second <= 3; second += 1) {
    await act(async () => page.update(sheet(second)));
    await pass(1000);
  }
  expect(counts).toMatchObject({ bought: 1, closed: 1, paid: 1 });
});

test('shows a notice until a queued purchase arrives, and stays open after a purchase that has a follow-up action', async () => {
  const redial = {
    label: 'Tekrar ara',
    onPress: () => {
      counts.redialled += 1;
    },
  };
  await act(async () => {
    page = create(sheet(0, redial));
  });
  await pay('queued');
  expect(texts()).toContain('Ödemen alındı.');
  // The rise in the balance is what removes the notice.
  await act(async () => useAppStore.getState().addChips(10_000));
  expect(texts()).not.toContain('Ödemen alındı.');
  await pay('ok');
  await pass(10_000);
  await press('Tekrar ara');
  // Two payments but one `bought`: the queued one doesn't count as bought. After 10 seconds the
  // sheet is still open, since it has a follow-up action.
  expect(counts).toEqual({ bought: 1, closed: 0, redialled: 1, paid: 2 });
  await act(async () => back.current!());
  await pass(1000);
  expect(counts.closed).toBe(1);
});

test("tells guests why they can't buy anything", async () => {
  useAppStore.setState(({ user }) => ({ user: { ...user, isGuest: true } }));
  await act(async () => {
    page = create(sheet(0));
  });
  await press(OFFER);
  expect(texts()).toContain('Misafir hesapla satın alma yapılamaz.');
  expect(texts()).not.toContain('Satın almayı onayla');
});

describe('right after launch', () => {
  const offered = (priceLabel: string): FakeAnswer => ({
    json: { products: [{ id: 'p1', kind: 'chips', priceLabel, playProductId: 'play.p1' }] },
  });
  const open = () =>
    act(async () => {
      page = create(sheet(0));
    });
  // Returns the first price on the page, or undefined while none is shown. The async form of the
  // timer function also lets promises settle between timers, which the chained requests need.
  const shownAfter = async (ms: number) => {
    await act(() => jest.advanceTimersByTimeAsync(ms));
    return texts().match(/[₺$]\d+/)?.[0];
  };

  let hour = Date.now();
  beforeEach(() => {
    // Start so long after the previous test that the shop sends a new request.
    hour += 3_600_000;
    jest.setSystemTime(hour);
    // The catalog and the Google Play prices live outside the sheet and outlast a test, so they
    // are put back to the state of a fresh launch.
    useStoreCatalog.setState({ source: 'cache', isCurrent: false });
    setPlayPrices(new Map());
    useAppStore.setState({ packages: [{ id: 'p1', tierName: '10K', amount: 10_000, bonus: 0, priceLabel: '₺10' }] });
  });

  test.each([
    ['before the catalog has loaded', 0, 6900],
    ["while only Google Play's prices are missing", 4000, 2900],
  ])('shows no price that is about to change in a shop opened %s', async (_when, opensAt, waits) => {
    // The catalog takes 4000 ms and Google Play another 3000, so the final price is due at 7000.
    // Both rows look at 6900 (0 + 6900 and 4000 + 2900) and again 200 ms later.
    installFakeService({ [CATALOG]: { ...(offered('₺20') as object), afterMs: 4000 } });
    mockStore.ask = () => new Promise((resolve) => setTimeout(resolve, 3000, [DOLLARS]));
    void refreshStoreCatalog();
    await jest.advanceTimersByTimeAsync(opensAt);
    await open();
    expect(await shownAfter(waits)).toBeUndefined();
    expect(await shownAfter(200)).toBe('$3');
    act(() => page.unmount());
    await open();
    // Opened again, the sheet shows the price at once, without another wait.
    expect(await shownAfter(0)).toBe('$3');
  });

  test('waits for the current prices after the player returns from another app, even past the usual limit', async () => {
    installFakeService({ [CATALOG]: offered('₺20') });
    mockStore.ask = () => new Promise((resolve) => setTimeout(resolve, 12_000, [DOLLARS]));
    // Has to be in place before the sheet opens, to catch the listeners that are added then.
    const listeners = jest.spyOn(AppState, 'addEventListener');
    await open();
    await shownAfter(9900);
    for (const [, listener] of listeners.mock.calls) listener('active');
    listeners.mockRestore();
    // This is 11,900 ms after opening, past the limit of about 10 seconds that the other tests
    // show, and the price from Google Play is still 100 ms away.
    expect(await shownAfter(2000)).toBeUndefined();
    expect(await shownAfter(200)).toBe('$3');
  });

  test.each<[string, FakeAnswer, number]>([
    ['the connection is down', 'offline', 100],
    ["the service doesn't respond", 'silent', 10_100],
  ])('shows the last known prices while %s, and the current ones soon after', async (_line, answer, waits) => {
    installFakeService({ [CATALOG]: answer });
    // Google Play fails as well, so the price from the store's own state, ₺10, is all there is to
    // show. Then the service recovers first and Google Play second, and the price follows each
    // without the sheet being reopened.
    mockStore.ask = () => Promise.reject(new Error('no network'));
    await open();
    expect(await shownAfter(waits)).toBe('₺10');
    await shownAfter(5000);
    installFakeService({ [CATALOG]: offered('₺20') });
    expect(await shownAfter(10_000)).toBe('₺20');
    mockStore.ask = async () => [DOLLARS];
    expect(await shownAfter(4000)).toBe('$3');
  });

  test("uses the service's prices if Google Play never responds, and waits for it only once", async () => {
    installFakeService({ [CATALOG]: offered('₺20') });
    mockStore.ask = () => new Promise(() => {});
    await open();
    expect(await shownAfter(9900)).toBeUndefined();
    expect(await shownAfter(200)).toBe('₺20');
    act(() => page.unmount());
    await open();
    expect(await shownAfter(0)).toBe('₺20');
  });
});
