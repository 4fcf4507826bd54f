/*
 * Small style builders that the guide scenes combine in style arrays to place, centre, round, tilt
 * and label their pieces. They hold no state and return plain objects, so a later entry in an
 * array overrides an earlier one.
 */
import { StyleSheet, type TextStyle, type ViewStyle } from 'react-native';

export { bg } from '../../ui/backgroundImage';

/** Positions a view within its parent. Without a size, the view fits its content. */
export const at = (left: number, top: number, width?: number | null, height?: number | null): ViewStyle => ({
  position: 'absolute',
  left,
  top,
  ...(width != null && { width }),
  ...(height != null && { height }),
});

export const fill: ViewStyle = StyleSheet.absoluteFill as ViewStyle;
export const center: ViewStyle = { alignItems: 'center', justifyContent: 'center' };
export const rowStyle: ViewStyle = { flexDirection: 'row', alignItems: 'center' };
export const circle = (size: number): ViewStyle => ({ width: size, height: size, borderRadius: size / 2 });

/**
 * Sets the whole `transform`, so in a style array it replaces an earlier transform instead of
 * adding to it.
 */
export const tiltStyle = (degrees: number) => ({ transform: [{ rotate: `${degrees}deg` }] });

/** Heavy text in a drawing. */
export const getHeavyTextStyle = (
  fontSize: number,
  lineHeight: number,
  color: string,
  letterSpacing = 0,
): TextStyle => ({
  fontSize,
  lineHeight,
  color,
  letterSpacing,
  fontWeight: '900',
});
