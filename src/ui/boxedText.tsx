import { Text as PlainText, type TextProps } from 'react-native';

/**
 * The largest font scale for text in boxes that don't grow with it: buttons, badges and cards of a fixed height. Beyond
 * this, such texts could be cut off or overlap.
 */
export const MAX_BOXED_TEXT_FONT_SCALE = 1.2;

export const Text = (props: TextProps) => <PlainText maxFontSizeMultiplier={MAX_BOXED_TEXT_FONT_SCALE} {...props} />;
