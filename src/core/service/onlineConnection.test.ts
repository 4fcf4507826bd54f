/*
 * Checks how an `OnlineConnection` keeps a player in a match while sockets drop, go silent or
 * refuse to join. The first group runs it against a real `ws` server on this machine and in real
 * time, while the second replaces the global `WebSocket` with a fake one and moves a fake clock by
 * hand. In both, `reportTo` turns the listener's callbacks into one ordered list, which the tests
 * compare with what was sent to the server. That list and the list of sockets are shared within a
 * group, so they are emptied before each test. The signed-in token and the state of the app are
 * global too, and tests that change them depend on their being put back.
 */
import { AppState } from 'react-native';
import type { UncheckedRecord } from '../lookup';
import { setTokens } from './http';
import { sendLeaveNotice } from './leaveNotice';
import { type MatchConnectionListener, OnlineConnection, onlineAuth, serverRematch } from './onlineConnection';

/**
 * Describes just the part of a `ws` socket that these tests use, since the package is loaded with
 * `require` and gets its types from the cast below.
 */
interface ServerSocket {
  send(text: string): void;
  terminate(): void;
  on(event: 'message', listener: (data: unknown) => void): void;
}
interface Server {
  on(event: 'connection', listener: (socket: ServerSocket) => void): void;
  once(event: 'listening', listener: () => void): void;
  address(): { port: number };
  clients: Set<ServerSocket>;
  close(): void;
}
const { WebSocketServer } = require('ws') as { WebSocketServer: new (options: { port: number }) => Server };

/**
 * The name of a callback or, for `onStatus`, the status itself, followed by the arguments.
 */
type Report = [string, ...unknown[]];

/**
 * Puts all callbacks into a single list, so a test can check their order relative to each other,
 * such as 'live' before 'view'. A status without info becomes a list of one item, because
 * `toEqual` tells `['reconnecting']` from `['reconnecting', undefined]` by length.
 */
function reportTo(reports: Report[]): MatchConnectionListener {
  return {
    onView: (view, events) => reports.push(['view', view, events]),
    onEvents: (seq, events) => reports.push(['events', seq, events]),
    onEnd: (end) => reports.push(['end', end.outcome]),
    onResult: (result) => reports.push(['result', result]),
    onStatus: (status, info) => reports.push(info === undefined ? [status] : [status, info]),
    onRemoved: (why) => reports.push(['removed', why]),
  };
}

// Some tests sign the player out or renew the token. This runs before the `beforeEach` of either
// group, so every test starts with the same token.
beforeEach(() => setTokens({ access_token: 'anahtar' }));

