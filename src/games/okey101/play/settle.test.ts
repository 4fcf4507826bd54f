/*
 * Drives the settlement of finished 101 matches through the app store, with a fake service that
 * records the requests. Each test puts game records into the store, and the store subscription in
 * `settle.ts` reacts to every change. The tests then check the reports sent, the player's chips
 * and counts, and the gains kept in `useLastMatchSettlement`. Fake timers control both the clock
 * that durations are measured with and the wait for gains.
 */
import type { EarnedProgress } from '../../../core/progression';
import { fakeSignIn } from '../../../core/service/fakePlayer';
import { installFakeService, type SentServiceRequest } from '../../../core/service/fakeService';
import type { MatchResultRecord } from '../../../core/service/onlineConnection';
import { useAppStore } from '../../../core/store';
import type { GameRecord } from './record';
import { useLastMatchSettlement } from './settle';
import { testGameOnMyTurn } from './testTable';

const CALL = 'POST /v1/games/result';
const progress = { xp: { levelAfter: 4, after: 650 }, league: { after: 310, rankAfter: 'GUMUS' } } as EarnedProgress;
const table = { stake: 100, pot: 400, payout: 400 };

let sent: SentServiceRequest[];
const reports = () => sent.filter(({ call }) => call === CALL).map(({ body }) => body);
/**
 * Every call stores a new game object, so the subscription runs again even if the values are the
 * same. Advancing by 0 ms lets the fake service's answer arrive before the test goes on.
 */
const show = async (game: Partial<GameRecord>) => {
  useAppStore.setState({ game: testGameOnMyTurn('r5', { tableId: 'm1', tableName: 'Deneme', ...game }) });
  await jest.advanceTimersByTimeAsync(0);
};
const user = () => useAppStore.getState().user;
const over = { phase: 'finished', round: 3, winnerId: 'me', matchOver: true } as const;

// The settlement store outlives a single test. Without the reset, a key left by an earlier test
// could count as already settled and suppress a report.
beforeEach(() => {
  jest.useFakeTimers();
  sent = installFakeService({
    'GET /v1/me': { json: { user: { id: 'ben', gamesPlayed: 7 } } },
    [CALL]: { json: { ok: true, chips: 10_400, progress, table } },
  });
  fakeSignIn({ id: 'ben', chips: 10_000, gamesPlayed: 7, wins: 2 });
  useAppStore.setState({ online: null });
  useLastMatchSettlement.setState({ key: '', settled: false, gains: null });
});

test('reports a match on this phone once, with the time since its first hand', async () => {
  const startedAt = Date.now();
  await show({ round: 1, startedAt });
  jest.setSystemTime(startedAt + 60_000);
  // The new hand has its own `startedAt`, but the table is the same and the round isn't 1, so the
  // start remembered from round 1 stays. The match ends 90 seconds after that start, which gives
  // `durationSec: 90`. Counting from the last hand would give 30.
  await show({ round: 3, startedAt: startedAt + 60_000 });
  jest.setSystemTime(startedAt + 90_000);
  const end = { ...over, startedAt: startedAt + 60_000 };
  await show(end);
  await show(end);
  await show(end);
  const report = { tableName: 'Deneme', stake: 100, result: 'draw', durationSec: 90, rounds: 3, tableId: 'm1' };
  expect(reports()).toEqual([{ ...report, matchId: `m1|${startedAt + 60_000}` }]);
  expect(user()).toMatchObject({ chips: 10_400, gamesPlayed: 8, level: 4 });
  expect(useLastMatchSettlement.getState().gains).toEqual({ data: progress, table });

  // A new `startedAt` makes a new key at the same table, so this counts as another match and is
  // reported too.
  await show({ ...over, round: 1, maxRounds: 1, startedAt: startedAt + 95_000 });
  expect(reports()).toHaveLength(2);
});

test('reports a draw for a player below a tie for first place, which refunds the stake', async () => {
  // The lowest score leads, so seats 1 and 2 tie at 80. The player in seat 0 is last with 300 and
  // still gets a draw.
  const players = testGameOnMyTurn('r5').players.map((player, seat) => ({
    ...player,
    score: [300, 80, 80, 120][seat],
  }));
  await show({ ...over, maxRounds: 3, players, startedAt: 7 });
  expect(reports()).toEqual([expect.objectContaining({ result: 'draw' })]);
});

test("doesn't report hands before the last one, nor the id of a table that only this phone knows", async () => {
  await show({ phase: 'finished', round: 1, matchOver: false });
  expect(reports()).toEqual([]);
  // The report leaves out `tableId` for such a table, though `matchId` still starts with it.
  await show({ ...over, tableId: 't-new-1' });
  expect(reports()).toEqual([expect.not.objectContaining({ tableId: 't-new-1' })]);
});

test('stops waiting for gains after a failed report', async () => {
  sent = installFakeService({ [CALL]: 'offline' });
  await show({ ...over, startedAt: 5 });
  await jest.advanceTimersByTimeAsync(60_000);
  // The key is already settled, so showing the match again neither sends a second report nor
  // restarts the wait for gains.
  await show({ ...over, startedAt: 5 });
  expect(useLastMatchSettlement.getState().gains).toBeNull();
  expect(user()).toMatchObject({ chips: 10_000, gamesPlayed: 7 });
});

test('counts the result of a match on the service once, even if it arrives late', async () => {
  await show({ ...over, online: true, startedAt: 9 });
  expect(useLastMatchSettlement.getState().gains).toEqual({ data: null });
  // When the wait runs out, only `gains` is cleared. The match stays unsettled, so the late result
  // below can still be applied.
  await jest.advanceTimersByTimeAsync(25_000);
  expect(useLastMatchSettlement.getState().gains).toBeNull();

  const result: MatchResultRecord = { ok: true, progress, table, chips: 10_400 };
  const online = { tableId: 'm1', status: 'live', end: { outcome: 'win' }, result } as const;
  useAppStore.setState({ online });
  expect(user()).toMatchObject({ chips: 10_400, gamesPlayed: 8, wins: 3 });
  // Spending 400 chips makes a second payout visible: it would bring the balance back to 10,400.
  useAppStore.getState().addChips(-400);
  // The copied result is a different object, so it passes the subscription's check for changes.
  // Only the settled key keeps it from being counted again.
  useAppStore.setState({ online: { ...online, result: { ...result } } });
  await show({ ...over, online: true, startedAt: 9 });
  expect(user()).toMatchObject({ chips: 10_000, gamesPlayed: 8, wins: 3 });
  expect(reports()).toEqual([]);
});
