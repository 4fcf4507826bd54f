/*
 * Draws an Okey match from the view in the Okey store and picks one of four pages: a background
 * while leaving, a waiting page, the results of a hand, or the table. The players' names and
 * avatars come from the app store instead, so the results and the table need both sources. The
 * table derives its turn facts once per render and hands them to its parts, so that they agree on
 * what the player may do. Two seat numberings meet here: `view.players` and `view.winnerSeat` use
 * the seats of the match, while `game.players`, `facts.seats` and the score frames count from the
 * player, who is seat 0.
 */
import { useEffect, useMemo, useState } from 'react';
import { getAccessToken } from '../../core/service/http';
import { playGameSfx } from '../../core/sounds';
import { useAppStore } from '../../core/store';
import type { CurrentGame } from '../../core/store/currentGame';
import { MAX_GAINS_WAIT_MS, type MatchGains, matchGainsOf } from '../../core/store/tables/matchResults';
import { ChatToasts } from '../tilekit/ChatBar';
import { GameButton } from '../tilekit/GameButtons';
import { useHandEnd } from '../tilekit/handEnd';
import type { ArrangeMode } from '../tilekit/rules/tiles';
import { turnKeyOf } from '../tilekit/rules/turn';
import { ActionArea, DrawPiles, OtherDiscards, OwnDiscardPile, RackSortButtons } from '../tilekit/TablePiles';
import {
  LeavingTableBackground,
  reconnectingText,
  SkipToResults,
  TableGiftSheet,
  TableNoticeModal,
  TablePlaceholder,
  TableRack,
  TileTable,
  TileTableTurnClock,
} from '../tilekit/TileTable';
import { turnDeadline } from '../tilekit/turnClock';
import { type TileTableState, useTableLayout, useTileTable } from '../tilekit/useTileTable';
import { hasMissedTurn, relativeSeat, seatOrderFrom } from '../tilekit/viewSeats';
import { FinishZone } from './FinishZone';
import { computeOkeyLayout, type OkeyLayout } from './layout';
import { OkeyResults, winnerText } from './OkeyResults';
import { OkeyRulesSheet } from './OkeyRulesSheet';
import { okeyMoveTile, okeyNextRound, okeySortRack } from './play/okeyGame';
import { useOkeyStore } from './play/okeyStore';
import { OKEY_RACK } from './rules/rack';
import type { OkeySeatView } from './rules/view';
import { TableMat } from './TableMat';
import { OkeyRoundPill, OkeyScore, type PeekedPileData, PilePeek } from './TableWidgets';
import { type OkeyTurnFacts, okeyTurnFacts, okeyTurnLabel, topTile } from './tableFacts';
import { useHoldNextHand, useOkeyPlayback, useTurnBuzz } from './tableLife';
import { type OkeyMoves, useOkeyDrawHandlers, useOkeyMoves } from './tableMoves';

/** Milliseconds for which the table usually stays visible after the end of a hand, before the results replace it. */
const CELEBRATE_MS = 2600;

/** The screen of an Okey match. It renders `useOkeyStore`, whether the service or this phone hosts the match. */
export function OkeyGameScreen() {
  const view = useOkeyStore((state) => state.view);
  // A running game of another type counts as no game, so the waiting page appears instead of a
  // table with the wrong players.
  const game = useAppStore((state) => (state.game?.gameType === 'okey' ? state.game : null));
  const table = useTileTable(game, { bannerPosition: 'rack', backLeaves: true, runsOnPhone: playsHere, isDrawing });
  const { stage, exit } = table;
  const layout = useTableLayout(computeOkeyLayout);
  const moves = useOkeyMoves(stage, layout.sizes);
  // The hook gets `handResult` as a function and the phase as a value. While `celebration.holds`
  // is true, the finished hand stays on the table, and only then do the results replace it.
  const celebration = useHandEnd(stage, view?.phase, CELEBRATE_MS, handResult);
  useOkeyPlayback(stage, layout.sizes, moves.clear);
  useHoldNextHand(view?.phase === 'finished');

  // The early returns come after the hooks, because React needs the same hooks in the same order
  // in each render. Leaving is checked first, so a view or game that is missing by then can't
  // bring up the waiting page.
  if (exit.leaving) return <LeavingTableBackground />;
  if (!view || !game || game.players.length === 0) return <Waiting exit={exit} />;
  if (view.phase === 'finished' && !celebration.holds) return <Results view={view} game={game} table={table} />;
  return (
    <>
      <Table view={view} game={game} table={table} layout={layout} moves={moves} />
      <TableNoticeModal table={table} kicker="OKEY" />
      {celebration.shown ? <SkipToResults onSkip={celebration.skip} /> : null}
      <TableGiftSheet table={table} />
    </>
  );
}

