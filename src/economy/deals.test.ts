/*
 * Checks the shop's price arithmetic from label to label: store texts in several number formats
 * become amounts, and amounts become savings, plan lengths and new labels. The functions under
 * test are pure, so the cases need no set-up and no order. `pack` and `plan` build neutral
 * records, so a case names just the fields that decide its result.
 */
import type { ChipPackage, VipPlan } from '../core/store/records';
import {
  chipDeals,
  countdownParts,
  daysToMonths,
  formatPriceLikePlan,
  formatTry,
  parseTry,
  periodSuffix,
  planDeals,
  planMonths,
} from './deals';

// A lone comma is decimal before one or two final digits, a lone dot only before two. That is why
// "12.5" gives 125 and "₺1.000" gives 1000. In "₺29,90 300 çip" the match ends after "29,90",
// because a space joins groups only ahead of the first dot or comma.
test.each([
  ['₺1.299,99', 1299.99],
  ['TRY 1,299.99', 1299.99],
  ['TRY 1,234,567.50', 1234567.5],
  ['₺24,99', 24.99],
  ['24,99 TL', 24.99],
  ['24.99', 24.99],
  ['₺1.000', 1000],
  ['12.5', 125],
  ['¥3,800', 3800],
  ['₩1,234,500', 1234500],
  ['2 290,00 ₽', 2290],
  ['1\u00a0234\u00a0567,50 ₽', 1234567.5],
  ['12\u202f990 Ft', 12990],
  ['CHF 1’299.00', 1299],
  ['١٬٢٩٩٫٥٠ د.إ.', 1299.5],
  ['۱٬۲۳۴٬۵۶۷ ریال', 1234567],
  ['₺29,90 300 çip', 29.9],
  ['Yalnızca 29,90, bugün', 29.9],
  ['₺0,00', null],
  ['Ücretsiz', null],
  [undefined, null],
])('parses the price %s as %s', (label, price) => {
  expect(parseTry(label)).toBe(price);
});

test('formats prices, periods and clocks', () => {
  // 0.125 has an exact binary form, so it is a true tie, which `toFixed` rounds up.
  expect([479.88, 1234.5, 0.999, 0.125].map(formatTry)).toEqual(['₺479,88', '₺1.234,50', '₺1,00', '₺0,13']);
  // 10 days would round to 0 months and are raised to 1. 400 is no multiple of 365, so it counts
  // in months of 30 days: 13.
  expect([7, 10, 30, 90, 365, 400, 730].map(daysToMonths)).toEqual([0.25, 1, 1, 3, 12, 13, 24]);
  expect([0.25, 1, 3, 12, 13, 18, 24].map(periodSuffix).join(' ')).toBe('/hafta /ay /3 ay /yıl /13 ay /18 ay /2 yıl');
  const clocks = [999, 59_999, 3_600_000, 360_000_000, -5].map((ms) => countdownParts(ms).join(':'));
  expect(clocks).toEqual(['00:00:01', '00:01:00', '01:00:00', '100:00:00', '00:00:00']);
});

const pack = (priceLabel: string, amount: number, more: Partial<ChipPackage> = {}): ChipPackage => ({
  id: priceLabel,
  tierName: '',
  bonus: 0,
  priceLabel,
  amount,
  ...more,
});

/**
 * Chips per lira, bonus included, are about 33,445, 55,055 and 80,027. Measured against the first
 * pack, the others save 1 - 33,445 / 55,055 = 39 % and 58 %.
 */
const PACKS = [
  pack('₺29,90', 1_000_000),
  pack('₺99,90', 5_000_000, { bonus: 500_000 }),
  pack('₺299,90', 20_000_000, { bonus: 4_000_000 }),
];

