/*
 * Tests the Okey game through the app's real store, with a fake HTTP service and a WebSocket class
 * that passes each message to a small server object. That object holds the authoritative match and
 * answers moves only when told to, so a test can look at the state between a move and its answer.
 * sitDown starts a match from a full lobby: with engine 2 the client plays over the socket, with
 * engine 0 the phone hosts the match against bots. sitAtService goes on until the first view has
 * arrived.
 */
import { createElement } from 'react';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { AppAlert } from '../../../core/alert';
import { fakeSignIn } from '../../../core/service/fakePlayer';
import { type FakeAnswer, installFakeService, type SentServiceRequest } from '../../../core/service/fakeService';
import { useAppStore } from '../../../core/store';
import { mapTable } from '../../../core/store/records';
import { unencryptedStore } from '../../../platform/unencryptedStore';
import type { GameEvent } from '../../engine';
import { formatTiles, parseTiles } from '../../tilekit/rules/testTiles';
import type { OkeyMatch } from '../rules/match';
import { applyOkeyAction, type OkeyAction } from '../rules/steps';
import { createMatchWithHand } from '../rules/testTable';
import { type OkeySeatView, okeyViewFor } from '../rules/view';
import { useHoldNextHand } from '../tableLife';
import { leaveOkeyGame, okeyDiscard, okeyDraw, okeyFinish, okeyMoveTile, okeyShow, okeySortRack } from './okeyGame';
import { useOkeyStore } from './okeyStore';

interface Server {
  match: OkeyMatch;
  /**
   * Holds whatever the client has sent, including the hello and the join. `answer` takes out the
   * move it processes, and the rest stays until a test empties the list. Only moves have an
   * `action`.
   */
  inbox: { type: string; rid: number; action: OkeyAction }[];
  socket: TestSocket | null;
  games: string[];
  say(message: object): void;
  show(match?: OkeyMatch, events?: GameEvent[]): void;
  answer(refusal?: string): Promise<void>;
}

/** The game server's side of the table. It responds to a move only when a test calls `answer`. */
const server: Server = {
  match: null as unknown as OkeyMatch,
  inbox: [],
  socket: null,
  games: ['okey101', 'okey'],

  say: (message) => server.socket?.onmessage?.({ data: JSON.stringify(message) }),
  // Without arguments, this repeats the current state. A test can also pass an earlier match, to
  // send a view that is out of date.
  show(match = server.match, events: GameEvent[] = []) {
    // The same two times go out with each call, however far the fake clock has moved. They leave
    // 60 seconds for the turn, counted from the time at which each test begins.
    const clock = { deadline: 1_060_000, serverNow: 1_000_000 };
    server.say({ type: 'og_view', view: okeyViewFor(match, 0, clock), events });
  },
  /** Plays the next move received, or refuses it with `reason`. */
  async answer(reason?: string) {
    // Takes the oldest move and skips other messages. A move has to be waiting, because with an
    // index of -1 splice would take the last message instead.
    const index = server.inbox.findIndex(({ type }) => type === 'og_action');
    const [{ rid, action }] = server.inbox.splice(index, 1);
    const step = applyOkeyAction(server.match, 0, action);
    // A refused move leaves `match` as it was, so the next `show` sends the state from before the
    // move.
    if (!reason && step.ok) {
      server.match = step.state;
      server.show(step.state, step.events);
    }
    // Sent after the view, so the client already has the new state when it learns that its move
    // was accepted.
    server.say({ type: 'og_ack', rid, ok: !reason && step.ok, reason });
    await settle();
  },
};

/**
 * Replaces the global WebSocket. Only a connection whose URL ends in '/og' opens and is linked to
 * `server`; others stay silent. A later connection takes the place of the earlier one, so a client
 * that has reconnected receives what the server says next.
 */
