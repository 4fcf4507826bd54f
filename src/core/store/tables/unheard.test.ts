/*
 * Checks how results and leaves that the service hasn't heard of are kept, told again and dropped,
 * through lost answers, refusals, restarts and a change of player. A test scripts the answers with
 * `fakeService`, drives the real store on fake timers, then compares the calls collected in `sent`
 * with the order it expects. An array of answers is used up call by call. The tests share one
 * store, `storeGuards` and `plainStore`, so the stored entries are removed and u1 is signed in
 * again before a test begins.
 */
import { plainStore } from '../../../platform/plainStore';
import * as playerWindow from '../../../platform/playerWindow';
import type { PhoneMatch } from '../../service/api';
import { openTable, signedIn } from '../../service/fakePlayer';
import { type FakeAnswer, fakeService, type SentRequest } from '../../service/fakeService';
import { setTokens } from '../../service/http';
import { useAppStore } from '../../store';
import { storeGuards } from '../storeGuards';
import { reportMatch } from './unheard';

jest.mock('../../../platform/secretStore');
jest.mock('../../service/leaveNotice');

const app = () => useAppStore.getState();
const RESULT = 'POST /v1/games/result';
const LEAVE = 'POST /v1/tables/t1/leave';
const ME = 'GET /v1/me';
/**
 * `gamesPlayed` is what `isCounted` compares: a number above the one noted before the first
 * telling means that the result has been counted.
 */
const ownRecord = (gamesPlayed: number, chips: number): FakeAnswer => ({
  json: { user: { id: 'u1', gamesPlayed, chips } },
});
const before = ownRecord(7, 10_000);
const paid: FakeAnswer = { json: { ok: true, chips: 14_000 } };
const left: FakeAnswer = { json: { chips: 14_000 } };
const won: PhoneMatch = {
  tableId: 't1',
  tableName: 'Masa',
  stake: 1000,
  result: 'win',
  durationSec: 60,
  rounds: 1,
  matchId: 'first',
};
const calls = (sent: SentRequest[]) => sent.map(({ call }) => call);
/**
 * Leaves out the reads of the player's record. `isCounted` makes one before it tells a result
 * without a `playId`, and a missing balance causes more, so they would blur how often something
 * was really sent.
 */
const changes = (sent: SentRequest[]) => calls(sent).filter((call) => call !== ME);
/**
 * The async variant lets promises settle between timers, so `pass(0)` is enough for a delivery
 * that waits for no pause.
 */
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

/** The app is gone and starts again; what it had stored is still there. */
function restart(): void {
  jest.clearAllTimers();
  // `deliverAll` restores with `??=`, so without this reset the stored entries would not be read
  // again after the restart.
  storeGuards.restored = null;
  signedIn({ id: 'u1', chips: 10_000 });
}

beforeEach(async () => {
  jest.useFakeTimers();
  // This has to come before `restart()`, whose sign-in would otherwise take up the entries of the
  // test before.
  await plainStore.remove('@pavra/partings_v1');
  restart();
  await pass(0);
});
afterEach(() => jest.useRealTimers());

test('a result that no network would take is told again until the service has counted it', async () => {
  // None of the first three answers counts as a word from the service, so the entry stays. The
  // record still shows 7 games, and the result goes out again after pauses of 2, 4 and 8 seconds:
  // the fourth attempt comes at 14 seconds, well within the 30.
  const sent = fakeService({ [ME]: before, [RESULT]: ['offline', { text: '<html>' }, { status: 403 }, paid] });
  const counted = reportMatch(useAppStore, 't1', won);
  await pass(30_000);
  await expect(counted).resolves.toMatchObject({ chips: 14_000 });
  expect(changes(sent)).toEqual([RESULT, RESULT, RESULT, RESULT]);
  expect(app().user.chips).toBe(14_000);
  await pass(60_000);
  expect(changes(sent)).toHaveLength(4);
});

