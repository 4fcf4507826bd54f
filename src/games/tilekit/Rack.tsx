import {
  type Ref,
  useCallback,
  useDeferredValue,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import { useSharedValue } from 'react-native-reanimated';
import { isFingerCarrying } from '../../ui/fingers';
import { memoWithStableCallbacks } from '../../ui/memoWithStableCallbacks';
import type { LayoutFrame } from './layout';
import { measureWindowBox } from './measureWindowBox';
import { type DragPosition, type GhostContent, isStillDragged } from './RackGhost';
import { type RackGridLayout, type RackSharedValues, RackTile } from './RackTile';
import { computeLayout, indexToPosition, positionToIndex, RACK_H, RACK_PAD, TILE_ASPECT } from './rackGeometry';
import { type RackCallbacks, useRackGesture } from './rackGesture';
import { rackSlotOccupancy, slotMap } from './rackPreview';
import { moveSlot } from './rules/moveSlot';
import { RACK_COLS, RACK_ROWS } from './rules/rackSize';
import type { Tile } from './rules/tiles';
import { ScreenReaderRack } from './ScreenReaderRack';
import { RackBackdrop } from './TableBackdrop';
import { fetchTilePictures } from './TilePicture';

// In a browser, fetch the tile images as soon as this code is loaded, usually before the player opens a table.
fetchTilePictures();

type Slots = (Tile | null)[];

export interface RackHandle {
  /** Measures the window box of a tile in this slot; null if the slot doesn't exist or can't be measured. */
  slotBox(slot: number): Promise<LayoutFrame | null>;
  /** Returns the slot under a window point, or -1. */
  hitSlot(x: number, y: number): number;
  /** Whether a window point is on the part of the rack with tiles, where a drop only sorts them. */
  covers(x: number, y: number): boolean;
  /** Returns the rack's last measured box in the window. */
  box(): LayoutFrame | null;
  /** Returns the id of a tapped tile that still waits for a second tap, or an empty string. */
  tapped(): string;
  remasure(): void;
}

export interface RackProps {
  ref?: Ref<RackHandle>;
  tiles: readonly (Tile | null)[];
  selected: readonly string[];
  hotIds?: readonly string[];
  /** Screen reader text for the ring around `hotIds`. */
  hotLabel?: string;
  /** Whether the player can discard a tile. In 101, they may first have to lay or return one that they have taken. */
  canThrow?: boolean;
  height?: number;
  spread?: boolean;
  tileAspect?: number;
  sideInset?: number;
  cols?: number;
  rows?: number;
  /** Id of a tile that is already in `tiles` but still flying to the rack. */
  flyingTileId?: string | null;
  /**
   * Shared with the ghost, the enlarged tile above the finger. The table draws the ghost, because the rack would clip
   * it.
   */
  drag: DragPosition;
  onSelect: (tileId: string) => void;
  onDoubleSelect?: (tileId: string) => void;
  onReorder: (from: number, to: number) => void;
  /** Called at a drop, before `onReorder`, with a window point. Returns whether the table took the tile. */
  onDiscardAttempt?: (tileId: string, x: number, y: number) => boolean;
  onDragTile?: (tileId: string | null) => void;
  onGhost?: (ghost: GhostContent | null) => void;
}

const NO_IDS: readonly string[] = [];
const NO_SLOTS: Slots = [];
/** Width until the rack has been measured. */
const INITIAL_WIDTH = 320;
/** A rack that measures this much or less has no layout yet. */
const MIN_BOX_SIZE = 8;

const fillSlots = (tiles: readonly (Tile | null)[], count: number): Slots =>
  Array.from({ length: count }, (_, slot) => tiles[slot] ?? null);

const isSame = (one: Slots, other: Slots) =>
  one.length === other.length && one.every((tile, slot) => tile === other[slot]);

const holdsAll = (slots: Slots, required: Slots) =>
  required.every((tile) => !tile || slots.some((held) => held?.id === tile.id));

/**
 * The player's rack. It keeps the order of its tiles itself, so that a dropped tile moves at once. The table is
 * notified of each change and responds with the authoritative list in `tiles`.
 */
export const Rack = memoWithStableCallbacks(function Rack(props: RackProps) {
  const { selected, hotIds = NO_IDS, hotLabel = '', height, flyingTileId, cols = RACK_COLS, rows = RACK_ROWS } = props;
  const view = useRef<View>(null);
  const box = useRef<LayoutFrame | null>(null);
  const [size, setSize] = useState<{ w: number; h: number } | null>(null);
  const { spread, tileAspect = TILE_ASPECT, sideInset } = props;
  const w = size?.w ?? INITIAL_WIDTH;
  const h = size?.h ?? height ?? RACK_H;
  const grid = useMemo(
    () => ({ ...computeLayout(w, h, spread, tileAspect, sideInset, cols, rows), cols, rows }),
    [w, h, spread, tileAspect, sideInset, cols, rows],
  );

  const { slots, values, calls } = useRackOrder(props, grid);
  const gesture = useRackGesture(values, calls);
  // Sorted by id, not by slot. Otherwise React would have to reorder the tiles' views after each move.
  const sortedTiles = useMemo(
    () => slots.filter((tile) => tile !== null).sort((a, b) => (a.id < b.id ? -1 : 1)),
    [slots],
  );

  // Render the visible tiles first, and only then the names for screen readers. Otherwise the tiles would respond to
  // the player's finger with a delay.
  const deferredSlots = useDeferredValue(slots, NO_SLOTS);

  const remasure = useCallback(() => {
    void measureWindowBox(view).then((found) => {
      if (found && found.w > MIN_BOX_SIZE && found.h > MIN_BOX_SIZE) box.current = found;
    });
  }, []);
  const onLayout = useCallback(
    ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
      setSize((before) =>
        before?.w === layout.width && before.h === layout.height ? before : { w: layout.width, h: layout.height },
      );
      remasure();
    },
    [remasure],
  );
  useImperativeHandle(props.ref, () => {
    const { slotW, slotH, tileW, tileH, originX } = grid;
    return {
      remasure,
      box: () => box.current,
      tapped: () => values.tapped.value,
      slotBox: async (slot) => {
        const found = slot >= 0 && slot < cols * rows ? await measureWindowBox(view) : null;
        if (!found) return null;
        const at = indexToPosition(slot, slotW, slotH, tileW, tileH, originX, cols);
        return { x: found.x + at.x, y: found.y + at.y, w: tileW, h: tileH };
      },
      hitSlot: (x, y) => {
        const found = box.current;
        return found ? positionToIndex(x - found.x, y - found.y, slotW, slotH, originX, cols, rows) : -1;
      },
      covers: (x, y) => {
        const found = box.current;
        if (!found || x < found.x || x > found.x + found.w) return false;
        return y >= found.y + RACK_PAD.top && y <= found.y + found.h;
      },
    };
  }, [grid, cols, rows, values, remasure]);

  return (
    <View ref={view} collapsable={false} onLayout={onLayout} style={[styles.rack, height ? { height } : styles.filled]}>
      <RackBackdrop layout={grid} rows={rows} />
      <GestureDetector gesture={gesture}>
        <View testID="rack" collapsable={false} style={styles.surface}>
          {sortedTiles.map((tile) =>
            tile.id === flyingTileId ? null : (
              <RackTile
                key={tile.id}
                tile={tile}
                index={slots.indexOf(tile)}
                selected={selected.includes(tile.id)}
                hot={hotIds.includes(tile.id)}
                width={grid.tileW}
                height={grid.tileH}
                values={values}
              />
            ),
          )}
        </View>
      </GestureDetector>
      <ScreenReaderRack
        slots={deferredSlots}
        grid={grid}
        selected={selected}
        hotIds={hotIds}
        hotLabel={hotLabel}
        canThrow={props.canThrow === true}
        onPress={props.onSelect}
        onThrow={props.onDoubleSelect ?? props.onSelect}
      />
      <View style={styles.frame} />
    </View>
  );
});

