import { useCallback, useEffect, useState } from 'react';
import { buzz } from '../../core/prefs';
import { useAppStore } from '../../core/store';
import { useSystemReducedMotion } from '../../ui/perf';
import { playGameSfx } from '../../ui/sounds';
import type { GameRecord } from './play/record';
import { type Gains, matchKey, useLastMatch } from './play/settle';
import { handWinnerSeat, isMatchOver, resultOutcome } from './rules/results';
import type { TableStage } from './tableStage';

const CARD_MS = 3800;

const now = () => useAppStore.getState();

/** The hand-end card: only after a hand that the player watched end. */
export function useHandEnd(game: GameRecord | null, stage: TableStage) {
  const phase = game?.phase;
  const still = useSystemReducedMotion();
  const [before, setBefore] = useState(phase);
  const [shown, setShown] = useState(false);
  if (phase !== before) {
    setBefore(phase);
    setShown(before === 'playing' && phase === 'finished' && !still);
  }
  const skip = useCallback(() => setShown(false), []);

  useEffect(() => {
    if (!shown) return;
    const timer = setTimeout(skip, CARD_MS);
    const { game: ended } = now();
    const winner = ended ? handWinnerSeat(ended) : -1;
    if (winner >= 0) {
      void (winner === 0 ? stage.boardPoint() : stage.seatPoint(winner)).then((point) => {
        if (!point || !stage.isOpen()) return;
        stage.places.fx.current?.burst(point, 'gold', true);
        if (winner === 0) stage.places.fx.current?.confetti(point);
      });
    }
    return () => clearTimeout(timer);
  }, [shown, skip, stage]);

  useEffect(() => {
    if (phase !== 'finished') return;
    // What a notice said of the hand has passed with it. A question still waits for its answer.
    stage.tell((held) => (held?.buttons ? held : null));
    const { game: ended } = now();
    const outcome = ended ? resultOutcome(ended) : 'lose';
    playGameSfx(outcome === 'draw' ? 'ready' : outcome);
    buzz(outcome === 'win' ? 90 : 50);
  }, [phase, stage]);

  return { shown, skip };
}

/** What the match on the table has brought, as soon as that is known. */
export function useMatchGains(game: GameRecord | null): Gains | null {
  const last = useLastMatch();
  return game && isMatchOver(game) && last.key === matchKey(game) ? last.gains : null;
}
