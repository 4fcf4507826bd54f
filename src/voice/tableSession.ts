import { create } from 'zustand';
import { AppAlert } from '../core/alert';
import { GAMES } from '../core/catalog';
import { isTrueOrOne } from '../core/lookup';
import { useGameSession } from '../core/service/gameSession';
import { getAccessToken } from '../core/service/http';
import { refusalOf } from '../core/service/refusal';
import { useAppStore } from '../core/store';
import { isAppActive, onAppState } from '../platform/appState';
import type { VoiceEvents } from '../platform/voiceEngine';
import { acquireEngine, currentEngine, engineOwner, releaseEngine } from './engine';
import { speakingFromVolumes, type UserIdSet } from './speaking';
import { callsApi, type TableVoiceResponse, type TableVoiceSession, type VoiceChannelTicket } from './voiceApi';
import {
  clearVoiceSettings,
  isMicWanted,
  loadVoiceSettings,
  saveVoiceSettings,
  voiceSettingsAtTable,
} from './voiceSettings';

export interface TableVoiceState {
  /** The table whose voice chat the player is in or about to join. */
  tableId: string | null;
  status: 'off' | 'joining' | 'on';
  mode: 'talk' | 'listen';
  /** Whether a listener is about to become a talker. */
  busy: boolean;
  /** The service's id for this voice session; 0 if there is none. */
  sessionId: TableVoiceSession['id'];
  /** Whether the service lets the player speak now. */
  canSpeak: boolean;
  /** Whether the player may talk at this table, even if the game has muted them for now. */
  mayTalk: boolean;
  micOn: boolean;
  /** Whether the sound of the others is turned on. */
  listenOn: boolean;
  /** Players who are speaking. The player can be among them, but nobody whom the player has blocked. */
  speaking: UserIdSet;
  /**
   * Other players in the channel. Players who only listen are included only in the browser version. Others may be
   * missing too, such as those whose uid was unknown when they joined.
   */
  inVoice: UserIdSet;
  /** Each player's uid in the channel, by user id. */
  peers: Readonly<Record<string, number>>;
  perMin: number;
  minutesLeft: number | null;
  /** Whether the player has turned off automatic listening. */
  autoOff: boolean;
  /** Whether the service has no table voice chat, which makes polling pointless. */
  pollDisabled: boolean;
  /** The table where voice chat last requested the microphone, if that was refused; otherwise null. */
  refusedAt: string | null;
}

const TABLE_VOICE_OFF: Omit<TableVoiceState, 'autoOff' | 'pollDisabled' | 'refusedAt'> = {
  tableId: null,
  status: 'off',
  mode: 'talk',
  busy: false,
  sessionId: 0,
  canSpeak: false,
  mayTalk: false,
  micOn: false,
  listenOn: true,
  speaking: {},
  inVoice: {},
  peers: {},
  perMin: 0,
  minutesLeft: null,
};

/** Screens only read this store; the functions for table voice chat write it. */
export const useTableVoice = create<TableVoiceState>()(() => ({
  ...TABLE_VOICE_OFF,
  autoOff: false,
  pollDisabled: false,
  refusedAt: null,
}));

export type VoiceLeaveReason =
  | 'user'
  /** Automatic listening has ended, usually because nobody is talking. */
  | 'quiet'
  | 'server'
  /** The service no longer knows the voice session. */
  | 'forgotten'
  /** The voice chat has moved to another window or phone of this player. */
  | 'elsewhere'
  /** Something interrupted the voice chat or the phone's attempt to join it, such as a lost connection. */
  | 'lost'
  | 'error'
  | 'unmount'
  | 'background'
  | 'call'
  | 'sign-out';

const MAX_BEAT_FAILURES = 3;

/**
 * State of the current voice session. The number in `attempt` identifies responses to an earlier session: a player can
 * leave and rejoin during one slow request, and no response to a past session may open the microphone. `reached` is
 * null until the engine knows whether it can reach the channel.
 */
const run = { attempt: 0, beating: false, beatAgain: false, failures: 0, reached: null as boolean | null };