class TestSocket {
  static OPEN = 1;
  readyState = 1;
  onopen?: () => void;
  onmessage?: (event: { data: string }) => void;
  onclose?: () => void;
  constructor(url: string) {
    if (!url.endsWith('/og')) return;
    server.socket = this;
    // Opens with a delay because the client can set `onopen` only after the constructor has
    // returned.
    setTimeout(() => this.onopen?.(), 10);
  }
  send(text: string) {
    const message = JSON.parse(text);
    server.inbox.push(message);
    // The hello is the one message answered without a test's help. After a join, the client waits
    // until a test calls `show`.
    if (message.type === 'og_hello') server.say({ type: 'og_hello_ok', games: server.games });
  }
  close() {}
}

/**
 * Fourteen tiles, as a player holds before drawing. Tests that begin with a discard add a
 * fifteenth. The last tile, b6, also serves as the face of the indicator in the tests that show
 * it.
 */
const HAND = 'r1 r2 r3 k4 k5 b9 b9 y1 y4 y7 y10 r13 k13 b6';
const app = () => useAppStore.getState();
const okeyState = () => useOkeyStore.getState();
/** Returns the rack's tiles as texts, with "-" for an empty slot. */
const rackFaces = () => formatTiles(okeyState().rack).split(' ');
/**
 * Finds the first slot with this face, so of the two b9 tiles it returns the left one. The face
 * has to be in the rack, otherwise reading `id` throws.
 */
const idOf = (face: string) => okeyState().rack[rackFaces().indexOf(face)]!.id;
/**
 * Runs timers that are already due and lets pending promises finish, without letting any of the
 * game's delays pass.
 */
const settle = () => jest.advanceTimersByTimeAsync(0);
const realSocket = globalThis.WebSocket;
let sent: SentServiceRequest[];
let alert: jest.SpyInstance;

const mockService = (answers: Record<string, FakeAnswer> = {}) => {
  // The answers of a test come last, so they can replace the default one for starting table 12.
  sent = installFakeService({ 'POST /v1/tables/12/start': { json: { chips: 9900 } }, ...answers });
};

beforeEach(() => {
  jest.useFakeTimers({ now: 1_000_000 });
  globalThis.WebSocket = TestSocket as unknown as typeof WebSocket;
  alert = jest.spyOn(AppAlert, 'alert').mockImplementation(() => undefined);
  mockService();
  // Despite its id, bot0 is the human player here. sitDown puts this user in seat 0, the seat
  // whose views the server sends.
  fakeSignIn({ id: 'bot0' });
  Object.assign(server, { inbox: [], socket: null, games: ['okey101', 'okey'] });
  // k9 is the tile that the player can take from the discard pile. HAND contains no k9, so finding
  // one in the rack proves that the draw has been applied.
  server.match = createMatchWithHand(HAND, { tableId: '12' }, 'k9');
});

afterEach(async () => {
  // Leaves while the fake clock, service and socket are still in place, and gives delayed work a
  // second to finish. The real objects are restored only after that.
  app().leaveGame();
  await jest.advanceTimersByTimeAsync(1000);
  jest.restoreAllMocks();
  jest.clearAllTimers();
  jest.useRealTimers();
  globalThis.WebSocket = realSocket;
});

/** Starts the match of a full lobby. */
async function sitDown({ engine = 2, id = '12', rounds = 20, isUnderWay = false, playId = 0 } = {}) {
  const players = ['bot0', 'bot1', 'bot2', 'bot3'].map((player, seat) => ({
    seat,
    user: { id: player, name: player },
  }));
  useAppStore.setState({ appSettings: { online_engine: engine, bot_level: 'medium' } });
  app().restoreLobby(mapTable({ id, name: 'Deneme', gameType: 'okey', stake: 100, rounds, players, playId }));
  expect(app().startGameFromLobby({ isUnderWay })).toBe(true);
  // Covers the 10 ms until the socket opens, and the hello and the join that follow.
  await jest.advanceTimersByTimeAsync(20);
}

async function sitAtService() {
  await sitDown();
  expect(server.inbox.at(-1)).toMatchObject({ type: 'og_join', tableId: '12', games: ['okey101', 'okey'] });
  server.show();
  // Drops the hello and the join, so that from here on the inbox shows only what the test itself
  // causes.
  server.inbox = [];
  expect(app().game).toMatchObject({ gameType: 'okey', phase: 'playing', turnIndex: 0, maxRounds: 20 });
}

