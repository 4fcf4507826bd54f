import type { TextProps } from 'react-native';
import { Text } from './boxedText';

export interface FitTextProps extends TextProps {
  /** The smallest allowed text size, as a fraction of the normal one. */
  minimumFontScale?: number;
}

/** A single line of text that shrinks to fit its width. */
export const FitText = (props: FitTextProps) => <Text numberOfLines={1} adjustsFontSizeToFit {...props} />;
