import { AppAlert } from '../../../core/alert';
import { showTable } from '../../../core/navigation';
import { FIRST_VIEW_MS, LEAVE_MS, OnlineConnection, type onlineAuth } from '../../../core/service/onlineConnection';
import type { User } from '../../../core/store/records';
import type { ActionResult, AppState, Store } from '../../../core/store/storeTypes';
import { peopleAmong, type TableGame } from '../../../core/store/tableGame';
import { closeMatch, followWait, tellLostSeat } from '../../../core/store/tables/lostSeat';
import { refuse } from '../../engine';
import { leftRack, recallRack } from '../../tilekit/leftRack';
import type { Okey101Match } from '../rules/match';
import type { Meld } from '../rules/melds';
import { applyAction, type Okey101Action } from '../rules/steps';
import { type Okey101View, projectView } from '../rules/view';
import { discardTile, drawFromDiscard, returnDiscardDraw } from './draws';
import { viewToGameState } from './fromView';
import type { MoveResult } from './moves';
import { asGroup, attachToMeld, processPending } from './opening';
import { closedTable, type GameRecord, game101 } from './record';

export interface OnlineStart {
  url: string;
  auth: typeof onlineAuth;
  /** What the rest of the app knows of the match until its first view. */
  game: TableGame;
  roster: User[];
  /** The match may run there already. */
  isUnderWay: boolean;
  /** Called once, and only as long as no view has come. */
  onFail(reason: string): void;
}

/** The online table that the player sits at. Its callbacks and timers act only while it still is that table. */
interface OnlineTable {
  id: string;
  connection: OnlineConnection<Okey101View>;
  roster: ReadonlyMap<string, User>;
  view: Okey101View | null;
  /** The match as the last view showed it, with everything that has been sent since. */
  match: Okey101Match | null;
  /** The highest number of a meld seen so far. The service counts on through all hands. */
  lastMeld: number;
  drawSlot?: number;
  startedAt: number;
  /** Moves that the service hasn't answered yet. */
  underWay: number;
  fallBack: OnlineStart['onFail'] | null;
  firstView?: ReturnType<typeof setTimeout>;
}

let table: OnlineTable | null = null;

export function startOnlineGame(store: Store, start: OnlineStart): void {
  const { url, auth, game, roster, isUnderWay, onFail } = start;
  const { tableId } = game;
  drop();
  store.setState({ game, online: { tableId, status: 'connecting', end: null, result: null } });

  const current =
    <Args extends unknown[]>(act: (...args: Args) => void) =>
    (...args: Args) => {
      if (table === own) act(...args);
    };
  const giveUp = current((reason: string) => {
    const { fallBack } = own;
    drop();
    store.setState({ online: null });
    fallBack?.(reason);
  });
  /** The others may wait in the lobby: a match of this phone's own would pretend that they play. */
  const findLobby = async (reason: string) => {
    const isBack = await store.getState().returnToWaitingTable(tableId);
    if (!isBack && own.fallBack) giveUp(reason);
  };
  const connection = new OnlineConnection<Okey101View>(url, auth, tableId, {
    onView: current((view) => showView(store, own, view)),
    onEnd: current((end) => note(store, { end })),
    onResult: current((result) => note(store, { result })),
    onStatus: current((status, info, isCalledOff) => {
      // Though this phone may never have reached it: a match of its own would pretend that the others play on.
      if (isCalledOff) noteBegun(own);
      if (status === 'error' && own.fallBack) void findLobby(info || 'Oyun sunucusuna bağlanılamadı');
      else note(store, { status, info });
      if (status === 'waiting' && !own.view?.matchOver) void followWait(store, tableId, own.view !== null);
      if (status !== 'error' || own.fallBack || store.getState().online?.end) return;
      // The table says so in place of tiles that nobody can play. If the match goes on, they shall lie as before.
      void recallRack();
      closeMatch(store);
    }),
    onRemoved: current((why) => {
      drop();
      store.setState({ game: null });
      const info = tellLostSeat(store, why, () => {
        const tellWhyNot = (reason: string) => store.setState({ game: null, online: closedTable(reason) });
        startOnlineGame(store, { ...start, isUnderWay: true, onFail: tellWhyNot });
        showTable('Game');
      });
      store.setState({ online: closedTable(info) });
    }),
  });
  const own: OnlineTable = {
    id: tableId,
    connection,
    roster: new Map(roster.map((user) => [user.id, user])),
    view: null,
    match: null,
    lastMeld: 0,
    startedAt: 0,
    underWay: 0,
    fallBack: onFail,
  };
  table = own;
  // Among people the match goes on at the service, and a slow line must not cost this player the seat in it.
  if (!isUnderWay && peopleAmong(roster) < 2) {
    own.firstView = setTimeout(() => giveUp('Oyun sunucusu cevap vermedi'), FIRST_VIEW_MS);
  }
  void recallRack();
  connection.start();
}