let beatTimer: ReturnType<typeof setInterval> | undefined;
let lastStay: { tableId: string; reason: VoiceLeaveReason; wantsToTalk: boolean } | null = null;

const now = useTableVoice.getState;
const ignoreError = () => undefined;
const isStaleAttempt = (attempt: number): boolean => attempt !== run.attempt;

/** Returns the signed-in player's id, or an empty string. */
export function myId(): string {
  const { isAuthenticated, user } = useAppStore.getState();
  return isAuthenticated ? String(user.id) : '';
}

/**
 * Whether voice chat is part of the match that is open at this table. If so, a lost voice chat is restored
 * automatically.
 */
const isVoiceMatch = (tableId: string | null): boolean => {
  const { tableId: currentTableId, gameType } = useGameSession.getState();
  return currentTableId === tableId && gameType !== null && GAMES[gameType].voice;
};

export const isListeningAtTable = (tableId: string): boolean => {
  const { status, mode, tableId: currentTableId } = now();
  return status === 'on' && mode === 'listen' && currentTableId === tableId;
};

/**
 * Returns the reason with which `leaveTableVoice` last ended a voice session or an attempt to start one, if that was at
 * this table, and null otherwise. `allowAutoListening` makes the app forget the reason.
 */
export const lastVoiceLeaveReason = (tableId: string): VoiceLeaveReason | null =>
  lastStay?.tableId === tableId ? lastStay.reason : null;

/**
 * Whether the player should be talking at this table and is only waiting until that is possible, for example after a
 * lost connection. The wait ends if the player takes a call, uses another app or loses the match to another window.
 * After that, nobody would expect the microphone to open by itself.
 */
export const isWaitingToTalk = (tableId: string): boolean => lastStay?.tableId === tableId && lastStay.wantsToTalk;

/** Lets `restoreVoiceOnReconnect` join as a talker as soon as that is possible. */
export function waitToTalk(tableId: string): void {
  lastStay = { tableId, reason: 'lost', wantsToTalk: true };
}

/** Allows automatic listening again at a table whose voice chat the player has left. */
export function allowAutoListening(): void {
  lastStay = null;
}

/**
 * Applies the player's settings for this table. If the player has joined by a tap, first turns the microphone and the
 * sound on in these settings.
 */
function applySettings(byHand: boolean): void {
  const { tableId } = now();
  if (byHand) saveVoiceSettings(tableId, { micOn: true, listenOn: true });
  if (!isMicWanted(tableId)) switchTableMic(false);
  if (!voiceSettingsAtTable(tableId).listenOn) setTableListen(false);
}

// ---- Joining

/**
 * Whether a failed join is retried once there is a connection again. After a tap on the button it isn't: the player
 * sees an error instead, and wouldn't expect the microphone to open later.
 */
const canRetryLater = (error: unknown, byHand: boolean): boolean => !byHand && !refusalOf(error);

/**
 * Joins the table's channel, and resolves to whether that has worked. Unless the player has moved on in the meantime,
 * rejects if the service refuses, if the engine fails, or if a tap on the button fails for lack of a connection.
 */
