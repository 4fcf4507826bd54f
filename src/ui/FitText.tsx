import type { TextProps } from 'react-native';
import { Text } from './boxedText';

export interface FitTextProps extends TextProps {
  /** The smallest allowed text size, as a fraction of the normal one. */
  minimumFontScale?: number;
}

/** Text that shrinks to fit, on a single line by default. */
export const FitText = (props: FitTextProps) => <Text numberOfLines={1} adjustsFontSizeToFit {...props} />;