test.each<[string, FakeAnswer]>([
  ['got lost', 'cut off'],
  ['came empty', {}],
  ['lacks the balance', { json: { ok: true } }],
])('a result whose answer %s is told once, and the balance is asked for', async (_how, answer) => {
  // The first look at the record notes 7 games. When the answer is cut off, the retry reads 8, and
  // 8 > 7 makes `tell` settle for `{ ok: true }` without a second POST. No balance comes with
  // that, so the 14,000 chips must come from the record.
  const sent = fakeService({ [ME]: [before, ownRecord(8, 14_000)], [RESULT]: answer });
  const counted = reportMatch(useAppStore, 't1', won);
  await pass(60_000);
  await expect(counted).resolves.toMatchObject({ ok: true });
  expect(changes(sent)).toEqual([RESULT]);
  expect(app().user).toMatchObject({ chips: 14_000, gamesPlayed: 8 });
});

test.each<[string, FakeAnswer]>([
  ['204', { status: 204 }],
  ['an empty record', { json: {} }],
  ['other fields only', { json: { table: null } }],
])('a result accepted with %s is sent once, even if the player’s record lags', async (_how, answer) => {
  // The record stays at 7 games here, so comparing it could never show that the match was counted.
  // The accepted answer alone has to clear the result.
  const sent = fakeService({ [ME]: before, [RESULT]: answer });
  const counted = reportMatch(useAppStore, 't1', won);
  await pass(60_000);
  await expect(counted).resolves.toMatchObject({ ok: true });
  expect(changes(sent)).toEqual([RESULT]);
});

test('where the service has named the match, it is told again and says what the match has brought', async () => {
  // `reportMatch` copies the `playId` from the game at the same table. With it `isCounted` returns
  // false at once, without reading the record, and a repeated telling gets the whole answer again.
  // That is why the calls are compared here with no ME left out.
  app().restoreLobby(openTable({ id: 't1', playId: 5, status: 'playing' }));
  const progress = { xp: { before: 0, after: 40, gain: 40 }, league: { gain: 5 } };
  const whole: FakeAnswer = { json: { ok: true, chips: 14_000, progress } };
  const sent = fakeService({ [RESULT]: ['cut off', whole] });
  const counted = reportMatch(useAppStore, 't1', won);
  await pass(4000);
  await expect(counted).resolves.toMatchObject({ progress });
  expect(calls(sent)).toEqual([RESULT, RESULT]);
});

test('so is a result over which the app was closed', async () => {
  fakeService({ [ME]: before, [RESULT]: 'cut off' });
  void reportMatch(useAppStore, 't1', won);
  await pass(100);
  // `gamesBefore` was stored as 7 in the first run. The second run reads 8 and drops the entry
  // without sending the result, although the service would have taken it.
  const sent = fakeService({ [ME]: ownRecord(8, 14_000), [RESULT]: paid, [LEAVE]: {} });
  restart();
  await pass(60_000);
  expect(changes(sent)).toEqual([]);
  expect(app().user.chips).toBe(14_000);
});

test('a seat that is given up without a balance in the answer is given up once', async () => {
  const sent = fakeService({ [ME]: ownRecord(7, 9000), [LEAVE]: {} });
  app().restoreLobby(openTable({ id: 't1' }));
  app().leaveGame();
  await pass(60_000);
  expect(changes(sent)).toEqual([LEAVE]);
  expect(app().user.chips).toBe(9000);
});

test('over a restart too, and the seat is given up only after that', async () => {
  fakeService({});
  void reportMatch(useAppStore, 't1', won);
  app().restoreLobby(openTable({ id: 't1' }));
  // `note` merges news about the same player and table into one entry. This result replaces the
  // one before it, and the leave below joins it, so the next run sends one RESULT and then one
  // LEAVE. `tell` clears the result first and keeps the entry for as long as it still holds a
  // leave.
  void reportMatch(useAppStore, 't1', won);
  app().leaveGame();
  await pass(100);

  const sent = fakeService({ [ME]: before, [RESULT]: paid, [LEAVE]: left });
  restart();
  await pass(0);
  expect(calls(sent)).toEqual([ME, RESULT, LEAVE]);
  expect(app().user.chips).toBe(14_000);
  await expect(plainStore.get('@pavra/partings_v1')).resolves.toBeNull();
});

