/*
 * Passes CSS gradients to the browser under their standard property name, `backgroundImage`.
 */
import type { ViewStyle } from 'react-native';

export const bg = (gradients: string): ViewStyle => ({ backgroundImage: gradients }) as ViewStyle;
