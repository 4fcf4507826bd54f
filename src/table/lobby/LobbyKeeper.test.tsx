import { AppState } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { type AlertButton, AppAlert } from '../../core/alert';
import { signedIn } from '../../core/service/fakePlayer';
import { type FakeAnswer, fakeService, type SentRequest } from '../../core/service/fakeService';
import { closeReport, openReport, useReportSheet } from '../../core/service/report';
import { playGameSfx } from '../../core/sounds';
import { useAppStore } from '../../core/store';
import { mapTable } from '../../core/store/records';
import { openTablesOf } from '../../core/store/tables/openTables';
import { expectReopen } from '../../core/store/tables/reopenWait';
import { reportMatch } from '../../core/store/tables/unheard';
import { useLobbySession } from '../lobbySession';
import { LobbyKeeper } from './LobbyKeeper';
import { exitLobby, pickSeat, reportHere, sayInLobby, startNow, toggleReady } from './lobbyActions';

jest.mock('../../core/sounds', () => ({ playGameSfx: jest.fn(), setGameSfxMuted: jest.fn() }));

const app = () => useAppStore.getState();
const lobby = () => useLobbySession.getState();
const feed = () => lobby().feed.map(({ text }) => text);

const person = (id: string, name: string, seat: number, ready = false) => ({ seat, ready, user: { id, name } });
const ben = person('u1', 'Ben', 0);
const can = person('u2', 'Can', 1);
const bots = [2, 3].map((seat) => person(`bot${seat}`, `Bot ${seat}`, seat, true));

/** The service's table and chat. A test changes them, and the next poll brings the change. */
const table = {
  id: 't1',
  name: 'Akşam',
  gameType: 'okey101',
  stake: 500,
  mode: 'TEK',
  rounds: 1,
  maxPlayers: 4,
  status: 'waiting',
  ownerId: 'u1',
  players: [ben, can],
};
const answer = {
  table: table as Partial<typeof table> & {
    startsAt?: string;
    playId?: number;
    begunElsewhere?: boolean;
    leftElsewhere?: boolean;
  },
  toJSON: () => ({ table: { ...answer.table, serverNow: textOf(Date.now()) } }),
};
const chat: { messages: object[] } = { messages: [] };
let service: Parameters<typeof fakeService>[0];
let sent: SentRequest[];
let shown: { title?: string; message?: string; buttons?: AlertButton[]; signal?: AbortSignal }[];
let keeper: ReactTestRenderer;

const textOf = (ms: number) => new Date(ms).toISOString().replace('T', ' ').replace('Z', '');
const startIn = (seconds: number) => ({ startsAt: textOf(Date.now() + 1000 * seconds) });
const polls = (count = 1) => act(async () => void (await jest.advanceTimersByTimeAsync(800 * count)));
const change = (changes: (typeof answer)['table']) => {
  answer.table = { ...answer.table, ...changes };
};

beforeEach(async () => {
  jest.useFakeTimers();
  jest.mocked(playGameSfx).mockClear();
  AppState.currentState = 'active';
  answer.table = table;
  chat.messages = [];
  shown = [];
  jest.spyOn(AppAlert, 'alert').mockImplementation((title, message, buttons, options) => {
    shown.push({ title, message, buttons, signal: options?.signal });
  });
  service = {
    'GET /v1/tables/t1': { json: answer },
    'GET /v1/tables/t1/chat': { json: chat },
    'POST /v1/tables/t1/leave': { json: { chips: 1000 } },
    'POST /v1/tables/t1/start': { json: {} },
    'POST /v1/tables/t1/ready': { json: {} },
    'POST /v1/tables/t1/chat': { json: {} },
  };
  sent = fakeService(service);
  signedIn({ id: 'u1', name: 'Ben' });
  app().restoreLobby(mapTable(table));
  await act(async () => {
    keeper = create(<LobbyKeeper />);
  });
});
afterEach(async () => {
  await act(async () => keeper.unmount());
  jest.useRealTimers();
});

