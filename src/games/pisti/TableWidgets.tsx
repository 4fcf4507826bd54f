/*
 * Draws the pieces of the pişti table around the player's hand: the score, the opponent's fan, the
 * stacks of taken cards, the deck, the pile in the middle and the lines that tell whose turn it is
 * and what just happened. The widgets hold no game state; counts, cards and names come in as
 * props. Those that take a stage place themselves by design coordinates, with separate functions
 * for heights measured from the top, the middle and the bottom, and px scales their sizes. Most
 * motion comes from shared values that the caller drives, while the glow behind the pile runs its
 * own pulse. Small parts such as the badge, the card back and the star are shared between the
 * widgets.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo, type ReactNode, useId } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { interpolate, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import Svg, { Defs, Ellipse, Path, RadialGradient, Stop } from 'react-native-svg';
import { briefName } from '../../table/match/seatNames';
import { Text } from '../../table/match/tableText';
import { Avatar } from '../../ui/Avatar';
import { usePulse } from '../../ui/loops';
import { CardBack, CardTag, cardSpeech, PlayingCard } from '../cards/CardFace';
import { cardHeight } from '../cards/cardDesigns';
import { FlatLayer, poseAroundOrigin, type Stage } from '../cards/layers';
import { HAND_W, PILE_W, pileBox, pileTopPose, UNDER_POSES } from './geometry';
import type { PistiCard } from './rules/cards';

/** Gold is pişti, target and counts; green is the player's own side. */
export const GOLD = '#F5C542';
export const GOLD_RAMP = ['#FFE08A', '#F5A524'] as const;
export const GREEN_RAMP = ['#34D399', '#059669'] as const;
export const MINT = '#6EE7B7';
const INK_ON_GOLD = '#4A2A05';
const DIM = 'rgba(236, 253, 245, 0.72)';
const CAPSULE = 'rgba(3, 36, 25, 0.78)';
const IVORY = '#F6EFDF';

interface ScoreBarProps {
  st: Stage;
  me: number;
  opp: number;
  oppName: string;
  /** The course of a pişti celebration; its points land here near the end. */
  glow?: SharedValue<number>;
  target: number;
  /**
   * Already in screen pixels, unlike the design units used inside the widget. Giving it also lets
   * the opponent's name shrink to fit.
   */
  width?: number;
}

export const ScoreBar = memo(function ScoreBar({ st, me, opp, oppName, glow, target, width }: ScoreBarProps) {
  const { px } = st;
  const w = width ?? px(200);
  // The bar is 40 high with a padding of 3 and a border of 1, which at a scale of 1 leaves exactly
  // 32 for each half. Change these numbers together.
  const half = { height: px(32), borderRadius: px(16), paddingHorizontal: px(6), gap: px(4) };
  // The target pill is centred under the bar by half the difference in width: at a scale of 1, a
  // bar of 200 moves it 30 to the right. A bar narrower than 140 gives a negative offset, so the
  // pill sticks out equally on both sides.
  return (
    <>
      <View
        accessible
        accessibilityRole="text"
        accessibilityLabel={`Skor: Sen ${me}, ${oppName} ${opp}. ${target} puana ilk ulaşan kazanır`}
        style={[
          styles.scoreBar,
          { left: st.x(95), top: st.yTop(158), width: w, height: px(40), borderRadius: px(20), padding: px(3) },
        ]}
      >
        <LinearGradient colors={GREEN_RAMP} style={[styles.half, half]}>
          <Text size={px(11)}>Sen</Text>
          <Text size={px(19)} style={styles.digits}>
            {me}
          </Text>
        </LinearGradient>
        <Text size={px(14)} style={[styles.dash, { width: px(18) }]}>
          –
        </Text>
        <View style={[styles.half, styles.faint, half]}>
          <Text size={px(19)} style={styles.digits}>
            {opp}
          </Text>
          <Text
            size={px(11)}
            numberOfLines={1}
            adjustsFontSizeToFit={width !== undefined}
            style={[styles.shrinks, { maxWidth: px(52) }]}
          >
            {briefName(oppName, 7)}
          </Text>
        </View>
        {glow ? <ScoreGlow glow={glow} radius={px(20)} /> : null}
      </View>
      <View
        style={[
          styles.targetPill,
          { left: st.x(95) + (w - px(140)) / 2, top: st.yTop(203), width: px(140), height: px(18), gap: px(4) },
        ]}
      >
        <Svg width={px(10)} height={px(10)} viewBox="0 0 24 24">
          <Path {...line} stroke={GOLD} strokeWidth={2.6} d="M5 21V4H16L14 8L16 12H5" />
        </Svg>
        <Text size={px(9.5)} numberOfLines={1} style={styles.target}>{`${target}'E KADAR`}</Text>
      </View>
    </>
  );
});

