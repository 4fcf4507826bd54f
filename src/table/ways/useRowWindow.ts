import { startTransition, useCallback, useEffect, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { runOnJS, type SharedValue, useAnimatedReaction } from 'react-native-reanimated';

/** Rows that wait above and below the ones in sight, for a swipe to run into. */
const SPARE = 8;
/** New rows that are drawn in one go: a finger that comes down has to wait for them. */
const STEP = 3;

/** What lies above the rows, the rows themselves, and how far the list is scrolled. */
export interface RowPlaces {
  rowHeight: number;
  headerHeight: () => number;
  scrolled: SharedValue<number>;
}

/** The first row, and the one after the last. That may lie beyond the end of the list. */
type Rows = readonly [number, number];

/** Brings the rows that exist a few nearer to those that are wanted. The ones in sight come first. */
export function nextRows([first, last]: Rows, passed: number, inSight: number, count: number): Rows {
  // A list that has become shorter is still scrolled to where its end was.
  const top = Math.max(0, Math.min(passed, count - inSight));
  const bottom = top + inSight;
  const wanted = [Math.max(0, top - SPARE), bottom + SPARE];
  const end = Math.min(count, wanted[1]);
  let from = Math.max(first, wanted[0]);
  let to = Math.min(last, end);
  // A swipe has left them all behind.
  if (from >= bottom || to <= top) from = to = top;
  for (let step = 0; step < STEP && (from > wanted[0] || to < end); step += 1) {
    if (to === end || (from > wanted[0] && top - from < to - bottom)) from -= 1;
    else to += 1;
  }
  // A table that opens moves the others down, and the last one has to be there all the time.
  return [from, to === end ? wanted[1] : to];
}

/**
 * Which rows of a long list have to exist. All have the same height, so the rest is empty space: a list that had to ask
 * each row for its size would go over all of them at every step of a swipe.
 */
export function useRowWindow(count: number, { rowHeight, headerHeight, scrolled }: RowPlaces): Rows {
  const [passed, setPassed] = useState(0);
  const { height } = useWindowDimensions();
  const inSight = Math.ceil(height / rowHeight) + 1;
  const [[first, last], setRows] = useState<Rows>([0, inSight]);

  const look = useCallback(
    (offset: number) => {
      const rows = Math.max(0, offset - headerHeight()) / rowHeight;
      startTransition(() => setPassed(Math.floor(rows)));
    },
    [headerHeight, rowHeight],
  );
  useAnimatedReaction(
    () => Math.round(scrolled.value / rowHeight),
    (step, before) => {
      if (step !== before) runOnJS(look)(scrolled.value);
    },
  );

  useEffect(() => {
    const next = nextRows([first, last], passed, inSight, count);
    if (next[0] !== first || next[1] !== last) startTransition(() => setRows(next));
  }, [first, last, passed, inSight, count]);
  return [Math.min(first, count), Math.min(last, count)];
}
