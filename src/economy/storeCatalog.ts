import { create } from 'zustand';
import { isRecord, parseRecords, toStringOrDefault, type UncheckedRecord } from '../core/lookup';
import { api } from '../core/service/api';
import { startStopwatch, unstartedStopwatch } from '../core/stopwatch';
import { useAppStore } from '../core/store';
import type { ChipPackage, VipPlan } from '../core/store/records';
import { unencryptedStore } from '../platform/unencryptedStore';
import { daysToMonths, periodSuffix } from './deals';
import { BUNDLED_PRODUCTS, PRODUCT_KINDS, type StoreProduct } from './products';

const STORAGE_KEY = 'shop:products:v1';

const trimmedOrNull = (value: unknown): string | null => (typeof value === 'string' ? value.trim() || null : null);
const finiteOrZero = (value: unknown): number => (Number.isFinite(Number(value)) ? Number(value) : 0);

/** Converts a record of the catalog to a product. Returns null if it lacks an id, a known kind or a price label. */
export function parseProduct(record: unknown): StoreProduct | null {
  if (!isRecord(record)) return null;
  const id = toStringOrDefault(record.id).trim();
  const kind = PRODUCT_KINDS.find((known) => known === record.kind);
  const priceLabel = toStringOrDefault(record.priceLabel).trim();
  if (!id || !kind || !priceLabel) return null;
  return {
    id,
    kind,
    title: String(record.title ?? id),
    subtitle: trimmedOrNull(record.subtitle),
    chips: finiteOrZero(record.chips),
    bonus: finiteOrZero(record.bonus),
    vipDays: finiteOrZero(record.vipDays),
    price: finiteOrZero(record.price),
    currency: toStringOrDefault(record.currency, 'TRY'),
    priceLabel,
    oldPrice: trimmedOrNull(record.oldPrice),
    badge: trimmedOrNull(record.badge),
    playProductId: trimmedOrNull(record.playProductId),
    appStoreProductId: trimmedOrNull(record.appStoreProductId),
    sort: finiteOrZero(record.sort),
  };
}

const parseProducts = (records: unknown): StoreProduct[] =>
  Array.isArray(records) ? records.map(parseProduct).filter((product) => product !== null) : [];

/** Returns the old price and the badge of a product, if it has them. */
const marksOf = ({ oldPrice, badge }: UncheckedRecord) => ({
  ...(typeof oldPrice === 'string' && { oldPrice }),
  ...(typeof badge === 'string' && { badge }),
});

const storeIdsOf = ({ playProductId, appStoreProductId }: StoreProduct) => ({
  ...(playProductId && { playProductId }),
  ...(appStoreProductId && { appStoreProductId }),
});

export const toPackage = (product: StoreProduct): ChipPackage => ({
  id: product.id,
  tierName: product.title,
  amount: product.chips,
  bonus: product.bonus,
  priceLabel: product.priceLabel,
  ...marksOf({ ...product }),
  ...storeIdsOf(product),
});

export function toSubscription(product: StoreProduct): VipPlan {
  const days = product.vipDays || 30;
  return {
    id: product.id,
    name: product.title,
    subtitle: product.subtitle ?? '',
    chipsPerMonth: product.chips + product.bonus,
    days,
    priceLabel: `${product.priceLabel} ${periodSuffix(daysToMonths(days)).replace('/', '/ ')}`,
    ...(product.badge && { badge: product.badge }),
    perks: [],
    ...storeIdsOf(product),
  };
}

const offersOf = (products: readonly StoreProduct[]) => products.filter(({ kind }) => kind === 'offer').map(toPackage);

/** The first-purchase offers to show if the catalog has none. */
export const DEAL_PACKAGES: readonly ChipPackage[] = offersOf(BUNDLED_PRODUCTS);

type Source = 'bundled' | 'cache' | 'server';

interface StoreCatalog {
  products: readonly StoreProduct[];
  offers: readonly ChipPackage[];
  source: Source;
  /**
   * Whether the current prices have been loaded since launch: those of the service, and those of Google Play unless it
   * has none or takes too long to respond.
   */
  isCurrent: boolean;
}

