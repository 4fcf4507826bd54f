/*
 * Runs the push set-up against a fake push service, permission dialog, key-value store and server.
 * `startApp` reloads the modules as a new process would, while `mockStored` and `mockPhone` live
 * on, so only what was stored carries over to the next start. The tests act as the phone by
 * changing `mockPhone` and calling the listeners it has captured. They judge the result by the
 * uploads in `sent` and by the calls to permissions, settings and `openNotice`.
 */
import type * as Links from '../../platform/links';
import type * as Permissions from '../../platform/permissions';
import type { PushMessage } from '../../platform/push';
import type * as Alerts from '../alert';
import type * as AppCallbacks from '../appCallbacks';
import { installFakeService } from '../service/fakeService';
import type * as Http from '../service/http';
import type * as Push from './push';

jest.mock('../../platform/secretStore');
jest.mock('../../platform/links');
jest.mock('./openNotice', () => ({ openNotice: jest.fn() }));
// From API level 33, Android asks the player for permission to show notifications. The package
// name is what the settings tests expect to see opened.
jest.mock('../../platform/deviceProfile', () => ({
  getAndroidApiLevel: () => 33,
  DeviceProfile: { getConstants: () => ({ packageName: 'oyun' }) },
}));
jest.mock('../../platform/permissions', () => ({ permissions: { check: jest.fn(), request: jest.fn() } }));

/**
 * Lives outside the mocked module, so its entries survive `jest.resetModules`. The "mock" prefix
 * lets the hoisted `jest.mock` factory below refer to it.
 */
const mockStored = new Map<string, string>();
jest.mock('../../platform/unencryptedStore', () => ({
  unencryptedStore: {
    get: async (key: string) => mockStored.get(key) ?? null,
    set: async (key: string, text: string) => void mockStored.set(key, text),
    remove: async (key: string) => void mockStored.delete(key),
  },
}));

/** The phone's push service: the data that it returns and its listeners. */
const mockPhone = {
  token: 'adres' as string | null,
  drop: async () => {},
  startNotice: null as PushMessage | null,
  fresh: (_token: string) => {},
  message: (_message: PushMessage) => {},
  opened: (_message: PushMessage) => {},
};
jest.mock('../../platform/push', () => ({
  // Each method reads `mockPhone` when it is called, so a test can change the token or the outcome
  // of a drop while the app is running.
  getPushClient: () => ({
    token: async () => mockPhone.token,
    dropToken: () => mockPhone.drop(),
    onToken: (listener: typeof mockPhone.fresh) => {
      mockPhone.fresh = listener;
    },
    onMessage: (listener: typeof mockPhone.message) => {
      mockPhone.message = listener;
    },
    onOpened: (listener: typeof mockPhone.opened) => {
      mockPhone.opened = listener;
    },
    startNotice: async () => mockPhone.startNotice,
  }),
}));

/** Loads the module as a newly started app does. */
function startApp() {
  // Also recreates the mocks made by factories, so their call counts start at zero for each start
  // of the app.
  jest.resetModules();
  const { permissions } = require('../../platform/permissions') as typeof Permissions;
  // These modules must be required after the reset. Imported at the top, they would be other
  // instances than the ones `push` uses, and signing in or changing a mock would have no effect on
  // it.
  const phone = {
    push: require('./push') as typeof Push,
    openNotice: (require('./openNotice') as { openNotice: jest.Mock }).openNotice,
    reactions: (require('../appCallbacks') as typeof AppCallbacks).appCallbacks,
    links: jest.mocked(require('../../platform/links') as typeof Links),
    permissions: jest.mocked(permissions),
    alerts: require('../alert') as typeof Alerts,
    signIn: () => (require('../service/http') as typeof Http).setTokens({ access_token: 'erişim' }),
  };
  phone.alerts.registerAlertHost();
  // Permission is granted unless a test says otherwise.
  phone.permissions.check.mockResolvedValue(true);
  phone.links.openNotificationSettings.mockResolvedValue(undefined);
  return phone;
}

const UPLOAD = 'POST /v1/me/push-token';

