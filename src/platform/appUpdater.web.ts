import type { AppUpdaterModule } from './appUpdater';

export type { AppUpdaterModule };

/** A page is always the newest one. */
export const AppUpdater: AppUpdaterModule | null = null;

export const onUpdateProgress =
  (_listener: (progress: { received?: unknown; total?: unknown }) => void): (() => void) =>
  () =>
    undefined;
