import type { ViewStyle } from 'react-native';

/** Empty cards, one below the other. They are a single picture, which a browser repeats without asking the page. */
export function rowsToCome(cardHeight: number, gap: number): ViewStyle {
  const card = `<svg xmlns="http://www.w3.org/2000/svg"><rect width="100%" height="${cardHeight}" rx="20" fill="#fff"/></svg>`;
  return {
    backgroundImage: `url("data:image/svg+xml,${encodeURIComponent(card)}")`,
    backgroundSize: `100% ${cardHeight + gap}px`,
  } as ViewStyle;
}
