import { useLayoutEffect, useMemo, useRef, useState } from 'react';
import { playGameSfx } from '../../core/sounds';
import { buzz } from '../../core/store/prefs';
import { readOut } from '../../platform/readOut';
import type { LayoutFrame } from './layout';
import type { ModalNotice } from './MessageModal';
import { measureWindowBox } from './measureWindowBox';
import type { DragGhostHandle } from './PileDrag';
import type { Tile } from './rules/tiles';
import type { TileFlight } from './TileFlights';
import { centerIn, frameContains, type TableFlightAndNoticeActions, tileLandingEffectOf } from './tableFeedback';
import { tileName } from './tileName';

export type PileName = 'stock' | 'discard';

/** A game's rules for drawing. The functions are called while the player draws a tile, not during render. */
export interface PileDrawRules {
  rack(): readonly (Tile | null)[];
  /** Calls `listener` on every change of the rack. */
  subscribe(listener: () => void): () => void;
  /** Returns the discarded tile that the player can take. Called only while they can draw. */
  takeable(): Tile | null;
  /**
   * Returns the banner text that says why the player can't draw, null if they can, or undefined to ignore the touch.
   */
  refusal(pile: PileName): string | null | undefined;
  /** Draws a tile, into `slot` if that is free. Returns a notice if it failed. */
  draw(pile: PileName, dropped: boolean, slot?: number): ModalNotice | null;
  /** Returns the size of a tile while it is drawn from the pile. */
  sizeOf(pile: PileName): { w: number; h: number };
}

/** Distance from the rack within which a drawn tile can still be dropped. */
const DROP_MARGIN = 28;
/** Maximum wait for the service to send a drawn tile. If it takes longer, the tile appears without a flight. */
const VIEW_TIMEOUT_MS = 4000;

type DrawFlight = Pick<TileFlight, 'flip' | 'duration' | 'lift' | 'arc'>;

/** Handles draws by tap and by drag, and animates the drawn tiles. */
export function usePileDrawHandlers(stage: TableFlightAndNoticeActions, rules: PileDrawRules) {
  const ghost = useRef<DragGhostHandle>(null);
  const [dragged, setDragged] = useState<PileName | null>(null);
  const latest = useRef(rules);
  useLayoutEffect(() => {
    latest.current = rules;
  });

  const actions = useMemo(() => {
    const { places } = stage;
    const rack = () => latest.current.rack();

    /** Returns the slot of the first tile that wasn't in the rack before, or -1. */
    function newSlot(before: readonly (Tile | null)[]): number {
      const knownIds = new Set(before.map((tile) => tile?.id));
      return rack().findIndex((tile) => tile && !knownIds.has(tile.id));
    }

    /**
     * Calls `run` once the drawn tile is in the rack, unless that takes longer than `VIEW_TIMEOUT_MS`. If the service
     * has to send the tile, it arrives only with a later view of the match.
     */
    function afterDraw(before: readonly (Tile | null)[], run: () => void): void {
      if (newSlot(before) >= 0) {
        run();
        return;
      }
      const stop = () => {
        clearTimeout(timer);
        unsubscribe();
      };
      const timer = setTimeout(stop, VIEW_TIMEOUT_MS);
      const unsubscribe = latest.current.subscribe(() => {
        if (newSlot(before) < 0) return;
        stop();
        run();
      });
    }

    async function flyToRack(
      from: LayoutFrame | Promise<LayoutFrame | null>,
      before: readonly (Tile | null)[],
      size: { w: number; h: number },
      options: DrawFlight,
    ): Promise<void> {
      const slot = newSlot(before);
      const tile = rack()[slot];
      if (!tile) return;
      readOut(`Çektin: ${tileName(tile)}`);
      stage.setFlyingTile(tile.id);
      const [start, target] = await Promise.all([from, places.rack.current?.slotBox(slot)]);
      if (!stage.isOpen()) return;
      const layer = places.flights.current;
      if (!start || !target || !layer) return stage.landTile(tile.id);
      layer.launch([
        {
          tile,
          from: centerIn(start, size.w, size.h),
          fromW: size.w,
          fromH: size.h,
          to: target,
          w: target.w,
          h: target.h,
          duration: 340,
          lift: true,
          ...options,
          impact: tileLandingEffectOf(tile),
          onComplete: () => stage.landTile(tile.id),
        },
      ]);
    }

    /** Draws a tile and animates it, from `start` if it was dropped there. */
    function draw(pile: PileName, start?: LayoutFrame, slot?: number) {
      // Don't request a second tile before the last drawn one has arrived.
      if (stage.isDrawing()) return;
      const before = rack();
      const failure = latest.current.draw(pile, start !== undefined, slot);
      if (failure) return stage.refuse(failure.title, failure.message);
      playGameSfx('draw');
      buzz(40);
      const flight = { flip: pile === 'stock', ...(start && { lift: false, duration: 230, arc: 14 }) };
      afterDraw(before, () => {
        const from = start ?? measureWindowBox(pile === 'stock' ? places.stock : places.discards[3]);
        void flyToRack(from, before, latest.current.sizeOf(pile), flight);
      });
    }

    function tapPile(pile: PileName) {
      const reason = latest.current.refusal(pile);
      if (reason === null) draw(pile);
      else if (reason !== undefined) stage.deny(reason);
    }

    function dropDrawn(pile: PileName, x: number, y: number): boolean {
      setDragged(null);
      const target = places.rack.current;
      // Gets the rack's position only now, because the table's layout may have changed during the drag.
      const box = target?.box();
      if (!target || !box || !frameContains(box, x, y, DROP_MARGIN)) return false;
      const slot = target.hitSlot(x, y);
      const size = latest.current.sizeOf(pile);
      const start = { x: x - size.w / 2, y: y - 0.55 * size.h, ...size };
      draw(pile, start, slot >= 0 ? slot : undefined);
      return true;
    }

    /** Returns the touch handlers of one pile. */
    function pileHandlers(pile: PileName) {
      return {
        onTap: () => tapPile(pile),
        onStart(x: number, y: number) {
          places.rack.current?.remasure();
          const tile = pile === 'discard' ? latest.current.takeable() : null;
          const { w, h } = latest.current.sizeOf(pile);
          if (pile === 'stock' || tile) ghost.current?.show(tile, x, y, w, h);
          setDragged(pile);
        },
        onMove: (x: number, y: number) => ghost.current?.move(x, y),
        onDrop(x: number, y: number) {
          ghost.current?.hide();
          return dropDrawn(pile, x, y);
        },
        onCancel() {
          ghost.current?.hide();
          setDragged(null);
        },
      };
    }

    return { stock: pileHandlers('stock'), incoming: pileHandlers('discard') };
  }, [stage]);

  return { ...actions, ghost, dragged };
}

export type PileDrawHandlers = ReturnType<typeof usePileDrawHandlers>;
