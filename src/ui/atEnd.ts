import type { ViewStyle } from 'react-native';

/** For a list that shows its newest lines, and lets the oldest go for them. */
export const AT_END: ViewStyle = {};
