/*
 * Shows the 101 Okey match from the app store and chooses between a background while leaving, a
 * placeholder, the results and the table itself. `Okey101Screen` runs the hooks for the stage, the
 * moves, the playback and the end of a hand, and hands their results down, so that this state
 * survives a switch between the views. `Table` adds what matters only while the tiles are visible,
 * such as the dragged tile. Taps and drags end in store actions, and the changed match then comes
 * back through `useAppStore`.
 */
import { useEffect, useMemo, useState } from 'react';
import { playGameSfx } from '../../core/sounds';
import { useAppStore } from '../../core/store';
import { onAppActive } from '../../platform/appState';
import { ChatToasts } from '../tilekit/ChatBar';
import { computeTableLayout, type TableLayout } from '../tilekit/layout';
import { RoundPill } from '../tilekit/TableControls';
import { OtherDiscards, RackSortButtons } from '../tilekit/TablePiles';
import {
  LeavingTableBackground,
  reconnectingText,
  TableGiftSheet,
  TableNoticeModal,
  TablePlaceholder,
  TileTable,
} from '../tilekit/TileTable';
import { turnDeadline } from '../tilekit/turnClock';
import { type TileTableState, useTableLayout, useTileTable } from '../tilekit/useTileTable';
import { HandEndCard } from './HandEndCard';
import { MeldArea } from './MeldArea';
import { useHandEndCard, useMatchGains } from './matchEnd';
import { useOkey101Playback, useReplaceLeavers } from './opponentMoves';
import { type GameRecord, get101Game } from './play/record';
import { RoundResults } from './Results';
import { Rules101Sheet } from './Rules101Sheet';
import { MeldActionButtons, MyRack, Okey101TableClock, PilesAndOpenMeter } from './TableParts';
import { useOkey101DrawHandlers } from './tableDraws';
import { commaSeparatedAcceptingMeldIds, okey101TurnFacts } from './tableFacts';
import { type Okey101Moves, useOkey101Moves } from './tableMoves';

/**
 * Reads the store at the moment of the call, so callbacks that live longer than one render don't
 * work with an old match.
 */
const getState = () => useAppStore.getState();
/**
 * Also true when the store holds no match of this game.
 */
const playsHere = () => !get101Game(getState())?.online;
/**
 * The strict comparison turns a missing match or a missing flag into false.
 */
const isDrawing = () => get101Game(getState())?.drawing === true;

/** The table of 101 Okey. It shows the match in the app store, which also handles every move. */
export function Okey101Screen() {
  const game = useAppStore(get101Game);
  const online = useAppStore((state) => state.online);
  const table = useTileTable(game, { bannerPosition: 'middle', runsOnPhone: playsHere, isDrawing });
  const { stage, exit } = table;
  const layout = useTableLayout(computeTableLayout);
  const handEnd = useHandEndCard(game, stage);
  const moves = useOkey101Moves(stage, layout, game);
  useOkey101Playback(game, stage, layout.sizes);
  useReplaceLeavers(game);
  useBotsAwake();

  // React needs the same hooks in every render, so any new hook belongs above this first return.
  // Leaving is checked before the match, because the placeholder would otherwise appear as soon as
  // the match is gone from the store.
  if (exit.leaving) return <LeavingTableBackground />;
  if (!game || game.phase === 'lobby' || game.players.length === 0) {
    const preparing = online ? 'Oyun sunucusuna bağlanılıyor…' : 'Oyun hazır değil';
    return <TablePlaceholder status={online?.status} info={online?.info} preparing={preparing} exit={exit} />;
  }
  // `handEnd.holds` keeps the table up for a while after the hand has finished. Without it the
  // results would cover the last move and an open gift sheet at once.
  if (game.phase === 'finished' && !handEnd.holds) return <Results game={game} table={table} />;
  return (
    <>
      <Table
        game={game}
        connectionText={online && reconnectingText(online)}
        table={table}
        layout={layout}
        moves={moves}
      />
      <TableNoticeModal table={table} />
      {handEnd.shown ? <HandEndCard game={game} onSkip={handEnd.skip} /> : null}
      <TableGiftSheet table={table} />
    </>
  );
}

/**
 * Lets the bots continue when the player returns to the table or to the app, in case their chain of turns was
 * interrupted.
 */
