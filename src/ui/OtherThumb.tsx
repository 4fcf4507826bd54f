import { createContext, useContext, useMemo } from 'react';
import { type GestureResponderEvent, Pressable, type PressableProps } from 'react-native';
import { Gesture, GestureDetector, PointerType, type TouchData } from 'react-native-gesture-handler';
import Animated, { type AnimatedProps } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { currentTouch, isCarrying, noteFinger, pressAt, timeAt } from './fingers';
import { type ButtonProps, Pressable as PlainButton } from './Pressable';
import { hasPlace, type OnPress, UNSEEN_MS, useOnce } from './SecondTap';
import { useLatest } from './useLatest';

// While one finger is down, neither a phone nor a browser tells a button of the second. But players hold the phone in both
// hands: one thumb rests on the table or holds the microphone, and the other one plays. Gestures hear of every finger.

/** Follows the finger that holds a view, also beside others. */
export function useHeld(hitSlop: number, down: () => void, up: () => void) {
  const calls = useLatest({ down, up });
  return useMemo(() => {
    const tellDown = () => calls.current.down();
    const tellUp = () => calls.current.up();
    return Gesture.Manual()
      .hitSlop(hitSlop)
      .onTouchesDown(({ numberOfTouches }) => {
        if (numberOfTouches === 1) scheduleOnRN(tellDown);
      })
      .onTouchesUp(({ numberOfTouches }, manager) => {
        if (numberOfTouches === 0) manager.end();
      })
      .onFinalize(() => scheduleOnRN(tellUp));
  }, [hitSlop, calls]);
}

/** How far a tap may stray. */
const SLIP = 24;
/** To gestures in a browser a key is a finger, too. The button itself tells of it. */
const { KEY } = PointerType;

/**
 * Hears the taps beside another finger, none of them longer than `longest`. `press` is for all other ones: together they
 * count each tap once.
 */
export function useOtherThumb(onTap: OnPress | null | undefined, longest = Number.POSITIVE_INFINITY) {
  const tap = useLatest(onTap);
  return useMemo(() => {
    let start: { x: number; y: number; at: number; touch: number } | null = null;
    /** The touch in which a tap was heard beside another finger. */
    let heardIn = -1;
    /** The finger that came down here last was heard so. */
    let isHeard = false;
    /** The last tap of which the button itself told. */
    let told = { touch: -1, at: Number.NEGATIVE_INFINITY };
    const down = (x: number, y: number, isMeant: boolean, date: number) => {
      const at = timeAt(date);
      noteFinger(at);
      // What could not be tapped yet wasn't meant either.
      start = isMeant && tap.current ? { x, y, at, touch: currentTouch().touch } : null;
      isHeard = false;
    };
    const up = ({ x, y, absoluteX: pageX, absoluteY: pageY }: TouchData, date: number) => {
      const from = start;
      start = null;
      if (!from || Math.hypot(x - from.x, y - from.y) > SLIP || timeAt(date) - from.at > longest) return;
      const { touch, isAlone } = currentTouch();
      // Only the first finger begins a new touch. When its view is gone, a phone tells nobody of the others.
      if (isAlone && touch !== from.touch) return;
      if (touch === told.touch && performance.now() - told.at < UNSEEN_MS) return;
      heardIn = touch;
      isHeard = true;
      tap.current?.(pressAt(pageX, pageY, date));
    };
    /**
     * The button takes its finger for one that is still down until the others have left too. A busy phone tells of a whole
     * touch only when its tap has been heard.
     */
    const hasLeft = () => isHeard || heardIn === currentTouch().touch;
    const press: OnPress = (event) => {
      // No finger, so nobody else has heard of it.
      if (!hasPlace(event)) return tap.current?.(event);
      if (hasLeft()) return;
      // A busy phone tells of the same tap for the second time only when it has done what the first time asked for.
      const done = { touch: currentTouch().touch, at: Number.POSITIVE_INFINITY };
      told = done;
      setTimeout(() => {
        done.at = performance.now();
      }, 0);
      tap.current?.(event);
    };
    const gesture = Gesture.Manual()
      .onTouchesDown(({ changedTouches: [{ x, y }], pointerType }) =>
        scheduleOnRN(down, x, y, pointerType !== KEY && !isCarrying.value, Date.now()),
      )
      .onTouchesUp(({ changedTouches: [touch] }, manager) => {
        scheduleOnRN(up, touch, Date.now());
        manager.end();
      });
    return { gesture, press, hasLeft };
  }, [tap, longest]);
}

interface OtherThumbButtonProps extends ButtonProps {
  /** What a browser still does itself with a finger that comes down here: it scrolls only where it is told so. */
  touchAction?: 'pan-y' | 'manipulation';
}

/** A button that can be pressed while another finger rests on the table or holds the microphone. */
export function OtherThumbButton(props: OtherThumbButtonProps) {
  const { onPress, quick, onLongPress, touchAction, as: Button = Pressable, ...button } = props;
  const tap = useOnce(onPress, props);
  const { gesture, press, hasLeft } = useOtherThumb(button.disabled ? null : tap, button.delayLongPress ?? undefined);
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

/** Around a table and its waiting room: thumbs rest there. */
export const ThumbsRest = createContext(false);

type MovingButtonProps = AnimatedProps<PressableProps> & Pick<ButtonProps, 'onPress' | 'quick'>;

/** What the app's moving buttons are made of. Where no thumb rests, hearing the other one would only cost time. */
export function MovingButton(props: MovingButtonProps) {
  const button = { ...(props as ButtonProps), as: MovingPressable };
  return useContext(ThumbsRest) ? (
    <OtherThumbButton {...button} touchAction="manipulation" />
  ) : (
    <PlainButton {...button} />
  );
}

/** For places of the table on which a thumb also rests: when it leaves after so long, it taps nothing there. */
export const THUMBS_REST_HERE = { delayLongPress: 1200, onLongPress: () => {} };

/** What lies around a sheet: a tap there closes it, a thumb that has rested there and leaves does not. */
export const SheetBackdrop = (props: MovingButtonProps) => (
  <MovingButton accessibilityLabel="Kapat" {...THUMBS_REST_HERE} {...props} />
);