export async function openTableVoiceSession(
  tableId: string,
  mode: TableVoiceState['mode'],
  byHand = false,
): Promise<boolean> {
  if (engineOwner() === 'call') return false;
  const attempt = beginAttempt();
  const token = getAccessToken();
  useTableVoice.setState({ ...TABLE_VOICE_OFF, tableId, status: 'joining', mode });
  await loadVoiceSettings(tableId, () => isStaleAttempt(attempt));
  if (isStaleAttempt(attempt)) return false;
  try {
    const answer = await callsApi.tableJoin(tableId, mode === 'listen');
    const { session, agora } = answer;
    // The microphone must not open in the background, or during a call that has started to ring.
    const isWanted = !isStaleAttempt(attempt) && isAppActive() && engineOwner() !== 'call';
    if (!isWanted || !session || !agora) {
      if (session) void callsApi.tableLeave(tableId, session.id, token).catch(ignoreError);
      // If the player declines the ringing call, the phone tries again.
      const isRetriedLater = engineOwner() === 'call' && !byHand;
      if (!isStaleAttempt(attempt)) void leaveTableVoice(isRetriedLater ? 'lost' : 'error');
      return false;
    }
    applySession(answer);
    const talks = mode === 'talk' && now().canSpeak;
    joinChannel(agora, talks);
    useTableVoice.setState({ status: 'on', mode, micOn: talks, listenOn: true });
    applySettings(byHand);
    startBeats(session.beatSeconds);
    return true;
  } catch (error) {
    if (isStaleAttempt(attempt)) return false;
    // If there is a session id, the service has responded, so it was the engine that failed. Waiting for a connection
    // wouldn't help then.
    const isRetriedLater = !now().sessionId && canRetryLater(error, byHand);
    void leaveTableVoice(isRetriedLater ? 'lost' : 'error');
    if (isRetriedLater) return false;
    throw error;
  }
}

/**
 * Turns a listener into a talker without leaving the channel. Rejects like `openTableVoiceSession`. If the service
 * refuses, the player keeps listening.
 */
export async function turnListenerIntoTalker(byHand: boolean): Promise<void> {
  const { attempt } = run;
  const token = getAccessToken();
  const tableId = String(now().tableId);
  useTableVoice.setState({ busy: true });
  let answer: TableVoiceResponse;
  try {
    answer = await callsApi.tableJoin(tableId);
  } catch (error) {
    if (isStaleAttempt(attempt)) return;
    useTableVoice.setState({ busy: false });
    if (refusalOf(error)) throw error;
    // Perhaps only the response was lost. The service has then replaced the listener's session with a talker's, which
    // this phone doesn't know. So leave the voice chat. After a tap, rejoin it as a listener. Otherwise, try to talk
    // again.
    void leaveTableVoice('error');
    if (!byHand) return waitToTalk(tableId);
    void openTableVoiceSession(tableId, 'listen').catch(ignoreError);
    throw error;
  }
  const { session, agora } = answer;
  if (isStaleAttempt(attempt)) {
    if (session) void callsApi.tableLeave(tableId, session.id, token).catch(ignoreError);
    return;
  }
  // The service has replaced the listener's session with a new one. Apply the new session first. If the ticket or the
  // engine is missing, `leaveTableVoice` then leaves the new session and not the old one.
  if (session) applySession(answer);
  const engine = currentEngine('table');
  if (!session || !agora || !engine) return void leaveTableVoice('error');
  const { canSpeak } = now();
  try {
    engine.renew(agora.token);
    engine.setTalking(canSpeak);
    engine.muteMicrophone(!canSpeak);
    engine.muteOthers(false);
  } catch (error) {
    void leaveTableVoice('error');
    throw error;
  }
  useTableVoice.setState({ busy: false, mode: 'talk', micOn: canSpeak, listenOn: true });
  applySettings(byHand);
  closeMicIfUnreachable();
  startBeats(session.beatSeconds);
}

function applySession({ session, peers, minutesLeft }: TableVoiceResponse): void {
  if (!session) return;
  const canSpeak = isTrueOrOne(session.canSpeak);
  useTableVoice.setState({
    sessionId: session.id,
    canSpeak,
    mayTalk: session.mayTalk ?? canSpeak,
    mode: session.listen ? 'listen' : 'talk',
    perMin: session.perMin ?? 0,
    minutesLeft: minutesLeft ?? null,
    ...(peers && { peers }),
  });
  silenceBlocked();
}

function joinChannel(ticket: Omit<VoiceChannelTicket, 'peerUid'>, talk: boolean): void {
  const engine = acquireEngine('table', ticket.appId, tableEvents);
  engine.reportVolumes();
  engine.setSpeaker(true);
  engine.join(ticket, { talk, video: false, camera: false });
}

// ---- Speaking and muting

const isBlocked = (id: string): boolean => useAppStore.getState().blockedUserIds.includes(id);

/**
 * Mutes blocked players. A player who blocks somebody during a match stays at the table with them until it ends, but
 * doesn't have to listen to them.
 */
