import { useCallback, useState } from 'react';
import { type LayoutChangeEvent, useWindowDimensions } from 'react-native';

/**
 * The table's room. `reserve` is what the screen keeps for itself: when that is right, the table is drawn only once, and
 * not again when its root view has been measured.
 */
export function useStageSize(reserve: number) {
  const window = useWindowDimensions();
  const landscape = window.width > window.height;
  const [measured, setMeasured] = useState<{ w: number; h: number; landscape: boolean } | null>(null);
  const onLayout = useCallback(
    ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
      setMeasured((before) =>
        before?.landscape === landscape &&
        Math.abs(before.w - layout.width) < 1 &&
        Math.abs(before.h - layout.height) < 1
          ? before
          : { w: layout.width, h: layout.height, landscape },
      );
    },
    [landscape],
  );
  // A size measured before the phone was turned no longer holds.
  if (measured?.landscape === landscape) return { w: measured.w, h: measured.h, onLayout };
  return { w: window.width, h: Math.max(landscape ? 0 : 480, window.height - reserve), onLayout };
}