/**
 * These two read the store at the moment of the call rather than subscribing to it. They are
 * defined outside the component, so `useTileTable` gets the same functions in each render.
 */
const playsHere = () => useOkeyStore.getState().local;
const isDrawing = () => useOkeyStore.getState().drawing;

/**
 * Describes the end of the hand for `useHandEnd`. The `hand` string combines table, match start
 * and round, so it stays the same across renders of one hand but differs for the next round, and
 * for a new match at the same table.
 */
function handResult() {
  const { view, startedAt } = useOkeyStore.getState();
  const hand = view ? `${view.tableId}|${startedAt}|${view.round}` : '';
  const spokenText = view ? winnerText(view) : '';
  // Without a winner, as when the stock runs out, the result is a draw and -1 stands for no seat.
  // Seat 0 can't be used for that, because it is the player.
  if (!view || view.winnerSeat === null) return { winner: -1, outcome: 'draw' as const, spokenText, hand };
  // `winnerSeat` is a seat of the match, so it is converted before the comparison. If `winnerSeat`
  // equals `mySeat`, the result is 0 and the player has won.
  const winner = relativeSeat(view.winnerSeat, view.mySeat);
  return { winner, outcome: winner === 0 ? ('win' as const) : ('lose' as const), spokenText, hand };
}

function Waiting({ exit }: Pick<TileTableState, 'exit'>) {
  const status = useOkeyStore((state) => state.status);
  const info = useOkeyStore((state) => state.info);
  return <TablePlaceholder status={status} info={info} preparing="Normal okey masası hazırlanıyor…" exit={exit} />;
}

interface TableProps {
  view: OkeySeatView;
  game: CurrentGame;
  table: TileTableState;
}

function Results({ view, game, table }: TableProps) {
  const { exit } = table;
  const chips = useAppStore((state) => state.user.chips);
  // Once a hand is finished, the store's `turnDeadline` is passed on as the time of the next hand
  // instead of the end of a turn.
  const nextAt = useOkeyStore((state) => state.turnDeadline);
  const progress = useMatchGains(view.matchOver);
  // The list keeps the order of `view.players`, so its indexes fit `winnerSeat`, and each user is
  // looked up by the converted seat. `isBot` comes last in the spread, so the view's value wins
  // over one in the user record.
  const seats = useMemo(
    () => view.players.map(({ isBot }, seat) => ({ ...game.players[relativeSeat(seat, view.mySeat)].user, isBot })),
    [view, game.players],
  );
  // The key changes with the match and the round, so React mounts a new results page for each
  // hand, and state such as an already sent request for the next hand doesn't carry over.
  return (
    <>
      <OkeyResults
        key={`${game.startedAt}-${view.round}`}
        view={view}
        seats={seats}
        chips={chips}
        progress={progress}
        nextAt={nextAt}
        onNextRound={okeyNextRound}
        onLobby={() => void exit.backToLobby()}
        onLeave={exit.leave}
      />
      <TableNoticeModal table={table} kicker="OKEY" />
    </>
  );
}

/**
 * Returns what the player gained from the match, or null if there is nothing to show or the service takes too long to
 * settle it.
 */
