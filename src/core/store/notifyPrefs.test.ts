/*
 * Plays one followNotif switch through a lost connection, a change of player and a recovered
 * service, checking both the value on the phone and what is posted. Each look swaps in a new set
 * of fake answers, runs the poll once and returns the posted bodies. The steps build on each
 * other: the choice left waiting at the start is delivered only near the end.
 */
import { signedIn } from '../service/fakePlayer';
import { type FakeAnswer, fakeService } from '../service/fakeService';
import { followOtherPhones } from '../start/otherPhones';
import { useAppStore } from '../store';
import { saveNotifyPref } from './notifyPrefs';

jest.mock('../../platform/secretStore');

const ASK = 'GET /v1/me/notify-prefs';
const TELL = 'POST /v1/me/notify-prefs';
const settled = () => new Promise((resolve) => setTimeout(resolve, 20));
const isOn = () => useAppStore.getState().prefs.followNotif;

/** What the app asks for again and again while it runs. */
async function look(answers: Record<string, FakeAnswer>) {
  // The given answers are spread last, so a step can replace the default u1 account with its own.
  const sent = fakeService({ 'GET /v1/me': { json: { user: { id: 'u1' } } }, ...answers });
  await followOtherPhones(useAppStore);
  await settled();
  return sent.filter(({ call }) => call === TELL).map(({ body }) => body);
}

test('a switch that was turned without a line stays as it is, and the service hears of it once the line is back', async () => {
  signedIn({ id: 'u1' });
  fakeService({});
  // Each tap replaces the waiting entry for the same player and switch, so false, true, false
  // leaves a single entry with false.
  for (const on of [false, true, false]) saveNotifyPref('followNotif', on);
  await settled();

  const old = { json: { followNotif: true } };
  await look({ [ASK]: old });
  expect(isOn()).toBe(false);

  // Another player of the phone has switches of their own.
  signedIn({ id: 'u2' });
  // The waiting entry carries the id u1, so nothing is posted for u2, and the service's true
  // applies.
  expect(await look({ 'GET /v1/me': { json: { user: { id: 'u2' } } }, [ASK]: old, [TELL]: {} })).toEqual([]);
  expect(isOn()).toBe(true);

  signedIn({ id: 'u1' });
  const now = { json: { followNotif: false } };
  expect(await look({ [ASK]: now, [TELL]: {} })).toEqual([{ followNotif: false }]);
  // A successful post removes the entry, so a second look has nothing left to send.
  expect(await look({ [ASK]: now, [TELL]: {} })).toEqual([]);
  expect(isOn()).toBe(false);
});
