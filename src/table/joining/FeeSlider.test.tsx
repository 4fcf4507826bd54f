import { View } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { FeeSlider } from './FeeSlider';

test('a drag beyond what the player can pay reports each new step once', () => {
  const reportedIndexes: number[] = [];
  // The parent keeps `index` at 2 during the whole drag, as if the player couldn't afford a higher stake.
  const slider = () => (
    <FeeSlider steps={[1, 2, 3, 4, 5]} index={2} onChange={(index) => reportedIndexes.push(index)} />
  );
  let page!: ReactTestRenderer;
  act(() => {
    page = create(slider());
  });
  const touchArea = () => page.root.findAllByType(View)[0];
  touchArea().instance.measureInWindow = (callback: (...frame: number[]) => void) => callback(0, 0, 100, 34);

  // If `onResponderGrant` didn't return true, Android's scroll view could take the touch from the slider.
  expect(touchArea().props.onResponderGrant({ nativeEvent: { pageX: 50 } })).toBe(true);
  for (const pageX of [100, 99, 98, 50]) {
    touchArea().props.onResponderMove({ nativeEvent: { pageX } });
    act(() => page.update(slider()));
  }
  expect(reportedIndexes).toEqual([4, 2]);
});
