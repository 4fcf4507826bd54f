import type { ViewStyle } from 'react-native';

/** Paints a background from CSS gradients. They are separated by commas, with the first one on top. */
export const bg = (gradients: string): ViewStyle => ({ experimental_backgroundImage: gradients });
