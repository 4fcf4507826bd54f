import type { AppUpdaterModule } from '../../platform/appUpdater';
import type { Release } from './release';
import { CHECK_THROTTLE_MS, createUpdateController } from './updateController';
import { SNOOZE_MS } from './updateState';

const release: Release = {
  versionCode: 41,
  versionName: '2.4',
  url: 'https://ornek.test/app.apk',
  sha256: 'ab'.repeat(32),
  size: 1000,
  notes: '',
  mandatory: false,
};
const failure = (code: string) => Object.assign(new Error(code), { code });
const settle = () => new Promise<void>((done) => setImmediate(done));

/** Returns an update controller on a simulated phone. */
function simulatePhone(offered: Partial<Release> | null = {}) {
  const phone = {
    host: (offered && { ...release, ...offered }) as Release | null | 'offline',
    info: { selfUpdate: true, versionCode: 40, metered: false },
    /** How downloads end: "done" or an error code. With "slow", they go on until `endDownload` is called. */
    download: 'done' as string,
    installer: 'opens' as string,
    mayInstall: true,
    busy: false,
    now: 1_000_000,
    calls: [] as string[],
    progress: (_received: number, _total: number) => {},
    endDownload: (_outcome: string) => {},
  };
  const native: AppUpdaterModule = {
    getInfo: async () => {
      phone.calls.push('getInfo');
      return phone.info;
    },
    download: (url, sha256, size) => {
      phone.calls.push('download');
      expect([url, sha256, size]).toEqual([release.url, release.sha256, release.size]);
      return new Promise((resolve, reject) => {
        phone.endDownload = (outcome) => (outcome === 'done' ? resolve('/files/app.apk') : reject(failure(outcome)));
        if (phone.download !== 'slow') phone.endDownload(phone.download);
      });
    },
    cancel: () => {
      phone.calls.push('cancel');
      phone.endDownload('E_CANCELLED');
    },
    cleanup: () => void phone.calls.push('cleanup'),
    canInstall: async () => phone.mayInstall,
    install: async (path) => {
      phone.calls.push(`install ${path}`);
      if (phone.installer !== 'opens') throw failure(phone.installer);
    },
    openInstallSettings: async () => {
      phone.calls.push('settings');
      throw new Error('No such page');
    },
  };
  const update = createUpdateController({
    native,
    fetchLatest: async () => {
      phone.calls.push('fetch');
      if (phone.host === 'offline') throw new TypeError('Network request failed');
      return phone.host;
    },
    subscribeProgress: (listener) => {
      phone.progress = listener;
      return () => {
        phone.progress = () => {};
      };
    },
    now: () => phone.now,
    canShow: () => !phone.busy,
  });
  const phases: string[] = [];
  update.subscribe(({ phase }) => phase !== phases.at(-1) && phases.push(phase));
  const times = (call: string) => phone.calls.filter((one) => one === call).length;
  const look = async () => {
    await update.check(true);
    await settle();
  };
  return { phone, update, phases, times, look };
}

test('finds and downloads a newer build, and opens the installer automatically', async () => {
  const { phone, update, phases, times, look } = simulatePhone();
  await Promise.all([look(), update.check(), update.check()]);
  expect([times('getInfo'), times('fetch')]).toEqual([1, 1]);
  expect(phases).toEqual(['available', 'downloading', 'ready', 'installing']);
  expect(phone.calls.at(-1)).toBe('install /files/app.apk');
  await update.check(true);
  expect(times('getInfo')).toBe(1);
});

test.each([
  [
    'the app comes from a store',
    (phone: ReturnType<typeof simulatePhone>['phone']) => {
      phone.info.selfUpdate = false;
    },
    ['getInfo'],
  ],
  [
    'this build is the newest',
    (phone) => {
      phone.info.versionCode = 41;
    },
    ['getInfo', 'fetch', 'cleanup'],
  ],
  [
    'the server offers nothing',
    (phone) => {
      phone.host = null;
    },
    ['getInfo', 'fetch'],
  ],
  [
    'there is no connection',
    (phone) => {
      phone.host = 'offline';
    },
    ['getInfo', 'fetch'],
  ],
] as [string, (phone: ReturnType<typeof simulatePhone>['phone']) => void, string[]][])(
  'offers no update if %s',
  async (_why, arrange, calls) => {
    const { phone, phases, look } = simulatePhone();
    arrange(phone);
    await look();
    expect(phone.calls).toEqual(calls);
    expect(phases).toEqual([]);
  },
);

test('waits for the player on mobile data, starts automatically on other networks, and checks at most once a minute', async () => {
  const { phone, update, times, look } = simulatePhone();
  phone.info.metered = true;
  await look();
  expect(update.getState()).toMatchObject({ phase: 'available', metered: true });
  phone.info = { ...phone.info, metered: false };
  phone.now += CHECK_THROTTLE_MS - 1;
  await update.onForeground();
  expect(times('getInfo')).toBe(1);
  phone.now += 1;
  await update.onForeground();
  await settle();
  expect(update.getState().phase).toBe('installing');
});

