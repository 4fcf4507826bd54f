import { NativeModules } from 'react-native';

export interface CallLaunch {
  action: 'show' | 'answer';
  callId: string;
  callerName?: string;
  callKind?: 'voice' | 'video';
}

type Operations = Record<string, ((...args: unknown[]) => unknown) | undefined>;

// This native module is part of the store build's Android project. Calls also work without it, but lack what it adds.
const phone = (NativeModules as { CallService?: Operations }).CallService;

function ask(operation: string, ...args: unknown[]): unknown {
  try {
    const answer = phone?.[operation]?.(...args);
    if (answer instanceof Promise) return answer.catch(() => undefined);
    return answer;
  } catch {
    return undefined;
  }
}

function tell(operation: string, ...args: unknown[]): void {
  ask(operation, ...args);
}

/**
 * The phone's own features for calls: ringtones, screen, proximity sensor, lock screen and the notification of an
 * ongoing call.
 */
export const nativeCall = {
  available: Boolean(phone),
  startService: (title: string, text: string, camera: boolean) => tell('start', title, text, camera),
  stopService: () => tell('stop'),
  ring: (on: boolean) => tell(on ? 'ringStart' : 'ringStop'),
  ringback: (on: boolean) => tell(on ? 'ringbackStart' : 'ringbackStop'),
  keepScreenOn: (on: boolean) => tell('setKeepScreenOn', on),
  proximity: (on: boolean) => tell('setProximity', on),
  callScreen: (on: boolean) => tell('setCallScreen', on),
  configure: (serviceAddress: string) => tell('configure', serviceAddress),
  markEnded: (callId: string) => tell('markCallEnded', callId),
  openFullScreenIntentSettings: () => tell('openFullScreenIntentSettings'),
  canUseFullScreenIntent: async () => (await ask('canUseFullScreenIntent')) !== false,
  ringerSilent: async () => (await ask('isRingerSilent')) === true,
  /** Returns the tapped notification that opened the app. Each is returned only once. */
  async takeLaunchAction(): Promise<CallLaunch | null> {
    const answer = ((await ask('takeLaunchAction')) ?? {}) as Partial<Record<keyof CallLaunch, unknown>>;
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