/**
 * A component of its own because its hook needs a shared value, and ScoreBar may have none.
 * Mounting it only when glow exists keeps the hook from being called conditionally.
 */
function ScoreGlow({ glow, radius }: { glow: SharedValue<number>; radius: number }) {
  // Dark until 0.74 of the celebration, brightest at 0.82 and gone again at 1. At 0.78, for
  // example, the opacity is 0.5.
  const lit = useAnimatedStyle(() => ({ opacity: interpolate(glow.value, [0, 0.74, 0.82, 1], [0, 0, 1, 0]) }));
  return <Animated.View style={[styles.scoreGlow, { borderRadius: radius }, lit]} />;
}

const OPP_CARD = { w: 40, h: 56 };

/**
 * With a count of 0 the layer stays, along with its spoken label, but holds neither cards nor
 * badge. The badge follows the last card: that card's right edge lies at 73 + 11 × (count - 1)
 * before the turn, and the badge starts 10 units to the left of it.
 */
export const OppFan = memo(function OppFan({ st, count, name }: { st: Stage; count: number; name: string }) {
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
        // The distance from the middle of the fan, in cards. Four cards give -1.5, -0.5, 0.5 and
        // 1.5; a single card gives 0 and stands upright.
        const offset = i - (count - 1) / 2;
        // The cards are 22 units apart but 40 wide, so they overlap. Four of them start at x 0,
        // 22, 44 and 66, and lean from about -10 to +10 degrees.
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

interface BackAtProps {
  px: Stage['px'];
  x: number;
  y: number;
  w: number;
  h: number;
  rotate: number;
  shadow: string;
}

/**
 * x and y give the top left corner before the turn, since the view rotates around its centre. The
 * radius is set on both views so that the shadow of the outer one follows the corners of the card.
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
  px: Stage['px'];
  x: number;
  y: number;
  /** Height, and the least width. */
  size: number;
  minWidth?: number;
  /** Dark for a hand's count, gold for everything that is won or dealt from. */
  round?: boolean;
  children: ReactNode;
}

/**
 * The least width equals the height unless the caller gives another, so a single digit sits in a
 * circle. A longer number widens the badge to the right into a capsule, because left is fixed and
 * the radius is half the height.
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
    <Text size={px(12)} style={round ? undefined : styles.onGold}>
      {children}
    </Text>
  </View>
);

interface TakenStackProps {
  st: Stage;
  /**
   * Picks the layout, the wording and the edge of the table: the player's stack is placed from the
   * bottom, the opponent's from the top.
   */
  mine: boolean;
  count: number;
  pistiCount: number;
  /** The card of the latest pişti, when this phone has seen it. */
  pistiCard?: PistiCard | null;
}

/** Where things lie in the two stacks, in design units. */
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
 * The marker card is drawn before the stack, so the backs cover whatever part of it they overlap.
 * If there was a pişti but its card isn't known, a card back takes its place.
 */
