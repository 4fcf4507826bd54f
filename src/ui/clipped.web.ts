import type { ViewStyle } from 'react-native';

/**
 * For a view whose content reaches over its edges. Hidden content can still be scrolled to: a browser does so for the field
 * that is being typed into, and never goes back.
 */
export const CLIPPED = { overflow: 'clip' } as object as ViewStyle;
