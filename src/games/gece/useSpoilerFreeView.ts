import { useEffect, useMemo, useState } from 'react';
import { useDecorReduced } from '../../ui/reducedMotion';
import { replaceAt } from '../engine';
import { FLIP_MS } from '../social/FlipCard';
import { ELIMINATED_ROLE_COVERED_MS } from './GeceCenter';
import type { GeceView } from './rules/view';

/**
 * Returns the view. Until the card in the middle of the table has turned, the role of a player who has just been
 * eliminated is hidden. Otherwise the seats and the number of vampires would reveal it too early.
 */
export function useSpoilerFreeView(view: GeceView): GeceView {
  const { phase, lastNight, reveal, seats } = view;
  const reduced = useDecorReduced();
  const outSeat = phase === 'morning' ? lastNight?.victim : phase === 'reveal' ? reveal?.seat : null;
  const turningSeat = reduced ? null : (outSeat ?? null);
  // The last seat whose card has turned. Never reset, because nobody is eliminated twice in a match.
  const [revealedSeat, setRevealedSeat] = useState<number | null>(null);
  useEffect(() => {
    if (turningSeat === null) return;
    const timer = setTimeout(setRevealedSeat, ELIMINATED_ROLE_COVERED_MS + FLIP_MS, turningSeat);
    return () => clearTimeout(timer);
  }, [turningSeat]);

  const coveredSeat = turningSeat === revealedSeat ? null : turningSeat;
  return useMemo(
    () =>
      coveredSeat === null
        ? view
        : { ...view, seats: replaceAt(seats, coveredSeat, { ...seats[coveredSeat], role: null }) },
    [view, seats, coveredSeat],
  );
}
