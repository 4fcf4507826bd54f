import { resolveAvatarUrl } from '../core/avatarAddress';
import { useCallConfig } from '../core/callConfig';
import { getAccessToken } from '../core/service/http';
import { refusalOf } from '../core/service/refusal';
import { startStopwatch, unstartedStopwatch } from '../core/stopwatch';
import { isAppActive, onAppState } from '../platform/appState';
import { nativeCall } from '../platform/nativeCall';
import type { VoiceEvents } from '../platform/voiceEngine';
import {
  applyEffects,
  engineOfCall,
  flushTeardown,
  joinChannel,
  openCallCameraPreview,
  teardownMedia,
} from './callMedia';
import { type CallEvent, endedForChips, endMessage, nextPhase, shouldOfferChips } from './callPhase';
import { CALL_IDLE, type CallState, useCallStore } from './callStore';
import { currentEngine, setEngineReservedForCall } from './engine';
import { leaveTableVoice } from './tableSession';
import { type CallRecord, callsApi, refusalCode, type VoiceChannelTicket } from './voiceApi';

/** Milliseconds for which the end screen stays by default. */
const END_HOLD_MS = 2600;
/**
 * Milliseconds for which the end screen stays after the player's own chips ran out. The player can buy chips there and
 * call again.
 */
const CHIPS_END_HOLD_MS = 60_000;
const ENDED_MEMORY_MS = 600_000;
/** A timer that fires more than this many milliseconds late was probably paused while the app was in the background. */
const MAX_TIMER_DELAY_MS = 1000;
const MAX_BEAT_FAILURES = 3;

/**
 * State of the current attempt at a call. The number in `attempt` identifies outdated responses: a player can hang up
 * and call someone else before a slow response to the first call arrives.
 */
const run = { attempt: 0, joined: false, failures: 0, ringEndsAt: 0 };

/** The last heartbeat that was sent. Responses to earlier ones are ignored. */
let lastBeat = { age: unstartedStopwatch, isUnderWay: false };

const timers: Partial<Record<'status' | 'beat' | 'end', ReturnType<typeof setTimeout>>> = {};

function stopTimer(name: keyof typeof timers): void {
  clearTimeout(timers[name]);
  delete timers[name];
}

export const getCallState = (): CallState => useCallStore.getState();
export const ignoreError = (): undefined => undefined;

export const currentCallAttempt = (): number => run.attempt;
export const isStaleCallAttempt = (attempt: number): boolean => attempt !== run.attempt;

/** Cleans up after the last attempt and reserves the voice engine. Returns the number of the new attempt. */
export function beginCallAttempt(): number {
  endCallAttempt();
  stopTimer('end');
  flushTeardown();
  setEngineReservedForCall(true);
  return run.attempt;
}

function endCallAttempt(): void {
  run.attempt += 1;
  run.joined = false;
  run.failures = 0;
  lastBeat = { age: unstartedStopwatch, isUnderWay: false };
  stopTimer('status');
  stopTimer('beat');
}

export function update(patch: Partial<CallState>, event?: CallEvent): void {
  const before = getCallState();
  const after = { ...before, ...patch, phase: event ? nextPhase(before.phase, event) : (patch.phase ?? before.phase) };
  useCallStore.setState(after, true);
  if (after.phase !== before.phase || after.speaker !== before.speaker || after.kind !== before.kind) {
    applyEffects(after);
  }
}

onAppState(() => applyEffects(getCallState()));

/** Replaces the whole state with that of an idle call and `patch`, so nothing of the previous call remains. */
export function resetCall(patch: Partial<CallState> = {}): void {
  const state = { ...CALL_IDLE, ...patch };
  useCallStore.setState(state, true);
  applyEffects(state);
}

// ---- Ended calls

const endedAtById = new Map<string, number>();

/** Remembers that this call is over on this phone, so that a late notification or poll doesn't make it ring again. */
export function rememberEnded(callId?: string): void {
  if (!callId) return;
  for (const [id, at] of endedAtById) if (Date.now() - at > ENDED_MEMORY_MS) endedAtById.delete(id);
  endedAtById.set(callId, Date.now());
  nativeCall.markEnded(callId);
}

export const recentlyEnded = (callId: string): boolean =>
  Date.now() - (endedAtById.get(callId) ?? Number.NEGATIVE_INFINITY) <= ENDED_MEMORY_MS;