test('a long chat settles: no line comes twice, and an own one is not doubled', async () => {
  chat.messages = Array.from({ length: 100 }, (_, place) => ({ id: `m${place}`, name: 'Can', text: `${place}` }));
  await polls();
  sayInLobby('geldim');
  expect(feed().slice(-2)).toEqual(['Can: 99', 'Ben: geldim']);
  chat.messages.push({ id: 'm100', name: 'Ben', text: 'geldim', mine: true });
  await polls();
  const settled = lobby().feed;
  expect(settled.at(-1)).toMatchObject({ text: 'Ben: geldim', serverId: 'm100' });
  await polls(3);
  expect(lobby().feed).toBe(settled);
  expect(new Set(settled.map(({ id }) => id)).size).toBe(30);
});

test('what is said in a dead spot is heard once the line is back', async () => {
  sent = fakeService({ ...service, 'POST /v1/tables/t1/chat': ['offline', { json: {} }] });
  sayInLobby('geldim');
  await polls(2);
  const said = sent.filter(({ call }) => call === 'POST /v1/tables/t1/chat').map(({ body }) => body);
  expect(said).toEqual([{ text: 'geldim' }, { text: 'geldim' }]);
});

test('who is ready shows at once, however long the chat takes', async () => {
  fakeService({ ...service, 'GET /v1/tables/t1/chat': 'silent' });
  change({ players: [ben, { ...can, ready: true }] });
  await polls();
  expect(app().lobbyReady).toMatchObject({ u2: true });
});

test('a poll that brings nothing new draws nothing', async () => {
  await polls(2);
  const before = app();
  await polls(3);
  expect(app()).toBe(before);
});

test('the lobby and the list of tables say the same of who sits there: neither undoes the other', async () => {
  const list = () => openTablesOf([table], app());
  useAppStore.setState({ tables: list() });
  const { tables } = app();
  await polls(2);
  expect(app().tables).toBe(tables);
  expect(list()).toBe(tables);
});

test('who comes and who leaves is told once, also while bots are on their way', async () => {
  await polls();
  expect(feed()).toEqual(['Sen oyuna katıldın', 'Can oyuna katıldı']);
  await act(async () => {
    useLobbySession.setState({ botsMode: true });
    useAppStore.setState({
      lobbyTable: { ...app().lobbyTable!, players: mapTable({ players: [ben, can, ...bots] }).players },
    });
  });
  change({ players: [ben] });
  await polls(3);
  expect(feed().slice(-2)).toEqual(['Can masadan çıktı', 'Masada yalnız kaldın — çıkarsan masa kapanır']);
  expect(app().lobbyTable?.players.map(({ id }) => id)).toEqual(['u1', 'bot2', 'bot3']);
});

