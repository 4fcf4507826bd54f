import type { ViewStyle } from 'react-native';

/** For a view that keeps moving: the browser paints it once, on a layer of its own, and then only moves that layer. */
export const WILL_CHANGE = { willChange: 'transform, opacity' } as ViewStyle;
