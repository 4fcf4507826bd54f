/*
 * Wraps children in an animated view that fades them in while they rise and grow slightly. With
 * reduced decoration the animation styles are left out, so the children appear in place at once.
 */
import type { ReactNode } from 'react';
import Animated from 'react-native-reanimated';
import { animationDelayStyle, bakedAnimation, FILL_BACKWARDS_STYLE } from './bakedAnimation';
import { useDecorReduced } from './reducedMotion';
import { SKIP_OFFSCREEN } from './skipOffscreen';

const RISING = bakedAnimation(640, (t) => {
  // Like a spring: overshoots slightly, then settles.
  const progress = 1 - Math.exp(-6 * t) * Math.cos(5 * t);
  // Progress peaks at about 1.04 near t = 0.45, which lifts the card some 1.5 units above its
  // place. Opacity is capped because its quotient passes 1 much earlier.
  return {
    opacity: Math.min(1, progress / 0.6),
    transform: [{ translateY: 36 * (1 - progress) }, { scale: 0.96 + 0.04 * progress }],
  };
});

/** Lets a card of a long page rise into place. */
export function FadeIn({ delay, children }: { delay: number; children: ReactNode }) {
  const reduced = useDecorReduced();
  return (
    <Animated.View
      style={[SKIP_OFFSCREEN, !reduced && [RISING, FILL_BACKWARDS_STYLE, animationDelayStyle(delay * 1.4)]]}
    >
      {children}
    </Animated.View>
  );
}
