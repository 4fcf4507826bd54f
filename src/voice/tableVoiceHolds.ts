import { useCallConfig } from '../core/callConfig';
import { refusalOf } from '../core/service/refusal';
import { useAppStore } from '../core/store';
import { hasTableChat } from '../core/store/currentGame';
import { isAppActive } from '../platform/appState';
import { nativeCall } from '../platform/nativeCall';
import { unencryptedStore } from '../platform/unencryptedStore';
import { engineOwner } from './engine';
import {
  allowAutoListening,
  isListeningAtTable,
  lastVoiceLeaveReason,
  leaveTableVoice,
  myId,
  openTableVoiceSession,
  useTableVoice,
} from './tableSession';
import { callsApi } from './voiceApi';

/** The voice chat continues for up to this long without a screen, for example between lobby and game. */
export const HOLD_GRACE_MS = 2500;
export const QUIET_LEAVE_MS = 20_000;
export const STATUS_POLL_MS = 8000;
const FIRST_POLL_MS = 600;

type Timer = ReturnType<typeof setTimeout>;

const holders = new Map<string, number>();
/** Timers that end the voice chat of tables whose last screen has just closed. */
const graceTimers = new Map<string, Timer>();

let polledTableId: string | null = null;
let pollTimer: Timer | undefined;
/** The voice session in which the latest polls have found nobody talking, and the time of the first of these polls. */
let quiet: { session: unknown; since: number } | null = null;

const now = useTableVoice.getState;

/**
 * Keeps a table's voice chat alive while a screen shows the table, and regularly checks whether to start listening
 * automatically. Returns a function to call when the screen closes.
 */
export function holdTableVoice(tableId: string): () => void {
  if (!hasTableChat(tableId)) return () => {};
  holders.set(tableId, (holders.get(tableId) ?? 0) + 1);
  clearTimeout(graceTimers.get(tableId));
  graceTimers.delete(tableId);

  const { status, tableId: currentTableId } = now();
  if (status !== 'off' && currentTableId && currentTableId !== tableId && !holders.has(currentTableId))
    void leaveTableVoice('unmount');
  if (!lastVoiceLeaveReason(tableId)) allowAutoListening();
  void loadAutoOff().then(() => {
    if (holders.has(tableId) && polledTableId !== tableId) schedulePoll(tableId, FIRST_POLL_MS);
  });

  let isHeld = true;
  return () => {
    if (isHeld) release(tableId);
    isHeld = false;
  };
}

/** Whether a screen shows the table, or did a moment ago. */
export const isTableVoiceNeeded = (tableId: string): boolean => holders.has(tableId) || graceTimers.has(tableId);

function release(tableId: string): void {
  const remaining = (holders.get(tableId) ?? 1) - 1;
  if (remaining > 0) return void holders.set(tableId, remaining);
  holders.delete(tableId);
  if (polledTableId === tableId) {
    clearTimeout(pollTimer);
    polledTableId = null;
  }
  const leave = () => {
    graceTimers.delete(tableId);
    if (lastVoiceLeaveReason(tableId)) allowAutoListening();
    if (now().tableId === tableId) void leaveTableVoice('unmount');
  };
  graceTimers.set(tableId, setTimeout(leave, HOLD_GRACE_MS));
}

// ---- Automatic listening

function schedulePoll(tableId: string, afterMs: number): void {
  clearTimeout(pollTimer);
  polledTableId = tableId;
  pollTimer = setTimeout(() => void poll(tableId), afterMs);
}

async function poll(tableId: string): Promise<void> {
  const isWanted = () => holders.has(tableId) && polledTableId === tableId && !now().pollDisabled;
  if (!isWanted()) return;
  let delayMs = STATUS_POLL_MS;
  try {
    if (isPollUseful(tableId)) {
      const { pollSeconds = 0, autoListen, speakers } = await callsApi.tableStatus(tableId);
      if (pollSeconds >= 3) delayMs = 1000 * pollSeconds;
      if (isListeningAtTable(tableId)) leaveIfQuiet(autoListen === true, speakers);
      else if (autoListen && (speakers ?? 0) > 0) await autoListenTable(tableId);
    }
  } catch (error) {
    if (refusalOf(error)?.status === 404) useTableVoice.setState({ pollDisabled: true });
  }
  if (isWanted()) schedulePoll(tableId, delayMs);
}

/** Whether listening may start without the player's action. */
function mayAutoListen(tableId: string): boolean {
  const { ready, autoListen } = useCallConfig.getState().table;
  const leaveReason = lastVoiceLeaveReason(tableId);
  // If the voice chat has moved to another window or phone of this player, it stays there. Otherwise, two that listen
  // automatically would keep taking it from each other.
  return ready && autoListen && !now().autoOff && leaveReason !== 'user' && leaveReason !== 'elsewhere';
}

/** Whether to poll the service, which is useful only for players who are listening here or could start to. */
function isPollUseful(tableId: string): boolean {
  if (!isAppActive() || engineOwner() === 'call' || useAppStore.getState().user.isGuest) return false;
  const { status, busy } = now();
  return isListeningAtTable(tableId) ? !busy : status === 'off' && mayAutoListen(tableId);
}

function leaveIfQuiet(allowed: boolean, speakers = 1): void {
  const { sessionId } = now();
  if (!allowed) return void leaveTableVoice('quiet');
  if (speakers > 0) quiet = null;
  else if (quiet?.session !== sessionId) quiet = { session: sessionId, since: Date.now() };
  else if (Date.now() - quiet.since >= QUIET_LEAVE_MS) void leaveTableVoice('quiet');
}

/**
 * Starts listening if all conditions are met. Shows no error if that fails. Resolves to whether listening has started.
 */
export async function autoListenTable(tableId: string): Promise<boolean> {
  const isAllowed = () =>
    // `isTableVoiceNeeded` would also be true for a moment after the match has moved to another window. This one must
    // not take the voice chat from it.
    holders.has(tableId) &&
    now().status === 'off' &&
    mayAutoListen(tableId) &&
    engineOwner() !== 'call' &&
    !useAppStore.getState().user.isGuest &&
    isAppActive();
  // A phone in silent mode must not start to play voices automatically.
  if (!isAllowed() || (await nativeCall.ringerSilent()) || !isAllowed()) return false;
  return openTableVoiceSession(tableId, 'listen').catch(() => false);
}

// ---- The player's setting

/**
 * The player whose setting `useTableVoice` contains or is about to contain. Each load and each change sets a new
 * object. If a slow load ends and finds another object here, it ignores what it has loaded.
 */
let loadedSetting: { player: string } | null = null;

const keyOf = (player: string) => `tableVoice:autoListenOff:v1:${player || 'anon'}`;

async function loadAutoOff(): Promise<void> {
  const player = myId();
  if (loadedSetting?.player === player) return;
  const thisLoad = { player };
  loadedSetting = thisLoad;
  const stored = await unencryptedStore.get(keyOf(player)).catch(() => undefined);
  // If the player has used the switch during the load, the switch counts instead.
  if (stored !== undefined && loadedSetting === thisLoad) useTableVoice.setState({ autoOff: stored === '1' });
}

export async function setTableAutoListen(on: boolean): Promise<void> {
  const player = myId();
  loadedSetting = { player };
  useTableVoice.setState({ autoOff: !on });
  const { status, mode } = now();
  if (on) {
    allowAutoListening();
    if (polledTableId) schedulePoll(polledTableId, 0);
  } else if (status === 'on' && mode === 'listen') void leaveTableVoice('quiet');
  await unencryptedStore.set(keyOf(player), on ? '0' : '1');
}
