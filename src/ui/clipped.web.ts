import type { ViewStyle } from 'react-native';

/**
 * Hides the parts of a view's content that extend beyond it. With `overflow: 'hidden'`, a browser would still scroll to
 * them to show a focused text field, and not scroll back when the field loses the focus.
 */
export const CLIPPED = { overflow: 'clip' } as object as ViewStyle;
