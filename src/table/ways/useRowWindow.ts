import { useCallback, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { runOnJS, type SharedValue, useAnimatedReaction } from 'react-native-reanimated';

/** Rows that wait above and below the ones in sight, for a swipe to run into. */
const SPARE = 8;

/** What lies above the rows, the rows themselves, and how far the list is scrolled. */
export interface RowPlaces {
  rowHeight: number;
  headerHeight: () => number;
  scrolled: SharedValue<number>;
}

/**
 * Which rows of a long list have to exist. All have the same height, so the rest is empty space: a list that had to ask
 * each row for its size would go over all of them at every step of a swipe.
 */
export function useRowWindow(count: number, { rowHeight, headerHeight, scrolled }: RowPlaces): [number, number] {
  const [passed, setPassed] = useState(0);
  const { height } = useWindowDimensions();

  const look = useCallback(
    (offset: number) => {
      const rows = Math.max(0, offset - headerHeight()) / rowHeight;
      setPassed(Math.floor(rows));
    },
    [headerHeight, rowHeight],
  );
  useAnimatedReaction(
    () => Math.round(scrolled.value / rowHeight),
    (step, before) => {
      if (step !== before) runOnJS(look)(scrolled.value);
    },
  );

  const inSight = Math.ceil(height / rowHeight) + 1;
  const last = Math.min(count, passed + inSight + SPARE);
  return [Math.max(0, Math.min(passed, last - inSight) - SPARE), last];
}
