/*
 * Holds the small displays around a tile table: the balance and round pills, the stock, the
 * indicator, the discard slots and the meter for opening. State comes in through props; only the
 * meter keeps some of its own, the share it is currently animating. The stock and the discard
 * slots handle no presses themselves. They show through `hot` what is possible now, and expose a
 * view through a ref so that flying tiles can find them. A tile that is dragged or in flight is
 * made invisible instead of being removed, so the boxes keep their size.
 */
import { memo, type Ref, useEffect } from 'react';
import { StyleSheet, Text, View, type ViewStyle } from 'react-native';
import Animated, {
  Easing,
  useAnimatedProps,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle } from 'react-native-svg';
import { AnimatedBalance } from '../../ui/AnimatedBalance';
import { backAndForthAnimation } from '../../ui/bakedAnimation';
import { AnimatedCoin } from '../../ui/Coin';
import { clamp01 } from '../../ui/easing';
import { GameIcon } from '../../ui/GameIcon';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { memoWithStableCallbacks } from '../../ui/memoWithStableCallbacks';
import { T } from '../../ui/tableTokens';
import { CAPTION_H, type LayoutFrame, ROUND_PILL_W } from './layout';
import type { Tile } from './rules/tiles';
import { TileView } from './TileView';
import { tileName } from './tileName';

/**
 * Every call returns a new object, so a memoized component that receives it as a prop renders
 * again each time.
 */
export const abs = ({ x, y, w, h }: LayoutFrame): ViewStyle => ({
  position: 'absolute',
  left: x,
  top: y,
  width: w,
  height: h,
});

interface CoinPillProps {
  chips: number;
  /**
   * The pill doesn't grow with its content, so a long balance has to shrink its text to fit beside
   * the coin.
   */
  width: number;
  onPress: () => void;
}

/** Shows the balance and opens the shop. */
export const CoinPill = memoWithStableCallbacks(function CoinPill({ chips, width, onPress }: CoinPillProps) {
  return (
    <MultiTouchButton
      accessibilityRole="button"
      accessibilityLabel="Mağaza"
      onPress={onPress}
      style={({ pressed }) => [styles.coins, { width }, pressed && styles.coinsPressed]}
    >
      <AnimatedCoin size={22} />
      <View style={styles.balance}>
        <AnimatedBalance
          value={chips}
          numberOfLines={1}
          adjustsFontSizeToFit
          allowFontScaling={false}
          style={styles.chips}
        />
      </View>
    </MultiTouchButton>
  );
});

interface RoundPillProps {
  round: number;
  max: number;
  /**
   * Without it, the pill still shows the round, but is disabled.
   */
  onPress?: () => void;
}

/** Shows the number of the hand and opens the rules. */
export const RoundPill = memoWithStableCallbacks(function RoundPill({ round, max, onPress }: RoundPillProps) {
  return (
    <MultiTouchButton
      accessibilityRole="button"
      accessibilityLabel={`El ${round} / ${max}, kurallar`}
      hitSlop={6}
      disabled={!onPress}
      onPress={onPress}
      style={({ pressed }) => [styles.round, pressed && styles.pressed]}
    >
      <GameIcon name="trophy" size={14} color={T.gold} strokeWidth={2.2} />
      <Text allowFontScaling={false} style={styles.rounds}>{`${round}/${max}`}</Text>
      <GameIcon name="info" size={12} color={T.textMuted} strokeWidth={2.2} />
    </MultiTouchButton>
  );
});

export interface StockPileProps {
  /**
   * At 0 the box is empty, at 1 only the top tile is drawn, and from 2 on there is one more behind
   * it. Higher counts differ only in the number shown.
   */
  count: number;
  tileW: number;
  tileH: number;
  /** Whether the player can draw from the pile now. */
  hot?: boolean;
  /** Whether the player is dragging the top tile. */
  lifted?: boolean;
  /** View that tiles fly from. */
  anchorRef?: Ref<View>;
}

