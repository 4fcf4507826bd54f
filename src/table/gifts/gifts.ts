import { getContent } from '../../core/content';
import { CONTENT_DEFAULTS } from '../../core/contentDefaults';
import { CLASSIC_GIFT_LOOKS, DATE_GIFT_LOOKS, type GiftLook, type GiftTier } from './giftArt/looks';

export interface GiftDef extends GiftLook {
  id: string;
  /** The Turkish name. Messages identify the gift by it. */
  label: string;
  /** Price in chips. */
  cost: number;
  /** The label in the player's language, or the Turkish one if there is no translation. */
  name?: string;
}

/** Returns the gifts that have one of these looks, cheapest first, with the app's own labels and prices. */
const giftsWith = (looks: Record<string, GiftLook>): GiftDef[] =>
  CONTENT_DEFAULTS.gifts.items.flatMap(({ id, label, cost }) =>
    Object.hasOwn(looks, id) ? [{ id, label, cost, ...looks[id] }] : [],
  );

export const CHAT_GIFTS: readonly GiftDef[] = giftsWith(CLASSIC_GIFT_LOOKS);
export const DATE_GIFTS: readonly GiftDef[] = giftsWith(DATE_GIFT_LOOKS);
export const TABLE_GIFTS: readonly GiftDef[] = [
  ...CHAT_GIFTS.map((gift): GiftDef => ({ ...gift, tier: 'classic' })),
  ...DATE_GIFTS,
];

export const GIFT_TABS: readonly { id: GiftTier; label: string }[] = [
  { id: 'classic', label: 'Klasik' },
  { id: 'romantic', label: 'Romantik' },
  { id: 'luxury', label: 'Lüks' },
];
/** The tabs in a private chat. */
export const GIFT_TIERS = GIFT_TABS;

/** Lowest price of a premium gift, which a private chat labels "ÖZEL" and celebrates with extra sound and effects. */
export const PREMIUM_GIFT_COST = 8000;
/** Diameter in points of the round background behind the gift in a private message. */
export const GIFT_ORB = 48;

const contentOf = (id: string) => getContent().gifts.items.find((item) => item.id === id);

/** Returns the gift with the service's current label and price. */
export function withAdmin(gift: GiftDef): GiftDef {
  const item = contentOf(gift.id);
  return item ? { ...gift, label: item.label, cost: item.cost, name: item.name || item.label } : gift;
}

export const isGiftActive = (id: string): boolean => contentOf(id)?.active !== false;

/** Returns the gift with this id, even if it is no longer offered, because gifts sent earlier are still shown. */
export function findGift(id: string | null | undefined): GiftDef | null {
  const gift = TABLE_GIFTS.find((one) => one.id === id);
  return gift ? withAdmin(gift) : null;
}

const offered = (gifts: readonly GiftDef[]) => gifts.filter(({ id }) => isGiftActive(id)).map(withAdmin);

export const tableGifts = (): GiftDef[] => offered(TABLE_GIFTS);

export const giftsOfTier = (tier: GiftTier): GiftDef[] =>
  offered(tier === 'classic' ? CHAT_GIFTS : DATE_GIFTS.filter((gift) => gift.tier === tier));

/** Returns the text of the private message for a gift. */
export const giftText = ({ label }: Pick<GiftDef, 'label'>): string => `${label} hediyesi gönderildi`;

/** Returns the gift that a private message of type `gift` names, or hearts if the app doesn't know the gift. */
export function giftFromText(text: string | null | undefined): GiftDef {
  const message = (text ?? '').trim();
  const builtIn = [...CHAT_GIFTS, ...DATE_GIFTS];
  // If the service has renamed a gift, also recognize the app's own label. Try the longest labels first, because "Gül
  // Buketi" also starts with "Gül".
  const candidates = [...builtIn.map(withAdmin), ...builtIn].sort((a, b) => b.label.length - a.label.length);
  return (
    candidates.find(({ label }) => message.startsWith(label)) ??
    candidates.find(({ label }) => message.includes(label)) ??
    builtIn.find(({ id }) => id === 'hearts')!
  );
}

const GIFT_MARK = '🎁';
const GIFT_LINE = new RegExp(`^${GIFT_MARK}\\s*([^→]+?)\\s*→\\s*(.+)$`, 'u');

/**
 * Returns the line about a gift for the table's chat. Other phones that receive this line parse the gift and its
 * receiver from it.
 */
export const giftLine = ({ label }: Pick<GiftDef, 'label'>, receiver: string): string =>
  `${GIFT_MARK} ${label} → ${receiver}`;

export function parseGiftLine(text: string | null | undefined): { gift: GiftDef; target: string } | null {
  const line = (text ?? '').trim();
  const [, label, target] = (/[\r\n\u2028\u2029]/.test(line) ? null : GIFT_LINE.exec(line)) ?? [];
  if (!label || !target) return null;
  const isNamed = (gift: GiftDef) => gift.label === label;
  const gift = TABLE_GIFTS.map(withAdmin).find(isNamed) ?? TABLE_GIFTS.find(isNamed);
  return gift ? { gift, target } : null;
}
