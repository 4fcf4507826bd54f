import { AppState } from 'react-native';
import type { UncheckedRecord } from '../lookup';
import { setTokens } from './http';
import { announceLeave } from './leaveNotice';
import { type ConnectionListener, OnlineConnection, onlineAuth, serverRematch } from './onlineConnection';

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

type Heard = [string, ...unknown[]];

function listen(heard: Heard[]): ConnectionListener {
  return {
    onView: (view, events) => heard.push(['view', view, events]),
    onEvents: (seq, events) => heard.push(['events', seq, events]),
    onEnd: (end) => heard.push(['end', end.outcome]),
    onResult: (result) => heard.push(['result', result]),
    onStatus: (status, info) => heard.push(info === undefined ? [status] : [status, info]),
    onRemoved: (why) => heard.push(['removed', why]),
  };
}

beforeEach(() => setTokens({ access_token: 'anahtar' }));

describe('reconnects to a game server that drops the connection', () => {
  let server: Server;
  let connection: OnlineConnection;
  const heard: Heard[] = [];
  const received: UncheckedRecord[] = [];
  /** How the server handles a message. */
  let answer: (message: UncheckedRecord, socket: ServerSocket) => void;

  const until = async (condition: () => boolean) => {
    for (let wait = 0; !condition(); wait += 1) {
      if (wait > 300) throw new Error(`never came: ${JSON.stringify([heard, received])}`);
      await new Promise((resolve) => setTimeout(resolve, 10));
    }
  };
  const say = (socket: ServerSocket, message: UncheckedRecord) => socket.send(JSON.stringify(message));
  const sentTypes = () => received.map(({ type }) => type);
  const serve = (message: UncheckedRecord, socket: ServerSocket) => {
    if (message.type === 'og_hello') say(socket, { type: 'og_hello_ok', rematch: true, games: ['renk'] });
    if (message.type === 'og_join' || message.type === 'og_sync') say(socket, { type: 'og_view', view: { seq: 1 } });
    if (message.type === 'og_action') say(socket, { type: 'og_ack', rid: message.rid, ok: true });
  };

  beforeEach(async () => {
    heard.length = 0;
    received.length = 0;
    answer = serve;
    server = new WebSocketServer({ port: 0 });
    server.on('connection', (socket) =>
      socket.on('message', (data) => {
        const message = JSON.parse(String(data));
        received.push(message);
        answer(message, socket);
      }),
    );
    await new Promise<void>((resolve) => server.once('listening', resolve));
    const url = `ws://127.0.0.1:${server.address().port}`;
    connection = new OnlineConnection(url, onlineAuth, 't1', listen(heard), { games: ['renk'] }, 'renk');
  });
  afterEach(() => {
    connection.stop();
    for (const client of server.clients) client.terminate();
    server.close();
  });

  const isLive = () => heard.at(-1)?.[0] === 'view';

  test('before accepting the greeting', async () => {
    let isFirst = true;
    answer = (message, socket) => {
      if (isFirst) socket.terminate();
      else serve(message, socket);
      isFirst = false;
    };
    connection.start();
    await until(isLive);
    expect(received).toEqual([
      { type: 'og_hello', token: 'anahtar' },
      { type: 'og_hello', token: 'anahtar' },
      { type: 'og_join', tableId: 't1', games: ['renk'], agoMs: expect.any(Number) },
    ]);
    expect(heard.map(([what]) => what)).toEqual(['connecting', 'reconnecting', 'reconnecting', 'live', 'view']);
    expect(serverRematch()).toBe(true);
  });

  test('after the player has joined', async () => {
    connection.start();
    await until(isLive);
    for (const client of server.clients) client.terminate();
    await until(() => !isLive());
    await until(isLive);
    expect(sentTypes()).toEqual(['og_hello', 'og_join', 'og_hello', 'og_join']);
  });

  test('while a move is in flight, which is not sent again', async () => {
    connection.start();
    await until(isLive);
    const early: ReturnType<typeof connection.act>[] = [];
    answer = (message, socket) => {
      if (message.type === 'og_action') return socket.terminate();
      // The new socket is open but hasn't joined the table yet.
      if (message.type === 'og_hello') early.push(connection.act({ type: 'early' }));
      serve(message, socket);
    };
    const lost = connection.act({ type: 'play' });
    await expect(lost).resolves.toEqual({ ok: false, reason: 'Bağlantı koptu' });
    early.push(connection.act({ type: 'early' }));
    await until(isLive);
    const offline = { ok: false, reason: 'Sunucuya bağlı değil' };
    await expect(Promise.all(early)).resolves.toEqual([offline, offline]);
    answer = serve;
    await expect(connection.act({ type: 'next' })).resolves.toEqual({ ok: true });
    const moves = received.filter(({ type }) => type === 'og_action');
    expect(moves).toEqual([
      { type: 'og_action', rid: 1, action: { type: 'play' } },
      { type: 'og_action', rid: 4, action: { type: 'next' } },
    ]);
  });

  test('except after the match is settled', async () => {
    connection.start();
    await until(isLive);
    for (const client of server.clients) {
      client.send('not json');
      say(client, { type: 'og_end', outcome: 'win' });
      say(client, { type: 'og_result', chips: '12', table: { payout: '500', pot: 900 } });
    }
    await until(() => heard.at(-1)?.[0] === 'result');
    expect(heard.at(-1)).toEqual([
      'result',
      { ok: false, progress: null, table: { payout: 500, extra: 0, pot: 900 }, chips: 12 },
    ]);
    const count = heard.length;
    for (const client of server.clients) client.terminate();
    await new Promise((resolve) => setTimeout(resolve, 600));
    expect(heard).toHaveLength(count);
    expect(sentTypes()).toEqual(['og_hello', 'og_join']);
  });
});

