import { NavigationContext, type NavigationProp, type ParamListBase } from '@react-navigation/native';
import { Text } from 'react-native';
import { act, create } from 'react-test-renderer';
import { AnimatedBalance } from './AnimatedBalance';
import { useCoinFx } from './coinFx';

jest.mock('../platform/secretStore');

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  useCoinFx.setState({ frozen: null });
  jest.useRealTimers();
});

test.each<[string, boolean, number | null, string]>([
  ['counts down to what is left of it', true, null, '150K'],
  ['steps back at once while coins are on their way, as nothing was lost', true, 100_000, '100K'],
  ['changes at once behind another screen', false, null, '100K'],
])('a balance %s', (_how, isInFront, frozen, shown) => {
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
  useCoinFx.setState({ frozen });
  act(() => balance.update(header(100_000)));
  expect(balance!.root.findByType(Text).props.children).toBe(shown);
  act(() => jest.advanceTimersByTime(2000));
  expect(balance!.root.findByType(Text).props.children).toBe('100K');
  act(() => balance.unmount());
});
