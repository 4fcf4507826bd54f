export const PRODUCT_KINDS = ['chips', 'offer', 'vip'] as const;
type Kind = (typeof PRODUCT_KINDS)[number];

/** A product of the shop: chips, a discounted first purchase, or a membership. */
export interface StoreProduct {
  id: string;
  kind: Kind;
  title: string;
  subtitle: string | null;
  chips: number;
  bonus: number;
  vipDays: number;
  price: number;
  currency: string;
  /** The price as displayed. */
  priceLabel: string;
  oldPrice: string | null;
  badge: string | null;
  /** The product's id in Google Play. Without it, nobody can buy the product. */
  playProductId: string | null;
  appStoreProductId: string | null;
  sort: number;
}

const product = (
  kind: Kind,
  id: string,
  title: string,
  chips: number,
  price: number,
  more: Partial<StoreProduct> = {},
) => ({
  id,
  kind,
  title,
  subtitle: null,
  chips,
  bonus: 0,
  vipDays: 0,
  price,
  currency: 'TRY',
  priceLabel: `₺${price.toFixed(2).replace('.', ',')}`,
  oldPrice: null,
  badge: null,
  playProductId: null,
  appStoreProductId: null,
  sort: 0,
  ...more,
});

/**
 * The products of the local service. The app also shows them if it can't load a catalog and hasn't saved an earlier
 * one. Nobody can buy them then, because they have no ids in Google Play.
 */
export const BUNDLED_PRODUCTS: readonly StoreProduct[] = [
  product('offer', 'daily1', 'İlk alım fırsatı', 1_500_000, 24.99, { badge: 'İLK ALIM' }),
  product('offer', 'daily2', '3.6M fırsat paketi', 3_600_000, 49.99, { badge: 'FIRSAT' }),
  product('offer', 'daily3', '8M fırsat paketi', 8_000_000, 89.99, { badge: 'FIRSAT' }),
  product('chips', 'p1', 'Başlangıç', 1_000_000, 29.9),
  product('chips', 'p2', 'Popüler', 5_000_000, 99.9, { bonus: 500_000, badge: 'Popüler' }),
  product('chips', 'p3', 'Premium', 20_000_000, 299.9, { bonus: 4_000_000 }),
  product('vip', 'sub1', 'AYLIK ÜYELİK', 2_000_000, 39.99, { vipDays: 30 }),
  product('vip', 'sub3', 'YILLIK ÜYELİK', 30_000_000, 299.99, { vipDays: 365 }),
];
