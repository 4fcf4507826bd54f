import { startTransition, useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { type SharedValue, useSharedValue } from 'react-native-reanimated';
import type { GameKey } from '../core/catalog';
import { useSetStagePiecesPaused } from '../ui/AnimatedStagePiece';
import { GLIDE_MS, glideTo } from './glide';
import { mod, ringDelta } from './stageLook';

export interface CarouselState {
  /** Index of the selected game. */
  index: number;
  /** The ring's position, from which the slides' poses are computed. */
  pos: SharedValue<number>;
  /** How far the finger has dragged the slides sideways. */
  drag: SharedValue<number>;
  /** False while the slides follow the finger, and for a jump without animation. */
  glides: SharedValue<boolean>;
  /** The position to which the ring is turning. The next swipe counts from there. */
  selSV: SharedValue<number>;
  /** Stores a selection. The ring has to be moved separately. */
  commit: (next: number) => void;
  /** Pauses the stage's looping animations until `GLIDE_MS` after `settle`. */
  hold: () => void;
  settle: () => void;
  goTo: (next: number) => void;
  step: (delta: number) => void;
  /** Turns to an index by the shorter way round. */
  select: (place: number) => void;
}

/**
 * Keeps track of the selected game on the ring. The position counts on past the last game, so the ring turns from there
 * straight to the first one instead of going back past all the others.
 */
export function useCarousel(games: readonly GameKey[], instant: boolean): CarouselState {
  const n = games.length;
  const [sel, setSel] = useState(0);
  // This is a ref and not a state, because a state changes only when React renders. The second of two quick taps would
  // then start from the old position, and the ring would turn no further than after the first.
  const counter = useRef(0);
  const pos = useSharedValue(0);
  const drag = useSharedValue(0);
  const glides = useSharedValue(false);
  const selSV = useSharedValue(0);

  const { hold, settle } = useLightPause();

  const commit = useCallback((next: number) => {
    counter.current = next;
    // The slides move without React. Texts and colours are less urgent, so React may render them a little later.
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

  // The service's configuration can remove games from the ring or add them. The selected game may get another index
  // then, but stays selected unless it has been removed.
  const previousGames = useRef(games);
  useLayoutEffect(() => {
    const selectedGame = previousGames.current[mod(counter.current, previousGames.current.length)];
    previousGames.current = games;
    if (games[mod(counter.current, n)] === selectedGame) return;
    counter.current = Math.max(0, games.indexOf(selectedGame));
    glides.value = false;
    selSV.value = counter.current;
    pos.value = counter.current;
    setSel(counter.current);
  }, [games, n, glides, selSV, pos]);

  const step = useCallback((delta: number) => goTo(counter.current + delta), [goTo]);
  const select = useCallback(
    (gameIndex: number) => goTo(counter.current + ringDelta(mod(counter.current, n), gameIndex, n)),
    [goTo, n],
  );
  const index = mod(sel, n);
  return useMemo(
    () => ({ index, pos, drag, glides, selSV, commit, hold, settle, goTo, step, select }),
    [index, pos, drag, glides, selSV, commit, hold, settle, goTo, step, select],
  );
}

/**
 * Returns functions that pause the stage's looping animations while the ring turns, because a weak phone needs all its
 * power for the slides then.
 */
function useLightPause() {
  const pauseLights = useSetStagePiecesPaused();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const hold = useCallback(() => {
    clearTimeout(timer.current);
    pauseLights(true);
  }, [pauseLights]);
  const settle = useCallback(() => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => pauseLights(false), GLIDE_MS);
  }, [pauseLights]);
  useEffect(
    () => () => {
      clearTimeout(timer.current);
      pauseLights(false);
    },
    [pauseLights],
  );
  return { hold, settle };
}
