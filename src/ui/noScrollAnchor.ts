import type { ViewStyle } from 'react-native';

/** For a list that shows its newest messages and drops the oldest for them. */
export const NO_SCROLL_ANCHOR: ViewStyle = {};
