/*
 * Runs the app's store against a scripted service under fake timers and checks which requests go
 * out, in what order, and what balance the player ends up with. A typical test scripts the answers
 * for each request, triggers a store action or `reportMatchResult`, moves the clock with `pass`
 * and then reads the recorded requests. Reports outlive a run in the unencrypted storage, so the
 * setup empties that before it signs in. `restart` leaves the storage alone, so a test can queue a
 * report in one run and see it sent, or held back, in the next.
 */
import * as playerWindow from '../../../platform/browserWindows';
import { unencryptedStore } from '../../../platform/unencryptedStore';
import type { PhoneMatchResult } from '../../service/api';
import { fakeSignIn, fakeTable } from '../../service/fakePlayer';
import { type FakeAnswer, installFakeService, type SentServiceRequest } from '../../service/fakeService';
import { setTokens } from '../../service/http';
import { useAppStore } from '../../store';
import { internalStoreState } from '../internalStoreState';
import { reportMatchResult } from './pendingReports';

jest.mock('../../../platform/secretStore');
jest.mock('../../service/leaveNotice');

const app = () => useAppStore.getState();
const RESULT = 'POST /v1/games/result';
const LEAVE = 'POST /v1/tables/t1/leave';
const ME = 'GET /v1/me';
/**
 * `isCounted` compares `gamesPlayed` with the number noted before the first attempt: 7 and later 8
 * means that the match has been counted, 7 and again 7 means that it hasn't.
 */
const ownRecord = (gamesPlayed: number, chips: number): FakeAnswer => ({
  json: { user: { id: 'u1', gamesPlayed, chips } },
});
const before = ownRecord(7, 10_000);
const paid: FakeAnswer = { json: { ok: true, chips: 14_000 } };
const left: FakeAnswer = { json: { chips: 14_000 } };
/**
 * Has no `playId`, so unless the open game supplies one, the player's record is requested before
 * each attempt to send this result.
 */
const won: PhoneMatchResult = {
  tableId: 't1',
  tableName: 'Masa',
  stake: 1000,
  result: 'win',
  durationSec: 60,
  rounds: 1,
  matchId: 'first',
};
const calls = (sent: SentServiceRequest[]) => sent.map(({ call }) => call);
/**
 * Leaves out the reads of the player's record, which happen both before a result is sent and when
 * the balance is reloaded.
 */
const changes = (sent: SentServiceRequest[]) => calls(sent).filter((call) => call !== ME);
/**
 * The async variant lets promise callbacks run between timers. Delivery needs that, because it
 * awaits storage and responses before it sets its next timer. Even `pass(0)` therefore completes
 * requests that are answered without delay.
 */
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

/** Restarts the app, which keeps what it has stored. */
function restart(): void {
  // Drops the retry timer of the previous run, which would otherwise send reports in the new one.
  jest.clearAllTimers();
  // Makes the next delivery read the storage again. This has to precede the sign-in, which starts
  // that delivery.
  internalStoreState.restored = null;
  fakeSignIn({ id: 'u1', chips: 10_000 });
}

beforeEach(async () => {
  jest.useFakeTimers();
  // Must come before `restart`, or the reports left by the preceding test would be loaded and sent
  // in this one.
  await unencryptedStore.remove('@pavra/partings_v1');
  restart();
  await pass(0);
});
afterEach(() => jest.useRealTimers());

test('resends a match result until the service has counted it', async () => {
  // The first three answers count as temporary failures, so the attempts are separated by pauses
  // of 2, 4 and 8 seconds. The fourth goes out after 14 seconds, well within the 30 that pass.
  const sent = installFakeService({ [ME]: before, [RESULT]: ['offline', { text: '<html>' }, { status: 403 }, paid] });
  const counted = reportMatchResult(useAppStore, 't1', won);
  await pass(30_000);
  await expect(counted).resolves.toMatchObject({ chips: 14_000 });
  expect(changes(sent)).toEqual([RESULT, RESULT, RESULT, RESULT]);
  expect(app().user.chips).toBe(14_000);
  // Twice the longest retry pause of 30 seconds, so a report that was still pending would show up
  // as a fifth request.
  await pass(60_000);
  expect(changes(sent)).toHaveLength(4);
});

