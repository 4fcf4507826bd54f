/*
 * Checks how the app hands out, refuses and gives up seats, using the real store with a fake
 * service. Dialogs and navigation are replaced by spies: a test reads the text of the last dialog,
 * presses one of its buttons by label, waits for the requests behind it and then looks at the
 * routes, the store or the requests sent. Several tests change the player while a request is
 * running, because its result must not reach the next player on the phone.
 */
import { AppAlert } from '../../core/alert';
import { navigationRef } from '../../core/navigation';
import { fakeSignIn, fakeTable } from '../../core/service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../../core/service/fakeService';
import { useAppStore } from '../../core/store';
import type { Table } from '../../core/store/records';
import { blockNewTable, explainTableFail, pickQuickTable, runSeatAttempt, showSeatedNotice } from './seatAttempt';

jest.mock('../../platform/secretStore');
jest.spyOn(navigationRef, 'isReady').mockReturnValue(true);
const navigate = jest.spyOn(navigationRef, 'navigate').mockImplementation(() => {});
const openedRoutes = () => navigate.mock.calls.map(([route]) => route);
const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});

const state = () => useAppStore.getState();
const alertTitles = () => alerts.mock.calls.map(([title]) => title);
const lastAlertText = () => alerts.mock.calls.at(-1)?.[1];
/**
 * Runs the handler of a button in the latest dialog. A label that isn't there does nothing, so the
 * mistake shows up only in the checks that follow.
 */
const pressAlertButton = (text: string) =>
  alerts.mock.calls
    .at(-1)?.[2]
    ?.find((button) => button.text === text)
    ?.onPress?.();
/**
 * Button handlers drop their promises, so a test can't await them. This wait of 20 ms lets the
 * chain of fake requests finish.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 20));

const person = (id: string) => ({ ...state().user, id });
const inGame = (phase: string, matchOver = false) => ({
  game: { phase, matchOver, tableId: 't0', players: [] } as never,
});
/**
 * A waiting table where only `u9` sits. `changes` replaces whole fields, so a test that passes
 * `players` must list everyone, including the signed-in `u1`.
 */
const record = (changes: object = {}) => ({
  json: { table: { id: 't1', status: 'waiting', players: [{ user: { id: 'u9' } }], ...changes } },
});
const GET = 'GET /v1/tables/t1';
const JOIN = 'POST /v1/tables/t1/join';
const LEAVE = 'POST /v1/tables/t1/leave';

beforeEach(() => {
  alerts.mockClear();
  navigate.mockClear();
  fakeSignIn({ id: 'u1', chips: 5000 });
});

describe('the quick pick', () => {
  const seats = (count: number) => Array.from({ length: count }, (_, i) => person(`p${i}`));
  // These rows are built before `beforeEach` signs anyone in, so only the ids of the people in
  // them matter. The balance is 5000 chips when the tests run: a stake of 5001 is too high, and
  // one of exactly 5000 still fits. A size of 0 is read as 4, so a table with 3 players has room
  // for one more.
  test.each<[string, Partial<Table>[], string | undefined]>([
    ['the fullest table', [{ id: 'a' }, { id: 'b', players: seats(3) }, { id: 'c', players: seats(2) }], 'b'],
    [
      'the first of two equal tables',
      [
        { id: 'a', players: seats(2) },
        { id: 'b', players: seats(2) },
      ],
      'a',
    ],
    [
      'no table that is full, locked or in play',
      [
        { id: 'a', players: seats(4) },
        { id: 'b', isPrivate: true },
        { id: 'c', hasPassword: true },
        { id: 'd', status: 'playing' },
      ],
      undefined,
    ],
    ['a table without a size, which counts as one for four', [{ id: 'a', maxPlayers: 0, players: seats(3) }], 'a'],
    [
      'no table above the balance',
      [
        { id: 'a', stake: 5001 },
        { id: 'b', stake: 5000 },
      ],
      'b',
    ],
    ['no table where the player already sits', [{ id: 'a', players: [person('u1')] }], undefined],
  ])('chooses %s', (_name, tables, id) => {
    const listed = tables.map((table) => fakeTable({ id: 'x', ...table }));
    expect(pickQuickTable(listed, state().user)?.id).toBe(id);
  });
});

test("a player who has a match or a seat can't open a new table, and the dialog leads back to the match or seat", () => {
  expect(blockNewTable()).toBe(false);
  // With `matchOver` set, the finished game no longer counts as a match, so nothing blocks a new
  // table.
  useAppStore.setState(inGame('finished', true));
  expect(blockNewTable()).toBe(false);
  // The end of a hand is not the end of the match.
  for (const phase of ['playing', 'finished']) {
    useAppStore.setState(inGame(phase));
    expect(blockNewTable()).toBe(true);
  }
  pressAlertButton('Oyuna dön');
  // Without a game in the store, a lobby table whose status is `playing` still counts as a match.
  // That is why the third dialog has the same title as the first two.
  useAppStore.setState({ game: null, lobbyTable: fakeTable({ id: 't5', status: 'playing' }) });
  expect(blockNewTable()).toBe(true);
  expect(alertTitles()).toEqual(['Oyunun sürüyor', 'Oyunun sürüyor', 'Oyunun sürüyor']);
  useAppStore.setState({ lobbyTable: fakeTable({ id: 't5', name: 'Ege' }) });
  expect(blockNewTable()).toBe(true);
  expect(lastAlertText()).toBe('"Ege" masasında oturuyorsun. Aynı anda tek masada oturabilirsin.');
  pressAlertButton('Masana dön');
  expect(openedRoutes()).toEqual(['Game', 'Lobby']);
});