test('a draw from the stock stays pending until the tile arrives, which then lies where it was dropped', async () => {
  await sitAtService();
  okeyMoveTile(2, 18);
  // The client can't know which tile comes from the stock, so until the server's view arrives it
  // can only mark the draw as pending.
  expect(okeyDraw('stock', 16)).toEqual({ ok: true });
  expect(okeyState()).toMatchObject({ drawing: true, view: { drawn: false } });
  await server.answer();
  expect(okeyState()).toMatchObject({ drawing: false, view: { drawn: true } });
  // In the server's hand the new tile comes last, at index 14 after the fourteen dealt ones. In
  // the rack it has to be in slot 16, where it was dropped.
  expect(okeyState().rack[16]).toEqual(server.match.players[0].hand[14]);
  expect(rackFaces()[18]).toBe('r3');
});

test("the rack keeps the player's order when the table is closed and reopened", async () => {
  await sitAtService();
  okeySortRack('pairs');
  okeyMoveTile(0, 19);
  const before = rackFaces();
  // Waits before closing the table, so that a delayed save of the rack can run.
  await jest.advanceTimersByTimeAsync(300);
  leaveOkeyGame();
  // The server sends the hand in its own order again, so an equal rack can only come from what the
  // phone remembered.
  await sitAtService();
  expect(rackFaces()).toEqual(before);
});

test('showing the indicator while a draw is in flight leaves the draw pending', async () => {
  const hand = parseTiles(HAND);
  // The indicator has the face of b6, the last tile in the hand, which is what allows the player
  // to show. Its own id keeps the two tiles apart.
  server.match = createMatchWithHand(HAND, { tableId: '12', indicator: { ...hand[13], id: 'turned' } });
  await sitAtService();
  okeyDraw('stock');
  expect(okeyShow()).toEqual({ ok: true });
  expect(okeyState().drawing).toBe(true);
  await server.answer();
  // The tile arrives before the service has processed the shown indicator.
  expect(okeyState()).toMatchObject({ drawing: false, view: { drawn: true, shownBy: 0, deadline: 1_060_000 } });
  // Answers the second move, the shown indicator. The view's `seq` then equals the server's, so
  // nothing is left that only the client assumes.
  await server.answer();
  expect(okeyState().view).toMatchObject({ drawn: true, shownBy: 0, seq: server.match.seq });
});

test("a move shows at once, isn't undone by older views, and is taken back if refused", async () => {
  await sitAtService();
  const before = server.match;
  expect(okeyDraw('discard')).toEqual({ ok: true });
  expect(okeyState().view).toMatchObject({ drawn: true });
  // Another player has reconnected, so the service sends a view before it has processed the move.
  server.show(before);
  // The view just sent has no k9 in the hand. The tile has to stay, because the move is still
  // unanswered.
  expect(rackFaces()).toContain('k9');
  await server.answer('Solundaki oyuncunun attığı taş yok.');
  expect(alert).toHaveBeenCalledWith('Hamle geçmedi', 'Solundaki oyuncunun attığı taş yok.');
  // `answer` has removed the refused move, so the request for a new view is all that remains.
  expect(server.inbox.map(({ type }) => type)).toEqual(['og_sync']);
  // This is the same state that was ignored above. With no move pending any more, it now counts,
  // and k9 leaves the rack.
  server.show(before);
  expect(rackFaces()).not.toContain('k9');
});

test("showing the indicator is announced once and leaves the turn's deadline unchanged", async () => {
  const hand = parseTiles(HAND);
  server.match = createMatchWithHand(HAND, { tableId: '12', indicator: { ...hand[13], id: 'turned' } });
  const eventKinds: string[] = [];
  await sitAtService();
  const unsubscribe = useOkeyStore.subscribe(({ events }, { events: previous }) => {
    // The store also changes for other reasons. Comparing `seq` counts each batch of events once.
    if (events.seq !== previous.seq) eventKinds.push(...events.list.map(({ kind }) => kind));
  });
  const { turnDeadline } = okeyState();
  // Lets a second pass, so that a deadline calculated anew would differ from the old one.
  await jest.advanceTimersByTimeAsync(1000);
  expect(okeyShow()).toEqual({ ok: true });
  expect(okeyState().turnDeadline).toBe(turnDeadline);
  await server.answer();
  unsubscribe();
  // The client announces the move at once, and the server's view then brings the same event again.
  // It must appear only once.
  expect(eventKinds).toEqual(['show']);
  expect(okeyState().view?.players.map(({ score }) => score)).toEqual([20, 19, 19, 19]);
});

