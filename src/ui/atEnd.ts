import type { ViewStyle } from 'react-native';

/** For a list that shows its newest messages and drops the oldest for them. */
export const AT_END: ViewStyle = {};
