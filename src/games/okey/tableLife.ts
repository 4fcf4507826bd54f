import { useEffect, useLayoutEffect, useRef } from 'react';
import { playGameSfx } from '../../core/sounds';
import { buzz } from '../../core/store/prefs';
import { useIsWatched } from '../../ui/useIsWatched';
import type { GameEvent } from '../engine';
import { prevSeat } from '../tilekit/rules/deal';
import { showDraw, showThrow } from '../tilekit/seatFlights';
import type { TableStage } from '../tilekit/tableStage';
import { relativeSeat } from '../tilekit/viewSeats';
import type { OkeyLayout } from './layout';
import { keepOkeyResults } from './play/okeyGame';
import { useOkeyStore } from './play/okeyStore';
import type { OkeyEvent } from './rules/steps';
import type { OkeySeatView } from './rules/view';
import { topOf } from './tableFacts';

interface News {
  events: GameEvent[];
  before: OkeySeatView | null;
  view: OkeySeatView;
}

const shownView = () => useOkeyStore.getState().view;

/** Shows what has happened at the table since the last picture: the others' draws and throws fly, what is shown is called out. */
export function useOkeyNews(stage: TableStage, sizes: OkeyLayout['sizes'], onDeal: () => void): void {
  const seq = useOkeyStore((state) => state.events.seq);
  const waiting = useRef<News[]>([]);
  const deal = useRef(onDeal);
  useLayoutEffect(() => {
    deal.current = onDeal;
  });

  // Two steps can come before one picture. What was there before the player looked is no news.
  useEffect(
    () =>
      useOkeyStore.subscribe(({ events, view }, { events: known, view: before }) => {
        if (events.seq !== known.seq && view) waiting.current.push({ events: events.list, before, view });
      }),
    [],
  );

  // Before the picture changes: a thrown tile must not flash in its slot and then fly there.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each step of the match brings its news
  useLayoutEffect(() => {
    for (const { events, before, view } of waiting.current.splice(0)) {
      for (const event of events) tell(event, before, view, stage, sizes, deal.current);
    }
  }, [seq, stage, sizes]);
}

function tell(
  news: GameEvent,
  before: OkeySeatView | null,
  view: OkeySeatView,
  stage: TableStage,
  sizes: OkeyLayout['sizes'],
  onDeal: () => void,
): void {
  if (news.kind === 'round_start') {
    playGameSfx('shuffle');
    onDeal();
    return;
  }
  const event = news as OkeyEvent;
  if (event.kind === 'hand_end') return;
  const viewSeat = event.seat;
  const seat = relativeSeat(viewSeat, view.mySeat);
  if (event.kind === 'show') {
    playGameSfx('okey');
    buzz(50);
    void stage.announce(seat, seat === 0 ? 'GÖSTERGE! RAKİPLER −1' : 'GÖSTERGE', 'gold');
  }
  // The player's own moves fly from under their finger.
  if (seat === 0) return;
  if (event.kind === 'discard') {
    const tile = topOf(view.players[viewSeat].discards);
    const isNews = () => topOf(shownView()?.players[viewSeat].discards ?? [])?.id === tile?.id;
    if (tile) showThrow(stage, seat, tile, sizes, isNews);
  }
  if (event.kind === 'draw') {
    const tile = event.from === 'discard' ? topOf(before?.players[prevSeat(viewSeat)].discards ?? []) : null;
    void showDraw(stage, seat, tile, sizes, () => shownView()?.turnSeq === view.turnSeq);
  }
}

/** The phone shakes when the player's turn begins. */
export function useTurnBuzz(myTurn: boolean): void {
  useEffect(() => {
    if (myTurn) buzz(55);
  }, [myTurn]);
}

/** The results of a hand are there to be read: against bots, the next one waits until the player can. */
export function useResultsKept(isOver: boolean): void {
  const isUnseen = !useIsWatched();
  useEffect(() => {
    if (isOver) keepOkeyResults(isUnseen);
  }, [isOver, isUnseen]);
  // The hand may also end while its table is put aside.
  useEffect(() => () => keepOkeyResults(true), []);
}
