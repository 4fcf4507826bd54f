import type { ViewStyle } from 'react-native';

/**
 * For a large part of a long page: far out of sight the browser leaves it out. Otherwise each step of a finger, anywhere
 * on the page, makes it look at all of it. The height only stands in until the part has been drawn once.
 */
export const FAR_OFF = {
  contentVisibility: 'auto',
  containIntrinsicHeight: 'auto 200px',
  // Shadows reach out of their part.
  overflowClipMargin: '24px',
} as ViewStyle;
