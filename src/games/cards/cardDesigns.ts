import type { CardRank } from './suitsAndRanks';

/** `guide` is for most playing cards in the guides. Its marks stay legible on small cards. */
export type CardVariant = 'pisti' | 'batak' | 'guide';
export type CardShadowKind = 'small' | 'normal' | 'strong' | 'none';

type Size = readonly [width: number, height: number];

/** All lengths are for a card of width `w`. A card of another width is scaled. */
export interface CardDesign {
  w: number;
  h: number;
  radius: number;
  /** Colours of the face from top to bottom. `faceMiddle` is the position of the middle one, from 0 to 1. */
  face: readonly [string, string, string];
  faceMiddle: number;
  edge: { width: number; color: string };
  strip: { height: number; color: string };
  corner: {
    x: number;
    y: number;
    w: number;
    rank: number;
    ten: number;
    tenSpacing: number;
    suit: number;
    suitY: number;
  };
  centre: { size: number; x: number; y: number };
  frame: { x: number; y: number; w: number; h: number; radius: number; line: number };
  frameLine: number;
  /** Opacity of the frame's background at the top and at the bottom. */
  frameGround: readonly [number, number];
  courtRank: number;
  /** Size of the suit under the letter of a court card. 0 omits the suit. */
  courtSuit: number;
  courtIcon: Record<'K' | 'Q' | 'J', Size>;
  uprightSword: boolean;
  blackTint: string;
  shadow: Record<Exclude<CardShadowKind, 'none'>, string>;
  veil: { color: string; opacity: number };
  /** Colour of the glow behind the logo on the back. Without it, `CardBack` uses its default colour. */
  backGlow?: string;
}

export const CARD_DRAWING_SPECS: Record<CardVariant, CardDesign> = {
  pisti: {
    w: 76,
    h: 106,
    radius: 10,
    face: ['#FFFFFF', '#FFFDF7', '#F2E9D6'],
    faceMiddle: 0.45,
    edge: { width: 1, color: 'rgba(31, 41, 55, 0.12)' },
    strip: { height: 2, color: 'rgba(160, 130, 80, 0.22)' },
    corner: { x: 5, y: 5, w: 18, rank: 18, ten: 15, tenSpacing: -1, suit: 11, suitY: 30.5 },
    centre: { size: 34, x: 38, y: 53 },
    frame: { x: 15, y: 20, w: 46, h: 66, radius: 6, line: 1 },
    frameLine: 0.24,
    frameGround: [0.07, 0],
    courtRank: 28,
    courtSuit: 10,
    courtIcon: { K: [22, 13], Q: [22, 13.5], J: [22, 13] },
    uprightSword: false,
    blackTint: '31, 41, 55',
    shadow: {
      small: '0px 3px 6px rgba(0, 0, 0, 0.35)',
      normal: '0px 10px 16px rgba(0, 0, 0, 0.42)',
      strong: '0px 14px 20px rgba(0, 0, 0, 0.45)',
    },
    veil: { color: '0, 12, 6', opacity: 0.18 },
  },
  batak: {
    w: 100,
    h: 144,
    radius: 12,
    face: ['#FFFFFF', '#FFFDF7', '#F3EAD8'],
    faceMiddle: 0.52,
    edge: { width: 1.5, color: 'rgba(59, 29, 110, 0.12)' },
    strip: { height: 4, color: 'rgba(170, 140, 90, 0.18)' },
    corner: { x: 7, y: 7, w: 26, rank: 27, ten: 23, tenSpacing: -1.5, suit: 16.5, suitY: 45 },
    centre: { size: 53, x: 50, y: 72 },
    frame: { x: 24, y: 26, w: 52, h: 92, radius: 8, line: 1.5 },
    frameLine: 0.31,
    frameGround: [0.095, 0.02],
    courtRank: 36,
    courtSuit: 0,
    courtIcon: { K: [30, 18], Q: [26, 16], J: [14, 22] },
    uprightSword: true,
    blackTint: '124, 58, 237',
    shadow: {
      small: '0px 4px 8px rgba(10, 4, 24, 0.45)',
      normal: '0px 12px 20px rgba(10, 4, 24, 0.5)',
      strong: '0px 14px 22px rgba(10, 4, 24, 0.5)',
    },
    veil: { color: '10, 4, 24', opacity: 0.45 },
    backGlow: 'rgba(124, 58, 237, 0.5)',
  },
  guide: {
    w: 58,
    h: 82,
    radius: 8,
    face: ['#FFFFFF', '#FFFDF7', '#F2E9D6'],
    faceMiddle: 0.45,
    edge: { width: 1, color: 'rgba(31, 41, 55, 0.12)' },
    strip: { height: 2, color: 'rgba(160, 130, 80, 0.2)' },
    corner: { x: 4, y: 4, w: 16, rank: 15, ten: 15, tenSpacing: -1, suit: 10, suitY: 25 },
    centre: { size: 26, x: 29, y: 41 },
    frame: { x: 11, y: 15, w: 36, h: 52, radius: 5, line: 1 },
    frameLine: 0.28,
    frameGround: [0.08, 0],
    courtRank: 22,
    courtSuit: 0,
    courtIcon: { K: [18, 10.5], Q: [18, 10.5], J: [18, 10.5] },
    uprightSword: false,
    blackTint: '31, 41, 55',
    shadow: {
      small: '0px 4px 8px rgba(0, 0, 0, 0.35)',
      normal: '0px 8px 14px rgba(0, 0, 0, 0.4)',
      strong: '0px 12px 20px rgba(0, 0, 0, 0.45)',
    },
    veil: { color: '10, 16, 30', opacity: 0.18 },
    backGlow: 'rgba(16, 185, 129, 0.36)',
  },
};

export const cardHeight = (variant: CardVariant, width: number) =>
  (width * CARD_DRAWING_SPECS[variant].h) / CARD_DRAWING_SPECS[variant].w;

export const isCourtRank = (rank: CardRank): rank is 'K' | 'Q' | 'J' => rank === 'K' || rank === 'Q' || rank === 'J';

/** Returns the positions of a court card's icon, letter and suit, stacked in the middle of its frame. */
export function courtCardLayout(design: CardDesign, rank: 'K' | 'Q' | 'J') {
  const [iconW, iconH] = design.courtIcon[rank];
  const { frame, courtRank, courtSuit } = design;
  const height = iconH + 2 + courtRank + (courtSuit > 0 ? 2 + courtSuit + 3 : 0);
  const iconY = frame.y + (frame.h - height) / 2;
  const letterY = iconY + iconH + 2;
  return {
    iconW,
    iconH,
    iconX: design.w / 2 - iconW / 2,
    iconY,
    letterY,
    suitY: letterY + courtRank + 3 + courtSuit / 2,
  };
}