export const TakenStack = memo(function TakenStack({ st, mine, count, pistiCount, pistiCard }: TakenStackProps) {
  const { px } = st;
  const look = mine ? STACKS.mine : STACKS.theirs;
  const { box, empty, marker, ribbon, caption } = look;
  // The stack grows by one back for every four cards, up to the poses the side has. The opponent's
  // shows one back for 1 to 4 cards, two for 5 to 8 and three from 9 on, while the player's stops
  // at two.
  const layers = count === 0 ? 0 : Math.min(look.layers.length, Math.max(1, Math.ceil(count / 4)));
  const spoken = `${mine ? 'Aldığın' : 'Aldığı'} kart: ${count}${pistiCount > 0 ? `, ${pistiCount} pişti` : ''}`;
  // The poses are taken from the end of the list, so the top back lies in the same place however
  // many are below it. The slice counts from the front on purpose: with 0 layers it starts at the
  // end and gives nothing, whereas slice(-0) would return every pose. The last back drawn gets the
  // lighter shadow.
  return (
    <FlatLayer
      pad={px(24)}
      accessible
      accessibilityRole="image"
      accessibilityLabel={spoken}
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
      {look.layers.slice(look.layers.length - layers).map((pose, i) => (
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
        <Badge px={px} {...look.badge} size={20} minWidth={22}>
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
          <Text size={px(10)} style={styles.onGold}>{`${pistiCount} PİŞTİ`}</Text>
        </LinearGradient>
      )}
      <Text size={px(9.5)} style={[styles.caption, { left: px(caption.x), top: px(caption.y), width: px(caption.w) }]}>
        {caption.text}
      </Text>
    </FlatLayer>
  );
});

interface SlotProps {
  px: Stage['px'];
  x: number;
  y: number;
  w: number;
  h: number;
  radius: number;
}

/**
 * Marks where cards would lie once there are none, so that the place stays visible. All its
 * measures are design units, which are scaled here.
 */
const EmptySlot = ({ px, x, y, w, h, radius }: SlotProps) => (
  <View style={[styles.slot, { left: px(x), top: px(y), width: px(w), height: px(h), borderRadius: px(radius) }]} />
);

const DECK_CARD = { w: 58, h: 82 };

/**
 * The thickness hints at what is left: one edge shows beneath the back for 1 to 8 cards, and a
 * second appears from 9. At 0 a dashed slot of the same card size takes over, and the caption and
 * the spoken label change with it.
 */
export const Deck = memo(function Deck({ st, count }: { st: Stage; count: number }) {
  const { px } = st;
  // A plain ivory card without a face, enough for the strip that shows beneath the top card. Only
  // the lowest edge is given a shadow, so the deck casts one and not several.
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
      <View style={[styles.capsule, { left: px(4), top: px(98), height: px(18), paddingHorizontal: px(7) }]}>
        <Text size={px(9.5)} numberOfLines={1} style={styles.spaced}>
          {count > 0 ? 'DESTE' : 'DESTE BİTTİ'}
        </Text>
      </View>
    </View>
  );
});

interface PileProps {
  st: Stage;
  /** Face up, bottom first. */
  cards: readonly PistiCard[];
  /**
   * How many cards lie face down at the bottom of the pile, below all of cards.
   */
  hidden: number;
  /**
   * The number to show and speak. It is passed separately and not worked out from cards and
   * hidden, so the caller must keep them in step.
   */
  count: number;
  glow: boolean;
  /**
   * Lets the glow breathe. Without it the glow is still drawn, but doesn't move.
   */
  decor: boolean;
  /**
   * Where the count goes, in the same stage coordinates as the pile's box. Each axis falls back to
   * the usual place when this is missing.
   */
  countAt?: { x: number; y: number };
}

/**
 * Layers are painted from the bottom up: glow, lower cards, the thick body, the top card, then the
 * count. The view ignores touches, so it doesn't block what lies beneath it.
 */
export const Pile = memo(function Pile({ st, cards, hidden, count, glow, decor, countAt }: PileProps) {
  const { px } = st;
  // The top pose and the count position are in stage coordinates, but the children are laid out
  // inside this box. That is why box.x and box.y are subtracted from both further down.
  const box = pileBox(st);
  // Undefined when no card lies face up. The dashed slot is drawn then, and the spoken label says
  // that the pile is empty.
  const top = cards.at(-1);
  const topPose = pileTopPose(st);
  const w = px(PILE_W);
  const h = cardHeight('pisti', w);
  // The cards beneath the top one, lowest first, with null for each hidden card. Only as many as
  // there are poses are kept, counted from the top: with three poses, two hidden cards and face-up
  // cards A, B, C, D, the list null, null, A, B, C is cut to A, B, C.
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
        // Poses are counted from the top down, so the card right under the top one gets pose 0.
        // With two cards below, index 1 gets pose 0 and index 0 gets pose 1. The cut above keeps
        // the index in range.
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
        <Text size={px(11)} numberOfLines={1}>
          {count > 0 ? `Ortada ${count} kart` : 'Yığın boş'}
        </Text>
      </View>
    </View>
  );
});

