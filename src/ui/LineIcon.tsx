/*
 * Sets up an `Svg` whose size, color and stroke apply to one optional path and to extra children.
 * Shapes inside inherit these settings unless they set their own, so callers pass bare shapes.
 */
import { memo, type ReactNode } from 'react';
import Svg, { Path } from 'react-native-svg';

export interface LineIconProps {
  size?: number;
  color?: string;
  strokeWidth?: number;
}

/** Rounded strokes in a view box of 24 by 24 units. */
export const LineIcon = memo(function LineIcon({
  size = 20,
  color = '#FFFFFF',
  strokeWidth = 2,
  d,
  children,
}: LineIconProps & { d?: string; children?: ReactNode }) {
  return (
    <Svg
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      stroke={color}
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      strokeLinejoin="round"
    >
      {d ? <Path d={d} /> : null}
      {children}
    </Svg>
  );
});
