/*
 * Mounts `LobbyKeeper` on fake timers against a fake service, then checks what the lobby does to
 * the stores, the chat feed, the dialogs and the requests sent. A typical test edits the shared
 * `answer` with `change`, lets time pass with `polls`, and reads `app()`, `lobby()` or `feed()`.
 * Player actions such as `toggleReady` and `startNow` are called directly, without any screen.
 * `answer`, `chat`, `service`, `sent` and `alerts` are module variables that `beforeEach` resets,
 * so the order of its steps matters. A test that needs other responses installs the fake service
 * again, and must reassign `sent` if it goes on to inspect requests.
 */
import { AppState } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { type AlertButton, AppAlert } from '../../core/alert';
import { fakeSignIn } from '../../core/service/fakePlayer';
import { type FakeAnswer, installFakeService, type SentServiceRequest } from '../../core/service/fakeService';
import { closeReport, openReport, useReportSheet } from '../../core/service/report';
import { playGameSfx } from '../../core/sounds';
import { useAppStore } from '../../core/store';
import { isInMatch } from '../../core/store/currentGame';
import { mapTable } from '../../core/store/records';
import { openTablesFromResponse } from '../../core/store/tables/openTables';
import { reportMatchResult } from '../../core/store/tables/pendingReports';
import { expectReopen } from '../../core/store/tables/reopenWait';
import { useLobbySession } from '../lobbySession';
import { LobbyKeeper } from './LobbyKeeper';
import { exitLobby, pickSeat, reportFromLobby, sendLobbyMessage, startNow, toggleReady } from './lobbyActions';

// Jest hoists this call above the imports, so every module that imports the sounds gets these
// mocks and the tests can count the calls to `playGameSfx`.
jest.mock('../../core/sounds', () => ({ playGameSfx: jest.fn(), setGameSfxMuted: jest.fn() }));

/**
 * These helpers read the state at the moment of the call. A value kept from an earlier call is a
 * snapshot, which the identity checks below use on purpose.
 */
const app = () => useAppStore.getState();
const lobby = () => useLobbySession.getState();
const feed = () => lobby().feed.map(({ text }) => text);

const person = (id: string, name: string, seat: number, ready = false) => ({ seat, ready, user: { id, name } });
const ben = person('u1', 'Ben', 0);
const can = person('u2', 'Can', 1);
/**
 * The bots have seats 2 and 3 and are always ready, so together with Ben on 0 and Can on 1 they
 * fill a table of four.
 */
const bots = [2, 3].map((seat) => person(`bot${seat}`, `Bot ${seat}`, seat, true));

/** The table at the start of each test. */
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
/** The fake service's response. Tests change its table, and the next poll returns the changes. */
const answer = {
  table: table as Partial<typeof table> & {
    /**
     * These fields are missing from the base table. A test sets them to describe a countdown or
     * something done on another phone, and takes one back by setting it to `undefined`, which JSON
     * leaves out.
     */
    startsAt?: string;
    playId?: number;
    begunElsewhere?: boolean;
    leftElsewhere?: boolean;
  },
  // Serialising calls this function, so `serverNow` and the current `answer.table` are read when
  // the response is written, not when the service is installed. That is why one installed `answer`
  // can serve a whole test.
  toJSON: () => ({ table: { ...answer.table, serverNow: textOf(Date.now()) } }),
};
const chat: { messages: object[] } = { messages: [] };
let service: Parameters<typeof installFakeService>[0];
let sent: SentServiceRequest[];
let alerts: { title?: string; message?: string; buttons?: AlertButton[]; signal?: AbortSignal }[];
let keeper: ReactTestRenderer;

/**
 * Gives UTC time without the `T` and the `Z`: 5000 becomes `1970-01-01 00:00:05.000`.
 */
const textOf = (ms: number) => new Date(ms).toISOString().replace('T', ' ').replace('Z', '');
/**
 * The start is fixed relative to the fake clock at the time of this call. After `startIn(3)` and
 * one call of `polls()`, only 2.2 seconds are left.
 */
const startIn = (seconds: number) => ({ startsAt: textOf(Date.now() + 1000 * seconds) });
/**
 * Advances 800 ms for each poll. The async timer function lets promises settle between timers, and
 * `act` applies the resulting React updates before the test goes on.
 */
const polls = (count = 1) => act(async () => void (await jest.advanceTimersByTimeAsync(800 * count)));
/**
 * Builds a new object, so the shared `table` stays as it was for the next test. The merge is
 * shallow: a test that changes one player has to pass the whole `players` list.
 */
const change = (changes: (typeof answer)['table']) => {
  answer.table = { ...answer.table, ...changes };
};

