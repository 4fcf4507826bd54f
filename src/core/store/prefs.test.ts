import AsyncStorage from '@react-native-async-storage/async-storage';
import { plainStore } from '../../platform/plainStore';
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
  ['a field of a later version', '{"theme":"dark"}', { theme: 'dark' }],
  ['half a record', '{"vibr', {}],
  ['something else', '["vibrate"]', {}],
])('preferences are read over the defaults when %s is stored', async (_what, text, changed) => {
  await (text === null ? plainStore.remove(KEY) : plainStore.set(KEY, text));
  await expect(loadAppPrefs()).resolves.toEqual({ ...DEFAULT_PREFS, ...changed });
});

test('saves at the same time keep what each of them changed', async () => {
  await plainStore.set(KEY, '{"music":false}');
  await Promise.all([
    saveAppPrefs({ followNotif: false }),
    saveAppPrefs({ locale: 'de' }),
    saveAppPrefs({ sound: false }),
  ]);
  const expected = { ...DEFAULT_PREFS, music: false, followNotif: false, locale: 'de', sound: false };
  expect(await loadAppPrefs()).toEqual(expected);
  expect(useAppStore.getState().prefs).toEqual(expected);
});

test('a switch moves on a full phone too, and stays there', async () => {
  await saveAppPrefs({ music: true });
  jest.spyOn(AsyncStorage, 'setItem').mockRejectedValueOnce(new Error('SQLITE_FULL'));
  await saveAppPrefs({ music: false });
  expect([useAppStore.getState().prefs.music, (await loadAppPrefs()).music]).toEqual([false, false]);
});

test('a buzz can be felt, unless the player wants none', async () => {
  await saveAppPrefs({ vibrate: true });
  buzz();
  buzz(16);
  buzz(60);
  await saveAppPrefs({ vibrate: false });
  buzz(60);
  expect(jest.mocked(vibrate).mock.calls).toEqual([[[0, 35]], [[0, 35]], [[0, 60]]]);
});
