/*
 * Draws playing cards from SVG shapes, views and text. `PlayingCard` passes suit and rank to the
 * memoised `CardDrawing`, which scales the measurements of a design to the wanted width and shows
 * either the back or the face. The face is an SVG with the rank and court letter as text above it,
 * while the trump mark, the border and the darkening veil are separate layers. Changes to those
 * layers therefore leave the face alone. The chip and the tag are simpler drawings with
 * measurements of their own.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo, useId, useMemo } from 'react';
import { Image, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import Svg, {
  Circle,
  Defs,
  G,
  Path,
  RadialGradient,
  Rect,
  Stop,
  LinearGradient as SvgGradient,
} from 'react-native-svg';
import { useLowEnd } from '../../ui/reducedMotion';
import {
  CARD_DRAWING_SPECS,
  type CardDesign,
  type CardShadowKind,
  type CardVariant,
  cardHeight,
  courtCardLayout,
  isCourtRank,
} from './cardDesigns';
import { CARD_RING_LOOKS, type CardRingKind, cardShadows, shadowPad } from './cardShadow';
import { FlatLayer } from './layers';
import { isRedSuit, SuitAt, SuitGlyph, suitColor } from './suits';
import { type CardRank, RANK_NAME, SUIT_NAME, type Suit } from './suitsAndRanks';

/**
 * Metro resolves images when it bundles, so the path has to be a literal string.
 */
const LOGO = require('../../assets/brand/logo.webp');

/** The fields of a game's card that are needed to draw its face. */
export interface SuitedCard {
  suit: Suit;
  rank: CardRank;
}

/** Returns a card's name for screen readers, such as "Maça As". */
export const cardSpeech = ({ suit, rank }: SuitedCard) => `${SUIT_NAME[suit]} ${RANK_NAME[rank]}`;

/**
 * Returns a function that makes ids for the gradients of one SVG. They have to be unique, because all SVGs on a web
 * page share their ids.
 */
function useGradientName() {
  // React's ids can contain characters such as colons, which don't belong in `url(#...)`. An id
  // ":r1:" becomes "r1", and the face gradient is then called "cardr1face".
  const id = useId().replace(/[^\w-]/g, '');
  return (part: string) => `card${id}${part}`;
}

export interface PlayingCardProps {
  /** Without a card, the back is shown. */
  card?: SuitedCard | null;
  variant?: CardVariant;
  /**
   * The height and the sizes inside the card follow from this.
   */
  width: number;
  /**
   * Shows the back even if a card is given.
   */
  faceDown?: boolean;
  /** Darkens the card. A number sets the strength, from 0 to 1. */
  dim?: boolean | number;
  /**
   * Takes the place of the trump border if both are set. The KOZ mark stays.
   */
  ring?: CardRingKind;
  /**
   * Adds the KOZ mark and a violet border. It has no effect while the back is shown.
   */
  trump?: boolean;
  /** Draws only the rank and the suit in the upper corner, for a card whose other parts are covered. */
  cornerOnly?: boolean;
  /** Leaves out the upside-down rank and suit in the lower corner, which would show only partly in a fan or a pile. */
  oneIndex?: boolean;
  /**
   * On a low-end device, each kind except "none" is replaced by "small".
   */
  shadow?: CardShadowKind;
  /**
   * Replaces the design's own glow on the back.
   */
  backGlow?: string;
  style?: StyleProp<ViewStyle>;
}

// Passes on suit and rank instead of the card. Each view of a match has new objects for the same cards, so a `card`
// prop would change each time and render the card again.
export const PlayingCard = ({ card, ...look }: PlayingCardProps) => (
  <CardDrawing suit={card?.suit} rank={card?.rank} {...look} />
);

interface CardDrawingProps extends Omit<PlayingCardProps, 'card'> {
  suit?: Suit;
  rank?: CardRank;
}

/**
 * `memo` compares suit, rank and the other simple props by value. `style` is compared by identity,
 * so a new style object renders the card again.
 */
