/*
 * Turns `started` and `leaving` into lists of CSS styles: transitions carry the entrance and the
 * exit, keyframes the breathing light and the wave of the dots. A timer reports the end of the
 * exit. `clock` is only a boolean here, which fits the `moves` parameter of `useDotMotion`. With
 * reduced motion, the loops stay off and the exit isn't waited for.
 */
import { useEffect } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';

// The browser moves it by itself: the script is busy starting the app, and would have to stop for each frame.

export const Moving = View;

const EXIT_MS = 340;
/**
 * Control points at thirds make time run evenly, which gives 1 - (1 - t)²: halfway through, 75% of
 * the way is done.
 */
const OUT_QUAD = 'cubic-bezier(0.333, 0.667, 0.667, 1)';

export function useSplashMotion(started: boolean, leaving: boolean, onHidden: () => void) {
  const still = useReducedMotion();

  useEffect(() => {
    if (!leaving) return;
    // The transitions use `EXIT_MS` too, so the timer fires when the layer has faded. A new
    // `onHidden` function during the exit restarts the wait.
    const timer = setTimeout(onHidden, still ? 0 : EXIT_MS);
    return () => clearTimeout(timer);
  }, [leaving, still, onHidden]);

  const moves = started && !still;
  // Later styles win, so those for `leaving` must come after `shown`.
  return {
    clock: moves,
    layer: [styles.exit, leaving && styles.gone],
    halo: [styles.halo, started && styles.shown, leaving && styles.grown],
    light: moves ? styles.breathing : styles.resting,
    logo: [styles.exit, leaving && styles.larger],
    dots: [styles.dots, started && styles.shown, leaving && styles.dotsGone],
  };
}

export function useDotMotion(place: number, moves: boolean) {
  // A negative delay starts the wave partway through: place 1 gets -902 ms and begins 82% into its
  // cycle.
  return moves ? [styles.wave, { animationDelay: `${-WAVE_MS * (1 - 0.18 * place)}ms` } as ViewStyle] : styles.low;
}

const WAVE_MS = 1100;
const WAVE_STEPS = 8;

/** Each dot rises during half of the wave and rests during the other. */
const WAVE = Object.fromEntries(
  Array.from({ length: WAVE_STEPS / 2 + 1 }, (_, step) => {
    // Steps 0 to 4 cover 0% to 50% of the wave. Step 2, at 25%, is the peak: opacity 1, raised by
    // 5 px.
    const bump = Math.sin((2 * Math.PI * step) / WAVE_STEPS);
    return [`${(100 * step) / WAVE_STEPS}%`, { opacity: 0.35 + 0.65 * bump, transform: `translateY(${-5 * bump}px)` }];
  }),
);

const moving = (style: object) => style as ViewStyle;

const styles = {
  exit: moving({
    transitionProperty: 'opacity, transform',
    transitionDuration: `${EXIT_MS}ms`,
    transitionTimingFunction: OUT_QUAD,
  }),
  gone: { opacity: 0 },
  larger: { transform: [{ scale: 1.1 }] },
  halo: moving({
    opacity: 0,
    transitionProperty: 'opacity, transform',
    transitionDuration: `700ms, ${EXIT_MS}ms`,
    transitionTimingFunction: OUT_QUAD,
  }),
  shown: { opacity: 1 },
  grown: { transform: [{ scale: 1.25 }] },
  resting: { opacity: 0.75, transform: [{ scale: 0.92 }] },
  dots: moving({
    opacity: 0,
    transitionProperty: 'opacity',
    transitionDelay: '450ms',
    transitionDuration: '300ms',
    transitionTimingFunction: 'ease-in-out',
  }),
  dotsGone: moving({ opacity: 0, transitionDelay: '0ms', transitionDuration: '100ms' }),
  low: { opacity: 0.35 },
  ...StyleSheet.create({
    breathing: moving({
      animationKeyframes: {
        from: { opacity: 0.75, transform: 'scale(0.92)' },
        to: { opacity: 1, transform: 'scale(1.02)' },
      },
      animationDuration: '1300ms',
      animationTimingFunction: 'cubic-bezier(0.37, 0, 0.63, 1)',
      animationDirection: 'alternate',
      animationIterationCount: 'infinite',
    }),
    wave: moving({
      animationKeyframes: { ...WAVE, to: { opacity: 0.35, transform: 'translateY(0px)' } },
      animationDuration: `${WAVE_MS}ms`,
      animationTimingFunction: 'linear',
      animationIterationCount: 'infinite',
    }),
  }),
};
