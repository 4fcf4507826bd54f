import { startTransition, useCallback, useEffect, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { type SharedValue, useAnimatedReaction } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

/** Number of rows rendered above and below the visible ones, so that a swipe doesn't reach empty space at once. */
const SPARE_ROWS = 8;
/** Number of rows to add at a time. It is small, because adding many rows at once would delay touches. */
const ROWS_PER_RENDER = 3;

/** Height of a row, height of everything above the rows, and scroll position of the list. */
export interface ListRowLayout {
  rowHeight: number;
  headerHeight: () => number;
  scrolled: SharedValue<number>;
}

/** Index of the first rendered row, and the index after the last one. The second may be beyond the end of the list. */
type Rows = readonly [number, number];

/**
 * Returns the next range of rows to render. Drops rows far from the visible ones, and adds at most `ROWS_PER_RENDER`:
 * first visible rows, then spare ones around them.
 */
export function nextRowsToRender([first, last]: Rows, passedRows: number, visibleRows: number, count: number): Rows {
  // If the list has become shorter, it may still be scrolled beyond its new end.
  const top = Math.max(0, Math.min(passedRows, count - visibleRows));
  const bottom = top + visibleRows;
  const wantedRows = [Math.max(0, top - SPARE_ROWS), bottom + SPARE_ROWS];
  const end = Math.min(count, wantedRows[1]);
  let from = Math.max(first, wantedRows[0]);
  let to = Math.min(last, end);
  // If a swipe has left all rendered rows behind, start again at the first visible row.
  if (from >= bottom || to <= top) from = to = top;
  for (let step = 0; step < ROWS_PER_RENDER && (from > wantedRows[0] || to < end); step += 1) {
    if (to === end || (from > wantedRows[0] && top - from < to - bottom)) from -= 1;
    else to += 1;
  }
  // If the range reaches the end of the list, extend it beyond the end. When a new table moves the others down, the
  // last one then stays in the range.
  return [from, to === end ? wantedRows[1] : to];
}

/**
 * Returns which rows of a long list to render. All rows have the same height, so empty space can replace the others,
 * and no row has to be measured.
 */
export function useRowWindow(count: number, { rowHeight, headerHeight, scrolled }: ListRowLayout): Rows {
  const [passedRows, setPassedRows] = useState(0);
  const { height } = useWindowDimensions();
  const visibleRows = Math.ceil(height / rowHeight) + 1;
  const [[first, last], setRows] = useState<Rows>([0, visibleRows]);

  const updatePassedRows = useCallback(
    (offset: number) => {
      const rows = Math.max(0, offset - headerHeight()) / rowHeight;
      startTransition(() => setPassedRows(Math.floor(rows)));
    },
    [headerHeight, rowHeight],
  );
  useAnimatedReaction(
    () => Math.round(scrolled.value / rowHeight),
    (step, before) => {
      if (step !== before) scheduleOnRN(updatePassedRows, scrolled.value);
    },
  );

  useEffect(() => {
    const next = nextRowsToRender([first, last], passedRows, visibleRows, count);
    if (next[0] !== first || next[1] !== last) startTransition(() => setRows(next));
  }, [first, last, passedRows, visibleRows, count]);
  return [Math.min(first, count), Math.min(last, count)];
}
