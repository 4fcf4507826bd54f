import { Vibration } from 'react-native';
import { useAppStore } from '../core/store';
import { DeviceProfile } from '../platform/deviceProfile';
import { GameSfx } from '../platform/sfx';
import { applyEffects } from './callMedia';
import { CALL_IDLE, type CallState } from './callStore';
import { acquireEngine, releaseEngine } from './engine';
import { fakeNativeCallModule, fakePhoneState, resetFakeVoice } from './fakeVoice';

jest.mock('../platform/voiceEngine', () => require('./fakeVoice').fakeVoiceEngineModule);
jest.mock('../platform/nativeCall', () => require('./fakeVoice').fakeNativeCallModule);

/** Whether the app's sounds are audible on a phone in silent mode. */
let mockIsLoud = true;
/** Whether voices come from the loudspeaker although the player wears a headset. */
let mockIsSpeakerForced = false;
jest.mock('expo-audio', () => ({
  setAudioModeAsync: async ({ playsInSilentMode }: { playsInSilentMode: boolean }) => {
    mockIsLoud = playsInSilentMode;
    mockIsSpeakerForced = true;
  },
}));

const playFx = jest.spyOn(GameSfx, 'playFx').mockReturnValue();
const vibrate = jest.spyOn(Vibration, 'vibrate').mockReturnValue();
const setKeepScreenOn = jest
  .spyOn(DeviceProfile, 'setKeepScreenOn')
  .mockRejectedValue(new Error('The app is in the background'));
const applyCall = (change: Partial<CallState>) => applyEffects({ ...CALL_IDLE, ...change });

/** Returns the tones that are played within ten seconds. */
function tonesOfTenSeconds(): string[] {
  playFx.mockClear();
  jest.advanceTimersByTime(10_000);
  return playFx.mock.calls.map(([name]) => name);
}

/** Waits until the phone has applied its audio mode. */
const settle = () => jest.advanceTimersByTimeAsync(0);

beforeEach(() => {
  jest.useFakeTimers();
  resetFakeVoice();
  applyCall({});
  jest.clearAllMocks();
});
afterEach(() => {
  fakeNativeCallModule.nativeCall.available = true;
  jest.useRealTimers();
});

test('rings on a phone without the native call module, and keeps the screen on during video calls and while an outgoing call rings', async () => {
  fakeNativeCallModule.nativeCall.available = false;
  // This setting doesn't affect the tones of a call.
  useAppStore.setState(({ prefs }) => ({ prefs: { ...prefs, sound: false } }));
  applyCall({ phase: 'incoming', kind: 'video' });
  await settle();
  expect(playFx).toHaveBeenCalledTimes(1);
  applyCall({ phase: 'incoming', kind: 'video', speaker: true });
  expect(tonesOfTenSeconds()).toEqual(Array(5).fill('notify'));
  expect(setKeepScreenOn).not.toHaveBeenCalledWith(true, 'call');

  applyCall({ phase: 'active', kind: 'video' });
  expect(tonesOfTenSeconds()).toEqual([]);
  expect(setKeepScreenOn).toHaveBeenLastCalledWith(true, 'call');
  applyCall({ phase: 'ended', kind: 'video' });
  expect(setKeepScreenOn).toHaveBeenLastCalledWith(false, 'call');

  applyCall({ phase: 'outgoing' });
  expect(setKeepScreenOn).toHaveBeenLastCalledWith(true, 'call');
  expect(tonesOfTenSeconds()).toEqual(Array(4).fill('tick'));
  applyCall({});
  expect(tonesOfTenSeconds()).toEqual([]);
});

test('without the native call module, an incoming call obeys silent mode and vibrates, and games are audible again however the ringing ends', async () => {
  fakeNativeCallModule.nativeCall.available = false;
  const loudness: boolean[] = [];
  playFx.mockImplementation(() => void loudness.push(mockIsLoud));
  for (const next of ['accepting', 'ended', 'idle'] as const) {
    vibrate.mockClear();
    applyCall({ phase: 'incoming' });
    await settle();
    jest.advanceTimersByTime(2000);
    expect([mockIsLoud, vibrate.mock.calls.length]).toEqual([false, 2]);
    applyCall({ phase: next });
    await settle();
    expect(mockIsLoud).toBe(true);
  }
  // The ringing ends before the phone has applied the audio mode for it.
  applyCall({ phase: 'incoming' });
  applyCall({});
  await settle();
  expect(mockIsLoud).toBe(true);
  expect(loudness).toEqual(Array(6).fill(false));

  useAppStore.setState(({ prefs }) => ({ prefs: { ...prefs, vibrate: false } }));
  vibrate.mockClear();
  applyCall({ phase: 'incoming' });
  await settle();
  expect([loudness.length, vibrate.mock.calls.length]).toEqual([7, 0]);
  applyCall({ phase: 'outgoing' });
  await settle();
  // The player started this call, so the ringback tone is audible even in silent mode.
  expect(loudness.at(-1)).toBe(true);
  applyCall({});
});

test("keeps a table's voices in the headset while a call rings", async () => {
  fakeNativeCallModule.nativeCall.available = false;
  acquireEngine('table', 'app', {});
  mockIsSpeakerForced = false;
  playFx.mockClear();
  applyCall({ phase: 'incoming' });
  await settle();
  applyCall({});
  expect([playFx.mock.calls.length, mockIsSpeakerForced]).toEqual([1, false]);
  releaseEngine();

  // Games are audible again even if a table's voice chat gets the engine while the call rings.
  applyCall({ phase: 'incoming' });
  acquireEngine('table', 'app', {});
  applyCall({});
  await settle();
  expect(mockIsLoud).toBe(true);
  releaseEngine();
});

test('leaves the ringing to the native call module if there is one', () => {
  applyCall({ phase: 'incoming' });
  expect([fakePhoneState.ringing, tonesOfTenSeconds()]).toEqual([true, []]);
  applyCall({});
  expect(fakePhoneState.ringing).toBe(false);
});
