/*
 * Checks the timing of the looping values by advancing fake timers and reading the shared value
 * that a small component hands out while rendering. Performance mode turns decoration on and off,
 * and counting frame requests shows whether an animation is running.
 */
import type { SharedValue } from 'react-native-reanimated';
import { act, create } from 'react-test-renderer';
import { setPerfMode } from '../core/device';
import { useLoop, useOccasionalSwing } from './loops';

interface Seen {
  loop: SharedValue<number>;
}

function Probe({ seen }: { seen: Seen }) {
  seen.loop = useLoop(1000, { delay: 200, still: 0.4 });
  return null;
}

/**
 * Kept outside the component because the hook's effect depends on this array: a new one on each
 * render would restart the interval.
 */
const SWINGS = [
  [1, 100],
  [0, 100],
] as const;

function Shaking({ seen }: { seen: Seen }) {
  seen.loop = useOccasionalSwing(5000, SWINGS);
  return null;
}

afterEach(() => act(() => setPerfMode('auto')));

test('a loop rests at `still` while decoration is off, and then starts over', () => {
  jest.useFakeTimers();
  const seen = {} as Seen;
  const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));
  act(() => setPerfMode('lite'));
  let page!: ReturnType<typeof create>;
  act(() => {
    page = create(<Probe seen={seen} />);
  });
  pass(3000);
  expect(seen.loop.value).toBe(0.4);

  act(() => setPerfMode('full'));
  pass(150);
  // Still within the 200 ms delay, so the run hasn't left 0.
  expect(seen.loop.value).toBe(0);
  // The delay applies only to the first run.
  pass(550);
  // 700 ms have passed: 200 of delay and half of the 1000 ms run.
  expect(seen.loop.value).toBeCloseTo(0.5, 1);
  pass(1000);
  // One full run later the phase is the same. A repeated delay would give about 0.3.
  expect(seen.loop.value).toBeCloseTo(0.5, 1);

  act(() => setPerfMode('lite'));
  pass(300);
  expect(seen.loop.value).toBe(0.4);
  act(() => page.unmount());
  jest.useRealTimers();
});

test('an occasional movement requests frames only while it runs, and stops with its component', () => {
  jest.useFakeTimers();
  const seen = {} as Seen;
  const requestFrame = jest.spyOn(globalThis, 'requestAnimationFrame');
  const pass = (ms: number) => {
    // Makes each call return only the frames requested during its own span.
    requestFrame.mockClear();
    act(() => jest.advanceTimersByTime(ms));
    return requestFrame.mock.calls.length;
  };
  let page!: ReturnType<typeof create>;
  act(() => {
    page = create(<Shaking seen={seen} />);
  });
  for (let time = 0; time < 2; time += 1) {
    // The first round starts at 0 and the second at 6000 ms, so both reach 100 ms before the
    // swing, due at 5000 and 10,000.
    pass(time === 0 ? 4000 : 3000);
    expect(pass(900)).toBe(0);
    expect(pass(200)).toBeGreaterThan(5);
    expect(seen.loop.value).toBeGreaterThan(0.5);
    pass(900);
    expect(seen.loop.value).toBe(0);
  }
  act(() => page.unmount());
  pass(100);
  // This spans the swing that would be due at 15,000 ms.
  expect(pass(6000)).toBe(0);
  requestFrame.mockRestore();
  jest.useRealTimers();
});