beforeEach(async () => {
  // The fake clock has to be in place before the keeper mounts, because `polls` can only advance
  // timers that were created on it.
  jest.useFakeTimers();
  jest.mocked(playGameSfx).mockClear();
  AppState.currentState = 'active';
  answer.table = table;
  chat.messages = [];
  alerts = [];
  // Records each dialog instead of showing it. The entry keeps the signal itself, not its value,
  // so a test can check later whether the dialog has been closed.
  jest.spyOn(AppAlert, 'alert').mockImplementation((title, message, buttons, options) => {
    alerts.push({ title, message, buttons, signal: options?.signal });
  });
  // A new object for each test, so tests may add or replace entries in it without affecting the
  // others.
  service = {
    'GET /v1/tables/t1': { json: answer },
    'GET /v1/tables/t1/chat': { json: chat },
    'POST /v1/tables/t1/leave': { json: { chips: 1000 } },
    'POST /v1/tables/t1/start': { json: {} },
    'POST /v1/tables/t1/ready': { json: {} },
    'POST /v1/tables/t1/chat': { json: {} },
  };
  sent = installFakeService(service);
  fakeSignIn({ id: 'u1', name: 'Ben' });
  // The lobby is put in the store before the mount, so the keeper has a table from its first
  // render.
  app().restoreLobby(mapTable(table));
  await act(async () => {
    keeper = create(<LobbyKeeper />);
  });
});
afterEach(async () => {
  // Unmounts while the fake clock is still installed, so whatever the keeper clears on unmount
  // belongs to the same clock it was created on.
  await act(async () => keeper.unmount());
  jest.useRealTimers();
});

test("adds each chat message to the feed once, including the player's own", async () => {
  // 100 messages are far more than the feed keeps: the last check of this test finds 30 distinct
  // ids.
  chat.messages = Array.from({ length: 100 }, (_, index) => ({ id: `m${index}`, name: 'Can', text: `${index}` }));
  await polls();
  // The message shows up at once under the player's own name, before any poll has returned it.
  sendLobbyMessage('geldim');
  expect(feed().slice(-2)).toEqual(['Can: 99', 'Ben: geldim']);
  chat.messages.push({ id: 'm100', name: 'Ben', text: 'geldim', mine: true });
  await polls();
  const settled = lobby().feed;
  // The service's copy is merged into the local line, which takes over its id. Without that match,
  // the player would see "geldim" twice.
  expect(settled.at(-1)).toMatchObject({ text: 'Ben: geldim', serverId: 'm100' });
  await polls(3);
  // Compares by identity: polls that bring the same messages must leave the very same array in
  // place, not an equal copy.
  expect(lobby().feed).toBe(settled);
  expect(new Set(settled.map(({ id }) => id)).size).toBe(30);
});

test('resends a message that failed while the phone was offline', async () => {
  // A list gives one response per request in turn: the first attempt fails and the second gets
  // through.
  sent = installFakeService({ ...service, 'POST /v1/tables/t1/chat': ['offline', { json: {} }] });
  sendLobbyMessage('geldim');
  await polls(2);
  const sentBodies = sent.filter(({ call }) => call === 'POST /v1/tables/t1/chat').map(({ body }) => body);
  expect(sentBodies).toEqual([{ text: 'geldim' }, { text: 'geldim' }]);
});

test('shows who is ready without waiting for the chat', async () => {
  // The chat request never gets a response here, so the ready flags must be applied from the
  // table's response alone.
  installFakeService({ ...service, 'GET /v1/tables/t1/chat': 'silent' });
  change({ players: [ben, { ...can, ready: true }] });
  await polls();
  expect(app().lobbyReady).toMatchObject({ u2: true });
});

test('does not change the store if a poll brings nothing new', async () => {
  // The first polls may still store something, so the snapshot is taken after them. Comparing the
  // whole state by identity then also catches a write that replaces it with equal contents.
  await polls(2);
  const before = app();
  await polls(3);
  expect(app()).toBe(before);
});

test('the lobby and the table list store the same players, so neither overwrites the other', async () => {
  const list = () => openTablesFromResponse([table], app());
  useAppStore.setState({ tables: list() });
  const { tables } = app();
  await polls(2);
  expect(app().tables).toBe(tables);
  // Building the list from a response with the same players has to return the existing array. If
  // the two sources stored players differently, each poll would undo the work of the other.
  expect(list()).toBe(tables);
});

test('announces each arrival and departure once, even while bots are being added', async () => {
  await polls();
  expect(feed()).toEqual(['Sen oyuna katıldın', 'Can oyuna katıldı']);
  await act(async () => {
    // Puts the bots in the store only. The service's table doesn't list them yet, which is the
    // moment when a poll could wrongly remove them or announce them as leaving.
    useLobbySession.setState({ botsMode: true });
    useAppStore.setState({
      lobbyTable: { ...app().lobbyTable!, players: mapTable({ players: [ben, can, ...bots] }).players },
    });
  });
  change({ players: [ben] });
  await polls(3);
  // Can is announced once over three polls. The bots don't count as company: the player is told
  // that they are alone and that leaving closes the table.
  expect(feed().slice(-2)).toEqual(['Can masadan çıktı', 'Masada yalnız kaldın — çıkarsan masa kapanır']);
  expect(app().lobbyTable?.players.map(({ id }) => id)).toEqual(['u1', 'bot2', 'bot3']);
});

