import type { ViewStyle } from 'react-native';

/** What a list shows where a quick swipe has outrun its rows: on a phone, its empty ground. */
export const rowsToCome = (_cardHeight: number, _gap: number): ViewStyle => ({});
