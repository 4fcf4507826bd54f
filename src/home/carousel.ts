import { startTransition, useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { type SharedValue, useSharedValue } from 'react-native-reanimated';
import type { GameKey } from '../core/catalog';
import { useHold } from '../ui/posed';
import { GLIDE_MS, glideTo } from './glide';
import { mod, ringDelta } from './stageLook';

export interface Carousel {
  /** The selected place in the list of games. */
  index: number;
  /** Where the ring stands on the screen; it glides towards the selection. */
  pos: SharedValue<number>;
  /** How far the finger has drawn the slides to the side. */
  drag: SharedValue<number>;
  /** False while the slides hang on the finger, and for a move without a glide. */
  glides: SharedValue<boolean>;
  /** Where the ring is going, for the next swipe. */
  selSV: SharedValue<number>;
  /** Notes a selection towards which the ring glides already. */
  commit: (next: number) => void;
  /** A finger turns the ring from now on, until `settle`. */
  hold: () => void;
  settle: () => void;
  goTo: (next: number) => void;
  step: (delta: number) => void;
  /** Turns to a place of the list by the short way round. */
  select: (place: number) => void;
}

/** The selection on a ring of games. It counts on past the last one, so that the ring never has to turn back. */
export function useCarousel(games: readonly GameKey[], instant: boolean): Carousel {
  const n = games.length;
  const [sel, setSel] = useState(0);
  // Two taps in one moment count from each other, not from what is drawn.
  const counter = useRef(0);
  const pos = useSharedValue(0);
  const drag = useSharedValue(0);
  const glides = useSharedValue(false);
  const selSV = useSharedValue(0);

  const { hold, settle } = useStillLights();

  const commit = useCallback((next: number) => {
    counter.current = next;
    // The slides are on their way; texts and colours follow between two frames.
    startTransition(() => setSel(next));
  }, []);
  const goTo = useCallback(
    (next: number) => {
      hold();
      settle();
      selSV.value = next;
      glides.value = !instant;
      if (instant) pos.value = next;
      else glideTo(pos, next);
      commit(next);
    },
    [instant, commit, hold, settle, pos, glides, selSV],
  );

  // Without a connection fewer games are known. When the others come the chosen one stays in front.
  const known = useRef(games);
  useLayoutEffect(() => {
    const chosen = known.current[mod(counter.current, known.current.length)];
    known.current = games;
    if (games[mod(counter.current, n)] === chosen) return;
    counter.current = Math.max(0, games.indexOf(chosen));
    glides.value = false;
    selSV.value = counter.current;
    pos.value = counter.current;
    setSel(counter.current);
  }, [games, n, glides, selSV, pos]);

  const step = useCallback((delta: number) => goTo(counter.current + delta), [goTo]);
  const select = useCallback(
    (place: number) => goTo(counter.current + ringDelta(mod(counter.current, n), place, n)),
    [goTo, n],
  );
  const index = mod(sel, n);
  return useMemo(
    () => ({ index, pos, drag, glides, selSV, commit, hold, settle, goTo, step, select }),
    [index, pos, drag, glides, selSV, commit, hold, settle, goTo, step, select],
  );
}

/**
 * While the ring turns, nobody looks at the lights around it: they stand, and a weak phone has its frames for the
 * slides.
 */
function useStillLights() {
  const holdAll = useHold();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const hold = useCallback(() => {
    clearTimeout(timer.current);
    holdAll(true);
  }, [holdAll]);
  const settle = useCallback(() => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => holdAll(false), GLIDE_MS);
  }, [holdAll]);
  useEffect(
    () => () => {
      clearTimeout(timer.current);
      holdAll(false);
    },
    [holdAll],
  );
  return { hold, settle };
}
