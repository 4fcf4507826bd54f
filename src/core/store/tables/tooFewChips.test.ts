/*
 * Checks which alert `explainTooFewChips` shows to players whose chips don't cover a stake. Each
 * test installs the fake service's answers, signs a player in to the shared app store, runs the
 * function on that store and reads the alerts that a spy has recorded. The expected advice depends
 * on the daily reward, the wheel, the stake and whether the player is a guest.
 */
import { AppAlert } from '../../alert';
import { dateKey } from '../../dailyStreak';
import { fakeSignIn } from '../../service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../../service/fakeService';
import { useAppStore } from '../../store';
import { explainTooFewChips } from './tooFewChips';

jest.mock('../../../platform/secretStore');

const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});
const ME = 'GET /v1/me';
const WHEEL = 'GET /v1/wheel/status';
const free = { [WHEEL]: { json: { spunToday: false } } };
/**
 * Slow enough that the alert is expected to appear without the wheel's line, although the spin is
 * still free.
 */
const slow = { [WHEEL]: { json: { spunToday: false }, afterMs: 1200 } };
const spun = { [WHEEL]: { json: { spunToday: true } } };

function sitBefore(chips: number, isGuest: boolean, claimedToday = false) {
  // Drops the alerts of earlier cases but keeps the empty implementation, so `calls[0]` belongs to
  // the current case.
  alerts.mockClear();
  fakeSignIn({ id: 'u1', chips, isGuest });
  useAppStore.setState({ dailyStreak: Number(claimedToday), lastClaimDate: claimedToday ? dateKey() : '' });
}

const short = 'Çipin bu masa ücreti için yetmiyor.';
const ready = 'Bugünkü 10.000 çiplik ödülün hazır.';
const wheel = "Oyna'daki Şanslı Çark bugün ücretsiz.";
const tomorrow = 'Yarınki ödülün 15.000 çip.';

// Columns: player, guest, reward claimed, stake, service answers, expected lines, last button's
// text. Everyone has 40 chips, so the reward of 10,000 just covers a stake of 10,040 and falls one
// chip short of 10,041. At 100,000, even tomorrow's 15,000 wouldn't be enough, so no hint is
// expected.
test.each<[string, boolean, boolean, number, Record<string, FakeAnswer>, string[], string?]>([
  ['a guest whose reward is ready', true, false, 1000, free, [short, ready], 'Ödülü al'],
  ['a member whose reward is ready', false, false, 10_040, free, [short, ready], 'Ödülü al'],
  ['a member whose reward is too small', false, false, 10_041, free, [short], 'Çip al'],
  ['a guest whose reward is too small', true, false, 25_000, free, [short], undefined],
  ['a member who has claimed the reward', false, true, 1000, free, [short, wheel, tomorrow], 'Çip al'],
  ['a guest who has claimed the reward', true, true, 1000, free, [short, wheel, tomorrow], undefined],
  ['a guest who has also spun the wheel', true, true, 1000, spun, [short, tomorrow], undefined],
  ['a guest on a slow connection', true, true, 1000, slow, [short, tomorrow], undefined],
  ['a guest at an expensive table', true, true, 100_000, free, [short], undefined],
])('tells %s how to get enough chips', async (_who, isGuest, isClaimed, stake, service, lines, buttonText) => {
  installFakeService(service);
  sitBefore(40, isGuest, isClaimed);
  await explainTooFewChips(useAppStore, stake);
  const [[title, text, buttons]] = alerts.mock.calls;
  expect([title, text, buttons?.at(-1)?.text]).toEqual(['Çip yetmiyor', lines.join('\n'), buttonText]);
});

// The advice to lower the fee is expected only for a stake above the lowest one: 2000 has room to
// go down, 500 doesn't.
test.each([
  [2000, [short, 'Ücreti düşür.', ready]],
  [500, [short, ready]],
])('if the lowest fee is 500, a stake of %d shows %j', async (stake, lines) => {
  installFakeService(spun);
  sitBefore(0, true);
  await explainTooFewChips(useAppStore, stake, { lowest: 500 });
  expect(alerts.mock.calls[0][1]).toBe(lines.join('\n'));
});

test.each([
  ['has signed out', () => fakeSignIn({ id: 'u2' })],
  ['is in a match', () => useAppStore.setState({ game: { phase: 'playing', players: [] } as never })],
])('shows nothing if the player %s by the time the response arrives', async (_what, change) => {
  installFakeService({ [WHEEL]: { json: {}, afterMs: 20 } });
  sitBefore(0, true);
  // Not awaited yet, so that `change` runs while the wheel's answer is still 20 ms away.
  const telling = explainTooFewChips(useAppStore, 500);
  change();
  await telling;
  expect(alerts).not.toHaveBeenCalled();
  // The store outlives the test, so the match must not carry over into the next one.
  useAppStore.setState({ game: null });
});

test('tells a player who got chips on another phone to try again', async () => {
  // The store still says 40 chips while the service reports 5000, which covers the stake of 1000.
  installFakeService({ [ME]: { json: { user: { id: 'u1', chips: 5000 } } } });
  sitBefore(40, false);
  await explainTooFewChips(useAppStore, 1000);
  expect(alerts.mock.calls.map(([title]) => title)).toEqual(['Çiplerin geldi']);
  expect(useAppStore.getState().user.chips).toBe(5000);
});