describe('a start by the owner', () => {
  beforeEach(async () => {
    change({
      players: [
        { ...ben, ready: true },
        { ...can, ready: true },
      ],
    });
    // Both players must be shown as ready in the store first, because `startNow` refuses while
    // somebody isn't.
    await polls();
    // The response with the bots takes 100 ms. This leaves a gap in which other actions and older
    // polls can get in between.
    Object.assign(service, { 'POST /v1/tables/t1/bots': { json: answer, afterMs: 100 } });
    sent = installFakeService(service);
  });
  // Calls `startNow` twice to imitate a double tap, then waits exactly the 100 ms that the
  // response needs.
  const start = () =>
    act(async () => {
      void startNow();
      void startNow();
      await jest.advanceTimersByTimeAsync(100);
    });

  test('adds the bots and counts down to the match', async () => {
    // Changed before the start, because the request for the bots is answered with this same table.
    change({ ...startIn(5), players: [...answer.table.players!, ...bots] });
    await start();
    expect(sent.filter(({ call }) => call.endsWith('/bots'))).toHaveLength(1);
    // The countdown is rounded up: after the 100 ms of the request 4.9 seconds are left, and it
    // shows 5.
    expect(lobby()).toMatchObject({ countdown: 5, botsMode: true });
    await act(async () => void (await jest.advanceTimersByTimeAsync(5000)));
    expect(app()).toMatchObject({ lobbyTable: null, game: { phase: 'playing', tableId: 't1' } });
    const played = jest.mocked(playGameSfx).mock.calls.map(([name]) => name);
    // The lobby screen isn't focused, so the countdown is silent. Only the start of the match makes a sound.
    expect(played).toEqual(['start']);
  });

  test('is possible again after somebody leaves during the countdown', async () => {
    change({ ...startIn(5), players: [...answer.table.players!, ...bots] });
    await start();
    // The service has dropped the start and everybody but Ben. The countdown and the bots mode
    // must both go, or the owner could not start again.
    change({ startsAt: undefined, players: [{ ...ben, ready: true }] });
    await polls(2);
    expect(lobby()).toMatchObject({ countdown: null, startAtMs: null, botsMode: false });
    expect(app().lobbyTable?.players).toHaveLength(1);
  });

  test('is cancelled if the owner withdraws “Hazırım” before the response', async () => {
    change({ ...startIn(5), players: [...answer.table.players!, ...bots] });
    await act(async () => {
      void startNow();
      // Withdraws the flag while the request for the bots is still under way. Its response arrives
      // afterwards with a start time, which must not bring the countdown back.
      toggleReady();
      await jest.advanceTimersByTimeAsync(100);
    });
    expect(lobby()).toMatchObject({ countdown: null, botsMode: false });
    // The next response still shows the countdown.
    await polls();
    change({ startsAt: undefined, players: [ben, can] });
    await polls();
    expect(lobby()).toMatchObject({ countdown: null, botsMode: false });
  });

  test('is not undone by a poll that was sent before it', async () => {
    // The first response holds the table as it is now, without bots or a start time, because
    // `change` replaces the object instead of editing it. The delay makes it arrive after the
    // start.
    Object.assign(service, {
      'GET /v1/tables/t1': [{ json: { table: answer.table }, afterMs: 500 }, { json: answer }],
    });
    installFakeService(service);
    await polls();
    change({ ...startIn(5), players: [...answer.table.players!, ...bots] });
    await start();
    // A poll sent at 800 ms is answered at 1300. The start is done at 900 and the check comes at
    // 1350, so the outdated table has arrived by then and must have been ignored. With 4.45
    // seconds left, the countdown still shows 5.
    await act(async () => void (await jest.advanceTimersByTimeAsync(450)));
    expect(lobby()).toMatchObject({ countdown: 5, botsMode: true });
    expect(app().lobbyTable?.players).toHaveLength(4);
  });

  // One refusal has a code, one has only a Turkish sentence, and one says nothing useful and gets
  // the general title. All three must leave the bots mode off.
  test.each([
    [{ error: 'not_ready', code: 'not_ready' }, 'Herkes hazır değil'],
    [{ error: 'Bu oyun en az 2 kişiyle başlar.' }, 'Kişi yetmiyor'],
    [{ error: 'http_500' }, 'Botlar eklenemedi'],
  ])('explains the refusal %j with "%s"', async (json, title) => {
    installFakeService({ ...service, 'POST /v1/tables/t1/bots': { status: 409, json } });
    await act(async () => startNow());
    expect(alerts.at(-1)?.title).toBe(title);
    expect(lobby().botsMode).toBe(false);
  });

  // With "cut off" the request takes effect and only its response is lost, while "offline" means
  // it never arrived. An empty response may be either, so the table has to decide: a start time in
  // it means that the start worked.
  test.each<[string, FakeAnswer, object, string[], boolean]>([
    ['worked', 'cut off', startIn(5), [], true],
    ['worked', { text: '' }, startIn(5), [], true],
    ['failed', 'offline', {}, ['Botlar eklenemedi'], false],
    ['failed', { text: '' }, {}, ['Botlar eklenemedi'], false],
  ])('is reported correctly if it %s with the response %j', async (_what, bots, changes, titles, botsMode) => {
    installFakeService({ ...service, 'POST /v1/tables/t1/bots': bots });
    change(changes);
    // No time is advanced, so the outcome has to be settled as part of the start itself, without
    // waiting for the next poll.
    await act(async () => startNow());
    expect([alerts.map(({ title }) => title), lobby().botsMode, lobby().startAtMs !== null]).toEqual([
      titles,
      botsMode,
      botsMode,
    ]);
  });
});

