/*
 * Checks that a falling balance is counted down on a focused screen and changes at once on a
 * covered one, and that both end at the new value.
 */
import { NavigationContext, type NavigationProp, type ParamListBase } from '@react-navigation/native';
import { Text } from 'react-native';
import { act, create } from 'react-test-renderer';
import { AnimatedBalance } from './AnimatedBalance';

jest.mock('../platform/secretStore');

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test.each([
  ['counts down to the new value on a focused screen', true, '150K'],
  ['changes at once on a covered screen', false, '100K'],
])('a balance %s', (_how, isInFront, shown) => {
  // `addListener` never reports anything, so the focus stays as it was at the start.
  const screen = {
    isFocused: () => isInFront,
    addListener: () => () => {},
  } as unknown as NavigationProp<ParamListBase>;
  const header = (chips: number) => (
    <NavigationContext value={screen}>
      <AnimatedBalance value={chips} />
    </NavigationContext>
  );
  let balance: ReturnType<typeof create>;
  act(() => {
    balance = create(header(150_000));
  });
  act(() => balance.update(header(100_000)));
  expect(balance!.root.findByType(Text).props.children).toBe(shown);
  // The change of 50,000 takes about 1025 ms, and no count takes longer than 1300 ms, so 2000 ms
  // is enough.
  act(() => jest.advanceTimersByTime(2000));
  expect(balance!.root.findByType(Text).props.children).toBe('100K');
  act(() => balance.unmount());
});
