import type { ViewStyle } from 'react-native';

/** Android needs no styles to make a strip of cards snap into place. It uses the strip's `snapToInterval`. */
export const scrollSnapStripStyle: ViewStyle = {};
export const scrollSnapCardStyle: ViewStyle = {};
