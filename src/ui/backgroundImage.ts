import type { ViewStyle } from 'react-native';

/** Paints a background from gradients in CSS notation; several, joined by commas, lie the first on top. */
export const bg = (gradients: string): ViewStyle => ({ experimental_backgroundImage: gradients });
