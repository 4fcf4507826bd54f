/*
 * Checks how players get to a table and back to one: joining, opening, returning after a match,
 * and the ready flags and bots of the lobby. Each test prepares the shared store, installs answers
 * for the requests it expects, calls a store action and compares its result with the store and the
 * requests sent. Dialogs are replaced by a spy, and `choose` presses their buttons. Many tests
 * change the state between a request and its answer, because the action must then judge the new
 * state and not the one it began with.
 */
import { AppAlert } from '../../alert';
import { GAME_KEYS } from '../../catalog';
import { fakeSignIn, fakeTable } from '../../service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../../service/fakeService';
import { useGameSession } from '../../service/gameSession';
import { setServerRematch } from '../../service/onlineConnection';
import { ApiFailure } from '../../service/refusal';
import { useAppStore } from '../../store';
import type { NewTableRequest } from '../storeTypes';
import { reopenState } from './reopenWait';
import { saveTableResumeRecord } from './resumeRecord';
import { tableFailFromError } from './tableFailures';

jest.mock('../../../platform/secretStore');

const state = () => useAppStore.getState();
/**
 * The spy stays in place for the whole file. A dialog therefore never closes by itself, and an
 * action that waits for a choice stays pending until `choose` runs or the action gives up.
 */
const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});
/**
 * Presses a button of the latest dialog. If there is no such dialog or button, nothing happens,
 * and the waiting action stays unresolved.
 */
const choose = (text: string) =>
  alerts.mock.calls
    .at(-1)?.[2]
    ?.find((button) => button.text === text)
    ?.onPress?.();

const JOIN = 'POST /v1/tables/t1/join';
const LEAVE = 'POST /v1/tables/t1/leave';
const OPEN = 'POST /v1/tables';
/**
 * Copied from the store while the file loads, before anyone signs in. Only the id matters to the
 * tests.
 */
const stranger = { ...state().user, id: 'u9' };
const request: NewTableRequest = { stake: 500, mode: 'ESLI', rounds: 3 };

// Gives each test 1000 chips and a list with one table, where somebody else sits. The rank's label
// is needed for the default name of a new table.
beforeEach(() => {
  alerts.mockClear();
  setServerRematch(false);
  fakeSignIn({ id: 'u1', city: 'İzmir', rank: 'GUMUS', chips: 1000 });
  useAppStore.setState({
    ranks: [{ code: 'GUMUS', label: 'Gümüş' }],
    tables: [fakeTable({ id: 't1', players: [stranger] })],
  });
});

