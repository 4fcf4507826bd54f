import { NativeModules } from 'react-native';

export interface AppExitReport {
  versionName?: string;
  versionCode?: number;
  sdkInt?: number;
  rssKbNow?: number;
  breadcrumb?: string;
  exits?: unknown[];
  /** The text that `recordJsError` stored last, until it is marked as reported. */
  jsError?: string;
  newestExitAt?: number;
}

/** Saves data on the phone that would otherwise be lost in a crash. */
export interface ExitReporterModule {
  collect(): Promise<AppExitReport>;
  recordJsError(text: string): void;
  markReported(at: number): void;
  breadcrumb(text: string): void;
}

/** Null unless the Android project contains this native module. */
export const ExitReporter: ExitReporterModule | null = NativeModules.ExitReporter ?? null;
