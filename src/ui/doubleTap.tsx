import { Children, isValidElement, type ReactNode, useCallback, useId, useLayoutEffect, useRef } from 'react';
import { type GestureResponderEvent, StyleSheet } from 'react-native';
import Animated, { makeMutable, ReduceMotion, useAnimatedStyle, withDelay, withTiming } from 'react-native-reanimated';
import { eventTimeOf, getLatestTouch, TOUCH_BLOCKING_STYLE } from './fingers';
import { KEEP_FIELD_FOCUS } from './keyboard';
import type { AppPressableProps } from './Pressable';
import { onScreenSwitch } from './screenFocus';

// Many players tap twice when they mean one tap. By the second tap, the first one may already have put something else
// under the finger. So buttons that aren't `quick` ignore the second of two taps in one place if the player can't have
// seen yet what it hits.

/**
 * Milliseconds for which a button that isn't `quick` ignores a second tap in the same place, even if the button hasn't
 * changed.
 */
export const MIN_TAP_INTERVAL_MS = 220;
/**
 * Milliseconds that a player needs to notice that the button under the finger has changed its state, or that another
 * button is there now. A second tap that comes sooner is meant for what was there before.
 */
export const EARLY_TAP_MS = 480;
/**
 * Two taps are in the same place if they are less than this many points apart. On a Tavla board, taps on neighbouring
 * triangles must count separately, although these are less than 30 points apart on small phones.
 */
const MAX_TAP_DISTANCE = 16;

export type OnPress = (press: GestureResponderEvent) => void;

/**
 * The last tap: its position, the time when the finger lifted, and the button's id and state if they are recorded.
 * After `waitMs` milliseconds, the next tap in the same place counts even if it hits something else.
 */
let lastTap = { x: 0, y: 0, leftAt: Number.NEGATIVE_INFINITY, button: '', state: '', waitMs: MIN_TAP_INTERVAL_MS };

/**
 * Whether a press was made at a position on the screen, by a finger or a mouse. Presses by keys and screen readers have
 * no position. For those, a browser reports a meaningless one with a click count of 0.
 */
export const isTouchOrMousePress = (press?: GestureResponderEvent): boolean =>
  press?.nativeEvent?.pageX !== undefined && (press.nativeEvent as { detail?: number }).detail !== 0;

/** Returns a press handler that ignores the second tap of an accidental double tap, unless the button is `quick`. */
export function useSingleTap(onPress: OnPress | null | undefined, button: AppPressableProps): OnPress | undefined {
  const id = useId();
  useLayoutEffect(
    () => () => {
      if (lastTap.button === id) blockNewContent();
    },
    [id],
  );
  if (!onPress) return undefined;
  return (press) => {
    if (!isTouchOrMousePress(press)) return onPress(press);
    // Don't record which quick button was tapped. In a gallery, each photo has a button of its own, which disappears
    // together with the photo. If a recorded button disappears, its place is blocked for a moment. A quick tap that is
    // meant for the next photo would then be lost.
    const recordedId = button.quick ? undefined : id;
    if (!isSecondTap(press, recordedId, stateOf(button), button.quick)) onPress(press);
  };
}

/**
 * Returns what a button shows: its text and whether it is on. Leaves out anything after the first comma of its label,
 * because details there may change at any time.
 */
const stateOf = ({
  accessibilityLabel,
  children,
  ...button
}: AppPressableProps & { 'aria-pressed'?: boolean }): string =>
  [
    accessibilityLabel?.split(',')[0] ?? textIn(children as ReactNode),
    button['aria-checked'],
    button['aria-selected'],
    button['aria-pressed'],
    button['aria-expanded'],
  ].join();

const textIn = (content: ReactNode): string =>
  Children.toArray(content)
    .map((part) => (isValidElement<{ children?: ReactNode }>(part) ? textIn(part.props.children) : part))
    .join('');

/** A view this far to the left can't be touched and doesn't make the page wider. */
const OFFSCREEN_X = -100_000;
const blockerX = makeMutable(OFFSCREEN_X);
const blockerY = makeMutable(0);

