import { getContent } from '../core/content';
import { CONTENT_DEFAULTS } from '../core/contentDefaults';

export type GiftTier = 'classic' | 'romantic' | 'luxury';

export interface GiftDef {
  id: string;
  /** Turkish; texts that travel name the gift by it. */
  label: string;
  /** In chips. */
  cost: number;
  tone: string;
  /** A pale shade of the tone, for the ground behind the drawing. */
  soft: string;
  /** The private chat's classic gifts have none. */
  tier?: GiftTier;
  /** The label in the player's language. */
  name?: string;
}

type GiftLook = Pick<GiftDef, 'tone' | 'soft' | 'tier'>;

const CLASSIC_LOOKS: Record<string, GiftLook> = {
  tea: { tone: '#B45309', soft: '#FEF3C7' },
  coffee: { tone: '#6B3E1E', soft: '#F6EBDD' },
  hearts: { tone: '#E85D4C', soft: '#FFF1EE' },
  tile: { tone: '#D03A2B', soft: '#FDECEA' },
  rose: { tone: '#C43B6E', soft: '#FDE8EF' },
  star: { tone: '#E39B12', soft: '#FFF6E4' },
  trophy: { tone: '#C98A06', soft: '#FFF4D6' },
  crown: { tone: '#1B2A4A', soft: '#E8EEF9' },
  diamond: { tone: '#3D5AFE', soft: '#EEF1FF' },
};

const DATE_LOOKS: Record<string, GiftLook> = {
  chocolate: { tone: '#C21F43', soft: '#FDE8EC', tier: 'romantic' },
  letter: { tone: '#D3263A', soft: '#FFF4E4', tier: 'romantic' },
  bouquet: { tone: '#D51E4E', soft: '#FDE8EF', tier: 'romantic' },
  balloons: { tone: '#E5263F', soft: '#FFEDF1', tier: 'romantic' },
  perfume: { tone: '#B4479A', soft: '#F8E8F5', tier: 'romantic' },
  champagne: { tone: '#2E7A52', soft: '#E6F4EC', tier: 'luxury' },
  ring: { tone: '#6FB6E8', soft: '#E8F6FF', tier: 'luxury' },
  fireworks: { tone: '#F5B93E', soft: '#FFF6E0', tier: 'luxury' },
  car: { tone: '#E3202E', soft: '#FDE9EA', tier: 'luxury' },
  yacht: { tone: '#145EA8', soft: '#E6F1FB', tier: 'luxury' },
};

/** The app's own labels and prices, cheapest first, with the looks given to them. */
const dressed = (looks: Record<string, GiftLook>): GiftDef[] =>
  CONTENT_DEFAULTS.gifts.items.flatMap(({ id, label, cost }) =>
    Object.hasOwn(looks, id) ? [{ id, label, cost, ...looks[id] }] : [],
  );

export const CHAT_GIFTS: readonly GiftDef[] = dressed(CLASSIC_LOOKS);
export const DATE_GIFTS: readonly GiftDef[] = dressed(DATE_LOOKS);
export const TABLE_GIFTS: readonly GiftDef[] = [
  ...CHAT_GIFTS.map((gift): GiftDef => ({ ...gift, tier: 'classic' })),
  ...DATE_GIFTS,
];

export const GIFT_TABS: readonly { id: GiftTier; label: string }[] = [
  { id: 'classic', label: 'Klasik' },
  { id: 'romantic', label: 'Romantik' },
  { id: 'luxury', label: 'Lüks' },
];
/** The private chat's tabs. */
export const GIFT_TIERS = GIFT_TABS;

/** From this price on a gift is celebrated. */
export const PREMIUM_GIFT_COST = 8000;
/** Across, in points: the round ground of a gift in a private chat. */
export const GIFT_ORB = 48;

const contentOf = (id: string) => getContent().gifts.items.find((item) => item.id === id);

/** The gift as the service names and prices it now. */
export function withAdmin(gift: GiftDef): GiftDef {
  const item = contentOf(gift.id);
  return item ? { ...gift, label: item.label, cost: item.cost, name: item.name || item.label } : gift;
}

export const isGiftActive = (id: string): boolean => contentOf(id)?.active !== false;

/** Also finds gifts that are no longer offered: those sent before still show. */
export function findGift(id: string | null | undefined): GiftDef | null {
  const gift = TABLE_GIFTS.find((one) => one.id === id);
  return gift ? withAdmin(gift) : null;
}

const offered = (gifts: readonly GiftDef[]) => gifts.filter(({ id }) => isGiftActive(id)).map(withAdmin);

export const tableGifts = (): GiftDef[] => offered(TABLE_GIFTS);

export const giftsOfTier = (tier: GiftTier): GiftDef[] =>
  offered(tier === 'classic' ? CHAT_GIFTS : DATE_GIFTS.filter((gift) => gift.tier === tier));

/** The gift that a private message names. Every such message shows some gift. */
export function giftFromText(text: string | null | undefined): GiftDef {
  const words = (text ?? '').trim();
  const builtIn = [...CHAT_GIFTS, ...DATE_GIFTS];
  // A renamed gift is still known by its old label. Longest first: "Gül Buketi" also begins with "Gül".
  const known = [...builtIn.map(withAdmin), ...builtIn].sort((a, b) => b.label.length - a.label.length);
  return (
    known.find(({ label }) => words.startsWith(label)) ??
    known.find(({ label }) => words.includes(label)) ??
    builtIn.find(({ id }) => id === 'hearts')!
  );
}

const GIFT_MARK = '🎁';
const GIFT_LINE = new RegExp(`^${GIFT_MARK}\\s*([^→]+?)\\s*→\\s*(.+)$`, 'u');

/** The chat line that tells a table of a gift. Every phone reads the gift and its receiver from it again. */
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
