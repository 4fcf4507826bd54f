import type { ViewStyle } from 'react-native';

/** A browser is told by its own styles where a strip of cards comes to rest. */
export const SNAP_STRIP = { scrollSnapType: 'x mandatory' } as ViewStyle;
export const SNAP_CARD = { scrollSnapAlign: 'center', scrollSnapStop: 'always' } as ViewStyle;