export const useStoreCatalog = create<StoreCatalog>()(() => ({
  products: BUNDLED_PRODUCTS,
  offers: DEAL_PACKAGES,
  source: 'bundled',
  isCurrent: false,
}));

export interface GooglePlayPrice {
  label: string;
  currency: string;
}

/** Google Play's prices by product id. */
let playPrices: ReadonlyMap<string, GooglePlayPrice> = new Map();
let catalogProducts: readonly StoreProduct[] = BUNDLED_PRODUCTS;

function withPlayPrice(product: StoreProduct): StoreProduct {
  const price = playPrices.get(product.playProductId ?? '');
  if (!price) return product;
  // Prices in different currencies can't be compared.
  const oldPrice = price.currency === product.currency ? product.oldPrice : null;
  return { ...product, priceLabel: price.label, oldPrice };
}

/** Replaces the products that the whole app shows. */
export function applyProducts(list: readonly StoreProduct[], source: Source): void {
  catalogProducts = list;
  const products = [...list].sort((a, b) => a.sort - b.sort).map(withPlayPrice);
  useAppStore.setState({
    packages: products.filter(({ kind }) => kind === 'chips').map(toPackage),
    subscriptions: products.filter(({ kind }) => kind === 'vip').map(toSubscription),
  });
  useStoreCatalog.setState({ products, offers: offersOf(products), source });
}

/** Applies the service's catalog. Returns whether the response had valid `products`. */
export function applyServerCatalog(answer: { products?: UncheckedRecord[]; packages?: UncheckedRecord[] }): boolean {
  const products = parseProducts(answer.products);
  if (products.length > 0) {
    applyProducts(products, 'server');
    void unencryptedStore.set(STORAGE_KEY, JSON.stringify(products));
    return true;
  }
  const packages = parseRecords(answer.packages);
  if (packages?.length) {
    useStoreCatalog.setState({ source: 'server' });
    useAppStore.setState({ packages: packages.map(toLegacyPackage) });
  }
  return false;
}

/** Converts a package from an older service, which has no product catalog and sells only chips. */
const toLegacyPackage = (record: UncheckedRecord): ChipPackage => ({
  id: toStringOrDefault(record.id),
  tierName: toStringOrDefault(record.tierName),
  amount: finiteOrZero(record.amount),
  bonus: finiteOrZero(record.bonus),
  priceLabel: toStringOrDefault(record.priceLabel),
  ...marksOf(record),
});

/**
 * Shows the products that an earlier run of the app has saved, or else the built-in ones. Does nothing if the service
 * has already sent its catalog.
 */
export async function hydrateStoreProducts(): Promise<void> {
  const cached = await unencryptedStore
    .get(STORAGE_KEY)
    .then((text) => parseProducts(JSON.parse(text ?? 'null')))
    .catch(() => []);
  if (useStoreCatalog.getState().source === 'server') return;
  if (cached.length > 0) applyProducts(cached, 'cache');
  else applyProducts(BUNDLED_PRODUCTS, 'bundled');
}

/**
 * Milliseconds for which all callers share one request, unless the request fails. The app requests the catalog at
 * launch. The shop also requests it, until the prices are current.
 */
const REQUEST_SHARE_MS = 60_000;
let latestRequest = { since: unstartedStopwatch, answer: Promise.resolve() };

/** Loads what the service currently sells. If that fails, nothing changes. */
export function refreshStoreCatalog(): Promise<void> {
  if (latestRequest.since() > REQUEST_SHARE_MS) latestRequest = { since: startStopwatch(), answer: loadCatalog() };
  return latestRequest.answer;
}

async function loadCatalog(): Promise<void> {
  const answer = await api.shopPackages().catch(() => null);
  if (answer) applyServerCatalog(answer);
  else latestRequest.since = unstartedStopwatch;
}

/** Shows the prices that Google Play is going to charge. They replace all earlier prices from Google Play. */
export function setPlayPrices(prices: ReadonlyMap<string, GooglePlayPrice>): void {
  playPrices = prices;
  applyProducts(catalogProducts, useStoreCatalog.getState().source);
}
