import { Vibration } from 'react-native';
import { useAppStore } from '../core/store';
import { DeviceProfile } from '../platform/deviceProfile';
import { GameSfx } from '../platform/sfx';
import { applyEffects } from './callMedia';
import { CALL_IDLE, type CallState } from './callStore';
import { acquireEngine, releaseEngine } from './engine';
import { callServiceModule, freshPhone, phone } from './fakeVoice';

jest.mock('../platform/voiceEngine', () => require('./fakeVoice').voiceEngineModule);
jest.mock('../platform/nativeCall', () => require('./fakeVoice').callServiceModule);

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

const tones = jest.spyOn(GameSfx, 'playFx').mockReturnValue();
const shakes = jest.spyOn(Vibration, 'vibrate').mockReturnValue();
const screen = jest
  .spyOn(DeviceProfile, 'setKeepScreenOn')
  .mockRejectedValue(new Error('The app is in the background'));
const goOn = (change: Partial<CallState>) => applyEffects({ ...CALL_IDLE, ...change });

/** Returns the tones that are played within ten seconds. */
function listen(): string[] {
  tones.mockClear();
  jest.advanceTimersByTime(10_000);
  return tones.mock.calls.map(([name]) => name);
}

/** Waits until the phone has applied its audio mode. */
const aMoment = () => jest.advanceTimersByTimeAsync(0);

beforeEach(() => {
  jest.useFakeTimers();
  freshPhone();
  goOn({});
  jest.clearAllMocks();
});
afterEach(() => {
  callServiceModule.nativeCall.available = true;
  jest.useRealTimers();
});

test('rings on a phone without the native call module, and keeps the screen on during video calls and while an outgoing call rings', async () => {
  callServiceModule.nativeCall.available = false;
  // This setting affects only the sounds of buttons.
  useAppStore.setState(({ prefs }) => ({ prefs: { ...prefs, sound: false } }));
  goOn({ phase: 'incoming', kind: 'video' });
  await aMoment();
  expect(tones).toHaveBeenCalledTimes(1);
  goOn({ phase: 'incoming', kind: 'video', speaker: true });
  expect(listen()).toEqual(Array(5).fill('notify'));
  expect(screen).not.toHaveBeenCalledWith(true, 'call');

  goOn({ phase: 'active', kind: 'video' });
  expect(listen()).toEqual([]);
  expect(screen).toHaveBeenLastCalledWith(true, 'call');
  goOn({ phase: 'ended', kind: 'video' });
  expect(screen).toHaveBeenLastCalledWith(false, 'call');

  goOn({ phase: 'outgoing' });
  expect(screen).toHaveBeenLastCalledWith(true, 'call');
  expect(listen()).toEqual(Array(4).fill('tick'));
  goOn({});
  expect(listen()).toEqual([]);
});

test('without the native call module, an incoming call obeys silent mode and vibrates, and games sound as before however the ringing ends', async () => {
  callServiceModule.nativeCall.available = false;
  const heard: boolean[] = [];
  tones.mockImplementation(() => void heard.push(mockIsLoud));
  for (const next of ['accepting', 'ended', 'idle'] as const) {
    shakes.mockClear();
    goOn({ phase: 'incoming' });
    await aMoment();
    jest.advanceTimersByTime(2000);
    expect([mockIsLoud, shakes.mock.calls.length]).toEqual([false, 2]);
    goOn({ phase: next });
    await aMoment();
    expect(mockIsLoud).toBe(true);
  }
  // The ringing ends before the phone has applied silent mode.
  goOn({ phase: 'incoming' });
  goOn({});
  await aMoment();
  expect(mockIsLoud).toBe(true);
  expect(heard).toEqual(Array(6).fill(false));

  useAppStore.setState(({ prefs }) => ({ prefs: { ...prefs, vibrate: false } }));
  shakes.mockClear();
  goOn({ phase: 'incoming' });
  await aMoment();
  expect([heard.length, shakes.mock.calls.length]).toEqual([7, 0]);
  goOn({ phase: 'outgoing' });
  await aMoment();
  // The player started this call, so the ringback tone is audible even in silent mode.
  expect(heard.at(-1)).toBe(true);
  goOn({});
});

test("keeps a table's voices in the headset while a call rings", async () => {
  callServiceModule.nativeCall.available = false;
  acquireEngine('table', 'app', {});
  mockIsSpeakerForced = false;
  tones.mockClear();
  goOn({ phase: 'incoming' });
  await aMoment();
  goOn({});
  expect([tones.mock.calls.length, mockIsSpeakerForced]).toEqual([1, false]);
  releaseEngine();

  // Games are audible again even if the player joins a table's voice chat while the call rings.
  goOn({ phase: 'incoming' });
  acquireEngine('table', 'app', {});
  goOn({});
  await aMoment();
  expect(mockIsLoud).toBe(true);
  releaseEngine();
});

test('leaves the ringing to the native call module if there is one', () => {
  goOn({ phase: 'incoming' });
  expect([phone.ringing, listen()]).toEqual([true, []]);
  goOn({});
  expect(phone.ringing).toBe(false);
});
