import type { ViewStyle } from 'react-native';

/** For a view whose content reaches over its edges. */
export const CLIPPED: ViewStyle = { overflow: 'hidden' };
