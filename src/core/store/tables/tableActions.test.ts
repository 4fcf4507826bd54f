import { AppAlert } from '../../alert';
import { GAME_KEYS } from '../../catalog';
import { openTable, signedIn } from '../../service/fakePlayer';
import { type FakeAnswer, fakeService } from '../../service/fakeService';
import { useGameSession } from '../../service/gameSession';
import { setServerRematch } from '../../service/onlineConnection';
import { ApiFailure } from '../../service/refusal';
import { useAppStore } from '../../store';
import type { TableRequest } from '../storeTypes';
import { reopenState } from './reopenWait';
import { tableFailFromError } from './tableFailures';
import { keepWayBack } from './wayBack';

jest.mock('../../../platform/secretStore');

const state = () => useAppStore.getState();
const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});
const choose = (text: string) =>
  alerts.mock.calls
    .at(-1)?.[2]
    ?.find((button) => button.text === text)
    ?.onPress?.();

const JOIN = 'POST /v1/tables/t1/join';
const OPEN = 'POST /v1/tables';
const stranger = { ...state().user, id: 'u9' };
const request: TableRequest = { stake: 500, mode: 'ESLI', rounds: 3 };

beforeEach(() => {
  alerts.mockClear();
  setServerRematch(false);
  signedIn({ id: 'u1', city: 'İzmir', rank: 'GUMUS', chips: 1000 });
  useAppStore.setState({
    ranks: [{ code: 'GUMUS', label: 'Gümüş' }],
    tables: [openTable({ id: 't1', players: [stranger] })],
  });
});

test.each([
  ['already_seated:t42 now', 400, undefined, 'seated'],
  ['Zaten bir masadasın.', 400, 'already_seated', 'seated'],
  ['wrong_password', 403, undefined, 'password'],
  ['insufficient_chips', 409, undefined, 'chips'],
  ['table_full', 409, undefined, 'full'],
  ['not_found', 404, undefined, 'closed'],
  ['table_unavailable', 409, undefined, 'closed'],
  ['', 404, undefined, 'error'],
])('the refusal "%s" with status %s and code %s means %s', (error, status, code, reason) => {
  expect(tableFailFromError(new ApiFailure(status, { error, code }))).toBe(reason);
});

