import type { Ref } from 'react';
import { StyleSheet, Text, type TextProps, type TextStyle } from 'react-native';

type Render = (props: TextProps, ref: Ref<unknown>) => unknown;

/**
 * A browser cuts a single line at the height of its font, which some fonts exceed with the dots of İ and Ö: "İlk" read "Ilk".
 * Here it cuts such a line a point further out.
 */
export function keepLettersWhole() {
  const text = Text as unknown as { render: Render };
  const { render } = text;
  text.render = (props, ref) =>
    render(props.numberOfLines === 1 ? { ...props, style: [styles.line, props.style] } : props, ref);
}

const styles = StyleSheet.create({
  // Unlike hidden content, clipped content would keep its place from shrinking.
  line: { overflow: 'clip', overflowClipMargin: '1px', minWidth: 0, minHeight: 0 } as object as TextStyle,
});
