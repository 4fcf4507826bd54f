import { UPDATE_MANIFEST_URL } from '../../core/buildConfig';
import { AppUpdater, onUpdateProgress } from '../../platform/appUpdater';
import { isInGameNow } from './isInGameNow';
import { fetchLatestRelease } from './release';
import { createUpdateController, type UpdateController } from './updateController';

const countOf = (value: unknown) => (typeof value === 'number' ? value : 0);

let controller: UpdateController | null | undefined;

/** The one controller of the run; null where the app is updated by its store. */
export function getUpdateController(): UpdateController | null {
  // What the manifest names gets installed, so nobody on the way may have written it.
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
