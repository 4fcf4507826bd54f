/*
 * Draws the short messages and the flying card backs that appear over the table. An animation
 * progress that runs from 0 to 1 is turned into opacity, position and size. A banner and a flight
 * run once per mount, so a repeat needs a new React key, while the toast line stays mounted and
 * restarts itself when its text changes. A flight reports its end through `onDone`, with the key
 * it was given. Touches pass through to the table below.
 */
import { Fragment, memo, useLayoutEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { Easing, interpolate, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { TableText } from '../../table/match/tableText';
import { RenkCardBack } from './CardArt';
import type { RenkDrag } from './drag';
import type { RenkBannerContent, ToastData } from './eventTexts';
import type { Point, RenkLayout } from './layout';
import { IGNORE_REDUCED_MOTION, useEntrance } from './motion';
import { CARD_RATIO } from './palette';

export const BANNER_MS = 1150;

interface BannerProps {
  banner: RenkBannerContent;
  L: RenkLayout;
  lite: boolean;
}

/** Shows a short text such as "ATLA!" in big letters at the height of the pile. */
export function Banner({ banner, L, lite }: BannerProps) {
  const { k, pileCardC } = L;
  const progress = useEntrance(BANNER_MS);
  // The word is fully opaque from 10% to 75% of the run. It pops from 0.4 to 1.18 at 14%, settles
  // to 1 at 28% and then grows slowly to 1.05. With `lite` only the fade is left.
  const popping = useAnimatedStyle(() => ({
    opacity: interpolate(progress.value, [0, 0.1, 0.75, 1], [0, 1, 1, 0]),
    transform: [{ scale: lite ? 1 : interpolate(progress.value, [0, 0.14, 0.28, 1], [0.4, 1.18, 1, 1.05]) }],
  }));
  // 30 is half of the height of 60, so the banner's middle lies on the pile card's centre: with k
  // = 1 and a centre at 300, it spans 270 to 330.
  return (
    <View style={[styles.band, { top: pileCardC.y - 30 * k }]}>
      <Animated.View
        style={[
          styles.banner,
          { height: 60 * k, borderRadius: 30 * k, borderWidth: 3 * k, paddingHorizontal: 26 * k },
          { backgroundColor: banner.color },
          popping,
        ]}
      >
        <TableText size={34 * k} style={styles.heavy}>
          {banner.text}
        </TableText>
      </Animated.View>
    </View>
  );
}

const TONE_COLORS = {
  warn: { fill: 'rgba(224,69,47,0.42)', border: 'rgba(255,212,204,0.8)', em: '#FFE08A' },
  me: { fill: 'rgba(232,93,76,0.26)', border: 'rgba(255,138,122,0.6)', em: '#F0ABFC' },
  info: { fill: 'rgba(192,38,211,0.24)', border: 'rgba(240,171,252,0.45)', em: '#F0ABFC' },
} as const;

interface ToastLineProps {
  L: RenkLayout;
  toast: ToastData | null;
  /**
   * Whether the toast is about something that has just happened, and slides in. Otherwise it is a hint about what the
   * player can do. A hint appears at once, and hides during a drag because in landscape it could cover the label at the
   * pile.
   */
  live: boolean;
  drag: RenkDrag;
}

export const ToastLine = memo(function ToastLine({ L, toast, live, drag }: ToastLineProps) {
  const { k, boxes, toastTop, toastMaxW } = L;
  const text = toast?.text;
  const progress = useSharedValue(1);
  // Use a layout effect, which runs before the frame is painted. Otherwise the toast would appear in its place for a
  // moment before it slides in.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs again for each new text
  useLayoutEffect(() => {
    // Jumping to 0 first makes a new live text slide in from the start, even if the previous slide
    // is still running. For a hint, the jump to 1 ends such a slide.
    progress.value = live ? 0 : 1;
    if (live)
      progress.value = withTiming(1, {
        duration: 220,
        easing: Easing.out(Easing.cubic),
        reduceMotion: IGNORE_REDUCED_MOTION,
      });
  }, [text, live]);
  // `kind` is 0 while nothing is dragged. A live toast ignores it and stays visible during a drag.
  const sliding = useAnimatedStyle(() => ({
    opacity: live || drag.kind.value === 0 ? progress.value : 0,
    transform: [{ translateY: 8 * k * (1 - progress.value) }],
  }));
  // Comes after the hooks, because React needs them to run in the same order with or without a
  // toast.
  if (!toast) return null;

  const colors = TONE_COLORS[toast.tone];
  // The text is cut at `em`, which is put back in front of each part but the first. 'Ali 2 kart
  // çekti' with '2 kart' gives 'Ali ' and ' çekti'. If `em` isn't in the text, there is one part
  // and no emphasis. An empty `em` must skip the split, which would cut the text into characters.
  const parts = toast.em ? toast.text.split(toast.em) : [toast.text];
  return (
    <Animated.View
      style={[styles.band, boxes && { left: boxes.toast.x, width: boxes.toast.w }, { top: toastTop }, sliding]}
    >
      <View
        style={[
          styles.toast,
          { height: 26 * k, borderRadius: 13 * k, paddingHorizontal: 12 * k, maxWidth: toastMaxW },
          { backgroundColor: colors.fill, borderColor: colors.border },
        ]}
      >
        <TableText size={12 * k} numberOfLines={1}>
          {parts.map((part, i) => (
            <Fragment key={i}>
              {i > 0 ? <TableText style={[styles.heavy, { color: colors.em }]}>{toast.em}</TableText> : null}
              {part}
            </Fragment>
          ))}
        </TableText>
      </View>
    </Animated.View>
  );
});

/** Cards that fly from the deck to a seat. */
export interface DrawnCardsFlightData {
  key: string;
  from: Point;
  to: Point;
  /**
   * Only one card back flies, whatever the count. Above 1, a badge such as '+2' tells the number.
   */
  count: number;
  delay: number;
}

interface FlyerProps {
  flight: DrawnCardsFlightData;
  k: number;
  onDone(key: string): void;
}

export const Flyer = memo(function Flyer({ flight, k, onDone }: FlyerProps) {
  const { from, to, count, delay, key } = flight;
  const width = 30 * k;
  const progress = useEntrance(520, {
    easing: Easing.inOut(Easing.cubic),
    delay,
    onDone: () => onDone(key),
  });
  // `from` and `to` are centres, so half the card's size is taken off: with k = 1 the width is 30,
  // and a centre at x = 100 gives a left edge at 85. The translations stand before the scale, so
  // scaling doesn't change the distance travelled.
  const flying = useAnimatedStyle(() => ({
    opacity: interpolate(progress.value, [0, 0.06, 0.8, 1], [0, 1, 1, 0]),
    transform: [
      { translateX: interpolate(progress.value, [0, 1], [from.x, to.x]) - width / 2 },
      { translateY: interpolate(progress.value, [0, 1], [from.y, to.y]) - (width * CARD_RATIO) / 2 },
      { scale: interpolate(progress.value, [0, 0.5, 1], [1, 1.12, 0.85]) },
    ],
  }));
  return (
    <Animated.View style={[styles.flyer, flying]}>
      <RenkCardBack width={width} shadow={false} lite />
      {count > 1 ? (
        <View
          style={[
            styles.count,
            {
              right: -10 * k,
              top: -8 * k,
              height: 20 * k,
              minWidth: 24 * k,
              borderRadius: 10 * k,
              paddingHorizontal: 4 * k,
            },
          ]}
        >
          <TableText size={11 * k} style={styles.heavy}>{`+${count}`}</TableText>
        </View>
      ) : null}
    </Animated.View>
  );
});

const styles = StyleSheet.create({
  band: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'none' },
  heavy: { fontWeight: '900' },
  banner: {
    alignItems: 'center',
    justifyContent: 'center',
    borderColor: '#FFFFFF',
    boxShadow: '0px 8px 20px rgba(0, 0, 0, 0.4)',
  },
  toast: { justifyContent: 'center', borderWidth: 1 },
  flyer: { position: 'absolute', left: 0, top: 0, pointerEvents: 'none' },
  count: {
    position: 'absolute',
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    borderColor: '#FFFFFF',
    backgroundColor: '#E0452F',
  },
});