test('refuses to start and names the players who are not ready', async () => {
  await act(async () => startNow());
  // The message addresses the player as "Sen" and names the others, since neither Ben nor Can is
  // ready in the base table.
  expect(alerts).toMatchObject([
    { title: 'Herkes hazır değil', message: expect.stringMatching(/^Sen ve Can henüz hazır değilsiniz/) },
  ]);
});

// `answer` is left unchanged, so every poll says that Ben isn't ready. One such poll may simply be
// older than the tap and must not make the flag flicker, but six in a row win.
test('keeps showing the player as ready until the service has contradicted this several times', async () => {
  await act(async () => toggleReady());
  await polls();
  expect(app().lobbyReady).toMatchObject({ u1: true });
  // The service keeps reporting that the player isn't ready.
  await polls(5);
  expect(app().lobbyReady).toMatchObject({ u1: false });
});

// A 504 with an HTML page counts as a lost connection, like being offline, because it holds no
// reason that could be shown. The flag is taken back in each case without waiting for a poll.
test.each<[FakeAnswer, string[]]>([
  [{ status: 409, json: { error: 'insufficient_chips', code: 'chips' } }, ['Çip yetmiyor']],
  ['offline', ['Bağlantı kurulamadı']],
  [{ status: 504, text: '<html>' }, ['Bağlantı kurulamadı']],
  // There is no dialog, because the match has begun and the next poll shows it.
  [{ status: 409, json: { error: 'table_locked' } }, []],
])('takes back a ready flag that fails with %j, and shows the dialogs %j', async (ready, titles) => {
  installFakeService({ ...service, 'POST /v1/tables/t1/ready': ready });
  await act(async () => toggleReady());
  expect(app().lobbyReady).toMatchObject({ u1: false });
  expect(alerts.map(({ title }) => title)).toEqual(titles);
});

test('keeps a ready flag if only its response was lost, and shows no dialog', async () => {
  sent = installFakeService({ ...service, 'POST /v1/tables/t1/ready': 'cut off' });
  // The service has stored the flag, as its table shows, so the failed response alone is no reason
  // to take it back.
  change({ players: [{ ...ben, ready: true }, can] });
  await act(async () => toggleReady());
  await polls();
  expect([app().lobbyReady.u1, alerts]).toEqual([true, []]);
});

test.each([
  ['is reported as failed within seconds of its timeout', false, ['Bağlantı kurulamadı']],
  ['is not reported if the player is ready again by then', true, []],
])('a ready request without a response %s', async (_what, isReadyAgain, titles) => {
  // The table requests are silent as well, so no poll can tell whether the flag arrived. Only the
  // first ready request hangs; a second one succeeds.
  installFakeService({
    ...service,
    'GET /v1/tables/t1': 'silent',
    'POST /v1/tables/t1/ready': ['silent', { json: {} }],
  });
  await act(async () => toggleReady());
  // After 20.5 seconds the request has timed out and the flag is off. The dialog may follow within
  // the next 2 seconds, and getting ready again in that gap makes it pointless.
  await act(async () => void (await jest.advanceTimersByTimeAsync(20_500)));
  expect(app().lobbyReady.u1).toBe(false);
  if (isReadyAgain) await act(async () => toggleReady());
  await act(async () => void (await jest.advanceTimersByTimeAsync(2000)));
  expect(alerts.map(({ title }) => title)).toEqual(titles);
  // A further 30 seconds show that the dialog doesn't come twice, and doesn't come late for the
  // player who is ready again.
  await act(async () => void (await jest.advanceTimersByTimeAsync(30_000)));
  expect(alerts.map(({ title }) => title)).toEqual(titles);
});

// The stake is 500. With 400 chips the player can't pay, which explains the lost flag; exactly 500
// is enough, so there is no dialog.
test.each([
  [400, ['Çip yetmiyor']],
  [500, []],
])('a player who is no longer ready and has %d chips left sees the dialogs %j', async (chips, titles) => {
  service['GET /v1/me'] = { json: { user: { id: 'u1', chips } } };
  installFakeService(service);
  change({ players: [{ ...ben, ready: true }, can] });
  await polls();
  change({ players: [ben, can] });
  await polls(3);
  expect(alerts.map(({ title }) => title)).toEqual(titles);
});

