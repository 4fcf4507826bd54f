import { OutdatedResponseGuard } from '../responseGuard';
import type { LeaveOptions, PhoneMatchResult } from '../service/api';
import { unstartedStopwatch } from '../stopwatch';
import type { MatchSettlement } from './tables/matchResults';

/**
 * A match result or a leave that the service hasn't confirmed yet. It is stored on the phone, because a lost result
 * could cost the player the pot, and a lost leave could keep them from every other table.
 */
export interface PendingMatchReport {
  userId: string;
  tableId: string;
  /**
   * The result of a match that was played on this phone. It is sent before the leave, as only seated players are paid.
   */
  result?: PhoneMatchResult;
  /** Number of matches that the service had counted for the player before it received this result. */
  gamesBefore?: number;
  /** Absent if only a result has to be sent. */
  leave?: LeaveOptions;
  /**
   * The player's access token, in case they have signed out by the time this is sent. It isn't saved with the report.
   */
  token?: string | null;
  /** The leave isn't due yet, because the player had the table open, perhaps in another window. */
  atResults?: boolean;
  counted?: (answer: MatchSettlement) => void;
}

/**
 * Internal state that the store's actions share. Most of these values keep a late timer or response from overwriting
 * newer state. There is one record for the whole app.
 */
export const internalStoreState = {
  /** The last bot turn that was started. Its timers do nothing once this has changed. */
  botChain: null as { key: string; token: number } | null,
  /** Token of the last bot turn. Each bot turn gets the next number. */
  botToken: 0,
  /**
   * In tile matches, the latest turn for which the host has set no deadline, and when the turn's clock started. Stored
   * here because reopening the screen must not restart the clock.
   */
  lastTurn: null as { key: string; startedAt: number } | null,
  /** Timer for the next save of the 101 match on this phone. */
  autosaveTimer: null as ReturnType<typeof setTimeout> | null,
  /**
   * Grows with each balance from the service that the app applies, except the one in the response to a sign-in. If it
   * has grown since a request was sent, the balance in the response to that request may be outdated.
   */
  balanceVersion: 0,
  /** Grows with each sign-out, and with each sign-in that doesn't just link the current account. */
  signIns: 0,
  /**
   * These guards detect outdated responses. Several places request the same data, and the player can change it in
   * between.
   */
  me: new OutdatedResponseGuard(),
  blocks: new OutdatedResponseGuard(),
  tables: new OutdatedResponseGuard(),
  threads: new OutdatedResponseGuard(),
  notices: new OutdatedResponseGuard(),
  daily: new OutdatedResponseGuard(),
  /** The value of `signIns` for which a daily reward is being claimed; null if none is. */
  claimingIn: null as number | null,
  /** Stopwatch since the last call of `dailyStatusResponseReceiver`. */
  sinceDailyAsked: unstartedStopwatch,
  /**
   * When the service's day ends, as it last reported: `inMs` milliseconds after that report. `since` returns the
   * milliseconds since the report.
   */
  dayEnd: null as { inMs: number; since: () => number } | null,
  pendingReports: [] as PendingMatchReport[],
  /** Resolves once the reports that earlier runs of the app left unsent have been loaded. */
  restored: null as Promise<void> | null,
  /**
   * Whether a seat request has failed, but not been refused, since the last successful one. If so, the service may have
   * given the player a seat without their knowing, and the app may give up that seat. If not, a seat that this phone
   * doesn't know of may be in use on the player's other phone, so the app leaves it alone.
   */
  mayBeSeated: false,
  /** Timer for the next attempt to send `pendingReports`. */
  retryTimer: undefined as ReturnType<typeof setTimeout> | undefined,
};

/**
 * Returns a function that checks whether nobody has signed in or out since this call. A guest who links a Google
 * account stays signed in, so that doesn't count.
 */
export function sameSignInGuard(): () => boolean {
  const { signIns } = internalStoreState;
  return () => internalStoreState.signIns === signIns;
}
