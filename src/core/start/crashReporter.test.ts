/*
 * Runs the crash reporter against a fake native recorder, navigation and service. `startApp` loads
 * a fresh copy of the module, and the tests then throw errors at `phone.handler`. They check what
 * the previous handler received in `phone.errors`, what stays on the phone in `mockPhone`, and
 * what was posted in `sent`. `mockPhone` outlives `startApp`, so calling that twice in one test
 * acts as a restart after a crash.
 */
import type { AppExitReport } from '../../platform/exitReporter';
import { installFakeService } from '../service/fakeService';
import type * as CrashReporter from './crashReporter';

jest.mock('../../platform/appState', () => ({ isAppActive: () => true, onAppState: () => undefined }));
// A low-end device is what puts " (hafif)" behind each breadcrumb expected below.
jest.mock('../device', () => ({ deviceProfile: { model: 'ucuz' }, isLowEnd: () => true }));
/** The current screen. */
const mockScreen = { name: '', changed: () => {} };
jest.mock('../navigation', () => ({
  navigationRef: {
    // An empty name stands for navigation that hasn't mounted yet. The route is then '' and
    // breadcrumbs fall back to "boot".
    isReady: () => mockScreen.name !== '',
    getCurrentRoute: () => mockScreen,
    addListener: (_event: string, listener: () => void) => {
      mockScreen.changed = listener;
    },
  },
}));

/** The phone's crash records. */
const mockPhone = { report: {} as AppExitReport, reported: [] as number[], breadcrumbs: [] as string[] };
jest.mock('../../platform/exitReporter', () => ({
  ExitReporter: {
    collect: async () => mockPhone.report,
    // There is room for one error only, so a later fatal error overwrites an earlier one.
    recordJsError: (text: string) => {
      mockPhone.report.jsError = text;
    },
    // Clearing the report makes the next `collect` find nothing, so a reported error isn't sent
    // twice.
    markReported: (at: number) => {
      mockPhone.reported.push(at);
      mockPhone.report = {};
    },
    breadcrumb: (text: string) => mockPhone.breadcrumbs.push(text),
  },
}));

type ErrorHandler = (error: unknown, isFatal?: boolean) => void;
const phone = { errors: [] as unknown[][], handler: (() => undefined) as ErrorHandler };

const LOG = 'POST /v1/client-log';

/** Starts the app. Its uncaught errors go to `phone.handler`. */
function startApp(): typeof CrashReporter {
  // Resets `isInstalled`, `fatalTimes`, `lastRoute` and the listeners. Without this, a second
  // start in the same test would return early from `installCrashReporter`.
  jest.resetModules();
  phone.errors = [];
  const previous: ErrorHandler = (error, isFatal) => phone.errors.push([error, isFatal]);
  jest.spyOn(ErrorUtils, 'getGlobalHandler').mockReturnValue(previous as never);
  jest.spyOn(ErrorUtils, 'setGlobalHandler').mockImplementation((handler) => {
    phone.handler = handler as ErrorHandler;
  });
  const reporter = require('./crashReporter') as typeof CrashReporter;
  reporter.installCrashReporter();
  return reporter;
}

beforeEach(() => {
  // Must come before `startApp`, which schedules the report and the breadcrumbs. The fake clock
  // also drives `Date.now`, and with it the window for fatal errors.
  jest.useFakeTimers();
  mockPhone.report = {};
  mockPhone.reported = [];
  mockPhone.breadcrumbs = [];
  mockScreen.name = '';
});
afterEach(() => jest.useRealTimers());

