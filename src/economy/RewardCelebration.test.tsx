import { Modal } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { coinFx } from '../ui/coinFx';
import { RewardCelebration } from './RewardCelebration';

jest.mock('../platform/secretStore');

const onClose = jest.fn();
let screen: ReactTestRenderer;
const released = jest.spyOn(coinFx, 'release');

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  act(() => {
    screen = create(<RewardCelebration reward={{ title: 'Bravo', amount: 5000 }} balance={1} onClose={onClose} />);
  });
});
afterEach(() => jest.useRealTimers());

const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
const tapButton = () => screen.root.findByProps({ accessibilityLabel: 'Ödül sonucunu kapat' }).props.onPress();
const goBack = () => screen.root.findByType(Modal).props.onRequestClose();

test('a tap and the back button at once close it once, also when the phone does not say where the chest stands', async () => {
  act(() => {
    tapButton();
    goBack();
  });
  await pass(200);
  expect(onClose).not.toHaveBeenCalled();
  await pass(200);
  expect([released, onClose].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  act(() => screen.unmount());
  expect(released).toHaveBeenCalledTimes(1);
});

test('taken away by another screen, it lets the balance go and closes nothing', () => {
  act(() => screen.unmount());
  expect([released, onClose].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
});
