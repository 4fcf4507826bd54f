import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { playGameSfx } from '../../core/sounds';
import { buzz } from '../../core/store/prefs';
import { readOut } from '../../platform/readOut';
import { useIsBusy } from '../../ui/busy';
import { useSystemReducedMotion } from '../../ui/reducedMotion';
import type { TableStage } from './tableStage';

interface HandEnd {
  /** The seat that has won the hand, or -1. */
  winner: number;
  outcome: 'win' | 'lose' | 'draw';
  /** Who has won, in words. */
  told: string;
  /** Names this hand among all that the player plays. */
  hand: string;
}

/** The hand whose end has sounded. Outlives the screen: its results may be opened again. */
let heard = '';

/**
 * Holds the table for `showMs` after a hand that the player watched end, and sounds its end. `ended` tells how it went. What is
 * open over the table would go with it: the end is `shown` once that is closed.
 */
export function useHandEnd(stage: TableStage, phase: string | undefined, showMs: number, ended: () => HandEnd) {
  const still = useSystemReducedMotion();
  const isBusy = useIsBusy();
  const [before, setBefore] = useState(phase);
  const [holds, setHolds] = useState(false);
  // While drawing, or the results would flash up before the pause.
  if (phase !== before) {
    setBefore(phase);
    setHolds(before === 'playing' && phase === 'finished' && (!still || isBusy));
  }
  if (holds && !isBusy && still) setHolds(false);
  const shown = holds && !isBusy && !still;
  const skip = useCallback(() => setHolds(false), []);
  const latest = useRef(ended);
  useLayoutEffect(() => {
    latest.current = ended;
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
    // Notices about the hand that is over close. One with buttons asks something and stays until it is answered.
    stage.tell((held) => (held?.buttons ? held : null));
    const { outcome, told, hand } = latest.current();
    if (hand === heard) return;
    heard = hand;
    playGameSfx(outcome === 'draw' ? 'ready' : outcome);
    readOut(`El bitti. ${told}`);
    buzz(outcome === 'win' ? 90 : 50);
  }, [phase, stage]);

  return { holds, shown, skip };
}
