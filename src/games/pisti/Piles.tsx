/*
 * Draws the card stacks of the pişti table: the rival's hand, the cards each side has taken, the
 * deck and the pile in the middle. The components get counts and cards as props and build each
 * stack from a few fixed poses, so a large count doesn't mean many views, except in the hand,
 * which draws one back per card. Inside a stack, positions are design units relative to its own
 * box, and px scales them. Later elements cover earlier ones, so the order of the JSX is the order
 * of the stacking.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo, type ReactNode, useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import Svg, { Defs, Ellipse, RadialGradient, Stop } from 'react-native-svg';
import { TableText } from '../../table/match/tableText';
import { backAndForthAnimation } from '../../ui/bakedAnimation';
import { WIDER_THAN_PARENT_STYLES } from '../../ui/canOverflow';
import { CardBack, cardSpeech, PlayingCard } from '../cards/CardFace';
import { cardHeight } from '../cards/cardDesigns';
import { type CardTableScale, FlatLayer, poseAroundOrigin } from '../cards/layers';
import { PILE_W, pileBox, pileTopPose, UNDER_POSES } from './geometry';
import { CAPSULE_FILL, centredContentStyle, DIM_TEXT, GOLD, GOLD_RAMP, MINT, pistiTextStyles } from './look';
import type { PistiCard } from './rules/cards';

/** Colour of the card edges. */
const IVORY = '#F6EFDF';
/**
 * Size of a card in the rival's hand, in design units. Here and below, the poses are tuned to such
 * sizes.
 */
const OPP_CARD = { w: 40, h: 56 };

export const OppFan = memo(function OppFan({ st, count, name }: { st: CardTableScale; count: number; name: string }) {
  const { px } = st;
  return (
    <FlatLayer
      pad={px(30)}
      accessible
      accessibilityRole="image"
      accessibilityLabel={`${name} elinde ${count} kart`}
      style={[styles.place, { left: st.x(150), top: st.yTop(78), width: px(110), height: px(64) }]}
    >
      {Array.from({ length: count }, (_, i) => {
        // Distance from the middle of the fan, counted in cards. Four cards give −1.5, −0.5, 0.5
        // and 1.5, so the fan is symmetric for any count.
        const offset = i - (count - 1) / 2;
        // Neighbours are 22 units and 6.67 degrees apart. With four cards the first is asked for
        // at x 0 turned by −10 degrees, the last at 66 turned by 10. The badge's x below grows by
        // 11 per card, as the last card's does, and so stays 30 units right of that card's left
        // edge.
        const pose = poseAroundOrigin(33 + 22 * offset, 4, OPP_CARD.w, OPP_CARD.h, 6.67 * offset);
        return (
          <BackAt key={i} px={px} {...pose} w={OPP_CARD.w} h={OPP_CARD.h} shadow="0px 4px 8px rgba(0, 0, 0, 0.4)" />
        );
      })}
      {count > 0 && (
        <Badge px={px} x={63 + 11 * (count - 1)} y={40} size={20} round>
          {count}
        </Badge>
      )}
    </FlatLayer>
  );
});

/**
 * Coordinates and sizes are in design units and are scaled inside; rotate is in degrees.
 */
interface BackAtProps {
  px: CardTableScale['px'];
  x: number;
  y: number;
  w: number;
  h: number;
  rotate: number;
  shadow: string;
}

/**
 * The wrapper repeats the card's corner radius because it carries the shadow, which would
 * otherwise show square corners.
 */
const BackAt = ({ px, x, y, w, h, rotate, shadow }: BackAtProps) => (
  <View
    style={[
      styles.place,
      { left: px(x), top: px(y), borderRadius: px(6), boxShadow: shadow, transform: [{ rotate: `${rotate}deg` }] },
    ]}
  >
    <CardBack width={px(w)} height={px(h)} style={{ borderRadius: px(6) }} />
  </View>
);

interface BadgeProps {
  px: CardTableScale['px'];
  x: number;
  y: number;
  /** Height and default minimum width. */
  size: number;
  /**
   * Lets a badge be wider than high. Longer numbers widen it further, since only the height is
   * fixed.
   */
  minWidth?: number;
  /** Makes the badge dark instead of gold. Only the badge with the number of cards in a hand is dark. */
  round?: boolean;
  children: ReactNode;
}

/**
 * The radius is half the height, so the ends are always round: a circle at equal width, a capsule
 * when wider.
 */
const Badge = ({ px, x, y, size, minWidth = size, round = false, children }: BadgeProps) => (
  <View
    style={[
      styles.badge,
      round ? styles.darkBadge : styles.goldBadge,
      {
        left: px(x),
        top: px(y),
        height: px(size),
        minWidth: px(minWidth),
        borderRadius: px(size / 2),
        paddingHorizontal: px(4),
      },
    ]}
  >
    <TableText size={px(12)} style={round ? undefined : pistiTextStyles.onGold}>
      {children}
    </TableText>
  </View>
);