function PileGlow({ px, moves }: { px: Stage['px']; moves: boolean }) {
  // The gradient is looked up by id through url(#…), so each glow needs its own. The id from useId
  // can contain punctuation that would break such a reference, so everything except word
  // characters is removed.
  const id = useId().replace(/\W/g, '');
  const pulse = usePulse(moves, 2400);
  // Both branches set opacity and scale, so when the motion stops, the glow settles at fixed
  // values and doesn't keep the last ones from the pulse. Halfway through a pulse the opacity is
  // 0.775 and the scale 1.005.
  const breathing = useAnimatedStyle(() =>
    moves
      ? {
          opacity: interpolate(pulse.value, [0, 1], [0.55, 1]),
          transform: [{ scale: interpolate(pulse.value, [0, 1], [0.95, 1.06]) }],
        }
      : { opacity: 0.85, transform: [{ scale: 1 }] },
  );
  // The ellipse fills the drawing exactly, with radii of half its width and height, and the last
  // stop is fully transparent. The light therefore fades out before the edge and shows no outline.
  return (
    <Animated.View style={[styles.place, { left: px(-36), top: px(-30) }, breathing]}>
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

interface Face {
  uri?: string | null;
  gender?: string | null;
}

/**
 * The avatar of 32 sits centred in a gradient disc of 36, which leaves a ring 2 units wide around
 * the face.
 */
export const LastTaker = memo(function LastTaker({ st, name, uri, gender }: Face & { st: Stage; name: string }) {
  const { px } = st;
  return (
    <View
      accessible
      accessibilityRole="text"
      accessibilityLabel={`Son alan: ${name}`}
      style={[styles.lastTaker, { left: st.x(290), top: st.yMid(318), width: px(76), gap: px(4) }]}
    >
      <LinearGradient
        colors={GREEN_RAMP}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 1 }}
        style={[styles.ring, { width: px(36), height: px(36), borderRadius: px(18) }]}
      >
        <Avatar uri={uri} gender={gender} size={px(32)} />
      </LinearGradient>
      <Text size={px(9)} style={[styles.spaced, styles.dimText]}>
        SON ALAN
      </Text>
      <Text size={px(11.5)} numberOfLines={1} style={styles.shrinks}>
        {name}
      </Text>
    </View>
  );
});

/**
 * What a narrow column has room for: first the face goes, then the letters shrink, and before they can't be read the
 * name goes too.
 */
function pillFit(px: Stage['px'], width: number | undefined, name: string, told: string) {
  const full = px(12);
  // No width means that nothing is tight, so the text keeps its full size and nothing is dropped.
  if (width === undefined) return { size: full, face: true, named: true };
  // The largest letter size that fits the given number of letters, taking a letter as 0.54 of its
  // size wide. The others value is the room, in design units, kept for everything that isn't text;
  // it is smaller in the cases without a face or a name. The result is never larger than full.
  const sizeFor = (letters: number, others: number) => Math.min(full, (width - px(others)) / (0.54 * letters));
  const letters = name.length + told.length;
  // The comparison is exact because Math.min returns full itself when there is enough room.
  if (sizeFor(letters, 90) === full) return { size: full, face: true, named: true };
  // The name stays as long as the text can be 9 or larger without the face. At a scale of 1, with
  // 20 letters of which 12 are told, a width of 200 gives the full 12 and a width of 160 gives
  // about 9.4. At 140 it would be about 7.6, so the name goes and the 12 letters fit at full size
  // again.
  const named = sizeFor(letters, 58) >= 9;
  // The size never falls below 9, which isn't scaled, so it is the same on every screen. If even
  // that is too wide, the single-line text is cut off.
  return { size: Math.max(9, sizeFor(named ? letters : told.length, named ? 58 : 53)), face: false, named };
}

interface EventPillProps extends Face {
  st: Stage;
  /** "Sen" for the player. */
  who: string;
  card?: PistiCard | null;
  verb: string;
  extra?: string;
  /**
   * The points of a pişti. Above 0 the gold pill replaces the ordinary one, and card, verb, extra
   * and the face are not drawn.
   */
  pisti: number;
  /**
   * Position and width of a narrow column, in screen pixels. Without it the band spans the parent
   * and centres the pill there.
   */
  row?: { x: number; w: number };
}

