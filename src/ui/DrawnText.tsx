import { StyleSheet, Text, type TextProps } from 'react-native';

/** Text inside a drawing: it keeps its size when the player asks the phone for larger letters. */
export const Letters = ({ style, ...props }: TextProps) => (
  <Text allowFontScaling={false} {...props} style={[styles.text, style]} />
);

/** Text that belongs to a drawn thing, as the number to its card. The thing's own label says what it is. */
export const DrawnText = (props: TextProps) => <Letters aria-hidden {...props} />;

const styles = StyleSheet.create({ text: { includeFontPadding: false } });