export function silenceBlocked(): void {
  const engine = currentEngine('table');
  for (const [id, uid] of Object.entries(now().peers)) engine?.muteOne(uid, isBlocked(id));
}

function idByUid(): Map<number, string> {
  return new Map(Object.entries(now().peers).map(([id, uid]) => [uid, id]));
}

function without(ids: UserIdSet, id: string): UserIdSet {
  const { [id]: _removed, ...others } = ids;
  return others;
}

const tableEvents: VoiceEvents = {
  onVolumes(levels) {
    const { speaking, micOn, canSpeak } = now();
    const audibleIds = new Map([...idByUid()].filter(([, id]) => !isBlocked(id)));
    const next = speakingFromVolumes(speaking, levels, audibleIds, micOn && canSpeak ? myId() : '');
    if (next !== speaking) useTableVoice.setState({ speaking: next });
  },
  onJoined(uid) {
    silenceBlocked();
    const id = idByUid().get(uid);
    if (id) return useTableVoice.setState(({ inVoice }) => ({ inVoice: { ...inVoice, [id]: true } }));
    // The uid is unknown if somebody has only just joined, or has returned with a new one. If the player has blocked
    // anybody, it may be theirs, so mute it until the response to a heartbeat shows whose it is.
    if (useAppStore.getState().blockedUserIds.length > 0) currentEngine('table')?.muteOne(uid, true);
    void beat();
  },
  onLeft(uid) {
    const id = idByUid().get(uid);
    if (id) {
      useTableVoice.setState(({ inVoice, speaking }) => ({
        inVoice: without(inVoice, id),
        speaking: without(speaking, id),
      }));
    }
  },
  onReached(isReachable) {
    // A connection that has worked before will probably recover on its own.
    if (run.reached) return;
    run.reached = isReachable;
    closeMicIfUnreachable();
  },
  onTicketNeeded: () => void beat(),
  onTrouble: () => void beat(),
};

// ---- During the session

function startBeats(seconds = 0): void {
  run.failures = 0;
  clearInterval(beatTimer);
  beatTimer = setInterval(() => void beat(), 1000 * Math.max(5, seconds || 15));
}

/**
 * Sends a heartbeat, which keeps the session alive. However often this is called during a request, at most one more
 * request follows.
 */
export async function beat(): Promise<void> {
  const { status, tableId, sessionId, mode, canSpeak, micOn } = now();
  if (status !== 'on' || !tableId) return;
  if (run.beating) {
    run.beatAgain = true;
    return;
  }
  const { attempt } = run;
  // When a listener becomes a talker, a new session replaces the old one, whose heartbeats no longer matter.
  const isOutdated = () => now().busy || now().sessionId !== sessionId;
  run.beating = true;
  try {
    const mic = mode === 'talk' && canSpeak ? micOn : undefined;
    const answer = await callsApi.tableBeat(tableId, sessionId, mic);
    if (isStaleAttempt(attempt)) return;
    run.failures = 0;
    if (!isOutdated()) applyBeat(answer);
  } catch {
    if (isStaleAttempt(attempt)) return;
    run.failures += 1;
    if (run.failures >= MAX_BEAT_FAILURES && !isOutdated()) void leaveTableVoice('lost');
  }
  if (isStaleAttempt(attempt)) return;
  const mustRepeat = run.beatAgain;
  run.beating = false;
  run.beatAgain = false;
  if (mustRepeat) void beat();
}

const ENDED_TEXT = new Map([
  ['chips', 'Çipin bittiği için masadaki sesli sohbet kapandı.'],
  ['disabled', 'Masada sesli sohbet şu an kapalı.'],
  ['lost', 'Sesli sohbet bağlantısı koptu.'],
]);