describe('the owner’s start', () => {
  beforeEach(async () => {
    change({
      players: [
        { ...ben, ready: true },
        { ...can, ready: true },
      ],
    });
    await polls();
    Object.assign(service, { 'POST /v1/tables/t1/bots': { json: answer, afterMs: 100 } });
    sent = fakeService(service);
  });
  const start = () =>
    act(async () => {
      void startNow();
      void startNow();
      await jest.advanceTimersByTimeAsync(100);
    });

  test('seats the bots and counts down to the match', async () => {
    change({ ...startIn(5), players: [...answer.table.players!, ...bots] });
    await start();
    expect(sent.filter(({ call }) => call.endsWith('/bots'))).toHaveLength(1);
    expect(lobby()).toMatchObject({ countdown: 5, botsMode: true });
    await act(async () => void (await jest.advanceTimersByTimeAsync(5000)));
    expect(app()).toMatchObject({ lobbyTable: null, game: { phase: 'playing', tableId: 't1' } });
    const counted = jest.mocked(playGameSfx).mock.calls.map(([name]) => name);
    // Nobody looks at the lobby: only the match itself is heard.
    expect(counted).toEqual(['start']);
  });

  test('can be pressed again after somebody has left during the countdown', async () => {
    change({ ...startIn(5), players: [...answer.table.players!, ...bots] });
    await start();
    change({ startsAt: undefined, players: [{ ...ben, ready: true }] });
    await polls(2);
    expect(lobby()).toMatchObject({ countdown: null, startAtMs: null, botsMode: false });
    expect(app().lobbyTable?.players).toHaveLength(1);
  });

  test('is not taken back by a poll that was sent before it', async () => {
    Object.assign(service, {
      'GET /v1/tables/t1': [{ json: { table: answer.table }, afterMs: 500 }, { json: answer }],
    });
    fakeService(service);
    await polls();
    change({ ...startIn(5), players: [...answer.table.players!, ...bots] });
    await start();
    await act(async () => void (await jest.advanceTimersByTimeAsync(450)));
    expect(lobby()).toMatchObject({ countdown: 5, botsMode: true });
    expect(app().lobbyTable?.players).toHaveLength(4);
  });

  test.each([
    [{ error: 'not_ready', code: 'not_ready' }, 'Herkes hazır değil'],
    [{ error: 'Bu oyun en az 2 kişiyle başlar.' }, 'Kişi yetmiyor'],
    [{ error: 'http_500' }, 'Botlar eklenemedi'],
  ])('that is refused with %j says "%s"', async (json, title) => {
    fakeService({ ...service, 'POST /v1/tables/t1/bots': { status: 409, json } });
    await act(async () => startNow());
    expect(shown.at(-1)?.title).toBe(title);
    expect(lobby().botsMode).toBe(false);
  });

  test.each<[string, FakeAnswer, object, string[], boolean]>([
    ['worked', 'cut off', startIn(5), [], true],
    ['worked', { text: '' }, startIn(5), [], true],
    ['failed', 'offline', {}, ['Botlar eklenemedi'], false],
    ['failed', { text: '' }, {}, ['Botlar eklenemedi'], false],
  ])('that has %s with the answer %j is told of truly', async (_what, bots, begun, titles, botsMode) => {
    fakeService({ ...service, 'POST /v1/tables/t1/bots': bots });
    change(begun);
    await act(async () => startNow());
    expect([shown.map(({ title }) => title), lobby().botsMode, lobby().startAtMs !== null]).toEqual([
      titles,
      botsMode,
      botsMode,
    ]);
  });
});

test('the start names who is not ready', async () => {
  await act(async () => startNow());
  expect(shown).toMatchObject([
    { title: 'Herkes hazır değil', message: expect.stringMatching(/^Sen ve Can henüz hazır değilsiniz/) },
  ]);
});

test('a choice of the player stays on screen until the service knows it, but not against its lasting word', async () => {
  await act(async () => toggleReady());
  await polls();
  expect(app().lobbyReady).toMatchObject({ u1: true });
  // The owner has changed the table, so nobody is ready any more.
  await polls(5);
  expect(app().lobbyReady).toMatchObject({ u1: false });
});

test.each<[FakeAnswer, string[]]>([
  [{ status: 409, json: { error: 'insufficient_chips', code: 'chips' } }, ['Çip yetmiyor']],
  ['offline', ['Bağlantı kurulamadı']],
  [{ status: 504, text: '<html>' }, ['Bağlantı kurulamadı']],
  // The countdown has begun, and the next poll shows it.
  [{ status: 409, json: { error: 'table_locked' } }, []],
])('a ready flag that fails with %j goes back and says %j', async (ready, titles) => {
  fakeService({ ...service, 'POST /v1/tables/t1/ready': ready });
  await act(async () => toggleReady());
  expect(app().lobbyReady).toMatchObject({ u1: false });
  expect(shown.map(({ title }) => title)).toEqual(titles);
});

test('a ready flag whose answer alone got lost is there, and nothing else is said', async () => {
  sent = fakeService({ ...service, 'POST /v1/tables/t1/ready': 'cut off' });
  change({ players: [{ ...ben, ready: true }, can] });
  await act(async () => toggleReady());
  await polls();
  expect([app().lobbyReady.u1, shown]).toEqual([true, []]);
});