test.each([
  ['sees that no match has begun', false, ['Maç başlamadı']],
  ['sees no dialog if ready again', true, []],
])('a player whose countdown was lost in a restart of the service %s', async (_what, isReadyAgain, titles) => {
  // The player's chips arrive only after 2 seconds. In that time the reason for the lost countdown
  // isn't known yet, and the player can get ready again. With 1000 chips the stake of 500 is
  // covered, so chips are not the reason.
  installFakeService({ ...service, 'GET /v1/me': { json: { user: { id: 'u1', chips: 1000 } }, afterMs: 2000 } });
  // The start is 9 seconds away and only 1.6 pass before it disappears, so the countdown is lost
  // while running and not because it ended.
  change({ players: [{ ...ben, ready: true }, can], ...startIn(9) });
  await polls(2);
  change({ players: [ben, can], startsAt: undefined });
  await polls();
  if (isReadyAgain) await act(async () => toggleReady());
  await polls(3);
  expect(alerts.map(({ title }) => title)).toEqual(titles);
});

test('keeps a new seat without a dialog if only the response was lost', async () => {
  installFakeService({ ...service, 'POST /v1/tables/t1/seat': 'cut off' });
  // The service already has Ben on seat 3. That table, not the failed response, decides whether
  // the move is kept.
  change({ players: [person('u1', 'Ben', 3), can] });
  await act(() => pickSeat(3));
  expect([alerts, app().lobbyTable?.seatOf]).toEqual([[], expect.objectContaining({ u1: 3 })]);
});

test('returns the player to the old seat, and says why, if the new seat is taken', async () => {
  installFakeService({ ...service, 'POST /v1/tables/t1/seat': { status: 409, json: { error: 'seat_taken' } } });
  await act(async () => {
    const move = pickSeat(3);
    // Checked before the promise settles: the new seat is shown at once, and taken back only when
    // the service refuses it.
    expect(app().lobbyTable?.seatOf).toMatchObject({ u1: 3 });
    await move;
  });
  await polls();
  expect(alerts.at(-1)?.title).toBe('Koltuk dolu');
  expect(app().lobbyTable?.seatOf).toMatchObject({ u1: 0 });
});

test('applies settings changed by the owner, and announces them in the feed', async () => {
  // Can becomes the owner, so the new stake is a change made by somebody else.
  change({ ownerId: 'u2' });
  await polls();
  change({ stake: 1000 });
  await polls(2);
  expect(feed().at(-1)).toBe('Masa ayarları değişti: 101 Okey · 1K · 1 el · Tekli');
  // The pot counts all four seats although only two are taken: 4 × 1000 = 4000.
  expect(app()).toMatchObject({ lobbyTable: { stake: 1000 }, game: { stake: 1000, pot: 4000 } });
});

test('a player who gets ready while the owner raises the stake sees the change and stays unready', async () => {
  sent = installFakeService({
    ...service,
    'POST /v1/tables/t1/ready': { status: 409, json: { error: 'stake_changed' } },
  });
  change({ ownerId: 'u2' });
  await polls();
  // There is no poll between this change and the tap, so the player has still seen the old stake.
  // The request carries that 500, which lets the service refuse it instead of binding the player
  // to 5000.
  change({ stake: 5000 });
  await act(async () => toggleReady());
  await polls(5);
  expect(sent.find(({ call }) => call.endsWith('/ready'))?.body).toEqual({ ready: true, stake: 500 });
  expect(feed().at(-1)).toBe('Masa ayarları değişti: 101 Okey · 5K · 1 el · Tekli');
  expect([app().lobbyReady.u1, alerts]).toEqual([false, []]);
});

test('announces a stake that the owner changed while the player was sitting down', async () => {
  await act(async () => app().leaveGame());
  change({ ownerId: 'u2', stake: 5000 });
  // Opens the lobby with the older copy of the table, which still has the stake of 500. The first
  // poll then brings 5000, and the difference must be announced exactly once.
  await act(async () => app().restoreLobby(mapTable(table)));
  await polls(2);
  expect(feed().filter((line) => line.startsWith('Masa ayarları'))).toEqual([
    'Masa ayarları değişti: 101 Okey · 5K · 1 el · Tekli',
  ]);
});

// Only a blocked player who sits at this table changes the title: u2 is Can, while u3 isn't at the
// table.
test.each([
  ['without a blocked player', 'Masa kapandı', ['u3']],
  ['with a blocked player', 'Masadan kalktın', ['u2']],
])('closes the lobby once, and says why, when a table %s is gone for good', async (_more, title, blockedUserIds) => {
  useAppStore.setState({ blockedUserIds });
  installFakeService({ ...service, 'GET /v1/tables/t1': { status: 404, json: { error: 'not_found' } } });
  // Two responses with 404 are not enough to close the lobby, but five are, so a brief failure
  // doesn't throw the player out.
  await polls(2);
  expect(app().lobbyTable).not.toBeNull();
  await polls(3);
  expect(app().lobbyTable).toBeNull();
  expect(alerts.map((one) => one.title)).toEqual([title]);
  expect(lobby().tableId).toBeNull();
});

