/*
 * Checks that an age lock ends on time even if no timer has fired. It moves the fake clock and
 * then calls the app-state listeners itself, as if the phone had just woken up.
 */
import { AppState } from 'react-native';
import { act, create } from 'react-test-renderer';
import { useCompliance } from './compliance';
import { UnderageScreen } from './UnderAgeScreen';

const HOUR = 3_600_000;

test("the phone's age lock ends at the time on the screen, even if the phone was asleep in between", () => {
  jest.useFakeTimers();
  const listen = jest.spyOn(AppState, 'addEventListener');
  useCompliance.setState({ lockedUntil: Date.now() + 10 * HOUR });
  let screen: ReturnType<typeof create>;
  act(() => {
    screen = create(<UnderageScreen />);
  });
  // `setSystemTime` moves the clock without firing timers, so only the listener can notice the
  // change. Of 10 hours, 1 is left after the first call; the second goes 1 hour past the end.
  const passHours = (hours: number) => {
    jest.setSystemTime(Date.now() + hours * HOUR);
    act(() => listen.mock.calls.forEach(([, listener]) => void listener('active')));
    return useCompliance.getState().lockedUntil > 0;
  };
  expect([passHours(9), passHours(2)]).toEqual([true, false]);
  act(() => screen.unmount());
  jest.useRealTimers();
});
