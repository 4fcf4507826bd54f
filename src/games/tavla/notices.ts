import { useCallback } from 'react';
import { type EventList, useEventState, useItemTimeout } from '../../table/match/tableEvents';
import { THROW_MS } from './pieces';
import type { Opening } from './rules/dice';
import type { TavlaEvent } from './rules/steps';
import type { TavlaView } from './rules/view';

export interface Toast {
  text: string;
  /** Text for screen readers. */
  spokenText?: string;
  tone: 'info' | 'warn';
  ms: number;
  /** `seq` of the throw that the toast is about. It waits until those dice have landed. */
  fall?: number;
}

/** The throw that decided who starts. */
interface OpeningThrow extends Opening {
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
export interface Notices {
  seq: number;
  view: TavlaView;
  /** `seq` of the throw whose dice are still tumbling. Until they land, no text reveals them. */
  falling: number | null;
  toast: Toast | null;
  lostThrow: LostThrow | null;
  opening: OpeningThrow | null;
}

const TOAST_MS = 2200;
const DOUBLE_MS = 3200;
const LOST_THROW_MS = 1900;

export const toast = (text: string, tone: Toast['tone'] = 'info'): Toast => ({
  text,
  spokenText: text,
  tone,
  ms: TOAST_MS,
});

/** Applies new events. `opp` is the other player's name. */
export function updateNotices(notices: Notices, { seq, list }: EventList, view: TavlaView, opp: string): Notices {
  const next: Notices = { ...notices, seq, view };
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
        // By now, screen readers have announced the opponent's dice and first move.
        next.toast = { ...toast(text), spokenText: isMine(event.seat) ? text : undefined, ms: DOUBLE_MS, fall: seq };
      }
    }
    if (event.kind === 'noMove') {
      if (thrown) next.lostThrow = { dice: thrown, seat: event.seat, key: seq };
      const text = isMine(event.seat)
        ? 'Oynayacak hamlen yok, sıra geçti'
        : `${opp} ${view.bar[event.seat] > 0 ? 'kırık taşını sokamadı' : 'oynayamadı'}`;
      next.toast = { ...toast(text), fall: seq };
    }
    // The opponent may move before the opening card has closed, and it would hide that move.
    if (event.kind === 'move') next.opening = null;
    if (event.kind === 'move' && event.hit) {
      next.toast = isMine(event.seat) ? toast('Rakibin taşını kırdın!') : toast(`${opp} taşını kırdı!`, 'warn');
    }
  }
  return next;
}

/** Returns the initial notices. They include the opening throw if no move has followed it yet. */
function openNotices(events: EventList, view: TavlaView): Notices {
  const isFresh = view.openingTurn && view.moves.length === 0;
  const event = (events.list as readonly TavlaEvent[]).find((told) => told.kind === 'opening');
  const opening = isFresh && event?.round === view.round ? { ...event, key: events.seq } : null;
  return { seq: events.seq, view, falling: opening && events.seq, toast: null, lostThrow: null, opening };
}

export function useNotices(view: TavlaView, opp: string, eventsNow: EventList, still: boolean) {
  const [notices, change] = useEventState(
    view,
    (_seq, now: TavlaView) => openNotices(eventsNow, now),
    (shown: Notices, events) => updateNotices(shown, events, view, opp),
  );
  const falls = !still && notices.falling !== null;
  useItemTimeout(notices.falling, THROW_MS, (gone) =>
    change((now) => (now.falling === gone ? { ...now, falling: null } : now)),
  );
  const toast = falls && notices.toast?.fall === notices.falling ? null : notices.toast;
  useItemTimeout(toast, toast?.ms ?? 0, (gone) =>
    change((now) => (now.toast === gone ? { ...now, toast: null } : now)),
  );
  useItemTimeout(notices.lostThrow, LOST_THROW_MS, (gone) =>
    change((now) => (now.lostThrow === gone ? { ...now, lostThrow: null } : now)),
  );
  const say = useCallback((said: Toast) => change((now) => ({ ...now, toast: said })), [change]);
  const closeOpening = useCallback(() => change((now) => (now.opening ? { ...now, opening: null } : now)), [change]);
  return { ...notices, falls, toast, say, closeOpening };
}
