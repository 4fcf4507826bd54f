import type { ViewStyle } from 'react-native';

/**
 * Style for a view that keeps moving. The browser paints the view once, on its own layer, and then only moves the
 * layer.
 */
export const WILL_CHANGE = { willChange: 'transform, opacity' } as ViewStyle;
