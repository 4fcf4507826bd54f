import { type RefObject, useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { sendMoveAndWaitForView } from '../../table/match/sendMoveAndWaitForView';
import { useLatest } from '../../ui/useLatest';
import { clearGhost, type RenkDrag, returnGhost } from './drag';
import type { ShowDragGhost } from './Ghost';
import type { HandCallbacks } from './Hand';
import type { RenkCardData, RenkColor } from './rules/cards';
import type { RenkAction } from './rules/steps';
import { legalFromView, type RenkView, type RenkViewLegal } from './rules/view';
import type { SonKartButtonState } from './SonKartButton';

export interface RenkMovesState {
  legal: RenkViewLegal;
  /** The wild card for which the player is choosing a colour. */
  pickId: string | null;
  /** Id of a card that is being played but wasn't dropped on the pile. The hand no longer shows it. */
  hiddenId: string | null;
  sonState: SonKartButtonState;
  /**
   * Tells how the player last played a card. `droppedId` is the id of a card that was dropped on the pile. `tapX` is
   * the x at which a tapped card starts to fly.
   */
  ownPlay: RefObject<{ droppedId: string | null; tapX: number | null }>;
  reports: HandCallbacks;
  draw(): void;
  pass(): void;
  playDrawn(): void;
  pickColor(color: RenkColor): void;
  cancelPick(): void;
  callLastCard(): void;
}

/** Returns a key for the current turn, for state that is valid during that turn only. */
const turnKeyOf = ({ round, turnSeq }: RenkView) => `${round}:${turnSeq}`;

/**
 * Turns taps and drops into moves, one at a time. A tapped card leaves the hand when the move is sent. A dropped card
 * stays on the pile until it is played, and returns to the hand if the play is refused, no colour is chosen or the turn
 * ends.
 */
export function useRenkMoves(
  view: RenkView,
  drag: RenkDrag,
  ghost: RefObject<ShowDragGhost | null>,
  refuseDrop: (view: RenkView) => void,
): RenkMovesState {
  const legal = useMemo(() => legalFromView(view), [view]);
  const isSending = useRef(false);
  const droppedId = useRef<string | null>(null);
  const ownPlay = useRef<{ droppedId: string | null; tapX: number | null }>({ droppedId: null, tapX: null });
  const [pick, setPick] = useState<{ id: string; turn: string } | null>(null);
  const [calledTurn, setCalledTurn] = useState<string | null>(null);
  const [tapPlay, setTapPlay] = useState<{ id: string; turn: string } | null>(null);

  const turn = turnKeyOf(view);
  const shownTurn = useRef(turn);
  const hasCalled = calledTurn === turn;
  const latest = useLatest({ view, legal, turn, said: hasCalled, pick, refuseDrop });

  const returnDropped = useCallback(() => {
    if (!droppedId.current) return;
    droppedId.current = null;
    ownPlay.current.droppedId = null;
    returnGhost(drag);
  }, [drag]);

  useLayoutEffect(() => {
    // Not every new view begins a new turn. If somebody leaves or loses the connection, a drag or the choice of a
    // colour must continue.
    const isNewTurn = shownTurn.current !== turn;
    shownTurn.current = turn;
    const floatingId = droppedId.current ?? (drag.on.value === 1 ? drag.id.value : null);
    if (floatingId === null) return;
    if (!view.myHand.some((card) => card.id === floatingId)) {
      // The card has been played, by the player or automatically because their time was up. The ghost disappears in the
      // frame in which the pile shows the card.
      droppedId.current = null;
      clearGhost(drag);
    } else if (isNewTurn) {
      if (droppedId.current) returnDropped();
      else returnGhost(drag);
    }
  }, [view, turn, drag, returnDropped]);

  const pickId = pick?.turn === turn && legal.playable.includes(pick.id) ? pick.id : null;
  useEffect(() => {
    if (!pick || pickId) return;
    setPick(null);
    returnDropped();
  }, [pick, pickId, returnDropped]);

  const send = useCallback(
    async (action: RenkAction) => {
      if (isSending.current) return;
      isSending.current = true;
      const isAccepted = await sendMoveAndWaitForView(action);
      isSending.current = false;
      if (isAccepted) return;
      setTapPlay(null);
      returnDropped();
    },
    [returnDropped],
  );

  const play = useCallback(
    (card: RenkCardData, tapX: number | null, color?: RenkColor) => {
      const { legal, turn, said: hasCalled } = latest.current;
      if (isSending.current || !legal.playable.includes(card.id)) return;
      if (tapX !== null) ownPlay.current.tapX = tapX;
      if (legal.needColor.includes(card.id) && !color) {
        setPick({ id: card.id, turn });
        return;
      }
      setPick(null);
      if (droppedId.current !== card.id) {
        ownPlay.current.droppedId = null;
        setTapPlay({ id: card.id, turn });
      }
      const callsLastCard = legal.needSonKart && hasCalled;
      void send({ type: 'play', cardId: card.id, ...(color && { color }), ...(callsLastCard && { sonKart: true }) });
    },
    [latest, send],
  );

  const handlers = useMemo(() => {
    const findCard = (cardId: string | null | undefined) =>
      latest.current.view.myHand.find((card) => card.id === cardId);
    const reports: HandCallbacks = {
      onTap: play,
      onTouch(cardId) {
        const card = findCard(cardId);
        if (card) ghost.current?.(card, latest.current.legal.playable.includes(cardId));
      },
      onDrop(cardId) {
        const { legal } = latest.current;
        const card = findCard(cardId);
        if (!card || isSending.current || !legal.playable.includes(cardId)) {
          returnGhost(drag);
          return;
        }
        ghost.current?.(card, false);
        droppedId.current = cardId;
        ownPlay.current.droppedId = cardId;
        play(card, null);
      },
      onBadDrop: () => latest.current.refuseDrop(latest.current.view),
    };
    return {
      reports,
      draw() {
        if (latest.current.legal.canDraw) void send({ type: 'draw' });
      },
      pass() {
        if (latest.current.legal.canPass) void send({ type: 'pass' });
      },
      playDrawn() {
        const card = findCard(latest.current.view.drawnId);
        ownPlay.current.tapX = null;
        if (card) play(card, null);
      },
      pickColor(color: RenkColor) {
        const card = findCard(latest.current.pick?.id);
        if (card) play(card, null, color);
        else setPick(null);
      },
      cancelPick() {
        setPick(null);
        returnDropped();
      },
      callLastCard: () => setCalledTurn(latest.current.turn),
    };
  }, [latest, play, send, returnDropped, drag, ghost]);

  const me = view.players[view.mySeat];
  const isCalled = legal.needSonKart ? hasCalled : me?.sonKart === true && me.cardCount === 1;
  return {
    legal,
    pickId,
    hiddenId: tapPlay?.turn === turn ? tapPlay.id : null,
    sonState: isCalled ? 'said' : legal.needSonKart ? 'ready' : 'off',
    ownPlay,
    ...handlers,
  };
}
