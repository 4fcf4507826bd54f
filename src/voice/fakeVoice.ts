import { simulateBackgroundPause } from '../../scripts/test/simulateBackgroundPause';
import type { UncheckedRecord } from '../core/lookup';
import { setTokens } from '../core/service/http';
import type { PermissionAnswer } from '../platform/permissions';
import type { VoiceChatKind, VoiceEngine, VoiceEvents } from '../platform/voiceEngine';

/**
 * Simulates the connection to the service (`holdRequests`), the phone and the voice engine. A test file installs what
 * it needs of the last two with
 *
 *   jest.mock('../platform/voiceEngine', () => require('./fakeVoice').fakeVoiceEngineModule);
 *   jest.mock('../platform/permissions', () => require('./fakeVoice').fakePermissionsModule);
 *   jest.mock('../platform/appState', () => require('./fakeVoice').fakeAppStateModule);
 *   jest.mock('../platform/nativeCall', () => require('./fakeVoice').fakeNativeCallModule);
 */

export interface FakeVoiceEngine {
  use: VoiceChatKind;
  events: VoiceEvents | null;
  /** The joined channel. */
  channel: string | null;
  talks: boolean;
  muted: boolean;
  camera: boolean;
  othersMuted: boolean;
  /** Uids of the players who are muted on this phone. */
  silenced: Set<number>;
}

/** All engines that have been created but not released. */
export const fakeVoiceEngines = new Set<FakeVoiceEngine>();

/** Whether anyone could hear the player now. */
export const isFakeMicOpen = (): boolean =>
  [...fakeVoiceEngines].some(({ channel, talks, muted }) => channel !== null && talks && !muted);

function createVoiceEngine(_appId: string, use: VoiceChatKind): VoiceEngine {
  const engine: FakeVoiceEngine = {
    use,
    events: null,
    channel: null,
    talks: false,
    muted: false,
    camera: false,
    othersMuted: false,
    silenced: new Set(),
  };
  fakeVoiceEngines.add(engine);
  const set = (change: Partial<FakeVoiceEngine>) => void Object.assign(engine, change);
  return {
    setUse: (next) => set({ use: next }),
    setEvents: (events) => set({ events }),
    join: ({ channel }, { talk }) => set({ channel, talks: talk }),
    renew: () => {},
    setTalking: (talks) => set({ talks }),
    muteMicrophone: (muted) => set({ muted }),
    muteOthers: (othersMuted) => set({ othersMuted }),
    muteOne: (uid, on) => void (on ? engine.silenced.add(uid) : engine.silenced.delete(uid)),
    setSpeaker: () => {},
    reportVolumes: () => {},
    prepareVideo: () => {},
    setCamera: (camera) => set({ camera }),
    switchCamera: () => {},
    leave: () => set({ channel: null }),
    release: () => void fakeVoiceEngines.delete(engine),
  };
}

export const fakeVoiceEngineModule = { createVoiceEngine };

/** State of the simulated phone. */
export const fakePhoneState = {
  inFront: true,
  ringing: false,
  ringback: false,
  /**
   * Whether the notification of an ongoing call is shown. Without it, Android turns the microphone off in the
   * background.
   */
  notice: false,
  silent: false,
  /** The player's response to the permission dialogs; null if all permissions have already been granted. */
  permission: null as Promise<PermissionAnswer> | null,
};

const appListeners = new Set<(active: boolean) => void>();

/**
 * Moves the app to the foreground or background. In the background the voice engine continues, but timers and responses
 * wait until the player returns.
 */
export function simulateAppState(where: 'front' | 'back'): void {
  fakePhoneState.inFront = where === 'front';
  for (const listener of [...appListeners]) listener(fakePhoneState.inFront);
  putAppAway(!fakePhoneState.inFront);
}

export const fakeAppStateModule = {
  isAppActive: () => fakePhoneState.inFront,
  isAppAway: () => !fakePhoneState.inFront,
  onAppState(listener: (active: boolean) => void) {
    appListeners.add(listener);
    return () => appListeners.delete(listener);
  },
};

