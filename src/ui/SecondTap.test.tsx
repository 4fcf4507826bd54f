import type { GestureResponderEvent } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeHand, fakeTap } from './fakeTap';
import { isOpeningTap, once, useOpeningTap } from './SecondTap';

const pressed = jest.fn();
beforeEach(() => pressed.mockClear());

let hour = 0;
test.each([
  ['two hasty taps at one place', '0-80 230-310', 1],
  ['two taps that were both meant', '0-80 330-410', 2],
  ['a slow press and the next one', '0-900 1130-1200', 2],
  ['two hasty taps at two places', '0-80 230-310-130', 2],
  ['three hasty taps', '0-80 230-310 460-540', 1],
  ['one tap of a quick hand that lingers, and the next one', '0-400 800-880 1180-1260', 3],
  // How a hand taps is known from its taps before.
  ['two taps of a slow hand', '0-180 1000-1180 2000-2180 3000-3150 3530-3680', 4],
  ['a slow hand that taps on and on', '0-150 380-560 900-1050 1430-1600', 2],
  ['a quick hand that has taken the phone', '0-80 1000-1080 2000-2080 3000-3080 4000-4080 4380-4460', 6],
])('%s', (_situation, taps, counted) => {
  hour += 3_600_000;
  for (const tap of taps.split(' ')) {
    const [cameAt, leftAt, x] = tap.split('-').map(Number);
    // Each tap presses something else: the first one has put that there.
    const press = once(() => pressed());
    fakeTap(press, hour + cameAt, hour + leftAt, x);
  }
  expect(pressed).toHaveBeenCalledTimes(counted);
});

test('where each tap counts all do, but none of them presses what takes the place of the button', () => {
  hour += 3_600_000;
  const more = once(pressed, true);
  for (const at of [0, 150, 300]) fakeTap(more, hour + at, hour + at + 60);
  expect(pressed).toHaveBeenCalledTimes(3);
  fakeTap(once(pressed), hour + 450, hour + 510);
  expect(pressed).toHaveBeenCalledTimes(3);
});

test('keys and screen readers press as often as they like', () => {
  const press = once(pressed);
  for (const _time of [1, 2]) press({ nativeEvent: {} } as GestureResponderEvent);
  expect(pressed).toHaveBeenCalledTimes(2);
});

let belongsToOpening!: () => boolean;
function Choice({ about }: { about?: string }) {
  belongsToOpening = useOpeningTap(about);
  return null;
}

test('a choice that came up under the finger hears the next tap, not the second half of the one that brought it', async () => {
  jest.useFakeTimers();
  const wait = (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms));
  let app!: ReactTestRenderer;
  await act(async () => {
    app = create(<Choice />);
  });
  await wait(250);
  expect(belongsToOpening()).toBe(true);
  await wait(250);
  expect(belongsToOpening()).toBe(false);
  // The same buttons mean something else now.
  await act(async () => app.update(<Choice about="vote" />));
  expect(belongsToOpening()).toBe(true);
  await act(async () => app.unmount());
  jest.useRealTimers();
});

test('when a slow hand taps a choice too soon, its next tap is heard', () => {
  fakeHand(180);
  hour += 3_600_000;
  for (const [at, openedAt] of [
    [0, performance.now()],
    [580, Number.NEGATIVE_INFINITY],
  ]) {
    const choose = once(() => void (isOpeningTap(openedAt) || pressed()));
    fakeTap(choose, hour + at, hour + at + 180);
  }
  expect(pressed).toHaveBeenCalledTimes(1);
});
