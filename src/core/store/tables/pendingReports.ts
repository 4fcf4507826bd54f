import { unencryptedStore } from '../../../platform/unencryptedStore';
import { isRecord } from '../../lookup';
import { api, type LeaveOptions, type PhoneMatchResult, PLAY_ID_WITHOUT_MATCH } from '../../service/api';
import { getAccessToken } from '../../service/http';
import { sendLeaveNotice } from '../../service/leaveNotice';
import { isRetryable, refusalOf } from '../../service/refusal';
import { type CurrentGame, isMatchRunning, isServerTable } from '../currentGame';
import { internalStoreState, type PendingMatchReport } from '../internalStoreState';
import { mapUser } from '../records';
import { balanceResponseReceiver, refreshOwnUser } from '../staleResponses';
import type { Store } from '../storeTypes';
import { applyMatchGains, type MatchSettlement } from './matchResults';
import { isTableOpenInOtherWindow } from './openInOtherWindow';

const PENDING_REPORTS_KEY = '@pavra/partings_v1';
const FIRST_PAUSE_MS = 2000;
const MAX_PAUSE_MS = 30_000;
/** Maximum time for which `settleLeave` waits. */
const TIMEOUT_MS = 4000;

let delivery: Promise<void> | null = null;
let pause = FIRST_PAUSE_MS;

function saveReports(): void {
  const storedReports = internalStoreState.pendingReports.map(({ token, atResults, counted, ...one }) => one);
  void (storedReports.length
    ? unencryptedStore.set(PENDING_REPORTS_KEY, JSON.stringify(storedReports))
    : unencryptedStore.remove(PENDING_REPORTS_KEY));
}

function dropReport(report: PendingMatchReport): void {
  internalStoreState.pendingReports = internalStoreState.pendingReports.filter((one) => one !== report);
  saveReports();
}

/**
 * Returns the player's pending reports for this table. There can be several, for example after requests for the same
 * seat that got no response.
 */
const reportsAt = ({ getState }: Store, tableId: string) =>
  internalStoreState.pendingReports.filter((one) => one.tableId === tableId && one.userId === getState().user.id);

function updateReport(store: Store, tableId: string, changes: Partial<PendingMatchReport>): void {
  const [report] = reportsAt(store, tableId);
  if (report) Object.assign(report, changes);
  else
    internalStoreState.pendingReports.push({
      userId: store.getState().user.id,
      tableId,
      token: getAccessToken(),
      ...changes,
    });
  saveReports();
}

const withLeaveTime = (leave: LeaveOptions): LeaveOptions => ({ ...leave, leftAt: Date.now() });

/**
 * Stores a leave for the table whose match has just ended or been closed by an error. The leave isn't sent while the
 * player still has the table open. If the app closes there, the leave can be sent at the next start.
 */
function noteMatchEnd(store: Store, { tableId, playId }: CurrentGame): void {
  if (!reportsAt(store, tableId).some(({ leave }) => leave))
    updateReport(store, tableId, { leave: withLeaveTime({ playId }), atResults: true });
}

/** Reports a match that was played on this phone. Resolves once the service has counted or refused it. */
export function reportMatchResult(store: Store, tableId: string, result: PhoneMatchResult): Promise<MatchSettlement> {
  return new Promise((counted) => {
    const { game } = store.getState();
    const playId = game?.tableId === tableId ? game.playId : undefined;
    updateReport(store, tableId, { result: { ...result, ...(playId && { playId }) }, gamesBefore: undefined, counted });
    void deliver(store);
  });
}

/**
 * Whether the result of the last match at this table is still being sent. Until it arrives, the service may still show
 * that match.
 */
export const isResultPending = (store: Store, tableId: string): boolean =>
  reportsAt(store, tableId).some(({ result }) => result !== undefined);

export const hasDueLeaveOrResult = (store: Store, tableId: string): boolean => reportsAt(store, tableId).some(isDue);

/**
 * Gives up the player's seat. The service is notified in the background, once it can be reached. If the player has
 * continued at the table with another phone since, a late leave changes nothing.
 */
export function leaveSeat(store: Store, tableId: string, leave: LeaveOptions): void {
  updateReport(store, tableId, { leave: withLeaveTime(leave), atResults: false });
  void deliver(store);
}

/**
 * Call this before requesting a seat. The returned function gives the seat up for the player who is signed in now, even
 * after they have signed out.
 */
export function seatReleaser(store: Store): (tableId: string) => void {
  const player = { userId: store.getState().user.id, token: getAccessToken() };
  return (tableId) => {
    internalStoreState.pendingReports.push({
      ...player,
      tableId,
      leave: withLeaveTime({ playId: PLAY_ID_WITHOUT_MATCH }),
    });
    saveReports();
    void deliver(store);
  };
}

/**
 * Cancels the unsent leave of a player who sits at this table again or whose match goes on. An unsent result stays,
 * because it belongs to the previous match.
 */
export function cancelLeave(store: Store, tableId: string): void {
  for (const report of reportsAt(store, tableId)) {
    report.leave = undefined;
    if (report.result) saveReports();
    else dropReport(report);
  }
}

/**
 * Sends the pending reports and waits for the responses, but not longer than `TIMEOUT_MS`. Call this before requesting
 * a seat, because the service gives nobody two.
 */
export function settleLeave(store: Store): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, TIMEOUT_MS);
    void deliver(store).then(() => {
      clearTimeout(timer);
      resolve();
    });
  });
}

