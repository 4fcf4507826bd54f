import type { AppUpdaterModule } from './appUpdater';

export type { AppUpdaterModule };

/** A page needs no updater: each time it loads, it gets the build that the server has now. */
export const AppUpdater: AppUpdaterModule | null = null;

export const onUpdateProgress =
  (_listener: (progress: { received?: unknown; total?: unknown }) => void): (() => void) =>
  () =>
    undefined;