const CardDrawing = memo(function CardDrawing({
  suit,
  rank,
  variant = 'pisti',
  width,
  faceDown = false,
  dim = false,
  ring,
  trump = false,
  cornerOnly = false,
  oneIndex = false,
  shadow = 'normal',
  backGlow,
  style,
}: CardDrawingProps) {
  const lowEnd = useLowEnd();
  const design = CARD_DRAWING_SPECS[variant];
  // Pixels per unit of the design. A design 100 units wide that is drawn at 60 pixels gives 0.6,
  // and lengths from the design have to be multiplied by it.
  const s = width / design.w;
  const height = cardHeight(variant, width);
  const cast = shadow === 'none' ? null : design.shadow[lowEnd ? 'small' : shadow];
  const shadows = useMemo(() => cardShadows(s, cast, ring, lowEnd), [s, cast, ring, lowEnd]);
  // TypeScript follows this condition, so `suit` and `rank` count as present in the branch that
  // draws the face.
  const hidden = faceDown || !suit || !rank;
  // The back has the same rounding as `CardBack` uses from 24 pixels up, so the shadow and the
  // veil follow its outline.
  const radius = hidden ? 0.15 * Math.min(width, height) : design.radius * s;
  // True means the design's own strength, false becomes 0, and a number is used as it is. At 0 no
  // veil is drawn.
  const veil = dim === true ? design.veil.opacity : Number(dim);

  // The veil comes last, so it darkens the border and the trump mark together with the face, and
  // it also works on a back. The inner view cuts the square SVG to the rounded corners.
  return (
    <FlatLayer pad={shadowPad(shadows)} style={[{ width, height }, styles.still, style]}>
      <View style={{ width, height, borderRadius: radius, boxShadow: shadows.join(', ') || undefined }}>
        {hidden ? (
          <CardBack width={width} height={height} glow={backGlow ?? design.backGlow} />
        ) : (
          <View style={[styles.clip, { width, height, borderRadius: radius }]}>
            <Face suit={suit} rank={rank} design={design} width={width} cornerOnly={cornerOnly} oneIndex={oneIndex} />
            {trump ? <TrumpMark s={s} /> : null}
            <View style={[styles.edge, { borderRadius: radius }, edgeOf(design, s, ring, trump)]} />
          </View>
        )}
        {veil > 0 && (
          <View
            style={[styles.edge, { borderRadius: radius, backgroundColor: `rgba(${design.veil.color}, ${veil})` }]}
          />
        )}
      </View>
    </FlatLayer>
  );
});

/**
 * Picks one border: a ring goes before trump, and trump before the design's edge. The ring's
 * border is scaled by at least 0.7 so that it stays visible on small cards: a width of 3 at scale
 * 0.5 gives 2.1 instead of 1.5.
 */
function edgeOf(design: CardDesign, s: number, ring: CardRingKind | undefined, trump: boolean) {
  // The ring is a `boxShadow`, which Android 7 and 8 don't draw. So the card gets a border of the same colour too.
  if (ring)
    return { borderWidth: CARD_RING_LOOKS[ring].width * Math.max(0.7, s), borderColor: CARD_RING_LOOKS[ring].color };
  if (trump) return { borderWidth: 4 * s, borderColor: 'rgba(124, 58, 237, 0.55)' };
  return { borderWidth: design.edge.width * s, borderColor: design.edge.color };
}

interface FaceProps extends SuitedCard {
  design: CardDesign;
}

interface WholeFaceProps extends FaceProps {
  width: number;
  cornerOnly: boolean;
  oneIndex: boolean;
}

/**
 * The parts of a card that stay the same when it is dimmed or gets a ring, so that these changes don't render them
 * again.
 */
const Face = memo(function Face({ width, cornerOnly, oneIndex, ...face }: WholeFaceProps) {
  const s = width / face.design.w;
  // The SVG has to come first, because the ranks and the court letter lie on top of it.
  return (
    <>
      <FaceDrawing {...face} width={width} cornerOnly={cornerOnly} oneIndex={oneIndex} />
      <CornerRank {...face} s={s} />
      {cornerOnly || oneIndex ? null : <CornerRank {...face} s={s} flip />}
      {!cornerOnly && isCourtRank(face.rank) ? <CourtLetter {...face} rank={face.rank} s={s} /> : null}
    </>
  );
});

