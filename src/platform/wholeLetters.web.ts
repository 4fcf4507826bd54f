import type { Ref } from 'react';
import { StyleSheet, Text, type TextProps } from 'react-native';

type Render = (props: TextProps, ref: Ref<unknown>) => unknown;

/**
 * A browser cuts a single line at the height of its font, which some fonts exceed with the dots of İ and Ö: "İlk" read "Ilk".
 * Here such a line has a point of room above it, and stays where it was.
 */
export function keepLettersWhole() {
  const text = Text as unknown as { render: Render };
  const { render } = text;
  text.render = (props, ref) =>
    render(props.numberOfLines === 1 ? { ...props, style: withRoom(props.style) } : props, ref);
}

function withRoom(style: TextProps['style']): TextProps['style'] {
  const { margin = 0, marginVertical = margin, marginTop = marginVertical, ...rest } = StyleSheet.flatten(style) ?? {};
  const { padding = 0, paddingVertical = padding, paddingTop = paddingVertical } = rest;
  if (typeof marginTop !== 'number' || typeof paddingTop !== 'number') return style;
  return [style, { marginTop: marginTop - 1, paddingTop: paddingTop + 1 }];
}