function useMatchGains(matchOver: boolean): MatchGains | null {
  const result = useOkeyStore((state) => state.result);
  const [hasTimedOut, setHasTimedOut] = useState(false);
  // Waiting starts when the match ends without a result and stops as soon as one arrives. Between
  // hands nothing is awaited.
  const isWaiting = matchOver && result === null;
  useEffect(() => {
    if (!isWaiting) return;
    // `setTimeout` passes its third argument to the callback, so this calls
    // `setHasTimedOut(true)`.
    const timer = setTimeout(setHasTimedOut, MAX_GAINS_WAIT_MS, true);
    // Runs when the wait ends or the page goes away. Resetting the flag gives a later wait its
    // full time again.
    return () => {
      clearTimeout(timer);
      setHasTimedOut(false);
    };
  }, [isWaiting]);
  if (!matchOver) return null;
  // The result is checked before the timeout, so gains that arrive late are still shown.
  if (result) return matchGainsOf(result);
  // `{ data: null }` means that the gains are still being settled, while null means that there is
  // nothing to wait for. Without an access token it is null at once, with no timeout needed.
  return hasTimedOut || getAccessToken() === null ? null : { data: null };
}

interface PartProps extends TableProps {
  layout: OkeyLayout;
  moves: OkeyMoves;
}

function Table({ view, game, table, layout, moves }: PartProps) {
  const [rulesOpen, setRulesOpen] = useState(false);
  const [peek, setPeek] = useState<PeekedPileData | null>(null);
  // A match on this phone has no connection to lose, so it never shows the reconnecting text.
  const connectionText = useOkeyStore((state) => (state.local ? null : reconnectingText(state)));
  const turnEnd = useOkeyStore((state) => state.turnDeadline);
  const facts = okeyTurnFacts(view);
  const draws = useOkeyDrawHandlers(table.stage, layout.sizes, facts.canDraw);
  useTurnBuzz(facts.myTurn);

  const names = game.players.map(({ user }) => user.name);
  // The deadline and the clock's `turnKey` are both built from this object, so they refer to the
  // same turn. `turnIndex` is the seat as the match counts it, unlike `facts.onTurn`.
  const turn = { tableId: view.tableId, round: view.round, turnSeq: view.turnSeq, turnIndex: view.turn };
  const deadline = turnDeadline({ ...turn, online: true, turnDeadline: turnEnd });
  // Takes a seat counted from the player. The pile is stored at the time of the tap, so later
  // discards don't change an open list. `||` also replaces an empty name.
  const peekAt = (seat: number) =>
    setPeek({ title: `${names[seat] || 'Oyuncu'} · attığı taşlar`, pile: facts.seats[seat].discards });
  const openRules = () => setRulesOpen(true);
  const partProps = { view, facts, table, layout, moves };
  return (
    <TileTable
      table={table}
      layout={layout}
      tableId={view.tableId}
      players={game.players}
      activeSeat={view.phase === 'playing' ? facts.onTurn : null}
      drawn={view.drawn}
      deadline={deadline}
      hidesStatus={layout.landscape && !facts.isSingle}
      connectionText={connectionText}
      isLate={hasMissedTurn(view)}
      pileGhost={draws.ghost}
      pill={<OkeyRoundPill round={view.round} single={facts.isSingle} onPress={openRules} />}
      chatKey={{ icon: 'info', label: 'Kurallar', onPress: openRules }}
    >
      {layout.landscape ? null : <TableMat frame={layout.board} />}
      <Scores {...partProps} names={names} />
      <OtherDiscards
        table={table}
        layout={layout}
        topOf={(seat) => topTile(facts.seats[seat].discards)}
        onPress={peekAt}
      />
      <Piles {...partProps} draws={draws} onPeek={() => peekAt(3)} />
      <ChatToasts
        lines={table.gifts.lines}
        loaded={table.gifts.loaded}
        frame={layout.chatLines}
        max={layout.landscape ? 2 : 3}
        bar={layout.chatBar}
      />
      <TileTableTurnClock
        layout={layout}
        active={facts.myTurn}
        mine={facts.myTurn}
        turnKey={turnKeyOf(turn)}
        deadline={deadline}
        // The match's host plays for a player whose time is up.
        onTimeout={() => undefined}
        label={okeyTurnLabel(view, facts, names)}
      />
      <MyRack {...partProps} />
      <ShowButton {...partProps} />
      <RackSortButtons layout={layout} onSort={sortRack} />
      <OkeyRulesSheet
        visible={rulesOpen}
        onClose={() => setRulesOpen(false)}
        format={view.format}
        startScore={view.startScore}
      />
      <PilePeek peek={peek} onClose={() => setPeek(null)} />
    </TileTable>
  );
}

