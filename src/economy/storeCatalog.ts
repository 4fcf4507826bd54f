import { create } from 'zustand';
import { isRecord, type Loose, recordsOf, textOf } from '../core/lookup';
import { api } from '../core/service/api';
import { longAgo, stopwatch } from '../core/stopwatch';
import { useAppStore } from '../core/store';
import type { ChipPackage, VipPlan } from '../core/store/records';
import { plainStore } from '../platform/plainStore';
import { daysToMonths, periodSuffix } from './deals';
import { BUNDLED_PRODUCTS, PRODUCT_KINDS, type StoreProduct } from './products';

const STORAGE_KEY = 'shop:products:v1';

const trimmedOrNull = (value: unknown): string | null => (typeof value === 'string' ? value.trim() || null : null);
const finite = (value: unknown): number => (Number.isFinite(Number(value)) ? Number(value) : 0);

/** Nothing for a record that can't be sold: one without an id, a known kind or a price. */
export function parseProduct(record: unknown): StoreProduct | null {
  if (!isRecord(record)) return null;
  const id = textOf(record.id).trim();
  const kind = PRODUCT_KINDS.find((known) => known === record.kind);
  const priceLabel = textOf(record.priceLabel).trim();
  if (!id || !kind || !priceLabel) return null;
  return {
    id,
    kind,
    title: String(record.title ?? id),
    subtitle: trimmedOrNull(record.subtitle),
    chips: finite(record.chips),
    bonus: finite(record.bonus),
    vipDays: finite(record.vipDays),
    price: finite(record.price),
    currency: textOf(record.currency, 'TRY'),
    priceLabel,
    oldPrice: trimmedOrNull(record.oldPrice),
    badge: trimmedOrNull(record.badge),
    playProductId: trimmedOrNull(record.playProductId),
    appStoreProductId: trimmedOrNull(record.appStoreProductId),
    sort: finite(record.sort),
  };
}

const parseProducts = (records: unknown): StoreProduct[] =>
  Array.isArray(records) ? records.map(parseProduct).filter((product) => product !== null) : [];

/** The marks that a product need not have. */
const marksOf = ({ oldPrice, badge }: Loose) => ({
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

/** The first purchases that are offered when the catalog has none. */
export const DEAL_PACKAGES: readonly ChipPackage[] = offersOf(BUNDLED_PRODUCTS);

type Source = 'bundled' | 'cache' | 'server';

interface StoreCatalog {
  products: readonly StoreProduct[];
  offers: readonly ChipPackage[];
  source: Source;
  /** The service and the phone's store have both said in this run what they ask for. */
  isCurrent: boolean;
}

export const useStoreCatalog = create<StoreCatalog>()(() => ({
  products: BUNDLED_PRODUCTS,
  offers: DEAL_PACKAGES,
  source: 'bundled',
  isCurrent: false,
}));

export interface PlayPrice {
  label: string;
  currency: string;
}

/** What the phone's store asks for its products, by their names there. */
let playPrices: ReadonlyMap<string, PlayPrice> = new Map();
let published: readonly StoreProduct[] = BUNDLED_PRODUCTS;

function withPlayPrice(product: StoreProduct): StoreProduct {
  const price = playPrices.get(product.playProductId ?? '');
  if (!price) return product;
  // Two prices in different money can't be compared.
  const oldPrice = price.currency === product.currency ? product.oldPrice : null;
  return { ...product, priceLabel: price.label, oldPrice };
}

/** Shows these products everywhere. */
export function applyProducts(list: readonly StoreProduct[], source: Source): void {
  published = list;
  const products = [...list].sort((a, b) => a.sort - b.sort).map(withPlayPrice);
  useAppStore.setState({
    packages: products.filter(({ kind }) => kind === 'chips').map(toPackage),
    subscriptions: products.filter(({ kind }) => kind === 'vip').map(toSubscription),
  });
  useStoreCatalog.setState({ products, offers: offersOf(products), source });
}

/** Takes an answer of the service's catalog; true when it held products. */
export function applyServerCatalog(answer: { products?: Loose[]; packages?: Loose[] }): boolean {
  const products = parseProducts(answer.products);
  if (products.length > 0) {
    applyProducts(products, 'server');
    void plainStore.set(STORAGE_KEY, JSON.stringify(products));
    return true;
  }
  const packages = recordsOf(answer.packages);
  if (packages?.length) {
    useStoreCatalog.setState({ source: 'server' });
    useAppStore.setState({ packages: packages.map(olderPackage) });
  }
  return false;
}

/** A service from before the catalog lists chips only. */
const olderPackage = (record: Loose): ChipPackage => ({
  id: textOf(record.id),
  tierName: textOf(record.tierName),
  amount: finite(record.amount),
  bonus: finite(record.bonus),
  priceLabel: textOf(record.priceLabel),
  ...marksOf(record),
});

/** Shows what an earlier run received, or the built-in list, until the service has answered in this one. */
export async function hydrateStoreProducts(): Promise<void> {
  const cached = await plainStore
    .get(STORAGE_KEY)
    .then((text) => parseProducts(JSON.parse(text ?? 'null')))
    .catch(() => []);
  if (useStoreCatalog.getState().source === 'server') return;
  if (cached.length > 0) applyProducts(cached, 'cache');
  else applyProducts(BUNDLED_PRODUCTS, 'bundled');
}

/** On a slow line the start asks long after a shop that was opened before its turn: one answer serves both. */
const RECENT_MS = 60_000;
let latest = { since: longAgo, answer: Promise.resolve() };

/** Shows what the service sells now. Without an answer everything stays as it is. */
export function refreshCatalog(): Promise<void> {
  if (latest.since() > RECENT_MS) latest = { since: stopwatch(), answer: askForCatalog() };
  return latest.answer;
}

async function askForCatalog(): Promise<void> {
  const answer = await api.shopPackages().catch(() => null);
  if (answer) applyServerCatalog(answer);
  else latest.since = longAgo;
}

/** The player sees what the phone's store is going to ask for. The new prices replace all earlier ones. */
export function setPlayPrices(prices: ReadonlyMap<string, PlayPrice>): void {
  playPrices = prices;
  applyProducts(published, useStoreCatalog.getState().source);
}
