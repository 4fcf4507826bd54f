import { DeviceProfile, getAndroidApiLevel } from '../../platform/deviceProfile';
import { openAppSettings, openNotificationSettings } from '../../platform/links';
import { permissions } from '../../platform/permissions';
import { getPushClient, type PushClient, type PushMessage } from '../../platform/push';
import { unencryptedStore } from '../../platform/unencryptedStore';
import { appCallbacks } from '../appCallbacks';
import { explainDeniedPermission } from '../permissionHint';
import { api } from '../service/api';
import { getAccessToken } from '../service/http';
import { loadAppPrefs } from '../store/prefs';
import { waitAtMost } from '../waitAtMost';
import { openNotice } from './openNotice';

const TOKEN_KEY = 'fcm_token';
const OPENED_KEY = 'push:opened-ids:v1';
const MAX_OPENED_IDS = 50;
/** Storage key that is set while the phone's push token still has to be deleted. */
const LEFT_KEY = 'push:left:v1';
/** Storage key of the last answer to the notification permission request. */
const ANSWER_KEY = 'push:answer:v1';
const PERMISSION_TIMEOUT_MS = 2000;
const MAX_UPLOAD_RETRIES = 4;
/** The first Android API level where apps have to ask before showing notifications. */
const PERMISSION_API_LEVEL = 33;
const PACKAGE_NAME = 'com.dornexa.pavra';

let currentRun: Promise<string | null> | null = null;
let isRunPending = false;
let failedUploads = 0;
let hasAskedPermission = false;
let isListening = false;
let isFollowingToken = false;
let tokenRemoval: Promise<unknown> = Promise.resolve();

/**
 * Sets up push messages. If this is called while a set-up is running, one more set-up follows. Returns the push token,
 * or null if push messages are turned off or unavailable.
 */
export function initFcm(): Promise<string | null> {
  if (currentRun) {
    isRunPending = true;
    return currentRun;
  }
  const run = setUp()
    .catch(() => null)
    .finally(() => {
      currentRun = null;
      if (!isRunPending) return;
      isRunPending = false;
      void initFcm();
    });
  currentRun = run;
  return run;
}

async function setUp(): Promise<string | null> {
  if (!(await mayNotify())) return null;
  const client = getPushClient();
  if (!isListening) {
    isListening = true;
    listen(client);
  }
  openStartNotice(client);

  await tokenRemoval;
  await dropFormerToken(client);
  const token = await client.token();
  // Check the player's setting last, because they may have changed it by now.
  if (!token || !(await wantsNotices())) return null;
  await unencryptedStore.set(TOKEN_KEY, token);
  try {
    await upload(token);
    failedUploads = 0;
  } catch {
    if (failedUploads < MAX_UPLOAD_RETRIES) {
      failedUploads += 1;
      isRunPending = true;
    }
  }
  if (!isFollowingToken) {
    isFollowingToken = true;
    client.onToken((newToken) => void keepToken(newToken).catch(() => undefined));
  }
  return token;
}

/**
 * Turns on notifications for a player who wants them after all. Asks for the permission again if Android requires one.
 * If Android reports that it won't ask again, a dialog points the player to the phone's settings.
 */
export async function enablePush(): Promise<string | null> {
  const answer = getAndroidApiLevel() < PERMISSION_API_LEVEL ? 'granted' : await requestPermission().catch(() => null);
  if (answer === 'never') explainDeniedPermission('Bildirim');
  return initFcm();
}

/**
 * Deletes the push token when a player signs out or turns notifications off. Otherwise the service would keep sending
 * messages to it, and the next player on this phone could read them. Without a network, a later set-up deletes it.
 */
export function disablePush(): Promise<unknown> {
  tokenRemoval = tokenRemoval
    .then(async () => {
      await unencryptedStore.set(LEFT_KEY, 'yes');
      await dropFormerToken(getPushClient());
    })
    .catch(() => undefined);
  return tokenRemoval;
}

