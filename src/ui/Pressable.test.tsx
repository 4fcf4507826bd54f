import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { ScalePress } from './Buttons';
import { fakeTap } from './fakeTap';
import { OtherThumbButton } from './OtherThumb';
import { Pressable } from './Pressable';

const mockClick = jest.fn();
jest.mock('react-native/Libraries/Components/Sound/SoundManager', () => ({
  __esModule: true,
  default: { playTouchSound: () => mockClick() },
}));
jest.useFakeTimers();

test.each([
  ['a plain button', Pressable],
  ['a moving button', ScalePress],
  ['a button at a table', OtherThumbButton],
])('Android adds no click of its own to the sound of %s', async (_which, Button) => {
  const onPress = jest.fn();
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<Button onPress={onPress} />);
  });
  const [{ props }] = page.root.findAll((view) => typeof view.type === 'string' && view.props.onResponderGrant);
  const more = { persist: () => {}, currentTarget: { measure: () => {} } };
  await act(async () =>
    fakeTap((event) => {
      props.onResponderGrant({ ...event, ...more });
      props.onResponderRelease({ ...event, ...more });
    }),
  );
  expect(onPress).toHaveBeenCalledTimes(1);
  expect(mockClick).not.toHaveBeenCalled();
  await act(async () => page.unmount());
});