test('explains a refusal if the player already has a seat, but not if the table is full', () => {
  // For both results the function returns false without a dialog: a success needs no explanation,
  // and a full table is left for the caller to explain.
  expect([{ ok: true }, { ok: false, reason: 'full' }].map(explainTableFail)).toEqual([false, false]);
  expect(alerts).not.toHaveBeenCalled();
  // With no table id and no lobby table, there is nowhere to lead the player, so the dialog has no
  // buttons of its own.
  expect(explainTableFail({ ok: false, reason: 'seated' })).toBe(true);
  expect(alerts).toHaveBeenLastCalledWith('Zaten açık bir masan var', 'Aynı anda tek masada oturabilirsin.');
  // The app may have returned the player to that seat since the request.
  useAppStore.setState(inGame('playing'));
  expect(explainTableFail({ ok: false, reason: 'seated', tableId: 't0' })).toBe(true);
  expect(alertTitles().at(-1)).toBe('Oyunun sürüyor');
});

describe('a seat that only the service knows about', () => {
  test('can be taken again', async () => {
    // The table is loaded twice: first to see whether a match of the player is running there, then
    // to join it. As it is still waiting, the first step finds no match and the join goes ahead.
    installFakeService({ [GET]: record({ players: [{ user: { id: 'u1' } }] }), [JOIN]: {} });
    showSeatedNotice('t1');
    pressAlertButton('Masana dön');
    await settle();
    expect(openedRoutes()).toEqual(['Lobby']);
    expect(state().lobbyTable?.id).toBe('t1');
  });

  test("does not lead the next player on this phone into the previous player's match", async () => {
    // The table is requested by `u1` and arrives after 20 ms, but `u2` signs in after about 5 ms.
    // The two waits at the end give the late answer time to do harm if the check for the player
    // were missing.
    installFakeService({ [GET]: { ...record({ status: 'playing', players: [{ user: { id: 'u1' } }] }), afterMs: 20 } });
    showSeatedNotice('t1');
    pressAlertButton('Masana dön');
    await new Promise((resolve) => setTimeout(resolve, 5));
    fakeSignIn({ id: 'u2' });
    await settle();
    await settle();
    expect(state().lobbyTable).toBeNull();
  });

  test('leads back into a match of 101 that is still running there, but only with the configuration', async () => {
    const running = record({ status: 'playing', players: [{ user: { id: 'u1' } }] });
    const configurations: FakeAnswer[] = ['offline', { json: { games: [] } }];
    installFakeService({ [GET]: running, 'GET /v1/config': configurations });
    // In the first round the configuration can't be loaded, so the lobby stays empty. The second
    // round gets one and restores the lobby of `t1`.
    for (const tableId of [undefined, 't1']) {
      showSeatedNotice('t1');
      pressAlertButton('Masana dön');
      await settle();
      expect(state().lobbyTable?.id).toBe(tableId);
    }
    alerts.mockClear();

    // A match saved on the phone takes precedence: it is resumed and opened directly, without
    // asking the service for the table.
    const saved = { loadSavedGame: async () => ({ tableId: 't1' }) as never, resumeSavedGame: async () => true };
    useAppStore.setState({ ...saved, lobbyTable: null });
    showSeatedNotice('t1');
    pressAlertButton('Masana dön');
    await settle();
    // `Game` is the only route since the test began, so restoring the lobby in the loop above
    // opened none.
    expect(openedRoutes()).toEqual(['Game']);
    expect(alertTitles()).toEqual(['Zaten açık bir masan var']);
  });

  test.each<[string, object, string]>([
    ['a bot', { gameType: 'tavla' }, 'yerin hemen bir botla dolar.'],
    ['nobody', { gameType: 'gece' }, 'oyundan çıkarsın ve ödül alamazsın.'],
  ])(
    'is given up only after a warning about the cost if a match is running and %s would replace the player',
    async (_who, game, warning) => {
      const running = record({
        ...game,
        status: 'playing',
        playId: 7,
        stake: 50_000,
        players: [{ user: { id: 'u1' } }],
      });
      const sent = installFakeService({ [GET]: running, [LEAVE]: { json: { chips: 0 } } });
      const left = () => sent.filter(({ call }) => call === LEAVE).map(({ body }) => body);
      showSeatedNotice('t1');
      pressAlertButton('Masadan kalk');
      await settle();
      // The first button only opens the question. Nothing may be sent until the player confirms
      // with "Ayrıl".
      expect(left()).toEqual([]);
      expect(lastAlertText()).toContain(warning);
      expect(lastAlertText()).toMatch(/Masaya koyduğun 50.000 çip geri verilmez, ayrıca 100.000 çip ceza kesilir/);
      pressAlertButton('Ayrıl');
      await settle();
      // `abandon` accepts the penalty, and `playId` is the one from the loaded record, so the
      // request names the match that the player was warned about.
      expect(left()).toEqual([{ abandon: true, playId: 7 }]);
      expect(alertTitles().at(-1)).toBe('Masadan kalktın');
    },
  );

  test('costs only the stake in a 101 match against bots, because the phone that it runs on may be broken', async () => {
    const players = ['u1', 'bot:1', 'bot:2', 'bot:3'].map((id) => ({ user: { id } }));
    const running = record({ gameType: 'okey101', status: 'playing', playId: 7, stake: 50_000, players });
    const sent = installFakeService({ [GET]: running, [LEAVE]: { json: { chips: 0 } } });
    showSeatedNotice('t1');
    pressAlertButton('Masadan kalk');
    await settle();
    // The `$` proves that the text ends after the stake, with no sentence about a penalty. The
    // request matches it with `abandon: false`.
    expect(lastAlertText()).toMatch(/Masaya koyduğun 50.000 çip geri verilmez\.$/);
    pressAlertButton('Ayrıl');
    await settle();
    expect(sent.find(({ call }) => call === LEAVE)?.body).toEqual({ abandon: false, playId: 7 });
  });

  // In none of these cases is the player in a running match there: the table hasn't started, can't
  // be found, or is played by others. The status 404 therefore leads to the release of the seat
  // and not to an error message.
  test.each<[string, FakeAnswer]>([
    ['that is waiting for players', record({ players: [{ user: { id: 'u1' } }] })],
    ['that no longer exists', { status: 404, json: { error: 'not_found' } }],
    ['whose match continues without the player', record({ status: 'playing' })],
  ])('is given up without a question at a table %s', async (_which, table) => {
    installFakeService({ [GET]: table, [LEAVE]: { json: { chips: 0 } } });
    showSeatedNotice('t1');
    pressAlertButton('Masadan kalk');
    await settle();
    expect(alertTitles().at(-1)).toBe('Masadan kalktın');
  });

  test.each([
    ['given up', 200],
    ['kept', 500],
  ])('shows no dialog to the next player on this phone when the seat is %s', async (_how, status) => {
    // `u1` isn't at this table, so the release is sent without a question. Its answer takes 20 ms
    // and arrives after `u2` has signed in, which must silence both the success and the failure
    // dialog.
    installFakeService({ [GET]: record(), [LEAVE]: { status, json: {}, afterMs: 20 } });
    showSeatedNotice('t1');
    pressAlertButton('Masadan kalk');
    await new Promise((resolve) => setTimeout(resolve, 5));
    fakeSignIn({ id: 'u2' });
    await settle();
    await settle();
    expect(alertTitles()).toEqual(['Zaten açık bir masan var']);
  });

  // In the first row the match runs without the player, so there is neither a match to resume nor
  // an open lobby to join. In the second the table can't be loaded at all, which gives the message
  // about the connection.
  test.each<[string, FakeAnswer, string]>([
    ['Masana dön', record({ status: 'playing' }), 'Masa kapandı'],
    ['Masana dön', 'offline', 'Masana dönülemedi'],
    ['Masadan kalk', {}, 'Masadan kalkılamadı'],
  ])('"%s" explains why it failed', async (button, answer, title) => {
    installFakeService({ [GET]: answer });
    showSeatedNotice('t1');
    pressAlertButton(button);
    await settle();
    expect(alertTitles().at(-1)).toBe(title);
    expect(state().lobbyTable).toBeNull();
  });
});

