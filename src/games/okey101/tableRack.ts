/*
 * Draws a tile from the stock or a discard pile, by tap or by a drag onto the rack, and flies it
 * to its slot. A draw keeps the old rack, changes the store, then compares the two racks to find
 * the new tile. A stock draw goes through a wait for that difference, which matters online; the
 * flight then measures both ends and hands the tile to the flight layer. The hook returns one set
 * of handlers per pile, the ref of the drag ghost and the pile being dragged.
 */
import { useMemo, useRef, useState } from 'react';
import { buzz } from '../../core/prefs';
import { useAppStore } from '../../core/store';
import { playGameSfx } from '../../ui/sounds';
import type { LayoutFrame, TableSizes } from '../tilekit/layout';
import type { TileFlight } from '../tilekit/TileFlights';
import { windowBox } from '../tilekit/windowBox';
import type { DragGhostHandle } from './PileDrag';
import { HAND_MAX, type RackSlots, type Tile } from './rules/tiles';
import { tableFacts } from './tableFacts';
import { centerIn, holdsPoint, impactOf, type TableStage } from './tableStage';

export type Pile = 'stock' | 'discard';

/** How far around the rack a drawn tile may be dropped. */
const DROP_MARGIN = 28;
/** The service's answer with the drawn tile may take so long and still be shown as a flight. */
const VIEW_WAIT_MS = 4000;

const now = () => useAppStore.getState();
const myRack = (): RackSlots => now().game?.players[0]?.rack ?? [];

/** The slot of the first tile that was not in the rack before. */
function newSlot(before: RackSlots): number {
  const known = new Set(before.map((tile) => tile?.id));
  // Gives -1 while nothing new has arrived. Indexing the rack with -1 yields undefined, which
  // flyToRack takes as "no flight".
  return myRack().findIndex((tile) => tile && !known.has(tile.id));
}

/** Runs once the drawn tile lies in the rack. Online it comes with a later view. */
function afterDraw(before: RackSlots, run: () => void): void {
  if (!now().game?.online || newSlot(before) >= 0) {
    run();
    return;
  }
  // Ends both the wait and the subscription. It may name the two constants below because it first
  // runs after both are set.
  const stop = () => {
    clearTimeout(timer);
    unsubscribe();
  };
  // After the time limit the wait ends silently: the draw stands, but a tile that comes later gets
  // no flight.
  const timer = setTimeout(stop, VIEW_WAIT_MS);
  const unsubscribe = useAppStore.subscribe(() => {
    // The store also reports changes that have nothing to do with the rack, so the wait goes on
    // until a new tile shows up.
    if (newSlot(before) < 0) return;
    // Unsubscribes before running, so that a store change made by the callback can't start it a
    // second time.
    stop();
    run();
  });
}

type DrawFlight = Pick<TileFlight, 'flip' | 'duration' | 'lift' | 'arc'>;