/**
 * The view behind `anchorRef` is there even when the stock is empty, and `collapsable={false}`
 * keeps Android from flattening it away, so it can still be measured. The second tile is rendered
 * first because later siblings are painted on top.
 */
export const StockPile = memo(function StockPile(props: StockPileProps) {
  const { count, tileW, tileH, hot = false, lifted = false, anchorRef } = props;
  // Also given to the view around the top tile, which therefore keeps its size without one. For a
  // tile of 30 by 42, the pile is 42 by 52, with the top tile 3 from its left and 2 from its top
  // edge, and the second one 4 further right and down.
  const tile = { width: tileW, height: tileH };
  return (
    <View style={[styles.pile, { width: tileW + 12, height: tileH + 10 }, hot && styles.hotSlot]}>
      {count > 1 ? (
        <View style={styles.second}>
          <TileView faceDown {...tile} />
        </View>
      ) : null}
      <View ref={anchorRef} collapsable={false} style={[styles.first, tile]}>
        {/* Browsers send the rest of a touch only to the touched element, so a lifted tile stays mounted and turns
            invisible. */}
        {count > 0 ? (
          <View style={lifted && styles.away}>
            <TileView faceDown {...tile} />
          </View>
        ) : null}
      </View>
      <View style={[styles.count, hot && styles.hotCount]}>
        <Text allowFontScaling={false} style={[styles.countText, hot && styles.onGold]}>
          {count}
        </Text>
      </View>
    </View>
  );
});

interface IndicatorWellProps {
  indicator?: Tile | null;
  tileW: number;
  tileH: number;
}

/**
 * `accessible` makes the well and its tile a single element for screen readers. Its label names
 * the tile only if there is one.
 */
export const IndicatorWell = memo(function IndicatorWell({ indicator, tileW, tileH }: IndicatorWellProps) {
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel={indicator ? `Gösterge taşı: ${tileName(indicator)}` : 'Gösterge taşı'}
      style={[styles.well, { width: tileW + 10, height: tileH + 10 }]}
    >
      <TileView tile={indicator} width={tileW} height={tileH} />
    </View>
  );
});

export interface DiscardSlotProps {
  tile?: Tile | null;
  tileW: number;
  tileH: number;
  /** Whether the player can take the tile or lay one here now. */
  hot?: boolean;
  /**
   * Turns the highlight from gold to coral. It has no effect unless `hot` is set too.
   */
  warn?: boolean;
  /** Whether the tile is still in flight to this slot, or being dragged from it. */
  hidden?: boolean;
  /** Text below the slot. A single space shows nothing, but reserves the caption's height. */
  caption?: string;
  /** Swells while `hot`, unless `hidden`. */
  grow?: boolean;
  slotRef?: Ref<View>;
}

/**
 * The swelling and the pulse sit on two nested views, because both animate `transform` and would
 * compete for it on a single one. The fixed view around them is the one that `slotRef` exposes.
 */
export const DiscardSlot = memo(function DiscardSlot(props: DiscardSlotProps) {
  const { tile, tileW, tileH, hot = false, warn = false, hidden = false, caption, grow = false, slotRef } = props;
  // Leaves 5 around the tile on each side, border included, as in the indicator's well.
  const size = { width: tileW + 10, height: tileH + 10 };
  // Drives both the swelling and the pulse, so they can't get out of step. When the tile is
  // hidden, the slot goes back to its normal size even if it is still `hot`.
  const grows = grow && hot && !hidden;
  return (
    <View>
      {/* Flights measure this view, so it doesn't swell with the slot. */}
      <View ref={slotRef} collapsable={false} style={size}>
        <Animated.View style={grows ? GROW : SHRINK}>
          <Animated.View
            style={[styles.slot, size, hot && (warn ? styles.warnedSlot : styles.hotSlot), grows && SLOT_BREATH]}
          >
            {/* Stays mounted while it is dragged from here, like the stock's top tile. */}
            <View style={hidden && styles.away}>
              <TileView tile={tile} width={tileW} height={tileH} />
            </View>
          </Animated.View>
        </Animated.View>
      </View>
      {caption ? <Caption text={caption} hot={hot} warn={warn} /> : null}
    </View>
  );
});

