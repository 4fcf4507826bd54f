import { type RefObject, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { sendMoveAndWaitForView } from '../../table/match/sendMoveAndWaitForView';
import { useLatest } from '../../ui/useLatest';

interface HandView {
  round: number;
  myHand: readonly { id: string }[];
}

type HeldCard = HandView['myHand'][number];

export interface CardPlayHandlers {
  /** Whether a move is being sent. This includes the wait for the new view. */
  sending: boolean;
  /**
   * Sends a move with `sendMoveAndWaitForView`, and resolves to whether it was accepted. While another move is being
   * sent, sends nothing and resolves to false.
   */
  send(action: object): Promise<boolean>;
  /** Id of a card that was played with a tap, while its move is being sent. */
  pressedId: string | null;
  /** Id of the dragged card. Null if there is none, or if the card was played automatically during the drag. */
  dragId: string | null;
  /**
   * Id of the last card that was played by dropping it. Null again once that move fails, another card is played with a
   * tap or a new round starts.
   */
  droppedId: RefObject<string | null>;
  tap(card: HeldCard | undefined): void;
  take(card: HeldCard | undefined): void;
  drop(): boolean | Promise<boolean>;
  release(): void;
}

/**
 * Sends one move at a time, and ignores taps and drops meanwhile. `playable` returns the ids of the cards that may be
 * played now.
 */
export function useCardPlayHandlers<View extends HandView>(
  view: View,
  playable: (view: View) => readonly string[],
): CardPlayHandlers {
  const latest = useLatest(view);
  const isSending = useRef(false);
  const [sending, setSending] = useState(false);
  const dragged = useRef<string | null>(null);
  const droppedId = useRef<string | null>(null);
  const [pressedId, setPressedId] = useState<string | null>(null);
  const [dragId, setDragId] = useState<string | null>(null);

  const { round } = view;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the same card can be dealt again in the next round
  useEffect(() => {
    droppedId.current = null;
  }, [round]);

  const canPlay = useCallback(
    (cardId: string) => !isSending.current && playable(latest.current).includes(cardId),
    [latest, playable],
  );
  const send = useCallback(async (action: object) => {
    if (isSending.current) return false;
    isSending.current = true;
    setSending(true);
    try {
      return await sendMoveAndWaitForView(action);
    } finally {
      isSending.current = false;
      setSending(false);
    }
  }, []);
  const play = useCallback((cardId: string) => send({ type: 'play', cardId }), [send]);

  const tap = useCallback(
    (card: HeldCard | undefined) => {
      if (!card || !canPlay(card.id)) return;
      droppedId.current = null;
      setPressedId(card.id);
      void play(card.id).finally(() => setPressedId(null));
    },
    [canPlay, play],
  );

  const take = useCallback((card: HeldCard | undefined) => {
    dragged.current = card?.id ?? null;
    setDragId(dragged.current);
  }, []);

  const drop = useCallback(() => {
    // Plays the card that was picked up, not the one that is now in its slot. If time ran out during the drag, a card
    // was played automatically, and the others have moved up.
    const cardId = dragged.current;
    if (!cardId || !canPlay(cardId)) return false;
    droppedId.current = cardId;
    return play(cardId).then((accepted) => {
      if (accepted) return true;
      droppedId.current = null;
      // The move may have been refused because time had run out and the card was already played automatically. Then the
      // card has left the hand, and mustn't return to it.
      return !latest.current.myHand.some((held) => held.id === cardId);
    });
  }, [canPlay, play, latest]);

  const release = useCallback(() => take(undefined), [take]);

  const isPlayedByClock = dragId !== droppedId.current && !view.myHand.some((held) => held.id === dragId);
  const carriedId = isPlayedByClock ? null : dragId;
  return useMemo(
    () => ({ sending, send, pressedId, dragId: carriedId, droppedId, tap, take, drop, release }),
    [sending, send, pressedId, carriedId, tap, take, drop, release],
  );
}
