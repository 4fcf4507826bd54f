import { AppAlert } from '../core/alert';
import type { CallKind } from '../core/callConfig';
import { getAccessToken } from '../core/service/http';
import {
  applyServer,
  beat,
  beginCallAttempt,
  closeNow,
  endInBackground,
  getCallState,
  ignoreError,
  isStaleCallAttempt,
  pollCall,
  resetCall,
  startPreview,
  update,
} from './callControl';
import { engineOfCall, startNativeCallService } from './callMedia';
import { endedForChips, startErrorMessage } from './callPhase';
import type { CallPeer } from './callStore';
import { accept, answerFromPush, checkIncoming, decline, openFromPush, pushEnded, showIncoming } from './incomingCalls';
import { ensureCallPermissions } from './mediaPermissions';
import { leaveTableVoice } from './tableSession';
import { callsApi, refusalCode } from './voiceApi';

const isFree = () => getCallState().phase === 'idle' || getCallState().phase === 'ended';

/** Calls another player. Resolves to whether the call is now waiting for an answer. */
async function dial(peer: CallPeer, kind: CallKind): Promise<boolean> {
  if (!isFree()) return false;
  const video = kind === 'video';
  const { mic, camera } = await ensureCallPermissions(video);
  // Someone may have called while the phone asked for permissions.
  if (!mic || !isFree()) return false;

  const attempt = beginCallAttempt();
  const { id, name, avatarUrl } = peer;
  resetCall({ peer: { id, name, avatarUrl }, kind, speaker: video, cameraOn: camera });
  update({}, { type: 'dial' });
  void leaveTableVoice('call');
  startPreview();
  const token = getAccessToken();
  try {
    const { call } = await callsApi.start(id, kind);
    if (isStaleCallAttempt(attempt)) {
      // The call ended here before this phone knew its id. It must not keep ringing at the other end.
      if (call) await callsApi.end(call.id, false, token).catch(ignoreError);
      return false;
    }
    if (!call) throw new Error('no_call');
    applyServer(call);
    if (getCallState().phase === 'outgoing') pollCall('outgoing', 1500);
    return true;
  } catch (error) {
    const code = refusalCode(error);
    // Someone may have called this player first, and that call should ring here now.
    const theirCall =
      code === 'in_call' && !isStaleCallAttempt(attempt) ? (await callsApi.incoming().catch(ignoreError))?.call : null;
    if (isStaleCallAttempt(attempt)) return false;
    closeNow();
    showIncoming(theirCall);
    if (getCallState().phase !== 'incoming') AppAlert.alert('Arama', startErrorMessage(code, name));
    // The two players have called each other, so both want to talk and neither has to answer.
    else if (theirCall?.peer.id === id && theirCall.kind === kind) await accept();
    return false;
  }
}

async function hangup(): Promise<void> {
  const { phase, call, connected } = getCallState();
  if (phase === 'incoming' || phase === 'accepting') return decline();
  if (isFree()) return;
  closeNow();
  if (call) await endInBackground(call.id, connected);
}

/** Calls the same player again after the chips ran out. */
async function redial(): Promise<boolean> {
  const { phase, peer, kind, call } = getCallState();
  return phase === 'ended' && peer !== null && endedForChips(call) ? dial(peer, kind) : false;
}

function toggleMute(): void {
  // The call may have ended just before the tap.
  if (isFree()) return;
  const muted = !getCallState().muted;
  update({ muted });
  engineOfCall()?.muteMicrophone(muted);
}

function toggleSpeaker(): void {
  const speaker = !getCallState().speaker;
  update({ speaker });
  engineOfCall()?.setSpeaker(speaker);
}

async function toggleCamera(): Promise<void> {
  if (getCallState().kind !== 'video') return;
  const on = !getCallState().cameraOn;
  if (on && !(await ensureCallPermissions(true)).camera) return;
  const { phase, peer, cameraOn } = getCallState();
  // While the phone asked for permission, the call may have ended or the button may have been pressed again.
  if (phase === 'idle' || phase === 'ended' || cameraOn === on) return;
  const engine = engineOfCall();
  engine?.setCamera(on);
  update({ cameraOn: on, ...(on ? {} : { previewOn: false }) });
  const talking = phase === 'connecting' || phase === 'active';
  if (talking) startNativeCallService(true, on, peer?.name);
  else if (on && engine) update({ previewOn: true });
  else if (on) startPreview();
}

function switchCamera(): void {
  engineOfCall()?.switchCamera();
  update({ frontCamera: !getCallState().frontCamera });
}

function openShop(open: boolean): void {
  if (getCallState().phase === 'idle') return;
  update({ shopOpen: open, ...(open && { shopAutoShown: true }) });
}

/** Call this after a purchase of chips. The response to the heartbeat contains how long the call can continue now. */
function chipsBought(): void {
  if (getCallState().phase === 'connecting' || getCallState().phase === 'active') void beat();
}

/** All actions for the phone's only call. */
export const callActions = {
  dial,
  checkIncoming,
  openFromPush,
  answerFromPush,
  pushEnded,
  accept,
  decline,
  hangup,
  toggleMute,
  toggleSpeaker,
  toggleCamera,
  switchCamera,
  minimize: (minimized: boolean) => update({ minimized }),
  openShop,
  chipsBought,
  redial,
  dismiss() {
    if (getCallState().phase === 'ended') closeNow();
  },
};