function sortRack(mode: ArrangeMode) {
  okeySortRack(mode);
  playGameSfx('sort');
}

interface PieceProps extends Omit<PartProps, 'game'> {
  facts: OkeyTurnFacts;
}

/**
 * A single-hand match has no running score, so nothing is drawn. Names, scores and frames share
 * one index here, counted from the player.
 */
function Scores({ view, facts, layout, names }: PieceProps & { names: readonly string[] }) {
  if (facts.isSingle) return null;
  return seatOrderFrom(0).map((seat) => (
    <OkeyScore
      key={seat}
      name={names[seat]}
      score={facts.seats[seat].score}
      start={view.startScore}
      frame={layout.scores[seat]}
      mine={seat === 0}
      active={view.phase === 'playing' && facts.onTurn === seat}
    />
  ));
}

interface PilesProps extends PieceProps {
  draws: ReturnType<typeof useOkeyDrawHandlers>;
  onPeek: () => void;
}

function Piles({ view, facts, table, layout, moves, draws, onPeek }: PilesProps) {
  const drawing = useOkeyStore((state) => state.drawing);
  const { canDraw, canThrow, takeable } = facts;
  // While a draw is under way, `canDraw` can still be true, because the view hasn't changed yet.
  // This stops a second draw in that time. `onShowPile` keeps using `canDraw`, so a tap during the
  // draw doesn't open the neighbour's pile.
  const canDrawNow = canDraw && !drawing;
  return (
    <>
      <DrawPiles
        table={table}
        layout={layout}
        draws={draws}
        // Unless the player still has to draw, a tap on the left neighbour's discards shows all of them.
        onShowPile={canDraw ? undefined : onPeek}
        incoming={takeable}
        canTake={canDrawNow && takeable !== null}
        stockCount={view.stockCount}
        canDraw={canDrawNow && view.stockCount > 0}
        indicator={view.indicator}
      />
      <FinishZone view={view} facts={facts} table={table} layout={layout} moves={moves} />
      <OwnDiscardPile
        table={table}
        layout={layout}
        tile={topTile(facts.seats[0].discards)}
        hot={canThrow}
        text="AT"
        onPress={moves.tapMyDiscard}
        onMeasure={moves.measureBoxes}
      />
    </>
  );
}

/**
 * One shared array, so that the rack gets an unchanged `hotIds` in each render without a twin.
 */
const NO_IDS: string[] = [];

function MyRack({ facts, table, layout, moves }: PieceProps) {
  const rack = useOkeyStore((state) => state.rack);
  const twinId = facts.twin?.id;
  // Depends on the id and not on the tile object, so a new view with the same twin keeps the same
  // array. Leftover tiles take precedence over the twin below, for both the highlight and its
  // label.
  const twinIds = useMemo(() => (twinId ? [twinId] : NO_IDS), [twinId]);
  return (
    <TableRack
      {...OKEY_RACK}
      table={table}
      layout={layout}
      tiles={rack}
      selected={moves.selected}
      hotIds={moves.leftover.length > 0 ? moves.leftover : twinIds}
      hotLabel={moves.leftover.length > 0 ? 'açıkta' : 'gösterge'}
      canThrow={facts.canThrow}
      onSelect={moves.toggle}
      onDoubleSelect={moves.doubleTap}
      onReorder={okeyMoveTile}
      onDiscardAttempt={moves.dropTile}
      onMeasure={moves.measureBoxes}
    />
  );
}

function ShowButton({ facts, layout, moves }: PieceProps) {
  // The button exists only while the player has a twin of the indicator to show.
  if (!facts.twin) return null;
  // The size limits depend on the orientation. In portrait, an area 200 wide gives a button 150
  // wide at full height. In landscape, an area 60 high gives one 48 high at full width.
  const { w, h } = layout.actions;
  return (
    <ActionArea layout={layout}>
      <GameButton
        label="GÖSTER"
        a11yLabel="Göstergeyi göster"
        tone="gold"
        icon="check"
        glow
        layout={layout.landscape ? 'stack' : 'row'}
        width={layout.landscape ? w : Math.min(w, 150)}
        height={layout.landscape ? Math.min(48, h) : h}
        onPress={moves.show}
      />
    </ActionArea>
  );
}
