import type { CSSProperties } from 'react';
import { StyleSheet } from 'react-native';
import type { PictureProps } from './Picture';

/** The browser's own picture: one element that is drawn once, in place of four that are drawn three times. */
export function Picture({ source, style, whole = false }: PictureProps) {
  const { uri } = source as { uri?: string };
  const look = { objectFit: whole ? 'contain' : 'cover', ...StyleSheet.flatten(style) } as CSSProperties;
  return <img alt="" draggable={false} src={uri ?? String(source)} style={look} />;
}
