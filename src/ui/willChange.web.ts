import type { ViewStyle } from 'react-native';

/** For a view that keeps moving: the browser paints it once and then only moves the layer. */
export const WILL_CHANGE = { willChange: 'transform, opacity' } as ViewStyle;
