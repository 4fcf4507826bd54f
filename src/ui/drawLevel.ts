import type { ViewStyle } from 'react-native';

/** Draws a view above neighbours of a lower level. So slight an elevation casts no shadow. */
export const drawLevel = (level: number): ViewStyle => ({ elevation: level * 0.01 });
