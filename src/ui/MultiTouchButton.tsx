import { createContext, useContext, useMemo } from 'react';
import { type GestureResponderEvent, Pressable, type PressableProps } from 'react-native';
import { Gesture, GestureDetector, PointerType, type TouchData } from 'react-native-gesture-handler';
import Animated, { type AnimatedProps } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { EARLY_TAP_MS, isTouchOrMousePress, type OnPress, useSingleTap } from './doubleTap';
import { createPressEvent, dateToTouchEventTime, getLatestTouch, isFingerCarrying, noteTouch } from './fingers';
import { type AppPressableProps, Pressable as PlainButton } from './Pressable';
import { useLatest } from './useLatest';

// While one finger is down, neither Android nor a browser reports that a second one taps a button. But players hold the
// phone in both hands: one thumb rests on the table or holds the microphone button while the other one plays. So these
// buttons also use gestures, which receive every finger.

/**
 * Returns a gesture that calls `down` when the first finger comes down on a view, even if other fingers are elsewhere
 * on the screen. It calls `up` when the last finger on the view has lifted, or when the touch is cancelled.
 */
export function useTouchDownUpGesture(hitSlop: number, down: () => void, up: () => void) {
  const latest = useLatest({ down, up });
  return useMemo(() => {
    const callDown = () => latest.current.down();
    const callUp = () => latest.current.up();
    return Gesture.Manual()
      .hitSlop(hitSlop)
      .onTouchesDown(({ numberOfTouches }) => {
        if (numberOfTouches === 1) scheduleOnRN(callDown);
      })
      .onTouchesUp(({ numberOfTouches }, manager) => {
        if (numberOfTouches === 0) manager.end();
      })
      .onFinalize(() => scheduleOnRN(callUp));
  }, [hitSlop, latest]);
}

/** Maximum distance, in points, between the start and the end of a tap that the gesture below counts. */
const MAX_SLIP = 24;
/**
 * In a browser, gestures also receive key presses, as if keys were fingers. The gesture below ignores them, since the
 * button itself handles keys.
 */
const { KEY } = PointerType;

/**
 * Returns a gesture and a `press` handler for a button. Together they count each tap once. The gesture counts taps that
 * the button may never receive, such as those made while another finger is on the screen. It ignores taps that are
 * longer than `maxMs`. The `press` handler counts all other taps that the button reports.
 */
export function useMultiTouchPress(onTap: OnPress | null | undefined, maxMs = Number.POSITIVE_INFINITY) {
  const tap = useLatest(onTap);
  return useMemo(() => {
    let start: { x: number; y: number; at: number; touch: number } | null = null;
    /** The number of the touch in which the gesture last counted a tap. See `getLatestTouch`. */
    let countedTouch = -1;
    /** Whether the gesture has counted a tap by the last finger that came down on the button. */
    let isCounted = false;
    /** The last tap that was counted because the button itself reported it. */
    let lastReport = { touch: -1, at: Number.NEGATIVE_INFINITY };
    const down = (x: number, y: number, canTap: boolean, date: number) => {
      const at = dateToTouchEventTime(date);
      noteTouch(at);
      // A touch that begins while the button is disabled isn't meant for it.
      start = canTap && tap.current ? { x, y, at, touch: getLatestTouch().touch } : null;
      isCounted = false;
    };
    const up = ({ x, y, absoluteX: pageX, absoluteY: pageY }: TouchData, date: number) => {
      const from = start;
      start = null;
      if (!from || Math.hypot(x - from.x, y - from.y) > MAX_SLIP || dateToTouchEventTime(date) - from.at > maxMs)
        return;
      const { touch, isAlone } = getLatestTouch();
      // If a new touch has begun since `down` was called, and it has only one finger, that finger has just tapped. The
      // button itself will report this tap, so don't count it here. Otherwise, there may be another finger, and the
      // button may never report the tap, so count it. `isAlone` can't rule out another finger: if the view under the
      // first one is gone, Android doesn't report the others.
      if (isAlone && touch !== from.touch) return;
      if (touch === lastReport.touch && performance.now() - lastReport.at < EARLY_TAP_MS) return;
      countedTouch = touch;
      isCounted = true;
      tap.current?.(createPressEvent(pageX, pageY, date));
    };
    /**
     * Whether the gesture has already counted the tap that the button is reporting. The button reports a tap only when
     * all fingers have lifted. By then, another finger may have reset `isCounted`, so the number of the touch is
     * compared too. That number alone isn't enough: on a busy phone, the touch may get it only after the gesture has
     * counted the tap.
     */
    const hasLeft = () => isCounted || countedTouch === getLatestTouch().touch;
    const press: OnPress = (event) => {
      // The gesture doesn't count presses by keys and screen readers.
      if (!isTouchOrMousePress(event)) return tap.current?.(event);
      if (hasLeft()) return;
      // Remember this report, so that the gesture doesn't count the same tap again. A busy phone reports the tap to the
      // gesture only after the tap's handler has finished, so `EARLY_TAP_MS` is measured from that moment.
      const report = { touch: getLatestTouch().touch, at: Number.POSITIVE_INFINITY };
      lastReport = report;
      setTimeout(() => {
        report.at = performance.now();
      }, 0);
      tap.current?.(event);
    };
    const gesture = Gesture.Manual()
      .onTouchesDown(({ changedTouches: [{ x, y }], pointerType }) =>
        scheduleOnRN(down, x, y, pointerType !== KEY && !isFingerCarrying.value, Date.now()),
      )
      .onTouchesUp(({ changedTouches: [touch] }, manager) => {
        scheduleOnRN(up, touch, Date.now());
        manager.end();
      });
    return { gesture, press, hasLeft };
  }, [tap, maxMs]);
}

