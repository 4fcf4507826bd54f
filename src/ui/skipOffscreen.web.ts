import type { ViewStyle } from 'react-native';

/**
 * Lets the browser skip a part of a long page while it is far out of sight. Otherwise the browser would process the
 * whole page for each move of a finger. The height is only a placeholder until that part has been rendered once.
 */
export const SKIP_OFFSCREEN = {
  contentVisibility: 'auto',
  containIntrinsicHeight: 'auto 200px',
  // Leaves space for shadows, which extend beyond the view.
  overflowClipMargin: '24px',
} as ViewStyle;
