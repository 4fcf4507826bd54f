import { plainStore } from '../../platform/plainStore';
import { secretStore } from '../../platform/secretStore';
import { AppAlert } from '../alert';
import { api } from '../service/api';
import { mayPassLater, refusalOf } from '../service/refusal';
import { PHONE_KEY } from '../service/session';
import { useAppStore } from '../store';
import { KeptList } from './keptList';
import { stillPlaying } from './lateAnswers';
import { saveAppPrefs } from './prefs';
import { type NotifyPref, PRIVACY_PREFS, type PrivacyPref } from './prefsRecord';
import type { AppState } from './storeTypes';

interface Choice {
  userId: string;
  pref: NotifyPref | PrivacyPref;
  on: boolean;
}

const untold = new KeptList<Choice>('@pavra/notify_prefs_v1');

const keyOf = ({ userId, pref }: Omit<Choice, 'on'>) => `${userId} ${pref}`;
const keep = (choice: Choice) => untold.change((all) => [...all.filter((one) => keyOf(one) !== keyOf(choice)), choice]);
const drop = (choice: Choice) =>
  untold.change((all) => all.filter((one) => keyOf(one) !== keyOf(choice) || one.on !== choice.on));

/** What the service tells the player of. It holds on the phone at once, and at the service as soon as that can be reached. */
export function saveNotifyPref(pref: NotifyPref, on: boolean): void {
  void saveAppPrefs({ [pref]: on });
  const { isAuthenticated, user } = useAppStore.getState();
  if (!isAuthenticated) return;
  void keep({ userId: user.id, pref, on });
  void tellServedPrefs();
}

/** The last choice for each switch that is being saved, by player. */
const choices = new Map<string, boolean>();

/**
 * What others are told of the player. The switch must not promise what the service doesn't do, so it may go back. When the app
 * ends before the player can read that, the service is told at the next start.
 */
export async function savePrivacyPref(pref: PrivacyPref, on: boolean): Promise<void> {
  const { id: userId } = useAppStore.getState().user;
  const key = keyOf({ userId, pref });
  const isUnderWay = choices.has(key);
  choices.set(key, on);
  void keep({ userId, pref, on });
  const show = (value: boolean) => saveAppPrefs({ [pref]: value });
  void show(on);
  if (isUnderWay) return;

  const isHere = stillPlaying();
  let served = !on;
  try {
    // The player may change their mind while the service takes its time.
    for (let next = on; isHere() && next !== served; next = choices.get(key) === true) {
      await tell({ userId, pref, on: next });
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
  const last = choices.get(key) === true;
  if (isHere() || served === last) void drop({ userId, pref, on: last });
  choices.delete(key);
}

type Choices = Partial<Record<Choice['pref'], boolean>>;

let telling: Promise<Choices> = Promise.resolve({});

/** Gives the switches that the service had still to hear of: what it has said of them until now is older. */
export function tellServedPrefs(): Promise<Choices> {
  // Of two quick taps, the last one has to reach the service last.
  telling = telling.then(tellAll);
  return telling;
}

/** Held once the service has heard of the switches that an earlier version of the app kept on this phone alone. */
const PRIVACY_TOLD_KEY = 'prefs:privacy-told:v1';

/**
 * Whoever has hidden something there counts on it. That version gave the phone no name: where it has one, somebody has signed
 * in since, whose switches the service knows better.
 */
async function keepFormerPrivacy({ user, prefs }: AppState): Promise<void> {
  if (await plainStore.get(PRIVACY_TOLD_KEY)) return;
  const isFormer = !(await secretStore.get(PHONE_KEY));
  for (const pref of PRIVACY_PREFS) if (isFormer && prefs[pref]) await keep({ userId: user.id, pref, on: true });
  await plainStore.set(PRIVACY_TOLD_KEY, 'yes');
}

async function tellAll(): Promise<Choices> {
  const isHere = stillPlaying();
  const state = useAppStore.getState();
  await keepFormerPrivacy(state).catch(() => undefined);
  const left = await untold.of(state.user.id);
  const newer: Choices = Object.fromEntries(left.map(({ pref, on }) => [pref, on]));
  for (const choice of left) {
    if (!isHere()) return newer;
    if (choices.has(keyOf(choice))) continue;
    try {
      await tell(choice);
    } catch (error) {
      if (mayPassLater(error)) return newer;
      delete newer[choice.pref];
    }
    await drop(choice);
  }
  return newer;
}

async function tell({ pref, on }: Choice): Promise<void> {
  const isPrivacy = PRIVACY_PREFS.some((name) => name === pref);
  const answer = await (isPrivacy ? api.updateMe({ [pref]: on }) : api.saveNotifyPrefs({ [pref]: on }));
  // A page of the network in between can answer with a success too.
  if (isPrivacy && !answer.user) throw new Error('no_record');
}
