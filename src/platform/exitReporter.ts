import { NativeModules } from 'react-native';

export interface ExitReport {
  versionName?: string;
  versionCode?: number;
  sdkInt?: number;
  rssKbNow?: number;
  breadcrumb?: string;
  exits?: unknown[];
  /** What `recordJsError` stored last, until it is marked as reported. */
  jsError?: string;
  newestExitAt?: number;
}

/** Keeps on the phone what a crash would take along. */
export interface ExitReporterModule {
  collect(): Promise<ExitReport>;
  recordJsError(text: string): void;
  markReported(at: number): void;
  breadcrumb(text: string): void;
}

/** Absent unless the Android project brings a module of this name. */
export const ExitReporter: ExitReporterModule | null = NativeModules.ExitReporter ?? null;
