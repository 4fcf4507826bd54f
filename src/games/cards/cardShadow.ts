import type { EdgePadding } from './layers';

export type CardRingKind = 'take' | 'gold' | 'play' | 'lead' | 'wrong';

/** Each ring is a hard outline of the given `width` with a soft glow. Low-end phones don't draw the glow. */
export const CARD_RING_LOOKS: Record<CardRingKind, { width: number; color: string; glow: string }> = {
  take: { width: 2.5, color: '#6EE7B7', glow: '0px 0px 26px rgba(52, 211, 153, 0.75)' },
  gold: { width: 2, color: 'rgba(255, 236, 170, 0.85)', glow: '0px 0px 22px rgba(245, 197, 66, 0.55)' },
  play: { width: 3.5, color: 'rgba(255, 226, 140, 0.95)', glow: '0px 0px 24px rgba(196, 181, 253, 0.95)' },
  lead: { width: 3, color: 'rgba(253, 230, 138, 0.9)', glow: '0px 0px 14px rgba(253, 230, 138, 0.45)' },
  wrong: { width: 3, color: '#EF4444', glow: '0px 0px 16px rgba(239, 68, 68, 0.8)' },
};

const LENGTH = /(-?[\d.]+)px/g;

const scaled = (shadow: string, factor: number) =>
  shadow.replace(LENGTH, (_, length) => `${Math.round(Number(length) * factor * 10) / 10}px`);

/** Returns the shadow of a card and its ring, if it has one. `s` is the card's size relative to its design. */
export function cardShadows(s: number, cast: string | null, ring: CardRingKind | undefined, lowEnd: boolean): string[] {
  const list: string[] = [];
  if (ring) {
    // On a small card, the ring keeps at least 70% of its width, so that it stays visible.
    const { width, color } = CARD_RING_LOOKS[ring];
    list.push(scaled(`0px 0px 0px ${width}px ${color}`, Math.max(0.7, s)));
    if (!lowEnd) list.push(scaled(CARD_RING_LOOKS[ring].glow, Math.max(0.6, s)));
  }
  if (cast) list.push(scaled(cast, s));
  return list;
}

/** Returns the space that these shadows need outside the card. */
export function shadowPad(shadows: readonly string[]): EdgePadding {
  const need = { l: 0, t: 0, r: 0, b: 0 };
  for (const shadow of shadows) {
    const [x = 0, y = 0, blur = 0, spread = 0] = [...shadow.matchAll(LENGTH)].map(([, length]) => Number(length));
    const reach = Math.max(0, spread + 1.5 * blur);
    need.l = Math.max(need.l, reach - x);
    need.r = Math.max(need.r, reach + x);
    need.t = Math.max(need.t, reach - y);
    need.b = Math.max(need.b, reach + y);
  }
  const round = (length: number) => Math.ceil(length) + 1;
  return { l: round(need.l), t: round(need.t), r: round(need.r), b: round(need.b) };
}