test.each<[string, FakeAnswer]>([
  ['is cut off', 'cut off'],
  ['is empty', {}],
  ['lacks the balance', { json: { ok: true } }],
])('sends a result once and reloads the balance if the response %s', async (_how, answer) => {
  // The first record sets the count before the match to 7. When the response is cut off, the retry
  // reads 8 and takes the result as counted without sending it again.
  const sent = installFakeService({ [ME]: [before, ownRecord(8, 14_000)], [RESULT]: answer });
  const counted = reportMatchResult(useAppStore, 't1', won);
  await pass(60_000);
  await expect(counted).resolves.toMatchObject({ ok: true });
  expect(changes(sent)).toEqual([RESULT]);
  expect(app().user).toMatchObject({ chips: 14_000, gamesPlayed: 8 });
});

test.each<[string, FakeAnswer]>([
  ['a 204', { status: 204 }],
  ['an empty record', { json: {} }],
  ['other fields only', { json: { table: null } }],
])('sends a result that was accepted with %s only once, even if the match count is stale', async (_how, answer) => {
  // The count stays at 7 here and can't confirm anything, so the report has to be dropped because
  // of the response itself.
  const sent = installFakeService({ [ME]: before, [RESULT]: answer });
  const counted = reportMatchResult(useAppStore, 't1', won);
  await pass(60_000);
  await expect(counted).resolves.toMatchObject({ ok: true });
  expect(changes(sent)).toEqual([RESULT]);
});

test('resends a result if the service has given the match an id, and receives the gains', async () => {
  // The open game passes its `playId` on to the result. With that id, `isCounted` skips the
  // player's record, so the result is simply sent again and no `ME` request appears.
  app().restoreLobby(fakeTable({ id: 't1', playId: 5, status: 'playing' }));
  const progress = { xp: { before: 0, after: 40, gain: 40 }, league: { gain: 5 } };
  const whole: FakeAnswer = { json: { ok: true, chips: 14_000, progress } };
  const sent = installFakeService({ [RESULT]: ['cut off', whole] });
  const counted = reportMatchResult(useAppStore, 't1', won);
  await pass(4000);
  await expect(counted).resolves.toMatchObject({ progress });
  expect(calls(sent)).toEqual([RESULT, RESULT]);
});

test("doesn't resend a result after a restart if the service has counted it", async () => {
  installFakeService({ [ME]: before, [RESULT]: 'cut off' });
  void reportMatchResult(useAppStore, 't1', won);
  // Long enough to store the count of 7 and lose the response, but shorter than the first pause of
  // 2 seconds, so the report is still pending at the restart.
  await pass(100);
  const sent = installFakeService({ [ME]: ownRecord(8, 14_000), [RESULT]: paid, [LEAVE]: {} });
  restart();
  await pass(60_000);
  expect(changes(sent)).toEqual([]);
  expect(app().user.chips).toBe(14_000);
});

test('sends a leave only once if the response lacks the balance', async () => {
  const sent = installFakeService({ [ME]: ownRecord(7, 9000), [LEAVE]: {} });
  app().restoreLobby(fakeTable({ id: 't1' }));
  app().leaveGame();
  await pass(60_000);
  expect(changes(sent)).toEqual([LEAVE]);
  // The response to the leave has no `chips`, so 9000 can only come from the reloaded record.
  expect(app().user.chips).toBe(9000);
});

test('sends an unsent result after a restart, and only then gives up the seat', async () => {
  installFakeService({});
  void reportMatchResult(useAppStore, 't1', won);
  app().restoreLobby(fakeTable({ id: 't1' }));
  // Updates the report that this table already has instead of adding another, which is why a
  // single `RESULT` follows the restart.
  void reportMatchResult(useAppStore, 't1', won);
  // Adds the leave to the same report. `sendReport` sends the result first and keeps the report
  // for its leave, which goes out in the next round of the loop.
  app().leaveGame();
  await pass(100);

  const sent = installFakeService({ [ME]: before, [RESULT]: paid, [LEAVE]: left });
  restart();
  await pass(0);
  expect(calls(sent)).toEqual([ME, RESULT, LEAVE]);
  expect(app().user.chips).toBe(14_000);
  await expect(unencryptedStore.get('@pavra/partings_v1')).resolves.toBeNull();
});

