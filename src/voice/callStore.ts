import { create } from 'zustand';
import type { CallKind } from '../core/callConfig';
import type { CallPhase } from './callPhase';
import type { CallRecord } from './voiceApi';

export interface CallPeer {
  id: string;
  name: string;
  avatarUrl: string;
}

/** The one call on this phone. */
export interface CallState {
  phase: CallPhase;
  /** The service's record; absent until the service has named the call. */
  call: CallRecord | null;
  peer: CallPeer | null;
  kind: CallKind;
  muted: boolean;
  speaker: boolean;
  cameraOn: boolean;
  frontCamera: boolean;
  remoteVideo: boolean;
  /** The other one is in the channel. */
  connected: boolean;
  /** The other one's number in the channel; 0 while it isn't known. */
  peerUid: number;
  minimized: boolean;
  endText: string;
  /** Seconds to add to the phone's clock to get the service's. */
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

/** Two people talk, or are about to. */
export const isLiveCall = ({ phase }: Pick<CallState, 'phase'>) => phase === 'connecting' || phase === 'active';

/** The call goes on as a bar while the player looks at something else. */
export const isSmallCall = (state: Pick<CallState, 'phase' | 'minimized'>) => state.minimized && isLiveCall(state);

/** The call fills the screen. What opened over it would cover the buttons that answer, mute and end it. */
export const isLargeCall = (state: Pick<CallState, 'phase' | 'minimized'>) =>
  state.phase !== 'idle' && !isSmallCall(state);

/** Screens read it; only the call actions write it. */
export const useCallStore = create<CallState>()(() => CALL_IDLE);

/** Does it once no call fills the screen. */
export function behindCalls(work: () => void): void {
  if (!isLargeCall(useCallStore.getState())) {
    work();
    return;
  }
  const stop = useCallStore.subscribe((call) => {
    if (isLargeCall(call)) return;
    stop();
    work();
  });
}