test('a match that is called off before it has dealt a tile returns the player to the lobby', async () => {
  const table = { id: '12', gameType: 'okey', status: 'waiting', players: [{ ready: false, user: { id: 'ben' } }] };
  installFakeService({ 'GET /v1/tables/12': { json: { table } } });
  await sitDown();
  // No view has been sent yet. The table fetched from the service is 'waiting' again, so the
  // player belongs in the lobby and the phone must not host the match.
  server.say({ type: 'og_error', reason: 'Maç başlamadı' });
  await jest.advanceTimersByTimeAsync(1000);
  expect(app().lobbyTable?.id).toBe('12');
  expect(okeyState().local).toBe(false);
});

test.each([
  ["doesn't respond", () => jest.advanceTimersByTimeAsync(12_000)],
  [
    'has no such match',
    async () => {
      server.say({ type: 'og_error', reason: 'Maç yok' });
      await jest.advanceTimersByTimeAsync(1000);
    },
  ],
])('the phone hosts the match if the service %s', async (_how, wait) => {
  await sitDown();
  await wait();
  expect(okeyState()).toMatchObject({ local: true, status: 'live' });
  // The lobby listed four users, but on the phone bots take over all seats except the player's
  // own.
  expect(okeyState().view?.players.map(({ isBot }) => isBot)).toEqual([false, true, true, true]);
  expect(app().game).toMatchObject({ phase: 'playing', players: [{ isBot: false }, {}, {}, {}] });
});

test.each([
  ['was connected', sitAtService],
  ['never connected', () => sitDown()],
])('after the service has called off a match, a phone that %s does not continue it', async (_where, sit) => {
  await sit();
  const message = { type: 'og_error', reason: 'Maç yarıda kaldı. Masa ücretin iade edildi.', calledOff: true };
  server.say(message);
  // Sent twice, because a repeated message must not change the outcome.
  server.say(message);
  // After this much silence, the phone hosts the match in the test above. Here the match has been
  // called off, so it must not.
  await jest.advanceTimersByTimeAsync(12_000);
  expect(okeyState()).toMatchObject({ local: false, status: 'error', info: message.reason });
  // The player still has the seat, but the match counts as over.
  expect(app().game).toMatchObject({ tableId: '12', matchOver: true, players: [] });
});

test('a match that continues after an error reappears with every tile in its place', async () => {
  await sitAtService();
  okeyMoveTile(2, 18);
  const before = rackFaces();
  await jest.advanceTimersByTimeAsync(300);
  // Without `calledOff`, the error isn't final: the record counts as over for now, but a later
  // view can bring the match back.
  server.say({ type: 'og_error', reason: 'Bir sorun oldu.' });
  expect(app().game).toMatchObject({ matchOver: true, players: [] });
  await settle();
  server.show();
  expect(app().game).toMatchObject({ phase: 'playing', matchOver: false });
  expect(rackFaces()).toEqual(before);
});

test('a player who missed the end of the match returns to the lobby where the others wait', async () => {
  await sitAtService();
  const table = { id: '12', gameType: 'okey', status: 'waiting', players: [{ ready: false, user: { id: 'bot0' } }] };
  mockService({ 'GET /v1/tables/12': { json: { table } } });
  // The server is waiting for players, with one of four present, although the client already has a
  // view. The match in that view must therefore have ended without the player.
  server.say({ type: 'og_wait', have: 1, expect: 4 });
  await settle();
  expect(app()).toMatchObject({ lobbyTable: { id: '12' }, game: { phase: 'lobby' } });
  expect(okeyState()).toMatchObject({ view: null, status: 'idle' });
});

