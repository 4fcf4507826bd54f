import type { ViewStyle } from 'react-native';

/** Browsers need CSS to make a strip of cards snap into place. */
export const SNAP_STRIP = { scrollSnapType: 'x mandatory' } as ViewStyle;
export const SNAP_CARD = { scrollSnapAlign: 'center', scrollSnapStop: 'always' } as ViewStyle;