async function dropFormerToken(client: PushClient): Promise<void> {
  // An earlier version of the app sent the token to the service even if the player had turned notifications off.
  const isUnwanted = !(await wantsNotices()) && (await unencryptedStore.get(TOKEN_KEY));
  if (!isUnwanted && !(await unencryptedStore.get(LEFT_KEY))) return;
  await client.dropToken();
  await unencryptedStore.remove(TOKEN_KEY);
  await unencryptedStore.remove(LEFT_KEY);
}

const wantsNotices = async () => (await loadAppPrefs()).push;

async function keepToken(token: string): Promise<void> {
  if (!token || !(await wantsNotices())) return;
  await unencryptedStore.set(TOKEN_KEY, token);
  await upload(token);
}

async function upload(token: string): Promise<void> {
  if (!getAccessToken()) throw new Error('signed_out');
  await api.savePushToken(token);
}

/**
 * Whether the app may show notifications. If the player doesn't answer the permission request at once, the set-up that
 * made the request goes on without an answer.
 */
async function mayNotify(): Promise<boolean> {
  if (getAndroidApiLevel() < PERMISSION_API_LEVEL) return true;
  const answer = await waitAtMost(PERMISSION_TIMEOUT_MS, askToNotify());
  return answer === null || answer === 'granted';
}

/**
 * Asks for the permission once per run of the app, and never while the player has turned notifications off. Android's
 * dialog sends the app to the background, and returning sets up push messages again. If each set-up asked, a player who
 * dismisses the dialog would get it again at once.
 */
async function askToNotify() {
  if (await permissions.check('notifications')) return 'granted';
  const previousAnswer = await unencryptedStore.get(ANSWER_KEY);
  if (!(await wantsNotices()) || hasAskedPermission) return 'denied';
  const answer = await requestPermission();
  // Android also reports "never" if the player has only dismissed the dialog. It will then show the dialog again. But a
  // "never" that follows a "denied" is final.
  if (answer === 'never' && previousAnswer === 'denied') {
    const packageName = DeviceProfile.getConstants().packageName || PACKAGE_NAME;
    await openNotificationSettings(packageName)
      .catch(openAppSettings)
      .catch(() => undefined);
  }
  return answer;
}

async function requestPermission() {
  hasAskedPermission = true;
  const answer = await permissions.request('notifications');
  await unencryptedStore.set(ANSWER_KEY, answer);
  return answer;
}

function listen(client: PushClient): void {
  client.onMessage(({ data }) => {
    if (data?.kind === 'call') appCallbacks.checkIncomingCall();
    if (data?.kind === 'call_end') appCallbacks.callEnded(toText(data.callId));
  });
  client.onOpened((message) => void openMessage(message));
}

/**
 * Opens the notice that started the app. The phone doesn't report it before the app's window is in the foreground, so
 * each set-up checks for it.
 */
function openStartNotice(client: PushClient): void {
  void client
    .startNotice()
    .then((message) => message && openMessage(message))
    .catch(() => undefined);
}

const toText = (value: unknown) => String(value ?? '');

async function openMessage({ messageId, data }: PushMessage): Promise<void> {
  if (!data || !(await firstOpen(toText(messageId)))) return;
  openNotice({
    screen: toText(data.screen),
    refId: toText(data.thread) || toText(data.tableId),
    kind: toText(data.kind),
    userId: toText(data.userId),
  });
}

let lastOpened = Promise.resolve(true);

/**
 * Whether to open a notice that the phone has reported. The phone may report the same notice again after the app
 * restarts. If the player taps a notice while the app is in the background, the phone may report it in two ways at
 * once.
 */
export function firstOpen(messageId: string): Promise<boolean> {
  lastOpened = lastOpened.then(() => recordOpened(messageId));
  return lastOpened;
}

async function recordOpened(messageId: string): Promise<boolean> {
  if (!messageId) return true;
  try {
    const stored: unknown = JSON.parse((await unencryptedStore.get(OPENED_KEY)) ?? '[]');
    const opened = Array.isArray(stored) ? stored : [];
    if (opened.includes(messageId)) return false;
    await unencryptedStore.set(OPENED_KEY, JSON.stringify([...opened, messageId].slice(-MAX_OPENED_IDS)));
  } catch {
    // Opening a notice twice is better than not at all.
  }
  return true;
}