function drop(): void {
  clearTimeout(table?.firstView);
  table?.connection.stop();
  table = null;
}

function note(store: Store, news: Partial<NonNullable<AppState['online']>>): void {
  const { online } = store.getState();
  if (!online) return;
  // Every view reports that the connection is live.
  if (Object.entries(news).every(([field, value]) => online[field as keyof typeof online] === value)) return;
  store.setState({ online: { ...online, ...news } });
}

/** The match is the service's from now on. */
function noteBegun(own: OnlineTable): void {
  clearTimeout(own.firstView);
  own.fallBack = null;
}

function showView(store: Store, own: OnlineTable, view: Okey101View): void {
  // A view from before the moves that are on their way would take them back on the screen for a moment. The service
  // sends another one after each move that it accepts.
  if (own.underWay > 0 && own.match && view.seq < own.match.seq) return;
  noteBegun(own);

  const last = own.view;
  if (!last) own.startedAt = Date.now();
  const { user, game: shown } = store.getState();
  const game = game101(store.getState());
  const previous = game?.online && last?.round === view.round ? game : null;
  const sameTurn = view.turn === view.mySeat && view.phase === 'playing' && previous?.turnSeq === view.turnSeq;
  const record = viewToGameState(view, previous, user, {
    drawSlot: own.drawSlot,
    pendingMelds: sameTurn ? previous.pendingMelds : [],
    startedAt: own.startedAt,
    roster: own.roster,
    left: leftRack(),
  });
  if (view.myHand.length > (last?.myHand.length ?? 0)) own.drawSlot = undefined;
  own.view = view;
  own.lastMeld = Math.max(own.lastMeld, ...view.melds.map(({ id }) => Number(id.slice(1)) || 0));
  own.match = { ...projectView(view), meldSeq: own.lastMeld + 1 };
  store.setState({ game: { ...record, playId: shown?.playId } });
}

/** Gives the seat up. What the service still sends must not bring the game back. */
export function onlineLeave(): void {
  const left = table;
  if (!left) return;
  table = null;
  clearTimeout(left.firstView);
  left.connection.leave();
  setTimeout(() => left.connection.stop(), LEAVE_MS);
}

/** False when nobody could be told. */
export const onlineNextRound = (): boolean => table?.connection.next() ?? false;

type Check = { ok: true; own: OnlineTable; match: Okey101Match } | { ok: false; reason: string };

/** Plays the actions on the projected match: what it refuses, the service would refuse too. */
function check(actions: Okey101Action[]): Check {
  if (!table?.view || !table.match) return refuse('Sunucuya bağlanılıyor');
  let { match } = table;
  for (const action of actions) {
    const step = applyAction(match, table.view.mySeat, action);
    if (!step.ok) return step;
    match = step.state;
  }
  return { ok: true, own: table, match };
}

/** Shows a move at once and sends it, if both the match and the record on the screen allow it. */
function play(store: Store, actions: Okey101Action[], local: MoveResult): ActionResult {
  const checked = check(actions);
  if (!checked.ok) return checked;
  if (!local.ok) return local;
  store.setState({ game: withNames(local.game, checked.match) });
  checked.own.match = checked.match;
  void send(checked.own, actions);
  return { ok: true };
}