test('the app survives three fatal errors within 30 seconds, but not a fourth', async () => {
  const { onRecoverableError } = startApp();
  const sent = installFakeService({ [LOG]: { json: {} } });
  const messages: string[] = [];
  onRecoverableError((message) => messages.push(message));

  // All four errors happen at the same fake time, so the window holds 1, 2, 3 and then 4 of them.
  // The fourth exceeds the limit of 3 and goes to the previous handler as fatal, without reaching
  // the listener.
  for (const message of ['bir', 'iki', 'üç', 'dört']) phone.handler(new Error(message), true);
  expect(messages).toEqual(['bir', 'iki', 'üç']);
  expect(phone.errors.map(([, isFatal]) => isFatal)).toEqual([false, false, false, true]);

  // Exactly 30,000 ms later the old errors no longer count, because their age must be less than
  // the window. The next error is therefore the first of a new window.
  await jest.advanceTimersByTimeAsync(30_000);
  expect(sent.map(({ body }) => body)).toContainEqual(
    expect.objectContaining({ kind: 'fatal', jsError: expect.objectContaining({ message: 'bir', recovered: true }) }),
  );
  phone.handler(new Error('beş'), true);
  expect(phone.errors.at(-1)).toEqual([expect.any(Error), false]);
});

test('without a listener to recover, a fatal error ends the app and is reported at the next start', async () => {
  startApp();
  // A thrown string has neither `message` nor `stack`. The string itself becomes the message, and
  // the stack becomes ''.
  phone.handler('yalın metin', true);
  expect(phone.errors).toEqual([['yalın metin', true]]);

  const sent = installFakeService({ [LOG]: { json: {} } });
  startApp();
  // The previous run is reported 8000 ms after the start, not at once.
  await jest.advanceTimersByTimeAsync(8000);
  expect(sent[0].body).toMatchObject({ kind: 'exit', jsError: { message: 'yalın metin', stack: '', route: '' } });
});

test("passes on an error that isn't fatal without storing it", () => {
  startApp();
  // Skips `survives`, so it is neither stored nor counted towards the limit of fatal errors.
  phone.handler(new Error('küçük'), false);
  expect(phone.errors).toHaveLength(1);
  expect(mockPhone.report.jsError).toBeUndefined();
});

test('a report that the service refuses is stored for the next start', async () => {
  const { reportNow } = startApp();
  installFakeService({ [LOG]: { status: 500 } });
  // The refusal makes `reportNow` resolve to false instead of rejecting, since its caller in the
  // error handler doesn't wait for it.
  await expect(reportNow('render', new Error('ekran'), '\n in Masa')).resolves.toBe(false);
  expect(mockPhone.reported).toEqual([]);
  expect(JSON.parse(mockPhone.report.jsError ?? '')).toMatchObject({ message: 'ekran', recovered: true });
});

test('reports the first eight exits of the previous run, and nothing if there is nothing to report', async () => {
  const { reportPreviousSession } = startApp();
  const sent = installFakeService({ [LOG]: { json: {} } });
  // An empty report returns before anything is sent, which is why one request is expected in total
  // further down.
  await expect(reportPreviousSession()).resolves.toBe(false);
  const exits = Array.from({ length: 12 }, (_, reason) => ({ reason }));
  // The stored text isn't valid JSON, so it is sent as plain text rather than lost. The missing
  // version code becomes 0.
  mockPhone.report = { exits, newestExitAt: 77, jsError: 'bozuk {', versionName: '1.2' };
  await expect(reportPreviousSession()).resolves.toBe(true);
  expect(sent).toHaveLength(1);
  expect(sent[0].body).toMatchObject({
    exits: exits.slice(0, 8),
    jsError: 'bozuk {',
    app: { versionName: '1.2', versionCode: 0 },
  });
  expect(mockPhone.reported).toEqual([77]);
});

test('crash records include the current screen', async () => {
  startApp();
  // One interval passes before any screen is known, which leaves the "boot" breadcrumb. The second
  // "Game" below adds none, because the route hasn't changed.
  await jest.advanceTimersByTimeAsync(60_000);
  for (const name of ['Lobby', 'Game', 'Game']) {
    mockScreen.name = name;
    mockScreen.changed();
  }
  expect(mockPhone.breadcrumbs).toEqual(['boot (hafif)', 'Lobby (hafif)', 'Game (hafif)']);
  phone.handler(new Error('masada'), true);
  expect(JSON.parse(mockPhone.report.jsError ?? '')).toMatchObject({ message: 'masada', route: 'Game' });
});