test("losing the seat closes the table and refreshes the player's chips", async () => {
  mockService({ 'GET /v1/me': { json: { user: { id: 'bot0', chips: 4700 } } } });
  await sitAtService();
  server.say({ type: 'og_removed', why: 'away' });
  await settle();
  expect(okeyState()).toMatchObject({ status: 'error', info: expect.stringMatching(/^Bağlantın uzun süre/) });
  expect(app()).toMatchObject({ game: null, user: { chips: 4700 } });
});

test("a match on the phone is reported once, and a late response doesn't show up in the next match", async () => {
  const progress = { xp: { after: 40, levelAfter: 2 }, league: { after: 5, rankAfter: 'BRONZ' } };
  const answer = { json: { ok: true, chips: 12_345, progress, table: { stake: 100, payout: 100 } }, afterMs: 3000 };
  mockService({ 'GET /v1/me': { json: { user: { id: 'bot0' } } }, 'POST /v1/games/result': answer });
  await sitDown({ engine: 0, rounds: 1 });
  // The player does nothing, so all their turns time out until a bot finishes or the stock runs out.
  for (let turn = 0; turn < 200 && !okeyState().end; turn++) await jest.advanceTimersByTimeAsync(30_000);
  const { view, end } = okeyState();
  const reports = sent.filter(({ call }) => call === 'POST /v1/games/result');
  // A player whose turns all time out never finishes a hand, so the result is a draw if nobody has
  // won and a loss otherwise.
  const result = view?.winnerSeat === null ? 'draw' : 'lose';
  expect(end?.outcome).toBe(result);
  expect(reports).toEqual([
    expect.objectContaining({ body: expect.objectContaining({ tableId: '12', result, rounds: 1, stake: 100 }) }),
  ]);
  expect(app().game).toMatchObject({ phase: 'finished', matchOver: true });
  // The saved match has to be gone once it is over, or the phone could resume it.
  expect(await unencryptedStore.get('okey_match_v1:bot0')).toBeNull();

  app().leaveGame();
  mockService({ 'POST /v1/tables/13/start': { json: { chips: 12_245 } } });
  await sitDown({ engine: 0, id: '13' });
  // Longer than the 3 seconds by which the first match's response is delayed, so it would have
  // arrived by now.
  await jest.advanceTimersByTimeAsync(5000);
  expect(okeyState()).toMatchObject({ result: null, view: { tableId: '13' } });
});

const matchState = () => {
  const { view, rack, startedAt } = okeyState();
  // The rack includes its empty slots, so a comparison covers the player's arrangement as well as
  // the tiles. `startedAt` reveals a match whose start time was set anew.
  return { round: view?.round, turnSeq: view?.turnSeq, stockCount: view?.stockCount, rack, startedAt };
};

/** Plays a match against bots up to one of the player's turns, and rearranges the rack. */
async function playAWhile() {
  mockService({ 'POST /v1/tables/12/start': { json: { chips: 9900 } } });
  await sitDown({ engine: 0, playId: 7 });
  // A new deal has a `turnSeq` of 0, so a value above 4 can't be confused with one.
  const isLaterTurn = ({ turn, turnSeq }: OkeySeatView) => turn === 0 && turnSeq > 4;
  // Steps of a second are short compared with the minute a turn lasts, so the loop stops while the
  // player still has time.
  while (!isLaterTurn(okeyState().view!)) await jest.advanceTimersByTimeAsync(1000);
  okeyMoveTile(0, 19);
  await jest.advanceTimersByTimeAsync(300);
  return matchState();
}

test.each([
  ["resumes where the app was closed, even if the service doesn't respond", { isUnderWay: true, playId: 7 }, true],
  ["isn't resumed if it ended elsewhere and the next one is running", { isUnderWay: true, playId: 8 }, false],
  ["isn't resumed if it is over and the next one begins here", { playId: 8 }, false],
])('a match against bots %s', async (_how, options, isResumed) => {
  const before = await playAWhile();
  // The service gives no answer to either request, so a resumed match has to come from the phone's
  // own storage.
  mockService({ 'GET /v1/tables/12': 'silent', 'POST /v1/tables/12/start': 'silent' });
  await jest.advanceTimersByTimeAsync(1000);
  await sitDown({ engine: 0, ...options });
  if (isResumed) expect(matchState()).toEqual(before);
  else expect(matchState()).toMatchObject({ round: 1, turnSeq: 0 });
});

