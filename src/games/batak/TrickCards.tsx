/*
 * Draws the middle of the table: the dashed slots that wait for a card, and the cards played to
 * the trick with their tags and glow. Slots and cards take the same kind of pose and the same
 * width, so a card given its slot's pose covers it exactly. Who leads, what was trumped and whose
 * turn it is are all decided by the caller and arrive as props. `decor` switches the looping
 * animations off without hiding what they mark.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo, useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import Svg, { Defs, Path, RadialGradient, Rect, Stop } from 'react-native-svg';
import { TableText } from '../../table/match/tableText';
import { backAndForthAnimation } from '../../ui/bakedAnimation';
import { cardSpeech, PlayingCard } from '../cards/CardFace';
import { cardHeight } from '../cards/cardDesigns';
import type { BoxPose } from '../cards/layers';
import { Crown } from './Badges';
import { TRICK_W } from './geometry';
import { centredContentStyle, GOLD_RAMP, INK_ON_GOLD, PALE_GOLD, VIOLET_RAMP } from './look';
import type { BatakCard } from './rules/cards';

type Scale = (u: number) => number;

/**
 * Uses only the position and the angle of a pose. Its `scale` and `opacity` are ignored here, so a
 * flight pose needs other handling.
 */
const poseStyle = ({ x, y, rotate = 0 }: BoxPose) => ({ left: x, top: y, transform: [{ rotate: `${rotate}deg` }] });

/**
 * The width and height are only minimums. On a small table, the text stops shrinking before the tag does, so the tag
 * has to grow around it.
 */
const tagShape = (p: Scale, x: number, y: number, w: number, h: number) => ({
  left: p(x),
  top: p(y),
  minWidth: p(w),
  minHeight: p(h),
  borderRadius: p(h / 2),
  paddingHorizontal: p(4),
  gap: p(2),
});

interface EmptySlotProps {
  /** Scale of the trick's cards. */
  p: Scale;
  /**
   * Upper left corner before rotation. The slot then turns about its centre.
   */
  pose: BoxPose;
  /** Whether the player has to play a card here. */
  mine: boolean;
  /** Whether another player has to play a card here. */
  waiting: boolean;
  /**
   * Whether looping animations may run. If not, the slot keeps its full opacity.
   */
  decor: boolean;
}

/**
 * Created once for the module, so that the slots share one animation object and rendering doesn't
 * build a new one.
 */
const SLOT_BREATH = backAndForthAnimation({ opacity: 0.45 }, { opacity: 1 }, 800);

export const EmptySlot = memo(function EmptySlot({ p, pose, mine, waiting, decor }: EmptySlotProps) {
  // A slot breathes only while somebody has to fill it. The highlight and the prompt depend on
  // `mine` alone, so they remain without the animation.
  const breathes = decor && (mine || waiting);
  // The height follows from the width by the card design's own ratio, the same way as for the real
  // cards. At scale 1 that makes 62 by 89.28.
  const size = { width: p(TRICK_W), height: cardHeight('batak', p(TRICK_W)), borderRadius: p(8) };
  return (
    <Animated.View style={[styles.slot, mine && styles.mySlot, poseStyle(pose), size, breathes && SLOT_BREATH]}>
      {mine ? (
        <>
          <Svg width={p(16)} height={p(16)} viewBox="0 0 24 24">
            <Path
              d="M12 21V4M5 11L12 4L19 11"
              fill="none"
              stroke={PALE_GOLD}
              strokeWidth={3}
              strokeLinecap="round"
              strokeLinejoin="round"
            />
          </Svg>
          <TableText size={p(11)} style={styles.prompt}>
            {'Kartını\nseç'}
          </TableText>
        </>
      ) : null}
    </Animated.View>
  );
});

interface TrickCardProps {
  p: Scale;
  pose: BoxPose;
  card: BatakCard;
  /**
   * At most one of the two tags is shown, since both sit at the card's upper edge. "ÖNDE" marks
   * the card that is ahead, "AÇTI" the one that opened the trick.
   */
  label: 'ÖNDE' | 'AÇTI' | null;
  /**
   * Controls the ring and the spoken suffix independently of `label`, so a card can be ahead
   * without wearing the tag.
   */
  leading: boolean;
  /** The `zIndex` of the card. */
  order: number;
  /** Whether the card is a trump on a trick that was led with another suit. */
  cut: boolean;
  /** Whether to highlight the card, because it is winning and the player has to play now. */
  glow: boolean;
  /**
   * Only matters together with `glow`, where it decides between a breathing halo and a still one.
   */
  decor: boolean;
  /** Says who played the card, for example "Ceren attı". */
  who: string;
}

/**
 * A screen reader gets one sentence for the whole card, and the visible tags aren't separate
 * stops. "KOZ" and "AÇTI" are therefore not spoken, while being ahead is.
 */
