import { isLowEnd } from '../core/device';
import { isAppAway } from '../platform/appState';
import { DeviceProfile } from '../platform/deviceProfile';
import { nativeCall } from '../platform/nativeCall';
import type { VoiceEngine, VoiceEvents } from '../platform/voiceEngine';
import type { CallPhase } from './callPhase';
import type { CallState } from './callStore';
import { callTones } from './callTones';
import { acquireEngine, currentEngine, releaseEngine, setEngineReservedForCall } from './engine';
import type { VoiceChannelTicket } from './voiceApi';

const isAnswered = (phase: CallPhase) => phase === 'connecting' || phase === 'active';

/** Replaces part of the native call module where there is none, as in a browser. */
const phoneWithoutModule = {
  ...callTones,
  keepScreenOn: (on: boolean) => void DeviceProfile.setKeepScreenOn(on, 'call').catch(() => undefined),
};

/**
 * Adjusts tones, screen and proximity sensor to the call's phase. The tones stop in the background, where a phone gets
 * no responses and wouldn't learn that the ringing has ended.
 */
export function applyEffects({ phase, kind, speaker }: CallState): void {
  const phone = nativeCall.available ? nativeCall : phoneWithoutModule;
  phone.ring(phase === 'incoming' && !isAppAway());
  phone.ringback(phase === 'outgoing' && !isAppAway());
  // While an outgoing call rings, the screen has to stay on. A phone runs no timers while its screen is off, so the
  // caller wouldn't learn that the call has been answered.
  phone.keepScreenOn(phase === 'outgoing' || (isAnswered(phase) && kind === 'video'));
  nativeCall.proximity(isAnswered(phase) && kind === 'voice' && !speaker);
  nativeCall.callScreen(phase === 'incoming' || phase === 'accepting' || isAnswered(phase));
}

const pictureSize = () =>
  isLowEnd() ? { width: 320, height: 240, frameRate: 15 } : { width: 640, height: 360, frameRate: 24 };

/** Joins the call's channel with the player's settings for microphone, speaker and camera. */
export function joinChannel(state: CallState, ticket: VoiceChannelTicket, events: VoiceEvents): void {
  const { kind, cameraOn, speaker, muted, peer } = state;
  const video = kind === 'video';
  const engine = acquireEngine('call', ticket.appId, events);
  if (video) {
    engine.prepareVideo(pictureSize());
    engine.setCamera(cameraOn);
  }
  engine.setSpeaker(speaker);
  engine.join(ticket, { talk: true, video, camera: video && cameraOn });
  // The player may have muted the microphone while the call was still connecting.
  if (muted) engine.muteMicrophone(true);
  startNativeCallService(video, cameraOn, peer?.name);
}

export function startNativeCallService(video: boolean, cameraOn: boolean, peerName?: string): void {
  const title = video ? 'Görüntülü görüşme' : 'Sesli görüşme';
  nativeCall.startService(title, `${peerName || 'Oyuncu'} ile görüşüyorsun`, video && cameraOn);
}

/**
 * Shows the player's own camera before the call connects. Returns false if that fails; the call continues without it.
 */
export function openCallCameraPreview(appId: string, events: VoiceEvents): boolean {
  // While an incoming call rings, a table's voice chat keeps the engine, so there is no preview.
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

export const engineOfCall = (): VoiceEngine | null => currentEngine('call');

let isReleasing = false;

/**
 * Mutes the call at once, and releases the engine in a microtask. A timer wouldn't run in the background, and the phone
 * would keep using the microphone.
 */
export function teardownMedia(): void {
  try {
    engineOfCall()?.muteMicrophone(true);
    engineOfCall()?.muteOthers(true);
  } catch {}
  nativeCall.stopService();
  isReleasing = true;
  void Promise.resolve().then(() => isReleasing && flushTeardown());
}

export function flushTeardown(): void {
  isReleasing = false;
  releaseEngine('call');
  setEngineReservedForCall(false);
}