function applyBeat(answer: TableVoiceResponse): void {
  const { mode, canSpeak: couldSpeak, tableId } = now();
  if (!answer.session?.active) {
    const reason = answer.session?.reason ?? '';
    const isForgotten = reason === 'lost';
    void leaveTableVoice(isForgotten ? 'forgotten' : reason === 'elsewhere' ? reason : 'server');
    const text = mode === 'talk' && !(isForgotten && isVoiceMatch(tableId)) && ENDED_TEXT.get(reason);
    if (text) AppAlert.alert('Sesli sohbet', text);
    return;
  }
  applySession(answer);
  const engine = currentEngine('table');
  if (answer.agora?.token) engine?.renew(answer.agora.token);
  const { canSpeak } = now();
  if (canSpeak === couldSpeak) return;
  // Close the microphone here, because `setTableMic` does nothing for players without the right to speak. If the right
  // returns, the microphone stays closed at first.
  engine?.setTalking(canSpeak);
  applyMicrophone(false);
}

function applyMicrophone(on: boolean): void {
  currentEngine('table')?.muteMicrophone(!on);
  useTableVoice.setState(({ speaking }) => ({ micOn: on, speaking: on ? speaking : without(speaking, myId()) }));
}

/** Switches the microphone and saves that as the player's choice for this table. */
export function setTableMic(on: boolean): void {
  const { status, canSpeak, tableId } = now();
  if (status === 'on' && canSpeak) saveVoiceSettings(tableId, { micOn: on });
  switchTableMic(on);
}

/**
 * Switches the microphone, but doesn't save `on` as the player's choice. Games use this to mute players who are out,
 * and push-to-talk uses it to open the microphone while a button is held.
 */
export function switchTableMic(on: boolean): void {
  const { status, canSpeak } = now();
  if (status !== 'on' || !canSpeak) return;
  applyMicrophone(on);
  closeMicIfUnreachable();
  // Other phones start to listen automatically while somebody's microphone is open. So tell the service now, and not
  // only with the next regular heartbeat.
  void beat();
}

/**
 * Closes the microphone if no connection to the channel could be established. Otherwise, the screen would show an open
 * microphone, although nobody hears the player.
 */
function closeMicIfUnreachable(): void {
  if (run.reached !== false || !now().micOn) return;
  setTableMic(false);
  AppAlert.alert('Sesli sohbet', 'Bu ağdan sesli sohbete ulaşılamıyor. Yazarak katılabilirsin.');
}

/** Reopens a talker's microphone if it is closed and the player's settings for this table want it open. */
export function reopenTableMic(): void {
  const { tableId, mode, micOn } = now();
  if (mode === 'talk' && !micOn && isMicWanted(tableId)) switchTableMic(true);
}

export function setTableListen(on: boolean): void {
  if (now().status !== 'on') return;
  currentEngine('table')?.muteOthers(!on);
  useTableVoice.setState({ listenOn: on });
  saveVoiceSettings(now().tableId, { listenOn: on });
}

// ---- Leaving

function beginAttempt(): number {
  run.attempt += 1;
  run.beating = false;
  run.beatAgain = false;
  run.reached = null;
  clearInterval(beatTimer);
  return run.attempt;
}

/**
 * Closes the microphone at once, whatever is in progress. Then tries to end the session on the service, if this phone
 * knows of an open one. Never rejects.
 */
export async function leaveTableVoice(reason: VoiceLeaveReason = 'user'): Promise<void> {
  const { tableId, sessionId, mode } = now();
  beginAttempt();
  const isInterrupted = reason === 'lost' || reason === 'forgotten';
  const wantsToTalk = isInterrupted && (mode === 'talk' || lastStay?.wantsToTalk === true);
  if (tableId) lastStay = { tableId, reason, wantsToTalk };
  else if (lastStay) lastStay.wantsToTalk = false;
  releaseEngine('table');
  useTableVoice.setState(TABLE_VOICE_OFF);
  if (reason === 'sign-out') clearVoiceSettings();
  const isSessionOpen = reason !== 'server' && reason !== 'forgotten' && reason !== 'elsewhere';
  if (isSessionOpen && tableId && sessionId) await callsApi.tableLeave(tableId, sessionId).catch(ignoreError);
}

onAppState((active) => {
  if (!active) void leaveTableVoice('background');
});