/** Draws by tap and by drag, and the flights of what was drawn. */
export function useTableRack(stage: TableStage, sizes: TableSizes) {
  const ghost = useRef<DragGhostHandle>(null);
  const [dragged, setDragged] = useState<Pile | null>(null);

  const actions = useMemo(() => {
    const { places } = stage;
    const sizeOf = (pile: Pile) =>
      pile === 'stock' ? { w: sizes.pileW, h: sizes.pileH } : { w: sizes.discardW, h: sizes.discardH };

    async function flyToRack(
      from: LayoutFrame | Promise<LayoutFrame | null>,
      before: RackSlots,
      size: { w: number; h: number },
      options: DrawFlight,
    ): Promise<void> {
      const slot = newSlot(before);
      const tile = myRack()[slot];
      if (!tile) return;
      // Marked before the measuring below, which takes time; landTile is the counterpart once the
      // flight is over.
      stage.setFlyingTile(tile.id);
      const [start, target] = await Promise.all([from, places.rack.current?.slotBox(slot)]);
      if (!stage.isOpen()) return;
      const layer = places.flights.current;
      // Without both boxes and the layer no flight can start, so the tile is landed at once
      // instead of staying marked as flying.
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
          impact: impactOf(tile),
          onComplete: () => stage.landTile(tile.id),
        },
      ]);
    }

    function drawn() {
      playGameSfx('draw');
      buzz(40);
    }

    /** What stands in the way of a draw, in the words of the banner. */
    function refusal(pile: Pile): string | null {
      // The order decides which message wins: turn first, then an earlier draw, then a full hand,
      // and the state of the pile last.
      const { game } = now();
      if (!game) return null;
      const { myTurn, tiles, takeable } = tableFacts(game);
      if (!myTurn) return 'SIRA SENDE DEĞİL';
      if (game.drawnThisTurn) return 'ZATEN ÇEKTİN';
      if (tiles >= HAND_MAX) return 'EL DOLU';
      if (pile === 'stock') return game.stockCount > 0 ? null : 'İSTİF BİTTİ';
      return takeable ? null : 'YERDE TAŞ YOK';
    }

    function tapPile(pile: Pile) {
      if (now().game?.phase !== 'playing') return;
      const why = refusal(pile);
      if (why) {
        void stage.announce(0, why, 'red');
        buzz(24);
        return;
      }
      // Must be read before the store changes. Read afterwards, it would already hold the drawn
      // tile and newSlot would find nothing.
      const before = myRack();
      if (pile === 'stock') {
        if (!now().drawFromStock()) {
          return stage.refuse('Çekemezsin', 'Sıra sende değil veya bu tur zaten çektin.');
        }
        afterDraw(before, () => void flyToRack(windowBox(places.stock), before, sizeOf(pile), { flip: true }));
      } else {
        const result = now().drawFromDiscard();
        if (!result.ok) return stage.refuse('Alınamadı', result.reason || 'Atılan taş yok veya zaten çektin.');
        void flyToRack(windowBox(places.discards[3]), before, sizeOf(pile), {});
      }
      drawn();
    }

    // Returns whether the drop landed on the rack or its margin, not whether the draw succeeded: a
    // refused draw also gives true.
    function dropDrawn(pile: Pile, rack: LayoutFrame | null, x: number, y: number): boolean {
      setDragged(null);
      if (!rack || !holdsPoint(rack, x, y, DROP_MARGIN)) return false;
      // A drop in the margin hits no slot. The -1 then becomes undefined, and the draw is made
      // without a wished slot.
      const hit = places.rack.current?.hitSlot(x, y) ?? -1;
      const slot = hit >= 0 ? hit : undefined;
      const size = sizeOf(pile);
      // The flight starts around the finger: centred across, with 55% of the height above it. For
      // a tile 100 high dropped at y 300, the top is at 245.
      const start = { x: x - size.w / 2, y: y - 0.55 * size.h, ...size };
      const before = myRack();
      const flight = { flip: pile === 'stock', lift: false, duration: 230, arc: 14 };
      const fly = () => void flyToRack(start, before, size, flight);
      if (pile === 'stock') {
        if (!now().drawFromStock(slot)) {
          stage.refuse('Çekilemedi', 'İstif boş veya bu tur zaten çektin.');
          return true;
        }
        afterDraw(before, fly);
      } else {
        const result = now().drawFromDiscard(slot);
        if (!result.ok) {
          stage.refuse('Çekilemedi', result.reason || 'Atılan taş yok veya bu tur zaten çektin.');
          return true;
        }
        fly();
      }
      drawn();
      return true;
    }

    /** The handlers of one pile's drag piece. */
    function pileHandlers(pile: Pile) {
      // Shared by onStart and onDrop. The measurement is asynchronous, and a drop before the first
      // one is done counts as outside the rack.
      let rack: LayoutFrame | null = null;
      return {
        onTap: () => tapPile(pile),
        onStart(x: number, y: number) {
          places.rack.current?.remasure();
          void windowBox(places.rackBox).then((box) => {
            rack = box;
          });
          const { game } = now();
          const tile: Tile | null = pile === 'discard' && game ? tableFacts(game).takeable : null;
          const { w, h } = sizeOf(pile);
          // The stock ghost is shown with a null tile, since its face isn't known yet. The discard
          // pile gets a ghost only if there is a tile to take.
          if (pile === 'stock' || tile) ghost.current?.show(tile, x, y, w, h);
          setDragged(pile);
        },
        onMove: (x: number, y: number) => ghost.current?.move(x, y),
        onDrop(x: number, y: number) {
          ghost.current?.hide();
          return dropDrawn(pile, rack, x, y);
        },
        onCancel() {
          ghost.current?.hide();
          setDragged(null);
        },
      };
    }

    return { stock: pileHandlers('stock'), incoming: pileHandlers('discard') };
  }, [stage, sizes]);

  return { ...actions, ghost, dragged };
}
