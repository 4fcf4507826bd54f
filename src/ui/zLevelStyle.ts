import type { ViewStyle } from 'react-native';

/** Draws a view above siblings with a lower level. The elevation is too small to cast a shadow. */
export const zLevelStyle = (level: number): ViewStyle => ({ elevation: level * 0.01 });
