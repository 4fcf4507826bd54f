/*
 * Draws the playing cards, Renk cards and small icons that guide scenes place. The face components
 * turn a short text code into the data a table component expects, then wrap that component in the
 * shared `Box`, which sets the size, corners and shadow. A caller normally gives only a width, and
 * the height and radius follow from it in fixed proportions. The icons stand apart: each is an SVG
 * drawn in a 24-unit square and scaled to `size`.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, { Circle, Ellipse, Path } from 'react-native-svg';
import { CardBack as TableBack, PlayingCard as TableCard } from '../../games/cards/CardFace';
import { CARD_DRAWING_SPECS } from '../../games/cards/cardDesigns';
import type { CardRank, Suit } from '../../games/cards/suitsAndRanks';
import { RenkCardBack, RenkCardFace } from '../../games/renk/CardArt';
import type { RenkCardData } from '../../games/renk/rules/cards';

// The tables' own components draw the cards below.

interface BoxProps {
  width: number;
  height: number;
  radius: number;
  shadow: string;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/**
 * The caller's `style` comes last, so it can position the card and also wins over the computed
 * size, radius and shadow where they clash.
 */
const Box = ({ width, height, radius, shadow, style, children }: BoxProps) => (
  <View style={[{ width, height, borderRadius: radius, boxShadow: shadow }, styles.box, style]}>{children}</View>
);

// ---- Playing cards

const { w: W, h: H, radius: RADIUS, veil, backGlow } = CARD_DRAWING_SPECS.guide;
const CARD_SHADOW = '0px 8px 14px rgba(0, 0, 0, 0.4)';

/** "10D" is the ten of diamonds. */
export type CardCode = `${CardRank}${Suit}`;
/**
 * The suit is the last character and the rank is everything before it, because "10" takes two
 * characters: "10D" gives rank "10" and suit "D". The casts check nothing at run time, so the
 * argument has to be a valid code.
 */
export const cardOf = (name: CardCode) => ({ rank: name.slice(0, -1) as CardRank, suit: name.slice(-1) as Suit });

interface PlayingCardProps {
  card: CardCode;
  w?: number;
  style?: StyleProp<ViewStyle>;
  /** Darkens the card. A number sets the strength, from 0 to 1. */
  dim?: boolean | number;
  shadow?: string;
  /** Colour of a border around the card. */
  ring?: string;
  /** Whether the lower corner repeats the rank and the suit upside down. */
  both?: boolean;
}

/**
 * The shadow belongs to `Box`, so the inner card gets "none" to avoid a second one. `dim` set to
 * true becomes the strength from the guide's drawing spec, while a number or false passes through
 * unchanged. The ring is a separate view on top, so it covers the card's edge without changing its
 * size.
 */
export function PlayingCard({
  card,
  w = W,
  style,
  dim = false,
  shadow = CARD_SHADOW,
  ring,
  both = true,
}: PlayingCardProps) {
  // Scale relative to the design width. Height, radius and ring thickness all use it, so at half
  // the design width the ring is 1.1 thick instead of 2.2.
  const s = w / W;
  return (
    <Box width={w} height={H * s} radius={RADIUS * s} shadow={shadow} style={style}>
      <TableCard
        card={cardOf(card)}
        variant="guide"
        width={w}
        shadow="none"
        oneIndex={!both}
        dim={dim === true ? veil.opacity : dim}
      />
      {ring ? (
        <View style={[styles.over, { borderRadius: RADIUS * s, borderWidth: 2.2 * s, borderColor: ring }]} />
      ) : null}
    </Box>
  );
}

interface CardBackProps {
  w?: number;
  style?: StyleProp<ViewStyle>;
  glow?: string;
  shadow?: string;
}

/**
 * Keeps the proportions of `PlayingCard`, so a back and a face with the same `w` cover each other
 * exactly.
 */
export const CardBack = ({ w = W, style, glow = backGlow, shadow = CARD_SHADOW }: CardBackProps) => (
  <Box width={w} height={(H * w) / W} radius={(RADIUS * w) / W} shadow={shadow} style={style}>
    <TableBack width={w} height={(H * w) / W} glow={glow} />
  </Box>
);

// ---- Cards of Renk Atak

const RENK_CARD_SHADOW = '0px 12px 18px rgba(18, 28, 51, 0.45)';

