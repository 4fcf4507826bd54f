import { type RefObject, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { sendMove } from '../../table/match/sendMove';
import { useLatest } from '../../ui/useLatest';

interface HandView {
  round: number;
  myHand: readonly { id: string }[];
}

type HeldCard = HandView['myHand'][number];

export interface CardPlays {
  /** A move is in flight. */
  sending: boolean;
  /**
   * Sends a move and resolves to whether it was accepted, once the table knows it. Resolves to false while another move
   * is in flight.
   */
  send(action: object): Promise<boolean>;
  /** Id of the tapped card whose play is in flight. */
  pressedId: string | null;
  /** Id of the dragged card; null once the clock has played it. */
  dragId: string | null;
  /** Id of the last card dropped on the pile, until it is refused, another card is tapped or a new round starts. */
  droppedId: RefObject<string | null>;
  tap(card: HeldCard | undefined): void;
  take(card: HeldCard | undefined): void;
  drop(): boolean | Promise<boolean>;
  release(): void;
}

/**
 * Sends one move at a time, and ignores taps and drops until the response. `playable` returns the ids of the cards that
 * may be played now.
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
      return await sendMove(action);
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
    // The card that was picked up, not the one in its slot now, because the clock may have played a card since.
    const cardId = dragged.current;
    if (!cardId || !canPlay(cardId)) return false;
    droppedId.current = cardId;
    return play(cardId).then((accepted) => {
      if (accepted) return true;
      droppedId.current = null;
      // If the clock has just played this very card, the refused card stays where it was dropped.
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