/** Scale to which a slot swells before it starts to pulse. */
const SWOLLEN_SCALE = 1.14;
/**
 * A transition takes its timing from the style it changes to. So `GROW` applies on the way up,
 * with a short wait that skips brief moments of being hot, and `SHRINK` on the way down, at once
 * and faster.
 */
const SWELL = { transitionProperty: 'transform', transitionTimingFunction: 'ease-out' } as const;
const GROW = { ...SWELL, transform: [{ scale: SWOLLEN_SCALE }], transitionDuration: 260, transitionDelay: 120 };
const SHRINK = { ...SWELL, transform: [{ scale: 1 }], transitionDuration: 160, transitionDelay: 0 };
/**
 * The scales of nested views multiply, so the pulse peaks at 1.14 × (1.22 / 1.14) = 1.22 of the
 * normal size. The 380 is the delay of 120 plus the duration of 260 in `GROW`: change them
 * together, or the pulse no longer follows right after the swelling.
 */
const SLOT_BREATH = backAndForthAnimation(
  { transform: [{ scale: 1 }] },
  { transform: [{ scale: 1.22 / SWOLLEN_SCALE }] },
  700,
  380,
);
/**
 * Shared by the round meter and the pill, which pulse only while the player has enough to open.
 */
const METER_BREATH = backAndForthAnimation({ transform: [{ scale: 1 }] }, { transform: [{ scale: 1.07 }] }, 600);

interface CaptionProps {
  text: string;
  hot: boolean;
  warn?: boolean;
}

function Caption({ text, hot, warn = false }: CaptionProps) {
  // Text made only of spaces reserves `CAPTION_H` without drawing a box. A drawn caption takes up
  // the same height, `CAPTION_H - 2` plus a margin of 2, so nothing moves when the text appears or
  // goes.
  if (!text.trim()) return <View style={styles.captionRoom} />;
  return (
    <View style={[styles.caption, hot && (warn ? styles.warnedCaption : styles.hotCaption)]}>
      <Text allowFontScaling={false} numberOfLines={1} style={[styles.captionText, hot && styles.onGold]}>
        {text}
      </Text>
    </View>
  );
}

export interface OpenMeterProps {
  value: number;
  target: number;
  /**
   * Takes precedence over the numbers: the meter is full and says "AÇIK", whatever `value` is.
   */
  opened: boolean;
  /** Diameter of the round version. */
  size: number;
  /** Draws a pill that fills its frame, instead of the round version. */
  compact?: boolean;
}

/**
 * Created once, outside of any render. A component created while rendering would be a new type
 * each time, and React would remount the circle.
 */
const AnimatedCircle = Animated.createAnimatedComponent(Circle);

