import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { playGameSfx } from '../../core/sounds';
import { buzz } from '../../core/store/prefs';
import { readOut } from '../../platform/readOut';
import { useIsOverlayOpen } from '../../ui/overlays';
import { useSystemReducedMotion } from '../../ui/reducedMotion';
import type { TableStage } from './tableStage';

interface HandEnd {
  /** Seat that won the hand, or -1. */
  winner: number;
  outcome: 'win' | 'lose' | 'draw';
  /** Screen reader text that says who won. */
  spokenText: string;
  /** Unique id of this hand among all that the player plays. */
  hand: string;
}

/** The last hand whose end was announced. Outlives the screen, because the results may be opened again. */
let lastAnnouncedHand = '';

/**
 * Keeps the table on screen for `showMs` after a hand that ended in front of the player, and announces its end.
 * Unmounting the table would also close any sheet or dialog above it, so the end is `shown` only once those are closed.
 */
export function useHandEnd(stage: TableStage, phase: string | undefined, showMs: number, getHandEnd: () => HandEnd) {
  const reduced = useSystemReducedMotion();
  const isBusy = useIsOverlayOpen();
  const [before, setBefore] = useState(phase);
  const [holds, setHolds] = useState(false);
  // Set during render, because the results would flash up before the pause otherwise.
  if (phase !== before) {
    setBefore(phase);
    setHolds(before === 'playing' && phase === 'finished' && (!reduced || isBusy));
  }
  if (holds && !isBusy && reduced) setHolds(false);
  const shown = holds && !isBusy && !reduced;
  const skip = useCallback(() => setHolds(false), []);
  const latest = useRef(getHandEnd);
  useLayoutEffect(() => {
    latest.current = getHandEnd;
  });

  useEffect(() => {
    if (!shown) return;
    const timer = setTimeout(skip, showMs);
    const { winner } = latest.current();
    if (winner >= 0) {
      void (winner === 0 ? stage.middlePoint() : stage.seatPoint(winner)).then((point) => {
        if (!point || !stage.isOpen()) return;
        stage.places.fx.current?.burst(point, 'gold', true);
        if (winner === 0) stage.places.fx.current?.confetti(point);
      });
    }
    return () => clearTimeout(timer);
  }, [shown, showMs, skip, stage]);

  useEffect(() => {
    if (phase !== 'finished') return;
    // Closes notices about the finished hand. One with buttons asks a question and stays until it is answered.
    stage.tell((held) => (held?.buttons ? held : null));
    const { outcome, spokenText, hand } = latest.current();
    if (hand === lastAnnouncedHand) return;
    lastAnnouncedHand = hand;
    playGameSfx(outcome === 'draw' ? 'ready' : outcome);
    readOut(`El bitti. ${spokenText}`);
    buzz(outcome === 'win' ? 90 : 50);
  }, [phase, stage]);

  return { holds, shown, skip };
}