// Savings are rounded before they are held against the minimum of 3 %, so 2.5 % is shown as 3 and
// 2.4 % is dropped. A pack without a readable price must stay out of the comparison, or its rate
// of 0 would be the lowest.
test.each<[string, ChipPackage[], (string | null)[], number]>([
  ['three packs', PACKS, [null, 'AVANTAJ 39', 'AVANTAJ 58'], 2],
  ['a single pack', PACKS.slice(0, 1), [null], -1],
  [
    'packs of which one has no readable price',
    [pack('Yakında', 5), ...PACKS.slice(0, 2)],
    [null, null, 'AVANTAJ 39'],
    2,
  ],
  ['a pack with a discount', [pack('₺24,99', 1, { oldPrice: '49.98 TL' })], ['İNDİRİM 50 ₺49,98'], -1],
  ['a pack with a discount of 2.5 %', [pack('₺39,00', 1, { oldPrice: '₺40,00' })], ['İNDİRİM 3 ₺40,00'], -1],
  ['a pack with a discount of 2.4 %', [pack('₺39,04', 1, { oldPrice: '₺40,00' })], [null], -1],
  [
    'packs with English price labels',
    [pack('TRY 1,000.00', 1000), pack('TRY 2,000.00', 4000)],
    [null, 'AVANTAJ 50'],
    1,
  ],
])('finds the deals for %s', (_situation, packages, expected, best) => {
  const found = chipDeals(packages);
  const shown = found.deals.map((deal) => deal && [deal.tag, deal.pct, deal.oldPrice].filter(Boolean).join(' '));
  expect([shown, found.best]).toEqual([expected, best]);
});

const plan = (priceLabel: string, more: Partial<VipPlan> = {}): VipPlan => ({
  id: priceLabel,
  name: '',
  subtitle: '',
  chipsPerMonth: 0,
  perks: [],
  priceLabel,
  ...more,
});

// `days` wins over both texts, and the part of the price after the slash is read before the
// subtitle. A unit without a number counts once.
test.each([
  [plan('₺99,99 / 3 ay'), 3],
  [plan('₺299,99 / yıl'), 12],
  [plan('₺299,99', { subtitle: 'HER 3 AYDA' }), 3],
  [plan('₺299,99', { subtitle: 'HER YIL' }), 12],
  [plan('₺299,99', { days: 7, subtitle: 'HER YIL' }), 0.25],
  [plan('₺299,99'), 1],
])('finds the length of the plan %j', (one, months) => {
  expect(planMonths(one)).toBe(months);
});

test.each([
  ['₺299,99 / yıl', '₺1.234,50'],
  ['TRY 299.99 / yıl', '₺1.234,50'],
  ['€79,99 / yıl', '€1.234,50'],
  ['79,99 € / yıl', '1.234,50 €'],
  ['$79.99 / yıl', '$1,234.50'],
  ['US$1,079.99 / yıl', 'US$1,234.50'],
  ['¥3,800 / yıl', '¥1,235'],
  ['2\u00a0290,00 ₽ / yıl', '1\u00a0234,50 ₽'],
  ['CHF 1’299.00 / yıl', 'CHF 1’234.50'],
  ['٢٩٩٫٠٠ د.إ. / yıl', '1,234.50 د.إ.'],
])('next to the price %s, writes 1234.5 as %s', (label, shown) => {
  expect(formatPriceLikePlan(plan(label), 1234.5)).toBe(shown);
});

test('compares longer memberships with the shortest one', () => {
  const plans = [plan('₺39,99 / ay', { days: 30 }), plan('₺299,99 / yıl', { days: 365 })];
  // Twelve months at the monthly price cost 12 × 39.99 = 479.88, and 1 - 299.99 / 479.88 is 37 %.
  expect(planDeals(plans)).toEqual({
    plans: [
      { months: 1, deal: null },
      { months: 12, deal: { pct: 37, tag: 'TASARRUF', oldPrice: '₺479,88' } },
    ],
    popular: 0,
  });
  expect(planDeals([])).toEqual({ plans: [], popular: 0 });
  // Three plans without a badge would give index 1, so a 2 can only come from the badge.
  const withLongerPlan = [...plans, plan('₺599,99 / 2 yıl', { days: 730, badge: 'EN POPÜLER' })];
  expect(planDeals(withLongerPlan)).toMatchObject({ popular: 2, plans: { 2: { deal: { pct: 37 } } } });
});