/**
 * Works in units of the design and leaves the scaling to `viewBox`. The text parts next to it are
 * outside the SVG and have to multiply by `s` themselves.
 */
function FaceDrawing({ suit, rank, design, width, cornerOnly, oneIndex }: WholeFaceProps) {
  const name = useGradientName();
  const { w, h, corner, centre, strip, face } = design;
  // The middle of the rank's box, so the suit is centred below the rank.
  const cornerX = corner.x + corner.w / 2;
  // The frame of a court card passes behind the suits in the corners, so these suits get a halo.
  const [halo, lowerHalo] = isCourtRank(rank) && !cornerOnly ? [face[1], '#F9F5EA'] : [];
  // The shapes are painted in order, so the strip and the court panel lie behind the suits. The
  // lower suit is the upper one mirrored through the card's centre, at `w - cornerX` and `h -
  // suitY`. The face gradient uses the card's own coordinates and leans slightly, from 0.37 of the
  // width at the top to 0.63 at the bottom.
  return (
    <Svg width={width} height={(width * h) / w} viewBox={`0 0 ${w} ${h}`} style={styles.drawing}>
      <Defs>
        <SvgGradient id={name('face')} gradientUnits="userSpaceOnUse" x1={0.37 * w} y1={0} x2={0.63 * w} y2={h}>
          <Stop offset={0} stopColor={face[0]} />
          <Stop offset={design.faceMiddle} stopColor={face[1]} />
          <Stop offset={1} stopColor={face[2]} />
        </SvgGradient>
      </Defs>
      <Rect width={w} height={h} fill={`url(#${name('face')})`} />
      <Rect y={h - strip.height} width={w} height={strip.height} fill={strip.color} />
      {!cornerOnly && isCourtRank(rank) ? (
        <CourtPanel suit={suit} rank={rank} design={design} gradientId={name('court')} />
      ) : null}
      <SuitAt suit={suit} cx={cornerX} cy={corner.suitY} size={corner.suit} halo={halo} />
      {cornerOnly || oneIndex ? null : (
        <SuitAt suit={suit} cx={w - cornerX} cy={h - corner.suitY} size={corner.suit} halo={lowerHalo} flip />
      )}
      {cornerOnly || isCourtRank(rank) ? null : <SuitAt suit={suit} cx={centre.x} cy={centre.y} size={centre.size} />}
    </Svg>
  );
}

interface CourtPanelProps {
  suit: Suit;
  rank: 'K' | 'Q' | 'J';
  design: CardDesign;
  gradientId: string;
}

/**
 * Draws the frame of a court card with its icon and, in some designs, a suit. `CourtLetter` takes
 * its place from the same `courtCardLayout`, so a change there moves the letter together with the
 * icon.
 */
function CourtPanel({ suit, rank, design, gradientId }: CourtPanelProps) {
  const isRed = isRedSuit(suit);
  // `blackTint` has to be three numbers separated by commas, because it is put inside `rgb()`.
  const tint = `rgb(${isRed ? '211, 47, 47' : design.blackTint})`;
  const { frame, courtSuit } = design;
  const { iconX, iconY, iconW, iconH, suitY } = courtCardLayout(design, rank);
  // The size of the space in which `CourtIcon` draws: 12 by 24 for the upright sword, 24 by 14 for
  // the rest. If the paths change size, these numbers have to change too.
  const [boxW, boxH] = rank === 'J' && design.uprightSword ? [12, 24] : [24, 14];
  // The icon is moved to its place and then scaled, so an `iconW` of 48 doubles a drawing 24 wide.
  // Width and height scale separately, so a layout with other proportions stretches the icon. A
  // `courtSuit` of 0 means that the frame has no suit.
  return (
    <>
      <Defs>
        <SvgGradient id={gradientId} x1="0" y1="0" x2="0" y2="1">
          <Stop offset={0} stopColor={tint} stopOpacity={design.frameGround[0]} />
          <Stop offset={1} stopColor={tint} stopOpacity={design.frameGround[1]} />
        </SvgGradient>
      </Defs>
      <Rect
        x={frame.x}
        y={frame.y}
        width={frame.w}
        height={frame.h}
        rx={frame.radius}
        fill={`url(#${gradientId})`}
        stroke={tint}
        strokeOpacity={design.frameLine + (isRed ? 0.02 : 0)}
        strokeWidth={frame.line}
      />
      <G transform={`translate(${iconX} ${iconY}) scale(${iconW / boxW} ${iconH / boxH})`}>
        <CourtIcon rank={rank} upright={design.uprightSword} />
      </G>
      {courtSuit > 0 && <SuitAt suit={suit} cx={design.w / 2} cy={suitY} size={courtSuit} />}
    </>
  );
}

