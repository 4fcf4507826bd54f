/*
 * Draws the pile in the middle as a stack of tilted cards on a glowing ring, and the pill that
 * names the colour in force. Cards come oldest first, and a card's distance from the end of the
 * list picks its pose. They are keyed by id, so a covered card stays mounted and merely takes the
 * next pose. Only a card that mounts on top with a start point flies in, and it decides that once.
 */
import { memo, type ReactNode, useId, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { Easing, interpolate, useAnimatedStyle } from 'react-native-reanimated';
import Svg, { Circle, Defs, RadialGradient, Stop } from 'react-native-svg';
import { ownPropertyOf } from '../../core/lookup';
import { TableText } from '../../table/match/tableText';
import { RenkCardFace } from './CardArt';
import { type Point, type RenkLayout, TOP_CARD_TILT } from './layout';
import { useEntrance } from './motion';
import { COLOR_CAPS, RENK_ORDER, RENK_PALETTE } from './palette';
import { COLOR_NAMES, cardLabel, type RenkCardData, type RenkColor } from './rules/cards';
import type { RenkView } from './rules/view';
import { ColorShapeIcon } from './signs';

/**
 * Poses of the cards, from the top one down. When a new card covers the others, only their poses change, not their
 * drawings.
 */
const POSES = [
  { y: 6, turn: TOP_CARD_TILT, scale: 1, dim: 0 },
  { y: 7, turn: -10, scale: 1, dim: 0.14 },
  { y: 5, turn: -24, scale: 0.95, dim: 0.22 },
  { y: 5, turn: -34, scale: 0.95, dim: 0.3 },
];

/**
 * Falls back to the inks of `R` for a colour that the lookup doesn't find, so the callers can
 * destructure the result.
 */
const inksOf = (color: RenkColor) => ownPropertyOf(RENK_PALETTE, color) ?? RENK_PALETTE.R;

interface PileProps {
  L: RenkLayout;
  view: RenkView;
  /** Where the top card flies from. If null, it appears in place. */
  from: Point | null;
  lite: boolean;
}

export const Pile = memo(function Pile({ L, view, from, lite }: PileProps) {
  const { k, pile } = L;
  // Without recent cards the top card alone is drawn. Without either, the list is empty and the
  // label says that there is no card.
  const cards = view.recent.length > 0 ? view.recent : view.top ? [view.top] : [];
  const top = cards.at(-1);
  const { glow } = inksOf(view.color);
  // `depth` counts from the top and stops at the last pose. With 6 cards and 4 poses, index 5 gets
  // 0, index 2 gets 3, and index 0 also gets 3 instead of running off the end of `POSES`.
  return (
    <View
      testID="renk-yigin"
      accessible
      accessibilityRole="image"
      accessibilityLabel={top ? `Ortadaki kart: ${cardLabel(top)}` : 'Ortada kart yok'}
      style={[styles.pile, { left: pile.x, top: pile.y, width: 128 * k, height: 128 * k }]}
    >
      {lite ? null : <Glow k={k} color={`rgb(${glow})`} />}
      <View
        style={[
          styles.ring,
          { left: 4 * k, top: 4 * k, width: 120 * k, height: 120 * k, borderRadius: 60 * k },
          { borderColor: `rgba(${glow}, 0.6)`, boxShadow: `0px 0px 14px rgba(${glow}, 0.6)` },
        ]}
      />
      {cards.map((card, i) => (
        <PileCard
          key={card.id}
          card={card}
          k={k}
          depth={Math.min(POSES.length, cards.length - i) - 1}
          from={from}
          pileC={L.pileCardC}
          lite={lite}
        />
      ))}
    </View>
  );
});

/**
 * 160 wide on a pile of 128, hence the offset of -16 on both axes to centre it.
 */
const Glow = memo(function Glow({ k, color }: { k: number; color: string }) {
  // `useId` can return punctuation, which is removed so that the id works inside `url(#...)`.
  const id = useId().replace(/\W/g, '');
  return (
    <Svg width={160 * k} height={160 * k} style={[styles.place, { left: -16 * k, top: -16 * k }]}>
      <Defs>
        <RadialGradient id={id} cx="50%" cy="50%" r="50%">
          <Stop offset={0} stopColor={color} stopOpacity={0.55} />
          <Stop offset={0.55} stopColor={color} stopOpacity={0.18} />
          <Stop offset={1} stopColor={color} stopOpacity={0} />
        </RadialGradient>
      </Defs>
      <Circle cx={80 * k} cy={80 * k} r={80 * k} fill={`url(#${id})`} />
    </Svg>
  );
});

interface PileCardProps {
  card: RenkCardData;
  k: number;
  depth: number;
  from: Point | null;
  pileC: Point;
  lite: boolean;
}

function PileCard({ card, k, depth, from, pileC, lite }: PileCardProps) {
  // The initialiser runs only at mount, so later changes of `from` or `depth` neither start nor
  // stop a flight. The offset is relative to the pile card's centre: a start at (200, 600) and a
  // centre at (180, 300) give (20, 300).
  const [start] = useState(() => (from && depth === 0 ? { x: from.x - pileC.x, y: from.y - pileC.y } : null));
  const { y, turn, scale, dim } = POSES[depth];
  const face = <RenkCardFace card={card} width={80 * k} full dim={dim} lite={lite} />;
  const position = [styles.place, { left: 24 * k, top: y * k }];
  // A card that flew in keeps using `FlyIn` after it lands. Switching to the plain view would
  // mount its drawing anew.
  if (start) {
    return (
      <FlyIn start={start} place={position} turn={turn} size={scale}>
        {face}
      </FlyIn>
    );
  }
  return <View style={[position, { transform: [{ rotate: `${turn}deg` }, { scale }] }]}>{face}</View>;
}

interface FlyInProps {
  start: Point;
  place: object;
  /** The card's rotation and scale on the pile. */
  turn: number;
  size: number;
  children: ReactNode;
}

function FlyIn({ start, place, turn, size, children }: FlyInProps) {
  const progress = useEntrance(340, { easing: Easing.out(Easing.cubic) });
  const flying = useAnimatedStyle(() => {
    // At t = 0 the card is at its start, turned by -18 degrees and at 82% of its final size. At t
    // = 1 the offset is 0 and rotation and scale equal the pose, so a landed card that gets
    // covered takes the new `turn` and `size` without another flight.
    const t = progress.value;
    return {
      transform: [
        { translateX: start.x * (1 - t) },
        { translateY: start.y * (1 - t) },
        { rotate: `${interpolate(t, [0, 1], [-18, turn])}deg` },
        { scale: size * interpolate(t, [0, 0.7, 1], [0.82, 1.06, 1]) },
      ],
    };
  });
  return <Animated.View style={[place, flying]}>{children}</Animated.View>;
}

interface ColorPillProps {
  L: RenkLayout;
  color: RenkColor;
  lite: boolean;
}

export const ColorPill = memo(function ColorPill({ L, color, lite }: ColorPillProps) {
  const { k, colorPill } = L;
  const { glow, dot, shape } = inksOf(color);
  // Fractional sizes could be rounded differently in width and height, and the dot would no longer be round.
  const dotWidth = Math.round(5 * k);
  const dotSize = { width: dotWidth, height: dotWidth, borderRadius: dotWidth / 2 };
  // The colour in force appears both as an icon with a shape and in words, so it can be told
  // without seeing the hue. The other colours are faint dots.
  return (
    <View
      accessible
      accessibilityLabel={`Geçerli renk: ${COLOR_NAMES[color]}`}
      style={[
        styles.pill,
        { left: colorPill.x, top: colorPill.y, width: 112 * k, height: 24 * k, borderRadius: 12 * k, gap: 4 * k },
        { borderColor: `rgba(${glow}, 0.75)`, boxShadow: lite ? undefined : `0px 0px 10px rgba(${glow}, 0.5)` },
      ]}
    >
      <ColorShapeIcon shape={shape} size={13 * k} fill={dot} />
      {RENK_ORDER.filter((other) => other !== color).map((other) => (
        <View key={other} style={[styles.other, dotSize, { backgroundColor: RENK_PALETTE[other].dot }]} />
      ))}
      <TableText size={10.5 * k} style={styles.colorName}>
        {ownPropertyOf(COLOR_CAPS, color)}
      </TableText>
    </View>
  );
});

const styles = StyleSheet.create({
  pile: { position: 'absolute', pointerEvents: 'box-none' },
  place: { position: 'absolute' },
  ring: { position: 'absolute', borderWidth: 2 },
  pill: {
    position: 'absolute',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    backgroundColor: '#121C33',
  },
  other: { flexShrink: 0, opacity: 0.45 },
  colorName: { fontWeight: '900', letterSpacing: 0.3 },
});
