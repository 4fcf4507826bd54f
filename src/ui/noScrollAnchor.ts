import type { ViewStyle } from 'react-native';

/** Turns off the browser's scroll anchoring in a list (see noScrollAnchor.web.ts). Android has nothing to turn off. */
export const NO_SCROLL_ANCHOR: ViewStyle = {};
