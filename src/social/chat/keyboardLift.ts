import { useCallback, useEffect, useRef, useState } from 'react';
import { Dimensions, useWindowDimensions } from 'react-native';
import { onKeyboard } from '../../platform/keyboard';

/** Up to this size, a lift is a measurement error. */
const LEAST_LIFT = 12;
/** Milliseconds after which to measure again: some phones shrink the window only after showing the keyboard. */
const LOOK_AGAIN_MS = [60, 200];

/**
 * Returns how far the composer has to rise for the keyboard: the keyboard's height minus what the window has already
 * shrunk by. `closed` and `current` are the screen's heights without the keyboard and now.
 */
export function keyboardLift(keyboard: number, closed: number, current: number): number {
  const shrunk = closed > 0 && current > 0 ? Math.max(0, closed - current) : 0;
  const lift = Math.round(keyboard - shrunk);
  return lift > LEAST_LIFT ? lift : 0;
}

/**
 * Tracks the keyboard for a screen that fills the window. Rotating the phone or splitting the window changes the height
 * without the keyboard, so this stores the difference between the screen and the window instead.
 */
export function useKeyboardLift(onShown: () => void) {
  const { height: windowHeight } = useWindowDimensions();
  const [state, setState] = useState({ lift: 0, isOpen: false, room: windowHeight });
  const seen = useRef({ top: undefined as number | undefined, height: 0, beyond: 0 }).current;
  const shown = useRef(onShown);
  shown.current = onShown;

  const apply = useCallback(() => {
    const { height: window } = Dimensions.get('window');
    const isOpen = seen.top !== undefined;
    if (!isOpen && seen.height > 0) seen.beyond = seen.height - window;
    const closed = seen.height > 0 ? window + seen.beyond : 0;
    const keyboard = Math.max(0, Math.round((closed || window) - (seen.top ?? Number.POSITIVE_INFINITY)));
    const lift = isOpen ? keyboardLift(keyboard, closed, seen.height) : 0;
    const room = (seen.height || window) - lift;
    setState((before) =>
      before.lift === lift && before.isOpen === isOpen && before.room === room ? before : { lift, isOpen, room },
    );
  }, [seen]);

  const onRootHeight = useCallback(
    (height: number) => {
      seen.height = Math.round(height);
      apply();
    },
    [seen, apply],
  );

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new window height needs a new lift
  useEffect(apply, [apply, windowHeight]);

  useEffect(() => {
    let timers: ReturnType<typeof setTimeout>[] = [];
    const forget = () => {
      for (const timer of timers) clearTimeout(timer);
      timers = [];
    };
    const end = onKeyboard((top) => {
      forget();
      seen.top = top;
      apply();
      if (top !== undefined) {
        timers = LOOK_AGAIN_MS.map((wait) => setTimeout(apply, wait));
        timers.push(setTimeout(() => shown.current(), 80));
      }
    });
    return () => {
      forget();
      end();
    };
  }, [seen, apply]);

  return { ...state, onRootHeight };
}