describe('joining', () => {
  test('seats the player in the lobby', async () => {
    const sent = fakeService({ [JOIN]: {} });
    await expect(state().joinTable('t1', 'gizli')).resolves.toEqual({ ok: true });
    expect(sent[0].body).toMatchObject({ password: 'gizli' });
    expect(state()).toMatchObject({
      lobbyTable: { id: 't1', players: [{ id: 'u9' }, { id: 'u1' }] },
      game: { phase: 'lobby', tableId: 't1' },
    });
    // Of the others, only the service knows.
    expect(state().lobbyReady).toEqual({ u1: false });
    expect(state().tables).toEqual([state().lobbyTable]);
    await expect(state().joinTable('t1')).resolves.toEqual({ ok: true });
    expect(sent).toHaveLength(1);
  });

  test.each([
    ['missing', { id: 't2' }],
    ['closed', { id: 't1', status: 'playing' as const }],
    ['full', { id: 't1', maxPlayers: 1, players: [stranger] }],
    ['chips', { id: 't1', stake: 1001 }],
  ])('is refused on the phone when the table is %s', async (reason, table) => {
    const sent = fakeService({});
    useAppStore.setState({ tables: [openTable(table)] });
    await expect(state().joinTable('t1')).resolves.toEqual({ ok: false, reason });
    expect(sent).toEqual([]);
  });

  test('leads whoever has become too poor for their own table back to the seat', async () => {
    fakeService({ [JOIN]: {} });
    useAppStore.setState({ tables: [openTable({ id: 't1', stake: 1001, players: [stranger, state().user] })] });
    await expect(state().joinTable('t1')).resolves.toEqual({ ok: true });
    expect(state().lobbyTable?.id).toBe('t1');
  });

  test('succeeds if the service refuses because the player already sits there', async () => {
    fakeService({ [JOIN]: { status: 409, json: { error: 'already_seated:t1' } } });
    await expect(state().joinTable('t1')).resolves.toEqual({ ok: true });
    expect(state().lobbyTable?.id).toBe('t1');
  });

  test.each([{ error: 'already_seated:t42' }, { error: 'Zaten bir masadasın.', code: 'already_seated' }])(
    'tells where the player already sits, whom the service refuses with %j',
    async (json) => {
      const tables = [{ id: 't1' }, { id: 't42', players: [{ user: { id: 'u1' } }] }];
      fakeService({ [JOIN]: { status: 409, json }, [`GET /v1/tables?games=${GAME_KEYS}`]: { json: { tables } } });
      await expect(state().joinTable('t1')).resolves.toEqual({ ok: false, reason: 'seated', tableId: 't42' });
      expect(state().lobbyTable).toBeNull();
    },
  );

  describe('where the service says no more than that the player sits elsewhere', () => {
    const SEATED = { status: 409, json: { error: 'Zaten bir masadasın.', code: 'already_seated' } };
    const at = (status: string, player: string) => ({
      json: { table: { id: 't42', status, players: [{ user: { id: player } }] } },
    });
    afterEach(() => keepWayBack({ at: 0, tableId: null }));

    test.each<[string, string | null, FakeAnswer, string | undefined]>([
      ['knows the table of a match in another window', 't42', at('playing', 'u1'), 't42'],
      ['knows the table of a match that went on with another phone', null, at('playing', 'u1'), 't42'],
      ['leads into no match of its last player', 't42', at('playing', 'u9'), undefined],
      ['leads to no table that is over', null, at('closed', 'u1'), undefined],
      ['leads to no table that has gone', null, { status: 404, json: { error: 'not_found' } }, undefined],
    ])('the phone %s', async (_what, tableId, table, found) => {
      await keepWayBack({ at: 1, userId: 'u1', tableId, ...(!tableId && { leftId: 't42' }) });
      fakeService({ [JOIN]: SEATED, 'GET /v1/tables/t42': table });
      await expect(state().joinTable('t1')).resolves.toEqual({
        ok: false,
        reason: 'seated',
        ...(found && { tableId: found }),
      });
    });

    test('whoever signs in while the phone looks for it is seated nowhere', async () => {
      await keepWayBack({ at: 1, userId: 'u1', tableId: 't42' });
      const sent = fakeService({
        [JOIN]: ['offline', SEATED],
        'GET /v1/tables/t42': { ...at('waiting', 'u1'), afterMs: 20 },
        'POST /v1/tables/t42/leave': {},
      });
      await state().joinTable('t1');
      const joining = state().joinTable('t1');
      await new Promise((resolve) => setTimeout(resolve, 10));
      signedIn({ id: 'u2' });
      await expect(joining).resolves.toEqual({ ok: false, reason: 'left' });
      expect(sent.filter(({ call }) => call === JOIN)).toHaveLength(2);
    });
  });

  test('asks before it takes the player out of another lobby', async () => {
    const sent = fakeService({ [JOIN]: {}, 'POST /v1/tables/t0/leave': { json: { chips: 1000 } } });
    state().restoreLobby(openTable({ id: 't0' }));
    const staying = state().joinTable('t1');
    choose('Masama dön');
    await expect(staying).resolves.toEqual({ ok: true });
    expect(state().lobbyTable?.id).toBe('t0');

    const changing = state().joinTable('t1');
    choose('Masaya geç');
    await changing;
    expect(state().lobbyTable?.id).toBe('t1');
    // The service must have heard of the leave before it is asked for the next seat.
    expect(sent.map(({ call }) => call)).toEqual(['POST /v1/tables/t0/leave', JOIN]);
  });

  test('asks no longer once the match of that lobby begins', async () => {
    fakeService({});
    const bots = ['bot-1', 'bot-2', 'bot-3'].map((id) => ({ ...stranger, id }));
    state().restoreLobby(openTable({ id: 't-new-1', players: [state().user, ...bots] }));
    const changing = state().joinTable('t1');
    state().startGameFromLobby();
    await expect(changing).resolves.toEqual({ ok: false, reason: 'left' });
    expect(alerts.mock.calls[0][3]?.signal?.aborted).toBe(true);
    expect(state().game?.phase).toBe('playing');
    state().leaveGame();
  });

  test('gives a seat back that may have been taken on a dying line', async () => {
    const sent = fakeService({ 'POST /v1/tables/t1/leave': { json: { chips: 1000 } } });
    await expect(state().joinTable('t1')).resolves.toEqual({ ok: false, reason: 'error' });
    await new Promise((resolve) => setTimeout(resolve));
    expect(sent.map(({ call }) => call)).toEqual([JOIN, 'POST /v1/tables/t1/leave']);
  });

  test('gives the seat back when a game began while the service answered', async () => {
    const sent = fakeService({ [JOIN]: {} });
    const joining = state().joinTable('t1');
    state().restoreLobby(openTable({ id: 'own' }));
    const { game } = state();
    const playing = game && { ...game, phase: 'playing' as const };
    useAppStore.setState({ game: playing, lobbyTable: null });
    await expect(joining).resolves.toEqual({ ok: false, reason: 'playing' });
    expect(state().game).toBe(playing);
    expect(sent.at(-1)?.call).toBe('POST /v1/tables/t1/leave');
  });
});

