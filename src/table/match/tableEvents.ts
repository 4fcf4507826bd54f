import { useEffect, useState } from 'react';
import { useGameSession } from '../../core/service/gameSession';
import type { GameEvent } from '../../games/engine';

/** The latest events at the table. `seq` changes with each list. */
export interface GameEventBatch {
  seq: number;
  list: readonly GameEvent[];
}

/** What the state of `useStateFromEvents` has to contain, so that the hook can tell what is new. */
interface Following<View> {
  /** `seq` of the event list that was applied last, and the view that was applied last. */
  seq: number;
  view: View;
}

/**
 * Returns the state that a table displays, and a function to change it. `createState` returns the initial state.
 * Whenever the session has a new view, new events or both, `applyEvents` returns the next state.
 */
export function useStateFromEvents<View, Shown extends Following<View>>(
  view: View,
  createState: (seq: number, view: View) => Shown,
  applyEvents: (shown: Shown, events: GameEventBatch) => Shown,
): [Shown, (change: (shown: Shown) => Shown) => void] {
  const events = useGameSession((session) => session.events);
  const [state, setState] = useState(() => createState(events.seq, view));
  let shown = state;
  // Update during the render. An effect would run after it, and one frame would show the new view without its events.
  if (state.view !== view || state.seq !== events.seq) {
    shown = applyEvents(state, events);
    setState(shown);
  }
  return [shown, setState];
}

/** Calls `next` once `shown` has been displayed for `ms` milliseconds. */
export function useShownItemTimeout<Thing>(shown: Thing | null, ms: number, next: (shown: Thing) => void) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the timer starts when `shown` appears
  useEffect(() => {
    if (shown === null) return;
    const timer = setTimeout(() => next(shown), ms);
    return () => clearTimeout(timer);
  }, [shown]);
}
