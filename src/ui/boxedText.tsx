import { Text as PlainText, type TextProps } from 'react-native';

/**
 * How much the phone's letters enlarge what stands in boxes that don't grow with them: buttons, badges, cards of one height.
 * With all they may ask for, such words would be cut or cover each other.
 */
export const LARGEST_LETTERS = 1.2;

export const Text = (props: TextProps) => <PlainText maxFontSizeMultiplier={LARGEST_LETTERS} {...props} />;