describe('opening a table', () => {
  test('seats the player alone in its lobby', async () => {
    const sent = fakeService({ [OPEN]: { json: { table: { id: 7, stake: 500 } } } });
    await expect(state().createTable({ ...request, password: 'x' })).resolves.toEqual({ ok: true, id: '7' });
    const { name, ...body } = sent[0].body as { name: string };
    expect(name).toMatch(/^İzmir Gümüş #([1-9]|[1-8]\d|90)$/);
    expect(body).toEqual({ stake: 500, mode: 'ESLI', rounds: 3, isPrivate: false });
    expect(state()).toMatchObject({
      lobbyTable: { id: '7', name, ownerId: 'u1', maxPlayers: 4, mode: 'ESLI' },
      lobbyReady: { u1: false },
      game: { phase: 'lobby', maxRounds: 3, stake: 500, pot: 2000 },
    });
  });

  test('of a game of the service asks for its options and seats', async () => {
    const sent = fakeService({ [OPEN]: { json: { table: { id: '7', gameType: 'gece', options: { players: 6 } } } } });
    await state().createTable({ ...request, gameType: 'gece', options: { players: 6, day: 1 } });
    expect(sent[0].body).toMatchObject({ mode: 'TEK', rounds: 1, options: { players: 6, extended: 0, day: 90 } });
    expect(state().lobbyTable).toMatchObject({ maxPlayers: 6, options: { players: 6 } });
  });

  test('is refused because of the running match, even if that holds the last chips', async () => {
    useAppStore.setState(({ user }) => ({
      user: { ...user, chips: 0 },
      game: { tableId: 't1', phase: 'playing', players: [] } as never,
    }));
    await expect(state().createTable(request)).resolves.toEqual({ ok: false, reason: 'playing' });
  });

  test('of the wrong game is left again', async () => {
    const sent = fakeService({ [OPEN]: { json: { table: { id: '7', gameType: 'okey101' } } } });
    await expect(state().createTable({ ...request, gameType: 'pisti' })).resolves.toEqual({
      ok: false,
      reason: 'error',
    });
    expect(sent[1].call).toBe('POST /v1/tables/7/leave');
    expect(state()).toMatchObject({ lobbyTable: null, game: null });
  });

  test.each<[string, FakeAnswer, object]>([
    [
      'the service has seated the player elsewhere',
      { status: 409, json: { error: 'already_seated:t3' } },
      { reason: 'seated', tableId: 't3' },
    ],
    ['the service counts fewer chips', { status: 400, json: { error: 'no', code: 'chips' } }, { reason: 'chips' }],
    ['the password is refused', { status: 400, json: { error: 'wrong_password' } }, { reason: 'error' }],
    ["a network's page answers", { text: '<html>' }, { reason: 'error' }],
    ['there is no network', 'offline', { reason: 'error' }],
  ])('fails when %s', async (_situation, answer, result) => {
    // Whether a table has opened all the same is looked for later, and here never.
    jest.useFakeTimers();
    fakeService({ [OPEN]: answer });
    await expect(state().createTable(request)).resolves.toEqual({ ok: false, ...result });
    expect(state().lobbyTable).toBeNull();
    jest.useRealTimers();
  });

  test.each<[string, FakeAnswer]>([
    ['broke off', 'cut off'],
    ['was empty', { text: '' }],
  ])('gives a table up whose answer %s, once the service can be asked', async (_what, answer) => {
    jest.useFakeTimers();
    const unheard = { id: 't7', name: 'Akşam', ownerId: 'u1', players: [{ user: { id: 'u1' } }] };
    const sent = fakeService({
      [OPEN]: [answer, { status: 409, json: { error: 'already_seated:t7' }, afterMs: 100 }],
      [`GET /v1/tables?games=${GAME_KEYS}`]: { json: { tables: [{ id: 't1' }, unheard] }, afterMs: 50 },
      'POST /v1/tables/t7/leave': { json: { chips: 1000 } },
    });
    await expect(state().createTable({ ...request, name: 'Akşam' })).resolves.toMatchObject({ ok: false });
    // Another try finds no way either, and must not hide the table from whoever looks for it.
    void state().createTable(request);
    await jest.advanceTimersByTimeAsync(10_000);
    jest.useRealTimers();
    expect(sent.map(({ call }) => call).filter((call) => call.startsWith('POST'))).toEqual([
      OPEN,
      OPEN,
      'POST /v1/tables/t7/leave',
    ]);
  });

  test('leaves a player who signs out meanwhile signed out', async () => {
    fakeService({ [OPEN]: { json: { table: { id: '7' } } } });
    const opening = state().createTable(request);
    state().logout();
    await expect(opening).resolves.toEqual({ ok: false, reason: 'left' });
    expect(state()).toMatchObject({ isAuthenticated: false, lobbyTable: null, game: null });
  });
});

describe('after a match', () => {
  const match = () => {
    state().restoreLobby(openTable({ id: 't1', stake: 100, rounds: 3, name: 'Bizim Masa' }));
    const { game, user } = state();
    const seat = { rack: [], score: 0, opened: false, openedPoints: 0, openedWithPairs: false };
    const players = [
      { ...seat, user, isBot: false },
      { ...seat, user: stranger, isBot: false },
      { ...seat, user: { ...stranger, id: 'bot-1' }, isBot: true },
    ];
    const finished = game && { ...game, players, phase: 'finished' as const, tableName: 'Bizim Masa' };
    useAppStore.setState({ lobbyTable: null, tables: [], game: finished });
  };

  test('the same people meet at the same table when the game server reopens it', async () => {
    // The player is quicker than the service's word of the prize.
    fakeService({ 'GET /v1/me': { json: { user: { id: 'u1', chips: 1300 } } } });
    match();
    setServerRematch(true);
    await expect(state().returnToTableLobby()).resolves.toBe(true);
    expect(state().lobbyTable).toMatchObject({ id: 't1', name: 'Bizim Masa', rounds: 3, stake: 100 });
    expect(state().lobbyTable?.players.map(({ id }) => id)).toEqual(['u1', 'u9']);
    expect(reopenState('t1')).toBe('wait');
    await new Promise((resolve) => setTimeout(resolve));
    expect(state().user.chips).toBe(1300);
  });

  test.each([
    ['a bot had their seat', 'pisti', { players: [{ id: 'u1' }, { id: 'bot:1' }] }],
    ['nobody played on for them', 'ciz', { players: [{ id: 'u1' }, { id: 'u9', left: true }] }],
    ['their seat stood empty in Gece Köyü', 'gece', { seats: [{ id: 'u1' }, { id: 'u9', left: true }] }],
  ] as const)('whoever left the match is not waited for in the lobby after it: %s', async (_how, gameType, seats) => {
    match();
    useAppStore.setState({ game: { ...state().game!, gameType } });
    const view = { matchOver: true, ...seats } as never;
    useGameSession.setState({ roster: { u1: state().user, u9: stranger }, view });
    setServerRematch(true);
    await state().returnToTableLobby();
    expect(state().lobbyTable?.players.map(({ id }) => id)).toEqual(['u1']);
  });

  test('a private room that can’t open again goes on in a private one', async () => {
    const seats = ['bot-1', 'bot-2', 'bot-3'].map((id) => ({ ...stranger, id }));
    const room = { isPrivate: true, hasPassword: true, password: 'çay1' };
    state().restoreLobby(openTable({ id: 't-new-1', players: [state().user, ...seats], ...room }));
    expect(state().startGameFromLobby()).toBe(true);
    useAppStore.setState({ game: { ...state().game!, phase: 'finished', matchOver: true } });
    const sent = fakeService({ [OPEN]: { json: { table: { id: 't5' } } } });
    await state().returnToTableLobby();
    expect(sent.find(({ call }) => call === OPEN)?.body).toMatchObject({ isPrivate: true, password: 'çay1' });
  });

  test('a new table is opened otherwise, or the player told why not', async () => {
    match();
    const sent = fakeService({
      [OPEN]: [
        { json: { table: { id: 't5' } } },
        { status: 409, json: { error: 'insufficient_chips', code: 'chips' } },
      ],
    });
    await expect(state().returnToTableLobby()).resolves.toBe(true);
    expect(sent.map(({ call }) => call)).toEqual(['POST /v1/tables/t1/leave', OPEN]);
    expect(sent[1].body).toMatchObject({ stake: 100, rounds: 3, name: 'Bizim Masa' });

    match();
    await expect(state().returnToTableLobby()).resolves.toBe(false);
    expect(alerts.mock.calls.map(([title]) => title)).toEqual(['Çip yetmiyor']);
    expect(state()).toMatchObject({ lobbyTable: null, game: null });
  });
});

describe('in the lobby', () => {
  beforeEach(() => state().restoreLobby(openTable({ id: 't1' })));

  test('a ready flag that the service refuses goes back, unless it was changed since', async () => {
    fakeService({});
    const refused = state().setLobbyReady('u1', true);
    expect(state().lobbyReady.u1).toBe(true);
    await expect(refused).rejects.toThrow();
    expect(state().lobbyReady.u1).toBe(false);

    fakeService({ 'POST /v1/tables/t1/ready': ['offline', {}] });
    const first = state().setLobbyReady('u1', true);
    await Promise.all([expect(first).rejects.toThrow(), state().setLobbyReady('u1', false)]);
    expect(state().lobbyReady.u1).toBe(false);
  });

  test('free seats fill with ready bots, a woman first', () => {
    state().fillLobbyWithBots();
    const { lobbyTable, lobbyReady, tables } = state();
    expect(lobbyTable?.players.map(({ gender }) => gender).slice(1)).toEqual(['F', 'M', 'F']);
    const bots = lobbyTable?.players.slice(1).map(({ id }) => id) ?? [];
    expect(new Set(bots).size).toBe(3);
    expect(bots.every((id) => id.startsWith('bot') && lobbyReady[id])).toBe(true);
    expect(tables[0]).toBe(lobbyTable);
    state().fillLobbyWithBots();
    expect(state().lobbyTable).toBe(lobbyTable);
  });
});
