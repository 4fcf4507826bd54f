/*
 * Keeps what the table shows and says about the latest batch of events. `applyViewToDisplay`
 * combines each view and its events with the state before it, and two timeouts later clear the
 * toast and the banner. The hook also returns two callbacks that change the same state: one shows
 * a refusal as a toast, the other removes a flight by its key.
 */
import { useCallback } from 'react';
import { type GameEventBatch, useShownItemTimeout, useStateFromEvents } from '../../table/match/tableEvents';
import { useLatest } from '../../ui/useLatest';
import {
  describeRenkEvents,
  dropRefusal,
  makeToastData,
  type RenkBannerContent,
  renkAnnouncement,
  type ToastData,
} from './eventTexts';
import type { Point } from './layout';
import { BANNER_MS, type DrawnCardsFlightData } from './Notices';
import type { PotIncrease } from './Pot';
import type { RenkView } from './rules/view';
import { CARD_DRAW_GAP_MS } from './sounds';

interface TableDisplayState {
  /**
   * Number of the batch applied last. It tells a new batch from a view that changed without one.
   */
  seq: number;
  /**
   * The next view's hand is compared with the one in here to find new cards.
   */
  view: RenkView;
  toast: ToastData | null;
  /** Text for screen readers. */
  spokenText: string;
  /**
   * `key` is the number of the batch, so two banners with the same content still differ.
   */
  banner: (RenkBannerContent & { key: number }) | null;
  bump: PotIncrease | null;
  flights: DrawnCardsFlightData[];
}

const TOAST_MS = 2600;
/**
 * Limits the flights kept from earlier batches. Those of the new batch are added on top, so the
 * list can be longer.
 */
const MAX_OLD_FLIGHTS = 6;

/** Returns what a screen reader says about the table's current state if there are no events to describe. */
const describeState = (view: RenkView) => renkAnnouncement([{ kind: 'round_start' }], view, [], String);

const createTableDisplayState = (seq: number, view: RenkView): TableDisplayState => ({
  seq,
  view,
  toast: null,
  spokenText: describeState(view),
  banner: null,
  bump: null,
  flights: [],
});

interface SeatLookup {
  nameOf(seat: number): string;
  spokenNameOf(seat: number): string;
  /** Returns the start and end points for cards that fly to a seat. Null if the phone is set to reduce motion. */
  flightTo(seat: number): { from: Point; to: Point } | null;
}

/**
 * Whatever the new batch doesn't replace is carried over, so a toast stays when the next batch
 * brings none.
 */
function applyViewToDisplay(
  shown: TableDisplayState,
  { seq, list }: GameEventBatch,
  view: RenkView,
  seatLookup: SeatLookup,
): TableDisplayState {
  // The batch is already on show. The table's state is described again only if `view.seq` has
  // changed; otherwise the spoken text stays as it was.
  if (seq === shown.seq) {
    return { ...shown, view, spokenText: view.seq === shown.view.seq ? shown.spokenText : describeState(view) };
  }
  const { nameOf, spokenNameOf, flightTo } = seatLookup;
  const { toast, banner, draws, canak } = describeRenkEvents(list, view.mySeat, nameOf);
  // In batch 12, two draws get the keys `12-0` and `12-1` and start at 0 and 140 ms. A seat
  // without a path gets no flight.
  const flights = draws.flatMap(({ seat, count }, i): DrawnCardsFlightData[] => {
    const path = flightTo(seat);
    return path ? [{ key: `${seq}-${i}`, ...path, count, delay: i * CARD_DRAW_GAP_MS }] : [];
  });
  // New cards are found by comparing ids in the two hands, not from the events.
  const newCards = view.myHand.filter(({ id }) => !shown.view.myHand.some((held) => held.id === id));
  return {
    seq,
    view,
    toast: toast ?? shown.toast,
    spokenText: renkAnnouncement(list, view, newCards, spokenNameOf),
    banner: banner ? { ...banner, key: seq } : shown.banner,
    bump: canak ? { key: seq, add: view.canakUnit * view.players.length } : shown.bump,
    flights: flights.length > 0 ? [...shown.flights.slice(-MAX_OLD_FLIGHTS), ...flights] : shown.flights,
  };
}

/** Returns what the table shows of the latest events. Toasts and banners disappear after their time. */
export function useTableEventDisplay(view: RenkView, seatLookup: SeatLookup) {
  const [shown, setShown] = useStateFromEvents(view, createTableDisplayState, (before, events) =>
    applyViewToDisplay(before, events, view, seatLookup),
  );
  const { toast, banner } = shown;
  // The comparison keeps a newer toast that has replaced the expired one in the meantime.
  useShownItemTimeout(toast, TOAST_MS, (expired) =>
    setShown((now) => (now.toast === expired ? { ...now, toast: null } : now)),
  );
  useShownItemTimeout(banner, BANNER_MS, (expired) =>
    setShown((now) => (now.banner === expired ? { ...now, banner: null } : now)),
  );

  // Lets the callbacks below use the current setter without depending on it, so they needn't
  // change whenever it does.
  const latestSetShown = useLatest(setShown);
  return {
    ...shown,
    /** Tells the player why a dropped card can't be played. */
    refuseDrop: useCallback(
      (currentView: RenkView) =>
        latestSetShown.current((last) => ({ ...last, toast: makeToastData(dropRefusal(currentView), 'warn') })),
      [latestSetShown],
    ),
    endFlight: useCallback(
      (key: string) =>
        latestSetShown.current((last) => ({ ...last, flights: last.flights.filter((flight) => flight.key !== key) })),
      [latestSetShown],
    ),
  };
}