export const fakePermissionsModule = {
  permissions: {
    check: async () => fakePhoneState.permission === null,
    request: () => fakePhoneState.permission,
  },
};

const doNothing = () => {};
const switches = (what: 'ringing' | 'ringback') => (on: boolean) => {
  fakePhoneState[what] = on;
};
const switchNotice = (on: boolean) => () => {
  fakePhoneState.notice = on;
};

export const fakeNativeCallModule = {
  nativeCall: {
    available: true,
    startService: switchNotice(true),
    stopService: switchNotice(false),
    ring: switches('ringing'),
    ringback: switches('ringback'),
    keepScreenOn: doNothing,
    proximity: doNothing,
    callScreen: doNothing,
    markEnded: doNothing,
    ringerSilent: async () => fakePhoneState.silent,
  },
};

/** A request in flight. The test decides when, and whether, it gets a response. */
export interface HeldRequest {
  /** Such as "POST /v1/calls". */
  call: string;
  body: UncheckedRecord;
  /** Identifies the sender, such as "Bearer anahtar"; undefined if the request was sent without a token. */
  token: string | undefined;
  answer(json: object, status?: number): Promise<void>;
  /** Drops the connection. */
  lose(): Promise<void>;
}

/** Gives pending promises time to settle. */
export async function flushMicrotasks(): Promise<void> {
  for (let turn = 0; turn < 12; turn += 1) await null;
}

let fakeFetch: typeof fetch;
let pausableTimeout: typeof setTimeout;

/** Makes the test's current fake timers pause in the background. */
function pauseTimersInBackground(): void {
  if (globalThis.setTimeout === pausableTimeout) return;
  globalThis.fetch = (...request) => fakeFetch(...request);
  simulateBackgroundPause();
  pausableTimeout = globalThis.setTimeout;
}

/**
 * Holds every request back until the test answers or loses it, or the app aborts it. Returns the pending requests,
 * oldest first.
 */
export function holdRequests(onAbort?: () => void): HeldRequest[] {
  const requests: HeldRequest[] = [];
  fakeFetch = ((address: string, { method = 'GET', headers, body, signal }: RequestInit) =>
    new Promise((resolve, reject) => {
      const removeRequest = (request: HeldRequest) => {
        if (requests.includes(request)) requests.splice(requests.indexOf(request), 1);
      };
      const request: HeldRequest = {
        call: `${method} ${address.replace(/^https?:\/\/[^/]+/, '')}`,
        body: typeof body === 'string' ? JSON.parse(body) : {},
        token: (headers as Record<string, string>).Authorization,
        async answer(json, status = 200) {
          removeRequest(request);
          resolve({ ok: status < 300, status, text: async () => JSON.stringify(json) } as Response);
          await flushMicrotasks();
        },
        async lose() {
          removeRequest(request);
          reject(new TypeError('Network request failed'));
          await flushMicrotasks();
        },
      };
      signal?.addEventListener('abort', () => {
        removeRequest(request);
        reject(new Error('Aborted'));
        onAbort?.();
      });
      requests.push(request);
    })) as unknown as typeof fetch;
  return requests;
}

/** Returns the oldest pending request for this operation. */
export function findHeldRequest(requests: readonly HeldRequest[], call: string): HeldRequest {
  const found = requests.find((request) => request.call === call);
  if (!found) throw new Error(`${call} was not sent, only ${requests.map((one) => one.call).join(', ') || 'nothing'}`);
  return found;
}

/** Resets the phone: no engine, no ringing, the app in the foreground. Call this after `jest.useFakeTimers`. */
export function resetFakeVoice(): void {
  pauseTimersInBackground();
  putAppAway(false);
  setTokens({ access_token: 'anahtar' });
  fakeVoiceEngines.clear();
  Object.assign(fakePhoneState, {
    inFront: true,
    ringing: false,
    ringback: false,
    notice: false,
    silent: false,
    permission: null,
  });
}
