import type { ViewStyle } from 'react-native';

/** For a list that removes its oldest message when a new one arrives. Android needs no style for it. */
export const NO_SCROLL_ANCHOR: ViewStyle = {};
