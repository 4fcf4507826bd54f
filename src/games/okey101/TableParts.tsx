/*
 * Renders the parts of the 101 table that the player uses: the piles with the points meter, the
 * turn clock, the rack and the move buttons. The parts keep no game state themselves. They read
 * the game record and the facts about the turn, and hand taps and drags to the move handlers, the
 * draw handlers or the store. Discards are indexed by seat, with the player at 0 and the seat
 * whose tile the player may take at 3.
 */
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppStore } from '../../core/store';
import { GameButton } from '../tilekit/GameButtons';
import type { TableLayout } from '../tilekit/layout';
import type { PileDrawHandlers } from '../tilekit/pileDraws';
import { turnKeyOf } from '../tilekit/rules/turn';
import { abs, OpenMeter } from '../tilekit/TableControls';
import { ActionArea, BUTTON_GAP, DrawPiles, OwnDiscardPile } from '../tilekit/TablePiles';
import { TableRack, TileTableTurnClock } from '../tilekit/TileTable';
import { turnDeadline } from '../tilekit/turnClock';
import type { TileTableState } from '../tilekit/useTileTable';
import type { GameRecord } from './play/record';
import { OPEN_POINTS } from './rules/melds';
import { attachableTileIds, type Okey101TurnFacts, okey101TurnLabel } from './tableFacts';
import { getOkey101MoveButtons, type Okey101Moves } from './tableMoves';

/**
 * The facts must belong to the same game record that is passed with them, because the parts
 * combine both, for example to decide whether a draw is allowed.
 */
interface PartProps {
  game: GameRecord;
  facts: Okey101TurnFacts;
  table: TileTableState;
  layout: TableLayout;
  moves: Okey101Moves;
}

/**
 * Reads the store without subscribing to it, so a store change doesn't by itself render these
 * parts again.
 */
const getState = () => useAppStore.getState();

/** The piles that the player draws from and throws to, and the meter for the points of the player's tiles. */
export function PilesAndOpenMeter({
  game,
  facts,
  table,
  layout,
  moves,
  draws,
}: PartProps & { draws: PileDrawHandlers }) {
  const { me, mustDraw, mayDiscard, owes, takeable, openValue } = facts;
  // While game.drawing is set, neither pile accepts a draw, even if the player still has to draw.
  // Beyond this, the discard needs a takeable tile, and the stock needs at least one tile left.
  const mayDraw = mustDraw && !game.drawing;
  return (
    <>
      <DrawPiles
        table={table}
        layout={layout}
        draws={draws}
        incoming={game.lastDiscardBySeat[3]}
        canTake={mayDraw && takeable !== null}
        stockCount={game.stockCount}
        canDraw={mayDraw && game.stockCount > 0}
        indicator={game.indicator}
      />
      <View
        accessible
        accessibilityRole="image"
        accessibilityLabel={
          me.opened
            ? `Elin açık, elinde ${openValue} puan`
            : `Dizili ${openValue} puan, açmak için ${OPEN_POINTS} gerek`
        }
        style={[abs(layout.meter), styles.untouched]}
      >
        <OpenMeter
          value={openValue}
          target={me.opened ? me.openedPoints : OPEN_POINTS}
          opened={me.opened}
          size={layout.sizes.meter}
          compact={layout.landscape}
        />
      </View>
      <OwnDiscardPile
        table={table}
        layout={layout}
        tile={game.lastDiscardBySeat[0]}
        hot={mayDiscard}
        warn={owes}
        text={owes ? 'İŞLE' : 'AT'}
        onPress={moves.tapMyDiscard}
        onMeasure={moves.measureBoxes}
      />
    </>
  );
}

/**
 * Both active and mine follow myTurn, so this clock is active only during the player's own turn.
 */
export function Okey101TableClock({ game, facts, layout }: PartProps) {
  return (
    <TileTableTurnClock
      layout={layout}
      active={facts.myTurn}
      mine={facts.myTurn}
      turnKey={turnKeyOf(game)}
      deadline={turnDeadline(game)}
      onTimeout={getState().forceTimeoutTurn}
      warn={facts.owes}
      label={okey101TurnLabel(game, facts)}
    />
  );
}

export function MyRack(props: PartProps & { onDragTile: (tileId: string | null) => void }) {
  const { game, facts, table, layout, moves, onDragTile } = props;
  // The list is rebuilt only when the game object changes, so a game record has to be replaced
  // rather than changed in place. The tile taken from the discard pile is highlighted even if it
  // can't be attached to a meld.
  const hotIds = useMemo(() => {
    const owed = game.discardDrawTileId;
    return [...attachableTileIds(game), ...(owed ? [owed] : [])];
  }, [game]);
  return (
    <TableRack
      table={table}
      layout={layout}
      tiles={game.players[0].rack}
      selected={moves.selected}
      hotIds={hotIds}
      hotLabel="işlenir"
      canThrow={facts.mayDiscard}
      onSelect={moves.toggle}
      onDoubleSelect={moves.doubleTap}
      onReorder={getState().reorderMyRack}
      onDiscardAttempt={moves.dropTile}
      onDragTile={onDragTile}
      onMeasure={moves.measureBoxes}
    />
  );
}

/** The buttons for the player's moves, for example for opening the hand. */
export function MeldActionButtons({ facts, layout, moves }: PartProps) {
  const buttons = getOkey101MoveButtons(facts, moves);
  const { w, h } = layout.actions;
  // In landscape, up to three buttons stand in one column, and four or more in two. In portrait,
  // they all share one row.
  const columns = layout.landscape ? (buttons.length > 3 ? 2 : 1) : buttons.length;
  const rows = Math.ceil(buttons.length / columns);
  // The gaps between the columns are taken off before dividing. If the gap were 8, a width of 208
  // would give two columns of 100 each.
  const width = Math.floor((w - (columns - 1) * BUTTON_GAP) / columns);
  // In landscape the rows share the height, up to 48 each. In portrait the single row takes all of
  // it.
  const height = layout.landscape ? Math.min(48, Math.floor((h - (rows - 1) * BUTTON_GAP) / rows)) : h;
  // On a narrow button, the icon only fits above the label.
  const isStacked = width < 84 || (layout.landscape && height >= 36);
  // A stacked button keeps its full label down to a smaller width, because the icon takes no room
  // beside it. At a width of 80 the label stays whole; at 55 it loses a final " AÇ". Screen
  // readers still get the full label.
  const isShort = width < (isStacked ? 60 : 100);
  return (
    <ActionArea layout={layout}>
      {buttons.map((button) => (
        <GameButton
          key={button.label}
          {...button}
          label={isShort ? button.label.replace(/ AÇ$/, '') : button.label}
          a11yLabel={button.label}
          layout={isStacked ? 'stack' : 'row'}
          width={width}
          height={height}
        />
      ))}
    </ActionArea>
  );
}

/**
 * Touches on the meter's own box pass through to whatever lies beneath it.
 */
const styles = StyleSheet.create({ untouched: { pointerEvents: 'box-none' } });
