import { seededRng, shuffleWith } from '../../random';

/** In the order of the deck and of a sorted hand. */
export const RENK_COLORS = ['R', 'Y', 'G', 'B'] as const;
export type RenkColor = (typeof RENK_COLORS)[number];

export const COLOR_NAMES: Record<RenkColor, string> = { R: 'Kırmızı', Y: 'Sarı', G: 'Yeşil', B: 'Mavi' };

/** In the order of a sorted hand, within each colour. */
const KINDS = ['num', 'skip', 'rev', 'plus2', 'wild', 'wild4', 'canak'] as const;
export type RenkCardKind = (typeof KINDS)[number];

export const KIND_NAMES: Record<RenkCardKind, string> = {
  num: 'Sayı',
  skip: 'Atla',
  rev: 'Ters',
  plus2: '+2',
  wild: 'Renk Seç',
  wild4: '+4 Renk',
  canak: 'Çanak',
};

export interface RenkCardData {
  id: string;
  /** Null for wild cards and pot cards. */
  color: RenkColor | null;
  kind: RenkCardKind;
  /** Only for number cards. */
  value?: number;
}

/** If you change this number, also change the text for players in rulesText.ts. */
export const HAND_SIZE = 7;

export const isColor = (value: unknown): value is RenkColor => RENK_COLORS.some((color) => color === value);

/** Returns the unshuffled deck. If its order changes, the same seed deals different cards. */
export function buildDeck(withCanak: boolean): RenkCardData[] {
  const pair = (id: string, card: Omit<RenkCardData, 'id'>) => [
    { id: `${id}a`, ...card },
    { id: `${id}b`, ...card },
  ];
  const coloredCards = RENK_COLORS.flatMap((color): RenkCardData[] => [
    { id: `${color}0`, color, kind: 'num', value: 0 },
    ...[1, 2, 3, 4, 5, 6, 7, 8, 9].flatMap((value) => pair(`${color}${value}`, { color, kind: 'num', value })),
    ...pair(`${color}A`, { color, kind: 'skip' }),
    ...pair(`${color}T`, { color, kind: 'rev' }),
    ...pair(`${color}P`, { color, kind: 'plus2' }),
  ]);
  const freeCards = (kind: RenkCardKind, ids: string[]) => ids.map((id): RenkCardData => ({ id, color: null, kind }));
  return [
    ...coloredCards,
    ...freeCards('wild', ['Wa', 'Wb', 'Wc', 'Wd']),
    ...freeCards('wild4', ['W4a', 'W4b', 'W4c', 'W4d']),
    ...(withCanak ? freeCards('canak', ['C1', 'C2', 'C3', 'C4']) : []),
  ];
}

export const deckSize = (withCanak: boolean) => (withCanak ? 112 : 108);

/** Wild cards and pot cards don't have to match anything. */
export const isFree = ({ kind }: RenkCardData) => kind === 'wild' || kind === 'wild4' || kind === 'canak';

export const needsColor = ({ kind }: RenkCardData) => kind === 'wild' || kind === 'wild4';

/**
 * Whether the player has to choose a colour for this card. A wild card played last ends the match, so it needs none.
 */
export const colorRequired = (card: RenkCardData, handSize: number) => needsColor(card) && handSize > 1;

/**
 * Whether a card fits while no penalty is pending. Wild cards and pot cards always do. Others need the current colour,
 * or the kind and number of the card to match.
 */
export function canPlayOn(
  card: RenkCardData,
  color: RenkColor,
  matchKind: RenkCardKind,
  matchValue: number | null,
): boolean {
  if (isFree(card) || card.color === color) return true;
  return card.kind === matchKind && (card.kind !== 'num' || card.value === matchValue);
}

/**
 * Chips that each player puts into the pot for one pot card: a tenth of the stake, rounded up, and at least one. If you
 * change this, also change the texts for players in rulesText.ts and in the guide (src/guides/renk).
 */
export const canakUnitOf = (stake: number) => (Number.isFinite(stake) && stake > 0 ? Math.ceil(stake / 10) : 1);

export function cardLabel(card: RenkCardData): string {
  const name = card.kind === 'num' ? String(card.value) : KIND_NAMES[card.kind];
  return card.color ? `${COLOR_NAMES[card.color]} ${name}` : name;
}

export function sortHand(hand: readonly RenkCardData[]): RenkCardData[] {
  const sortKey = ({ id, color, kind, value = 0 }: RenkCardData) =>
    (color ? RENK_COLORS.indexOf(color) : 4) * 1000 +
    KINDS.indexOf(kind) * 100 +
    value * 2 +
    (id.endsWith('b') ? 1 : 0);
  return [...hand].sort((a, b) => sortKey(a) - sortKey(b) || (a.id < b.id ? -1 : 1));
}

/**
 * Shuffles with a seed and returns the seed of the next shuffle, so that a match's first seed determines all its
 * reshuffles.
 */
export function shuffleSeeded<T>(list: readonly T[], seed: number): { out: T[]; seed: number } {
  const rng = seededRng(seed);
  const out = shuffleWith(list, rng);
  return { out, seed: Math.floor(rng() * 4294967296) };
}