test('keeps the seat while another window still shows the results', async () => {
  app().restoreLobby(fakeTable({ id: 't1' }));
  const { game } = app();
  // The change of `matchOver` to true makes the store's subscriber save a leave, which isn't due
  // while the results are open.
  useAppStore.setState({ lobbyTable: null, game: { ...game!, phase: 'finished', matchOver: true } });
  await pass(100);
  const isFlagSetInOtherWindow = jest.spyOn(playerWindow, 'isFlagSetInOtherWindow').mockResolvedValue(true);
  const sent = installFakeService({ [LEAVE]: left });
  restart();
  await pass(0);
  expect(calls(sent)).toEqual([]);
  // `atResults` isn't stored but worked out anew at each start. With no other window showing the
  // table, the same stored leave is now due.
  isFlagSetInOtherWindow.mockRestore();
  restart();
  await pass(0);
  expect(calls(sent)).toEqual([LEAVE]);
});

test('stops sending a result that the service refuses, and reloads the balance', async () => {
  const sent = installFakeService({
    [RESULT]: { status: 409, json: { error: 'no_match' } },
    [ME]: ownRecord(7, 0),
  });
  await expect(reportMatchResult(useAppStore, 't1', won)).resolves.toEqual({ ok: false, refused: true });
  // The promise resolves before the reload of the balance has its response, so let that finish
  // first.
  await pass(0);
  expect(app().user.chips).toBe(0);
  await pass(60_000);
  expect(calls(sent)).toEqual([ME, RESULT, ME]);
});

test('leaves the table after a restart if the app was closed at the results', async () => {
  const sent = installFakeService({ [LEAVE]: left });
  app().restoreLobby(fakeTable({ id: 't1' }));
  useAppStore.setState({ lobbyTable: null, game: { ...app().game!, phase: 'finished', matchOver: true } });
  await pass(60_000);
  expect(sent).toEqual([]);
  restart();
  await pass(0);
  expect(calls(sent)).toEqual([LEAVE]);
});

test("doesn't leave a match after a restart if it went on after an error", async () => {
  const sent = installFakeService({ [LEAVE]: left });
  app().restoreLobby(fakeTable({ id: 't1' }));
  const game = { ...app().game!, phase: 'playing' as const };
  useAppStore.setState({ lobbyTable: null, game: { ...game, phase: 'finished', matchOver: true } });
  // The same table's match runs again, so the subscriber cancels the leave that the previous line
  // stored, and the restart finds nothing to send.
  useAppStore.setState({ game });
  await pass(0);
  restart();
  await pass(0);
  expect(sent).toEqual([]);
});

test("gives up a seat that arrives after its player has signed out, with that player's token", async () => {
  const sent = installFakeService({
    'POST /v1/tables': { json: { table: { id: 't1' } }, afterMs: 500 },
    [LEAVE]: left,
  });
  // Has to be set before the table is requested, because `seatReleaser` notes the player and token
  // at that moment. The response comes after 500 ms, 400 ms after the sign-out, and the leave
  // still carries this token.
  setTokens({ access_token: 'eski' });
  const opening = app().createTable({ stake: 0, mode: 'TEK', rounds: 1 });
  await pass(100);
  app().logout();
  await pass(1000);
  await expect(opening).resolves.toMatchObject({ ok: false });
  expect(sent.at(-1)).toMatchObject({ call: LEAVE, headers: { Authorization: 'Bearer eski' } });
  expect(app()).toMatchObject({ lobbyTable: null, game: null });
});

test("keeps a signed-out player's leave until their next sign-in if the token is refused", async () => {
  const refused: FakeAnswer = { status: 401, json: { error: 'unauthorized' } };
  const sent = installFakeService({ [ME]: before, [LEAVE]: [refused, left], [RESULT]: ['offline', paid] });
  app().restoreLobby(fakeTable({ id: 't1' }));
  app().logout();
  // After the 401 the report loses its token and is passed over until its player signs in, so no
  // retry follows in this minute.
  await pass(60_000);
  expect(calls(sent)).toEqual([LEAVE]);

  // The first player's unsent request to leave doesn't delay the result of the player who signs in next.
  setTokens({ access_token: 'yeni' });
  app().applyRemoteUser({ id: 'u2', chips: 10_000 });
  const counted = reportMatchResult(useAppStore, 't2', { ...won, tableId: 't2' });
  // Covers the first retry pause of 2 seconds, after which the second attempt gets `paid`.
  await pass(2000);
  await expect(counted).resolves.toMatchObject({ chips: 14_000 });

  app().logout();
  // The new token must be in place before the user changes, because that change starts the
  // delivery at once.
  setTokens({ access_token: 'taze' });
  app().applyRemoteUser({ id: 'u1', chips: 10_000 });
  await pass(0);
  expect(sent.at(-1)).toMatchObject({ call: LEAVE, headers: { Authorization: 'Bearer taze' } });
  expect(changes(sent)).toEqual([LEAVE, RESULT, RESULT, LEAVE]);
});

