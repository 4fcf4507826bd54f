import { AppState } from 'react-native';
import { poll, pollAlways } from './polling';

test('polling pauses in the background and resumes at once on return, while `pollAlways` continues', async () => {
  jest.useFakeTimers();
  const heard = jest.spyOn(AppState, 'addEventListener');
  const go = (state: 'active' | 'background') => {
    AppState.currentState = state;
    for (const [, listener] of heard.mock.calls) listener(state);
  };
  go('active');
  const [seen, always] = [jest.fn(async () => {}), jest.fn(async () => {})];
  const counts = () => [seen.mock.calls.length, always.mock.calls.length];
  const loops = [poll(seen, 1000), pollAlways(always, 1000)];
  await jest.advanceTimersByTimeAsync(2500);
  expect(counts()).toEqual([3, 3]);
  go('background');
  await jest.advanceTimersByTimeAsync(10_000);
  expect(counts()).toEqual([3, 13]);
  go('active');
  expect(counts()).toEqual([4, 14]);
  for (const { stop } of loops) stop();
  jest.useRealTimers();
});
