import { api } from '../../../core/api';
import { getAccessToken } from '../../../core/http';
import { OnlineConnection, type onlineAuth } from '../../../core/onlineConnection';
import type { User } from '../../../core/records';
import type { ActionResult, AppState } from '../../../core/storeTypes';
import { AppAlert } from '../../../ui/alert';
import type { Okey101Match } from '../rules/match';
import type { Meld } from '../rules/melds';
import { applyAction, type Okey101Action } from '../rules/steps';
import { type Okey101View, projectView } from '../rules/view';
import { discardTile, drawFromDiscard, returnDiscardDraw } from './draws';
import { viewToGameState } from './fromView';
import { type MoveResult, refuse, type Store } from './moves';
import { attachToMeld, processPending } from './opening';
import type { GameRecord } from './record';

const FIRST_VIEW_MS = 12_000;
/** Long enough for the word of leaving to reach the service. */
const LEAVE_MS = 300;

export interface OnlineStart {
  url: string;
  auth: typeof onlineAuth;
  tableId: string;
  roster: User[];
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
  drawSlot?: number;
  startedAt: number;
  /** Moves that the service hasn't answered yet. */
  underWay: number;
  fallBack: OnlineStart['onFail'] | null;
  firstView?: ReturnType<typeof setTimeout>;
}

let table: OnlineTable | null = null;

/** The table that the player sits at or is still connecting to. */
export const onlineTableId = (): string | null => table?.id ?? null;

/** Whether a table's match is played on the service: always, never, or when people would meet there. */
export function wantsOnlineTable(settings: AppState['appSettings'], players: User[]): boolean {
  if (!getAccessToken()) return false;
  const engine = Number(settings.online_engine ?? 0);
  return engine === 2 || (engine === 1 && players.filter((player) => !player.id.startsWith('bot')).length >= 2);
}

export function startOnlineGame(store: Store, { url, auth, tableId, roster, onFail }: OnlineStart): void {
  drop();
  store.set({ game: null, online: { status: 'connecting', end: null, result: null } });

  const current =
    <Args extends unknown[]>(act: (...args: Args) => void) =>
    (...args: Args) => {
      if (table === own) act(...args);
    };
  const giveUp = current((reason: string) => {
    const { fallBack } = own;
    drop();
    store.set({ online: null });
    fallBack?.(reason);
  });
  const connection = new OnlineConnection<Okey101View>(url, auth, tableId, {
    onView: current((view) => showView(store, own, view)),
    onEnd: current((end) => note(store, { end })),
    onResult: current((result) => note(store, { result })),
    onStatus: current((status, info) => {
      if (status === 'error' && own.fallBack) giveUp(info || 'Oyun sunucusuna bağlanılamadı');
      else note(store, { status, info });
    }),
    onRemoved: current((why) => removed(store, why)),
  });
  const own: OnlineTable = {
    id: tableId,
    connection,
    roster: new Map(roster.map((user) => [user.id, user])),
    view: null,
    match: null,
    startedAt: 0,
    underWay: 0,
    fallBack: onFail,
  };
  table = own;
  own.firstView = setTimeout(() => giveUp('Oyun sunucusu cevap vermedi'), FIRST_VIEW_MS);
  connection.start();
}

function drop(): void {
  clearTimeout(table?.firstView);
  table?.connection.stop();
  table = null;
}

function note(store: Store, news: Partial<NonNullable<AppState['online']>>): void {
  const online = store.get().online ?? { status: 'connecting' as const, end: null, result: null };
  // Every view reports that the connection is live.
  if (Object.entries(news).every(([field, value]) => online[field as keyof typeof online] === value)) return;
  store.set({ online: { ...online, ...news } });
}

function showView(store: Store, own: OnlineTable, view: Okey101View): void {
  // A view from before the moves that are on their way would take them back on the screen for a moment. The service
  // sends another one after each move that it accepts.
  if (own.underWay > 0 && own.match && view.seq < own.match.seq) return;
  clearTimeout(own.firstView);
  own.fallBack = null;

  const last = own.view;
  if (!last) own.startedAt = Date.now();
  const { game, user } = store.get();
  const previous = game?.online && last?.round === view.round ? game : null;
  const sameTurn = view.turn === view.mySeat && view.phase === 'playing' && previous?.turnSeq === view.turnSeq;
  const record = viewToGameState(view, previous, user, {
    drawSlot: own.drawSlot,
    pendingMelds: sameTurn ? previous.pendingMelds : [],
    startedAt: own.startedAt,
    roster: own.roster,
  });
  if (view.myHand.length > (last?.myHand.length ?? 0)) own.drawSlot = undefined;
  own.view = view;
  own.match = projectView(view);
  store.set({ game: record });
}

function removed(store: Store, why: string): void {
  const away = why === 'away';
  const info = away
    ? 'Bağlantın uzun süre dönmediği için masadan çıkarıldın. Masaya koyduğun çip yandı, ayrılma cezası kesildi.'
    : 'Bu masadan ayrıldın.';
  drop();
  store.set({ game: null, online: { status: 'error', info, end: null, result: null } });
  if (away) AppAlert.alert('Masadan çıkarıldın', info);
  void refreshChips(store);
}

async function refreshChips(store: Store): Promise<void> {
  const player = store.get().user.id;
  const answer = await api.me().catch(() => null);
  const chips = answer?.user?.chips;
  const { user } = store.get();
  if (user.id === player && Number.isFinite(chips)) store.set({ user: { ...user, chips: Number(chips) } });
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

export function onlineNextRound(): void {
  table?.connection.next();
}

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
  store.set({ game: local.game });
  checked.own.match = checked.match;
  void send(checked.own, actions);
  return { ok: true };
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
export function onlineDrawStock(slot?: number): boolean {
  const action: Okey101Action = { type: 'draw', from: 'stock' };
  const checked = check([action]);
  if (!checked.ok) return false;
  checked.own.drawSlot = slot;
  checked.own.match = checked.match;
  void send(checked.own, [action]);
  return true;
}

export const onlineDrawDiscard = (store: Store, slot?: number): ActionResult =>
  play(store, [{ type: 'draw', from: 'discard' }], drawFromDiscard(store.get().game, slot));

export const onlineReturn = (store: Store): ActionResult =>
  play(store, [{ type: 'return' }], returnDiscardDraw(store.get().game));

export function onlineDiscard(store: Store, tileId: string): ActionResult {
  const { game } = store.get();
  return play(store, [...pendingAction(game), { type: 'discard', tileId }], discardTile(game, tileId));
}

export function onlineProcess(store: Store, tileIds?: string[]): ActionResult {
  const { game } = store.get();
  const local = processPending(game, tileIds);
  return local.ok ? play(store, [laidBetween(game!, local.game)], local) : local;
}

export function onlineAttach(store: Store, meldId: string, tileIds: string[]): ActionResult {
  const { game } = store.get();
  const attach: Okey101Action = { type: 'meld', attach: [{ meldId, tileIds }] };
  // The melds that still lie in front of the player are played later; with them, too, a tile must remain to throw.
  const whole = check([...pendingAction(game), attach]);
  return whole.ok ? play(store, [attach], attachToMeld(game, meldId, tileIds)) : whole;
}

const asGroup = ({ kind, tiles }: Meld) => ({ kind, tileIds: tiles.map((tile) => tile.id) });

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
