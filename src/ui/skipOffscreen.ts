import type { ViewStyle } from 'react-native';

/** For a large section of a long page. Android draws only what is visible anyway. */
export const SKIP_OFFSCREEN: ViewStyle = {};
