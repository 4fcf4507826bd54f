/*
 * Checks that a mounted age label moves from “şimdi” to “5 dk” by itself, without new props.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { NoticeAgeText } from './NoticeAgeText';

test('the age of a notice is updated while it is on the screen', () => {
  // Must come before the mount, so that the label's timer is a fake one.
  jest.useFakeTimers();
  let age: ReactTestRenderer;
  act(() => {
    age = create(<NoticeAgeText time={new Date().toISOString()} style={undefined} />);
  });
  expect(JSON.stringify(age!.toJSON())).toContain('şimdi');
  act(() => jest.advanceTimersByTime(5 * 60_000));
  expect(JSON.stringify(age!.toJSON())).toContain('5 dk');
  act(() => age.unmount());
  jest.useRealTimers();
});
