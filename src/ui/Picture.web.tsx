import type { CSSProperties, SyntheticEvent } from 'react';
import { type ImageSourcePropType, StyleSheet } from 'react-native';
import type { PictureProps } from './Picture';

const addressOf = (source: ImageSourcePropType) => (source as { uri?: string }).uri ?? String(source);

/** Preloads pictures that will be needed soon. */
export function fetchPictures(sources: readonly ImageSourcePropType[]): void {
  for (const source of sources) new Image().src = addressOf(source);
}

/** A plain `<img>`, which is one element and renders once. An `Image` has three elements and renders three times. */
export function Picture({ source, style, whole = false }: PictureProps) {
  const fit = whole ? 'contain' : 'cover';
  // All views are positioned, and browsers would paint an unpositioned picture below them, even below earlier siblings.
  const imageStyle = { position: 'relative', objectFit: fit, ...StyleSheet.flatten(style) } as CSSProperties;
  return <img alt="" draggable={false} src={addressOf(source)} style={imageStyle} onError={retry} onLoad={reveal} />;
}

const RETRY_MS = 3000;

/** Hides the picture until a retry succeeds. Without a network, the browser would show its broken-image icon. */
function retry({ currentTarget: picture }: SyntheticEvent<HTMLImageElement>) {
  picture.style.visibility = 'hidden';
  setTimeout(() => {
    if (picture.isConnected) picture.setAttribute('src', picture.getAttribute('src') ?? '');
  }, RETRY_MS);
}

function reveal({ currentTarget: picture }: SyntheticEvent<HTMLImageElement>) {
  picture.style.visibility = '';
}
