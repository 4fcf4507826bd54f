/*
 * Plays online matches in the real app store against a game server simulated in memory. `table`
 * holds a match that follows the real rules, and TestSocket replaces the global WebSocket and
 * connects the two. The player has seat 2 in the server's match, but the app shows the player at
 * seat 0. What the app sends waits in `table.inbox` until a test calls `answer`, so tests can
 * check what the phone shows before the response and send views in between. Timers are fake, and
 * each test moves the clock itself.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';
import { AppAlert } from '../../../core/alert';
import { type FakeAnswer, installFakeService, type SentServiceRequest } from '../../../core/service/fakeService';
import { setTokens } from '../../../core/service/http';
import { useAppStore } from '../../../core/store';
import { seededRng } from '../../random';
import { timeoutStep } from '../rules/autoplay';
import { nextRound, type Okey101Match } from '../rules/match';
import { applyAction, type Okey101Action } from '../rules/steps';
import { filledTiles } from '../rules/tiles';
import { type Okey101View, viewFor } from '../rules/view';
import { get101Game } from './record';
import { formatTileIds, killApp, newHostedTestMatch, sitInTestLobby } from './testTable';

/**
 * The game server's side of the table, with the player at seat 2. It responds to moves only when a test tells it to.
 */
const table = {
  match: null as unknown as Okey101Match,
  inbox: [] as { type: string; rid: number; action: Okey101Action }[],
  sockets: [] as TestSocket[],
  answers: true,

  // Reaches open sockets only. One that is still connecting or already closed gets nothing.
  say(message: object) {
    for (const socket of this.sockets)
      if (socket.readyState === 1) socket.onmessage?.({ data: JSON.stringify(message) });
  },
  // Sends the match as seat 2 sees it. `extras` replace single fields of that view.
  show(extras: Partial<Okey101View> = {}) {
    this.say({ type: 'og_view', view: { ...viewFor(this.match, 2), ...extras }, events: [] });
  },
  /** Plays the next move received, or refuses it. */
  async answer(refusal?: string) {
    // Takes the oldest move and skips other messages such as og_sync. A move must be waiting when
    // this is called.
    const { rid, action } = this.inbox.splice(
      this.inbox.findIndex(({ type }) => type === 'og_action'),
      1,
    )[0];
    // The rules are applied even if the test passes a refusal, but the new state is kept only if
    // there is no reason against the move.
    const step = applyAction(this.match, 2, action);
    const reason = refusal ?? (step.ok ? undefined : step.reason);
    // The acknowledgement goes out before the view. After a refusal no view follows, so the test
    // decides when the app sees the server's state again.
    this.say({ type: 'og_ack', rid, ok: !reason, reason });
    if (!reason && step.ok) {
      this.match = step.state;
      this.show();
    }
    // Lets the app finish the asynchronous work that the messages started, such as sending its
    // next move.
    await settle();
  },
  // Lists the moves that haven't been answered yet, since `answer` removes a move from the inbox.
  moves() {
    return this.inbox.filter(({ type }) => type === 'og_action').map(({ action }) => action);
  },
  /** Plays the other seats until it is the player's turn, then sends a view. */
  playOthers() {
    // The other seats make the automatic moves of a timeout. The check of the phase ends the loop
    // if the hand finishes before seat 2 has its turn.
    while (this.match.turn !== 2 && this.match.phase === 'playing') {
      const step = applyAction(this.match, this.match.turn, timeoutStep(this.match, this.match.turn)!);
      if (!step.ok) throw new Error(step.reason);
      this.match = step.state;
    }
    this.show();
  },
};

/**
 * Has just the parts of a WebSocket that these tests need. OPEN and the values of readyState match
 * the standard: 0 connecting, 1 open, 3 closed.
 */
