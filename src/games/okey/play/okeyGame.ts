import { AppAlert } from '../../../core/alert';
import { clampStartScore, type OkeyFormat } from '../../../core/catalog';
import { getAccessToken } from '../../../core/service/http';
import { OnlineConnection, type onlineAuth } from '../../../core/service/onlineConnection';
import { isServerTable } from '../../../core/store/currentGame';
import type { User } from '../../../core/store/records';
import type { ActionResult, Store } from '../../../core/store/storeTypes';
import { createMatchListener } from '../../../core/store/tables/matchListener';
import { applyMatchGains } from '../../../core/store/tables/matchResults';
import { reportMatchResult } from '../../../core/store/tables/pendingReports';
import { type GameEvent, refuse, replaceAt } from '../../engine';
import { handRng } from '../../random';
import { pickBotSkill } from '../../tilekit/rules/bots';
import { moveSlot } from '../../tilekit/rules/moveSlot';
import type { ArrangeMode } from '../../tilekit/rules/tiles';
import { getSavedRack, loadSavedRack, saveRack } from '../../tilekit/savedRack';
import { deadlineOnPhoneClock } from '../../tilekit/viewSeats';
import type { OkeyMatch } from '../rules/match';
import { arrangeOkeyRack, OKEY_RACK, reconcileRack } from '../rules/rack';
import { applyOkeyAction, type OkeyAction } from '../rules/steps';
import { type OkeySeatView, okeyViewFor, projectOkeyView } from '../rules/view';
import { type LocalOkeyEnd, LocalOkeyRoom } from './localRoom';
import { okeyGameBeforeFirstView, viewToCurrentGame } from './okeyCurrentGame';
import { initialOkeyStore, useOkeyStore } from './okeyStore';
import { deleteSavedMatch, loadSavedMatch, saveMatch } from './savedMatch';

export interface OkeyStartOptions {
  tableId: string;
  tableName: string;
  stake: number;
  startScore: number;
  format: OkeyFormat;
  /** The four players in turn order, starting with the player on this phone. */
  roster: User[];
  /**
   * Whether the game server should host the match. If the match doesn't begin there, the phone may host it after all.
   */
  online: boolean;
  /** Whether the match may already have begun, for example before the app was closed. */
  isUnderWay: boolean;
  /** The service's id for the match. */
  playId?: number;
  url: string;
  auth: typeof onlineAuth;
}

/** The player's current table. Late responses for a table aren't shown once another one has replaced it. */
interface OkeyTable {
  store: Store;
  setup: OkeyStartOptions;
  connection: OnlineConnection<OkeySeatView> | null;
  room: LocalOkeyRoom | null;
  /** Rack slot where the player dropped a drawn tile, until that tile arrives. */
  drawSlot?: number;
  movesInFlight: MoveInFlight[];
}

/** A move that the service hasn't confirmed yet, and the `seq` that the match should have after it. */
interface MoveInFlight {
  action: OkeyAction;
  seq: number;
}

let table: OkeyTable | null = null;

useOkeyStore.subscribe(({ rack, view }, before) => {
  if (view && rack !== before.rack) saveRack(rack);
});

export function startOkeyGame(store: Store, start: OkeyStartOptions): void {
  const setup = { ...start, stake: Math.max(0, start.stake), startScore: clampStartScore(start.startScore) };
  const ownTable: OkeyTable = { store, setup, connection: null, room: null, movesInFlight: [] };
  store.setState({ game: okeyGameBeforeFirstView(setup) });
  if (setup.online) {
    joinMatch(ownTable);
  } else {
    prepareTable(ownTable);
    void hostMatch(ownTable);
  }
}

function prepareTable(ownTable: OkeyTable): void {
  disconnect();
  table = ownTable;
  const roster = new Map(ownTable.setup.roster.map((user) => [user.id, user]));
  useOkeyStore.setState({ ...initialOkeyStore(), status: 'connecting', roster, startedAt: Date.now() });
}

/** Stops the current connection or local match. */
function disconnect(): void {
  table?.connection?.stop();
  table?.room?.stop();
  table = null;
}

/** The tile games that this app supports. */
const SUPPORTED_GAMES = ['okey101', 'okey'];

/** Joins a match that the service hosts. */
function joinMatch(ownTable: OkeyTable): void {
  const { store, setup } = ownTable;
  const { url, auth, tableId, roster, isUnderWay } = setup;
  const connect = () => {
    prepareTable(ownTable);
    void loadSavedRack();
    ownTable.connection = new OnlineConnection<OkeySeatView>(
      url,
      auth,
      tableId,
      listener,
      { games: SUPPORTED_GAMES },
      'okey',
    );
    ownTable.connection.start();
  };
  const hasResults = () => useOkeyStore.getState().view?.matchOver === true;
  const onPhone = { play: () => void hostMatch(ownTable), roster, isUnderWay };
  const match = { tableId, connect, hasResults, onPhone };
  const listener = createMatchListener<OkeySeatView>(store, match, {
    onView(view, events) {
      // While moves are in flight, skip views that are older than the one on the screen. The service sends another view
      // after each move that it accepts.
      if (ownTable.movesInFlight.length > 0 && view.seq < (useOkeyStore.getState().view?.seq ?? 0)) return;
      const unconfirmed = ownTable.movesInFlight.filter(({ seq }) => seq > view.seq);
      showView(ownTable, unconfirmed.reduce(applyMove, view), events);
    },
    onEnd: (end) => useOkeyStore.setState({ end }),
    onResult(result) {
      applyMatchGains(store, result, useOkeyStore.getState().end?.outcome);
      useOkeyStore.setState({ result });
    },
    onStatus: (status, info) => useOkeyStore.setState({ status, info: info ?? null }),
    onRemoved: disconnect,
  });
  connect();
}