// The status can't decide the reason: 409 occurs here with too few chips, a full table and an
// unavailable one. The reason comes from the error text or, if that is a sentence for the player,
// from the code. An id after `already_seated:` doesn't get in the way.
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
    // The answer holds no table, so the lobby is built from the table in the list, with the player
    // added behind those who already sit there.
    const sent = installFakeService({ [JOIN]: {} });
    await expect(state().joinTable('t1', 'gizli')).resolves.toEqual({ ok: true });
    expect(sent[0].body).toMatchObject({ password: 'gizli' });
    expect(state()).toMatchObject({
      lobbyTable: { id: 't1', players: [{ id: 'u9' }, { id: 'u1' }] },
      game: { phase: 'lobby', tableId: 't1' },
    });
    // Only the service knows whether the others are ready.
    expect(state().lobbyReady).toEqual({ u1: false });
    expect(state().tables).toEqual([state().lobbyTable]);
    // Joining the table of the open lobby again succeeds at once, so the number of requests stays
    // at one.
    await expect(state().joinTable('t1')).resolves.toEqual({ ok: true });
    expect(sent).toHaveLength(1);
  });

  // The phone's own list is enough to refuse these. In the last row, the stake of 1001 is one chip
  // more than the player has.
  test.each([
    ['missing', { id: 't2' }],
    ['closed', { id: 't1', status: 'playing' as const }],
    ['full', { id: 't1', maxPlayers: 1, players: [stranger] }],
    ['chips', { id: 't1', stake: 1001 }],
  ])('fails without a request, with the reason "%s"', async (reason, table) => {
    const sent = installFakeService({});
    useAppStore.setState({ tables: [fakeTable(table)] });
    await expect(state().joinTable('t1')).resolves.toEqual({ ok: false, reason });
    expect(sent).toEqual([]);
  });

  test('lets players back to their own table even if they can no longer afford it', async () => {
    installFakeService({ [JOIN]: {} });
    // The same stake of 1001 is refused to a newcomer. Here the player is already listed at the
    // table, so the balance doesn't count.
    useAppStore.setState({ tables: [fakeTable({ id: 't1', stake: 1001, players: [stranger, state().user] })] });
    await expect(state().joinTable('t1')).resolves.toEqual({ ok: true });
    expect(state().lobbyTable?.id).toBe('t1');
  });

  test('succeeds if the service refuses because the player already sits there', async () => {
    // The refusal names the very table that the player wants to join, so it means that the seat is
    // already theirs.
    installFakeService({ [JOIN]: { status: 409, json: { error: 'already_seated:t1' } } });
    await expect(state().joinTable('t1')).resolves.toEqual({ ok: true });
    expect(state().lobbyTable?.id).toBe('t1');
  });

  // The first refusal names the table. The second has only a code, so the app has to look for the
  // player's id in the list of tables, where it finds `t42`.
  test.each([{ error: 'already_seated:t42' }, { error: 'Zaten bir masadasın.', code: 'already_seated' }])(
    'returns the table where the player already sits if the service refuses with %j',
    async (json) => {
      const tables = [{ id: 't1' }, { id: 't42', players: [{ user: { id: 'u1' } }] }];
      installFakeService({
        [JOIN]: { status: 409, json },
        [`GET /v1/tables?games=${GAME_KEYS}`]: { json: { tables } },
      });
      await expect(state().joinTable('t1')).resolves.toEqual({ ok: false, reason: 'seated', tableId: 't42' });
      expect(state().lobbyTable).toBeNull();
    },
  );

  describe("if the service doesn't say where the player already sits", () => {
    // This refusal names no table, and the tests below install no answer for the list. What
    // remains is the resume record on the phone, which leads to a request for `t42`.
    const SEATED = { status: 409, json: { error: 'Zaten bir masadasın.', code: 'already_seated' } };
    const at = (status: string, player: string) => ({
      json: { table: { id: 't42', status, players: [{ user: { id: player } }] } },
    });
    // The record is kept outside the store, so signing in again doesn't replace it. Left in place,
    // it would point later tests to `t42`.
    afterEach(() => saveTableResumeRecord({ at: 0, tableId: null }));

    // The columns are the title, the record's `tableId`, the answer for `t42` and the id that the
    // result should contain. The table counts only if it is still open and the player is among its
    // players.
    test.each<[string, string | null, FakeAnswer, string | undefined]>([
      ['finds the table of a match in another window', 't42', at('playing', 'u1'), 't42'],
      ['finds the table of a match that continued on another phone', null, at('playing', 'u1'), 't42'],
      ['ignores a match that has only other players', 't42', at('playing', 'u9'), undefined],
      ['ignores a table that is closed', null, at('closed', 'u1'), undefined],
      ['ignores a table that no longer exists', null, { status: 404, json: { error: 'not_found' } }, undefined],
    ])('%s', async (_what, tableId, table, found) => {
      // Without a `tableId`, the record names the table as `leftId` instead. The app has to check
      // that one too, because the match may have gone on elsewhere.
      await saveTableResumeRecord({ at: 1, userId: 'u1', tableId, ...(!tableId && { leftId: 't42' }) });
      installFakeService({ [JOIN]: SEATED, 'GET /v1/tables/t42': table });
      await expect(state().joinTable('t1')).resolves.toEqual({
        ok: false,
        reason: 'seated',
        ...(found && { tableId: found }),
      });
    });

    test("doesn't seat a player who signs in during the search", async () => {
      await saveTableResumeRecord({ at: 1, userId: 'u1', tableId: 't42' });
      const sent = installFakeService({
        [JOIN]: ['offline', SEATED],
        'GET /v1/tables/t42': { ...at('waiting', 'u1'), afterMs: 20 },
        'POST /v1/tables/t42/leave': {},
      });
      // This attempt uses up the offline answer, so that the next one meets the refusal and starts
      // the search.
      await state().joinTable('t1');
      const joining = state().joinTable('t1');
      // The answer for `t42` takes 20 ms, so after 10 ms the search is still running when the
      // other player signs in.
      await new Promise((resolve) => setTimeout(resolve, 10));
      fakeSignIn({ id: 'u2' });
      await expect(joining).resolves.toEqual({ ok: false, reason: 'left' });
      // One request belongs to each call of `joinTable`. A third would mean that the app tried
      // again after the search, now on behalf of `u2`.
      expect(sent.filter(({ call }) => call === JOIN)).toHaveLength(2);
    });
  });

  test('asks before moving the player out of another lobby', async () => {
    const sent = installFakeService({ [JOIN]: {}, 'POST /v1/tables/t0/leave': { json: { chips: 1000 } } });
    state().restoreLobby(fakeTable({ id: 't0' }));
    // Not awaited, because the promise waits for the player's choice. The dialog must be open as
    // soon as the call returns, since `choose` looks for it immediately.
    const staying = state().joinTable('t1');
    choose('Masama dön');
    await expect(staying).resolves.toEqual({ ok: true });
    expect(state().lobbyTable?.id).toBe('t0');

    const changing = state().joinTable('t1');
    choose('Masaya geç');
    await changing;
    expect(state().lobbyTable?.id).toBe('t1');
    // The leave has to be sent first, because the service gives nobody a second seat.
    expect(sent.map(({ call }) => call)).toEqual(['POST /v1/tables/t0/leave', JOIN]);
  });

  test("doesn't seat a player who wants to stay in a lobby that has closed meanwhile", async () => {
    const sent = installFakeService({ [JOIN]: {} });
    state().restoreLobby(fakeTable({ id: 't-new-1' }));
    const staying = state().joinTable('t1');
    // The lobby closes while the question is still open. The button for staying then has no table
    // to lead back to, so the result is `left` and not a success.
    state().leaveGame();
    choose('Masama dön');
    await expect(staying).resolves.toEqual({ ok: false, reason: 'left' });
    expect(sent).toEqual([]);
  });

  test('closes the question whether to change tables once the match of the old lobby begins', async () => {
    installFakeService({});
    // Three bots fill the table, because a phone game starts only with four players.
    const bots = ['bot-1', 'bot-2', 'bot-3'].map((id) => ({ ...stranger, id }));
    state().restoreLobby(fakeTable({ id: 't-new-1', players: [state().user, ...bots] }));
    const changing = state().joinTable('t1');
    state().startGameFromLobby();
    await expect(changing).resolves.toEqual({ ok: false, reason: 'left' });
    // No button is pressed here. The start of the match has to abort the dialog's signal and
    // settle the join, or the player could still change tables from a dialog that is out of date.
    expect(alerts.mock.calls[0][3]?.signal?.aborted).toBe(true);
    expect(state().game?.phase).toBe('playing');
    // Ends the match, because the next test uses the same store.
    state().leaveGame();
  });

  test('gives up a seat that the service may have granted before the connection dropped', async () => {
    // Joining has no installed answer and fails. The service may still have processed it, so the
    // app sends a leave request to free a possible seat.
    const sent = installFakeService({ [LEAVE]: { json: { chips: 1000 } } });
    await expect(state().joinTable('t1')).resolves.toEqual({ ok: false, reason: 'error' });
    // The result doesn't wait for the leave request, so give it a turn to be sent.
    await new Promise((resolve) => setTimeout(resolve));
    expect(sent.map(({ call }) => call)).toEqual([JOIN, LEAVE]);
  });

  // The columns are the title, the table of the player's game, its phase, the expected reason and
  // the last request. A seat at `t1` is unwanted if the player is in a match at `t0`. If the match
  // is at `t1` itself, leaving would take the player out of it.
  test.each([
    ['gives up the seat if the player is in the match of another table', 't0', 'playing', 'playing', LEAVE],
    ['keeps the seat if the player is in the match of the same table', 't1', 'playing', 'left', JOIN],
    ['keeps the seat if the player is entering the match of the same table', 't1', 'lobby', 'left', JOIN],
  ] as const)('%s when the response arrives', async (_what, tableId, phase, reason, lastCall) => {
    const sent = installFakeService({ [JOIN]: {} });
    const joining = state().joinTable('t1');
    state().restoreLobby(fakeTable({ id: tableId }));
    const game = { ...state().game!, phase };
    // Runs before the answer to the join is handled. A game in the phase `lobby` without a lobby
    // table stands for the moment when the match is about to open.
    useAppStore.setState({ game, lobbyTable: null });
    await expect(joining).resolves.toEqual({ ok: false, reason });
    expect(state()).toMatchObject({ game, lobbyTable: null });
    expect(sent.at(-1)?.call).toBe(lastCall);
  });

  test('leaves the lobby as it is if the player is back there when the response arrives', async () => {
    installFakeService({ [JOIN]: {} });
    const joining = state().joinTable('t1');
    state().restoreLobby(fakeTable({ id: 't1' }));
    // Taking the seat anew would reset this flag to false, as a normal join does. It has to
    // survive the late answer.
    useAppStore.setState({ lobbyReady: { u1: true } });
    await expect(joining).resolves.toEqual({ ok: true });
    expect(state().lobbyReady).toEqual({ u1: true });
  });
});

