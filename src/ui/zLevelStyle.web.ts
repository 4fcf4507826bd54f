/*
 * In a browser, the level is the `zIndex`, without scaling.
 */
import type { ViewStyle } from 'react-native';

export const zLevelStyle = (level: number): ViewStyle => ({ zIndex: level });
