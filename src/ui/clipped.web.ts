import type { ViewStyle } from 'react-native';

/**
 * For a view whose content overflows. With `hidden`, the content could still be scrolled to: a browser does that for
 * the focused text field, and never scrolls back.
 */
export const CLIPPED = { overflow: 'clip' } as object as ViewStyle;
