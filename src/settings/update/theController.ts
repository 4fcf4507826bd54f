import { UPDATE_MANIFEST_URL } from '../../core/buildConfig';
import { AppUpdater, onUpdateProgress } from '../../platform/appUpdater';
import { isInGameNow } from './isInGameNow';
import { fetchLatestRelease } from './release';
import { createUpdateController, type UpdateController } from './updateController';

const countOf = (value: unknown) => (typeof value === 'number' ? value : 0);

let controller: UpdateController | null | undefined;

/** Returns the app's only update controller, or null if this build has no updater or no HTTPS address for it. */
export function getUpdateController(): UpdateController | null {
  // The app installs the package that the manifest names. HTTPS keeps others from changing the manifest on the way.
  const canUpdate = AppUpdater && UPDATE_MANIFEST_URL.startsWith('https://');
  controller ??= canUpdate
    ? createUpdateController({
        native: AppUpdater!,
        fetchLatest: () => fetchLatestRelease(),
        subscribeProgress: (listener) =>
          onUpdateProgress(({ received, total }) => listener(countOf(received), countOf(total))),
        canShow: () => !isInGameNow(),
      })
    : null;
  return controller;
}
