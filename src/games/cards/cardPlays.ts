import { type RefObject, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { sendMove } from '../../table/match/sendMove';
import { useLatest } from '../../ui/useLatest';

interface HandView {
  round: number;
  myHand: readonly { id: string }[];
}

type HeldCard = HandView['myHand'][number];

export interface CardPlays {
  /** Something is on its way to the service. */
  sending: boolean;
  /** Answers whether the move was accepted, once the table knows it; no, while another one is on its way. */
  send(action: object): Promise<boolean>;
  /** A tapped card whose play awaits its answer. */
  pressedId: string | null;
  /** The card under the finger; nothing any more once the clock has thrown it. */
  dragId: string | null;
  /** The card that the finger has laid on the pile, until the play is refused or another card is taken up. */
  droppedId: RefObject<string | null>;
  tap(card: HeldCard | undefined): void;
  take(card: HeldCard | undefined): void;
  drop(): boolean | Promise<boolean>;
  letGo(): void;
}

/**
 * One move at a time goes to the service: taps and drops that come before its answer are none. `playable` names the cards
 * that may be played now.
 */
export function useCardPlays<View extends HandView>(
  view: View,
  playable: (view: View) => readonly string[],
): CardPlays {
  const latest = useLatest(view);
  const isSending = useRef(false);
  const [sending, setSending] = useState(false);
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
    (cardId: string) => !isSending.current && playable(latest.current).includes(cardId),
    [latest, playable],
  );
  const send = useCallback(async (action: object) => {
    if (isSending.current) return false;
    isSending.current = true;
    setSending(true);
    try {
      return await sendMove(action);
    } finally {
      isSending.current = false;
      setSending(false);
    }
  }, []);
  const play = useCallback((cardId: string) => send({ type: 'play', cardId }), [send]);

  const tap = useCallback(
    (card: HeldCard | undefined) => {
      if (!card || !mayPlay(card.id)) return;
      droppedId.current = null;
      setPressedId(card.id);
      void play(card.id).finally(() => setPressedId(null));
    },
    [mayPlay, play],
  );

  const take = useCallback((card: HeldCard | undefined) => {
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
    () => ({ sending, send, pressedId, dragId: carriedId, droppedId, tap, take, drop, letGo }),
    [sending, send, pressedId, carriedId, tap, take, drop, letGo],
  );
}
