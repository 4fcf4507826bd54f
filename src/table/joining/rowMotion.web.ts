import { useMemo, useRef } from 'react';
import type { View } from 'react-native';
import type { RowMotion } from './rowMotion';

/** Animates the row with the browser's `Element.animate`, so a row that doesn't move costs nothing. */
export function useRowMotion(duration: number) {
  const ref = useRef<View>(null);
  const motion = useMemo((): RowMotion => {
    const play = (from: Keyframe) =>
      (ref.current as unknown as HTMLElement | null)?.animate([from, {}], {
        duration,
        easing: 'ease-in-out',
      });
    return {
      glide: (points) => play({ transform: `translateY(${points}px)` }),
      appear: () => play({ opacity: 0 }),
    };
  }, [duration]);
  return { motion, ref, style: undefined };
}
