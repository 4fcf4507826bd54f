/*
 * Runs BootSplash on fake timers with the app ready from the start. No load event reaches the logo
 * here, so only the time limit can start the splash.
 */
import { act, create } from 'react-test-renderer';
import { AppSplash } from '../platform/appSplash';
import { BootSplash } from './BootSplash';

jest.mock('../platform/appSplash');

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test("hides the phone's splash screen even if the logo never loads, and its own only after that", () => {
  const hide = jest.mocked(AppSplash.hide);
  const onHidden = jest.fn();
  const wait = (ms: number) => act(() => jest.advanceTimersByTime(ms));
  act(() => {
    create(<BootSplash ready onHidden={onHidden} />);
  });
  wait(1400);
  expect(hide).not.toHaveBeenCalled();
  expect(onHidden).not.toHaveBeenCalled();
  // 1550 ms in total, just past the 1500 ms limit.
  wait(150);
  expect(hide).toHaveBeenCalledTimes(1);
  expect(onHidden).not.toHaveBeenCalled();
  // Leaves time for the closing animation, which ends with `onHidden`.
  wait(600);
  expect(onHidden).toHaveBeenCalledTimes(1);
});
