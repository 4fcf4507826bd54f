import { NavigationContext } from '@react-navigation/native';
import { createContext, useCallback, useContext, useLayoutEffect, useRef } from 'react';
import { isEarlyTap } from '../../ui/doubleTap';
import { isChangeVisibleOnScreen } from '../../ui/screenFocus';
import { type RowMotion, useRowMotion } from './rowMotion';
import type { ListRowLayout } from './useRowWindow';

const GLIDE_MS = 260;

type AnimatedRows = Map<string, RowMotion>;

export const AnimatedRowsContext = createContext<AnimatedRows | null>(null);

/**
 * Returns how far each moving row glides upwards, measured in rows. A negative distance means downwards. When rows
 * above the first visible row come or go, the list keeps that row in place on the screen. Rows that shift together with
 * it don't move on the screen either, so they are left out.
 */
export function rowGlideDistances(
  before: readonly string[],
  now: readonly string[],
  firstVisible: number,
): Map<string, number> {
  const indexById = new Map(now.map((id, index) => [id, index]));
  const anchor = firstVisible >= 0 ? indexById.get(before[firstVisible]) : undefined;
  const drift = anchor === undefined ? 0 : anchor - firstVisible;
  const moves = new Map<string, number>();
  before.forEach((id, index) => {
    const newIndex = indexById.get(id);
    if (newIndex !== undefined && newIndex !== index + drift) moves.set(id, index + drift - newIndex);
  });
  return moves;
}

/**
 * Animates the rows of a list that changes while it is visible: they glide to their new places, and new ones fade in.
 * `view` identifies the player's filters. When it changes, the new rows show without an animation. `hasJustCome`
 * returns whether a row has only just arrived at its place. A tap on such a row was probably meant for the one that was
 * there before.
 */
export function useAnimatedRows(ids: readonly string[], view: unknown, places: ListRowLayout) {
  const rows = useRef<AnimatedRows>(new Map()).current;
  /**
   * The times at which rows arrive at their new places, by id. Contains only the rows that the latest animated change
   * has added or moved. A moved row counts as arrived halfway through its animation.
   */
  const arrivedAt = useRef(new Map<string, number>());
  const shown = useRef({ ids, view });
  const { rowHeight, headerHeight, scrolled } = places;
  const screen = useContext(NavigationContext);

  useLayoutEffect(() => {
    const { ids: before, view: previousView } = shown.current;
    shown.current = { ids, view };
    if (before === ids || view !== previousView || !isChangeVisibleOnScreen(screen) || before.length === 0) return;
    const previousIds = new Set(before);
    const moves = rowGlideDistances(before, ids, Math.floor((scrolled.value - headerHeight()) / rowHeight));
    const now = performance.now();
    arrivedAt.current = new Map(ids.filter((id) => !previousIds.has(id)).map((id) => [id, now]));
    for (const id of moves.keys()) arrivedAt.current.set(id, now + GLIDE_MS / 2);
    for (const [id, row] of rows) {
      const move = moves.get(id);
      if (move) row.glide(move * rowHeight);
      else if (!previousIds.has(id)) row.appear();
    }
  }, [ids, view, rows, rowHeight, headerHeight, scrolled, screen]);
  const hasJustCome = useCallback((id: string) => {
    const since = arrivedAt.current.get(id);
    return since !== undefined && since <= performance.now() && isEarlyTap(since);
  }, []);
  return { rows, hasJustCome };
}

/** Lets the list animate a row. Pass the returned `style` and `ref` to the row's view. */
export function useAnimatedRow(id: string) {
  const rows = useContext(AnimatedRowsContext);
  const { motion, ...viewProps } = useRowMotion(GLIDE_MS);
  // Register the row in a layout effect. React runs it before the layout effect of `useAnimatedRows`, which animates
  // the new rows.
  useLayoutEffect(() => {
    rows?.set(id, motion);
    return () => {
      rows?.delete(id);
    };
  }, [rows, id, motion]);
  return viewProps;
}
