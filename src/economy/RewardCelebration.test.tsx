/*
 * Checks when, and how often, the celebration releases the held balance and calls `onClose`, with
 * fake timers in place of real waiting.
 */
import { Modal } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { coinFx } from '../ui/coinFx';
import { RewardCelebration } from './RewardCelebration';

jest.mock('../platform/secretStore');

const onClose = jest.fn();
let screen: ReactTestRenderer;
/**
 * The spy has no replacement, so the real `release` still runs and is only counted.
 */
const released = jest.spyOn(coinFx, 'release');

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  act(() => {
    screen = create(<RewardCelebration reward={{ title: 'Bravo', amount: 5000 }} balance={1} onClose={onClose} />);
  });
});
afterEach(() => jest.useRealTimers());

/**
 * The async variant also lets promises settle, which closing needs: it awaits a measurement before
 * its fade-out timer starts.
 */
const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
const tapButton = () => screen.root.findByProps({ accessibilityLabel: 'Ödül sonucunu kapat' }).props.onPress();
const goBack = () => screen.root.findByType(Modal).props.onRequestClose();

test("closes once after a tap and a back press at the same time, even if the phone never reports the chest's position", async () => {
  act(() => {
    tapButton();
    goBack();
  });
  await pass(200);
  // After 200 ms the 140 ms wait for a position is over, but the 200 ms fade-out ends only at
  // about 340 ms.
  expect(onClose).not.toHaveBeenCalled();
  await pass(200);
  expect([released, onClose].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  act(() => screen.unmount());
  expect(released).toHaveBeenCalledTimes(1);
});

test("releases the balance but doesn't call onClose if another screen removes it", () => {
  act(() => screen.unmount());
  expect([released, onClose].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
});