interface TakenStackProps {
  st: CardTableScale;
  mine: boolean;
  /**
   * Number of cards taken. It drives the badge, the spoken text and how many backs are drawn.
   */
  count: number;
  /**
   * Above zero it adds the ribbon and the marker card that sticks out from under the stack.
   */
  pistiCount: number;
  /** Card of this round's latest pişti whose event arrived while the table was open, if any. */
  pistiCard?: PistiCard | null;
}

/** Positions of the two stacks and of their parts, in design units. */
const STACKS = {
  mine: {
    box: { x: 282, y: 530, w: 96, h: 76 },
    layers: [
      { x: 22, y: 22, rotate: -4 },
      { x: 24, y: 18, rotate: 2 },
    ],
    empty: { x: 22, y: 18 },
    marker: { x: 46, y: 2 },
    badge: { x: 72, y: 10 },
    ribbon: { x: -6, y: 4 },
    caption: { x: 8, y: 62, w: 88, text: 'ALDIĞIN' },
  },
  theirs: {
    box: { x: 286, y: 80, w: 90, h: 70 },
    layers: [
      { x: 14, y: 12, rotate: -5 },
      { x: 16, y: 8, rotate: 3 },
      { x: 17, y: 4, rotate: -1 },
    ],
    empty: { x: 16, y: 8 },
    marker: { x: 30, y: -6 },
    badge: { x: 64, y: -4 },
    ribbon: { x: -8, y: 30 },
    caption: { x: 0, y: 54, w: 90, text: 'ALDIĞI' },
  },
};

/**
 * The parts are layered from bottom to top: empty slot, marker card, card backs, then badge,
 * ribbon and caption. The marker has to come before the backs, or it would lie on top of the
 * stack. Without a known pistiCard it is shown as a card back.
 */
export const TakenStack = memo(function TakenStack({ st, mine, count, pistiCount, pistiCard }: TakenStackProps) {
  const { px } = st;
  const layout = mine ? STACKS.mine : STACKS.theirs;
  const { box, empty, marker, ribbon, caption } = layout;
  // One back for every four cards begun, up to the number of poses: 1 to 4 cards give one, 5 to 8
  // give two, and from 9 the rival's stack shows three while the player's stays at two. The slice
  // below takes the last poses, so the top one is used from the first card on. Its start is
  // counted from the length because slice(-0) would return all poses for an empty stack.
  const layers = count === 0 ? 0 : Math.min(layout.layers.length, Math.max(1, Math.ceil(count / 4)));
  // Read out as one text in place of the separate parts; the pişti count is mentioned only if
  // there is one.
  const spokenText = `${mine ? 'Aldığın' : 'Aldığı'} kart: ${count}${pistiCount > 0 ? `, ${pistiCount} pişti` : ''}`;
  return (
    <FlatLayer
      pad={px(24)}
      accessible
      accessibilityRole="image"
      accessibilityLabel={spokenText}
      style={[
        styles.place,
        { left: st.x(box.x), top: mine ? st.yBot(box.y) : st.yTop(box.y), width: px(box.w), height: px(box.h) },
      ]}
    >
      {count === 0 && <EmptySlot px={px} {...empty} w={56} h={38} radius={6} />}
      {pistiCount > 0 && (
        <View style={[styles.place, { left: px(marker.x), top: px(marker.y) }]}>
          {pistiCard ? (
            <PlayingCard card={pistiCard} width={px(34)} cornerOnly shadow="small" />
          ) : (
            <CardBack width={px(34)} height={px(48)} />
          )}
        </View>
      )}
      {layout.layers.slice(layout.layers.length - layers).map((pose, i) => (
        <BackAt
          key={i}
          px={px}
          {...pose}
          w={56}
          h={38}
          shadow={i === layers - 1 ? '0px 2px 5px rgba(0, 0, 0, 0.35)' : '0px 4px 8px rgba(0, 0, 0, 0.4)'}
        />
      ))}
      {count > 0 && (
        <Badge px={px} {...layout.badge} size={20} minWidth={22}>
          {count}
        </Badge>
      )}
      {pistiCount > 0 && (
        <LinearGradient
          colors={GOLD_RAMP}
          style={[
            styles.ribbon,
            { left: px(ribbon.x), top: px(ribbon.y), height: px(18), borderRadius: px(5), paddingHorizontal: px(6) },
          ]}
        >
          <TableText size={px(10)} style={pistiTextStyles.onGold}>{`${pistiCount} PİŞTİ`}</TableText>
        </LinearGradient>
      )}
      <TableText
        size={px(9.5)}
        style={[styles.caption, { left: px(caption.x), top: px(caption.y), width: px(caption.w) }]}
      >
        {caption.text}
      </TableText>
    </FlatLayer>
  );
});