test.each([
  ['is told within seconds', false, ['Bağlantı kurulamadı']],
  ['who is ready again by then reads nothing', true, []],
])('whose "ready" hangs on the line %s', async (_what, isQuick, titles) => {
  fakeService({
    ...service,
    'GET /v1/tables/t1': 'silent',
    'POST /v1/tables/t1/ready': ['silent', { json: {} }],
  });
  await act(async () => toggleReady());
  await act(async () => void (await jest.advanceTimersByTimeAsync(20_500)));
  expect(app().lobbyReady.u1).toBe(false);
  if (isQuick) await act(async () => toggleReady());
  await act(async () => void (await jest.advanceTimersByTimeAsync(2000)));
  expect(shown.map(({ title }) => title)).toEqual(titles);
  await act(async () => void (await jest.advanceTimersByTimeAsync(30_000)));
  expect(shown.map(({ title }) => title)).toEqual(titles);
});

test.each([
  [400, ['Çip yetmiyor']],
  [500, []],
])('whoever is not ready any more, with %d chips left elsewhere, reads %j', async (chips, titles) => {
  service['GET /v1/me'] = { json: { user: { id: 'u1', chips } } };
  fakeService(service);
  change({ players: [{ ...ben, ready: true }, can] });
  await polls();
  change({ players: [ben, can] });
  await polls(3);
  expect(shown.map(({ title }) => title)).toEqual(titles);
});

test.each([
  ['reads that no match has begun', false, ['Maç başlamadı']],
  ['reads nothing once ready again', true, []],
])('whose countdown has gone with a service that was stopped %s', async (_what, isQuick, titles) => {
  fakeService({ ...service, 'GET /v1/me': { json: { user: { id: 'u1', chips: 1000 } }, afterMs: 2000 } });
  change({ players: [{ ...ben, ready: true }, can], ...startIn(9) });
  await polls(2);
  change({ players: [ben, can], startsAt: undefined });
  await polls();
  if (isQuick) await act(async () => toggleReady());
  await polls(3);
  expect(shown.map(({ title }) => title)).toEqual(titles);
});

test('a new seat is kept without a word when only the answer got lost', async () => {
  fakeService({ ...service, 'POST /v1/tables/t1/seat': 'cut off' });
  change({ players: [person('u1', 'Ben', 3), can] });
  await act(() => pickSeat(3));
  expect([shown, app().lobbyTable?.seatOf]).toEqual([[], expect.objectContaining({ u1: 3 })]);
});

test('a taken seat is given back with a word', async () => {
  fakeService({ ...service, 'POST /v1/tables/t1/seat': { status: 409, json: { error: 'seat_taken' } } });
  await act(async () => {
    const move = pickSeat(3);
    expect(app().lobbyTable?.seatOf).toMatchObject({ u1: 3 });
    await move;
  });
  await polls();
  expect(shown.at(-1)?.title).toBe('Koltuk dolu');
  expect(app().lobbyTable?.seatOf).toMatchObject({ u1: 0 });
});

test('other players hear of changed settings, and the one who sits there is asked again', async () => {
  change({ ownerId: 'u2' });
  await polls();
  change({ stake: 1000 });
  await polls(2);
  expect(feed().at(-1)).toBe('Masa ayarları değişti: 101 Okey · 1K · 1 el · Tekli');
  expect(app()).toMatchObject({ lobbyTable: { stake: 1000 }, game: { stake: 1000, pot: 4000 } });
});

test('who gets ready as the owner raises the stake reads of it, and stays unready', async () => {
  sent = fakeService({ ...service, 'POST /v1/tables/t1/ready': { status: 409, json: { error: 'stake_changed' } } });
  change({ ownerId: 'u2' });
  await polls();
  change({ stake: 5000 });
  await act(async () => toggleReady());
  await polls(5);
  expect(sent.find(({ call }) => call.endsWith('/ready'))?.body).toEqual({ ready: true, stake: 500 });
  expect(feed().at(-1)).toBe('Masa ayarları değişti: 101 Okey · 5K · 1 el · Tekli');
  expect([app().lobbyReady.u1, shown]).toEqual([false, []]);
});

test('who sits down for another stake than the owner has set meanwhile hears of it', async () => {
  await act(async () => app().leaveGame());
  change({ ownerId: 'u2', stake: 5000 });
  await act(async () => app().restoreLobby(mapTable(table)));
  await polls(2);
  expect(feed().filter((line) => line.startsWith('Masa ayarları'))).toEqual([
    'Masa ayarları değişti: 101 Okey · 5K · 1 el · Tekli',
  ]);
});

