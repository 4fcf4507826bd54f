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

test.each<[string, number | null, string]>([
  ['counts down to what is left of it', null, '150K'],
  ['steps back at once while coins are on their way, as nothing was lost', 100_000, '100K'],
])('a balance %s', (_how, frozen, shown) => {
  let balance: ReturnType<typeof create>;
  act(() => {
    balance = create(<AnimatedBalance value={150_000} />);
  });
  useCoinFx.setState({ frozen });
  act(() => balance.update(<AnimatedBalance value={100_000} />));
  expect(balance!.root.findByType(Text).props.children).toBe(shown);
  act(() => jest.advanceTimersByTime(2000));
  expect(balance!.root.findByType(Text).props.children).toBe('100K');
  act(() => balance.unmount());
});
