/*
 * Places the draw and discard piles of a four-seat table, plus the sort buttons and an action
 * area, at the absolute positions in `layout`. One seat number indexes the layout boxes, the slot
 * refs and `hiddenDiscard` alike: 0 is the player, 3 the left neighbour, 1 and 2 the others. The
 * components hold no state of their own; tiles, permissions and handlers arrive as props, and
 * touches leave through the callbacks. The piles attach the refs in `table.stage.places`, which
 * tie each place on the screen to the shared table state.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { SortButtons, type SortButtonsProps } from './GameButtons';
import type { TableLayout } from './layout';
import { DraggableSource } from './PileDrag';
import type { PileDrawHandlers } from './pileDraws';
import type { Tile } from './rules/tiles';
import { abs, DiscardSlot, IndicatorWell, StockPile } from './TableControls';
import { getOtherSeatDiscardLabel } from './tileName';
import type { TileTableState } from './useTileTable';

interface PileProps {
  table: TileTableState;
  layout: TableLayout;
}

/** Returns the caption, or a blank that reserves its space. */
const caption = (text: string, shown: boolean) => (shown ? text : ' ');

interface OtherDiscardsProps extends PileProps {
  /**
   * Called during render, twice per seat (for the label and for the slot), so it has to be cheap
   * and give the same answer both times.
   */
  topOf: (seat: 1 | 2) => Tile | null;
  /** Shows a seat's whole discard pile. */
  onPress?: (seat: 1 | 2) => void;
}

/**
 * Starts with a comma because it is appended directly to a label that already names the seat and
 * its tile.
 */
const SHOW_ALL_HINT = ', hepsine bak';

/** Discards of the two players from whom this player never takes a tile. */
export function OtherDiscards({ table, layout, topOf, onPress }: OtherDiscardsProps) {
  const { discardW, discardH } = layout.sizes;
  // Without `onPress` the slot is announced as an image, leaves the tab order, and its wrapper
  // lets touches through. The role, hint, `tabIndex` and style must keep following the same
  // condition, or a screen reader would offer a button that does nothing.
  return ([2, 1] as const).map((seat) => (
    <MultiTouchButton
      key={seat}
      accessibilityRole={onPress ? 'button' : 'image'}
      accessibilityLabel={getOtherSeatDiscardLabel(seat, topOf(seat)) + (onPress ? SHOW_ALL_HINT : '')}
      tabIndex={onPress ? 0 : -1}
      style={[abs(layout.discards[seat]), !onPress && styles.untouched]}
      onPress={onPress && (() => onPress(seat))}
    >
      <DiscardSlot
        tileW={discardW}
        tileH={discardH}
        tile={topOf(seat)}
        hidden={table.hiddenDiscard === seat}
        slotRef={table.stage.places.discards[seat]}
      />
    </MultiTouchButton>
  ));
}

interface DrawPilesProps extends PileProps {
  /**
   * `incoming` and `stock` are spread into the two drag sources. `dragged` names the pile whose
   * tile is under way, so that the same tile isn't also drawn in its place.
   */
  draws: PileDrawHandlers;
  /** The tile in the left neighbour's discard slot. */
  incoming: Tile | null;
  /**
   * Drives the drag source, the highlight, the "AL" caption and the label together. It wins over
   * the hint for `onShowPile` in the label, although that handler is passed on in both cases.
   */
  canTake: boolean;
  /** Shows the whole pile. */
  onShowPile?: () => void;
  stockCount: number;
  /**
   * Enables the stock and extends its label: with 48 tiles it reads "İstifte 48 taş, çek" when
   * true and "İstifte 48 taş" when false.
   */
  canDraw: boolean;
  indicator: Tile | null;
}