test('keeps a seat that the player gets at the third attempt', async () => {
  const JOIN = 'POST /v1/tables/t1/join';
  useAppStore.setState({ tables: [fakeTable({ id: 't1' })] });
  const sent = installFakeService({ [JOIN]: ['cut off', 'cut off', {}] });
  for (const isOk of [false, false, true]) {
    const joined = app().joinTable('t1');
    await pass(100);
    await expect(joined).resolves.toMatchObject({ ok: isOk });
  }
  // Empties the recording array in place, so that what follows shows just the requests made after
  // the player got the seat. A late leave from one of the lost attempts would appear here.
  sent.length = 0;
  await pass(60_000);
  expect(calls(sent)).toEqual([]);
  expect(app().lobbyTable?.id).toBe('t1');
});

test('opens the next table once a slow leave has arrived', async () => {
  const OPEN = 'POST /v1/tables';
  const seated: FakeAnswer = { status: 409, json: { error: 'already_seated:t1' } };
  // The leave takes 6 seconds, but `settleLeave` waits for 4. The first request for a table
  // therefore goes out too early and is refused with `t1`. As that leave is still due,
  // `requestSeat` waits again and repeats the request at 6 seconds.
  installFakeService({
    [LEAVE]: { json: { chips: 1000 }, afterMs: 6000 },
    [OPEN]: [seated, { json: { table: { id: 't2' } } }],
  });
  app().restoreLobby(fakeTable({ id: 't1' }));
  app().leaveGame();
  const opened = app().createTable({ stake: 0, mode: 'TEK', rounds: 1 });
  await pass(7000);
  await expect(opened).resolves.toEqual({ ok: true, id: 't2' });
});

test('requests a new seat at the same table once the leave in flight has arrived', async () => {
  const JOIN = 'POST /v1/tables/t1/join';
  const seated: FakeAnswer = { status: 409, json: { error: 'already_seated:t1' } };
  const sent = installFakeService({
    [LEAVE]: { json: { chips: 1000 }, afterMs: 6000 },
    [JOIN]: [seated, { json: {} }],
  });
  app().restoreLobby(fakeTable({ id: 't1' }));
  app().leaveGame();
  useAppStore.setState({ tables: [fakeTable({ id: 't1' })] });
  const joined = app().joinTable('t1');
  await pass(7000);
  await expect(joined).resolves.toEqual({ ok: true });
  // The refusal names the very table that was requested, but it refers to the old seat, so it
  // mustn't pass for success. The second `JOIN` gets the new seat.
  expect(changes(sent)).toEqual([LEAVE, JOIN, JOIN]);
});

test('gives up a seat whose response was lost when the player opens the next table', async () => {
  const OPEN = 'POST /v1/tables';
  const LOOK = 'GET /v1/tables/t1';
  // A seat is given up for the status `waiting` or `full`. With another status the refusal is
  // passed on, since a running match has its stake paid.
  const waiting: FakeAnswer = { json: { table: { id: 't1', status: 'waiting' } } };
  const seated: FakeAnswer = { status: 409, json: { error: 'already_seated:t1' } };
  const sent = installFakeService({
    [OPEN]: ['cut off', seated, seated, { json: { table: { id: 't2' } } }],
    [LOOK]: ['offline', waiting],
    [LEAVE]: left,
  });
  const request = { stake: 0, mode: 'TEK', rounds: 1 } as const;
  for (const _lost of ['the seat', 'the status of its table']) {
    await expect(app().createTable(request)).resolves.toMatchObject({ ok: false });
  }
  await expect(app().createTable(request)).resolves.toEqual({ ok: true, id: 't2' });
  const aboutSeats = calls(sent).filter((call) => !call.includes('?games='));
  // The first call loses its response, which sets `mayBeSeated`. The second is refused and can't
  // look up `t1`, so it fails and leaves the seat alone. The third finds `t1` waiting, leaves it
  // and opens `t2`.
  expect(aboutSeats).toEqual([OPEN, OPEN, LOOK, OPEN, LOOK, LEAVE, OPEN]);
});
