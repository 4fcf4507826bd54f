import { create } from 'zustand';
import type { CallKind } from '../core/callConfig';
import type { CallPhase } from './callPhase';
import type { CallRecord } from './voiceApi';

export interface CallPeer {
  id: string;
  name: string;
  avatarUrl: string;
}

/** State of the phone's only call. */
export interface CallState {
  phase: CallPhase;
  /** The service's record; null until the first one has arrived. */
  call: CallRecord | null;
  peer: CallPeer | null;
  kind: CallKind;
  muted: boolean;
  speaker: boolean;
  cameraOn: boolean;
  frontCamera: boolean;
  remoteVideo: boolean;
  /** Whether the other player is in the channel. */
  connected: boolean;
  /** The other player's uid in the channel; 0 while unknown. */
  peerUid: number;
  minimized: boolean;
  endText: string;
  /** Seconds to add to the phone's clock to get the service's time. */
  clockOffset: number;
  shopOpen: boolean;
  shopAutoShown: boolean;
  previewOn: boolean;
}

export const CALL_IDLE: CallState = {
  phase: 'idle',
  call: null,
  peer: null,
  kind: 'voice',
  muted: false,
  speaker: false,
  cameraOn: false,
  frontCamera: true,
  remoteVideo: false,
  connected: false,
  peerUid: 0,
  minimized: false,
  endText: '',
  clockOffset: 0,
  shopOpen: false,
  shopAutoShown: false,
  previewOn: false,
};

/** Whether the call has been answered and is connecting or connected. */
export const isCallConnectingOrActive = ({ phase }: Pick<CallState, 'phase'>) =>
  phase === 'connecting' || phase === 'active';

/** Whether the call is minimized to a bar. */
export const isCallMinimized = (state: Pick<CallState, 'phase' | 'minimized'>) =>
  state.minimized && isCallConnectingOrActive(state);

/** Whether the call fills the screen. Anything on top of it would cover the buttons to answer, mute and hang up. */
export const isCallFullScreen = (state: Pick<CallState, 'phase' | 'minimized'>) =>
  state.phase !== 'idle' && !isCallMinimized(state);

/** Screens only read this store; the functions for calls write it. */
export const useCallStore = create<CallState>()(() => CALL_IDLE);

/** Runs `work` as soon as no call fills the screen. */
export function afterFullScreenCall(work: () => void): void {
  if (!isCallFullScreen(useCallStore.getState())) {
    work();
    return;
  }
  const stop = useCallStore.subscribe((call) => {
    if (isCallFullScreen(call)) return;
    stop();
    work();
  });
}