describe('reconnects to a game server that drops the connection', () => {
  let server: Server;
  let connection: OnlineConnection;
  const reports: Report[] = [];
  const received: UncheckedRecord[] = [];
  /** How the server handles a message. */
  let handleMessage: (message: UncheckedRecord, socket: ServerSocket) => void;

  // Checks every 10 ms and gives up after about three seconds. The error lists what was reported
  // and received, which shows how far the exchange got.
  const until = async (condition: () => boolean) => {
    for (let wait = 0; !condition(); wait += 1) {
      if (wait > 300) throw new Error(`never came: ${JSON.stringify([reports, received])}`);
      await new Promise((resolve) => setTimeout(resolve, 10));
    }
  };
  const sendTo = (socket: ServerSocket, message: UncheckedRecord) => socket.send(JSON.stringify(message));
  const sentTypes = () => received.map(({ type }) => type);
  // Plays a healthy server. It accepts the greeting, answers both a join and a sync with a view,
  // and acknowledges a move under the `rid` it came with.
  const respond = (message: UncheckedRecord, socket: ServerSocket) => {
    if (message.type === 'og_hello') sendTo(socket, { type: 'og_hello_ok', rematch: true, games: ['renk'] });
    if (message.type === 'og_join' || message.type === 'og_sync') sendTo(socket, { type: 'og_view', view: { seq: 1 } });
    if (message.type === 'og_action') sendTo(socket, { type: 'og_ack', rid: message.rid, ok: true });
  };

  beforeEach(async () => {
    reports.length = 0;
    received.length = 0;
    handleMessage = respond;
    // Port 0 lets the system pick a free port, so the real one can be read only once the server is
    // listening.
    server = new WebSocketServer({ port: 0 });
    server.on('connection', (socket) =>
      socket.on('message', (data) => {
        const message = JSON.parse(String(data));
        received.push(message);
        // Looks up the handler for each message, so a test can replace it while a socket is
        // already connected.
        handleMessage(message, socket);
      }),
    );
    await new Promise<void>((resolve) => server.once('listening', resolve));
    const url = `ws://127.0.0.1:${server.address().port}`;
    // Isn't started here, so that a test can first replace `handleMessage`.
    connection = new OnlineConnection(url, onlineAuth, 't1', reportTo(reports), { games: ['renk'] }, 'renk');
  });
  afterEach(() => {
    // Must come before the sockets are terminated, or the connection would take that for a drop
    // and try to reconnect.
    connection.stop();
    for (const client of server.clients) client.terminate();
    server.close();
  });

  // True while a view is the latest report. A 'reconnecting' after it makes this false again.
  const isLive = () => reports.at(-1)?.[0] === 'view';

  test('before accepting the greeting', async () => {
    let isFirst = true;
    handleMessage = (message, socket) => {
      // Drops the socket on the very first greeting. Everything after that, including the second
      // greeting, is answered normally.
      if (isFirst) socket.terminate();
      else respond(message, socket);
      isFirst = false;
    };
    connection.start();
    await until(isLive);
    expect(received).toEqual([
      { type: 'og_hello', token: 'anahtar' },
      { type: 'og_hello', token: 'anahtar' },
      { type: 'og_join', tableId: 't1', games: ['renk'], agoMs: expect.any(Number) },
    ]);
    expect(reports.map(([what]) => what)).toEqual(['connecting', 'reconnecting', 'reconnecting', 'live', 'view']);
    // The value comes from `rematch: true` in the greeting that `respond` accepted.
    expect(serverRematch()).toBe(true);
  });

  test('after the player has joined', async () => {
    connection.start();
    await until(isLive);
    for (const client of server.clients) client.terminate();
    // Wait for the drop to be noticed first. Otherwise the last report would still be the old
    // view, and the next line would pass before any reconnection.
    await until(() => !isLive());
    await until(isLive);
    expect(sentTypes()).toEqual(['og_hello', 'og_join', 'og_hello', 'og_join']);
  });

  test('while a move is in flight, which is not sent again', async () => {
    connection.start();
    await until(isLive);
    const earlyMoves: ReturnType<typeof connection.act>[] = [];
    handleMessage = (message, socket) => {
      // The server has received the move but drops the socket without acknowledging it, so the
      // player can't know whether it counted.
      if (message.type === 'og_action') return socket.terminate();
      // The new socket is open but hasn't joined the table yet.
      if (message.type === 'og_hello') earlyMoves.push(connection.act({ type: 'early' }));
      respond(message, socket);
    };
    const lostMove = connection.act({ type: 'play' });
    await expect(lostMove).resolves.toEqual({ ok: false, reason: 'Bağlantı koptu' });
    // By now the old socket is gone and the new one hasn't joined, so this move is refused too
    // instead of being kept for later.
    earlyMoves.push(connection.act({ type: 'early' }));
    await until(isLive);
    const offline = { ok: false, reason: 'Sunucuya bağlı değil' };
    await expect(Promise.all(earlyMoves)).resolves.toEqual([offline, offline]);
    handleMessage = respond;
    await expect(connection.act({ type: 'next' })).resolves.toEqual({ ok: true });
    const moves = received.filter(({ type }) => type === 'og_action');
    // The lost move had `rid` 1. The two early moves used up 2 and 3 without being sent, so the
    // next one to reach the server has 4.
    expect(moves).toEqual([
      { type: 'og_action', rid: 1, action: { type: 'play' } },
      { type: 'og_action', rid: 4, action: { type: 'next' } },
    ]);
  });

  test('except after the match is settled', async () => {
    connection.start();
    await until(isLive);
    for (const client of server.clients) {
      // Text that can't be parsed must not stop the messages after it from being handled.
      client.send('not json');
      sendTo(client, { type: 'og_end', outcome: 'win' });
      sendTo(client, { type: 'og_result', chips: '12', table: { payout: '500', pot: 900 } });
    }
    await until(() => reports.at(-1)?.[0] === 'result');
    // Amounts sent as text arrive as numbers: '500' becomes 500 and '12' becomes 12. The missing
    // `extra` becomes 0, the missing `progress` null and the missing `ok` false.
    expect(reports.at(-1)).toEqual([
      'result',
      { ok: false, progress: null, table: { payout: 500, extra: 0, pot: 900 }, chips: 12 },
    ]);
    const count = reports.length;
    for (const client of server.clients) client.terminate();
    // A first reconnection would come after 400 ms, so 600 ms is long enough to reveal one.
    await new Promise((resolve) => setTimeout(resolve, 600));
    expect(reports).toHaveLength(count);
    expect(sentTypes()).toEqual(['og_hello', 'og_join']);
  });
});

