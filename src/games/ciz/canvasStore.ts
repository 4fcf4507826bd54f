import { useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { syncGameSession, useGameSession } from '../../core/service/gameSession';
import type { GameEvent, SeatView } from '../engine';
import type { CizStroke } from './rules/match';
import type { CizEvent } from './rules/steps';
import { applyDrawEvent, type CizView } from './rules/view';
import { sameStroke } from './strokes';

const isCizView = (view: SeatView | null): view is CizView => view?.gameType === 'ciz';

const DRAWN = ['stroke', 'undo', 'clear'];

const NOTHING: CizStroke = { c: 0, w: 0, e: true, p: [] };

/** What came without points can't be drawn, but keeps its place: strokes are taken back by their number. */
const drawable = (stroke: CizStroke): CizStroke => (stroke?.p?.length >= 2 ? stroke : NOTHING);

const without = (strokes: readonly CizStroke[], gone: CizStroke) => strokes.filter((stroke) => stroke !== gone);

/**
 * What lies on the canvas: the drawing as the service has it, and the player's own pieces that are still on their way
 * there, both without what the player has taken back. Drawn pieces come many times a second, so they change this and not
 * the table around.
 */
export class CizCanvasStore {
  strokes: readonly CizStroke[] = [];
  pending: readonly CizStroke[] = [];
  private underway: readonly CizStroke[] = [];
  /** Taken back on this phone. The service may still have to hear of it. */
  private readonly hidden = new WeakSet<CizStroke>();
  /** When somebody last drew, on the phone's clock. */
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

  /** A whole view from the service. Strokes that are on the canvas stay the records that they are: nothing redraws them. */
  setView(view: CizView): void {
    if (view === this.source) return;
    const isSameDrawing = view.drawNo === this.source.drawNo;
    const held = isSameDrawing ? this.view.strokes : [];
    if (!isSameDrawing || view.phase !== 'draw') this.underway = [];
    // A piece may have arrived while its echo was lost with the connection.
    const strokes = view.strokes
      .map(drawable)
      .map((stroke, i) => (held[i] && sameStroke(held[i], stroke) ? held[i] : this.arrive(stroke)));
    const isSame = strokes.length === held.length && strokes.every((stroke, i) => stroke === held[i]);
    this.source = view;
    this.view = { ...view, strokes: isSame ? held : strokes };
    this.tell();
  }

  applyEvents(events: readonly GameEvent[]): void {
    const drawn = (events as readonly CizEvent[]).filter(({ kind }) => DRAWN.includes(kind));
    if (drawn.length === 0) return;
    for (const one of drawn) {
      const event = one.kind === 'stroke' ? { ...one, s: this.arrive(drawable(one.s)) } : one;
      this.view = applyDrawEvent(this.view, event);
      if (event.kind === 'stroke') this.lastStrokeAt = Date.now();
    }
    this.tell();
  }

  /** A stroke that the service sends. The player's own stays the record that it is. */
  private arrive(stroke: CizStroke): CizStroke {
    const own = this.underway.find((piece) => sameStroke(piece, stroke));
    if (own) this.underway = without(this.underway, own);
    return own ?? stroke;
  }

  addPending(stroke: CizStroke): void {
    this.underway = [...this.underway, stroke];
    this.tell();
  }

  dropPending(stroke: CizStroke): void {
    if (!this.underway.includes(stroke)) return;
    this.underway = without(this.underway, stroke);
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

  /** How many strokes can be seen. */
  total = (): number => this.strokes.length + this.pending.length;

  private tell(): void {
    const isSeen = (stroke: CizStroke) => !this.hidden.has(stroke);
    const seenOf = (strokes: readonly CizStroke[]) => (strokes.every(isSeen) ? strokes : strokes.filter(isSeen));
    this.strokes = seenOf(this.view.strokes);
    this.pending = seenOf(this.underway);
    for (const listener of this.listeners) listener();
  }
}

/** The table's canvas, fed by the running game for as long as the table is shown. */
export function useCizCanvasStore(view: CizView): CizCanvasStore {
  const [store] = useState(() => new CizCanvasStore(view));
  useLayoutEffect(() => {
    const first = useGameSession.getState();
    if (isCizView(first.view)) store.setView(first.view);
    // What was drawn while the table was out of sight came as events alone.
    if (first.events.light) syncGameSession();
    return useGameSession.subscribe((now, before) => {
      if (now.view !== before.view) {
        if (isCizView(now.view)) store.setView(now.view);
      } else if (now.events !== before.events && now.events.light) store.applyEvents(now.events.list);
    });
  }, [store]);
  return store;
}

/** One value of the canvas: the component is drawn again only when it changes. */
export const useCanvasValue = <Value>(store: CizCanvasStore, select: (store: CizCanvasStore) => Value): Value =>
  useSyncExternalStore(store.subscribe, () => select(store));
