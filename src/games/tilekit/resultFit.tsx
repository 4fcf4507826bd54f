import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface Size {
  w: number;
  h: number;
}
export const MIN_FIT_SCALE = 0.72;

/** Whether a results page has to do with the height of a lying phone. */
export const compactResults = (width: number, height: number): boolean => width > height && height < 560;

/** How much a page shrinks to fit; never below `least`, where it would no longer be read. */
export function fitScale(area: Size, needed: Size, least = MIN_FIT_SCALE): number {
  if (Math.min(area.w, area.h, needed.w, needed.h) <= 0) return 1;
  return Math.max(least, Math.min(1, area.w / needed.w, area.h / needed.h));
}

export function FitBox({ children }: { children: ReactNode; style?: StyleProp<ViewStyle> }) {
  return children;
}
export function StampIn({ children }: { children: ReactNode; delay?: number; style?: StyleProp<ViewStyle> }) {
  return children;
}
export function WinFireworks() {
  return null;
}
export function WinRays(_: { size?: number }) {
  return null;
}
export function WinnerOrbit() {
  return null;
}