const GOLD = '#F5A524';
const GOLD_EDGE = '#B7791F';
/**
 * Spread first in each shape, so later props can replace it, as the pale ball on the queen's crown
 * does with `fill`. `as const` keeps "round" a literal type, which `strokeLinejoin` needs.
 */
const gold = { fill: GOLD, stroke: GOLD_EDGE, strokeLinejoin: 'round' } as const;
const blade = { fill: '#E2E8F0', stroke: '#64748B', strokeWidth: 0.9, strokeLinejoin: 'round' } as const;

/**
 * Draws a crown for the king, a crown with a ball for the queen and a sword for the jack. The
 * coordinates fit the boxes in `CourtPanel`, which does the placing and scaling.
 */
function CourtIcon({ rank, upright }: { rank: 'K' | 'Q' | 'J'; upright: boolean }) {
  if (rank === 'K') {
    return <Path {...gold} strokeWidth={1} d="M2.5 12.5L3.8 3.2L8.8 7.8L12 1.2L15.2 7.8L20.2 3.2L21.5 12.5Z" />;
  }
  if (rank === 'Q') {
    return (
      <>
        <Path {...gold} strokeWidth={1} d="M3 12.5L4.5 5.5L8.5 9.1L12 3L15.5 9.1L19.5 5.5L21 12.5Z" />
        <Circle {...gold} cx={12} cy={2.4} r={1.6} fill="#FDE68A" strokeWidth={0.8} />
      </>
    );
  }
  // The upright sword points up and the other one points left.
  return upright ? (
    <>
      <Path {...blade} d="M6 1L8.2 4.2V15H3.8V4.2Z" />
      <Rect x={5} y={17} width={2} height={4.4} fill="#8B5A2B" />
      <Rect {...gold} x={1.2} y={15} width={9.6} height={2.4} rx={1.1} strokeWidth={0.6} />
      <Circle {...gold} cx={6} cy={22.4} r={1.4} strokeWidth={0.6} />
    </>
  ) : (
    <>
      <Path {...blade} d="M1.5 7L4.5 4.8H15V9.2H4.5Z" />
      <Rect x={17.4} y={5.6} width={4} height={2.8} fill={GOLD_EDGE} />
      <Rect {...gold} x={15} y={2} width={2.4} height={10} rx={1.2} strokeWidth={0.8} />
      <Circle {...gold} cx={22.4} cy={7} r={1.5} strokeWidth={0.8} />
    </>
  );
}

/**
 * Places the rank as text over the SVG. For a 10, the box starts 3 units earlier and is 6 units
 * wider, so its middle stays where it was, above the suit that `FaceDrawing` centres there.
 */
function CornerRank({ suit, rank, design, s, flip = false }: FaceProps & { s: number; flip?: boolean }) {
  const { corner } = design;
  const isTen = rank === '10';
  // The two digits of a 10 need a wider box, which starts closer to the edge.
  const side = (corner.x - (isTen ? 3 : 0)) * s;
  const end = corner.y * s;
  // The lower rank keeps the same distances, measured from the right and bottom edges, and gets a
  // half turn. It is thus the upper one mirrored through the card's centre.
  const position = flip ? { right: side, bottom: end, transform: [{ rotate: '180deg' }] } : { left: side, top: end };
  // The line height comes from `corner.rank` for a 10 as well, so its digits take up the same
  // height although their font size is set separately.
  const style = {
    width: (corner.w + (isTen ? 6 : 0)) * s,
    fontSize: (isTen ? corner.ten : corner.rank) * s,
    lineHeight: corner.rank * s,
    letterSpacing: isTen ? corner.tenSpacing * s : 0,
    color: suitColor(suit),
  };
  // The system's text size must not apply here. The SVG doesn't grow with it, so a larger rank
  // would run into the suit.
  return (
    <Text allowFontScaling={false} style={[styles.rank, position, style]}>
      {rank}
    </Text>
  );
}