export const EventPill = memo(function EventPill({
  st,
  who,
  uri,
  gender,
  card,
  verb,
  extra,
  pisti,
  row,
}: EventPillProps) {
  const { px } = st;
  const band = row ? { left: row.x, width: row.w } : { left: 0, right: 0 };
  const pill = { height: px(26), borderRadius: px(13), paddingHorizontal: px(10), gap: px(5), maxWidth: row?.w };
  // The separator and extra are counted with the verb, since they share its line. The gold pill
  // starts from the same size, although its words differ, and so may shrink further by itself when
  // there is a row.
  const { size, face, named } = pillFit(px, row?.w, who, extra ? `${verb} · ${extra}` : verb);
  // Relies on the caller passing exactly "Sen" for the player. It selects the second person of the
  // verb and leaves out the name, so the wording breaks if that text changes in only one place.
  const mine = who === 'Sen';
  // The band keeps its place and height whichever pill is in it, and lets touches through to the
  // table.
  return (
    <View style={[styles.eventBand, band, { top: st.yMid(498), height: px(26) }]}>
      {pisti > 0 ? (
        <View
          accessible
          accessibilityRole="text"
          accessibilityLiveRegion="polite"
          accessibilityLabel={mine ? `Sen pişti yaptın, ${pisti} puan` : `${who} pişti yaptı, ${pisti} puan`}
          style={[styles.pill, styles.goldPill, pill]}
        >
          <Star size={px(14)} color={GOLD} />
          <Text size={size} numberOfLines={1} adjustsFontSizeToFit={row !== undefined} style={styles.shrinks}>
            {mine ? '' : `${who} `}
            <Text style={styles.goldText}>PİŞTİ</Text>
            {mine ? ' yaptın! ' : ' yaptı! '}
            <Text style={styles.mintText}>{`+${pisti} puan`}</Text>
          </Text>
        </View>
      ) : (
        <View accessibilityLiveRegion="polite" style={[styles.pill, styles.greenPill, pill]}>
          {face ? <Avatar uri={uri} gender={gender} size={px(18)} /> : null}
          {named ? (
            <Text size={size} numberOfLines={1} style={styles.shrinks}>
              {who}
            </Text>
          ) : null}
          {card ? <CardTag card={card} size={size} /> : null}
          <Text size={size} numberOfLines={1}>
            {verb}
            {extra ? <Text style={styles.mintText}>{` · ${extra}`}</Text> : null}
          </Text>
        </View>
      )}
    </View>
  );
});

interface TurnStatusProps {
  st: Stage;
  mine: boolean;
  label: string;
  /** What is left of the player's own turn. */
  seconds: string;
  hint: string;
  /**
   * In screen pixels. Its presence alone switches to the narrow form, where the label shrinks to
   * one line and the hint may take two.
   */
  maxW?: number;
}

export const TurnStatus = memo(function TurnStatus({ st, mine, label, seconds, hint, maxW }: TurnStatusProps) {
  const { px } = st;
  const narrow = maxW !== undefined;
  // On the player's turn a star of 12 and a gap of 5 stand before the hint, and these 17 units
  // come off the available width. With a maxW of 180 at a scale of 1, the hint gets 163 then and
  // 180 otherwise; it never gets more than 196.
  const hintW = narrow ? Math.min(px(196), maxW - (mine ? px(17) : 0)) : px(196);
  // The seconds are shown only on the player's own turn and only when the text isn't empty. The
  // hint has a fixed position of its own, so it doesn't move when they appear.
  return (
    <>
      <View style={[styles.row, { left: st.x(80), top: st.yBot(544), height: px(26), gap: px(8), maxWidth: maxW }]}>
        <View
          style={[
            styles.pill,
            styles.turnPill,
            mine && styles.myTurn,
            { height: px(24), borderRadius: px(12), paddingHorizontal: px(10), gap: px(6) },
          ]}
        >
          <View style={[mine ? styles.liveDot : styles.dot, { width: px(7), height: px(7), borderRadius: px(4) }]} />
          <Text
            size={px(11)}
            numberOfLines={narrow ? 1 : undefined}
            adjustsFontSizeToFit={narrow}
            style={[styles.turnText, !mine && styles.dimText]}
          >
            {label}
          </Text>
        </View>
        {mine && seconds ? (
          <Text size={px(17)} style={styles.digits}>
            {seconds}
          </Text>
        ) : null}
      </View>
      <View style={[styles.row, { left: st.x(80), top: st.yBot(576), gap: px(5) }]}>
        {mine ? <Star size={px(12)} color={MINT} /> : null}
        <Text
          size={px(11.5)}
          numberOfLines={narrow ? 2 : 1}
          style={[{ maxWidth: hintW }, mine ? styles.mintText : styles.dimText]}
        >
          {hint}
        </Text>
      </View>
    </>
  );
});

