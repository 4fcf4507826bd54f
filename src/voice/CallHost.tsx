import { reactions } from '../core/reactions';
import { CallLaunchHandler } from './CallLaunchHandler';
import { CallOverlay } from './CallOverlay';
import { callActions } from './callActions';
import { leaveTableVoice } from './tableSession';

/** Everything that a call needs above all screens. */
export function CallHost() {
  return (
    <>
      <CallLaunchHandler />
      <CallOverlay />
    </>
  );
}

reactions.checkIncomingCall = () => void callActions.checkIncoming();
reactions.callEnded = (callId) => void callActions.pushEnded(callId);
reactions.leaveTableVoice = () => void leaveTableVoice('unmount');
reactions.endTalks = () => {
  void callActions.hangup();
  void leaveTableVoice('sign-out');
};