/** Shows how close the player is to opening, or that they have opened. */
export const OpenMeter = memo(function OpenMeter({ value, target, opened, size, compact = false }: OpenMeterProps) {
  // Reaching the target exactly is enough. Once the player has opened, the coral colour and the
  // pulse end.
  const ready = !opened && value >= target;
  // Capped at 1, so 130 of 100 fills the meter just like 100 does. A target of 0 is divided by as
  // 1, which avoids NaN.
  const share = Math.min(1, value / Math.max(1, target));
  const targetShare = opened ? 1 : share;
  // The argument counts only on the first render, so the meter appears at its current share
  // instead of filling up from 0. If the player has already opened by then, the effect below fills
  // the rest.
  const shownShare = useSharedValue(share);
  // Later changes arrive here. The animation starts from whatever is shown at that moment, so a
  // change in the middle of one causes no jump, and its frames need no React render.
  useEffect(() => {
    shownShare.value = withTiming(targetShare, { duration: 420, easing: Easing.out(Easing.cubic) });
  }, [targetShare, shownShare]);

  // Scales a full-width bar from its left edge, set by `transformOrigin` in `pillFill`, so that no
  // frame needs a new layout. The minimum of 0.02 leaves a sliver visible even at 0.
  const filling = useAnimatedStyle(() => ({ transform: [{ scaleX: Math.max(0.02, clamp01(shownShare.value)) }] }));
  // A stroke is centred on its path, so a width of 4 needs a path 2 inside the edge. A size of 44
  // gives a radius of 20, and the stroke ends exactly at 22.
  const radius = (size - 4) / 2;
  const circumference = 2 * Math.PI * radius;
  // The only dash is as long as the whole circle, and the offset hides the missing share. With a
  // radius of 20, the circumference is about 125.7, so a share of 0.25 gives an offset of about
  // 94.2 and leaves a quarter visible. Close to 0, the round line cap would still paint a dot, so
  // the stroke turns transparent.
  const drawing = useAnimatedProps(() => ({
    strokeDashoffset: circumference * (1 - shownShare.value),
    strokeOpacity: shownShare.value <= 0.01 ? 0 : 1,
  }));
  const color = ready ? T.coral : T.gold;
  // The target follows the value, so 40 of 100 reads as "40" and "/100". Having opened is checked
  // first, though `ready` already excludes it.
  const caption = opened ? 'AÇIK' : ready ? 'AÇ!' : `/${target}`;

  // This return has to stay below all the hooks, which must run in the same order for both
  // versions. That is why the pill also computes the ring's values.
  if (compact) {
    return (
      <Animated.View style={[styles.meterPill, ready && [styles.readyPill, METER_BREATH]]}>
        <Text allowFontScaling={false} style={styles.pillValue}>
          {value}
        </Text>
        <Text allowFontScaling={false} style={[styles.pillCaption, ready && styles.white]}>
          {caption}
        </Text>
        <View style={styles.pillTrack}>
          <Animated.View style={[styles.pillFill, { backgroundColor: color }, filling]} />
        </View>
      </Animated.View>
    );
  }
  // Shared by the faint track and the coloured progress, so the two circles coincide. Without a
  // fill, the disc behind them stays visible.
  const ring = { cx: size / 2, cy: size / 2, r: radius, strokeWidth: 4, fill: 'none' };
  return (
    <View style={styles.meter}>
      <Animated.View
        style={[styles.disc, { width: size, height: size, borderRadius: size / 2 }, ready && METER_BREATH]}
      >
        <View style={[styles.discFill, { borderRadius: size / 2 }, ready && styles.readyDisc]} />
        <Svg width={size} height={size} style={styles.ring}>
          <Circle {...ring} stroke="#FFFFFF" strokeOpacity={0.12} />
          <AnimatedCircle
            {...ring}
            animatedProps={drawing}
            stroke={color}
            strokeLinecap="round"
            strokeDasharray={[circumference, circumference]}
          />
        </Svg>
        <Text allowFontScaling={false} numberOfLines={1} style={styles.meterValue}>
          {value}
        </Text>
      </Animated.View>
      <Caption text={caption} hot={ready} />
    </View>
  );
});

/**
 * Spread into the styles of two pills. `readyPill` comes later in its array and replaces only the
 * colour, so the width stays.
 */
const pillBorder = { borderWidth: StyleSheet.hairlineWidth, borderColor: T.panelBorder } as const;
const WELL_COLOR = 'rgba(5, 12, 28, 0.30)';

/**
 * The pile's border is transparent rather than absent, so `hotSlot` can colour it without moving
 * the tiles. The `count` badge sticks out 5 to the right of the pile and 2 above it, because its
 * offsets also have to cross the border of 1.5.
 */
