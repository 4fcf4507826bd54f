import { useEffect, useState } from 'react';
import { AppAlert } from '../core/alert';
import { useCallConfig } from '../core/callConfig';
import { API_BASE } from '../core/service/http';
import { poll } from '../core/service/polling';
import { useAppStore } from '../core/store';
import { isAppActive, onAppState } from '../platform/appState';
import { nativeCall } from '../platform/nativeCall';
import { unencryptedStore } from '../platform/unencryptedStore';
import { callActions } from './callActions';
import { sendPendingCallPrefs } from './callPrefs';
import { useCallStore } from './callStore';
import { endInterruptedCall, rememberCurrentCall } from './interruptedCall';
import { leaveTableVoice } from './tableSession';

export const INCOMING_POLL_MS = 4000;
const SETUP_DELAY_MS = 6000;
const ASKED_KEY = 'calls:asked-full-screen:v1';

/**
 * Checks for incoming calls while the app is in the foreground and shows no call. Also catches up on what an earlier
 * run of the app couldn't tell the service.
 */
export function IncomingCallWatcher() {
  const isMember = useAppStore((state) => state.isAuthenticated && !state.user.isGuest);
  const ready = useCallConfig((config) => config.ready);
  const idle = useCallStore((state) => state.phase === 'idle');
  const callId = useCallStore((state) => state.call?.id);
  const [inFront, setInFront] = useState(isAppActive);

  useEffect(() => {
    const stopListening = onAppState(setInFront);
    return () => {
      stopListening();
      void callActions.hangup();
      void leaveTableVoice('unmount');
    };
  }, []);

  useEffect(() => {
    if (isMember) nativeCall.configure(API_BASE);
  }, [isMember]);

  useEffect(() => {
    if (callId) rememberCurrentCall(callId);
  }, [callId]);
  useEffect(() => {
    if (!isMember) return;
    // The phone may have ended the app before the service learned that a call was over or that a setting had changed.
    // Tell the service now, with retries.
    const cleanup = poll(async () => {
      await Promise.all([endInterruptedCall(), sendPendingCallPrefs()]);
      cleanup.stop();
    }, INCOMING_POLL_MS);
    return cleanup.stop;
  }, [isMember]);

  useEffect(() => {
    if (!isMember || !ready) return;
    const timer = setTimeout(() => void politeCallSetup(), SETUP_DELAY_MS);
    return () => clearTimeout(timer);
  }, [isMember, ready]);

  useEffect(() => {
    if (!isMember || !ready || !idle || !inFront) return;
    void callActions.checkIncoming();
    const timer = setInterval(() => void callActions.checkIncoming(), INCOMING_POLL_MS);
    return () => clearInterval(timer);
  }, [isMember, ready, idle, inFront]);

  return null;
}

/** If the permission to show incoming calls on the lock screen is missing, asks the player for it once. */
export async function politeCallSetup(): Promise<void> {
  if (!nativeCall.available || useCallStore.getState().phase !== 'idle') return;
  if (await nativeCall.canUseFullScreenIntent()) return;
  try {
    if ((await unencryptedStore.get(ASKED_KEY)) !== null) return;
    if (!(await unencryptedStore.set(ASKED_KEY, '1'))) return;
  } catch {
    return;
  }
  AppAlert.alert(
    'Gelen aramalar',
    'Telefon kilitliyken gelen aramayı tam ekran görmek için bir izin gerekiyor. Açmak ister misin?',
    [
      { text: 'Şimdi değil', style: 'cancel' },
      { text: 'Aç', onPress: () => nativeCall.openFullScreenIntentSettings() },
    ],
    { isUnexpected: true },
  );
}