class TestSocket {
  static OPEN = 1;
  readyState = 0;
  onopen?: () => void;
  onmessage?: (event: { data: string }) => void;
  onclose?: () => void;
  constructor(readonly url: string) {
    // Sockets for other addresses are created but stay unconnected, and the table doesn't know
    // them.
    if (!url.endsWith('/og')) return;
    table.sockets.push(this);
    // Opens after 10 ms on the fake clock, unless the app has closed the socket by then. If
    // `answers` is false at that moment, this socket stays unopened for good, and setting
    // `answers` later helps only new sockets.
    setTimeout(() => {
      if (this.readyState !== 0 || !table.answers) return;
      this.readyState = 1;
      this.onopen?.();
    }, 10);
  }
  send(text: string) {
    const message = JSON.parse(text);
    table.inbox.push(message);
    // Joining is answered at once with a view. Any other message just waits in the inbox.
    if (message.type === 'og_join') table.show();
  }
  close() {
    // The state changes before the callback, so a handler that reads readyState already sees a
    // closed socket.
    this.readyState = 3;
    this.onclose?.();
  }
}

const app = () => useAppStore.getState();
/** Returns the match that the app shows. That can be null, although the type says otherwise. */
const game = () => get101Game(app())!;
const rack = () => game().players[0].rack;
/**
 * Runs the timers that are due and the pending promise callbacks without moving the clock.
 */
const settle = () => jest.advanceTimersByTimeAsync(0);
const realSocket = globalThis.WebSocket;
const realFetch = globalThis.fetch;
let sent: SentServiceRequest[];
let alert: jest.SpyInstance;

/**
 * Installs the answers of the HTTP service and starts a new list of sent requests. A test can call
 * it again to add or replace answers; the one for starting table 12 is there by default.
 */
const service = (answers: Record<string, FakeAnswer> = {}) => {
  sent = installFakeService({ 'POST /v1/tables/12/start': { json: { chips: 4900 } }, ...answers });
};

beforeEach(async () => {
  jest.useFakeTimers();
  await AsyncStorage.clear();
  globalThis.WebSocket = TestSocket as unknown as typeof WebSocket;
  alert = jest.spyOn(AppAlert, 'alert').mockImplementation(() => undefined);
  setTokens({ access_token: 'a' });
  service();
  // Resets the table in place, because TestSocket and the tests all refer to this one object.
  Object.assign(table, { match: newHostedTestMatch(6), inbox: [], sockets: [], answers: true });
});

afterEach(async () => {
  app().leaveGame();
  // Gives delayed work five seconds to finish. This has to happen while the fake timers, the fake
  // socket and the fake service are still installed, so they are removed afterwards.
  await jest.advanceTimersByTimeAsync(5000);
  killApp();
  setTokens(null);
  jest.restoreAllMocks();
  jest.useRealTimers();
  globalThis.WebSocket = realSocket;
  globalThis.fetch = realFetch;
});

/** Starts the online match and continues to the player's turn. */
async function sitAtOnlineTable(): Promise<void> {
  // "ben" is third in the list, which matches seat 2 of the server's match.
  sitInTestLobby({ id: '12', players: ['ada', 'bot-1', 'ben', 'can'], engine: 1, rounds: 3 });
  expect(app().startGameFromLobby()).toBe(true);
  // Starting succeeds, but there is no match to show until the first view arrives.
  expect(game()).toBeNull();
  // Longer than the 10 ms that a socket takes to open, so the app has joined after this.
  await jest.advanceTimersByTimeAsync(20);
  table.playOthers();
  // Drops the join message, so that tests can compare the whole inbox with what they caused
  // themselves.
  table.inbox = [];
  expect(game()).toMatchObject({ online: true, turnIndex: 0, drawnThisTurn: false });
}

