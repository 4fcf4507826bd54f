import type { CSSProperties, SyntheticEvent } from 'react';
import { type ImageSourcePropType, StyleSheet } from 'react-native';
import type { PictureProps } from './Picture';

const addressOf = (source: ImageSourcePropType) => (source as { uri?: string }).uri ?? String(source);

/** Brings pictures that will be needed soon. */
export function fetchPictures(sources: readonly ImageSourcePropType[]): void {
  for (const source of sources) new Image().src = addressOf(source);
}

/** The browser's own picture: one element that is drawn once, in place of four that are drawn three times. */
export function Picture({ source, style, whole = false }: PictureProps) {
  const fit = whole ? 'contain' : 'cover';
  // All views have a place in the order of drawing. Without one, a picture would lie under what comes before it.
  const look = { position: 'relative', objectFit: fit, ...StyleSheet.flatten(style) } as CSSProperties;
  return <img alt="" draggable={false} src={addressOf(source)} style={look} onError={tryAgain} onLoad={show} />;
}

const RETRY_MS = 3000;

/** Without a network a browser would show its sign for a broken picture. */
function tryAgain({ currentTarget: picture }: SyntheticEvent<HTMLImageElement>) {
  picture.style.visibility = 'hidden';
  setTimeout(() => {
    if (picture.isConnected) picture.setAttribute('src', picture.getAttribute('src') ?? '');
  }, RETRY_MS);
}

function show({ currentTarget: picture }: SyntheticEvent<HTMLImageElement>) {
  picture.style.visibility = '';
}
