import { isAppActive, onAppState } from '../../platform/appState';
import { replaceErrorHandler } from '../../platform/errorHandler';
import { type AppExitReport, ExitReporter } from '../../platform/exitReporter';
import { deviceProfile, isLowEnd } from '../device';
import { navigationRef } from '../navigation';
import { api } from '../service/api';

/** A JavaScript error as stored on the phone and sent to the service. */
export interface JsError {
  at: number;
  message: string;
  stack: string;
  componentStack?: string;
  route: string;
  /** The app continued after the error. */
  recovered?: true;
}

export interface ClientLog {
  kind: 'fatal' | 'render' | 'exit';
  app: { versionName: string; versionCode: number };
  device: typeof deviceProfile & { lowEnd: boolean; sdkInt?: number; rssKbNow?: number };
  exits: unknown[];
  jsError: unknown;
  breadcrumb?: string;
}

const FATAL_WINDOW_MS = 30_000;
const MAX_FATAL_ERRORS = 3;
const REPORT_DELAY_MS = 8000;
const BREADCRUMB_INTERVAL_MS = 60_000;
const MAX_EXITS = 8;
const MAX_MESSAGE_LENGTH = 500;
const MAX_STACK_LENGTH = 4000;
const MAX_COMPONENT_STACK_LENGTH = 3000;

let isInstalled = false;
let lastRoute = '';
let fatalTimes: number[] = [];
const listeners = new Set<(message: string) => void>();

/** Installs the error handler. Does nothing without the native `ExitReporter`, which stores what has to be reported. */
export function installCrashReporter(): void {
  if (isInstalled || !ExitReporter) return;
  isInstalled = true;

  replaceErrorHandler((previous) => (error, isFatal) => {
    if (!isFatal) previous(error, isFatal);
    else if (survives(error)) {
      previous(error, false);
      void reportNow('fatal', error);
      for (const listener of listeners) listener(describeError(error).message);
    } else previous(error, true);
  });
  navigationRef.addListener('state', () => {
    const route = currentRoute();
    if (!route || route === lastRoute) return;
    lastRoute = route;
    leaveBreadcrumb();
  });
  setInterval(() => isAppActive() && leaveBreadcrumb(), BREADCRUMB_INTERVAL_MS);
  onAppState((active) => {
    if (!active) leaveBreadcrumb();
  });
  setTimeout(() => void reportPreviousSession(), REPORT_DELAY_MS);
}

/**
 * Registers a listener that offers the player a way to continue. Without one, the app doesn't survive a fatal error.
 */
export function onRecoverableError(listener: (message: string) => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** Stores a fatal error, and returns whether the app can continue after it. */
function survives(error: unknown): boolean {
  // Do this first, in case the app ends now.
  storeError(describeError(error));
  const now = Date.now();
  fatalTimes = [...fatalTimes.filter((time) => now - time < FATAL_WINDOW_MS), now];
  return listeners.size > 0 && fatalTimes.length <= MAX_FATAL_ERRORS;
}

/** Reports an error after which the app continued. */
export async function reportNow(kind: 'fatal' | 'render', error: unknown, componentStack?: string): Promise<boolean> {
  if (!ExitReporter) return false;
  const record: JsError = {
    ...describeError(error),
    ...(componentStack && { componentStack: componentStack.slice(0, MAX_COMPONENT_STACK_LENGTH) }),
    recovered: true,
  };
  try {
    const report = await ExitReporter.collect();
    await api.clientLog(clientLog(kind, report, [], record));
  } catch {
    // Store the error for `reportPreviousSession`.
    storeError(record);
    return false;
  }
  markReported(0);
  return true;
}

/** Reports how earlier runs of the app ended, and the stored error. Does nothing if there is neither. */
export async function reportPreviousSession(): Promise<boolean> {
  if (!ExitReporter) return false;
  try {
    const report = await ExitReporter.collect();
    const exits = (report.exits ?? []).slice(0, MAX_EXITS);
    if (!exits.length && !report.jsError) return false;
    await api.clientLog(clientLog('exit', report, exits, parseOrText(report.jsError)));
    markReported(report.newestExitAt ?? 0);
    return true;
  } catch {
    return false;
  }
}

const clientLog = (kind: ClientLog['kind'], report: AppExitReport, exits: unknown[], jsError: unknown): ClientLog => ({
  kind,
  app: { versionName: report.versionName ?? '', versionCode: report.versionCode ?? 0 },
  device: { ...deviceProfile, lowEnd: isLowEnd(), sdkInt: report.sdkInt, rssKbNow: report.rssKbNow },
  exits,
  jsError,
  breadcrumb: report.breadcrumb,
});

function describeError(error: unknown): JsError {
  const { message, stack } = (error ?? {}) as { message?: unknown; stack?: unknown };
  return {
    at: Date.now(),
    message: String(message || error).slice(0, MAX_MESSAGE_LENGTH),
    stack: String(stack ?? '').slice(0, MAX_STACK_LENGTH),
    route: lastRoute || currentRoute(),
  };
}

function parseOrText(text: string | undefined): unknown {
  if (!text) return null;
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

const currentRoute = (): string => (navigationRef.isReady() ? (navigationRef.getCurrentRoute()?.name ?? '') : '');

const storeError = (record: JsError) => quietly(() => ExitReporter?.recordJsError(JSON.stringify(record)));
const markReported = (at: number) => quietly(() => ExitReporter?.markReported(at));
const leaveBreadcrumb = () =>
  quietly(() => ExitReporter?.breadcrumb(`${lastRoute || currentRoute() || 'boot'}${isLowEnd() ? ' (hafif)' : ''}`));

/** Runs `work` and ignores its errors: a failing reporter must not cause faults of its own. */
function quietly(work: () => void): void {
  try {
    work();
  } catch {}
}