test.each([
  ['', 'Masa kapandı', ['u3']],
  [', and says why to whoever has blocked somebody there', 'Masadan kalktın', ['u2']],
])('a table that is gone for good closes the lobby, once%s', async (_more, title, blockedUserIds) => {
  useAppStore.setState({ blockedUserIds });
  fakeService({ ...service, 'GET /v1/tables/t1': { status: 404, json: { error: 'not_found' } } });
  await polls(2);
  expect(app().lobbyTable).not.toBeNull();
  await polls(3);
  expect(app().lobbyTable).toBeNull();
  expect(shown.map((one) => one.title)).toEqual([title]);
  expect(lobby().tableId).toBeNull();
});

test('who has lost the seat sits down again, and never begins a match without one', async () => {
  Object.assign(service, { 'POST /v1/tables/t1/join': { json: {} } });
  sent = fakeService(service);
  change({ players: [can] });
  await polls();
  expect(sent.some(({ call }) => call.endsWith('/join'))).toBe(true);
  fakeService({ ...service, 'POST /v1/tables/t1/join': { status: 409, json: { error: 'table_unavailable' } } });
  change({ status: 'playing', players: [can, ...bots, person('u3', 'Elif', 0)] });
  await polls(4);
  expect(app()).toMatchObject({ game: null, lobbyTable: null });
});

test('a player keeps the seat that the service confirms, however long the table’s record leaves them out', async () => {
  const SEATED = { status: 409, json: { error: 'already_seated:t1' } };
  fakeService({ ...service, 'POST /v1/tables/t1/join': SEATED });
  change({ players: [can] });
  await polls(5);
  change({ players: [ben, can] });
  await polls();
  expect([app().lobbyTable?.id, shown]).toEqual(['t1', []]);
});

test('who gets up on another phone is not sat down again and again by this one', async () => {
  const JOIN = 'POST /v1/tables/t1/join';
  sent = fakeService({ ...service, [JOIN]: { json: {} } });
  change({ players: [can] });
  await polls();
  change({ players: [ben, can] });
  await polls();
  change({ players: [can] });
  const chats = () => sent.filter(({ call }) => call === 'GET /v1/tables/t1/chat').length;
  const read = chats();
  await polls(4);
  expect(sent.filter(({ call }) => call === JOIN)).toHaveLength(1);
  // Without a seat each look at it would be refused.
  expect(chats() - read).toBe(1);
  expect([app().lobbyTable, shown.at(-1)?.title]).toEqual([null, 'Masadan kalktın']);
});

test('whose phone sleeps again and again while the lobby waits sits down each time', async () => {
  fakeService({ ...service, 'POST /v1/tables/t1/join': { json: {} } });
  // The steady clock stands still while an Android phone sleeps.
  const start = performance.now();
  jest.spyOn(performance, 'now').mockReturnValue(start);
  for (let nap = 0; nap < 3; nap += 1) {
    jest.setSystemTime(Date.now() + 180_000);
    change({ players: [can] });
    await polls(3);
    change({ players: [ben, can] });
    await polls();
  }
  expect([app().lobbyTable?.id, shown]).toEqual(['t1', []]);
});

test('a match on the service is not taken away from the phone where its player got ready for it', async () => {
  const players = [{ ...ben, ready: true }, can];
  change({ gameType: 'pisti', maxPlayers: 2, players: [ben, can] });
  await polls();
  change({ players, ...startIn(2) });
  await polls(4);
  expect([app().game?.phase, shown.at(-1)?.title]).toEqual(['lobby', 'Maçın başka yerde açık']);
});

test('a room whose line is back takes no match from the phone where its player has begun it, unless they want that', async () => {
  change({ gameType: 'pisti', maxPlayers: 2 });
  await polls();
  fakeService({});
  await polls(2);
  sent = fakeService(service);
  change({ status: 'playing' });
  await polls();
  expect([app().game?.phase, shown.at(-1)?.title]).toEqual(['lobby', 'Maçın başka yerde açık']);
  await act(async () =>
    shown
      .at(-1)
      ?.buttons?.find(({ text }) => text === 'Burada oyna')
      ?.onPress?.(),
  );
  expect(app().game?.phase).toBe('playing');
});