function useBotsAwake() {
  // Runs once when the screen mounts and then whenever the app becomes active. The value returned
  // by `onAppActive` serves as the cleanup and ends the subscription on unmount.
  useEffect(() => {
    getState().runBotTurnIfNeeded();
    return onAppActive(() => getState().runBotTurnIfNeeded());
  }, []);
}

function Results({ game, table }: { game: GameRecord; table: TileTableState }) {
  const chips = useAppStore((state) => state.user.chips);
  const gains = useMatchGains(game);
  const { exit } = table;
  // Tells the caller whether the round has started. If the store refuses, the result is false and
  // no shuffling is heard.
  const nextRound = () => {
    if (!getState().startNextRound()) return false;
    playGameSfx('shuffle');
    return true;
  };
  return (
    <>
      <RoundResults
        game={game}
        chips={chips}
        progress={gains}
        onNextRound={nextRound}
        onLobby={() => void exit.backToLobby()}
        onLeave={exit.leave}
      />
      <TableNoticeModal table={table} />
    </>
  );
}

interface TableProps {
  game: GameRecord;
  /**
   * Null if the store has no online connection. `Table` also ignores the text when the match
   * itself isn't online.
   */
  connectionText: string | null;
  table: TileTableState;
  layout: TableLayout;
  moves: Okey101Moves;
}

/**
 * Unmounts when the results take over, so a drag or open rules never carry into the next hand. The
 * selection in `moves` belongs to the screen and isn't reset that way.
 */
function Table({ game, connectionText, table, layout, moves }: TableProps) {
  const { stage, gifts } = table;
  const draws = useOkey101DrawHandlers(stage, layout.sizes);
  // `MyRack` reports the tile here. While it isn't null, the melds that accept it are marked and
  // `MeldArea` is told to keep still.
  const [draggedTile, setDraggedTile] = useState<string | null>(null);
  const [rulesOpen, setRulesOpen] = useState(false);
  // Without a drag the list of tiles is empty. The memo spares the search through the melds on
  // renders that change neither the match nor the dragged tile.
  const hotMelds = useMemo(
    () => commaSeparatedAcceptingMeldIds(game, draggedTile ? [draggedTile] : []),
    [game, draggedTile],
  );
  // The same search for the selected tiles. It is kept apart from the drag, since a player can
  // drag one tile while others are selected.
  const openMelds = useMemo(() => commaSeparatedAcceptingMeldIds(game, moves.selected), [game, moves.selected]);
  // Gathers what the parts below share, so the facts are worked out once per render and all of
  // them see the same state of the turn.
  const partProps = { game, facts: okey101TurnFacts(game), table, layout, moves };
  // The table can still be on screen after the hand has finished. `activeSeat` is null then, so no
  // seat is marked as being on turn.
  return (
    <TileTable
      table={table}
      layout={layout}
      tableId={game.tableId}
      players={game.players}
      activeSeat={game.phase === 'playing' ? game.turnIndex : null}
      drawn={game.drawnThisTurn}
      deadline={turnDeadline(game)}
      connectionText={game.online ? connectionText : null}
      isLate={game.isLate === true}
      pileGhost={draws.ghost}
      pill={<RoundPill round={game.round} max={game.maxRounds} onPress={() => setRulesOpen(true)} />}
      chatKey={{
        icon: 'emoji',
        label: 'İfade',
        onPress: () => stage.tell({ title: 'İfade', message: 'Bu özellik yakında.' }),
      }}
    >
      <OtherDiscards table={table} layout={layout} topOf={(seat) => game.lastDiscardBySeat[seat]} />
      <MeldArea
        game={game}
        layout={layout}
        hot={hotMelds}
        open={openMelds}
        still={draggedTile !== null}
        board={stage.places.middle}
        series={moves.series}
        grids={moves.grids}
        onPress={moves.pressMeld}
        onMoved={moves.measureBoxes}
      />
      <ChatToasts
        lines={gifts.lines}
        loaded={gifts.loaded}
        frame={layout.chatLines}
        max={layout.landscape ? 2 : 3}
        bar={layout.chatBar}
      />
      <PilesAndOpenMeter {...partProps} draws={draws} />
      <Okey101TableClock {...partProps} />
      <MyRack {...partProps} onDragTile={setDraggedTile} />
      <MeldActionButtons {...partProps} />
      <RackSortButtons layout={layout} onSort={(mode) => getState().sortMyRack(mode)} />
      <Rules101Sheet visible={rulesOpen} onClose={() => setRulesOpen(false)} />
    </TileTable>
  );
}