afterEach(() => {
  // Only these fields and the preferences below are reset. Other stored entries, such as those
  // about opened notices, remain for the tests that follow.
  Object.assign(mockPhone, { token: 'adres', drop: async () => {}, startNotice: null });
  mockStored.delete('okey_app_prefs_v1');
});

/** Waits a moment, for example for another set-up that `initFcm` has started by itself. */
const settle = () => new Promise((resolve) => setTimeout(resolve, 20));

test("sends the phone's push token to the service", async () => {
  const { push, signIn } = startApp();
  signIn();
  const sent = installFakeService({ [UPLOAD]: { json: {} } });
  await expect(push.initFcm()).resolves.toBe('adres');
  await settle();
  // A single upload also shows that the set-up didn't start another one by itself.
  expect(sent.map(({ body }) => body)).toEqual([{ token: 'adres' }]);
});

test('messages for a player who has signed out no longer reach the phone', async () => {
  const first = startApp();
  first.signIn();
  const sent = installFakeService({ [UPLOAD]: { json: {} } });
  await first.push.initFcm();
  mockPhone.drop = async () => {
    throw new Error('no network');
  };
  // Resolves although the drop fails. The token is still valid at this point, so the drop has to
  // be made up for at a later start.
  await first.push.disablePush();

  // The app was closed while offline.
  const second = startApp();
  let drops = 0;
  mockPhone.drop = async () => {
    // The delay keeps the drop running while the next set-up begins. A set-up that didn't wait for
    // it would upload the old token again.
    await settle();
    drops += 1;
    mockPhone.token = `adres ${drops}`;
  };
  second.signIn();
  // Completes the drop left over from the first run before uploading, so the service gets "adres
  // 1" and not "adres".
  await second.push.initFcm();
  // The next player signs in at once.
  void second.push.disablePush();
  // Has to wait for the drop started just above, which turns the token into "adres 2". The set-up
  // after it drops nothing and sends the same token again.
  await second.push.initFcm();
  await second.push.initFcm();
  expect(sent.map(({ body }) => (body as { token: string }).token)).toEqual(['adres', 'adres 1', 'adres 2', 'adres 2']);
});

test('calls during a set-up cause one more set-up', async () => {
  const { push, signIn } = startApp();
  signIn();
  const sent = installFakeService({ [UPLOAD]: { json: {} } });
  // The first call starts a set-up. The other three arrive while it runs and share one more, which
  // makes two uploads rather than four.
  await Promise.all([push.initFcm(), push.initFcm(), push.initFcm(), push.initFcm()]);
  await settle();
  expect(sent).toHaveLength(2);
});

test('retries a refused upload four times, and again after a success', async () => {
  const { push, signIn } = startApp();
  signIn();
  const refused = { status: 500 };
  const sent = installFakeService({
    [UPLOAD]: [refused, refused, refused, refused, refused, { json: {} }, refused, { json: {} }],
  });
  // One attempt and four retries use up the five refusals. Waiting then shows that there is no
  // sixth attempt.
  await push.initFcm();
  await settle();
  expect(sent).toHaveLength(5);
  // This upload succeeds and makes retries available again. The next one is refused once and then
  // accepted, which brings the total from 5 to 8.
  await push.initFcm();
  await push.initFcm();
  await settle();
  expect(sent).toHaveLength(8);
});

test('asks a player who dismisses the permission request only once, however often they return to the app', async () => {
  const { push, permissions, links } = startApp();
  permissions.check.mockResolvedValue(false);
  // The permission request sends the app to the background, and returning sets up push messages again.
  permissions.request.mockImplementation(async () => {
    // Not awaited, because the set-up that is asking can't finish before this request is answered.
    // Waiting here could block both.
    void push.initFcm();
    return 'never';
  });
  await expect(push.initFcm()).resolves.toBeNull();
  await settle();
  // A later return to the app must not ask again, so the count stays at one.
  await push.initFcm();
  expect(permissions.request).toHaveBeenCalledTimes(1);
  expect(links.openNotificationSettings).not.toHaveBeenCalled();
});

