import type { ChipPackage, VipPlan } from '../core/store/records';
import { groupDigits, lowerTr } from '../core/turkish';

/** A saving that the shop shows next to a product. */
export interface Deal {
  pct: number;
  tag: 'İNDİRİM' | 'AVANTAJ' | 'TASARRUF';
  /** The higher price that the product is compared with. */
  oldPrice?: string;
}

/** The smallest saving worth showing, in percent. */
const MIN_SAVING_PCT = 3;

/** Returns the saving in whole percent, or null if it is too small to show. */
function savingOf(part: number, whole: number): number | null {
  const pct = Math.round((1 - part / whole) * 100);
  return pct >= MIN_SAVING_PCT ? pct : null;
}

/**
 * Matches the number in a price. Thousands may be separated by a space, usually a non-breaking one, or by an
 * apostrophe, as in Switzerland.
 */
const AMOUNT_PATTERN = /\d{1,3}(?:[\s’']\d{3}(?!\d))*[\d.,]*/;

/** Converts Arabic and Persian digits and separators. The last four bits of a digit's character code are its value. */
const inLatinDigits = (label: string): string =>
  label
    .replace(/[٠-٩۰-۹]/g, (digit) => String(digit.charCodeAt(0) % 16))
    .replace(/٬/g, ',')
    .replace(/٫/g, '.');

/**
 * Parses a price as a store writes it: "₺1.299,99" on a Turkish phone, "TRY 1,299.99" on an English one. Returns null
 * if the text contains no price above zero.
 */
export function parseTry(label: string | null | undefined): number | null {
  const amount = AMOUNT_PATTERN.exec(inLatinDigits(label ?? ''))?.[0].replace(/[.,]$/, '');
  if (!amount) return null;
  const markIndex = decimalMarkIndex(amount);
  const digits = (text: string) => text.replace(/\D/g, '');
  const price =
    markIndex < 0
      ? Number(digits(amount))
      : Number(`${digits(amount.slice(0, markIndex))}.${digits(amount.slice(markIndex))}`);
  return price > 0 ? price : null;
}

function decimalMarkIndex(amount: string): number {
  // If there are both dots and commas, the last one is the decimal separator.
  if (amount.includes('.') && amount.includes(',')) return Math.max(amount.lastIndexOf('.'), amount.lastIndexOf(','));
  // Otherwise, separators group thousands, unless the last one is followed by kuruş: one or two digits after a comma,
  // or two after a dot.
  return amount.search(/,\d\d?$|\.\d\d$/);
}

export function formatTry(price: number): string {
  const [lira, kurus] = price.toFixed(2).split('.');
  return `₺${groupDigits(Number(lira))},${kurus}`;
}

/** Returns what the screen reader says for the button that buys a package. */
export const spokenBuyLabel = ({ tierName, amount, bonus, priceLabel }: ChipPackage): string =>
  `${tierName || 'Çip'} satın al, ${groupDigits(amount + bonus)} çip, ${priceLabel}`;

export const planPriceLabel = ({ priceLabel }: VipPlan): string => priceLabel.split('/')[0].trim();

/**
 * Formats another price like the plan's own, in the same currency: "$2.30" next to "$9.99", "¥73" next to "¥3,800".
 * Prices in lira always look like "₺1.299,99".
 */
export function formatPriceLikePlan(plan: VipPlan, price: number): string {
  const lira = formatTry(price);
  if (/₺|TL|TRY/.test(plan.priceLabel)) return lira;
  return inLatinDigits(planPriceLabel(plan)).replace(AMOUNT_PATTERN, (amountText) => {
    const decimalMark = amountText.charAt(decimalMarkIndex(amountText));
    const thousandsMark = /\D(?=\d{3})/.exec(amountText)?.[0] ?? (decimalMark === '.' ? ',' : '.');
    const amount = decimalMark ? lira.slice(1) : groupDigits(price);
    return amount.replace(/[.,]/g, (mark) => (mark === '.' ? thousandsMark : decimalMark));
  });
}

/** Splits milliseconds into hours, minutes and seconds, rounded up: a clock must never show less time than is left. */
export function countdownParts(ms: number): [hours: string, minutes: string, seconds: string] {
  const seconds = Math.max(0, Math.ceil(ms / 1000));
  const parts = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60];
  return parts.map((part) => String(part).padStart(2, '0')) as [string, string, string];
}

/** Up to a week counts as a quarter of a month. */
export function daysToMonths(days: number): number {
  if (days <= 7) return 0.25;
  return days % 365 === 0 ? (days / 365) * 12 : Math.max(1, Math.round(days / 30));
}

export function periodSuffix(months: number): string {
  if (months === 12) return '/yıl';
  if (months > 12 && months % 12 === 0) return `/${months / 12} yıl`;
  if (months === 1) return '/ay';
  return months < 1 ? '/hafta' : `/${months} ay`;
}

const MONTHS_IN: Record<string, number> = { hafta: 0.25, ay: 1, yıl: 12, yil: 12 };

/**
 * Returns the length of a plan in months. If the plan has no `days`, looks for the length in its texts: "₺99,99 / 3 ay"
 * or "HER 3 AYDA".
 */
export function planMonths({ days, priceLabel, subtitle }: VipPlan): number {
  if (days && days > 0) return daysToMonths(days);
  for (const text of [priceLabel.split('/')[1], subtitle]) {
    const found = /(\d*)\s*(yıl|yil|ay|hafta)/.exec(lowerTr(text ?? ''));
    if (found) return (Number(found[1]) || 1) * MONTHS_IN[found[2]];
  }
  return 1;
}

export interface ChipPackageSavings {
  /** One per package, in the same order; null if a package has no saving to show. */
  deals: (Deal | null)[];
  /** Index of the package with the most chips for its price; -1 if none stands out. */
  best: number;
}

/**
 * Returns what each package saves: its discount or, without one, its advantage over the package with the fewest chips
 * for its price.
 */
export function chipDeals(packages: readonly ChipPackage[]): ChipPackageSavings {
  const prices = packages.map(({ priceLabel }) => parseTry(priceLabel));
  const rates = packages.map(({ amount, bonus }, index) => {
    const price = prices[index];
    return price === null ? 0 : (amount + Math.max(0, bonus)) / price;
  });
  const rated = rates.filter((rate) => rate > 0);
  const lowest = rated.length > 0 ? Math.min(...rated) : 0;
  const highest = Math.max(0, ...rated);

  const deals = packages.map(({ oldPrice }, index): Deal | null => {
    const price = prices[index];
    const before = parseTry(oldPrice);
    const discount = price !== null && before !== null && before > price ? savingOf(price, before) : null;
    if (before !== null && discount !== null) return { pct: discount, tag: 'İNDİRİM', oldPrice: formatTry(before) };
    const advantage = rates[index] > 0 ? savingOf(lowest, rates[index]) : null;
    return advantage === null ? null : { pct: advantage, tag: 'AVANTAJ' };
  });
  return { deals, best: packages.length > 1 && highest > lowest ? rates.indexOf(highest) : -1 };
}

/** Whether the catalog's badge marks a product as popular. The shop highlights such chip packages. */
export const isPopularBadge = (badge: string | undefined): boolean => /POPÜLER|Popüler|popüler/.test(badge ?? '');

export interface VipPlanDeals {
  /** One per plan, in the same order. */
  plans: { months: number; deal: Deal | null }[];
  popular: number;
}

/** Compares the price of longer memberships with that of the shortest one. */
export function planDeals(subscriptions: readonly VipPlan[]): VipPlanDeals {
  const plans = subscriptions.map((plan) => ({ plan, months: planMonths(plan), price: parseTry(plan.priceLabel) }));
  const priced = plans.filter(({ price }) => price !== null);
  const minMonths = Math.min(...priced.map(({ months }) => months));
  const shortestPlan = priced.find(({ months }) => months === minMonths);
  const monthlyPrice = shortestPlan?.price ? shortestPlan.price / shortestPlan.months : 0;

  const dealOf = ({ plan, months, price }: (typeof plans)[number]): Deal | null => {
    if (price === null || monthlyPrice === 0 || months <= minMonths) return null;
    const fullPrice = monthlyPrice * months;
    const pct = savingOf(price, fullPrice);
    return pct === null ? null : { pct, tag: 'TASARRUF', oldPrice: formatPriceLikePlan(plan, fullPrice) };
  };
  const popular = subscriptions.findIndex(({ badge }) => isPopularBadge(badge));
  return {
    plans: plans.map((plan) => ({ months: plan.months, deal: dealOf(plan) })),
    popular: popular >= 0 ? popular : Number(subscriptions.length >= 3),
  };
}