interface SlotProps {
  px: CardTableScale['px'];
  x: number;
  y: number;
  w: number;
  h: number;
  radius: number;
}

/**
 * Dashed outline that keeps the place visible when a stack or the deck has run out.
 */
const EmptySlot = ({ px, x, y, w, h, radius }: SlotProps) => (
  <View style={[styles.slot, { left: px(x), top: px(y), width: px(w), height: px(h), borderRadius: px(radius) }]} />
);

/**
 * Shared by the card back, the edges beneath it and the empty slot, so that the deck's place
 * doesn't change when it runs out.
 */
const DECK_CARD = { w: 58, h: 82 };

export const Deck = memo(function Deck({ st, count }: { st: CardTableScale; count: number }) {
  const { px } = st;
  // An ivory sheet under the card back, shifted to the lower right to look like thickness. The
  // lowest one carries the shadow and is there for any cards at all; the middle one appears only
  // above 8 cards, so the deck looks thinner near its end.
  const edge = (x: number, y: number, boxShadow?: string) => (
    <View
      style={[
        styles.cardEdge,
        { left: px(x), top: px(y), width: px(DECK_CARD.w), height: px(DECK_CARD.h), borderRadius: px(8), boxShadow },
      ]}
    />
  );
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel={count > 0 ? `Deste: ${count} kart kaldı` : 'Deste bitti'}
      style={[styles.place, { left: st.x(36), top: st.yMid(302), width: px(70), height: px(120) }]}
    >
      {count > 0 ? (
        <>
          {edge(6, 8, '0px 10px 16px rgba(0, 0, 0, 0.45)')}
          {count > 8 ? edge(3, 4) : null}
          <CardBack width={px(DECK_CARD.w)} height={px(DECK_CARD.h)} style={styles.place} />
          <Badge px={px} x={44} y={-8} size={22} minWidth={24}>
            {count}
          </Badge>
        </>
      ) : (
        <EmptySlot px={px} x={0} y={0} {...DECK_CARD} radius={8} />
      )}
      <View
        style={[
          styles.capsule,
          WIDER_THAN_PARENT_STYLES.toTheRight,
          { left: px(4), top: px(98), height: px(18), paddingHorizontal: px(7) },
        ]}
      >
        <TableText size={px(9.5)} numberOfLines={1} style={pistiTextStyles.spaced}>
          {count > 0 ? 'DESTE' : 'DESTE BİTTİ'}
        </TableText>
      </View>
    </View>
  );
});

interface PileProps {
  st: CardTableScale;
  /** Face up, bottom first. */
  cards: readonly PistiCard[];
  /**
   * Number of face-down cards that lie beneath the face-up ones.
   */
  hidden: number;
  /**
   * The number to show and speak. It isn't checked against hidden and cards, so the caller has to
   * keep them consistent.
   */
  count: number;
  /**
   * Lights up the pile: a halo behind it and a gold ring around the top card.
   */
  glow: boolean;
  /**
   * Whether the halo may pulse. Without decoration it stands still.
   */
  decor: boolean;
  /**
   * Place of the count label in pixels of the whole table, not relative to the pile. The pile's
   * corner is subtracted when the label is drawn.
   */
  countAt?: { x: number; y: number };
}

/**
 * memo compares props by reference, so a changed pile needs a new cards array; pushing into the
 * old one wouldn't cause a redraw by itself.
 */