test('hides a cancelled download for an hour, and then waits for the player', async () => {
  const { phone, update, times, look } = simulatePhone();
  phone.download = 'slow';
  await look();
  phone.progress(290, 0);
  expect(update.getState()).toMatchObject({ received: 290, total: 1000 });
  const before = update.getState();
  phone.progress(290, 1000);
  expect(update.getState()).toBe(before);

  const lateProgress = phone.progress;
  update.snooze();
  await settle();
  lateProgress(999, 1000);
  expect(update.getState()).toMatchObject({ phase: 'idle', received: 290 });
  phone.now += SNOOZE_MS - 1;
  await look();
  expect(update.getState().phase).toBe('idle');
  phone.now += 1;
  await look();
  expect(update.getState()).toMatchObject({ phase: 'available', path: null });
  expect(times('download')).toBe(1);

  phone.host = { ...release, mandatory: true };
  await look();
  update.snooze();
  expect(update.getState().phase).toBe('available');
});

test('shows a postponed update again if there is a newer release or it has become mandatory', async () => {
  for (const change of [{ versionCode: 42 }, { mandatory: true }]) {
    const { phone, update, look } = simulatePhone();
    phone.info.metered = true;
    await look();
    update.snooze();
    phone.host = { ...release, ...change };
    await look();
    expect(update.getState()).toMatchObject({ phase: 'available', release: change });
  }
});

test('ignores a download that ends after its release has been replaced', async () => {
  const { phone, update, look } = simulatePhone();
  phone.download = 'slow';
  await look();
  const endFirst = phone.endDownload;
  phone.endDownload = () => {};
  update.snooze();
  phone.host = { ...release, versionCode: 42 };
  await look();
  expect(update.getState()).toMatchObject({ phase: 'downloading', release: { versionCode: 42 } });
  endFirst('done');
  await settle();
  expect(update.getState()).toMatchObject({ phase: 'downloading', path: null });
});

test.each([
  ['E_NETWORK', 'İnternet bağlantısı koptu. Bağlantınızı kontrol edip tekrar deneyin.'],
  ['E_CHECKSUM', 'İndirilen dosya doğrulanamadı. Tekrar deneyin.'],
  ['E_STORAGE', 'Telefonda yeterli boş yer yok. Biraz yer açıp tekrar deneyin.'],
  ['toString', 'Güncelleme indirilemedi. Tekrar deneyin.'],
])('explains a download that failed with %s, and can retry it', async (code, error) => {
  const { phone, update, times, look } = simulatePhone();
  phone.download = code;
  await look();
  expect(update.getState()).toMatchObject({ phase: 'error', error, path: null });
  phone.download = 'done';
  update.retry();
  await settle();
  expect(update.getState().phase).toBe('installing');
  expect(times('download')).toBe(2);
});

test('retries an installer that didn’t open, and downloads a lost file again', async () => {
  const { phone, update, times, look } = simulatePhone();
  phone.installer = 'E_OTHER';
  await look();
  expect(update.getState()).toMatchObject({ phase: 'error', path: '/files/app.apk' });
  phone.installer = 'E_FILE';
  update.retry();
  await settle();
  expect(update.getState()).toMatchObject({ phase: 'error', path: null });
  expect(times('download')).toBe(1);
  phone.installer = 'opens';
  update.retry();
  await settle();
  expect([times('download'), update.getState().phase]).toEqual([2, 'installing']);
});

test('opens the installer as soon as the player has allowed it and isn’t busy', async () => {
  const { phone, update, times, look } = simulatePhone();
  phone.mayInstall = false;
  await look();
  await update.onForeground();
  expect(update.getState().phase).toBe('permission');
  await update.openSettings();
  expect(update.getState()).toMatchObject({ phase: 'error', path: '/files/app.apk' });
  update.retry();
  await settle();
  expect(update.getState().phase).toBe('permission');

  phone.mayInstall = true;
  phone.busy = true;
  await update.onForeground();
  expect(times('install /files/app.apk')).toBe(0);
  phone.busy = false;
  update.resume();
  await settle();
  expect([times('install /files/app.apk'), update.getState().phase]).toEqual([1, 'installing']);
});

test('waits until a game or a call has ended', async () => {
  const { phone, update, times, look } = simulatePhone();
  phone.busy = true;
  await look();
  update.resume();
  expect([times('download'), update.getState().phase]).toEqual([0, 'available']);
  phone.busy = false;
  phone.download = 'slow';
  update.resume();
  phone.busy = true;
  phone.endDownload('done');
  await settle();
  expect(update.getState().phase).toBe('ready');
  phone.busy = false;
  update.resume();
  update.resume();
  await settle();
  expect([times('install /files/app.apk'), update.getState().phase]).toEqual([1, 'installing']);
});
