import {
  Text as PlainText,
  type TextProps as PlainTextProps,
  type StyleProp,
  StyleSheet,
  type TextStyle,
} from 'react-native';
import { FitText } from '../../ui/FitText';

interface TextProps extends PlainTextProps {
  /** Without it, that of the text around. */
  size?: number;
  style?: StyleProp<TextStyle>;
}

/** A small table draws everything smaller, but nobody reads letters below this size. */
export const SMALLEST = 8;

/** Texts of the table belong to the drawing: they grow with it and not with the phone's letters. */
export function Text({ size, style, ...rest }: TextProps) {
  const look = [styles.text, size !== undefined && { fontSize: Math.max(SMALLEST, size) }, style];
  const Line = rest.adjustsFontSizeToFit ? FitText : PlainText;
  return <Line allowFontScaling={false} {...rest} style={look} />;
}

const styles = StyleSheet.create({ text: { color: '#FFFFFF', fontWeight: '800', includeFontPadding: false } });