test.each([
  ['stays where it was begun, though a room of before has its first look at it only now', {}, 'lobby'],
  ['goes on where its player comes back to it', { status: 'playing' }, 'playing'],
  ['goes on for whoever comes back in its countdown', startIn(1), 'playing'],
])('a match on the service %s', async (_what, opened, phase) => {
  await act(async () => app().leaveGame());
  fakeService({});
  change({ gameType: 'pisti', maxPlayers: 2, ...opened });
  await act(async () => app().restoreLobby(mapTable(answer.table)));
  await polls(2);
  fakeService(service);
  change({ status: 'playing' });
  await polls();
  expect(app().game?.phase).toBe(phase);
});

test.each(['okey101', 'okey', 'pisti'] as const)(
  'a match of %s is known by its name when it begins, though the line has gone in its countdown',
  async (gameType) => {
    const players = [ben, can, ...bots].map((seat) => ({ ...seat, ready: true }));
    change({ gameType, players });
    await act(async () => toggleReady());
    change({ ...startIn(3), playId: 77 });
    await polls();
    sent = fakeService({});
    await polls(4);
    expect(app()).toMatchObject({ lobbyTable: null, game: { playId: 77 } });
  },
);

test('who could not take back that they are ready, in a tunnel, still plays here', async () => {
  change({ gameType: 'pisti', maxPlayers: 2, players: [ben, can] });
  await polls();
  await act(async () => toggleReady());
  change({ players: [{ ...ben, ready: true }, can] });
  await polls();
  Object.assign(service, { 'POST /v1/tables/t1/ready': 'offline' });
  sent = fakeService(service);
  await act(async () => toggleReady());
  await polls();
  change(startIn(2));
  await polls(4);
  expect([app().game?.phase, shown.map(({ title }) => title)]).toEqual(['playing', ['Bağlantı kurulamadı']]);
});

test('where the service tells that the player got up on another phone, this one asks for no seat at all', async () => {
  change({ players: [can], leftElsewhere: true });
  await polls(4);
  expect(sent.some(({ call }) => call.endsWith('/join'))).toBe(false);
  expect([app().lobbyTable, shown.at(-1)?.title]).toEqual([null, 'Masadan kalktın']);
});

test.each([
  ['got ready', () => {}],
  ['began after getting ready here', toggleReady],
])(
  'a match for which its player %s on another phone is not dealt here too, but can be left here',
  async (_how, before) => {
    await polls();
    await act(async () => before());
    change({ players: [{ ...ben, ready: true }, ...bots] });
    await polls();
    change({ status: 'playing', begunElsewhere: true });
    await polls();
    expect([app().game?.phase, shown.at(-1)?.title]).toEqual(['lobby', 'Maçın başka yerde açık']);
    expect(shown.at(-1)?.buttons?.map(({ text }) => text)).toEqual(['Tamam', 'Masadan kalk']);
    await act(async () => shown.at(-1)?.buttons?.[1].onPress?.());
    expect([app().lobbyTable, shown.at(-1)?.title]).toEqual([null, 'Masadan ayrılıyor musun?']);
  },
);

test('who has lost the seat in a private room gets it back with the password that led there', async () => {
  await act(async () => app().leaveGame());
  const JOIN = 'POST /v1/tables/t1/join';
  sent = fakeService({ ...service, [JOIN]: { json: {} } });
  change({ players: [can] });
  useAppStore.setState({ tables: [mapTable({ ...table, players: [can], isPrivate: true, hasPassword: true })] });
  await act(async () => void app().joinTable('t1', 'çay1'));
  await polls(2);
  const joins = sent.filter(({ call }) => call === JOIN).map(({ body }) => (body as { password?: string }).password);
  expect(joins.length).toBeGreaterThan(1);
  expect(new Set(joins)).toEqual(new Set(['çay1']));
});

