import type { ViewStyle } from 'react-native';

/**
 * For a list that shows only the latest messages. If a new message is as high as the one that it pushes out, the height
 * of the list's content stays the same. The browser's scroll anchoring would then keep the visible messages in place,
 * and the new one would be out of sight below them.
 */
export const NO_SCROLL_ANCHOR = { overflowAnchor: 'none' } as object as ViewStyle;