/** Gives the player a hand that is good enough to open, as if the service had dealt it. */
function dealOpening(): void {
  // The first nine tiles make three runs worth 36 + 36 + 33 = 105 points. The black 13 is a spare
  // that can extend the black run later.
  const faces = [
    'red 11',
    'red 12',
    'red 13',
    'blue 11',
    'blue 12',
    'blue 13',
    'black 10',
    'black 11',
    'black 12',
    'black 13',
  ];
  const okey = table.match.okey;
  const all = [...table.match.players.flatMap((player) => player.hand), ...table.match.stock];
  // Okeys are left out, because the runs must consist of ordinary tiles. The search covers the
  // hands and the stock, and the next line fails if a face isn't among them.
  const found = faces.map((face) => all.find((tile) => `${tile.color} ${tile.value}` === face && !tile.isOkey)!);
  expect(found.every(Boolean)).toBe(true);
  const rest = all.filter((tile) => !found.includes(tile));
  // Each seat keeps its number of tiles. `splice` takes the dealt tiles out of `rest`, so no tile
  // is in two places, and what remains becomes the stock. The hands must therefore be built before
  // `rest` is used below.
  const hands = table.match.players.map((player, seat) => {
    const size = player.hand.length;
    return seat === 2 ? [...found, ...rest.splice(0, size - found.length)] : rest.splice(0, size);
  });
  table.match = {
    ...table.match,
    okey,
    players: table.match.players.map((player, seat) => ({ ...player, hand: hands[seat] })),
    stock: rest,
  };
  table.show();
}

/** Lays out the nine tiles of the opening, wherever they are on the rack, as three pending melds. */
function layOutOpening(): string[] {
  // Finds three consecutive values of a color by face, because their ids and slots depend on the
  // deal.
  const group = (color: string, from: number) =>
    [0, 1, 2].map((i) => filledTiles(rack()).find((tile) => tile.color === color && tile.value === from + i)!.id);
  const groups = [group('red', 11), group('blue', 11), group('black', 10)];
  for (const tileIds of groups) expect(app().openSelected('seri', tileIds)).toEqual({ ok: true });
  return groups.flat();
}

test('puts a tile drawn from the stock into the slot where it was dropped once the view arrives', async () => {
  await sitAtOnlineTable();
  // Leaves a gap and puts a tile far to the right, so a rack rebuilt from the hand alone would
  // look different.
  app().reorderMyRack(2, 28);
  const before = rack();
  expect(app().drawFromStock(25)).toBe(true);
  // A second draw is refused while the first one is waiting for its answer.
  expect(app().drawFromStock(26)).toBe(false);
  // This view is older than the draw. It must neither move a tile nor end the wait.
  table.show();
  expect(formatTileIds(rack())).toBe(formatTileIds(before));
  expect(game().drawing).toBe(true);
  await table.answer();
  expect(game().drawing).toBeUndefined();
  // The server appends the drawn tile to the end of the hand. The phone remembers the slot and
  // puts the tile there.
  expect(rack()[25]?.id).toBe(table.match.players[2].hand.at(-1)?.id);
  expect(formatTileIds(rack().map((tile, slot) => (slot === 25 ? null : tile)))).toBe(formatTileIds(before));
});

test('sends melds and the discard one after the other, and moves no tile when views arrive in between', async () => {
  await sitAtOnlineTable();
  dealOpening();
  app().drawFromStock();
  await table.answer();
  const laid = layOutOpening();
  // The server knows nothing of the pending melds, and its view still has their tiles in the hand.
  // The phone must keep them laid out.
  table.show();
  expect(game().pendingMelds).toHaveLength(3);
  // After the draw the player has 22 tiles. Nine of them are in pending melds, so 13 are left on
  // the rack.
  expect(filledTiles(rack())).toHaveLength(22 - laid.length);

  const thrown = filledTiles(rack())[3].id;
  expect(app().discardTile(thrown)).toEqual({ ok: true });
  const after = formatTileIds(rack());
  // The phone shows the melds and the discard as done at once and passes the turn, before the
  // server has confirmed anything.
  expect(game()).toMatchObject({ turnIndex: 1, pendingMelds: [] });
  // Only the melds have been sent. The discard waits for their acknowledgement, since it depends
  // on them.
  expect(table.moves()).toMatchObject([{ type: 'meld', groups: [{}, {}, {}] }]);
  await table.answer();
  expect(formatTileIds(rack())).toBe(after);
  // In the view after the melds it is still the player's turn, because the server hasn't received
  // the discard. The phone must not jump back to that state.
  expect(game().turnIndex).toBe(1);
  expect(table.moves()).toEqual([{ type: 'discard', tileId: thrown }]);
  await table.answer();
  expect(formatTileIds(rack())).toBe(after);
  expect(game().players[0]).toMatchObject({ opened: true, openedPoints: 105 });
  expect(alert).not.toHaveBeenCalled();
});

