/*
 * Mounts a `Shield`, taps it at given times on a fake clock and checks which taps would get
 * through. The times count from the opening, and a tap is heard once the cover has gone.
 */
import { View } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { Shield } from './Shield';

test.each<[string, tapsAt: number[], heard: boolean[]]>([
  ['one that was on its way is not heard', [400, 900], [false, true]],
  ['nor are those that follow it at once', [100, 350, 600, 1100], [false, false, false, true]],
  ['an impatient player is heard in the end', [250, 500, 750, 1000, 1250], [false, false, false, false, true]],
])('of taps on what has just opened, %s', (_situation, tapsAt, heard) => {
  jest.useFakeTimers();
  let shield!: ReactTestRenderer;
  act(() => {
    shield = create(<Shield />);
  });
  let now = 0;
  const isHeard = (at: number) => {
    // Inside `act`, a timeout that falls due takes the cover down before the tap looks for it.
    act(() => jest.advanceTimersByTime(at - now));
    now = at;
    const [cover] = shield.root.findAllByType(View);
    act(() => cover?.props.onResponderGrant());
    return cover === undefined;
  };
  expect(tapsAt.map(isHeard)).toEqual(heard);
  act(() => shield.unmount());
});
