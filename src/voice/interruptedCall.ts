import { isRetryable } from '../core/service/refusal';
import { useAppStore } from '../core/store';
import { PersistedList } from '../core/store/persistedList';
import { useCallStore } from './callStore';
import { callsApi } from './voiceApi';

interface StoredCall {
  userId: string;
  callId: string;
}

/** The last call on this phone, stored because the phone may end the app during a call. */
const lastCall = new PersistedList<StoredCall>('@pavra/last_call_v1', 1);

export function rememberCurrentCall(callId: string): void {
  const { id: userId } = useAppStore.getState().user;
  void lastCall.change(() => [{ userId, callId }]);
}

/**
 * Ends the call that an earlier run of the app was in. Until the service notices that this phone is gone, the other
 * player may be talking to nobody, and this one is busy for all callers. Rejects if another attempt may succeed later.
 */
export async function endInterruptedCall(): Promise<void> {
  for (const { callId } of await lastCall.of(useAppStore.getState().user.id)) {
    const { call } = await callsApi.status(callId).catch((error) => {
      if (isRetryable(error)) throw error;
      return { call: undefined };
    });
    // Don't end a call that still rings for this player, or the one that the player is in now.
    const isRinging = call?.role === 'callee' && call.status === 'ringing';
    if (isRinging || useCallStore.getState().call?.id === callId) continue;
    if (call?.role === 'caller') await callsApi.end(callId, false);
    // Declining has no effect on a call that another phone of this player has answered.
    else if (call) await callsApi.decline(callId);
    void lastCall.change((all) => all.filter((one) => one.callId !== callId));
  }
}
