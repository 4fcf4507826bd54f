/*
 * Takes the launch action from the native side, on mount and when the app becomes active, and
 * passes it to `callActions`.
 */
import { useEffect } from 'react';
import { whenSessionReady } from '../core/service/session';
import { onAppActive } from '../platform/appState';
import { nativeCall } from '../platform/nativeCall';
import { callActions } from './callActions';

/** Opens or answers the call whose notification has opened the app. */
export function CallLaunchHandler() {
  useEffect(() => {
    void handleLaunchAction();
    return onAppActive(() => void handleLaunchAction());
  }, []);
  return null;
}

export async function handleLaunchAction(): Promise<void> {
  const launch = await nativeCall.takeLaunchAction();
  if (!launch) return;
  const { action, callId, callerName, callKind } = launch;
  // Only opening waits for the session here. Answering goes ahead at once, with the name and kind
  // from the notification.
  if (action === 'answer') return callActions.answerFromPush(callId, { name: callerName, kind: callKind });
  await whenSessionReady();
  await callActions.openFromPush(callId, false);
}
