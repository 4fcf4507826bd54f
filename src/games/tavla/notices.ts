import { useCallback } from 'react';
import { type GameEventBatch, useShownItemTimeout, useStateFromEvents } from '../../table/match/tableEvents';
import { DICE_THROW_MS } from './pieces';
import type { OpeningDice } from './rules/dice';
import type { TavlaEvent } from './rules/steps';
import type { TavlaView } from './rules/view';

export interface ToastData {
  text: string;
  /** Text for screen readers. */
  spokenText?: string;
  tone: 'info' | 'warn';
  ms: number;
  /**
   * For a toast about dice: `seq` of the event list that caused it. If that list contains the throw, the toast waits
   * until the dice have landed.
   */
  fall?: number;
}

/** The throw that decided who starts. */
interface OpeningThrow extends OpeningDice {
  starter: number;
  key: number;
}

/** Dice that couldn't be played. The turn has passed, but they stay visible for a while. */
interface LostThrow {
  dice: readonly number[];
  seat: number;
  key: number;
}

/** Temporary notices at the table. */
export interface TavlaEventNoticeState {
  seq: number;
  view: TavlaView;
  /** `seq` of the latest throw, until its dice have had time to land. With reduced motion, they don't tumble at all. */
  falling: number | null;
  toast: ToastData | null;
  lostThrow: LostThrow | null;
  opening: OpeningThrow | null;
}

const TOAST_MS = 2200;
const DOUBLE_MS = 3200;
const LOST_THROW_MS = 1900;

export const makeTextToastData = (text: string, tone: ToastData['tone'] = 'info'): ToastData => ({
  text,
  spokenText: text,
  tone,
  ms: TOAST_MS,
});

/** Applies new events. `opp` is the other player's name. */
export function updateTavlaEventNotices(
  notices: TavlaEventNoticeState,
  { seq, list }: GameEventBatch,
  view: TavlaView,
  opp: string,
): TavlaEventNoticeState {
  const next: TavlaEventNoticeState = { ...notices, seq, view };
  if (seq === notices.seq) return next;
  const isMine = (seat: number) => seat === view.mySeat;
  let thrown: readonly number[] | null = null;

  for (const event of list as readonly TavlaEvent[]) {
    if (event.kind === 'opening' || event.kind === 'roll') next.falling = seq;
    if (event.kind === 'opening') next.opening = { ...event, key: seq };
    if (event.kind === 'roll') {
      thrown = event.dice;
      const [first, second] = event.dice;
      if (first === second) {
        const text = isMine(event.seat)
          ? `Çift geldi! 4 kez ${first} oynarsın`
          : `${opp} çift attı: 4 kez ${first} oynar`;
        // Read out this toast only for the player's own throw, because `tavlaSpokenText` already announces the
        // opponent's dice.
        next.toast = {
          ...makeTextToastData(text),
          spokenText: isMine(event.seat) ? text : undefined,
          ms: DOUBLE_MS,
          fall: seq,
        };
      }
    }
    if (event.kind === 'noMove') {
      if (thrown) next.lostThrow = { dice: thrown, seat: event.seat, key: seq };
      const text = isMine(event.seat)
        ? 'Oynayacak hamlen yok, sıra geçti'
        : `${opp} ${view.bar[event.seat] > 0 ? 'kırık taşını sokamadı' : 'oynayamadı'}`;
      next.toast = { ...makeTextToastData(text), fall: seq };
    }
    // The opponent may move before the opening card has closed. The card would hide that move, so close it now.
    if (event.kind === 'move') next.opening = null;
    if (event.kind === 'move' && event.hit) {
      next.toast = isMine(event.seat)
        ? makeTextToastData('Rakibin taşını kırdın!')
        : makeTextToastData(`${opp} taşını kırdı!`, 'warn');
    }
  }
  return next;
}

/**
 * Returns the initial notices. They include the opening throw if it is among the latest events and no move has followed
 * it yet.
 */
function initialNotices(events: GameEventBatch, view: TavlaView): TavlaEventNoticeState {
  const isFresh = view.openingTurn && view.moves.length === 0;
  const event = (events.list as readonly TavlaEvent[]).find((told) => told.kind === 'opening');
  const opening = isFresh && event?.round === view.round ? { ...event, key: events.seq } : null;
  return { seq: events.seq, view, falling: opening && events.seq, toast: null, lostThrow: null, opening };
}

export function useTavlaEventNotices(view: TavlaView, opp: string, latestEvents: GameEventBatch, reduced: boolean) {
  const [notices, setNotices] = useStateFromEvents(
    view,
    (_seq, now: TavlaView) => initialNotices(latestEvents, now),
    (shown: TavlaEventNoticeState, events) => updateTavlaEventNotices(shown, events, view, opp),
  );
  const falls = !reduced && notices.falling !== null;
  useShownItemTimeout(notices.falling, DICE_THROW_MS, (gone) =>
    setNotices((now) => (now.falling === gone ? { ...now, falling: null } : now)),
  );
  const toast = falls && notices.toast?.fall === notices.falling ? null : notices.toast;
  useShownItemTimeout(toast, toast?.ms ?? 0, (gone) =>
    setNotices((now) => (now.toast === gone ? { ...now, toast: null } : now)),
  );
  useShownItemTimeout(notices.lostThrow, LOST_THROW_MS, (gone) =>
    setNotices((now) => (now.lostThrow === gone ? { ...now, lostThrow: null } : now)),
  );
  const say = useCallback((newToast: ToastData) => setNotices((now) => ({ ...now, toast: newToast })), [setNotices]);
  const closeOpening = useCallback(
    () => setNotices((now) => (now.opening ? { ...now, opening: null } : now)),
    [setNotices],
  );
  return { ...notices, falls, toast, say, closeOpening };
}
