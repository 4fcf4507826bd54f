import type { ViewStyle } from 'react-native';

/**
 * For a list that shows its newest messages and drops the oldest for them. If both are equally high, the list keeps its
 * height, and the browser's scroll anchoring would hold the visible messages in place, with the newest one below them.
 */
export const NO_SCROLL_ANCHOR = { overflowAnchor: 'none' } as object as ViewStyle;
