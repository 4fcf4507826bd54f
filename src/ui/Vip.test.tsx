/*
 * Counts the animation frames requested in stretches of fake time: many while the crown springs
 * in, none after it settles, although the halo and the spark keep moving.
 */
import { act, create } from 'react-test-renderer';
import { VipFrame } from './Vip';

test("a member's frame requests animation frames only while its crown drops in", () => {
  jest.useFakeTimers();
  // Fake timers replace this function too, so the spy has to come after them.
  const requestFrame = jest.spyOn(globalThis, 'requestAnimationFrame');
  const pass = (ms: number) => {
    requestFrame.mockClear();
    act(() => jest.advanceTimersByTime(ms));
    return requestFrame.mock.calls.length;
  };
  let frame!: ReturnType<typeof create>;
  act(() => {
    frame = create(<VipFrame size={40} />);
  });
  expect(pass(200)).toBeGreaterThan(5);
  pass(5000);
  expect(pass(1000)).toBe(0);
  act(() => frame.unmount());
  requestFrame.mockRestore();
  jest.useRealTimers();
});
