import { Children, isValidElement, type ReactNode, useCallback, useId, useLayoutEffect, useRef } from 'react';
import { type GestureResponderEvent, StyleSheet } from 'react-native';
import Animated, { makeMutable, ReduceMotion, useAnimatedStyle, withDelay, withTiming } from 'react-native-reanimated';
import { currentTouch, FINGER_PROOF, timeOf } from './fingers';
import { KEEPS_FOCUS } from './keyboard';
import type { ButtonProps } from './Pressable';
import { onScreenSwitch } from './useScreenFocus';

// Many players tap twice when they mean one tap. By the second tap, the first one may already have put something else
// under the finger. So the second of two taps in one place counts only if the player has had time to see what it hits.

/** Minimum pause, in ms, between two taps on the same button in the same state for both to count. */
export const SAME_MS = 220;
/**
 * Minimum pause, in ms, for both taps to count if the second one hits anything else. Nobody notices a change sooner.
 */
export const REACTION_MS = 480;
/**
 * Taps at most this many points apart are in one place. On a small phone, the points of a Tavla board are only 27
 * apart.
 */
const MAX_TAP_DISTANCE = 16;

export type OnPress = (press: GestureResponderEvent) => void;

/**
 * The last tap: where and when it ended, the button it hit and that button's state, and the pause after which the next
 * tap in the same place counts whatever it hits.
 */
let lastTap = { x: 0, y: 0, leftAt: Number.NEGATIVE_INFINITY, button: '', state: '', waitMs: SAME_MS };

/**
 * Whether a press has a position. Those of keys and screen readers don't, although a browser reports one with a click
 * count of 0.
 */
export const hasPlace = (press?: GestureResponderEvent): boolean =>
  press?.nativeEvent?.pageX !== undefined && (press.nativeEvent as { detail?: number }).detail !== 0;

/** Returns a press handler that ignores the second of two taps in one place, unless the button is `quick`. */
export function useSingleTap(onPress: OnPress | null | undefined, button: ButtonProps): OnPress | undefined {
  const id = useId();
  useLayoutEffect(
    () => () => {
      if (lastTap.button === id) coverNew();
    },
    [id],
  );
  if (!onPress) return undefined;
  return (press) => {
    if (!hasPlace(press)) return onPress(press);
    // Don't record a quick button. In a gallery, each photo has its own, and unmounting the last photo's button mustn't
    // block the next tap, which is meant for the new one.
    const recordedId = button.quick ? undefined : id;
    if (!isSecondTap(press, recordedId, stateOf(button), button.quick)) onPress(press);
  };
}

/**
 * Returns a button's text and whether it is on. Anything after a comma in a label is only a detail, which may change at
 * any time.
 */
const stateOf = ({ accessibilityLabel, children, ...button }: ButtonProps & { 'aria-pressed'?: boolean }): string =>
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
  // Use the timestamps of the touches: a busy phone reports both taps only after it has handled the first one.
  const { cameAt, isMouse } = currentTouch();
  const gap = cameAt - lastTap.leftAt;
  const isSame = isMouse || (button === lastTap.button && state === lastTap.state);
  const isHasty = gap > 0 && gap < (isSame ? SAME_MS : lastTap.waitMs);
  const isNearLast = Math.hypot(lastTap.x - x, lastTap.y - y) < MAX_TAP_DISTANCE;
  const isSecond = !quick && isHasty && isNearLast;
  // After an ignored tap, a player who taps again has seen what is there.
  const waitMs = isMouse || isSecond ? SAME_MS : REACTION_MS;
  const tap = { x, y, leftAt: timeOf(nativeEvent), button, state: '', waitMs };
  lastTap = tap;
  // Set the state only after the app has rendered this tap's changes. Until then, the button still has its old state,
  // even if the tap is about to change it.
  setTimeout(() => {
    tap.state = state;
  }, 0);
  // The blocker may still be in the place of an earlier tap, because it can't leave in time while a browser's page is
  // stalled.
  if (!isNearLast) blockerX.value = OFFSCREEN_X;
  if (!quick) blockTaps(tap.leftAt + SAME_MS);
  return isSecond;
}

/** Blocks taps at the place of the last tap until this time. */
function blockTaps(until: number) {
  const forMs = until - performance.now();
  if (forMs <= 0) return;
  blockerX.value = lastTap.x;
  blockerY.value = lastTap.y;
  // The UI thread moves the blocker away on time, even if the tap keeps the JS thread busy. Without
  // `ReduceMotion.Never`, it would do so immediately if animations are off.
  const moveAway = withTiming(OFFSCREEN_X, { duration: 0, reduceMotion: ReduceMotion.Never });
  blockerX.value = withDelay(forMs, moveAway, ReduceMotion.Never);
}

/**
 * Blocks taps in the place of the last tap once the tapped button is unmounted or covered. Whatever is there now is new
 * to the player, even if it is a text field or a card.
 */
const coverNew = () => blockTaps(lastTap.leftAt + lastTap.waitMs);
onScreenSwitch(coverNew, undefined);

/**
 * An invisible view that covers the place of a tap for a moment, above everything else in its window. What appears
 * there may be a card, a text field or anything else that isn't a button.
 */
export function DoubleTapBlocker() {
  const position = useAnimatedStyle(() => ({
    transform: [{ translateX: blockerX.value }, { translateY: blockerY.value }],
  }));
  return (
    <Animated.View
      collapsable={false}
      {...KEEPS_FOCUS}
      onStartShouldSetResponder={() => true}
      // A browser clicks whatever is under the finger when it lifts, so the blocker stays a little longer.
      onResponderGrant={() => blockTaps(performance.now() + REACTION_MS)}
      // Record this tap, since the third of three quick taps isn't intentional either.
      onResponderRelease={(tap) => void isSecondTap(tap)}
      style={[styles.blocker, position]}
    />
  );
}

/**
 * For a choice that opens under the finger. Returns a function that checks whether a press still belongs to the tap
 * that opened the choice, and so isn't meant for it. Pass another `choice` whenever the same buttons get a new meaning.
 */
export function useOpeningTap(choice?: string): () => boolean {
  // The wait starts after the first render, since a busy phone reports the press only then.
  const openedAt = useRef(Number.POSITIVE_INFINITY);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each choice restarts the wait
  useLayoutEffect(() => {
    openedAt.current = performance.now();
  }, [choice]);
  return useCallback(() => isOpeningTap(openedAt.current), []);
}

/** Whether a press at this moment was meant for what was there before `openedAt`. */
export const isOpeningTap = (openedAt: number): boolean => performance.now() - openedAt < REACTION_MS;

const styles = StyleSheet.create({
  blocker: {
    position: 'absolute',
    top: -MAX_TAP_DISTANCE,
    left: -MAX_TAP_DISTANCE,
    width: 2 * MAX_TAP_DISTANCE,
    height: 2 * MAX_TAP_DISTANCE,
    backgroundColor: FINGER_PROOF.backgroundColor,
  },
});