function CourtLetter({ suit, rank, design, s }: FaceProps & { rank: 'K' | 'Q' | 'J'; s: number }) {
  const { letterY } = courtCardLayout(design, rank);
  // Font size and line height are equal, so `letterY` is the top of a box exactly one letter size
  // high. The style `letter` stretches that box across the card to centre the text.
  const size = design.courtRank * s;
  const style = { top: letterY * s, fontSize: size, lineHeight: size, color: suitColor(suit) };
  return (
    <Text allowFontScaling={false} style={[styles.rank, styles.letter, style]}>
      {rank}
    </Text>
  );
}

/**
 * The position is in units of the design: at scale 0.5, the mark is 2 pixels from the left, 30
 * from the top and 10 high.
 */
const TrumpMark = ({ s }: { s: number }) => (
  <LinearGradient
    colors={['#8B5CF6', '#5B21B6']}
    style={[styles.trump, { left: 4 * s, top: 60 * s, height: 20 * s, paddingHorizontal: 4 * s, borderRadius: 6 * s }]}
  >
    <Text
      allowFontScaling={false}
      style={[styles.trumpText, { fontSize: 12.5 * s, lineHeight: 14 * s, letterSpacing: 0.4 * s }]}
    >
      KOZ
    </Text>
  </LinearGradient>
);

interface CardBackProps {
  width: number;
  height?: number;
  /**
   * An `rgba()` colour with the opacity as its last value, or a plain one such as a hex value,
   * which counts as opaque.
   */
  glow?: string;
  style?: StyleProp<ViewStyle>;
}

export const CardBack = memo(function CardBack({
  width,
  height = 1.4 * width,
  glow = 'rgba(16, 185, 129, 0.34)',
  style,
}: CardBackProps) {
  const name = useGradientName();
  const shortSide = Math.min(width, height);
  // Below 24 pixels the details wouldn't be readable, so the logo is left out, the radius is
  // fixed, and a border of the view replaces the light margin.
  const tiny = shortSide < 24;
  const radius = tiny ? 3 : 0.15 * shortSide;
  // The margin lets the view's light background show as a frame. A back of 100 by 140 gets a
  // radius of 15 and a margin of 5.2, which leaves 89.6 by 129.6 for the SVG and about 56 for the
  // logo.
  const margin = tiny ? 0 : Math.max(1.5, 0.052 * shortSide);
  const w = width - 2 * margin;
  const h = height - 2 * margin;
  // Taking the margin off the radius keeps the inner and outer corners parallel. On small backs it
  // doesn't go below 2.
  const innerRadius = Math.max(2, radius - margin);
  const logo = 0.63 * Math.min(w, h);
  const outline = { x: 0.5, y: 0.5, width: w - 1, height: h - 1, rx: innerRadius - 0.5, fill: 'none' };
  // Splits "rgba(16, 185, 129, 0.34)" into "rgba(16, 185, 129" and "0.34". For a hex value the
  // second group is undefined and the first holds the whole text.
  const [, color, opacity] = /^(.*?)(?:,\s*([\d.]+)\))?$/.exec(glow)!;
  // Puts the colour back together as "rgb(16, 185, 129)". The opacity goes to the gradient's stops
  // instead, where it fades from 0.34 in the middle to 0 at the edge.
  const glowColor = opacity ? `${color.replace('rgba', 'rgb')})` : glow;
  // The SVG is positioned absolutely, so it takes no part in the layout, and the logo is centred
  // in the view on top of it.
  return (
    <View style={[styles.back, { width, height, borderRadius: radius }, tiny && styles.tinyBack, style]}>
      <Svg width={w} height={h} style={{ position: 'absolute', left: margin, top: margin }}>
        <Defs>
          <SvgGradient id={name('navy')} gradientUnits="userSpaceOnUse" x1={0.33 * w} y1={0} x2={0.67 * w} y2={h}>
            <Stop offset={0} stopColor={tiny ? '#2A3F6B' : '#1B2A4A'} />
            <Stop offset={1} stopColor="#121C33" />
          </SvgGradient>
          <RadialGradient id={name('glow')} cx="50%" cy="45%" r="62%">
            <Stop offset={0} stopColor={glowColor} stopOpacity={Number(opacity ?? 1)} />
            <Stop offset={1} stopColor={glowColor} stopOpacity={0} />
          </RadialGradient>
        </Defs>
        <Rect width={w} height={h} rx={innerRadius} fill={`url(#${name('navy')})`} />
        <Rect width={w} height={h} rx={innerRadius} fill={`url(#${name('glow')})`} />
        <Rect {...outline} stroke="#F5C542" strokeOpacity={tiny ? 0.5 : 0.75} />
      </Svg>
      {tiny ? null : <Image source={LOGO} resizeMode="contain" style={{ width: logo, height: logo }} />}
    </View>
  );
});