// ---- The service's record

export const peerOf = ({ peer }: CallRecord) => ({ id: peer.id, name: peer.name, avatarUrl: resolveAvatarUrl(peer) });
export const clockOffset = ({ serverTime }: CallRecord): number => serverTime - Date.now() / 1000;

export function applyServer(call: CallRecord): void {
  const before = getCallState();
  if (before.call && before.call.id !== call.id) return;
  // Once the call is connecting, a record with the status "ringing" is outdated.
  if (call.status === 'ringing' && (before.phase === 'connecting' || before.phase === 'active')) return;
  // The player has answered the call on another phone, so it closes here. With both phones in the call, there would be
  // feedback.
  if (call.status === 'accepted' && before.phase === 'incoming') {
    closeNow();
    return;
  }
  if (call.status === 'ringing') run.ringEndsAt = Date.now() + 1000 * call.ringLeft;
  const offerChips = !before.shopAutoShown && shouldOfferChips(call);
  update(
    {
      call,
      peer: before.peer ?? peerOf(call),
      kind: call.kind,
      clockOffset: clockOffset(call),
      ...(offerChips && { shopOpen: true, shopAutoShown: true }),
    },
    { type: 'server', status: call.status, role: call.role },
  );
  if (getCallState().phase === 'ended' && before.phase !== 'ended') {
    const peerName = call.peer?.name || before.peer?.name || '';
    finish(endMessage({ ...call, peerName }), endedForChips(call) ? CHIPS_END_HOLD_MS : END_HOLD_MS);
  } else if (call.status === 'accepted' && call.role === 'caller' && !run.joined) {
    // The response to this heartbeat contains the caller's ticket for the channel.
    void beat();
  }
}

/** Polls the call while it rings, and then requests a ticket until the phone has joined the channel. */
export function pollCall(ringing: 'outgoing' | 'incoming', everyMs: number): void {
  const attempt = run.attempt;
  stopTimer('status');
  timers.status = setInterval(async () => {
    const { call, phase, peer } = getCallState();
    if (!call) return;
    if (phase === 'connecting' && !run.joined) return void beat();
    if (phase !== ringing) return;
    const answer = await callsApi.status(call.id).catch(ignoreError);
    // The call may have been answered during this request. The response is outdated then, and if it was lost, the call
    // must not end as missed.
    if (isStaleCallAttempt(attempt) || getCallState().phase !== ringing) return;
    if (answer?.call) applyServer(answer.call);
    else if (Date.now() > run.ringEndsAt) {
      finish(endMessage({ ...call, status: 'missed', reason: '', peerName: peer?.name }));
    }
  }, everyMs);
}

const beatMs = (): number => 1000 * Math.max(5, getCallState().call?.beatSeconds || 15);

export async function beat(): Promise<void> {
  const { call, connected, phase } = getCallState();
  // The response to a heartbeat could make an ended call join its channel again.
  if (!call || phase === 'idle' || phase === 'ended') return;
  // Usually, no heartbeat is sent until the previous one has a response. In the background, a phone gets no responses
  // until the player returns, but the service still needs the heartbeats of a call that has joined its channel.
  const waitsForResponse = isAppActive() || !run.joined;
  if (lastBeat.isUnderWay && waitsForResponse) return;
  const thisBeat = { age: startStopwatch(), isUnderWay: true };
  lastBeat = thisBeat;
  const isLatest = () => lastBeat === thisBeat;
  try {
    const answer = await callsApi.beat(call.id, connected, isLatest);
    if (!isLatest()) return;
    run.failures = 0;
    if (answer.call) applyServer(answer.call);
    // `applyServer` may have ended the call.
    if (!isLatest()) return;
    if (answer.agora?.token) {
      if (run.joined) engineOfCall()?.renew(answer.agora.token);
      else joinAgora(answer.agora);
    }
  } catch (error) {
    if (!isLatest()) return;
    run.failures += 1;
    if (refusalCode(error) === 'not_found' || run.failures >= MAX_BEAT_FAILURES) finish('Bağlantı koptu');
  }
  thisBeat.isUnderWay = false;
  // The caller pays while both players are connected. If that has changed during the request, notify the service now.
  if (isLatest() && getCallState().connected !== connected) void beat();
}

