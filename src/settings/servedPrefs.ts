import { AppAlert } from '../core/alert';
import { api } from '../core/service/api';
import { refusalOf } from '../core/service/refusal';
import { useAppStore } from '../core/store';
import { stillPlaying } from '../core/store/lateAnswers';
import { saveAppPrefs } from '../core/store/prefs';
import type { PrivacyPref } from '../core/store/prefsRecord';

/** The last choice for each switch that is being saved, by player. */
const choices = new Map<string, boolean>();

/** What others are told of the player. The switch must not promise what the service doesn't do, so it may go back. */
export async function savePrivacyPref(pref: PrivacyPref, on: boolean): Promise<void> {
  const key = `${useAppStore.getState().user.id} ${pref}`;
  const isUnderWay = choices.has(key);
  choices.set(key, on);
  const show = (value: boolean) => saveAppPrefs({ [pref]: value }).catch(() => undefined);
  void show(on);
  if (isUnderWay) return;

  const isHere = stillPlaying();
  let served = !on;
  try {
    // The player may change their mind while the service takes its time.
    for (let next = on; isHere() && next !== served; next = choices.get(key) === true) {
      const { user } = await api.updateMe({ [pref]: next });
      // A page of the network in between can answer with a success too.
      if (!user) throw new Error('no_record');
      served = next;
    }
  } catch (error) {
    // The answer may have got lost on its way back, with the switch long since turned.
    const own = refusalOf(error) ? null : await api.me().catch(() => null);
    if (typeof own?.user?.[pref] === 'boolean') served = own.user[pref];
    if (isHere()) {
      void show(served);
      if (served !== choices.get(key)) {
        AppAlert.alert('Gizlilik', 'Ayar kaydedilemedi. Bağlantını kontrol edip tekrar dene.');
      }
    }
  }
  choices.delete(key);
}
