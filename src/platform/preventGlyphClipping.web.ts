import type { Ref } from 'react';
import { StyleSheet, Text, type TextProps, type TextStyle } from 'react-native';

type Render = (props: TextProps, ref: Ref<unknown>) => unknown;

/**
 * React Native Web clips single-line text to its box. The dots of İ and Ö stick out of it in some fonts, so "İlk" would
 * read "Ilk". This clips such text one pixel further out.
 */
export function preventGlyphClipping() {
  const text = Text as unknown as { render: Render };
  const { render } = text;
  text.render = (props, ref) =>
    render(props.numberOfLines === 1 ? { ...props, style: [styles.line, props.style] } : props, ref);
}

const styles = StyleSheet.create({
  // With `overflow: hidden`, a text can shrink below the size of its content. With `clip`, it can do so only if its
  // minimum size is 0.
  line: { overflow: 'clip', overflowClipMargin: '1px', minWidth: 0, minHeight: 0 } as object as TextStyle,
});
