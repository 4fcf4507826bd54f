/*
 * Checks that a player's switches survive lost connections, restarts and a change of player on the
 * same phone. The tests before the `describe` block run `syncFromOtherPhones` against faked
 * answers, then compare the switch in the store with the bodies that were sent. Those in the block
 * call `savePrivacyPref` directly and control when `api.updateMe` responds. Stored choices outlive
 * a sync, so the steps within a test build on each other.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';
import { secretStore } from '../../platform/secretStore';
import { unencryptedStore } from '../../platform/unencryptedStore';
import { AppAlert, getCurrentAlert, registerAlertHost } from '../alert';
import { api } from '../service/api';
import { fakeSignIn } from '../service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../service/fakeService';
import { syncFromOtherPhones } from '../start/otherPhones';
import { useAppStore } from '../store';
import { saveAppPrefs } from './prefs';
import { saveNotifyPref, savePrivacyPref } from './servedPrefs';

jest.mock('../../platform/secretStore');

const LOAD = 'GET /v1/me/notify-prefs';
const SAVE = 'POST /v1/me/notify-prefs';
const settle = () => new Promise((resolve) => setTimeout(resolve, 20));
const isOn = () => useAppStore.getState().prefs.followNotif;

beforeEach(async () => {
  jest.restoreAllMocks();
  await AsyncStorage.clear();
  await secretStore.remove('@pavra/phone_v1');
});

/** Fetches changes from other phones once, and returns the notification switches that the app sent meanwhile. */
async function pollOnce(answers: Record<string, FakeAnswer>) {
  const sent = installFakeService({ 'GET /v1/me': { json: { user: { id: 'u1' } } }, ...answers });
  await syncFromOtherPhones(useAppStore);
  await settle();
  return sent.filter(({ call }) => call === SAVE).map(({ body }) => body);
}

test('keeps a switch that was changed offline, and sends it once there is a connection', async () => {
  fakeSignIn({ id: 'u1' });
  installFakeService({});
  // `saveChoice` keeps one entry for each player and switch, so the three taps leave a single
  // entry with the value false.
  for (const on of [false, true, false]) saveNotifyPref('followNotif', on);
  await settle();

  const old = { json: { followNotif: true } };
  await pollOnce({ [LOAD]: old });
  expect(isOn()).toBe(false);

  // Another player of this phone has their own switches.
  fakeSignIn({ id: 'u2' });
  // The queue is read by user id. The entry of u1 is therefore neither sent for u2 nor applied to
  // them.
  expect(await pollOnce({ 'GET /v1/me': { json: { user: { id: 'u2' } } }, [LOAD]: old, [SAVE]: {} })).toEqual([]);
  expect(isOn()).toBe(true);

  fakeSignIn({ id: 'u1' });
  const changed = { json: { followNotif: false } };
  // The entry of u1 is still queued. Once the service accepts it, `dropChoice` removes it, so the
  // next poll sends nothing.
  expect(await pollOnce({ [LOAD]: changed, [SAVE]: {} })).toEqual([{ followNotif: false }]);
  expect(isOn()).toBe(false);
  expect(await pollOnce({ [LOAD]: changed, [SAVE]: {} })).toEqual([]);
  expect(isOn()).toBe(false);
});

test('hides a player after a restart if the app was closed while it saved the switch', async () => {
  const HIDE = 'PATCH /v1/me';
  const record = (hideOnline: boolean) => ({ json: { user: { id: 'u1', hideOnline } } });
  // The other run of the app has its own memory, but the same `AsyncStorage`.
  const store = AsyncStorage;
  // A fresh module registry gives this run its own `choices` map. `sendAll` skips switches that
  // are in that map, so the main run can send the stored choice only because its own map lacks it.
  jest.isolateModules(() => {
    jest.doMock('@react-native-async-storage/async-storage', () => store);
    require('../service/fakePlayer').fakeSignIn({ id: 'u1' });
    // This request never settles, so `savePrivacyPref` doesn't get to `dropChoice` and the entry
    // stays in storage.
    jest.spyOn(require('../service/api').api, 'updateMe').mockReturnValue(new Promise(() => {}));
    void require('./servedPrefs').savePrivacyPref('hideOnline', true);
  });
  await settle();

  fakeSignIn({ id: 'u1' });
  await saveAppPrefs({});
  const start = async (answers: Record<string, FakeAnswer>) => {
    const sent = installFakeService(answers);
    await syncFromOtherPhones(useAppStore);
    await settle();
    const sentBodies = sent.filter(({ call }) => call === HIDE).map(({ body }) => body);
    return [useAppStore.getState().prefs.hideOnline, ...sentBodies];
  };
  const hide = { hideOnline: true };
  // The service hasn't saved the switch yet, so its old value must not replace the player's choice.
  expect(await start({ 'GET /v1/me': record(false), [HIDE]: 'offline' })).toEqual([true, hide]);
  expect(await start({ 'GET /v1/me': record(false), [HIDE]: { text: '<html>' } })).toEqual([true, hide]);
  // This answer has the player's record, so the entry is dropped. The switch still shows true
  // although the loaded record says false, because `sendAll` also returns the choices it has just
  // sent.
  expect(await start({ 'GET /v1/me': record(false), [HIDE]: record(true) })).toEqual([true, hide]);
  // The switch has been changed back on another phone since.
  expect(await start({ 'GET /v1/me': record(false) })).toEqual([false]);
});

