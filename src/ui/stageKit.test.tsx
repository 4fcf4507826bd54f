/*
 * Renders `Scaled`, calls the layout handler of its inner view by hand with two heights, and reads
 * the height in the style of the outer view.
 */
import { StyleSheet, View } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { Scaled } from './stageKit';

test('a layout keeps its room while another screen hides it', () => {
  let drawn!: ReactTestRenderer;
  act(() => {
    drawn = create(<Scaled s={1}>{null}</Scaled>);
  });
  const [outer, inner] = drawn.root.findAllByType(View);
  const measure = (height: number) => act(() => inner.props.onLayout({ nativeEvent: { layout: { height } } }));
  measure(480);
  measure(0);
  expect(StyleSheet.flatten(outer.props.style).height).toBe(480);
});
