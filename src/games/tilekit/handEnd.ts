import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { playGameSfx } from '../../core/sounds';
import { buzz } from '../../core/store/prefs';
import { readOut } from '../../platform/readOut';
import { useIsOverlayOpenOrJustClosed } from '../../ui/overlays';
import { useSystemReducedMotion } from '../../ui/reducedMotion';
import type { TableFlightAndNoticeActions } from './tableFeedback';

interface HandEnd {
  /** Seat that won the hand, or -1. */
  winner: number;
  outcome: 'win' | 'lose' | 'draw';
  /** Screen reader text about the result. */
  spokenText: string;
  /** Unique id of this hand among all that the player plays. */
  hand: string;
}

/**
 * Id of the last hand whose end was announced. It outlives the screen, because opening the results again must not
 * announce the same end twice.
 */
let lastAnnouncedHand = '';

/**
 * Announces the end of a hand. If the table was open when the hand ended, it stays on screen for `showMs`, or until
 * `skip` is called, before the results replace it. This time starts only once no sheet or dialog is open, because those
 * of the table would close together with it. With reduced motion, this time is skipped.
 *
 * `holds` is true while the results have to wait, and `shown` while the time runs.
 */
export function useHandEnd(
  stage: TableFlightAndNoticeActions,
  phase: string | undefined,
  showMs: number,
  getHandEnd: () => HandEnd,
) {
  const reduced = useSystemReducedMotion();
  const isBusy = useIsOverlayOpenOrJustClosed();
  const [before, setBefore] = useState(phase);
  const [holds, setHolds] = useState(false);
  // Update the state during render. An effect would be too late, because the results would flash up before the pause.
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
    // Closes a notice, which is probably about the finished hand. A notice with buttons of its own offers a choice, so
    // it stays open.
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