test('rejoins after losing the seat, and never starts a match without a seat', async () => {
  Object.assign(service, { 'POST /v1/tables/t1/join': { json: {} } });
  sent = installFakeService(service);
  change({ players: [can] });
  await polls();
  expect(sent.some(({ call }) => call.endsWith('/join'))).toBe(true);
  installFakeService({ ...service, 'POST /v1/tables/t1/join': { status: 409, json: { error: 'table_unavailable' } } });
  // Elif now has Ben's seat 0 and all four seats are taken. The match is running, but without this
  // player, so it must not open here.
  change({ status: 'playing', players: [can, ...bots, person('u3', 'Elif', 0)] });
  await polls(4);
  expect(app()).toMatchObject({ game: null, lobbyTable: null });
});

test('keeps a seat that the service confirms, even if several polls leave the player out', async () => {
  // This refusal is good news: it confirms the seat at this very table, so it outweighs the five
  // polls that leave the player out.
  const SEATED = { status: 409, json: { error: 'already_seated:t1' } };
  installFakeService({ ...service, 'POST /v1/tables/t1/join': SEATED });
  change({ players: [can] });
  await polls(5);
  change({ players: [ben, can] });
  await polls();
  expect([app().lobbyTable?.id, alerts]).toEqual(['t1', []]);
});

test('does not keep rejoining a table that the player left on another phone', async () => {
  const JOIN = 'POST /v1/tables/t1/join';
  sent = installFakeService({ ...service, [JOIN]: { json: {} } });
  change({ players: [can] });
  await polls();
  change({ players: [ben, can] });
  await polls();
  // The seat is lost a second time soon after a successful rejoin. That is taken as the player's
  // own decision, so there is no second join and the lobby closes.
  change({ players: [can] });
  const chats = () => sent.filter(({ call }) => call === 'GET /v1/tables/t1/chat').length;
  const chatsBefore = chats();
  await polls(4);
  expect(sent.filter(({ call }) => call === JOIN)).toHaveLength(1);
  // Only the first of these polls requests the chat. After it, the app knows that the player has no seat, and the
  // service refuses the chat to such players.
  expect(chats() - chatsBefore).toBe(1);
  expect([app().lobbyTable, alerts.at(-1)?.title]).toEqual([null, 'Masadan kalktın']);
});

test('rejoins every time the phone has slept', async () => {
  installFakeService({ ...service, 'POST /v1/tables/t1/join': { json: {} } });
  // `performance.now` stops while an Android phone sleeps.
  const start = performance.now();
  // Freezes this clock, so the nap below can be noticed only from the jump in `Date.now`.
  jest.spyOn(performance, 'now').mockReturnValue(start);
  for (let nap = 0; nap < 3; nap += 1) {
    // Moves the date by three minutes without firing timers, as when the phone sleeps. Each nap
    // must allow a new rejoin; otherwise the second loss of the seat would close the lobby, as in
    // the test above.
    jest.setSystemTime(Date.now() + 180_000);
    change({ players: [can] });
    await polls(3);
    change({ players: [ben, can] });
    await polls();
  }
  expect([app().lobbyTable?.id, alerts]).toEqual(['t1', []]);
});

test('does not take over a match hosted by the service if the player got ready for it on another phone', async () => {
  // Ben is ready in the service's table although `toggleReady` was never called here, so the flag
  // must come from another phone.
  const players = [{ ...ben, ready: true }, can];
  change({ gameType: 'pisti', maxPlayers: 2, players: [ben, can] });
  await polls();
  change({ players, ...startIn(2) });
  await polls(4);
  expect([app().game?.phase, alerts.at(-1)?.title]).toEqual(['lobby', 'Maçın başka yerde açık']);
});

test('after reconnecting, takes over a match begun on another phone only if the player wants to', async () => {
  change({ gameType: 'pisti', maxPlayers: 2 });
  await polls();
  // With no responses installed, each request fails, so this phone misses the beginning of the
  // match.
  installFakeService({});
  await polls(2);
  sent = installFakeService(service);
  change({ status: 'playing' });
  await polls();
  expect([app().game?.phase, alerts.at(-1)?.title]).toEqual(['lobby', 'Maçın başka yerde açık']);
  await act(async () =>
    alerts
      .at(-1)
      ?.buttons?.find(({ text }) => text === 'Burada oyna')
      ?.onPress?.(),
  );
  expect(app().game?.phase).toBe('playing');
});

// What counts is the state of the table when the lobby opened here. If it was still waiting, a
// match that begins later without a ready flag from here belongs to the other phone.
test.each([
  ['stays on the other phone if this lobby opened before the match began', {}, 'lobby'],
  ['continues here if the player returns to the table here during the match', { status: 'playing' }, 'playing'],
  ['continues here if the player returns to the table here during the countdown', startIn(1), 'playing'],
])('a match hosted by the service %s', async (_what, opened, phase) => {
  await act(async () => app().leaveGame());
  // Nothing may answer until the lobby has opened with the table of this row, or a poll could
  // bring a newer state first.
  installFakeService({});
  change({ gameType: 'pisti', maxPlayers: 2, ...opened });
  await act(async () => app().restoreLobby(mapTable(answer.table)));
  await polls(2);
  installFakeService(service);
  change({ status: 'playing' });
  await polls();
  expect(app().game?.phase).toBe(phase);
});

