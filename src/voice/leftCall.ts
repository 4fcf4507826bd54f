import { mayPassLater } from '../core/service/refusal';
import { useAppStore } from '../core/store';
import { KeptList } from '../core/store/keptList';
import { useCallStore } from './callStore';
import { callsApi } from './voiceApi';

interface LeftCall {
  userId: string;
  callId: string;
}

/** The last call on this phone, which may end the app in the middle of it. */
const last = new KeptList<LeftCall>('@pavra/last_call_v1', 1);

export function rememberCall(callId: string): void {
  const { id: userId } = useAppStore.getState().user;
  void last.change(() => [{ userId, callId }]);
}

/**
 * Ends the call that an earlier run of the app was in: the other one talks to nobody there, and this player could call
 * nobody else. Fails as long as there is no line.
 */
export async function endLeftCall(): Promise<void> {
  for (const { callId } of await last.of(useAppStore.getState().user.id)) {
    const { call } = await callsApi.status(callId).catch((error) => {
      if (mayPassLater(error)) throw error;
      return { call: undefined };
    });
    // It still rings here, or has been answered since.
    const isOpen = call?.role === 'callee' && call.status === 'ringing';
    if (isOpen || useCallStore.getState().call?.id === callId) continue;
    if (call?.role === 'caller') await callsApi.end(callId, false);
    // A "no" leaves alone what another phone of the player's has answered.
    else if (call) await callsApi.decline(callId);
    void last.change((all) => all.filter((one) => one.callId !== callId));
  }
}
