/*
 * Checks which sounds reach the phone, and when, by replacing the player with mocks and moving a
 * fake clock. The limiters, the mute switch, the last recording and the music state live in the
 * sound module and carry over from test to test, so the setup moves the clock on and resets the
 * switches, while the music test ends with the music off.
 */
import { AppState } from 'react-native';
import { GameSfx } from '../platform/sfx';
import { playGameSfx, playUiSfx, setGameSfxMuted, setMenuMusic } from './sounds';
import { useAppStore } from './store';

jest.mock('../platform/sfx', () => ({
  GameSfx: { playFx: jest.fn(), play: jest.fn(), startMusic: jest.fn(), stopMusic: jest.fn() },
}));

const sfx = jest.mocked(GameSfx);
const played = () => sfx.playFx.mock.calls.map(([name]) => name);

beforeEach(() => {
  // Start each test long after the previous one. Otherwise, the sounds of that test could suppress those of this one.
  jest.useFakeTimers({ now: Date.now() + 60_000 });
  // One of the cases below puts the app in the background, which would silence the table sounds of
  // later tests.
  AppState.currentState = 'active';
  jest.clearAllMocks();
  useAppStore.setState(({ prefs }) => ({ prefs: { ...prefs, sound: true, gameSound: true } }));
  setGameSfxMuted(false);
});

test('quick taps make one sound, slower ones a sound each, even after the clock was set back', () => {
  playUiSfx('tap');
  jest.advanceTimersByTime(30);
  playUiSfx('tap');
  expect(played()).toEqual(['tap']);
  // This is 50 ms after the first tap, past the gap of 45. The suppressed tap at 30 ms wasn't
  // recorded, so it doesn't extend the wait.
  jest.advanceTimersByTime(20);
  playUiSfx('tap');
  jest.setSystemTime(Date.now() - 3_600_000);
  playUiSfx('tap');
  expect(played()).toHaveLength(3);
  expect(sfx.playFx).toHaveBeenLastCalledWith('tap', 0.22, 1);
});

test('drawing a tile plays a click and then wood; dice make nine sounds', () => {
  playGameSfx('draw');
  expect(played()).toEqual([expect.stringMatching(/^click\d$/)]);
  jest.advanceTimersByTime(70);
  expect(played()[1]).toMatch(/^wood[0-4]$/);
  sfx.playFx.mockClear();
  playGameSfx('dice');
  // Two clicks and seven bounces make nine; the last bounce comes after 505 ms.
  jest.advanceTimersByTime(505);
  expect(played()).toHaveLength(9);
});

test('a busy phone plays overdue knocks late, but only one of each kind at a time', () => {
  const playLate = (name: 'draw' | 'dice') => {
    sfx.playFx.mockClear();
    const busyUntil = Date.now() + 300;
    playGameSfx(name);
    // With the clock held still, all delayed knocks seem to fire at the same moment, as on a phone
    // that was blocked for 300 ms.
    const clock = jest.spyOn(Date, 'now').mockReturnValue(busyUntil);
    jest.advanceTimersByTime(300);
    clock.mockRestore();
    return played().map((take) => take.slice(0, -1));
  };
  expect(playLate('draw')).toEqual(['click', 'wood']);
  jest.advanceTimersByTime(1000);
  // The first click has no delay and skips the limiter. Of the delayed knocks, the click at 60 ms
  // and the wood at 150 ms play; those at 178, 235 and 290 ms are dropped as repeats of their
  // kind.
  expect(playLate('dice')).toEqual(['click', 'click', 'wood']);
});

test('never plays the same recording twice in a row', () => {
  for (let count = 0; count < 60; count += 1) {
    playGameSfx('place');
    jest.advanceTimersByTime(100);
  }
  const takes = played();
  expect(takes.filter((take, index) => take === takes[index - 1])).toEqual([]);
  expect(new Set(takes).size).toBe(5);
});

test.each([
  ['the table is muted', () => setGameSfxMuted(true)],
  ['game sounds are off', () => useAppStore.setState(({ prefs }) => ({ prefs: { ...prefs, gameSound: false } }))],
  ['the app is in the background', () => (AppState.currentState = 'background')],
])('table sounds are silent if %s, but button sounds still play', (_situation, silence) => {
  silence();
  playGameSfx('place');
  // Without a volume of its own, this sound goes through `play` instead of `playFx`, so both ways
  // to the phone are checked.
  playGameSfx('okey');
  playUiSfx('pop');
  expect(played()).toEqual(['pop']);
  expect(sfx.play).not.toHaveBeenCalled();
});

test('the phone sets the volume of a sound that has none of its own, unless the pitch changes', () => {
  playGameSfx('okey');
  expect(sfx.play).toHaveBeenCalledWith('okey');
  // This sound has no gap, so it may play again in the same millisecond. A changed pitch needs
  // `playFx`, which then gets the default volume of 0.8.
  playGameSfx('okey', { rate: 1.2 });
  expect(sfx.playFx).toHaveBeenCalledWith('okey', 0.8, 1.2);
});

test("starts and stops the music once, and ignores a phone that can't play sounds", () => {
  for (const on of [true, true, false, false]) setMenuMusic(on);
  expect(sfx.startMusic.mock.calls).toEqual([[0.06]]);
  expect(sfx.stopMusic).toHaveBeenCalledTimes(1);
  sfx.playFx.mockImplementationOnce(() => {
    throw new Error('no sound');
  });
  expect(() => playUiSfx('coins')).not.toThrow();
});
