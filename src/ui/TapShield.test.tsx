import { View } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { TapShield } from './TapShield';

test.each<[string, tapsAt: number[], heard: boolean[]]>([
  ['ignores the rest of a double tap', [400, 900], [false, true]],
  ['ignores taps that keep following quickly', [100, 350, 600, 1100], [false, false, false, true]],
  [
    'accepts taps after 1200 ms, even if they never paused',
    [250, 500, 750, 1000, 1250],
    [false, false, false, false, true],
  ],
])('a view that has just opened %s', (_situation, tapsAt, heard) => {
  jest.useFakeTimers();
  let shield!: ReactTestRenderer;
  act(() => {
    shield = create(<TapShield />);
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