test("doesn't ask a player who has turned notifications off until they turn them on again", async () => {
  const { push, permissions } = startApp();
  permissions.check.mockResolvedValue(false);
  permissions.request.mockImplementation(async () => {
    void push.initFcm();
    return 'never';
  });
  // Both rounds use the same running app, so the expected number of requests is cumulative.
  for (const [isOn, requests] of [
    [false, 0],
    [true, 1],
  ] as const) {
    mockStored.set('okey_app_prefs_v1', JSON.stringify({ push: isOn }));
    // Turning the setting on goes through `enablePush`, as opposed to the set-up that runs by
    // itself. The nested `initFcm` above must not lead to a second request.
    await (isOn ? push.enablePush() : push.initFcm());
    await settle();
    expect(permissions.request).toHaveBeenCalledTimes(requests);
  }
});

/**
 * Starts the app on a phone that gives this answer to the permission request. Returns the apps whose settings opened.
 */
async function startWithAnswer(answer: Permissions.PermissionAnswer) {
  // A new start each time, with the earlier answers known only through `mockStored`. Each result
  // covers just this start, because the mocks are new as well.
  const { push, permissions, links } = startApp();
  permissions.check.mockResolvedValue(false);
  permissions.request.mockResolvedValue(answer);
  await push.initFcm();
  // Flattens the argument lists: one call with "oyun" gives ["oyun"], and no call gives an empty
  // list.
  return links.openNotificationSettings.mock.calls.flat();
}

test("opens the phone's settings once, after the player has refused notifications twice", async () => {
  const opened = [];
  // The starts must run one after another, because each depends on what the one before it has
  // stored.
  for (const answer of ['never', 'denied', 'never', 'never'] as const) opened.push(await startWithAnswer(answer));
  // The first "never" opens nothing, since no refusal came before it. The third start follows a
  // "denied" and opens the settings, and the fourth doesn't repeat that.
  expect(opened).toEqual([[], [], ['oyun'], []]);
});

test.each<[Permissions.PermissionAnswer, string | undefined]>([
  ['granted', undefined],
  ['denied', undefined],
  ['never', 'Bildirim izni kapalı'],
])('turning notifications on asks again, even if the player was asked at launch: %s', async (answer, hint) => {
  const { push, permissions, links, alerts } = startApp();
  permissions.check.mockResolvedValue(false);
  permissions.request.mockResolvedValue('denied');
  await push.initFcm();
  permissions.request.mockResolvedValue(answer);
  // The phone's permission state has to agree with the answer, in case it is checked again after
  // the request.
  permissions.check.mockResolvedValue(answer === 'granted');
  expect(await push.enablePush()).toBe(answer === 'granted' ? 'adres' : null);
  // One request comes from the launch and one from `enablePush`.
  expect(permissions.request).toHaveBeenCalledTimes(2);
  // Only "never" shows a hint, because the phone won't ask again. For the other answers there is
  // no alert, and the title is undefined.
  expect(alerts.getCurrentAlert()?.title).toBe(hint);
  expect(links.openNotificationSettings).not.toHaveBeenCalled();
  // A player who was just pointed to the settings isn't sent there at the next start.
  expect(await startWithAnswer('never')).toEqual(answer === 'denied' ? ['oyun'] : []);
});

test('the service has no push token while the player has turned notifications off', async () => {
  const { push, signIn } = startApp();
  signIn();
  const sent = installFakeService({ [UPLOAD]: { json: {} } });
  for (const [isOn, uploads] of [
    [false, 0],
    [true, 1],
  ] as const) {
    // The preference is read again at each set-up, so the change takes effect without a restart.
    mockStored.set('okey_app_prefs_v1', JSON.stringify({ push: isOn }));
    await push.initFcm();
    expect(sent).toHaveLength(uploads);
  }
  // The push service may issue a new token at any time.
  mockStored.set('okey_app_prefs_v1', JSON.stringify({ push: false }));
  // Acts as the push service issuing a new token by itself. The preference is off again, so the
  // count stays at the one upload from before.
  mockPhone.fresh('yeni adres');
  await settle();
  expect(sent).toHaveLength(1);
});

