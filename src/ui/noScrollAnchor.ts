import type { ViewStyle } from 'react-native';

/** For a list that shows only the latest messages. Android needs no style for it. */
export const NO_SCROLL_ANCHOR: ViewStyle = {};
