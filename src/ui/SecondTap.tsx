import { Children, isValidElement, type ReactNode, useCallback, useId, useLayoutEffect, useRef } from 'react';
import { type GestureResponderEvent, StyleSheet } from 'react-native';
import Animated, { makeMutable, ReduceMotion, useAnimatedStyle, withDelay, withTiming } from 'react-native-reanimated';
import { currentTouch, FINGER_PROOF, timeOf } from './fingers';
import { LEAVES_FOCUS } from './keyboard';
import type { ButtonProps } from './Pressable';
import { onNewFront } from './useScreenFocus';

// Many players tap twice and mean one tap, but by then the first tap may have put something else under the finger. So the
// second of two taps in one place counts only if the player can have seen what it meets.

/** Shortest pause between two taps that both count, if they meet the same button in the same state. */
const SAME_MS = 220;
/** The same if the second tap meets anything else. Nobody notices a change sooner. */
export const UNSEEN_MS = 480;
/** Two taps in one place are at most this far apart. */
const ONE_PLACE = 24;

export type OnPress = (press: GestureResponderEvent) => void;

/** The last tap: where and when it ended, the button it met, and the pause after which a tap there may meet anything. */
let last = { x: 0, y: 0, leftAt: Number.NEGATIVE_INFINITY, button: '', state: '', waitMs: SAME_MS };

/** Keys and screen readers have none. A browser names one all the same, but there their clicks count as none. */
export const hasPlace = (press?: GestureResponderEvent): boolean =>
  press?.nativeEvent?.pageX !== undefined && (press.nativeEvent as { detail?: number }).detail !== 0;

/** Returns a press handler that ignores the second of two taps in one place, unless the button is `quick`. */
export function useOnce(onPress: OnPress | null | undefined, button: ButtonProps): OnPress | undefined {
  const id = useId();
  useLayoutEffect(
    () => () => {
      if (last.button === id) coverNew();
    },
    [id],
  );
  if (!onPress) return undefined;
  return (press) => {
    if (!hasPlace(press)) return onPress(press);
    if (!isSecondTap(press, id, stateOf(button), button.quick)) onPress(press);
  };
}

/** What a button says and whether it is on. After a comma, a label only adds details, which may change at any time. */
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

/** What lies far to the left is neither touched nor makes a page wider. */
const FAR_OFF = -100_000;
const deafX = makeMutable(FAR_OFF);
const deafY = makeMutable(0);

/** Records a tap, and returns whether it is the second of two that mean one. */
function isSecondTap({ nativeEvent }: GestureResponderEvent, button = '', state = '', quick = false): boolean {
  const { pageX: x, pageY: y } = nativeEvent;
  // The touches' own times: a busy phone reports both taps only after it has handled the first one.
  const { cameAt, isMouse } = currentTouch();
  const gap = cameAt - last.leftAt;
  const isSame = isMouse || (button === last.button && state === last.state);
  const isHasty = gap > 0 && gap < (isSame ? SAME_MS : last.waitMs);
  const isSecond = !quick && isHasty && Math.hypot(last.x - x, last.y - y) < ONE_PLACE;
  // After an ignored tap, a player who taps again has seen what is there.
  const waitMs = isMouse || isSecond ? SAME_MS : UNSEEN_MS;
  const tap = { x, y, leftAt: timeOf(nativeEvent), button, state: '', waitMs };
  last = tap;
  // Until the app has rendered what this tap changes, the button may only look the same.
  setTimeout(() => {
    tap.state = state;
  }, 0);
  if (!quick) stayDeaf(tap.leftAt + SAME_MS);
  return isSecond;
}

/** Covers the place of the last tap until this time. */
function stayDeaf(until: number) {
  const forMs = until - performance.now();
  if (forMs <= 0) return;
  deafX.value = last.x;
  deafY.value = last.y;
  // The tap may keep the JS thread busy, so the UI thread ends this in time. `Never`: with animations off it would end at
  // once.
  const go = withTiming(FAR_OFF, { duration: 0, reduceMotion: ReduceMotion.Never });
  deafX.value = withDelay(forMs, go, ReduceMotion.Never);
}

/** Called if the tapped button is gone or covered: whatever is in its place now is new, be it a text field or a card. */
const coverNew = () => stayDeaf(last.leftAt + last.waitMs);
onNewFront(coverNew, undefined);

/**
 * For a moment it covers the place of a tap, above everything in its window: what is there next may be a card, a text field
 * or anything else that isn't a button.
 */
export function DeafPlace() {
  const place = useAnimatedStyle(() => ({ transform: [{ translateX: deafX.value }, { translateY: deafY.value }] }));
  return (
    <Animated.View
      collapsable={false}
      {...LEAVES_FOCUS}
      onStartShouldSetResponder={() => true}
      // A browser presses what lies under the finger when it leaves.
      onResponderGrant={() => stayDeaf(performance.now() + UNSEEN_MS)}
      // The third of three hasty taps isn't meant either.
      onResponderRelease={(tap) => void isSecondTap(tap)}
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

/** Whether a press of this moment was meant for what was there before that time. */
export const isOpeningTap = (openedAt: number): boolean => performance.now() - openedAt < UNSEEN_MS;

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
