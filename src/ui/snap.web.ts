import type { ViewStyle } from 'react-native';

/** Browsers need CSS to make a strip of cards snap into place. */
export const scrollSnapStripStyle = { scrollSnapType: 'x mandatory' } as ViewStyle;
export const scrollSnapCardStyle = { scrollSnapAlign: 'center', scrollSnapStop: 'always' } as ViewStyle;
