/*
 * Opens a `TapShield` on a fake clock and taps it at given times, counted from the opening. A tap
 * is accepted if the cover is gone by then; otherwise it lands on the cover and restarts the
 * pause, so the taps of a case depend on each other.
 */
import { View } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { EARLY_TAP_MS } from './doubleTap';
import { TapShield } from './TapShield';

// `undefined` selects the default pause. In the last case, the tap at 1000 leaves a wait of 1200 -
// 1000 = 200 ms, so 1250 is accepted.
test.each<[string, pauseMs: number | undefined, tapsAt: number[], heard: boolean[]]>([
  ['ignores the rest of a double tap', undefined, [450], [false]],
  [
    'accepts the second tap of a player who knows the view and taps slowly enough',
    undefined,
    [240, 490],
    [false, true],
  ],
  [
    'ignores a series of very quick taps until there is a pause',
    undefined,
    [300, 470, 640, 900],
    [false, false, false, true],
  ],
  [
    'ignores even a slower series of taps until there is a pause, if it opens late',
    EARLY_TAP_MS,
    [100, 350, 600, 1100],
    [false, false, false, true],
  ],
  [
    'accepts taps after 1200 ms, even if there was no pause',
    EARLY_TAP_MS,
    [250, 500, 750, 1000, 1250],
    [false, false, false, false, true],
  ],
])('a view that has just opened %s', (_situation, pauseMs, tapsAt, expected) => {
  // Must come before mounting, because the shield's effect reads the clock and starts a timer.
  jest.useFakeTimers();
  let shield!: ReactTestRenderer;
  act(() => {
    shield = create(<TapShield pauseMs={pauseMs} />);
  });
  let now = 0;
  const isAccepted = (at: number) => {
    act(() => jest.advanceTimersByTime(at - now));
    now = at;
    const [cover] = shield.root.findAllByType(View);
    act(() => cover?.props.onResponderGrant());
    return cover === undefined;
  };
  expect(tapsAt.map(isAccepted)).toEqual(expected);
  act(() => shield.unmount());
});