const styles = StyleSheet.create({
  pressed: { opacity: 0.75 },
  away: { opacity: 0 },
  white: { color: '#FFFFFF' },
  onGold: { color: T.navyDeep },
  coins: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    height: 32,
    paddingLeft: 4,
    paddingRight: 8,
    borderRadius: 16,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: 'rgba(245, 197, 66, 0.30)',
    backgroundColor: T.panel,
  },
  coinsPressed: { opacity: 0.85 },
  balance: { flex: 1, alignItems: 'center' },
  chips: { color: '#FFFFFF', fontSize: 12.5, fontWeight: '800', fontVariant: ['tabular-nums'] },
  round: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    width: ROUND_PILL_W,
    height: 30,
    borderRadius: 15,
    backgroundColor: T.panel,
    ...pillBorder,
  },
  rounds: { color: T.text, fontSize: 12, fontWeight: '800' },
  pile: { borderRadius: 9, borderWidth: 1.5, borderColor: 'transparent' },
  // These positions start at the inner edge of the pile's border, which is 1.5 wide.
  second: { position: 'absolute', left: 5.5, top: 4.5, opacity: 0.85 },
  first: { position: 'absolute', left: 1.5, top: 0.5 },
  count: {
    position: 'absolute',
    right: -6.5,
    top: -3.5,
    alignItems: 'center',
    justifyContent: 'center',
    minWidth: 22,
    height: 22,
    paddingHorizontal: 4,
    borderRadius: 11,
    borderWidth: 1.5,
    borderColor: 'rgba(220, 232, 255, 0.35)',
    backgroundColor: T.navyDeep,
  },
  hotCount: { borderColor: '#FFF1C2', backgroundColor: T.gold },
  countText: { color: '#FFFFFF', fontSize: 11, fontWeight: '900' },
  well: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 9,
    borderWidth: 1,
    borderColor: 'rgba(245, 197, 66, 0.40)',
    backgroundColor: WELL_COLOR,
  },
  slot: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 9,
    borderWidth: 1.5,
    borderColor: 'rgba(220, 232, 255, 0.10)',
    backgroundColor: WELL_COLOR,
  },
  hotSlot: { borderColor: T.gold, backgroundColor: T.goldSoft },
  warnedSlot: { borderColor: T.coral, backgroundColor: T.coralSoft },
  captionRoom: { height: CAPTION_H },
  caption: {
    alignSelf: 'center',
    justifyContent: 'center',
    height: CAPTION_H - 2,
    marginTop: 2,
    paddingHorizontal: 6,
    borderRadius: 6,
    backgroundColor: 'rgba(0, 0, 0, 0.30)',
  },
  hotCaption: { backgroundColor: T.gold },
  warnedCaption: { backgroundColor: T.coral },
  captionText: { color: T.textMuted, fontSize: 8.5, lineHeight: 11, fontWeight: '900', letterSpacing: 0.5 },
  meter: { alignItems: 'center' },
  disc: { alignItems: 'center', justifyContent: 'center' },
  discFill: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0, 0, 0, 0.30)' },
  readyDisc: { backgroundColor: 'rgba(232, 93, 76, 0.30)' },
  // A circle's stroke starts on the right, and this ring has to start at the top.
  ring: { position: 'absolute', left: 0, top: 0, transform: [{ rotate: '-90deg' }] },
  meterValue: { color: '#FFFFFF', fontSize: 14, fontWeight: '900' },
  meterPill: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    overflow: 'hidden',
    borderRadius: 16,
    backgroundColor: T.panelStrong,
    ...pillBorder,
  },
  readyPill: { borderColor: T.coral, backgroundColor: 'rgba(232, 93, 76, 0.35)' },
  pillValue: { color: '#FFFFFF', fontSize: 15, fontWeight: '900' },
  pillCaption: { color: T.textMuted, fontSize: 10.5, fontWeight: '800' },
  pillTrack: {
    position: 'absolute',
    left: 10,
    right: 10,
    bottom: 3,
    height: 3,
    overflow: 'hidden',
    borderRadius: 2,
    backgroundColor: 'rgba(255, 255, 255, 0.12)',
  },
  pillFill: { flex: 1, transformOrigin: 'left' },
});
