import { holdWhileAway } from '../../scripts/test/phoneAway';
import type { Loose } from '../core/lookup';
import { setTokens } from '../core/service/http';
import type { PermissionAnswer } from '../platform/permissions';
import type { VoiceEngine, VoiceEvents, VoiceUse } from '../platform/voiceEngine';

/**
 * The phone, the voice engine and the line to the service of a test. A test file puts them in place with
 *
 *   jest.mock('../platform/voiceEngine', () => require('./fakeVoice').voiceEngineModule);
 *   jest.mock('../platform/permissions', () => require('./fakeVoice').permissionsModule);
 *   jest.mock('../platform/appState', () => require('./fakeVoice').appStateModule);
 *   jest.mock('../platform/callService', () => require('./fakeVoice').callServiceModule);
 */

export interface FakeEngine {
  use: VoiceUse;
  events: VoiceEvents | null;
  /** The joined channel. */
  channel: string | null;
  talks: boolean;
  muted: boolean;
  camera: boolean;
  othersMuted: boolean;
  /** Whom the player doesn't hear, by number. */
  silenced: Set<number>;
}

/** Every engine that has been made and not given back. */
export const engines = new Set<FakeEngine>();

/** Whether anybody could hear the player now. */
export const microphoneOpen = (): boolean =>
  [...engines].some(({ channel, talks, muted }) => channel !== null && talks && !muted);

function createVoiceEngine(_appId: string, use: VoiceUse): VoiceEngine {
  const engine: FakeEngine = {
    use,
    events: null,
    channel: null,
    talks: false,
    muted: false,
    camera: false,
    othersMuted: false,
    silenced: new Set(),
  };
  engines.add(engine);
  const set = (change: Partial<FakeEngine>) => void Object.assign(engine, change);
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
    release: () => void engines.delete(engine),
  };
}

export const voiceEngineModule = { createVoiceEngine };

/** The phone around the app. */
export const phone = {
  inFront: true,
  ringing: false,
  ringback: false,
  /** The notice of a running call, without which Android takes the microphone away. */
  notice: false,
  silent: false,
  /** The player's answer to the question for the microphone; null asks nothing. */
  permission: null as Promise<PermissionAnswer> | null,
};

const appListeners = new Set<(active: boolean) => void>();

/** Behind another app the voice engine goes on, but no timer and no answer comes until the player is back. */
export function bringApp(where: 'front' | 'back'): void {
  phone.inFront = where === 'front';
  for (const listener of [...appListeners]) listener(phone.inFront);
  putAppAway(!phone.inFront);
}

export const appStateModule = {
  isAppActive: () => phone.inFront,
  isAppAway: () => !phone.inFront,
  onAppState(listener: (active: boolean) => void) {
    appListeners.add(listener);
    return () => appListeners.delete(listener);
  },
};

export const permissionsModule = {
  permissions: {
    check: async () => phone.permission === null,
    request: () => phone.permission,
  },
};

const nothing = () => {};
const shows = (what: 'ringing' | 'ringback') => (on: boolean) => {
  phone[what] = on;
};
const notice = (on: boolean) => () => {
  phone.notice = on;
};

export const callServiceModule = {
  nativeCall: {
    available: true,
    startService: notice(true),
    stopService: notice(false),
    ring: shows('ringing'),
    ringback: shows('ringback'),
    keepScreenOn: nothing,
    proximity: nothing,
    callScreen: nothing,
    markEnded: nothing,
    ringerSilent: async () => phone.silent,
  },
};

/** A request on its way. The test says when, and whether, an answer reaches the phone. */
export interface HeldRequest {
  /** Such as "POST /v1/calls". */
  call: string;
  body: Loose;
  /** Whose request it is: "Bearer anahtar", or nothing after a sign-out. */
  token: string | undefined;
  answer(json: object, status?: number): Promise<void>;
  /** The connection breaks. */
  lose(): Promise<void>;
}

/** Lets everything run that waits for nothing but its turn. */
export async function settle(): Promise<void> {
  for (let turn = 0; turn < 12; turn += 1) await null;
}

let line: typeof fetch;
let clock: typeof setTimeout;

/** Each new clock of a test has to learn when a phone's stands still. */
function holdClock(): void {
  if (globalThis.setTimeout === clock) return;
  globalThis.fetch = (...request) => line(...request);
  holdWhileAway();
  clock = globalThis.setTimeout;
}

/** Holds every request back until the test answers it or the app gives up. Gives those that still wait, oldest first. */
export function holdRequests(onGivenUp?: () => void): HeldRequest[] {
  const held: HeldRequest[] = [];
  line = ((address: string, { method = 'GET', headers, body, signal }: RequestInit) =>
    new Promise((resolve, reject) => {
      const done = (request: HeldRequest) => {
        if (held.includes(request)) held.splice(held.indexOf(request), 1);
      };
      const request: HeldRequest = {
        call: `${method} ${address.replace(/^https?:\/\/[^/]+/, '')}`,
        body: typeof body === 'string' ? JSON.parse(body) : {},
        token: (headers as Record<string, string>).Authorization,
        async answer(json, status = 200) {
          done(request);
          resolve({ ok: status < 300, status, text: async () => JSON.stringify(json) } as Response);
          await settle();
        },
        async lose() {
          done(request);
          reject(new TypeError('Network request failed'));
          await settle();
        },
      };
      signal?.addEventListener('abort', () => {
        done(request);
        reject(new Error('Aborted'));
        onGivenUp?.();
      });
      held.push(request);
    })) as unknown as typeof fetch;
  return held;
}

/** The oldest request that waits for this operation. */
export function waiting(held: readonly HeldRequest[], call: string): HeldRequest {
  const found = held.find((request) => request.call === call);
  if (!found) throw new Error(`${call} was not sent, only ${held.map((one) => one.call).join(', ') || 'nothing'}`);
  return found;
}

/** A phone as it lies on the table: no engine, nothing rings, the app in front. The test's clock runs by then. */
export function freshPhone(): void {
  holdClock();
  putAppAway(false);
  setTokens({ access_token: 'anahtar' });
  engines.clear();
  Object.assign(phone, {
    inFront: true,
    ringing: false,
    ringback: false,
    notice: false,
    silent: false,
    permission: null,
  });
}
