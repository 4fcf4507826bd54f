import type { ViewStyle } from 'react-native';

/**
 * Keeps the browser from laying out and drawing a part of a long page while it is far out of sight. The height is only
 * a placeholder until that part has been rendered once.
 */
export const SKIP_OFFSCREEN = {
  contentVisibility: 'auto',
  containIntrinsicHeight: 'auto 200px',
  // Leaves space for shadows, which extend beyond the view.
  overflowClipMargin: '24px',
} as ViewStyle;
