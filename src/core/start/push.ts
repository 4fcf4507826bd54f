import { androidLevel, DeviceProfile } from '../../platform/deviceProfile';
import { openAppSettings, openNotificationSettings } from '../../platform/links';
import { permissions } from '../../platform/permissions';
import { plainStore } from '../../platform/plainStore';
import { type PushClient, type PushMessage, pushClient } from '../../platform/push';
import { appCallbacks } from '../appCallbacks';
import { pointToSettings } from '../permissionHint';
import { api } from '../service/api';
import { getAccessToken } from '../service/http';
import { loadAppPrefs } from '../store/prefs';
import { within } from '../within';
import { openNotice } from './openNotice';

const TOKEN_KEY = 'fcm_token';
const OPENED_KEY = 'push:opened-ids:v1';
const OPENED_KEPT = 50;
/** Set while the phone still has the push token of a player who has left. */
const LEFT_KEY = 'push:left:v1';
/** The player's last answer to the notification permission request. */
const ANSWER_KEY = 'push:answer:v1';
const PERMISSION_WAIT_MS = 2000;
const UPLOAD_REPEATS = 4;
/** The first Android API level where apps have to ask before showing notifications. */
const ASKING_ANDROID = 33;
const PACKAGE_NAME = 'com.dornexa.pavra';

let running: Promise<string | null> | null = null;
let again = false;
let failedUploads = 0;
let permissionAsked = false;
let listening = false;
let followingToken = false;
let leaving: Promise<unknown> = Promise.resolve();

/**
 * Sets up push messages, and does so once more if called during a run. Returns the push token, or null if there is
 * none.
 */
export function initFcm(): Promise<string | null> {
  if (running) {
    again = true;
    return running;
  }
  const run = setUp()
    .catch(() => null)
    .finally(() => {
      running = null;
      if (!again) return;
      again = false;
      void initFcm();
    });
  running = run;
  return run;
}

async function setUp(): Promise<string | null> {
  if (!(await mayNotify())) return null;
  const client = pushClient();
  if (!listening) {
    listening = true;
    listen(client);
  }
  openStartNotice(client);

  await leaving;
  await dropFormerToken(client);
  const token = await client.token();
  // Check this last, because the player may have used the switch by now.
  if (!token || !(await wantsNotices())) return null;
  await plainStore.set(TOKEN_KEY, token);
  try {
    await upload(token);
    failedUploads = 0;
  } catch {
    if (failedUploads < UPLOAD_REPEATS) {
      failedUploads += 1;
      again = true;
    }
  }
  if (!followingToken) {
    followingToken = true;
    client.onToken((fresh) => void keepToken(fresh).catch(() => undefined));
  }
  return token;
}

/**
 * Turns on notifications for a player who wants them after all. Asks for the permission again, or explains what to do
 * if the phone no longer asks.
 */
export async function enablePush(): Promise<string | null> {
  const answer = androidLevel() < ASKING_ANDROID ? 'granted' : await ask().catch(() => null);
  if (answer === 'never') pointToSettings('Bildirim');
  return initFcm();
}

/**
 * Deletes the push token when a player leaves or turns notifications off. The service keeps sending to it, and the next
 * player on this phone would read the messages. Without a network, the next set-up deletes it.
 */
export function disablePush(): Promise<unknown> {
  leaving = leaving
    .then(async () => {
      await plainStore.set(LEFT_KEY, 'yes');
      await dropFormerToken(pushClient());
    })
    .catch(() => undefined);
  return leaving;
}

async function dropFormerToken(client: PushClient): Promise<void> {
  // An earlier version of the app sent the token to the service even if the player had turned notifications off.
  const isUnwanted = !(await wantsNotices()) && (await plainStore.get(TOKEN_KEY));
  if (!isUnwanted && !(await plainStore.get(LEFT_KEY))) return;
  await client.dropToken();
  await plainStore.remove(TOKEN_KEY);
  await plainStore.remove(LEFT_KEY);
}

const wantsNotices = async () => (await loadAppPrefs()).push;

async function keepToken(token: string): Promise<void> {
  if (!token || !(await wantsNotices())) return;
  await plainStore.set(TOKEN_KEY, token);
  await upload(token);
}

async function upload(token: string): Promise<void> {
  if (!getAccessToken()) throw new Error('signed_out');
  await api.savePushToken(token);
}

/**
 * Whether the app may show notifications. An unanswered permission request counts as a yes, so it doesn't hold up the
 * set-up.
 */
async function mayNotify(): Promise<boolean> {
  if (androidLevel() < ASKING_ANDROID) return true;
  const answer = await within(PERMISSION_WAIT_MS, askToNotify());
  return answer === null || answer === 'granted';
}

/**
 * Asks for the permission once per run of the app. Android's dialog sends the app to the background, and returning sets
 * up push messages again. If that asked too, it would never end.
 */
async function askToNotify() {
  if (await permissions.check('notifications')) return 'granted';
  if (permissionAsked) return 'denied';
  permissionAsked = true;
  const before = await plainStore.get(ANSWER_KEY);
  const answer = await ask();
  // Dismissing the dialog is also reported as "never", but the phone will show it again.
  if (answer === 'never' && before === 'denied') {
    const packageName = DeviceProfile.getConstants().packageName || PACKAGE_NAME;
    await openNotificationSettings(packageName)
      .catch(openAppSettings)
      .catch(() => undefined);
  }
  return answer;
}

async function ask() {
  const answer = await permissions.request('notifications');
  await plainStore.set(ANSWER_KEY, answer);
  return answer;
}

function listen(client: PushClient): void {
  client.onMessage(({ data }) => {
    if (data?.kind === 'call') appCallbacks.checkIncomingCall();
    if (data?.kind === 'call_end') appCallbacks.callEnded(text(data.callId));
  });
  client.onOpened((message) => void route(message));
}

/**
 * Opens the notice that started the app. The phone reports it only once the app's window is in the foreground, so each
 * set-up checks for it.
 */
function openStartNotice(client: PushClient): void {
  void client
    .startNotice()
    .then((message) => message && route(message))
    .catch(() => undefined);
}

const text = (value: unknown) => String(value ?? '');

async function route({ messageId, data }: PushMessage): Promise<void> {
  if (!data || !(await firstOpen(text(messageId)))) return;
  openNotice({
    screen: text(data.screen),
    refId: text(data.thread) || text(data.tableId),
    kind: text(data.kind),
    userId: text(data.userId),
  });
}

let lastOpened = Promise.resolve(true);

/**
 * Whether a message is opened for the first time. The phone reports the notice that started the app repeatedly, and one
 * tapped in the background in two ways at once.
 */
export function firstOpen(messageId: string): Promise<boolean> {
  lastOpened = lastOpened.then(() => noteOpened(messageId));
  return lastOpened;
}

async function noteOpened(messageId: string): Promise<boolean> {
  if (!messageId) return true;
  try {
    const stored: unknown = JSON.parse((await plainStore.get(OPENED_KEY)) ?? '[]');
    const opened = Array.isArray(stored) ? stored : [];
    if (opened.includes(messageId)) return false;
    await plainStore.set(OPENED_KEY, JSON.stringify([...opened, messageId].slice(-OPENED_KEPT)));
  } catch {
    // Opening a notice twice is better than not at all.
  }
  return true;
}
