import { AppAlert } from '../../../core/alert';
import { OnlineConnection, type onlineAuth } from '../../../core/service/onlineConnection';
import type { CurrentGame } from '../../../core/store/currentGame';
import type { User } from '../../../core/store/records';
import type { ActionResult, Store, StoreState } from '../../../core/store/storeTypes';
import { createMatchListener } from '../../../core/store/tables/matchListener';
import { refuse } from '../../engine';
import { getSavedRack, loadSavedRack } from '../../tilekit/savedRack';
import type { Okey101Match } from '../rules/match';
import type { Meld } from '../rules/melds';
import { isMatchOver } from '../rules/results';
import { applyAction, type Okey101Action } from '../rules/steps';
import { type Okey101View, projectView } from '../rules/view';
import { discardTile, drawFromDiscard, returnDiscardDraw } from './draws';
import { viewToGameState } from './fromView';
import type { MoveResult } from './moves';
import { asNewMeld, attachToMeld, processPending } from './opening';
import { type GameRecord, get101Game } from './record';

export interface OnlineStart {
  url: string;
  auth: typeof onlineAuth;
  /** What the rest of the app knows about the match until its first view arrives. */
  game: CurrentGame;
  roster: User[];
  /** Whether the match may already be running at the service. */
  isUnderWay: boolean;
  /** Called at most once, and only while no view has arrived. */
  onFail(reason: string): void;
}

/** The online table where the player is seated. */
interface OnlineTable {
  connection: OnlineConnection<Okey101View>;
  roster: ReadonlyMap<string, User>;
  view: Okey101View | null;
  /** The match from the last view, with all moves applied that were sent since. */
  match: Okey101Match | null;
  /**
   * The highest meld number that a view has contained, for predicting the ids of new melds. The service continues the
   * numbers from hand to hand.
   */
  maxMeldNumber: number;
  drawSlot?: number;
  startedAt: number;
  /** Number of actions that are still waiting for the service's response. */
  movesInFlight: number;
}

let table: OnlineTable | null = null;

export function startOnlineGame(store: Store, start: OnlineStart): void {
  const { url, auth, game, roster, isUnderWay, onFail } = start;
  const { tableId } = game;
  const rosterById = new Map(roster.map((user) => [user.id, user]));
  let ownTable: OnlineTable;

  const connect = () => {
    disconnect();
    const connection = new OnlineConnection<Okey101View>(url, auth, tableId, listener);
    ownTable = {
      connection,
      roster: rosterById,
      view: null,
      match: null,
      maxMeldNumber: 0,
      startedAt: 0,
      movesInFlight: 0,
    };
    table = ownTable;
    store.setState({ online: { tableId, status: 'connecting', end: null, result: null } });
    void loadSavedRack();
    connection.start();
  };
  const hasResults = () => {
    const shown = get101Game(store.getState());
    return shown !== null && isMatchOver(shown);
  };
  const playOnPhone = (reason: string) => {
    if (table !== ownTable) return;
    disconnect();
    store.setState({ online: null });
    onFail(reason);
  };
  const match = { tableId, connect, hasResults, onPhone: { play: playOnPhone, roster, isUnderWay } };
  const listener = createMatchListener<Okey101View>(store, match, {
    onView: (view) => showView(store, ownTable, view),
    onEnd: (end) => updateOnline(store, { end }),
    onResult: (result) => updateOnline(store, { result }),
    onStatus(status, info) {
      updateOnline(store, { status, info });
      // The error takes the player's rack off the screen. If the match continues after all, the saved rack tells where
      // the tiles were.
      if (status === 'error') void loadSavedRack();
    },
    onRemoved: disconnect,
  });

  store.setState({ game });
  connect();
}

function disconnect(): void {
  table?.connection.stop();
  table = null;
}

function updateOnline(store: Store, changes: Partial<NonNullable<StoreState['online']>>): void {
  const { online } = store.getState();
  if (!online) return;
  // Every view reports a live connection, so skip updates that change nothing.
  if (Object.entries(changes).every(([field, value]) => online[field as keyof typeof online] === value)) return;
  store.setState({ online: { ...online, ...changes } });
}

function showView(store: Store, ownTable: OnlineTable, view: Okey101View): void {
  // Skip a view from before the last move in flight, which would briefly undo that move on the screen. The service
  // sends another view after each move that it accepts.
  if (ownTable.movesInFlight > 0 && ownTable.match && view.seq < ownTable.match.seq) return;

  const lastView = ownTable.view;
  if (!lastView) ownTable.startedAt = Date.now();
  const { user, game: currentGame } = store.getState();
  const game = get101Game(store.getState());
  const previous = game?.online && lastView?.round === view.round ? game : null;
  const isSameTurn = view.turn === view.mySeat && view.phase === 'playing' && previous?.turnSeq === view.turnSeq;
  const record = viewToGameState(view, previous, user, {
    drawSlot: ownTable.drawSlot,
    pendingMelds: isSameTurn ? previous.pendingMelds : [],
    startedAt: ownTable.startedAt,
    roster: ownTable.roster,
    left: getSavedRack(),
  });
  if (view.myHand.length > (lastView?.myHand.length ?? 0)) ownTable.drawSlot = undefined;
  ownTable.view = view;
  ownTable.maxMeldNumber = Math.max(ownTable.maxMeldNumber, ...view.melds.map(({ id }) => Number(id.slice(1)) || 0));
  ownTable.match = { ...projectView(view), meldSeq: ownTable.maxMeldNumber + 1 };
  store.setState({ game: { ...record, playId: currentGame?.playId } });
}

