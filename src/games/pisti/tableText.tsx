import {
  Text as PlainText,
  type TextProps as PlainTextProps,
  type StyleProp,
  StyleSheet,
  type TextStyle,
} from 'react-native';

interface TextProps extends PlainTextProps {
  /** Without it, that of the text around. */
  size?: number;
  style?: StyleProp<TextStyle>;
}

/** Texts of the table belong to the drawing: they grow with it and not with the phone's letters. */
export const Text = ({ size, style, ...rest }: TextProps) => (
  <PlainText
    allowFontScaling={false}
    {...rest}
    style={[styles.text, size !== undefined && { fontSize: size }, style]}
  />
);

const styles = StyleSheet.create({ text: { color: '#FFFFFF', fontWeight: '800', includeFontPadding: false } });