/**
 * Hosts the match on this phone, with bots in all other seats. Resumes an interrupted match if it was saved, because
 * dealing a new one would give the player the lost points back.
 */
async function hostMatch(ownTable: OkeyTable): Promise<void> {
  if (table !== ownTable || ownTable.room) return;
  ownTable.connection?.stop();
  ownTable.connection = null;
  const { store, setup } = ownTable;
  const { user, appSettings } = store.getState();
  const storedMatch = setup.isUnderWay ? await loadSavedMatch(user.id, setup) : null;
  if (storedMatch) await loadSavedRack();
  if (table !== ownTable || ownTable.room) return;
  const startedAt = storedMatch?.startedAt ?? Date.now();
  const rng = handRng(setup.playId, 0);
  useOkeyStore.setState({ local: true, status: 'live', info: null, startedAt });
  ownTable.room = new LocalOkeyRoom({
    ...setup,
    seats: setup.roster.map(({ id, name, avatarUrl, level = 1, isVip }) => ({
      id,
      name,
      avatarUrl,
      level,
      isVip: isVip === true,
      isBot: id !== user.id,
      ...(id !== user.id && { skill: pickBotSkill(appSettings.bot_level, rng) }),
    })),
    mySeat: 0,
    onStep: (match) => {
      // A finished match needs no save. `reportResult` stores what the service still has to receive.
      if (!match.matchOver) saveMatch(user.id, { match, startedAt, playId: setup.playId });
    },
    onView: (view, events) => {
      if (table === ownTable) showView(ownTable, view, events);
    },
    onEnd: (end) => {
      useOkeyStore.setState({ end });
      void reportResult(ownTable, end);
    },
  });
  ownTable.room.start(storedMatch?.match);
}

/** Shows a view from the match's host. With `isGuess`, the view is the expected result of the player's own move. */
function showView(ownTable: OkeyTable, view: OkeySeatView, events: GameEvent[], isGuess = false): void {
  if (view.gameType !== 'okey') return;
  const { view: lastView, rack, status, turnDeadline, drawing, roster, startedAt } = useOkeyStore.getState();
  const isSameHand = lastView?.round === view.round && lastView.tableId === view.tableId;
  const isSameTurn = isSameHand && lastView.turnSeq === view.turnSeq && lastView.phase === view.phase;
  const shownDeadline = isSameTurn ? turnDeadline : null;
  const hasNewTile = view.myHand.length > (lastView?.myHand.length ?? 0);
  useOkeyStore.setState({
    view,
    rack: reconcileRack(isSameHand ? rack : getSavedRack(), view.myHand, ownTable.drawSlot),
    events: { seq: view.seq, list: events },
    turnDeadline: isGuess ? shownDeadline : deadlineOnPhoneClock(view, shownDeadline),
    // A new view doesn't always end the draw: the player can show the indicator while the draw is in flight.
    drawing: drawing && isSameTurn && !view.drawn,
    status: ownTable.room || status === 'idle' || status === 'connecting' ? 'live' : status,
  });
  if (hasNewTile) ownTable.drawSlot = undefined;
  const { user, game } = ownTable.store.getState();
  ownTable.store.setState({
    game: { ...viewToCurrentGame(view, user, game, roster, startedAt), isKept: ownTable.room !== null },
  });
}

function act(action: OkeyAction): ActionResult {
  const { view } = useOkeyStore.getState();
  const ownTable = table;
  if (!ownTable || !view) return refuse('Oyun sunucusuna bağlanılıyor');
  // Check the move here first, with the same rules as the host.
  const step = applyOkeyAction(projectOkeyView(view), view.mySeat, action);
  if (!step.ok) return step;
  if (ownTable.room) return ownTable.room.act(action);
  if (!ownTable.connection) return refuse('Sunucuya bağlı değil');

  const move = { action, seq: (ownTable.movesInFlight.at(-1)?.seq ?? view.seq) + 1 };
  if (action.type === 'draw' && action.from === 'stock') useOkeyStore.setState({ drawing: true });
  else showView(ownTable, viewAfterMove(view, step.state), step.events, true);
  void sendMove(ownTable, ownTable.connection, move);
  return { ok: true };
}

/**
 * Applies an unconfirmed move to a view from before that move. A draw from the stock changes nothing yet, because only
 * the service knows the tile.
 */