test.each(['okey101', 'okey', 'pisti'] as const)(
  'a match of %s has its id when it begins, even if the connection drops during the countdown',
  async (gameType) => {
    const players = [ben, can, ...bots].map((seat) => ({ ...seat, ready: true }));
    change({ gameType, players });
    // Must come before the first poll. The store still shows Ben as not ready, so this sets the
    // flag; after a poll of the table above, it would withdraw it.
    await act(async () => toggleReady());
    // The id comes with the start time, so the single poll below has to store it for later.
    change({ ...startIn(3), playId: 77 });
    await polls();
    sent = installFakeService({});
    // One poll has passed, and these four bring the total to 4 seconds, past the start at 3. The
    // match has to begin from the phone's own clock, with the stored id 77.
    await polls(4);
    expect(app()).toMatchObject({ lobbyTable: null, game: { playId: 77 } });
  },
);

test('a player who could not withdraw their ready flag while offline still plays here', async () => {
  change({ gameType: 'pisti', maxPlayers: 2, players: [ben, can] });
  await polls();
  await act(async () => toggleReady());
  change({ players: [{ ...ben, ready: true }, can] });
  await polls();
  Object.assign(service, { 'POST /v1/tables/t1/ready': 'offline' });
  sent = installFakeService(service);
  // This is the second tap, so it withdraws the flag, but the request fails and the service still
  // counts Ben as ready. The match therefore belongs to this phone and must not be treated as
  // begun elsewhere.
  await act(async () => toggleReady());
  await polls();
  change(startIn(2));
  await polls(4);
  expect([app().game?.phase, alerts.map(({ title }) => title)]).toEqual(['playing', ['Bağlantı kurulamadı']]);
});

test('does not rejoin if the service reports that the player left on another phone', async () => {
  // A missing seat alone would lead to a rejoin. The extra field says that the player left on
  // purpose, so no join may be sent at all.
  change({ players: [can], leftElsewhere: true });
  await polls(4);
  expect(sent.some(({ call }) => call.endsWith('/join'))).toBe(false);
  expect([app().lobbyTable, alerts.at(-1)?.title]).toEqual([null, 'Masadan kalktın']);
});

test.each([
  ['got ready for it', () => {}],
  ['got ready here but began it', toggleReady],
])(
  'does not deal a match again if the player %s on another phone, and offers to leave the table',
  async (_how, before) => {
    await polls();
    // The second row sets a ready flag here, which otherwise lets a match open on this phone.
    // `begunElsewhere` must outweigh it.
    await act(async () => before());
    change({ players: [{ ...ben, ready: true }, ...bots] });
    await polls();
    change({ status: 'playing', begunElsewhere: true });
    await polls();
    expect([app().game?.phase, alerts.at(-1)?.title]).toEqual(['lobby', 'Maçın başka yerde açık']);
    // There is no "Burada oyna" button, unlike for a match hosted by the service: this one can't
    // be continued here, only left.
    expect(alerts.at(-1)?.buttons?.map(({ text }) => text)).toEqual(['Tamam', 'Masadan kalk']);
    await act(async () => alerts.at(-1)?.buttons?.[1].onPress?.());
    expect([app().lobbyTable, alerts.at(-1)?.title]).toEqual([null, 'Masadan ayrılıyor musun?']);
  },
);

test('rejoins a private table with the password that the player entered', async () => {
  await act(async () => app().leaveGame());
  const JOIN = 'POST /v1/tables/t1/join';
  sent = installFakeService({ ...service, [JOIN]: { json: {} } });
  // The service goes on leaving Ben out, so the first join is followed by rejoins, and each of
  // them must carry the password again.
  change({ players: [can] });
  useAppStore.setState({ tables: [mapTable({ ...table, players: [can], isPrivate: true, hasPassword: true })] });
  await act(async () => void app().joinTable('t1', 'çay1'));
  await polls(2);
  const passwords = sent
    .filter(({ call }) => call === JOIN)
    .map(({ body }) => (body as { password?: string }).password);
  expect(passwords.length).toBeGreaterThan(1);
  expect(new Set(passwords)).toEqual(new Set(['çay1']));
});

test.each(['table_full', 'wrong_password'])('closes the lobby if rejoining fails with %s', async (error) => {
  installFakeService({
    ...service,
    'POST /v1/tables/t1/join': { status: error === 'table_full' ? 409 : 403, json: { error } },
  });
  change({ players: [can] });
  await polls(4);
  expect(app().lobbyTable).toBeNull();
});

test('a player who returns to a match that is already over can sit down elsewhere', async () => {
  app().restoreLobby(mapTable({ ...table, status: 'playing' }));
  // The copy in the store says that a match is running, while the service already says `waiting`.
  // Until a poll corrects this, the player counts as being in a match.
  expect(isInMatch(app())).toBe(true);
  await polls();
  expect(isInMatch(app())).toBe(false);
});

