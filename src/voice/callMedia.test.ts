import { useAppStore } from '../core/store';
import { DeviceProfile } from '../platform/deviceProfile';
import { GameSfx } from '../platform/sfx';
import { applyEffects } from './callMedia';
import { CALL_IDLE, type CallState } from './callStore';
import { callServiceModule, freshPhone, phone } from './fakeVoice';

jest.mock('../platform/voiceEngine', () => require('./fakeVoice').voiceEngineModule);
jest.mock('../platform/callService', () => require('./fakeVoice').callServiceModule);

const tones = jest.spyOn(GameSfx, 'playFx').mockReturnValue();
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

beforeEach(() => {
  jest.useFakeTimers();
  freshPhone();
  screen.mockClear();
});
afterEach(() => {
  callServiceModule.nativeCall.available = true;
  jest.useRealTimers();
});

test('a phone without a module for calls rings all the same, and keeps its screen on for a video call and while it rings there', () => {
  callServiceModule.nativeCall.available = false;
  // The switch is about buttons.
  useAppStore.setState(({ prefs }) => ({ prefs: { ...prefs, sound: false } }));
  goOn({ phase: 'incoming', kind: 'video' });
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

test('a module that rings does so alone', () => {
  goOn({ phase: 'incoming' });
  expect([phone.ringing, listen()]).toEqual([true, []]);
  goOn({});
  expect(phone.ringing).toBe(false);
});
