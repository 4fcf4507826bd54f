import type { ViewStyle } from 'react-native';

/** For a large part of a long page. A phone draws only what is in sight by itself. */
export const FAR_OFF: ViewStyle = {};