test('waits only a limited time for the table to reopen after a match', async () => {
  expectReopen('t1', 3000);
  change({ status: 'playing' });
  // Three polls take 2.4 seconds and stay within the limit of 3; the fourth reaches 3.2, and the
  // table is given up.
  await polls(3);
  expect(app().lobbyTable?.id).toBe('t1');
  await polls();
  expect(alerts.map(({ title }) => title)).toEqual(['Masa kapandı']);
});

test('after a match that ended offline, sends the result when the service is reachable again, and keeps the lobby open', async () => {
  change({ status: 'playing' });
  expectReopen('t1', 3000);
  installFakeService({});
  const match = { tableName: 'Akşam', stake: 500, result: 'lose', durationSec: 60, rounds: 1, matchId: 'm1' } as const;
  // Not awaited, because the report can't get through while nothing answers, and the fake clock
  // moves only in `polls`.
  void reportMatchResult(useAppStore, 't1', { ...match, tableId: 't1' });
  // These 16 seconds are far more than the wait of 3, so time spent offline with an unsent result
  // must not use up that wait.
  await polls(20);
  sent = installFakeService({
    ...service,
    'GET /v1/me': { json: { user: { id: 'ben', chips: 1000 } } },
    'POST /v1/games/result': { json: { chips: 1000 } },
  });
  await polls();
  expect(sent.filter(({ call }) => call === 'POST /v1/games/result')).toHaveLength(1);
  change({ status: 'waiting' });
  await polls(2);
  expect([app().lobbyTable?.id, alerts]).toEqual(['t1', []]);
});

// The table was expected to reopen, so `playing` could still mean the old match. An accepted ready
// flag proves that it is the next one after a single poll. Without a response, it takes four
// polls, 3.2 seconds, which is past the wait of 3.
test.each<[string, FakeAnswer, number]>([
  ['whose ready flag the service accepted', { json: {} }, 1],
  ['whose ready request got no response', 'silent', 4],
])('a player %s joins the next match even if no poll showed the table open', async (_whose, response, pollCount) => {
  installFakeService({ ...service, 'POST /v1/tables/t1/ready': response });
  useAppStore.setState({ appSettings: { online_engine: 1 } });
  expectReopen('t1', 3000);
  await act(async () => toggleReady());
  change({ status: 'playing', players: [ben, can, ...bots] });
  await polls(pollCount);
  expect(app()).toMatchObject({ lobbyTable: null, online: { tableId: 't1' } });
  expect(alerts).toEqual([]);
  app().leaveGame();
  // `beforeEach` doesn't reset these settings, so they are put back here for the tests that
  // follow.
  useAppStore.setState({ appSettings: {} });
});

test('reporting a player during the countdown stops it and withdraws the ready flag', async () => {
  change({ players: [ben, can, ...bots] });
  await polls();
  await act(async () => toggleReady());
  change({ ...startIn(2), players: [{ ...ben, ready: true }, { ...can, ready: true }, ...bots] });
  await polls();
  // After one poll 1.2 seconds are left, which is shown as 2.
  expect(lobby().countdown).toBe(2);
  await act(async () => reportFromLobby({ id: 'u2' }, 'table', 't1'));
  expect(sent.at(-1)).toMatchObject({ call: 'POST /v1/tables/t1/ready', body: { ready: false } });
  // The service's responses still show the countdown.
  await polls(3);
  expect([lobby().countdown, app().lobbyTable?.id, useReportSheet.getState().people]).toEqual([
    null,
    't1',
    [{ id: 'u2' }],
  ]);
  // The report sheet has its own store, which outlives the test.
  closeReport();
});

test("closes the lobby's dialogs when the match begins, and their buttons can't end the match", async () => {
  await act(async () => startNow());
  // Ben is now alone, so leaving would close the table. That is why `exitLobby` asks first, with
  // the second dialog expected below.
  change({ players: [ben] });
  await polls();
  openReport({ id: 'u2' }, 'profile');
  const leave = jest.fn();
  exitLobby(leave);
  // Keeps the button from before the match, to imitate a tap that lands just as the dialog is
  // closing.
  const leaveButton = alerts.at(-1)?.buttons?.find(({ text }) => text === 'Çık');
  await act(async () => toggleReady());
  expect(alerts.map(({ title, signal }) => [title, signal?.aborted])).toEqual([
    ['Herkes hazır değil', false],
    ['Masa kapanacak', false],
  ]);
  change({ status: 'playing', players: [ben, can, ...bots] });
  await polls();
  expect(app().game?.phase).toBe('playing');
  expect(alerts.every(({ signal }) => signal?.aborted)).toBe(true);
  expect(useReportSheet.getState().people).toEqual([]);
  // The dialog's signal is aborted by now, so its button must do nothing. Otherwise this late tap
  // would take the player out of the running match.
  leaveButton?.onPress?.();
  expect(leave).not.toHaveBeenCalled();
});