interface BobTagProps {
  text: string;
  /** In design units. */
  width: number;
  p: Stage['px'];
  /**
   * Runs from rest at 0 to the highest point at 1. Without it the tag stays still.
   */
  bob?: SharedValue<number>;
  gold: boolean;
}

/** Floats over a hand card and says what it would do. */
export function BobTag({ text, width, p, bob, gold }: BobTagProps) {
  const rise = p(3);
  // The hook runs with or without bob, as hooks must, and the check sits inside the style. The
  // sign is negative because y grows downwards.
  const bobbing = useAnimatedStyle(() => ({ transform: [{ translateY: bob ? -rise * bob.value : 0 }] }));
  // Centred over the hand card; a tag wider than the card gets a negative left and sticks out
  // equally on both sides. The bottom edge ends 7 units above the card, since the tag starts at
  // -27 and is 20 high.
  const box = { left: (p(HAND_W) - p(width)) / 2, top: p(-27), width: p(width), height: p(20) };
  return (
    <Animated.View style={[styles.tag, box, bobbing]}>
      <LinearGradient colors={gold ? GOLD_RAMP : GREEN_RAMP} style={[styles.tagFill, { borderRadius: p(10) }]}>
        <Text size={text.length > 6 ? p(10) : p(10.5)} style={[styles.tagText, gold && styles.onGold]}>
          {text}
        </Text>
      </LinearGradient>
    </Animated.View>
  );
}

/**
 * The position and size are used as they are, so the caller must scale them first. BobTag, in
 * contrast, scales its own width.
 */
interface TwinkleProps {
  x: number;
  y: number;
  size: number;
  color: string;
  v: SharedValue<number>;
}

export function Twinkle({ x, y, size, color, v }: TwinkleProps) {
  // The star never vanishes completely: at 0 it is still at 0.15 opacity and half size. At 0.5 it
  // has an opacity of 0.575 and a scale of 0.85. It grows around its own centre, so the position
  // doesn't drift.
  const shining = useAnimatedStyle(() => ({
    opacity: interpolate(v.value, [0, 1], [0.15, 1]),
    transform: [{ scale: interpolate(v.value, [0, 1], [0.5, 1.2]) }],
  }));
  return (
    <Animated.View style={[styles.twinkle, { left: x, top: y }, shining]}>
      <Star size={size} color={color} />
    </Animated.View>
  );
}

/**
 * Four curves bent towards the centre join the middles of the four sides of a 24 by 24 box. The
 * shape therefore touches every edge, and size is its real extent from tip to tip.
 */
export const Star = ({ size, color }: { size: number; color: string }) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Path
      fill={color}
      d="M12 0C12.8 7.2 16.8 11.2 24 12C16.8 12.8 12.8 16.8 12 24C11.2 16.8 7.2 12.8 0 12C7.2 11.2 11.2 7.2 12 0Z"
    />
  </Svg>
);

/**
 * ScoreBar reads this only while rendering, after the module has loaded, so it may stand below its
 * use.
 */
