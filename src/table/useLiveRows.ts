import { createContext, useContext, useEffect, useLayoutEffect, useRef } from 'react';
import { type SharedValue, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

const GLIDE_MS = 260;

interface Row {
  glide(points: number): void;
  appear(): void;
}

export type LiveRows = Map<string, Row>;

export const LiveRowsContext = createContext<LiveRows | null>(null);

interface ListPlace {
  rowHeight: number;
  /** What stands above the first row. */
  headerHeight: () => number;
  scrolled: SharedValue<number>;
}

/**
 * How far each row has to come from to reach its new place, as the player sees it. The list holds the first row in sight
 * where it is when something above it comes or goes, so the others move only against that one.
 */
export function rowMoves(before: readonly string[], now: readonly string[], firstInSight: number): Map<string, number> {
  const places = new Map(now.map((id, place) => [id, place]));
  const anchor = firstInSight >= 0 ? places.get(before[firstInSight]) : undefined;
  const drift = anchor === undefined ? 0 : anchor - firstInSight;
  const moves = new Map<string, number>();
  before.forEach((id, place) => {
    const next = places.get(id);
    if (next !== undefined && next !== place + drift) moves.set(id, place + drift - next);
  });
  return moves;
}

/**
 * Lets the rows of a list glide to their new places when it changes under the player's eyes, and new ones fade in.
 * `view` names what the player has chosen to see: another choice shows at once.
 */
export function useLiveRows(ids: readonly string[], view: unknown, place: ListPlace): LiveRows {
  const rows = useRef<LiveRows>(new Map()).current;
  const shown = useRef({ ids, view });
  const { rowHeight, headerHeight, scrolled } = place;

  useLayoutEffect(() => {
    const { ids: before, view: viewBefore } = shown.current;
    shown.current = { ids, view };
    if (before === ids || view !== viewBefore || before.length === 0) return;
    const known = new Set(before);
    const moves = rowMoves(before, ids, Math.floor((scrolled.value - headerHeight()) / rowHeight));
    for (const [id, row] of rows) {
      const move = moves.get(id);
      if (move) row.glide(move * rowHeight);
      else if (!known.has(id)) row.appear();
    }
  }, [ids, view, rows, rowHeight, headerHeight, scrolled]);
  return rows;
}

/** The style of one row, which follows what the list tells it. */
export function useLiveRow(id: string) {
  const rows = useContext(LiveRowsContext);
  const shift = useSharedValue(0);
  const shown = useSharedValue(1);
  useEffect(() => {
    rows?.set(id, {
      glide(points) {
        shift.value = points;
        shift.value = withTiming(0, { duration: GLIDE_MS });
      },
      appear() {
        shown.value = 0;
        shown.value = withTiming(1, { duration: GLIDE_MS });
      },
    });
    return () => {
      rows?.delete(id);
    };
  }, [rows, id, shift, shown]);
  return useAnimatedStyle(() => ({ opacity: shown.value, transform: [{ translateY: shift.value }] }));
}
