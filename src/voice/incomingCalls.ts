import type { CallKind } from '../core/callConfig';
import { getAccessToken } from '../core/service/http';
import { refusalOf } from '../core/service/refusal';
import { whenSessionReady } from '../core/service/session';
import { stillSignedInGuard } from '../core/store/staleResponses';
import { nativeCall } from '../platform/nativeCall';
import {
  applyServer,
  beginCallAttempt,
  clearEndedCallAfter,
  clockOffset,
  closeNow,
  currentCallAttempt,
  declineCallInBackground,
  finish,
  getCallState,
  ignoreError,
  isStaleCallAttempt,
  joinAgora,
  peerOf,
  pollCall,
  recentlyEnded,
  rememberEnded,
  resetCall,
  startPreview,
  update,
} from './callControl';
import { endMessage } from './callPhase';
import { ensureCallPermissions, hasCameraPermission } from './mediaPermissions';
import { leaveTableVoice } from './tableSession';
import { type CallRecord, callsApi, refusalCode } from './voiceApi';

const GONE_HOLD_MS = 2200;
const FAILED_HOLD_MS = 1800;

let isChecking = false;
/** The call that is being answered from a notification while its record is still loading. */
let pendingAnswer: { callId: string } | null = null;

const isFree = () => getCallState().phase === 'idle' || getCallState().phase === 'ended';

/** Returns the record if the call can still be answered. */
const answerableCall = (call?: CallRecord | null): CallRecord | null =>
  call?.role === 'callee' && call.status === 'ringing' && call.ringLeft > 0 && !recentlyEnded(call.id) ? call : null;

function dismissStale(callId: string): void {
  rememberEnded(callId);
  if (getCallState().phase === 'idle') nativeCall.callScreen(false);
}

/** Checks once whether someone is calling this player. */
export async function checkIncoming(): Promise<void> {
  const isStillSignedIn = stillSignedInGuard();
  if (isChecking || pendingAnswer || getCallState().phase !== 'idle' || !isStillSignedIn()) return;
  isChecking = true;
  const answer = await callsApi.incoming().catch(ignoreError);
  isChecking = false;
  if (isStillSignedIn() && getCallState().phase === 'idle' && !pendingAnswer) showIncoming(answer?.call);
}

/** Makes the call ring here if it can still be answered. */
export function showIncoming(found?: CallRecord | null): void {
  const call = answerableCall(found);
  if (!call) return;
  const attempt = beginCallAttempt();
  const video = call.kind === 'video';
  resetCall({ call, peer: peerOf(call), kind: call.kind, speaker: video, clockOffset: clockOffset(call) });
  applyServer(call);
  pollCall('incoming', 2000);
  if (!video) return;
  void hasCameraPermission().then((granted) => {
    if (!granted || isStaleCallAttempt(attempt) || getCallState().phase !== 'incoming') return;
    update({ cameraOn: true });
    startPreview();
  });
}

function showGone(call: CallRecord): void {
  const endText = endMessage({ ...call, peerName: call.peer.name });
  resetCall({ call, kind: call.kind, peer: peerOf(call), phase: 'ended', endText });
  clearEndedCallAfter(GONE_HOLD_MS);
}

/** Shows the call of a notification, or answers it if `answer` is true. */
export async function openFromPush(callId: string, answer: boolean): Promise<void> {
  if (answer) return answerFromPush(callId);
  if (getCallState().call?.id === callId || pendingAnswer?.callId === callId) return;
  if (recentlyEnded(callId)) return dismissStale(callId);
  if (!isFree()) return;
  const found = await callsApi.status(callId).catch(ignoreError);
  if (!found) return;
  if (!answerableCall(found.call)) dismissStale(callId);
  else if (isFree()) showIncoming(found.call);
}