/** Records a tap, and returns whether it is the second tap of an accidental double tap. */
function isSecondTap({ nativeEvent }: GestureResponderEvent, button = '', state = '', quick = false): boolean {
  const { pageX: x, pageY: y } = nativeEvent;
  // Measure from the end of the last tap to the start of this one, using the times of the touches themselves. A busy
  // phone may report them much later.
  const { cameAt, isMouse } = getLatestTouch();
  const gap = cameAt - lastTap.leftAt;
  const isSame = isMouse || (button === lastTap.button && state === lastTap.state);
  const isHasty = gap > 0 && gap < (isSame ? MIN_TAP_INTERVAL_MS : lastTap.waitMs);
  const isNearLast = Math.hypot(lastTap.x - x, lastTap.y - y) < MAX_TAP_DISTANCE;
  const isSecond = !quick && isHasty && isNearLast;
  // After an ignored tap, a short pause is enough: a player who taps yet again has seen what is there.
  const waitMs = isMouse || isSecond ? MIN_TAP_INTERVAL_MS : EARLY_TAP_MS;
  const tap = { x, y, leftAt: eventTimeOf(nativeEvent), button, state: '', waitMs };
  lastTap = tap;
  // Record the button's state only after the app has rendered this tap's changes. If the next tap is reported before
  // that, the button still looks the same, although it may be about to change. Without a recorded state, that tap is
  // treated as if the button had changed.
  setTimeout(() => {
    tap.state = state;
  }, 0);
  // Remove the blocker from the place of an earlier tap. It may still be there, for example because a browser's page
  // was stalled and couldn't move it away on time.
  if (!isNearLast) blockerX.value = OFFSCREEN_X;
  if (!quick) blockTaps(tap.leftAt + MIN_TAP_INTERVAL_MS);
  return isSecond;
}

/** Blocks taps at the place of the last tap until this time. */
function blockTaps(until: number) {
  const forMs = until - performance.now();
  if (forMs <= 0) return;
  blockerX.value = lastTap.x;
  blockerY.value = lastTap.y;
  // On a phone, the UI thread moves the blocker away on time, even if the tap keeps the JS thread busy. Without
  // `ReduceMotion.Never`, the blocker would move away immediately if animations are off.
  const moveAway = withTiming(OFFSCREEN_X, { duration: 0, reduceMotion: ReduceMotion.Never });
  blockerX.value = withDelay(forMs, moveAway, ReduceMotion.Never);
}

/**
 * Blocks the place of the last tap until the player has had time to see what is there now. Called when the button
 * recorded in `lastTap` is unmounted, and when another screen comes to the front.
 */
const blockNewContent = () => blockTaps(lastTap.leftAt + lastTap.waitMs);
onScreenSwitch(blockNewContent, undefined);

/**
 * An invisible view that covers the place of a tap for a moment, above everything else in its window. Buttons ignore
 * accidental second taps themselves, but the first tap may also put a card or a text field there.
 */
export function DoubleTapBlocker() {
  const position = useAnimatedStyle(() => ({
    transform: [{ translateX: blockerX.value }, { translateY: blockerY.value }],
  }));
  return (
    <Animated.View
      collapsable={false}
      {...KEEP_FIELD_FOCUS}
      onStartShouldSetResponder={() => true}
      // A browser clicks whatever is under the finger when it lifts, so the blocker stays a little longer.
      onResponderGrant={() => blockTaps(performance.now() + EARLY_TAP_MS)}
      // Record this tap, since the third of three quick taps isn't intentional either.
      onResponderRelease={(tap) => void isSecondTap(tap)}
      style={[styles.blocker, position]}
    />
  );
}

/**
 * For buttons that appear or change under the finger. Returns a function that checks whether a press comes too soon to
 * be meant for them. Pass another `choice` whenever the same buttons get a new meaning.
 */
export function useEarlyTapCheck(choice?: string): () => boolean {
  // Start the wait only after the first render. If rendering takes long, taps that the player makes meanwhile are
  // reported only afterwards.
  const openedAt = useRef(Number.POSITIVE_INFINITY);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each choice restarts the wait
  useLayoutEffect(() => {
    openedAt.current = performance.now();
  }, [choice]);
  return useCallback(() => isEarlyTap(openedAt.current), []);
}

/** Whether a press now comes so soon after `openedAt` that it was meant for what was there before. */
export const isEarlyTap = (openedAt: number): boolean => performance.now() - openedAt < EARLY_TAP_MS;

const styles = StyleSheet.create({
  blocker: {
    position: 'absolute',
    top: -MAX_TAP_DISTANCE,
    left: -MAX_TAP_DISTANCE,
    width: 2 * MAX_TAP_DISTANCE,
    height: 2 * MAX_TAP_DISTANCE,
    backgroundColor: TOUCH_BLOCKING_STYLE.backgroundColor,
  },
});