/** The piles that the player draws from, and the indicator. */
export function DrawPiles(props: DrawPilesProps) {
  const { table, layout, draws, incoming, canTake, onShowPile, stockCount, canDraw, indicator } = props;
  const { places } = table.stage;
  const { discardW, discardH, pileW, pileH } = layout.sizes;
  return (
    <>
      <View style={[abs(layout.discards[3]), styles.raised]}>
        <DraggableSource
          label={getOtherSeatDiscardLabel(3, incoming) + (canTake ? ', al' : onShowPile ? SHOW_ALL_HINT : '')}
          enabled={canTake}
          {...draws.incoming}
          onShowPile={onShowPile}
        >
          <DiscardSlot
            tileW={discardW}
            tileH={discardH}
            tile={incoming}
            hot={canTake}
            grow
            hidden={draws.dragged === 'discard' || table.hiddenDiscard === 3}
            caption={caption('AL', canTake)}
            slotRef={places.discards[3]}
          />
        </DraggableSource>
      </View>
      <View style={abs(layout.stock)}>
        <DraggableSource
          label={`İstifte ${stockCount} taş${canDraw ? ', çek' : ''}`}
          enabled={canDraw}
          {...draws.stock}
        >
          <StockPile
            tileW={pileW}
            tileH={pileH}
            count={stockCount}
            hot={canDraw}
            lifted={draws.dragged === 'stock'}
            anchorRef={places.stock}
          />
        </DraggableSource>
      </View>
      <View style={[abs(layout.indicator), styles.untouched]}>
        <IndicatorWell tileW={pileW} tileH={pileH} indicator={indicator} />
      </View>
    </>
  );
}

/**
 * The button and the slot inside it carry separate refs, `myDiscard` and `discards[0]`, so the
 * touch area and the tile's own box can be located independently.
 */
interface OwnDiscardPileProps extends PileProps {
  tile: Tile | null;
  /** Whether the player can discard. With `warn`, they first have to lay or return the tile that they have taken. */
  hot: boolean;
  warn?: boolean;
  /**
   * Shown only while `hot`; otherwise a blank keeps the line's height, so the pile doesn't shift
   * when the turn changes.
   */
  text: string;
  onPress: () => void;
  /**
   * Runs after the first layout and again when the button's layout changes, so it must tolerate
   * repeated calls.
   */
  onMeasure: () => void;
}

/** The player's own discard pile. */
export const OwnDiscardPile = ({ table, layout, tile, hot, warn, text, onPress, onMeasure }: OwnDiscardPileProps) => (
  <MultiTouchButton
    ref={table.stage.places.myDiscard}
    accessibilityRole="button"
    accessibilityLabel="Taş at"
    style={({ pressed }) => [abs(layout.discards[0]), styles.raised, pressed && styles.pressed]}
    onLayout={onMeasure}
    onPress={onPress}
  >
    <DiscardSlot
      tileW={layout.sizes.discardW}
      tileH={layout.sizes.discardH}
      tile={tile}
      hot={hot}
      warn={warn}
      hidden={table.hiddenDiscard === 0}
      caption={caption(text, hot)}
      slotRef={table.stage.places.discards[0]}
    />
  </MultiTouchButton>
);

/**
 * `layout.sort` supplies both the position and the size, and the buttons are stacked vertically in
 * landscape.
 */
export const RackSortButtons = ({ layout, onSort }: Pick<PileProps, 'layout'> & Pick<SortButtonsProps, 'onSort'>) => (
  <View style={[abs(layout.sort), styles.raised]}>
    <SortButtons width={layout.sort.w} height={layout.sort.h} vertical={layout.landscape} onSort={onSort} />
  </View>
);

/** Area for the buttons that differ between the two Okey games. */
export const ActionArea = ({ layout, children }: Pick<PileProps, 'layout'> & { children: ReactNode }) => (
  <View style={[abs(layout.actions), styles.actions]}>{children}</View>
);

/** Space between two buttons. */
export const BUTTON_GAP = 6;

const styles = StyleSheet.create({
  untouched: { pointerEvents: 'box-none' },
  // These parts are in front of the rack.
  raised: { zIndex: 20 },
  pressed: { opacity: 0.85 },
  actions: { zIndex: 20, flexDirection: 'row', flexWrap: 'wrap', gap: BUTTON_GAP },
});