test('a player signed out during a match against bots keeps the seat and resumes after signing in again', async () => {
  const before = await playAWhile();
  expect(app().game?.isKept).toBe(true);
  app().logout();
  expect([app().game, okeyState().view]).toEqual([null, null]);
  // A minute is enough for a turn to time out. The state is still equal to `before` at the end, so
  // the match stood still while the player was signed out.
  await jest.advanceTimersByTimeAsync(60_000);
  fakeSignIn({ id: 'bot0' });
  await sitDown({ engine: 0, isUnderWay: true, playId: 7 });
  expect(matchState()).toEqual(before);
  // Signing out must not give up the seat, so no request to leave may have been sent.
  expect(sent.some(({ call }) => call.endsWith('/leave'))).toBe(false);
});

test("if the phone can't store anything, a restarted match against bots deals the same tiles", async () => {
  // Every attempt to save fails, so the `playId` is what the second run has to reproduce the tiles
  // from.
  jest.spyOn(unencryptedStore, 'set').mockResolvedValue(false);
  const handsOf = async (playId: number, isUnderWay = false) => {
    await sitDown({ engine: 0, playId, isUnderWay });
    const hands = [formatTiles(okeyState().view!.myHand)];
    // The player does nothing, so their turns time out, and tiles are drawn for them from the hidden stock.
    for (let minute = 0; minute < 30; minute += 1) {
      await jest.advanceTimersByTimeAsync(60_000);
      const { round, myHand } = okeyState().view!;
      hands.push(`${round}: ${formatTiles(myHand)}`);
    }
    return hands;
  };
  const first = await handsOf(1_798_633_330_397);
  // Each later entry starts with its round number. A last entry that doesn't start with 1 shows
  // that the comparison goes beyond the first hand.
  expect(first.at(-1)).not.toMatch(/^1/);
  expect(await handsOf(1_798_633_330_397, true)).toEqual(first);
  // An id that is larger by 60,000 has to lead to different tiles.
  expect(await handsOf(1_798_633_390_397)).not.toEqual(first);
});

// If certain fields were missing, a match would hang each time it is resumed.
test.each([
  ['a field', (match: object) => ({ ...match, firstTurnDone: undefined })],
  [
    'a field of its seats',
    ({ players, ...match }: OkeyMatch) => ({
      ...match,
      players: players.map((seat) => ({ ...seat, level: undefined })),
    }),
  ],
])('a match against bots is dealt again if the saved one lacks %s', async (_what, removeField) => {
  await playAWhile();
  const stored = JSON.parse((await unencryptedStore.get('okey_match_v1:bot0'))!);
  // Leaves first, so that the running match can't save itself over the damaged copy.
  leaveOkeyGame();
  // JSON.stringify omits fields that are undefined, so the stored match really lacks the field.
  await unencryptedStore.set('okey_match_v1:bot0', JSON.stringify({ ...stored, match: removeField(stored.match) }));
  // The `playId` matches the saved match, so only the missing field can be the reason for a new
  // deal.
  await sitDown({ engine: 0, isUnderWay: true, playId: 7 });
  expect(okeyState().view).toMatchObject({ round: 1, turnSeq: 0 });
});

function Table() {
  // Passes on whether the hand is over. While this component is mounted, the player counts as
  // seeing the table.
  useHoldNextHand(useOkeyStore(({ view }) => view?.phase === 'finished'));
  return null;
}

