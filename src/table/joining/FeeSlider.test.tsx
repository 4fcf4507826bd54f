import { View } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { FeeSlider } from './FeeSlider';

test('a drag beyond what the player can pay reports each new step once', () => {
  const asked: number[] = [];
  // The player's balance keeps the shown step at the third of five.
  const slider = () => <FeeSlider steps={[1, 2, 3, 4, 5]} index={2} onChange={(wanted) => asked.push(wanted)} />;
  let page!: ReactTestRenderer;
  act(() => {
    page = create(slider());
  });
  const touched = () => page.root.findAllByType(View)[0];
  touched().instance.measureInWindow = (tell: (...frame: number[]) => void) => tell(0, 0, 100, 34);

  // Android's scroll views leave a touch to the slider only if `onResponderGrant` returns true.
  expect(touched().props.onResponderGrant({ nativeEvent: { pageX: 50 } })).toBe(true);
  for (const pageX of [100, 99, 98, 50]) {
    touched().props.onResponderMove({ nativeEvent: { pageX } });
    act(() => page.update(slider()));
  }
  expect(asked).toEqual([4, 2]);
});
