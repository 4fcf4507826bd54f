/*
 * Checks that a tap on the app's buttons presses them once and brings no click from Android, and
 * when a button plays a sound of its own. Mocks replace the platform's sound manager and the app's
 * sound player, so the tests only count calls. Each case renders one button, taps it through its
 * responder handlers and unmounts it before the counts are compared.
 */
import type { ReactElement } from 'react';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { playUiSfx } from '../core/sounds';
import { ScalePress } from './Buttons';
import { MultiTouchButton } from './MultiTouchButton';
import { Pressable } from './Pressable';
import { simulateTap } from './simulateTap';

const mockClick = jest.fn();
// Jest moves this above the imports. The inner arrow reads `mockClick` only when a sound plays,
// and by then the constant is set.
jest.mock('react-native/Libraries/Components/Sound/SoundManager', () => ({
  __esModule: true,
  default: { playTouchSound: () => mockClick() },
}));
jest.mock('../core/sounds', () => ({ playUiSfx: jest.fn() }));
jest.useFakeTimers();

/** Renders a button and taps it once, quickly. */
async function tap(button: ReactElement) {
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(button);
  });
  // A string type marks a host view, so components that merely pass the handler on are skipped.
  // Without a match, the destructuring throws and the test fails.
  const [{ props }] = page.root.findAll((view) => typeof view.type === 'string' && view.props.onResponderGrant);
  const more = { persist: () => {}, currentTarget: { measure: () => {} } };
  await act(async () =>
    simulateTap((event) => {
      props.onResponderGrant({ ...event, ...more });
      props.onResponderRelease({ ...event, ...more });
    }),
  );
  await act(async () => page.unmount());
}

test.each([
  ['a plain button', Pressable],
  ['an animated button', ScalePress],
  ['a button at a table', MultiTouchButton],
])('Android adds no click of its own to the sound of %s', async (_which, Button) => {
  const onPress = jest.fn();
  await tap(<Button onPress={onPress} />);
  expect(onPress).toHaveBeenCalledTimes(1);
  expect(mockClick).not.toHaveBeenCalled();
});

test.each([
  ['accepts taps without a sound if it has `aria-disabled`', true, 0],
  ['clicks if it is enabled', false, 1],
])('an animated button %s', async (_what, off, clicks) => {
  // Earlier cases use the same mock, and their sounds would count here too.
  jest.mocked(playUiSfx).mockClear();
  const onPress = jest.fn();
  await tap(<ScalePress quick aria-disabled={off} onPress={onPress} />);
  expect(onPress).toHaveBeenCalledTimes(1);
  expect(playUiSfx).toHaveBeenCalledTimes(clicks);
});
