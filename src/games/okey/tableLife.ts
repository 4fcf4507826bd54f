import { useEffect, useLayoutEffect, useRef } from 'react';
import { playGameSfx } from '../../core/sounds';
import { buzz } from '../../core/store/prefs';
import { useIsScreenVisible } from '../../ui/useIsScreenVisible';
import type { GameEvent } from '../engine';
import { prevSeat } from '../tilekit/rules/deal';
import { animateOthersDiscard, animateOthersDraw } from '../tilekit/seatFlights';
import type { TableFlightAndNoticeActions } from '../tilekit/tableFeedback';
import { relativeSeat } from '../tilekit/viewSeats';
import type { OkeyLayout } from './layout';
import { holdNextHand } from './play/okeyGame';
import { useOkeyStore } from './play/okeyStore';
import type { OkeyEvent } from './rules/steps';
import type { OkeySeatView } from './rules/view';
import { topTile } from './tableFacts';

interface ViewChange {
  events: GameEvent[];
  before: OkeySeatView | null;
  view: OkeySeatView;
}

const shownView = () => useOkeyStore.getState().view;

/**
 * Plays the events since the last render. For example, the tiles that other players draw and discard fly, and a shown
 * indicator is announced.
 */
export function useOkeyPlayback(
  stage: TableFlightAndNoticeActions,
  sizes: OkeyLayout['sizes'],
  onDeal: () => void,
): void {
  const seq = useOkeyStore((state) => state.events.seq);
  const unplayed = useRef<ViewChange[]>([]);
  const latestOnDeal = useRef(onDeal);
  useLayoutEffect(() => {
    latestOnDeal.current = onDeal;
  });

  // Collect the events of each step, because several steps can arrive before one render. Events from before this screen
  // opened are left out.
  useEffect(
    () =>
      useOkeyStore.subscribe(({ events, view }, { events: previous, view: before }) => {
        if (events.seq !== previous.seq && view) unplayed.current.push({ events: events.list, before, view });
      }),
    [],
  );

  // Use a layout effect, which runs before the frame is painted. Otherwise a discarded tile would appear in its slot
  // for a moment before it flies there.
  // biome-ignore lint/correctness/useExhaustiveDependencies: `seq` changes when there are new events
  useLayoutEffect(() => {
    for (const { events, before, view } of unplayed.current.splice(0)) {
      for (const event of events) playEvent(event, before, view, stage, sizes, latestOnDeal.current);
    }
  }, [seq, stage, sizes]);
}

function playEvent(
  gameEvent: GameEvent,
  before: OkeySeatView | null,
  view: OkeySeatView,
  stage: TableFlightAndNoticeActions,
  sizes: OkeyLayout['sizes'],
  onDeal: () => void,
): void {
  if (gameEvent.kind === 'round_start') {
    playGameSfx('shuffle');
    onDeal();
    return;
  }
  const event = gameEvent as OkeyEvent;
  if (event.kind === 'hand_end') return;
  const viewSeat = event.seat;
  const seat = relativeSeat(viewSeat, view.mySeat);
  if (event.kind === 'show') {
    playGameSfx('okey');
    buzz(50);
    void stage.announce(seat, seat === 0 ? 'GÖSTERGE! RAKİPLER −1' : 'GÖSTERGE', 'gold');
  }
  // The functions in tableMoves.ts animate the draws and discards that the player makes.
  if (seat === 0) return;
  if (event.kind === 'discard') {
    const tile = topTile(view.players[viewSeat].discards);
    const isLatest = () => topTile(shownView()?.players[viewSeat].discards ?? [])?.id === tile?.id;
    if (tile) animateOthersDiscard(stage, seat, tile, sizes, isLatest);
  }
  if (event.kind === 'draw') {
    const tile = event.from === 'discard' ? topTile(before?.players[prevSeat(viewSeat)].discards ?? []) : null;
    void animateOthersDraw(stage, seat, tile, sizes, () => shownView()?.turnSeq === view.turnSeq);
  }
}

/** Vibrates when the player's turn begins, or when the table opens during it. */
export function useTurnBuzz(myTurn: boolean): void {
  useEffect(() => {
    if (myTurn) buzz(55);
  }, [myTurn]);
}

/** Keeps a match on this phone from dealing the next hand while the player can't see the results of the last one. */
export function useHoldNextHand(isOver: boolean): void {
  const isUnseen = !useIsScreenVisible();
  useEffect(() => {
    if (isOver) holdNextHand(isUnseen);
  }, [isOver, isUnseen]);
  // When this screen closes, hold the next hand: the current one may end later, and the player couldn't see its
  // results.
  useEffect(() => () => holdNextHand(true), []);
}