export const Pile = memo(function Pile({ st, cards, hidden, count, glow, decor, countAt }: PileProps) {
  const { px } = st;
  const box = pileBox(st);
  const top = cards.at(-1);
  // Given in table coordinates like the box, hence the subtraction of box.x and box.y where the
  // card is placed.
  const topPose = pileTopPose(st);
  const w = px(PILE_W);
  const h = cardHeight('pisti', w);
  // Face-down cards stand in as nulls, followed by the face-up ones without the top card; the cut
  // keeps those nearest the top. With 3 hidden and 2 face-up cards the list is null, null, null
  // and the lower card. If there were two poses, a null and that card would remain.
  const below = [...Array<null>(hidden).fill(null), ...cards.slice(0, -1)].slice(-UNDER_POSES.length);
  const size = { width: w, height: h, borderRadius: px(10) };
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel={top ? `Ortadaki yığın: ${count} kart, en üstte ${cardSpeech(top)}` : 'Yığın boş'}
      style={[styles.pile, { left: box.x, top: box.y, width: box.w, height: box.h }]}
    >
      {glow ? <PileGlow px={px} moves={decor} /> : null}
      {below.map((card, i) => {
        // Poses are counted from the top: the card right below the top one takes pose 0, whatever
        // the number of cards. The lowest cards are still drawn first.
        const pose = UNDER_POSES[below.length - 1 - i];
        return (
          <View
            key={card?.id ?? `hidden${i}`}
            style={[styles.place, { left: px(pose.x), top: px(pose.y), transform: [{ rotate: `${pose.r}deg` }] }]}
          >
            <PlayingCard card={card} faceDown={!card} width={w} shadow="small" />
          </View>
        );
      })}
      {count > 1 && <View style={[styles.pileBody, size, { left: px(8), top: px(10) }]} />}
      {top ? (
        <View
          style={[
            styles.place,
            { left: topPose.x - box.x, top: topPose.y - box.y, transform: [{ rotate: `${topPose.rotate}deg` }] },
          ]}
        >
          <PlayingCard card={top} width={w} shadow="strong" ring={glow ? 'gold' : undefined} />
        </View>
      ) : (
        <View style={[styles.slot, size, { left: px(8), top: px(8) }]} />
      )}
      <View
        style={[
          styles.capsule,
          {
            left: (countAt?.x ?? st.x(148)) - box.x,
            top: (countAt?.y ?? st.yMid(430)) - box.y,
            width: px(94),
            height: px(22),
          },
        ]}
      >
        <TableText size={px(11)} numberOfLines={1}>
          {count > 0 ? `Ortada ${count} kart` : 'Yığın boş'}
        </TableText>
      </View>
    </View>
  );
});

/**
 * Created once for the module, as it depends on no props and so needn't be built on every render.
 */
const GLOW = backAndForthAnimation(
  { opacity: 0.55, transform: [{ scale: 0.95 }] },
  { opacity: 1, transform: [{ scale: 1.06 }] },
  1200,
);

/**
 * The halo is larger than a card and starts up and left of the pile's corner, so that it shows on
 * every side. It is the pile's first child and therefore lies behind the cards.
 */
function PileGlow({ px, moves }: { px: CardTableScale['px']; moves: boolean }) {
  // Reduced to word characters so that the id works inside url(#…) in the fill below.
  const id = useId().replace(/\W/g, '');
  return (
    <Animated.View style={[styles.place, { left: px(-36), top: px(-30) }, moves ? GLOW : styles.stillGlow]}>
      <Svg width={px(168)} height={px(188)}>
        <Defs>
          <RadialGradient id={id} cx="50%" cy="50%" r="50%">
            <Stop offset={0} stopColor="#6EE7B7" stopOpacity={0.75} />
            <Stop offset={0.6} stopColor="#34D399" stopOpacity={0.35} />
            <Stop offset={1} stopColor="#34D399" stopOpacity={0} />
          </RadialGradient>
        </Defs>
        <Ellipse cx={px(84)} cy={px(94)} rx={px(84)} ry={px(94)} fill={`url(#${id})`} />
      </Svg>
    </Animated.View>
  );
}

/**
 * With box-none the pile's box itself catches no touches, though its children can. The fixed looks
 * are here; whatever depends on the table's scale is added inline by the components.
 */
const styles = StyleSheet.create({
  place: { position: 'absolute' },
  stillGlow: { opacity: 0.85 },
  badge: { position: 'absolute', ...centredContentStyle },
  darkBadge: { backgroundColor: '#064E3B', borderWidth: 1.5, borderColor: MINT },
  goldBadge: { backgroundColor: GOLD, boxShadow: '0px 2px 5px rgba(0, 0, 0, 0.35)' },
  ribbon: {
    position: 'absolute',
    ...centredContentStyle,
    transform: [{ rotate: '-8deg' }],
    boxShadow: '0px 2px 6px rgba(0, 0, 0, 0.35)',
  },
  caption: { position: 'absolute', textAlign: 'center', letterSpacing: 0.6, color: DIM_TEXT },
  slot: {
    position: 'absolute',
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: 'rgba(167, 243, 208, 0.4)',
    backgroundColor: 'rgba(2, 30, 20, 0.22)',
  },
  cardEdge: { position: 'absolute', backgroundColor: IVORY, borderWidth: 1, borderColor: '#D9CDB2' },
  capsule: { position: 'absolute', ...centredContentStyle, borderRadius: 999, backgroundColor: CAPSULE_FILL },
  pile: { position: 'absolute', pointerEvents: 'box-none' },
  pileBody: {
    position: 'absolute',
    backgroundColor: IVORY,
    borderBottomWidth: 3,
    borderBottomColor: '#CDBF9F',
    boxShadow: '0px 6px 12px rgba(0, 0, 0, 0.35)',
  },
});
