import { useCallback, useEffect, useRef, useState } from 'react';
import { Dimensions, useWindowDimensions } from 'react-native';
import { onKeyboardTopChange } from '../../platform/keyboard';

/** A lift of up to this many points counts as a measurement error and is ignored. */
const MAX_MEASUREMENT_ERROR = 12;
/** Milliseconds after which to measure again: some phones shrink the window only after showing the keyboard. */
const REMEASURE_MS = [60, 200];

/**
 * Returns how far the composer has to rise for the keyboard: the keyboard's height minus what the window has already
 * shrunk by. `closed` and `current` are the screen's heights without the keyboard and now.
 */
export function keyboardLift(keyboard: number, closed: number, current: number): number {
  const shrunk = closed > 0 && current > 0 ? Math.max(0, closed - current) : 0;
  const lift = Math.round(keyboard - shrunk);
  return lift > MAX_MEASUREMENT_ERROR ? lift : 0;
}

/**
 * Tracks the keyboard for a screen that fills the window. While the keyboard is closed, this notes how much the heights
 * of the screen and the window differ. With that difference, it can tell how tall the screen would be without the
 * keyboard, even after the player has rotated the phone or split the window.
 */
export function useKeyboardLift(onShown: () => void) {
  const { height: windowHeight } = useWindowDimensions();
  const [state, setState] = useState({ lift: 0, isOpen: false, room: windowHeight });
  const measured = useRef({ top: undefined as number | undefined, height: 0, beyond: 0 }).current;
  const latestOnShown = useRef(onShown);
  latestOnShown.current = onShown;

  const apply = useCallback(() => {
    const { height: window } = Dimensions.get('window');
    const isOpen = measured.top !== undefined;
    if (!isOpen && measured.height > 0) measured.beyond = measured.height - window;
    const closed = measured.height > 0 ? window + measured.beyond : 0;
    const keyboard = Math.max(0, Math.round((closed || window) - (measured.top ?? Number.POSITIVE_INFINITY)));
    const lift = isOpen ? keyboardLift(keyboard, closed, measured.height) : 0;
    const room = (measured.height || window) - lift;
    setState((before) =>
      before.lift === lift && before.isOpen === isOpen && before.room === room ? before : { lift, isOpen, room },
    );
  }, [measured]);

  const onRootHeight = useCallback(
    (height: number) => {
      measured.height = Math.round(height);
      apply();
    },
    [measured, apply],
  );

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new window height needs a new lift
  useEffect(apply, [apply, windowHeight]);

  useEffect(() => {
    let timers: ReturnType<typeof setTimeout>[] = [];
    const clearTimers = () => {
      for (const timer of timers) clearTimeout(timer);
      timers = [];
    };
    const unsubscribe = onKeyboardTopChange((top) => {
      clearTimers();
      measured.top = top;
      apply();
      if (top !== undefined) {
        timers = REMEASURE_MS.map((wait) => setTimeout(apply, wait));
        timers.push(setTimeout(() => latestOnShown.current(), 80));
      }
    });
    return () => {
      clearTimers();
      unsubscribe();
    };
  }, [measured, apply]);

  return { ...state, onRootHeight };
}
