import { View } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeHand } from './fakeTap';
import { Shield } from './Shield';

test.each<[string, forMs: number | undefined, tapsAt: number[], heard: boolean[], pressMs?: number]>([
  ['one that was on its way is not heard', undefined, [200, 600], [false, true]],
  ['nor are those that follow it at once', undefined, [100, 350, 600, 950], [false, false, false, true]],
  [
    'an impatient player is heard in the end',
    undefined,
    [250, 500, 750, 1000, 1250],
    [false, false, false, false, true],
  ],
  ['nor is one on a sheet that still rises', 450, [400, 750], [false, true]],
  ['nor is the second one of a slow hand', undefined, [500, 1150], [false, true], 180],
])('of taps on what has just opened, %s', (_situation, forMs, tapsAt, heard, pressMs = 80) => {
  jest.useFakeTimers();
  fakeHand(pressMs);
  let shield!: ReactTestRenderer;
  act(() => {
    shield = create(<Shield forMs={forMs} />);
  });
  let now = 0;
  const isHeard = (at: number) => {
    act(() => jest.advanceTimersByTime(at - now));
    now = at;
    const [cover] = shield.root.findAllByType(View);
    act(() => cover?.props.onResponderGrant());
    return cover === undefined;
  };
  expect(tapsAt.map(isHeard)).toEqual(heard);
  act(() => shield.unmount());
});
