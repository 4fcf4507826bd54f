import { type RefObject, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useLatest } from '../cards/layers';
import { sendCardPlay } from '../cards/settledPlay';
import type { PistiCard } from './rules/cards';
import { legalFromView, type PistiView } from './rules/view';

export interface Plays {
  /** A tapped card whose play awaits its answer. */
  pressedId: string | null;
  /** The card under the finger; nothing any more once the clock has thrown it. */
  dragId: string | null;
  /** The card that the finger has laid on the pile, until the play is refused or another card is taken up. */
  droppedId: RefObject<string | null>;
  tap(card: PistiCard | undefined): void;
  take(card: PistiCard | undefined): void;
  drop(): boolean | Promise<boolean>;
  letGo(): void;
}

/** One card at a time goes to the service: taps and drops that come before its answer are none. */
export function usePlays(view: PistiView): Plays {
  const latest = useLatest(view);
  const sending = useRef(false);
  const dragged = useRef<string | null>(null);
  const droppedId = useRef<string | null>(null);
  const [pressedId, setPressedId] = useState<string | null>(null);
  const [dragId, setDragId] = useState<string | null>(null);

  const { round } = view;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the same card comes again in the next round
  useEffect(() => {
    droppedId.current = null;
  }, [round]);

  const mayPlay = useCallback(
    (cardId: string) => !sending.current && legalFromView(latest.current).includes(cardId),
    [latest],
  );
  const play = useCallback(async (cardId: string) => {
    sending.current = true;
    try {
      return await sendCardPlay({ type: 'play', cardId });
    } finally {
      sending.current = false;
    }
  }, []);

  const tap = useCallback(
    (card: PistiCard | undefined) => {
      if (!card || !mayPlay(card.id)) return;
      droppedId.current = null;
      setPressedId(card.id);
      void play(card.id).finally(() => setPressedId(null));
    },
    [mayPlay, play],
  );

  const take = useCallback((card: PistiCard | undefined) => {
    dragged.current = card?.id ?? null;
    setDragId(dragged.current);
  }, []);

  const drop = useCallback(() => {
    // The card that was taken up, and not whichever lies in its place now: the clock may have thrown one meanwhile.
    const cardId = dragged.current;
    if (!cardId || !mayPlay(cardId)) return false;
    droppedId.current = cardId;
    return play(cardId).then((accepted) => {
      if (accepted) return true;
      droppedId.current = null;
      // Refused because the clock has just thrown this very card: it lies where the finger put it.
      return !latest.current.myHand.some((held) => held.id === cardId);
    });
  }, [mayPlay, play, latest]);

  const letGo = useCallback(() => take(undefined), [take]);

  const thrown = dragId !== droppedId.current && !view.myHand.some((held) => held.id === dragId);
  const carriedId = thrown ? null : dragId;
  return useMemo(
    () => ({ pressedId, dragId: carriedId, droppedId, tap, take, drop, letGo }),
    [pressedId, carriedId, tap, take, drop, letGo],
  );
}