test('the results of a hand against bots stay until the player has reopened the table', async () => {
  await sitDown({ engine: 0 });
  let table!: ReactTestRenderer;
  const openTable = () =>
    act(async () => {
      table = create(createElement(Table));
    });
  await openTable();
  await act(async () => table.unmount());
  const isOver = () => okeyState().view?.phase === 'finished';
  for (let turn = 0; turn < 200 && !isOver(); turn++) await jest.advanceTimersByTimeAsync(30_000);
  // The usual pause is 12 seconds. The hand's results stay far longer because the table was closed
  // before the hand ended.
  await jest.advanceTimersByTimeAsync(300_000);
  expect(okeyState().view).toMatchObject({ phase: 'finished', round: 1 });
  await openTable();
  // Reopening the table starts the full pause again, so the next hand is dealt after 12 seconds.
  await act(async () => jest.advanceTimersByTimeAsync(12_000));
  expect(okeyState().view).toMatchObject({ phase: 'playing', round: 2 });
});

test('a discard leaves a gap, and the next hand starts with a fresh rack', async () => {
  server.match = createMatchWithHand(`${HAND} y13`, { tableId: '12' });
  await sitAtService();
  okeyMoveTile(0, 19);
  expect(okeyDiscard(idOf('b9'))).toEqual({ ok: true });
  const order = rackFaces();
  // The rack has 20 slots. Of 15 tiles, 14 are left after the discard, and 20 - 14 = 6.
  expect(order.filter((id) => id === '-')).toHaveLength(6);
  await server.answer();
  expect(rackFaces()).toEqual(order);
  server.match = { ...createMatchWithHand(HAND, { tableId: '12' }), round: 2, seq: 90 };
  server.show();
  // Round 2 deals the same faces, so they can be back in slots 0 to 13 in this order only if the
  // old arrangement was dropped.
  expect(rackFaces().slice(0, 14)).toEqual(HAND.split(' '));
});

test.each([
  ['a finish', 'r1 r2 r3 r4 k5 k6 k7 b9 b10 b11 y1 y2 y3 y4 k13', 'k13', okeyFinish, { matchOver: true }],
  ['the discard after the last draw', `${HAND} y13`, 'y13', okeyDiscard, { matchOver: false }],
])('%s lays the tile at once, but only the service ends the hand or match', async (_move, hand, face, play, end) => {
  const { players, ...match } = createMatchWithHand(hand, { tableId: '12', stock: [] });
  // With 2 points each, a finish also ends the match. A hand that ends because the stock is empty
  // doesn't, hence the different `matchOver` values above.
  server.match = { ...match, players: players.map((player) => ({ ...player, score: 2 })) };
  await sitAtService();
  expect(play(idOf(face))).toEqual({ ok: true });
  // Cuts the connection before the move is answered, so the client can't yet know how the hand
  // ended.
  server.socket?.onclose?.();
  await settle();
  expect(rackFaces()).not.toContain(face);
  expect(okeyState()).toMatchObject({ status: 'reconnecting', view: { phase: 'playing', matchOver: false } });
  expect(app().game).toMatchObject({ phase: 'playing', matchOver: false });
  // Until the service responds, the player can make no other move with the fourteen tiles left.
  expect([okeyDraw('stock'), okeyDraw('discard'), okeyShow()].some(({ ok }) => ok)).toBe(false);

  // Gives the client time to open a new socket, through which the answer can reach it.
  await jest.advanceTimersByTimeAsync(500);
  await server.answer();
  expect(okeyState().view).toMatchObject({ phase: 'finished', ...end });
  expect(app().game).toMatchObject({ phase: 'finished', ...end });
});

test('the player is shown at the bottom whatever their seat number', async () => {
  await sitAtService();
  // Seat 2 looks at the table while seat 1 is to move. Counted from the viewer, that is (1 - 2 +
  // 4) % 4 = 3.
  server.say({ type: 'og_view', view: okeyViewFor({ ...server.match, seq: 9, turn: 1 }, 2), events: [] });
  expect(app().game).toMatchObject({ turnIndex: 3 });
  // The order is seats 2, 3, 0 and 1. The first place always goes to the signed-in user, here
  // bot0, whose id therefore appears again in seat 0.
  expect(app().game?.players.map(({ user }) => user.id)).toEqual(['bot0', 'bot3', 'bot0', 'bot1']);
});
