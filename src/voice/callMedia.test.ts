import { Vibration } from 'react-native';
import { useAppStore } from '../core/store';
import { DeviceProfile } from '../platform/deviceProfile';
import { GameSfx } from '../platform/sfx';
import { applyEffects } from './callMedia';
import { CALL_IDLE, type CallState } from './callStore';
import { acquireEngine, releaseEngine } from './engine';
import { callServiceModule, freshPhone, phone } from './fakeVoice';

jest.mock('../platform/voiceEngine', () => require('./fakeVoice').voiceEngineModule);
jest.mock('../platform/callService', () => require('./fakeVoice').callServiceModule);

/** Whether a silenced phone lets the app's sounds be heard. */
let mockIsLoud = true;
/** Whether voices come from the loudspeaker, though the player wears a headset. */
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

/** What is heard within ten seconds. */
function listen(): string[] {
  tones.mockClear();
  jest.advanceTimersByTime(10_000);
  return tones.mock.calls.map(([name]) => name);
}

/** The phone takes a moment to be silent. */
const aMoment = () => jest.advanceTimersByTimeAsync(0);

beforeEach(() => {
  jest.useFakeTimers();
  freshPhone();
  screen.mockClear();
});
afterEach(() => {
  callServiceModule.nativeCall.available = true;
  jest.useRealTimers();
});

test('a phone without a module for calls rings all the same, and keeps its screen on for a video call and while it rings there', async () => {
  callServiceModule.nativeCall.available = false;
  // The switch is about buttons.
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

test('an incoming call goes by the ringer of such a phone and shakes it; whatever ends the ringing, games sound as before', async () => {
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
  // Called off before the phone was silent.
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
  // Whoever calls has asked for it.
  expect(heard.at(-1)).toBe(true);
  goOn({});
});

test('a call that rings at a table leaves its voices in the headset', async () => {
  callServiceModule.nativeCall.available = false;
  acquireEngine('table', 'app', {});
  mockIsSpeakerForced = false;
  tones.mockClear();
  goOn({ phase: 'incoming' });
  await aMoment();
  goOn({});
  expect([tones.mock.calls.length, mockIsSpeakerForced]).toEqual([1, false]);
  releaseEngine();

  // Whoever begins to talk while it rings hears the games afterwards.
  goOn({ phase: 'incoming' });
  acquireEngine('table', 'app', {});
  goOn({});
  await aMoment();
  expect(mockIsLoud).toBe(true);
  releaseEngine();
});

test('a module that rings does so alone', () => {
  goOn({ phase: 'incoming' });
  expect([phone.ringing, listen()]).toEqual([true, []]);
  goOn({});
  expect(phone.ringing).toBe(false);
});
