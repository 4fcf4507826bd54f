/*
 * Checks the settings record from storage to the store and on to the vibration it controls. The
 * tests share one stored record and one app store, so each first sets the values it depends on.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';
import { unencryptedStore } from '../../platform/unencryptedStore';
import { vibrate } from '../../platform/vibration';
import { useAppStore } from '../store';
import { buzz, loadAppPrefs, saveAppPrefs } from './prefs';
import { DEFAULT_PREFS } from './prefsRecord';

jest.mock('../../platform/secretStore');
jest.mock('../../platform/vibration');

const KEY = 'okey_app_prefs_v1';

test.each([
  ['nothing', null, {}],
  ['one switch', '{"vibrate":false}', { vibrate: false }],
  ['an unknown field', '{"theme":"dark"}', { theme: 'dark' }],
  ['a truncated record', '{"vibr', {}],
  ['something other than a record', '["vibrate"]', {}],
])('adds the defaults if %s is stored', async (_what, text, changed) => {
  // Null stands for a missing key, which takes a different path through loading than unreadable
  // text does.
  await (text === null ? unencryptedStore.remove(KEY) : unencryptedStore.set(KEY, text));
  await expect(loadAppPrefs()).resolves.toEqual({ ...DEFAULT_PREFS, ...changed });
});

test("simultaneous saves keep each other's changes", async () => {
  await unencryptedStore.set(KEY, '{"music":false}');
  // The three saves start without waiting for each other. Each must read the record only after the
  // one before has written it; otherwise all would start from the same record and the last write
  // would drop the other two changes.
  await Promise.all([
    saveAppPrefs({ followNotif: false }),
    saveAppPrefs({ locale: 'de' }),
    saveAppPrefs({ sound: false }),
  ]);
  const expected = { ...DEFAULT_PREFS, music: false, followNotif: false, locale: 'de', sound: false };
  expect(await loadAppPrefs()).toEqual(expected);
  expect(useAppStore.getState().prefs).toEqual(expected);
});

test("keeps a changed switch even if the phone's storage is full", async () => {
  // Music starts as true, so the false expected below can only come from the save whose write
  // fails.
  await saveAppPrefs({ music: true });
  // Only the next write is rejected. The save must still reach the store, and a later load must
  // return false rather than the old true.
  jest.spyOn(AsyncStorage, 'setItem').mockRejectedValueOnce(new Error('SQLITE_FULL'));
  await saveAppPrefs({ music: false });
  expect([useAppStore.getState().prefs.music, (await loadAppPrefs()).music]).toEqual([false, false]);
});

test('vibrates long enough to be felt, unless the player has switched that off', async () => {
  await saveAppPrefs({ vibrate: true });
  buzz();
  buzz(16);
  buzz(60);
  await saveAppPrefs({ vibrate: false });
  buzz(60);
  // The default 28 and the 16 are both raised to the minimum of 35, while 60 passes unchanged. The
  // fourth call leaves no entry because the switch is off by then.
  expect(jest.mocked(vibrate).mock.calls).toEqual([[[0, 35]], [[0, 35]], [[0, 60]]]);
});
