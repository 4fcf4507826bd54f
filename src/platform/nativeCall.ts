import { NativeModules } from 'react-native';

export interface CallLaunchAction {
  action: 'show' | 'answer';
  callId: string;
  callerName?: string;
  callKind?: 'voice' | 'video';
}

type Operations = Record<string, ((...args: unknown[]) => unknown) | undefined>;

// Undefined unless the Android project contains this native module. Calls also work without it, but not over the lock
// screen.
const callModule = (NativeModules as { CallService?: Operations }).CallService;

function invoke(operation: string, ...args: unknown[]): unknown {
  try {
    const answer = callModule?.[operation]?.(...args);
    if (answer instanceof Promise) return answer.catch(() => undefined);
    return answer;
  } catch {
    return undefined;
  }
}

function run(operation: string, ...args: unknown[]): void {
  invoke(operation, ...args);
}

/**
 * The phone's own features for calls: ringtones, screen, proximity sensor, lock screen and the notification of an
 * ongoing call.
 */
export const nativeCall = {
  available: Boolean(callModule),
  startService: (title: string, text: string, camera: boolean) => run('start', title, text, camera),
  stopService: () => run('stop'),
  ring: (on: boolean) => run(on ? 'ringStart' : 'ringStop'),
  ringback: (on: boolean) => run(on ? 'ringbackStart' : 'ringbackStop'),
  keepScreenOn: (on: boolean) => run('setKeepScreenOn', on),
  proximity: (on: boolean) => run('setProximity', on),
  callScreen: (on: boolean) => run('setCallScreen', on),
  configure: (serviceAddress: string) => run('configure', serviceAddress),
  markEnded: (callId: string) => run('markCallEnded', callId),
  openFullScreenIntentSettings: () => run('openFullScreenIntentSettings'),
  canUseFullScreenIntent: async () => (await invoke('canUseFullScreenIntent')) !== false,
  ringerSilent: async () => (await invoke('isRingerSilent')) === true,
  /** Returns the call notification that opened the app, or null. Each notification is returned only once. */
  async takeLaunchAction(): Promise<CallLaunchAction | null> {
    const answer = ((await invoke('takeLaunchAction')) ?? {}) as Partial<Record<keyof CallLaunchAction, unknown>>;
    const { action, callId, callerName, callKind } = answer;
    if (!callId || (action !== 'show' && action !== 'answer')) return null;
    return {
      action,
      callId: String(callId),
      ...(callerName ? { callerName: String(callerName) } : {}),
      ...(callKind === 'video' || callKind === 'voice' ? { callKind } : {}),
    };
  },
};
