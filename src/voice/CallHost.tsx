/*
 * Mounts the launch handler and the call overlay, and connects the rest of the app to the call
 * code. The callbacks and the subscription are set when the module loads, so they don't depend on
 * `CallHost` being mounted.
 */
import { appCallbacks } from '../core/appCallbacks';
import { useAppStore } from '../core/store';
import { CallLaunchHandler } from './CallLaunchHandler';
import { CallOverlay } from './CallOverlay';
import { callActions } from './callActions';
import { useCallStore } from './callStore';
import { leaveTableVoice, silenceBlocked } from './tableSession';

/** The parts of a call that are mounted above all screens. */
export function CallHost() {
  return (
    <>
      <CallLaunchHandler />
      <CallOverlay />
    </>
  );
}

appCallbacks.checkIncomingCall = () => void callActions.checkIncoming();
appCallbacks.callEnded = (callId) => void callActions.pushEnded(callId);
appCallbacks.leaveTableVoice = () => void leaveTableVoice('unmount');
appCallbacks.endTalks = () => {
  void callActions.hangup();
  void leaveTableVoice('sign-out');
};

useAppStore.subscribe(({ blockedUserIds }, before) => {
  // The subscriber runs on each store change, so this skips those that keep the same block list.
  if (blockedUserIds === before.blockedUserIds) return;
  const { peer } = useCallStore.getState();
  if (peer && blockedUserIds.includes(peer.id)) void callActions.hangup();
  silenceBlocked();
});
