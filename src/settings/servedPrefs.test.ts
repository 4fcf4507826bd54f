/*
 * Drives savePrivacyPref against a spied api.updateMe whose replies the tests release by hand, so
 * a test can act while a save is still under way. It then compares the requests sent, the stored
 * preference and the alert.
 */
import { AppAlert, currentAlert, mountAlertHost } from '../core/alert';
import { api } from '../core/service/api';
import { setTokens } from '../core/service/http';
import { saveAppPrefs } from '../core/store/prefs';
import { savePrivacyPref } from './servedPrefs';

/**
 * Saving an empty change alters nothing, and its result carries the current preferences.
 */
const hidesAge = async () => (await saveAppPrefs({})).hideAge;

/** A service that answers when it is told to. */
function slowService() {
  const sent: unknown[] = [];
  // Belongs to the latest request. The returned function looks it up on every call, so it also
  // reaches requests made later.
  let answer = (_answer: object | null) => {};
  jest.spyOn(api, 'updateMe').mockImplementation((change) => {
    sent.push(change);
    return new Promise((resolve, reject) => {
      answer = (given) => (given ? resolve(given) : reject(new Error('offline')));
    });
  });
  return { sent, answer: (given: object | null) => answer(given) };
}

beforeEach(async () => {
  mountAlertHost();
  setTokens({ access_token: 'simdi' });
  await saveAppPrefs({ hideAge: false });
});

test('whoever changes their mind while a switch is being saved gets what they chose last', async () => {
  const { sent, answer } = slowService();
  const saving = savePrivacyPref('hideAge', true);
  await savePrivacyPref('hideAge', false);
  answer({ user: {} });
  // Gives the loop a turn to send its second request. Otherwise the next answer would go to the
  // settled first promise, and `saving` would never finish.
  await new Promise(setImmediate);
  expect(sent).toEqual([{ hideAge: true }, { hideAge: false }]);
  answer({ user: {} });
  await saving;
  expect([sent.length, await hidesAge()]).toEqual([2, false]);
});

test.each([
  ['no answer', null],
  ['a page of the network in between', {}],
])('a switch goes back to what the service has after %s', async (_what, given) => {
  const { answer } = slowService();
  const saving = savePrivacyPref('hideAge', true);
  expect(await hidesAge()).toBe(true);
  // Null rejects the request, while {} resolves without a user, which savePrivacyPref turns into
  // an error. Either way `served` is still !on, here false.
  answer(given);
  await saving;
  expect(await hidesAge()).toBe(false);
  expect(currentAlert()?.title).toBe('Gizlilik');
});

test('a switch whose answer got lost shows what the service has', async () => {
  const { answer } = slowService();
  const alert = jest.spyOn(AppAlert, 'alert').mockClear();
  // The request fails, but the record read afterwards matches the choice, so no alert is due.
  jest.spyOn(api, 'me').mockResolvedValueOnce({ user: { hideAge: true } });
  const saving = savePrivacyPref('hideAge', true);
  await hidesAge();
  answer(null);
  await saving;
  expect([await hidesAge(), alert.mock.calls]).toEqual([true, []]);
});
