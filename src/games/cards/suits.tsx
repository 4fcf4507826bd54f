/*
 * Draws the four card suits as vector symbols from one table of path strings. `SuitPaths` renders
 * the bare paths, `SuitAt` places them in a group inside an SVG that the caller already has, and
 * `SuitIcon` gives them an SVG of their own. The fallback to the suit's own red or black happens
 * only in `SuitPaths`, so the other two pass `color` on even when it is undefined.
 */
import type { ReactElement } from 'react';
import Svg, { G, Path } from 'react-native-svg';
import type { Suit } from './suitsAndRanks';

export const CARD_RED = '#D32F2F';
export const CARD_BLACK = '#1F2937';

export const isRedSuit = (suit: Suit) => suit === 'H' || suit === 'D';
export const suitColor = (suit: Suit) => (isRedSuit(suit) ? CARD_RED : CARD_BLACK);

/** Path of each symbol in a box of 24 × 24. */
const SUIT_PATH: Record<Suit, string> = {
  S:
    'M12 2.6C13.1 5.6 20.2 9 20.2 13.8C20.2 16.4 18.2 18.1 16 18.1C14.6 18.1 13.5 17.6 12.8 16.7' +
    'C12.9 18.9 13.8 20.6 15.5 21.4H8.5C10.2 20.6 11.1 18.9 11.2 16.7' +
    'C10.5 17.6 9.4 18.1 8 18.1C5.8 18.1 3.8 16.4 3.8 13.8C3.8 9 10.9 5.6 12 2.6Z',
  H:
    'M12 21.3C10.4 18.4 2.6 14.7 2.6 9.1C2.6 5.9 4.9 3.6 7.7 3.6C9.6 3.6 11.2 4.6 12 6.1' +
    'C12.8 4.6 14.4 3.6 16.3 3.6C19.1 3.6 21.4 5.9 21.4 9.1C21.4 14.7 13.6 18.4 12 21.3Z',
  D: 'M12 1.6Q15.2 7.2 19.8 12Q15.2 16.8 12 22.4Q8.8 16.8 4.2 12Q8.8 7.2 12 1.6Z',
  C:
    'M12 2.6a4.4 4.4 0 1 1 0 8.8a4.4 4.4 0 1 1 0-8.8ZM6.9 8.7a4.4 4.4 0 1 1 0 8.8a4.4 4.4 0 1 1 0-8.8Z' +
    'M17.1 8.7a4.4 4.4 0 1 1 0 8.8a4.4 4.4 0 1 1 0-8.8ZM12 9.6a2.2 2.2 0 1 1 0 4.4a2.2 2.2 0 1 1 0-4.4Z' +
    'M10.9 12.4H13.1C13.1 17.2 14 20.4 16.5 21.4H7.5C10 20.4 10.9 17.2 10.9 12.4Z',
};

interface SuitProps {
  suit: Suit;
  /**
   * Undefined selects the suit's own colour, because the default parameter in `SuitPaths` then
   * applies.
   */
  color?: string;
}

interface SuitPathsProps extends SuitProps {
  /** Colour of an outline that separates the symbol from lines behind it. */
  halo?: string;
}

/** The symbol's paths, in a box of 24 × 24. */
export const SuitPaths = ({ suit, color = suitColor(suit), halo }: SuitPathsProps): ReactElement => (
  <>
    {halo ? <Path d={SUIT_PATH[suit]} fill={halo} stroke={halo} strokeWidth={6} strokeLinejoin="round" /> : null}
    <Path d={SUIT_PATH[suit]} fill={color} />
  </>
);

/**
 * The transforms in `SuitAt` apply from right to left. The box's centre (12, 12) first moves to
 * the origin, so that scaling and turning leave it in place, and then it moves to (`cx`, `cy`).
 */
interface SuitAtProps extends SuitPathsProps {
  cx: number;
  cy: number;
  /**
   * Side of the symbol's box in units of the surrounding SVG: 48 gives a scale of 2.
   */
  size: number;
  flip?: boolean;
}

/** The symbol inside a larger SVG, centred at a point. */
export const SuitAt = ({ suit, cx, cy, size, color, halo, flip = false }: SuitAtProps) => (
  <G transform={`translate(${cx} ${cy}) rotate(${flip ? 180 : 0}) scale(${size / 24}) translate(-12 -12)`}>
    <SuitPaths suit={suit} color={color} halo={halo} />
  </G>
);

interface SuitIconProps extends SuitProps {
  size: number;
}

export const SuitIcon = ({ suit, size, color }: SuitIconProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <SuitPaths suit={suit} color={color} />
  </Svg>
);

export { SuitIcon as SuitGlyph };
