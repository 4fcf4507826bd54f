import type { TextProps } from 'react-native';
import { Text } from './boxedText';

export interface FitTextProps extends TextProps {
  /** How small the letters may get, as a part of their own size. */
  minimumFontScale?: number;
}

/** One line whose letters get smaller when it is too long for its place. */
export const FitText = (props: FitTextProps) => <Text numberOfLines={1} adjustsFontSizeToFit {...props} />;
