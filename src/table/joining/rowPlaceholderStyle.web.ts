import type { ViewStyle } from 'react-native';

/**
 * Style of the space that shows when a quick swipe has gone past the rendered rows: a column of empty cards. Each is
 * the same background image, which the browser repeats without running any JavaScript.
 */
export function rowPlaceholderStyle(cardHeight: number, gap: number): ViewStyle {
  const card = `<svg xmlns="http://www.w3.org/2000/svg"><rect width="100%" height="${cardHeight}" rx="20" fill="#fff"/></svg>`;
  return {
    backgroundImage: `url("data:image/svg+xml,${encodeURIComponent(card)}")`,
    backgroundSize: `100% ${cardHeight + gap}px`,
  } as ViewStyle;
}