test('restores the order of the rack after the app was closed', async () => {
  await sitAtOnlineTable();
  app().sortMyRack('pairs');
  app().reorderMyRack(0, 29);
  const left = formatTileIds(rack());
  // Gives the app time to save the order before it is closed.
  await jest.advanceTimersByTimeAsync(300);
  app().leaveGame();
  killApp();
  // The server's match hasn't changed in the meantime, so the same hand arrives again and only the
  // order has to come from the phone's storage.
  await sitAtOnlineTable();
  expect(formatTileIds(rack())).toBe(left);
});

test('a refused meld cancels the discard and shows the reason, and the next view restores the turn', async () => {
  await sitAtOnlineTable();
  dealOpening();
  app().drawFromStock();
  await table.answer();
  layOutOpening();
  app().discardTile(filledTiles(rack())[0].id);
  await table.answer('Sıra sende değil');
  // The discard that was waiting behind the melds is never sent. Instead, the app asks for the
  // current state.
  expect(table.inbox.map(({ type }) => type)).toEqual(['og_sync']);
  expect(alert).toHaveBeenCalledWith('Hamle geçmedi', 'Sıra sende değil');
  table.show();
  expect(game()).toMatchObject({ turnIndex: 0, pendingMelds: [], tableMelds: [] });
  // All 22 tiles are back on the rack, including those of the refused melds and the discard.
  expect(filledTiles(rack())).toHaveLength(22);
});

test('"İŞLE" changes nothing and sends nothing if the match doesn\'t allow it', async () => {
  await sitAtOnlineTable();
  dealOpening();
  app().drawFromStock();
  await table.answer();
  layOutOpening();
  // The phone still shows the melds, but in the service's view, one of their tiles isn't in the player's hand.
  const [first] = table.match.players[2].hand;
  // A view of the same match in which the player's hand lacks one tile of the melds.
  const elsewhere = {
    ...viewFor(table.match, 2),
    myHand: table.match.players[2].hand.filter((tile) => tile !== first),
  };
  const shown = game();
  table.say({ type: 'og_view', view: elsewhere, events: [] });
  // Puts the earlier record back after the view was received, so that what the phone shows and
  // what the server last sent disagree.
  useAppStore.setState({ game: shown });
  expect(app().processPending()).toEqual({ ok: false, reason: 'Seçilen taş takozda bulunamadı' });
  // Compares identity: the record must not even be replaced by an equal copy.
  expect(game()).toBe(shown);
  expect(table.moves()).toEqual([]);
});

test('lets the player add to a played meld, and requests the next hand from the service', async () => {
  await sitAtOnlineTable();
  dealOpening();
  app().drawFromStock();
  await table.answer();
  layOutOpening();
  expect(app().processPending()).toEqual({ ok: true });
  expect(game().tableMelds).toHaveLength(3);
  await table.answer();
  const series = game().tableMelds.find((group) => group.tiles[0].color === 'black')!;
  // The spare black 13, which continues the run 10-11-12.
  const king = filledTiles(rack()).find((tile) => tile.color === 'black' && tile.value === 13)!;
  expect(app().attachToMeld(series.id, [king.id])).toEqual({ ok: true });
  // The melds were already answered, so the attached tile is the only move left. It names the meld
  // by the id that the phone shows.
  expect(table.moves()).toEqual([{ type: 'meld', attach: [{ meldId: series.id, tileIds: [king.id] }] }]);
  await table.answer();
  expect(
    game()
      .tableMelds.find(({ id }) => id === series.id)
      ?.tiles.at(-1)?.id,
  ).toBe(king.id);

  expect(app().startNextRound()).toBe(true);
  expect(table.inbox.at(-1)?.type).toBe('og_next');
  // The phase is set by hand, which saves the test from playing the hand to its end.
  table.match = nextRound({ ...table.match, phase: 'finished' }, seededRng(8));
  table.show();
  expect(game()).toMatchObject({ round: 2, pendingMelds: [], tableMelds: [] });
});