test('sends a privacy switch that was stored only on this phone, then applies changes from other phones', async () => {
  // `sendAll` has set this flag in earlier tests. While it is set, `queueFormerPrivacy` returns at
  // once and would queue nothing here.
  await unencryptedStore.remove('prefs:privacy-told:v1');
  await saveAppPrefs({ hideAge: true });
  const HIDE = 'PATCH /v1/me';
  const start = async (id: string, answer: FakeAnswer) => {
    fakeSignIn({ id });
    await saveAppPrefs({});
    const sent = installFakeService({ 'GET /v1/me': { json: { user: { id, hideAge: false } } }, [HIDE]: answer });
    await syncFromOtherPhones(useAppStore);
    await settle();
    return [useAppStore.getState().prefs.hideAge, ...sent.filter(({ call }) => call === HIDE).map(({ body }) => body)];
  };
  const taken = { json: { user: { id: 'u1', hideAge: true } } };
  expect(await start('u1', 'offline')).toEqual([true, { hideAge: true }]);
  // The next player of the phone has hidden nothing.
  expect(await start('u2', taken)).toEqual([false]);
  // The failed first start left the choice of u1 in the queue, so it is sent again although the
  // flag is set by now. After this success nothing is queued, and the service's false applies.
  expect(await start('u1', taken)).toEqual([true, { hideAge: true }]);
  expect(await start('u1', taken)).toEqual([false]);
});

test('ignores a privacy switch that was stored only on this phone if somebody has signed in since', async () => {
  await unencryptedStore.remove('prefs:privacy-told:v1');
  // Signing in gives the phone an id.
  await secretStore.set('@pavra/phone_v1', 'telefon');
  fakeSignIn({ id: 'u1' });
  await saveAppPrefs({ hideAge: true });
  const sent = installFakeService({ 'GET /v1/me': { json: { user: { id: 'u1', hideAge: false } } } });
  await syncFromOtherPhones(useAppStore);
  await settle();
  expect(useAppStore.getState().prefs.hideAge).toBe(false);
  expect(sent.filter(({ call }) => call.startsWith('PATCH'))).toEqual([]);
});

describe('a privacy switch', () => {
  const hidesAge = async () => (await saveAppPrefs({})).hideAge;

  /** A service that responds when `answer` is called. */
  function slowService() {
    const sent: unknown[] = [];
    let answer = (_answer: object | null) => {};
    jest.spyOn(api, 'updateMe').mockImplementation((change) => {
      sent.push(change);
      return new Promise((resolve, reject) => {
        answer = (response) => (response ? resolve(response) : reject(new Error('offline')));
      });
    });
    // Each request reassigns `answer`. The wrapper looks it up when called and so settles the
    // latest request; returning the variable itself would hand out the initial empty function.
    return { sent, answer: (response: object | null) => answer(response) };
  }

  beforeEach(async () => {
    registerAlertHost();
    fakeSignIn({ id: 'u1' });
    await saveAppPrefs({ hideAge: false });
  });

  test('ends up as the player chose last, even if they changed it while it was being saved', async () => {
    const { sent, answer } = slowService();
    const saving = savePrivacyPref('hideAge', true);
    await savePrivacyPref('hideAge', false);
    answer({ user: {} });
    // Lets the loop in the first call start its second request, which reassigns `answer`.
    // Otherwise the next answer would go to the request that is already settled, and `saving`
    // would never resolve.
    await new Promise(setImmediate);
    expect(sent).toEqual([{ hideAge: true }, { hideAge: false }]);
    answer({ user: {} });
    await saving;
    expect([sent.length, await hidesAge()]).toEqual([2, false]);
  });

  // Null rejects the request. The empty object resolves it, but `sendChoice` throws because there
  // is no `user`. Both end in the same `catch`, with an alert because false differs from the
  // choice.
  test.each([
    ['no response', null],
    ["a captive portal's response", {}],
  ])("goes back to the service's value after %s", async (_what, response) => {
    const { answer } = slowService();
    const saving = savePrivacyPref('hideAge', true);
    expect(await hidesAge()).toBe(true);
    answer(response);
    await saving;
    expect(await hidesAge()).toBe(false);
    expect(getCurrentAlert()?.title).toBe('Gizlilik');
  });

  test("shows the service's value if only the response was lost", async () => {
    const { answer } = slowService();
    const alert = jest.spyOn(AppAlert, 'alert').mockClear();
    // After the failure, `savePrivacyPref` asks for the player's record. It says true, which
    // equals the choice, so the switch stays on and no alert appears.
    jest.spyOn(api, 'me').mockResolvedValueOnce({ user: { hideAge: true } });
    const saving = savePrivacyPref('hideAge', true);
    await hidesAge();
    answer(null);
    await saving;
    expect([await hidesAge(), alert.mock.calls]).toEqual([true, []]);
  });
});
