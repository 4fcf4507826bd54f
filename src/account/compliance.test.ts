/*
 * Runs the checks and submissions of the age gate against faked service answers, then reads the
 * outcome from the `useCompliance` store, the returned result or the saved lock. The tests share
 * that store, the phone's storage and the noted service time, so all three are set up again before
 * each test. The date tests at the end pass a fixed day instead, so their results don't depend on
 * when they run.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';
import { type FakeAnswer, installFakeService } from '../core/service/fakeService';
import { ApiFailure } from '../core/service/refusal';
import { noteServiceTime } from '../core/service/serviceTime';
import { unencryptedStore } from '../platform/unencryptedStore';
import {
  ageOn,
  getInstallId,
  loadAgeLock,
  lockFromError,
  refreshCompliance,
  submitCompliance,
  toIsoDate,
  useCompliance,
} from './compliance';

jest.mock('../platform/secretStore');

const NOTHING_DUE = { ageRequired: false, consentRequired: false, termsVersion: '3' };
const AGE_DUE = { ageRequired: true, consentRequired: true, termsVersion: '3' };
/**
 * The app just sends this birth date. The faked answer decides whether it counts as under age, so
 * the same values serve for success, refusal and lock.
 */
const consents = { birthDate: '2012-01-01', adult: true, terms: true };
const inAnHour = () => new Date(Date.now() + 3_600_000);

/** Checks the players one after the other. Each request is sent before the next check begins. */
async function check(answers: Record<string, FakeAnswer>) {
  const call = `GET /v1/me/compliance?deviceId=${await getInstallId()}`;
  const sent = installFakeService({ [call]: Object.values(answers) });
  const checks: Promise<boolean>[] = [];
  for (const player of Object.keys(answers)) {
    checks.push(refreshCompliance(player));
    // `refreshCompliance` reads the storage before it sends. If the next check began during that
    // time, `latestUserId` would change and the earlier check would return without a request.
    while (sent.length < checks.length) await new Promise((resolve) => setTimeout(resolve, 1));
  }
  await Promise.all(checks);
}

beforeEach(async () => {
  useCompliance.setState(useCompliance.getInitialState(), true);
  // This doesn't change the install id, because `getInstallId` keeps it in memory after the first
  // call.
  await AsyncStorage.clear();
  noteServiceTime(new Date().toISOString());
});

test("a slow response for the previous player doesn't open the gate for the next one", async () => {
  await check({ ayse: { json: NOTHING_DUE, afterMs: 40 }, mehmet: { json: AGE_DUE } });
  expect(useCompliance.getState()).toMatchObject({ checkedFor: 'mehmet', ageRequired: true });
});

// The first failure finds no status for ayse and opens the gate. The second one finds `checkedFor`
// already set to ayse, so it leaves `ageRequired` at true.
test('while the service is unreachable, a new player gets in, and a player who was checked before keeps the same gate', async () => {
  await check({ ayse: 'offline' });
  expect(useCompliance.getState()).toMatchObject({ checkedFor: 'ayse', ageRequired: false });
  await check({ ayse: { json: AGE_DUE } });
  await check({ ayse: 'offline' });
  expect(useCompliance.getState()).toMatchObject({ checkedFor: 'ayse', ageRequired: true });
});

test("a response to an older check doesn't close the gate that the player has just passed", async () => {
  installFakeService({
    [`GET /v1/me/compliance?deviceId=${await getInstallId()}`]: { json: AGE_DUE, afterMs: 20 },
    'POST /v1/me/compliance': { json: NOTHING_DUE },
  });
  const checking = refreshCompliance('ayse');
  // Lets the check ask first, so that its answer after 20 ms is the outdated one. Both requests
  // are about ayse, so `latestUserId` can't tell them apart and the response guard has to.
  await new Promise((resolve) => setTimeout(resolve, 5));
  await submitCompliance('ayse', consents);
  await checking;
  expect(useCompliance.getState()).toMatchObject({ checkedFor: 'ayse', ageRequired: false });
});

test.each<[string, FakeAnswer]>([
  ['the response about it was lost', 'cut off'],
  ['refuses another one', { status: 409, json: { error: 'birth_date_locked' } }],
])('opens the gate if the service already has a birth date and %s', async (_fate, answer) => {
  // Closes the gate first. Otherwise `ageRequired` would be false at the end even if nothing had
  // opened it.
  await check({ ayse: { json: AGE_DUE } });
  installFakeService({
    'POST /v1/me/compliance': answer,
    [`GET /v1/me/compliance?deviceId=${await getInstallId()}`]: { json: NOTHING_DUE },
  });
  await expect(submitCompliance('ayse', consents)).resolves.toEqual({ ok: true });
  expect(useCompliance.getState().ageRequired).toBe(false);
});