interface MultiTouchButtonProps extends AppPressableProps {
  /**
   * The CSS `touch-action` for fingers that come down on the button. A browser scrolls only if this value allows it.
   */
  touchAction?: 'pan-y' | 'manipulation';
}

/** A button that can be pressed while another finger rests on the table or holds the microphone button. */
export function MultiTouchButton(props: MultiTouchButtonProps) {
  const { onPress, quick, onLongPress, touchAction, as: Button = Pressable, ...button } = props;
  const tap = useSingleTap(onPress, props);
  const { gesture, press, hasLeft } = useMultiTouchPress(
    button.disabled ? null : tap,
    button.delayLongPress ?? undefined,
  );
  return (
    <GestureDetector gesture={gesture} touchAction={touchAction}>
      <Button
        android_disableSound
        {...button}
        onPress={press}
        onLongPress={onLongPress && ((event: GestureResponderEvent) => (hasLeft() ? undefined : onLongPress(event)))}
      />
    </GestureDetector>
  );
}

const MovingPressable = Animated.createAnimatedComponent(Pressable);

/** Whether thumbs may be resting on the screen, as they do at a table and in its lobby. */
export const MultiTouchContext = createContext(false);

type AnimatedButtonProps = AnimatedProps<PressableProps> & Pick<AppPressableProps, 'onPress' | 'quick'>;

/**
 * The base of the app's animated buttons. It supports a second finger only where thumbs may be resting, because the
 * gesture for that takes time to render.
 */
export function AnimatedButton(props: AnimatedButtonProps) {
  const button = { ...(props as AppPressableProps), as: MovingPressable };
  return useContext(MultiTouchContext) ? (
    <MultiTouchButton {...button} touchAction="manipulation" />
  ) : (
    <PlainButton {...button} />
  );
}

/** Props for buttons on which thumbs may also rest: after 1200 ms, a touch is a long press, which does nothing. */
export const IGNORE_LONG_PRESS_PROPS = { delayLongPress: 1200, onLongPress: () => {} };

/**
 * An area that reacts to a tap, for example by closing the sheet that it surrounds. It ignores long presses, as thumbs
 * may rest there.
 */
export const SheetBackdrop = (props: AnimatedButtonProps) => (
  <AnimatedButton accessibilityLabel="Kapat" {...IGNORE_LONG_PRESS_PROPS} {...props} />
);
