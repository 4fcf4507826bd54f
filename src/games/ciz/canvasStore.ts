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

/** The list without one stroke that is the same: two taps on one place are two dots. */
function withoutTwin(strokes: readonly CizStroke[], gone: CizStroke): readonly CizStroke[] {
  const at = strokes.findIndex((stroke) => sameStroke(stroke, gone));
  return at < 0 ? strokes : strokes.filter((_, i) => i !== at);
}

/**
 * What lies on the canvas: the drawing as the service has it, and the player's own pieces that are still on their way
 * there. Drawn pieces come many times a second, so they change this and not the table around.
 */
export class CizCanvasStore {
  pending: readonly CizStroke[] = [];
  /** When somebody last drew, on the phone's clock. */
  lastStrokeAt = 0;
  view: CizView;
  private source: CizView;
  private readonly listeners = new Set<() => void>();

  constructor(view: CizView) {
    this.view = { ...view, strokes: view.strokes.map(drawable) };
    this.source = view;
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
    const strokes = view.strokes
      .map(drawable)
      .map((stroke, i) => (held[i] && sameStroke(held[i], stroke) ? held[i] : stroke));
    const isSame = strokes.length === held.length && strokes.every((stroke, i) => stroke === held[i]);

    // A piece may have arrived while its echo was lost with the connection.
    const arrived = strokes.filter((stroke, i) => stroke !== held[i]);
    const isDrawing = isSameDrawing && view.phase === 'draw';
    this.pending = isDrawing ? arrived.reduce(withoutTwin, this.pending) : [];
    this.source = view;
    this.view = { ...view, strokes: isSame ? held : strokes };
    this.tell();
  }

  applyEvents(events: readonly GameEvent[]): void {
    const drawn = (events as readonly CizEvent[]).filter(({ kind }) => DRAWN.includes(kind));
    if (drawn.length === 0) return;
    for (const one of drawn) {
      const event = one.kind === 'stroke' ? { ...one, s: drawable(one.s) } : one;
      this.view = applyDrawEvent(this.view, event);
      if (event.kind !== 'stroke') continue;
      this.pending = withoutTwin(this.pending, event.s);
      this.lastStrokeAt = Date.now();
    }
    this.tell();
  }

  addPending(stroke: CizStroke): void {
    this.pending = [...this.pending, stroke];
    this.tell();
  }

  dropPending(stroke: CizStroke): void {
    if (!this.pending.includes(stroke)) return;
    this.pending = this.pending.filter((other) => other !== stroke);
    this.tell();
  }

  /** How many strokes can be seen. */
  total = (): number => this.view.strokes.length + this.pending.length;

  private tell(): void {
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
