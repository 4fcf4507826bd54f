/*
 * Draws a round gift badge for a seat. The gift list of the receiver decides the shape: an empty
 * list gives a small present as a hint, and a filled one gives a disc with the icon of the first
 * summarized gift, plus a counter from the second gift on. Both shapes run their scale through a
 * shared value that an effect starts and cancels, and both skip that movement when reduced
 * decoration is on.
 */
import { useEffect, useRef } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import Animated, { cancelAnimation, useAnimatedStyle, useSharedValue, withDelay } from 'react-native-reanimated';
import Svg, { Path, Rect } from 'react-native-svg';
import { AppGradient } from '../../ui/AppGradient';
import { useOccasionalSwing } from '../../ui/loops';
import { useDecorReduced } from '../../ui/reducedMotion';
import { withSpring } from '../../ui/spring';
import { GiftIcon } from './GiftArt';
import { type GiftReceiver, summarizeGifts, useSeatGifts } from './seatGifts';

interface SeatGiftBadgeProps {
  who: GiftReceiver;
  size?: number;
  /** Positions the badge over the avatar. */
  style?: StyleProp<ViewStyle>;
}

/**
 * Shows the most expensive gift that this phone has seen a player receive at this table. Until the first gift, shows a
 * small present that invites players to give something.
 */
export function SeatGiftBadge({ who, size = 18, style }: SeatGiftBadgeProps) {
  const gifts = useSeatGifts(who);
  const reduced = useDecorReduced();
  // Starts with the gifts that exist at mount, so a badge that appears with three gifts doesn't
  // pop for them.
  const shownCount = useRef(gifts.length);
  const scale = useSharedValue(1);

  useEffect(() => {
    // Compare before the ref is overwritten. Going from 2 to 3 gifts pops, while going from 3 to 0
    // only stores 0, so that the next gift pops again. The ref is also updated under reduced
    // motion, otherwise turning that setting off would pop for old gifts.
    const hasMore = gifts.length > shownCount.current;
    shownCount.current = gifts.length;
    if (!hasMore || reduced) return;
    scale.value = 0.5;
    scale.value = withSpring(1, { damping: 10, stiffness: 200, mass: 0.7 });
  }, [gifts.length, reduced, scale]);
  // Kept apart from the effect above so that it runs only at unmount. A cancel in that effect's
  // cleanup would freeze a running pop at a partial size when the list shrinks, because that run
  // starts no new spring.
  useEffect(() => () => cancelAnimation(scale), [scale]);

  const pop = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));
  // This return has to stay below all hooks, since React needs the same hooks in each render. It
  // also guarantees at least one gift for the code that follows.
  if (gifts.length === 0) return <SeatGiftHint size={size} style={style} />;

  const [mostExpensive] = summarizeGifts(gifts);
  // With the default size of 18 the disc is 24 wide and the icon is 21 (0.86 * 24 = 20.64,
  // rounded).
  const disc = size + 6;
  return (
    <Animated.View
      accessible
      accessibilityLabel={`${gifts.length} hediye aldı`}
      style={[styles.disc, { width: disc, height: disc, borderRadius: disc / 2 }, style, pop]}
    >
      <GiftIcon id={mostExpensive.id} size={Math.round(0.86 * disc)} />
      {gifts.length > 1 ? (
        <View style={styles.count}>
          <Text allowFontScaling={false} style={styles.countText}>
            {gifts.length > 99 ? '99+' : gifts.length}
          </Text>
        </View>
      ) : null}
    </Animated.View>
  );
}

const WIGGLE = [
  [1, 90],
  [-1, 120],
  [0.6, 110],
  [0, 120],
] as const;

/** A small present that shakes from time to time to be noticed. */
export function SeatGiftHint({ size = 20, style }: { size?: number; style?: StyleProp<ViewStyle> }) {
  const reduced = useDecorReduced();
  // Begins small so that the first frame doesn't show the present at full size before the effect
  // runs. With reduced motion the effect does nothing, so the value must already be 1.
  const scale = useSharedValue(reduced ? 1 : 0.3);
  const wiggle = useOccasionalSwing(7400, WIGGLE);

  useEffect(() => {
    if (reduced) return;
    scale.value = 0.3;
    scale.value = withDelay(350, withSpring(1, { damping: 9, stiffness: 180, mass: 0.7 }));
    // Restoring 1 matters when reduced motion is switched on during the entrance: the next run
    // returns early and would leave the present small.
    return () => {
      cancelAnimation(scale);
      scale.value = 1;
    };
  }, [reduced, scale]);

  // A swing value of 1 tilts the present by 16 degrees, and 0.6 by 9.6 degrees.
  const moving = useAnimatedStyle(() => ({
    transform: [{ scale: scale.value }, { rotate: `${16 * wiggle.value}deg` }],
  }));
  const round = { width: size, height: size, borderRadius: size / 2 };
  return (
    <Animated.View style={[styles.hint, round, style, moving]}>
      <AppGradient
        colors={['#FF7A8C', '#E11D48']}
        start={{ x: 0.4, y: 0 }}
        end={{ x: 0.6, y: 1 }}
        style={[styles.hintFill, round]}
      >
        <GiftBox size={Math.round(0.64 * size)} />
      </AppGradient>
    </Animated.View>
  );
}

/**
 * The shapes lie on a 24 by 24 grid and are painted in order: bow, lid, body, ribbon. The ribbon
 * comes last to cover lid and body.
 */
const GiftBox = ({ size }: { size: number }) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Path
      d="M12 7.4 C9.6 2.2 4.6 2.8 5.4 5.6 C5.9 7.4 9.4 7.5 12 7.4 C14.6 7.5 18.1 7.4 18.6 5.6 C19.4 2.8 14.4 2.2 12 7.4"
      fill="none"
      stroke="#FFFFFF"
      strokeWidth={2.2}
      strokeLinejoin="round"
    />
    <Rect x={2.4} y={7.6} width={19.2} height={4.8} rx={1.4} fill="#FFFFFF" />
    <Path d="M4 13.4 H20 V20 Q20 22 18 22 H6 Q4 22 4 20 Z" fill="#FFFFFF" fillOpacity={0.88} />
    <Rect x={10.4} y={7.6} width={3.2} height={14.4} fill="#E11D48" />
  </Svg>
);

const shadow = {
  shadowColor: '#0B1220',
  shadowOffset: { width: 0, height: 1 },
  shadowOpacity: 0.35,
  shadowRadius: 2.5,
  elevation: 3,
};
const RIM = '#FFF3D6';

/**
 * Both shapes let touches through, so whatever lies under the badge can still be pressed.
 */
const styles = StyleSheet.create({
  disc: {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    borderColor: '#F5C542',
    backgroundColor: '#FFF9EA',
    pointerEvents: 'none',
    ...shadow,
  },
  count: {
    position: 'absolute',
    right: -5,
    bottom: -4,
    minWidth: 14,
    height: 13,
    paddingHorizontal: 2,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 7,
    borderWidth: 1,
    borderColor: RIM,
    backgroundColor: '#E11D48',
  },
  countText: { color: '#FFFFFF', fontSize: 8, lineHeight: 10, fontWeight: '900' },
  hint: { backgroundColor: '#E11D48', pointerEvents: 'none', ...shadow },
  hintFill: { alignItems: 'center', justifyContent: 'center', borderWidth: 1.5, borderColor: RIM },
});
