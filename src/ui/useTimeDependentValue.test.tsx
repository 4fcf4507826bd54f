/*
 * Checks that a value read from the clock is rendered again as time passes. `day` stands for the
 * clock: each step changes it first and then lets a render or the poll notice.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { useTimeDependentValue } from './useTimeDependentValue';

let day: string;
const Day = () => useTimeDependentValue(() => day);

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('shows changes as time passes, even one back to the value from before a re-render', () => {
  let page!: ReactTestRenderer;
  const shownAfter = (next: string, change: () => void) => {
    day = next;
    act(change);
    return page.toJSON();
  };
  const draw = () => {
    page = create(<Day />);
  };
  const rerender = () => page.update(<Day />);
  // Exactly one poll interval.
  const pass = () => jest.advanceTimersByTime(15_000);
  expect(shownAfter('Salı', draw)).toBe('Salı');
  expect(shownAfter('Pazartesi', rerender)).toBe('Pazartesi');
  // The poll has to compare with "Pazartesi", which was rendered last. Compared with the first
  // value, "Salı" would look unchanged.
  expect(shownAfter('Salı', pass)).toBe('Salı');
  expect(shownAfter('Çarşamba', pass)).toBe('Çarşamba');
  act(() => page.unmount());
});
