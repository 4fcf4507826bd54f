/*
 * Runs both kinds of polling side by side on fake timers and counts their polls while the app is
 * visible, hidden and visible again. `setAppState` calls the registered listeners itself.
 */
import { AppState } from 'react-native';
import { poll, pollAlways } from './polling';

test('polling pauses in the background and resumes at once on return, while `pollAlways` continues', async () => {
  jest.useFakeTimers();
  const addEventListener = jest.spyOn(AppState, 'addEventListener');
  const setAppState = (state: 'active' | 'background') => {
    AppState.currentState = state;
    for (const [, listener] of addEventListener.mock.calls) listener(state);
  };
  setAppState('active');
  const [visiblePoll, constantPoll] = [jest.fn(async () => {}), jest.fn(async () => {})];
  const counts = () => [visiblePoll.mock.calls.length, constantPoll.mock.calls.length];
  const pollings = [poll(visiblePoll, 1000), pollAlways(constantPoll, 1000)];
  await jest.advanceTimersByTimeAsync(2500);
  expect(counts()).toEqual([3, 3]);
  setAppState('background');
  await jest.advanceTimersByTimeAsync(10_000);
  // Ticks from 3,000 to 12,000 ms add ten polls to the three before.
  expect(counts()).toEqual([3, 13]);
  setAppState('active');
  // No timer has run since the return, so this poll must start inside the listener.
  expect(counts()).toEqual([4, 14]);
  for (const { stop } of pollings) stop();
  jest.useRealTimers();
});
