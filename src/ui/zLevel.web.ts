/*
 * In a browser, a higher level becomes a higher `zIndex`.
 */
import type { ViewStyle } from 'react-native';

export const zLevel = (level: number): ViewStyle => ({ zIndex: level });
