import type { ViewStyle } from 'react-native';

/**
 * For a list that removes its oldest message when a new one arrives. If the two messages are equally high, the height
 * of the list stays the same. The browser's scroll anchoring would then keep the visible messages in place, and the new
 * one would be out of sight below them.
 */
export const NO_SCROLL_ANCHOR = { overflowAnchor: 'none' } as object as ViewStyle;