/**
 * Sends the player's unsent reports as soon as they sign in. Also stores a leave when a match ends. Set up once, with
 * the store.
 */
export function installMatchReportSender(store: Store): void {
  store.subscribe(({ isAuthenticated, user, game }, previous) => {
    if (game?.matchOver && !previous.game?.matchOver && isServerTable(game.tableId)) noteMatchEnd(store, game);
    // An error had closed the match, but now it goes on, so the player keeps the seat.
    if (previous.game?.matchOver && previous.game.tableId === game?.tableId && isMatchRunning(game))
      cancelLeave(store, game.tableId);
    if (isAuthenticated && !(previous.isAuthenticated && previous.user.id === user.id)) void deliver(store);
  });
}

/** Sends the reports that are due. Those that fail for now are sent again after a pause. */
function deliver(store: Store): Promise<void> {
  clearTimeout(internalStoreState.retryTimer);
  delivery ??= deliverAll(store).finally(() => {
    delivery = null;
  });
  return delivery;
}

async function deliverAll(store: Store): Promise<void> {
  internalStoreState.restored ??= restoreReports(store);
  await internalStoreState.restored;
  const tried = new Set<PendingMatchReport>();
  for (;;) {
    const next = internalStoreState.pendingReports.find((one) => isDue(one) && !tried.has(one) && tokenFor(store, one));
    if (!next) break;
    if (!(await sendReport(store, next))) tried.add(next);
  }
  if (tried.size === 0) {
    pause = FIRST_PAUSE_MS;
    return;
  }
  internalStoreState.retryTimer = setTimeout(() => void deliver(store), pause);
  pause = Math.min(MAX_PAUSE_MS, 2 * pause);
}

const isDue = ({ result, leave, atResults }: PendingMatchReport) => Boolean(result || (leave && !atResults));

/**
 * Loads the reports that earlier runs of the app left unsent, except for tables that this run has open or has reports
 * for. If a report contains a leave, the app can send that now, unless another window of the browser still has the
 * table open.
 */
async function restoreReports({ getState }: Store): Promise<void> {
  const stored = await Promise.all(
    parse(await unencryptedStore.get(PENDING_REPORTS_KEY).catch(() => null)).map(async (one) => ({
      ...one,
      atResults: await isTableOpenInOtherWindow(one.tableId),
    })),
  );
  const { lobbyTable, game } = getState();
  const openTableIds = [
    lobbyTable?.id,
    game?.tableId,
    ...internalStoreState.pendingReports.map(({ tableId }) => tableId),
  ];
  internalStoreState.pendingReports.unshift(...stored.filter(({ tableId }) => !openTableIds.includes(tableId)));
}

function parse(text: string | null): PendingMatchReport[] {
  try {
    const stored: unknown = JSON.parse(text ?? '[]');
    const isPendingReport = (one: unknown) =>
      isRecord(one) && typeof one.userId === 'string' && typeof one.tableId === 'string';
    return Array.isArray(stored) ? stored.filter(isPendingReport) : [];
  } catch {
    return [];
  }
}

const tokenFor = ({ getState }: Store, { userId, token }: PendingMatchReport) =>
  (getState().user.id === userId && getAccessToken()) || token;

/**
 * Whether the service has already counted this match although its response was lost. If the service has given the match
 * no id, it might count a repeated result twice. Otherwise it just repeats its whole response, so there is nothing to
 * check.
 */
async function isCounted(report: PendingMatchReport, token: string): Promise<boolean> {
  if (report.result?.playId) return false;
  const { user } = await api.me(token);
  if (!isRecord(user)) throw new Error('no record in the response');
  const { gamesPlayed = 0 } = mapUser(user);
  if (report.gamesBefore === undefined) {
    report.gamesBefore = gamesPlayed;
    saveReports();
  }
  return gamesPlayed > report.gamesBefore;
}

/**
 * Sends the report's match result or, if it has none, its leave. Resolves to false if the app should try again after a
 * pause.
 */
async function sendReport(store: Store, report: PendingMatchReport): Promise<boolean> {
  const token = tokenFor(store, report)!;
  const isCurrentPlayer = () => store.getState().user.id === report.userId;
  const { result, leave, tableId } = report;
  const applyBalance = balanceResponseReceiver(store);
  try {
    if (result) {
      const answer = (await isCounted(report, token)) ? { ok: true } : await api.reportGame(result, token);
      if (isCurrentPlayer()) applyBalance(answer.chips);
      if (isCurrentPlayer()) applyMatchGains(store, { ok: true, ...answer, chips: null }, result.result);
      report.counted?.({ ok: true, ...answer });
    } else {
      const { chips } = await api.leaveTable(tableId, { ...leave, token });
      if (isCurrentPlayer()) applyBalance(chips);
    }
  } catch (error) {
    if (refusalOf(error)?.status === 401 && token !== getAccessToken()) {
      // The token of a player who has signed out can't be renewed. Their next sign-in brings a new one.
      report.token = undefined;
      return true;
    }
    if (isRetryable(error)) return false;
    report.counted?.({ ok: false, refused: true });
    // The player may have given up the seat on another phone, which can cost chips.
    if (result && isCurrentPlayer()) void refreshOwnUser(store);
  }
  report.result = undefined;
  if (!result) sendLeaveNotice(token, tableId);
  // Leaving a match can count as a loss, so reload the player's record.
  if (!result && leave?.playId && isCurrentPlayer()) void refreshOwnUser(store);
  if (!result || !report.leave) dropReport(report);
  else saveReports();
  return true;
}
