import type { SharedValue } from 'react-native-reanimated';
import { act, create } from 'react-test-renderer';
import { setPerfMode } from '../core/device';
import { useLoop } from './loops';

interface Seen {
  loop: SharedValue<number>;
}

function Probe({ seen }: { seen: Seen }) {
  seen.loop = useLoop(1000, { delay: 200, still: 0.4 });
  return null;
}

afterEach(() => act(() => setPerfMode('auto')));

test('a loop rests in its pose while decoration stands still, and then starts afresh', () => {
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
  expect(seen.loop.value).toBe(0);
  // The delay holds back the first run alone.
  pass(550);
  expect(seen.loop.value).toBeCloseTo(0.5, 1);
  pass(1000);
  expect(seen.loop.value).toBeCloseTo(0.5, 1);

  act(() => setPerfMode('lite'));
  pass(300);
  expect(seen.loop.value).toBe(0.4);
  act(() => page.unmount());
  jest.useRealTimers();
});