test("drops a push token that an earlier version sent to the service against the player's wish", async () => {
  const { push, signIn } = startApp();
  signIn();
  const sent = installFakeService({ [UPLOAD]: { json: {} } });
  mockStored.set('okey_app_prefs_v1', JSON.stringify({ push: false }));
  // A stored token next to a preference that is off means that the service may still know it.
  mockStored.set('fcm_token', 'eski adres');
  mockPhone.drop = jest.fn(async () => {});
  await push.initFcm();
  // The second set-up finds nothing left to drop, so the count stays at one and nothing is
  // uploaded.
  await push.initFcm();
  expect([jest.mocked(mockPhone.drop).mock.calls.length, sent]).toEqual([1, []]);
});

test("an unanswered permission request doesn't hold up the set-up", async () => {
  jest.useFakeTimers();
  const { push, permissions } = startApp();
  permissions.check.mockResolvedValue(false);
  // This promise never settles, like a dialog that the player leaves open.
  permissions.request.mockReturnValue(new Promise(() => undefined));
  const run = push.initFcm();
  // The set-up must have stopped waiting for the answer by now. It then resolves to the token,
  // although permission hasn't been granted.
  await jest.advanceTimersByTimeAsync(2000);
  await expect(run).resolves.toBe('adres');
  jest.useRealTimers();
});

test('opens a tapped notice once, even if the phone reports it again at the next start', async () => {
  const notice = { messageId: 'm1', data: { kind: 'follow', userId: 'u5' } };
  const first = startApp();
  await first.push.initFcm();
  // Acts as a tap while the app is running. Fields that the message lacks reach `openNotice` as
  // empty strings.
  mockPhone.opened(notice);
  await settle();
  expect(first.openNotice).toHaveBeenCalledWith({ screen: '', refId: '', kind: 'follow', userId: 'u5' });

  // The phone hands over the same notice as the one that started the app. Its id was stored by the
  // first run, so it isn't opened again.
  mockPhone.startNotice = notice;
  const second = startApp();
  await second.push.initFcm();
  await settle();
  expect(second.openNotice).not.toHaveBeenCalled();

  // A new id is opened. The table's id arrives as `tableId` and is passed on as `refId`.
  mockPhone.startNotice = { messageId: 'm2', data: { kind: 'table_invite', tableId: 't4' } };
  const third = startApp();
  await third.push.initFcm();
  await settle();
  expect(third.openNotice).toHaveBeenCalledWith({ screen: '', refId: 't4', kind: 'table_invite', userId: '' });

  // An app in the background may receive the same notice in two ways at once.
  const { firstOpen } = third.push;
  // Both calls start before either has finished with the store, yet only one may win. Reading and
  // marking the id must therefore not interleave.
  await expect(Promise.all([firstOpen('m5'), firstOpen('m5')])).resolves.toEqual([true, false]);
});

test("opens a notice that started the app's window after its code was already running", async () => {
  const { push, openNotice } = startApp();
  await push.initFcm();
  // Set after the first set-up, so only a later one can find it. The two that follow both see it,
  // but it opens once.
  mockPhone.startNotice = { messageId: 'm3', data: { screen: 'Shop' } };
  await push.initFcm();
  await push.initFcm();
  await settle();
  expect(openNotice.mock.calls).toEqual([[{ screen: 'Shop', refId: '', kind: '', userId: '' }]]);
});

test('in the foreground, only handles messages about calls', async () => {
  const { push, reactions, openNotice } = startApp();
  reactions.checkIncomingCall = jest.fn();
  reactions.callEnded = jest.fn();
  await push.initFcm();
  mockPhone.message({ data: { kind: 'call' } });
  mockPhone.message({ data: { kind: 'call_end' } });
  // A player who is using the app shouldn't be taken to another screen by a message that they
  // haven't tapped.
  mockPhone.message({ data: { kind: 'follow', userId: 'u5' } });
  await settle();
  expect(reactions.checkIncomingCall).toHaveBeenCalledTimes(1);
  // The message names no call, so the callback receives an empty string.
  expect(reactions.callEnded).toHaveBeenCalledWith('');
  expect(openNotice).not.toHaveBeenCalled();
});