/** "R7" is the red 7. The other kinds have names: "skipB", "revY", "plus2R", "wild", "wild4", "canak". */
export type RenkCardCode =
  | `${'R' | 'Y' | 'G' | 'B'}${number}`
  | `${'skip' | 'rev' | 'plus2'}${'R' | 'Y' | 'G' | 'B'}`
  | 'wild'
  | 'wild4'
  | 'canak';

/**
 * Splits a code into kind, colour and digits; groups that don't match are undefined and take the
 * defaults. "R7" has no kind, so it becomes "num", "R" and 7. In "plus2R" and "wild4" the digit
 * belongs to the kind, so `value` is NaN, as it is for every code without a number. A code that
 * doesn't match at all ends as "num" with a null colour and NaN. The `id` is the code itself, so
 * equal codes share an id.
 */
function renkCard(face: RenkCardCode): RenkCardData {
  const [, kind = 'num', color = null, value] = /^(skip|rev|plus2|wild4?|canak)?([RYGB])?(\d+)?$/.exec(face) ?? [];
  return { id: face, kind, color, value: Number(value) } as RenkCardData;
}

interface RenkCardProps {
  face: RenkCardCode;
  w?: number;
  style?: StyleProp<ViewStyle>;
  dim?: boolean;
  shadow?: string;
}

/**
 * Height and radius are fractions of the width: the default 56 gives a card 80.64 high with a
 * radius of 7.84.
 */
export const RenkCard = ({ face, w = 56, style, dim = false, shadow = RENK_CARD_SHADOW }: RenkCardProps) => (
  <Box width={w} height={1.44 * w} radius={0.14 * w} shadow={shadow} style={style}>
    <RenkCardFace card={renkCard(face)} width={w} full shadow={false} dim={dim ? 0.32 : false} />
  </Box>
);

/**
 * Uses the same ratios as `RenkCard`, so the default width of 50 gives a height of 72.
 */
export const RenkBack = ({ w = 50, style }: { w?: number; style?: StyleProp<ViewStyle> }) => (
  <Box width={w} height={1.44 * w} radius={0.14 * w} shadow="" style={style}>
    <RenkCardBack width={w} shadow={false} />
  </Box>
);

// ---- Icons

interface BowlIconProps {
  size: number;
  gold?: string;
  stroke?: string;
}

/** The pot with two coins above it. */
export const BowlIcon = ({ size, gold = '#FFE08A', stroke = '#FFF8EA' }: BowlIconProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24" fill="none">
    <Ellipse cx={12} cy={7.4} rx={3.4} ry={1.5} fill={gold} />
    <Ellipse cx={12} cy={4.6} rx={3.4} ry={1.5} fill={gold} opacity={0.7} />
    <Path
      d="M3 12H21M4.6 12A7.4 7.4 0 0 0 19.4 12M9.5 19.4V21.2H14.5V19.4"
      stroke={stroke}
      strokeWidth={2.4}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Svg>
);

interface SignProps {
  /**
   * Side of the square icon. Strokes scale with it, because their widths are in view box units.
   */
  size?: number;
  color: string;
}

/** An arrow that jumps over a player. */
export const SkipIcon = ({ size = 20, color }: SignProps) => (
  <Svg
    width={size}
    height={size}
    viewBox="0 0 24 24"
    fill="none"
    stroke={color}
    strokeLinecap="round"
    strokeLinejoin="round"
  >
    <Path d="M2 18.5C2 12 5.5 7.5 11 7.5C16.5 7.5 20 12 20 18.5M17 16.1L20 18.6L21.7 15.1" strokeWidth={2.5} />
    <Circle cx={11} cy={13.8} r={1.9} strokeWidth={2.1} />
    <Path d="M9.7 21.2L10.3 17H11.7L12.3 21.2M8.4 21.2H13.6" strokeWidth={2.1} />
  </Svg>
);

/** Two arrows in opposite directions. */
export const RevIcon = ({ size = 20, color }: SignProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24" fill="none">
    <Path
      d="M4 8.5H19M15.5 5L19 8.5L15.5 12M20 15.5H5M8.5 12L5 15.5L8.5 19"
      stroke={color}
      strokeWidth={2.6}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Svg>
);

/**
 * `box` lets touches pass through a card to whatever lies beneath it.
 */
const styles = StyleSheet.create({
  box: { pointerEvents: 'none' },
  over: StyleSheet.absoluteFill,
});