test('taps on two tables request only one seat', async () => {
  const sent = installFakeService({ [JOIN]: { afterMs: 10 }, 'POST /v1/tables/t2/join': {} });
  useAppStore.setState({ tables: [fakeTable({ id: 't1' }), fakeTable({ id: 't2' })] });
  const join = (id: string) => runSeatAttempt(async () => void (await state().joinTable(id)));
  // The second call arrives while the first is waiting for its answer. It gets the promise of the
  // first attempt, and its own callback never runs, so `t2` receives no request.
  await Promise.all([join('t1'), join('t2')]);
  expect(sent.map(({ call }) => call)).toEqual([JOIN]);
  expect(state().lobbyTable?.id).toBe('t1');
});

test("a player who signs in during the previous player's seat request can take a seat at once", async () => {
  installFakeService({});
  let isFirstHere: (() => boolean) | null = null;
  void runSeatAttempt((isHere) => {
    isFirstHere = isHere;
    // This attempt never ends and so never clears itself. Only the check that its player is still
    // signed in lets the next attempt through.
    return new Promise(() => undefined);
  });
  state().logout();
  fakeSignIn({ id: 'u2' });
  const second = jest.fn(async () => undefined);
  await runSeatAttempt(second);
  expect(second).toHaveBeenCalled();
  expect(isFirstHere!()).toBe(false);
});