/** New melds have the names that the service is about to give them: a tile may be added to one before it answers. */
function withNames(game: GameRecord, { melds }: Okey101Match): GameRecord {
  const isNamed = (laid: Meld) => melds.some(({ id }) => id === laid.id);
  if (game.tableMelds.every(isNamed)) return game;
  const nameOf = ({ id, tiles: [first] }: Meld) =>
    melds.find(({ tiles }) => tiles.some((tile) => tile.id === first.id))?.id ?? id;
  return { ...game, tableMelds: game.tableMelds.map((laid) => (isNamed(laid) ? laid : { ...laid, id: nameOf(laid) })) };
}

/** One action after another: a throw must not reach the service when the melds before it were refused. */
async function send(own: OnlineTable, actions: Okey101Action[]): Promise<void> {
  own.underWay += actions.length;
  for (const [sent, action] of actions.entries()) {
    const answer = await own.connection.act(action);
    own.underWay -= answer.ok ? 1 : actions.length - sent;
    if (answer.ok) continue;
    if (table !== own) return;
    own.connection.sync();
    if (answer.reason && answer.reason !== 'Bağlantı koptu') AppAlert.alert('Hamle geçmedi', answer.reason);
    return;
  }
}

/** The tile is known only to the service: the next view brings it to `slot`. */
export function onlineDrawStock(store: Store, slot?: number): boolean {
  const action: Okey101Action = { type: 'draw', from: 'stock' };
  const checked = check([action]);
  if (!checked.ok) return false;
  checked.own.drawSlot = slot;
  checked.own.match = checked.match;
  store.setState(({ game }) => ({ game: game && { ...game, drawing: true } }));
  void send(checked.own, [action]);
  return true;
}

export const onlineDrawDiscard = (store: Store, slot?: number): ActionResult =>
  play(store, [{ type: 'draw', from: 'discard' }], drawFromDiscard(game101(store.getState()), slot));

export const onlineReturn = (store: Store): ActionResult =>
  play(store, [{ type: 'return' }], returnDiscardDraw(game101(store.getState())));

export function onlineDiscard(store: Store, tileId: string): ActionResult {
  const game = game101(store.getState());
  return play(store, [...pendingAction(game), { type: 'discard', tileId }], discardTile(game, tileId));
}

export function onlineProcess(store: Store, tileIds?: string[]): ActionResult {
  const game = game101(store.getState());
  const local = processPending(game, tileIds);
  return local.ok ? play(store, [laidBetween(game!, local.game)], local) : local;
}

export function onlineAttach(store: Store, meldId: string, tileIds: string[]): ActionResult {
  const game = game101(store.getState());
  const attach: Okey101Action = { type: 'meld', attach: [{ meldId, tileIds }] };
  // The melds that still lie in front of the player are played later; with them, too, a tile must remain to throw.
  const whole = check([...pendingAction(game), attach]);
  return whole.ok ? play(store, [attach], attachToMeld(game, meldId, tileIds)) : whole;
}

const pendingAction = (game: GameRecord | null): Okey101Action[] =>
  game?.pendingMelds.length ? [{ type: 'meld', groups: game.pendingMelds.map(asGroup) }] : [];

/** The action that makes of the table before the table after. */
function laidBetween(before: GameRecord, after: GameRecord): Okey101Action {
  const held = new Map(before.tableMelds.map((meld) => [meld.id, new Set(meld.tiles.map((tile) => tile.id))]));
  return {
    type: 'meld',
    groups: after.tableMelds.filter((meld) => !held.has(meld.id)).map(asGroup),
    attach: after.tableMelds
      .map(({ id, tiles }) => ({
        meldId: id,
        tileIds: tiles.filter((tile) => held.get(id)?.has(tile.id) === false).map((tile) => tile.id),
      }))
      .filter(({ tileIds }) => tileIds.length > 0),
  };
}
