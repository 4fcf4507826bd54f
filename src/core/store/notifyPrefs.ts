import { api } from '../service/api';
import { mayPassLater } from '../service/refusal';
import { useAppStore } from '../store';
import { KeptList } from './keptList';
import { stillPlaying } from './lateAnswers';
import { saveAppPrefs } from './prefs';
import type { NotifyPref } from './prefsRecord';

interface Choice {
  userId: string;
  pref: NotifyPref;
  on: boolean;
}

const untold = new KeptList<Choice>('@pavra/notify_prefs_v1');

/** What the service tells the player of. It holds on the phone at once, and at the service as soon as that can be reached. */
export function saveNotifyPref(pref: NotifyPref, on: boolean): void {
  saveAppPrefs({ [pref]: on }).catch(() => undefined);
  const { isAuthenticated, user } = useAppStore.getState();
  if (!isAuthenticated) return;
  void untold.change((all) => [
    ...all.filter((one) => one.userId !== user.id || one.pref !== pref),
    { userId: user.id, pref, on },
  ]);
  void tellNotifyPrefs();
}

let telling = Promise.resolve(true);

/** False when the service has still to hear of a switch: its own values are older than those on the phone. */
export function tellNotifyPrefs(): Promise<boolean> {
  // Of two quick taps, the last one has to reach the service last.
  telling = telling.then(tellAll);
  return telling;
}

async function tellAll(): Promise<boolean> {
  const isHere = stillPlaying();
  for (const { userId, pref, on } of await untold.of(useAppStore.getState().user.id)) {
    if (!isHere()) return false;
    try {
      await api.saveNotifyPrefs({ [pref]: on });
    } catch (error) {
      if (mayPassLater(error)) return false;
    }
    await untold.change((all) => all.filter((one) => one.userId !== userId || one.pref !== pref || one.on !== on));
  }
  return true;
}