test('the results that another window still shows keep their seat', async () => {
  app().restoreLobby(openTable({ id: 't1' }));
  const { game } = app();
  useAppStore.setState({ lobbyTable: null, game: { ...game!, phase: 'finished', matchOver: true } });
  await pass(100);
  // `atResults` isn't stored; `restore` works it out again by asking whether the table is open
  // elsewhere. While it is true the leave isn't due. Once the spy is gone, the next start sends
  // it.
  const asked = jest.spyOn(playerWindow, 'isShownElsewhere').mockResolvedValue(true);
  const sent = fakeService({ [LEAVE]: left });
  restart();
  await pass(0);
  expect(calls(sent)).toEqual([]);
  asked.mockRestore();
  restart();
  await pass(0);
  expect(calls(sent)).toEqual([LEAVE]);
});

test('a result that the service refuses is not told for ever, and the balance is the one that it knows', async () => {
  const sent = fakeService({
    [RESULT]: { status: 409, json: { error: 'no_match' } },
    [ME]: ownRecord(7, 0),
  });
  await expect(reportMatch(useAppStore, 't1', won)).resolves.toEqual({ ok: false, refused: true });
  await pass(0);
  expect(app().user.chips).toBe(0);
  await pass(60_000);
  // The first ME is the look before telling, the second fetches the balance after the refusal. A
  // refusal ends the entry, so the 60 seconds bring no further RESULT.
  expect(calls(sent)).toEqual([ME, RESULT, ME]);
});

test('whoever closes the app at the results has left the table when it starts again', async () => {
  const sent = fakeService({ [LEAVE]: left });
  app().restoreLobby(openTable({ id: 't1' }));
  // The store's subscriber reacts to `matchOver` turning true and stores a leave with `atResults`
  // set. It isn't due in this run, however long the player looks at the results.
  useAppStore.setState({ lobbyTable: null, game: { ...app().game!, phase: 'finished', matchOver: true } });
  await pass(60_000);
  expect(sent).toEqual([]);
  restart();
  await pass(0);
  expect(calls(sent)).toEqual([LEAVE]);
});

test('a match that goes on after an error is not left by the next start', async () => {
  const sent = fakeService({ [LEAVE]: left });
  app().restoreLobby(openTable({ id: 't1' }));
  const game = { ...app().game!, phase: 'playing' as const };
  useAppStore.setState({ lobbyTable: null, game: { ...game, phase: 'finished', matchOver: true } });
  // This needs an update of its own: the subscriber compares with the previous state, and only the
  // step from `matchOver` back to a running match calls `stayAt`, which drops the stored leave.
  useAppStore.setState({ game });
  await pass(0);
  restart();
  await pass(0);
  expect(sent).toEqual([]);
});

test('a seat that comes after its player has signed out goes back in their name', async () => {
  const sent = fakeService({ 'POST /v1/tables': { json: { table: { id: 't1' } }, afterMs: 500 }, [LEAVE]: left });
  setTokens({ access_token: 'eski' });
  const opening = app().createTable({ stake: 0, mode: 'TEK', rounds: 1 });
  await pass(100);
  app().logout();
  await pass(1000);
  await expect(opening).resolves.toMatchObject({ ok: false });
  // `seatTaker` took down the player and token before the request went out. The seat arrives at
  // 500 ms, after the logout at 100 ms, and is given back with that old token.
  expect(sent.at(-1)).toMatchObject({ call: LEAVE, headers: { Authorization: 'Bearer eski' } });
  expect(app()).toMatchObject({ lobbyTable: null, game: null });
});

test('what a signed-out player still has to say waits for their next sign-in once their token is refused', async () => {
  const refused: FakeAnswer = { status: 401, json: { error: 'unauthorized' } };
  const sent = fakeService({ [ME]: before, [LEAVE]: [refused, left], [RESULT]: ['offline', paid] });
  app().restoreLobby(openTable({ id: 't1' }));
  app().logout();
  await pass(60_000);
  // After the 401 the entry loses its token but stays. `deliverAll` passes over entries without a
  // token, so no retry is set and the pause falls back to 2 seconds.
  expect(calls(sent)).toEqual([LEAVE]);

  // The next player's result doesn't wait any longer for it.
  setTokens({ access_token: 'yeni' });
  app().applyRemoteUser({ id: 'u2', chips: 10_000 });
  const counted = reportMatch(useAppStore, 't2', { ...won, tableId: 't2' });
  // Just enough for the first retry. Had the refused leave kept failing, the pause would have
  // grown towards 30 seconds and held up this result too.
  await pass(2000);
  await expect(counted).resolves.toMatchObject({ chips: 14_000 });

  app().logout();
  setTokens({ access_token: 'taze' });
  app().applyRemoteUser({ id: 'u1', chips: 10_000 });
  await pass(0);
  expect(sent.at(-1)).toMatchObject({ call: LEAVE, headers: { Authorization: 'Bearer taze' } });
  expect(changes(sent)).toEqual([LEAVE, RESULT, RESULT, LEAVE]);
});

