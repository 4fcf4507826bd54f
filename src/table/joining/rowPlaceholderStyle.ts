import type { ViewStyle } from 'react-native';

/** Style of the space that shows when a quick swipe has gone past the rendered rows. Only browsers draw cards there. */
export const rowPlaceholderStyle = (_cardHeight: number, _gap: number): ViewStyle => ({});