// ---- Media

export function joinAgora(ticket: VoiceChannelTicket): void {
  // Dialling or answering should have ended a table's voice chat. If it is still on, end it now. Otherwise, it would be
  // shown as on although the call has taken over its engine.
  if (currentEngine('table')) void leaveTableVoice('call');
  try {
    joinChannel(getCallState(), ticket, callEvents);
    run.joined = true;
    update({ peerUid: ticket.peerUid ?? 0 });
    stopTimer('status');
    stopTimer('beat');
    timers.beat = setInterval(() => void beat(), beatMs());
  } catch {
    const callId = getCallState().call?.id;
    finish('Arama bağlanamadı. Ücret alınmadı.');
    if (callId) void callsApi.fail(callId).catch(ignoreError);
  }
}

/** Whether an event concerns the other player of the current call. */
function isPeer(uid: number): boolean {
  const { phase, peerUid } = getCallState();
  return (phase === 'connecting' || phase === 'active') && (peerUid === 0 || peerUid === uid);
}

const callEvents: VoiceEvents = {
  onJoined(uid) {
    if (!isPeer(uid)) return;
    update({ connected: true }, { type: 'peer' });
    void beat();
  },
  onLeft(uid, hungUp) {
    if (!isPeer(uid)) return;
    const { call, connected } = getCallState();
    if (!hungUp) {
      update({ connected: false });
      void beat();
    } else if (call) {
      finish('Arama sona erdi', 1200);
      void endInBackground(call.id, connected);
    }
  },
  onReport() {
    if (!isAppActive() && lastBeat.age() >= beatMs()) void beat();
  },
  onTicketNeeded: () => void beat(),
  onTrouble: () => void beat(),
  onPicture(uid, remoteVideo) {
    if (isPeer(uid)) update({ remoteVideo });
  },
};

export function startPreview(): void {
  const { kind, cameraOn } = getCallState();
  if (kind !== 'video' || !cameraOn || run.joined) return;
  if (openCallCameraPreview(useCallConfig.getState().appId, callEvents)) update({ previewOn: true });
}

// ---- Endings

/** Ends the call on this phone and shows the reason for `holdMs` milliseconds. */
export function finish(text: string, holdMs = END_HOLD_MS): void {
  rememberEnded(getCallState().call?.id);
  endCallAttempt();
  update({ endText: text, minimized: false, previewOn: false }, { type: 'end' });
  clearEndedCallAfter(holdMs);
  teardownMedia();
}

export function clearEndedCallAfter(holdMs: number): void {
  stopTimer('end');
  const elapsed = startStopwatch();
  timers.end = setTimeout(() => {
    const { phase, shopOpen } = getCallState();
    if (phase !== 'ended') return;
    if (shopOpen) clearEndedCallAfter(holdMs);
    // A player who returns from another app gets time to read why the call has ended.
    else if (elapsed() > holdMs + MAX_TIMER_DELAY_MS) clearEndedCallAfter(Math.max(holdMs, END_HOLD_MS));
    else resetCall();
  }, holdMs);
}

/** Ends the call on this phone without an end screen. */
export function closeNow(): void {
  rememberEnded(getCallState().call?.id);
  endCallAttempt();
  stopTimer('end');
  resetCall();
  teardownMedia();
}

const FINAL_REFUSALS = [403, 404];

/** Ends the call on the service, in up to `tries` attempts. The screen doesn't wait for this. */
export const endInBackground = (callId: string, connected: boolean, tries = 3): Promise<void> =>
  sendInBackground((token) => callsApi.end(callId, connected, token), tries);

export const declineCallInBackground = (callId: string): Promise<void> =>
  sendInBackground((token) => callsApi.decline(callId, token), 3);

async function sendInBackground(sendRequest: (token: string | null) => Promise<unknown>, tries: number): Promise<void> {
  const token = getAccessToken();
  for (let attempt = 1; attempt <= tries; attempt += 1) {
    try {
      await sendRequest(token);
      return;
    } catch (error) {
      if (FINAL_REFUSALS.includes(refusalOf(error)?.status ?? 0) || attempt === tries) return;
      await new Promise((resolve) => setTimeout(resolve, 1500 * attempt));
    }
  }
}
