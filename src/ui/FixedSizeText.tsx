import { StyleSheet, Text, type TextProps } from 'react-native';

/** Text inside a drawing. It ignores the phone's font size setting. */
export const FixedSizeText = ({ style, ...props }: TextProps) => (
  <Text allowFontScaling={false} {...props} style={[styles.text, style]} />
);

/** Text inside a drawing, such as the number on a card. Screen readers skip it. */
export const DecorativeText = (props: TextProps) => <FixedSizeText aria-hidden {...props} />;

const styles = StyleSheet.create({ text: { includeFontPadding: false } });