test('a seat that comes at the third attempt is not given up for the two before it', async () => {
  const JOIN = 'POST /v1/tables/t1/join';
  useAppStore.setState({ tables: [openTable({ id: 't1' })] });
  const sent = fakeService({ [JOIN]: ['cut off', 'cut off', {}] });
  for (const isOk of [false, false, true]) {
    const joined = app().joinTable('t1');
    await pass(100);
    await expect(joined).resolves.toMatchObject({ ok: isOk });
  }
  // Empties the array that the fake service goes on filling, so that only calls made after the
  // successful join are checked.
  sent.length = 0;
  await pass(60_000);
  expect(calls(sent)).toEqual([]);
  expect(app().lobbyTable?.id).toBe('t1');
});

test('a leave that is slow on its way does not stand in the way of the next table', async () => {
  const OPEN = 'POST /v1/tables';
  const seated: FakeAnswer = { status: 409, json: { error: 'already_seated:t1' } };
  fakeService({
    [LEAVE]: { json: { chips: 1000 }, afterMs: 6000 },
    [OPEN]: [seated, { json: { table: { id: 't2' } } }],
  });
  app().restoreLobby(openTable({ id: 't1' }));
  app().leaveGame();
  const opened = app().createTable({ stake: 0, mode: 'TEK', rounds: 1 });
  // `settleLeave` gives up waiting at 4 seconds and the table is asked for. The refusal names t1,
  // which is still being left, so `askForSeat` waits once more; the leave arrives at 6 seconds and
  // the second request gets t2.
  await pass(7000);
  await expect(opened).resolves.toEqual({ ok: true, id: 't2' });
});

test('a player who sits down again while their leave is still in flight asks for a new seat once it has arrived', async () => {
  const JOIN = 'POST /v1/tables/t1/join';
  const seated: FakeAnswer = { status: 409, json: { error: 'already_seated:t1' } };
  const sent = fakeService({ [LEAVE]: { json: { chips: 1000 }, afterMs: 6000 }, [JOIN]: [seated, { json: {} }] });
  app().restoreLobby(openTable({ id: 't1' }));
  app().leaveGame();
  useAppStore.setState({ tables: [openTable({ id: 't1' })] });
  const joined = app().joinTable('t1');
  await pass(7000);
  await expect(joined).resolves.toEqual({ ok: true });
  // A refusal that names the very table asked for can mean that the player has their seat. Here
  // that seat ends when the leave arrives, so a second JOIN must follow.
  expect(changes(sent)).toEqual([LEAVE, JOIN, JOIN]);
});

test('a seat whose answer was lost does not keep its player from the next table', async () => {
  const OPEN = 'POST /v1/tables';
  const LOOK = 'GET /v1/tables/t1';
  const waiting: FakeAnswer = { json: { table: { id: 't1', status: 'waiting' } } };
  const seated: FakeAnswer = { status: 409, json: { error: 'already_seated:t1' } };
  const sent = fakeService({
    [OPEN]: ['cut off', seated, seated, { json: { table: { id: 't2' } } }],
    [LOOK]: ['offline', waiting],
    [LEAVE]: left,
  });
  const request = { stake: 0, mode: 'TEK', rounds: 1 } as const;
  for (const _lost of ['the seat', 'the look at it']) {
    await expect(app().createTable(request)).resolves.toMatchObject({ ok: false });
  }
  await expect(app().createTable(request)).resolves.toEqual({ ok: true, id: 't2' });
  const aboutSeats = calls(sent).filter((call) => !call.includes('?games='));
  // The first attempt is the lone OPEN, whose lost answer sets `mayBeSeated`. The second is
  // refused and its look at t1 fails, so nothing is left yet. The third finds t1 still waiting,
  // leaves it and opens t2. A table with a running match would not be left this way.
  expect(aboutSeats).toEqual([OPEN, OPEN, LOOK, OPEN, LOOK, LEAVE, OPEN]);
});
