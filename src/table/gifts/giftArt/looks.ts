/**
 * Holds the colours of the gifts under the same names as the drawing tables, and for the date
 * gifts also their tier.
 */
export type GiftTier = 'classic' | 'romantic' | 'luxury';

/**
 * A lookup in the tables below is typed as a `GiftLook` even for an unknown name, which gives
 * undefined at run time.
 */
export interface GiftLook {
  tone: string;
  /** A pale colour that goes with `tone`, for the background of the drawing. */
  soft: string;
  /** Missing in `CHAT_GIFTS`, the classic gifts of a private chat. */
  tier?: GiftTier;
}

/**
 * The keys are those of `CAFE_GIFT_DRAWINGS` and `TINTED_GIFT_DRAWINGS` together. No entry sets a
 * tier.
 */
export const CLASSIC_GIFT_LOOKS: Record<string, GiftLook> = {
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

/**
 * Here each entry has a tier, though the type doesn't demand one: five are romantic, five luxury.
 */
export const DATE_GIFT_LOOKS: Record<string, GiftLook> = {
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