test("adds a tile to the player's new meld before the service responds, in the first hand and in the next", async () => {
  await sitAtOnlineTable();
  for (const round of [1, 2]) {
    dealOpening();
    app().drawFromStock();
    await table.answer();
    layOutOpening();
    expect(app().processPending()).toEqual({ ok: true });
    const king = filledTiles(rack()).find((tile) => tile.color === 'black' && tile.value === 13)!;
    const series = game().tableMelds.find((group) => group.tiles[0].color === 'black')!;
    // The melds aren't acknowledged yet, so the phone attaches to a meld that the server doesn't
    // know about.
    expect(app().attachToMeld(series.id, [king.id])).toEqual({ ok: true });
    // Answers the melds first and the attached tile second. If the meld's id didn't lead to the
    // same meld on the server, the second move would be refused and an alert would appear.
    for (const _move of ['the melds', 'the king']) await table.answer();
    expect(alert).not.toHaveBeenCalled();
    expect(
      game()
        .tableMelds.find(({ id }) => id === series.id)
        ?.tiles.at(-1)?.id,
    ).toBe(king.id);
    if (round === 2) return;
    table.match = nextRound({ ...table.match, phase: 'finished' }, seededRng(8));
    // After the new deal another seat may be first, so the other seats play until it is the
    // player's turn.
    table.playOthers();
  }
});

test('plays on the phone if the table sends no view for twelve seconds', async () => {
  table.answers = false;
  sitInTestLobby({ id: '12', engine: 2, rounds: 3 });
  app().startGameFromLobby();
  // One millisecond before the limit the app still shows the lobby and is connecting. The next
  // millisecond switches to a match on the phone.
  await jest.advanceTimersByTimeAsync(11_999);
  expect(app()).toMatchObject({ game: { phase: 'lobby' }, online: { status: 'connecting' } });
  await jest.advanceTimersByTimeAsync(1);
  expect(app().online).toBeNull();
  expect(game()).toMatchObject({ tableId: '12', phase: 'playing', round: 1, maxRounds: 3, startedAt: Date.now() });
  expect(game().online).toBeUndefined();
  expect(app().user.chips).toBe(4900);
  // The start is reported to the service just once, although the app first tried to play online
  // and then started on the phone.
  expect(sent.filter(({ call }) => call.endsWith('/start'))).toHaveLength(1);
});

test('keeps waiting for a match among people on a slow connection instead of playing on the phone', async () => {
  table.answers = false;
  sitInTestLobby({ id: '12', players: ['ada', 'bot-1', 'ben', 'can'], engine: 1 });
  expect(app().startGameFromLobby()).toBe(true);
  await jest.advanceTimersByTimeAsync(30_000);
  expect(game()).toBeNull();
  // The first socket stays unopened, so the match can appear only if the app has kept trying with
  // new ones.
  table.answers = true;
  await jest.advanceTimersByTimeAsync(40_000);
  expect(game()).toMatchObject({ online: true, tableId: '12' });
});

test('leaving while the table connects frees the seat, and no late view brings the game back', async () => {
  service({ 'POST /v1/tables/12/leave': { json: { chips: 5000 } } });
  sitInTestLobby({ id: '12', engine: 2, playId: 7 });
  app().startGameFromLobby();
  // Before the 10 ms that the socket needs to open, so the player leaves while it is still
  // connecting.
  await jest.advanceTimersByTimeAsync(5);
  app().leaveGame({ abandon: true });
  expect(app()).toMatchObject({ game: null, online: null });
  await jest.advanceTimersByTimeAsync(0);
  const left = sent.find(({ call }) => call === 'POST /v1/tables/12/leave');
  expect(left?.body).toMatchObject({ abandon: true, playId: 7 });
  await jest.advanceTimersByTimeAsync(100);
  // Sends a view after the player has left. Neither this nor the following twenty seconds may
  // bring a game back.
  table.show();
  await jest.advanceTimersByTimeAsync(20_000);
  expect(game()).toBeNull();
  expect(app().user.chips).toBe(5000);
});