export async function answerFromPush(callId: string, hints: { name?: string; kind?: CallKind } = {}): Promise<void> {
  if (!callId) return;
  if (getCallState().call?.id === callId) return accept();
  if (pendingAnswer?.callId === callId || !isFree()) return;

  const thisAnswer = { callId };
  pendingAnswer = thisAnswer;
  const attempt = beginCallAttempt();
  const kind = hints.kind === 'video' ? 'video' : 'voice';
  if (!recentlyEnded(callId)) {
    const peer = { id: '', name: hints.name ?? '', avatarUrl: '' };
    resetCall({ phase: 'accepting', kind, speaker: kind === 'video', peer });
  }
  // While the record loads, the player may decline the call. If the call is already over on this phone, its screen
  // doesn't open, so the player may even call someone else in the meantime.
  const isStale = () => pendingAnswer !== thisAnswer || isStaleCallAttempt(attempt);
  try {
    await whenSessionReady();
    if (isStale()) return;
    const { call } = await callsApi.status(callId);
    if (isStale()) return;
    pendingAnswer = null;
    const ringingCall = answerableCall(call);
    if (ringingCall) {
      const video = ringingCall.kind === 'video';
      update({
        call: ringingCall,
        peer: peerOf(ringingCall),
        kind: ringingCall.kind,
        speaker: video,
        clockOffset: clockOffset(ringingCall),
      });
      await runAccept(ringingCall.id);
    } else {
      dismissStale(callId);
      closeNow();
      // With the status "accepted", the call isn't over but continues, usually on another phone. So show no end screen.
      if (call?.role === 'callee' && call.status !== 'accepted') showGone(call);
    }
  } catch {
    if (isStale()) return;
    pendingAnswer = null;
    finish('Arama açılamadı', FAILED_HOLD_MS);
  } finally {
    if (pendingAnswer === thisAnswer) pendingAnswer = null;
  }
}

export async function accept(): Promise<void> {
  const { phase, call } = getCallState();
  if (phase !== 'incoming' || !call) return;
  update({}, { type: 'accept' });
  await runAccept(call.id);
}

async function runAccept(callId: string): Promise<void> {
  const attempt = currentCallAttempt();
  const isStale = () => isStaleCallAttempt(attempt) || getCallState().phase !== 'accepting';
  const video = getCallState().kind === 'video';
  const { mic, camera } = await ensureCallPermissions(video);
  if (isStale()) return;
  if (!mic) {
    finish('Mikrofon izni olmadan görüşme açılamaz', FAILED_HOLD_MS);
    // Declining has no effect if another phone of this player has answered the call by now.
    await callsApi.decline(callId).catch(ignoreError);
    return;
  }
  void leaveTableVoice('call');
  update({ cameraOn: camera });
  const token = getAccessToken();
  try {
    const { call, agora } = await callsApi.accept(callId);
    if (isStaleCallAttempt(attempt)) {
      // This phone has closed the call during the request. If declining it has failed, the caller is now connected to
      // nobody.
      await callsApi.end(callId, false, token).catch(ignoreError);
      return;
    }
    if (!call) throw new Error('no_call');
    applyServer(call);
    if (getCallState().phase !== 'connecting') return;
    if (agora) joinAgora(agora);
    else pollCall('incoming', 2000);
  } catch (error) {
    const isRefused = refusalOf(error) !== null;
    if (isStaleCallAttempt(attempt)) {
      if (!isRefused) await callsApi.decline(callId, token).catch(ignoreError);
      return;
    }
    const code = refusalCode(error);
    // Another phone of this player was faster, and the player is talking there.
    if (code === 'call_accepted') return closeNow();
    const isOver = code.startsWith('call_') || code === 'caller_chips';
    finish(isOver ? 'Arama artık geçerli değil' : 'Arama açılamadı', FAILED_HOLD_MS);
    // If only the response was lost, the service has connected the caller to a phone that isn't in the call. Declining
    // ends such a call, but has no effect if another phone of this player has answered it.
    if (!isRefused) await declineCallInBackground(callId);
  }
}

export async function decline(): Promise<void> {
  const { phase, call } = getCallState();
  if (call && (phase === 'incoming' || phase === 'accepting')) {
    closeNow();
    await callsApi.decline(call.id).catch(ignoreError);
  } else if (pendingAnswer && phase === 'accepting') {
    const { callId } = pendingAnswer;
    pendingAnswer = null;
    rememberEnded(callId);
    closeNow();
    const token = getAccessToken();
    await whenSessionReady();
    await callsApi.decline(callId, token).catch(ignoreError);
  }
}

/** Handles the notification that a call is over or no longer rings here. */
export async function pushEnded(callId: string): Promise<void> {
  if (!callId) return;
  const attempt = currentCallAttempt();
  if (getCallState().call?.id !== callId || getCallState().phase === 'ended') return rememberEnded(callId);
  const answer = await callsApi.status(callId).catch(ignoreError);
  if (!answer?.call || isStaleCallAttempt(attempt)) return;
  // While this phone is answering, the status "accepted" doesn't show whether this phone or another one of the player
  // has answered. Only the response to the request in `runAccept` does.
  if (answer.call.status !== 'accepted' || getCallState().phase !== 'accepting') applyServer(answer.call);
}