describe('with a fake WebSocket', () => {
  /** A socket controlled by the test. */
  class Line {
    static readonly OPEN = 1;
    static all: Line[] = [];
    readyState = 0;
    sent: UncheckedRecord[] = [];
    onopen?: () => void;
    onmessage?: (event: { data: string }) => void;
    onclose?: () => void;
    constructor() {
      Line.all.push(this);
    }
    send(text: string) {
      this.sent.push(JSON.parse(text));
    }
    close() {
      this.readyState = 3;
    }
    open() {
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
  const heard: Heard[] = [];
  const line = () => Line.all[Line.all.length - 1];
  const connect = (...rest: [joinExtra?: UncheckedRecord, needGame?: 'renk']) => {
    const connection = new OnlineConnection('ws://x', onlineAuth, 't1', listen(heard), ...rest);
    connection.start();
    return connection;
  };

  beforeEach(() => {
    jest.useFakeTimers();
    Line.all = [];
    heard.length = 0;
    globalThis.WebSocket = Line as unknown as typeof WebSocket;
  });
  afterEach(() => {
    globalThis.WebSocket = realSocket;
    jest.useRealTimers();
  });

  test('reconnects more and more slowly, and quickly again after a view', () => {
    const connection = connect();
    const waits = Array.from({ length: 7 }, () => {
      const { length } = Line.all;
      const from = Date.now();
      line().drop();
      while (Line.all.length === length) jest.advanceTimersByTime(100);
      return Date.now() - from;
    });
    expect(waits).toEqual([400, 800, 1600, 3200, 6400, 8000, 8000]);
    line().open();
    line().say({ type: 'og_view', view: {} });
    line().drop();
    jest.advanceTimersByTime(400);
    expect(Line.all).toHaveLength(9);
    connection.stop();
    line().drop();
    jest.advanceTimersByTime(60_000);
    expect(Line.all).toHaveLength(9);
  });

  test('converts the ids of players to text, but not those of cards', () => {
    const connection = connect();
    line().open();
    line().say({ type: 'og_view', view: { players: [{ id: 12 }], myHand: [{ id: 7 }] } });
    expect(heard.at(-1)).toEqual(['view', { players: [{ id: '12' }], myHand: [{ id: 7 }] }, []]);
    connection.stop();
  });

  test('every move gets a result: its own acknowledgement, a timeout or the end of the connection', async () => {
    const connection = connect();
    line().open();
    const moves = [connection.act('a'), connection.act('b'), connection.act('c')];
    line().say({ type: 'og_ack', rid: '2', ok: false, reason: 'Sıra sende değil' });
    await expect(moves[1]).resolves.toEqual({ ok: false, reason: 'Sıra sende değil' });
    jest.advanceTimersByTime(8000);
    await expect(moves[0]).resolves.toEqual({ ok: false, reason: 'Sunucu cevap vermedi' });
    jest.advanceTimersByTime(400);
    line().open();
    const last = connection.act('d');
    connection.stop();
    await expect(last).resolves.toEqual({ ok: false, reason: 'Bağlantı kapandı' });
  });

  test('tells the player that a move was late if the server had already played their turn', async () => {
    const connection = connect();
    line().open();
    const show = (seq: number, isLate: boolean) =>
      line().say({ type: 'og_view', view: { seq, mySeat: 1, afk: [false, isLate] } });
    const refuse = (rid: number) => line().say({ type: 'og_ack', rid, ok: false, reason: 'Sıra sende değil.' });
    show(4, false);
    const late = connection.act('a');
    show(5, true);
    refuse(1);
    await expect(late).resolves.toEqual({ ok: false, reason: 'Süren doldu, senin yerine oynandı.' });
    // The player has seen the new view by now, and still moves out of turn.
    const wrong = connection.act('b');
    refuse(2);
    await expect(wrong).resolves.toEqual({ ok: false, reason: 'Sıra sende değil.' });
    // A service may keep the player marked as away until they report back.
    const isBack = () => line().sent.some(({ type }) => type === 'og_back');
    expect(isBack()).toBe(false);
    const right = connection.act('c');
    line().say({ type: 'og_ack', rid: 3, ok: true });
    await right;
    expect(isBack()).toBe(true);
    connection.stop();
  });

  test.each<[string, (connection: OnlineConnection) => void, number]>([
    ['a move', (connection) => void connection.act('a'), 8000],
    ['a request for a new view', (connection) => connection.sync(), 8000],
    ['a long silence', () => undefined, 28_000],
  ])('a dead server is noticed after %s, even if a gateway in front of it still sends pings', (_what, ask, afterMs) => {
    const connection = connect();
    line().open();
    line().say({ type: 'og_hello_ok' });
    line().say({ type: 'og_view', view: {} });
    ask(connection);
    jest.advanceTimersByTime(afterMs - 1);
    line().say({ type: 'ping' });
    expect([Line.all.length, heard.at(-1)?.[0]]).toEqual([1, 'view']);
    jest.advanceTimersByTime(1);
    expect(heard.at(-1)).toEqual(['reconnecting']);
    jest.advanceTimersByTime(400);
    expect(Line.all).toHaveLength(2);
    connection.stop();
  });

  test('keeps a connection that responds, however long the other players think', () => {
    const connection = connect();
    line().open();
    line().say({ type: 'og_hello_ok' });
    for (let minute = 0; minute < 10; minute += 1) {
      line().say({ type: 'og_view', view: {} });
      jest.advanceTimersByTime(27_000);
    }
    expect(Line.all).toHaveLength(1);
    connection.stop();
  });

  test('waits while a table fills, and reconnects if the server dies before the first view', () => {
    const connection = connect({}, 'renk');
    const joins = () => line().sent.filter(({ type }) => type === 'og_join').length;
    line().open();
    line().say({ type: 'og_hello_ok', games: ['renk'] });
    for (let asked = 1; asked < 5; asked += 1) {
      line().say({ type: 'og_wait', have: 1, expect: 2 });
      expect(joins()).toBe(asked);
      jest.advanceTimersByTime(20_000);
    }
    expect(Line.all).toHaveLength(1);
    jest.advanceTimersByTime(8400);
    expect(Line.all).toHaveLength(2);
    connection.stop();
  });

  test('repeats a request for the next round that was made without a connection or over a dead one', () => {
    const connection = connect();
    const comeBack = (round: number) => {
      line().open();
      line().say({ type: 'og_hello_ok' });
      line().say({ type: 'og_view', view: { round } });
      line().say({ type: 'og_view', view: { round } });
      return line().sent.filter(({ type }) => type === 'og_next').length;
    };
    const breakOff = () => {
      line().drop();
      jest.advanceTimersByTime(400);
    };
    expect(comeBack(1)).toBe(0);
    line().drop();
    connection.next();
    jest.advanceTimersByTime(400);
    expect(comeBack(1)).toBe(1);
    breakOff();
    expect(comeBack(1)).toBe(1);
    breakOff();
    expect(comeBack(2)).toBe(0);
    connection.stop();
  });

  test('a player whose token had expired gets the seat back with the new one', () => {
    const connection = connect();
    line().open();
    line().say({ type: 'og_error', reason: 'Oturumun süresi dolmuş.' });
    jest.advanceTimersByTime(15_000);
    expect(heard.at(-1)).toEqual(['reconnecting']);
    jest.advanceTimersByTime(15_000);
    expect(heard.at(-1)).toEqual(['reconnecting', 'Oturumun süresi dolmuş.']);
    expect(Line.all).toHaveLength(1);
    setTokens({ access_token: 'yeni' });
    jest.advanceTimersByTime(3000);
    line().open();
    expect(line().sent[0]).toEqual({ type: 'og_hello', token: 'yeni' });
    connection.stop();
  });

  test("doesn't take back a match that continues in another window", () => {
    const connection = connect();
    line().open();
    line().say({ type: 'og_view', view: {} });
    line().say({ type: 'og_removed', why: 'elsewhere' });
    line().drop();
    jest.advanceTimersByTime(60_000);
    expect([Line.all.length, heard.at(-1)]).toEqual([1, ['removed', 'elsewhere']]);
    connection.stop();
  });

  test('ignores messages from a stopped or replaced socket', () => {
    const connection = connect();
    const first = line();
    first.open();
    first.drop();
    jest.advanceTimersByTime(400);
    heard.length = 0;
    first.say({ type: 'og_view', view: {} });
    line().open();
    connection.stop();
    line().say({ type: 'og_view', view: {} });
    expect(heard).toEqual([]);
  });

  test('after leaving, reports nothing more and keeps the socket open until the server has been told', () => {
    const connection = connect();
    const left = line();
    left.open();
    left.say({ type: 'og_view', view: {} });
    heard.length = 0;
    connection.leave();
    left.say({ type: 'og_view', view: {} });
    expect([left.sent.at(-1), left.readyState]).toEqual([{ type: 'og_leave' }, 1]);
    jest.advanceTimersByTime(300);
    expect(left.readyState).toBe(3);
    left.drop();
    jest.advanceTimersByTime(60_000);
    expect([heard, Line.all.length]).toEqual([[], 1]);
  });

  test.each<[string, () => void]>([
    ['joining a match', () => connect().stop()],
    [
      'announcing that a player left',
      () => {
        announceLeave('anahtar', 't1');
        jest.advanceTimersByTime(60_000);
      },
    ],
  ])(
    'a socket for %s that was given up while connecting is closed once it opens, because phones ignore an earlier close',
    (_which, giveUp) => {
      giveUp();
      line().open();
      expect([line().readyState, line().sent]).toEqual([3, []]);
    },
  );

  test.each<[string, UncheckedRecord, Heard]>([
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
    line().open();
    line().say(message);
    expect(heard.at(-1)).toEqual(expected);
    expect(line().sent.map(({ type }) => type)).toEqual(['og_hello']);
  });

  test("reports why a table has no match, and doesn't ask again", () => {
    connect();
    line().open();
    line().say({ type: 'og_hello_ok' });
    line().say({ type: 'og_error', reason: 'Masa kapandı' });
    jest.advanceTimersByTime(60_000);
    expect(heard.at(-1)).toEqual(['error', 'Masa kapandı']);
    expect(line().sent.map(({ type }) => type)).toEqual(['og_hello', 'og_join']);
  });

  describe('if a server reports that there is no match', () => {
    const NO_MATCH = { type: 'og_error', reason: 'Masa bulunamadı' };
    const sitDown = () => {
      const connection = connect({}, 'renk');
      welcome();
      line().say({ type: 'og_view', view: {} });
      return connection;
    };
    const welcome = () => {
      line().open();
      line().say({ type: 'og_hello_ok', games: ['renk'] });
    };
    const reconnect = () => {
      line().drop();
      jest.advanceTimersByTime(400);
      welcome();
    };
    const joins = () => line().sent.filter(({ type }) => type === 'og_join').length;

    test('after a reconnection, a running match is joined again until the server knows it', async () => {
      const connection = sitDown();
      for (const _restart of ['first', 'second']) {
        reconnect();
        for (let refused = 1; refused <= 5; refused += 1) {
          line().say(NO_MATCH);
          expect([heard.at(-1), joins()]).toEqual([['reconnecting'], refused]);
          // A player who keeps tapping doesn't delay the next attempt.
          jest.advanceTimersByTime(2000);
          await expect(connection.act('a')).resolves.toEqual({ ok: false, reason: 'Sunucuya bağlı değil' });
          connection.sync();
          line().say(NO_MATCH);
          jest.advanceTimersByTime(1000);
        }
        expect(joins()).toBe(6);
        line().say({ type: 'og_view', view: {} });
        expect(heard.slice(-2).map(([what]) => what)).toEqual(['live', 'view']);
      }
      connection.stop();
    });

    test('before it accepts the greeting, the match is joined again at once', () => {
      const connection = connect();
      line().open();
      line().say(NO_MATCH);
      line().say({ type: 'og_hello_ok' });
      expect(joins()).toBe(2);
      line().say({ type: 'og_view', view: {} });
      jest.advanceTimersByTime(19_000);
      expect([joins(), Line.all.length]).toEqual([2, 1]);
      connection.stop();
    });

    test('after five more attempts, the player reads why', () => {
      const connection = sitDown();
      reconnect();
      for (let attempt = 0; attempt < 5; attempt += 1) {
        line().say(NO_MATCH);
        jest.advanceTimersByTime(3000);
      }
      line().say(NO_MATCH);
      expect(heard.at(-1)).toEqual(['error', 'Masa bulunamadı']);
      jest.advanceTimersByTime(60_000);
      expect([joins(), Line.all.length]).toEqual([6, 2]);
      connection.stop();
    });

    test('the player reads why even if the server closes the connection after each refusal', () => {
      const connection = sitDown();
      reconnect();
      for (let attempt = 0; attempt < 5; attempt += 1) {
        line().say(NO_MATCH);
        line().drop();
        jest.advanceTimersByTime(8000);
        welcome();
      }
      line().say(NO_MATCH);
      expect(heard.at(-1)).toEqual(['error', 'Masa bulunamadı']);
      connection.stop();
    });

    test('after a reconnection, a match that was called off is over at once', () => {
      const connection = sitDown();
      reconnect();
      line().say({ ...NO_MATCH, calledOff: true });
      expect(heard.at(-1)).toEqual(['error', 'Masa bulunamadı']);
      connection.stop();
    });
  });

  test('reports that nobody is signed in, and sends nothing', () => {
    setTokens(null);
    connect();
    line().open();
    expect(heard.at(-1)).toEqual(['error', 'Oturum bulunamadı']);
    expect(line().sent).toEqual([]);
  });

  test('in a hidden window, gives way to other windows when joining, but not when reconnecting', () => {
    AppState.currentState = 'background';
    const connection = connect();
    line().open();
    line().drop();
    jest.advanceTimersByTime(400);
    line().open();
    AppState.currentState = 'active';
    connection.stop();
    expect(Line.all.map(({ sent }) => sent.at(-1))).toEqual([
      { type: 'og_join', tableId: 't1', aside: true },
      { type: 'og_join', tableId: 't1', agoMs: 400 },
    ]);
  });

  test('in the background, where no timers run, reconnects once without waiting', () => {
    AppState.currentState = 'background';
    const connection = connect();
    line().open();
    line().drop();
    line().open();
    expect(line().sent.at(-1)).toMatchObject({ type: 'og_join' });
    line().drop();
    AppState.currentState = 'active';
    connection.stop();
    expect(Line.all).toHaveLength(2);
  });

  describe('when the player returns to the app', () => {
    const listeners = jest.spyOn(AppState, 'addEventListener');
    const comeBack = () => listeners.mock.calls.at(-1)?.[1]('active');
    const sitDown = () => {
      line().open();
      line().say({ type: 'og_hello_ok' });
      line().say({ type: 'og_view', view: {} });
    };

    test('reports that the player is back and requests the current view', () => {
      const connection = connect();
      sitDown();
      comeBack();
      line().say({ type: 'og_view', view: {} });
      jest.advanceTimersByTime(10_000);
      connection.stop();
      comeBack();
      expect(Line.all.map(({ sent }) => sent.map(({ type }) => type))).toEqual([
        ['og_hello', 'og_join', 'og_back', 'og_sync'],
      ]);
    });

    test.each<[string, (connection: OnlineConnection) => void, number]>([
      ['is still connecting', () => undefined, 0],
      ['is open, but has never responded', () => line().open(), 0],
      [
        'has dropped many times',
        () => {
          for (let tries = 0; tries < 9; tries += 1) {
            line().drop();
            jest.advanceTimersByTime(8000);
          }
          line().drop();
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
    ])('soon replaces a connection that %s', (_what, happen, withinMs) => {
      const connection = connect();
      happen(connection);
      const { length } = Line.all;
      comeBack();
      jest.advanceTimersByTime(withinMs / 2);
      // An immediate move doesn't extend the wait.
      void connection.act('b');
      jest.advanceTimersByTime(withinMs / 2);
      expect(Line.all).toHaveLength(length + 1);
      // If the new connection drops too, the next one doesn't take long either, and no other sockets are opened
      // alongside it.
      line().drop();
      jest.advanceTimersByTime(800);
      expect(Line.all).toHaveLength(length + 2);
      connection.stop();
    });
  });

  test('after an error, requests a new view, shows the match if it goes on, and monitors the connection as before', () => {
    const connection = connect();
    line().open();
    line().say({ type: 'og_hello_ok' });
    line().say({ type: 'og_view', view: {} });
    line().say({ type: 'og_error', reason: 'Bir sorun oldu.' });
    expect(line().sent.at(-1)).toEqual({ type: 'og_sync' });
    line().say({ type: 'og_view', view: {} });
    expect(heard.slice(-2).map(([what]) => what)).toEqual(['live', 'view']);
    jest.advanceTimersByTime(28_400);
    expect(Line.all).toHaveLength(2);
    connection.stop();
  });
});