export const TrickCardView = memo(function TrickCardView(props: TrickCardProps) {
  const { p, pose, card, label, leading, order, cut, glow, decor, who } = props;
  // The order of the children is the paint order: the halo lies behind the card, and the tags lie
  // on top. At their minimum width the tags are centred on the 62 unit card, for example 8 + 46 /
  // 2 = 31. The two upper tags reach 5 units into the card and stick out above it.
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel={`${who}: ${cardSpeech(card)}${leading ? ', şu an önde' : ''}`}
      style={[styles.card, poseStyle(pose), { zIndex: order }]}
    >
      {glow ? <Halo p={p} decor={decor} /> : null}
      <PlayingCard variant="batak" card={card} width={p(TRICK_W)} ring={leading ? 'lead' : undefined} />
      {cut ? (
        <LinearGradient colors={VIOLET_RAMP} style={[styles.tag, tagShape(p, 15, 72, 32, 14)]}>
          <TableText size={p(9)} style={styles.spaced}>
            KOZ
          </TableText>
        </LinearGradient>
      ) : null}
      {label === 'ÖNDE' ? (
        <LinearGradient colors={GOLD_RAMP} style={[styles.tag, tagShape(p, 8, -12, 46, 17)]}>
          <Crown w={p(10)} h={p(6)} color={INK_ON_GOLD} />
          <TableText size={p(9)} style={[styles.spaced, styles.onGold]}>
            ÖNDE
          </TableText>
        </LinearGradient>
      ) : null}
      {label === 'AÇTI' ? (
        <View style={[styles.tag, styles.opened, tagShape(p, 14, -11, 34, 16)]}>
          <TableText size={p(8.5)} style={styles.spaced}>
            AÇTI
          </TableText>
        </View>
      ) : null}
    </View>
  );
});

/**
 * The scale swings around 1, so on average the halo keeps the size it is drawn at.
 */
const HALO_BREATH = backAndForthAnimation(
  { opacity: 0.5, transform: [{ scale: 0.94 }] },
  { opacity: 1, transform: [{ scale: 1.05 }] },
  900,
);

/**
 * Reaches 18 units beyond the card on every side. The width is 62 + 2 * 18 = 98, and the height of
 * 125 is the card's 89.28 plus the same margin, rounded.
 */
function Halo({ p, decor }: { p: Scale; decor: boolean }) {
  // React's ids can contain punctuation, which may break the `url(#…)` reference below, so only
  // word characters are kept. A separate id per halo keeps one gradient from being mistaken for
  // another.
  const id = useId().replace(/\W/g, '');
  // The gradient reaches zero opacity where it touches the sides of the rectangle, so no edge is
  // visible. Without `decor`, a fixed opacity of 0.8 stands in for the animation.
  return (
    <Animated.View style={[styles.halo, { left: p(-18), top: p(-18) }, decor ? HALO_BREATH : styles.stillHalo]}>
      <Svg width={p(98)} height={p(125)} viewBox="0 0 98 125">
        <Defs>
          <RadialGradient id={id} cx="50%" cy="50%" r="50%">
            <Stop offset={0} stopColor="#FDE68A" stopOpacity={0.62} />
            <Stop offset={0.6} stopColor="#FDE68A" stopOpacity={0.18} />
            <Stop offset={1} stopColor="#FDE68A" stopOpacity={0} />
          </RadialGradient>
        </Defs>
        <Rect width={98} height={125} rx={24} fill={`url(#${id})`} />
      </Svg>
    </Animated.View>
  );
}

/**
 * Slots and halos let touches through to whatever lies below. `mySlot` overrides the border of
 * `slot`, so it has to come later in the style array.
 */
const styles = StyleSheet.create({
  slot: {
    position: 'absolute',
    ...centredContentStyle,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: 'rgba(237, 233, 254, 0.28)',
    pointerEvents: 'none',
  },
  mySlot: {
    borderWidth: 2,
    borderColor: 'rgba(253, 230, 138, 0.85)',
    backgroundColor: 'rgba(253, 230, 138, 0.1)',
    boxShadow: '0px 0px 14px rgba(253, 230, 138, 0.25)',
  },
  prompt: { color: PALE_GOLD, textAlign: 'center', marginTop: 2 },
  card: { position: 'absolute' },
  tag: {
    position: 'absolute',
    flexDirection: 'row',
    ...centredContentStyle,
    boxShadow: '0px 2px 5px rgba(10, 4, 24, 0.45)',
  },
  opened: { backgroundColor: '#1E1038', borderWidth: 1, borderColor: 'rgba(196, 181, 253, 0.5)' },
  spaced: { fontWeight: '900', letterSpacing: 0.3 },
  onGold: { color: INK_ON_GOLD },
  halo: { position: 'absolute', pointerEvents: 'none' },
  stillHalo: { opacity: 0.8 },
});