/** Closes the connection, because the player is leaving the match. Also tells the service if it can be reached. */
export function onlineLeave(): void {
  table?.connection.leave();
  table = null;
}

/** Requests the next hand. Returns false if the request couldn't be sent. */
export const onlineNextRound = (): boolean => table?.connection.next() ?? false;

type Trial = { ok: true; own: OnlineTable; match: Okey101Match } | { ok: false; reason: string };

/** Tries the actions on this phone's copy of the match, to find those that the service would refuse. */
function tryActions(actions: Okey101Action[]): Trial {
  if (!table?.view || !table.match) return refuse('Sunucuya bağlanılıyor');
  let { match } = table;
  for (const action of actions) {
    const step = applyAction(match, table.view.mySeat, action);
    if (!step.ok) return step;
    match = step.state;
  }
  return { ok: true, own: table, match };
}

/**
 * Shows a move at once and sends its actions to the service. `localMove` is the result of the same move in the record
 * on the screen. If this phone already refuses it or one of the actions, nothing is shown or sent.
 */
function play(store: Store, actions: Okey101Action[], localMove: MoveResult): ActionResult {
  const trial = tryActions(actions);
  if (!trial.ok) return trial;
  if (!localMove.ok) return localMove;
  store.setState({ game: withServiceIds(localMove.game, trial.match) });
  trial.own.match = trial.match;
  void send(trial.own, actions);
  return { ok: true };
}

/**
 * Gives new melds the ids that the service is expected to assign, because the player may add a tile to one of them
 * before the service responds.
 */
function withServiceIds(game: GameRecord, { melds }: Okey101Match): GameRecord {
  const hasServiceId = (meld: Meld) => melds.some(({ id }) => id === meld.id);
  if (game.tableMelds.every(hasServiceId)) return game;
  const serviceIdOf = ({ id, tiles: [first] }: Meld) =>
    melds.find(({ tiles }) => tiles.some((tile) => tile.id === first.id))?.id ?? id;
  return {
    ...game,
    tableMelds: game.tableMelds.map((meld) => (hasServiceId(meld) ? meld : { ...meld, id: serviceIdOf(meld) })),
  };
}

/**
 * Sends the actions one at a time. If the service refuses the melds, it must not receive the discard that follows them.
 */
async function send(ownTable: OnlineTable, actions: Okey101Action[]): Promise<void> {
  ownTable.movesInFlight += actions.length;
  for (const [sentCount, action] of actions.entries()) {
    const answer = await ownTable.connection.act(action);
    ownTable.movesInFlight -= answer.ok ? 1 : actions.length - sentCount;
    if (answer.ok) continue;
    if (table !== ownTable) return;
    ownTable.connection.sync();
    if (answer.reason && answer.reason !== 'Bağlantı koptu') AppAlert.alert('Hamle geçmedi', answer.reason);
    return;
  }
}

/**
 * Draws from the stock. Only the service knows the tile, so it arrives with a later view. It goes to `slot` if that is
 * free.
 */
export function onlineDrawStock(store: Store, slot?: number): boolean {
  const action: Okey101Action = { type: 'draw', from: 'stock' };
  const trial = tryActions([action]);
  if (!trial.ok) return false;
  trial.own.drawSlot = slot;
  trial.own.match = trial.match;
  store.setState(({ game }) => ({ game: game && { ...game, drawing: true } }));
  void send(trial.own, [action]);
  return true;
}

export const onlineDrawDiscard = (store: Store, slot?: number): ActionResult =>
  play(store, [{ type: 'draw', from: 'discard' }], drawFromDiscard(get101Game(store.getState()), slot));

export const onlineReturn = (store: Store): ActionResult =>
  play(store, [{ type: 'return' }], returnDiscardDraw(get101Game(store.getState())));

export function onlineDiscard(store: Store, tileId: string): ActionResult {
  const game = get101Game(store.getState());
  return play(store, [...pendingAction(game), { type: 'discard', tileId }], discardTile(game, tileId));
}

export function onlineProcess(store: Store, tileIds?: string[]): ActionResult {
  const game = get101Game(store.getState());
  const localMove = processPending(game, tileIds);
  return localMove.ok ? play(store, [meldActionBetween(game!, localMove.game)], localMove) : localMove;
}

export function onlineAttach(store: Store, meldId: string, tileIds: string[]): ActionResult {
  const game = get101Game(store.getState());
  const attach: Okey101Action = { type: 'meld', attach: [{ meldId, tileIds }] };
  // Try this move together with the pending melds, although those are played later. After both moves, a tile must be
  // left to throw.
  const trial = tryActions([...pendingAction(game), attach]);
  return trial.ok ? play(store, [attach], attachToMeld(game, meldId, tileIds)) : trial;
}

const pendingAction = (game: GameRecord | null): Okey101Action[] =>
  game?.pendingMelds.length ? [{ type: 'meld', groups: game.pendingMelds.map(asNewMeld) }] : [];

/** Returns the action that lays what is on the table in `after` but not in `before`. */
function meldActionBetween(before: GameRecord, after: GameRecord): Okey101Action {
  const tileIdsByMeld = new Map(before.tableMelds.map((meld) => [meld.id, new Set(meld.tiles.map((tile) => tile.id))]));
  return {
    type: 'meld',
    groups: after.tableMelds.filter((meld) => !tileIdsByMeld.has(meld.id)).map(asNewMeld),
    attach: after.tableMelds
      .map(({ id, tiles }) => ({
        meldId: id,
        tileIds: tiles.filter((tile) => tileIdsByMeld.get(id)?.has(tile.id) === false).map((tile) => tile.id),
      }))
      .filter(({ tileIds }) => tileIds.length > 0),
  };
}
