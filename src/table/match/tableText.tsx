import {
  Text as PlainText,
  type TextProps as PlainTextProps,
  type StyleProp,
  StyleSheet,
  type TextStyle,
} from 'react-native';
import { FitText } from '../../ui/FitText';

interface TableTextProps extends PlainTextProps {
  /** Defaults to the font size of the surrounding text. */
  size?: number;
  style?: StyleProp<TextStyle>;
}

/** Smallest readable font size. `TableText` uses it instead of any smaller `size`. */
export const MIN_FONT_SIZE = 8;

/** Text at a table. It ignores the system's font size. */
export function TableText({ size, style, ...rest }: TableTextProps) {
  const textStyle = [styles.text, size !== undefined && { fontSize: Math.max(MIN_FONT_SIZE, size) }, style];
  const Line = rest.adjustsFontSizeToFit ? FitText : PlainText;
  return <Line allowFontScaling={false} {...rest} style={textStyle} />;
}

const styles = StyleSheet.create({ text: { color: '#FFFFFF', fontWeight: '800', includeFontPadding: false } });
