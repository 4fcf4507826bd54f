import type { ViewStyle } from 'react-native';

/** Style of the space where a quick swipe has outrun the rendered rows. On a phone, it stays empty. */
export const rowPlaceholderStyle = (_cardHeight: number, _gap: number): ViewStyle => ({});
