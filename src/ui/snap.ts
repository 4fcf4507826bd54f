import type { ViewStyle } from 'react-native';

/** Makes a strip of cards snap into place. Android uses the strip's `snapToInterval` and needs no styles for it. */
export const scrollSnapStripStyle: ViewStyle = {};
export const scrollSnapCardStyle: ViewStyle = {};
