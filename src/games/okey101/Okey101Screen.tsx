import { useEffect, useMemo, useState } from 'react';
import { playGameSfx } from '../../core/sounds';
import { useAppStore } from '../../core/store';
import { onAppActive } from '../../platform/appState';
import { computeTableLayout, type TableLayout } from '../tilekit/layout';
import { RoundPill } from '../tilekit/TableControls';
import { TableSort, ThrownTiles } from '../tilekit/TablePiles';
import { ChatToasts } from '../tilekit/TableTalk';
import { LeftTable, lostLine, TableGiftSheet, TableNotice, TileTable, WaitingTable } from '../tilekit/TileTable';
import { turnDeadline } from '../tilekit/turnClock';
import { type TileTableState, useTileLayout, useTileTable } from '../tilekit/useTileTable';
import { HandEndCard } from './HandEndCard';
import { MeldArea } from './MeldArea';
import { useHandEndCard, useMatchGains } from './matchEnd';
import { type GameRecord, game101 } from './play/record';
import { RoundResults } from './Results';
import { Rules101Sheet } from './Rules101Sheet';
import { Actions, Clock, MyRack, Piles } from './TableParts';
import { useTableDraws } from './tableDraws';
import { meldsTaking, tableFacts } from './tableFacts';
import { useOthersMoves, useSeatPoll } from './tableLife';
import { type TableMoves, useTableMoves } from './tableMoves';

const now = () => useAppStore.getState();
const playsHere = () => !game101(now())?.online;
const isDrawing = () => game101(now())?.drawing === true;

/** The table of 101 Okey. It shows the match in the app store, which also handles every move. */
export function Okey101Screen() {
  const game = useAppStore(game101);
  const online = useAppStore((state) => state.online);
  const table = useTileTable(game, { ownWords: 'middle', playsHere, isDrawing });
  const { stage, exit } = table;
  const layout = useTileLayout(computeTableLayout);
  const handEnd = useHandEndCard(game, stage);
  const moves = useTableMoves(stage, layout, game);
  useOthersMoves(game, stage, layout.sizes);
  useSeatPoll(game);
  useBotsAwake();

  if (exit.leaving) return <LeftTable />;
  if (!game || game.phase === 'lobby' || game.players.length === 0) {
    const preparing = online ? 'Oyun sunucusuna bağlanılıyor…' : 'Oyun hazır değil';
    return <WaitingTable status={online?.status} info={online?.info} preparing={preparing} exit={exit} />;
  }
  if (game.phase === 'finished' && !handEnd.holds) return <Results game={game} table={table} />;
  return (
    <>
      <Table game={game} lost={online && lostLine(online)} table={table} layout={layout} moves={moves} />
      <TableNotice table={table} />
      {handEnd.shown ? <HandEndCard game={game} onSkip={handEnd.skip} /> : null}
      <TableGiftSheet table={table} />
    </>
  );
}

/** Resumes an interrupted chain of bot turns when the player returns to the table. */
function useBotsAwake() {
  useEffect(() => {
    now().runBotTurnIfNeeded();
    return onAppActive(() => now().runBotTurnIfNeeded());
  }, []);
}

function Results({ game, table }: { game: GameRecord; table: TileTableState }) {
  const chips = useAppStore((state) => state.user.chips);
  const gains = useMatchGains(game);
  const { exit } = table;
  const nextRound = () => {
    if (!now().startNextRound()) return false;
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
      <TableNotice table={table} />
    </>
  );
}

interface TableProps {
  game: GameRecord;
  lost: string | null;
  table: TileTableState;
  layout: TableLayout;
  moves: TableMoves;
}

function Table({ game, lost, table, layout, moves }: TableProps) {
  const { stage, gifts } = table;
  const draws = useTableDraws(stage, layout.sizes);
  const [draggedTile, setDraggedTile] = useState<string | null>(null);
  const [rulesOpen, setRulesOpen] = useState(false);
  const hotMelds = useMemo(() => meldsTaking(game, draggedTile ? [draggedTile] : []), [game, draggedTile]);
  const openMelds = useMemo(() => meldsTaking(game, moves.selected), [game, moves.selected]);
  const parts = { game, facts: tableFacts(game), table, layout, moves };
  return (
    <TileTable
      table={table}
      layout={layout}
      tableId={game.tableId}
      players={game.players}
      onTurn={game.phase === 'playing' ? game.turnIndex : null}
      drawn={game.drawnThisTurn}
      deadline={turnDeadline(game)}
      lost={game.online ? lost : null}
      isLate={game.isLate === true}
      pileGhost={draws.ghost}
      pill={<RoundPill round={game.round} max={game.maxRounds} onPress={() => setRulesOpen(true)} />}
      chatKey={{
        icon: 'emoji',
        label: 'İfade',
        onPress: () => stage.tell({ title: 'İfade', message: 'Bu özellik yakında.' }),
      }}
    >
      <ThrownTiles table={table} layout={layout} topOf={(seat) => game.lastDiscardBySeat[seat]} />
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
      <Piles {...parts} draws={draws} />
      <Clock {...parts} />
      <MyRack {...parts} onDragTile={setDraggedTile} />
      <Actions {...parts} />
      <TableSort layout={layout} onSort={(mode) => now().sortMyRack(mode)} />
      <Rules101Sheet visible={rulesOpen} onClose={() => setRulesOpen(false)} />
    </TileTable>
  );
}
