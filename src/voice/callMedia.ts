import { isLowEnd } from '../core/device';
import { isAppAway } from '../platform/appState';
import { nativeCall } from '../platform/callService';
import { DeviceProfile } from '../platform/deviceProfile';
import type { VoiceEngine, VoiceEvents } from '../platform/voiceEngine';
import type { CallPhase } from './callPhase';
import type { CallState } from './callStore';
import { callTones } from './callTones';
import { acquireEngine, currentEngine, releaseEngine, reserveForCall } from './engine';
import type { MediaTicket } from './voiceApi';

const inTalk = (phase: CallPhase) => phase === 'connecting' || phase === 'active';

/** What a phone without a module for calls can do all the same. */
const plainPhone = {
  ...callTones,
  keepScreenOn: (on: boolean) => void DeviceProfile.setKeepScreenOn(on, 'call').catch(() => undefined),
};

/**
 * Tones, screen and ear sensor follow the call's phase. Behind another app no answer tells that it rings no more: a phone
 * that is put away falls silent.
 */
export function applyEffects({ phase, kind, speaker }: CallState): void {
  const phone = nativeCall.available ? nativeCall : plainPhone;
  phone.ring(phase === 'incoming' && !isAppAway());
  phone.ringback(phase === 'outgoing' && !isAppAway());
  // With a dark screen a phone runs no timer, and whoever calls would never learn that the other one has answered.
  phone.keepScreenOn(phase === 'outgoing' || (inTalk(phase) && kind === 'video'));
  nativeCall.proximity(inTalk(phase) && kind === 'voice' && !speaker);
  nativeCall.callScreen(phase === 'incoming' || phase === 'accepting' || inTalk(phase));
}

const pictureSize = () =>
  isLowEnd() ? { width: 320, height: 240, frameRate: 15 } : { width: 640, height: 360, frameRate: 24 };

/** Joins the call's channel with what the player has switched on. */
export function joinChannel(state: CallState, ticket: MediaTicket, events: VoiceEvents): void {
  const { kind, cameraOn, speaker, muted, peer } = state;
  const video = kind === 'video';
  const engine = acquireEngine('call', ticket.appId, events);
  if (video) {
    engine.prepareVideo(pictureSize());
    engine.setCamera(cameraOn);
  }
  engine.setSpeaker(speaker);
  engine.join(ticket, { talk: true, video, camera: video && cameraOn });
  // Muted while the call was still connecting: the microphone opens closed.
  if (muted) engine.muteMicrophone(true);
  showTalkNotice(video, cameraOn, peer?.name);
}

export function showTalkNotice(video: boolean, cameraOn: boolean, peerName?: string): void {
  const title = video ? 'Görüntülü görüşme' : 'Sesli görüşme';
  nativeCall.startService(title, `${peerName || 'Oyuncu'} ile görüşüyorsun`, video && cameraOn);
}

/** Shows the player's own picture before the call connects; without one the call goes on. */
export function openPreview(appId: string, events: VoiceEvents): boolean {
  // A table's voice keeps the engine until the call is answered.
  if (!appId || currentEngine('table')) return false;
  try {
    const engine = acquireEngine('call', appId, events);
    engine.prepareVideo(pictureSize());
    engine.setCamera(true);
    return true;
  } catch {
    return false;
  }
}

export const callEngine = (): VoiceEngine | null => currentEngine('call');

let releasing = false;

/**
 * Silences the call at once; the engine itself goes when the current step is through. No timer tells that: behind another app
 * it would leave the microphone open.
 */
export function teardownMedia(): void {
  try {
    callEngine()?.muteMicrophone(true);
    callEngine()?.muteOthers(true);
  } catch {}
  nativeCall.stopService();
  releasing = true;
  void Promise.resolve().then(() => releasing && flushTeardown());
}

export function flushTeardown(): void {
  releasing = false;
  releaseEngine('call');
  reserveForCall(false);
}
