import { useEffect, useMemo, useState } from 'react';
import { useDecorReduced } from '../../ui/reducedMotion';
import { replaceAt } from '../engine';
import { FLIP_MS } from '../social/FlipCard';
import { ROLE_COVERED_MS } from './GeceCenter';
import type { GeceView } from './rules/view';

/**
 * Returns what the table may show by now. The seats and the counts reveal the role of a player who is out only after
 * the card in the middle has turned.
 */
export function useRevealedView(view: GeceView): GeceView {
  const { phase, lastNight, reveal, seats } = view;
  const isStill = useDecorReduced();
  const out = phase === 'morning' ? lastNight?.victim : phase === 'reveal' ? reveal?.seat : null;
  const turning = isStill ? null : (out ?? null);
  // The last seat whose card has turned. Nobody is out twice.
  const [told, setTold] = useState<number | null>(null);
  useEffect(() => {
    if (turning === null) return;
    const timer = setTimeout(setTold, ROLE_COVERED_MS + FLIP_MS, turning);
    return () => clearTimeout(timer);
  }, [turning]);

  const covered = turning === told ? null : turning;
  return useMemo(
    () => (covered === null ? view : { ...view, seats: replaceAt(seats, covered, { ...seats[covered], role: null }) }),
    [view, seats, covered],
  );
}
