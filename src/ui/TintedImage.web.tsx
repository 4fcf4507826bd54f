import type { CSSProperties } from 'react';
import { StyleSheet } from 'react-native';
import type { TintedImageProps } from './TintedImage';

/** Uses the image as a mask for the colour. In a browser, a tinted `Image` would need several elements and a filter. */
export function TintedImage({ source, color, style }: TintedImageProps) {
  const { uri } = source as { uri?: string };
  const mask = `url(${uri ?? String(source)}) 0 0 / 100% 100% no-repeat`;
  const maskStyle = { ...StyleSheet.flatten(style), backgroundColor: color, mask, WebkitMask: mask } as CSSProperties;
  return <div style={maskStyle} />;
}
