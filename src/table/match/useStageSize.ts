import { useCallback, useState } from 'react';
import { type LayoutChangeEvent, useWindowDimensions } from 'react-native';

/**
 * Returns the size of the table. Until the table has been measured, this is an estimate, based on the window's size and
 * on `reserve`, the height of everything else on the screen.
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
  // Ignore a size that was measured before the phone was rotated.
  if (measured?.landscape === landscape) return { w: measured.w, h: measured.h, onLayout };
  return { w: window.width, h: Math.max(landscape ? 0 : 480, window.height - reserve), onLayout };
}
