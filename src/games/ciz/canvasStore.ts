import { useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { syncGameSession, useGameSession } from '../../core/service/gameSession';
import type { GameEvent, SeatView } from '../engine';
import type { CizStroke } from './rules/match';
import type { CizEvent } from './rules/steps';
import { applyDrawEvent, type CizView } from './rules/view';
import { sameStroke } from './strokes';

const isCizView = (view: SeatView | null): view is CizView => view?.gameType === 'ciz';

const DRAWING_EVENTS = ['stroke', 'undo', 'clear'];

const EMPTY_STROKE: CizStroke = { c: 0, w: 0, e: true, p: [] };

/**
 * Returns the stroke, or `EMPTY_STROKE` if it has no points and can't be drawn. Such a stroke has to stay in the list,
 * because `undo` always removes the last one.
 */
const drawable = (stroke: CizStroke): CizStroke => (stroke?.p?.length >= 2 ? stroke : EMPTY_STROKE);

const without = (strokes: readonly CizStroke[], removed: CizStroke) => strokes.filter((stroke) => stroke !== removed);

/**
 * Holds the strokes on the canvas: `strokes`, which the service has confirmed, and `pending`, the player's own that it
 * hasn't confirmed yet. Neither includes what the player has undone or cleared. Strokes arrive many times a second, so
 * they update this store instead of re-rendering the whole table.
 */
export class CizCanvasStore {
  strokes: readonly CizStroke[] = [];
  pending: readonly CizStroke[] = [];
  private inFlight: readonly CizStroke[] = [];
  /** Strokes undone or cleared on this phone. The service may not know yet. */
  private readonly hidden = new WeakSet<CizStroke>();
  /** When the last stroke arrived as an event, by the phone's clock */
  lastStrokeAt = 0;
  view: CizView;
  private source: CizView;
  private readonly listeners = new Set<() => void>();

  constructor(view: CizView) {
    this.view = { ...view, strokes: view.strokes.map(drawable) };
    this.source = view;
    this.tell();
  }

  subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  };

  /**
   * Applies a complete view from the service. Strokes that are already on the canvas keep their objects, so they aren't
   * redrawn.
   */
  setView(view: CizView): void {
    if (view === this.source) return;
    const isSameDrawing = view.drawNo === this.source.drawNo;
    const currentStrokes = isSameDrawing ? this.view.strokes : [];
    if (!isSameDrawing || view.phase !== 'draw') this.inFlight = [];
    // The view may contain pending pieces, if the events that confirmed them were lost with the connection.
    // `matchPending` finds these pieces.
    const strokes = view.strokes
      .map(drawable)
      .map((stroke, i) =>
        currentStrokes[i] && sameStroke(currentStrokes[i], stroke) ? currentStrokes[i] : this.matchPending(stroke),
      );
    const isSame =
      strokes.length === currentStrokes.length && strokes.every((stroke, i) => stroke === currentStrokes[i]);
    this.source = view;
    this.view = { ...view, strokes: isSame ? currentStrokes : strokes };
    this.tell();
  }

  applyEvents(events: readonly GameEvent[]): void {
    const drawn = (events as readonly CizEvent[]).filter(({ kind }) => DRAWING_EVENTS.includes(kind));
    if (drawn.length === 0) return;
    for (const received of drawn) {
      const event = received.kind === 'stroke' ? { ...received, s: this.matchPending(drawable(received.s)) } : received;
      this.view = applyDrawEvent(this.view, event);
      if (event.kind === 'stroke') this.lastStrokeAt = Date.now();
    }
    this.tell();
  }

  /**
   * Returns the object to keep for a stroke from the service. If the stroke confirms one of the player's own pending
   * pieces, returns that piece. If the player has already undone the piece, it then stays hidden.
   */
  private matchPending(stroke: CizStroke): CizStroke {
    const own = this.inFlight.find((piece) => sameStroke(piece, stroke));
    if (own) this.inFlight = without(this.inFlight, own);
    return own ?? stroke;
  }

  addPending(stroke: CizStroke): void {
    this.inFlight = [...this.inFlight, stroke];
    this.tell();
  }

  dropPending(stroke: CizStroke): void {
    if (!this.inFlight.includes(stroke)) return;
    this.inFlight = without(this.inFlight, stroke);
    this.tell();
  }

  hide(strokes: readonly CizStroke[]): void {
    for (const stroke of strokes) this.hidden.add(stroke);
    this.tell();
  }

  bringBack(strokes: readonly CizStroke[]): void {
    for (const stroke of strokes) this.hidden.delete(stroke);
    this.tell();
  }

  /** Number of strokes, without those that were undone or cleared */
  total = (): number => this.strokes.length + this.pending.length;

  private tell(): void {
    const isVisible = (stroke: CizStroke) => !this.hidden.has(stroke);
    const visibleOf = (strokes: readonly CizStroke[]) =>
      strokes.every(isVisible) ? strokes : strokes.filter(isVisible);
    this.strokes = visibleOf(this.view.strokes);
    this.pending = visibleOf(this.inFlight);
    for (const listener of this.listeners) listener();
  }
}

/** Returns the store of the table's canvas, which follows the running game while the table is mounted. */
export function useCizCanvasStore(view: CizView): CizCanvasStore {
  const [store] = useState(() => new CizCanvasStore(view));
  useLayoutEffect(() => {
    const session = useGameSession.getState();
    if (isCizView(session.view)) store.setView(session.view);
    // Strokes drawn while the table was unmounted arrived only as events, so request a complete view.
    if (session.events.light) syncGameSession();
    return useGameSession.subscribe((now, before) => {
      if (now.view !== before.view) {
        if (isCizView(now.view)) store.setView(now.view);
      } else if (now.events !== before.events && now.events.light) store.applyEvents(now.events.list);
    });
  }, [store]);
  return store;
}

/** Selects one value of the canvas. Other changes of the canvas don't re-render the component. */
export const useCanvasValue = <Value>(store: CizCanvasStore, select: (store: CizCanvasStore) => Value): Value =>
  useSyncExternalStore(store.subscribe, () => select(store));
