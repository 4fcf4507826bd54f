import type { ViewStyle } from 'react-native';

/**
 * For a list that shows its newest lines, and lets the oldest go for them. When both are equally high the list keeps its
 * height, and the browser would hold on to the lines in sight: the newest would come below them.
 */
export const AT_END = { overflowAnchor: 'none' } as object as ViewStyle;