/**
 * Manages the order of the tiles. Drops and new lists from the table change it. React renders it, and the UI thread has
 * a copy.
 */
function useRackOrder(props: RackProps, grid: RackGridLayout) {
  const { tiles } = props;
  const count = grid.cols * grid.rows;
  const [slots, setSlots] = useState<Slots>(() => fillSlots(tiles, count));
  const order = useRef(slots);
  const latest = useRef({ props, grid });
  const values = useRackValues(grid, slots, props.drag);
  const { held } = values;

  // Drag callbacks can run at any time and need the last rendered values.
  useLayoutEffect(() => {
    latest.current = { props, grid };
  });

  const actions = useMemo(() => {
    const take = (next: Slots) => {
      order.current = next;
      values.slots.value = slotMap(next);
      values.occupied.value = rackSlotOccupancy(next);
      setSlots(next);
    };
    /**
     * Applies the table's list if it contains a tile that isn't on the rack. New tiles have to wait during a drag.
     * Without this function, they would appear only with the table's next list.
     */
    const takeWithheldTiles = () => {
      const { props, grid } = latest.current;
      const next = fillSlots(props.tiles, grid.cols * grid.rows);
      if (!holdsAll(order.current, next)) take(next);
    };
    const slotOf = (tileId: string) => order.current.findIndex((tile) => tile?.id === tileId);
    const releaseTile = (tileId: string) => {
      // Leaves `held` alone if a finger already holds the next tile.
      held.modify((tile) => {
        'worklet';
        return tile?.id === tileId ? null : tile;
      });
      latest.current.props.onGhost?.(null);
    };
    /** Runs `work` two frames later, to give the table time to respond to a drop. */
    const afterResponse = (work: () => void) => {
      // Skips `work` if a finger already holds the next tile by then.
      const later = () => isStillDragged(held.value) || work();
      requestAnimationFrame(() => requestAnimationFrame(later));
    };
    const end = (tileId: string) => {
      // The finger may still be down, but it holds no tile any more.
      isFingerCarrying.value = false;
      latest.current.props.onDragTile?.(null);
      releaseTile(tileId);
      takeWithheldTiles();
    };

    const calls: RackCallbacks = {
      begin(tileId) {
        const { props, grid } = latest.current;
        const tile = order.current[slotOf(tileId)];
        if (!tile) return end(tileId);
        props.onGhost?.({ tile, w: grid.tileW, h: grid.tileH });
        props.onDragTile?.(tileId);
      },
      drop(tileId, target, x, y) {
        const { props, grid } = latest.current;
        const from = slotOf(tileId);
        // The tile has just left the rack, which has ended the drag already.
        if (from < 0) return;
        props.onDragTile?.(null);
        if (props.onDiscardAttempt?.(tileId, x, y)) {
          // The table has taken the tile, so remove it from the rack. Its ghost stays visible for two more frames, to
          // give the table time to show the tile elsewhere. If the tile is still in the table's list then, it returns
          // to the rack.
          held.value = { id: tileId, slot: -1 };
          take(order.current.map((tile) => (tile?.id === tileId ? null : tile)));
          afterResponse(() => {
            releaseTile(tileId);
            takeWithheldTiles();
          });
          return;
        }
        releaseTile(tileId);
        if (target === from) return takeWithheldTiles();
        take(moveSlot(order.current, from, target, grid.cols, grid.rows));
        // Looks up the tile in the table's list, which has another order if the tiles were sorted during the drag.
        props.onReorder(
          props.tiles.findIndex((tile) => tile?.id === tileId),
          target,
        );
        afterResponse(takeWithheldTiles);
      },
      cancel(tileId) {
        if (slotOf(tileId) >= 0) end(tileId);
      },
      tap(tileId) {
        if (slotOf(tileId) >= 0) latest.current.props.onSelect(tileId);
      },
      doubleTap(tileId) {
        const { onSelect, onDoubleSelect = onSelect } = latest.current.props;
        if (slotOf(tileId) >= 0) onDoubleSelect(tileId);
      },
    };
    return { calls, take, slotOf, end };
  }, [values, held]);

  // Use a layout effect, which runs before the frame is painted. Otherwise the rack could show its previous tiles for
  // another frame.
  useLayoutEffect(() => {
    const next = fillSlots(tiles, count);
    const { take, slotOf, end } = actions;
    const tile = held.value;
    // During a drag, new tiles and a new order have to wait. The rack changes only if one of its tiles is gone.
    const isUnchanged = isStillDragged(tile) ? holdsAll(next, order.current) : isSame(next, order.current);
    if (isUnchanged) return;
    take(next);
    if (isStillDragged(tile) && slotOf(tile.id) < 0) end(tile.id);
  }, [tiles, count, actions, held]);

  useEffect(
    () => () => {
      // End the drag. `held` outlives this rack, and the player couldn't pick up a tile from the next one otherwise.
      if (held.value) actions.end(held.value.id);
      // If a finger is just picking up a tile, `begin` may run after this cleanup. It then has to find no tile, so that
      // it ends that drag too.
      order.current = NO_SLOTS;
    },
    [actions, held],
  );

  return { slots, values, calls: actions.calls };
}

function useRackValues(grid: RackGridLayout, slots: Slots, drag: DragPosition): RackSharedValues {
  const values = {
    ...drag,
    grid: useSharedValue(grid),
    slots: useSharedValue(slotMap(slots)),
    occupied: useSharedValue(rackSlotOccupancy(slots)),
    touched: useSharedValue(-1),
    touch: useSharedValue(0),
    tapped: useSharedValue(''),
  };
  const [stableValues] = useState(values);
  useLayoutEffect(() => {
    stableValues.grid.value = grid;
  }, [grid, stableValues]);
  return stableValues;
}

const styles = StyleSheet.create({
  rack: { overflow: 'hidden', borderRadius: 14 },
  filled: { flex: 1 },
  surface: { ...StyleSheet.absoluteFill },
  frame: {
    ...StyleSheet.absoluteFill,
    borderWidth: 1,
    borderRadius: 14,
    borderColor: 'rgba(0, 0, 0, 0.45)',
    pointerEvents: 'none',
  },
});
