import { useCallback, useLayoutEffect, useRef } from 'react';
import { type GestureResponderEvent, StyleSheet } from 'react-native';
import Animated, { makeMutable, ReduceMotion, useAnimatedStyle, withDelay, withTiming } from 'react-native-reanimated';
import { currentTouch, FINGER_PROOF, timeOf } from './fingers';
import { LEAVES_FOCUS } from './keyboard';

// A hasty player taps twice and means one tap, but the first one has often put something else under the finger. So of two
// taps at one place only the first one counts, whatever lies there by then. Every button asks `once`.

/** Two taps this close together are one … */
export const DOUBLE_TAP_MS = 300;
/** … of which so much lies between the first finger's leaving and the next one's coming. */
const GAP_MS = 220;
/** The same two for a slow hand. */
const SLOW_DOUBLE_TAP_MS = 700;
const SLOW_GAP_MS = 480;
/** How far apart two taps at one place lie at the most. */
const ONE_PLACE = 24;

/** A longer press holds something, or only rests. */
const HOLD_MS = 500;
/** So many taps tell how somebody taps, and soon the next player who has taken the phone. */
const FEW = 5;
/** Most people's taps last 60 to 110 ms. */
const SLOW_MS = 120;
/** A tap counts for no more than this: somebody who lingers once isn't slow. */
const MOST_MS = 200;
/** How long the last taps have lasted. */
let taps: number[] = [];

/** Whoever taps slowly also needs longer between two taps that mean one. */
export const isSlowHand = (): boolean => taps.reduce((sum, ms) => sum + ms, 0) > SLOW_MS * taps.length;

/** Two taps of this hand are one when they are this close together. */
export const doubleTapMs = (): number => (isSlowHand() ? SLOW_DOUBLE_TAP_MS : DOUBLE_TAP_MS);

export type OnPress = (press: GestureResponderEvent) => void;

/** The last tap, and how long the next one at its place still belongs to it. */
let last = { x: 0, y: 0, leftAt: Number.NEGATIVE_INFINITY, gapMs: GAP_MS };

/** Keys and screen readers have none. A browser names one all the same, but there their clicks count as none. */
export const hasPlace = (press?: GestureResponderEvent): boolean =>
  press?.nativeEvent?.pageX !== undefined && (press.nativeEvent as { detail?: number }).detail !== 0;

/** Leaves out the second of two taps at one place. Where each tap counts, as on "+", the button is `quick`. */
export const once =
  (onPress: OnPress, quick = false): OnPress =>
  (press) => {
    if (!hasPlace(press)) return onPress(press);
    const isSecond = noteTap(press, quick);
    if (quick || !isSecond) onPress(press);
  };

/** What lies far to the left is neither touched nor makes a page wider. */
const FAR_OFF = -100_000;
const deafX = makeMutable(FAR_OFF);
const deafY = makeMutable(0);

/** Whether it is the second one of two. */
function noteTap({ nativeEvent }: GestureResponderEvent, quick = false): boolean {
  const { pageX: x, pageY: y } = nativeEvent;
  // The fingers' own time: a busy phone tells of both taps when it has done what the first one asked for.
  const { cameAt, isMouse } = currentTouch();
  const leftAt = timeOf(nativeEvent);
  // Every hand is slower on a mouse.
  if (!isMouse && leftAt - cameAt < HOLD_MS) taps = [...taps, Math.min(leftAt - cameAt, MOST_MS)].slice(-FEW);
  const gap = cameAt - last.leftAt;
  const isSecond = gap > 0 && gap < last.gapMs && Math.hypot(last.x - x, last.y - y) < ONE_PLACE;
  // A slow hand that taps on and on is heard every other time.
  last = { x, y, leftAt, gapMs: !isSecond && isSlowHand() ? SLOW_GAP_MS : GAP_MS };
  if (!quick) stayDeaf(leftAt + last.gapMs - performance.now());
  return isSecond;
}

function stayDeaf(forMs: number) {
  if (forMs <= 0) return;
  deafX.value = last.x;
  deafY.value = last.y;
  // What the tap asks for may keep the script busy, so the UI thread ends this in time. `Never`: with animations off it
  // would end at once.
  const go = withTiming(FAR_OFF, { duration: 0, reduceMotion: ReduceMotion.Never });
  deafX.value = withDelay(forMs, go, ReduceMotion.Never);
}

/**
 * Lies over everything in its window, and for a moment over the place of a tap: what is there next may be a card, a text
 * field or a window that doesn't ask `once`.
 */
export function DeafPlace() {
  const place = useAnimatedStyle(() => ({ transform: [{ translateX: deafX.value }, { translateY: deafY.value }] }));
  return (
    <Animated.View
      collapsable={false}
      {...LEAVES_FOCUS}
      onStartShouldSetResponder={() => true}
      // A browser presses what lies under the finger when it leaves.
      onResponderGrant={() => stayDeaf(HOLD_MS)}
      // The third of three hasty taps isn't meant either.
      onResponderRelease={(tap) => void noteTap(tap)}
      style={[styles.deaf, place]}
    />
  );
}

/**
 * For a choice that comes up under the finger: what it gives back tells whether a press still belongs to the tap that brought
 * it. It means none of what has just appeared. Where the same buttons stay and mean something else, `choice` says what.
 */
export function useOpeningTap(choice?: string): () => boolean {
  // A busy phone tells of the press only when the choice stands.
  const openedAt = useRef(Number.POSITIVE_INFINITY);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each choice opens anew
  useLayoutEffect(() => {
    openedAt.current = performance.now();
  }, [choice]);
  return useCallback(() => isOpeningTap(openedAt.current), []);
}

/** Whether a press of this moment was meant for what lay under the finger before that time: half a tap more than a second one. */
export function isOpeningTap(openedAt: number): boolean {
  if (performance.now() - openedAt >= doubleTapMs() + 100) return false;
  // It is left out, so the next one is a first one again.
  if (last.gapMs > GAP_MS) {
    last.gapMs = GAP_MS;
    stayDeaf(last.leftAt + GAP_MS - performance.now());
  }
  return true;
}

const styles = StyleSheet.create({
  deaf: {
    position: 'absolute',
    top: -ONE_PLACE,
    left: -ONE_PLACE,
    width: 2 * ONE_PLACE,
    height: 2 * ONE_PLACE,
    backgroundColor: FINGER_PROOF.backgroundColor,
  },
});
