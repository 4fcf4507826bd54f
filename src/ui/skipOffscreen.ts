import type { ViewStyle } from 'react-native';

/** Style for a part of a long page. It is empty on Android, which draws only what is visible anyway. */
export const SKIP_OFFSCREEN: ViewStyle = {};
