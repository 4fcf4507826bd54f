import { secretStore } from '../../platform/secretStore';
import { unencryptedStore } from '../../platform/unencryptedStore';
import { AppAlert } from '../alert';
import { api } from '../service/api';
import { isRetryable, refusalOf } from '../service/refusal';
import { PHONE_ID_KEY } from '../service/session';
import { useAppStore } from '../store';
import { PersistedList } from './persistedList';
import { saveAppPrefs } from './prefs';
import { type NotifyPref, PRIVACY_PREFS, type PrivacyPref } from './prefsRecord';
import { stillSignedInGuard } from './staleResponses';
import type { StoreState } from './storeTypes';

interface Choice {
  userId: string;
  pref: NotifyPref | PrivacyPref;
  on: boolean;
}

const unconfirmedChoices = new PersistedList<Choice>('@pavra/notify_prefs_v1');

const keyOf = ({ userId, pref }: Omit<Choice, 'on'>) => `${userId} ${pref}`;
const saveChoice = (choice: Choice) =>
  unconfirmedChoices.change((all) => [...all.filter((one) => keyOf(one) !== keyOf(choice)), choice]);
const dropChoice = (choice: Choice) =>
  unconfirmedChoices.change((all) => all.filter((one) => keyOf(one) !== keyOf(choice) || one.on !== choice.on));

/** Saves a notification switch on the phone and at the service. If the service can't be reached, tries again later. */
export function saveNotifyPref(pref: NotifyPref, on: boolean): void {
  void saveAppPrefs({ [pref]: on });
  const { isAuthenticated, user } = useAppStore.getState();
  if (!isAuthenticated) return;
  void saveChoice({ userId: user.id, pref, on });
  void sendPendingPrefs();
}

/** The player's last choice for each privacy switch that is being saved. */
const choices = new Map<string, boolean>();

/**
 * Saves a privacy switch. If the service doesn't save it, the switch goes back: it must not promise privacy that the
 * player doesn't have. If the app closes before the player can see that, the next start sends the choice again.
 */
export async function savePrivacyPref(pref: PrivacyPref, on: boolean): Promise<void> {
  const { id: userId } = useAppStore.getState().user;
  const key = keyOf({ userId, pref });
  const isBeingSaved = choices.has(key);
  choices.set(key, on);
  void saveChoice({ userId, pref, on });
  const show = (value: boolean) => saveAppPrefs({ [pref]: value });
  void show(on);
  if (isBeingSaved) return;

  const isStillSignedIn = stillSignedInGuard();
  let servedValue = !on;
  try {
    // The player may change the switch again while the request is in flight.
    for (let next = on; isStillSignedIn() && next !== servedValue; next = choices.get(key) === true) {
      await sendChoice({ userId, pref, on: next });
      servedValue = next;
    }
  } catch (error) {
    // The service may have saved the switch and only its response was lost.
    const ownRecord = refusalOf(error) ? null : await api.me().catch(() => null);
    if (typeof ownRecord?.user?.[pref] === 'boolean') servedValue = ownRecord.user[pref];
    if (isStillSignedIn()) {
      void show(servedValue);
      if (servedValue !== choices.get(key)) {
        AppAlert.alert('Gizlilik', 'Ayar kaydedilemedi. Bağlantını kontrol edip tekrar dene.');
      }
    }
  }
  const lastChoice = choices.get(key) === true;
  if (isStillSignedIn() || servedValue === lastChoice) void dropChoice({ userId, pref, on: lastChoice });
  choices.delete(key);
}

type Choices = Partial<Record<Choice['pref'], boolean>>;

let sending: Promise<Choices> = Promise.resolve({});

/**
 * Sends the switches that the service hasn't confirmed yet. Resolves to those switches, except any that it refuses for
 * good. They take precedence over the values that the service has sent.
 */
export function sendPendingPrefs(): Promise<Choices> {
  // Wait for the previous call to finish. After two quick taps, the service then receives the last choice last.
  sending = sending.then(sendAll);
  return sending;
}

/** Storage key of a flag that is set once `queueFormerPrivacy` has run. */
const PRIVACY_QUEUED_KEY = 'prefs:privacy-told:v1';

/**
 * Queues the privacy switches that an earlier version of the app stored only on this phone. Otherwise, the service
 * would show others what the player has hidden. Queues nothing if the phone already has an id, which it gets at the
 * first sign-in with a newer version: the switches may then be those of an earlier player.
 */
async function queueFormerPrivacy({ user, prefs }: StoreState): Promise<void> {
  if (await unencryptedStore.get(PRIVACY_QUEUED_KEY)) return;
  const isFromFormerVersion = !(await secretStore.get(PHONE_ID_KEY));
  for (const pref of PRIVACY_PREFS)
    if (isFromFormerVersion && prefs[pref]) await saveChoice({ userId: user.id, pref, on: true });
  await unencryptedStore.set(PRIVACY_QUEUED_KEY, 'yes');
}

async function sendAll(): Promise<Choices> {
  const isStillSignedIn = stillSignedInGuard();
  const state = useAppStore.getState();
  await queueFormerPrivacy(state).catch(() => undefined);
  const left = await unconfirmedChoices.of(state.user.id);
  const newer: Choices = Object.fromEntries(left.map(({ pref, on }) => [pref, on]));
  for (const choice of left) {
    if (!isStillSignedIn()) return newer;
    if (choices.has(keyOf(choice))) continue;
    try {
      await sendChoice(choice);
    } catch (error) {
      if (isRetryable(error)) return newer;
      delete newer[choice.pref];
    }
    await dropChoice(choice);
  }
  return newer;
}

async function sendChoice({ pref, on }: Choice): Promise<void> {
  const isPrivacy = PRIVACY_PREFS.some((name) => name === pref);
  const answer = await (isPrivacy ? api.updateMe({ [pref]: on }) : api.saveNotifyPrefs({ [pref]: on }));
  // A captive portal can respond with a success too, but not with the player's record.
  if (isPrivacy && !answer.user) throw new Error('no_record');
}