test.each(['table_full', 'wrong_password'])('a seat that is lost for good closes the lobby: %s', async (error) => {
  fakeService({
    ...service,
    'POST /v1/tables/t1/join': { status: error === 'table_full' ? 409 : 403, json: { error } },
  });
  change({ players: [can] });
  await polls(4);
  expect(app().lobbyTable).toBeNull();
});

test('after a match the lobby waits for its table to open again, but not for ever', async () => {
  expectReopen('t1', 3000);
  change({ status: 'playing' });
  await polls(3);
  expect(app().lobbyTable?.id).toBe('t1');
  await polls();
  expect(shown.map(({ title }) => title)).toEqual(['Masa kapandı']);
});

test('a table whose last match ended without a network opens again once the service has heard of it', async () => {
  change({ status: 'playing' });
  expectReopen('t1', 3000);
  fakeService({});
  const match = { tableName: 'Akşam', stake: 500, result: 'lose', durationSec: 60, rounds: 1, matchId: 'm1' } as const;
  void reportMatch(useAppStore, 't1', { ...match, tableId: 't1' });
  await polls(20);
  sent = fakeService({
    ...service,
    'GET /v1/me': { json: { user: { id: 'ben', chips: 1000 } } },
    'POST /v1/games/result': { json: { chips: 1000 } },
  });
  await polls();
  expect(sent.filter(({ call }) => call === 'POST /v1/games/result')).toHaveLength(1);
  change({ status: 'waiting' });
  await polls(2);
  expect([app().lobbyTable?.id, shown]).toEqual(['t1', []]);
});

test.each<[string, FakeAnswer, number]>([
  ['whose ready flag the service has taken', { json: {} }, 1],
  ['whose ready flag was never answered', 'silent', 4],
])('a player %s is not left behind when the next match begins unseen', async (_whose, heard, after) => {
  fakeService({ ...service, 'POST /v1/tables/t1/ready': heard });
  useAppStore.setState({ appSettings: { online_engine: 1 } });
  expectReopen('t1', 3000);
  await act(async () => toggleReady());
  change({ status: 'playing', players: [ben, can, ...bots] });
  await polls(after);
  expect(app()).toMatchObject({ lobbyTable: null, online: { tableId: 't1' } });
  expect(shown).toEqual([]);
  app().leaveGame();
  useAppStore.setState({ appSettings: {} });
});

test('whoever reports somebody in the countdown is dealt into no match with them', async () => {
  change({ players: [ben, can, ...bots] });
  await polls();
  await act(async () => toggleReady());
  change({ ...startIn(2), players: [{ ...ben, ready: true }, { ...can, ready: true }, ...bots] });
  await polls();
  expect(lobby().countdown).toBe(2);
  await act(async () => reportHere({ id: 'u2' }, 'table', 't1'));
  expect(sent.at(-1)).toMatchObject({ call: 'POST /v1/tables/t1/ready', body: { ready: false } });
  // The service's answers are a while behind.
  await polls(3);
  expect([lobby().countdown, app().lobbyTable?.id, useReportSheet.getState().people]).toEqual([
    null,
    't1',
    [{ id: 'u2' }],
  ]);
  closeReport();
});

test('what the lobby says or asks goes when the match begins, and its question can’t end that', async () => {
  await act(async () => startNow());
  change({ players: [ben] });
  await polls();
  openReport({ id: 'u2' }, 'profile');
  const leave = jest.fn();
  exitLobby(leave);
  const out = shown.at(-1)?.buttons?.find(({ text }) => text === 'Çık');
  await act(async () => toggleReady());
  expect(shown.map(({ title, signal }) => [title, signal?.aborted])).toEqual([
    ['Herkes hazır değil', false],
    ['Masa kapanacak', false],
  ]);
  change({ status: 'playing', players: [ben, can, ...bots] });
  await polls();
  expect(app().game?.phase).toBe('playing');
  expect(shown.every(({ signal }) => signal?.aborted)).toBe(true);
  expect(useReportSheet.getState().people).toEqual([]);
  out?.onPress?.();
  expect(leave).not.toHaveBeenCalled();
});
