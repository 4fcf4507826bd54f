import { Text as PlainText, type TextProps } from 'react-native';

/** How much the phone's letters enlarge what stands in rows of a fixed height. The table and the chat need the rest. */
export const LARGEST_LETTERS = 1.2;

export const Text = (props: TextProps) => <PlainText maxFontSizeMultiplier={LARGEST_LETTERS} {...props} />;