const line = { fill: 'none', strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/**
 * Must stay above styles, which spreads it while the module loads; placed below, it would throw
 * before anything is drawn.
 */
const centred: ViewStyle = { alignItems: 'center', justifyContent: 'center' };

/**
 * Holds colours and fixed rules, while scaled sizes are added inline by each widget. Where a
 * widget combines several of these, the later entry wins, as with myTurn, which replaces only the
 * border colour of turnPill.
 */
const styles = StyleSheet.create({
  digits: { fontWeight: '900', fontVariant: ['tabular-nums'] },
  shrinks: { flexShrink: 1 },
  spaced: { letterSpacing: 0.6 },
  dimText: { color: DIM },
  goldText: { color: GOLD },
  mintText: { color: MINT },
  onGold: { color: INK_ON_GOLD },
  place: { position: 'absolute' },
  row: { position: 'absolute', flexDirection: 'row', alignItems: 'center' },

  scoreBar: {
    position: 'absolute',
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: CAPSULE,
    borderWidth: 1,
    borderColor: 'rgba(245, 197, 66, 0.45)',
    boxShadow: '0px 4px 12px rgba(0, 0, 0, 0.3)',
  },
  half: { flex: 1, flexDirection: 'row', ...centred },
  faint: { backgroundColor: 'rgba(255, 255, 255, 0.08)' },
  dash: { textAlign: 'center', color: DIM },
  scoreGlow: {
    position: 'absolute',
    left: -2,
    top: -2,
    right: -2,
    bottom: -2,
    borderWidth: 2,
    borderColor: GOLD,
    boxShadow: '0px 0px 18px rgba(245, 197, 66, 0.9)',
    pointerEvents: 'none',
  },
  targetPill: { position: 'absolute', flexDirection: 'row', ...centred },
  target: { color: GOLD, letterSpacing: 0.6 },

  badge: { position: 'absolute', ...centred },
  darkBadge: { backgroundColor: '#064E3B', borderWidth: 1.5, borderColor: MINT },
  goldBadge: { backgroundColor: GOLD, boxShadow: '0px 2px 5px rgba(0, 0, 0, 0.35)' },
  ribbon: {
    position: 'absolute',
    ...centred,
    transform: [{ rotate: '-8deg' }],
    boxShadow: '0px 2px 6px rgba(0, 0, 0, 0.35)',
  },
  caption: { position: 'absolute', textAlign: 'center', letterSpacing: 0.6, color: DIM },
  slot: {
    position: 'absolute',
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: 'rgba(167, 243, 208, 0.4)',
    backgroundColor: 'rgba(2, 30, 20, 0.22)',
  },
  cardEdge: { position: 'absolute', backgroundColor: IVORY, borderWidth: 1, borderColor: '#D9CDB2' },
  capsule: { position: 'absolute', ...centred, borderRadius: 999, backgroundColor: CAPSULE },

  pile: { position: 'absolute', pointerEvents: 'none' },
  pileBody: {
    position: 'absolute',
    backgroundColor: IVORY,
    borderBottomWidth: 3,
    borderBottomColor: '#CDBF9F',
    boxShadow: '0px 6px 12px rgba(0, 0, 0, 0.35)',
  },

  lastTaker: { position: 'absolute', alignItems: 'center' },
  ring: { ...centred, boxShadow: '0px 0px 12px rgba(52, 211, 153, 0.55)' },

  eventBand: { position: 'absolute', ...centred, pointerEvents: 'none' },
  pill: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  goldPill: { backgroundColor: 'rgba(74, 42, 5, 0.88)', borderColor: 'rgba(245, 197, 66, 0.7)' },
  greenPill: { backgroundColor: CAPSULE, borderColor: 'rgba(110, 231, 183, 0.3)' },
  turnPill: { flexShrink: 1, backgroundColor: CAPSULE, borderColor: 'rgba(255, 255, 255, 0.14)' },
  myTurn: { borderColor: 'rgba(110, 231, 183, 0.6)' },
  turnText: { flexShrink: 1, letterSpacing: 0.3 },
  dot: { backgroundColor: '#94A3B8' },
  liveDot: { backgroundColor: MINT, boxShadow: '0px 0px 8px #6EE7B7' },

  tag: { position: 'absolute', pointerEvents: 'none' },
  tagFill: { flex: 1, ...centred, boxShadow: '0px 3px 8px rgba(0, 0, 0, 0.35)' },
  tagText: { fontWeight: '900', letterSpacing: 0.3 },
  twinkle: { position: 'absolute', pointerEvents: 'none' },
});
