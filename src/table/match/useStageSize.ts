import { useCallback, useState } from 'react';
import { type LayoutChangeEvent, useWindowDimensions } from 'react-native';

/**
 * Returns the space for the table. Until its root view has been measured, that is the window without `reserve`, the
 * height that the rest of the screen needs. If `reserve` is exact, the measurement doesn't change the size, and the
 * table needn't render again.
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
