import type { CSSProperties } from 'react';
import { StyleSheet } from 'react-native';
import type { TintedProps } from './Tinted';

/** The picture cuts its shape out of the colour: a browser's own way to tint draws the whole place anew each time. */
export function Tinted({ source, color, style }: TintedProps) {
  const { uri } = source as { uri?: string };
  const mask = `url(${uri ?? String(source)}) 0 0 / 100% 100% no-repeat`;
  const look = { ...StyleSheet.flatten(style), backgroundColor: color, mask, WebkitMask: mask } as CSSProperties;
  return <div style={look} />;
}