function applyMove(view: OkeySeatView, { action }: MoveInFlight): OkeySeatView {
  if (action.type === 'draw' && action.from === 'stock') return view;
  const step = applyOkeyAction(projectOkeyView(view), view.mySeat, action);
  const { deadline, serverNow } = view;
  return step.ok ? { ...viewAfterMove(view, step.state), deadline, serverNow } : view;
}

/**
 * Returns the view to show after the player's move until the service responds. Even if the move ends the hand, the view
 * still shows it as running: only the service decides whether the hand or the match is over, and what it pays.
 */
function viewAfterMove(view: OkeySeatView, match: OkeyMatch): OkeySeatView {
  const { mySeat } = view;
  const next = okeyViewFor(match, mySeat);
  if (next.phase === 'playing') return next;
  const { seq, myHand, finishTile, firstTurnDone, players } = next;
  const changes = { seq, myHand, finishTile, firstTurnDone, players: replaceAt(view.players, mySeat, players[mySeat]) };
  return { ...view, ...changes, drawn: true };
}

async function sendMove(
  ownTable: OkeyTable,
  connection: OnlineConnection<OkeySeatView>,
  move: MoveInFlight,
): Promise<void> {
  ownTable.movesInFlight.push(move);
  const { ok, reason } = await connection.act(move.action);
  ownTable.movesInFlight = ownTable.movesInFlight.filter((other) => other !== move);
  if (ok || table !== ownTable) return;
  useOkeyStore.setState({ drawing: false });
  connection.sync();
  if (reason && reason !== 'Bağlantı koptu') AppAlert.alert('Hamle geçmedi', reason);
}

/** Draws a tile. `slot` is the rack slot where the player dropped it. */
export function okeyDraw(from: 'stock' | 'discard', slot?: number): ActionResult {
  if (table) table.drawSlot = slot;
  const result = act({ type: 'draw', from });
  if (!result.ok && table) table.drawSlot = undefined;
  return result;
}

export const okeyDiscard = (tileId: string): ActionResult => act({ type: 'discard', tileId });
export const okeyFinish = (tileId: string): ActionResult => act({ type: 'finish', tileId });
export const okeyShow = (): ActionResult => act({ type: 'show' });

/** Moves a tile on the player's own rack, even if it isn't their turn. */
export const okeyMoveTile = (from: number, to: number): void =>
  useOkeyStore.setState(({ rack }) => ({ rack: moveSlot(rack, from, to, OKEY_RACK.cols, OKEY_RACK.rows) }));

export function okeySortRack(mode: ArrangeMode): void {
  const { rack, view } = useOkeyStore.getState();
  const tiles = rack.filter((tile) => tile !== null);
  if (tiles.length > 0) useOkeyStore.setState({ rack: arrangeOkeyRack(tiles, view?.okey ?? null, mode) });
}

/** Tells the host that the player is ready for the next hand. Returns false if the message couldn't be sent. */
export function okeyNextRound(): boolean {
  if (table?.room) {
    table.room.readyNext();
    return true;
  }
  return table?.connection?.next() ?? false;
}

/** Keeps a match on this phone from dealing the next hand while the results of the last one are `unseen`. */
export const holdNextHand = (unseen: boolean): void => table?.room?.keepResults(unseen);

/** Ends the match for this player. */
export function leaveOkeyGame(): void {
  if (table) deleteSavedMatch(table.store.getState().user.id);
  table?.connection?.leave();
  disconnect();
  useOkeyStore.setState(initialOkeyStore());
}

/**
 * Stops a match that this phone hosts and keeps it saved for its player. Returns false if this phone hosts no match.
 */
export function suspendOkeyGame(): boolean {
  if (!table?.room) return false;
  disconnect();
  useOkeyStore.setState(initialOkeyStore());
  return true;
}

/**
 * Reports how a match on this phone ended, if the player is signed in and the service knows the table. The player's
 * chips and level are updated even if they have left the table.
 */
async function reportResult(ownTable: OkeyTable, { outcome, summary }: LocalOkeyEnd): Promise<void> {
  const { store, setup } = ownTable;
  const { startedAt } = useOkeyStore.getState();
  const hasWinner = summary.players.some((player) => player.outcome === 'win');
  if (!getAccessToken() || !isServerTable(setup.tableId)) {
    useOkeyStore.setState({ result: { ok: false } });
    return;
  }
  const response = reportMatchResult(store, setup.tableId, {
    tableName: setup.tableName || 'Okey',
    stake: setup.stake,
    // If nobody wins, all stakes are returned.
    result: hasWinner ? outcome : 'draw',
    durationSec: Math.max(1, Math.round((Date.now() - startedAt) / 1000)),
    rounds: summary.maxRounds,
    tableId: setup.tableId,
    matchId: `${setup.tableId}|${startedAt}`,
  });
  deleteSavedMatch(store.getState().user.id);
  const result = await response;
  if (table === ownTable) useOkeyStore.setState({ result });
}