test("a player on the way back to a match can't sit down elsewhere, and isn't asked whether to leave a lobby", async () => {
  // The table's status is already `playing`, so this lobby is only a stop on the way into the
  // match. Offering to leave it, as with a waiting table, would cost the player the match.
  state().restoreLobby(fakeTable({ id: 't0', status: 'playing' }));
  await expect(state().createTable(request)).resolves.toEqual({ ok: false, reason: 'playing' });
  await expect(state().joinTable('t1')).resolves.toEqual({ ok: false, reason: 'playing' });
  expect(alerts).not.toHaveBeenCalled();
});

describe('opening a table', () => {
  test('seats the player alone in its lobby', async () => {
    const sent = installFakeService({ [OPEN]: { json: { table: { id: 7, stake: 500 } } } });
    // The service may send the id as a number, but the store uses text, so 7 becomes `7`. The
    // answer lacks the name and the number of seats, which therefore don't come from the service.
    await expect(state().createTable({ ...request, password: 'x' })).resolves.toEqual({ ok: true, id: '7' });
    const { name, ...body } = sent[0].body as { name: string };
    // The name consists of the city, the rank's label and a number from 1 to 90. It is checked
    // apart from the rest because the number varies.
    expect(name).toMatch(/^İzmir Gümüş #([1-9]|[1-8]\d|90)$/);
    // The password is missing on purpose: without `isPrivate`, the table is public and the
    // password isn't sent.
    expect(body).toEqual({ stake: 500, mode: 'ESLI', rounds: 3, isPrivate: false });
    expect(state()).toMatchObject({
      lobbyTable: { id: '7', name, ownerId: 'u1', maxPlayers: 4, mode: 'ESLI' },
      lobbyReady: { u1: false },
      game: { phase: 'lobby', maxRounds: 3, stake: 500, pot: 2000 },
    });
  });

  test('requests the options and seats of a game that the service runs', async () => {
    const sent = installFakeService({
      [OPEN]: { json: { table: { id: '7', gameType: 'gece', options: { players: 6 } } } },
    });
    // The request is adapted to the game before it is sent: the mode becomes `TEK`, three rounds
    // become one, the missing `extended` becomes 0 and a `day` of 1 becomes 90. The number of
    // seats follows `players`.
    await state().createTable({ ...request, gameType: 'gece', options: { players: 6, day: 1 } });
    expect(sent[0].body).toMatchObject({ mode: 'TEK', rounds: 1, options: { players: 6, extended: 0, day: 90 } });
    expect(state().lobbyTable).toMatchObject({ maxPlayers: 6, options: { players: 6 } });
  });

  test('is refused because of a running match, even if its stake took the last chips', async () => {
    // With 0 chips, the stake of 500 is out of reach too. The running match has to be checked
    // first, or the player would be told about chips instead.
    useAppStore.setState(({ user }) => ({
      user: { ...user, chips: 0 },
      game: { tableId: 't1', phase: 'playing', players: [] } as never,
    }));
    await expect(state().createTable(request)).resolves.toEqual({ ok: false, reason: 'playing' });
  });

  test('leaves a table that the service opened for another game', async () => {
    const sent = installFakeService({ [OPEN]: { json: { table: { id: '7', gameType: 'okey101' } } } });
    await expect(state().createTable({ ...request, gameType: 'pisti' })).resolves.toEqual({
      ok: false,
      reason: 'error',
    });
    // The app can't use this table but already has a seat there, so it gives the seat up. That
    // request has no installed answer, and the result is the same even though it fails.
    expect(sent[1].call).toBe('POST /v1/tables/7/leave');
    expect(state()).toMatchObject({ lobbyTable: null, game: null });
  });

  // The player has 1000 chips for a stake of 500, so these refusals come from the service. A wrong
  // password is a reason of its own when joining, but here it is a plain error, as nobody has to
  // guess the password of a new table.
  test.each<[string, FakeAnswer, object]>([
    [
      'the service has seated the player elsewhere',
      { status: 409, json: { error: 'already_seated:t3' } },
      { reason: 'seated', tableId: 't3' },
    ],
    [
      'the service counts fewer chips than the phone',
      { status: 400, json: { error: 'no', code: 'chips' } },
      { reason: 'chips' },
    ],
    ['the password is refused', { status: 400, json: { error: 'wrong_password' } }, { reason: 'error' }],
    ['a captive portal responds', { text: '<html>' }, { reason: 'error' }],
    ['there is no network', 'offline', { reason: 'error' }],
  ])('fails if %s', async (_situation, answer, result) => {
    // The clock isn't advanced in this test, so timers that the app sets after a failure don't go
    // off.
    jest.useFakeTimers();
    installFakeService({ [OPEN]: answer });
    await expect(state().createTable(request)).resolves.toEqual({ ok: false, ...result });
    expect(state().lobbyTable).toBeNull();
    jest.useRealTimers();
  });

  test.each<[string, FakeAnswer]>([
    ['was cut off', 'cut off'],
    ['was empty', { text: '' }],
  ])('gives up a table whose response %s, once the service can be reached', async (_what, answer) => {
    jest.useFakeTimers();
    // The service opened this table, but the phone never learned its id. It can be recognized in
    // the list by its name and its owner. The other entry, `t1`, must not be given up.
    const lostTable = { id: 't7', name: 'Akşam', ownerId: 'u1', players: [{ user: { id: 'u1' } }] };
    const sent = installFakeService({
      [OPEN]: [answer, { status: 409, json: { error: 'already_seated:t7' }, afterMs: 100 }],
      [`GET /v1/tables?games=${GAME_KEYS}`]: { json: { tables: [{ id: 't1' }, lostTable] }, afterMs: 50 },
      'POST /v1/tables/t7/leave': { json: { chips: 1000 } },
    });
    await expect(state().createTable({ ...request, name: 'Akşam' })).resolves.toMatchObject({ ok: false });
    // The player tries to open another table, which the service refuses. Even so, the app must find and give up the
    // lost one.
    void state().createTable(request);
    // Covers the 50 ms of the list, the 100 ms of the refusal and the pauses of the search. The
    // second opening isn't awaited above because its answer arrives only when this clock moves.
    await jest.advanceTimersByTimeAsync(10_000);
    jest.useRealTimers();
    expect(sent.map(({ call }) => call).filter((call) => call.startsWith('POST'))).toEqual([
      OPEN,
      OPEN,
      'POST /v1/tables/t7/leave',
    ]);
  });

  test("doesn't seat a player who has signed out by the time the table opens", async () => {
    installFakeService({ [OPEN]: { json: { table: { id: '7' } } } });
    const opening = state().createTable(request);
    // The request is already under way when the player signs out. The table in its answer must not
    // bring back a lobby.
    state().logout();
    await expect(opening).resolves.toEqual({ ok: false, reason: 'left' });
    expect(state()).toMatchObject({ isAuthenticated: false, lobbyTable: null, game: null });
  });
});

describe('after a match', () => {
  // Builds a finished match with the player, another person and a bot. The lobby and the list are
  // emptied at the end, so that a return has to rely on what `game` has kept.
  const match = () => {
    state().restoreLobby(fakeTable({ id: 't1', stake: 100, rounds: 3, name: 'Bizim Masa' }));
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

  test('returns to the same table with the same people if the game server reopens it', async () => {
    // The player returns before the service has reported the prize.
    installFakeService({ 'GET /v1/me': { json: { user: { id: 'u1', chips: 1300 } } } });
    match();
    setServerRematch(true);
    await expect(state().returnToTableLobby()).resolves.toBe(true);
    expect(state().lobbyTable).toMatchObject({ id: 't1', name: 'Bizim Masa', rounds: 3, stake: 100 });
    // The bot isn't carried over, so its seat is free for a person.
    expect(state().lobbyTable?.players.map(({ id }) => id)).toEqual(['u1', 'u9']);
    expect(reopenState('t1')).toBe('wait');
    // The balance is loaded in the background, after the return has already succeeded.
    await new Promise((resolve) => setTimeout(resolve));
    expect(state().user.chips).toBe(1300);
  });

  // Each row marks the missing player differently: a bot's id in place of theirs, a `left` flag in
  // `players`, or the same flag in `seats`.
  test.each([
    ['a bot took over their seat', 'pisti', { players: [{ id: 'u1' }, { id: 'bot:1' }] }],
    ['nobody played on for them', 'ciz', { players: [{ id: 'u1' }, { id: 'u9', left: true }] }],
    ['their seat stayed empty in Gece Köyü', 'gece', { seats: [{ id: 'u1' }, { id: 'u9', left: true }] }],
  ] as const)('leaves players who quit the match out of the next lobby: %s', async (_how, gameType, seats) => {
    match();
    useAppStore.setState({ game: { ...state().game!, gameType } });
    const view = { matchOver: true, ...seats } as never;
    // The roster still contains `u9`, so only the view of the match reveals that this player has
    // gone.
    useGameSession.setState({ roster: { u1: state().user, u9: stranger }, view });
    setServerRematch(true);
    await state().returnToTableLobby();
    expect(state().lobbyTable?.players.map(({ id }) => id)).toEqual(['u1']);
  });

  test("opens a new private room if the old one can't be reopened", async () => {
    const seats = ['bot-1', 'bot-2', 'bot-3'].map((id) => ({ ...stranger, id }));
    const room = { isPrivate: true, hasPassword: true, password: 'çay1' };
    state().restoreLobby(fakeTable({ id: 't-new-1', players: [state().user, ...seats], ...room }));
    expect(state().startGameFromLobby()).toBe(true);
    // Skips the play itself. The password entered for the old room has to get through the match,
    // because the new room is opened with it.
    useAppStore.setState({ game: { ...state().game!, phase: 'finished', matchOver: true } });
    const sent = installFakeService({ [OPEN]: { json: { table: { id: 't5' } } } });
    await state().returnToTableLobby();
    expect(sent.find(({ call }) => call === OPEN)?.body).toMatchObject({ isPrivate: true, password: 'çay1' });
  });

  test("opens a new table if the old one isn't reopened, or tells the player why it can't", async () => {
    match();
    const sent = installFakeService({
      [OPEN]: [
        { json: { table: { id: 't5' } } },
        { status: 409, json: { error: 'insufficient_chips', code: 'chips' } },
      ],
    });
    await expect(state().returnToTableLobby()).resolves.toBe(true);
    // The old seat is given up before the new table is requested. The leave request has no
    // installed answer here, and its failure doesn't stop the opening.
    expect(sent.map(({ call }) => call)).toEqual(['POST /v1/tables/t1/leave', OPEN]);
    expect(sent[1].body).toMatchObject({ stake: 100, rounds: 3, name: 'Bizim Masa' });

    match();
    await expect(state().returnToTableLobby()).resolves.toBe(false);
    // The phone counts enough chips for the stake of 100, so the refusal comes from the service.
    // There is just one alert, so the successful return before it showed none.
    expect(alerts.mock.calls.map(([title]) => title)).toEqual(['Çip yetmiyor']);
    expect(state()).toMatchObject({ lobbyTable: null, game: null });
  });
});

describe('in the lobby', () => {
  // Runs after the file's own `beforeEach`, so the player is already signed in when the lobby
  // opens.
  beforeEach(() => state().restoreLobby(fakeTable({ id: 't1' })));

  test('resets a ready flag that the service refuses, unless it has changed since', async () => {
    installFakeService({});
    // The flag changes at once and the request follows. That is why it is true before the promise
    // settles and false after the refusal.
    const refused = state().setLobbyReady('u1', true);
    expect(state().lobbyReady.u1).toBe(true);
    await expect(refused).rejects.toThrow();
    expect(state().lobbyReady.u1).toBe(false);

    // Both requests are under way together: the first fails and the second succeeds. The failure
    // of the older one must not override the player's later choice.
    installFakeService({ 'POST /v1/tables/t1/ready': ['offline', {}] });
    const first = state().setLobbyReady('u1', true);
    await Promise.all([expect(first).rejects.toThrow(), state().setLobbyReady('u1', false)]);
    expect(state().lobbyReady.u1).toBe(false);
  });

  test('fills free seats with ready bots, starting with a woman', () => {
    state().fillLobbyWithBots();
    const { lobbyTable, lobbyReady, tables } = state();
    // One seat is taken, so three bots join, alternating between women and men.
    expect(lobbyTable?.players.map(({ gender }) => gender).slice(1)).toEqual(['F', 'M', 'F']);
    const bots = lobbyTable?.players.slice(1).map(({ id }) => id) ?? [];
    expect(new Set(bots).size).toBe(3);
    // Bots are ready from the moment they sit down, since nobody could set the flag for them.
    expect(bots.every((id) => id.startsWith('bot') && lobbyReady[id])).toBe(true);
    // `toBe` compares identity: the list and the lobby hold the same object, so they can't show
    // different players.
    expect(tables[0]).toBe(lobbyTable);
    state().fillLobbyWithBots();
    // At a full table, another call changes nothing and keeps the same object.
    expect(state().lobbyTable).toBe(lobbyTable);
  });
});
