import { useEffect, useState } from 'react';
import { useGameSession } from '../../core/service/gameSession';
import type { GameEvent } from '../../games/engine';

/** What happened at the table, with a running number: each list is shown once. */
export interface EventList {
  seq: number;
  list: readonly GameEvent[];
}

/** What a table shows besides the view itself, and up to where it has followed the session. */
interface Following<View> {
  /** The last event list and view that were taken in. */
  seq: number;
  view: View;
}

/**
 * A table's state that follows the session. `open` makes the first one: what happened before is not shown again. `take`
 * gets each new view, and each list of events with the view that came with it.
 */
export function useTableNews<View, Shown extends Following<View>>(
  view: View,
  open: (seq: number, view: View) => Shown,
  take: (shown: Shown, events: EventList) => Shown,
): [Shown, (change: (shown: Shown) => Shown) => void] {
  const events = useGameSession((session) => session.events);
  const [state, setState] = useState(() => open(events.seq, view));
  let shown = state;
  // While drawing, not after it: not a single frame may show the new view without what comes with it.
  if (state.view !== view || state.seq !== events.seq) {
    shown = take(state, events);
    setState(shown);
  }
  return [shown, setState];
}

/** Something on the table has its time: `next` is called when `shown` has been there for `ms`. */
export function useShowTime<Thing>(shown: Thing | null, ms: number, next: (shown: Thing) => void) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the time runs from when the thing appears
  useEffect(() => {
    if (shown === null) return;
    const timer = setTimeout(() => next(shown), ms);
    return () => clearTimeout(timer);
  }, [shown]);
}