test('an under-age birth date locks the phone, even after a restart', async () => {
  const end = inAnHour();
  installFakeService({
    'POST /v1/me/compliance': {
      status: 403,
      json: { error: `underage_locked:${end.toISOString()}`, code: 'underage' },
    },
  });
  await expect(submitCompliance('ayse', consents)).resolves.toEqual({ ok: false, underage: true, until: +end });
  // Imitates the restart: the lock is gone from memory and can come back only from the storage.
  useCompliance.setState({ lockedUntil: 0 });
  await loadAgeLock();
  expect(useCompliance.getState().lockedUntil).toBe(+end);
});

test('an expired lock is removed', async () => {
  await unencryptedStore.set('@pavra/age_lock_until_v1', String(Date.now() - 1));
  await loadAgeLock();
  expect(useCompliance.getState().lockedUntil).toBe(0);
  await expect(unencryptedStore.get('@pavra/age_lock_until_v1')).resolves.toBeNull();
});

test("a lock lasts at most a day, whatever the phone's clock says", async () => {
  const DAY = 86_400_000;
  const end = Date.now() + DAY;
  // Puts `Date.now()` 31 days ahead, while `new Date()` still gives the real time. By the phone's
  // clock, `end` would be 30 days past and the lock would fall back to a full day from then. By
  // the service's clock, it is still ahead and is returned unchanged.
  const clock = jest.spyOn(Date, 'now').mockReturnValue(end + 30 * DAY);
  noteServiceTime(new Date().toUTCString());
  expect(lockFromError(new ApiFailure(403, { error: `underage_locked:${new Date(end).toISOString()}` }))).toBe(end);
  clock.mockRestore();
  // The service time was last noted under the shifted clock, so note it again under the real one.
  noteServiceTime(new Date().toUTCString());

  await unencryptedStore.set('@pavra/age_lock_until_v1', String(end + 30 * DAY));
  await loadAgeLock();
  expect(Math.abs(useCompliance.getState().lockedUntil - end)).toBeLessThan(5000);
  // The shortened lock is saved, so the next start doesn't extend it.
  await expect(unencryptedStore.get('@pavra/age_lock_until_v1')).resolves.toBe(
    `${useCompliance.getState().lockedUntil}`,
  );
});

test('an under-age response without a time in the future locks the phone for a day', () => {
  const day = Date.now() + 86_400_000;
  // The first text has no time, which parses to NaN, and the second has a past one. Neither is
  // greater than the service time, so both get the one-day fallback.
  for (const payload of [{ error: 'underage' }, { error: 'underage_locked:2020-01-01T00:00:00Z' }]) {
    expect(Math.abs((lockFromError(new ApiFailure(403, payload)) ?? 0) - day)).toBeLessThan(1000);
  }
  expect(lockFromError(new ApiFailure(400, { error: 'birth_date_invalid' }))).toBeNull();
});

test.each<[FakeAnswer, string]>([
  [{ status: 400, json: { error: 'birth_date_invalid' } }, 'Doğum tarihini kontrol et.'],
  [{ status: 409, json: { error: 'birth_date_locked' } }, 'Doğum tarihi değiştirilemez. Destekle iletişime geç.'],
  [{ status: 500 }, 'Kaydedilemedi. Tekrar dene.'],
  ['offline', 'İnternet bağlantısı yok.'],
])('explains %j as "%s"', async (failure, error) => {
  // The status request has no answer here, so the check after a locked date or a lost connection
  // fails too, and the original error is reported.
  installFakeService({ 'POST /v1/me/compliance': failure });
  await expect(submitCompliance('ayse', consents)).resolves.toEqual({ ok: false, error });
});

test.each([
  ['29', '02', '2024', '2024-02-29'],
  ['29', '02', '2023', null],
  ['31', '4', '2000', null],
  ['1', '1', '1899', null],
  ['1', '13', '1990', null],
  ['1', '1', '199', null],
  ['9', '5', '2025', '2025-05-09'],
  ['10', '5', '2025', null],
])('parses %s.%s.%s as %s', (day, month, year, iso) => {
  // Today is 9 May 2025, which is still accepted, while 10 May is in the future. 29.02.2023 rolls
  // over to 1 March, so its month no longer matches and the result is null.
  expect(toIsoDate(day, month, year, new Date(2025, 4, 9))).toBe(iso);
});

test('the age increases on the birthday', () => {
  expect([9, 10].map((day) => ageOn('2000-05-10', new Date(2018, 4, day)))).toEqual([17, 18]);
});