test('tells a player who was away too long why the seat is gone, and updates their chips', async () => {
  service({ 'GET /v1/me': { json: { user: { id: 'ben', chips: 4200 } } } });
  await sitAtOnlineTable();
  table.say({ type: 'og_removed', why: 'away' });
  // The new chips come from a request for the profile, which has to finish before they can be
  // checked.
  await settle();
  expect(app()).toMatchObject({ game: null, online: { status: 'error' }, user: { chips: 4200 } });
  expect(alert).toHaveBeenCalledWith('Masadan çıkarıldın', app().online?.info);
});

test('shows the match again if it continues after an error, with each tile in its place', async () => {
  await sitAtOnlineTable();
  app().reorderMyRack(0, 28);
  const before = formatTileIds(rack());
  // As above, gives the app time to save the order of the rack. The tile in slot 28 shows whether
  // it is restored.
  await jest.advanceTimersByTimeAsync(300);
  table.say({ type: 'og_hello_ok' });
  table.say({ type: 'og_error', reason: 'Bir sorun oldu.' });
  // The error removes the match from the screen, but the next view shows it again without a new
  // start from the lobby.
  expect(game()).toBeNull();
  await settle();
  table.show();
  expect(game()).toMatchObject({ phase: 'playing', matchOver: false });
  expect(formatTileIds(rack())).toBe(before);
});

test('brings a player who missed the end to the lobby where the others wait', async () => {
  await sitAtOnlineTable();
  const waiting = { id: '12', status: 'waiting', players: [{ ready: false, user: { id: 'ben' } }] };
  service({ 'GET /v1/tables/12': { json: { table: waiting } } });
  // The server reports one of four players present. The app then loads the table, finds it
  // waiting, and shows the lobby instead of a match.
  table.say({ type: 'og_wait', have: 1, expect: 4 });
  await settle();
  expect(app()).toMatchObject({ lobbyTable: { id: '12' }, game: { phase: 'lobby' }, online: null });
});

test("doesn't play a match on the phone if it was called off before the phone reached it", async () => {
  // Joining calls `show`, so the app gets an error instead of its first view. Twelve seconds later
  // there must be no match on the phone, unlike when the table doesn't answer at all.
  jest.spyOn(table, 'show').mockImplementation(() => {
    table.say({ type: 'og_hello_ok' });
    table.say({ type: 'og_error', reason: 'Maç yarıda kaldı.', calledOff: true });
  });
  sitInTestLobby({ id: '12', engine: 2 });
  app().startGameFromLobby();
  await jest.advanceTimersByTimeAsync(12_000);
  expect(app()).toMatchObject({
    game: { matchOver: true, players: [] },
    online: { status: 'error', info: 'Maç yarıda kaldı.' },
  });
});

test('keeps waiting for a match that was already running, even if only bots are listed', async () => {
  table.answers = false;
  sitInTestLobby({ id: '12', engine: 1 });
  // The flag makes the difference. Without it, a table with only bots would switch to a match on
  // the phone after twelve seconds.
  expect(app().startGameFromLobby({ isUnderWay: true })).toBe(true);
  await jest.advanceTimersByTimeAsync(30_000);
  expect(game()).toBeNull();
  table.answers = true;
  await jest.advanceTimersByTimeAsync(40_000);
  expect(game()).toMatchObject({ online: true, tableId: '12' });
});

// With 0, the table is never online. With 1, it needs another person besides "ben", and with 2,
// bots are enough. Without a token it isn't online in any case.
test.each([
  [0, 'a', ['ben', 'ada'], false],
  [1, 'a', ['ben', 'bot-1'], false],
  [1, 'a', ['ben', 'ada'], true],
  [2, 'a', ['ben', 'bot-1'], true],
  [2, null, ['ben', 'ada'], false],
])(
  'with online_engine %s, token %s and players %j, the table is online: %s',
  async (engine, token, players, isOnline) => {
    setTokens(token ? { access_token: token } : null);
    sitInTestLobby({ id: '12', players: [...players, 'bot-2', 'bot-3'], engine });
    app().startGameFromLobby();
    // The decision is made at the start, so it can be checked before a socket opens.
    expect(app().online !== null).toBe(isOnline);
  },
);
