import { AppAlert } from '../../alert';
import { dateKey } from '../../dailyStreak';
import { signedIn } from '../../service/fakePlayer';
import { type FakeAnswer, fakeService } from '../../service/fakeService';
import { useAppStore } from '../../store';
import { tellTooFewChips } from './tooFewChips';

jest.mock('../../../platform/secretStore');

const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});
const ME = 'GET /v1/me';
const WHEEL = 'GET /v1/wheel/status';
const free = { [WHEEL]: { json: { spunToday: false } } };
const slow = { [WHEEL]: { json: { spunToday: false }, afterMs: 1200 } };
const spun = { [WHEEL]: { json: { spunToday: true } } };

function sitBefore(chips: number, isGuest: boolean, claimedToday = false) {
  alerts.mockClear();
  signedIn({ id: 'u1', chips, isGuest });
  useAppStore.setState({ dailyStreak: Number(claimedToday), lastClaimDate: claimedToday ? dateKey() : '' });
}

const short = 'Çipin bu masa ücreti için yetmiyor.';
const ready = 'Bugünkü 10.000 çiplik ödülün hazır.';
const wheel = "Oyna'daki Şanslı Çark bugün ücretsiz.";
const tomorrow = 'Yarınki ödülün 15.000 çip.';

test.each<[string, boolean, boolean, number, Record<string, FakeAnswer>, string[], string?]>([
  ['a guest whose reward is ready', true, false, 1000, free, [short, ready], 'Ödülü al'],
  ['a member whose reward is ready', false, false, 10_040, free, [short, ready], 'Ödülü al'],
  ['a member for whom it is too little', false, false, 10_041, free, [short], 'Çip al'],
  ['a guest for whom it is too little', true, false, 25_000, free, [short], undefined],
  ['a member who has taken it', false, true, 1000, free, [short, wheel, tomorrow], 'Çip al'],
  ['a guest who has taken it', true, true, 1000, free, [short, wheel, tomorrow], undefined],
  ['a guest who has turned the wheel, too', true, true, 1000, spun, [short, tomorrow], undefined],
  ['a guest whose line is slow', true, true, 1000, slow, [short, tomorrow], undefined],
  ['a guest before a dear table', true, true, 100_000, free, [short], undefined],
])('%s hears of what would be enough', async (_who, isGuest, isClaimed, stake, service, words, way) => {
  fakeService(service);
  sitBefore(40, isGuest, isClaimed);
  await tellTooFewChips(useAppStore, stake);
  const [[title, text, buttons]] = alerts.mock.calls;
  expect([title, text, buttons?.at(-1)?.text]).toEqual(['Çip yetmiyor', words.join('\n'), way]);
});

test.each([
  [2000, [short, 'Ücreti düşür.', ready]],
  [500, [short, ready]],
])('whoever could choose 500 instead of %d reads %j', async (stake, words) => {
  fakeService(spun);
  sitBefore(0, true);
  await tellTooFewChips(useAppStore, stake, { lowest: 500 });
  expect(alerts.mock.calls[0][1]).toBe(words.join('\n'));
});

test.each([
  ['has signed out', () => signedIn({ id: 'u2' })],
  ['plays', () => useAppStore.setState({ game: { phase: 'playing', players: [] } as never })],
])('whoever %s by the time of the answer reads nothing', async (_what, change) => {
  fakeService({ [WHEEL]: { json: {}, afterMs: 20 } });
  sitBefore(0, true);
  const telling = tellTooFewChips(useAppStore, 500);
  change();
  await telling;
  expect(alerts).not.toHaveBeenCalled();
  useAppStore.setState({ game: null });
});

test('whoever has got chips on another phone is sent to the door again', async () => {
  fakeService({ [ME]: { json: { user: { id: 'u1', chips: 5000 } } } });
  sitBefore(40, false);
  await tellTooFewChips(useAppStore, 1000);
  expect(alerts.mock.calls.map(([title]) => title)).toEqual(['Çiplerin geldi']);
  expect(useAppStore.getState().user.chips).toBe(5000);
});