interface CardChipProps {
  card: SuitedCard;
  width?: number;
  rotate?: number;
  style?: StyleProp<ViewStyle>;
}

/** Draws a card as a small icon, for the table of points at the end of a round. */
export function CardChip({ card, width = 22, rotate = 0, style }: CardChipProps) {
  // The sizes below are meant for a width of 22. A width of 33 gives 1.5, so the chip is 45 high
  // and its text has size 15.
  const k = width / 22;
  const turn = rotate === 0 ? undefined : [{ rotate: `${rotate}deg` }];
  // The two digits of a 10 are moved closer together to fit the same width.
  const text = {
    fontSize: 10 * k,
    lineHeight: 11 * k,
    letterSpacing: card.rank === '10' ? -0.8 * k : 0,
    color: suitColor(card.suit),
  };
  return (
    <LinearGradient
      colors={['#FFFFFF', '#FFFDF7', '#F2E9D6']}
      locations={[0, 0.5, 1]}
      style={[styles.chip, { width, height: 30 * k, borderRadius: 4 * k, transform: turn }, style]}
    >
      <Text allowFontScaling={false} style={[styles.heavy, text]}>
        {card.rank}
      </Text>
      <SuitGlyph suit={card.suit} size={9.5 * k} />
    </LinearGradient>
  );
}

/** A card within a line of text. */
export function CardTag({ card, size = 12 }: { card: SuitedCard; size?: number }) {
  // The label gives the card's full name, because the text inside holds just the rank. The sizes
  // follow the text: at 12, the tag is 16 high with a padding of about 4.
  return (
    <View
      accessibilityRole="image"
      accessibilityLabel={cardSpeech(card)}
      style={[styles.tag, { height: size + 4, paddingHorizontal: 0.34 * size, borderRadius: 0.34 * size }]}
    >
      <Text
        allowFontScaling={false}
        style={[styles.heavy, { fontSize: size, lineHeight: size + 2, color: suitColor(card.suit) }]}
      >
        {card.rank}
      </Text>
      <SuitGlyph suit={card.suit} size={0.86 * size} />
    </View>
  );
}

/**
 * Android adds space above and below text unless `includeFontPadding` is false, which would push
 * the ranks off the places computed for them.
 */
const heavy = { fontWeight: '900', textAlign: 'center', includeFontPadding: false } as const;

/**
 * `still` and `edge` ignore touches, so these reach whatever lies around or below the card.
 * `drawing` is absolute so that the ranks can lie over it.
 */
const styles = StyleSheet.create({
  still: { pointerEvents: 'none' },
  clip: { overflow: 'hidden' },
  drawing: { position: 'absolute', left: 0, top: 0 },
  edge: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  heavy,
  rank: { position: 'absolute', ...heavy },
  letter: { left: 0, right: 0 },
  trump: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
  trumpText: { ...heavy, color: '#FFFFFF' },
  back: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden', backgroundColor: '#FFFDF7' },
  tinyBack: { borderWidth: 1.5, borderColor: '#F3EAD6' },
  chip: {
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    boxShadow: '0px 2px 4px rgba(0, 0, 0, 0.3)',
  },
  tag: { flexDirection: 'row', alignItems: 'center', gap: 1, backgroundColor: '#FFFDF7' },
});
