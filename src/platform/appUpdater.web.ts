import type { AppUpdaterModule } from './appUpdater';

export type { AppUpdaterModule };

/** A page needs no updater: the server always delivers the newest build. */
export const AppUpdater: AppUpdaterModule | null = null;

export const onUpdateProgress =
  (_listener: (progress: { received?: unknown; total?: unknown }) => void): (() => void) =>
  () =>
    undefined;
