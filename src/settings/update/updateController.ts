import { isRecord } from '../../core/lookup';
import type { AppUpdaterModule } from '../../platform/appUpdater';
import { isNewerVersion, type Release } from './release';
import {
  type AppUpdateAction,
  canSnooze,
  downloadErrorText,
  initialUpdateState,
  isUpdateWaitingForPlayer,
  reduceUpdate,
  retryKind,
  type UpdateState,
} from './updateState';

/** Milliseconds after a check during which returning to the app doesn't start another one. */
export const CHECK_THROTTLE_MS = 60_000;

const NO_FILE_TEXT = 'Güncelleme dosyası bulunamadı. Yeniden indirilecek.';
const NO_INSTALLER_TEXT = 'Kurulum penceresi açılamadı. Tekrar deneyin.';
const NO_SETTINGS_TEXT =
  'Ayarlar açılamadı. Ayarlar → Uygulamalar → Pavra Okey →"Bilinmeyen uygulamaları yükle"yi açın.';

export interface UpdateControllerOptions {
  native: AppUpdaterModule;
  fetchLatest: () => Promise<Release | null>;
  /** Returns a function that unsubscribes. */
  subscribeProgress: (listener: (received: number, total: number) => void) => () => void;
  now?: () => number;
  /** Whether the update may be shown now. */
  canShow?: () => boolean;
}

export type UpdateController = ReturnType<typeof createUpdateController>;

const codeOf = (error: unknown): string => (isRecord(error) && 'code' in error ? String(error.code) : '');

/** Runs a step that the update can do without, and ignores its errors. */
async function quietly(run: () => unknown): Promise<void> {
  try {
    await run();
  } catch {}
}

/** Finds a newer build, downloads it and guides the player through its installation. */
export function createUpdateController({
  native,
  fetchLatest,
  subscribeProgress,
  now = Date.now,
  canShow = () => true,
}: UpdateControllerOptions) {
  let state = initialUpdateState;
  const listeners = new Set<(state: UpdateState) => void>();
  let pendingCheck: Promise<void> | null = null;
  let lastCheckAt = Number.NEGATIVE_INFINITY;
  let pendingInstall: Promise<void> | null = null;
  /**
   * Version of the last release whose download started automatically. Until the app restarts, a release gets only one
   * such download, because the player may have cancelled it.
   */
  let autoDownloadedVersion: number | null = null;

  function apply(action: AppUpdateAction) {
    const next = reduceUpdate(state, action);
    if (next === state) return;
    state = next;
    for (const listener of listeners) listener(state);
  }

  async function findUpdate() {
    try {
      const { selfUpdate, versionCode, metered } = await native.getInfo();
      if (!selfUpdate) return;
      const release = await fetchLatest();
      if (release && isNewerVersion(release.versionCode, versionCode)) {
        apply({ type: 'FOUND', release, metered, now: now() });
        autoDownload();
        return;
      }
      apply({ type: 'NONE' });
      // This build is the newest, so a package that is still on the phone is no longer needed.
      if (release) void quietly(() => native.cleanup());
    } catch {
      // Without a connection, the state stays as it is.
    }
  }

  function check(force = false): Promise<void> {
    if (pendingCheck) return pendingCheck;
    const canCheck = state.phase === 'idle' || isUpdateWaitingForPlayer(state);
    if (!canCheck || (!force && now() - lastCheckAt < CHECK_THROTTLE_MS)) return Promise.resolve();
    lastCheckAt = now();
    pendingCheck = findUpdate().finally(() => {
      pendingCheck = null;
    });
    return pendingCheck;
  }

  function autoDownload() {
    const { phase, release, metered } = state;
    if (phase !== 'available' || !release || metered || release.versionCode === autoDownloadedVersion || !canShow())
      return;
    autoDownloadedVersion = release.versionCode;
    void startDownload();
  }

  async function startDownload(): Promise<void> {
    const { release } = state;
    if (!release || !isUpdateWaitingForPlayer(state)) return;
    apply({ type: 'DOWNLOAD' });
    // A cancelled download may still report its progress or result after another release has replaced this one.
    const isCurrentRelease = () => state.release === release;
    const stopListening = subscribeProgress((received, total) => {
      if (isCurrentRelease()) apply({ type: 'PROGRESS', received, total });
    });
    try {
      const path = await native.download(release.url, release.sha256, release.size);
      if (!isCurrentRelease()) return;
      apply({ type: 'DOWNLOADED', path });
    } catch (error) {
      const code = codeOf(error);
      if (code !== 'E_CANCELLED' && isCurrentRelease()) apply({ type: 'FAILED', message: downloadErrorText(code) });
      return;
    } finally {
      stopListening();
    }
    if (state.phase === 'ready' && canShow()) await install();
  }

  function install(): Promise<void> {
    pendingInstall ??= openInstaller().finally(() => {
      pendingInstall = null;
    });
    return pendingInstall;
  }

  async function openInstaller() {
    const { path } = state;
    if (!path) return;
    try {
      if (await native.canInstall()) {
        await native.install(path);
        apply({ type: 'INSTALLER_OPENED' });
      } else apply({ type: 'NEED_PERMISSION' });
    } catch (error) {
      const code = codeOf(error);
      if (code === 'E_PERMISSION') apply({ type: 'NEED_PERMISSION' });
      else if (code === 'E_FILE') apply({ type: 'FAILED', message: NO_FILE_TEXT, dropFile: true });
      else apply({ type: 'FAILED', message: NO_INSTALLER_TEXT });
    }
  }

  /**
   * Opens the installer if the player has allowed that in the phone's settings by now, but never over a game or a call.
   */
  async function installOnceAllowed() {
    const isAllowed = await native.canInstall().catch(() => false);
    if (isAllowed && state.phase === 'permission' && canShow()) await install();
  }

  return {
    getState: () => state,
    subscribe(listener: (state: UpdateState) => void) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    check,
    startDownload,
    install,
    async openSettings() {
      try {
        await native.openInstallSettings();
      } catch {
        apply({ type: 'FAILED', message: NO_SETTINGS_TEXT });
      }
    },
    /** Call this when the app returns to the foreground. */
    onForeground: () => (state.phase === 'permission' ? installOnceAllowed() : check()),
    /** Call this when the prompt becomes visible. */
    resume() {
      if (!canShow()) return;
      autoDownload();
      if (state.phase === 'ready') void install();
      if (state.phase === 'permission') void installOnceAllowed();
    },
    snooze() {
      if (!canSnooze(state)) return;
      if (state.phase === 'downloading') void quietly(() => native.cancel());
      apply({ type: 'SNOOZE', now: now() });
    },
    retry() {
      const kind = retryKind(state);
      if (kind === 'install') void install();
      if (kind === 'download') void startDownload();
    },
  };
}
