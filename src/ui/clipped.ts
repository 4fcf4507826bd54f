import type { ViewStyle } from 'react-native';

/** Hides the parts of a view's content that extend beyond it. */
export const CLIPPED: ViewStyle = { overflow: 'hidden' };