describe('with a fake WebSocket', () => {
  /** A socket controlled by the test. */
  class FakeSocket {
    /**
     * Code under test compares `readyState` with `WebSocket.OPEN`, which is read from this class
     * while it stands in for the global one.
     */
    static readonly OPEN = 1;
    /**
     * Holds every socket in the order of creation, so its length tells how many times a connection
     * was attempted.
     */
    static all: FakeSocket[] = [];
    readyState = 0;
    sent: UncheckedRecord[] = [];
    onopen?: () => void;
    onmessage?: (event: { data: string }) => void;
    onclose?: () => void;
    constructor() {
      FakeSocket.all.push(this);
    }
    send(text: string) {
      this.sent.push(JSON.parse(text));
    }
    /**
     * Changes just the state and doesn't call `onclose`. A test that needs the event calls `drop`.
     */
    close() {
      this.readyState = 3;
    }
    open() {
      // Must be set before the handler runs, because a handler such as the one in
      // `sendLeaveNotice` sends nothing unless the socket is open. It also reopens a socket that
      // was closed while connecting.
      this.readyState = 1;
      this.onopen?.();
    }
    say(message: UncheckedRecord) {
      this.onmessage?.({ data: JSON.stringify(message) });
    }
    drop() {
      this.readyState = 3;
      this.onclose?.();
    }
  }

  const realSocket = globalThis.WebSocket;
  const reports: Report[] = [];
  // Finds the newest socket on each call, so after a reconnection the same expression means the
  // new one. Keep the result in a variable to go on using an old socket.
  const socket = () => FakeSocket.all[FakeSocket.all.length - 1];
  // Without `needGame`, the greeting and the join both go out as soon as the socket opens. With
  // it, the join waits for an `og_hello_ok` that lists the game.
  const connect = (...rest: [joinExtra?: UncheckedRecord, needGame?: 'renk']) => {
    const connection = new OnlineConnection('ws://x', onlineAuth, 't1', reportTo(reports), ...rest);
    connection.start();
    return connection;
  };

  beforeEach(() => {
    // Also fakes `Date`, so measured times such as `agoMs` are exact.
    jest.useFakeTimers();
    FakeSocket.all = [];
    reports.length = 0;
    globalThis.WebSocket = FakeSocket as unknown as typeof WebSocket;
  });
  afterEach(() => {
    globalThis.WebSocket = realSocket;
    jest.useRealTimers();
  });

  test('reconnects more and more slowly, and quickly again after a view', () => {
    const connection = connect();
    const waits = Array.from({ length: 7 }, () => {
      const { length } = FakeSocket.all;
      const from = Date.now();
      socket().drop();
      // Moves the clock in steps of 100 ms until a new socket appears, which measures the delay
      // after this drop.
      while (FakeSocket.all.length === length) jest.advanceTimersByTime(100);
      return Date.now() - from;
    });
    // The delay doubles from 400 ms and is capped at 8000, as the sixth would otherwise be 12,800.
    expect(waits).toEqual([400, 800, 1600, 3200, 6400, 8000, 8000]);
    socket().open();
    socket().say({ type: 'og_view', view: {} });
    socket().drop();
    jest.advanceTimersByTime(400);
    // One first socket, seven from the loop and one more. The last came after just 400 ms, so the
    // view has reset the delay.
    expect(FakeSocket.all).toHaveLength(9);
    connection.stop();
    socket().drop();
    jest.advanceTimersByTime(60_000);
    expect(FakeSocket.all).toHaveLength(9);
  });

  test('converts the ids of players to text, but not those of cards', () => {
    const connection = connect();
    socket().open();
    socket().say({ type: 'og_view', view: { players: [{ id: 12 }], myHand: [{ id: 7 }] } });
    // The message had no events, which is reported as an empty list.
    expect(reports.at(-1)).toEqual(['view', { players: [{ id: '12' }], myHand: [{ id: 7 }] }, []]);
    connection.stop();
  });

  test('every move gets a result: its own acknowledgement, a timeout or the end of the connection', async () => {
    const connection = connect();
    socket().open();
    const moves = [connection.act('a'), connection.act('b'), connection.act('c')];
    // The moves have the `rid`s 1, 2 and 3. The text '2' must still match the second one, and
    // leave the other two waiting.
    socket().say({ type: 'og_ack', rid: '2', ok: false, reason: 'Sıra sende değil' });
    await expect(moves[1]).resolves.toEqual({ ok: false, reason: 'Sıra sende değil' });
    // A move without an answer for 8000 ms fails and also counts as a sign of a dead server, so a
    // new socket is there 400 ms later.
    jest.advanceTimersByTime(8000);
    await expect(moves[0]).resolves.toEqual({ ok: false, reason: 'Sunucu cevap vermedi' });
    jest.advanceTimersByTime(400);
    socket().open();
    const last = connection.act('d');
    connection.stop();
    await expect(last).resolves.toEqual({ ok: false, reason: 'Bağlantı kapandı' });
  });

  test('tells the player that a move was late if the server had already played their turn', async () => {
    const connection = connect();
    socket().open();
    // The player has seat 1, so `isLate` goes into the second place of `afk`.
    const show = (seq: number, isLate: boolean) =>
      socket().say({ type: 'og_view', view: { seq, mySeat: 1, afk: [false, isLate] } });
    const refuse = (rid: number) => socket().say({ type: 'og_ack', rid, ok: false, reason: 'Sıra sende değil.' });
    show(4, false);
    const lateMove = connection.act('a');
    // Arrives between the move and its refusal and marks the player's own seat as away. That is
    // what turns the server's reason into the message about lost time.
    show(5, true);
    refuse(1);
    await expect(lateMove).resolves.toEqual({ ok: false, reason: 'Süren doldu, senin yerine oynandı.' });
    // The player has seen the new view by now, and still moves out of turn.
    const wrongMove = connection.act('b');
    refuse(2);
    await expect(wrongMove).resolves.toEqual({ ok: false, reason: 'Sıra sende değil.' });
    // A service may keep the player marked as away until they report back.
    const isBack = () => socket().sent.some(({ type }) => type === 'og_back');
    expect(isBack()).toBe(false);
    // The latest view still marks the player as away. The two refused moves didn't cause an
    // `og_back`, but an accepted one does.
    const rightMove = connection.act('c');
    socket().say({ type: 'og_ack', rid: 3, ok: true });
    await rightMove;
    expect(isBack()).toBe(true);
    connection.stop();
  });

  test.each<[string, (connection: OnlineConnection) => void, number]>([
    ['a move', (connection) => void connection.act('a'), 8000],
    ['a request for a new view', (connection) => connection.sync(), 8000],
    ['a long silence', () => undefined, 28_000],
  ])(
    'a dead server is noticed after %s, even if a gateway in front of it still sends pings',
    (_what, trigger, afterMs) => {
      const connection = connect();
      socket().open();
      socket().say({ type: 'og_hello_ok' });
      socket().say({ type: 'og_view', view: {} });
      trigger(connection);
      jest.advanceTimersByTime(afterMs - 1);
      // Comes 1 ms before the limit. If a ping counted as a response, the limit would start again
      // and the connection would not be given up on the next step.
      socket().say({ type: 'ping' });
      expect([FakeSocket.all.length, reports.at(-1)?.[0]]).toEqual([1, 'view']);
      jest.advanceTimersByTime(1);
      expect(reports.at(-1)).toEqual(['reconnecting']);
      jest.advanceTimersByTime(400);
      expect(FakeSocket.all).toHaveLength(2);
      connection.stop();
    },
  );

  test('keeps a connection that responds, however long the other players think', () => {
    const connection = connect();
    socket().open();
    socket().say({ type: 'og_hello_ok' });
    for (let minute = 0; minute < 10; minute += 1) {
      socket().say({ type: 'og_view', view: {} });
      // Just under the 28,000 ms of silence that are allowed. Each view starts that time again, so
      // one socket lasts for all ten rounds.
      jest.advanceTimersByTime(27_000);
    }
    expect(FakeSocket.all).toHaveLength(1);
    connection.stop();
  });

  test('waits while a table fills, and reconnects if the server dies before the first view', () => {
    const connection = connect({}, 'renk');
    const joins = () => socket().sent.filter(({ type }) => type === 'og_join').length;
    socket().open();
    socket().say({ type: 'og_hello_ok', games: ['renk'] });
    for (let expectedJoins = 1; expectedJoins < 5; expectedJoins += 1) {
      socket().say({ type: 'og_wait', have: 1, expect: 2 });
      // The first join follows the greeting. After each `og_wait`, one more goes out within 20
      // seconds, which tests whether the server is still there.
      expect(joins()).toBe(expectedJoins);
      jest.advanceTimersByTime(20_000);
    }
    expect(FakeSocket.all).toHaveLength(1);
    // The latest join gets no answer. This covers the 8000 ms allowed for one and the 400 ms
    // before the first reconnection.
    jest.advanceTimersByTime(8400);
    expect(FakeSocket.all).toHaveLength(2);
    connection.stop();
  });

  test('repeats a request for the next round that was made without a connection or over a dead one', () => {
    const connection = connect();
    const countRequestsAfterOpening = (round: number) => {
      socket().open();
      socket().say({ type: 'og_hello_ok' });
      socket().say({ type: 'og_view', view: { round } });
      // The second view of the same round checks that the request isn't repeated on one socket.
      socket().say({ type: 'og_view', view: { round } });
      return socket().sent.filter(({ type }) => type === 'og_next').length;
    };
    const reconnect = () => {
      socket().drop();
      jest.advanceTimersByTime(400);
    };
    expect(countRequestsAfterOpening(1)).toBe(0);
    socket().drop();
    // There is no socket at this moment, so the request has to be remembered until a view arrives.
    connection.next();
    jest.advanceTimersByTime(400);
    expect(countRequestsAfterOpening(1)).toBe(1);
    reconnect();
    // The server still shows round 1, so the earlier request may have been lost and is sent again
    // on the new socket. Once round 2 is shown, it has been met and is dropped.
    expect(countRequestsAfterOpening(1)).toBe(1);
    reconnect();
    expect(countRequestsAfterOpening(2)).toBe(0);
    connection.stop();
  });

  test('a player whose token had expired gets the seat back with a renewed one', () => {
    const connection = connect();
    socket().open();
    socket().say({ type: 'og_error', reason: 'Oturumun süresi dolmuş.' });
    jest.advanceTimersByTime(15_000);
    // For the first 15 seconds the reason is held back, since a renewed token may solve the
    // problem unnoticed. It is shown by 30 seconds.
    expect(reports.at(-1)).toEqual(['reconnecting']);
    jest.advanceTimersByTime(15_000);
    expect(reports.at(-1)).toEqual(['reconnecting', 'Oturumun süresi dolmuş.']);
    // The rejected token isn't tried again. The next socket opens after the token has changed.
    expect(FakeSocket.all).toHaveLength(1);
    setTokens({ access_token: 'yeni' });
    jest.advanceTimersByTime(3000);
    socket().open();
    expect(socket().sent[0]).toEqual({ type: 'og_hello', token: 'yeni' });
    connection.stop();
  });

  test("doesn't take back a match that continues in another window", () => {
    const connection = connect();
    socket().open();
    socket().say({ type: 'og_view', view: {} });
    socket().say({ type: 'og_removed', why: 'elsewhere' });
    socket().drop();
    jest.advanceTimersByTime(60_000);
    expect([FakeSocket.all.length, reports.at(-1)]).toEqual([1, ['removed', 'elsewhere']]);
    connection.stop();
  });

  test('ignores messages from a stopped or replaced socket', () => {
    const connection = connect();
    const firstSocket = socket();
    firstSocket.open();
    firstSocket.drop();
    jest.advanceTimersByTime(400);
    reports.length = 0;
    // The old socket still has its place in the test and can speak, but it has been replaced, so
    // its view must not reach the listener.
    firstSocket.say({ type: 'og_view', view: {} });
    socket().open();
    connection.stop();
    socket().say({ type: 'og_view', view: {} });
    expect(reports).toEqual([]);
  });

  test('after leaving, reports nothing more and keeps the socket open until the server has been told', () => {
    const connection = connect();
    const leftSocket = socket();
    leftSocket.open();
    leftSocket.say({ type: 'og_view', view: {} });
    reports.length = 0;
    connection.leave();
    leftSocket.say({ type: 'og_view', view: {} });
    // State 1 means that the socket is still open. Closing it at once could lose the `og_leave`
    // that was just sent.
    expect([leftSocket.sent.at(-1), leftSocket.readyState]).toEqual([{ type: 'og_leave' }, 1]);
    jest.advanceTimersByTime(300);
    expect(leftSocket.readyState).toBe(3);
    leftSocket.drop();
    jest.advanceTimersByTime(60_000);
    expect([reports, FakeSocket.all.length]).toEqual([[], 1]);
  });

  test.each<[string, () => void]>([
    ['joining a match', () => connect().stop()],
    [
      'announcing that a player left',
      () => {
        sendLeaveNotice('anahtar', 't1');
        // Runs well past the 4000 ms after which the notice gives up on a socket that hasn't
        // opened.
        jest.advanceTimersByTime(60_000);
      },
    ],
  ])(
    'a socket for %s that was given up while connecting is closed once it opens, because phones ignore an earlier close',
    (_which, giveUp) => {
      giveUp();
      // Sets the state back to open, as on a phone that ignored the close. The socket must then be
      // closed again without sending the greeting or the token.
      socket().open();
      expect([socket().readyState, socket().sent]).toEqual([3, []]);
    },
  );

  test.each<[string, UncheckedRecord, Report]>([
    ['a table that is filling up', { type: 'og_wait', have: 2, expect: 4 }, ['waiting', '2/4']],
    ['a lost seat', { type: 'og_removed' }, ['removed', 'away']],
    ['events without a view', { type: 'og_events', seq: 'x' }, ['events', 0, []]],
    [
      'a server without the game',
      { type: 'og_hello_ok' },
      ['error', 'Oyun sunucusu bu oyun türünü henüz desteklemiyor'],
    ],
  ])('reports %s', (_what, message, expected) => {
    connect({}, 'renk');
    socket().open();
    socket().say(message);
    expect(reports.at(-1)).toEqual(expected);
    // None of these messages lists 'renk' as a supported game, so no join may follow.
    expect(socket().sent.map(({ type }) => type)).toEqual(['og_hello']);
  });

  test("reports why a table has no match, and doesn't join again", () => {
    connect();
    socket().open();
    socket().say({ type: 'og_hello_ok' });
    socket().say({ type: 'og_error', reason: 'Masa kapandı' });
    jest.advanceTimersByTime(60_000);
    expect(reports.at(-1)).toEqual(['error', 'Masa kapandı']);
    expect(socket().sent.map(({ type }) => type)).toEqual(['og_hello', 'og_join']);
  });

  describe('if a server reports that there is no match', () => {
    const NO_MATCH = { type: 'og_error', reason: 'Masa bulunamadı' };
    const sitDown = () => {
      const connection = connect({}, 'renk');
      welcome();
      socket().say({ type: 'og_view', view: {} });
      return connection;
    };
    const welcome = () => {
      socket().open();
      socket().say({ type: 'og_hello_ok', games: ['renk'] });
    };
    // The view received in `sitDown` has reset the delay, so 400 ms are enough for the new socket.
    const reconnect = () => {
      socket().drop();
      jest.advanceTimersByTime(400);
      welcome();
    };
    const joins = () => socket().sent.filter(({ type }) => type === 'og_join').length;

    test('after a reconnection, a running match is joined again until the server knows it', async () => {
      const connection = sitDown();
      // Goes through it twice to show that a view restores the full number of attempts.
      for (const _restart of ['first', 'second']) {
        reconnect();
        for (let refusals = 1; refusals <= 5; refusals += 1) {
          socket().say(NO_MATCH);
          expect([reports.at(-1), joins()]).toEqual([['reconnecting'], refusals]);
          // A player who keeps tapping doesn't delay the next attempt.
          jest.advanceTimersByTime(2000);
          await expect(connection.act('a')).resolves.toEqual({ ok: false, reason: 'Sunucuya bağlı değil' });
          connection.sync();
          // A second refusal during the wait neither counts as another attempt nor restarts the
          // 3000 ms. The loop sends ten refusals in all, yet the match isn't given up.
          socket().say(NO_MATCH);
          jest.advanceTimersByTime(1000);
        }
        // The join after the reconnection and five repeats, one for each turn of the loop.
        expect(joins()).toBe(6);
        socket().say({ type: 'og_view', view: {} });
        expect(reports.slice(-2).map(([what]) => what)).toEqual(['live', 'view']);
      }
      connection.stop();
    });

    test('before it accepts the greeting, the match is joined again at once', () => {
      const connection = connect();
      socket().open();
      // The join was sent along with the greeting, so this refusal may come from a server that
      // hadn't accepted the player yet. The join is therefore repeated on `og_hello_ok`, without
      // the usual wait.
      socket().say(NO_MATCH);
      socket().say({ type: 'og_hello_ok' });
      expect(joins()).toBe(2);
      socket().say({ type: 'og_view', view: {} });
      jest.advanceTimersByTime(19_000);
      expect([joins(), FakeSocket.all.length]).toEqual([2, 1]);
      connection.stop();
    });

    test('after five more attempts, the player reads why', () => {
      const connection = sitDown();
      reconnect();
      for (let attempt = 0; attempt < 5; attempt += 1) {
        socket().say(NO_MATCH);
        jest.advanceTimersByTime(3000);
      }
      // Answers the sixth join. Five repeats have been used up, so this refusal is final, and
      // neither a join nor a new socket follows.
      socket().say(NO_MATCH);
      expect(reports.at(-1)).toEqual(['error', 'Masa bulunamadı']);
      jest.advanceTimersByTime(60_000);
      expect([joins(), FakeSocket.all.length]).toEqual([6, 2]);
      connection.stop();
    });

    test('the player reads why even if the server closes the connection after each refusal', () => {
      const connection = sitDown();
      reconnect();
      for (let attempt = 0; attempt < 5; attempt += 1) {
        socket().say(NO_MATCH);
        socket().drop();
        // The longest delay between reconnections, so a new socket exists whatever the delay has
        // grown to. Attempts are counted across sockets, and an accepted greeting doesn't reset
        // them.
        jest.advanceTimersByTime(8000);
        welcome();
      }
      socket().say(NO_MATCH);
      expect(reports.at(-1)).toEqual(['error', 'Masa bulunamadı']);
      connection.stop();
    });

    test('after a reconnection, a match that was called off is over at once', () => {
      const connection = sitDown();
      reconnect();
      // `calledOff` makes the first refusal final, although the same reason without it would be
      // retried.
      socket().say({ ...NO_MATCH, calledOff: true });
      expect(reports.at(-1)).toEqual(['error', 'Masa bulunamadı']);
      connection.stop();
    });
  });

  test('reports that nobody is signed in, and sends nothing', () => {
    setTokens(null);
    connect();
    socket().open();
    expect(reports.at(-1)).toEqual(['error', 'Oturum bulunamadı']);
    expect(socket().sent).toEqual([]);
  });

  test('in a hidden window, gives way to other windows when joining, but not when reconnecting', () => {
    AppState.currentState = 'background';
    const connection = connect();
    socket().open();
    socket().drop();
    // The second socket was created at the moment of the drop, because the app is in the
    // background. It opens 400 ms later, which is the `agoMs` in its join.
    jest.advanceTimersByTime(400);
    socket().open();
    // Restored before the assertion, because a failed one throws and would leave later tests in
    // the background.
    AppState.currentState = 'active';
    connection.stop();
    expect(FakeSocket.all.map(({ sent }) => sent.at(-1))).toEqual([
      { type: 'og_join', tableId: 't1', aside: true },
      { type: 'og_join', tableId: 't1', agoMs: 400 },
    ]);
  });

  test('in the background, where timers may not run, reconnects once without waiting', () => {
    AppState.currentState = 'background';
    const connection = connect();
    socket().open();
    socket().drop();
    // The clock hasn't moved since the drop, so this is already the second socket.
    socket().open();
    expect(socket().sent.at(-1)).toMatchObject({ type: 'og_join' });
    // This drop must not open a third socket at once, or an unreachable server would cause an
    // endless run of attempts.
    socket().drop();
    AppState.currentState = 'active';
    connection.stop();
    expect(FakeSocket.all).toHaveLength(2);
  });

  describe('when the player returns to the app', () => {
    const listeners = jest.spyOn(AppState, 'addEventListener');
    // Calls the handler that was registered last for changes of the app's state, as the system
    // would on return.
    const returnToApp = () => listeners.mock.calls.at(-1)?.[1]('active');
    const sitDown = () => {
      socket().open();
      socket().say({ type: 'og_hello_ok' });
      socket().say({ type: 'og_view', view: {} });
    };

    test('reports that the player is back and requests the current view', () => {
      const connection = connect();
      sitDown();
      returnToApp();
      socket().say({ type: 'og_view', view: {} });
      // Longer than the 8000 ms allowed for a reply. The view above has answered the sync, so the
      // connection stays.
      jest.advanceTimersByTime(10_000);
      connection.stop();
      returnToApp();
      expect(FakeSocket.all.map(({ sent }) => sent.map(({ type }) => type))).toEqual([
        ['og_hello', 'og_join', 'og_back', 'og_sync'],
      ]);
    });

    // The number is the time within which a new socket must appear. With 0 it is opened during the
    // return itself. A connection that has responded before first gets a chance to answer.
    test.each<[string, (connection: OnlineConnection) => void, number]>([
      ['is still connecting', () => undefined, 0],
      ['is open, but has never responded', () => socket().open(), 0],
      [
        'has dropped many times',
        () => {
          for (let tries = 0; tries < 9; tries += 1) {
            socket().drop();
            jest.advanceTimersByTime(8000);
          }
          socket().drop();
        },
        0,
      ],
      ['has gone silent', sitDown, 2900],
      [
        'has gone silent after a move',
        (connection) => {
          sitDown();
          void connection.act('a');
        },
        2900,
      ],
    ])('soon replaces a connection that %s', (_what, interrupt, withinMs) => {
      const connection = connect();
      interrupt(connection);
      const { length } = FakeSocket.all;
      returnToApp();
      jest.advanceTimersByTime(withinMs / 2);
      // Sending a move meanwhile doesn't give the silent connection more time.
      void connection.act('b');
      jest.advanceTimersByTime(withinMs / 2);
      expect(FakeSocket.all).toHaveLength(length + 1);
      // If the new connection drops too, the app soon opens exactly one more.
      socket().drop();
      // The delay has been reset as well. After many drops it was at 8000 ms, and no socket would
      // have come within 800.
      jest.advanceTimersByTime(800);
      expect(FakeSocket.all).toHaveLength(length + 2);
      connection.stop();
    });
  });

  test('after an error, requests a new view, shows the match if it goes on, and monitors the connection as before', () => {
    const connection = connect();
    socket().open();
    socket().say({ type: 'og_hello_ok' });
    socket().say({ type: 'og_view', view: {} });
    socket().say({ type: 'og_error', reason: 'Bir sorun oldu.' });
    expect(socket().sent.at(-1)).toEqual({ type: 'og_sync' });
    socket().say({ type: 'og_view', view: {} });
    expect(reports.slice(-2).map(([what]) => what)).toEqual(['live', 'view']);
    // The 28,000 ms of allowed silence plus 400 until the new socket, so the error hasn't switched
    // off the check for silence.
    jest.advanceTimersByTime(28_400);
    expect(FakeSocket.all).toHaveLength(2);
    connection.stop();
  });
});
