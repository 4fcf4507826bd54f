import type { ViewStyle } from 'react-native';

/** For a view that keeps moving: the browser draws it once and then only shifts the picture. */
export const AFLOAT = { willChange: 'transform, opacity' } as ViewStyle;
