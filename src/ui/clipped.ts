import type { ViewStyle } from 'react-native';

/** For a view whose content overflows. */
export const CLIPPED: ViewStyle = { overflow: 'hidden' };
