/*
 * Orders overlapping views by `zIndex`, which takes the level unscaled.
 */
import type { ViewStyle } from 'react-native';

export const drawLevel = (level: number): ViewStyle => ({ zIndex: level });
