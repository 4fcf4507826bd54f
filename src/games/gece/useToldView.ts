import { useEffect, useMemo, useState } from 'react';
import { useDecorReduced } from '../../ui/reducedMotion';
import { replaceAt } from '../engine';
import { FLIP_MS } from '../social/FlipCard';
import { ROLE_COVERED_MS } from './GeceCenter';
import type { GeceView } from './rules/view';

/** What the table may say by now: seats and counts learn the role of whoever is out once the card in the middle has turned. */
export function useToldView(view: GeceView): GeceView {
  const { phase, lastNight, reveal, seats } = view;
  const isStill = useDecorReduced();
  const out = phase === 'morning' ? lastNight?.victim : phase === 'reveal' ? reveal?.seat : null;
  const turning = isStill ? null : (out ?? null);
  // Nobody goes twice.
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
