/*
 * Checks how a settled match changes the player's record. The tests never call the receiver
 * themselves: they sign a player in, write `end` and `result` into the game session, and read the
 * user from the app store, which subscribes to that session. The subscription runs synchronously,
 * so only the test that reloads the balance has to wait.
 */
import type { EarnedProgress } from '../../progression';
import { fakeSignIn } from '../../service/fakePlayer';
import { installFakeService } from '../../service/fakeService';
import { initialGameSession, useGameSession } from '../../service/gameSession';
import type { MatchEndRecord, MatchResultRecord } from '../../service/onlineConnection';
import { useAppStore } from '../../store';

const progress = {
  xp: { levelAfter: 4, gain: 50, after: 650 },
  league: { after: 310, rankAfter: 'GUMUS' },
} as EarnedProgress;
const result: MatchResultRecord = { ok: true, progress, table: { payout: 2000 }, chips: 12_000 };
const gains = { level: 4, xp: 650, leaguePoints: 310, rank: 'GUMUS' };

test.each<[string, MatchEndRecord, Partial<MatchResultRecord>, object]>([
  ['a win', { outcome: 'win' }, {}, { ...gains, chips: 12_000, gamesPlayed: 8, wins: 3 }],
  ['a defeat', { outcome: 'lose' }, { chips: 9000 }, { ...gains, chips: 9000, gamesPlayed: 8, wins: 2 }],
  ['a match that was not counted', { outcome: 'win' }, { ok: false }, { chips: 12_000, gamesPlayed: 7, level: 3 }],
  ['a result without a balance', { outcome: 'draw' }, { chips: null }, { ...gains, chips: 10_000, gamesPlayed: 8 }],
])("applies %s to the player's record once", (_name, end, changes, expected) => {
  fakeSignIn({ id: 'u1', chips: 10_000, level: 3, xp: 600, gamesPlayed: 7, wins: 2 });
  useGameSession.setState({ ...initialGameSession(), active: true, end });
  useGameSession.setState({ result: { ...result, ...changes } });
  // An unrelated update with the same `result` object must not count the match again, so
  // `gamesPlayed` stops at 8.
  useGameSession.setState({ status: 'live' });
  expect(useAppStore.getState().user).toMatchObject(expected);
});

test("doesn't count a match that the player's record already includes", () => {
  fakeSignIn({ id: 'u1', ...gains, chips: 12_000, gamesPlayed: 8, wins: 3 });
  const { user } = useAppStore.getState();
  useGameSession.setState({ ...initialGameSession(), active: true, end: { outcome: 'win' }, result });
  expect(useAppStore.getState().user).toEqual(user);
});

test('keeps chips that were bought while the result was in flight', async () => {
  // With the payout of 2000, the app expects 1,012,000 chips, but the result says 12,000. This
  // mismatch makes it load the balance from the service.
  fakeSignIn({ id: 'u1', chips: 1_010_000 });
  installFakeService({ 'GET /v1/me': { json: { user: { id: 'u1', chips: 1_012_000 } } } });
  // The copy matters: the receiver compares results by identity and would skip the object that the
  // test before left in the session.
  useGameSession.setState({ ...initialGameSession(), active: true, end: { outcome: 'win' }, result: { ...result } });
  await new Promise((resolve) => setTimeout(resolve, 0));
  expect(useAppStore.getState().user.chips).toBe(1_012_000);
});
